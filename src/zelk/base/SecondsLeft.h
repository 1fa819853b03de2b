#pragma once
#include "base/Clock.h"
#include "base/Instance.h"

#include <algorithm>
#include <cmath>

namespace zk {

// Seconds that a timer counts down, one each time. No timer runs while the player is in another app, so what has passed
// there goes off with the next one:
//
//     _left = told.leftTime;
//     if (--_left <= 0) return closeSelf(); // every second
class SecondsLeft {
public:
    SecondsLeft(int seconds = 0) : _left(std::max(seconds, Over)), _end(the<Clock>().running() + seconds) {}
    operator int() const { return _left; }

    SecondsLeft& operator--() {
        double byClock = std::max(0., std::ceil(_end - the<Clock>().running()));
        --_left;
        if (_left > byClock + 1) _left = int(byClock);
        return *this;
    }

private:
    static constexpr int Over = -1; // whatever a server tells

    int _left;
    double _end; // by the running clock
};

} // namespace zk
