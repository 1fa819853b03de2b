#pragma once
#include "module/modules/ShopModule/ShopBuyPopModule.h"

namespace zk {

// The same for goods that cost VIP score.
class VipShopBuyPopModule : public ShopBuyPopModule {
protected:
    ShopBuyPopData offerOf(const Data& loadData) override;
    Words words() const override;
    std::int64_t factOf(const ItemConfig*) const override { return _offer.goodsPrice; }
};

} // namespace zk
