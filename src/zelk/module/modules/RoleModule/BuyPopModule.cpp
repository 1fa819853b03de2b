/*
 * Builds a purchase popup from the load data and sends the order once the payment is confirmed.
 * Counting is done in whole units: one costs moneyCount and brings goodsCount, and the price
 * label, the count bar and the request derive from _units. doLoad brings the data into range, then
 * builds the widgets. The count bar reports to onCount, which changes _units and the price, while
 * a money event renews the balance and the bar's limit. Buying goes from onBuy through the gold
 * check to onAnswer, which sends the request and closes.
 */
#include "module/modules/RoleModule/BuyPopModule.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/UIManager.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/window/Window.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"

#include <algorithm>

namespace zk {

ZK_MODULE(BuyPopModule)
ZK_SPENDS(CGAddTaelReq, GCPlayerDataUpdata)

using namespace Palette;

namespace {

// Caps both the goods and the money of one unit, so price() stays within 64 bits: 1e9 times 1e9 is
// 1e18.
constexpr std::int64_t Most = 1'000'000'000;
constexpr int WaysToGetTael = 9062;
constexpr float Left = -176;

// Rounds up to whole units and needs a unit of at least 1. With a unit of 10, 20 gives 29 / 10 =
// 2, 25 gives 34 / 10 = 3, and 0 stays 0.
std::int64_t unitsFor(std::int64_t amount, std::int64_t unit) { return (amount + unit - 1) / unit; }

} // namespace

void BuyPopModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &BuyPopModule::showBalance, isRegister);
}

void BuyPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<BuyPopData>();
    // The lower bound of 1 matters, because goodsCount and moneyCount are both divisors further
    // on.
    _data.goodsCount = std::clamp<std::int64_t>(_data.goodsCount, 1, Most);
    _data.moneyCount = std::clamp<std::int64_t>(_data.moneyCount, 1, Most);
    if (_data.goodsName.empty()) _data.goodsName = GameUtil::getPropName(_data.goodsType);
    if (_data.costName.empty()) _data.costName = GameUtil::getPropName(_data.costType);
    // A wanted sum of money wins over initGoods: 250 at 100 a unit becomes 3 units. initGoods is
    // already a number of units and is taken as it is.
    std::int64_t initial =
        _data.initMoney > 0 ? unitsFor(std::min(_data.initMoney, Most), _data.moneyCount) : _data.initGoods;
    // Keeps _units * goodsCount within Most: with 10 goods a unit, at most 100,000,000 units.
    _units = std::clamp<std::int64_t>(initial, 0, Most / _data.goodsCount);

    auto* window = _root->add<Window>(Size{414, 390}, "word/vip_zi_goumai.png", WindowType::SecondLevel);
    window->onClose({this, &BuyPopModule::onClose});
    window->add<Sprite9>("image/jingjichang_cishudi.png", Size{360, 40})->pos(0, 96);
    _held = window->add<RichText>("", 20, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, 96);
    window->add<Label>(L("consign_buy_buy") + _data.goodsName, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, 36);
    // The bar counts goods, not units, and its step is one unit's goods. It may go down to 0,
    // which onBuy turns away.
    _count = window->add<SetNumbBar>(SetNumbOptions{.minCount = 0,
                                                    .maxCount = most(),
                                                    .initCount = std::min(_units * _data.goodsCount, most()),
                                                    .var = _data.goodsCount,
                                                    .keybord = true},
                                     Callback<void(std::int64_t)>{this, &BuyPopModule::onCount});
    _count->pos(62, 36);
    // Needs both _held and _count, so it can't move further up.
    showBalance();
    window->add<Label>(L("ItemProcessor_xiaoHao") + _data.costName, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, -22);
    window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{150, 36})->pos(62, -22);
    window->add<Sprite>(GameUtil::getPropIcon(_data.costType))->size(28, 28)->pos(6, -22);
    _price = window->add<Label>("", 20, COLOR_NEW_5)->pos(70, -22);
    _price->text(std::to_string(price()));
    const LinkConfig* link = the<LinkManager>().getLinkCfg(WaysToGetTael);
    // The link to other sources is offered for the two tael types, and only if its config exists.
    if ((_data.goodsType == RoleProp::tael || _data.goodsType == RoleProp::bindTael) && link)
        window->add<RichText>("<line:1>" + the<LinkManager>().getTitle(WaysToGetTael), 18, COLOR_Q_4)
            ->onLink({this, [](const LinkEvent&) { the<LinkManager>().gotoLink(WaysToGetTael); }})
            ->anchor(.5f, .5f)
            ->pos(0, -70);
    window->add<Button>(ButtonImages{"#common2plist/cm_but_huangse_normal.png"}, L("RoleHpMp_gouMai"))
        ->size(170, 58)
        ->pos(0, -128)
        ->onTap({this, &BuyPopModule::onBuy});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &BuyPopModule::onClose});
}

std::int64_t BuyPopModule::balance() const {
    // Paying in bindGold draws on a different total than the other cost types, which use
    // getGoldCount().
    return _data.costType == RoleProp::bindGold ? GameUtil::getAllColdCount() : GameUtil::getGoldCount();
}

std::int64_t BuyPopModule::most() const {
    if (!_data.limiMoney) return Most;
    // Worked out in double, so a large balance times goodsCount can't overflow. A balance of 300
    // at 100 for 10 goods allows 300 / 100 * 10 = 30. The result never falls below 1, even with
    // nothing to spend.
    double affordable = double(balance()) / double(_data.moneyCount) * double(_data.goodsCount);
    return std::int64_t(std::clamp(affordable, 1., double(Most)));
}

// He may recharge meanwhile.
void BuyPopModule::showBalance() {
    _held->set(L("buyprop_dangqian") + _data.costName + "：#0cd411" + std::to_string(balance()));
    _count->setMaxCount(most());
}

void BuyPopModule::onCount(std::int64_t goods) {
    // A count between two steps is charged as the next full unit.
    _units = unitsFor(goods, _data.goodsCount);
    // The bar exists before the price label. A count reported in between changes only _units, and
    // doLoad writes the price when the label is there.
    if (_price) _price->text(std::to_string(price()));
}

void BuyPopModule::onBuy() {
    if (_units <= 0) return the<TipsWordManager>().showKey("buyprop_shurugoumaishuliang");
    // Nothing is requested here: the order waits for onAnswer, and an answer other than YES leaves
    // the popup open with its count.
    GameUtil::checkGoldEnough({.needGoldCount = price(),
                               .useBind = _data.costType == RoleProp::bindGold,
                               .finishHandler = {this, &BuyPopModule::onAnswer}});
}

void BuyPopModule::onAnswer(AlertMode answer) {
    if (answer != AlertMode::YES) return;
    // The request carries units, not goods. Kind 2 stands for bindTael, and 1 is sent for the
    // other goods types.
    request(CGAddTaelReq{_data.goodsType == RoleProp::bindTael ? 2 : 1, int(_units)});
    onClose();
}

} // namespace zk
