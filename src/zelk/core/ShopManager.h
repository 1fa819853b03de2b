#pragma once
#include "core/Processable.h"
#include "protocol/Shop.h"
#include "tables/Shop.h"
#include <map>
#include <set>
#include <vector>

namespace zk {

// Goods, what they cost, and how many of them can still be bought.
class ShopManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    ShopConfig* getShopCfgById(int key) const;
    std::vector<ShopConfig*> getGoodsByType(int type) const; // in the order of their keys
    // The goods that sell an item for gold (1) or bound gold (2).
    ShopConfig* getShopDeailByItemId(int kind, ItemId itemId) const;
    const MallRecord* getMallDataMap(int key) const; // nothing where nothing is limited
    void reqLimintBuyData() { request(CGMallDataReq{}); }
    void buy(int key, int count) { request(CGMallBuyReq{key, count}); }

    // Questions about paying with gold for bound gold that the player does not want to hear again before the next login.
    void setBinGoldTipsNoshow(int key, bool to);
    bool isBindGoldTipsSilent(int key) const { return _silentTips.contains(key); }

private:
    void onGCMallDataRsp(const GCMallDataRsp& all) { _limits = all.mallDataMap; }
    void onGCMallBuyRsp(const GCMallBuyRsp& bought) { _limits[bought.id] = bought.mallData; }

    std::map<int, MallRecord> _limits;
    std::set<int> _silentTips;
};

} // namespace zk
