/*
 * Runs the panel of a duel: the lives and health of both fighters, the wait before the start and
 * two buffs to buy. Messages write into _info, which refresh hands to the page. initUI takes the
 * start lock and turns automatic fighting off; onStart gives both back when the countdown ends,
 * and leaving or disposal also frees the lock. A bought buff is locked for a while, counted down
 * by a timer that both buffs share. A trial does not ask for the game and sets no such locks.
 */
#include "module/modules/CopyModule/ui/GoldBattlePanel.h"

#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "state/battle/GoldBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldObj.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCrossPVPBuyBuffReq, GCAddBuffNotify)

namespace {

using namespace ENUM::BUFF_ID;

constexpr std::string_view StartLock = "gold_battle_start", LockTimer = "gold_battle_lock_time_update";
constexpr int Lives = 5, TrialLives = 3, ReliveAbove = 2;
constexpr int BuyPause = 30, WarnPause = 30;     // seconds
constexpr int WarnAt = 6, WarnChance = 60;       // before the start, in percent
constexpr int UsualStay = 60, BelowThePanel = 9; // the panel is at 10, and can be used meanwhile
constexpr Point ArrowAt{264, -187};              // beside both

// Each buff has its own timer name, so the pause after one warning does not replace or end that of
// the other.
std::string_view warnTimer(int buff) {
    return buff == MIYAO ? "update_buff_tips1_schedule" : "update_buff_tips2_schedule";
}

} // namespace

void GoldBattlePanel::initUI() {
    auto& role = the<RoleManager>();
    const PlayerRecord* human = role.getHumanData();
    _info.selfInfo = {.lifeCount = Lives,
                      .name = GameUtil::getServerAndName(role.getPlayerId(), human ? human->getRoleName() : ""),
                      .hp = role.getProp(RoleProp::hp),
                      .maxHp = role.getProp(RoleProp::maxHp)};
    _info.rivalInfo.lifeCount = _isTrial ? TrialLives : Lives;
    // A trial does not register onGame, so the rival's name has to be set here.
    if (_isTrial) _info.rivalInfo.name = L("gold_battle_shenmixuanshou");
    _info.buff1 = {MIYAO, 30, "icon/item/icon_miyao.png", L("gold_battle_shiyongmiyao")};
    _info.buff2 = {DALIWAN, 20, "icon/item/icon_daliwan.png", L("gold_battle_shiyongyaowan")};
    _info.useFunc = {this, &GoldBattlePanel::useBuff};
    _info.showBuffFunc = {this, &GoldBattlePanel::showBuff};
    // A trial has all it needs and draws at once, while a real duel asks the server first and
    // draws from the answer.
    if (_isTrial) refresh();
    else request(CGCrossPVPGetGameReq{});
    the<CopyManager>().showExitBtn(true, UsualStay);
    the<LockManager>().lock(StartLock);
    the<HangupManager>().setHangup(false);
}

void GoldBattlePanel::registerAll(bool isRegister) {
    if (!_isTrial) registerCmd(&GoldBattlePanel::onGame, isRegister);
    registerCmd(&GoldBattlePanel::onLives, isRegister);
    registerCmd(&GoldBattlePanel::onBuffs, isRegister);
    registerCmd(&GoldBattlePanel::onError, isRegister);
    registerCmd(&GoldBattlePanel::onDead, isRegister);
    registerCmd(&GoldBattlePanel::onRelive, isRegister);
    registerCmd(&GoldBattlePanel::onAttributes, isRegister);
    addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &GoldBattlePanel::onTarget, isRegister);
    addEvent(EventName::COPY_LEAVE, &GoldBattlePanel::release, isRegister);
}

void GoldBattlePanel::dispose() {
    if (!isDisposed()) {
        for (std::string_view timer : {LockTimer, warnTimer(MIYAO), warnTimer(DALIWAN)})
            the<SchedulerCaller>().removeCaller(timer);
        // Covers a panel that goes away before the countdown has ended; the start lock would
        // otherwise stay.
        release();
        the<ModuleManager>().close(FightWaitData::key);
        _details.dispose();
        _pages.dispose();
        the<CopyManager>().showExitBtn(false);
    }
    CopyInfoUI::dispose();
}

// ---- the two fighters

GoldBattleInfoPage* GoldBattlePanel::page() const { return dynamic_cast<GoldBattleInfoPage*>(_pages.current()); }

void GoldBattlePanel::refresh() {
    if (auto* shown = page()) shown->updatePage(_info);
    else _pages.show("GoldBattleInfoPage", _root.get(), _info);
}

void GoldBattlePanel::onGame(const GCCrossPVPGetGameRsp& game) {
    // Lives and health are taken from the answer, while the player's greatest health stays as
    // initUI read it.
    _info.selfInfo.lifeCount = game.lifeCount;
    _info.selfInfo.hp = game.hp;
    if (game.player) takeRival(*game.player);
    refresh();
    if (_isWaiting) showArrow(true);
}

void GoldBattlePanel::takeRival(const GoldBattleRival& rival) {
    _info.rivalInfo.lifeCount = rival.lifeCount;
    // The name is built once, when the rival's id is first known, and later messages leave it
    // alone.
    if (_info.rivalInfo.name.empty() && !rival.playerId.empty())
        _info.rivalInfo.name = GameUtil::getServerAndName(rival.playerId, rival.roleName);
    takeRivalHp(rival.hp, rival.maxHp);
}

// His most is known from the first time that it is told.
void GoldBattlePanel::takeRivalHp(std::int64_t hp, std::int64_t maxHp) {
    _info.rivalInfo.hp = hp;
    // A value of 1 or less counts as not yet known. After 8000 has been stored, a later 9000 does
    // not replace it.
    if (_info.rivalInfo.maxHp <= 1) _info.rivalInfo.maxHp = maxHp;
}

void GoldBattlePanel::onLives(const GCCrossPVPUpdateLifeNotify& lives) {
    _info.selfInfo.lifeCount = lives.lifeCount;
    _info.rivalInfo.lifeCount = lives.otherLifeCount;
    refresh();
}

void GoldBattlePanel::onAttributes(const GCPlayerAttrBroadcast& change) {
    auto hp = change.baseAttr.find(RoleProp::hp);
    // Broadcasts about other attributes are passed over. One with health belongs to the player if
    // the id is his, and to the rival otherwise.
    if (hp == change.baseAttr.end()) return;
    bool isOwn = change.playerId == the<RoleManager>().getPlayerId();
    (isOwn ? _info.selfInfo : _info.rivalInfo).hp = hp->second;
    refresh();
}

void GoldBattlePanel::onTarget(const TargetEvent& target) {
    if (target.objInfo && target.objInfo->getObjId() != the<RoleManager>().getPlayerId())
        takeRivalHp(target.objInfo->record.hp, target.objInfo->record.maxHp);
}

// ---- the start, and death

void GoldBattlePanel::updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) {
    // Only the first report sets the clock and opens the wait; repeated ones would start the
    // countdown again.
    if (std::exchange(_knowsTime, true)) return;
    the<CopyManager>().showExitBtn(true, state.time);
    const GoldBattleConfig* battle = require<GoldBattleConfig>().find(1);
    // The time passed is the copy's length less what is left: 300 with 290 left gives 10. A ready
    // time of 15 then still opens the wait, while one of 10 starts the fight at once. Missing rows
    // count as 0.
    int ready = battle ? battle->readyTime : 0, passed = copy ? subClamped(copy->copyTime, state.time) : 0;
    if (ready <= passed) return onStart(0);
    // The panel may be made anew while an earlier one's countdown runs, which would then free nobody.
    FightWaitData wait{.funcName = "waitStart2",
                       .layer = LAYER::MAIN_LAYER,
                       .zorder = BelowThePanel,
                       .time = ready,
                       .callback = {this, &GoldBattlePanel::onStart}};
    the<ModuleManager>().open(FightWaitData::key, Data(std::move(wait)), true);
}

void GoldBattlePanel::onStart(int secondsLeft) {
    // The countdown calls this with the seconds left. At 0 or below the player is freed, the arrow
    // goes and automatic fighting begins; updateUI calls it directly with 0 when the wait is
    // already over.
    if (secondsLeft <= 0) {
        release();
        _isWaiting = false;
        showArrow(false);
        return the<HangupManager>().setHangup(true);
    }
    if (_isTrial || secondsLeft != WarnAt) return;
    // Each buff is drawn separately, and a draw of 60 or less shows the warning. A buff that the
    // player has locked by buying it is left out.
    for (int id : {MIYAO, DALIWAN})
        if (randomInt(1, 100) <= WarnChance && !_useLockTime.contains(id)) warn(id);
}

void GoldBattlePanel::release() { the<LockManager>().unlock(StartLock); }

void GoldBattlePanel::onDead(const GCPlayerDeadNotify&) {
    const GoldBattleData& battle = the<GoldBattleManager>().getBattleData();
    // Compares with a strict greater-than: the wait opens with 3 lives and not with 2. It also
    // needs a known rival, whose lives it shows.
    if (battle.lifeCount > ReliveAbove && battle.rivalInfo)
        the<ModuleManager>().open(FightWaitData{
            .funcName = "waitRelive", .selfLife = battle.lifeCount, .otherLife = battle.rivalInfo->lifeCount});
}

void GoldBattlePanel::onRelive(const GCPlayerReliveRsp&) {
    the<HangupManager>().delayResumeHangup();
    // The countdown and the wait for revival are opened under the same key, so this closes
    // whichever is there.
    the<ModuleManager>().close(FightWaitData::key);
}

// ---- buffs

// Points at them until one is bought or the fight begins.
void GoldBattlePanel::showArrow(bool isShown) {
    if (!isShown && _arrow) std::exchange(_arrow, nullptr)->remove();
    // One arrow at most: a second call to show it finds _arrow set and returns.
    if (!isShown || _arrow) return;
    _arrow = _root->add<Sprite>("image/jianchi_jiantou.png")->flip(true)->anchor(0, .5f)->pos(ArrowAt);
    _arrow->run(sequence({moveBy(.4f, {10, 0}), moveBy(.4f, {-10, 0})})->forever());
}

void GoldBattlePanel::useBuff(int id) {
    // The pause is checked first, so its remaining seconds are told even if the buff is already
    // active.
    if (auto lock = _useLockTime.find(id); lock != _useLockTime.end())
        return the<TipsWordManager>().showKey("gold_battle_shaohouchongshi", lock->second);
    if (the<SkillManager>().getBuffList().contains(id))
        return the<TipsWordManager>().showKey("gold_battle_yijingyoubuff");
    if (!_isTrial) {
        // The lock and _asked are set before the request goes out, so that a refusal can be traced
        // to this buff and its lock undone.
        _useLockTime[_asked = id] = BuyPause;
        // One timer counts for both buffs. Adding it only when absent keeps the running count of
        // the other buff even.
        if (!the<SchedulerCaller>().hasCaller(LockTimer))
            the<SchedulerCaller>().addCaller(LockTimer, {this, &GoldBattlePanel::updateLocks}, 0, 1);
        showArrow(false);
    }
    request(CGCrossPVPBuyBuffReq{id});
}

void GoldBattlePanel::updateLocks() {
    // Goes over a copy, because the loop erases from the map itself. A lock of 30 becomes 29 on
    // the first tick; one of 1 is erased and its button gets its usual text back.
    for (auto [id, before] : std::map(_useLockTime)) {
        int left = before - 1;
        if (left > 0) _useLockTime[id] = left;
        else _useLockTime.erase(id);
        if (auto* shown = page())
            shown->updateBuffBtn(id, left > 0, left > 0 ? L("copy_new_miaokeyong", left) : buff(id).txt);
    }
    if (_useLockTime.empty()) the<SchedulerCaller>().removeCaller(LockTimer);
}

// Whoever had too little gold tries again as soon as he has more.
void GoldBattlePanel::onError(const GCError&) {
    // The error is taken to concern the last buff asked for. With nothing outstanding _asked is 0,
    // no lock is erased and the method returns.
    int refused = std::exchange(_asked, 0);
    if (!_useLockTime.erase(refused)) return;
    if (auto* shown = page()) shown->updateBuffBtn(refused, false, buff(refused).txt);
}

void GoldBattlePanel::showBuff(int id) {
    constexpr float Below = 150;
    // Closes the details of the other buff, if they are open, before showing the new ones.
    closeBuff();
    const BuffConfig* cfg = the<SkillManager>().getBufferCfg(id);
    GoldBattleBuffData data{.buffId = id,
                            .name = cfg ? cfg->name : "",
                            .desc = cfg ? cfg->desc : "",
                            .icon = buff(id).icon,
                            .closeFunc = {this, &GoldBattlePanel::closeBuff},
                            .useFunc = _info.useFunc};
    _details.show("GoldBattleBuffPage", _root.get(), data);
    if (auto* shown = _details.current()) shown->pos(the<Scene>().size().width / 2, -Below);
}

void GoldBattlePanel::closeBuff() { _details.dispose(); }

void GoldBattlePanel::onBuffs(const GCAddBuffNotify& notify) {
    for (const BuffRecord& buff : notify.buffList) {
        // Somebody else's buff brings a warning. The player's own clears _asked, so that a later
        // error does not undo the lock of a purchase that went through.
        if (buff.targetId != the<RoleManager>().getPlayerId()) warn(buff.buffId);
        else if (buff.buffId == _asked) _asked = 0;
    }
}

void GoldBattlePanel::warn(int id) {
    // The id is tested before the insert, so other buffs do not enter the set. A failed insert
    // means that this warning is still in its pause.
    if ((id != MIYAO && id != DALIWAN) || !_buffTipsLock.insert(id).second) return;
    the<TipsWordManager>().showKey(id == MIYAO ? "gold_battle_duishoumiyao" : "gold_battle_duishoudaliwan");
    // Runs once after 30 seconds and allows the same warning again.
    the<SchedulerCaller>().addCaller(warnTimer(id), {this, [this, id] { _buffTipsLock.erase(id); }}, 1, WarnPause);
}

} // namespace zk
