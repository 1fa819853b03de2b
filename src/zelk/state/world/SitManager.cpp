/*
 * Asks the server to let the hero sit and keeps what it reports of minutes and experience.
 * startSit() only sends the request; he counts as sitting once the answer reaches take(), which
 * also serves the answer to stopping. Changes in the world are watched meanwhile, so that walking
 * ends the sitting.
 */
#include "state/world/SitManager.h"

#include "core/Spending.h"
#include "events/Role.h"
#include "events/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(SitManager)
ZK_SPENDS(CGGetSitExpReq, GCPlayerDataUpdata)

constexpr int LeastLevel = 10;

void SitManager::registerAll(bool isRegister) {
    registerCmd(&SitManager::onGCStartSitRsp, isRegister);
    registerCmd(&SitManager::onGCStopSitRsp, isRegister);
    addEvent(EventName::WORLD_OBJS_CHANGE, &SitManager::onWorld, isRegister);
}

void SitManager::clear() {
    _sitting = false;
    _minutes = 0;
    _exp = 0;
}

// The first check that fails gives the reason, so a dead hero of level 5 gets Dead, not
// LevelTooLow. Begins means that the request is sent, and until the answer comes a second call can
// send another.
SitManager::Start SitManager::startSit() {
    const Hero* hero = the<WorldManager>().getHero();
    if (!hero || !the<RoleManager>().getHumanData()) return Otherwise;
    if (_sitting) return Sits;
    if (hero->isDeath()) return Dead;
    if (the<RoleManager>().getLevel() < LeastLevel) return LevelTooLow;
    if (the<EscortManager>().getEscortInfo()) return Escorts;
    if (the<RoleManager>().getHumanData()->getAwakeId() > 0) return Changed;
    if (the<RoleManager>().getCopyId()) return WrongScene;
    if (the<HangupManager>().getHangup()) return Fights;
    if (hero->isWalking()) return Walks;
    request(CGStartSitReq{});
    return Begins;
}

int SitManager::getCurExpRatio() const {
    std::int64_t vip = the<RoleManager>().getProp(RoleProp::vipLevel);
    // Starts at 1, so a player without a matching free option still gets the plain multiple.
    int best = 1;
    for (const SitOption& option : SitOptions)
        if (!option.isUseGold && option.vip <= vip) best = std::max(best, option.ratio);
    return best;
}

void SitManager::take(bool sits, int minutes, std::int64_t exp) {
    // Tells whether the state flips, since answers may repeat it; the panel hears of each answer,
    // the world only of a flip.
    bool changes = std::exchange(_sitting, sits) != sits;
    _minutes = std::clamp(minutes, 0, SitMinutes);
    _exp = std::max<std::int64_t>(0, exp);
    the<EventManager>().dispatchEvent(EventName::SIT_UPDATE_SITINFO);
    if (changes && the<WorldManager>().getHero()) the<WorldManager>().changed(); // another figure of him
}

void SitManager::onWorld() {
    const Hero* hero = the<WorldManager>().getHero();
    if (!_sitting || !hero || !hero->isWalking()) return;
    // Cleared before the answer, or each further change during the walk would send the request
    // again. Minutes and experience stay until the answer brings the final ones.
    _sitting = false;
    request(CGStopSitReq{});
}

} // namespace zk
