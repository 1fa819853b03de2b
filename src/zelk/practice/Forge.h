#pragma once
#include "practice/PracticeServer.h"

namespace zk {

// Once every slot of a group is forged, its suit works, as far as the lowest of the pieces lets it. What is worn
// changes with it: ask before and after.
std::vector<ItemAttr> practiceSuitAttributes(PracticePlayer& player);
// One with these best attributes, which have been shown to him. It waits as it is while his bag is full.
void practiceGivePiece(PracticePlayer& player, ItemId piece, int bind, const std::vector<ItemAttr>& best, int reason);
void practiceWearBest(PracticePlayer& player); // of what lies in his bag, also on his mount and the like

} // namespace zk
