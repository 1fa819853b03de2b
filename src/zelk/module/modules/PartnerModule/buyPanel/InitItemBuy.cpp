/*
 * Lists the reduced offers that the player can still take and buys one after he has confirmed it.
 * updateList fetches the offers, moves those for the wanted item to the front and makes an
 * OfferUnit for each that has some left. A unit hands its key to onBuyItem, which asks through an
 * alert and buys on YES. A purchase doesn't redraw the list here; that takes another call of
 * updateList.
 */
#include "module/modules/PartnerModule/buyPanel/InitItemBuy.h"

#include "base/Format.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/shop/GoodsUnit.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/Palette.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <cstdio>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Row{344, 112};

// The reduced price in tenths of the full one, as "7.5折".
std::string tenthsOf(const ShopConfig& goods) {
    char text[32];
    // 30 of 40 gives 7.5, and 80 of 100 gives a plain 8, because %g drops zeros at the end. The
    // full price must not be 0, which build checks before it calls this.
    std::snprintf(text, sizeof text, "%.14g折", double(goods.discountMoney) / double(goods.buyPriceValue) * 10);
    return text;
}

class OfferUnit : public GoodsUnit {
public:
    OfferUnit(const ShopConfig& goods, Callback<void(int key)> onBuy) : GoodsUnit(goods, Row), _onBuy(onBuy) {
        _price.at = {94, 30};
        _price.struck = COLOR_Q_2;
        _price.fontSize = 18;
        // Called after _price is filled, so that the layout finds these values. From this
        // constructor virtual calls reach the overrides below, which they wouldn't from the base
        // constructor.
        init();
    }
    // These three draw nothing, since build puts up its own ribbon and a fixed line for the limit.
    void setMaxCount(int) override {}
    void setAloneCount(int) override {}
    void showDiscountGoods(int) override {}

protected:
    void build() override {
        add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        addItem({10, 18})->onTap({});
        // Both prices must be above 0: without a reduced price there is nothing to announce, and
        // the full one is the divisor.
        if (_goods.discountMoney > 0 && _goods.buyPriceValue > 0) {
            auto* ribbon =
                add<Sprite>("image/xiulian_jiaobiaoliuzhe.png")->size(52, 52)->pos(28, Row.height - 28)->z(2);
            ribbon->add<Label>(tenthsOf(_goods), 16, COLOR_NEW_12)->rotation(-45)->pos(20, 32);
        }
        addName({98, 84}, 150);
        showPrice(PriceLook::Discount);
        addBuyButton("购买", {Row.width - 58, 62}, {96, 44}, {this, [this] { _onBuy(_goods.key); }});
        add<Label>("限购一次", 16, COLOR_Q_2)->pos(Row.width - 58, 24);
    }

private:
    Callback<void(int)> _onBuy;
};

} // namespace

InitItemBuy::InitItemBuy(ItemId first) : _first(first) {
    auto* window = add<Window>(Frame, "", WindowType::SpecialLevel);
    window->add<Sprite>("word/xiulian_guanggaoyu.png")->pos(0, 190);
    _list = window->add<ListView>(Size{Row.width, 370}, Row.height)->gap(6)->anchor(.5f, .5f)->pos(0, -20);
    updateList();
}

void InitItemBuy::updateList() {
    auto& shops = the<ShopManager>();
    _list->removeAllRows();
    auto offers = shops.getLimitBuyCfg(shops.getLimitKey());
    // Stable, so both groups keep the shop's order: items 8, 5, 3, 5 with 5 wanted become 5, 5, 8,
    // 3. Without a match nothing moves.
    std::ranges::stable_partition(offers, [this](const ShopConfig& offer) { return offer.itemId == _first; });
    for (const ShopConfig& offer : offers)
        if (shops.getLimitValue(offer.key).aloneCount > 0) {
            Ref<Node> unit = new OfferUnit(offer, {this, &InitItemBuy::onBuyItem});
            _list->append(unit.get(), Row);
        }
    _list->show();
}

void InitItemBuy::onBuyItem(int key) {
    // The offer is looked up again by its key at the tap, and a key that is no longer known ends
    // here without an alert. The answer handler keeps the key alone, so it doesn't depend on this
    // pointer.
    const ShopConfig* goods = the<ShopManager>().getShopCfgById(key);
    if (!goods) return;
    the<AlertManager>().showAlert({.alertType = "EggActivityPanel_onReset",
                                   .content = format("你确定花费%d元宝购买吗？", goods->price()),
                                   .finishHandler = {this,
                                                     [key](AlertMode answer) {
                                                         if (answer == AlertMode::YES) the<ShopManager>().buy(key, 1);
                                                     }},
                                   .size = {440, 240},
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

} // namespace zk
