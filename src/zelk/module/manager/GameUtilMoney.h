#pragma once
#include "core/AlertMode.h"
#include "core/Processable.h"
#include "protocol/Records.h"

#include <map>

// Whether the player can pay, asked before something is bought. Nothing is taken here; the server does that.
//
//     GameUtil::checkGoldEnough({.needGoldCount = price, .finishHandler = {this, &ShopPage::onChecked}});
//
// The handler gets YES or NO, once: at once or much later. All but YES means that nothing is bought.
namespace zk::GameUtil {

using MoneyAnswer = Callback<void(AlertMode answer)>;

struct GoldCheck {
    std::int64_t needGoldCount = 0;
    int useBind = 0;                  // 1: bound gold pays first, gold the rest
    bool notUseGold2Bind = false;     // then bound gold must cover it alone
    std::int64_t dealCount = 0;       // gold that is already meant for something else
    bool dontShowBuyVipGuide = false; // without advice to become VIP first
    MoneyAnswer finishHandler{};
};
void checkGoldEnough(GoldCheck check);

struct CoinCheck {
    int coinType = 0; // property key
    std::int64_t needCount = 0;
    MoneyAnswer finishHandler{};
};
// Any other currency. With too little the ways to get it show.
bool checkCoinEnough(const CoinCheck& check);
void showWaysToGet(int coinType);
bool checkCostTael(int taelType, std::int64_t costNum, bool showTips = true); // taels pay for bound taels too

struct QuickBuy {
    std::string_view alertType; // under which the player can silence the question for this login
    ItemId itemId = 0;
    int count = 1;
    MoneyAnswer finishHandler{};
};
void quickBuyAlert(const QuickBuy& buy); // may the item be used? With too few it is offered for sale

void payAndBuy(std::int64_t goodsKey, int count, std::int64_t goodsPrice, int costType); // goods of a shop
void showGoldShortage(bool bound = false); // the alert that leads to recharging
void rechargeMoney();

// Questions that screens ask the player about money, and that wait for his answer.
class MoneyQuestions : public Disposable {
public:
    MoneyQuestions();
    void dispose() override;
    // Opens the screen that asks. It is to call the given function for yes; closed without that, the answer is no.
    void ask(std::string_view moduleName, const std::function<bool(Callback<void()> yes)>& open,
             std::function<void(bool yes)> answer);

private:
    struct Question {
        std::string moduleName;
        std::function<void(bool)> answer;
    };
    void settle(int id, bool yes);
    void onClosed(const std::string& moduleName);

    std::map<int, Question> _questions;
    int _last = 0;
};

} // namespace zk::GameUtil
