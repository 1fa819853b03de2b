#include "loaddata/Shop.h"
#include "module/common/shop/LimitBuySellUnit.h"
#include "module/modules/ShopModule/CurrencyShop.h"
#include "protocol/Arena.h"
#include "protocol/RoleProp.h"
#include "state/shop/ShopManager.h"

namespace zk {
namespace {

constexpr std::string_view Points = "TreasureShopModule_dangQianJiFen";
constexpr Size Pairs{815, 450};

Ref<GoodsUnit> makeUnit(int tab, const ShopConfig& goods) {
    // Goods with a limit for each player are sold for gold too, but not here.
    if (tab == ShopManager::OWN_LIMIT_SHOP && goods.buyPriceType != RoleProp::treasureScore) return {};
    return new HonorSellUnit(goods, true);
}

CurrencyShop::Look pairs(std::string_view title, int currency, std::string_view balance) {
    return {title, currency, balance, WindowType::FirstLevel, Pairs, 2, makeUnit};
}

} // namespace

// The shop of the arena, that of honour, or the one of the treasure hunt.
class TreasureShopModule : public CurrencyShop {
protected:
    void build() override { request(CGGetArenaHistoryRankReq{}); }
    int tabOf(const Data& loadData) const override { return loadData.as<TreasureShopData>().openPage; }
    const Look* lookOf(int tab) const override {
        static const Look arena = pairs("word/jingjichang_zi_jingjichangshangdian.png", RoleProp::arenaMoney, Points);
        static const Look honour =
            pairs("word/wudaodahui_zi_rongyushangdian.png", RoleProp::honourMoney, "ShopModule_HonorValue");
        static const Look treasure =
            pairs("word/xunbaojifenshangdian_zi_xunbaojifenshangdian.png", RoleProp::treasureScore, Points);
        return tab == ShopManager::HONOUR_SHOP ? &arena : tab == ShopManager::EXCHANGE_SHOP ? &honour : &treasure;
    }
};
ZK_MODULE(TreasureShopModule)

} // namespace zk
