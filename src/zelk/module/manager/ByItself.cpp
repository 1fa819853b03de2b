#include "module/manager/ByItself.h"

#include <algorithm>

namespace zk {

ByItself comesAs(std::string_view screen) {
    using enum ByItself;
    struct Entry {
        std::string_view screen;
        ByItself kind;
    };
    static constexpr Entry All[] = {{"OriginGet", Moment},
                                    {"ChildBirthEffect", Moment},

                                    {"GangInvite", Question},
                                    {"PopFriendSelect", Question},

                                    {"AchievementTips", News},
                                    {"CopyPopTips", News},
                                    {"FriendFlower", News},
                                    {"ItemRareTips", News},
                                    {"ItemVanishTips", News},
                                    {"TreeActivity", News},

                                    {"AdTips", Greeting},
                                    {"Announce", Greeting},
                                    {"InvestTips", Greeting},
                                    {"LoginGift", Greeting},
                                    {"LuckyCardEnter", Greeting},
                                    {"OfflineAccounts", Greeting},
                                    {"ServerBattleHonour", Greeting},
                                    {"UpgrateRemind", Greeting},

                                    {"ItemHint", Hint},
                                    {"ItemQuickUse", Hint},
                                    {"TipsGrowUp", Hint},

                                    {"CopyActivityPop", Card},
                                    {"CopyContiPopTips", Card}};
    auto found = std::ranges::find(All, screen, &Entry::screen);
    return found == std::end(All) ? No : found->kind;
}

} // namespace zk
