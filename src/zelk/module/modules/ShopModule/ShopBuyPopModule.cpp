/*
 * Shows a popup that asks for a count of one kind of goods, prices it and hands the answer to its
 * opener. doLoad() turns the load data into _offer first, since the item plate, the count bar and
 * the total are built from it. A change of the count runs showTotal(), and onBuy() passes the
 * count to the handler in the offer and closes. Derived popups change the offer, the texts and the
 * fact under the name through offerOf(), words() and factOf().
 */
#include "module/modules/ShopModule/ShopBuyPopModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

ZK_MODULE(ShopBuyPopModule)

using namespace Palette;

namespace {

constexpr Size WindowSize{460, 392}, PlateSize{412, 100}, BuySize{170, 58}, MostSize{84, 38};
constexpr float Left = -200, Values = -120, ItemY = 78, CountY = -2, TotalY = -52, BuyY = -128;

// What the player can pay with.
std::int64_t moneyFor(int currency) {
    // Both kinds of tael draw on one balance, while bound gold and gold have a count each. Other
    // currencies are read as plain properties of the player.
    switch (currency) {
    case RoleProp::bindGold: return GameUtil::getAllColdCount();
    case RoleProp::gold: return GameUtil::getGoldCount();
    case RoleProp::tael:
    case RoleProp::bindTael: return GameUtil::getTaelCount();
    default: return the<RoleManager>().getProp(currency);
    }
}

} // namespace

void ShopBuyPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _offer = offerOf(loadData);
    auto* window = _root->add<Window>(WindowSize, words().title, WindowType::SecondLevel);
    window->onClose({this, &ShopBuyPopModule::onClose});
    if (_offer.itemId) addItem(window);
    addCount(window);
    window->add<Button>(UIUtil::YELLOW_FLOWER, L(words().buy))
        ->size(BuySize)
        ->pos(0, BuyY)
        ->onTap({this, &ShopBuyPopModule::onBuy});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ShopBuyPopModule::onClose});
}

void ShopBuyPopModule::doUnLoad(const Data& loadData) {
    // Dropping the offer releases the buy handler and what it captured. The refs go before the
    // base class unloads.
    _offer = {};
    _count = nullptr;
    _total = nullptr;
    UIModule::doUnLoad(loadData);
}

// Places that sell goods of the bag's shop tell no more than the item.
ShopBuyPopData ShopBuyPopModule::offerOf(const Data& loadData) {
    auto offer = loadData.as<ShopBuyPopData>();
    // A handler or a price means that the opener has described the offer itself. Otherwise
    // goodsKey is looked up in the bag shop, and an unknown key leaves the offer as it came.
    const BagShopConfig* goods = offer.buyHandler || offer.goodsPrice
                                     ? nullptr
                                     : the<ShopManager>().getBagShopGoodDetail(ItemId(offer.goodsKey));
    if (!goods) return offer;
    offer.itemId = ItemId(offer.goodsKey);
    offer.costType = goods->buyPriceType;
    offer.goodsPrice = goods->buyPriceValue;
    offer.bind = goods->bind;
    offer.showCount = goods->count;
    // What the opener gave as count becomes the upper limit and the choice starts at 1: a count of
    // 5 turns into maxCount 5 and count 1.
    offer.maxCount = std::exchange(offer.count, 1);
    offer.buyHandler = [](std::int64_t itemId, int count) { the<ShopManager>().buyBagShop(ItemId(itemId), count); };
    return offer;
}

ShopBuyPopModule::Words ShopBuyPopModule::words() const {
    return {"商城购买", "ShopSellUnit_buy", "ShopBuyPopModule_totalPrice", "ShopBuyPopModule_useLevel"};
}

std::int64_t ShopBuyPopModule::factOf(const ItemConfig* item) const { return item ? std::max(1, item->useLevel) : 1; }

// Units that he can afford and is allowed: with 250 in hand, a price of 100 and a maxCount of 5 it
// is 2. The first line keeps a zero price from the division and a negative maxCount from
// std::clamp, whose upper bound must not be under the lower one.
int ShopBuyPopModule::limit() const {
    if (_offer.maxCount <= 0 || _offer.goodsPrice <= 0) return std::max(0, _offer.maxCount);
    return int(std::clamp<std::int64_t>(moneyFor(_offer.costType) / _offer.goodsPrice, 0, _offer.maxCount));
}

void ShopBuyPopModule::addItem(Node* window) {
    const ItemConfig* item = the<BagManager>().getCfg(_offer.itemId);
    auto* plate = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", PlateSize)->pos(0, ItemY);
    plate
        ->add<ItemCell>(_offer.itemId, ItemCellParam{.count = _offer.showCount,
                                                     .bind = _offer.bind,
                                                     .level = item ? item->level : 0,
                                                     .quality = item ? item->quality : 0})
        ->pos(12, 12);
    if (item)
        plate->add<Label>(item->name, 20, GameUtil::getQualityRGB(item->quality, 2))->anchor(0, .5f)->pos(106, 66);
    plate->add<RichText>(L(words().fact) + COLOR_Q_3_STR + std::to_string(factOf(item)), 18, COLOR_NEW_6)
        ->anchor(0, .5f)
        ->pos(106, 34);
}

void ShopBuyPopModule::addCount(Node* window) {
    window->add<Label>(L("ShopBuyPopModule_num"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, CountY);
    auto* caption = window->add<Label>(L(words().total), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, TotalY);
    // The value starts at -120 unless the caption reaches further: one that is 100 wide pushes it
    // to -200 + 100 + 8 = -92.
    float x = std::max(Values, Left + caption->width() + 8);
    if (std::string icon = GameUtil::getPropIcon(_offer.costType); words().hasPriceIcon && !icon.empty()) {
        window->add<Sprite>(icon)->size(28, 28)->pos(x + 14, TotalY);
        x += 36;
    }
    _total = window->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(x, TotalY);
    // The bar offers at least 1 even if limit() is 0. This maximum is fixed on loading, whereas
    // showTotal() reads the money afresh.
    int most = std::max(1, limit());
    _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = most, .initCount = _offer.count, .keybord = true},
                                     Callback<void(std::int64_t)>{this, &ShopBuyPopModule::showTotal});
    _count->pos(-24, CountY);
    window->add<Button>(UIUtil::BLUE, L("popTips_zuida"), 18.f)
        ->size(MostSize)
        ->pos(138, CountY)
        ->onTap({this, [this, most] { _count->setCurCount(most); }});
    // _total is made before the bar because the bar's callback writes to it. This call fills in
    // the total for the starting count.
    showTotal(_count->count());
}

// A single unit may be dearer than what he has.
void ShopBuyPopModule::showTotal(std::int64_t count) {
    std::int64_t total = _offer.goodsPrice * count;
    const char* color = total <= moneyFor(_offer.costType) ? COLOR_NEW_5_STR : COLOR_Q_6_STR;
    _total->set(color + std::to_string(total));
}

// The handler is taken out of the offer before it runs, so a second tap finds none, and it
// survives a reset of _offer while it is running. Only a maxCount of zero or less refuses the
// purchase; the money is not tested here.
void ShopBuyPopModule::onBuy() {
    if (!_offer.buyHandler) return;
    if (_offer.maxCount <= 0) the<TipsWordManager>().showKey("ShopBuyPopModule_shangXiang");
    else
        std::exchange(_offer.buyHandler, {})(_offer.goodsKey, int(_count->count()), _offer.goodsPrice, _offer.costType);
    onClose();
}

} // namespace zk
