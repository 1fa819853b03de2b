#pragma once
#include "base/Object.h"
#include "tables/Item.h"

namespace zk {

// How items look on the figures of the player and of his companions.
class PartnerManager : public Object {
public:
    ItemShowConfig* getItemShowSpine(ItemId itemId) const;
    // The picture or movie of an item at a step, from 1; past the end the last one holds.
    std::string getItemShow(ItemId itemId, int step = 1) const;
};

} // namespace zk
