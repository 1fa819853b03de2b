#pragma once
#include "module/common/item/ItemCell.h"

namespace zk {

class Button;
class ScrollView;
class Sprite9;

// Rewards under the lines of a panel: one row, or two once it is unfolded; more are scrolled to.
class FoldingRewards : public NodeOf<FoldingRewards> {
public:
    FoldingRewards();
    void show(const RewardList& rewards);

private:
    void fold(bool isFolded);

    Sprite9* _ground;
    ScrollView* _box;
    Button* _arrow;
    bool _isFolded = true;
};

} // namespace zk
