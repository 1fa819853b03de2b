#pragma once
#include "base/Numbers.h"
#include "tables/Values.h"

#include <algorithm>

// What players get for coming back: signing in, login days, time online, blessings, achievements.
namespace zk {

// What the n-th sign-in of a month brings. The key is n.
struct SignInConfig {
    static constexpr std::string_view table = "cfg.gift.signinconfig";

    int rate = 1;                              // times that, from
    int vipLevel = 0;                          // this VIP level on
    std::vector<std::vector<Reward>> awards{}; // by career, or one list for all; of several awards one is drawn

    ZK_FIELDS(rate, vipLevel, awards)
};

// A chest for sign-ins of a month. The key is how many it takes.
struct SignChestConfig {
    static constexpr std::string_view table = "cfg.gift.signchestconfig";

    std::string chestres{}; // its picture
    std::string dayres{};   // and that of the number below it
    std::vector<Reward> awards{};

    ZK_FIELDS(chestres, dayres, awards)
};

// What a rating in the phone's store brings, once.
struct GiftFiveStarConfig {
    static constexpr std::string_view table = "cfg.gift.giftfivestarconfig";

    std::vector<Reward> rewards{};
    ZK_FIELDS(rewards)
};

// The gift for a login day. The key is the day, 1 to 7. It is shown by the first of its movie, figure and picture that
// there is; each may name one for every career, parted by commas.
struct GiftLoginConfig {
    static constexpr std::string_view table = "cfg.gift.giftloginconfig";

    std::string show_name{}; // in two parts, with a comma between them
    std::string animation{}, spine{}, image{};
    std::vector<Prize> giftValue{};                     // for all careers
    std::map<ItemId, std::vector<ItemAttr>> propList{}; // equipment for all careers, with its best attributes
    int vipLevel = 0;                                   // that is recommended to who has claimed it

    ZK_FIELDS(show_name, animation, spine, image, giftValue, propList, vipLevel)
};

// A draw for time online. They stand in the order of their minutes.
struct OnlineAwardConfig {
    static constexpr std::string_view table = "cfg.gift.onlineawardconfig";

    int key = 0;                 // minutes online on a day that it takes
    std::vector<Reward> award{}; // four, of which it brings one

    ZK_FIELDS(key, award)
};

// Blessings. One row, 1. The lists go by the number of the blessing on that day.
struct GoldToTaelConfig {
    static constexpr std::string_view table = "cfg.goldtotael.goldtotaelconfig";

    std::vector<int> taelPromote{}; // percent more
    std::vector<int> expPromote{};
    int interval = 0; // minutes until one for coins is free again

    ZK_FIELDS(taelPromote, expPromote, interval)

    // With the bonus of that blessing; past its end a list goes on as it ends.
    static std::int64_t promoted(std::int64_t amount, const std::vector<int>& bonus, int number) {
        if (bonus.empty()) return amount;
        int percent = bonus[std::size_t(std::clamp<std::int64_t>(number, 1, std::ssize(bonus))) - 1];
        return addClamped(mulClamped(amount, 100 + percent), 99) / 100;
    }
};

// What a blessing costs in gold. The key is its number on that day; further ones cost as much as the last.
struct GoldToTaelCostConfig {
    static constexpr std::string_view table = "cfg.goldtotael.goldtotaelcostconfig";

    std::int64_t goldOfTael = 0, goldOfExp = 0;

    ZK_FIELDS(goldOfTael, goldOfExp)
};

// What it brings without a bonus. The key is the player level from which it does.
struct GoldToTaelGetConfig {
    static constexpr std::string_view table = "cfg.goldtotael.goldtotaelgetconfig";

    std::int64_t tael = 0;
    int expPer = 0; // percent of the experience that his level takes

    ZK_FIELDS(tael, expPer)
};

struct AchievementConfig {
    static constexpr std::string_view table = "cfg.achievement.achievementconfig";

    std::string title{};
    std::string describe{}; // with %s for the number that it takes, but in the overview
    std::int64_t finishCondition = 1;
    int point = 0;               // achievement points that it is worth
    std::vector<Reward> prize{}; // three at most
    int link = 0;                // to where it is earned
    int showType = 1;            // category, 1 the overview
    int sort_index = 1;          // and the group in it
    std::string deed{};          // what the server counts for it

    ZK_FIELDS(title, describe, finishCondition, point, prize, link, showType, sort_index, deed)
};

// A category of achievements. The keys have no gap and begin with 1, the overview.
struct AchievementTypeConfig {
    static constexpr std::string_view table = "cfg.achievement.achievementtypeconfig";

    std::string name{};
    std::vector<std::string> groups{};

    ZK_FIELDS(name, groups)
};

} // namespace zk
