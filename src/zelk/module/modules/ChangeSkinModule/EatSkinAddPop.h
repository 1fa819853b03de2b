#pragma once
#include "engine/Node.h"
#include "state/item/ItemData.h"

#include <vector>

namespace zk {

class TickGrid;

// Lets the player choose which pieces he feeds to the wardrobe; all of them are chosen at first. It goes once he has
// confirmed, or by a tap beside it.
class EatSkinAddPop : public NodeOf<EatSkinAddPop> {
public:
    EatSkinAddPop(const std::vector<ItemData*>& food, Callback<void(const std::vector<int>& places)> eat);

private:
    void onSmelt();

    Callback<void(const std::vector<int>&)> _eat;
    TickGrid* _grid;
};

} // namespace zk
