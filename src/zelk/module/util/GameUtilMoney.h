#pragma once
#include "base/Callback.h"
#include "core/AlertMode.h"
#include <cstdint>
#include <functional>

// Whether the player can pay, and what he is told when he can't. Nothing is taken here.
namespace zk::GameUtil {

struct GoldCheck {
    std::int64_t needGoldCount = 0;
    int useBind = 0;              // 1: bound gold first, then gold
    bool notUseGold2Bind = false; // bound gold must do alone
    std::int64_t dealCount = 0;   // gold that is set aside for something else
    bool dontShowBuyVipGuide = false;
    Callback<void(AlertMode answer)> finishHandler{}; // YES or NO, once, now or much later
};
void checkGoldEnough(const GoldCheck& check);

struct CoinCheck {
    int coinType = 0; // property key
    std::int64_t needCount = 0;
    Callback<void(AlertMode answer)> finishHandler{};
};
bool checkCoinEnough(const CoinCheck& check); // with too little the ways to get more show
bool checkCostTael(int taelType, std::int64_t costNum, bool showTips = true);
// Runs the action when gold, and unless `onlyGold` bound gold with it, covers the price; asks nothing.
void useGoldDoST(std::int64_t price, const std::function<void()>& action, bool onlyGold = false);
void rechargeMoney(); // where gold is bought

} // namespace zk::GameUtil
