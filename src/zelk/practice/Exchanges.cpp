/*
 * Offers trades in which a player gives items and money for rewards, each up to a set number of
 * times. The base class keeps the claimed keys, one entry per trade, and state, claim and tell all
 * work from that list.
 */
#include "practice/Activities.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, TooFewItems = 5, TooLittleBound = 127606 };

// Items and money for other items.
struct Exchange : PracticeActivity {
    static constexpr int Growing = 29; // tells what is left of the day
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return cfg.activityType == Growing; }
    std::vector<int> keys() override { return {}; } // nothing waits to be claimed
    // Keys count from 1, so key 3 is reward[2]. With a count of 2 and key 3 claimed twice it is
    // kGot; a count of 0 or less sets no limit.
    AMState state(int key) override {
        if (key < 1 || key > int(cfg.reward.size())) return AMState::kDisable;
        int most = cfg.reward[std::size_t(key) - 1].count;
        return most <= 0 || std::ranges::count(claimed(), key) < most ? AMState::kCanGet : AMState::kGot;
    }
    // Expects a key within the range that state checks. Items and money are both tested before
    // anything is taken, so a refusal costs nothing.
    void claim(int key) override {
        const ActivityReward& offer = cfg.reward[std::size_t(key) - 1];
        int currency = offer.moneyType == RoleProp::bindGold ? RoleProp::bindGold : RoleProp::gold;
        auto holds = [&](const Reward& cost) { return player.itemCount(cost.itemId) >= cost.count; };
        if (!std::ranges::all_of(offer.item, holds)) return player.error(TooFewItems);
        if (player.prop(currency) < offer.costMoney) // nobody has asked him whether gold may help out
            return player.error(currency == RoleProp::gold ? TooLittleGold : TooLittleBound);
        player.pay(currency, offer.costMoney);
        for (const Reward& cost : offer.item) player.takeItem(cost.itemId, int(cost.count));
        PracticeActivity::claim(key);
    }
    void tell() override {
        GCConvertActivityRsp answer{id};
        for (int key : claimed()) ++answer.convertMap[key];
        player.send(answer);
    }
};
ZK_PRACTICE_ACTIVITY(Exchange, 11, 23, Exchange::Growing)

} // namespace
} // namespace zk
