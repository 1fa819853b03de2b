#pragma once
#include "loaddata/Common.h"
#include "module/UIModule.h"

namespace zk {

class ItemCell;

// Lets the player choose one of several items; SEND_SELECTED_ITEM tells which.
class SelectItemWindowModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void addCells(const SelectItemWindowData& data, int rows);
    void itemClicked(ItemCell* cell);
    void confirmClicked();

    std::vector<Ref<ItemCell>> _cells;
    ItemId _selectedItemId = 0;
};

} // namespace zk
