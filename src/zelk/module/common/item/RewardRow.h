#pragma once
#include "module/common/item/ItemCell.h"

namespace zk {

struct RewardRowOptions {
    float step = 87; // from one cell to the next, before scaling
    float scale = 1;
    int most = 8;           // further ones are not shown
    bool mine = false;      // only what suits the player's career
    bool glows = true;      // high qualities do
    float mostWidth = 1e6f; // a longer row gets smaller cells
};

// Rewards side by side, centred on its own middle. Cells are kept and shown anew:
//
//     _prizes = page->add<RewardRow>(RewardRowOptions{.scale = .9f})->pos(0, -80);
//     _prizes->show(cfg.prize)->got(state == AMState::kGot);
class RewardRow : public NodeOf<RewardRow> {
public:
    explicit RewardRow(const RewardRowOptions& options = {});

    RewardRow* show(const RewardList& rewards);
    RewardRow* got(bool to);         // grey cells
    ItemCell* cell(int index) const; // from 1; nothing past the last
    int count() const { return _count; }

private:
    RewardRowOptions _options;
    std::vector<Ref<ItemCell>> _cells;
    int _count = 0;
};

} // namespace zk
