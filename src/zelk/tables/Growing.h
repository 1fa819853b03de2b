#pragma once
#include "tables/Values.h"

// Growth tasks, and the scratch card for which words are collected.
namespace zk {

// A growth task. Its prizes are claimed one after the other, each for reaching more.
struct GrowthTaskConfig {
    static constexpr std::string_view table = "cfg.activity.growthtaskconfig";
    static constexpr int Days = 7;
    enum Type { Level = 1, Power, Recharged, Spent, Mount = 8, Wings, Victories, Online = 17 }; // what it counts

    struct Tier {
        std::int64_t condition = 0; // in what the task counts
        std::vector<Reward> itemList{};
        ZK_FIELDS(condition, itemList)
    };
    struct Other {
        int stepLevel = 0;
        ZK_FIELDS(stepLevel)
    };

    int day = 1; // on which it opens
    std::string name{}, iconName{};
    std::string des{}; // a format for the target and stepLevel
    int taskType = 0;  // a Type
    Other otherParam{};
    std::vector<Tier> prize{};
    ZK_FIELDS(day, name, iconName, des, taskType, otherParam, prize)
};

// What a day pays once all its tasks are done.
struct GrowthDayConfig {
    static constexpr std::string_view table = "cfg.activity.growthdayconfig";

    std::string iconUrl{};
    std::vector<Prize> prize{};
    ZK_FIELDS(iconUrl, prize)
};

// The scratch card of the passion treasure.
struct DabaoConfig {
    static constexpr std::string_view table = "cfg.activity.dabaoconfig";

    struct Drawn {
        Reward item{};
        int weight = 1; // the more, the likelier
        ZK_FIELDS(item, weight)
    };

    int level = 0;               // from which it can be scratched
    float delay = 0;             // seconds from the end of a scratch until the next card lies there
    std::vector<ItemId> words{}; // one of each is a card
    std::vector<int> source{};   // links to where they are found
    std::vector<Drawn> prize{};
    ZK_FIELDS(level, delay, words, source, prize)
};

} // namespace zk
