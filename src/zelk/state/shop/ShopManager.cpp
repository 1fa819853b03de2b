/*
 * Finds goods in the shop tables, checks whether the player may buy them and sends the purchase. A
 * screen starts with openShopBuyPop, whose handler leads to buyNorMalShop; that and buyBagShop
 * check the conditions and hand over to _payment, while buy sends the request itself. Limits come
 * from the server where it has told them and from the table otherwise. Each answer to a mall
 * purchase renews the limit of its goods and closes their open orders.
 */
#include "state/shop/ShopManager.h"

#include "base/Clock.h"
#include "core/LoadingManager.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "loaddata/Shop.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_SPENDS(CGBagShopBuyReq, GCItemChangeNotify)
ZK_SPENDS(CGMallBuyReq, GCMallBuyRsp)

ZK_MANAGER(ShopManager)
ZK_STARTUP(CGMallDataReq, GCMallDataRsp)

void ShopManager::registerAll(bool isRegister) {
    registerCmd(&ShopManager::onGCMallDataRsp, isRegister);
    registerCmd(&ShopManager::onGCMallBuyRsp, isRegister);
}

void ShopManager::clear() {
    _limits.clear();
    _orders.clear();
    _silentTips.clear();
}

ShopConfig* ShopManager::getShopCfgById(int key) const { return require<ShopConfig>().find(key); }

// Gives pointers into the table itself, not copies, in the order of the table.
std::vector<ShopConfig*> ShopManager::getGoodsByType(int type) const {
    std::vector<ShopConfig*> goods;
    for (auto& [key, row] : require<ShopConfig>())
        if (row.type == type) goods.push_back(&row);
    return goods;
}

// Not in the offers of events and those with a limit, which run out or aren't for everybody.
ShopConfig* ShopManager::getShopDeailByItemId(int kind, ItemId itemId) const {
    constexpr int FirstOfEvents = 100;
    // Kind 2 looks for goods priced in bindGold, every other kind for those in gold. The first
    // matching row of the table is taken.
    int currency = kind == 2 ? RoleProp::bindGold : RoleProp::gold;
    auto isOffer = [](int type) {
        return type == OWN_LIMIT_SHOP || type == LIMIT_SHOP || type == PEAK_SHOP || type >= FirstOfEvents;
    };
    for (auto& [key, row] : require<ShopConfig>())
        if (row.itemId == itemId && row.buyPriceType == currency && !isOffer(row.type)) return &row;
    return nullptr;
}

// Nothing until the server has told of this key; getLimitValue falls back to the table then.
const MallRecord* ShopManager::getMallDataMap(int key) const {
    auto found = _limits.find(key);
    return found == _limits.end() ? nullptr : &found->second;
}

void ShopManager::setBinGoldTipsNoshow(int key, bool to) {
    if (to) _silentTips.insert(key);
    else _silentTips.erase(key);
}

// ---- what the shops sell

std::vector<ShopConfig*> ShopManager::getGoodsByTypeAndConditions(int type) const {
    const auto& role = the<RoleManager>();
    std::vector<ShopConfig*> goods = getGoodsByType(type);
    std::erase_if(goods, [&](const ShopConfig* row) {
        // A careerBit of 0 is for everybody; any other must equal the player's career exactly.
        // Level and day are inclusive: goods with openDay 5 are missing on day 4 and there on day
        // 5.
        return (row->careerBit && row->careerBit != role.getProp(RoleProp::career)) ||
               row->showLevel > role.getAllLevel() || row->openDay > role.getOpenServerDay();
    });
    return goods;
}

int ShopManager::getPriceType(int type) const {
    auto goods = getGoodsByType(type);
    // The first goods of a shop speak for the whole shop. The list below serves only types that
    // have no rows in the table.
    if (!goods.empty()) return goods.front()->buyPriceType;
    switch (type) {
    case BIND_GOLD_SHOP:
    case GUARD_SHOP: return RoleProp::bindGold;
    case HONOUR_SHOP:
    case DUEL_SHOP: return RoleProp::arenaMoney;
    case EXCHANGE_SHOP: return RoleProp::honourMoney;
    case SHOP_BAG_TYPE: return RoleProp::tael;
    case BOSS_SHOP: return RoleProp::bossScore;
    case ENERGY_SHOP: return RoleProp::energy;
    case TEAM_SHOP: return RoleProp::teamCopyScore;
    case HOME_SHOP: return RoleProp::homeBi;
    default: return RoleProp::gold;
    }
}

BagShopConfig* ShopManager::getBagShopGoodDetail(ItemId itemId) const { return require<BagShopConfig>().find(itemId); }

std::vector<int> ShopManager::getSourceByPriceType(int currency) const {
    const ItemConfig* coin = the<BagManager>().getCfg(BagManager::getCoinToItemId(currency));
    return coin ? coin->source : std::vector<int>();
}

// With a type the currency is that of the shop, without one it is treasureScore. The number of the
// currency is part of the key of its word.
std::string ShopManager::GettreasureShopPriceText(std::int64_t price, std::optional<int> type) const {
    int currency = type ? getPriceType(*type) : int(RoleProp::treasureScore);
    return std::to_string(price) + L("propWord" + std::to_string(currency));
}

std::vector<int> ShopManager::keysOf(int type) const {
    std::vector<int> keys;
    for (const ShopConfig* row : getGoodsByType(type)) keys.push_back(row->key);
    return keys;
}

// Returns copies in the order of the keys. Unknown keys are skipped, so the result can be shorter
// than what was asked for and positions needn't match.
std::vector<ShopConfig> ShopManager::getLimitBuyCfg(const std::vector<int>& keys) const {
    std::vector<ShopConfig> rows;
    for (int key : keys)
        if (const ShopConfig* row = getShopCfgById(key)) rows.push_back(*row);
    return rows;
}

// What the server told goes before the table, as it knows what has been bought already. Counts
// that the table leaves open become -1, which buyNorMalShop reads as no limit.
MallRecord ShopManager::getLimitValue(int key) const {
    if (const MallRecord* known = getMallDataMap(key)) return *known;
    const ShopConfig* row = getShopCfgById(key);
    return row ? MallRecord{.aloneCount = row->aloneCount.value_or(-1),
                            .aloneAllCount = row->aloneAllCount,
                            .maxCount = row->maxCount.value_or(-1)}
               : MallRecord{};
}

// ---- buying

// A purchase whose answer is lost is tried again under its number, so that it is paid once.
void ShopManager::buy(int key, int count) {
    // The key alone decides the way: if the bag shop has an item of that id, the purchase goes
    // there and gets no order number.
    if (getBagShopGoodDetail(ItemId(key))) return request(CGBagShopBuyReq{ItemId(key), count});
    // try_emplace keeps the number that is already there. Buying 2 of key 7 again before the
    // answer sends the first number once more, while 3 of key 7 is a different order with a number
    // of its own.
    std::int64_t number = _orders.try_emplace({key, count}, the<Clock>().milliseconds()).first->second;
    request(CGMallBuyReq{key, count, number});
}

void ShopManager::onGCMallBuyRsp(const GCMallBuyRsp& bought) {
    _limits[bought.id] = bought.mallData;
    // Drops the orders for this key whatever their count, so the next purchase gets a new number
    // and isn't taken for a repetition.
    std::erase_if(_orders, [&bought](const auto& order) { return order.first.first == bought.id; });
}

void ShopManager::buyBagShop(ItemId itemId, int count) {
    const BagShopConfig* goods = getBagShopGoodDetail(itemId);
    // An unknown item or a count below 1 ends without a message.
    if (!goods || count < 1) return;
    if (the<BagManager>().isBagFull()) return tellKey("shop_bag_full");
    _payment(std::int64_t(itemId), count, goods->buyPriceValue, goods->buyPriceType);
}

// The checks run from the goods to the player, and only the first that fails is told. Nothing
// reaches _payment unless all of them pass.
void ShopManager::buyNorMalShop(int key, int count) {
    const ShopConfig* goods = getShopCfgById(key);
    if (!goods || count < 1) return;
    MallRecord left = getLimitValue(key);
    // aloneCount goes first, and maxCount is used only when aloneCount is negative. With
    // aloneCount 3 a purchase of 5 is refused; with -1 and maxCount 10 up to 10 pass; with both
    // negative there is no limit.
    int most = left.aloneCount >= 0 ? left.aloneCount : left.maxCount;
    if (most >= 0 && most < count) return tellKey("shop_sold_out");
    if (the<RoleManager>().getProp(RoleProp::vipLevel) < goods->vipLevel)
        return tellKey("shop_need_vip", goods->vipLevel);
    // A smaller rank is the better one: openLevel 100 lets rank 80 buy and refuses rank 250. A
    // negative openLevel asks for no rank.
    if (goods->openLevel >= 0 && goods->openLevel < the<CopyManager>().getHistoryRank())
        return tellKey("HonnorShopCell_buyFailTip", goods->openLevel);
    if (the<BagManager>().isBagFull()) return tellKey("shop_bag_full");
    _payment(key, count, goods->price(), goods->buyPriceType);
}

// With a shopType only that shop is searched. With 0, a row of type 0 goes first, then an offer
// for gold, then one for bindGold. If nothing is found, no screen opens.
void ShopManager::openShopBuyPop(ItemId itemId, int shopType) {
    const ShopConfig* goods = shopType ? nullptr : getShopDeailByItemId(GOLD_SHOP, itemId);
    // No break here, so the last matching row of the shop wins.
    for (const ShopConfig* row : getGoodsByType(shopType))
        if (row->itemId == itemId) goods = row;
    if (!goods && !shopType) goods = getShopDeailByItemId(BIND_GOLD_SHOP, itemId);
    if (!goods) return;
    MallRecord left = getLimitValue(goods->key);
    ShopBuyPopData data{.goodsKey = goods->key,
                        .itemId = itemId,
                        .bind = goods->bind.value_or(0),
                        .showCount = goods->count,
                        .costType = goods->buyPriceType,
                        .goodsPrice = goods->price()};
    // Without such a limit maxCount keeps the default of ShopBuyPopData.
    if (left.aloneCount >= 0) data.maxCount = left.aloneCount;
    // Confirming goes through buyNorMalShop, which checks everything again, because limits, level
    // or bag may have changed while the screen was open.
    data.buyHandler = {this, [this](std::int64_t key, int count) { buyNorMalShop(int(key), count); }};
    openScreen(std::move(data));
}

} // namespace zk
