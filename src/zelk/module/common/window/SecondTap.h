#pragma once

namespace zk {

// For a popup that closes under the finger: the second tap of a double tap would send the hero away, or press what the
// main screen has there. Screens that open meanwhile can be tapped.
void swallowSecondTap();

} // namespace zk
