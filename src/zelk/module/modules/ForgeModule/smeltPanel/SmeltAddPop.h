#pragma once
#include "module/common/choice/TickGrid.h"

namespace zk {

// Chooses what is smelted. It removes itself, and tells what was put in, if anything was.
class SmeltAddPop : public NodeOf<SmeltAddPop> {
public:
    SmeltAddPop(TickGrid::Items items, const std::vector<int>& present,
                Callback<void(const std::vector<int>& places)> onPut);

private:
    void onQuickSelect();
    void onSmelt();
    void close() { remove(); }

    std::size_t _present;
    Callback<void(const std::vector<int>&)> _onPut;
    TickGrid* _grid;
};

} // namespace zk
