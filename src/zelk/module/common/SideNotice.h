#pragma once
#include "engine/Node.h"

namespace zk {

// What comes by itself at the right edge of the screen stands above the skills and the button that stops auto-fight,
// and one notice is seen at a time: the latest, and after it the one before. A notice adds this mark to its panel:
//
//     panel->add<SideNotice>();
//     panel->pos(right, SideNotice::middle(panelHeight));
class SideNotice : public NodeOf<SideNotice> {
public:
    static constexpr float Lowest = -8; // from the middle of the screen
    static float middle(float height) { return Lowest + height / 2; }

protected:
    void entered() override;
    void exiting() override;
};

} // namespace zk
