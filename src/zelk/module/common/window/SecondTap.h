#pragma once

namespace zk {

// For what opens or closes after a tap: the second one of a double tap, at the same place, would press what is there
// now. Screens and questions that do so under the finger see to it themselves, and so do shields.
void swallowSecondTap();

} // namespace zk
