#pragma once
#include "engine/Node.h"
#include "protocol/Records.h"

namespace zk {

// Goods of the bag's shop in a list: what it is, what it costs, and a tap asks how many.
class SellCell : public NodeOf<SellCell> {
public:
    static constexpr int BagShop = 1; // of any other type of shop only the tap is left
    SellCell(int shopType, ItemId itemId);

private:
    void build();
    void askHowMany();

    ItemId _itemId;
};

} // namespace zk
