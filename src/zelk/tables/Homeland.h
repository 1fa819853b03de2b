#pragma once
#include "tables/Values.h"

// Homes of the players, and banquets.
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
    int wallLevel = 0;       // and of the other parts, for a house
    int gardenLevel = 0;     // so here
    int spaLevel = 0;        // and here
    std::string title{};     // what it is called
    std::string effect{};    // what it brings
    std::string image{};     // how it looks from here on, where that changes
    std::int64_t homeBi = 0; // home coins that a minute in the spring gives

    ZK_FIELDS(cost, houseLevel, wallLevel, gardenLevel, spaLevel, title, effect, image, homeBi)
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

// A look that the house, the wall or the guard beast can wear. The key is its skinType.
struct HomeSkinConfig {
    static constexpr std::string_view table = "cfg.homeland.homeskinconfig";

    int setType = 0; // 1 the house, 2 the wall, 3 the guard beast
    int level = 0;   // of that building, with which it comes; 0 for one that is bought
    std::string name{};
    std::string mapImg{};     // its picture
    std::uint32_t figure = 0; // of a guard beast
    ItemId itemId = 0;        // that gives it
    int shopId = 0;           // goods that sell it

    ZK_FIELDS(setType, level, name, mapImg, figure, itemId, shopId)
};

// Who talks to the player, and what he offers. The key is a HomelandManager::NpcTalkType.
struct HomeNpcTalkConfig {
    struct Link {
        std::string linkStr{}; // rich text with one link, whose target is its label
        std::string icon{};
        ZK_FIELDS(linkStr, icon)
    };
    static constexpr std::string_view table = "cfg.homeland.homenpctalkconfig";

    std::string headImage{};
    std::string name{};
    std::string word{};
    std::vector<Link> linkList{};

    ZK_FIELDS(headImage, name, word, linkList)
};

// What a kind of record tells, with marks for its texts. The key is its logId.
struct HomeLogConfig {
    static constexpr std::string_view table = "cfg.homeland.homelogconfig";

    std::string show{};
    ZK_FIELDS(show)
};

// What grows from a seed. The key is its item.
struct HomeSeedConfig {
    static constexpr std::string_view table = "cfg.homeland.homeseedconfig";

    int minutes = 0; // until it is ripe; half of what is left once it is watered
    std::vector<Reward> rewards{};
    ZK_FIELDS(minutes, rewards)
};

// What stands about in a home of such a house, to look at.
struct HomeSceneryConfig {
    static constexpr std::string_view table = "cfg.homeland.homesceneryconfig";

    int level = 0; // of the house, from which it stands there
    std::string picture{};
    MapPos pos{};
    ZK_FIELDS(level, picture, pos)
};

// A grade of banquets, from 1 to 4.
struct BoozeGrade {
    int key = 0;
    std::string name{};
    std::string desc{};                  // usual theme
    int tableNum = 0;                    // tables
    int containNum = 0;                  // guests at each
    Price costMoney{};                   // gold or bound gold
    std::vector<std::string> bookTime{}; // times of day; at home minutes until it starts
    Prize reserveReward{};               // for booking it
    std::vector<Prize> partakeReward{};  // for each guest
    Prize doneReward{};                  // for the host, for each guest that he had
    MapPos venue{};                      // in the city

    ZK_FIELDS(key, name, desc, tableNum, containNum, costMoney, bookTime, reserveReward, partakeReward, doneReward,
              venue)
};
struct BoozeConfig : BoozeGrade {
    static constexpr std::string_view table = "cfg.booze.boozeconfig";
};
struct HomeBoozeConfig : BoozeGrade {
    static constexpr std::string_view table = "cfg.homeland.homeboozeconfig";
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
    int spaTime = 0;            // seconds a day in a spring
    ItemCount comWei{};         // food for the beast
    int comExp = 0;             // that it gives
    Feeding moneyWei{};         // gold in place of it
    int callHomeBossCount = 0;  // times a day
    int closeTime = 0;          // seconds for which a new home can be closed
    std::int64_t ripenCost = 0; // gold for which a bed is ripe at once

    // What the tree gathers in a minute at each of its levels, and for how long.
    std::int64_t treeTael = 0, treeExp = 0;
    int treeMinutes = 0;

    // Places in the scene.
    int sceneId = 0;
    MapPos entrance{}, house{}, steward{}, guard{}, tree{}, spa{}, water{}, grass{}, boss{}, garden{}, booze{};
    std::vector<MapPos> beds{}, tables{};

    ZK_FIELDS(openLevel, unLockCost, spaTime, comWei, comExp, moneyWei, callHomeBossCount, closeTime, treeTael, treeExp,
              treeMinutes, ripenCost, sceneId, entrance, house, steward, guard, tree, spa, water, grass, boss, garden,
              booze, beds, tables)
};

} // namespace zk
