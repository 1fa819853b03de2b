#pragma once
#include "practice/PracticeServer.h"

namespace zk {

// What he wears, or what is set in it, has changed: so has what it gives him beside the attributes of its pieces.
void practiceCountSuits(PracticePlayer& player);
int practiceStars(const ItemRecord& piece);
double practicePower(const std::vector<ItemAttr>& attributes); // that they are worth
// One with these best attributes, which have been shown to him. It waits as it is while his bag is full.
void practiceGivePiece(PracticePlayer& player, ItemId piece, int bind, const std::vector<ItemAttr>& best, int reason);
void practiceWearBest(PracticePlayer& player); // of what lies in his bag, also on his mount and the like

} // namespace zk
