/*
 * Plays what a hero does outside of copies, mostly by tapping as a player would, and checks the
 * result on the screen, in the client's managers or at the practice server. What is on in the town
 * depends on the hour, so startAt sets the clock first and then enters the game. Tests of an event
 * begin within its time, check that it gives something, and move the clock past its end. The tests
 * of the soul and the skills need no hour and work on the server's player directly.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Buffs.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/CityCollect.h"

namespace zk {
namespace {

constexpr ItemId Chest = 0x20120001;

// What goes on outside of copies, each from its first tap to its end.
class OpenWorld : public PlayerTest {
protected:
    void startAt(int hour, int minute) {
        // Set before he enters, so that the login already sees this hour. With a fixed date the
        // result doesn't depend on the day of the run.
        the<Clock>().stopByHand(Date::at(2026, 12, 22, hour, minute, 0));
        // Has to be in place before the game is entered, since it is called for a new role. It
        // gives him the level.
        server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 92); };
        enterMainScreen();
    }
    static int sceneId() { return the<WorldManager>().getQuarnel().getWorldId(); }
    // Aims at the figure under its name: half the label's width across and 30 below its origin, in
    // the label's own coordinates.
    void tapBelow(Node* name) { tapAt(name->toScreen({name->width() / 2, -30})); }
    std::int64_t exp() { return the<RoleManager>().getProp(RoleProp::exp); }
};

TEST_F(OpenWorld, ChestsAreCollected) {
    startAt(17, 5);
    // Two chests are enough to finish. The counter 0/2 awaited next shows that the changed table
    // is in use.
    require<CityCollectConfig>().find(1)->collectCount = 2;
    waitFor("0/2", 3);
    tap("前往采集");
    // Waits up to 15 seconds for a chest. Running out is no failure here, the ASSERT on chest()
    // below catches it.
    for (int i = 0; i < 30 && !find("宝箱", 1); ++i) wait(.5);
    wait(6);
    shot("chests");
    auto chest = [&]() -> Node* { // the first one that no panel hides
        // find counts its matches from 1 and the loop ends with the last. A match may have a
        // longer text, so the shown text is compared as a whole. A chest at x = 900 is passed
        // over, as the limit is 860, and nullptr is returned when none fits.
        for (int which = 1; Node* next = find("宝箱", which); ++which)
            if (Point at = next->toScreen({0, 0});
                next->shownText() == "宝箱" && at.x > 320 && at.x < 860 && at.y > 160 && at.y < 600)
                return next;
        return nullptr;
    };
    for (int taken = 0; taken < 2; ++taken) {
        // The first round waits for 1/2 and the second for 2/2. After the last chest the notice
        // may already be there instead, so that counts as well.
        auto isTaken = [&] { return sees(std::to_string(taken + 1) + "/2") || sees("不能再采集了"); };
        for (int tries = 0; tries < 4 && !isTaken(); ++tries) { // somebody may stand in the way of a tap
            ASSERT_TRUE(chest());
            tapBelow(chest());
            comes(isTaken, 8);
        }
        wait(.5); // until the taken one is gone
    }
    waitFor("不能再采集了", 5);
    // One for the whole task, not one for each of the two chests.
    EXPECT_EQ(server().player()->itemCount(Chest), 1);
    shot("chests-done");
    tap("确定");
    wait(1.5);
    EXPECT_FALSE(find("宝箱", 1) && find("宝箱", 1)->shownText() == "宝箱") << "the rest is gone";
}

TEST_F(OpenWorld, PeopleOfTheTownAnswerWhenTheyAreTapped) {
    constexpr int FineStone = 10012; // begins with the smith
    constexpr std::string_view Smith = "铁匠 石破山";
    startAt(10, 0);
    for (int visit = 0; visit < 2; ++visit) { // also without another one in between
        ASSERT_TRUE(find(Smith));
        tapBelow(find(Smith));
        EXPECT_TRUE(comes([&] { return isOpen("Forge"); }, 8));
        close("Forge");
        wait(.5);
    }
    // The same tap as before now has to open a talk, as the smith has a task to offer.
    practiceOfferTask(*server().player(), FineStone);
    wait(.2);
    tapBelow(find(Smith));
    EXPECT_TRUE(comes([&] { return isOpen("TaskTalk"); }, 8)) << "what he wants comes first";
    EXPECT_FALSE(isOpen("Forge"));
}

TEST_F(OpenWorld, TheBonfireWarmsTheCity) {
    startAt(20, 18);
    waitFor("累计获得经验", 3);
    waitFor("篝火", 3);
    std::int64_t before = exp();
    wait(6);
    EXPECT_GT(exp(), before);
    shot("bonfire");
    // With the six seconds before and the three after it that makes 124, a little over two minutes
    // from 20:18, and the fire has to be out.
    the<Clock>().advance(115);
    wait(3);
    EXPECT_FALSE(sees("累计获得经验"));
    EXPECT_FALSE(sees("篝火"));
}

TEST_F(OpenWorld, TheHotSpringIsVisited) {
    startAt(21, 25);
    waitFor("灵泉沐浴", 5);
    wait(1);
    tap("立即前往");
    wait(2);
    ASSERT_EQ(sceneId(), CopyDef::COPY_SPRING);
    std::int64_t before = exp();
    wait(6);
    EXPECT_GT(exp(), before);
    shot("hot-spring");
    // Five minutes from 21:25 lead to 21:30. He must then be back in the town without doing
    // anything.
    the<Clock>().advance(300);
    wait(3);
    EXPECT_EQ(sceneId(), CopyDef::RoastID) << "it has closed";
}

TEST_F(OpenWorld, HeHuntsWhereMonstersStand) {
    startAt(12, 30);
    waitFor("野外挂机", 5);
    wait(1);
    shot("hunting-icon");
    tap("前往万兽山挂机");
    wait(2);
    EXPECT_NE(sceneId(), CopyDef::RoastID);
    std::int64_t before = exp();
    wait(15);
    EXPECT_GT(exp(), before);
    tap(findNamed("exit"));
    wait(1);
    // Leaving may ask for a confirmation, so the button is tapped just when it is there.
    if (sees("确定")) tap("确定");
    wait(3);
    EXPECT_EQ(sceneId(), CopyDef::RoastID);
}

TEST_F(OpenWorld, HisSoulTakesAPartOfWhatHitsHim) {
    enterMainScreen();
    PracticePlayer& hero = *server().player();
    ObjId wolf = practicePlace(hero, {}, 0x70010001, practicePosition(hero)).objId;
    auto soul = [&hero] { return hero.prop(RoleProp::mp); };
    hero.setProp(RoleProp::hp, hero.prop(RoleProp::maxHp));
    std::int64_t whole = soul();
    // Makes the wolf attack him at once instead of waiting until it notices him. His soul was read
    // before, while nothing had hit him yet.
    hero.data<PracticeScene>().angry[wolf] = hero.role.playerId;
    wait(3);
    std::int64_t hurt = soul();
    EXPECT_LT(hurt, whole);
    // Both the wolf and its anger are taken away, so that nothing hits him while he recovers.
    hero.data<PracticeScene>().monsters.erase(wolf);
    hero.data<PracticeScene>().angry.clear();
    wait(12);
    EXPECT_GT(soul(), hurt) << "it recovers with him";
}

TEST_F(OpenWorld, SomeSkillsHelpWhoCastsThem) {
    enterMainScreen();
    PracticePlayer& hero = *server().player();
    // The request goes out through the client as in play, aimed at his own place, and the wait
    // gives its effect time to come back.
    auto cast = [&](int skill) {
        the<MsgManager>().request(
            CGUseSkillReq{.casterId = hero.role.playerId, .skillType = skill, .destPos = practicePosition(hero)});
        wait(.2);
    };
    std::int64_t most = hero.prop(RoleProp::maxHp);
    // At full life a healing skill would show nothing. With 1000 at most he starts at 500 and must
    // reach 700 or more.
    hero.setProp(RoleProp::hp, most / 2);
    cast(2004);
    EXPECT_GE(hero.prop(RoleProp::hp), most / 2 + most / 5);
    cast(1004);
    EXPECT_EQ(practiceBuffShare(hero, RoleProp::extraImmune), 30);
    // A reference to the hero's live record, so it shows later changes, while before keeps a copy
    // of the old value.
    int& speed = the<WorldManager>().getHero()->info()->record.speed;
    int before = speed;
    cast(1005);
    // Two fifths faster, in whole numbers: 300 would become 420.
    EXPECT_EQ(speed, before * 14 / 10);
    wait(9);
    EXPECT_EQ(speed, before);
    EXPECT_EQ(practiceBuffShare(hero, RoleProp::extraImmune), 0);
}

TEST_F(OpenWorld, TheMapLeadsToSomebody) {
    constexpr Point Escorts{2980, 1870}; // far beyond the screen's edge
    startAt(9, 0);
    tap("云梦镇(1线)");
    wait(.5);
    EXPECT_TRUE(sees("前往幽风谷"));
    shot("small-map");
    ObjId meant;
    Ref<Disposable> walker = new Disposable;
    // The listener writes into a local variable. walker is its owner, by which it is removed once
    // the two names have been tried.
    the<EventManager>().addEventListener<FindWayEvent>(EventName::MAP_FIND_WAY_TO_OBJ, walker.get(),
                                                       [&meant](const FindWayEvent& way) { meant = way.toObjId; });
    for (auto [name, id] : {std::pair{"红娘", "60106"}, {"镇长", "60101"}}) { // they stand close together
        tap(name);
        EXPECT_EQ(meant, id);
    }
    the<EventManager>().removeAll(walker.get());
    tap("镖头");
    auto away = [&] { return distance(the<WorldManager>().getHero()->getPosition(), Escorts); };
    // He stops short of whom he walks to, so being within 150 counts as having arrived. On failure
    // the distance left is printed.
    EXPECT_TRUE(comes([&] { return away() < 150; }, 30)) << away();
    ASSERT_TRUE(comes([&] { return isOpen("EscortEnter"); }, 5)) << "he speaks to him";
    close("EscortEnter");
    tap("前往落霞原");
    EXPECT_TRUE(comes([&] { return sceneId() == 1002; }, 30));
    EXPECT_FALSE(isOpen("SmallMap")) << "it is another scene's";
}

// The boss grounds: each boss has a line of its own.
TEST_F(OpenWorld, TheLineIsChanged) {
    constexpr int Bosses = 105020;
    startAt(8, 0);
    the<WorldManager>().enterWorld({.worldId = Bosses});
    wait(2);
    ASSERT_EQ(sceneId(), Bosses);
    tap("查看BOSS");
    wait(.3);
    shot("monster-list");
    tap("前往");
    wait(.5);
    // He is already walking when the line is changed, so the change has to work in the middle of a
    // way.
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    tap("切换BOSS");
    wait(.5);
    tap("金翅雕王");
    wait(.3);
    tap("挑战");
    wait(3);
    shot("line-changed");
    // Just that he has left the first line is checked, not which one he has come to.
    EXPECT_NE(sceneId(), Bosses) << testing::PrintToString(texts());
}

} // namespace
} // namespace zk
