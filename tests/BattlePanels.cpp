/*
 * Plays whole fights between players against the practice server and watches the panels beside
 * them. A test puts the player into a copy, acts through the panels or pushes server messages, and
 * compares the screen with the managers and with the server's own record of the fight. That record
 * can also be written to, which is how tests shorten the clock or make the player strong enough to
 * win in time. Locks, automatic fighting and finding the way are state shared by the whole client,
 * so tests reset them before checking what the next step does to them.
 */
#include "events/Battle.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/Boss.h"
#include "loaddata/Copy.h"
#include "practice/Buffs.h"
#include "practice/Fight.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/GoldBattle.h"
#include "protocol/GuildContest.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The panels beside fights of players against each other, with the fights behind them.
class BattlePanels : public PlayerTest {
protected:
    // Has the server move him and waits until the client has followed; fight() is meant to be read
    // after this. The last argument is the copy, so 1001 with 0 is the way out again.
    void go(int copyId) {
        enterMainScreen();
        practiceEnterScene(*server().player(), copyId, copyId);
        wait(1);
        EXPECT_EQ(the<RoleManager>().getCopyId(), copyId);
    }
    // The server's live state and no copy of it: setting secondsLeft to 1 really ends the fight
    // soon. The first fighter is the player himself, and in duels the second is his rival.
    PracticeFight& fight() { return server().player()->data<PracticeFight>(); }
    static constexpr int Arena = 9001, Battlefield = 5004, Escort = 5005, Championship = 5006, GrabBoss = 5007,
                         Territory = 5008, Trial = 5061;
};

// ---- the arena

TEST_F(BattlePanels, AnArenasFightBeginsAfterItsCountdownAndLeadsBack) {
    startsWith({"Arena"});
    enterMainScreen();
    open("Arena");
    wait(1);
    tap("挑战");
    wait(.5);
    EXPECT_FALSE(isOpen("Arena"));
    EXPECT_EQ(fight().fighters[1].playerId, last<CGArenaChallengeReq>().playerId);
    // He is held fast until the countdown is over; the start is asked for when it ends, not when
    // he arrives.
    EXPECT_TRUE(the<LockManager>().islock());
    shot("arena-fight-start");
    EXPECT_EQ(sent<CGArenaStartReq>(), 0);
    wait(3);
    EXPECT_EQ(sent<CGArenaStartReq>(), 1);
    EXPECT_FALSE(the<LockManager>().islock()) << the<LockManager>().dump();
    EXPECT_TRUE(the<HangupManager>().getHangup());
    // Switched off so that the tap on the button has something to switch on again.
    the<HangupManager>().setHangup(false);
    tap("追杀");
    EXPECT_TRUE(the<HangupManager>().getHangup());
    shot("arena-fight");
    // Lets the two fight it out, for 60 seconds at most, and goes on as soon as the result is
    // there.
    for (int i = 0; i < 60 && !isOpen("ArenaResult"); ++i) wait(1);
    ASSERT_TRUE(isOpen("ArenaResult"));
    EXPECT_TRUE(sees("元宝")) << "for a new best rank";
    // The arena has a result of its own, so the general one must not come on top of it.
    EXPECT_FALSE(isOpen("CopyOver"));
    shot("arena-fight-result");
    tap("确定");
    wait(4);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_TRUE(isOpen("Arena"));
}

TEST_F(BattlePanels, TheArenasBestRankIsTakenFromWhereItIsTold) {
    standIn({ArenaResultData::key});
    go(Arena);
    // The best rank comes from three places. At first only this stored 77 exists, and the result
    // uses it.
    the<CopyManager>().setHistoryRank(77);
    push(GCArenaResultNotify{.result = 1, .rank = 90});
    EXPECT_EQ(openedWith<ArenaResultData>().historyRank, 77);
    close(ArenaResultData::key);
    // Told with the gold, 60 outranks both the stored 77 and the 61 in the result that follows. It
    // has to come first, as the window opens with the result.
    push(GCArenaGoldResultNotify{.gold = 12, .historyRank = 60});
    push(GCArenaResultNotify{.result = 1, .rank = 60, .historyRank = 61, .historyChangeRank = 5});
    EXPECT_EQ(openedWith<ArenaResultData>().historyRank, 60);
    EXPECT_EQ(openedWith<ArenaResultData>().historyChangeRank, 5);
    EXPECT_EQ(openedWith<ArenaResultData>().gold, 12);
}

TEST_F(BattlePanels, WhoLeavesDuringTheCountdownIsFreeAndStartsNothing) {
    go(Arena);
    the<EventManager>().dispatchEvent(EventName::COPY_LEAVE);
    EXPECT_FALSE(the<LockManager>().islock()) << the<LockManager>().dump();
    // Longer than the countdown, so a timer that was still running would have sent its request by
    // now.
    wait(4);
    EXPECT_EQ(sent<CGArenaStartReq>(), 0);
}

// ---- the battlefield

TEST_F(BattlePanels, TheBattlefieldTellsItsScoresAndEnds) {
    go(Battlefield);
    EXPECT_TRUE(sees("我的积分"));
    EXPECT_TRUE(sees("达到"));
    the<HangupManager>().setHangup(true);
    // Automatic fighting earns the points, for 40 seconds at most. It is then switched off so that
    // the score stands still, and the panel gets three seconds to catch up before the two are
    // compared.
    for (int i = 0; i < 40 && fight().fighters[0].score < 20; ++i) wait(1);
    the<HangupManager>().setHangup(false);
    wait(3);
    EXPECT_TRUE(sees(std::to_string(fight().fighters[0].score)));
    shot("battlefield");
    tap("三界名将");
    wait(.2);
    shot("battlefield-best");
    // The clock is cut short instead of being waited for.
    fight().secondsLeft = 1;
    wait(1.5);
    ASSERT_TRUE(isOpen(BattleResultData::key));
    shot("battlefield-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

using Titles = std::map<PlayerId, int>;
// Keeps a copy of each message about titles in the order they came, so a test can look at the last
// one. It hears nothing until it is loaded.
struct TitlesHeard : Processable {
    std::vector<Titles> all;
    void take(const Titles& titles) { all.push_back(titles); }
    void registerAll(bool isRegister) override {
        addEvent(EventName::HUMAN_PRIORITY_TITLE, &TitlesHeard::take, isRegister);
    }
};

TEST_F(BattlePanels, TheBestOfEachCampWearItsTitle) {
    go(Battlefield);
    // Done before the listener is loaded, so whatever this sets off is not among the messages
    // heard.
    the<CopyManager>().setPrioTitle();
    Ref<TitlesHeard> heard = new TitlesHeard;
    heard->load();
    // Only the best of camp 1002 changes from call to call. Camp 7 has no title to give, so X must
    // never turn up. The answer is the last message heard, which relies on each push causing one.
    auto tell = [&](const PlayerId& second) {
        push(GCGetBattleRsp{
            .topList = {{1001, {"A", "甲"}}, {1002, {second, "乙"}}, {1003, {"C", "丙"}}, {7, {"X", "?"}}}});
        return heard->all.back();
    };
    // Messages carry changes, not the whole state. The first names all three; when D replaces B, B
    // gets 0, which takes the title away, and D gets 203; the same list again yields an empty
    // message.
    EXPECT_EQ(tell("B"), (Titles{{"A", 202}, {"B", 203}, {"C", 204}}));
    EXPECT_EQ(tell("D"), (Titles{{"B", 0}, {"D", 203}}));
    EXPECT_EQ(tell("D"), Titles{});
    PlayerId own = the<RoleManager>().getPlayerId();
    EXPECT_EQ(tell(own), (Titles{{"D", 0}, {own, 203}}));
    wait(.1);
    EXPECT_TRUE(sees("仙界")) << "over his head";
    // Out of the battlefield he loses his own title, and the manager forgets the rest without
    // naming them.
    practiceEnterScene(*server().player(), 1001, 0);
    wait(.5);
    EXPECT_EQ(heard->all.back(), (Titles{{own, 0}}));
    EXPECT_TRUE(the<CopyManager>().getPrioTitle().empty());
    heard->dispose();
}

TEST_F(BattlePanels, TheBestCanBeChased) {
    go(Battlefield);
    tap("三界名将");
    PlayerId own = the<RoleManager>().getPlayerId();
    // He is the best of one camp himself, and an opponent is the best of another: tapping his own
    // place must ask for nothing.
    push(GCGetBattleRsp{.topList = {{1001, {own, "我"}}, {1002, {fight().fighters.back().playerId, "乙"}}}});
    forgetSent();
    tap(findNamed(own));
    EXPECT_EQ(sent<CGGetPlayerPosReq>(), 0);
    tap(findNamed(fight().fighters.back().playerId));
    EXPECT_EQ(sent<CGGetPlayerPosReq>(), 1);
    wait(.2);
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    // Stopped first, so that the next check speaks about the new answer and not about the way he
    // was already on.
    the<TaskFindWayManager>().stopFindWay();
    // This position lies in scene 1001 and not on the battlefield, so he stays where he is and is
    // told why.
    push(GCGetPlayerPosRsp{"B", 1001, {10, 10}});
    EXPECT_FALSE(the<TaskFindWayManager>().isOnWay());
    wait(1);
    EXPECT_TRUE(sees("该玩家不在当前场景"));
}

// ---- the escort

TEST_F(BattlePanels, TheEscortsPageFollowsTheEscort) {
    startsWith({"Escort"});
    go(Escort);
    EXPECT_TRUE(sees("今日剩余次数：5"));
    shot("escort-idle");
    tap("前往护送");
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    // Asks for the task at once instead of waiting until he has walked there.
    the<MsgManager>().request(CGGetEscortTaskReq{});
    wait(2);
    EXPECT_TRUE(sees("仙女品质："));
    // Ten minutes run from the start and about two seconds are gone; the last digit is left open.
    EXPECT_TRUE(sees("09:5"));
    EXPECT_FALSE(sees("今日剩余次数"));
    shot("escort-running");
    ASSERT_TRUE(the<TaskFindWayManager>().isOnWay());
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 20));
    close("EscortResult");
    wait(.2);
    EXPECT_TRUE(sees("今日剩余次数：4"));
    server().player()->setProp(RoleProp::escortTimes, 0);
    wait(.2);
    // He may be walking already, and that would look as if the tap had sent him.
    the<TaskFindWayManager>().stopFindWay();
    tap("前往护送");
    EXPECT_FALSE(the<TaskFindWayManager>().isOnWay());
    wait(1);
    EXPECT_TRUE(sees("今日护送次数已用完"));
}

TEST_F(BattlePanels, WhoIsTakenOutOnHisWayDoesNotGoBack) {
    startsWith({"Escort"});
    go(Escort);
    tap("前往护送");
    // Taken out in the middle of his walk. Three seconds later he must still be outside, so the
    // way must not lead him back in.
    practiceEnterScene(*server().player(), 1001, 0);
    wait(3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

// ---- the territory war

TEST_F(BattlePanels, TheTerritoryWarFromItsBeginningToItsEnd) {
    standIn({"GangBattleStrategy"});
    startsWith({"Guild"});
    go(Territory);
    EXPECT_TRUE(isOpen("GangBattleStrategy")) << "the first time";
    close("GangBattleStrategy");
    EXPECT_TRUE(sees("100.0%"));
    shot("territory");
    tap("前往", 2);
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    // Strong enough to bring the totem down within the 40 seconds the loop allows.
    server().player()->battle[RoleProp::attack] = 100000;
    for (int i = 0; i < 40 && the<CopyManager>().getReliveState() != 3; ++i) wait(1);
    EXPECT_EQ(the<CopyManager>().getReliveState(), 3) << "the totem is his guild's";
    the<HangupManager>().setHangup(false);
    tap("个人积分");
    wait(.3);
    EXPECT_TRUE(sees("我的资源："));
    shot("territory-resources");
    // Exchanging closes the page and sends him on his way.
    tap("兑换");
    EXPECT_FALSE(sees("我的资源："));
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    fight().secondsLeft = 1;
    wait(2);
    ASSERT_TRUE(isOpen("CopyOver"));
    shot("territory-result");
    // Nobody taps the result: it has to take him out by itself.
    wait(11);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

TEST_F(BattlePanels, AChariotCanBeLeft) {
    go(Territory);
    // It opens by itself the first time and would lie over what follows.
    close("GangBattleStrategy");
    the<MsgManager>().request(CGBuyChariotReq{71, 2});
    wait(.3);
    ASSERT_TRUE(findNamed("chariot"));
    shot("territory-chariot");
    tap(findNamed("chariot"));
    wait(.5);
    tap("确定");
    wait(.3);
    EXPECT_EQ(sent<CGCancelChariotReq>(), 1);
    EXPECT_FALSE(findNamed("chariot"));
    // A second chariot, this time lost by leaving the scene and not by giving it up: both its
    // looks and its bonus must go.
    the<MsgManager>().request(CGBuyChariotReq{72, 2});
    wait(.3);
    EXPECT_TRUE(server().player()->prop(RoleProp::avatarId)) << "he looks like one";
    practiceEnterScene(*server().player(), 1001, 0);
    wait(1.5);
    EXPECT_FALSE(server().player()->prop(RoleProp::avatarId));
    EXPECT_EQ(practiceBuffShare(*server().player(), RoleProp::attack), 0) << "only the war has chariots";
}

TEST_F(BattlePanels, TheTotemsHolderIsAskedForWhenItHasFallen) {
    struct Case {
        double rate;
        int asked;
    };
    go(Territory);
    // The holder is asked for at exactly 0. A millionth of the strength still counts as standing,
    // even if it would be shown as nothing.
    for (auto [rate, asked] : {Case{.5, 0}, Case{0.000001, 0}, Case{0, 1}}) {
        forgetSent();
        push(GCLigeanceGangScoreNotify{.totemHpRate = rate});
        EXPECT_EQ(sent<CGLigeanceTotemAffiliationReq>(), asked) << rate;
    }
    // The answer decides how he may come back: 3 if the attackers hold the totem, 0 if nobody
    // does.
    for (auto [side, state] : {std::pair{TerritorySide::Attackers, 3}, {TerritorySide::Nobody, 0}}) {
        push(GCLigeanceTotemAffiliationRsp{side});
        EXPECT_EQ(the<CopyManager>().getReliveState(), state);
    }
}

// ---- the championship

TEST_F(BattlePanels, AChampionshipsDuelGoesOnUntilOneSideHasNoLivesLeft) {
    go(Championship);
    EXPECT_TRUE(the<LockManager>().islock());
    EXPECT_TRUE(isOpen("FightWait"));
    shot("championship-start");
    // Without gold the purchase must fail, and the button must not start its wait as if it had
    // worked.
    server().player()->setProp(RoleProp::gold, 0);
    tap("使用秘药");
    wait(2);
    EXPECT_FALSE(sees("秒后可用")) << "he has none";
    server().player()->setProp(RoleProp::gold, 100);
    tap("使用秘药");
    wait(2);
    EXPECT_EQ(last<CGCrossPVPBuyBuffReq>().buffId, 83);
    EXPECT_EQ(practiceBuffShare(*server().player(), RoleProp::extraImmune), 20);
    EXPECT_TRUE(sees("秒后可用"));
    // Counts from here, so that the tap on the waiting button can be shown to send nothing
    // whatever.
    forgetSent();
    tap("秒后可用");
    EXPECT_FALSE(sentAny());
    wait(9);
    EXPECT_FALSE(the<LockManager>().islock()) << the<LockManager>().dump();
    EXPECT_TRUE(the<HangupManager>().getHangup());
    // Each of the rival's lives now ends quickly. A second death proves that he stood up again
    // after the first.
    server().player()->battle[RoleProp::attack] = 1000000;
    for (int i = 0; i < 30 && fight().fighters[1].deaths < 2; ++i) wait(1);
    EXPECT_GE(fight().fighters[1].deaths, 2) << "he comes back";
    wait(1);
    shot("championship");
    tap(findNamed("buff82"));
    wait(.3);
    EXPECT_TRUE(sees("攻击提高20%"));
    shot("championship-buff");
    for (int i = 0; i < 60 && !fight().isOver; ++i) wait(1);
    // The duel is over with the fifth death, not before.
    EXPECT_EQ(fight().fighters[1].deaths, 5);
}

TEST_F(BattlePanels, WhoDiesInAChampionshipStandsUpAgain) {
    go(Championship);
    // Past the countdown at the start, whose window would otherwise be taken for the one after a
    // death.
    wait(11);
    // The lives are told before the death, because the panel decides by them whether to show the
    // wait: with 2 it stays shut, with 3 it opens.
    auto die = [&](int lives) {
        push(GCCrossPVPUpdateLifeNotify{lives, 4});
        push(GCPlayerDeadNotify{});
        wait(.1);
    };
    die(2);
    EXPECT_FALSE(isOpen("FightWait"));
    die(3);
    EXPECT_TRUE(isOpen("FightWait"));
    shot("championship-dead");
    push(GCPlayerReliveRsp{});
    EXPECT_FALSE(isOpen("FightWait"));
}

TEST_F(BattlePanels, TheTrialsRivalStaysUnknown) {
    go(Trial);
    // The duel is not asked about at all, and the panel puts a placeholder name where the rival's
    // would be.
    EXPECT_EQ(sent<CGCrossPVPGetGameReq>(), 0);
    EXPECT_TRUE(sees("神秘选手"));
    shot("championship-trial");
    tap("使用大力丸");
    wait(1.5);
    // The purchase is asked for here too, but no wait appears on the button afterwards.
    EXPECT_EQ(sent<CGCrossPVPBuyBuffReq>(), 1);
    EXPECT_FALSE(sees("秒后可用"));
}

// ---- many bosses

TEST_F(BattlePanels, GuildsFightForManyBosses) {
    go(GrabBoss);
    EXPECT_TRUE(sees("仙盟积分排行"));
    wait(4);
    shot("grab-boss");
    int before = fight().ownScore();
    // Goes through a copy, since killing a monster may change the map it came from. Each one takes
    // its full hp in a single blow, and those of this type together bring 20 points.
    for (const auto& [id, monster] : std::map(server().player()->data<PracticeScene>().monsters))
        if (monster.objType == 0x70110003) practiceHurt(*server().player(), id, monster.hp);
    EXPECT_EQ(fight().ownScore(), before + 20) << "what the list of bosses tells";
    tap("个人排行");
    EXPECT_TRUE(sees("个人积分排行"));
    EXPECT_TRUE(sees("1: "));
    shot("grab-boss-members");
    tap("全部BOSS");
    wait(.5);
    EXPECT_TRUE(isOpen("GrabBossList"));
    shot("grab-boss-list");
    fight().secondsLeft = 1;
    wait(2.5);
    ASSERT_TRUE(isOpen(GrabBossResultData::key));
    shot("grab-boss-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    // The list was still open when the fight ended; leaving must take it along.
    EXPECT_FALSE(isOpen("GrabBossList"));
}

TEST_F(BattlePanels, TheFirstOfHisGuildIsFollowed) {
    go(GrabBoss);
    PlayerId own = the<RoleManager>().getPlayerId();
    // Another member leads and he is second, so following has somebody to go after.
    push(GCGetGrabBossInfoRsp{{}, {{1, "五个字的名", 9, "11"}, {2, "我", 3, own}}});
    tap("个人排行");
    EXPECT_TRUE(sees("1: 五个字的名 9"));
    EXPECT_TRUE(sees("尚未上榜"));
    forgetSent();
    tap("跟随");
    EXPECT_EQ(sent<CGGrabBossFollowReq>(), 1);
    wait(.2);
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    // Now he leads himself. With nobody ahead there is no request, and the button turns on
    // automatic fighting instead.
    push(GCGetGrabBossInfoRsp{{}, {{1, "我", 9, own}}});
    the<TaskFindWayManager>().stopFindWay();
    forgetSent();
    tap("跟随");
    EXPECT_EQ(sent<CGGrabBossFollowReq>(), 0);
    EXPECT_TRUE(the<HangupManager>().getHangup());
}

} // namespace
} // namespace zk
