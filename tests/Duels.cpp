#include "loaddata/Arena.h"
#include "practice/Fight.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

class Duels : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    void TearDown() override {
        other = nullptr;
        PlayerTest::TearDown();
    }
    int copyType() { return the<RoleManager>().getCopyType(); }
    PracticePlayer& hero() { return *server().player(the<RoleManager>().getPlayerId()); }

    // A second player on the same server. He has no screen here: he only asks the server.
    void meet(int room) {
        other = server().connect();
        ask(CGInitReq{.account = "other"});
        ask(CGCreateRoleReq{.career = 2, .roleName = "青衫客"});
        ask(CGLoginReq{server().rolesOf("other").front().role.playerId, false});
        practiceEnterScene(*other, room, room);
    }
    template <class Message> void ask(const Message& message) {
        Bytes frame;
        writeNumber(frame, nameHash(typeName<Message>()));
        encode(message, frame);
        server().receive(*other, frame);
    }
    template <class Message> bool heard() { // by the other, since he was asked last
        return std::ranges::any_of(std::exchange(other->out, {}), [](const Bytes& frame) {
            ByteView bytes = frame;
            std::uint64_t number = 0;
            readNumber(bytes, number);
            return number == nameHash(typeName<Message>());
        });
    }
    std::shared_ptr<PracticePlayer> other;
};

TEST_F(Duels, TwoPlayersMeetAndFight) {
    enterMainScreen();
    practiceEnterScene(hero(), 5009, 5009);
    meet(5009);
    ask(CGPVPMatchReq{});
    wait(1.5);
    ASSERT_TRUE(heard<GCPVPMatchRsp>());
    EXPECT_EQ(copyType(), CopyDef::PVPReady) << "until both have agreed";
    ask(CGPVPChallengeReq{});
    wait(1);
    ASSERT_EQ(copyType(), CopyDef::PVP);
    ASSERT_TRUE(the<WorldManager>().getObj(other->role.playerId)) << "face to face";
    shot("duel-two-players");
    other->setProp(RoleProp::maxHp, 3000);
    other->setProp(RoleProp::hp, 3000);
    heard<GCPVPResultNotify>();
    for (int i = 0; i < 60 && !isOpen("PVPResult"); ++i) wait(.5);
    EXPECT_TRUE(sees("挑战成功")) << "he strikes by himself";
    EXPECT_EQ(other->prop(RoleProp::hp), 0);
    EXPECT_TRUE(heard<GCPVPResultNotify>());
    wait(2.5);
    tap("确定");
    wait(2);
    EXPECT_EQ(copyType(), CopyDef::MainScene);
}

TEST_F(Duels, WhoLeavesIsNoRivalAnyMore) {
    enterMainScreen();
    practiceEnterScene(hero(), 5009, 5009);
    meet(5009);
    ask(CGPVPMatchReq{});
    wait(1.5);
    ask(CGExitCopyReq{}); // before he has agreed
    wait(1.5);
    EXPECT_TRUE(sees("暂未匹配到对手"));
    practiceEnterScene(*other, 5009, 5009);
    ask(CGPVPMatchReq{});
    wait(1.5);
    ask(CGPVPChallengeReq{});
    wait(1);
    ASSERT_EQ(copyType(), CopyDef::PVP);
    ask(CGExitCopyReq{});
    wait(.5);
    EXPECT_TRUE(sees("挑战成功"));
}

// The room closes while the result shows: he comes back to the world, and gets what his place has brought.
TEST_F(Duels, TheRoomClosesMeanwhile) {
    enterMainScreen();
    practiceEnterScene(hero(), 5009, 5009);
    wait(6.5);
    ASSERT_EQ(copyType(), CopyDef::PVP);
    practiceEndFight(hero(), false);
    wait(14);
    EXPECT_EQ(copyType(), CopyDef::MainScene) << "also without a tap";
    practiceEnterScene(hero(), 5009, 5009);
    wait(1);
    practiceEndFight(hero(), true);
    wait(.5);
    ASSERT_TRUE(isOpen("PVPAward"));
    tap("确定");
    wait(1);
    EXPECT_EQ(copyType(), CopyDef::MainScene);
}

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
