/*
 * Builds the player's figure, equipment grid, suit buttons and attributes once, then serves the
 * role, bag and realm pages by showing and hiding these parts. onChosen sets _showsBag from the
 * page number, and update reads it to decide whether the grid or the attributes are brought up to
 * date. Most server answers go through updateLater, which gathers a burst of them into one update.
 * Taps open other screens with data taken from the managers at that moment.
 */
#include "module/modules/RoleModule/RolePanel.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "loaddata/Bag.h"
#include "loaddata/Equip.h"
#include "loaddata/Main.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/item/EquipGrid.h"
#include "module/common/looks/RoleFigure.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RoleModule/AttributeView.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/growth/FlyUpManager.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/people/GangManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_PAGE(RolePanel)

namespace {

constexpr Size Board{560, 560};
constexpr float BoardX = -250, RightX = 284, BagY = 4, SuitY = -148, WaysY = -224;
constexpr float SourceX = 196; // from the screen's left edge
// This name is the key by which updateLater finds a waiting update and onUnload cancels it.
constexpr std::string_view UpdateTimer = "RolePanel_delayUpdatePropNum";
constexpr double UpdateAfter = .05; // all changes of a moment are shown at once
// Numbers of the functions that must pass the level check before addWays opens their screens.
constexpr int Realm = 453, XianYuan = 383;
constexpr const char* NotYet = "尚未开放，尽请期待";

} // namespace

// The order matters: the suit buttons hang on _equipment and the ways on _ways, so both nodes must
// exist before addSuitButtons and addWays run.
RolePanel::RolePanel(Node* container) : BasePage(container) {
    _equipment = _root->add<Node>()->pos(BoardX, 0);
    _equipment->add<Sprite9>("image/beibao_di.png", Board);
    _figure = _equipment->add<RoleFigure>();
    _figure->addRename({this, [] { the<ModuleManager>().openOrTell(NameChangeData{GameDef::NAME_CHANGE_ROLE}); }});
    // The grid numbers normal and flying pieces in one row of slots. Those below EquipGrid::Flying
    // are looked up in the normal equipment, the rest in the flying one, with the slot number
    // unchanged.
    _grid = _equipment->add<EquipGrid>([](int slot) {
        int bagType = slot < EquipGrid::Flying ? GameDef::BAGTYPE_EQUIP : GameDef::BAGTYPE_Fly_EQUIP;
        return the<BagManager>().getEquipData(bagType, slot);
    });
    _grid->onPiece({this, &RolePanel::onPiece})->onEmpty({this, &RolePanel::openSource});
    _ways = _equipment->add<Node>()->pos(0, WaysY);
    addSuitButtons();
    addWays();
    _attributes = _root->add<AttributeView>()->pos(RightX, 0);
    _bag = _root->add<Node>()->pos(RightX, BagY);
}

// Rings and flying pieces have tips of their own, so they are sorted out by item id before the
// common equipment tips. An empty piece opens nothing.
void RolePanel::onPiece(const Ref<ItemData>& piece) {
    if (!piece) return;
    if (ObjType::isRing(piece->getItemId()))
        the<ModuleManager>().openOrTell(
            RingTipsData{.itemData = piece, .mode = piece->getBagType(), .playerData = nullptr, .btnCallData = "升级"});
    else if (ObjType::isFlyEquip(piece->getItemId())) GameUtil::clickItemDataHandler(piece);
    else
        the<ModuleManager>().openOrTell(
            EquipTipsData{.itemData = piece, .mode = piece->getBagType(), .eqstreData = piece->getEqstreData()});
}

// Positions count from the middle of the screen, so half its size is taken off to reach the lower
// left corner. On a screen 1136 wide, x is 196 - 568 = -372.
void RolePanel::openSource(int slot) {
    Size screen = the<Scene>().size();
    the<ModuleManager>().openOrTell(LinkGotoData{.x = SourceX - screen.width / 2,
                                                 .y = -screen.height / 2,
                                                 .title = L("equipPos_" + std::to_string(slot)) + "获取途径",
                                                 .source = the<EquipManager>().getGainEquipMethod(slot)});
}

// What the levels of all that he wears give together.
void RolePanel::addSuitButtons() {
    using Total = EquipManager::Total;
    struct Suit {
        Total kind;
        const char *icon, *caption;
    };
    constexpr Suit Suits[] = {{Total::Gem, "#common2plist/beibao_baoshianniu.png", "宝石"},
                              {Total::Star, "#common2plist/beibao_xingshuanniu.png", "星级"},
                              {Total::Intensify, "#common2plist/beibao_qianghuaanniu.png", "强化"}};
    float x = -126;
    auto add = [&](const char* icon, const char* caption, Callback<void(Button*)> onTap) {
        // std::exchange hands out the present x and moves it on by 84, so the four buttons stand
        // at -126, -42, 42 and 126, evenly around the middle.
        auto* button = _equipment->add<Button>(ButtonImages{icon})->size(44, 44)->pos(std::exchange(x, x + 84), SuitY);
        button->onTap(std::move(onTap));
        button->add<Label>(caption, 16, Palette::COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(22, 2);
    };
    // The kind is copied into the handler because the loop's suit is gone by the time of a tap.
    for (const Suit& suit : Suits) add(suit.icon, suit.caption, {this, [this, kind = suit.kind] { openSuit(kind); }});
    add("image/taozhuang1.png", "套装", {this, [] { openForgedSuit(); }});
}

// The suit of which most pieces are forged, what it gives once all are, and what its next step would give.
void RolePanel::openForgedSuit() {
    auto& forge = the<ForgeManager>();
    ForgeManager::SuitStep best;
    // Each worn piece is asked for the suit step it belongs to, at its own equipment level, and
    // the one with most active places wins. The comparison is strict, so the first found is kept
    // on a tie. Empty slots are passed over, and a suitType of 0 or less does not count.
    for (const auto& [group, slots] : ForgeManager::getSuitGroups())
        for (int slot : slots) {
            const ItemData* worn = the<BagManager>().getEquipByPos(slot);
            if (!worn) continue;
            auto suit = forge.getSuitStepDataByPos(slot, BagManager::getEquipLevel(worn->getItemId()));
            if (suit.suitType > 0 && suit.actPosStepMap.size() > best.actPosStepMap.size()) best = suit;
        }
    if (!best) return the<TipsWordManager>().showKey("suit_none");
    // A suit that is not whole has yet to earn its present step, so that step is also the next
    // one. With 4 of 6 places at step 2, next stays 2 and the title says that it is not active;
    // with 6 of 6, next is 3.
    bool isWhole = best.actPosStepMap.size() == best.posList.size();
    int type = best.suitType, next = best.suitStep + isWhole;
    // The lowest type among the active pieces decides the attributes: types 3, 2 and 3 count as 2.
    for (const auto& [slot, active] : best.actPosStepMap) type = std::min(type, active.suitType);
    auto titleOf = [&](int step) { return ForgeManager::getSuitName(step, best.suitIndex); };
    SuitTipsPopData shown{.curTitle = format("%s (%s/%s)%s", titleOf(best.suitStep), best.actPosStepMap.size(),
                                             best.posList.size(), isWhole ? "" : " 未激活"),
                          .nextTitle = titleOf(next),
                          .nextAttrList = ForgeManager::getSuitAttrs(next, best.suitIndex, type)};
    // The current list stays empty until the suit is whole, as an unfinished suit gives nothing
    // yet. A next step without attributes means that the highest one is reached.
    if (isWhole) shown.curAttrList = ForgeManager::getSuitAttrs(best.suitStep, best.suitIndex, type);
    shown.isMax = shown.nextAttrList.empty();
    if (const PlayerRecord* human = the<RoleManager>().getHumanData()) shown.avatarId = int(human->getAvatarId());
    the<ModuleManager>().open(std::move(shown));
}

// Any kind other than gem or star is counted by intensify levels. The sum is turned into its tier,
// and both go to the tips: the tier as level, the sum as detailLevel.
void RolePanel::openSuit(int kind) {
    auto& equips = the<EquipManager>();
    int total = kind == EquipManager::Gem    ? equips.getTotalGemLevel()
                : kind == EquipManager::Star ? equips.getTotalStarLevel()
                                             : equips.getTotalIntenLevel();
    the<ModuleManager>().openOrTell(EquipAATipsData{
        .gemType = kind, .level = equips.getTierByTotal(total, EquipManager::Total(kind)), .detailLevel = total});
}

// Where the player grows, below his figure.
void RolePanel::addWays() {
    // Returns the button, so that the caller can keep it; _xianYuan is kept this way for its red
    // mark.
    auto add = [this](float x, std::string_view word, Callback<void(Button*)> onTap) {
        auto* button = _ways->add<Button>(ButtonImages{"image/jiaoshe_anniu.png"})->size(120, 44)->pos(x, 0);
        button->add<Sprite>(word)->pos(60, 22);
        return button->onTap(std::move(onTap));
    };
    auto open = [](int function, std::string_view screen) {
        if (the<FuncManager>().checkLevelAndShowError(function)) the<ModuleManager>().openOrTell(screen);
    };
    // The handlers hold open by value, since they are called long after addWays has returned.
    add(-195, "word/jiaose_jingjie.png", {this, [open] { open(Realm, "Realm"); }});
    _xianYuan = add(-65, "word/jiaose_xianyuan.png", {this, [open] { open(XianYuan, "XianYuan"); }});
    add(65, "word/jiaose_touxiang.png", {this, [] { the<ModuleManager>().openOrTell("SettingHead"); }});
    add(195, "word/jiaose_yingyuan.png", {this, [] { the<TipsWordManager>().showWord(NotYet); }});
}

// ---- its life

void RolePanel::registerAll(bool isRegister) {
    registerCmd(&RolePanel::onGCPlayerDataUpdata, isRegister);
    registerCmd(&RolePanel::onGCItemChangeNotify, isRegister);
    registerCmd(&RolePanel::onGCDressEquipRsp, isRegister);
    registerCmd(&RolePanel::onGCUndressEquipRsp, isRegister);
    registerCmd(&RolePanel::onGCIntensifyEquipRsp, isRegister);
    registerCmd(&RolePanel::onGCTransEquipIntensifyRsp, isRegister);
    addEvent(EventName::ROLE_HIDE_EQUIP_PAGE_EVENT, &RolePanel::onShowEquips, isRegister);
    addEvent(EventName::EQUIP_TYPE_CHANGE_EQUIPT, &RolePanel::onEquipType, isRegister);
    addEvent(EventName::FLY_UP_MANAGER_UPDATE_ROLE_BTN, &RolePanel::updateWays, isRegister);
}

// The bag page first returns to normal equipment and only then turns to flying if asked, so a
// flying view left from an earlier visit does not stay. _showsBag must be set before update, which
// chooses by it what to refresh.
void RolePanel::onChosen(const Data& data) {
    auto chosen = data.as<RolePanelData>();
    _showsBag = chosen.selectIndex == GameDef::ROLE_PAGE_BAG;
    _grid->visible(_showsBag);
    if (_showsBag) _grid->showFlying(false);
    if (chosen.flying) onEquipType(GameDef::EQUIP_FLY);
    _ways->visible(!_showsBag);
    bool showsRealm = chosen.selectIndex == GameDef::ROLE_Realm;
    _attributes->visible(!_showsBag && !showsRealm);
    update();
    // The bag goes into its own node beside the equipment, the realm panel onto the whole page.
    // The plain role page needs neither, so a panel left from another page is hidden.
    if (_showsBag) _pages.show("BagCon", _bag);
    else if (showsRealm) _pages.show("RealmPanel", _root.get());
    else _pages.hide();
}

void RolePanel::hidePage() {
    _pages.hide();
    _attributes->closeHelp();
    BasePage::hidePage();
}

// An update may still be waiting, and it must not run on a panel that has been unloaded.
void RolePanel::onUnload() {
    the<SchedulerCaller>().removeCaller(UpdateTimer);
    BasePage::onUnload();
}

// ---- what it shows

void RolePanel::updateLater() {
    // While an update waits, further changes neither add another nor put it off. Changes at 0, 10
    // and 30 ms end in a single update about 50 ms after the first.
    auto& timers = the<SchedulerCaller>();
    if (!timers.hasCaller(UpdateTimer)) timers.addCaller(UpdateTimer, {this, &RolePanel::update}, 1, UpdateAfter);
}

// Does nothing while there is no record of the player. Only the visible side is refreshed, the
// equipment or the attributes; the figure and the red mark are brought up to date for both.
void RolePanel::update() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human) return;
    bool leads = the<GangManager>().isGangBangZhu();
    _figure->show(*human, leads ? human->getGangName() + "盟主" : "");
    if (_showsBag) updateEquips();
    else _attributes->show(*human, the<RoleManager>().getBattleData());
    updateWays();
}

void RolePanel::updateEquips() {
    // Takes the manager's list and leaves an empty one, so a change is not drawn twice. Changes
    // that come while the bag page is not shown stay in the list until update runs with it shown.
    for (auto [slot, changed] : std::exchange(the<BagManager>().getEquipChangeList(), {})) _grid->refresh(slot);
}

void RolePanel::updateWays() {
    UIUtil::updateObjRedWid(_xianYuan.get(), the<FlyUpManager>().checkXianYuanRedWidget(), Point{43, 15});
}

// Asking for the kind already shown does nothing, not even a message. Flying equipment also needs
// the player's level to have opened it, otherwise he is told so and the grid stays as it was; the
// way back to normal has no condition.
void RolePanel::onEquipType(int kind) {
    bool flying = kind == GameDef::EQUIP_FLY;
    if (flying == _grid->showsFlying()) return;
    if (flying && !the<ForgeManager>().getFlyEquipOpen(the<RoleManager>().getLevel()))
        return the<TipsWordManager>().showWord("仙器系统未开启");
    _grid->showFlying(flying);
}

// A piece that has been put on can be seen.
void RolePanel::onGCDressEquipRsp(const GCDressEquipRsp& dressed) {
    // The grid turns to the kind of the new piece at once, while its slot is redrawn by the
    // delayed update.
    onEquipType(ObjType::isFlyEquip(dressed.equip.itemId) ? GameDef::EQUIP_FLY : GameDef::EQUIP_NORMAL);
    updateLater();
}

} // namespace zk
