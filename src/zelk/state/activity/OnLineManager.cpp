/*
 * Follows how long the player has been online today and which draws he has made. The server tells
 * whole minutes; between its messages seconds() goes on counting from _since by the running clock.
 * The answer and the notification take the same path, which ends with an event for the windows.
 * Whether a draw is due depends on the minutes told, not on the seconds counted here.
 */
#include "state/activity/OnLineManager.h"

#include "base/Clock.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Activity.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(OnLineManager)
ZK_SPENDS(CGGetDailyOnlineAwardReq, GCGetDailyOnlineAwardRsp)

void OnLineManager::registerAll(bool isRegister) {
    registerCmd(&OnLineManager::onGCGetDailyOnlineDataRsp, isRegister);
    registerCmd(&OnLineManager::onGCDailyOnlineAwardNotify, isRegister);
}

std::vector<OnlineAwardConfig*> OnLineManager::getNewCfg() const { return rowsOf<OnlineAwardConfig>(); }

const OnlineAwardConfig* OnLineManager::getNewCfg(int index) const {
    auto all = getNewCfg();
    return index >= 1 && index <= std::ssize(all) ? all[std::size_t(index) - 1] : nullptr;
}

ItemId OnLineManager::wonIn(int key) const {
    auto found = _data.onlineAwardStatus.find(key);
    // Only a status above 1 is the id of an item won; a missing key, 0 and 1 all count as not
    // drawn.
    return found != _data.onlineAwardStatus.end() && found->second > 1 ? found->second : 0;
}

bool OnLineManager::isOnLineFinish() const {
    return std::ranges::all_of(getNewCfg(), [this](const auto* slot) { return wonIn(slot->key) != 0; });
}

bool OnLineManager::canDraw() const {
    // A slot's key is its minute: the slot of 30 is due from onlineMin 30 until it has brought an
    // item.
    return std::ranges::any_of(getNewCfg(),
                               [this](const auto* slot) { return slot->key <= _data.onlineMin && !wonIn(slot->key); });
}

double OnLineManager::seconds() const { return _since ? the<Clock>().running() - *_since : 0; }

void OnLineManager::onGCGetDailyOnlineDataRsp(const GCGetDailyOnlineDataRsp& data) {
    constexpr int Day = 24 * 60, Minute = 60 + 5; // his clock may be a little ahead of the server's
    _data = data;
    _data.onlineMin = std::clamp(data.onlineMin, 0, Day);
    // It tells whole minutes. Within one the seconds go on.
    double told = _data.onlineMin * 60., counted = seconds();
    // Told 10 minutes, a count from 600 to 665 seconds goes on undisturbed. At 590 or 670 it
    // starts again from 600, so the display jumps only when the two really disagree.
    if (!_since || counted < told || counted > told + Minute) _since = the<Clock>().running() - told;
    the<EventManager>().dispatchEvent(EventName::ONLINE_AWARD_CHANGE);
}

void OnLineManager::onGCDailyOnlineAwardNotify(const GCDailyOnlineAwardNotify& data) {
    onGCGetDailyOnlineDataRsp({data.onlineMin, data.onlineAwardStatus});
}

} // namespace zk
