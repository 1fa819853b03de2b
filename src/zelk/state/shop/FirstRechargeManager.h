#pragma once
#include "core/Processable.h"
#include "protocol/Recharge.h"
#include "tables/Recharge.h"

namespace zk {

// The gifts for a player's first recharges.
class FirstRechargeManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    const std::map<int, FirstRechargeGift>& getRechargeData() const { return _gifts; } // 1 to 3
    FirstRechargeConfig* getFirstRechargeCfg(int gift, FirstRechargeType type) const;  // nothing for an unknown one
    FirstRechargeConfig* getFirstRechargeCfg(int gift) const;                          // as it stands now
    bool isDaily() const;                             // offers of the day have taken the gifts' place
    int getPersonAccount() const { return _persons; } // players who have recharged
    void reqRechargeData() { request(CGGetFirstAwardDataReq{}); }
    std::int64_t getTopUpGold() const; // 0 for a player who never has

    // Rewards for recharging enough on several days, which come with the offers of the day.
    static constexpr int ContiRewards = 3;
    int getContiTopupDay() const { return _days; }
    bool isContiRewardReady(int index) const; // from 1
    bool isContiRewardTaken(int index) const;
    void updateFRRedPoint(); // of the icon: a gift waits

private:
    void onGCGetFirstAwardDataRsp(const GCGetFirstAwardDataRsp& all);
    void onGCTakeFirstAwardRsp(const GCTakeFirstAwardRsp& taken) { takeIn(taken.firstAwardFlag); }
    void onGCVipTopUpRsp(const GCVipTopUpRsp& recharged);
    void onGCGetTopup300AwardsRsp(const GCGetTopup300AwardsRsp& taken);
    void takeIn(const std::map<int, FirstRechargeGift>& gifts);

    std::map<int, FirstRechargeGift> _gifts;
    int _days = 0, _persons = 0;
    std::vector<int> _claimed;
};

} // namespace zk
