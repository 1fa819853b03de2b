#pragma once
#include "tables/Values.h"

// Games that are played at festivals.
namespace zk {

// Eggs to smash. The key is the activity.
struct LotteryConfig {
    static constexpr std::string_view table = "cfg.festivalactivity.lotteryconfig";

    struct Draw {
        Prize item{};
        int weight = 1;        // its chance among the others
        bool coloured = false; // only coloured eggs hold it, and they hold nothing else
        ZK_FIELDS(item, weight, coloured)
    };

    std::vector<Prize> lotteryshow{}; // what is shown of the prizes
    std::vector<Draw> lottery{};      // the prizes; an egg names its one by its place here, from 1
    std::int64_t costMoney = 0;       // gold for one egg
    std::int64_t refreshMoney = 0;    // gold for eight new ones
    std::vector<int> freeMinutes{};   // online in a day after which one more egg is free

    ZK_FIELDS(lotteryshow, lottery, costMoney, refreshMoney, freeMinutes)
};

// A poem that means a place of the open world.
struct RiddleConfig {
    static constexpr std::string_view table = "cfg.festivalactivity.riddleconfig";

    std::string content1{}; // its two lines
    std::string content2{};
    int copyId = 0; // the scene that it means

    ZK_FIELDS(content1, content2, copyId)
};

// The places that such poems may mean, in the order in which they are shown.
struct RiddleSceneConfig {
    static constexpr std::string_view table = "cfg.festivalactivity.riddlesceneconfig";

    int copy_id = 0;
    std::string copy_name{};
    std::vector<Reward> prize{}; // for an outing there

    ZK_FIELDS(copy_id, copy_name, prize)
};

} // namespace zk
