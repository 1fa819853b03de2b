#pragma once
#include "engine/ListView.h"
#include "protocol/Records.h"

namespace zk {

// Offers at a reduced price, each of which the player can take once.
class InitItemBuy : public NodeOf<InitItemBuy> {
public:
    static constexpr Size Frame{372, 440};

    explicit InitItemBuy(ItemId first); // that he is looking for
    void updateList();                  // those that are left

private:
    void onBuyItem(int key);
    ItemId _first;
    ListView* _list;
};

} // namespace zk
