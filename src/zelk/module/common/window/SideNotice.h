#pragma once
#include "module/common/window/SeenFor.h"

namespace zk {

// What comes by itself at the right side of the screen stands above the skills and beside the buttons that stop
// auto-fight and leave a copy, and one notice is seen at a time: the latest, and after it the one before. Screens that
// the player opens lie above them. A notice adds this mark to its panel, and says how long it stays if it goes by
// itself:
//
//     panel->add<SideNotice>()->lasts(15, {this, &X::onClose});
//     panel->run(moveTo(.4f, SideNotice::place(panelSize)));
class SideNotice : public NodeOf<SideNotice, SeenFor> {
public:
    static constexpr float Lowest = -85, FromRight = 115; // free of the middle of the screen and its right edge
    static float middle(float height) { return Lowest + height / 2; }
    static Point place(Size panel);    // of its middle, from that of the screen
    static void giveWay(bool toPanel); // at the right side; false once for each true, when it goes

protected:
    void entered() override;
    void exiting() override;
};

} // namespace zk
