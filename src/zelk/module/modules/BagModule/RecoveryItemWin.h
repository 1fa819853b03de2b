#pragma once
#include "module/UIModule.h"
#include "state/item/BagManager.h"

namespace zk {

class ItemCell;
class Label;
class ListView;

// Sells all that is worth nothing better in one go. What the player taps stays in the bag.
class RecoveryItemWin : public UIModule {
public:
    static std::map<int, BagManager::Sale> findSales(); // by place in the bag

protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    static bool mayBeSold(const ItemConfig& cfg);
    void addCells(Node* window);
    void addCell(const int& pos);
    void takeOut(int pos, ItemCell* cell);
    void onSeal();

    std::map<int, BagManager::Sale> _sales; // what lay there when it was opened, by place in the bag
    std::map<int, Ref<Node>> _holders;
    Label* _total = nullptr;
};

} // namespace zk
