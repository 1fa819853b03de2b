/*
 * Popup that sells the material an upgrade lacks, built on MissingGoodsPopup. The loaded
 * ShopBuyData decides what is offered, how the order is sent and what stands at the side. That
 * side holds reduced goods if there are some, else a hint that a new level is near, else a guide
 * to the first recharge or nothing. Purchases and new mall data both refresh the list of reduced
 * goods.
 */
#include "core/Spending.h"
#include "device/GameLauncher.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Partner.h"
#include "module/common/looks/LookShowcase.h"
#include "module/common/shop/MissingGoodsPopup.h"
#include "module/manager/LinkManager.h"
#include "module/modules/PartnerModule/buyPanel/InitItemBuy.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGSaleShopBuyReq, GCMallBuyRsp)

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
        // Kept because buying and the side panel read it too, so it must be set before either is
        // used.
        _data = loadData.as<ShopBuyData>();
        the<ShopManager>().reqLimintBuyData();
        if (_data.showType != InSale && _data.showType != TheseAlone)
            return {.mallId = _data.mallId,
                    .bindMallId = _data.bindMallId,
                    .buyNum = getBuyNum(),
                    .isLockNum = _data.isLockNum,
                    .isHideSoure = _data.isHideSoure};
        // From here on one kind of goods is sold alone: both ids are the same and the currency is
        // locked by its price type. Goods that aren't in the table count as not sold for gold.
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
        // Only goods in sale have a request of their own, which names them by mallIndex; without a
        // positive index nothing is sent. TheseAlone is ordered in the usual way.
        if (_data.showType != InSale) MissingGoodsPopup::buy(order);
        else if (_data.mallIndex > 0) request(CGSaleShopBuyReq{_data.mallIndex, _data.mallId});
    }
    void bought() override {
        // There is no list to refresh when the side shows something else or the popup is already
        // gone.
        if (isLoaded() && _offers) _offers->updateList();
    }

    Aside createAside() override {
        // Forgets the list of an earlier side panel, so that bought never refreshes one that is no
        // longer shown.
        _offers = nullptr;
        if (hasOffer()) {
            // Kept here as well as handed over, since bought has to reach it later.
            _offers = new InitItemBuy(_data.itemId);
            return {_offers, InitItemBuy::Frame.width};
        }
        // Whoever has a top-up amount other than zero gets no side panel at all at this point.
        if (!isNearAdvance()) return the<FirstRechargeManager>().getTopUpGold() ? Aside() : createRechargeGuide();
        constexpr Size Tip{240, 130};
        Ref<Node> tip = new Node;
        // The empty handler keeps a tap on the tip from passing to what lies behind it.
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
    // Who has never recharged gets this mount and more for the first time.
    Aside createRechargeGuide() {
        constexpr Size Guide{240, 330};
        Ref<Node> guide = new Node;
        guide->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Guide)
            ->onTouch({guide.get(), [](const TouchEvent&) {}});
        guide->add<Sprite>("word/xiulian_shouchong.png")->pos(0, 136);
        guide->add<LookShowcase>()->scale(.62f)->pos(0, -60)->show({.model = "50010004"});
        guide->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/shouchong_zi_chongdianxiaoqian.png")
            ->size(170, 58)
            ->pos(0, -122)
            ->onTap({this, [this] {
                         constexpr int FirstRecharge = 1091;
                         closeSelf();
                         the<LinkManager>().gotoLink(FirstRecharge);
                     }});
        return {guide, Guide.width};
    }

    void onGCMallDataRsp(const GCMallDataRsp&) { bought(); }

    // Types 1 to 9 count as growth systems. Any other value gets neither a computed amount nor the
    // hint about a near level.
    bool isForGrowth() const { return _data.growType > 0 && _data.growType < 10; }

    // What the next attempt lacks.
    int getBuyNum() const {
        // The need is taken from the row of level 1, whatever level the system has reached.
        // Without that row a single piece is offered.
        const GrowthConfig* first = isForGrowth() ? the<GrowthSystemManager>().getCfg(_data.growType, 1) : nullptr;
        if (!first) return 1;
        // Needing 10 and having 4 gives 6. Having 12 would give -2, which is raised to 1 so that
        // the popup never starts with nothing to buy.
        return std::max(1, int(first->item2.count) - the<BagManager>().getItemCount(first->item2.itemId));
    }

    bool hasOffer() const {
        auto& shops = the<ShopManager>();
        const ItemConfig* item = the<BagManager>().getCfg(_data.itemId);
        return item && std::ranges::any_of(shops.getLimitBuyCfg(shops.getLimitKey()), [&](const ShopConfig& offer) {
                   // An offer is matched to the item by equal names, not by id, so the names in
                   // both tables must agree. One with no count left is passed over.
                   return offer.name == item->name && shops.getLimitValue(offer.key).aloneCount > 0;
               });
    }

    bool isNearAdvance() const { return isForGrowth() && the<GrowthSystemManager>().isPopUpgradeHint(_data.growType); }

    ShopBuyData _data;
    Ref<InitItemBuy> _offers;
};
ZK_MODULE(ShopBuy)

} // namespace
} // namespace zk
