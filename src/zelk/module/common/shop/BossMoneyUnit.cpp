/*
 * Draws a tall goods cell whose button exchanges one piece at a time, without the quantity popup.
 * A tap asks the virtual canBuy() first and then sends the goods' key to the shop manager. The
 * team variant overrides that check with conditions of its own and ignores discounts, so its price
 * stays as build() drew it.
 */
#include "module/common/shop/BossMoneyUnit.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <cstdlib>

namespace zk {

using namespace Palette;

static constexpr Size Unit{193, 254};

BossMoneyUnit::BossMoneyUnit(const ShopConfig& goods, bool isDelayUpdate) : GoodsUnit(goods, Unit) {
    // The whole style is replaced, not just single fields. A text in before makes showPrice()
    // leave out the currency's icon.
    _price = {.at = {20, 64}, .color = COLOR_NEW_5, .struck = COLOR_Q_2, .before = "兑换积分：", .fontSize = 16};
    _soldOut = {Unit.width - 44, Unit.height - 54};
    if (!isDelayUpdate) init();
}

void BossMoneyUnit::build() {
    add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Unit)->anchor(0, 0);
    addBuyButton("兑换", {Unit.width / 2, 32}, {90, 40}, {this, &BossMoneyUnit::onBuyClick});
    showPrice(isIntegral() ? PriceLook::Integral : PriceLook::Normal);
    addItem({61, 126}, .92f);
    addName({Unit.width / 2, Unit.height - 22}, 170, .5f);
}

void BossMoneyUnit::setMaxCount(int count) {
    // The stock isn't written anywhere in this cell; it just switches the sold-out mark and the
    // button.
    if (count >= 0) showSalesEnd(count);
}

void BossMoneyUnit::setAloneCount(int count) {
    if (count < 0) return;
    if (_limit) _limit->remove();
    _limit = add<Sprite9>("image/duanzao_shuzidi.png", Size{150, 26})->pos(Unit.width / 2, 100);
    _limit->add<Label>(L("ShopSellUnit_xiangGou") + "：" + std::to_string(count), 16, COLOR_NEW_12)->pos(75, 13);
    showSalesEnd(count);
}

// The time isn't looked at. Badge and struck price follow the configured discountMoney, and with 0
// there the price stands alone.
void BossMoneyUnit::showDiscountGoods(int) {
    showTenths({28, 186}, "image/shangcheng_zhekou.png");
    showPrice(PriceLook::Discount);
}

void BossMoneyUnit::onBuyClick() {
    if (canBuy()) the<ShopManager>().buyNorMalShop(_goods.key);
}

// The conditions are tried in order and the first that fails shows its tip, so one tap gives one
// tip at most.
bool TeamScoreUnit::canBuy() const {
    auto& tips = the<TipsWordManager>();
    auto& role = the<RoleManager>();
    if (role.getProp(RoleProp::flyStep) < _goods.flyStep)
        return tips.showKey("shop_fly_step_bu_zu", _goods.flyStep), false;
    if (GameUtil::getOpenServerDay() < _goods.openDay)
        return tips.showKey("shop_fly_step_bu_zu", _goods.openDay), false;
    // The level is configured as text. One that doesn't start with a number reads as 0 and so
    // holds nobody back.
    if (std::atoi(_goods.buyLevel.c_str()) > role.getLevel())
        return tips.showKey("shop_buy_level_bu_zu", _goods.buyLevel), false;
    return true;
}

} // namespace zk
