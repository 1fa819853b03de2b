#pragma once
#include "base/Geometry.h"

namespace zk {

Point lastTouch();       // where the latest touch began, on the screen
double sinceLastTouch(); // seconds

} // namespace zk
