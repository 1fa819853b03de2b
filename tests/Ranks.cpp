/*
 * Plays the ranking and guidance windows as a player does: a test opens a window, taps texts,
 * pushes server messages into the client and reads the screen. The fixture has entered the game
 * before a test body runs, so the rows of RankManager can be compared with what is shown. Waits
 * stand between a step and its check, because the rows and the scrolling come over time.
 */
#include "loaddata/Promote.h"
#include "loaddata/Rank.h"
#include "protocol/RoleProp.h"
#include "state/activity/RankManager.h"
#include "state/player/PromoteManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Ranks : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Growth"});
        enterGame();
    }
    // Bound while the fixture is constructed, thus before SetUp() enters the game; only the
    // reference is taken that early, and the rows are read later in the tests.
    RankManager& ranks = the<RankManager>();
};

TEST_F(Ranks, ShowTheBestAndThePlayersOwnPlace) {
    open("Rank");
    waitFor("当前排名");
    wait(1);
    const RankRow first = ranks.getRankingData(RankType::powerType)[0];
    EXPECT_TRUE(sees(first.roleName));
    tap("我的排名");
    wait(.3);
    std::string own = the<RoleManager>().getHumanData()->getRoleName();
    EXPECT_TRUE(sees(own));
    shot("rank-own");
    tap(own, 2); // beside its name under the figure
    EXPECT_TRUE(sees("查看资料"));
    shot("rank-menu");
    EXPECT_FALSE(sees("加为好友"));
    tapAt({640, 20});
    tap("返回榜单");
    wait(.5);
    tap(ranks.getRankingData(RankType::powerType)[1].roleName);
    EXPECT_FALSE(sees("加为好友")) << "the first tap chooses";
    tap(ranks.getRankingData(RankType::powerType)[1].roleName, 2);
    tap("加为好友");
    wait(.2);
    EXPECT_TRUE(isOpen("Rank"));
}

TEST_F(Ranks, LeadToAnyOfThem) {
    open(RankData{.rankType = RankType::mountType});
    wait(1);
    EXPECT_TRUE(sees("阶"));
    shot("rank-mounts");
    close("Rank");
    open(RankData{.rankType = RankType::gangType});
    wait(1);
    shot("rank-guilds");
    EXPECT_TRUE(sees("--"));
    // The guild is told first and its ranking second: 1003 is the second row, so the place becomes
    // known and "--" goes.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::gangId, 1003}}});
    push(GCGetGangRankingInfRsp{{{"1002", "甲"}, {"1003", "乙"}}});
    EXPECT_FALSE(sees("--")) << "his guild's place is his own";
    tap("我的排名");
    wait(.3);
    EXPECT_TRUE(sees("乙"));
    close("Rank");
    open(RankData{.rankType = RankType::popularityType});
    wait(1);
    shot("rank-fame");
    close("Rank");
    open(RankData{.rankType = RankType::offlineEfficientType});
    wait(1);
    EXPECT_FALSE(sees("--")) << "he gains something while he is away, too";
}

TEST_F(Ranks, TellWhenTheyOpen) {
    push(GCUpdataFuncRsp{{{.id = 68, .state = 0}}});
    open("Rank");
    wait(1);
    tap("坐骑");
    EXPECT_TRUE(sees("级开启"));
    EXPECT_TRUE(sees("战斗力")) << "it stays where it was";
}

TEST_F(Ranks, ShowWhatBelongsToPetsAndChildren) {
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 100}}});
    for (RankType type :
         {RankType::pet_magicWpType, RankType::pet_mountType, RankType::pet_wingType, RankType::kidType}) {
        open(RankData{.rankType = type});
        waitFor("当前排名");
        wait(1);
        const RankRow first = ranks.getRankingData(type).at(0);
        EXPECT_TRUE(sees(first.roleName));
        shot("rank-" + std::to_string(int(type)));
        close("Rank");
    }
}

TEST_F(Ranks, GuidanceGradesThePlayer) {
    // The bounds belong to the lower grade. With a usual power of 10000, 10100 earns S while
    // exactly 10000 earns A, so 1.01 and 1. together hold the edge between them.
    for (auto [power, grade] : {std::pair(1.01, "S"), {1., "A"}, {.9, "B"}, {.8, "C"}, {.7, "D"}, {.5, "E"}}) {
        std::int64_t usual = the<PromoteManager>().getRecomPower(the<RoleManager>().getLevel());
        // The cast cuts the fraction off, so the factor 1. gives precisely the recommended power.
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::power, std::int64_t(double(usual) * power)}}});
        open("Promote");
        wait(.1);
        EXPECT_TRUE(sees(grade)) << power;
        close("Promote");
    }
}

TEST_F(Ranks, GuidanceLeadsWhereThePlayerCanGrow) {
    standIn({"Shop"});
    open(PromoteData{.openPage = 5});
    wait(.2);
    tap("获取途径");
    wait(.2);
    shot("promote-items");
    EXPECT_TRUE(sees("收起"));
    tap("收起");
    EXPECT_FALSE(sees("收起"));
    tap("前往");
    EXPECT_TRUE(isOpen("Shop"));
    EXPECT_FALSE(isOpen("Promote"));
    // 前往 has closed the guidance, so the other page needs a new opening.
    open(PromoteData{.openPage = 2});
    wait(.3);
    shot("promote-exp");
}

} // namespace
} // namespace zk
