/*
 * Plays duels of two against four, from the waiting room through the match window and the fight to
 * the result and the way back. Some tests let the practice server run the whole course; others
 * push messages with chosen numbers to see how the bars, the ranking and a match that falls
 * through are shown. A fighter's bar is the node named life and his id, and its scaleX is the
 * share of life he has left, with 0 for the fallen. Such bars are looked up only once a fight is
 * on.
 */
#include "core/EventManager.h"
#include "events/Copy.h"
#include "loaddata/Arena.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/world/LockManager.h"
#include "state/world/TargetManager.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

class TeamDuels : public TwoPlayersTest {
protected:
    // One blow far above what a foe can bear, so a single call fells him.
    void strikeDown(const ObjId& foe) { practiceHurt(hero(), foe, 100'000'000); }
    // With a maxHp of 100 the life sent in a message reads as a percentage of the bar.
    static DuelFighter fighter(const PlayerId& id, const std::string& name) {
        return {.playerId = id, .roleName = name, .serverName = "S2", .power = 120000, .maxHp = 100};
    }
};

TEST_F(TeamDuels, FromTheWaitingRoomToTheResultAndBack) {
    enterMainScreen();
    push(GCCopyActivityStateNotify{{{5010, 600}}});
    open("PVPAcrossEnter");
    wait(.3);
    tap("进入");
    wait(1.5);
    EXPECT_FALSE(isOpen("PVPAcrossEnter"));
    EXPECT_TRUE(sees("秒后开始"));
    shot("team-duel-ready");
    // Looks twice a second for up to 15 seconds, as the waiting room sets the moment of the match.
    for (int i = 0; i < 30 && !isOpen("PVPAcrossMatch"); ++i) wait(.5);
    wait(.5);
    EXPECT_TRUE(sees("匹配成功"));
    EXPECT_TRUE(sees("独孤求败"));
    shot("team-duel-match");
    wait(6);
    ASSERT_EQ(copyType(), CopyDef::PVPAcross);
    EXPECT_FALSE(isOpen("PVPAcrossMatch"));
    // Nobody may act when the fight opens; the lock has to be gone three seconds later, and a
    // failure prints what still holds it.
    EXPECT_TRUE(the<LockManager>().islock());
    wait(3);
    EXPECT_FALSE(the<LockManager>().islock()) << the<LockManager>().dump();
    shot("team-duel-fight");

    std::vector<ObjId> foes;
    for (const PracticeFighter& each : hero().data<PracticeFight>().fighters)
        if (!each.objId.empty()) foes.push_back(each.objId);
    ASSERT_EQ(foes.size(), 4u);
    for (const ObjId& foe : foes) strikeDown(foe);
    wait(1.5);
    EXPECT_EQ(findNamed("life" + foes[1])->scaleX(), 0);
    shot("team-duel-fallen");
    EXPECT_FALSE(isOpen("PVPAcrossResult")) << "one life is left";
    // Up to ten seconds for the fallen to stand again, which the bar shows by growing from 0.
    for (int i = 0; i < 100 && findNamed("life" + foes[1])->scaleX() == 0; ++i) wait(.1);
    EXPECT_GT(findNamed("life" + foes[1])->scaleX(), 0) << "they stand again";
    // Four falls have left one life, so this fifth one ends the fight.
    strikeDown(foes[0]);
    wait(1.5);
    ASSERT_TRUE(isOpen("PVPAcrossResult"));
    EXPECT_TRUE(sees("增加10积分"));
    shot("team-duel-result");
    tap("确定");
    wait(2);
    // The way back leads to the waiting room, ready for another match, and not to the town.
    EXPECT_EQ(copyType(), CopyDef::PVPAcrossReady);
}

TEST_F(TeamDuels, WhoWaitsTogetherFightsTogether) {
    open("NetState");
    enterMainScreen();
    // Waits up to 20 seconds for a match and then tells whether his friend is in it, so a match
    // with a stranger gives false.
    auto waitForMatch = [this] {
        for (int i = 0; i < 40 && !isOpen("PVPAcrossMatch"); ++i) wait(.5);
        return sees("青衫客");
    };
    practiceEnterScene(hero(), 5010, 5010);
    meet(5010);
    EXPECT_TRUE(waitForMatch());
    wait(1);
    ask(CGExitCopyReq{}); // his partner leaves
    wait(1.5);
    // With a partner gone the match is dropped and the countdown runs again.
    EXPECT_FALSE(isOpen("PVPAcrossMatch"));
    EXPECT_TRUE(sees("秒后开始"));
    practiceEnterScene(*other, 5010, 5010);
    EXPECT_TRUE(waitForMatch());
    wait(6);
    ASSERT_EQ(copyType(), CopyDef::PVPAcross);
    EXPECT_TRUE(other->shares<PracticeScene>(hero()));
    cut();
    wait(5);
    ASSERT_EQ(copyType(), CopyDef::PVPAcross);
    EXPECT_TRUE(other->shares<PracticeScene>(hero())) << "also after a broken connection";
    // Two players and four foes. Coming back after the cut must not add a seventh.
    EXPECT_EQ(hero().data<PracticeFight>().fighters.size(), 6u);
    // Asked once with the answer dropped, so that the check below is about the end brought about
    // here.
    heard<GC2v4ResultNotify>();
    practiceEndFight(hero(), true);
    frame();
    EXPECT_TRUE(heard<GC2v4ResultNotify>());
}

TEST_F(TeamDuels, HisPartnerIsNoFoeAfterALostConnection) {
    open("NetState");
    enterMainScreen();
    practiceEnterScene(hero(), 5010, 5010);
    ASSERT_TRUE(comes([this] { return copyType() == CopyDef::PVPAcross; }, 30));
    // Counts the fighters with an objId. His partner must not be among them, neither before the
    // cut nor after it.
    auto foes = [this] {
        return std::ranges::count_if(hero().data<PracticeFight>().fighters,
                                     [](const PracticeFighter& one) { return !one.objId.empty(); });
    };
    EXPECT_EQ(foes(), 4);
    cut();
    wait(5);
    EXPECT_EQ(copyType(), CopyDef::PVPAcross);
    EXPECT_EQ(foes(), 4);
}

TEST_F(TeamDuels, HeFallsAndComesBack) {
    enterMainScreen();
    practiceEnterScene(hero(), 119121, 119121);
    wait(4);
    // With 1 life left the next blow fells him, while the foes lose just 1 each and stay on their
    // feet. Then it waits up to three seconds for the window that offers to revive him.
    auto fall = [this] {
        hero().setProp(RoleProp::hp, 1);
        for (const PracticeFighter& each : hero().data<PracticeFight>().fighters)
            if (!each.objId.empty()) practiceHurt(hero(), each.objId, 1);
        for (int i = 0; i < 30 && !isOpen("Relive"); ++i) wait(.1);
        wait(1);
    };
    fall();
    ASSERT_TRUE(isOpen("Relive"));
    PlayerId own = the<RoleManager>().getPlayerId();
    EXPECT_EQ(findNamed("life" + own)->scaleX(), 0);
    shot("team-duel-dead");
    tap("入口复活");
    wait(1);
    EXPECT_EQ(findNamed("life" + own)->scaleX(), 1);
    // Falls a second time and loses while he lies there. He must still come home alive, with that
    // window closed.
    fall();
    practiceEndFight(hero(), false);
    wait(1);
    shot("team-duel-lost");
    tap("确定");
    wait(2);
    EXPECT_EQ(copyType(), CopyDef::MainScene);
    EXPECT_FALSE(isOpen("Relive"));
    EXPECT_GT(hero().prop(RoleProp::hp), 0);
}

TEST_F(TeamDuels, TheMatchCountsDownAndGoes) {
    // Static, so that the closing function can count without capturing anything; set to 0 again
    // because it outlives a single run.
    static int closed;
    closed = 0;
    PVPAcrossMatchData match{.team2 = {fighter("1", "甲")}, .time = 3, .stateName = "即将开战"};
    match.closeFunc = [] { ++closed; };
    open(match);
    // This event must not close the match window, which is still open 2.5 seconds later.
    the<EventManager>().dispatchEvent(EventName::GUIDE_CLOSE_COPY_OVER_MODULE);
    wait(2.5);
    EXPECT_TRUE(isOpen("PVPAcrossMatch") && sees("即将开战"));
    // Now 3.5 seconds have passed, more than the 3 it was given. It closes by itself and calls
    // closeFunc once.
    wait(1);
    EXPECT_FALSE(isOpen("PVPAcrossMatch"));
    EXPECT_EQ(closed, 1);
}

TEST_F(TeamDuels, TheBarsFollowTheFight) {
    enterMainScreen();
    practiceEnterScene(hero(), 119121, 119121);
    wait(4);
    PlayerId own = the<RoleManager>().getPlayerId();
    // The fifth foe is one too many for the bars and must do no harm.
    push(GCGet2v4GameInfoRsp{.team2 = {fighter(own, "我"), fighter("2", "友")},
                             .team4 = {fighter("3", "敌一"), fighter("4", "敌二"), fighter("5", "敌三"),
                                       fighter("6", "敌四"), fighter("7", "多余")},
                             .count2 = 3,
                             .count4 = 5});
    auto life = [this](const char* id) { return findNamed(std::string("life") + id)->scaleX(); };
    // Sets the life that is left; it doesn't subtract.
    auto hurt = [this](const char* id, int hp) { push(GCPlayerAttrBroadcast{id, {{RoleProp::hp, hp}}}); };
    // 40 of 100 gives .4, and 150 is cut to a full bar. The last two have no bar and must be
    // passed over.
    hurt("3", 40), hurt("4", 150), hurt("7", 10), hurt("nobody", 10);
    EXPECT_FLOAT_EQ(life("3"), .4f);
    EXPECT_FLOAT_EQ(life("4"), 1);
    push(GCUpdate2v4GameInfoNotify{.die = "3", .kill = own, .count2 = 3, .count4 = 4});
    // A late message about life must not raise the bar of someone who has fallen.
    hurt("3", 80);
    EXPECT_FLOAT_EQ(life("3"), 0) << "the dead have none";
    push(GCObjStatusNotify{"3", 8});
    hurt("3", 80);
    EXPECT_FLOAT_EQ(life("3"), 0);
    // This status lets the bar follow again, but it stays at 0 until the next message about life,
    // where 80 of 100 gives .8.
    push(GCObjStatusNotify{"3", 0});
    EXPECT_FLOAT_EQ(life("3"), 0);
    hurt("3", 80);
    EXPECT_FLOAT_EQ(life("3"), .8f);
    frame();
    shot("team-duel-bars");
    the<TargetManager>().setCurrSelectObjId(own);
    // Tapping a friend's name leaves nobody chosen, while a foe's name chooses him by his id.
    tap("友");
    EXPECT_EQ(the<TargetManager>().getCurrSelectObjId(), "") << "no foe";
    tap("敌二");
    EXPECT_EQ(the<TargetManager>().getCurrSelectObjId(), "4");
}

TEST_F(TeamDuels, AMatchIsCalledOff) {
    enterMainScreen();
    practiceEnterScene(hero(), 5010, 5010);
    wait(1);
    push(GC2v4MatchNotify{{fighter("1", "甲")}, {fighter("2", "乙")}});
    frame();
    EXPECT_TRUE(isOpen("PVPAcrossMatch"));
    // The match window goes, and the countdown starts anew from the 20 in this message.
    push(GC2v4MatchFailedNotify{20});
    wait(.5);
    EXPECT_FALSE(isOpen("PVPAcrossMatch"));
    EXPECT_TRUE(sees("20秒后开始"));
    practiceEndFight(hero(), true); // the room closes
    wait(1);
    ASSERT_TRUE(isOpen("PVPAcrossAward"));
    shot("team-duel-award");
    close("PVPAcrossAward");
    // He has closed the award and does nothing more, so the game has to bring him back to the main
    // scene.
    wait(14);
    EXPECT_EQ(copyType(), CopyDef::MainScene) << "nobody stays behind";
}

TEST_F(TeamDuels, TheRankingTellsWhoHasFought) {
    // Comes before the window is opened, so his own rank and score have to be kept until then.
    push(GCGet2v4InfoRsp{.rank = 7, .score = 42});
    open("PVPAcrossScordRank");
    wait(.3);
    EXPECT_EQ(sent<CGGet2v4RankReq>(), 1);
    DuelFighter idle = fighter("1", "看客"), second = fighter("2", "探花");
    second.score = 4;
    DuelFighter first = fighter("3", "状元");
    first.score = 9;
    // The idle one stands between the others and was given no score, so he has to be left out.
    push(GCGet2v4RankRsp{{first, idle, second}});
    wait(.2);
    EXPECT_TRUE(sees("S2.探花"));
    EXPECT_FALSE(sees("看客"));
    EXPECT_TRUE(sees("我的排名: 7") && sees("积分：42"));
    // An empty ranking must clear the rows of the one before.
    push(GCGet2v4RankRsp{});
    wait(.2);
    EXPECT_FALSE(sees("探花"));
    close("PVPAcrossScordRank");
    open("PVPAcrossScordRank");
    wait(.5);
    shot("team-duel-ranking");
}

} // namespace
} // namespace zk
