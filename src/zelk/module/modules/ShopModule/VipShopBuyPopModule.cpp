/*
 * Translates the load data of the VIP score popup into the offer that ShopBuyPopModule works with,
 * and supplies its texts.
 */
#include "module/modules/ShopModule/VipShopBuyPopModule.h"

#include <limits>

namespace zk {

ZK_MODULE(VipShopBuyPopModule)

ShopBuyPopData VipShopBuyPopModule::offerOf(const Data& loadData) {
    auto data = loadData.empty() ? VipShopBuyPopData() : loadData.as<VipShopBuyPopData>();
    constexpr int WithoutPrice = 99;
    // With a price only the money limits the count, as limit() then divides far below this
    // maximum; without one, 99 is the most. A maxCount from the opener overrides both.
    int most = data.goodsPrice > 0 ? std::numeric_limits<int>::max() : WithoutPrice;
    ShopBuyPopData offer{.goodsKey = data.goodsKey,
                         .itemId = data.itemId,
                         .bind = data.bind,
                         .showCount = data.showCount,
                         .costType = data.costType,
                         .goodsPrice = data.goodsPrice,
                         .count = data.count,
                         .maxCount = data.maxCount.value_or(most)};
    // An empty handler stays empty, since onBuy() tests for that.
    if (data.buyHandler)
        offer.buyHandler = {
            this, [buy = data.buyHandler](std::int64_t key, int count, std::int64_t price) { buy(key, count, price); }};
    return offer;
}

ShopBuyPopModule::Words VipShopBuyPopModule::words() const {
    return {"vipscoreshoppage_title", "gang_shop_dui_huan", "VipShopBuyPopModule_totalPrice", "consign_pop_price",
            false};
}

} // namespace zk
