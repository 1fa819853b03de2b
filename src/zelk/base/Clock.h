#pragma once
#include "Object.h"

#include <cstdint>

namespace zk {

// The one clock of the client: the device's up to the login, the server's from then on. Tests move it by hand.
class Clock : public Object {
public:
    double now() const; // seconds since 1970, with fractions
    std::int64_t milliseconds() const { return std::int64_t(now() * 1000); }
    double running() const;   // seconds since some start, never set back
    void set(double seconds); // what now() is at this moment

    void stopByHand(double seconds); // from now on only advance() moves it
    void advance(double seconds) { _byHand += seconds; }

private:
    double _offset = 0;
    double _byHand = -1;
};

} // namespace zk
