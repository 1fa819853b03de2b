#include "loaddata/Shop.h"
#include "module/common/shop/BossMoneyUnit.h"
#include "module/modules/ShopModule/CurrencyShop.h"
#include "protocol/RoleProp.h"

namespace zk {

// Sells for what fights with bosses bring.
class BossMoneyShopModule : public CurrencyShop {
protected:
    int tabOf(const Data& loadData) const override { return loadData.as<BossMoneyShopData>().index; }
    const Look* lookOf(int) const override {
        static const Look look{
            .title = "word/feishengshouling_zi_bossjifenduihuan.png",
            .currency = RoleProp::bossScore,
            .maker = [](int, const ShopConfig& goods) -> Ref<GoodsUnit> { return new BossMoneyUnit(goods, true); }};
        return &look;
    }
};
ZK_MODULE(BossMoneyShopModule)

} // namespace zk
