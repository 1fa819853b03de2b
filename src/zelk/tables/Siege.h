#pragma once
#include "tables/Values.h"

// Where guilds and servers besiege each other.
namespace zk {

// The guilds' contest for a divine general. One row, 1.
struct SiegeConfig {
    static constexpr std::string_view table = "cfg.copy.siegeconfig";

    MapPos attackPosition{}; // monsters that strengthen one side, and the other
    MapPos defendPosition{};
    MapPos bossPosition{};
    int strongBuff = 0; // what they pile up: of the defenders, and of the attackers
    int weakenBuff = 0;

    ZK_FIELDS(attackPosition, defendPosition, bossPosition, strongBuff, weakenBuff)
};

// The four cities that are fought over, the royal one last.
struct SiegeCityConfig {
    static constexpr std::string_view table = "cfg.copy.siegecityconfig";

    std::string name{};
    int copyId = 0;                    // between the guilds of a server
    int crossCopyId = 0;               // between servers
    MapPos totemPos{};                 // and of the beast in the royal city
    ObjId gateWayId{};                 // its way into the royal city, once somebody holds it
    ObjId crossGateWayId{};            // the same between servers
    std::vector<Reward> rewardItems{}; // that each of those who hold it gets a day

    ZK_FIELDS(name, copyId, crossCopyId, totemPos, gateWayId, crossGateWayId, rewardItems)
};

// What sieges won in a row bring, in the siege between guilds: a row for each step that the world's level reaches.
struct SiegeStreakConfig {
    static constexpr std::string_view table = "cfg.copy.siegestreakconfig";

    int worldLevel = 0;                                 // from which it counts
    std::vector<std::vector<Reward>> serialWinAwards{}; // by the number of victories, from 1

    ZK_FIELDS(worldLevel, serialWinAwards)
};

} // namespace zk
