#pragma once
#include "tables/Values.h"

#include <utility>

// Gifts and packs for players who recharge.
namespace zk {

struct ShowPicture {
    std::string id{};
    float x = 0, y = 0, scale = 1;
    ZK_FIELDS(id, x, y, scale)
};

struct ShowMovie {
    std::uint32_t id = 0;
    float x = 0, y = 0, scale = 1;
    ZK_FIELDS(id, x, y, scale)
};

// What stands on one side of a gift's page. Places count from the middle of the side's ground.
struct AwardShow {
    ShowPicture img{};
    std::map<int, std::uint32_t> role{}; // what the player's figure wears, by career
    std::map<int, ShowMovie> movie{};    // by career, or under 0 for all
    std::string itemDesc{};              // a picture of words
    ShowPicture descImg{};
    ZK_FIELDS(img, role, movie, itemDesc, descImg)
};

// A gift for recharging. The key is the gift, 1 to 3, and 10 more for an offer of the day.
struct FirstRechargeConfig {
    static constexpr std::string_view table = "cfg.vip.firstrechargeconfig";

    std::int64_t limit = 0; // gold to recharge
    std::vector<Prize> awards{};
    std::map<ItemId, std::vector<ItemAttr>> propList{}; // what the pieces of equipment among them come with
    std::vector<AwardShow> show{};                      // on the left and the right side

    ZK_FIELDS(limit, awards, propList, show)
};

// A reward for recharging on so many days. The key is the number that it is claimed by.
struct ContiRechargeConfig {
    static constexpr std::string_view table = "cfg.vip.contirechargeconfig";

    int day = 0;
    std::int64_t gold = 0; // on each of them
    std::vector<Reward> reward{};

    ZK_FIELDS(day, gold, reward)
};

// A pack that is sold for gold for a limited time. The key is the pack.
struct CostRebateConfig {
    static constexpr std::string_view table = "cfg.vip.costrebateconfig";

    struct Show {
        int type = 1;      // 1 a picture, 2 an animation
        std::string res{}; // the picture
        std::uint32_t movie = 0;
        std::map<int, std::uint32_t> role{}; // in place of the animation: what the player's figure wears, by career
        float x = 0, y = 0, scale = 1;
        bool move = false; // up and down
        int direction = 1;
        ZK_FIELDS(type, res, movie, role, x, y, scale, move, direction)
    };

    std::string name{};
    std::string adImage{};   // of its button
    std::string infoImage{}; // what it brings, as a picture
    Show showInfo{};
    std::vector<Prize> showAwards{};
    std::int64_t costLimit = 0; // its price in gold

    ZK_FIELDS(name, adImage, infoImage, showInfo, showAwards, costLimit)
};

} // namespace zk
