/*
 * Shows the player's VIP progress above one of three pages: goods to recharge, the privileges of
 * each level, or the investment panel. The frame with its tabs is built once, while everything
 * inside _place is thrown away and built again by onTab. Loading, reopening and touching a tab
 * lead there, and so do player data that change VIP experience or level. A page therefore keeps no
 * state of its own between two builds.
 */
#include "module/modules/VipModule/VipModule.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/item/MoneyBar.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/InvestManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(VipModule)

using namespace Palette;

namespace {

constexpr Point Middle{-54, -24};
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr Size Header{1060, 84}, Body{1060, 468}, Goods{256, 222}, Level{1040, 92};
constexpr float HeaderY = 238, BodyY = -46, Gap = 8;
// These are the numbers a caller passes as openPage, not places of tabs: Investment is 4 but sits
// on the third tab.
constexpr int Recharge = 1, Privileges = 2, Investment = 4;
// This order must match tabList in build(), since onTab and tabOf translate between the two by
// position.
constexpr int Pages[] = {Recharge, Privileges, Investment}; // in the order of their tabs

// As the table knows it, whatever the server says.
int vipLevel() { return std::clamp(the<VipManager>().getVipLevel(), 0, int(require<VipConfig>().size())); }

// Tabs count from 1. Page 4 is found at position 2 and so gives tab 3, and a page that is not in
// the list gives the first tab.
int tabOf(const Data& loadData) {
    auto page = std::ranges::find(Pages, loadData.as<VipData>().openPage);
    return page == std::end(Pages) ? 1 : int(page - Pages) + 1;
}

} // namespace

void VipModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&VipModule::onPlayerData, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_VIP_RED, &VipModule::markGift, isRegister);
}

void VipModule::build() {
    _frame = new BgPage(_root.get());
    _frame->load({.title = "word/fubenz-zi-vipda.png",
                  .closeFunc = {this, &VipModule::onClose},
                  .isShowShield = true,
                  .tabList = {{.wordNormal = "vip_biaoqian_1"},
                              {.wordNormal = "vip_biaoqian_2"},
                              {.wordNormal = "vip_biaoqian_4"}},
                  .onTouchTab = {this, &VipModule::onTab}});
    _place = _root->add<Node>()->pos(Middle);
}

void VipModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    updateMoney(_root.get());
    // The event only tells of later changes, so the state at opening is asked for here.
    markGift(the<VipManager>().hasGift());
    reOpenUpdate(loadData);
    the<UIManager>().addUIShowEffect(nullptr, {});
}

void VipModule::reOpenUpdate(const Data& loadData) {
    int tab = tabOf(loadData);
    // doUnLoad empties _place but leaves the frame's selection, so a tab that is already selected
    // still has to be built. Another tab goes through the frame, which also moves the selection.
    _frame->getSelectIndex() == tab ? onTab(tab) : _frame->selectIndex(tab);
}

void VipModule::doUnLoad(const Data& loadData) {
    _pages.hide();
    _place->removeChildren();
    UIModule::doUnLoad(loadData);
}

void VipModule::dispose() {
    // There is no frame if build() has not run.
    if (_frame) _frame->dispose();
    UIModule::dispose();
}

void VipModule::onTab(int index) {
    // The investment panel lives on a node inside _place, so it is hidden before that node is
    // removed. doUnLoad keeps the same order.
    _pages.hide();
    _place->removeChildren();
    addProgress();
    _place->add<Sprite9>(Paper, Body)->pos(0, BodyY);
    // The index must be from 1 to 3, as the frame counts its tabs.
    switch (Pages[index - 1]) {
    case Recharge: return addGoods();
    case Privileges: return addPrivileges();
    case Investment: {
        int plan = the<OpenActivityManager>().getOpenActIdByType(InvestManager::kInvest);
        return _pages.show("InvestPanel", _place->add<Node>()->pos(0, BodyY), ActivityPageData{plan, plan});
    }
    }
}

void VipModule::markGift(bool waits) {
    // The position is looked up, here 2 + 1 = 3, so the red point stays with the investment tab if
    // Pages is reordered.
    _frame->setTabRed(int(std::ranges::find(Pages, Investment) - Pages) + 1, waits);
}

void VipModule::onPlayerData(const GCPlayerDataUpdata& update) {
    // Rebuilds the whole open page and not only the header, because the privileges mark the
    // current level too.
    if (RoleManager::valueIn(update, RoleProp::vipExp) || RoleManager::valueIn(update, RoleProp::vipLevel))
        onTab(_frame->getSelectIndex());
}

// How far he is on the way to the next level.
void VipModule::addProgress() {
    auto& vip = the<VipManager>();
    int level = vipLevel();
    const VipConfig* next = vip.getVipCfg(level + 1);
    // At the highest level there is no next row. Then needs equals has, and the bar is full.
    std::int64_t has = std::max<std::int64_t>(0, vip.getVipExp()), needs = next ? next->vipExp : has;
    auto* header = _place->add<Sprite9>(Paper, Header)->pos(0, HeaderY);
    header->add<Label>(L("vip_current", level), 24, COLOR_NEW_6)->anchor(0, .5f)->pos(24, 42);
    header->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{430, 22})->anchor(0, .5f)->pos(270, 42);
    // 300 of 1200 fills 25 percent. When nothing is needed it counts as full, which also avoids
    // dividing by zero.
    header->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{426, 18})
        ->percent(needs > 0 ? 100.f * float(has) / float(needs) : 100)
        ->anchor(0, .5f)
        ->pos(272, 42);
    header->add<Label>(std::to_string(has) + "/" + std::to_string(needs), 16)
        ->outline(Color{20, 30, 38, 255})
        ->pos(485, 42);
    // Level and experience are read separately, so has may already be past needs. The missing
    // amount then shows as 0 instead of a negative number.
    std::string text = next ? L("vip_next", std::max<std::int64_t>(0, needs - has), level + 1) : L("vip_highest");
    header->add<Label>(text, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(724, 42);
}

// ---- gold for money

void VipModule::addGoods() {
    // Four cards of 256 with three gaps of 8 take 1048 of the 1052.
    auto* list = _place->add<ListView>(Size{1052, Body.height - 2 * Gap}, Goods.height)->columns(4)->gap(Gap);
    list->anchor(.5f, .5f)->pos(0, BodyY);
    list->rows({this, [] { return int(require<RechargeConfig>().size()); }}, {this, &VipModule::fillGoods});
}

void VipModule::fillGoods(ListRow& row) {
    // Rows count from 1, so the first one is begin() itself. The entry is copied, and the button
    // below keeps its own copy, independent of the row.
    auto goods = std::next(require<RechargeConfig>().begin(), row.index() - 1)->second;
    // A row may have been filled before, and its old card would stay underneath.
    row.removeChildren();
    auto* card = row.add<Sprite9>(Card, Goods)->anchor(0, 0)->pos(2, 0);
    float middle = Goods.width / 2;
    card->add<Sprite>("icon/item/icon_yuanbao.png")->scale(1.2f)->pos(middle, 160);
    card->add<Label>(goods.rechargeDesc, 24, COLOR_NEW_5)->pos(middle, 104);
    if (goods.giftGold > 0) card->add<Label>(L("vip_gift", goods.giftGold), 18, COLOR_Q_3)->pos(middle, 76);
    card->add<Button>(UIUtil::YELLOW_FLOWER, "¥" + std::to_string(goods.money))
        ->size(150, 48)
        ->pos(middle, 34)
        ->onTap({this, [goods] { the<VipManager>().recharge(goods); }});
}

// ---- what the levels grant

void VipModule::addPrivileges() {
    auto* list = _place->add<ListView>(Size{Level.width, Body.height - 2 * Gap}, Level.height)->gap(Gap);
    list->anchor(.5f, .5f)->pos(0, BodyY);
    list->rows({this, [] { return int(require<VipConfig>().size()); }}, {this, &VipModule::fillLevel});
    // Level 0 has no row, so the list then starts at level 1.
    list->toRow(std::max(1, vipLevel()));
}

void VipModule::fillLevel(ListRow& row) {
    int level = row.index();
    const VipConfig* cfg = the<VipManager>().getVipCfg(level);
    row.removeChildren();
    auto* card = row.add<Sprite9>(Card, Level)->anchor(0, 0);
    if (level == vipLevel()) card->add<Sprite9>("image/haoyou_xuanzhongkuang.png", Level)->anchor(0, 0);
    card->add<Label>("VIP" + std::to_string(level), 24, COLOR_NEW_6)->anchor(0, .5f)->pos(24, 58);
    // A level without a config keeps its frame and name but gets no further text.
    if (!cfg) return;
    card->add<Label>(L("vip_reach", cfg->vipExp), 16, COLOR_Q_2)->anchor(0, .5f)->pos(24, 28);
    // Counts only what is shown. The places are (300, 60), (660, 60), (300, 30) and (660, 30), so
    // there is room for four.
    int place = 0;
    for (auto [type, amount] : cfg->prerogation) {
        // An amount of 0 takes no place, so the next privilege moves up. Each type shown needs a
        // text under "vip_privilege_" and its number.
        if (amount <= 0) continue;
        card->add<Label>(L("vip_privilege_" + std::to_string(type), amount), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(place % 2 ? 660 : 300, place < 2 ? 60 : 30);
        ++place;
    }
}

} // namespace zk
