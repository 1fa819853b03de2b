#pragma once
#include "Object.h"

namespace zk {

// How often the client draws while something moves: sixty times a second, and half as often on a device that doesn't
// keep up, which is smoother than frames that come as they can.
class FrameRate : public Object {
public:
    double frameTime() const { return _told > 0 ? _told : _isSlow ? 1 / 30. : 1 / 60.; }
    void fix(double framesASecond) { _told = framesASecond > 0 ? 1 / framesASecond : 0; } // 0: as above
    void check(bool on) {                                                                 // from anew, with sixty
        _checks = on, _isSlow = false;
        _frames = 0, _time = 0;
    }
    // The time from one moving frame to the next.
    void passed(double seconds) {
        constexpr int Frames = 180;
        constexpr double SlowFrame = 1 / 42.;
        if (!_checks || _isSlow) return;
        _time += seconds;
        if (++_frames < Frames) return;
        _isSlow = _time > SlowFrame * Frames;
        _frames = 0, _time = 0;
    }

private:
    bool _checks = false, _isSlow = false;
    int _frames = 0;
    double _time = 0, _told = 0;
};

} // namespace zk
