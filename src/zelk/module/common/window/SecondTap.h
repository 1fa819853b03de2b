#pragma once

namespace zk {

// For what closes after a tap: the second one of a double tap, at the same place, would press what lies below. Screens
// and questions that close under the finger see to it themselves.
void swallowSecondTap();

} // namespace zk
