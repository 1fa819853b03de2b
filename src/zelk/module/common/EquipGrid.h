#pragma once
#include "engine/Node.h"

#include <functional>
#include <vector>

namespace zk {

class ItemCell;
class ItemData;

// Twelve places around a figure for what somebody wears, and one for a ring that is still to come.
class EquipGrid : public NodeOf<EquipGrid> {
public:
    using Worn = std::function<ItemData*(int slot)>;
    explicit EquipGrid(Worn worn);
    EquipGrid* onPiece(Callback<void(const Ref<ItemData>& piece)> handler) {
        return _onPiece = std::move(handler), this;
    }
    EquipGrid* onEmpty(Callback<void(int slot)> handler) { return _onEmpty = std::move(handler), this; }
    void refresh();

private:
    void addSlot(int slot, Point at, std::string_view word);
    Worn _worn;
    Callback<void(const Ref<ItemData>&)> _onPiece;
    Callback<void(int)> _onEmpty;
    struct Cell {
        ItemCell* cell;
        Node* word; // while it is empty
    };
    std::vector<Cell> _cells; // by slot, from 1
};

} // namespace zk
