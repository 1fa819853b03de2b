#pragma once
#include "engine/ListView.h"
#include "state/item/ItemData.h"

#include <set>

namespace zk {

// Lets the player choose which pieces he feeds to the wardrobe; all of them are chosen at first. It goes once he has
// confirmed, or by a tap beside it.
class EatSkinAddPop : public NodeOf<EatSkinAddPop> {
public:
    EatSkinAddPop(const std::vector<ItemData*>& food, Callback<void(const std::vector<int>& places)> eat);

private:
    int slots() const;
    void fillSlot(ListRow& row);
    void onSelect(ListRow& row, Point);
    void onSmelt();

    std::vector<Ref<ItemData>> _food;
    std::set<int> _selected; // places in the bag
    Callback<void(const std::vector<int>&)> _eat;
    ListView* _list;
};

} // namespace zk
