#include "base/Clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace zk {

double Clock::running() const {
    if (_byHand >= 0) return _byHand;
#ifdef CLOCK_BOOTTIME // the steady clock stands still while the device sleeps
    timespec time{};
    if (clock_gettime(CLOCK_BOOTTIME, &time) == 0) return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
#endif
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double Clock::now() const {
    if (_offset != 0 || _byHand >= 0) return running() + _offset;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Clock::set(double seconds) {
    constexpr double EndOfYears = 253402300799; // of four digits: no server is further ahead
    _offset = std::clamp(seconds, 0., EndOfYears) - running();
}

void Clock::stopByHand(double seconds) {
    _byHand = 1;
    _offset = seconds - _byHand;
}

} // namespace zk
