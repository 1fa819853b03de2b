/*
 * Keeps the client's copy of the player market, filled only by the server's answers. The same
 * offer can stand in several lists at once as separate copies, so a purchase or a fresh sale list
 * has to be carried over into the collected goods too. The ids of collected goods are held apart
 * from the goods themselves, because an id can be collected while its offer isn't among those on
 * sale.
 */
#include "state/shop/ConsignManager.h"

#include "core/Questions.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "protocol/Chat.h"
#include "tables/Item.h"
#include "tables/Trade.h"

#include <algorithm>
#include <charconv>

namespace zk {

ZK_MANAGER(ConsignManager)
ZK_SPENDS(CGConsignBuyReq, GCConsignBuyRsp)
ZK_SPENDS(CGConsignAddBoothReq, GCConsignBoothRsp)
ZK_SPENDS(CGConsignReBoothReq, GCConsignBoothRsp)
ZK_SPENDS(CGConsignSubBoothReq, GCConsignBoothRsp)
ZK_SPENDS(CGConsignADReq, GCChatWordNotify) // everybody reads it
ZK_ASKS(CGCheckADGoodsReq)

namespace {

ItemSId idOf(const ConsignItem& item) { return item.itemData.sId; }

} // namespace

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

// Others may have bought what he keeps an eye on.
void ConsignManager::onGCGetConsignItemsRsp(const GCGetConsignItemsRsp& all) {
    // The sale list has to be replaced first, since the pass below looks each collected good up in
    // it. What is still on sale takes over the new count and price, the rest goes. Only the goods
    // are dropped, _collectedIds stays as it is.
    _items = all.itemList;
    std::erase_if(_collected, [this](ConsignItem& one) {
        auto now = std::ranges::find(_items, idOf(one), idOf);
        if (now != _items.end()) one = *now;
        return now == _items.end();
    });
}

// What is bought leaves its pile, and stands among the deals.
void ConsignManager::onGCConsignBuyRsp(const GCConsignBuyRsp& bought) {
    // With a pile of 10 and 3 bought, the deal shows 3 and the pile keeps 7; with all 10 bought
    // the pile goes. An id that isn't on sale here changes nothing, not even the deals.
    auto item = std::ranges::find(_items, bought.sId, idOf);
    if (item == _items.end()) return;
    // Copied before the lists change, as erasing from _items would leave the iterator invalid.
    ConsignItem deal = *item;
    deal.itemData.count = bought.count;
    deal.timeLeft.reset();
    _bought.insert(_bought.begin(), deal);
    for (Items* list : {&_items, &_collected})
        std::erase_if(*list, [&](ConsignItem& one) {
            if (one.itemData.sId != bought.sId) return false;
            if (one.itemData.count <= bought.count) return true;
            // A negative count in the answer must not make the pile grow.
            one.itemData.count -= std::max(0, bought.count);
            return false;
        });
}

// Goods and ids are replaced together, so that both tell the same right after this answer.
void ConsignManager::onGCGetConsignCollectRsp(const GCGetConsignCollectRsp& all) {
    _collected = all.itemList;
    _collectedIds.clear();
    for (const ConsignItem& item : _collected) _collectedIds.insert(item.itemData.sId);
}

void ConsignManager::onGCConsignAddCollectRsp(const GCConsignAddCollectRsp& added) {
    // An id that is already known stops here, otherwise a repeated answer would list the good
    // twice.
    if (!_collectedIds.insert(added.sId).second) return;
    auto item = std::ranges::find(_items, added.sId, idOf);
    if (item != _items.end()) _collected.push_back(*item);
}

void ConsignManager::onGCConsignSubCollectRsp(const GCConsignSubCollectRsp& removed) {
    _collectedIds.erase(removed.sId);
    std::erase_if(_collected, [&](const ConsignItem& item) { return item.itemData.sId == removed.sId; });
}

void ConsignManager::onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals) {
    _bought = deals.buy;
    _sold = deals.sell;
}

// A category set on the item itself wins. Otherwise the narrowest range that holds the id decides:
// with ranges 100 to 999 and 200 to 299, item 250 belongs to the second. Of two equally narrow
// ranges the first in the table stays.
int ConsignManager::getConsignType(ItemId itemId) const {
    const ItemConfig* item = require<ItemConfig>().find(itemId);
    if (!item) return 0;
    if (item->consignType) return item->consignType;
    int found = 0;
    ItemId narrowest = ItemId(-1);
    for (const auto& [key, type] : require<ConsignTypeConfig>())
        if (type.from <= itemId && itemId <= type.to && type.to - type.from < narrowest) {
            narrowest = type.to - type.from;
            found = int(key.number);
        }
    return found;
}

void ConsignManager::checkAdvert(std::string_view sId) {
    // Stays 0 when the text doesn't begin with a number, and the question is sent even then.
    // Digits are read up to the first other character, so "123a" asks for 123.
    ItemSId id = 0;
    std::from_chars(sId.data(), sId.data() + sId.size(), id);
    request(CGCheckADGoodsReq{id});
}

} // namespace zk
