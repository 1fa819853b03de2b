#pragma once
#include "core/Processable.h"
#include "tables/Vip.h"

namespace zk {

// What the player's VIP level and gold membership give him.
class VipManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;

    int getVipLevel() const;        // 0 for none
    std::int64_t getVipExp() const; // all that he has recharged

    VipConfig* getVipCfg(int vipLevel) const;
    int getVipPrerogation(VipPrerogationType type) const; // how much of it his level grants
    std::vector<int> getVipBuffList(int vipLevel) const;  // the last one shows
    std::vector<VipCardConfig*> getVipCardCfg() const;
    void recharge(const RechargeConfig& goods); // buys gold for money
    bool hasGift() const;                       // his investment pays something that he hasn't taken yet

    // Vouchers pay for a recharge of as many as were used at once.
    int getDaiJinQuangUseTime(int amount) const; // how often he has done so
    void setDaiJingQuangUseTime(int usedCount);

    // Once the player is in the game.
    void getGoldVipTodayFirstLogin(); // a gold member is reminded of his rights, once a day
    void initVipFunc();

private:
    void tellGift();
};

} // namespace zk
