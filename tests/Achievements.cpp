/*
 * Plays the achievement screen and its banners against the practice server, and checks a rule of
 * the achievement table itself. The tests look rows up by title, change the player on the server
 * side and then let time pass, so that the client can follow. A banner is either opened directly
 * with an id or comes by itself once a level or a power is reached, and a tap on it leads to the
 * list.
 */
#include "core/Tables.h"
#include "loaddata/Achievement.h"
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "state/activity/AchievementManager.h"
#include "support/PlayerTest.h"
#include "tables/Growth.h"

#include <algorithm>

namespace zk {
namespace {

class Achievements : public PlayerTest {
protected:
    void SetUp() override { startsWith({"Achievements", "Bag"}); }
    // Walks the table until a title fits. An unknown title gives 0, so a renamed row shows up as a
    // failed expectation further on and not here.
    static int idOf(std::string_view title) {
        for (const auto& [id, cfg] : require<AchievementConfig>())
            if (cfg.title == title) return int(id.number);
        return 0;
    }
};

TEST_F(Achievements, AreFoundByCategoryAndClaimed) {
    enterMainScreen();
    open("Achievement");
    wait(1);
    EXPECT_TRUE(sees("总成就点数："));
    EXPECT_TRUE(sees("未达成"));
    shot("achievements");
    tap("战斗");
    wait(.3);
    EXPECT_TRUE(sees("总成就点数：")) << "the page stays until a group is chosen";
    tap("斩妖(0/4)");
    wait(.5);
    EXPECT_FALSE(sees("总成就点数："));
    EXPECT_TRUE(sees("小试牛刀"));
    shot("achievements-group");
    tap("成长");
    wait(.3);
    tap("等级(");
    wait(.5);
    int claimable = idOf("一代宗师");
    ASSERT_EQ(the<AchievementManager>().getAchievementData(claimable).state, AchievementState::kFinished);
    EXPECT_TRUE(the<AchievementManager>().isCanGetWithSubType(2, 1));
    shot("achievements-claim");
    std::int64_t stones = server().player()->itemCount(0x20030001);
    // Two prizes are open, so the second tap has to count one button fewer. The mark of the group
    // must be out afterwards, which proves that neither was left.
    for (int left = 2; left > 0; --left) { // the others move up only with the next opening
        tap("领取", left);
        wait(.3);
    }
    EXPECT_GT(server().player()->itemCount(0x20030001), stones);
    EXPECT_FALSE(the<AchievementManager>().isCanGetWithSubType(2, 1));
    EXPECT_TRUE(sees("已领取"));
    EXPECT_TRUE(sees("超凡入圣")) << "he is still on his way to it";
    tap("前往");
    wait(.5);
    EXPECT_FALSE(isOpen("Achievement"));
    EXPECT_TRUE(isOpen("DailyActivity"));
    close("DailyActivity");
    open(AchievementData{idOf("高朋满座")});
    wait(.5);
    tap("前往");
    EXPECT_TRUE(isOpen("FriendAddNew")) << "that is where he finds friends";
}

// Two at once: their banners come one after the other, and a tap leads to where the achievement stands.
TEST_F(Achievements, EachIsAnnouncedAsItIsReached) {
    enterMainScreen();
    // Level and power each reach an achievement at the same moment. The second banner gets 8
    // seconds, as it waits for the first to go.
    server().player()->setProp(RoleProp::level, 100);
    server().player()->setProp(RoleProp::power, 3'000'000);
    ASSERT_TRUE(comes([&] { return isOpen("AchievementTips"); }, 4));
    wait(.5);
    EXPECT_TRUE(sees("超凡入圣"));
    shot("achievement-banner");
    ASSERT_TRUE(comes([&] { return sees("天下无敌"); }, 8));
    wait(.5);
    tap("天下无敌");
    wait(1);
    EXPECT_FALSE(isOpen("AchievementTips"));
    ASSERT_TRUE(isOpen("Achievement"));
    EXPECT_TRUE(sees("战力达到"));
    close("Achievement");
    wait(6);
    EXPECT_FALSE(isOpen("AchievementTips"));
}

TEST_F(Achievements, TheBannerLeadsThroughTheOpenScreenToo) {
    enterMainScreen();
    open("Achievement");
    for (std::string_view title : {"小试牛刀", "高朋满座", "初露锋芒"}) {
        open(AchievementTipsData{idOf(title)});
        wait(.5);
        tap(title);
        wait(.5);
        EXPECT_TRUE(sees(title)) << "in the list";
    }
    EXPECT_TRUE(sees("总成就点数："));
}

TEST_F(Achievements, TheBannerNeedsOneThatThereIs) {
    enterGame();
    open(AchievementTipsData{});
    EXPECT_FALSE(isOpen("AchievementTips"));
    open(AchievementTipsData{99});
    EXPECT_FALSE(isOpen("AchievementTips"));
}

TEST_F(Achievements, AskForNoMoreThanThereIs) {
    int points = 0, most = 0;
    for (const auto& [id, cfg] : require<AchievementConfig>()) {
        // Sums what all rows give while looking for the highest goal counted in points. If the
        // rows gave 60 together, a goal of 70 could not be reached.
        points += cfg.point;
        if (cfg.deed == "points") most = std::max(most, int(cfg.finishCondition));
    }
    EXPECT_LE(most, points);
}

TEST_F(Achievements, CountTheStepsThatAMountShows) {
    enterMainScreen();
    // A reference into the server's own record, so the changes below need no message. One level
    // above GrowthLevelsInStep begins the second step, and that finishes the goal.
    auto& systems = server().player()->data<GCGrowthSystemRsp>().growthDataList;
    auto state = [] { return the<AchievementManager>().getAchievementData(idOf("风驰电掣")).state; };
    systems = {{.type = 1, .level = GrowthLevelsInStep}};
    wait(2);
    EXPECT_EQ(state(), AchievementState::kUnfinished) << "ten stars of the first step";
    systems[0].level++;
    EXPECT_TRUE(comes([&] { return state() == AchievementState::kFinished; }, 3));
}

} // namespace
} // namespace zk
