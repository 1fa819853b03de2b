#pragma once
#include "engine/Node.h"

#include <functional>
#include <vector>

namespace zk {

class ItemCell;
class ItemData;

// Twelve places around a figure for what somebody wears, and one for a ring that is still to come; or the four places
// of flying pieces.
class EquipGrid : public NodeOf<EquipGrid> {
public:
    static constexpr int Flying = 0x40; // what slots of flying pieces have above the others
    using Worn = std::function<ItemData*(int slot)>;
    explicit EquipGrid(Worn worn);
    EquipGrid* onPiece(Callback<void(const Ref<ItemData>& piece)> handler) {
        return _onPiece = std::move(handler), this;
    }
    EquipGrid* onEmpty(Callback<void(int slot)> handler) { return _onEmpty = std::move(handler), this; }
    void showFlying(bool to);
    bool showsFlying() const { return _flying; }
    void refresh();
    void refresh(int slot);

private:
    void addSlot(Point at, std::string_view word);
    Worn _worn;
    Callback<void(const Ref<ItemData>&)> _onPiece;
    Callback<void(int)> _onEmpty;
    struct Cell {
        ItemCell* cell;
        Node* word; // while it is empty
    };
    int shownSlot(std::size_t place) const { return int(place) + 1 + (_flying ? Flying : 0); }
    std::vector<Cell> _cells; // by slot, from 1
    Node* _marriage;          // the ring's place
    bool _flying = false;
};

} // namespace zk
