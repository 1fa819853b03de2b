/*
 * Draws the player's figure on a pedestal, with the old and the new title above and the attributes
 * of the transfer below. All but the figure is built in the constructor. The figure is made when
 * the panel enters the scene and disposed when it leaves, so it exists just while it can be seen.
 * addTitles() stands on its own because the page of the fourth transfer, which has no such panel,
 * uses it too.
 */
#include "module/modules/ChangeCareerModule/LeftRolePanel.h"

#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Bonus{348, 116};
constexpr float TitleGap = 96, LineStep = 26;

} // namespace

// The three pictures share a height, with the titles 96 to either side of the arrow. For a middle
// of (0, 240) they stand at x -96, 0 and 96.
void addTitles(Node* to, int transfer, Point middle) {
    auto& career = the<ChangeCareerManager>();
    to->add<Sprite>(career.getOldTitleByCount(transfer))->pos(middle.x - TitleGap, middle.y);
    to->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(middle);
    to->add<Sprite>(career.getNewTitleByCount(transfer))->pos(middle.x + TitleGap, middle.y);
}

LeftRolePanel::LeftRolePanel(int transfer) {
    add<Sprite9>("image/duanzao_ditu.png", Panel);
    add<Sprite>("image/qichong_dizuo.png")->scale(.75f)->pos(0, -92);
    _figure = add<Node>()->pos(0, -84);
    addTitles(this, transfer, {0, 240});
    addBonus(transfer);
}

void LeftRolePanel::addBonus(int transfer) {
    add<Sprite9>("#common2plist/tongyong_toudi1.png", Bonus)->pos(0, -208);
    auto* list = add<ScrollView>(Size{Bonus.width - 24, Bonus.height - 20})->anchor(.5f, .5f)->pos(0, -208);
    int place = 0;
    // Attributes fill two columns row by row: the remainder of `place` gives the column and its
    // half the row. The fourth has place 3 and so column 1, row 1, at x 8 + 174 = 182 and y -14 -
    // 26 = -40. Further rows are reached by scrolling.
    for (const ItemAttr& attr : the<ChangeCareerManager>().getDoneChangeAddAttr(transfer)) {
        std::string name = GameUtil::stringToLenString(GameUtil::getAttrNameByKey(attr.key, true), 4);
        std::string text = name + "+" + the<RoleManager>().getAttrValue(attr.key, attr.value);
        list->content()
            ->add<Label>(text, 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(8 + float(place % 2) * Bonus.width / 2, -14 - float(place / 2) * LineStep);
        ++place;
    }
}

// Without the player's data no figure is made. A list that is already filled means that the figure
// stands, and a second one would be drawn over it.
void LeftRolePanel::entered() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human || !_players.empty()) return;
    _players = GameUtil::createRoleSpine(_figure, {.scale = 1.18f,
                                                   .career = human->getCareer(),
                                                   .avatarId = human->getAvatarId(),
                                                   .weaponId = human->getWeaponId(),
                                                   .wingId = human->getFeatherId()});
}

// The list is emptied before the players are disposed, so that entered() can build the figure
// again and nothing finds a disposed player in it.
void LeftRolePanel::exiting() {
    for (const auto& player : std::exchange(_players, {})) player->dispose();
}

} // namespace zk
