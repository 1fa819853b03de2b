/*
 * Turns server messages and a one-second trigger into panels, countdowns and scene changes.
 * Entering a scene settles the result of the last copy, resets the state kept for it and remembers
 * the new processor. A result message then chooses, by copy type, between showing the result,
 * leaving after a countdown, or both, and onSecond runs that countdown out. Activity times live in
 * two collections of their own, which a change of scene leaves alone and load empties.
 */
#include "module/modules/CopyModule/processor/Processor0.h"

#include "base/Log.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/TriggerManager.h"
#include "events/Combat.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "loaddata/Arena.h"
#include "loaddata/Boss.h"
#include "module/ModuleManager.h"
#include "module/manager/WorldTipManager.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_CLASS(Processor0)

namespace {

constexpr std::string_view SecondTrigger = "copy_processor_second_trigger";
constexpr int ActivityLevel = 90, HangupPause = 60;

// When the result of a copy is shown, as its type tells.
enum OpenResult : int { InNextScene = 0, AtOnce = 1, NeverButOut = 2, Never = 3, FailureAtOnce = 4 };

// Copies that the player leaves by himself once he has won, and whose result waits until then.
bool isSolo(int copyType) {
    return CopyUtil::isSingleCopy(copyType) || copyType == CopyDef::Tower || copyType == CopyDef::TowerDefense ||
           copyType == CopyDef::SingleBoss || copyType == CopyDef::PlotBoss;
}

void tellTimes(const CopyTimesEvent& times) {
    the<EventManager>().dispatchEvent(EventName::COPY_INFO_SET_LEFT_TIME, times);
}

} // namespace

void Processor0::registerAll(bool isRegister) {
    registerCmd(&Processor0::onGCPlayerDeadNotify, isRegister, MsgManager::MSG_MAX_LEVEL);
    registerCmd(&Processor0::onGCMonsterDeadNotify, isRegister);
    registerCmd(&Processor0::onGCCopyActivityStateNotify, isRegister);
    registerCmd(&Processor0::onGCCopyResultNotify, isRegister);
    registerCmd(&Processor0::onGCGetAccomplishRewardRsp, isRegister);
    registerCmd(&Processor0::onGCCopyPickItemInfoRsp, isRegister);
    registerCmd(&Processor0::onGCGetCopyInfoRsp, isRegister);
    registerCmd(&Processor0::onGCPVPAwardNotify, isRegister);
    registerCmd(&Processor0::onGCNewBossRelivePreNotify, isRegister);
    addEvent(EventName::MAP_AUTO_ATTACK, &Processor0::onAutoAttack, isRegister);
    addEvent(EventName::HERO_AT_EXIT, &Processor0::onAtExit, isRegister);
}

void Processor0::load(const Data& loadData) {
    BaseProcessor::load(loadData);
    // Emptied before the request, so that its answer fills them from nothing.
    _actTimes.clear(), _announced.clear();
    the<TriggerManager>().addSecTrigger(SecondTrigger, {this, &Processor0::onSecond});
    request(CGGetCopyActivityStateReq{});
}

void Processor0::unload() {
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    BaseProcessor::unload();
}

void Processor0::dispose() {
    // Removed here as well as in unload, so that the ticks end whichever of the two is called.
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    BaseProcessor::dispose();
}

void Processor0::onEnterWorld(int sceneId, WorldConfig* sceneCfg) {
    BaseProcessor::onEnterWorld(sceneId, sceneCfg);
    setCurCopyType(the<CopyManager>().getCopyType(getCurCopyId()));
    setCurTypeCfg(the<CopyManager>().getCopyTypeCfg(getCurCopyType()));
    std::optional<CopyOverData> over; // of the copy that he has just left
    // Built before the reset below and by the old processor, which _current still names. _picked
    // is handed over because onLeaveWorld clears what that processor held itself.
    if (_result && _current) over = _current->getResultData(*_result, _picked);
    _state.reset(), _result.reset(), _picked.reset(), _leaveLeftTime.reset(), _hangupLeftTime.reset();
    _current = &current();
    tellTimes({0, 0, 0});
    reqCopyInfo();
    the<EventManager>().dispatchEvent(EventName::COPY_INFO_RESET_INFO);
    if (over) the<ModuleManager>().open(std::move(*over));
    if (the<CopyManager>().getCopyResultData()) the<ModuleManager>().open("CopyResult");
    // He came into the game, or back to it, as a dead man; or he was taken out of a copy in which he lay.
    if (const Hero* hero = the<WorldManager>().getHero(); hero && hero->isDeath()) showRelive({.objId = "0"});
    else the<ModuleManager>().close(ReliveData::key);
}

// ---- death

void Processor0::onGCPlayerDeadNotify(const GCPlayerDeadNotify& death) {
    the<HangupManager>().setHangupBeforeDead(the<HangupManager>().getHangup());
    const GameWorld& world = the<WorldManager>().getQuarnel();
    if (const WorldConfig* scene = world.getWorldCfg())
        the<ChatManager>().writeSysLog("beKilled",
                                       scene->sceneName.empty() ? std::to_string(world.getWorldId()) : scene->sceneName,
                                       getKillerNameSys(death));
    showRelive(death);
}

std::string Processor0::getKillerNameSys(const GCPlayerDeadNotify& death) {
    bool isPlayer = ObjType::isRole(death.objId) || ObjType::isImage(death.objId);
    return L(isPlayer ? "deadModulePlayer" : "deadModuleMonster") + "." +
           GameUtil::getServerAndName(death.objId, death.objName);
}

void Processor0::showRelive(const GCPlayerDeadNotify& death) {
    // A type with noRelive 1 opens no panel at all; a scene without a type config has neither
    // restriction.
    const CopyTypeConfig* type = getCurTypeCfg();
    if (type && type->noRelive == 1) return;
    bool mayAuto = !type || type->noAutoRelive == 0;
    if (mayAuto && the<SettingManager>().isAutoRelive() && canAutoRelive() > 0)
        the<ModuleManager>().open(getForceReliveData(ReliveWay::Here));
    else the<ModuleManager>().open(current().getReliveData(death));
}

void Processor0::onGCMonsterDeadNotify(const GCMonsterDeadNotify& death) {
    if (death.exp > 0 && death.playerId == the<RoleManager>().getPlayerId() &&
        the<WorldManager>().getObj(death.monsterId))
        the<WorldTipManager>().showEXPEffect(death.monsterId, death.exp);
}

// ---- the end of a copy

void Processor0::onGCCopyResultNotify(const GCCopyResultNotify& result) {
    if (!getCurCopyId() || !isOfThisCopy(result.copyId)) return; // it has come too late
    tellTimes({.overLeftTime = 0});
    switch (getCurTypeCfg() ? getCurTypeCfg()->openResult : int(InNextScene)) {
    case AtOnce: showResult(result); break;
    case NeverButOut: leaveSoon(result); break;
    case Never:
        // Cancels the countdown, so that he stays until he goes by himself.
        _leaveLeftTime.reset();
        if (isSolo(getCurCopyType())) the<ModuleManager>().open(CopyWinData{result});
        break;
    case FailureAtOnce:
        if (result.result != 1) the<ModuleManager>().open(current().getResultData(result));
        // The 0 makes the next tick lead him out, won or lost; the panel of a failure is opened
        // before that.
        _leaveLeftTime = 0;
        break;
    // This case alone keeps the result, for onEnterWorld to show once the countdown has led him
    // out. A scene without a type config comes here too.
    default: _result = result; leaveSoon(result);
    }
}

// Whoever has read it has nothing left to do there, unless its buttons lead elsewhere.
void Processor0::showResult(const GCCopyResultNotify& result) {
    CopyOverData over = current().getResultData(result);
    // A button without a handler, like the one that Processor11 returns, gets the way out. One
    // that has its own keeps it, and a result without leftClick stays as it is.
    if (over.leftClick && !over.leftClick->func) over.leftClick->func = {&current(), &BaseProcessor::toNextScene};
    the<ModuleManager>().open(std::move(over));
}

void Processor0::leaveSoon(const GCCopyResultNotify& result) {
    // A result of 1, or of 0 with param 0, gets the scene's stay; any other gets 0. The division
    // drops the rest, so a delayLeaveTime of 5500 gives 5. onSecond leaves when the count falls
    // below 0, so even a stay of 0 lasts until the next tick.
    bool isUsual = result.result == 1 || (result.result == 0 && result.param == 0);
    int stay = isUsual && getCurSceneCfg() ? getCurSceneCfg()->delayLeaveTime / 1000 : 0;
    _leaveLeftTime = stay;
    if (stay > 0) tellTimes({.leaveLeftTime = stay});
}

void Processor0::onGCGetAccomplishRewardRsp(const GCGetAccomplishRewardRsp& sweep) {
    if (auto over = current().getAccomplishData(sweep)) the<ModuleManager>().open(std::move(*over));
}

// For a result in this scene, or in the next one.
void Processor0::onGCCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& items) {
    _picked = items;
    current().setPickItems(items);
}

void Processor0::onGCGetCopyInfoRsp(const GCGetCopyInfoRsp& state) {
    if (!isOfThisCopy(state.copyId)) return;
    // The count goes on in _copyTime, and onSecond copies it back into _state, so that
    // getCopyState gives the present seconds.
    _state = state, _copyTime = state.time;
    if (const CopyTypeConfig* type = getCurTypeCfg())
        if (auto tip = type->tipsList.find(state.wave); tip != type->tipsList.end())
            the<EventManager>().dispatchEvent(EventName::TIPS_ADD_TEXT_EVENT, tip->second);
    CopyTimesEvent times{.overLeftTime = state.time};
    // Only wave 0 gets a countdown to the start; a delayTime of 3000 gives 3.
    if (state.wave == 0 && getCurSceneCfg() && getCurSceneCfg()->delayTime > 0)
        times.startLeftTime = getCurSceneCfg()->delayTime / 1000;
    tellTimes(times);
}

void Processor0::onGCPVPAwardNotify(const GCPVPAwardNotify& award) {
    int type = getCurCopyType();
    if (type == CopyDef::PVPAcrossReady || type == CopyDef::PVPAcross)
        the<ModuleManager>().open(PVPAcrossAwardData{award});
    else the<ModuleManager>().open(PVPAwardData{award});
}
void Processor0::onGCNewBossRelivePreNotify(const GCNewBossRelivePreNotify& boss) {
    the<ModuleManager>().open(BossReliveData{boss});
}

// ---- every second

void Processor0::onSecond() {
    if (_state && _state->time > 0) _state->time = --_copyTime;
    countActivities();
    // Leaving ends the tick, so the auto-fight countdown below isn't touched in it.
    if (_leaveLeftTime && --*_leaveLeftTime < 0) {
        _leaveLeftTime.reset();
        return current().toNextScene();
    }
    if (_hangupLeftTime && --*_hangupLeftTime <= 0) {
        _hangupLeftTime.reset();
        the<HangupManager>().setHangup(true);
    }
}

void Processor0::onAtExit() { the<ModuleManager>().open("CopyLeave"); }

void Processor0::onAutoAttack(bool isOn) {
    // Turning it on cancels the countdown. Where the type allows it, each turning off starts a
    // full 60 again, and onSecond brings auto-fight back on the 60th tick.
    if (isOn) _hangupLeftTime.reset();
    else if (getCurTypeCfg() && getCurTypeCfg()->hangupValue == 1) _hangupLeftTime = HangupPause;
}

void Processor0::onGCCopyActivityStateNotify(const GCCopyActivityStateNotify& notify) {
    for (auto [id, left] : notify.copyList) {
        // A negative time means announced but not yet open: it is stored as 0 and the id waits in
        // _announced. A later message with 0 or more takes the id out again.
        _actTimes[id] = std::max(0, left);
        if (left < 0) _announced.insert(id);
        else _announced.erase(id);
    }
}

int Processor0::getActTime(int actId) const {
    auto found = _actTimes.find(actId);
    // Below level 90 the answer is 0 although the time goes on counting, so whoever reaches the
    // level gets the right rest.
    return the<RoleManager>().getLevel() < ActivityLevel || found == _actTimes.end() ? 0 : int(found->second);
}

// Those that were announced open by themselves, at a moment that the copy manager knows.
void Processor0::countActivities() {
    // Walks a copy, because the loop erases from the set.
    for (int id : std::set(_announced))
        if (int left = the<CopyManager>().getCopyActivityTime(id); left > 0) {
            _announced.erase(id);
            // One more than is left, since the loop below takes one off in the same tick: 600 is
            // stored as 601 and told as 600.
            _actTimes[id] = left + 1;
        }
    // Walks a copy, as entries are erased on the way. The map is changed before updateAct, so a
    // processor that asks getActTime there gets the new time, or 0 once the entry is gone. An
    // entry stored as 0 drops to -1, is erased and is told once as 0.
    for (auto [id, left] : std::map(_actTimes)) {
        if (--left > 0) _actTimes[id] = left;
        else _actTimes.erase(id), left = 0;
        if (the<RoleManager>().getLevel() >= ActivityLevel) updateAct(id, left);
    }
}

void Processor0::updateAct(int actId, int leftTime) {
    const CopyActConfig* act = the<CopyManager>().getCopyActCfg().find(actId);
    if (!act) return WRITE_ERROR("找不过副本活动配置 actId = " + std::to_string(actId), "copy");
    // Without a copy type there is no processor to ask, so the icon is updated from here. Other
    // activities go to the processor of their own type, whatever scene the player is in.
    if (act->copyType <= 0) return updateActIcon(actId, *act, leftTime);
    if (auto* type = dynamic_cast<BaseProcessor*>(the<CopyManager>().getProcessorByType(act->copyType)))
        type->updateActTime(actId, *act, leftTime);
}

} // namespace zk
