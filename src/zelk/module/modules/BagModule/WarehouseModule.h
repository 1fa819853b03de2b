#pragma once
#include "core/Processable.h"
#include "events/Bag.h"
#include "module/UIModule.h"
#include "protocol/Player.h"

#include <set>

namespace zk {

class Button;
class ItemCell;
class PagedCells;

// Whoever wants to move something between the bag and the warehouse says so by an event, and this asks the server. The
// answer counts also when another move, or the closing of the screen, has come before it.
class DepotMoves : public BaseManager {
public:
    DepotMove getAnswered() const { return _answered; } // which way the things of the last answer went
    void clear() override { _asked.clear(); }

protected:
    void registerAll(bool isRegister) override;

private:
    void onItemOperates(const MoveItemsEvent& move);
    void onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved);
    void onGCBagDataRsp(const GCBagDataRsp&) { clear(); } // of a new login, which knows nothing of them
    void onGCError(const GCError&) { _isRefused = true; }

    std::vector<MoveItemsEvent> _asked; // not answered yet
    bool _isRefused = false;            // maybe: an error has come, and no answer since
    DepotMove _answered = DepotMove::Store;
};

// The player's store beside the bag, whose screen it shares. A double tap moves an item to the other side; many go at
// once after a tick on each.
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

    void onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved);
    void updateOnPropChange(const GCPlayerDataUpdata& changes);
    void onDepotSort();
    void onDepotUpdateEvent(const CellRangeEvent& range);

    PagedCells* _cells = nullptr;
    Button *_batchBtn = nullptr, *_cancelBtn = nullptr;
    std::set<int> _batchItem; // places that are to be taken out
    bool _isBatchOperation = false;
    double _sortime = 0;
};

} // namespace zk
