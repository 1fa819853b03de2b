/*
 * Plays duels through, from the waiting room over match and fight to the result and back, with a
 * practice server at the other end. Some steps go through the windows as a player would, others
 * are set on the server's side by practiceEnterScene and practiceEndFight. Each wait leaves time
 * for answers, scene changes and windows, so its length belongs to the order of steps.
 */
#include "core/Date.h"
#include "loaddata/Arena.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

class Duels : public TwoPlayersTest {};

TEST_F(Duels, TwoPlayersMeetAndFight) {
    enterMainScreen();
    practiceEnterScene(hero(), 5009, 5009);
    meet(5009);
    wait(.2);
    EXPECT_TRUE(sees("青衫客")) << "in the waiting room";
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
    // Waits up to 30 seconds and stops as soon as the result is open; nobody taps, since the hero
    // is to win by himself.
    for (int i = 0; i < 60 && !isOpen("PVPResult"); ++i) wait(.5);
    EXPECT_TRUE(sees("挑战成功")) << "he strikes by himself";
    EXPECT_EQ(other->prop(RoleProp::hp), 0);
    EXPECT_TRUE(heard<GCPVPResultNotify>());
    wait(2.5);
    tap("确定");
    wait(2);
    EXPECT_EQ(copyType(), CopyDef::MainScene);
}

TEST_F(Duels, WhoHasMissedHisRivalHearsOfHimAgain) {
    meet(5009);
    ask(CGPVPMatchReq{});
    wait(6.5);
    ASSERT_TRUE(heard<GCPVPMatchRsp>());
    ask(CGPVPMatchReq{}); // with a new connection
    // There is no wait before this: the answer to the repeated request must be there at once, and
    // so must the effect of the challenge below.
    EXPECT_TRUE(heard<GCPVPMatchRsp>());
    ask(CGPVPChallengeReq{});
    EXPECT_EQ(other->data<PracticeFight>().copyType, CopyDef::PVP);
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

// From the result the way leads back to the waiting room while that is open, and else to the world.
TEST_F(Duels, TheRoomClosesMeanwhile) {
    hero().setProp(RoleProp::level, 95);
    enterMainScreen();
    push(GCCopyActivityStateNotify{{{5009, 600}}});
    practiceEnterScene(hero(), 5009, 5009);
    hero().data<PracticeFight>().secondsLeft = 30;
    wait(6.5);
    ASSERT_EQ(copyType(), CopyDef::PVP);
    practiceEndFight(hero(), false);
    wait(2.5);
    tap("确定");
    wait(1);
    ASSERT_EQ(copyType(), CopyDef::PVPReady);
    // 8 seconds are more than the 6 until the next duel and fewer than the 9 until its end, unlike
    // the 30 of the first round.
    hero().data<PracticeFight>().secondsLeft = 8;
    wait(6);
    ASSERT_EQ(copyType(), CopyDef::PVP);
    wait(3);
    practiceEndFight(hero(), true);
    // With 0 in place of 600 the room counts as closed: the tap that led back to PVPReady above
    // now leads to the main scene, and the award opens only there.
    push(GCCopyActivityStateNotify{{{5009, 0}}});
    wait(2.5);
    EXPECT_FALSE(isOpen("PVPAward")) << "not over the result";
    tap("确定");
    wait(3);
    EXPECT_EQ(copyType(), CopyDef::MainScene);
    ASSERT_TRUE(isOpen("PVPAward")) << "what his place has brought";
    tap("确定");
    EXPECT_FALSE(isOpen("PVPAward"));
}

TEST_F(Duels, NobodyStaysBehind) {
    enterMainScreen();
    for (int copy : {5009, 119013}) {
        practiceEnterScene(hero(), copy, copy);
        wait(1);
        practiceEndFight(hero(), false);
        // The result isn't tapped, so time alone must bring the player back, from the waiting room
        // as well as from the duel.
        wait(32);
        EXPECT_EQ(copyType(), CopyDef::MainScene) << copy << " without a tap";
    }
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
    // Two players without a score leave the list showing its text for an empty ranking, but one
    // score of 5 is enough for both to show.
    push(GCGetPVPRankRsp{{{.rank = 1, .roleName = "甲"}, {.rank = 2, .roleName = "乙"}}});
    wait(.2);
    EXPECT_TRUE(sees("还没有玩家上榜哦"));
    push(GCGetPVPRankRsp{{{.rank = 1, .roleName = "甲", .score = 5}, {.rank = 2, .roleName = "乙"}}});
    wait(.2);
    EXPECT_TRUE(sees("乙"));
}

TEST_F(Duels, FromTheEntryToTheResultAndBack) {
    enterMainScreen();
    push(GCCopyActivityStateNotify{{{5009, 600}}});
    open("PVPEnter");
    wait(.3);
    tap("进入");
    wait(2);
    EXPECT_FALSE(isOpen("PVPEnter"));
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

TEST_F(Duels, ScoresBringPrizesEachDayAnew) {
    constexpr ItemId Feather = 0x20030003;
    auto fight = [this](bool isWon) {
        // Closes the result that the fight before has left open.
        close("PVPResult");
        practiceEnterScene(hero(), 119013, 119013);
        wait(.5);
        practiceEndFight(hero(), isWon);
        wait(.5);
    };
    fight(true);
    fight(false);
    EXPECT_TRUE(sees("减少3积分"));
    // After a win, a loss of 3 and a win the 20 points aren't reached; after one more win they
    // are. That fits a win of 8 to 11 points: were it 10, the sums would be 17 and 27.
    fight(true);
    EXPECT_EQ(hero().itemCount(Feather), 0);
    fight(true);
    EXPECT_EQ(hero().itemCount(Feather), 5) << "for 20 points";
    // Were a win worth 10, the score would fall from 27 to 18 here and then pass 20 again, which
    // must not bring the prize a second time.
    for (bool isWon : {false, false, false, true}) fight(isWon);
    EXPECT_EQ(hero().itemCount(Feather), 5) << "once, also for who has lost some meanwhile";
    the<Clock>().advance(86400);
    fight(true);
    fight(true);
    EXPECT_EQ(hero().itemCount(Feather), 10);
}

TEST_F(Duels, NobodyIsInTheRoomBeforeItOpens) {
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 12, 45, 0));
    enterMainScreen();
    // room is where the tap should leave the player: at 12:45 still in the main scene, 20 minutes
    // later, at 13:05, in the waiting room.
    for (int room : {CopyDef::MainScene, CopyDef::PVPReady}) {
        if (room == CopyDef::PVPReady) the<Clock>().advance(20 * 60);
        wait(1.5);
        open("PVPEnter");
        wait(.5);
        tap("进入");
        wait(1.5);
        EXPECT_EQ(copyType(), room);
    }
}

TEST_F(Duels, WhoComesBackFirstWaitsForTheOtherOne) {
    constexpr int Duel = 119013;
    auto back = [this](const char* name) {
        auto player = std::make_unique<OtherPlayer>(server(), name);
        player->ask(CGEnterSceneReq{.worldId = Duel});
        return player;
    };
    auto one = std::make_unique<OtherPlayer>(server(), "甲"), two = std::make_unique<OtherPlayer>(server(), "乙");
    // The first star goes through the unique_ptr, the second through OtherPlayer to the player
    // itself, whose address is wanted.
    practiceEnterTogether({{&**one, 1}, {&**two, 2}}, Duel, Duel);
    wait(3);
    one.reset(), two.reset();
    wait(5);
    one = back("甲");
    wait(10);
    EXPECT_EQ((*one)->data<PracticeFight>().fighters.size(), 1u);
    EXPECT_EQ(one->heard<GCPVPResultNotify>(), 0);
    two = back("乙");
    // The two stand together for 40 seconds without a result; it comes only when one of them
    // leaves.
    wait(40);
    EXPECT_TRUE((*one)->shares<PracticeScene>(**two));
    EXPECT_EQ(one->heard<GCPVPResultNotify>(), 0);
    two->ask(CGExitCopyReq{});
    wait(1);
    EXPECT_EQ(one->heard<GCPVPResultNotify>(), 1);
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
