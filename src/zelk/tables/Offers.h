#pragma once
#include "tables/Values.h"

// What the preferential window and the weekend of red packets offer.
namespace zk {

// What the investment plan pays on a day.
struct InvestConfig {
    static constexpr std::string_view table = "cfg.activity.investconfig";
    static constexpr std::int64_t Price = 888; // gold, for all days
    static constexpr int VipBonus = 10;        // is added to the day where its bonus is claimed

    int vipLevel = 0;             // from which it pays the bonus
    std::vector<Reward> reward{}; // for everybody
    std::vector<Reward> prize{};  // the bonus
    ZK_FIELDS(vipLevel, reward, prize)
};

// And once so many players have bought it.
struct InvestPeopleConfig {
    static constexpr std::string_view table = "cfg.activity.investpeopleconfig";

    std::vector<Reward> reward{};
    ZK_FIELDS(reward)
};

// A rare stone. Nobody knows what is in it before it is appraised.
struct RareStoneConfig {
    static constexpr std::string_view table = "cfg.activity.rarestoneconfig";

    struct Treasure {
        ItemCount item{};
        int weight = 1; // the more, the likelier
        ZK_FIELDS(item, weight)
    };

    std::vector<ItemCount> consume{}; // what it takes to appraise one
    std::string stone{}, title{};     // pictures, empty for those of the plainest
    std::vector<Treasure> treasure{}; // one of these is in it
    ZK_FIELDS(consume, stone, title, treasure)
};

// A slot of the lucky wheel.
struct TurnplateConfig {
    static constexpr std::string_view table = "cfg.activity.turnplateconfig";

    std::vector<Reward> prize{}; // the first one is shown
    int prizeRank = 0;           // 1 to 3 for the first to the third prize, 0 for none
    double prize2 = 0;           // share of the pool that a ranked one pays
    int weight = 1;              // the more, the likelier
    ZK_FIELDS(prize, prizeRank, prize2, weight)
};

// What its points can be exchanged for.
struct TurnplateExchangeConfig {
    static constexpr std::string_view table = "cfg.activity.turnplateexchangeconfig";

    std::vector<Reward> item{};
    int score = 0; // price in points
    int limit = 0; // how often, 0 for any number
    ZK_FIELDS(item, score, limit)
};

// What a red packet can be filled with: lists that the player chooses from, by the item that it is made of.
struct RedPacketConfig {
    static constexpr std::string_view table = "cfg.activity.redpacketconfig";

    std::vector<int> openTimes{};
    std::vector<std::int64_t> virtualMoney{};
    std::vector<std::int64_t> openMoney{};
    std::vector<std::string> detail{}; // what the sender may say
    ZK_FIELDS(openTimes, virtualMoney, openMoney, detail)
};

} // namespace zk
