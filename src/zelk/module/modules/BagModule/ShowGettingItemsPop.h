#pragma once
#include "module/UIModule.h"
#include "state/item/BagManager.h"

namespace zk {

class ItemCell;

// Everything that the player has got at once, such as out of a gift.
class ShowGettingItemsPop : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Filling {
        Ref<ItemCell> cell;
        BagManager::GotItem got;
    };
    void createGrid(const std::vector<BagManager::GotItem>& items);
    void fill(const Filling& next);
    void flyIn();
    void onClose();

    Ref<Node> _window;
    std::vector<Ref<ItemCell>> _cells;
};

} // namespace zk
