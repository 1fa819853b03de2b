#pragma once
#include "tables/Values.h"

namespace zk {

enum class VipPrerogationType {
    ExpCopyExtraTimes = 1, // runs of the experience copies
    EscortExtraTimes = 2,
    OfflineExtraHours = 3,
    BossExtraTimes = 4,
};

// A VIP level. The key is the level.
struct VipConfig {
    static constexpr std::string_view table = "cfg.vip.vipconfig";

    std::int64_t vipExp = 0;          // recharge total that reaches it
    std::vector<int> buffList{};      // buffs, of which the last one shows
    std::map<int, int> prerogation{}; // how much of each VipPrerogationType it grants
    std::vector<Reward> reward{};     // gift for reaching it

    ZK_FIELDS(vipExp, buffList, prerogation, reward)
};

// A card that raises the VIP level at once.
struct VipCardConfig {
    static constexpr std::string_view table = "cfg.vip.vipcardconfig";

    ItemId itemId = 0;
    Price cost{};
    int toVip = 0;
    std::string vipTitleImg{};
    std::string vipDescText{}; // rich text
    std::string ruleDesc{};

    ZK_FIELDS(itemId, cost, toVip, vipTitleImg, vipDescText, ruleDesc)
};

// Gold that is sold for money. In the order of the rows.
struct RechargeConfig {
    static constexpr std::string_view table = "cfg.vip.rechargeconfig";

    struct Limit {
        std::int64_t low = 0, high = 0;
        ZK_FIELDS(low, high)
    };

    int index = 0;              // the product, as the phone's payment knows it
    int money = 0;              // its price
    std::string rechargeDesc{}; // its name there
    Limit maneyLimit{};         // offered first to players who have recharged so much, the upper end not included
    int buyGold = 10;
    int giftGold = 10; // on top
    // Offers elsewhere that are shown with it.
    std::vector<std::string> desc{};
    std::vector<int> linkId{};
    std::vector<std::string> icon{}; // pictures of main2plist

    ZK_FIELDS(index, money, rechargeDesc, maneyLimit, buyGold, giftGold, desc, linkId, icon)
};

} // namespace zk
