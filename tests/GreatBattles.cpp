/*
 * Lets two clients meet on one practice server and checks that each screen shows what the other
 * one's deeds bring. Plain code acts on the first player's screen, second->turn() on the second's,
 * and each() on both in turn, while both() lets time pass for the two together. The variables
 * first and other are the same players as the server holds them, so tests can set money, strength
 * or scores there. Long waits are cut short by moving the end of a phase on the server, after
 * which time must pass before the screens have followed.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "loaddata/Battle.h"
#include "practice/Championship.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "practice/SiegeRounds.h"
#include "practice/Territories.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Friend.h"
#include "protocol/PeakBattle.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"
#include "state/battle/GoldBattleManager.h"
#include "state/battle/PeakBattleManager.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoClientsTest.h"

#include <algorithm>

namespace zk {
namespace {

// The great battles as two players live them, each at his own screen.
class GreatBattles : public TwoClientsTest {
protected:
    void SetUp() override {} // each begins with what it needs
    // The features are chosen before anybody enters, and the second player joins once the first
    // one is in.
    void begin(std::set<std::string> features) {
        startsWith(std::move(features));
        enterMainScreen();
        joinMainScreen();
    }
    PlayerId id(PracticePlayer* player) { return player->role.playerId; }
    // Counts the mail of the player whose turn it is, so for the second one it must be called
    // within his turn.
    static std::int64_t mails() { return std::ssize(the<EmailManager>().getOrderEmailList()); }
};

// ---- the championship

class GreatChampionship : public GreatBattles {
protected:
    PracticeChampionship& cup() { return practiceChampionship(server()); }
    // Ends the running phase by putting its end to this moment. The 1.2 seconds give the server
    // time to notice and to tell both clients.
    void pass() {
        cup().endsAt = the<Clock>().now();
        both(1.2);
    }
    // Goes on phase by phase until both phase and round fit, with at most 40 steps so that a wrong
    // goal can't hang the test.
    void passTo(GoldBattlePhase phase, int round) {
        for (int i = 0; i < 40 && (cup().phase != phase || cup().round != round); ++i) pass();
        ASSERT_EQ(cup().phase, phase);
    }
    // The rounds bring these up by themselves, and they would lie over what a test wants to tap.
    // Not all of them have to be open.
    void closePopups() {
        for (const char* key : {"GoldBattleTips", "GoldBattleReady", "GoldBattleChampion", "CopyOver"}) close(key);
    }
};

TEST_F(GreatChampionship, BothSignUpAndWhoComesBackIsStillInIt) {
    begin({"ChampionshipRounds", "Mail"});
    each([&] { open("GoldBattle"); });
    both(.4);
    each([&] { tap(findNamed("apply")); });
    both(.4);
    EXPECT_EQ(cup().entries.size(), 2u);
    each([&] {
        EXPECT_TRUE(isOpen("GoldBattleTips"));
        close("GoldBattleTips");
        EXPECT_TRUE(findNamed("apply")->isGrey());
    });
    // The id is kept because the connection is about to go. Between reset() and joinMainScreen()
    // there is no second client, hence wait() and not both().
    PlayerId away = id(other);
    second.reset();
    wait(1);
    joinMainScreen();
    ASSERT_EQ(id(other), away);
    second->turn([&] { open("GoldBattle"); });
    both(.4);
    second->turn([&] { EXPECT_TRUE(findNamed("apply")->isGrey()) << "his entry has waited for him"; });
    EXPECT_EQ(cup().entries.size(), 2u);

    // Drives the whole championship to its end. Both screens are then cleared, so that the window
    // opened next starts from the new state.
    passTo(GoldBattlePhase::Over, 8);
    each([&] { closePopups(), close("GoldBattle"); });
    open("GoldBattle");
    both(.4);
    // Only the minute is compared, since some seconds of the two minutes have already gone.
    EXPECT_TRUE(sees("00:01:") && sees("后开启报名")) << "the next one begins in two minutes";
}

TEST_F(GreatChampionship, TwoBetAtTheSameMomentAndFightEachOther) {
    begin({"ChampionshipRounds", "Mail"});
    // Places both in the same battle of round 5, so they have to fight each other. A bet costs 100
    // here: one can pay it easily, the other has only 60.
    for (PracticePlayer* one : {first, other}) {
        cup().entries[id(one)] = {.battleId = 2, .round = 5};
        one->setProp(RoleProp::bindGold, one == first ? 5000 : 60);
    }
    // Starts one round earlier, so that pass() opens round 5 in the regular way and with its
    // messages.
    cup().round = 4, cup().phase = GoldBattlePhase::Fight;
    pass();
    ASSERT_EQ(cup().round, 5);
    each([&] {
        closePopups();
        open("GoldBattleList");
    });
    both(.6);
    // Both choose and confirm with no time passing between them, so the server finds two bets
    // waiting together.
    each([&] {
        tap(findNamed("match9"));
        tap(findNamed("side1"));
        tap(findNamed("confirm"));
    });
    both(.3);
    EXPECT_EQ(first->prop(RoleProp::bindGold), 4900);
    otherReads("绑元不足");
    EXPECT_EQ(other->prop(RoleProp::bindGold), 60);
    // With exactly 100 the refused bet goes through and leaves 0, which shows that the refusal had
    // neither taken money nor blocked a second try.
    other->setProp(RoleProp::bindGold, 100);
    both(.2);
    second->turn([&] { tap(findNamed("confirm")); });
    both(.3);
    EXPECT_EQ(other->prop(RoleProp::bindGold), 0);
    EXPECT_EQ(cup().bets.size(), 2u);
    second->turn([&] { EXPECT_TRUE(sees("已下注")); });
    shot("two-bracket");

    // One of them goes into the duel, and the other one finds himself in it.
    first->battle[RoleProp::attack] = 1000000;
    other->battle[RoleProp::maxHp] = 5000;
    pass();
    // The invitation comes at no fixed moment, so it is waited for up to five seconds. On failure
    // the texts on the screen are printed.
    ASSERT_TRUE(becomes([&] { return isOpen("GoldBattleReady"); }, 5)) << testing::PrintToString(texts());
    tap(findNamed("EnterBattle"));
    both(1);
    each([&] { EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::COPY_ID_GOLD_BATTLE); });
    second->turn([&] { tap("使用秘药"); });
    both(.4);
    EXPECT_TRUE(sees("对手使用了秘药"));
    shot("two-duel-first");
    second->turn([&] { shot("two-duel-second"); });
    ASSERT_TRUE(becomes([&] { return isOpen("CopyOver"); }, 120));
    both(1);
    shot("two-duel-won");
    second->turn([&] {
        EXPECT_TRUE(isOpen("CopyOver"));
        shot("two-duel-lost");
    });
    each([&] { tap("确定"); });
    both(2);
    each([&] { EXPECT_EQ(the<RoleManager>().getCopyId(), 0); });
    // Counted before the round is closed, because bets are paid only then. The winner goes on to
    // round 6 and the loser is out.
    std::int64_t before = mails();
    pass();
    both(.5);
    EXPECT_EQ(mails(), before + 1) << "what his bet has brought";
    EXPECT_EQ(cup().entry(id(first))->round, 6);
    EXPECT_TRUE(cup().entry(id(other))->isOut);
}

// ---- duels

class DuelOfTwo : public GreatBattles {
protected:
    // So much hp keeps either from falling while the tests wait. The scores 7 and 9 differ, so
    // that a score found after coming back can be told from the other player's and from a fresh
    // start.
    void SetUp() override {
        begin({"Duels"});
        for (PracticePlayer* one : {first, other})
            one->setProp(RoleProp::maxHp, 50'000'000), one->setProp(RoleProp::hp, 50'000'000);
        practiceEnterTogether({{first, 1}, {other, 2}}, Duel, Duel);
        both(7);
        for (PracticePlayer* one : {first, other}) one->data<PracticeFight>().fighters[0].score = one == first ? 7 : 9;
    }
    static constexpr int Duel = 119013;
};

TEST_F(DuelOfTwo, WaitsForWhoHasLostHisConnection) {
    // Taken before the break, to show later that the duel's time ran on without him. Five seconds
    // are waited in all, and a difference of four is asked for to leave room for rounding.
    int secondsLeft = first->data<PracticeFight>().secondsLeft;
    PlayerId away = id(other);
    ASSERT_TRUE(the<WorldManager>().getObj(away));
    second.reset();
    wait(2);
    EXPECT_TRUE(sees("断线了"));
    wait(3);
    // After two seconds he is only reported as gone. After five he is no longer on the field, but
    // the duel must not be decided yet.
    EXPECT_FALSE(the<WorldManager>().getObj(away));
    EXPECT_FALSE(isOpen("PVPResult"));
    shot("two-duel-alone");
    joinMainScreen();
    reads("回来了");
    ASSERT_EQ(id(other), away);
    EXPECT_TRUE(first->shares<PracticeScene>(*other));
    EXPECT_TRUE(the<WorldManager>().getObj(away));
    // He gets his old place back: the same scene, his 9 points and the remaining time, not a new
    // duel.
    EXPECT_EQ(other->data<PracticeFight>().ownScore(), 9);
    EXPECT_LE(other->data<PracticeFight>().secondsLeft, secondsLeft - 4);
    std::int64_t before = other->prop(RoleProp::hp);
    both(12);
    EXPECT_LT(other->prop(RoleProp::hp), before) << "they fight on";
    EXPECT_LT(first->prop(RoleProp::hp), first->prop(RoleProp::maxHp));
    // The result is given as seen by the first player, so false means that he loses and the other
    // one wins.
    practiceEndFight(*first, false);
    both(2.5);
    EXPECT_TRUE(sees("挑战失败"));
    second->turn([&] { EXPECT_TRUE(sees("挑战成功")); });
}

// A lost connection is forgiven for about half a minute: 28 seconds after it there is no result
// yet, and 34 seconds after it the one who stayed has won. The loss is booked without the other
// player, who reads of it when he returns and is then outside the duel.
TEST_F(DuelOfTwo, IsLostByWhoDoesNotComeBack) {
    practiceEndFight(*first, false); // he has points to lose
    both(32);
    practiceEnterTogether({{first, 1}, {other, 2}}, Duel, Duel);
    both(1.5);
    second.reset();
    wait(28);
    EXPECT_FALSE(isOpen("PVPResult"));
    wait(6);
    EXPECT_TRUE(sees("挑战成功"));
    joinMainScreen();
    otherReads("减少3积分");
    second->turn([&] { EXPECT_EQ(the<RoleManager>().getCopyId(), 0); });
}

TEST_F(GreatBattles, PlayersMeetOnTheBattlefield) {
    constexpr int Field = 5004;
    begin({});
    practiceEnterScene(*first, Field, Field);
    both(1);
    practiceEnterScene(*other, Field, Field);
    both(1);
    EXPECT_TRUE(the<WorldManager>().getObj(id(other)));
    EXPECT_NE(first->prop(RoleProp::camp), other->prop(RoleProp::camp));
    second->turn([&] { the<MsgManager>().request(CGExitCopyReq{}); });
    both(1);
    // Whoever leaves is kept in the list of those gone. Giving the score there, and not to
    // somebody on the field, shows that a return takes it from that list.
    for (PracticeFighter& one : first->data<PracticeFight>().gone) one.score = 40;
    EXPECT_EQ(first->data<PracticeFight>().campScores().size(), 3u);
    practiceEnterScene(*other, Field, Field);
    both(1);
    EXPECT_EQ(other->data<PracticeFight>().ownScore(), 40) << "what he had won";
    // Sends both away to leave the field empty, because the score must not depend on somebody
    // staying to keep the fight alive.
    practiceEnterScene(*first, 1001, 0);
    practiceEnterScene(*other, 1001, 0);
    both(1);
    practiceEnterScene(*other, Field, Field);
    EXPECT_EQ(other->data<PracticeFight>().ownScore(), 40) << "also when nobody has stayed there";
}

// ---- the siege between servers

TEST_F(GreatBattles, TwoBidAtTheSameMoment) {
    begin({"Guild", "Mail"});
    PracticeSiege& siege = practiceSiege(server(), true);
    // An end of 1 lies far in the past, so the siege moves on one state with the server's next
    // step. Five steps at most, then a moment for the windows.
    auto passTo = [&](SiegeState to) {
        for (int i = 0; i < 5 && siege.state != to; ++i) siege.until = 1, both(1.1);
        both(.3);
    };
    passTo(SiegeState::SignUp);
    each([&] { open("ServerBattle"); });
    both(.3);
    each([&] { tap("我要报名"); });
    both(.3);
    EXPECT_EQ(siege.signedUp.size(), 2u);
    passTo(SiegeState::Battle);
    each([&] {
        tap(findNamed("city1"));
        tap(findNamed("enter"));
    });
    both(2);
    EXPECT_TRUE(first->shares<PracticeScene>(*other));
    shot("two-siege-first");
    second->turn([&] { shot("two-siege-second"); });
    each([&] { the<MsgManager>().request(CGExitCopyReq{}); });
    both(1);
    // The upper half of a player's id is his server's number, and cities are held under that
    // number as text.
    std::string own = std::to_string(std::stoll(id(first)) >> 32);
    siege.held[4] = own, siege.taken[4] = true;
    passTo(SiegeState::Auction);
    siege.held[4] = own, siege.until = std::int64_t(the<Clock>().now()) + 149; // nobody else bids for a while
    for (PracticePlayer* one : {first, other}) one->setProp(RoleProp::gold, 5000);
    each([&] { open("ServerBattle"); });
    both(.3);
    each([&] { tap(findNamed("topReward")); });
    both(.3);
    each([&] { tap(findNamed("auction")); });
    // A short pause only, so both have the auction open at the same price before either bids.
    both(.1);
    each([&] { tap(findNamed("bid")); });
    both(.4);
    // Worked out from the money spent, so the test needs no price from the tables.
    std::int64_t bid = 5000 - first->prop(RoleProp::gold);
    EXPECT_GT(bid, 0);
    EXPECT_EQ(other->prop(RoleProp::gold), 5000) << "he was the later one, and keeps his money";
    // The auction is opened again to get the new price and bidder. The second bid has to be higher
    // than the first, which the check on his gold below confirms.
    second->turn([&] {
        EXPECT_TRUE(sees(first->role.roleName));
        shot("two-auction");
        tap(findNamed("auction"));
        tap(findNamed("bid"));
    });
    // Read after the tap but before time passes, so that the mail with the first player's returned
    // bid falls into the difference.
    std::int64_t before = mails();
    both(.5);
    EXPECT_LT(other->prop(RoleProp::gold), 5000 - bid);
    EXPECT_EQ(mails(), before + 1) << "his bid comes back";
    EXPECT_TRUE(sees(other->role.roleName));
}

// ---- the guilds' siege

TEST_F(GreatBattles, ALeaderRewardsTheMemberWhoWatches) {
    begin({"Guild", "Mail"});
    GangId own = std::to_string(first->prop(RoleProp::gangId));
    // Membership is kept in two places, the guild's list and the player's own property. Both must
    // name the same guild, or server and screen would disagree about him.
    practiceGuilds(server()).at(own).record().memberList[id(other)] = {.memberId = id(other),
                                                                       .memberName = other->role.roleName};
    other->setProp(RoleProp::gangId, std::stoll(own));
    both(.3);
    each([&] { open("LocalBattle"); });
    both(.4);
    each([&] { tap("连胜奖励"); });
    both(.2);
    // Only the leader may hand out the reward. For a member the button opens no list and tells him
    // whom to turn to.
    second->turn([&] {
        tap("分配");
        EXPECT_FALSE(isOpen("LocalBattleGangMember"));
    });
    otherReads("盟主");
    std::int64_t before = 0;
    // Taken in the second player's turn, as it is his mail that must grow by one.
    second->turn([&] { before = mails(); });
    the<MsgManager>().request(CGNewSiegeGetSerialAwardsReq{id(other)});
    both(.4);
    each([&] { EXPECT_TRUE(sees("已分配给" + other->role.roleName)); });
    second->turn([&] {
        EXPECT_EQ(mails(), before + 1);
        shot("two-streak");
    });
}

// ---- the territories

TEST_F(GreatBattles, TheLosersSeeTheTerritoryGo) {
    startsWith({"Guild", "Mail"});
    // Set before anybody enters, so both meet the day's plan at the same point, shortly before the
    // war begins.
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 13, 40));
    enterMainScreen();
    joinMainScreen();
    GangId own = std::to_string(first->prop(RoleProp::gangId)), rivals = practiceWarRival(server(), own);
    // Moves the second player into the rival guild, in its list and in his own property, so that
    // the two stand on opposite sides.
    practiceGuilds(server()).at(rivals).record().memberList[id(other)] = {.memberId = id(other),
                                                                          .memberName = other->role.roleName};
    other->setProp(RoleProp::gangId, std::stoll(rivals));
    both(.3);
    PracticeWar& war = practiceWar(server());
    int territory = practiceWarTerritory(server(), own);
    each([&] { open("GangBattle"); });
    both(.4);
    second->turn([&] { shot("two-territories"); });
    each([&] { tap("胜负竞猜"); });
    both(.1);
    // Both bet on the first player's guild, so one of them bets against his own. The slot is asked
    // for, because the pairing decides where a guild stands.
    each([&] { tap(findNamed("support" + std::to_string(practiceWarSlot(server(), own)))); });
    both(.3);
    EXPECT_EQ(war.guesses.size(), 2u);
    ASSERT_TRUE(becomes([&] { return war.runs; }, 60));
    // Opened anew, so that the window shows the war that has begun and its way in.
    each([&] { close("GangBattle"), open("GangBattle"); });
    both(.4);
    each([&] { tap("进入战场"); });
    both(2);
    each([&] {
        EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::Copy_ID_LIGEAN);
        close("GangBattleStrategy");
    });
    EXPECT_NE(first->prop(RoleProp::camp), other->prop(RoleProp::camp));
    both(.5);
    shot("two-war-first");
    second->turn([&] { shot("two-war-second"); });
    for (auto& [monster, at] : first->data<PracticeScene>().monsters)
        if (at.objType == 0x70113401) practiceHurt(*first, monster, at.hp);
    ASSERT_TRUE(becomes([&] { return war.ahead.contains(own); }, 6));
    // Each player's fight data is set, so the battle is over for both at the same time.
    for (PracticePlayer* one : {first, other}) one->data<PracticeFight>().secondsLeft = 1;
    both(2.5);
    each([&] { EXPECT_TRUE(isOpen("CopyOver")); });
    second->turn([&] { shot("two-war-lost"); });
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 18, 58));
    // Each client has a clock of its own, so the jump must be made on both or they would live at
    // different times. From 10:18:58 the winners are settled within ten seconds.
    second->turn([&] { the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 18, 58)); });
    ASSERT_TRUE(becomes([&] { return !war.winners.empty(); }, 10));
    EXPECT_EQ(war.holders[territory], own);
}

// ---- the peak battle

TEST_F(GreatBattles, FriendsFormATeamAndFight) {
    begin({"PeakSeason", "Friend", "Guild", "Shop"});
    // Bound on the first player's screen, so it stays his manager. Within the second's turn the
    // manager has to be fetched again.
    auto& peak = the<PeakBattleManager>();
    each([&] { open("PeakBattle"); });
    both(.5);
    each([&] { tap("我要报名"); });
    both(.3);
    each([&] { tap(findNamed("useForm")); });
    both(.3);
    second->turn([&] { the<MsgManager>().request(CGAddFriendReq{id(first)}); });
    ASSERT_TRUE(becomes([&] { return sees("申请加您为好友"); }, 5));
    tap("确定");
    both(.3);
    // The window is opened again after the friendship, so that its list of friends has the new
    // one.
    each([&] { close("PeakBattle"), open("PeakBattle"); });
    both(.5);
    tap(findNamed("FriendList"));
    // Entries in the list are named by the player's id. Checked before the tap, since without the
    // entry there is nothing to touch.
    ASSERT_TRUE(findNamed(id(other)));
    tap(findNamed(id(other)));
    both(1.5);
    EXPECT_EQ(peak.getBattleData().playerCount(), 2);
    second->turn([&] {
        EXPECT_EQ(the<PeakBattleManager>().getBattleData().playerCount(), 2);
        shot("two-peak-team");
    });
    // The team waits for its battle like any other, so up to four minutes may pass.
    ASSERT_TRUE(becomes([&] { return peak.getBattleData().state == PeakBattleState::Battle; }, 240));
    both(.3);
    each([&] {
        tap("进入战场");
        EXPECT_FALSE(isOpen("PeakBattle")) << testing::PrintToString(texts());
    });
    both(3);
    EXPECT_TRUE(first->shares<PracticeScene>(*other));
    // The two friends and four more who fill up the sides.
    EXPECT_EQ(first->data<PracticeFight>().fighters.size(), 6u);
    shot("two-peak-first");
    second->turn([&] { shot("two-peak-second"); });
    // Both are on the same side, so this one victory must be counted on either screen.
    practiceEndFight(*first, true);
    both(1.5);
    each([&] {
        EXPECT_TRUE(the<PeakBattleManager>().getBattleData().isOver);
        EXPECT_EQ(the<PeakBattleManager>().getBattleData().winCount, 17);
    });
}

} // namespace
} // namespace zk
