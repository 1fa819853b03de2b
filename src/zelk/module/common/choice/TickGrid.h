#pragma once
#include "engine/Node.h"
#include "state/item/ItemData.h"

#include <functional>
#include <set>
#include <vector>

namespace zk {

class ListRow;
class ListView;

// Things of the bag to be ticked, each with its name, and empty cells up to a full grid. Before something precious is
// ticked, the player is asked:
//
//     _grid = window->add<TickGrid>(Size{470, 270}, 4, items);
//     _grid->most(8)->warning([](const ItemData& item) { return isGood(item) ? L("SmeltAddPop_desc_3") : ""; });
class TickGrid : public NodeOf<TickGrid> {
public:
    using Items = std::vector<Ref<ItemData>>;
    TickGrid(Size view, int columns, Items items, int fewestCells = 12);
    TickGrid* most(int count) { return _most = count, this; }
    TickGrid* warning(std::function<std::string(const ItemData& item)> text) { // empty where nothing is asked
        return _warning = std::move(text), this;
    }
    TickGrid* onFull(Callback<void()> handler) { return _onFull = std::move(handler), this; }
    TickGrid* onChange(Callback<void()> handler) { return _onChange = std::move(handler), this; } // by the player
    void tick(const std::set<int>& places); // in the bag, in place of those that were
    const std::set<int>& ticked() const { return _ticked; }
    Items chosen() const; // what is ticked, in the grid's order, as far as it still lies there
    const Items& items() const { return _items; }
    bool isFull() const { return int(_ticked.size()) >= _most; }

private:
    void fillCell(ListRow& row);
    void onTap(const Ref<ItemData>& item);
    void mark(int place);
    void changed();

    Items _items;
    int _most = 100000;
    std::set<int> _ticked;
    std::function<std::string(const ItemData&)> _warning = [](const ItemData&) { return std::string(); };
    Callback<void()> _onFull, _onChange;
    ListView* _list;
    Size _cell;
};

} // namespace zk
