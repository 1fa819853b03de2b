/*
 * Two goods cells with counts and a timed discount. The first opens the quantity popup and keeps
 * both counts in its copy of the goods, from which showLeft() picks the one to show. The second
 * buys with a single tap and writes the counts straight into one label. In both, the end of the
 * countdown calls showDiscountGoods(0), which redraws mark and price.
 */
#include "module/common/shop/LimitBuySellUnit.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size LimitUnit{220, 230}, HonorUnit{405, 170};
constexpr float CellX = 71.5f, CellY = 112;

// From 24 hours on whole days are shown, below that a clock time. 90000 seconds are 25 hours and
// give 1 day, while 86399 are 23 full hours and go to the time format. Negative time counts as 0
// hours.
std::string leftTime(double seconds) {
    constexpr int Hour = 3600, Day = 24;
    int hours = std::max(0, clampTo<int>(seconds)) / Hour;
    return hours >= Day ? L("ShopSellUnit_day", hours / Day) : DateUtil::getTimeStr3(seconds);
}

} // namespace

// ---- with a limit

LimitBuySellUnit::LimitBuySellUnit(const ShopConfig& goods, bool isDelayUpdate) : GoodsUnit(goods, LimitUnit) {
    _price.at = {44, 66};
    _price.struck = COLOR_Q_2;
    _price.fontSize = 18;
    _soldOut = {LimitUnit.width - 44, LimitUnit.height - 52};
    // Counts that the manager already holds replace the configured ones. This has to come before
    // init(), since build() shows them.
    if (const MallRecord* left = the<ShopManager>().getMallDataMap(goods.key)) {
        _goods.aloneCount = left->aloneCount;
        _goods.maxCount = left->maxCount;
    }
    if (!isDelayUpdate) init();
}

void LimitBuySellUnit::build() {
    add<Sprite9>("image/kaifuhuodong_kuang.png", LimitUnit)->anchor(0, 0);
    addBuyButton(L("ShopSellUnit_buy"), {LimitUnit.width / 2, 28}, {120, 42}, {this, &LimitBuySellUnit::askHowMany});
    // Draws the price and the badge for the first time, with no countdown running.
    showDiscountGoods(0);
    _cell = addItem({CellX, CellY})->setShowQualityEffect(true);
    if (_goods.extraAttrNum > 0) GameUtil::setItemCellShowStar(_cell, _goods.extraAttrNum);
    addName({LimitUnit.width / 2, LimitUnit.height - 20}, 190, .5f);
    // showLeft() writes into this label without checking it, so the label must exist first; for
    // the same reason the count setters need a drawn cell.
    _limit = add<Label>("", 16, COLOR_NEW_6)->pos(LimitUnit.width / 2, 96);
    showLeft();
}

void LimitBuySellUnit::setMaxCount(int count) {
    if (count < 0) return;
    _goods.maxCount = count;
    showLeft();
}

void LimitBuySellUnit::setAloneCount(int count) {
    if (count < 0) return;
    _goods.aloneCount = count;
    showLeft();
}

// For him, or where he may buy any number, for all players.
void LimitBuySellUnit::showLeft() {
    // The player's own count goes first, even when it is 0. Own 0 with a stock of 50 shows 0 and
    // ends the sale; own -1 with a stock of 50 shows 50 under the stock title. With neither, the
    // limit title says unlimited and the button is left alone.
    int own = _goods.aloneCount.value_or(-1), left = own >= 0 ? own : _goods.maxCount.value_or(-1);
    std::string count = left >= 0 ? std::to_string(left) : L("ShopSellUnit_wuXian");
    _limit->text(L(own < 0 && left >= 0 ? "ShopSellUnit_kuCun" : "ShopSellUnit_xiangGou") + "：" + count);
    if (left >= 0) showSalesEnd(left);
}

// Its price stays reduced when the time is over.
void LimitBuySellUnit::showDiscountGoods(int time) {
    // The callback comes back here with 0, which halts the countdown instead of starting it again,
    // so this doesn't go round in circles.
    discountLasts(time, {this, [this] { showDiscountGoods(0); }});
    showDiscountMark(time > 0);
    showTenths({24, LimitUnit.height - 62}, "image/kaifuhuodong_dazhe.png");
    showPrice(PriceLook::Discount);
}

// ---- of the arena

HonorSellUnit::HonorSellUnit(const ShopConfig& goods, bool isDelayUpdate) : GoodsUnit(goods, HonorUnit) {
    _price.at = {20, 32};
    _soldOut = {HonorUnit.width - 52, HonorUnit.height - 32};
    if (!isDelayUpdate) init();
}

bool HonorSellUnit::hasGate() const { return _goods.type == ShopManager::HONOUR_SHOP; }
bool HonorSellUnit::isOpen() const {
    // A smaller rank is better: with openLevel 100, a best rank of 80 passes and 150 doesn't. -1
    // asks for no place at all.
    return !hasGate() || _goods.openLevel == -1 || _goods.openLevel >= the<CopyManager>().getHistoryRank();
}
// These currencies are written out through the Integral look, which build() and the end of a
// discount must choose alike.
bool HonorSellUnit::isNamedPrice() const { return isIntegral() || _goods.buyPriceType == RoleProp::arenaMoney; }

void HonorSellUnit::build() {
    add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", HonorUnit)->anchor(0, 0);
    addBuyButton(L("ShopSellUnit_buy"), {HonorUnit.width - 76, 36}, {116, 46}, {this, &HonorSellUnit::onBuyClick});
    showPrice(isNamedPrice() ? PriceLook::Integral : PriceLook::Normal);
    addItem({18, 66});
    addName({112, 134}, 200);
    if (hasGate()) {
        std::string place = _goods.openLevel == -1 ? "无" : std::to_string(_goods.openLevel);
        add<Label>(L("HonnorShopCell_openLevel", place), 16, isOpen() ? COLOR_NEW_5 : GameUtil::getQualityRGB(6, 2))
            ->anchor(0, .5f)
            ->pos(112, 106);
    }
    // The label is made if the configuration has either count, and first says unlimited, which
    // stays when both are negative. The player's own count is set last so that its text replaces
    // the stock's. Without the label, both setters ignore what comes later.
    if (_goods.maxCount || _goods.aloneCount) {
        _stock = add<Label>("", 16, COLOR_NEW_6);
        _stock->anchor(0, .5f)->pos(112, 80);
        _stock->text(L("ShopSellUnit_kuCun") + "：" + L("ShopSellUnit_wuXian"));
        setMaxCount(_goods.maxCount.value_or(-1));
        setAloneCount(_goods.aloneCount.value_or(-1));
    }
    showVipLevel({HonorUnit.width - 76, 74}, "image/shangdiang_kuang.png");
}

void HonorSellUnit::setMaxCount(int count) {
    if (!_stock || count < 0) return;
    _stock->text(L("ShopSellUnit_kuCun") + "：" + std::to_string(count));
    showSalesEnd(count);
}

void HonorSellUnit::setAloneCount(int count) {
    if (!_stock || count < 0) return;
    _stock->text(L("ShopSellUnit_todayBuyCount", count));
    showSalesEnd(count);
}

void HonorSellUnit::showDiscountGoods(int time) {
    // The visible countdown must be in _left before discountLasts() runs, which would otherwise
    // make its silent one. It is made at the first discount with time left and then reused.
    if (time > 0 && !_left) {
        _left =
            add<Countdown>(16.f, COLOR_Q_3,
                           CountdownOptions{.text = L("ShopSellUnit_shengYu") + " %s", .over = "", .format = leftTime});
        _left->anchor(0, .5f)->pos(112, 54);
    }
    discountLasts(time, {this, [this] { showDiscountGoods(0); }});
    showDiscountMark(time > 0);
    // When the time is over, the look goes back to the one that build() chose.
    showPrice(time > 0 ? PriceLook::Discount : isNamedPrice() ? PriceLook::Integral : PriceLook::Normal);
}

void HonorSellUnit::onBuyClick() { the<ShopManager>().buyNorMalShop(_goods.key); }

} // namespace zk
