#include "state/world/HangupManager.h"

#include "events/Combat.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"

namespace zk {

ZK_MANAGER(HangupManager)

namespace {

constexpr std::string_view FightTimer = "HangupManager_fight", ResumeTimer = "HangupManager_resume";
constexpr double FightStep = .2, ResumeTime = 3;

bool mayFight() {
    const WorldConfig* scene = the<WorldManager>().getQuarnel().getWorldCfg();
    return !scene || scene->autoAttack;
}

} // namespace

void HangupManager::registerAll(bool isRegister) {
    addEvent(EventName::WORLD_ENTER_END, &HangupManager::onEnterWorld, isRegister);
}

// What a copy has begun ends with it, also where the server leads the hero out.
void HangupManager::onEnterWorld() {
    bool wasInCopy = std::exchange(_inCopy, the<RoleManager>().getCopyId() != 0);
    if (!wasInCopy) _before = true; // a tower begins with it, whatever he chose in the last one
    if (_on && (!mayFight() || (wasInCopy && !_inCopy))) setHangup(false);
}

void HangupManager::clear() {
    removeResumeCaller();
    the<SchedulerCaller>().removeCaller(FightTimer);
    _on = _before = _beforeDead = _inCopy = false;
}

void HangupManager::setHangup(bool on) {
    on = on && mayFight();
    if (on == _on) return;
    _on = on;
    if (on) the<SchedulerCaller>().addCaller(FightTimer, {this, &HangupManager::fight}, 0, FightStep);
    else {
        the<SchedulerCaller>().removeCaller(FightTimer);
        the<WorldProcessManager>().getObjSkillProcessor().cancel();
    }
    for (std::string_view event : {EventName::MAP_AUTO_ATTACK, EventName::HERO_BATTLE_AUTO_FIGHTING})
        the<EventManager>().dispatchEvent(event, on);
}

void HangupManager::delayResumeHangup() {
    if (std::exchange(_beforeDead, false))
        the<SchedulerCaller>().addCaller(ResumeTimer, {this, [this] { setHangup(true); }}, 1, ResumeTime);
}

void HangupManager::removeResumeCaller() { the<SchedulerCaller>().removeCaller(ResumeTimer); }

// The strongest skill that is ready and set to be cast by itself, else the plain attack.
void HangupManager::fight() {
    auto& caster = the<WorldProcessManager>().getObjSkillProcessor();
    if (the<LockManager>().islock() || the<SkillManager>().isSkillDisabled() || the<TaskFindWayManager>().isOnWay() ||
        caster.isBusy() || !caster.target())
        return;
    if (the<WorldManager>().getHero()->isWalking()) return; // the player leads him somewhere
    std::vector<PlayerSkill*> slots = the<SkillManager>().getBattleSkill();
    for (std::size_t slot = slots.size(); slot > 0; --slot) {
        const PlayerSkill* skill = slots[slot - 1];
        if (skill && (slot == 1 || skill->isAuto) && caster.attack(skill->skillType, skill->skillLevel)) return;
    }
}

} // namespace zk
