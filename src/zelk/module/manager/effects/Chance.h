#pragma once
#include "core/Date.h"

namespace zk {

// Even chances from 0 to 1.
inline float chance() { return float(randomInt(0, 10000)) / 10000; }

} // namespace zk
