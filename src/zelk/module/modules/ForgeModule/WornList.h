#pragma once
#include "engine/Node.h"

#include <functional>
#include <vector>

namespace zk {

class ItemData;
class ListRow;
class ListView;

// The pieces that the player wears and that a page of the forge can work on, with what the page tells of each. One of
// them is chosen.
class WornList : public NodeOf<WornList> {
public:
    static constexpr Size Panel{316, 560};
    using Fill = std::function<void(Node* row, const ItemData& piece)>; // below its name, from (94, 30)

    WornList(std::string_view title, Fill fill, Callback<void(int slot)> onSelect);
    void show(std::vector<int> slots); // the chosen slot stays if it is among them, else the first one is chosen
    void refresh();
    void select(int slot);                     // tells the page
    int selected() const { return _selected; } // slot, 0 for none
    ItemData* piece() const;                   // worn there
    void setRed(std::function<bool(int slot)> isRed) { _isRed = std::move(isRed); }

private:
    void fillRow(ListRow& row);

    Fill _fill;
    Callback<void(int)> _onSelect;
    std::function<bool(int)> _isRed;
    ListView* _list;
    std::vector<int> _slots;
    int _selected = 0;
};

} // namespace zk
