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

// A box of runes, from 1 to 5. The server tells which configuration is in force; those of the second one have the keys
// 11 to 15, and so on.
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
    std::vector<int> posUnlock{};             // floor of the rune tower that opens each slot; open without one
    ZK_FIELDS(getEssence, posUnlock)

    static constexpr int Slots = 8;
    int unlockFloor(int slot) const {
        return slot >= 1 && slot <= int(posUnlock.size()) ? posUnlock[std::size_t(slot) - 1] : 0;
    }
    int slotsAt(int floor) const { // that are open once it is cleared
        int open = 0;
        for (int slot = 1; slot <= Slots; ++slot) open += unlockFloor(slot) <= floor;
        return open;
    }
};

} // namespace zk
