/*
 * Plays the escort of a fairy through a practice server: choosing her quality, walking the way,
 * losing her to bandits, another player or the clock, and taking up the next one. Escorts has one
 * client for the hero and a second player, other, who acts through ask(), while the hero's own
 * requests go through MsgManager. EscortsOfTwo gives each player a client, and code meant for the
 * second one runs inside second->turn(). The tests rest on a clock stopped at a known hour and
 * moved on by waiting, so the lengths and order of the waits matter. Counters and money are read
 * before a deed and compared afterwards.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Escort.h"
#include "protocol/Combat.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/RoleProp.h"
#include "state/copy/EscortManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoClientsTest.h"
#include "support/TwoPlayersTest.h"
#include "tables/Escort.h"

namespace zk {
namespace {

constexpr int Scene = CopyDef::COPY_ID_ESCORT;

class Escorts : public TwoPlayersTest {
protected:
    // Ten in the morning is the starting point for the tests that reckon with the time of day. Ten
    // o'clock lies before the doubled pay at two, and fifteen hours later it is one o'clock of the
    // next day.
    void SetUp() override {
        the<Clock>().stopByHand(Date::at(2026, 12, 21, 10, 0, 0));
        startsWith({"Escort", "Bag"});
    }
    // The wait lets the client follow the server into the scene before a test asks for anything
    // there.
    void goThere() {
        enterMainScreen();
        practiceEnterScene(hero(), Scene, Scene);
        wait(1);
    }
    static int sceneId() { return the<WorldManager>().getQuarnel().getWorldId(); }
    std::int64_t own(int key) { return the<RoleManager>().getProp(key); }
    // One point of life is left, so that the next blow which lands ends the fight whatever its
    // strength.
    void weaken(PracticePlayer& victim) { victim.setProp(RoleProp::hp, 1); }
    // The other one stands beside the hero.
    void joinHero() {
        join();
        practiceEnterScene(*other, Scene, Scene, 1, practicePosition(hero()));
        wait(1.5);
    }
    // The hero has set out, and the other one stands before him.
    void meetRobber() {
        // The hero may have taken some steps in the tenth of a second before he is stopped, so the
        // other one is set down a second time, at the place where the hero now stands.
        goThere();
        joinHero();
        the<MsgManager>().request(CGGetEscortTaskReq{});
        wait(.1);
        the<TaskFindWayManager>().stopFindWay(); // before he comes to the bandits
        practiceEnterScene(*other, Scene, Scene, 1, practicePosition(hero()));
        wait(1.2);
    }
    // The blow is aimed by targetId. destPos is the striker's own position, which serves because
    // the two stand together after meetRobber().
    void strikeHero() {
        ask(CGUseSkillReq{.casterId = other->role.playerId,
                          .skillType = 2001,
                          .skillLevel = 1,
                          .destPos = practicePosition(*other),
                          .targetId = hero().role.playerId});
    }
};

// The clock begins twenty seconds before two o'clock. The early waits must leave 520000 on show
// before the hour strikes, and the wait of twenty seconds carries it past. From then on twice
// 520000, that is 1040000, has to appear in the open window and in one opened later.
TEST_F(Escorts, WhatIsShownBeforeTheWayFollowsTheTime) {
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 13, 59, 40));
    goThere();
    open(EscortData{the<EscortManager>().getTakeNpcId()});
    wait(.6);
    EXPECT_TRUE(sees("520000"));
    hero().addItem(require<EscortPrizeConfig>().find(40)->normalRefresh.itemId, 7);
    wait(.3);
    shot("escort-bought");
    wait(20);
    EXPECT_TRUE(sees("1040000")) << "escorts pay twice as much from now on";
    open("EscortModify");
    wait(.3);
    EXPECT_TRUE(sees("1040000")) << "here as well";
}

// From the town to the end of the way and back to its beginning.
TEST_F(Escorts, IsTakenBetteredWalkedAndPaid) {
    enterMainScreen();
    // The stock is given before the window opens, since the loop further down may refresh up to
    // forty times.
    hero().addItem(require<EscortPrizeConfig>().find(40)->normalRefresh.itemId, 50);
    open("EscortEnter");
    wait(.5);
    shot("escort-enter");
    tap("进入");
    wait(2);
    ASSERT_EQ(sceneId(), Scene);
    EXPECT_FALSE(isOpen("EscortEnter"));
    tap("前往护送");
    ASSERT_TRUE(comes([&] { return isOpen("Escort"); }, 10));
    wait(.6);
    EXPECT_TRUE(sees("剩余护送次数："));
    shot("escort-take");
    // How many refreshes it takes isn't fixed, so the loop stops at quality 4 or after forty
    // rounds, about twenty seconds in all. A confirmation doesn't have to come up each time, hence
    // the look for it before the tap. The ASSERT behind the loop tells a lucky end from one that
    // ran out of rounds.
    for (int i = 0; i < 40 && own(RoleProp::nextEscortQuality) < 4; ++i) {
        tap("刷新品质");
        wait(.2);
        if (find("确定")) tap("确定");
        wait(.3);
    }
    ASSERT_EQ(own(RoleProp::nextEscortQuality), 4);
    shot("escort-best");
    // Both are read after the refreshing and before the start, so that the differences below
    // belong to this one escort.
    std::int64_t times = own(RoleProp::escortTimes), taels = own(RoleProp::tael);
    tap("开始护送");
    wait(1);
    EXPECT_FALSE(isOpen("Escort"));
    ASSERT_TRUE(the<EscortManager>().getEscortInfo());
    EXPECT_EQ(own(RoleProp::escortTimes), times - 1);
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay()) << "he sets out by himself";
    wait(1.5);
    shot("escort-way");
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 20));
    EXPECT_TRUE(sees("护送成功"));
    EXPECT_TRUE(sees("极品"));
    EXPECT_GT(own(RoleProp::tael), taels);
    shot("escort-result");
    tap("确定");
    ASSERT_TRUE(comes([&] { return isOpen("Escort"); }, 20)) << "back to take the next one";
}

TEST_F(Escorts, BanditsGoForWhoPasses) {
    goThere();
    // Without defence the bandits' blows are sure not to be softened by what he wears.
    hero().battle[RoleProp::defense] = 0;
    the<MsgManager>().request(CGGetEscortTaskReq{});
    wait(.3);
    the<TaskFindWayManager>().stopFindWay();
    auto& bandits = hero().data<PracticeScene>().monsters;
    int angry = 0;
    // Monsters whose id begins with 'm' stay where they are. The others are put on the hero's own
    // spot, since he has been stopped and won't walk into their reach.
    for (auto& [id, bandit] : bandits)
        if (id[0] != 'm') bandit.pos = practicePosition(hero());
    wait(1.5);
    // The map leads from a monster to the player it is after. The comparison adds one for each
    // that has chosen the hero, and the count comes before he is weakened, for the map has to be
    // empty once he has been robbed.
    for (const auto& [id, whom] : hero().data<PracticeScene>().angry) angry += whom == hero().role.playerId;
    EXPECT_GE(angry, 3);
    weaken(hero());
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 8));
    EXPECT_TRUE(sees("仙女被劫走了"));
    EXPECT_TRUE(hero().data<PracticeScene>().angry.empty()) << "he comes to rest before the next one";
    shot("escort-robbed");
}

TEST_F(Escorts, HittingAndToughnessCountAgainstAnotherPlayer) {
    // 8000 stands for 80 percent and three times as much for 240. The life is far larger than the
    // other values here, so that a blow can be measured by what is missing from it.
    constexpr std::int64_t Life = 10'000'000, Sure = 8000; // hundredths of a percent
    meetRobber();
    // Sets one value, fills the hero's life again, has him struck once and returns the loss. As
    // each call sets its value and the life anew, the two calls within one comparison don't depend
    // on which of them runs first.
    auto takes = [&](int key, PracticePlayer& whose, std::int64_t value) {
        whose.battle[key] = value;
        hero().battle[RoleProp::mp] = 0;
        hero().battle[RoleProp::maxHp] = hero().battle[RoleProp::hp] = Life;
        strikeHero();
        return Life - hero().prop(RoleProp::hp);
    };
    hero().battle[RoleProp::dodge] = Sure;
    // A factor of two leaves room for chance and rounding: if a sure hand takes 1000, one without
    // any hitting must take less than 500.
    EXPECT_LT(takes(RoleProp::hitRatio, *other, 0) * 2, takes(RoleProp::hitRatio, *other, Sure));
    other->battle[RoleProp::crit] = 3 * Sure;
    EXPECT_GT(takes(RoleProp::tenacit, hero(), 0), takes(RoleProp::tenacit, hero(), 3 * Sure) * 2);
}

// The escort lasts about ten minutes. The wait covers 600 seconds, and the thirty after it allow
// for the end to be told. He is stopped first, or he would arrive long before.
TEST_F(Escorts, TimeRunsOut) {
    goThere();
    the<MsgManager>().request(CGGetEscortTaskReq{});
    wait(.1);
    the<TaskFindWayManager>().stopFindWay();
    wait(600);
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 30));
    EXPECT_TRUE(sees("护送时间已到"));
}

TEST_F(Escorts, HeRobsAnother) {
    goThere();
    joinHero();
    // This time the other one takes the escort, as ask() speaks for him, and the hero becomes the
    // robber.
    ask(CGGetEscortTaskReq{});
    wait(1.5);
    const WorldObj* victim = the<WorldManager>().getObj(other->role.playerId);
    ASSERT_TRUE(victim);
    // The two must be of different camps in the client's eyes.
    EXPECT_NE(victim->info()->record.camp, the<WorldManager>().getHero()->info()->record.camp);
    shot("escort-another");
    std::int64_t left = own(RoleProp::robTimes), taels = own(RoleProp::tael);
    other->setProp(RoleProp::hp, 1);
    MapPos at = practicePosition(hero());
    the<MsgManager>().request(CGUseSkillReq{.casterId = hero().role.playerId,
                                            .skillType = 1001,
                                            .skillLevel = 1,
                                            .destPos = at,
                                            .targetId = other->role.playerId});
    wait(2);
    EXPECT_EQ(own(RoleProp::robTimes), left - 1);
    EXPECT_GT(own(RoleProp::tael), taels);
    // Exactly one: an escort that was closed twice would show here.
    EXPECT_EQ(heard<GCCommitEscortTaskRsp>(), 1);
    EXPECT_TRUE(sees("您劫走了青衫客护送的仙女"));
    shot("escort-robs");
}

TEST_F(Escorts, HeIsRobbedByAnother) {
    meetRobber();
    std::int64_t left = other->prop(RoleProp::robTimes);
    weaken(hero());
    strikeHero();
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 4));
    EXPECT_TRUE(sees("仙女被劫走了"));
    EXPECT_EQ(other->prop(RoleProp::robTimes), left - 1);
    EXPECT_EQ(heard<GCRobEscortNotify>(), 1);
}

TEST_F(Escorts, ABanditsLastBlowLeavesTheLootToWhoFoughtHim) {
    meetRobber();
    std::int64_t left = other->prop(RoleProp::robTimes);
    // This first blow makes the other one a fighter in the matter. The hero has to survive it,
    // which the next line makes sure of, or the bandit would have nothing left to finish.
    strikeHero();
    ASSERT_GT(hero().prop(RoleProp::hp), 1);
    PracticeScene& scene = hero().data<PracticeScene>();
    auto bandit = std::ranges::find_if(scene.monsters, [](const auto& one) { return one.first[0] != 'm'; });
    ASSERT_NE(bandit, scene.monsters.end());
    bandit->second.pos = practicePosition(hero());
    // The bandit is set on the hero by hand, so that the test needn't wait for him to notice
    // anybody. Only then is the hero weakened, and the last blow is the bandit's.
    scene.angry[bandit->first] = hero().role.playerId;
    weaken(hero());
    ASSERT_TRUE(comes([&] { return isOpen("EscortResult"); }, 4));
    EXPECT_EQ(other->prop(RoleProp::robTimes), left - 1);
    EXPECT_EQ(heard<GCRobEscortNotify>(), 1);
}

TEST_F(Escorts, ANewDayBringsNewTimes) {
    enterMainScreen();
    hero().setProp(RoleProp::escortTimes, 0);
    hero().setProp(RoleProp::robTimes, 0);
    wait(.5);
    // Fifteen hours from ten in the morning lead to one o'clock of the next day. The counters were
    // set to 0 before, so whatever is read afterwards has come with the new day.
    the<Clock>().advance(15 * 3600);
    wait(2);
    EXPECT_EQ(own(RoleProp::robTimes), 3);
    EXPECT_EQ(own(RoleProp::escortTimes), 5) << "two of them for his VIP level";
    // At the first level the five were three and two more. Level 15 makes them seven, that is four
    // more than the three, without another change of day.
    hero().setProp(RoleProp::vipLevel, 15);
    wait(1.2);
    EXPECT_EQ(own(RoleProp::escortTimes), 7) << "which has risen during the day";
}

TEST_F(Escorts, TheNextOneIsBetteredBeforehand) {
    enterMainScreen();
    open("EscortEnter");
    tap("刷新品质");
    wait(.5);
    EXPECT_TRUE(sees("碧萝仙子"));
    shot("escort-better");
    std::int64_t gold = own(RoleProp::gold);
    // The leap to quality 4 costs 50 gold whatever the quality was. A second tap finds nothing
    // better to buy and is answered with a message.
    tap("50元宝直升");
    wait(.5);
    EXPECT_EQ(own(RoleProp::nextEscortQuality), 4);
    EXPECT_EQ(own(RoleProp::gold), gold - 50);
    tap("50元宝直升");
    wait(.5);
    EXPECT_TRUE(sees("当前已是最高品质"));
    tap("开始护送");
    wait(2);
    EXPECT_EQ(sceneId(), Scene) << "he is taken to where the way begins";
    EXPECT_TRUE(the<EscortManager>().getEscortInfo());
    EXPECT_FALSE(isOpen("EscortEnter")) << "nothing lies over the way";
}

// He has left it standing: the main screen counts its time, and leads back to it.
TEST_F(Escorts, GoesOnWhileHeIsElsewhere) {
    goThere();
    the<MsgManager>().request(CGGetEscortTaskReq{});
    wait(.3);
    the<TaskFindWayManager>().stopFindWay();
    the<MsgManager>().request(CGExitCopyReq{});
    ASSERT_TRUE(comes([&] { return isOpen("MainEscort"); }, 4));
    wait(.5);
    EXPECT_EQ(sceneId(), CopyDef::RoastID);
    EXPECT_TRUE(sees("仙女品质："));
    // The beginning of the text is enough: it fits anything from 09:50 to 09:59, so the test
    // doesn't hang on the exact second.
    EXPECT_TRUE(sees("09:5"));
    EXPECT_FALSE(the<TaskFindWayManager>().isOnWay()) << "he is free to go about";
    shot("escort-elsewhere");
    // The same button hides the escort's panel and brings it back. The second tap is needed
    // because the button to go on with the escort is on that panel.
    tap("切换");
    wait(.3);
    EXPECT_FALSE(isOpen("MainEscort"));
    tap("切换");
    wait(.3);
    tap("自动护送");
    wait(2);
    EXPECT_EQ(sceneId(), Scene);
    EXPECT_FALSE(isOpen("MainEscort"));
    EXPECT_TRUE(comes([&] { return isOpen("EscortResult"); }, 30)) << "and brings her to the end of the way";
    tap("确定");
    the<MsgManager>().request(CGExitCopyReq{});
    wait(2);
    EXPECT_FALSE(isOpen("MainEscort"));
}

// One escorts, the other robs him, each with his own hands.
class EscortsOfTwo : public TwoClientsTest {
protected:
    // Skill is started as well, because the robber strikes by tapping a skill button on his own
    // screen.
    void SetUp() override {
        the<Clock>().stopByHand(Date::at(2026, 12, 21, 10, 0, 0));
        startsWith({"Escort", "Bag", "Skill"});
        enterMainScreen();
        joinMainScreen();
    }
};

TEST_F(EscortsOfTwo, OneIsRobbedByTheOther) {
    each([&] { open("EscortEnter"); });
    both(.5);
    each([&] { tap("进入"); });
    both(2);
    tap("前往护送");
    ASSERT_TRUE(becomes([&] { return isOpen("Escort"); }, 10));
    both(.5);
    // This has to happen before the escort begins, while no bandit has a reason to follow him.
    for (auto& [id, bandit] : first->data<PracticeScene>().monsters)
        if (id[0] != 'm') bandit.pos = {9000, 9000}; // they leave him to the other one
    tap("开始护送");
    both(.4);
    tap("确认护送");
    both(1);
    ASSERT_TRUE(the<EscortManager>().getEscortInfo());
    the<TaskFindWayManager>().stopFindWay(); // he waits for somebody
    both(1.5);
    MapPos at = practicePosition(*first);
    // The robber stands 150 to the side: a victim at x 1000 would have him at 850. They don't
    // cover each other, and he is still near enough to strike.
    practiceSetPosition(*other, {at.x - 150, at.y});
    both(.5);
    std::int64_t left = other->prop(RoleProp::robTimes), taels = other->prop(RoleProp::tael);
    // Inside the turn the managers are those of the second client, so the target is selected for
    // the robber and not for the victim.
    second->turn([&] {
        shot("escort-two-victim");
        the<WorldManager>().selectObj(first->role.playerId);
    });
    both(.3);
    // He is weakened only after the robber has chosen his target, so that the one tap on the skill
    // decides it.
    first->setProp(RoleProp::hp, 1);
    second->turn([&] { tap(findNamed("Skill1")); });
    ASSERT_TRUE(becomes([&] { return isOpen("EscortResult"); }, 8));
    both(.4);
    EXPECT_TRUE(sees("仙女被劫走了"));
    shot("escort-two-robbed");
    otherReads("您劫走了");
    second->turn([&] { shot("escort-two-robber"); });
    EXPECT_EQ(other->prop(RoleProp::robTimes), left - 1);
    EXPECT_GT(other->prop(RoleProp::tael), taels);
    tap("确定");
    both(1);
    shot("escort-two-after");
    tap("原地复活");
    both(1.5);
    shot("escort-two-again");
    EXPECT_TRUE(becomes([&] { return isOpen("Escort"); }, 10)) << "he takes the next one";
}

} // namespace
} // namespace zk
