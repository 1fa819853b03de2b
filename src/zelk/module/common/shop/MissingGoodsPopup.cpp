/*
 * Runs a popup that sells an item for gold or bound gold in a chosen number. doLoad() reads the
 * offer, builds the window and picks a currency; changes of currency or number end in
 * showPrices(), which takes the price from the shop entry that goods() finds for the current
 * currency. A purchase goes from onBuyItem() through the money check to onChecked() and buy(), and
 * the server's answer refreshes the figures. The window pointer tells a late answer whether its
 * popup is still the one open.
 */
#include "module/common/shop/MissingGoodsPopup.h"

#include "engine/CheckBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Common.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/LinkGotoPanel.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <charconv>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{450, 440}, PlateSize{402, 100}, CountBox{120, 38}, BuySize{170, 58};
constexpr float Left = -196, Values = -86, ItemY = 98, CountY = 20, CurrencyY = -34, TotalY = -88, ButtonsY = -162;
constexpr float WaysX = 196, Gap = 12; // window and ways, side by side
constexpr float Y = -36;               // below the tips that pass
// Nine digits stay below the limit of an int, to which the count is narrowed in the order.
constexpr std::int64_t MostDigits = 9, MostWithoutPrice = 99;
constexpr int Delete = 8, Ok = 10, OnlyBound = 2;
constexpr std::string_view GoldIcon = "#common2plist/icon_yuanbao.png",
                           BoundIcon = "#common2plist/icon_bangdingyuanbao.png";

std::int64_t moneyHeld(bool bound) { return bound ? GameUtil::getBindGoldCount() : GameUtil::getGoldCount(); }

std::int64_t numberIn(const std::string& digits) {
    // Without digits from_chars leaves the number untouched, so an empty text reads as 0.
    std::int64_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

} // namespace

// ---- opening and closing

void MissingGoodsPopup::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&MissingGoodsPopup::onGCMallBuyRsp, isRegister);
    registerCmd(&MissingGoodsPopup::onChange<GCItemChangeNotify>, isRegister);
    registerCmd(&MissingGoodsPopup::onChange<GCPlayerDataUpdata>, isRegister);
}

void MissingGoodsPopup::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _offer = offerOf(loadData);
    _count = std::max(0, _offer.buyNum);
    _typed.clear();
    _asked = false;
    // Reads the offer, so it must come after _offer is set.
    _bound = getInitSelectBindType();
    _window = _root->add<Window>(WindowSize, "word/zhujiemian_zi_shangdianhuode.png", WindowType::PlatformType);
    _window->onClose({this, &MissingGoodsPopup::onClose})->pos(0, Y);
    addItem({0, ItemY});
    addCount(CountY);
    addCurrencies(CurrencyY);
    addButtons(ButtonsY);
    // Comes after the add methods, because it writes to the boxes, icons and labels they made. It
    // also fills in the first prices.
    chooseCurrency(_bound);
    auto [aside, width] = createAside();
    if (aside) {
        _aside = aside;
        _root->addChild(aside.get());
        // Centres window and aside as a pair with the gap between them. With an aside 300 wide the
        // window's middle moves to -156, so it spans -381 to 69, and the aside around 231 spans 81
        // to 381.
        aside->pos((WindowSize.width + Gap) / 2, Y);
        _window->pos(-(width + Gap) / 2, Y);
    }
    the<UIManager>().addUIShowEffect(_root.get(), {this, &MissingGoodsPopup::onClose});
}

void MissingGoodsPopup::doUnLoad(const Data& loadData) {
    // With _window cleared, an answer to the money check that arrives after closing no longer
    // matches and is dropped.
    _window = nullptr, _ways = _aside = nullptr, _waysBtn = _buyBtn = nullptr, _held = _number = nullptr;
    _price = _total = nullptr, _priceIcon = _totalIcon = nullptr, _goldBox = _boundBox = nullptr;
    UIModule::doUnLoad(loadData);
    // Runs on every unload, even if nothing was bought, as well as after an answer from the
    // server.
    bought();
}

// ---- what it shows

void MissingGoodsPopup::addItem(Point at) {
    auto* plate = _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", PlateSize)->pos(at);
    // The item is taken from the gold entry, or from the bound one if the offer has no gold entry.
    // It isn't looked up again when the currency changes, so both entries have to sell the same
    // item.
    const ShopConfig* shown = the<ShopManager>().getShopCfgById(_offer.mallId ? _offer.mallId : _offer.bindMallId);
    const ItemConfig* item = shown ? the<BagManager>().getCfg(shown->itemId) : nullptr;
    _itemId = item ? shown->itemId : 0;
    if (item) {
        plate->add<ItemCell>(_itemId, ItemCellParam{.count = shown->count, .bind = shown->bind})->pos(12, 12);
        plate->add<Label>(item->name, 20, GameUtil::getQualityRGB(item->quality, 2))->anchor(0, .5f)->pos(106, 74);
    }
    plate->add<Label>("单价:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(106, 48);
    _priceIcon = plate->add<Sprite>(GoldIcon)->pos(168, 48);
    _price = plate->add<RichText>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(188, 48);
    plate->add<Label>("拥有数量:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(106, 22);
    _held = plate->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(194, 22);
}

void MissingGoodsPopup::addCount(float y) {
    _window->add<Label>("购买数量:", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
    float middle = Values + 50 + CountBox.width / 2;
    auto* box = _window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", CountBox)->pos(middle, y);
    // A single-piece offer gets no keyboard. The plus and minus buttons are there all the same,
    // and isLockNum decides about them in updataNum().
    if (!_offer.isSingle)
        box->onTouch({this, [this](const TouchEvent& event) {
                          if (event.phase == TouchEvent::Began) openKeyboard();
                      }});
    _number = box->add<Label>("", 20, COLOR_NEW_5)->pos(CountBox.width / 2, CountBox.height / 2);
    float aside = CountBox.width / 2 + 30;
    _window->add<Button>("#common2plist/cm_but_jianhao_normal.png")->pos(middle - aside, y)->onTap({this, [this] {
                                                                                                        updataNum(-1);
                                                                                                    }});
    _window->add<Button>("#common2plist/cm_but_jiahao_normal.png")->pos(middle + aside, y)->onTap({this, [this] {
                                                                                                       updataNum(1);
                                                                                                   }});
}

void MissingGoodsPopup::addCurrencies(float y) {
    _window->add<Label>("使用币种:", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
    auto add = [&](std::string_view name, std::string_view icon, float x, bool bound) {
        auto* box = _window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                           "#common2plist/tongyong_gouxuan.png", name, 18.f);
        box->labelColor(COLOR_NEW_5)->touchable(_offer.lockType == 0)->pos(x, y);
        // Unticking a box chooses the other currency, so one of them stays chosen. The gold box
        // passes bound as false: ticked gives false, which is gold, and unticked gives true, which
        // is bound gold.
        box->onChange({this, [this, bound](bool selected) { chooseCurrency(selected == bound); }});
        _window->add<Sprite>(icon)->size(26, 26)->pos(x + 34 + box->label()->width() + 14, y);
        return box;
    };
    _goldBox = add("元宝", GoldIcon, Values + 6, false);
    _boundBox = add("绑定元宝", BoundIcon, Values + 140, true);
    _window->add<Label>("购买总价:", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, TotalY);
    _totalIcon = _window->add<Sprite>(GoldIcon)->pos(Values + 12, TotalY);
    _total = _window->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(Values + 34, TotalY);
}

void MissingGoodsPopup::addButtons(float y) {
    bool hasWays = !_offer.isHideSoure;
    _buyBtn = _window->add<Button>(UIUtil::YELLOW_FLOWER)->face("word/zhujiemian_zi_goumai.png");
    _buyBtn->size(BuySize)->pos(hasWays ? 100 : 0, y)->countsOnce()->onTap({this, &MissingGoodsPopup::onBuyItem});
    if (!hasWays) return;
    _waysBtn = _window->add<Button>(UIUtil::BLUE, "其它途径")->size(BuySize)->pos(-100, y);
    _waysBtn->onTap({this, &MissingGoodsPopup::onShowSoure});
}

void MissingGoodsPopup::showPrices() {
    // Without a shop entry for this currency the price is 0, and onBuyItem() refuses the purchase
    // later.
    std::int64_t price = goods() ? goods()->price() : 0, total = price * _count;
    _price->set(std::to_string(price));
    _held->text(std::to_string(the<BagManager>().getItemCount(_itemId)));
    _number->text(std::to_string(_count));
    // A total equal to the money held still counts as enough.
    _total->set((total <= moneyHeld(_bound) ? COLOR_NEW_5_STR : COLOR_Q_6_STR) + std::to_string(total));
}

// Their own cross then closes both.
void MissingGoodsPopup::onShowSoure() {
    if (_ways) return;
    _waysBtn->visible(false);
    _buyBtn->x(0);
    _window->onClose({});
    if (_aside) _aside->visible(false);
    const ItemConfig* item = the<BagManager>().getCfg(_itemId);
    _ways = _root->add<LinkGotoPanel>(item ? item->source : std::vector<int>(),
                                      Callback<void()>{this, &MissingGoodsPopup::onClose});
    _ways->pos(WaysX, Y);
    _window->pos(-WaysX, Y);
}

// ---- the currency

const ShopConfig* MissingGoodsPopup::goods() const {
    // Gives null if the shop has no entry for the chosen currency, so callers have to check.
    return the<ShopManager>().getShopCfgById(_bound ? _offer.bindMallId : _offer.mallId);
}

bool MissingGoodsPopup::getInitSelectBindType() const {
    // A locked offer settles the currency: 2 stands for bound gold, other values for gold.
    if (_offer.lockType) return _offer.lockType == OnlyBound;
    const ShopConfig* forGold = the<ShopManager>().getShopCfgById(_offer.mallId);
    const ShopConfig* forBound = the<ShopManager>().getShopCfgById(_offer.bindMallId);
    if (!forGold || !forBound) return true;
    // Bound gold is preferred if it pays for one piece, or if gold doesn't pay for one either. At
    // a price of 50 in both, 30 bound and 80 gold choose gold, while 30 bound and 20 gold choose
    // bound.
    return moneyHeld(true) >= forBound->buyPriceValue || moneyHeld(false) < forGold->buyPriceValue;
}

void MissingGoodsPopup::chooseCurrency(bool bound) {
    _bound = bound;
    _goldBox->selected(!bound);
    _boundBox->selected(bound);
    // The size is set again after each change of picture, to keep both icons at 26.
    for (const Ref<Sprite>& icon : {_priceIcon, _totalIcon}) icon->picture(bound ? BoundIcon : GoldIcon)->size(26, 26);
    showPrices();
}

// ---- the number

std::int64_t MissingGoodsPopup::getMaxBuyNum() const {
    std::int64_t price = goods() ? goods()->price() : 0;
    // At least 1 is allowed even if he can't pay for it, which leaves the shortage to the money
    // check on buying. With 100 held and a price of 30 the limit is 3, with 20 held it is 1.
    // Without a price it is 99.
    return price > 0 ? std::max<std::int64_t>(1, moneyHeld(_bound) / price) : MostWithoutPrice;
}

void MissingGoodsPopup::updataNum(int by) {
    auto& tips = the<TipsWordManager>();
    if (_offer.isLockNum) return tips.showWord("只能购买数量1");
    // The step is taken first and then pulled back into the range from 1 to getMaxBuyNum(), with a
    // tip for the side that was passed.
    _count += by;
    if (_count < 1) {
        tips.showWord("最小数量为1");
        _count = 1;
    } else if (_count > getMaxBuyNum()) {
        tips.showWord("元宝不足");
        _count = getMaxBuyNum();
    }
    showPrices();
}

// Beside the window, where it covers neither the number nor what it costs.
void MissingGoodsPopup::openKeyboard() {
    constexpr float HalfKeyboard = 190;
    // The keyboard is placed by its middle, half its width beyond the window's right edge: 225 +
    // 190 = 415 from the window's middle, turned into a screen position.
    float x = _window->toScreen({WindowSize.width / 2 + HalfKeyboard, 0}).x;
    the<ModuleManager>().open(KeyboardData{.x = x, .y = 500, .callback = {this, &MissingGoodsPopup::onGetNum}});
}

// Keys other than the two special ones are character codes and are appended to the text as they
// come, so 49 adds a 1.
void MissingGoodsPopup::onGetNum(int key) {
    if (key == Ok) return;
    if (key == Delete) {
        if (!_typed.empty()) _typed.pop_back();
        // The count may fall to 0 here, so that he can clear the number and type another;
        // onBuyItem() turns a count below 1 away.
        _count = numberIn(_typed);
        return showPrices();
    }
    if (_typed.size() < MostDigits) _typed += char(key);
    _count = std::max<std::int64_t>(1, numberIn(_typed));
    if (_count > getMaxBuyNum()) {
        the<TipsWordManager>().showKey("超过购买最大数量");
        _count = getMaxBuyNum();
    }
    // The text is set to the corrected count, so the next key or deletion goes on from the number
    // on show. With a limit of 3, typing 5 leaves 3 in both; typing 0 first leaves 1.
    _typed = std::to_string(_count);
    showPrices();
}

// ---- buying

void MissingGoodsPopup::onBuyItem() {
    if (_count < 1) return the<TipsWordManager>().showKey("数量需要大于1");
    if (!goods()) return the<TipsWordManager>().showWord("该商品已下架");
    // While the money check is still waiting for an answer, further taps are ignored. onChecked()
    // opens the way again, and so does a new doLoad().
    if (_asked) return;
    _asked = true;
    // Entry and number are fixed at the tap, so changing the currency or count during the check
    // doesn't alter what is ordered.
    CGMallBuyReq order{_bound ? _offer.bindMallId : _offer.mallId, int(_count)};
    GameUtil::checkGoldEnough({.needGoldCount = goods()->price() * _count,
                               .useBind = _bound ? 1 : 0,
                               .finishHandler = {this, [this, order, asking = _window](AlertMode answer) {
                                                     // The answer counts only if the window it was asked
                                                     // from is still the current one. After closing,
                                                     // _window is null, and after reopening it is another
                                                     // window.
                                                     if (asking.get() == _window.get()) onChecked(order, answer);
                                                 }}});
}

void MissingGoodsPopup::onChecked(const CGMallBuyReq& order, AlertMode answer) {
    _asked = false;
    if (answer == AlertMode::YES) return buy(order);
    // Any answer but YES leaves the popup open if he was paying in gold, or if getAllColdCount()
    // covers the order. Otherwise he is led to recharge and the popup closes.
    if (!_bound || GameUtil::getAllColdCount() >= goods()->price() * order.count) return; // he only keeps his gold
    GameUtil::rechargeMoney();
    onClose();
}

void MissingGoodsPopup::buy(const CGMallBuyReq& order) { the<ShopManager>().buy(order.id, order.count); }

void MissingGoodsPopup::onGCMallBuyRsp(const GCMallBuyRsp&) {
    // The figures are redrawn before bought() is called.
    showPrices();
    bought();
}

} // namespace zk
