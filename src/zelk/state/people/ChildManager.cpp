/*
 * Keeps the latest birth info and welfare from the server and reacts to what changes in them. Each
 * new birth info goes through takeIn, which stores it, sets the timer for the next free absorbing
 * and opens a screen when a birth has begun or ended. The checks compare the stored counts with
 * the limits of the config.
 */
#include "state/people/ChildManager.h"

#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/SchedulerCaller.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Day.h"
#include "loaddata/Partner.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/people/LoveManager.h"

#include <utility>

namespace zk {

ZK_MANAGER(ChildManager)
ZK_SPENDS(CGChildBirthAbsorbReq, GCChildBirthAbsorbRsp)
ZK_SPENDS(CGGetMateWelfareReq, GCMateWelfareNotify)

static constexpr std::string_view FreeTimer = "ChildManager_free"; // until he may absorb for free
static constexpr int OnItsWay = 1, Born = 2;                       // as its screen tells them apart

void ChildManager::registerAll(bool isRegister) {
    registerCmd(&ChildManager::onGCChildBirthInfoRsp, isRegister);
    registerCmd(&ChildManager::onGCChildBirthAbsorbRsp, isRegister);
    registerCmd(&ChildManager::onGCChildBirthBornRsp, isRegister);
    registerCmd(&ChildManager::onGCMateWelfareNotify, isRegister);
    addEvent(EventName::NEW_DAY, &ChildManager::onNewDay, isRegister);
}

void ChildManager::clear() {
    _birth = {};
    _isKnown = false;
    _welfare = {};
    // A timer left behind would go on to ask for the birth info after the state is gone.
    the<SchedulerCaller>().removeCaller(FreeTimer);
}

bool ChildManager::checkTotalAbsorted() const {
    return _birth.allAbsorbNum >= requireRecord<ChildBirthConfig>().countLimitTotal;
}
bool ChildManager::checkTodayAbsorted() const {
    const auto& cfg = requireRecord<ChildBirthConfig>();
    // Both daily counts must be used up, unless the total already is.
    return checkTotalAbsorted() || (_birth.totayAbsorbNum >= cfg.countLimitDay && _birth.freeNum >= cfg.freeLimitDay);
}
bool ChildManager::canAbsorbFree() const {
    const auto& cfg = requireRecord<ChildBirthConfig>();
    return isOnItsWay() && !checkTotalAbsorted() && _birth.freeNum < cfg.freeLimitDay &&
           _birth.onlineTime >= cfg.freeOnline;
}

// What he hears first is how things stand; what changes later happens to him.
void ChildManager::takeIn(const ChildBirthInfo& birth) {
    // Stored before anything else, since isOnItsWay below reads _birth and not the argument.
    ChildBirthInfo old = std::exchange(_birth, birth);
    the<LoveManager>().tellRed();
    const auto& cfg = requireRecord<ChildBirthConfig>();
    the<SchedulerCaller>().removeCaller(FreeTimer);
    // With freeOnline 600 and onlineTime 450, the info is asked for again after 150. At 0 he may
    // absorb already and no timer is needed.
    if (int wait = subClamped(cfg.freeOnline, birth.onlineTime);
        isOnItsWay() && birth.freeNum < cfg.freeLimitDay && wait > 0)
        the<SchedulerCaller>().addCaller(FreeTimer, {this, &ChildManager::childBirthInfoReq}, 1, wait);
    if (!std::exchange(_isKnown, true)) return;
    // Birth is checked first, so news that brings both changes opens one screen.
    if (!old.isBorn && birth.isBorn) openScreen(ChildBirthEffectData{.type = Born});
    else if (!old.birthTimer && birth.birthTimer && !birth.isBorn) openScreen(ChildBirthEffectData{.type = OnItsWay});
}

void ChildManager::onNewDay() {
    // The day's counts aren't reset here; the server's answer brings the new ones.
    if (isOnItsWay()) childBirthInfoReq();
}

void ChildManager::onGCMateWelfareNotify(const GCMateWelfareNotify& welfare) {
    _welfare = welfare;
    the<GrowthSystemManager>().showRed(GrowthSystemType::E_CHILD_ADWANCE);
}

void ChildManager::onGCChildBirthBornRsp(const GCChildBirthBornRsp& answer) {
    if (answer.result != SUCCESS) return;
    // Changed in a copy: set in _birth itself, takeIn would find the child already born and open
    // no screen.
    ChildBirthInfo born = _birth;
    born.isBorn = true;
    takeIn(born);
}

} // namespace zk
