#pragma once
#include "module/common/choice/TickGrid.h"

namespace zk {

// Chooses what is smelted. It removes itself, and tells what was put in, if anything was.
class SmeltAddPop : public NodeOf<SmeltAddPop> {
public:
    using Items = TickGrid::Items;
    SmeltAddPop(Items items, const Items& present, Callback<void(const Items&)> onPut);

private:
    void onQuickSelect();
    void onSmelt();
    void close() { remove(); }

    std::size_t _present;
    Callback<void(const Items&)> _onPut;
    TickGrid* _grid;
};

} // namespace zk
