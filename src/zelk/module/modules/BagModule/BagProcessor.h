#pragma once
#include "core/Processable.h"
#include "events/Bag.h"
#include "protocol/Player.h"
#include "protocol/Rubbles.h"

namespace zk {

class BagCon;

// Tells the page of the bag what has changed in it.
class BagProcessor : public Processable {
public:
    explicit BagProcessor(BagCon* page) : _module(page) {}
    void registerAll(bool isRegister) override;
    void checkInvalid(); // items whose time is over are thrown away

private:
    void onCells(const CellRangeEvent& range);
    void onBagSort(const ItemsSortEvent& sorted);
    void updateOnPropChange(const GCPlayerDataUpdata& changes);
    void onWorn();
    void onMoneyChange();
    void onBagDepot(const std::vector<int>& posList);
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained);

    BagCon* _module;
};

} // namespace zk
