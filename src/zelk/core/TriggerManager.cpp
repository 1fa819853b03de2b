/*
 * Serves all keyed functions from one scheduler entry, which is added when a key comes and none is
 * running, and removed with the last key.
 */
#include "core/TriggerManager.h"

namespace zk {

constexpr std::string_view Timer = "TriggerManager.onSecond";

void TriggerManager::addSecTrigger(std::string_view key, Callback<void(std::int64_t)> function) {
    _triggers.insert_or_assign(std::string(key), std::move(function));
    if (!the<SchedulerCaller>().hasCaller(Timer))
        the<SchedulerCaller>().addCaller(Timer, {this, &TriggerManager::onSecond}, 0, 1);
}

void TriggerManager::delSecTrigger(std::string_view key) {
    if (auto found = _triggers.find(key); found != _triggers.end()) _triggers.erase(found);
    if (_triggers.empty()) the<SchedulerCaller>().removeCaller(Timer);
}

void TriggerManager::onSecond() {
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    // Functions may add or delete keys while they run, hence the copy; the lookup skips those
    // deleted earlier in the same round.
    for (const auto& [key, function] : std::map(_triggers))
        if (_triggers.contains(key)) function(now);
}

} // namespace zk
