#pragma once
#include "events/Bag.h"
#include "module/UIModule.h"
#include "protocol/Player.h"

#include <set>

namespace zk {

class Button;
class ItemCell;
class PagedCells;

// The player's store beside the bag, whose screen it shares. A double tap moves an item to the other side; many go at
// once after a tick on each. Whoever wants to move something says so by an event, and this screen asks the server.
class WarehouseModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void updateItem(ItemCell* cell, int pos);
    void onSingleClick(int pos);
    void onDoubleClick(int pos);
    void onSortWarehouse();
    void onBatch();
    void cancelBatchOperation();
    void toggle(int pos);

    void itemOperates(const MoveItemsEvent& move);
    void onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved);
    void updateOnPropChange(const GCPlayerDataUpdata& changes);
    void onDepotSort();
    void onDepotUpdateEvent(const CellRangeEvent& range);
    void onClose() { closeSelf(); }

    PagedCells* _cells = nullptr;
    Button *_batchBtn = nullptr, *_cancelBtn = nullptr;
    std::set<int> _batchItem; // places that are to be taken out
    bool _isBatchOperation = false;
    double _sortime = 0;
    MoveItemsEvent _asked; // the last request
};

} // namespace zk
