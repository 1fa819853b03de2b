/*
 * Lays out reduced goods as a row of cards and hands a purchase to the shop's popup. A subclass
 * passes its goods to showGoods, the list calls fillGoods for each card, and the card's button
 * calls take with the card's number. The subclass then usually calls offer, which asks for the
 * count and gives it back through a callback. Nothing is bought here: sending the order is up to
 * the subclass.
 */
#include "module/modules/OrvathActivityModule/CelebrationShop.h"

#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Shop.h"
#include "loaddata/Shop.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

using namespace Palette;

namespace {

constexpr float CardWidth = 142, Gap = 6; // four of them fill the shelf

} // namespace

CelebrationShop::CelebrationShop(Node* container, const Look& look)
    : CelebrationPage(container, look.title), _look(look) {
    _list = _root->add<ListView>(Size{look.list.width, look.list.height}, CardWidth, ScrollView::Horizontal);
    _list->gap(Gap)->pos(look.list.middle());
    // The list asks for the count and the cards through these callbacks, so _goods has to be set
    // before it is refreshed or reloaded.
    _list->rows({this, [this] { return int(_goods.size()); }}, {this, &CelebrationShop::fillGoods});
}

void CelebrationShop::showGoods(std::vector<Goods> goods) {
    // The sizes are compared before the move, which replaces the old goods. With an equal count
    // the width still fits, and only the cards are filled again.
    bool isSame = goods.size() == _goods.size();
    _goods = std::move(goods);
    if (isSame) return void(_list->refresh());
    float width = float(_goods.size()) * (CardWidth + Gap) - Gap; // few of them stand in the middle
    // Three cards take 3 * 148 - 6 = 438. Five would take 734 and are held to the shelf's width,
    // where the list scrolls. No goods would give -6, which is raised to one card's width.
    _list->size(std::clamp(width, CardWidth, _look.list.width), _look.list.height)->reload();
}

// Rounds up from 5 and down below it: 55 of 100 gives 5.5 and so 6, 45 of 100 gives 4.5 and so 4,
// and 3 of 100 gives 0, for which fillGoods shows no badge.
int CelebrationShop::tenths(const ShopConfig& goods) {
    if (goods.buyPriceValue <= 0) return 0;
    double share = double(goods.price()) / double(goods.buyPriceValue) * 10;
    // Keeps a tiny floating-point error from shifting a share that is really whole by a full
    // tenth.
    constexpr double Rounding = 1e-9;
    return int(share >= 5 ? std::ceil(share - Rounding) : std::floor(share + Rounding));
}

void CelebrationShop::fillGoods(ListRow& row) {
    const Goods& entry = goods(row.index());
    Size size{CardWidth, _look.list.height};
    constexpr float Middle = CardWidth / 2;
    // A row can be filled more than once, so what it held before has to go first.
    row.removeChildren();
    row.add<Sprite9>(_look.card, size)->anchor(0, 0);
    const ShopConfig* sold = the<ShopManager>().getShopCfgById(entry.mallId);
    // Goods that the shop's table doesn't know leave a bare card without a button.
    if (!sold) return;
    Color colour = GameUtil::getQualityRGB(GameUtil::getConfigQuality(sold->itemId), 3);
    row.add<Label>(GameUtil::getStringByWidth(sold->name, CardWidth - 16, 18), 18, colour)
        ->pos(Middle, size.height - 24);
    auto* cell = row.add<ItemCell>(sold->itemId, ItemCellParam{.count = sold->count, .bind = sold->bind});
    cell->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Middle, size.height - 84);

    float y = size.height - 142;
    row.add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(26, 26)->pos(22, y);
    auto* full = row.add<Label>(std::to_string(sold->buyPriceValue), 16, COLOR_9)->anchor(0, .5f)->pos(38, y);
    // The line through the full price is as wide as its label, so it fits any number of digits.
    row.add<ColorLayer>(COLOR_NEW_14, Size{full->width(), 2})->anchor(0, .5f)->pos(full->x(), y);
    bool isEnough = GameUtil::getGoldCount() >= sold->price();
    row.add<Label>(std::to_string(sold->price()), 20, isEnough ? COLOR_NEW_12 : COLOR_NEW_14)
        ->anchor(0, .5f)
        ->pos(full->x() + full->width() + 8, y);
    if (!entry.limit.empty()) {
        row.add<Sprite9>("image/taotaole_wenzidi.png", Size{CardWidth - 16, 24})->pos(Middle, y - 30);
        row.add<Label>("限购", 16, COLOR_Q_9)->slant()->pos(Middle - 26, y - 30);
        row.add<Label>(entry.limit, 18, COLOR_NEW_12)->pos(Middle + 22, y - 30);
    }
    if (int share = tenths(*sold); share > 0) {
        auto* badge = row.add<Sprite>("image/shangcheng_zhekou.png")->z(1)->pos(CardWidth - 24, size.height - 62);
        badge->add<Label>(GameUtil::numToChineseNum(share) + "\n折", 16, COLOR_NEW_12)
            ->align(Align::Centre)
            ->pos(badge->width() / 2, badge->height() / 2);
    }
    auto* buy = row.add<Button>(UIUtil::YELLOW, _look.buy, 18)->size(110, 40)->pos(Middle, 30);
    buy->name("buy" + std::to_string(row.index()))->grey(entry.isSoldOut, true)->touchable(!entry.isSoldOut);
    // The index is captured by value rather than read from the row at the tap, as the row may be
    // filled for other goods later.
    buy->onTap({this, [this, index = row.index()] { take(index); }});
    if (entry.isSoldOut) row.add<Sprite>("word/shangdian_zi_yishouwan.png")->z(2)->pos(Middle, size.height - 84);
}

void CelebrationShop::offer(const ShopConfig& goods, int most, Callback<void(int count)> buy) {
    ShopBuyPopData data{.goodsKey = goods.key,
                        .itemId = goods.itemId,
                        .bind = goods.bind.value_or(0),
                        .showCount = goods.count,
                        .costType = RoleProp::gold,
                        .goodsPrice = goods.price(),
                        .maxCount = most};
    // The popup's first argument isn't needed, since the caller's callback already knows which
    // goods it is for.
    data.buyHandler = {this, [buy](std::int64_t, int count) { buy(count); }};
    the<EventManager>().dispatchEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT, data);
}

} // namespace zk
