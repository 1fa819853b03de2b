/*
 * Sets up a currency shop that sells for teamCopyScore: the load data names the tab, and one look
 * serves them all.
 */
#include "loaddata/Shop.h"
#include "module/common/shop/BossMoneyUnit.h"
#include "module/modules/ShopModule/CurrencyShop.h"
#include "protocol/RoleProp.h"

namespace zk {

// Sells for what team copies bring.
class TeamScoreShopModule : public CurrencyShop {
protected:
    int tabOf(const Data& loadData) const override { return loadData.as<TeamScoreShopData>().index; }
    const Look* lookOf(int) const override {
        // The look is static because the caller gets a pointer to it, which must stay valid after
        // the return.
        static const Look look{
            .title = "word/zuduifuben_zi_zuduijifenduihuan.png",
            .currency = RoleProp::teamCopyScore,
            .maker = [](int, const ShopConfig& goods) -> Ref<GoodsUnit> { return new TeamScoreUnit(goods, true); }};
        return &look;
    }
};
ZK_MODULE(TeamScoreShopModule)

} // namespace zk
