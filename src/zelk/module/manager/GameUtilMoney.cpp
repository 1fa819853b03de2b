/*
 * Tells whether the player can pay for something and, where he can't, leads him to screens that
 * help him get more. The checks compare what he holds with the price and report through a handler.
 * Where he has to decide something first, MoneyQuestions keeps the handler until the screen says
 * yes or is unloaded. payAndBuy chooses between the gold check and the coin check by cost type and
 * buys only on YES, while quickBuyAlert asks about using an item he has or offers it for sale,
 * which leads back to payAndBuy.
 */
#include "module/manager/GameUtilMoney.h"

#include "core/Language.h"
#include "events/Module.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk::GameUtil {

// ---- questions that wait

MoneyQuestions::MoneyQuestions() {
    // This is heard for modules that asked nothing too; onClosed picks out its own by name.
    the<EventManager>().addEventListener(EventName::MODULABLE_UNLOADED, this, &MoneyQuestions::onClosed);
}

void MoneyQuestions::dispose() {
    the<EventManager>().removeAll(this);
    // Questions still open are dropped without an answer, so their handlers hear neither yes nor
    // no from here.
    _questions.clear();
    Disposable::dispose();
}

void MoneyQuestions::ask(std::string_view moduleName, const std::function<bool(Callback<void()>)>& open,
                         std::function<void(bool)> answer) {
    // Ids count up and aren't reused, so a late call for an old question can't settle a newer one
    // on the same screen.
    int id = ++_last;
    // The question is stored before the screen opens, because the screen could say yes while it is
    // still opening, and settle would then find nothing.
    _questions[id] = {std::string(moduleName), std::move(answer)};
    if (!open({this, [this, id] { settle(id, true); }})) settle(id, false);
}

// The first answer counts: it takes the question out of the map, and whatever comes later for the
// same id finds nothing and returns.
void MoneyQuestions::settle(int id, bool yes) {
    auto found = _questions.find(id);
    if (found == _questions.end()) return;
    // The answer is moved out and its entry erased before it runs, since it may ask the next
    // question or close the screen, and both come back to this map.
    auto answer = std::move(found->second.answer);
    _questions.erase(found);
    answer(yes);
}

// Some screens close first and then call: no is only certain on the next frame.
void MoneyQuestions::onClosed(const std::string& moduleName) {
    // Settling here at once would erase from the map that this loop walks over. The id in the
    // caller's name keeps apart several questions that wait on one screen.
    for (const auto& [id, question] : _questions)
        if (question.moduleName == moduleName)
            the<SchedulerCaller>().addCaller("money_question_" + std::to_string(id),
                                             {this, [this, id = id] { settle(id, false); }}, 1, 0);
}

// ---- gold

namespace {

constexpr int GoldForBound = 1; // the question about gold in place of bound gold, as ShopManager knows it

// The handler gets NO right after the alert is shown; recharging from that alert doesn't turn it
// into YES.
void refuse(const MoneyAnswer& handler, bool bound) {
    showGoldShortage(bound);
    handler(AlertMode::NO);
}

// Gold is about to be spent, which wins a player without VIP nothing more.
void spendGold(const GoldCheck& check, std::int64_t gold) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Whatever rules out the advice means YES straight away, also when there is no player record
    // yet.
    if (check.dontShowBuyVipGuide || gold <= 0 || !human || human->getVipLevel() > 0 ||
        !the<ModuleManager>().exists(ConsumerGuideData::key))
        return check.finishHandler(AlertMode::YES);
    the<MoneyQuestions>().ask(
        ConsumerGuideData::key,
        [gold](Callback<void()> yes) {
            return the<ModuleManager>().open(
                ConsumerGuideData{.openType = 2, .needGoldCount = gold, .finishHandler = std::move(yes)});
        },
        [handler = check.finishHandler](bool yes) {
            // Yes can come while the guide is still open, so it is closed here. Its unloading
            // can't add a NO, as settle has already removed the question.
            if (yes) the<ModuleManager>().close(ConsumerGuideData::key);
            handler(yes ? AlertMode::YES : AlertMode::NO);
        });
}

} // namespace

void checkGoldEnough(GoldCheck check) {
    // Gold meant for something else counts as gone. With need 100, bound 30, gold 80 and dealCount
    // 20, 60 gold is left for a lack of 70, so he is refused; with dealCount 0 the 80 are enough.
    std::int64_t need = check.needGoldCount, gold = getGoldCount() - check.dealCount,
                 bound = check.useBind == 1 ? getBindGoldCount() : 0;
    // Bound gold is 0 here unless useBind is 1, so for plain gold this lets through only what
    // costs nothing.
    if (need <= 0 || bound >= need) return check.finishHandler(AlertMode::YES);
    if (check.useBind != 1) return gold >= need ? spendGold(check, need) : refuse(check.finishHandler, false);
    std::int64_t lack = need - bound;
    if (check.notUseGold2Bind || gold < lack) return refuse(check.finishHandler, true);
    // A silenced question counts as yes to using gold, but spendGold may still show its own
    // advice.
    if (the<ShopManager>().isBindGoldTipsSilent(GoldForBound)) return spendGold(check, lack);
    // Up to two questions follow each other: yes here goes on to spendGold with the lacking part
    // alone. The check is copied into the answer, as this call has long returned by then.
    the<MoneyQuestions>().ask(
        BindGoldTipsData::key,
        [lack](Callback<void()> yes) {
            return the<ModuleManager>().open(BindGoldTipsData{.lackCount = lack,
                                                              .gold2BindGoldKey = GoldForBound,
                                                              .sureFunct = {&the<MoneyQuestions>(), [yes] { yes(); }}});
        },
        [check, lack](bool yes) { yes ? spendGold(check, lack) : check.finishHandler(AlertMode::NO); });
}

void showGoldShortage(bool bound) {
    the<AlertManager>().showAlert(
        {.alertType = bound ? AlertType::COMMON_BIND_GOLD_NOT_ENOUGH : AlertType::COMMON_GOLD_NOT_ENOUGH,
         .content = L(bound ? "quick_buy_no_gold_bind" : "quick_buy_no_gold"),
         .finishHandler =
             [](AlertMode answer) {
                 if (answer == AlertMode::OK) rechargeMoney();
             },
         .mode = AlertMode::OK,
         .yesLabel = L("quick_buy_recharge")});
}

// Both shortage alerts are cleared whichever of them led here, so neither stays behind the
// recharge screen.
void rechargeMoney() {
    for (std::string_view type : {AlertType::COMMON_GOLD_NOT_ENOUGH, AlertType::COMMON_BIND_GOLD_NOT_ENOUGH})
        the<AlertManager>().clearAlert(type);
    the<ModuleManager>().openOrTell(VipData{.openPage = 1});
}

// ---- other currencies

static std::int64_t coinsFor(int coinType) {
    // Taels fill up bound taels, but not the other way round: 300 bound taels and 200 taels cover
    // a price of 450 in bound taels, while a price of 250 in taels fails.
    return getGoldCountByType(coinType) + (coinType == RoleProp::bindTael ? getTaelCount() : 0);
}

static void showWaysToGet(int coinType, bool isAsked) {
    if (coinType == RoleProp::gold || coinType == RoleProp::bindGold) return rechargeMoney();
    auto& modules = the<ModuleManager>();
    int guide = coinType == RoleProp::tael || coinType == RoleProp::bindTael ? 1
                : coinType == RoleProp::rubbleEssence                        ? 5
                                                                             : 0;
    // Guide 0 means that the currency has no guide, so the screen for its item opens instead. A
    // guide that is open already is left as it is.
    if (!guide)
        modules.openOrTell(
            SourcePopData{.itemId = BagManager::getCoinToItemId(coinType), .itemName = getPropName(coinType)});
    else if (!modules.isOpen(ConsumerGuideData::key))
        modules.openOrTell(ConsumerGuideData{.openType = guide, .isAsked = isAsked});
}
void showWaysToGet(int coinType) { showWaysToGet(coinType, true); }

bool checkCoinEnough(const CoinCheck& check) {
    bool enough = coinsFor(check.coinType) >= check.needCount;
    // The handler runs before this returns, and with too little it hears NO before any screen
    // opens. The result says the same, so a caller should act on one of the two.
    check.finishHandler(enough ? AlertMode::YES : AlertMode::NO);
    if (!enough) showWaysToGet(check.coinType, false);
    return enough;
}

bool checkCostTael(int taelType, std::int64_t costNum, bool showTips) {
    // Without tips this only compares: no screen opens and no handler is called.
    return showTips ? checkCoinEnough({.coinType = taelType, .needCount = costNum}) : coinsFor(taelType) >= costNum;
}

// ---- items that are used up

void payAndBuy(std::int64_t goodsKey, int count, std::int64_t goodsPrice, int costType) {
    MoneyAnswer answer{&the<MoneyQuestions>(), [goodsKey, count](AlertMode mode) {
                           if (mode == AlertMode::YES) the<ShopManager>().buy(int(goodsKey), count);
                       }};
    // The price is for one: 3 goods at 250 ask for 750.
    std::int64_t sum = goodsPrice * count;
    if (costType == RoleProp::gold || costType == RoleProp::bindGold)
        checkGoldEnough({.needGoldCount = sum, .useBind = costType == RoleProp::bindGold, .finishHandler = answer});
    else checkCoinEnough({.coinType = costType, .needCount = sum, .finishHandler = answer});
}

void quickBuyAlert(const QuickBuy& buy) {
    if (the<BagManager>().getItemCount(buy.itemId) >= buy.count) {
        const ItemConfig* item = the<BagManager>().getCfg(buy.itemId);
        the<AlertManager>().showAlert(
            {.alertType = buy.alertType,
             .content = L("quick_buy_use", item ? getQualityRGBString(item->quality, 2) + item->name : std::string(),
                          buy.count),
             .finishHandler = {&the<MoneyQuestions>(),
                               [handler = buy.finishHandler](AlertMode answer) {
                                   // Whatever the alert answers besides YES reaches the handler as
                                   // NO, so it has two cases to deal with.
                                   handler(answer == AlertMode::YES ? AlertMode::YES : AlertMode::NO);
                               }},
             .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
        return;
    }
    // The use is refused before the sale is offered. Buying there doesn't bring a YES later; the
    // item has to be used anew.
    buy.finishHandler(AlertMode::NO);
    auto& shop = the<ShopManager>();
    const ShopConfig* goods = shop.getShopDeailByItemId(1, buy.itemId);
    // The second lookup only runs where the first finds nothing. With no goods in either, the
    // source popup opens in place of a sale.
    if (!goods) goods = shop.getShopDeailByItemId(2, buy.itemId);
    if (!goods) return void(the<ModuleManager>().open(SourcePopData{.itemId = buy.itemId}));
    // Money is checked only when the popup calls buyHandler, with the count and price it passes
    // then, not with those asked for here.
    the<ModuleManager>().open(
        ShopBuyPopData{.goodsKey = goods->key,
                       .itemId = goods->itemId,
                       .bind = goods->bind.value_or(0),
                       .showCount = goods->count,
                       .costType = goods->buyPriceType,
                       .goodsPrice = goods->price(),
                       .count = buy.count,
                       .buyHandler = [](std::int64_t key, int count, std::int64_t price, int costType) {
                           payAndBuy(key, count, price, costType);
                       }});
}

} // namespace zk::GameUtil
