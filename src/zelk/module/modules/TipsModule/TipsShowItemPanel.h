#pragma once
#include "module/BasePage.h"
#include "module/modules/TipsModule/TipsQueue.h"
#include "state/item/ItemData.h"

namespace zk {

class TipsShowItemProcessor;

// Something that the player has gained.
struct ItemTip {
    Ref<ItemData> itemData; // with the gain as its count
    std::string itemName{}; // in the colour of its quality
    ItemId itemKey = 0;     // in place of both: money, which is no item in the bag
    std::int64_t count = 0; // of it
};

// Shows what the player has gained: valuable things on a banner above the centre, others as icons that fly off below
// it, some side by side.
class TipsShowItemPanel : public BasePage {
public:
    TipsShowItemPanel();

    void addUpWaitQueueWord(ItemTip tip) { _up->push(std::move(tip)); }
    void addDownWaitQueueWord(ItemTip tip);
    void checkShowUpItem() { _up->check(); }
    void checkShowDownItem() { _down->check(); }
    void dispose() override;

protected:
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void showUp(const ItemTip& tip);
    void showDown(const ItemTip& tip, int index);

    Ref<TipsQueue<ItemTip>> _up, _down;
    Ref<TipsShowItemProcessor> _processor;
};

} // namespace zk
