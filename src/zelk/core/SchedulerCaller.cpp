/*
 * Runs keyed timers from one update() a frame. The vector owns them and sets the order of calls,
 * while the map finds the current one of a key by plain pointer. A removed timer leaves the map at
 * once but the vector only outside a round, so callbacks may add and remove timers.
 */
#include "core/SchedulerCaller.h"

#include <algorithm>

namespace zk {

void SchedulerCaller::addCaller(std::string_view key, Callback<void(double)> function, int count, double interval) {
    removeCaller(key);
    auto timer = std::make_shared<Timer>();
    timer->key = key;
    timer->function = std::move(function);
    timer->count = count;
    timer->interval = interval;
    _byKey[timer->key] = timer.get();
    _timers.push_back(std::move(timer));
}

void SchedulerCaller::removeCaller(std::string_view key) {
    auto found = _byKey.find(key);
    if (found == _byKey.end()) return;
    found->second->ended = true;
    _byKey.erase(found);
    // During a round the vector must not shrink, as update() walks it by index; it tidies up at
    // the end itself.
    if (!_updating) tidy();
}

bool SchedulerCaller::hasCaller(std::string_view key) const { return _byKey.contains(key); }

void SchedulerCaller::update(double passed) {
    _updating = true;
    // The count is taken beforehand, so a timer added by a callback first runs in the next round.
    for (std::size_t at = 0, count = _timers.size(); at < count; ++at) {
        std::shared_ptr<Timer> timer = _timers[at];
        if (timer->ended) continue;
        timer->passed += passed;
        if (timer->passed < timer->interval) continue;
        double since = timer->passed;
        // Surplus time counts towards the next call, but at most one interval of it. With interval
        // 1 and 3.5 passed, 1 of the 2.5 left over is kept, which makes the timer due again on the
        // next frame.
        timer->passed = timer->interval > 0 ? std::min(timer->passed - timer->interval, timer->interval) : 0;
        // Removed before the call, so that the function can start a new timer under the same key
        // without losing it.
        if (timer->count > 0 && --timer->count == 0) removeCaller(timer->key);
        timer->function(since);
    }
    _updating = false;
    tidy();
}

void SchedulerCaller::tidy() {
    std::erase_if(_timers, [](const std::shared_ptr<Timer>& timer) { return timer->ended; });
}

double SchedulerCaller::untilNext() const {
    double next = -1;
    for (const auto& timer : _timers) {
        double left = std::max(0.0, timer->interval - timer->passed);
        if (next < 0 || left < next) next = left;
    }
    return next;
}

std::vector<std::string> SchedulerCaller::keys() const {
    std::vector<std::string> running;
    for (const auto& timer : _timers) running.push_back(timer->key);
    return running;
}

std::vector<std::string> SchedulerCaller::forgotten() const {
    std::vector<std::string> left;
    for (const auto& timer : _timers)
        if (!timer->function.isAlive()) left.push_back(timer->key);
    return left;
}

} // namespace zk
