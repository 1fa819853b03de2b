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

    int levelLimit = 0;     // level that it lets the player rise above
    int taskId = 0;         // that leads to it
    std::string activity{}; // rich text about the look that it brings
    std::vector<ItemAttr> attr{};
    std::vector<std::vector<ItemId>> equips{};  // that can be worn from then on, by career
    std::vector<std::vector<Skill>> skills{};   // made stronger, by career
    std::vector<std::vector<Skill>> attacks{};  // the same of the plain attack
    std::vector<Goal> goals{};                  // stage by stage
    std::vector<std::vector<ItemAttr>> steps{}; // of a transfer that gives something with each of its stages

    ZK_FIELDS(levelLimit, taskId, activity, attr, equips, skills, attacks, goals, steps)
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

// How the player looks after so many transfers, 0 to 4, and what the last one has brought. Lists by career hold the
// first one first.
struct TransCareerLevelUpConfig {
    static constexpr std::string_view table = "cfg.career.transcareerlevelupconfig";

    struct Figure {
        std::string id{}; // movie as hexadecimal digits
        float x = 0, y = 0, scale = 1;
        int direction = 2;
        ZK_FIELDS(id, x, y, scale, direction)
    };

    std::vector<std::string> titleImg{};
    std::vector<Figure> movie{};
    std::vector<std::vector<std::string>> descImg{}; // three pictures

    ZK_FIELDS(titleImg, movie, descImg)
};

} // namespace zk
