/*
 * Plays a championship from sign-up through eight rounds of duels to the champion, with its bets,
 * rewards and final, in a client joined to a practice server. Tests set the server's state through
 * cup(), push it on with pass() or passTo(), then check both what the windows show and what the
 * server has stored. Since the two sides hold separate state, a value written on the server is
 * seen by the client once a message has carried it there. A season runs from SignUp through
 * Prepare and Fight of each round to Over, and then to SignUp again.
 */
#include "practice/Championship.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "practice/Fight.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/battle/GoldBattleManager.h"
#include "state/player/RoleManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

// Shared ground for the tests below. Call begin() before using player() or cup(), as a rule,
// because it logs the player in and turns the championship on. An entry's round is the next one
// its owner has to fight: a win in round 1 leaves it at 2, and the champion of round 8 ends at 9.
class Championship : public PlayerTest {
protected:
    // The item a sign-up costs, one apiece. The tests that count it start with 5 in the bag.
    static constexpr ItemId Token = 0x20E1B801;
    static constexpr int Duel = CopyDef::COPY_ID_GOLD_BATTLE;

    // The set is taken by value so that the championship's own feature can be added to whatever a
    // test asks for. Features have to be chosen before the main screen is entered.
    void begin(std::set<std::string> features = {}) {
        features.insert("ChampionshipRounds");
        startsWith(features);
        enterMainScreen();
    }
    PracticePlayer& player() { return *server().player(); }
    // The server's own record, returned by reference, so a test can write entries, phase and round
    // directly. Such a write sends nothing by itself.
    PracticeChampionship& cup() { return practiceChampionship(server()); }
    // As many phases later.
    void pass(int phases = 1) {
        // Ends a phase early by moving its end to the present. The wait of a little over a second
        // gives the server time to notice and the client time to hear of it, so it has to follow
        // each change rather than come once after the loop.
        for (; phases > 0; --phases) {
            cup().endsAt = the<Clock>().now();
            wait(1.1);
        }
    }
    void beCalledInACopy() { // to his duel
        // Leaves the player inside copy 2711 at the moment round 1 begins, with the call to his
        // duel on the screen. He is entered directly in the server's record instead of signing up,
        // and popups are closed first so that the later GoldBattleReady can only be the call
        // itself.
        begin({"Copy"});
        cup().entries[player().role.playerId] = {.battleId = 2};
        passTo(GoldBattlePhase::Prepare, 1);
        closePopups();
        practiceEnterScene(player(), 2711, 2711);
        wait(3);
        ASSERT_EQ(the<RoleManager>().getCopyId(), 2711);
        pass();
        ASSERT_TRUE(comes([&] { return isOpen("GoldBattleReady"); }, 3));
    }
    void passTo(GoldBattlePhase phase, int round) {
        // Steps phase by phase until both phase and round fit. The bound of 40 exceeds a whole
        // season, which has a Prepare and a Fight for each of 8 rounds plus SignUp and Over, 18
        // phases, so a target that never comes ends in a failed check and not in an endless loop.
        for (int i = 0; i < 40 && (cup().phase != phase || cup().round != round); ++i) pass();
        ASSERT_EQ(cup().phase, phase);
    }
    void closePopups() {
        for (const char* key : {"GoldBattleTips", "GoldBattleReady", "GoldBattleChampion", "CopyOver"}) close(key);
    }
    // What the client believes, in contrast to cup(). Comparing the two shows whether the server's
    // news has arrived.
    const GoldBattleData& data() { return the<GoldBattleManager>().getBattleData(); }
};

TEST_F(Championship, WhoSignsUpPaysOnceAndWaitsForTheFirstRound) {
    begin();
    open("GoldBattle");
    wait(.3);
    EXPECT_TRUE(sees("紫霄战区"));
    EXPECT_TRUE(sees("1000荣耀积分")) << "in place of the levels of the honour zone";
    EXPECT_TRUE(sees("(5/1)"));
    shot("championship-sign-up");
    tap(findNamed("apply"));
    EXPECT_EQ(sent<CGCrossPVPSignUpReq>(), 1);
    wait(.3);
    EXPECT_TRUE(isOpen("GoldBattleTips"));
    shot("championship-signed-up");
    tap("不见不散");
    EXPECT_FALSE(isOpen("GoldBattleTips"));
    EXPECT_EQ(player().itemCount(Token), 4);
    EXPECT_TRUE(sees("(4/1)"));
    // Sent past the window, whose button would no longer offer it, to prove that the server itself
    // refuses to charge twice.
    the<MsgManager>().request(CGCrossPVPSignUpReq{});
    wait(.3);
    EXPECT_EQ(player().itemCount(Token), 4) << "a second time costs nothing";
    close("GoldBattle");

    // The same call opens different windows as things change: for a player who has signed up,
    // first the trial room, then the sign-up window once he has seen that room, and during Prepare
    // the ready window.
    the<GoldBattleManager>().openBattleModule();
    EXPECT_TRUE(isOpen("GoldBattleReadyGuide")) << "he may try a duel meanwhile";
    shot("championship-trial-room");
    close("GoldBattleReadyGuide");
    the<GoldBattleManager>().openBattleModule();
    EXPECT_TRUE(isOpen("GoldBattle"));
    close("GoldBattle");

    pass();
    ASSERT_TRUE(isOpen("GoldBattleTips"));
    shot("championship-notice");
    // The first tap comes too early and must leave the notice open. After five seconds the same
    // tap closes it.
    tap("我知道了");
    EXPECT_TRUE(isOpen("GoldBattleTips")) << "it is to be read";
    wait(5);
    tap("我知道了");
    EXPECT_FALSE(isOpen("GoldBattleTips"));
    the<GoldBattleManager>().openBattleModule();
    EXPECT_TRUE(isOpen("GoldBattleReady"));
    EXPECT_TRUE(sees("第1场准备"));
    EXPECT_TRUE(sees("淘汰赛"));
    // In round 1 the opponent is still hidden during Prepare. From round 5 on he is shown, which
    // the test of the champion checks.
    EXPECT_TRUE(sees("? ? ?"));
    shot("championship-ready");
}

TEST_F(Championship, ASignUpThatHasClosedIsClosedAtOnceOnAnOpenScreen) {
    begin();
    open("GoldBattle");
    wait(.3);
    EXPECT_TRUE(sees("后开启战斗"));
    pass();
    // Clears the record of sent messages, so that the count of 0 below speaks of this tap alone.
    // The client has to refuse without asking the server.
    forgetSent();
    tap(findNamed("apply"));
    wait(.9);
    shot("championship-closed");
    EXPECT_TRUE(sees("当前不在报名时间"));
    EXPECT_TRUE(find("后本届争霸结束，随后开启报名", 2)) << "the window tells it, too";
    EXPECT_EQ(sent<CGCrossPVPSignUpReq>(), 0);
    // One that comes too late costs nothing, and its button is there again.
    cup().phase = GoldBattlePhase::SignUp, cup().endsAt += 1000;
    // Makes the client believe that sign-up is open. The server's phase is then set back without
    // telling it, so the tap passes the client's check and it is the server that refuses.
    the<GoldBattleManager>().reqBattleData();
    wait(.3);
    cup().phase = GoldBattlePhase::Prepare;
    tap(findNamed("apply"));
    wait(.3);
    EXPECT_EQ(player().itemCount(Token), 5);
    EXPECT_TRUE(findNamed("apply")->touchable());
}

TEST_F(Championship, OneBeginsAtTheHourThatIsTold) {
    // The clock is stopped before the login, half a minute short of 21:30. The fight of round 1 is
    // then still running when the half hour strikes, and the new sign-up must begin all the same.
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 21, 29, 30));
    begin();
    open("GoldBattle");
    pass(2);
    ASSERT_EQ(cup().phase, GoldBattlePhase::Fight);
    ASSERT_TRUE(comes([this] { return cup().phase == GoldBattlePhase::SignUp; }, 30));
    wait(1);
    // One second into the new sign-up more than 170 seconds must be left, so it has started afresh
    // and not taken over what remained of the fight.
    EXPECT_GT(cup().left(), 170);
    EXPECT_TRUE(sees("后开启战斗")) << "he can sign up";
}

TEST_F(Championship, WhoLacksTheTokenOrTheLevelIsToldSo) {
    // Without begin() the player has no token, so the button leads to the window that tells where
    // to get one.
    startsWith({});
    enterMainScreen();
    open("GoldBattle");
    wait(.3);
    tap(findNamed("apply"));
    EXPECT_TRUE(isOpen("SourcePop"));
    close("SourcePop"), close("GoldBattle");
    // At 43 he is 3 levels short of 46, where the lowest zone, 46-79, starts. The window is opened
    // again because the button is absent for him, not merely disabled.
    player().setProp(RoleProp::level, 43);
    wait(.2);
    open("GoldBattle");
    wait(.3);
    EXPECT_FALSE(findNamed("apply"));
    EXPECT_TRUE(sees("还差3级"));
    EXPECT_TRUE(sees("紫霄战区"));
}

TEST_F(Championship, ADuelIsFoughtWithTheLivesThatAreLeft) {
    begin();
    // Three lives of five are left, so filling up buys two. The price of 20 makes 10 gold for
    // each.
    cup().entries[player().role.playerId] = {.battleId = 2, .lives = 3};
    pass();
    closePopups();
    the<GoldBattleManager>().openBattleModule();
    wait(.3);
    EXPECT_TRUE(sees("(20")) << "two lives";
    shot("championship-refill");
    std::int64_t gold = player().prop(RoleProp::gold);
    tap("回满");
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::gold), gold - 20);
    EXPECT_EQ(cup().entry(player().role.playerId)->lives, 5);
    // A second refill finds nothing to fill and must be turned down with a message.
    tap("回满");
    wait(.9);
    EXPECT_TRUE(sees("当前生命已满"));

    pass();
    ASSERT_TRUE(isOpen("GoldBattleReady"));
    shot("championship-fights");
    ASSERT_TRUE(findNamed("EnterBattle")) << "the way into the duel is open at once";
    tap(findNamed("EnterBattle"));
    wait(1);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Duel);
    // Raised once the duel has begun, so that it is over well within the 100 seconds allowed.
    player().battle[RoleProp::attack] = 1000000;
    int honour = data().honourScore;
    EXPECT_TRUE(comes([&] { return isOpen("CopyOver"); }, 100));
    wait(1);
    shot("championship-won");
    EXPECT_EQ(cup().entry(player().role.playerId)->round, 2);
    EXPECT_EQ(data().honourScore, honour + 60);
    EXPECT_TRUE(the<GoldBattleManager>().isSelfRoundOver());
    tap("确定");
    wait(1);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    // The entry has moved to round 2 while the cup is still in round 1, so a second request to
    // enter must leave him outside.
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Duel});
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0) << "once in a round";
}

TEST_F(Championship, ADuelGoesOnAfterABrokenConnection) {
    open("NetState");
    begin();
    cup().entries[player().role.playerId] = {.battleId = 2, .lives = 4};
    passTo(GoldBattlePhase::Fight, 1);
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Duel});
    wait(12);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Duel);
    auto& fight = player().data<PracticeFight>();
    // Deaths are counted in the fight, lives in the entry. He came with 4 lives and dies once,
    // which leaves the 3 that the client must show after the return.
    fight.fighters[0].deaths = 1, fight.fighters[1].deaths = 2;
    // The name and the time are copied before the cut, so the checks compare with the old duel
    // even if its record is replaced.
    std::string rival = fight.fighters[1].roleName;
    int secondsLeft = fight.secondsLeft;
    wait(1.1);
    cut();
    wait(5);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Duel);
    const auto& again = player().data<PracticeFight>();
    EXPECT_EQ(again.fighters[1].roleName, rival);
    // Time has to run on during the break. At least 4 seconds must be gone out of the 6.1 waited,
    // which leaves room for delays but would catch a duel that started over.
    EXPECT_LE(again.secondsLeft, secondsLeft - 4);
    EXPECT_EQ(data().lifeCount, 3);
    // A rival with 5 lives and 2 deaths has 3 left. He may lose more once the fight goes on, hence
    // no exact number.
    EXPECT_LE(data().rivalInfo->lifeCount, 3);
    EXPECT_FALSE(isOpen("FightWait")) << "there is no second countdown";
    shot("championship-again");
}

TEST_F(Championship, HisDuelCallsHimOutOfAnotherCopy) {
    beCalledInACopy();
    EXPECT_TRUE(comes([&] { return sees("第1场比赛已经开始"); }, 2));
    shot("championship-called");
    tap(findNamed("EnterMain"));
    ASSERT_TRUE(comes([&] { return findNamed("EnterBattle") != nullptr; }, 8));
    tap(findNamed("EnterBattle"));
    EXPECT_TRUE(comes([&] { return the<RoleManager>().getCopyId() == Duel; }, 5));
}

TEST_F(Championship, HisDuelCallsHimOnceThoughHisCopyEndsMeanwhile) {
    beCalledInACopy();
    // Ends copy 2711 by sending him to a scene with copy id 0. Coming back to the open world is an
    // occasion on which the call could be repeated, and once closed it must stay closed.
    practiceEnterScene(player(), CopyDef::RoastID, 0);
    wait(3);
    ASSERT_EQ(the<RoleManager>().getCopyId(), 0);
    close("GoldBattleReady");
    wait(3);
    EXPECT_FALSE(isOpen("GoldBattleReady"));
}

TEST_F(Championship, WhoLeavesHisDuelOrMissesItIsOut) {
    begin();
    cup().entries[player().role.playerId] = {.battleId = 2};
    passTo(GoldBattlePhase::Fight, 1);
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Duel});
    wait(2.2);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Duel);
    // Leaving counts as a defeat at once, with no need to wait for the end of the round.
    the<MsgManager>().request(CGExitCopyReq{});
    wait(2.2);
    EXPECT_TRUE(cup().entry(player().role.playerId)->isOut);
    EXPECT_TRUE(the<GoldBattleManager>().isOut());
    EXPECT_FALSE(the<GoldBattleManager>().isInRound());

    // Puts him back in to try the other way of losing. The client has to be told, since the change
    // was made behind its back. The round then ends without his having entered, and that puts him
    // out as well.
    cup().entries[player().role.playerId].isOut = false;
    practiceTellChampionship(player());
    wait(.1);
    the<GoldBattleManager>().openBattleModule();
    ASSERT_TRUE(isOpen("GoldBattleReady"));
    pass();
    EXPECT_TRUE(cup().entry(player().role.playerId)->isOut);
    EXPECT_FALSE(isOpen("GoldBattleReady")) << "nothing is left to wait for";
    EXPECT_TRUE(sees("第1场落败，本届争霸到此为止"));
}

TEST_F(Championship, TwoPlayersMeetAmongTheLastSixteen) {
    begin();
    OtherPlayer other(server());
    other->battle[RoleProp::maxHp] = 5000;
    // Both are entered at round 5, as if they had won round 4, and the cup is set to the fight of
    // round 4. Two phases later it is the fight of round 5, and the server has paired them.
    for (const PlayerId& id : {player().role.playerId, other.id()}) cup().entries[id] = {.battleId = 2, .round = 5};
    cup().round = 4, cup().phase = GoldBattlePhase::Fight;
    pass(2);
    ASSERT_EQ(cup().round, 5);
    EXPECT_EQ(practiceRivalInRound(server(), other.id()).playerId, player().role.playerId);
    closePopups();
    open("GoldBattleList");
    other.ask(CGEnterSceneReq{.worldId = Duel});
    wait(1);
    EXPECT_FALSE(isOpen("GoldBattleList")) << "he is needed elsewhere";
    ASSERT_TRUE(other->shares<PracticeScene>(player()));
    EXPECT_EQ(data().rivalInfo->playerId, other.id());
    shot("championship-players");
    // With 5000 health the other player falls quickly under such an attack. He stands up after
    // each death until the fifth, which ends the duel.
    player().battle[RoleProp::attack] = 1000000;
    auto deaths = [&] { return player().data<PracticeFight>().fighters[1].deaths; };
    ASSERT_TRUE(comes([&] { return deaths() == 2; }, 60)) << "he stands up again";
    EXPECT_TRUE(comes([&] { return isOpen("CopyOver"); }, 60));
    EXPECT_EQ(deaths(), 5);
    // The loser's own client must hear the result exactly once, although the server settles the
    // duel for two players.
    EXPECT_EQ(other.heard<GCCrossPVPResultNotify>(), 1);
    EXPECT_TRUE(cup().entry(other.id())->isOut);
    pass();
    // The list of zone 2, the battleId given to both above. The winner has moved on to 6 while the
    // loser stays at the round he lost.
    const auto& top = cup().top[2];
    auto roundOf = [&](const PlayerId& id) { return std::ranges::find(top, id, &GoldBattlePlayer::playerId)->round; };
    EXPECT_EQ(roundOf(player().role.playerId), 6);
    EXPECT_EQ(roundOf(other.id()), 5);
}

TEST_F(Championship, AnOpponentMayComeLateButNotAfterTheDuel) {
    begin();
    OtherPlayer other(server());
    for (const PlayerId& id : {player().role.playerId, other.id()}) cup().entries[id] = {.battleId = 2, .round = 5};
    cup().round = 4, cup().phase = GoldBattlePhase::Fight;
    pass(2);
    closePopups();
    // In another copy he cannot be in the duel yet, so someone else plays him until he arrives.
    // His own request to enter then puts him in that place.
    practiceEnterScene(*other, 9001, 9001); // he is busy
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Duel});
    wait(1.2);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Duel);
    EXPECT_FALSE(other->shares<PracticeScene>(player()));
    other.ask(CGEnterSceneReq{.worldId = Duel});
    wait(1.2);
    EXPECT_TRUE(other->shares<PracticeScene>(player()));
    EXPECT_EQ(player().data<PracticeFight>().fighters[1].objId, other.id()) << "in place of who has played him";
    shot("championship-late");
    // Each of the two players has fight data to look up, so the deaths are written through both.
    // Two deaths out of five lives must still read as 3 lives after he has left and returned.
    for (PracticePlayer* one : {&player(), &*other})
        for (PracticeFighter& fighter : one->data<PracticeFight>().fighters)
            if (fighter.playerId == other.id()) fighter.deaths = 2;
    other->leave();
    wait(5);
    {
        OtherPlayer again(server());
        again.ask(CGEnterSceneReq{.worldId = Duel});
        wait(3);
        EXPECT_TRUE(again->shares<PracticeScene>(player()));
        EXPECT_EQ(data().rivalInfo->lifeCount, 3) << "as when he went";
        EXPECT_EQ(cup().entry(player().role.playerId)->round, 5);
    }
    // His second visit ended with the block above. After 20 seconds the duel still waits for him,
    // and after 33 it has been given to the one who stayed.
    wait(20);
    EXPECT_EQ(cup().entry(player().role.playerId)->round, 5) << "he may come back";
    wait(13);
    EXPECT_EQ(cup().entry(player().role.playerId)->round, 6);
    // He comes back once more after the decision. He is out, and his request must leave him with
    // copy id 0.
    OtherPlayer back(server());
    EXPECT_TRUE(cup().entry(back.id())->isOut);
    back.ask(CGEnterSceneReq{.worldId = Duel});
    wait(3);
    EXPECT_EQ(back->data<PracticeScene>().copyId, 0);
}

TEST_F(Championship, ThoseWhoWinEachRoundBecomeChampion) {
    begin({"Mail"});
    cup().entries[player().role.playerId] = {.battleId = 8, .round = 5};
    cup().round = 4, cup().phase = GoldBattlePhase::Fight;
    pass();
    // Each turn starts in Prepare. One pass opens the fight, and the one at the end leads to
    // Prepare of the next round or, after round 8, to Over.
    for (int round = 5; round <= 8; ++round) {
        SCOPED_TRACE(round);
        ASSERT_EQ(cup().round, round);
        the<GoldBattleManager>().openBattleModule();
        wait(.3);
        EXPECT_FALSE(sees("? ? ?")) << "his opponent is known";
        if (round == 8) shot("championship-ready-final");
        pass();
        ASSERT_TRUE(findNamed("EnterBattle"));
        // Set back before he enters, because the turn before has left it at 1000000.
        player().battle[RoleProp::attack] = 1000;
        tap(findNamed("EnterBattle"));
        wait(1);
        player().battle[RoleProp::attack] = 1000000; // more than his rival has been ready for
        ASSERT_TRUE(comes([&] { return isOpen("CopyOver"); }, 100));
        wait(1);
        // The promise of a next round must show after rounds 5 to 7 and be missing after the
        // final.
        EXPECT_EQ(sees("晋级下一场"), round < 8);
        tap("确定");
        wait(1.5);
        ASSERT_EQ(the<RoleManager>().getCopyId(), 0);
        pass();
    }
    ASSERT_TRUE(isOpen("GoldBattleChampion"));
    EXPECT_TRUE(sees("我好强"));
    shot("championship-own-victory");
    close("GoldBattleChampion");
    open("GoldBattle");
    wait(.3);
    EXPECT_TRUE(find(player().role.roleName, 1)) << "among the last champions";
}

// ---- the bracket and its bets

TEST_F(Championship, TheBracketLeadsFromSixteenToTheChampion) {
    begin();
    open("GoldBattleList");
    wait(.3);
    // Before the last sixteen are known, their 16 plates and 3 further places all read as vacant.
    EXPECT_TRUE(find("虚位以待", 16 + 3));
    EXPECT_FALSE(findNamed("match8")->touchable());
    passTo(GoldBattlePhase::Prepare, 4);
    EXPECT_TRUE(sees("后开放竞猜"));
    close("GoldBattleList");
    // Prepare of round 6 is the first phase in which the matches of round 5, match8 among them,
    // have been decided.
    passTo(GoldBattlePhase::Prepare, 6);
    open("GoldBattleList");
    wait(.5);
    EXPECT_TRUE(isOpen("Barrage"));
    shot("championship-bracket");
    tap(findNamed("match8"));
    ASSERT_TRUE(isOpen("GoldBattleGuess"));
    EXPECT_TRUE(sees("晋级") && sees("淘汰") && sees("您没有参与本场竞猜"));
    shot("championship-match-over");
    close("GoldBattleGuess");
    passTo(GoldBattlePhase::Over, 8);
    wait(1);
    EXPECT_FALSE(isOpen("GoldBattleChampion")) << "he has had no part in it";
    shot("championship-bracket-over");
    const auto& top = data().battleInfo.topList;
    auto best = std::ranges::max_element(top, {}, &GoldBattlePlayer::round);
    // The winner of round 8 stands at 9, one past the last round, and so has the highest round in
    // the list.
    EXPECT_EQ(best->round, 9);
    EXPECT_EQ(the<GoldBattleManager>().getChampionNameByBattleId(data().battleInfo.battleId), best->roleName);
    EXPECT_TRUE(find(best->roleName, 3)) << "on his plate, in the final and as champion";
}

TEST_F(Championship, ABetIsPlacedOnceAndPaidOut) {
    begin({"Mail"});
    passTo(GoldBattlePhase::Prepare, 5);
    // Read before the bet, so that the checks below can follow the stake of 100. The promised 180
    // less that stake is the gain of 80 named when the bet is won.
    std::int64_t bound = player().prop(RoleProp::bindGold);
    open("GoldBattleList");
    wait(.5);
    tap(findNamed("match8"));
    EXPECT_TRUE(sees("猜对收益：180绑元"));
    // Confirming with neither side ticked must bring a hint and place no bet.
    tap(findNamed("confirm"));
    wait(.9);
    EXPECT_TRUE(sees("请选择要下注的玩家"));
    tap(findNamed("side1"));
    // The sides exclude each other: ticking the second unticks the first. Side 2 of match8 is the
    // second player in topList, which the sent request confirms.
    tap(findNamed("side2"));
    auto ticked = [&](const char* side) { return dynamic_cast<CheckBox*>(findNamed(side))->selected(); };
    EXPECT_TRUE(!ticked("side1") && ticked("side2"));
    shot("championship-bet");
    tap(findNamed("confirm"));
    wait(.3);
    EXPECT_EQ(last<CGCrossPVPBetReq>().playerId, data().battleInfo.topList[1].playerId);
    EXPECT_EQ(player().prop(RoleProp::bindGold), bound - 100);
    EXPECT_TRUE(sees("已下注") && sees("等待比赛结果"));
    EXPECT_FALSE(findNamed("confirm")->touchable());
    // Repeats the very same request past the disabled button. The server must not take the stake
    // again.
    the<MsgManager>().request(last<CGCrossPVPBetReq>());
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::bindGold), bound - 100) << "not twice";

    pass();
    EXPECT_TRUE(sees("已过期")) << "betting has closed before his eyes";
    pass();
    wait(.3);
    // Either side may win, so the test reads the outcome. The player bet on has won round 5 if he
    // now stands at 6.
    bool isWon = data().battleInfo.topList[1].round == 6;
    EXPECT_TRUE(sees(isWon ? "赢得80绑元" : "损失80绑元"));
    shot("championship-bet-result");
    EXPECT_TRUE(findNamed("match8"));
}

TEST_F(Championship, ABetThatComesTooLateIsNotLost) {
    begin();
    passTo(GoldBattlePhase::Prepare, 5);
    std::int64_t bound = player().prop(RoleProp::bindGold);
    open("GoldBattleList");
    wait(.5);
    tap(findNamed("match9"));
    tap(findNamed("side1"));
    // Closes betting on the server alone. The client still offers the button, and the refused bet
    // must neither cost anything nor be shown as placed.
    cup().phase = GoldBattlePhase::Fight;
    tap(findNamed("confirm"));
    wait(.5);
    EXPECT_EQ(player().prop(RoleProp::bindGold), bound);
    EXPECT_FALSE(sees("已下注"));
}

TEST_F(Championship, ABetThatGoesWithTheConnectionCanBePlacedAgain) {
    open("NetState");
    begin();
    passTo(GoldBattlePhase::Prepare, 5);
    open("GoldBattleList");
    wait(.5);
    tap(findNamed("match9"));
    tap(findNamed("side1"));
    // The request goes unanswered, yet the client shows the bet as placed straight away. After the
    // cut it must drop that belief and take the server's word. The server has to speak again
    // before the wait, or the new connection would get no answers.
    server().silent = true;
    tap(findNamed("confirm"));
    wait(.5);
    EXPECT_TRUE(sees("已下注"));
    cut();
    server().silent = false;
    wait(6);
    EXPECT_FALSE(sees("已下注"));
    tap(findNamed("side1"));
    tap(findNamed("confirm"));
    wait(.3);
    EXPECT_TRUE(sees("等待比赛结果"));
}

TEST_F(Championship, AMatchLooksAsThePhaseAndTheBetTell) {
    enterGame();
    // In a match of round 5 player 8 has gone on and player 9 has not, so a bet on 8 wins and one
    // on 9 loses.
    const GoldBattlePlayer one{"8", "甲", 80, 1, 6}, other{"9", "乙", 81, 2, 5};
    struct Case {
        const char* what;
        GoldBattleGuessData data;
        const char* sees;
        // Whether a bet can still be placed. It governs both the confirm button and the line with
        // the possible gain.
        bool isOpen = false;
    };
    using enum GoldBattlePhase;
    // A guessId of 7 names neither player: the bet of this round lies on another match. Once the
    // match is over that reads as no part taken, and during Prepare it keeps the button shut,
    // since one bet is allowed.
    const Case cases[] = {
        {"won", {.isOver = true, .round = 5, .guessId = "8", .selectIndex = 2}, "赢得400绑元"},
        {"lost", {.isOver = true, .round = 5, .guessId = "9", .selectIndex = 2}, "损失400绑元"},
        {"bet elsewhere, over", {.isOver = true, .round = 5, .guessId = "7", .selectIndex = 2}, "您没有参与本场竞猜"},
        {"fight with a bet", {.state = Fight, .round = 5, .guessId = "9", .selectIndex = 1}, "等待比赛结果"},
        {"fight without one", {.state = Fight, .round = 5}, "您没有参与本场竞猜"},
        {"bet placed", {.state = Prepare, .time = 60, .round = 5, .guessId = "9", .selectIndex = 1}, "已下注"},
        {"bet elsewhere", {.state = Prepare, .time = 60, .round = 5, .guessId = "7", .selectIndex = 1}, "确认下注"},
        {"open", {.state = Prepare, .time = 60, .round = 5}, "后竞猜关闭", true},
    };
    // Each case is copied because the players are filled in here and the table is constant. The
    // data goes straight to the window, so no server phase has to be arranged.
    for (Case c : cases) {
        SCOPED_TRACE(c.what);
        c.data.fightList = {one, other};
        open(c.data);
        EXPECT_TRUE(sees(c.sees));
        EXPECT_EQ(findNamed("confirm")->touchable(), c.isOpen);
        EXPECT_EQ(sees("猜对收益"), c.isOpen);
        close("GoldBattleGuess");
    }
}

// ---- news, rewards and the final

TEST_F(Championship, WhoHasFoughtSeesTheChampion) {
    begin();
    // Out since round 3, but he has fought, and that is enough to be shown the champion. In the
    // test of the bracket a player without an entry is not.
    cup().entries[player().role.playerId] = {.battleId = 1, .round = 3, .isOut = true};
    passTo(GoldBattlePhase::Prepare, 8);
    closePopups();
    pass(2);
    ASSERT_TRUE(isOpen("GoldBattleChampion"));
    wait(.5);
    EXPECT_TRUE(sees("下次赢回来"));
    shot("championship-champion");
    tap("下次赢回来");
    pass();
    ASSERT_TRUE(isOpen("GoldBattleTips")) << "the next one";
    shot("championship-invitation");
    tap("我要报名");
    EXPECT_TRUE(isOpen("GoldBattle"));
}

TEST_F(Championship, RewardsZonesAndTheFinal) {
    begin();
    open("GoldBattleSeeReward");
    // Pause for the window to fill before its texts are looked for.
    wait(.3);
    EXPECT_TRUE(sees("荣耀总积分"));
    EXPECT_TRUE(sees("600元宝")) << "100, 200 and 300 in three rounds";
    shot("championship-rewards");
    close("GoldBattleSeeReward");
    open("GoldBattleInfo");
    EXPECT_TRUE(sees("46-79"));
    shot("championship-zones");
    close("GoldBattleInfo");
    open("GoldBattleFinal");
    wait(1.3);
    shot("championship-final");
    tap("奖励详情");
    EXPECT_TRUE(isOpen("GoldBattleFinalReward"));
    shot("championship-final-rewards");
}

TEST_F(Championship, TheFinalIsCountedDownInEachSeason) {
    begin();
    wait(5);
    auto expect = [&](double afterPhase) {
        // The final begins with the fight of round 8. The time until then is what is left of the
        // current phase plus the phases between, with 1.5 seconds of tolerance for the clocks of
        // the two sides.
        EXPECT_NEAR(the<GoldBattleManager>().getFinalTime(), cup().left() + afterPhase, 1.5);
    };
    // The second turn shows that the countdown starts again for the next season and keeps nothing
    // of the last.
    for (int season : {1, 2}) {
        SCOPED_TRACE(season);
        // Counted from sign-up: eight fights of 120 seconds, four preparations of 30 and four of
        // 60, less the last fight, which starts when the countdown ends. That is 960 + 120 + 240 -
        // 120 = 1200.
        expect(8 * 120 + 4 * 30 + 4 * 60 - 120);
        passTo(GoldBattlePhase::Fight, 7);
        // From the fight of round 7 only the last preparation of 60 seconds lies between. Once
        // that preparation runs, nothing does.
        expect(60);
        passTo(GoldBattlePhase::Prepare, 8);
        expect(0);
        open("GoldBattleFinal");
        EXPECT_FALSE(sees("总决赛已经开始"));
        pass();
        EXPECT_EQ(the<GoldBattleManager>().getFinalTime(), 0);
        shot("championship-final-begun");
        tap("总决赛已经开始");
        EXPECT_TRUE(isOpen("GoldBattleList")) << "where it is fought";
        close("GoldBattleList");
        // From the fight of round 8 through Over to the next SignUp, where the loop expects to
        // begin.
        pass(2);
    }
}

TEST_F(Championship, TheTutorialEntersTheTrial) {
    enterMainScreen();
    // Without the trial window open the event must do nothing. The same event works below once the
    // window is there.
    the<EventManager>().dispatchEvent(EventName::GOLD_BATTLE_ENTER_GUIDE_SCENE);
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    open("GoldBattleReadyGuide");
    the<EventManager>().dispatchEvent(EventName::GOLD_BATTLE_ENTER_GUIDE_SCENE);
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 5061);
    EXPECT_FALSE(isOpen("GoldBattleReadyGuide"));
    // The third death uses up the rival's lives and must end the trial without any real fighting.
    player().data<PracticeFight>().fighters[1].deaths = 3; // of the three lives that are shown
    EXPECT_TRUE(comes([&] { return isOpen("CopyOver"); }, 3));
}

} // namespace
} // namespace zk
