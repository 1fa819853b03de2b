/*
 * Draws one item on sale as a card with icon, name, price and marks. The constructor lays out all
 * the marks at once, and the setters afterwards only switch their visibility or pass a count on to
 * the icon. The time left is separate: createTime puts a hidden countdown under whatever parent
 * the caller gives, and doCountDown later shows and starts it, so it has to come second.
 */
#include "module/modules/ConsignModule/SalesCell.h"

#include "core/DateUtil.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

namespace {

constexpr Size PriceBox{114, 33};
constexpr float NameX = 92, NameY = 66, NameWidth = 160, PriceWidth = 74, PriceY = 26, MarkFromEnd = 26;
constexpr Color Gold = Color::rgb(0xfffbe5), Time{115, 239, 86, 255};

} // namespace

SalesCell::SalesCell(const ConsignItem& item, Size size, bool touchEnabled) : _item(item) {
    this->size(size);
    const ItemRecord& goods = item.itemData;
    add<Sprite9>("image/cm_but_zhuangbeilan_normal.png", size)->anchor(0, 0);
    _icon = add<ItemCell>()->initForIcon(
        goods.itemId, {.count = goods.count, .bind = goods.bind, .level = goods.level, .quality = goods.quality});
    _icon->anchor(0, .5f)->pos(8, size.height / 2)->touchable(touchEnabled);
    // The tap handler holds its own reference to this copy, so the item it tells about doesn't
    // depend on the constructor's argument.
    Ref<ItemData> told = new ItemData(goods);
    _icon->setClickFunction({this, [told] { GameUtil::clickItemDataHandler(told, {.hideBtn = true}); }});
    // Without a config the name is left out, but price and marks are still drawn.
    if (const ItemConfig* cfg = the<BagManager>().getCfg(goods.itemId)) {
        auto* name = add<Label>(cfg->name, 22, GameUtil::getQualityRGB(cfg->quality, 2));
        // Only shrinks: a name 200 wide gets 160 / 200 = .8, one 100 wide stays at 1. The inner
        // max keeps an empty name from dividing by zero.
        name->scale(std::min(1.f, NameWidth / std::max(1.f, name->width())))->anchor(0, .5f)->pos(NameX, NameY);
    }
    auto* price = add<Sprite9>("#common2plist/tongyong_tipsneikuang.png", PriceBox)->anchor(0, .5f)->pos(NameX, PriceY);
    price->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(17, PriceBox.height / 2);
    auto* number = price->add<Label>(std::to_string(item.price), 22, Gold);
    number->scale(std::min(1.f, PriceWidth / std::max(1.f, number->width())));
    number->pos(PriceBox.width / 2 + 14, PriceBox.height / 2);
    Point mark{size.width - MarkFromEnd, PriceY};
    _collected = add<Sprite>("image/jishou_shoucangjindu.png")->pos(mark)->visible(false);
    _notCollected = add<Sprite>("image/jishou_shoucang.png")->pos(mark)->visible(false);
    _expired = add<Sprite>("word/jishou_yiguoqi.png")->scale(.7f)->pos(mark.x - 4, mark.y);
    _frame = add<Sprite9>("image/zhujiemian_renwuxuanzhong.png", size)->anchor(0, 0)->visible(false);
    // An item without a time never counts as expired here; one with 0 or less does.
    setExpireState(item.timeLeft && *item.timeLeft <= 0);
}

SalesCell* SalesCell::setSelectState(bool to) { return _frame->visible(to), this; }
SalesCell* SalesCell::setCount(int count) { return _icon->setCount(count), this; }
SalesCell* SalesCell::setExpireState(bool to) { return _expired->visible(to), this; }

SalesCell* SalesCell::setCollectState(bool to) {
    _isCollected = to;
    _collected->visible(to);
    _notCollected->visible(!to);
    return this;
}

// ---- its time

std::string SalesCell::timeText(double seconds) {
    constexpr int Day = 86400;
    // From one day on only whole days are told: 90000 seconds give 1, and the rest is dropped.
    return seconds >= Day ? L("SalesCell_tiang", std::int64_t(seconds) / Day) : DateUtil::getTimeStr3(seconds);
}

void SalesCell::createTime(Node* parent) {
    if (_item.timeLeft) _time = parent->add<Countdown>(18, Time, CountdownOptions{.over = "", .format = &timeText});
    if (_time) _time->visible(false);
}

void SalesCell::doCountDown() {
    // The time may be read unchecked because createTime makes _time only when the item has one.
    // Counting begins with this call, not when the card was made.
    if (_time) _time->visible(true)->lasts(double(*_item.timeLeft), {this, [this] { setExpireState(true); }});
}

} // namespace zk
