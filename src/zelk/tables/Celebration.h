#pragma once
#include "tables/Values.h"

#include <algorithm>

// The games of celebrations.
namespace zk {

// A game of cards. The key is that of its activity's row, or what the server tells.
struct SecretCardConfig {
    static constexpr std::string_view table = "cfg.festivalactivity.ossecretcardconfig";

    struct Other {
        std::int64_t freshMoney = 0;           // gold for other prizes
        std::vector<std::int64_t> costMoney{}; // gold for the first card, the second, …; from the last on it stays
        std::map<int, int> timesPrize{};       // cards that multiply a prize, and how often
        ZK_FIELDS(freshMoney, costMoney, timesPrize)
    };

    Other secretCardOther{};
    std::map<int, std::vector<Reward>> secretCardPrize{}; // by card: one for everybody, or one for each career
    std::vector<int> secretCardHigh{};                    // rare cards
    std::vector<int> secretCardFinal{};                   // and treasures

    ZK_FIELDS(secretCardOther, secretCardPrize, secretCardHigh, secretCardFinal)

    const Reward* prizeOf(int card, int career) const { // nothing for a card without one
        auto found = secretCardPrize.find(card);
        if (found == secretCardPrize.end() || found->second.empty()) return nullptr;
        std::size_t place = found->second.size() > 1 ? std::size_t(std::max(1, career)) - 1 : 0;
        return place < found->second.size() ? &found->second[place] : nullptr;
    }
    std::int64_t priceAfter(int opened) const { // of the next card, 0 without a price
        const auto& prices = secretCardOther.costMoney;
        return prices.empty() ? 0 : prices[std::min(std::size_t(std::max(0, opened)), prices.size() - 1)];
    }
};

// What the other games and shops of a celebration go by. The key is that of the activity's row; which fields count
// depends on its kind.
struct CelebrationConfig {
    static constexpr std::string_view table = "cfg.festivalactivity.celebrationconfig";

    struct Tortoise { // where it comes out
        int sceneId = 0;
        MapPos pos{};
        ZK_FIELDS(sceneId, pos)
    };
    struct SecretShop {
        std::int64_t costMoney = 0; // gold for other goods
        ZK_FIELDS(costMoney)
    };
    struct Cell { // of the lucky board, with one of these
        Prize prize{};
        int times = 0; // multiplies the next prize
        int grid = 0;  // so many cells on, below 0 back
        ZK_FIELDS(prize, times, grid)
    };
    struct Step {
        int times = 0; // steps walked
        Prize prize{};
        ZK_FIELDS(times, prize)
    };
    struct Board {
        std::vector<Step> extraPirze{};
        ZK_FIELDS(extraPirze)
    };
    static constexpr int LeastStage = 6; // of the growth shops: lower ones get its goods, too

    Tortoise tortoiseOther{};
    SecretShop secretShopPrize{};
    std::vector<Cell> luckyRichManPrize{}; // the ring
    Board luckyRichManOther{};
    std::map<int, std::map<int, int>> growthShopPrize{}; // by stage: mall entries, and how many he may buy, below 0 any
    std::map<int, std::string> growthShopOther{};        // and the title above them

    ZK_FIELDS(tortoiseOther, secretShopPrize, luckyRichManPrize, luckyRichManOther, growthShopPrize, growthShopOther)
};

} // namespace zk
