#pragma once
#include "tables/Values.h"

namespace zk {

// Essence that a rune takes to reach this level, by its quality.
struct RuneUpgradeConfig {
    static constexpr std::string_view table = "cfg.rubble.runeupgradeconfig";

    std::map<int, std::int64_t> essence{};
    ZK_FIELDS(essence)
};

// A rune that fragments buy. The key is its item.
struct RuneExchangeConfig {
    static constexpr std::string_view table = "cfg.rubble.runeexchangeconfig";

    int costCount = 0;
    ZK_FIELDS(costCount)
};

// A box of runes, from 1 to 5.
struct RuneBoxConfig {
    static constexpr std::string_view table = "cfg.rubble.runeboxconfig";

    ItemCount costItem{};            // that opens it
    std::int64_t costMoney = 0;      // or else so many taels
    std::int64_t costMoneyExtra = 0; // gold that opens it out of turn, 0 when it can't be
    int nextChance = 0;              // percent for the next box to follow
    std::vector<int> qualities{};    // of what lies in it
    int redEvery = 0;                // so many openings bring a red rune for certain, 0 for none

    ZK_FIELDS(costItem, costMoney, costMoneyExtra, nextChance, qualities, redEvery)
};

// What holds for all runes. The table is this one record.
struct RuneSetConfig {
    static constexpr std::string_view table = "cfg.rubble.runesetconfig";

    std::map<int, std::int64_t> getEssence{}; // that taking one apart brings, by quality, beside what it has taken
    ZK_FIELDS(getEssence)
};

} // namespace zk
