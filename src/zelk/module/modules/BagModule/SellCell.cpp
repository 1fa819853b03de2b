/*
 * Draws one article of the bag's shop and turns a tap on it into an event that asks for a number.
 * The price and count are looked up by item id when the cell is built and again at the tap. The
 * purchase itself happens in the handler sent along with the event.
 */
#include "module/modules/BagModule/SellCell.h"

#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Shop.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"

namespace zk {
namespace {

constexpr Size CellSize{254, 90};
constexpr float Gap = 6, TextX = 166; // middle of what the icon leaves
constexpr int Offered = 99;

} // namespace

SellCell::SellCell(int shopType, ItemId itemId) : _itemId(itemId) {
    size(CellSize.width, CellSize.height + Gap);
    if (shopType == BagShop) build();
    swallow(false);
    // A touch that ends a scroll of the list is not taken as a tap.
    onTouch({this, [this](const TouchEvent& event) {
                 if (event.phase == TouchEvent::Ended && !event.scrolling) askHowMany();
             }});
}

void SellCell::build() {
    const BagShopConfig* goods = the<ShopManager>().getBagShopGoodDetail(_itemId);
    const ItemConfig* cfg = the<BagManager>().getItemCfg(_itemId);
    add<Sprite9>("image/cm_but_zhuangbeilan_normal.png", CellSize)->anchor(0, 0);
    // Without goods or item config just the empty plate shows, though the tap still works.
    if (!goods || !cfg) return;
    add<ItemCell>()
        ->initForIcon(_itemId, {.count = goods->count,
                                .bind = goods->bind,
                                .level = goods->level,
                                .quality = cfg->quality,
                                .notShowDetail = true})
        ->pos(8, 7);
    add<Label>(GameUtil::getStringByWidth(cfg->name, 150, 20), 20, GameUtil::getQualityRGB(cfg->quality, 2))
        ->pos(TextX, 62);
    auto* price = add<Label>(std::to_string(goods->buyPriceValue), 20, Palette::COLOR_NEW_5);
    price->anchor(1, .5f)->pos(CellSize.width - 18, 28);
    // Placed from the price's right edge at 236, so it moves left as the price gets longer: a
    // width of 40 puts it at 176.
    add<Sprite>(GameUtil::getPropIcon(goods->buyPriceType))->size(28, 28)->pos(price->x() - price->width() - 20, 28);
}

void SellCell::askHowMany() {
    ShopBuyPopData offer{.goodsKey = _itemId, .itemId = _itemId, .count = Offered, .maxCount = Offered};
    if (const BagShopConfig* goods = the<ShopManager>().getBagShopGoodDetail(_itemId)) {
        offer.bind = goods->bind;
        offer.showCount = goods->count;
        offer.costType = goods->buyPriceType;
        offer.goodsPrice = goods->buyPriceValue;
    }
    // Captures nothing of the cell, so it can still run when the cell is gone; the item id comes
    // back as the key.
    offer.buyHandler = [](std::int64_t key, int count, std::int64_t, int) {
        the<ShopManager>().buyBagShop(ItemId(key), count);
    };
    the<EventManager>().dispatchEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT, offer);
}

} // namespace zk
