#include "state/shop/ConsignManager.h"

#include "core/Spending.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ConsignManager)
ZK_SPENDS(CGConsignBuyReq, GCConsignBuyRsp)
ZK_SPENDS(CGConsignAddBoothReq, GCConsignBoothRsp)
ZK_SPENDS(CGConsignReBoothReq, GCConsignBoothRsp)

void ConsignManager::registerAll(bool isRegister) {
    registerCmd(&ConsignManager::onGCGetConsignItemsRsp, isRegister);
    registerCmd(&ConsignManager::onGCConsignBuyRsp, isRegister);
    registerCmd(&ConsignManager::onGCGetConsignCollectRsp, isRegister);
    registerCmd(&ConsignManager::onGCConsignAddCollectRsp, isRegister);
    registerCmd(&ConsignManager::onGCConsignSubCollectRsp, isRegister);
    registerCmd(&ConsignManager::onGCConsignBoothRsp, isRegister);
    registerCmd(&ConsignManager::onGCConsignDealRecordRsp, isRegister);
}

void ConsignManager::clear() {
    for (Items* list : {&_items, &_collected, &_stalls, &_bought, &_sold}) list->clear();
    _collectedIds.clear();
}

// What is bought leaves its pile, and stands among the deals.
void ConsignManager::onGCConsignBuyRsp(const GCConsignBuyRsp& bought) {
    auto item = std::ranges::find(_items, bought.sId, [](const ConsignItem& one) { return one.itemData.sId; });
    if (item == _items.end()) return;
    ConsignItem deal = *item;
    deal.itemData.count = bought.count;
    deal.timeLeft.reset();
    _bought.insert(_bought.begin(), deal);
    if (item->itemData.count <= bought.count) _items.erase(item);
    else item->itemData.count -= std::max(0, bought.count);
}

void ConsignManager::onGCGetConsignCollectRsp(const GCGetConsignCollectRsp& all) {
    _collected = all.itemList;
    _collectedIds.clear();
    for (const ConsignItem& item : _collected) _collectedIds.insert(item.itemData.sId);
}

void ConsignManager::onGCConsignSubCollectRsp(const GCConsignSubCollectRsp& removed) {
    _collectedIds.erase(removed.sId);
    std::erase_if(_collected, [&](const ConsignItem& item) { return item.itemData.sId == removed.sId; });
}

void ConsignManager::onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals) {
    _bought = deals.buy;
    _sold = deals.sell;
}

} // namespace zk
