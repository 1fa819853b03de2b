#pragma once
#include "engine/ListView.h"

namespace zk {

// Offers at a reduced price, each of which the player can take once.
class InitItemBuy : public NodeOf<InitItemBuy> {
public:
    static constexpr Size Frame{372, 440};

    InitItemBuy();
    void updateList(); // those that are left

private:
    void onBuyItem(int key);
    ListView* _list;
};

} // namespace zk
