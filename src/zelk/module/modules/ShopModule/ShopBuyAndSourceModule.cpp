#include "loaddata/Shop.h"
#include "module/common/shop/MissingGoodsPopup.h"
#include "module/manager/AlertShowManager.h"

namespace zk {
namespace {

// What other screens lack.
class ShopBuyAndSourceModule : public MissingGoodsPopup {
protected:
    // Its own choice of the currency stands in for these questions.
    void build() override {
        for (std::string_view type : {"shop_item_buy_pop_bangGold_select", "shop_item_buy_pop_Gold_select"})
            the<AlertShowManager>().setNoNeedShow(type, AlertNoShowTips::NO_TIP_THIS_LOGIN, 1);
    }
    Offer offerOf(const Data& loadData) override {
        auto data = loadData.empty() ? ShopBuyAndSourceData{.mallId = 10001, .bindMallId = 20001, .buyNum = 2}
                                     : loadData.as<ShopBuyAndSourceData>();
        _onBuy = data.onBuyCallback;
        return {.mallId = data.mallId,
                .bindMallId = data.bindMallId,
                .lockType = data.lockType,
                .buyNum = data.buyNum,
                .isLockNum = data.isLockNum,
                .isHideSoure = data.isHideSoure};
    }
    void bought() override {
        auto call = _onBuy; // it may close this screen or open it anew
        if (!isLoaded()) _onBuy = {};
        call();
    }

private:
    Callback<void()> _onBuy;
};
ZK_MODULE(ShopBuyAndSourceModule)

} // namespace
} // namespace zk
