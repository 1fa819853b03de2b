#include "loaddata/Arena.h"
#include "loaddata/Copy.h"
#include "practice/Fight.h"
#include "protocol/Copy.h"
#include "protocol/GuildContest.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The panels beside the fights of guilds and servers for a general, a castle, a tower, and cities.
class SiegePanels : public PlayerTest {
protected:
    void go(int sceneId, int copyId = 0) {
        enterMainScreen();
        push(GCCopyActivityStateNotify{.copyList = {{Contest, 1000}}});
        practiceEnterScene(*server().player(), sceneId, copyId ? copyId : sceneId);
        wait(1);
        EXPECT_EQ(the<RoleManager>().getSceneId(), sceneId);
    }
    PracticeFight& fight() { return server().player()->data<PracticeFight>(); }
    void endFight() {
        fight().secondsLeft = 1;
        wait(1.5);
    }
    static constexpr int Contest = 5001, Castle = 10001;
};

// ---- a divine general

TEST_F(SiegePanels, TheContestIsFoughtToItsResultAndLeadsBack) {
    go(Contest);
    EXPECT_TRUE(sees("归属仙盟"));
    shot("contest-panel");
    the<HangupManager>().setHangup(true);
    for (int i = 0; i < 60 && fight().fighters[0].score < 20; ++i) wait(1);
    wait(3);
    the<HangupManager>().setHangup(false);
    EXPECT_TRUE(sees(std::to_string(fight().fighters[0].score)));
    endFight();
    ASSERT_TRUE(isOpen(CopyOverData::key));
    wait(1);
    shot("contest-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

TEST_F(SiegePanels, TheContestsWindowsTellWhatIsAskedFor) {
    go(Contest);
    tap("伤害排名");
    wait(.5);
    EXPECT_TRUE(sees("仙盟伤害："));
    shot("contest-hurts");
    tap("伤害排名奖励");
    wait(.5);
    EXPECT_TRUE(sees("按仙盟对BOSS造成的伤害排名发放奖励"));
    shot("contest-rules");
    push(GCAskPlayerPointListRsp{.playerPointList = {{"1", "甲", 9}}, .myPointRank = 3, .myPoint = 4});
    wait(.5);
    EXPECT_TRUE(sees("当前排名：3"));
    EXPECT_FALSE(sees("仙盟伤害："));
    push(GCAskPlayerPointListRsp{.playerPointList = {{"1", "甲", 9}}, .myPointRank = 7, .myPoint = 4});
    EXPECT_FALSE(sees("当前排名：7")) << "a second answer changes nothing";
    push(GCSiegeBuffInfoRsp{.buffId = 77, .count = 3});
    EXPECT_TRUE(sees("当前排名：3"));
    push(GCSiegeBuffInfoRsp{.buffId = 120002, .count = 3, .res = 40});
    wait(.5);
    EXPECT_TRUE(sees("防御提升15%（每层5%）"));
    shot("contest-buff");
    tap("点击");
    EXPECT_FALSE(sees("每层5%"));
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
}

TEST_F(SiegePanels, TheContestsScoreLeadsToTheNextPrize) {
    standIn({CopyOverData::key});
    go(Contest);
    push(GCSiegeDataBrodcast{50});
    EXPECT_TRUE(sees("达到150积分"));
    push(GCSiegeDataBrodcast{9999});
    EXPECT_TRUE(sees("达到600积分"));
    push(GCSiegeBossHpRateRsp{.hpRate = .4567});
    EXPECT_TRUE(sees("45.7%"));
    EXPECT_TRUE(sees("无"));
    auto side = [this](int camp, std::string_view word) {
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::camp, camp}}});
        EXPECT_TRUE(sees(word)) << camp;
    };
    side(10001, "守"), side(10002, "攻"), side(7, "攻");
    push(GCSiegeResultNotify{.winGangName = "云天盟", .myPoint = 50, .awards = {{0x20030001, 1, 1}}});
    EXPECT_EQ(openedWith<CopyOverData>().itemList.size(), 1u) << "only steps below the score";
    close(CopyOverData::key);
    push(GCSiegeResultNotify{.myPoint = 51, .awards = {{0x20030001, 1, 1}}});
    ASSERT_EQ(openedWith<CopyOverData>().itemList.size(), 2u);
    EXPECT_EQ(openedWith<CopyOverData>().itemList[0].count, 3);
}

// ---- a castle

TEST_F(SiegePanels, TheCastlesGateFallsAndStandsAgain) {
    go(Castle);
    EXPECT_FALSE(the<WorldManager>().getObj("10001_GateWay_1"));
    push(GCGetSiegeInfoRsp{.gateFlag = false});
    wait(.2);
    EXPECT_TRUE(the<WorldManager>().getObj("10001_Gate_1"));
    shot("castle-panel");
    push(GCGetSiegeInfoRsp{.gateFlag = true});
    push(GCGetSiegeInfoRsp{.gateFlag = true});
    EXPECT_FALSE(the<WorldManager>().getObj("10001_Gate_1"));
    EXPECT_FALSE(the<WorldManager>().getObj("10001_Gate_2"));
}

TEST_F(SiegePanels, TheCastlesPanelTellsScoresAndGuilds) {
    go(Castle);
    push(GCGetSiegeInfoRsp{.selfPoint = 150});
    EXPECT_TRUE(sees("300")) << "of the next prize";
    push(GCGetSiegeInfoRsp{.hpRate = 250, .gangPointMap = {{"甲", 5}, {"乙", 9}, {"丙", 7}, {"丁", 8}}});
    EXPECT_TRUE(sees("150")) << "an answer without a score keeps it";
    tap("仙盟排名");
    EXPECT_TRUE(sees("2.5%"));
    EXPECT_TRUE(sees("乙"));
    EXPECT_TRUE(sees("丙"));
    EXPECT_FALSE(sees("甲"));
    shot("castle-guilds");
    push(GCGetSiegeInfoRsp{});
    EXPECT_FALSE(sees("乙"));
}

} // namespace
} // namespace zk
