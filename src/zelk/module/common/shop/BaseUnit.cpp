/*
 * Draws a wide goods cell with price, item, name, stock plate and a button that opens the quantity
 * popup. The stock of the shop and the player's own limit share one plate, which is rebuilt for
 * each new count, so the later call decides its title and number.
 */
#include "module/common/shop/BaseUnit.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

static constexpr Size Unit{374, 151};

BaseUnit::BaseUnit(const ShopConfig& goods, bool isDelayUpdate) : GoodsUnit(goods, Unit) {
    _price.at = {20, 28};
    _soldOut = {Unit.width - 50, Unit.height - 30};
    // init() calls the virtual build(), which during construction reaches the version of this
    // class and not that of a further subclass.
    if (!isDelayUpdate) init();
}

void BaseUnit::build() {
    add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Unit)->anchor(0, 0);
    addBuyButton(L("ShopSellUnit_buy"), {Unit.width - 72, 32}, {110, 44}, {this, &BaseUnit::askHowMany});
    showPrice(PriceLook::Normal);
    addItem({18, 56});
    addName({110, 118}, 180);
    // Goods configured without a stock get no plate here. A negative stock is written as unlimited
    // and leaves the button as it is.
    if (_goods.maxCount) {
        showStock("ShopSellUnit_kuCun", *_goods.maxCount);
        if (*_goods.maxCount >= 0) showSalesEnd(*_goods.maxCount);
    }
    showVipLevel({Unit.width - 74, 72});
}

void BaseUnit::showStock(std::string_view title, int count) {
    if (_stock) _stock->remove();
    _stock = add<Sprite9>("image/duanzao_shuzidi.png", Size{130, 28})->anchor(0, .5f)->pos(110, 78);
    std::string left = count >= 0 ? std::to_string(count) : L("ShopSellUnit_wuXian");
    _stock->add<Label>(L(title) + "：" + left, 16, COLOR_NEW_12)->pos(65, 14);
}

void BaseUnit::setMaxCount(int count) {
    // A stock is updated only where a plate exists already, whereas setAloneCount() makes one if
    // need be.
    if (!_stock || count < 0) return;
    showStock("ShopSellUnit_kuCun", count);
    showSalesEnd(count);
}

void BaseUnit::setAloneCount(int count) {
    if (count < 0) return;
    showStock("ShopSellUnit_xiangGou", count);
    showSalesEnd(count);
}

} // namespace zk
