#pragma once
#include "tables/Values.h"

// The guilds' fight for many bosses.
namespace zk {

// What it brings. One row, 1; the lists are by rank.
struct GrabBossConfig {
    static constexpr std::string_view table = "cfg.gang.grabbossconfig";

    std::vector<std::vector<Reward>> gangRankPrize{}; // for all members of a guild
    std::vector<std::vector<Reward>> fistGangPrize{}; // more for the best members of the first guild
    std::vector<std::vector<Reward>> secondGangPrize{};
    std::vector<std::vector<Reward>> thirdGangPrize{};

    ZK_FIELDS(gangRankPrize, fistGangPrize, secondGangPrize, thirdGangPrize)
};

// Extra prizes, of which the server draws a row for each fight.
struct GrabBossPrizeConfig {
    static constexpr std::string_view table = "cfg.gang.grabbossprizeconfig";

    std::vector<std::vector<Reward>> extraPrize{}; // by the guild's rank

    ZK_FIELDS(extraPrize)
};

// What is shown as its rewards, in the order of the table.
struct GrabBossShowConfig {
    static constexpr std::string_view table = "cfg.gang.grabbossshowconfig";

    std::string rewardTitle{};
    std::vector<Reward> reward{};

    ZK_FIELDS(rewardTitle, reward)
};

// The bosses' levels at a level of the world, which is the key.
struct GangGrabBossConfig {
    static constexpr std::string_view table = "cfg.gang.ganggrabbossconfig";

    std::map<std::uint32_t, int> level{};

    ZK_FIELDS(level)
};

} // namespace zk
