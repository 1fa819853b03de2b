#pragma once
#include "protocol/Duel.h"

namespace zk {

// What a duel activity's end brings the player: the title that he has won, if it comes as an item, and his place's
// prize.
inline std::vector<Reward> duelAward(const GCPVPAwardNotify& award) {
    constexpr int Title = 6;
    constexpr ItemId TitleItem = 549453826;
    std::vector<Reward> rewards = award.rankAward;
    if (award.titleId == Title) rewards.insert(rewards.begin(), Reward{TitleItem, 1, 1});
    return rewards;
}

} // namespace zk
