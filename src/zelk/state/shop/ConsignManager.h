#pragma once
#include "core/Processable.h"
#include "protocol/Trade.h"

#include <set>

namespace zk {

// The market on which players sell to each other.
class ConsignManager : public BaseManager {
public:
    enum DealKind { TYPE_BUY = 1, TYPE_SELL };
    enum SelectType { SELECT_ITEM_TYPE = 1, SELECT_OTHER_TYPE, SELECT_COLLECT_TYPE }; // kinds of categories
    enum ShowMode { SHOW_CONTENT = 1, SHOW_ITEM }; // what is listed: parts of a category, or goods
    using Items = std::vector<ConsignItem>;

    void registerAll(bool isRegister) override;
    void clear() override;

    const Items& getConsignItems() const { return _items; }     // all that is on sale
    const Items& getCollectItems() const { return _collected; } // what he keeps an eye on
    bool isCollected(ItemSId sId) const { return _collectedIds.contains(sId); }
    const Items& getStalls() const { return _stalls; } // his own
    const Items& getRccordList(DealKind kind) const { return kind == TYPE_BUY ? _bought : _sold; }

    int getConsignType(ItemId itemId) const; // the category in which it is found, 0 for none
    void checkAdvert(std::string_view sId);  // asks for what somebody advertises in the chat

private:
    void onGCGetConsignItemsRsp(const GCGetConsignItemsRsp& all);
    void onGCConsignBuyRsp(const GCConsignBuyRsp& bought);
    void onGCGetConsignCollectRsp(const GCGetConsignCollectRsp& all);
    void onGCConsignAddCollectRsp(const GCConsignAddCollectRsp& added);
    void onGCConsignSubCollectRsp(const GCConsignSubCollectRsp& removed);
    void onGCConsignBoothRsp(const GCConsignBoothRsp& own) { _stalls = own.itemList; }
    void onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals);

    Items _items, _collected, _stalls, _bought, _sold;
    std::set<ItemSId> _collectedIds;
};

} // namespace zk
