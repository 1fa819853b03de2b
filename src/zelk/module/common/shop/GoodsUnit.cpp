/*
 * Holds what the goods cells share. A subclass sets places and price style in its constructor, and
 * its build() puts the cell together from the add and show helpers here; init() runs that once.
 * Later counts and discounts come through the setters, and the helpers reuse or replace the nodes
 * they made before. While on the screen, a cell listens for money changes and recolours its price.
 * The factory at the end picks the class for a kind of shop.
 */
#include "module/common/shop/GoodsUnit.h"

#include "base/Log.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "events/Shop.h"
#include "module/common/Countdown.h"
#include "module/common/shop/BaseUnit.h"
#include "module/common/shop/BossMoneyUnit.h"
#include "module/common/shop/LimitBuySellUnit.h"
#include "module/common/shop/ShopSellUnit.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

using namespace Palette;

GoodsUnit::GoodsUnit(const ShopConfig& goods, Size size) : _goods(goods) {
    _price = {.color = COLOR_NEW_5, .struck = COLOR_Q_6};
    _soldOut = {size.width - 50, size.height - 42};
    _discountMark = {size.width - 26, size.height - 18};
    this->size(size);
}

void GoodsUnit::init() {
    if (_isInit) return;
    _isInit = true;
    build();
}

// ---- the price

bool GoodsUnit::isIntegral() const { return _goods.buyPriceType == RoleProp::treasureScore; }

void GoodsUnit::showPrice(PriceLook look) {
    // The plate is made once and emptied for each redraw, so a changed _price.at has no effect
    // after the first call.
    if (!_pricePlate) _pricePlate = add<Node>()->pos(_price.at);
    _pricePlate->removeChildren();
    // x is where the next text starts: at 34 behind the icon, or at the end of the text that
    // replaces it.
    float x = 34;
    if (_price.before.empty()) {
        _pricePlate->add<Sprite>(GameUtil::getPropIcon(_goods.buyPriceType))->size(28, 28)->pos(14, 0);
    } else {
        auto* before = _pricePlate->add<Label>(_price.before, _price.fontSize, _price.color);
        before->anchor(0, .5f);
        x = before->width();
    }
    // Without a configured discount this look falls back to the plain price.
    if (look == PriceLook::Discount && _goods.discountMoney > 0) {
        // The line through the old price sticks out by 2 on both sides, and the new price follows
        // 12 behind. With x at 34 and a text 40 wide, the line runs from 32 to 76 and the new
        // price starts at 86.
        auto* full = _pricePlate->add<Label>(std::to_string(_goods.buyPriceValue), _price.fontSize, _price.struck);
        full->anchor(0, .5f)->pos(x, 0);
        _pricePlate->add<ColorLayer>(_price.struck, Size{full->width() + 4, 2})->anchor(0, .5f)->pos(x - 2, 0);
        x += full->width() + 12;
    }
    std::string price = look == PriceLook::Integral
                            ? the<ShopManager>().GettreasureShopPriceText(
                                  _goods.price(), isIntegral() ? std::nullopt : std::optional(_goods.type))
                            : std::to_string(_goods.price());
    // The label is made without a colour and kept in _cost, for showWhetherEnough() to colour now
    // and at later money changes.
    _cost = _pricePlate->add<Label>(price, _price.fontSize)->anchor(0, .5f)->pos(x, 0);
    showWhetherEnough();
}

void GoodsUnit::showWhetherEnough() {
    bool isEnough = GameUtil::getGoldCountByType(_goods.buyPriceType) >= _goods.price();
    // A cell can enter the scene before init() has drawn it, and then there is no price to colour
    // yet.
    if (_cost) _cost->color(isEnough ? _price.color : COLOR_Q_6);
}

void GoodsUnit::entered() {
    the<EventManager>().addEventListener(EventName::UPDATE_MONEY_SHOW, this, &GoodsUnit::showWhetherEnough);
    // Changes of money aren't heard while the cell is off the screen, so the colour is worked out
    // anew on entering.
    showWhetherEnough();
}
void GoodsUnit::exiting() { the<EventManager>().removeEventListener(EventName::UPDATE_MONEY_SHOW, this); }

// ---- the item

ItemCell* GoodsUnit::addItem(Point at, float scale) {
    auto* cell = add<ItemCell>();
    // For an unknown item the cell is hidden and the error logged, but it is still returned, so
    // callers can go on using it without a check.
    if (the<BagManager>().getCfg(_goods.itemId))
        cell->initForIcon(_goods.itemId, {.count = _goods.count, .bind = _goods.bind, .vanishTime = _goods.vanishTime});
    else WRITE_ERROR("没有商品数据，ID= " + std::to_string(_goods.itemId), "shop"), cell->visible(false);
    cell->scale(scale)->pos(at);
    return cell;
}

Label* GoodsUnit::addName(Point at, float width, float anchorX) {
    constexpr float FontSize = 20;
    // An unknown item gets an empty label in the colour of quality 1; a known name is cut to the
    // given width.
    const ItemConfig* item = the<BagManager>().getCfg(_goods.itemId);
    auto* label = add<Label>(item ? GameUtil::getStringByWidth(item->name, width, FontSize) : "", FontSize,
                             GameUtil::getQualityRGB(item ? item->quality : 1, 2));
    label->anchor(anchorX, .5f)->pos(at);
    return label;
}

// ---- what can be bought

Button* GoodsUnit::addBuyButton(std::string_view text, Point at, Size size, Callback<void()> onTap) {
    _buy = add<Button>(UIUtil::YELLOW, text, 18)->size(size)->pos(at);
    return _buy->countsOnce()->onTap({this, [onTap] { onTap(); }});
}

// Works both ways: 0 greys the button and puts up the mark, and a later count other than 0 takes
// both back. The count is also kept as the limit for the quantity popup.
void GoodsUnit::showSalesEnd(int count) {
    _canBuyCount = count;
    if (_buy) _buy->grey(count == 0, true)->touchable(count != 0);
    if (count == 0 && !_soldOutMark)
        _soldOutMark = add<Sprite>("#common2plist/shangdian_zi_yishouwan.png")->z(3)->pos(_soldOut);
    else if (count != 0 && _soldOutMark) std::exchange(_soldOutMark, nullptr)->remove();
}

void GoodsUnit::showVipLevel(Point at, std::string_view picture) {
    if (_goods.vipLevel > the<RoleManager>().getProp(RoleProp::vipLevel)) setVipLevelTips(_goods.vipLevel, at, picture);
}

void GoodsUnit::setVipLevelTips(int vipLevel, Point at, std::string_view picture) {
    if (_vip) std::exchange(_vip, nullptr)->remove();
    // Level 0 or less just removes the badge that was there.
    if (vipLevel <= 0) return;
    auto* badge = add<Sprite9>(picture, Size{130, 26});
    badge->z(2)->pos(at);
    badge->add<Label>("VIP" + std::to_string(vipLevel) + L("ShopSellUnit_canBuy"), 16, COLOR_NEW_12)->pos(65, 13);
    _vip = badge;
}

void GoodsUnit::askHowMany() {
    auto& shops = the<ShopManager>();
    // The limit is the count last given to showSalesEnd(), or 99 if there was none. The handler
    // captures the shop manager and not the cell, so buying doesn't need the cell to be there
    // still.
    ShopBuyPopData data{
        .goodsKey = _goods.key,
        .itemId = _goods.itemId,
        .bind = _goods.bind.value_or(0),
        .showCount = _goods.count,
        .costType = _goods.buyPriceType,
        .goodsPrice = _goods.price(),
        .maxCount = canBuyCount(),
        .buyHandler = {&shops, [&shops](std::int64_t key, int count) { shops.buyNorMalShop(int(key), count); }}};
    the<EventManager>().dispatchEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT, data);
}

// ---- the discount

void GoodsUnit::showDiscountMark(bool to) {
    if (to && !_discountWord) _discountWord = add<Sprite>("word/shangcheng_zi_zhikou.png")->z(2)->pos(_discountMark);
    else if (!to && _discountWord) std::exchange(_discountWord, nullptr)->remove();
}

void GoodsUnit::showTenths(Point at, std::string_view picture) {
    // The badge is made once. The checks also keep a zero price out of the division below.
    if (_tenths || _goods.discountMoney <= 0 || _goods.buyPriceValue <= 0) return;
    // The fraction is cut off: 80 of 100 gives 8, and so does 85 of 100. The tiny addend keeps a
    // quotient that rounding left just below a whole number from dropping to the one before.
    int tenths = int(double(_goods.discountMoney) / double(_goods.buyPriceValue) * 10 + 1e-9);
    // Under a tenth, or at the full price and above, there is no digit to show: 5 of 100 gives 0
    // and 100 of 100 gives 10.
    if (tenths < 1 || tenths > 9) return;
    auto* badge = add<Sprite>(picture);
    badge->z(2)->pos(at);
    badge->add<Label>(GameUtil::numToChineseNum(tenths) + "\n折", 16, COLOR_NEW_12)
        ->align(Align::Centre)
        ->pos(badge->width() / 2, badge->height() / 2);
    _tenths = badge;
}

// Runs the countdown that the cell has put into _left beforehand, or else makes one whose text
// stays empty and that serves only to call done. With no time left the countdown is halted but
// kept for the next discount.
void GoodsUnit::discountLasts(int time, Callback<void()> done) {
    if (time <= 0) {
        if (_left) _left->halt();
        return;
    }
    if (!_left) // one that only counts
        _left = add<Countdown>(
            16.f, COLOR_Q_3, CountdownOptions{.text = "", .over = "", .format = [](double) { return std::string(); }});
    _left->lasts(time, std::move(done));
}

// ----

Ref<GoodsUnit> makeGoodsUnit(int shopType, const ShopConfig& goods) {
    // The cells come back undrawn, so the caller has to call init() before it passes on counts or
    // discounts. A shop type not listed gives an empty reference, which has to be checked.
    constexpr bool Later = true;
    switch (shopType) {
    case ShopManager::GOLD_SHOP:
    case ShopManager::BIND_GOLD_SHOP: return new ShopSellUnit(goods, Later);
    case ShopManager::HONOUR_SHOP:
    case ShopManager::EXCHANGE_SHOP: return new BaseUnit(goods, Later);
    case ShopManager::OWN_LIMIT_SHOP:
    case ShopManager::LIMIT_SHOP: return new LimitBuySellUnit(goods, Later);
    case ShopManager::BOSS_SHOP: return new BossMoneyUnit(goods, Later);
    case ShopManager::TEAM_SHOP: return new TeamScoreUnit(goods, Later);
    default: return {};
    }
}

} // namespace zk
