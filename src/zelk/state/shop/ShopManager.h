#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"
#include "protocol/Shop.h"
#include "tables/Shop.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

namespace zk {

// Goods, what they cost, and how many of them can still be bought.
class ShopManager : public BaseManager {
public:
    enum Type : int {
        GOLD_SHOP = 1,
        BIND_GOLD_SHOP = 2,
        HONOUR_SHOP = 4, // of the arena
        EXCHANGE_SHOP = 5,
        SHOP_BAG_TYPE = 6,
        DUEL_SHOP = 7,
        OWN_LIMIT_SHOP = 8,
        LIMIT_SHOP = 9,
        BOSS_SHOP = 14,
        ENERGY_SHOP = 15,
        TEAM_SHOP = 17,
        PEAK_SHOP = 19, // by segment of the peak battle
        HOME_SHOP = 20,
        GUARD_SHOP = 31
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    ShopConfig* getShopCfgById(int key) const;
    std::vector<ShopConfig*> getGoodsByType(int type) const;              // in the order of their keys
    std::vector<ShopConfig*> getGoodsByTypeAndConditions(int type) const; // those that the player may see now
    int getPriceType(int type) const;                                     // the currency of a shop, as property key
    BagShopConfig* getBagShopGoodDetail(ItemId itemId) const;
    std::vector<int> getSourceByPriceType(int currency) const; // links to ways of getting it
    // "120寻宝积分", or in the currency of a shop.
    std::string GettreasureShopPriceText(std::int64_t price, std::optional<int> type = {}) const;

    // Goods of which there are only so many: for all players, and for each.
    std::vector<int> getLimitKey() const { return keysOf(LIMIT_SHOP); }
    std::vector<int> getOwnerLimitKey() const { return keysOf(OWN_LIMIT_SHOP); }
    std::vector<ShopConfig> getLimitBuyCfg(const std::vector<int>& keys) const; // copies, for callers to write into
    MallRecord getLimitValue(int key) const; // what is left, by the table where the server has said nothing
    // The goods that sell an item for gold (1) or bound gold (2).
    ShopConfig* getShopDeailByItemId(int kind, ItemId itemId) const;
    const MallRecord* getMallDataMap(int key) const; // nothing where nothing is limited
    void reqLimintBuyData() { request(CGMallDataReq{}); }
    void buy(int key, int count); // goods by their key, those of the bag's shop by their item; without any check

    // Buys with all checks. A refusal tells the player why.
    void buyNorMalShop(int key, int count = 1);
    void buyBagShop(ItemId itemId, int count = 1);
    void openShopBuyPop(ItemId itemId, int shopType = 0); // asks how many of an item he wants
    // Asks whether the player can pay, and buys. Set by those who can ask him.
    using Payment = Callback<void(std::int64_t goodsKey, int count, std::int64_t goodsPrice, int costType)>;
    void setPayment(Payment payment) { _payment = std::move(payment); }

    // Questions about paying with gold for bound gold that the player does not want to hear again before the next
    // login.
    void setBinGoldTipsNoshow(int key, bool to);
    bool isBindGoldTipsSilent(int key) const { return _silentTips.contains(key); }

private:
    void onGCMallDataRsp(const GCMallDataRsp& all) { _limits = all.mallDataMap; }
    void onGCMallBuyRsp(const GCMallBuyRsp& bought);

    std::vector<int> keysOf(int type) const;

    Payment _payment;
    std::map<int, MallRecord> _limits;
    std::set<int> _silentTips;
    // Numbers of the purchases that the server hasn't answered yet, by goods and count.
    std::map<std::pair<int, int>, std::int64_t> _orders;
};

} // namespace zk
