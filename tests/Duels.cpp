#include "loaddata/Arena.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Duels : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
};

TEST_F(Duels, TheEntryTellsWhatItBringsAndWhoLeads) {
    open("PVPEnter");
    wait(1);
    shot("duel-enter");
    EXPECT_TRUE(sees("20分钟"));
    tap("积分");
    wait(1);
    shot("duel-rank");
    EXPECT_EQ(sent<CGGetPVPRankReq>(), 1);
    push(GCGetPVPRankRsp{{{.rank = 1, .roleName = "甲"}, {.rank = 2, .roleName = "乙"}}});
    wait(.2);
    EXPECT_TRUE(sees("还没有玩家上榜哦"));
    push(GCGetPVPRankRsp{{{.rank = 1, .roleName = "甲", .score = 5}, {.rank = 2, .roleName = "乙"}}});
    wait(.2);
    EXPECT_TRUE(sees("乙"));
}

TEST_F(Duels, FromTheWaitingRoomToTheResultAndBack) {
    enterMainScreen();
    practiceEnterScene(*server().player(), 5009, 5009);
    wait(2);
    shot("duel-ready");
    wait(4.5);
    ASSERT_EQ(the<RoleManager>().getCopyType(), CopyDef::PVP);
    EXPECT_TRUE(the<LockManager>().islock());
    wait(6);
    EXPECT_FALSE(the<LockManager>().islock()) << the<LockManager>().dump();
    practiceEndFight(*server().player(), true);
    wait(2.5);
    ASSERT_TRUE(isOpen("PVPResult"));
    shot("duel-result");
    tap("确定");
    wait(3);
    EXPECT_FALSE(isOpen("PVPResult"));
    EXPECT_NE(the<RoleManager>().getCopyType(), CopyDef::PVP);
}

TEST_F(Duels, RewardsAreTold) {
    open("PVPRewardShow");
    wait(.5);
    shot("duel-rewards");
    EXPECT_TRUE(sees("第1名"));
    close("PVPRewardShow");
    open(PVPAwardData{{.rank = {{"甲"}, {"乙"}}, .titleId = 6, .rankAward = {{0x20040001, 3, 0}}}});
    wait(.5);
    shot("duel-award");
    EXPECT_TRUE(sees("乙"));
}

} // namespace
} // namespace zk
