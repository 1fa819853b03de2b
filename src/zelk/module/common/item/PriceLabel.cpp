/*
 * Lays out an optional text, an icon and a price in one line and colours the price by whether held
 * covers it. money and item choose between the two modes, and each setter ends in show, which
 * rewrites, recolours and measures everything. Money and bag events call show as well.
 */
#include "module/common/item/PriceLabel.h"

#include "base/Numbers.h"
#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Role.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

namespace zk {
namespace {

constexpr float IconSize = 28, Gap = 6;

} // namespace

PriceLabel::PriceLabel(float fontSize, Color enough, Color missing)
    : _enough(enough), _missing(missing), _before(add<Label>("", fontSize, enough)->anchor(0, .5f)),
      _number(add<Label>("", fontSize, enough)->anchor(0, .5f)), _icon(add<Sprite>()) {
    anchor(.5f, .5f);
}

PriceLabel* PriceLabel::money(int currency, std::int64_t price) {
    // Exactly one of currency and item id is kept; a nonzero _itemId is what makes held and show
    // use the item mode.
    _currency = currency, _itemId = 0, _price = price;
    _icon->picture(GameUtil::getPropIcon(currency));
    show();
    return this;
}

PriceLabel* PriceLabel::item(ItemId itemId, std::int64_t count) {
    _currency = 0, _itemId = itemId, _price = count;
    _icon->picture(GameUtil::getItemIcon(itemId));
    show();
    return this;
}

PriceLabel* PriceLabel::before(std::string_view text) {
    _before->text(text);
    show();
    return this;
}

std::int64_t PriceLabel::held() const {
    if (_itemId) return the<BagManager>().getItemCount(_itemId);
    // With 300 from getGoldCountByType and 500 from getTaelCount, a bindTael price of 700 is
    // enough.
    std::int64_t others = _currency == RoleProp::bindTael ? GameUtil::getTaelCount() : 0; // serve as well
    return addClamped(GameUtil::getGoldCountByType(_currency), others);
}
bool PriceLabel::isEnough() const { return held() >= _price; }

void PriceLabel::show() {
    std::string price = GameUtil::getNumShow(double(_price));
    _number->text(_itemId ? GameUtil::getNumShow(double(held())) + "/" + price : price);
    _number->color(isEnough() ? _enough : _missing);
    // Positions follow the text widths, so the texts are set first. A leading text 40 wide puts
    // the icon's middle at 60 and the number at 80; a number 50 wide then makes the label 130
    // wide.
    float x = _before->width() > 0 ? _before->width() + Gap : 0, middle = IconSize / 2;
    _before->pos(0, middle);
    _icon->size(IconSize, IconSize)->pos(x + IconSize / 2, middle);
    _number->pos(x + IconSize + Gap, middle);
    size(_number->x() + _number->width(), IconSize);
}

void PriceLabel::entered() {
    auto& events = the<EventManager>();
    events.addEventListener(EventName::UPDATE_MONEY_SHOW, this, &PriceLabel::show);
    events.addEventListener(EventName::BAG_POS_UPDATE_EVENT, this, &PriceLabel::show);
    show();
}
void PriceLabel::exiting() {
    the<EventManager>().removeEventListener(EventName::UPDATE_MONEY_SHOW, this);
    the<EventManager>().removeEventListener(EventName::BAG_POS_UPDATE_EVENT, this);
}

} // namespace zk
