#include "device/GameLauncher.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Partner.h"
#include "module/common/shop/MissingGoodsPopup.h"
#include "module/modules/PartnerModule/buyPanel/InitItemBuy.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {
namespace {

enum ShowType { InSale = 2, TheseAlone }; // any other sells as many as he likes
enum Lock { GoldOnly = 1, BoundOnly };

// Sells what raising a growth system takes. Beside it stands what is reduced just now, or how near he is to a new
// level.
class ShopBuy : public MissingGoodsPopup {
public:
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }

protected:
    void registerAll(bool isRegister) override {
        MissingGoodsPopup::registerAll(isRegister);
        registerCmd(&ShopBuy::onGCMallDataRsp, isRegister);
    }

    Offer offerOf(const Data& loadData) override {
        _data = loadData.as<ShopBuyData>();
        the<ShopManager>().reqLimintBuyData();
        if (_data.showType != InSale && _data.showType != TheseAlone)
            return {.mallId = _data.mallId,
                    .bindMallId = _data.bindMallId,
                    .buyNum = getBuyNum(),
                    .isLockNum = _data.isLockNum,
                    .isHideSoure = _data.isHideSoure};
        const ShopConfig* goods = the<ShopManager>().getShopCfgById(_data.mallId);
        bool isForGold = goods && goods->buyPriceType == RoleProp::gold;
        return {.mallId = _data.mallId,
                .bindMallId = _data.mallId,
                .lockType = isForGold ? GoldOnly : BoundOnly,
                .isLockNum = true,
                .isSingle = true,
                .isHideSoure = _data.isHideSoure};
    }

    void buy(const CGMallBuyReq& order) override {
        if (_data.showType != InSale) MissingGoodsPopup::buy(order);
        else if (_data.mallIndex > 0) request(CGSaleShopBuyReq{_data.mallIndex, _data.mallId});
    }
    void bought() override {
        if (isLoaded() && _offers) _offers->updateList();
    }

    Aside createAside() override {
        _offers = nullptr;
        if (hasOffer()) {
            _offers = new InitItemBuy(_data.itemId);
            return {_offers, InitItemBuy::Frame.width};
        }
        if (!isNearAdvance()) return {};
        constexpr Size Tip{240, 130};
        Ref<Node> tip = new Node;
        tip->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Tip)->onTouch({tip.get(), [](const TouchEvent&) {}});
        tip->add<Sprite>("image/qichong_caishen.png")->size(80, 80)->pos(-66, 0);
        tip->add<Sprite>("word/qichong_jinjiezi.png")->pos(40, 0);
        return {tip, Tip.width};
    }
    void doUnLoad(const Data& loadData) override {
        _offers = nullptr;
        MissingGoodsPopup::doUnLoad(loadData);
    }

private:
    void onGCMallDataRsp(const GCMallDataRsp&) { bought(); }

    bool isForGrowth() const { return _data.growType > 0 && _data.growType < 10; }

    // What the next attempt lacks.
    int getBuyNum() const {
        const GrowthConfig* first = isForGrowth() ? the<GrowthSystemManager>().getCfg(_data.growType, 1) : nullptr;
        if (!first) return 1;
        return std::max(1, int(first->item2.count) - the<BagManager>().getItemCount(first->item2.itemId));
    }

    bool hasOffer() const {
        auto& shops = the<ShopManager>();
        const ItemConfig* item = the<BagManager>().getCfg(_data.itemId);
        return item && std::ranges::any_of(shops.getLimitBuyCfg(shops.getLimitKey()), [&](const ShopConfig& offer) {
                   return offer.name == item->name && shops.getLimitValue(offer.key).aloneCount > 0;
               });
    }

    bool isNearAdvance() const {
        const GrowthData* data = isForGrowth() ? the<GrowthSystemManager>().getGrowthData(_data.growType) : nullptr;
        return data && data->blessing * 2 > the<GrowthSystemManager>().getCurMaxBlessingValue(_data.growType);
    }

    ShopBuyData _data;
    Ref<InitItemBuy> _offers;
};
ZK_MODULE(ShopBuy)

} // namespace
} // namespace zk
