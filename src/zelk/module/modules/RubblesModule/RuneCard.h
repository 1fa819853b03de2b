#pragma once
#include "state/item/ItemData.h"

namespace zk {

class Node;

// A rune on a card of a list: its picture, its name with its level, and what it gives there. A card of an unknown rune
// stays empty, and false tells so.
bool addRune(Node* card, const Ref<ItemData>& rune, float textWidth);

} // namespace zk
