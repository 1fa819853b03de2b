/*
 * Turns an end time into a label that is rewritten only when the whole second changes. until()
 * switches updates on, update() redraws while left() is above 0, and at the end halt() switches
 * them off before the handler is called.
 */
#include "module/common/Countdown.h"

#include "module/util/GameUtil.h"

#include <cmath>

namespace zk {

Countdown::Countdown(float fontSize, Color color, CountdownOptions options)
    : NodeOf("", fontSize, color), _options(std::move(options)) {}

Countdown* Countdown::until(double endTime, Callback<void()> done) {
    _end = endTime;
    _done = std::move(done);
    // left() is never negative, so -1 forces the next show() to write.
    _shown = -1;
    if (left() > 0) {
        needsUpdate(true);
        show();
        return this;
    }
    return halt(_options.over);
}

Countdown* Countdown::lasts(double seconds, Callback<void()> done) {
    return until(GameUtil::getTimerS() + seconds, std::move(done));
}

Countdown* Countdown::halt(std::string_view text) {
    _end = 0;
    needsUpdate(false);
    set(text);
    return this;
}

Countdown* Countdown::options(CountdownOptions options) {
    _options = std::move(options);
    _shown = -1;
    if (isRunning()) show();
    return this;
}

std::int64_t Countdown::left() const {
    constexpr double Longest = 2e9; // a wrong moment shows as a very late one, which an int holds
    // Rounded up, so 2.6 seconds left count as 3 and 0 comes only at the end itself.
    return std::int64_t(std::ceil(std::clamp(_end - GameUtil::getTimerS(), 0., Longest)));
}

void Countdown::update(float) {
    if (left() > 0) return show();
    Ref<Countdown> held = this; // its screen may close with it
    halt(_options.over);
    // The handler is taken out before it is called, so it runs once, and a new one it sets through
    // until() is kept.
    std::exchange(_done, {})();
}

void Countdown::show() {
    std::int64_t now = left();
    if (now == std::exchange(_shown, now)) return;
    std::string time = _options.format ? _options.format(double(now)) : *GameUtil::getCountTimeStr2(double(now), true);
    // Only the first mark is replaced; a text without one gets the time at its end.
    std::size_t place = _options.text.find("%s");
    set(place == std::string::npos ? _options.text + time : std::string(_options.text).replace(place, 2, time));
}

} // namespace zk
