/*
 * Turns the server's account of the investment plan into two lists of steps, one by day and one by
 * number of buyers. All of it rests on _known: the info answer replaces it, while the answers to
 * buying and claiming amend it, so the lists are right without asking again.
 */
#include "state/activity/InvestManager.h"

#include "core/Spending.h"
#include "core/Tables.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(InvestManager)
ZK_SPENDS(CGBuyInvestmentReq, GCBuyInvestmentRsp)
ZK_SPENDS(CGGetIncomeReq, GCGetIncomeRsp)

void InvestManager::registerAll(bool isRegister) {
    registerCmd(&InvestManager::onGCInvestmentInfoRsp, isRegister);
    registerCmd(&InvestManager::onGCBuyInvestmentRsp, isRegister);
    registerCmd(&InvestManager::onGCGetIncomeRsp, isRegister);
}

void InvestManager::onGCBuyInvestmentRsp(const GCBuyInvestmentRsp& bought) {
    // isInvest() looks for a day above 0, so a purchase must count as day 1 at once. A later day
    // that is already known stays.
    _known.investDay = std::max(1, _known.investDay);
    _known.buyPeople = bought.buyPeople;
}

bool InvestManager::hasTaken(int key) const {
    return std::ranges::find(_known.incomeList, key) != _known.incomeList.end();
}

std::vector<InvestManager::Income> InvestManager::getInvestRebateData() const {
    std::vector<Income> days;
    for (const auto& [key, cfg] : require<InvestConfig>()) {
        int day = int(key.number);
        Income income{day, InvestIncomeState::kClose, cfg.vipLevel, cfg.reward};
        // Both claims are tested before the single one, which would match as well. With investDay
        // 4 and only 3 in the list, day 3 is kGot and shows cfg.prize, day 4 is kCanGet and day 5
        // is kClose.
        if (hasTaken(day) && hasTaken(day + InvestConfig::VipBonus)) income.state = InvestIncomeState::kGetVip;
        else if (hasTaken(day)) income.state = InvestIncomeState::kGot, income.reward = cfg.prize;
        else if (day <= _known.investDay) income.state = InvestIncomeState::kCanGet;
        days.push_back(std::move(income));
    }
    return days;
}

std::vector<InvestManager::Income> InvestManager::getAllRebateData() const {
    std::vector<Income> steps;
    for (const auto& [key, cfg] : require<InvestPeopleConfig>()) {
        int people = int(key.number);
        bool isReached = isInvest() && _known.buyPeople >= people;
        // Numbers of players are looked up in the same incomeList as days and their bonuses, so
        // the three kinds of key must not overlap in the tables.
        steps.push_back({people,
                         hasTaken(people) ? InvestIncomeState::kGot
                         : isReached      ? InvestIncomeState::kCanGet
                                          : InvestIncomeState::kClose,
                         0, cfg.reward});
    }
    return steps;
}

} // namespace zk
