#pragma once
#include "base/Geometry.h"

#include <functional>

namespace zk {

// For what closes after a tap: the second one of a double tap, at the same place, would press what lies below. Screens
// and questions that close under the finger see to it themselves.
void swallowSecondTap();

// For what opens, and closes by a tap beside it: tells of a tap there whether it was still meant for what was there
// before. What a tap has opened isn't closed by the second of two quick ones, which still means the button below. What
// has come by itself isn't closed by a tap that was already on its way to something else.
std::function<bool(Point at)> isNotMeant();

} // namespace zk
