#pragma once
#include "tables/Values.h"

// The four career transfers.
namespace zk {

// What a transfer asks for and gives. The key is its number, 1 to 4. Lists by career hold the first one first.
struct TransCareerConfig {
    static constexpr std::string_view table = "cfg.career.transcareerconfig";

    struct Skill {
        int skillId = 0;
        std::string desc{};
        ZK_FIELDS(skillId, desc)
    };
    struct Goal {
        std::string name{};
        std::string content{}; // rich text
        std::string image{};
        ZK_FIELDS(name, content, image)
    };

    int levelLimit = 0;     // how far the player can rise after it
    std::string activity{}; // rich text about the look that it brings
    std::vector<ItemAttr> attr{};
    std::vector<std::vector<ItemId>> equips{};  // that can be worn from then on, by career
    std::vector<std::vector<Skill>> skills{};   // made stronger, by career
    std::vector<std::vector<Skill>> attacks{};  // the same of the plain attack
    std::vector<Goal> goals{};                  // stage by stage
    std::vector<std::vector<ItemAttr>> steps{}; // of a transfer that gives something with each of its stages

    ZK_FIELDS(levelLimit, activity, attr, equips, skills, attacks, goals, steps)
};

// A destiny cell that is lit for the fourth transfer. The key is its number, 1 to 12.
struct TransCareerFourConfig {
    static constexpr std::string_view table = "cfg.career.transcareerfourconfig";

    std::string name{};
    ItemCount itemCost{};
    std::int64_t expCost = 0; // in place of the items
    std::vector<ItemAttr> attrList{};

    ZK_FIELDS(name, itemCost, expCost, attrList)
};

} // namespace zk
