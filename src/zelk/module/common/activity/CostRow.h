#pragma once
#include "module/common/item/ItemCell.h"

#include <vector>

namespace zk {

struct CostRowOptions {
    float scale = .8f;
    float step = 74; // from one cell to the next
    bool onDark = false;
    bool signs = false; // a plus between the cells
};

// What an exchange takes: a cell for each item or currency, and below it how much of it the player holds. It is centred
// on its own middle:
//
//     row.add<CostRow>()->show(offer.item)->pos(150, 56);
class CostRow : public NodeOf<CostRow> {
public:
    explicit CostRow(const CostRowOptions& options = {});

    CostRow* show(const std::vector<Reward>& costs);
    bool isEnough() const { return _isEnough; }                                // when it was last shown
    ItemCell* cell(int index) const { return _cells[std::size_t(index) - 1]; } // from 1

    static std::int64_t held(ItemId itemId); // an item that stands for a currency counts as that

private:
    CostRowOptions _options;
    std::vector<ItemCell*> _cells;
    bool _isEnough = true;
};

} // namespace zk
