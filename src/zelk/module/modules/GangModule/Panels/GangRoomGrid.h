#pragma once
#include "engine/Node.h"
#include "state/item/BagManager.h"

#include <vector>

namespace zk {

class ItemCell;
class Label;

// Places for items on pages that the player turns. Items can be ticked, on several pages as well. Its origin is the
// middle of the cells.
class GangRoomGrid : public NodeOf<GangRoomGrid> {
public:
    explicit GangRoomGrid(Callback<void(const Ref<ItemData>& item)> onTap);

    void show(ItemMap items);                         // by place here, from 0. What has gone is ticked no more
    const ItemMap& ticked() const { return _ticked; } // by place in its own container
    bool isTicked(const ItemData& item) const { return _ticked.contains(item.getPos()); }
    void tick(const Ref<ItemData>& item, bool to);
    void tickNone();

private:
    void addArrow(int way);
    int pages() const { return _items.empty() ? 1 : _items.rbegin()->first / int(_cells.size()) + 1; }
    void turn(int way);
    void fill();
    void fillCell(ItemCell& cell, ItemData* item);

    ItemMap _items, _ticked;
    std::vector<ItemCell*> _cells;
    Label* _label;
    int _page = 1;
};

} // namespace zk
