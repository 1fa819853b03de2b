#pragma once
#include "tables/Values.h"

// Homes of the players.
namespace zk {

// A level of a part of a home. The key is homeKey(part, level); a part is a HomeUpgradeType, or 4 for the beast garden.
constexpr int HomeGarden = 4;
constexpr int homeKey(int part, int level) { // 0 for what no home has
    return part < 1 || part > HomeGarden || level < 0 || level > 99 ? 0 : part * 100 + level;
}

struct HomeUpgradeConfig {
    static constexpr std::string_view table = "cfg.homeland.homeupgradeconfig";

    Price cost{};            // of this level
    int houseLevel = 0;      // that it needs
    int wallLevel = 0;       // and of the wall, for a house
    std::string title{};     // what it is called
    std::string effect{};    // what it brings
    std::string image{};     // how it looks
    std::int64_t homeBi = 0; // home coins that a minute in the spring gives

    ZK_FIELDS(cost, houseLevel, wallLevel, title, effect, image, homeBi)
};

// A level of the beast, from 1.
struct HomeBossRipenConfig {
    static constexpr std::string_view table = "cfg.homeland.homebossripenconfig";

    std::uint32_t monsterId = 0; // that it is then
    std::string name{};
    int killExp = 0;   // experience with which it reaches this level
    int bossLevel = 0; // of the garden, that it needs
    std::vector<Reward> rewards{};

    ZK_FIELDS(monsterId, name, killExp, bossLevel, rewards)
};

// What holds for all homes. The table is this one record.
struct HomeSteadConfig {
    struct Feeding {
        Price price{};
        int exp = 0;
        ZK_FIELDS(price, exp)
    };
    static constexpr std::string_view table = "cfg.homeland.homesteadconfig";

    int openLevel = 0; // of the player
    Price unLockCost{};
    int spaTime = 0;           // seconds a day in a spring
    ItemCount comWei{};        // food for the beast
    Feeding moneyWei{};        // gold in place of it
    int callHomeBossCount = 0; // times a day

    // Places in the scene.
    int sceneId = 0;
    MapPos spa{}, water{}, grass{}, boss{}, booze{};

    ZK_FIELDS(openLevel, unLockCost, spaTime, comWei, moneyWei, callHomeBossCount, sceneId, spa, water, grass, boss,
              booze)
};

} // namespace zk
