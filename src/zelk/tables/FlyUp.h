#pragma once
#include "tables/Values.h"

// Immortal affinity, which grows from what is smelted.
namespace zk {

// One of its levels, from 0.
struct XianYuanConfig {
    static constexpr std::string_view table = "cfg.flyup.xianyuanconfig";

    std::int64_t expMax = 0; // experience that completes it, 0 on the last one
    int effect = 0;          // percent more damage to players of a lower title
    std::vector<ItemAttr> prop{};
    std::int64_t translateCost = 0; // experience that a conversion costs

    ZK_FIELDS(expMax, effect, prop, translateCost)
};

// What holds for all. The table is this one record.
struct XianYuanRulesConfig {
    struct Conversion {
        std::int64_t gain = 0;
        int funLevel = 0; // of the player
        ZK_FIELDS(gain, funLevel)
    };

    static constexpr std::string_view table = "cfg.flyup.xianyuanrulesconfig";

    int translateLevel = 0;                  // from which it can be converted
    int translateTimes = 0;                  // a day
    std::vector<std::int64_t> devourLimit{}; // experience a day, by VIP level from 0; past the end the last one
    std::map<int, Conversion> translateTo{}; // what it can be converted into, by currency

    ZK_FIELDS(translateLevel, translateTimes, devourLimit, translateTo)
};

} // namespace zk
