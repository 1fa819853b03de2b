/*
 * Runs the panels of a fairyland floor: its task with the buff on sale, its bosses, and a window
 * for the buff's item. The task page is built once and then changed by kill counts, news of buffs
 * and gateway events. The boss page is driven by answers: it asks which boss is near, then
 * requests either that boss's hurt list or the list of all bosses, and the answer that arrives
 * decides which of its two views is shown. Bosses that enter or leave start the next request.
 */
#include "module/modules/MainModule/InfoPage/FairylandInfoPage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"

#include <algorithm>

namespace zk {

using namespace FightLook;

namespace {

constexpr float PageHeight = 250, CellScale = .7f, CellStep = 60;
// The one key under which the timer is added and removed, so onBosses, onHurts and dispose must
// all use it.
constexpr std::string_view RefreshTimer = "cross_boss_list_update";

void showUsed(Button* use, bool isUsed) {
    use->grey(isUsed, true)->text(L(isUsed ? "fairyland_yishiyong" : "fairyland_shiyong"));
}

} // namespace

// ---- both tabs

void FairylandPage::dispose() {
    // The help hangs in _container and not in this page's _root, so it has to be closed
    // separately.
    closeHelp();
    FightPage::dispose();
}

void FairylandPage::showHelp() {
    // A second tap while the help is open does nothing.
    if (_help) return;
    _help = new HelpInfoPage(_container.get());
    _help->load(
        HelpInfoPageData{.infoList = {L("fairyland_bangzhuxinxi")}, .closeFunc = {this, &FairylandPage::closeHelp}});
    _help->setLocalZOrder(1);
    _help->setPosition(260, -240);
}

void FairylandPage::closeHelp() {
    // Empties _help before disposing, so a call that comes back here meanwhile finds nothing to
    // close. The local reference keeps the page alive until dispose has returned.
    if (auto help = std::exchange(_help, {})) help->dispose();
}

// ---- the task

void FairylandInfoPage::registerAll(bool isRegister) {
    // The content of the three messages is ignored: each one only makes showBuff read the buff
    // list again.
    registerCmd(&FairylandInfoPage::onBuffs<GCBuffListNotify>, isRegister);
    registerCmd(&FairylandInfoPage::onBuffs<GCAddBuffNotify>, isRegister);
    registerCmd(&FairylandInfoPage::onBuffs<GCRemoveBuffNotify>, isRegister);
}

void FairylandInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<FairylandInfoData>();
    _floor = data.floor;
    addGround(PageHeight);
    addTitle();
    auto* title = line(_root.get(), L("fairyland_bencengrenwu"), {Side, -17}, 18);
    if (data.isHaveBoss)
        line(_root.get(), Palette::COLOR_Q_9_STR + L("fairyland_bossceng"), {Side + title->width() + 4, -17}, 18);
    help(_root.get(), {Width - 24, -17}, {this, &FairylandInfoPage::showHelp});
    addTask(data);
    addBuff(data);
    // Has to follow addTask, which creates _kills and sets the goal that is compared here.
    updateKillNum(data.killNum);
}

void FairylandInfoPage::addTask(const FairylandInfoData& data) {
    constexpr std::size_t MostRewards = 4;
    _kills = line(_root.get(), "", {Side, -50}, 18);
    const auto* task = require<Boss7TaskConfig>().find(data.floor);
    // A floor without a task keeps a goal of 0 and gets no rewards, no _got and no ways to other
    // floors.
    if (!task) return;
    _goal = task->taskDst;
    std::size_t count = std::min(task->taskRewardList.size(), MostRewards);
    for (std::size_t i = 0; i < count; ++i)
        _root->add<ItemCell>(task->taskRewardList[i])->scale(CellScale)->pos(Side + CellStep * float(i), -120);
    _got = _root->add<Sprite>("word/fuli_yilingqua.png")->name("got")->scale(1.4f);
    // Half the row's length puts the picture over its middle: three cells give Side + 90.
    _got->pos(Side + CellStep * float(count) / 2, -93);
    addWay(task->prev, L("fairyland_qianwangshangyiceng"), "fairyland_find_prev_floor", Width / 2 - 62);
    addWay(task->next, L("fairyland_qianwangxiayiceng"), "fairyland_find_next_floor", Width / 2 + 62);
}

void FairylandInfoPage::addBuff(const FairylandInfoData& data) {
    constexpr float Y = -176;
    const BossOtherConfig& other = the<CopyManager>().getBossSceneOtherCfg();
    line(_root.get(), L("fairyland_zengqiangzhanli"), {Side, -134});
    auto* cell = _root->add<ItemCell>(other.buffShow)->scale(CellScale)->pos(Side, -204);
    // Copies the callback, as the tap comes after doLoad has returned and must not lean on its
    // data.
    cell->onTap({this, [show = data.showItemInfoFunc] { show(); }});
    auto* price = word(_root.get(), format("(%d", other.bossSevenBuffCost.amount), {76, Y}, 18, Palette::COLOR_NEW_10);
    price->anchor(0, .5f);
    // The bracket opened in the price is closed behind the icon. Both are placed from the price's
    // measured width, so a longer number pushes them along.
    float x = 76 + price->width();
    _root->add<Sprite>(GameUtil::getPropIcon(other.bossSevenBuffCost.currency))->size(24, 24)->pos(x + 14, Y);
    word(_root.get(), ")", {x + 30, Y}, 18, Palette::COLOR_NEW_10);
    _use = _root->add<Button>(UIUtil::YELLOW, L("fairyland_shiyong"), 18)
               ->size(80, 36)
               ->pos(Width - 52, Y)
               ->onTap(data.useItemFunc);
    showUsed(_use, data.isHaveBuff);
}

void FairylandInfoPage::addWay(const ObjId& gate, std::string_view text, std::string_view reason, float x) {
    // An empty gate means that there is no floor to go to on this side, so no button is made.
    if (gate.empty()) return;
    _root->add<Button>(UIUtil::BLUE, text, 16)->size(116, 34)->pos(x, -228)->onTap({this, [gate, reason] {
                                                                                        sendHero(reason,
                                                                                                 {.toObjId = gate});
                                                                                    }});
}

void FairylandInfoPage::updateKillNum(int killNum) {
    _kills->set(L("fairyland_jishashuliang", killNum, _goal));
    // Reaching the goal exactly is enough: 20 kills of 20 show the picture. _got is null on a
    // floor without a task.
    if (_got) _got->visible(_goal <= killNum);
}

bool FairylandInfoPage::hasBuff() {
    return the<SkillManager>().getBuffList().contains(the<CopyManager>().getBossSceneOtherCfg().bossSevenBuffId);
}
// Each floor has its own bit: a keyFlag of 6, binary 110, opens floors 1 and 2 but not 3. The
// limit of 30 keeps the shifted 1 a positive 32-bit int.
bool FairylandInfoPage::isOpen(int floor, int keyFlag) { return floor <= 30 && (keyFlag & 1 << floor); }
void FairylandInfoPage::showBuff() { showUsed(_use, hasBuff()); }

void FairylandInfoPage::onGateWayEvent(const GateWayEvent& gate) {
    auto& floors = require<Boss7TaskConfig>();
    const auto* here = floors.find(_floor);
    // Enters without a question if the floor is not in the table, the gate is not the one to the
    // next floor, or that floor is open already. On floor 2 a keyFlag of 6 leads on to the
    // question, while 14 lets the hero through.
    if (!here || here->next != gate.objId || isOpen(_floor + 1, gate.keyFlag)) return gate.enterFunc();
    // The price stands in the row of the floor to be entered, not of the one he is on.
    if (const auto* next = floors.find(_floor + 1)) askForKeys(next->costKeyNum, gate.enterFunc);
}

void FairylandInfoPage::askForKeys(int cost, const Callback<void()>& enter) {
    // The handler runs later, so it holds its own copies of the cost and the callback.
    the<AlertManager>().showAlert(
        {.alertType = "fairyland_next_floor",
         .content = L("fairyland_xiayicengtishi", cost),
         .finishHandler = {this,
                           [cost, enter](AlertMode answer) {
                               if (answer != AlertMode::YES) return;
                               auto& bag = the<BagManager>();
                               ItemId key = the<CopyManager>().getBossSceneOtherCfg().bossSevenKey;
                               // Keys are counted when the player answers, not when the question
                               // is shown, as the bag may have changed in between. Nothing is
                               // taken from the bag here; enter is just called.
                               if (bag.getItemCount(key) >= cost) return enter();
                               const ItemConfig* item = bag.getItemCfg(key);
                               the<TipsWordManager>().showKey("fairyland_shuliangbuzu", item ? item->name : "");
                           }},
         .size = {450, 235}});
}

// ---- the bosses

void FairylandBossInfoPage::registerAll(bool isRegister) {
    registerCmd(&FairylandBossInfoPage::onNear, isRegister);
    registerCmd(&FairylandBossInfoPage::onHurts, isRegister);
    registerCmd(&FairylandBossInfoPage::onBosses, isRegister);
    registerCmd(&FairylandBossInfoPage::onEnter, isRegister);
    registerCmd(&FairylandBossInfoPage::onLeave, isRegister);
}

void FairylandBossInfoPage::dispose() {
    // All pages of this type share the timer's key. A repeated dispose must not remove a timer
    // that a later page has started, so the check has to come before the base marks this page as
    // disposed.
    if (!isDisposed()) the<SchedulerCaller>().removeCaller(RefreshTimer);
    FairylandPage::dispose();
}

void FairylandBossInfoPage::doLoad(const Data&) {
    addGround(PageHeight);
    addTitle();
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
    if (scene && !scene->monsterpos.empty())
        for (const auto& [bossId, places] : scene->monsterpos.front())
            if (!places.empty() && require<Boss7Config>().find(bossId)) _places[bossId] = places.front();

    _all = _root->add<Node>()->pos(0, -42);
    _list = _all->add<BossList>(160, TapFunc{this, &FairylandBossInfoPage::findBoss}, false);
    line(_all.get(), L("copy_kuafujianglishuoming"), {Side, -184}, 20);
    buildRanks();
    // Both views stay hidden until an answer tells which of them is wanted.
    _all->visible(false);
    _one->visible(false);
    request(CGGetNearBossInfoReq{});
}

void FairylandBossInfoPage::buildRanks() {
    _one = _root->add<Node>();
    _life = _one->add<BossLife>(L("fairyland_qiangwang"), TapFunc{this, &FairylandBossInfoPage::findBoss})->pos(0, -56);
    _ranks = _one->add<HurtRanks>(Width, 80,
                                  HurtRanks::Heads{L("fairyland_paihang"), L("fairyland_duizhangmingcheng"),
                                                   L("fairyland_shanghai")})
                 ->pos(0, -78);
    _own = line(_one.get(), "", {Side, -198}, 18);
    _one->add<Button>(UIUtil::BLUE, L("fairyland_jiangliyulan"), 18)
        ->size(120, 36)
        ->pos(Width / 2, -228)
        ->onTap({this, &FairylandBossInfoPage::showHelp});
}

void FairylandBossInfoPage::showBosses(bool isShown) {
    _all->visible(isShown);
    _one->visible(!isShown);
}

void FairylandBossInfoPage::setBoss(std::uint32_t bossId, const ObjId& objId) {
    // Remembers the boss first, for findBoss and onLeave. The view itself changes only when the
    // hurt list arrives.
    _bossId = bossId;
    _bossObj = objId;
    request(CGGetBossHurtListReq{bossId});
}

void FairylandBossInfoPage::onNear(const GCGetNearBossInfoRsp& near) {
    // A monsterId of 0 means that no boss is near, so all of them are asked for.
    if (near.monsterId) setBoss(near.monsterId, near.objId);
    else request(CGGetSceneBossHPListReq{});
}

void FairylandBossInfoPage::onBosses(const GCGetSceneBossHPListRsp& bosses) {
    std::vector<SceneBoss> rows;
    for (const auto& [bossId, boss] : bosses.bossInfoMap) rows.push_back({bossId, boss.hurtRate, boss.name});
    // The highest rate comes first: 40, 100 and 70 become 100, 70 and 40.
    std::ranges::stable_sort(rows, std::greater(), &SceneBoss::hpRate); // by id among equals, as the map is
    _list->update(rows);
    // Asks for the list anew while all bosses are shown; onHurts ends this.
    the<SchedulerCaller>().addCaller(RefreshTimer, {this, [this] { request(CGGetSceneBossHPListReq{}); }}, 0, 5);
    showBosses(true);
}

void FairylandBossInfoPage::onHurts(const GCGetBossHurtListRsp& hurts) {
    std::vector<HurtRank> rows;
    for (const HurtRow& row : hurts.hurtList)
        rows.push_back({int(rows.size()) + 1, row.playerName, format("%.1f", row.hurt * 100)});
    _ranks->set(std::move(rows));
    _life->set(hurts.hpRate * 100);
    _own->set(L("copy_new_wodeshanghai") + Palette::COLOR_NEW_10_STR + percent(hurts.hurt * 100));
    // Without this a further list of bosses would arrive and onBosses would switch the view back.
    the<SchedulerCaller>().removeCaller(RefreshTimer);
    showBosses(false);
}

void FairylandBossInfoPage::onEnter(const GCObjEnterNotify& objs) {
    // The first known boss in the message is taken; other monsters are passed over.
    for (const ObjRecord& obj : objs.monsterList)
        if (_places.contains(obj.objType)) return setBoss(obj.objType, obj.objId);
}

void FairylandBossInfoPage::onLeave(const GCObjLeaveNotify& objs) {
    // Compares the object and not the kind of boss, so the leaving of anything else changes
    // nothing.
    if (!_bossId || std::ranges::find(objs.objList, _bossObj) == objs.objList.end()) return;
    _bossId = 0;
    _bossObj = {};
    request(CGGetSceneBossHPListReq{});
}

void FairylandBossInfoPage::findBoss(Button* target) {
    // Serves two sorts of button. A name that is a number, such as "12", picks that boss; any
    // other text parses as 0 and falls back to the boss he stands at.
    std::uint32_t named = std::uint32_t(std::strtoul(target->name().c_str(), nullptr, 10));
    auto place = _places.find(named ? named : _bossId);
    // Without a known place the hero is not sent anywhere.
    if (place == _places.end()) return;
    sendHero("fairyland_find_boss", {.worldPt = place->second, .selectData = {.autoAttack = true}});
}

// ---- the buff's item

void FairylandItemInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<FairylandItemInfoData>();
    Size screen = the<Scene>().size();
    // Three times the screen's size, so that the shield still covers it when the page does not sit
    // at its centre.
    NodeUtil::newShield(_root.get(), data.closeFunc, data.opacity)->size(screen.width * 3, screen.height * 3);
    auto* window = _root->add<Window>(Size{280, 330}, "", WindowType::SpecialLevel)->onClose(data.closeFunc);
    // Claims touches on the window's ground, so that they do not go on to the shield, which would
    // close the page.
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{256, 306})->onTouch([](const TouchEvent&) {
        return true;
    });
    // The item may be missing from the table; name and description are then left empty.
    const ItemConfig* item = the<BagManager>().getItemCfg(data.itemId);
    window->add<Label>(item ? item->name : "", 20, Palette::COLOR_NEW_6)->anchor(.5f, .5f)->pos(0, 126);
    window->add<ItemCell>(data.itemId, ItemCellParam{.bind = 1, .notShowDetail = true})->anchor(.5f, .5f)->pos(0, 66);
    window->add<RichText>("#727272" + (item ? item->desc : ""), 20)->wrap(220)->anchor(.5f, 1)->pos(0, 16);
    auto* use = window->add<Button>(UIUtil::YELLOW, L("fairyland_shiyong"), 20)
                    ->size(120, 44)
                    ->pos(0, -122)
                    ->onTap(data.useFunc);
    showUsed(use, data.isHaveBuff);
}

ZK_PAGE(FairylandInfoPage)
ZK_PAGE(FairylandBossInfoPage)
ZK_PAGE(FairylandItemInfoPage)

} // namespace zk
