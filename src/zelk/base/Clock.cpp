#include "base/Clock.h"

#include <chrono>

namespace zk {

double Clock::running() const {
    if (_byHand >= 0) return _byHand;
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double Clock::now() const {
    if (_offset != 0 || _byHand >= 0) return running() + _offset;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Clock::set(double seconds) { _offset = seconds - running(); }

void Clock::stopByHand(double seconds) {
    _byHand = 1;
    _offset = seconds - _byHand;
}

} // namespace zk
