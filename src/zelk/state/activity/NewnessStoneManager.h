#pragma once
#include "core/Processable.h"
#include "protocol/Preferential.h"
#include "tables/Offers.h"
#include "tables/Shop.h"

namespace zk {

// The rare stones, and the shop that sells what they take.
class NewnessStoneManager : public BaseManager {
public:
    static constexpr int kShop = 132; // type of its goods

    void clear() override { _selected = 0; }

    void setSelectActId(int activityId) { _selected = activityId; } // the activity on show

    // A stone is told by its place, from 1.
    int getStoneCount() const;
    const std::vector<ItemCount>& getConsume(int stoneKey) const;
    RareStoneConfig getResource(int stoneKey) const;                               // with its pictures
    const std::vector<RareStoneConfig::Treasure>& getTreasure(int stoneKey) const; // empty for an unknown stone
    void checkStone(int stoneKey) { request(CGCheckStoneReq{_selected, stoneKey}); }

    std::vector<ShopConfig> getCfg() const; // the shop's goods, in their order

private:
    int _selected = 0;
};

} // namespace zk
