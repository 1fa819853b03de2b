/*
 * Builds a window whose list lies on a paper backing, and writes player names of limited width for
 * cards and rows.
 */
#include "module/modules/FriendModule/PlayerList.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"

namespace zk {

PlayerList addPlayerList(Node* root, std::string_view title, Size frame, Size row, Size view, float y) {
    auto* window = root->add<Window>(frame, title, WindowType::SecondLevel);
    // The paper reaches 10 beyond the list on the left and right, and 8 above and below.
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{view.width + 20, view.height + 16})->pos(0, y);
    return {window, window->add<ListView>(view, row.height)->gap(4)->pos(0, y)};
}

void addPlayerName(Node* to, const std::string& name, int vipLevel, Point at, float most, Color color) {
    std::string shown = GameUtil::getStringByWidth(name, most, 20);
    // The dots come on top of the width that was allowed.
    if (shown != name) shown += "…";
    auto* label = to->add<Label>(shown, 20, color)->anchor(0, .5f)->pos(at);
    // The level stands 6 behind the label's real width. Level 3 is drawn from "v3", and level 0
    // draws nothing.
    if (vipLevel > 0)
        GameUtil::numToPic(to->add<Node>()->anchor(0, .5f)->pos(at.x + label->width() + 6, at.y),
                           "v" + std::to_string(vipLevel), NumCol::HAOYOU);
}

} // namespace zk
