#pragma once
#include "state/item/ItemData.h"
#include "tables/Smelt.h"

#include <vector>

// What can be smelted, and what comes of it.
namespace zk::Smelting {

constexpr int Places = 8; // at once

std::vector<Ref<ItemData>> smeltable(); // in the bag; what is easiest to part with comes first
bool isLesser(const ItemData& item);    // than what is worn in its place, so that it is picked by itself
SmeltGain gainOf(const std::vector<Ref<ItemData>>& items);
std::string warning(const ItemData& item); // before it is put in; empty for nothing precious

} // namespace zk::Smelting
