#pragma once
#include "module/BasePage.h"
#include "module/modules/BagModule/BagProcessor.h"
#include "state/item/BagManager.h"

#include <set>

namespace zk {

class Button;
class ItemCell;
class Label;
class PagedCells;

// The bag: its items on pages, the player's money, and buttons to sell, store and sort. While the warehouse is open,
// items go into it with a double tap, or many at once.
class BagCon : public BasePage {
public:
    explicit BagCon(Node* container);

    void load(const Data& loadData = {}) override;
    void unload() override;
    void dispose() override;
    void showPage() override;
    void hidePage() override;

    // What its processor has heard of.
    void updateItems(int first, int last);
    void updateaAllList();
    void onSorted();
    void updateOpenCells(); // there are more than before
    void updateTrends();    // what he wears is better or worse than before
    void updateMoney();
    void batchOperationItemSuccess(const std::vector<int>& posList);

private:
    void addMoneyBar();
    void updateItem(ItemCell* cell, int pos);
    void onSingleClick(int pos);
    void onDoubleClick(int pos);
    void onLeftButton();
    void onMiddleButton();
    void onSortBag();
    void toggle(int pos);
    void leaveBatch();
    void updateButtons();

    Ref<BagProcessor> _processor;
    PagedCells* _cells;
    std::vector<Label*> _money;
    Button *_recycleBtn, *_warehouseBtn;
    std::set<int> _batchItem; // places that are to go into the warehouse
    bool _isBatchOperation = false;
    double _lastSort = 0;
    int _openCells = 0;
    std::map<int, BagManager::EquipState> _compared; // with what he wears, as the cells show it
};

} // namespace zk
