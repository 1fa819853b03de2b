#pragma once
#include "tables/Values.h"

// What the screens of the great contests show and reckon with.
namespace zk {

// A war zone of the championship, by its battleId.
struct CrossPvpBattleConfig {
    static constexpr std::string_view table = "cfg.copy.crosspvpbattleconfig";

    std::string battleName{};
    int minLevel = 0;
    int maxLevel = 0;
    ItemId itemId = 0; // for signing up
    int itemCount = 0;
    std::vector<Reward> areaChampionList{}; // for its champion

    ZK_FIELDS(battleName, minLevel, maxLevel, itemId, itemCount, areaChampionList)
};

// A round of the championship, from 1.
struct CrossPvpRoundConfig {
    static constexpr std::string_view table = "cfg.copy.crosspvproundconfig";

    int playerCount = 0;                           // who are left
    std::int64_t moneyCount = 0;                   // gold that a lost life costs before it
    int readyTime = 0;                             // seconds before the duels
    std::vector<int> bet{};                        // amounts that can be bet, in bound gold
    std::vector<int> betWin{};                     // what each brings when it is won
    std::vector<int> betLose{};                    // and when it is lost
    std::map<int, std::vector<Reward>> winAward{}; // by war zone
    std::map<int, std::vector<Reward>> loseAward{};

    ZK_FIELDS(playerCount, moneyCount, readyTime, bet, betWin, betLose, winAward, loseAward)
};

// What is reached in the season of a battle. The first grade counts from 0 and has no prize.
struct SeasonGrade {
    int score = 0; // from which it counts
    std::string name{};
    std::string nameColor{};
    std::string icon1{}; // large
    std::string icon2{}; // small
    std::string nameImg{};
    std::vector<Reward> awards{};

    ZK_FIELDS(score, name, nameColor, icon1, icon2, nameImg, awards)
};

// A segment of the peak battle's season, from 1.
struct PeakSegmentConfig : SeasonGrade {
    static constexpr std::string_view table = "cfg.copy.peaksegmentconfig";
};

// What the merchant in the peak battle sells for resources, by the goods' own key.
struct Cross3v3ShopConfig {
    static constexpr std::string_view table = "cfg.copy.cross3v3shopconfig";

    int camp = 0; // that may buy it, 0 for both
    std::int64_t price = 0;
    std::string name{};
    int count = 0;               // for each player in a battle
    std::string icon{};          // picture
    std::vector<Reward> award{}; // what it brings
    int buffId = 0;              // or the buff

    ZK_FIELDS(camp, price, name, count, icon, award, buffId)
};

// What the siege between the guilds of a server brings. The table is this one record.
struct LocalSiegeConfig {
    static constexpr std::string_view table = "cfg.copy.localsiegeconfig";

    std::vector<Reward> allAwardsShow{}, kingPowerShow{}, supportAwards{};
    // Of the royal city (s) and the others (w), for the leader and the members; last for who holds none.
    std::vector<std::vector<Reward>> sKingAwardsShow{}, sMemberAwardsShow{}, wKingAwardsShow{}, wMemberAwardsShow{};
    std::vector<std::vector<Reward>> noCityAwardsShow{};
    std::vector<int> serialBuff{}; // of who holds the royal city, by the number of his victories in a row, from 1

    ZK_FIELDS(allAwardsShow, kingPowerShow, supportAwards, sKingAwardsShow, sMemberAwardsShow, wKingAwardsShow,
              wMemberAwardsShow, noCityAwardsShow, serialBuff)
};

// And that between servers. The table is this one record.
struct CrossSiegeConfig {
    struct Lot { // of a round's auction
        std::vector<Reward> items{};
        std::int64_t basePrice = 0;  // in gold; so is the next
        std::int64_t addonPrice = 0; // the smallest raise
        int needed = 0;              // who has won it so often keeps it for good
        std::uint32_t movie = 0;     // that shows it
        float scale = 1;
        float x = 0;
        float y = 0;
        ZK_FIELDS(items, basePrice, addonPrice, needed, movie, scale, x, y)
    };
    struct Addition { // that the system makes to a bid from that price on
        std::int64_t price = 0;
        std::int64_t add = 0;
        ZK_FIELDS(price, add)
    };
    static constexpr std::string_view table = "cfg.copy.crosssiegeconfig";

    std::vector<Reward> allAwardsShow{}, encoAwards{};
    std::vector<std::vector<Reward>> wangAwardsShow{}, weiAwardsShow{}; // for the leader, then for the members
    std::vector<Reward> joinAwards{};
    std::vector<Lot> aucItems{}; // by round
    std::vector<Addition> aucSysAdd{};

    ZK_FIELDS(allAwardsShow, encoAwards, wangAwardsShow, weiAwardsShow, joinAwards, aucItems, aucSysAdd)
};

// A grade of the season of that siege, from 1.
struct CrossSiegeGradeConfig : SeasonGrade {
    static constexpr std::string_view table = "cfg.copy.crosssiegegradeconfig";
};

} // namespace zk
