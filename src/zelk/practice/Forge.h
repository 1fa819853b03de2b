#pragma once
#include "practice/PracticeServer.h"

namespace zk {

// Once every slot of a group is forged, its suit works, as far as the lowest of the pieces lets it. What is worn
// changes with it: ask before and after.
std::vector<ItemAttr> practiceSuitAttributes(PracticePlayer& player);
void practiceWearBest(PracticePlayer& player); // of what lies in his bag, also on his mount and the like

} // namespace zk
