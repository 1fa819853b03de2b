#pragma once
#include "tables/Values.h"

// What can be made of flying equipment.
namespace zk {

// How a piece is enchanted. The key is its item id.
struct EnchantConfig {
    static constexpr std::string_view table = "cfg.immortall.immortallstepconfig";

    std::vector<ItemAttr> attrList{}; // special attributes that it gets
    int costNum = 0;                  // pieces of its own kind that are spent
    int level = 0;                    // that it then counts for its suit

    ZK_FIELDS(attrList, costNum, level)
};

// The suit of enchanted pieces. The key is the level that all of them have reached.
struct EnchantSuitConfig {
    static constexpr std::string_view table = "cfg.immortall.immortallsuitconfig";

    std::string name{}; // of pieces of that level
    int quality = 0;
    std::vector<ItemAttr> attr{};

    ZK_FIELDS(name, quality, attr)
};

// What washing costs. The table is this one record.
struct WashCostConfig {
    static constexpr std::string_view table = "cfg.immortall.immrefinecostconfig";

    ItemCount ordCost{};
    ItemCount higCost{};               // of the high kind, which is taken as long as there is enough for it
    std::vector<ItemCount> lockCost{}; // by number of locked rows

    ZK_FIELDS(ordCost, higCost, lockCost)
};

// The player's wash level. The key is the level, from 0.
struct WashLevelConfig {
    static constexpr std::string_view table = "cfg.immortall.immrefinelevelconfig";

    struct Purchase {
        int goldType = 0; // property key
        std::int64_t count = 0;
        int exp = 0; // that it brings
        ZK_FIELDS(goldType, count, exp)
    };
    int exp = 0; // to the next one
    Purchase costGetExp{};
    int minStar = 0; // of what washing brings

    ZK_FIELDS(exp, costGetExp, minStar)
};

// Attributes that washing can bring. The key is the slot.
struct WashPosConfig {
    static constexpr std::string_view table = "cfg.immortall.immrefineposconfig";

    std::vector<int> keys{};

    ZK_FIELDS(keys)
};

// What the stars of all washed pieces give together. The rows are in order.
struct WashSuitConfig {
    static constexpr std::string_view table = "cfg.immortall.immrefinesuitconfig";

    int star = 0; // that reaches it
    std::vector<ItemAttr> attr{};

    ZK_FIELDS(star, attr)
};

} // namespace zk
