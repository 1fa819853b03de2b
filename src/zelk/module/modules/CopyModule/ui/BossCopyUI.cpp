/*
 * Keeps a panel in step with the field bosses of a scene. Loading reads their places from the
 * tables, then asks whether the player stands at one. If so, the hurt list is asked for and drawn
 * by the derived panel; if not, the list of all bosses is shown and asked for again at intervals.
 * Bosses that enter or leave his view switch between the two. A trigger each second counts down
 * the rows of fallen bosses, and their tombs are set up or removed as lists arrive.
 */
#include "module/modules/CopyModule/ui/BossCopyUI.h"

#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "events/Combat.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/fight/FightParts.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/ObjDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "tables/Monster.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr std::string_view SecondTrigger = "boss_ui_update_refresh_time";
constexpr std::uint32_t Tomb = 0x60200112;
// Rows of the main list have slots from 1 and those of the other list from 101, so a slot alone
// tells which list to update.
constexpr int ListInterval = 5, OtherRows = 100; // rows of the other bosses are numbered from there on
constexpr Color Red = Palette::COLOR_NEW_14;

std::string timeText(double seconds) { return DateUtil::getTimeStr3(seconds) + L("boss_houshuaxin"); }

} // namespace

void BossCopyUI::registerAll(bool isRegister) {
    registerCmd(&BossCopyUI::onObjEnterNotify, isRegister);
    registerCmd(&BossCopyUI::onObjLeaveNotify, isRegister);
    registerCmd(&BossCopyUI::onGetNearBossRsp, isRegister);
    registerCmd(&BossCopyUI::onBossHurtListRsp, isRegister);
    // The handler is virtual, so the answer reaches the version of the derived panel.
    registerCmd(&BossCopyUI::onBossListRsp, isRegister);
}

void BossCopyUI::doLoad(const Data&) {
    _uiNode = _root->add<CopyUINode>()->z(99);
    _uiNode->setHd("RuleClicked", {this, &BossCopyUI::onRuleClicked});
    _uiNode->setHd("FindBossClicked",
                   {this, [this](const Data& boss) { onFindBossClicked(boss.as<std::uint32_t>()); }});
    _uiNode->setHd("OtherBossClicked", {this, &BossCopyUI::onOtherBossClicked});
    _uiNode->showBg()->showRuleBtn(true);
    // Comes before the request, because answers are matched against these bosses and rows of
    // unknown ones are left out.
    findBosses();
    request(CGGetNearNewBossInfoReq{});
    the<TriggerManager>().addSecTrigger(SecondTrigger, {this, &BossCopyUI::updateLeftTime});
    the<EventManager>().dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{.mode = _style.mode});
    the<TipsWordManager>().showKey(_style.tip);
    // Runs last, so that a derived panel finds the node and the bosses ready.
    addOwn();
}

void BossCopyUI::onUnload() {
    // The trigger goes first, since its callback draws on the node that is taken away next.
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    if (auto node = std::exchange(_uiNode, {})) {
        node->dispose();
        node->remove();
    }
}

void BossCopyUI::dispose() {
    if (!isDisposed()) the<CopyManager>().setExitBtnState(false);
    CopyInfoUI::dispose();
}

// What lies beside the panel would take its place.
void BossCopyUI::expand(bool isExpand) {
    if (!isExpand) _uiNode->showOtherInfo({});
    CopyInfoUI::expand(isExpand);
}

// ---- the bosses of the scene

void BossCopyUI::findBosses() {
    int sceneId = the<WorldManager>().getQuarnel().getWorldId();
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(sceneId);
    // Without places no boss is known, and the lists stay empty.
    if (!scene || scene->monsterpos.empty()) return;
    const auto* own = require<BossNewSceneConfig>().find(sceneId);
    for (const auto& [id, places] : scene->monsterpos.front()) {
        const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(id);
        if (!monster || places.empty()) continue;
        std::string level = "Lv." + std::to_string(monster->level);
        // The first text carries colour codes for the panel; the plain one serves the tomb and the
        // walk.
        Boss boss{places.front(), "#ff8f16" + monster->name + "#ffffff" + level, monster->name + level};
        // A boss without an entry in the scene's table keeps order 0.
        if (own)
            if (auto order = own->monsterList.find(id); order != own->monsterList.end()) boss.order = order->second;
        // Made from the monster's id, so the same tomb is found again with every list: monster 501
        // gives monster_tombstore_501.
        boss.tomb = "monster_tombstore_" + std::to_string(id);
        _bosses[id] = std::move(boss);
    }
}

void BossCopyUI::onGetNearBossRsp(const GCGetNearNewBossInfoRsp& near) {
    // An id of 0 means that he stands at none.
    if (near.monsterId) follow(near.monsterId, near.objId);
    else requestAllBossList();
}

void BossCopyUI::onObjEnterNotify(const GCObjEnterNotify& objs) {
    // If several come into view at once, the first that the panel follows is taken.
    auto boss = std::ranges::find_if(objs.monsterList, [this](const auto& obj) { return isFollowed(obj.objType); });
    if (boss != objs.monsterList.end()) follow(boss->objType, boss->objId);
}

void BossCopyUI::follow(std::uint32_t bossId, const ObjId& objId) {
    // The boss id later keeps this boss out of the other list; the object id tells when it leaves
    // his view.
    _curBossId = bossId, _curBossObjId = objId;
    request(CGGetNewBossHurtListReq{bossId});
}

void BossCopyUI::onObjLeaveNotify(const GCObjLeaveNotify& objs) {
    // With no boss followed, or another object gone, the panel stays as it is.
    if (_curBossObjId.empty() || std::ranges::find(objs.objList, _curBossObjId) == objs.objList.end()) return;
    _curBossId = 0, _curBossObjId.clear();
    requestAllBossList();
}

// ---- what is shown

void BossCopyUI::onBossHurtListRsp(const GCGetNewBossHurtListRsp& hurts) {
    // Stops the regular request for the list while a boss is shown. For a fallen one, the answer
    // to the request below starts it again.
    _showBossListTime = 0;
    if (hurts.hpRate <= 0) {
        _walk.onFallen(hurts.monsterId);
        requestAllBossList();
    } else {
        _uiNode->showBossList({});
        _uiNode->showOtherBossBtn(true);
    }
    // Called for a fallen boss as well, so each panel has to look at the life itself.
    showBoss(hurts);
}

BossRow BossCopyUI::rowOf(const GCGetNewBossHurtListRsp& hurts) const {
    auto boss = _bosses.find(hurts.monsterId);
    return {.bossId = hurts.monsterId,
            .bossName = boss == _bosses.end() ? "" : boss->second.name,
            .hp = hurts.hpRate,
            .hpText = FightLook::percent(hurts.hpRate * 100)};
}

std::vector<BossRow> BossCopyUI::rows(const GCGetSceneNewBossHPListRsp& bosses, std::uint32_t without, int firstSlot) {
    std::vector<BossRow> rows;
    for (const auto& [id, state] : bosses.bossInfoMap) {
        auto boss = _bosses.find(id);
        if (boss == _bosses.end() || id == without) continue;
        // One number has two meanings: up to 1 it is the share of life left, above that the time
        // of return. So .35 is a boss with 35 percent, while 90000 is a fallen one that the
        // default backIn brings back in 90 seconds. Written as a negation, the test also counts a
        // value that is no number as present, and the line for hp then makes it 0.
        bool isThere = !(state.hurtRate > 1);
        rows.push_back({.bossId = id,
                        .bossOrder = boss->second.order,
                        .bossName = boss->second.name,
                        .hp = isThere && std::isfinite(state.hurtRate) ? std::max(0., state.hurtRate) : 0,
                        .refreshTime = isThere ? 0 : state.hurtRate,
                        .hpHide = hidesLife(id)});
    }
    // Bosses of equal order keep the order in which the answer lists them.
    std::ranges::stable_sort(rows, {}, &BossRow::bossOrder);
    // Only rows of the latest answer count down; slots left from an earlier one would write into
    // rows that have changed.
    _refreshTimes.clear();
    // Needs the sorted rows, as the slot follows from the place: the third row is 3 in the main
    // list and 103 in the other.
    for (std::size_t i = 0; i < rows.size(); ++i) countDown(rows[i], firstSlot + int(i));
    return rows;
}

void BossCopyUI::countDown(BossRow& row, int slot) {
    Boss& boss = _bosses[row.bossId];
    // A derived panel may give zero or less here, and the boss then counts as back.
    double seconds = row.refreshTime > 0 ? backIn(row.refreshTime) : 0;
    if (seconds > 0) {
        boss.leftTime = _refreshTimes[slot] = seconds;
        row.hpText = timeText(seconds);
        row.hpColor = Red;
        // Lets a walk that leads to this boss learn that it has fallen.
        _walk.onFallen(row.bossId);
    } else {
        row.hpText = FightLook::percent(row.hp * 100);
    }
    // Also called for a living boss, whose old tomb has to go.
    showTomb(boss, seconds > 0);
}

void BossCopyUI::showAllBossList(const GCGetSceneNewBossHPListRsp& bosses, bool reload) {
    _uiNode->showOtherInfo({});
    _uiNode->showOtherBossBtn(false);
    // Leaves no boss out, as 0 is the id for none.
    _uiNode->showBossList(rows(bosses, 0, 1), reload);
    _showBossListTime = ListInterval;
}

void BossCopyUI::showOtherBossList(const GCGetSceneNewBossHPListRsp& bosses) {
    _uiNode->showOtherInfo({}); // he may have asked twice
    _uiNode->showOtherInfo(rows(bosses, _curBossId, OtherRows + 1));
}

void BossCopyUI::showTomb(const Boss& boss, bool isDead) {
    GameWorld& world = the<WorldManager>().getQuarnel();
    WorldObj* tomb = world.getObj(boss.tomb);
    if (!isDead) {
        if (tomb) the<WorldManager>().removeObj(boss.tomb);
        return;
    }
    // A rest below one second still gives 1, and the upper bound keeps the conversion to int
    // within its range.
    int left = int(std::clamp(boss.leftTime, 1., 1e9));
    // A tomb that stands already gets the new time and isn't added a second time.
    if (tomb) return tomb->updateFiled("GatherTime", left);
    the<WorldManager>().addObj(new ObjInfo(ObjLayout{.ObjType = Tomb,
                                                     .ObjId = boss.tomb,
                                                     .Category = ObjCategory::NPC,
                                                     .ObjName = boss.sceneName,
                                                     .X = boss.at.x,
                                                     .Y = boss.at.y,
                                                     .LeftTime = left}));
}

// Every second. Once a boss is back, all else waits for the new list.
void BossCopyUI::updateLeftTime(std::int64_t) {
    for (auto& [slot, left] : _refreshTimes) {
        if (--left <= 0) {
            // Erasing ends the life of the element that the loop stands on, so the function must
            // return at once and not go on to the next.
            _refreshTimes.erase(slot);
            return requestAllBossList();
        }
        if (slot > OtherRows) _uiNode->updateOtherBossItem(slot - OtherRows, timeText(left));
        else _uiNode->updateBossItem(slot, timeText(left));
    }
    // Zero means that the list isn't shown. Otherwise it is asked for every fifth second, and the
    // count starts anew before the answer, so a missing answer doesn't end the requests.
    if (!_showBossListTime || --_showBossListTime > 0) return;
    _showBossListTime = ListInterval;
    requestAllBossList();
}

// ---- taps

void BossCopyUI::onRuleClicked() {
    the<ModuleManager>().openOrTell(CopyRuleData{.title = L(_style.title), .rule = L(_style.rule)});
}

void BossCopyUI::onFindBossClicked(std::uint32_t bossId) {
    auto boss = _bosses.find(bossId);
    if (boss == _bosses.end()) return the<TipsWordManager>().showKey("boss_zhaobudaoboss");
    _walk.toBoss(bossId, boss->second.at, boss->second.sceneName);
    _uiNode->showOtherInfo({});
}

void BossCopyUI::onOtherBossClicked() {
    // The node exists while the other list is open, so a second tap closes it.
    if (_uiNode->getNd("OtherNode")) _uiNode->showOtherInfo({});
    else request(CGGetSceneNewBossHPListReq{OtherBosses});
}

} // namespace zk
