/*
 * Draws one cell of a goods list: frame, price, item, name and limits, with marks laid over them.
 * Building can be put off, so a choice made earlier is kept as a flag and drawn by build(). A tap
 * marks the cell first and then tells the owner, who has to unmark the one chosen before.
 */
#include "module/common/shop/ShopSellUnit.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

static constexpr Size Unit{340, 100};

ShopSellUnit::ShopSellUnit(const ShopConfig& goods, bool isDelayUpdate) : GoodsUnit(goods, Unit) {
    _price.at = {102, 30};
    if (!isDelayUpdate) init();
}

void ShopSellUnit::build() {
    _frame = add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Unit)->anchor(0, 0);
    _frame->onTap({this, &ShopSellUnit::onClick})->swallow(false);
    showPrice(isIntegral() ? PriceLook::Integral : PriceLook::Normal);
    addItem({12, 12});
    addName({102, 70}, 190);
    if (_goods.maxCount) setMaxCount(*_goods.maxCount);
    showVipLevel({268, 84});
    if (_isSelected) showSelect(true);
}

// A negative count changes nothing on the cell, while 0 is still shown.
void ShopSellUnit::setMaxCount(int count) {
    if (count >= 0) showSalesEnd(count);
}

// ---- being chosen

void ShopSellUnit::onClick() {
    showSelect(true);
    if (_onChosen) _onChosen(_goods.key);
}

// The flag is stored even before the cell is built. Comparing with _selection prevents a second
// frame and the removal of a null one; a chosen cell takes no taps until it is unmarked.
void ShopSellUnit::showSelect(bool isSelect) {
    _isSelected = isSelect;
    if (!isInit() || isSelect == bool(_selection)) return;
    _frame->touchable(!isSelect);
    if (isSelect) _selection = add<Sprite9>("image/haoyou_xuanzhongkuang.png", Unit)->anchor(0, 0)->z(5);
    else std::exchange(_selection, nullptr)->remove();
}

// ---- discounts and limits

void ShopSellUnit::showDiscountGoods(int time) {
    // The callback comes back here with 0, which takes the mark off and restores the normal price.
    discountLasts(time, {this, [this] { showDiscountGoods(0); }});
    showDiscountMark(time > 0);
    showPrice(time > 0 ? PriceLook::Discount : PriceLook::Normal);
}

void ShopSellUnit::showDiscountNode(int tenths) {
    if (_discount) std::exchange(_discount, nullptr)->remove();
    if (tenths <= 0) return;
    _discount = add<Sprite>("image/shangcheng_dazhedi.png")->z(3)->pos(Unit.width - 34, 18);
    _discount->add<Label>(GameUtil::numToChineseNum(tenths) + L("taoBaoShopModule_zhe"), 16, COLOR_NEW_12)
        ->pos(_discount->width() / 2, _discount->height() / 2);
}

// The old label goes first, so leaving out either number just removes it.
void ShopSellUnit::showLimitNode(std::optional<int> count, std::optional<int> all) {
    if (_limit) std::exchange(_limit, nullptr)->remove();
    if (!count || !all) return;
    _limit = add<Sprite9>("image/duanzao_shuzidi.png", Size{60, 22})->z(3)->pos(44, 14);
    _limit->add<Label>(std::to_string(*count) + "/" + std::to_string(*all), 16, COLOR_NEW_10)->pos(30, 11);
}

} // namespace zk
