/*
 * Compares prices with what the hero holds and leads him on to the next window when it isn't
 * enough. checkGoldEnough may pass through two questions, first about gold in place of bound gold,
 * then the VIP guide in spendGold, before the finishHandler hears YES. The checks for other coins
 * answer at once. Shortages of gold end in an alert whose button leads to rechargeMoney.
 */
#include "module/util/GameUtilMoney.h"
#include "core/BagManager.h"
#include "core/Language.h"
#include "core/RoleManager.h"
#include "core/ShopManager.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/util/GameUtil.h"

namespace zk::GameUtil {
namespace {

constexpr int PayWithGold = 1; // the question about gold in place of bound gold

void showShortage(std::string_view alertType, std::string_view text) {
    // The handler ignores the answer it gets: however the alert reports back, the recharge page
    // opens.
    the<AlertManager>().showAlert({.alertType = alertType, .content = L(text), .finishHandler = Callback<void(AlertMode)>([](AlertMode) { rechargeMoney(); }), .mode = AlertMode::OK, .yesLabel = L("quick_buy_recharge")});
}

// Players without VIP are told first what it would give them.
void spendGold(const GoldCheck& check) {
    auto& modules = the<ModuleManager>();
    // Copied, because the guide may answer long after the caller's check is gone.
    auto finish = check.finishHandler;
    bool isVip = the<RoleManager>().getProp(RoleProp::vipLevel) > 0;
    // The order matters: open comes last, so the guide appears only when nothing speaks against
    // it. If it doesn't open, YES is given here, otherwise by the guide's callback, never by both.
    if (isVip || check.dontShowBuyVipGuide || !modules.getModuleCfg(ConsumerGuideData::key) ||
        !modules.open(ConsumerGuideData{2, check.needGoldCount, {&the<ShopManager>(), [finish] { finish(AlertMode::YES); }}}))
        finish(AlertMode::YES);
}

} // namespace

void checkGoldEnough(const GoldCheck& check) {
    auto finish = check.finishHandler;
    std::int64_t gold = getGoldCount() - check.dealCount, bindGold = check.useBind == 1 ? getBindGoldCount() : 0;
    // What gold has to cover once bound gold is used up. With a need of 100, 30 bound gold, 80
    // gold and 20 set aside, 70 are lacking but only 60 are free, so the answer is NO.
    std::int64_t lack = check.needGoldCount - bindGold;
    if (lack <= 0) return finish(AlertMode::YES);
    if (lack > gold || (check.useBind == 1 && check.notUseGold2Bind)) {
        if (check.useBind == 1) showShortage(AlertType::COMMON_BIND_GOLD_NOT_ENOUGH, "quick_buy_no_gold_bind");
        else showShortage(AlertType::COMMON_GOLD_NOT_ENOUGH, "quick_buy_no_gold");
        // Given right away; it doesn't wait for what the player does with the alert.
        return finish(AlertMode::NO);
    }
    auto& shop = the<ShopManager>();
    auto& modules = the<ModuleManager>();
    // Only gold that stands in for bound gold is asked about; a silenced question or a missing
    // module entry goes straight on.
    if (check.useBind != 1 || shop.isBindGoldTipsSilent(PayWithGold) || !modules.getModuleCfg(BindGoldTipsData::key)) return spendGold(check);
    // If the window doesn't open, the check goes on as if he had agreed, or the caller would never
    // get an answer.
    if (!modules.open(BindGoldTipsData{lack, PayWithGold, {&shop, [check] { spendGold(check); }}, {&shop, [finish] { finish(AlertMode::NO); }}})) spendGold(check);
}

bool checkCoinEnough(const CoinCheck& check) {
    bool enough = getGoldCountByType(check.coinType) >= check.needCount;
    // The caller hears the answer before any window opens, and the return value says the same.
    check.finishHandler(enough ? AlertMode::YES : AlertMode::NO);
    if (enough) return true;
    auto& modules = the<ModuleManager>();
    if (check.coinType == RoleProp::tael || check.coinType == RoleProp::bindTael) modules.open(ConsumerGuideData{.openType = 1});
    else if (check.coinType == RoleProp::rubbleEssence) modules.open(ConsumerGuideData{.openType = 5});
    else modules.open(SourcePopData{.itemId = BagManager::getCoinToItemId(check.coinType)});
    return false;
}

bool checkCostTael(int taelType, std::int64_t costNum, bool showTips) {
    // Tael may fill up bound tael, but not the other way round: 30 bound and 50 tael cover 70.
    // When even the sum falls short, checkCoinEnough is called for the windows it opens.
    std::int64_t held = getGoldCountByType(taelType) + (taelType == RoleProp::bindTael ? getTaelCount() : 0);
    return held >= costNum || (showTips && checkCoinEnough({.coinType = taelType, .needCount = costNum}));
}

void useGoldDoST(std::int64_t price, const std::function<void()>& action, bool onlyGold) {
    // The action runs before this returns. When the money is short it is dropped and not kept for
    // after a recharge.
    if (getGoldCount() + (onlyGold ? 0 : getBindGoldCount()) >= price) return action();
    showShortage(AlertType::COMMON_GOLD_NOT_ENOUGH, "quick_buy_no_gold");
}

void rechargeMoney() {
    // Both alerts are cleared, as either of them may have led here.
    the<AlertManager>().clearAlert(AlertType::COMMON_GOLD_NOT_ENOUGH);
    the<AlertManager>().clearAlert(AlertType::COMMON_BIND_GOLD_NOT_ENOUGH);
    the<ModuleManager>().open(VipData{.openPage = 1});
}

} // namespace zk::GameUtil
