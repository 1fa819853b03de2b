/*
 * Draws the parts that forge pages have in common: a row with a button, icon and name for a piece,
 * and a line for an attribute. Both only add nodes at fixed places; whoever calls them adds the
 * rest, such as a red dot on the button that fillPieceRow returns.
 */
#include "module/modules/ForgeModule/PieceRow.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/EquipManager.h"

namespace zk {

Button* fillPieceRow(ListRow& row, Size size, ItemData* piece, bool isChosen, Callback<void()> onTap,
                     std::string_view behindName) {
    // What an earlier filling left must go first, or a refresh would pile new nodes on the old
    // ones.
    row.removeChildren();
    auto* button =
        row.add<Button>(ButtonImages{"#common2plist/cm_but_lan_normal.png", "#common2plist/cm_but_lan_pressed.png"});
    button->size(size)->pos(size.width / 2, size.height / 2)->swallow(false);
    // The chosen row's button is disabled, so it can't be chosen twice.
    button->enabled(!isChosen)->onTap({button, [onTap] { onTap(); }});
    row.add<ItemCell>(piece)->touchable(false)->scale(.9f)->pos(10, size.height / 2 - 35);
    if (piece)
        row.add<Label>(the<EquipManager>().getEquipName(*piece) + std::string(behindName), 20.f,
                       GameUtil::getQualityRGB(GameUtil::getConfigQuality(piece->getItemId()), 2))
            ->anchor(0, .5f)
            ->pos(94, 58);
    return button;
}

void addAttrLine(Node* board, float y, std::string_view name, std::string_view value, std::string_view change,
                 AttrChange kind) {
    constexpr Size Line{560, 32};
    board->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Line)->pos(0, y);
    board->add<Label>(name, 20.f, Palette::COLOR_Q_9)->anchor(0, .5f)->pos(-250, y);
    board->add<Label>(value, 20.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(-50, y);
    // Without a change the line ends after the value. Otherwise one picture serves both kinds,
    // turned by 90 degrees for Next.
    if (change.empty()) return;
    auto* arrow = board->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(108, y);
    if (kind == AttrChange::Next) arrow->rotation(90);
    board->add<Label>(change, 20.f, Palette::COLOR_NEW_10)->anchor(0, .5f)->pos(126, y);
}

} // namespace zk
