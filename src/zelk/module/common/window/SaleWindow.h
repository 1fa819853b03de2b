#pragma once
#include "base/Callback.h"

namespace zk {

class Node;
struct ItemConfig;

// Asks whether so many of an item are to be sold, and tells what they bring. All but yes just closes the question.
void askToSell(Node* root, const ItemConfig& cfg, int count, Callback<void()> yes);
bool canBeSold(const ItemConfig& cfg);

} // namespace zk
