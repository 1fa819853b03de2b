#pragma once
#include "module/common/item/ItemCell.h"

namespace zk {

class ScrollView;

struct RewardBoxOptions {
    Size view{240, 70};
    int columns = 0; // 0 for all in one row, which is then dragged sideways
    float scale = .9f, step = 70;
    bool glows = false; // high qualities do
};

// Rewards inside a panel of a copy; what has no room is scrolled to. It hangs down from its upper left corner.
class RewardBox : public NodeOf<RewardBox> {
public:
    explicit RewardBox(const RewardBoxOptions& options = {});
    void show(const RewardList& rewards);
    void flyToBag(); // copies of what it shows, to the bag's icon

private:
    RewardBoxOptions _options;
    ScrollView* _view;
    std::vector<Ref<ItemCell>> _cells;
};

} // namespace zk
