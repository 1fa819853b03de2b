#pragma once
#include "core/Processable.h"
#include "protocol/Preferential.h"
#include "tables/Offers.h"

namespace zk {

enum class InvestIncomeState {
    kClose, // too early, or without the plan
    kCanGet,
    kGot,    // the bonus of the day is still there
    kGetVip, // that has been taken, too
};

// The investment plan: it is bought once, and pays something each day.
class InvestManager : public BaseManager {
public:
    static constexpr int kInvest = 15; // kind of its activity

    struct Income {
        int key = 0; // day, or number of players
        InvestIncomeState state = InvestIncomeState::kClose;
        int vipLevel = 0;
        std::vector<Reward> reward{}; // of a day whose bonus can still be had only that
    };

    void registerAll(bool isRegister) override;
    void clear() override { _known = {}; }

    void ask() { request(CGInvestmentInfoReq{}); }
    void buy() { request(CGBuyInvestmentReq{}); }
    void getIncome(int key) { request(CGGetIncomeReq{key}); }

    bool isInvest() const { return _known.investDay > 0; } // he has bought it
    int getBuyPeople() const { return _known.buyPeople; }
    std::vector<Income> getInvestRebateData() const; // day by day
    std::vector<Income> getAllRebateData() const;    // by number of players

private:
    void onGCInvestmentInfoRsp(const GCInvestmentInfoRsp& told) { _known = told; }
    void onGCBuyInvestmentRsp(const GCBuyInvestmentRsp& bought);
    void onGCGetIncomeRsp(const GCGetIncomeRsp& taken) { _known.incomeList.push_back(taken.day); }
    bool hasTaken(int key) const;

    GCInvestmentInfoRsp _known;
};

} // namespace zk
