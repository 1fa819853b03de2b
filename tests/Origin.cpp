/*
 * Tests the origins: choosing a chapter, moving the carousel to one, raising it with experience,
 * fighting for one and seeing its skill revealed. SetUp prepares the role for them before the
 * login. The tests act at the server, through player() and the practice functions, and look at the
 * client, so short waits between the two let the messages arrive. Where the table or the player is
 * changed, that comes before the step that depends on it.
 */
#include "loaddata/Origin.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Homeland.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "state/copy/CopySceneManager.h"
#include "state/growth/OriginManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "support/PlayerTest.h"
#include "tables/Role.h"

namespace zk {
namespace {

class Origin : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Origin"});
        enterGame();
        wait(.2);
    }
    PracticePlayer& player() { return *server().player(); }
};

TEST_F(Origin, AChapterIsChosen) {
    ASSERT_TRUE(open(OriginLoadData{}));
    wait(.4);
    shot("origin-chapters");
    tap("战源篇"); // its plate does nothing
    EXPECT_TRUE(sees("祖源篇"));
    // Measured from the middle of a screen of 1280 by 720. The 190 belong to a width of 960 and
    // become about 253, so the tap is at x = 397, y = 340.
    tapAt({640 - 190 * 1280 / 960.f + 10, 360 - 20});
    wait(1.2);
    shot("origin-chapter-2");
    EXPECT_TRUE(sees("战源·贪狼"));
    EXPECT_TRUE(sees("前往夺回")) << "the one before it is won";
}

TEST_F(Origin, TheCarouselGoesToTheAskedOne) {
    ASSERT_TRUE(open(OriginLoadData{.openPage = 2, .index = 1, .id = 10003}));
    wait(.2);
    // Read in the middle of the movement: after .2 seconds another one is still selected, and
    // after .7 the asked one has to be.
    EXPECT_NE(the<OriginManager>().getCurSelectedOriginId(), 10003) << "on its way";
    wait(.5);
    shot("origin-chapter-1");
    EXPECT_EQ(the<OriginManager>().getCurSelectedOriginId(), 10003);
    EXPECT_TRUE(sees("炎龙破"));
    EXPECT_FALSE(sees("前往夺回"));
}

TEST_F(Origin, AWonOneIsRaised) {
    ASSERT_TRUE(open(OriginLoadData{.openPage = 2, .index = 2, .id = 20001}));
    wait(.5);
    shot("origin-upgrade");
    EXPECT_EQ(the<SkillManager>().getSkillLevel(113011), 1) << "its skill is his";
    EXPECT_TRUE(sees("150/200"));
    tap("升级");
    // The client itself holds the request back at 150 of 200, the server isn't asked.
    EXPECT_EQ(sent<CGUpBenSourceReq>(), 0) << "too little experience";
    // Three kills bring 60, as the numbers below show: 150 + 60 = 210, of which the new level
    // takes 200 and leaves 10 of 400.
    for (int i = 0; i < 3; ++i) practiceOriginKill(player(), 0x70010001);
    wait(.2);
    tap("升级");
    wait(.2);
    EXPECT_TRUE(sees("LV:2"));
    EXPECT_TRUE(sees("10/400"));
}

TEST_F(Origin, SomeBringMoreFromTheHomelandAndFromMonsters) {
    practiceOriginCopy(player(), 0); // all that aren't fought for
    player().setProp(RoleProp::homeTreeTeal, 1000);
    std::int64_t tael = player().prop(RoleProp::tael);
    the<MsgManager>().request(CGGetHomeTreeAwardsReq{});
    wait(.1);
    EXPECT_EQ(player().prop(RoleProp::tael), tael + 1050) << "5 percent";
    // The rate is raised in the table so that the drop no longer depends on luck: twenty monsters
    // have to leave twenty drops.
    require<OriginConfig>().find(30002)->addDropRate.front().value = 100;
    for (int i = 0; i < 20; ++i) {
        ObjRecord monster = practicePlace(player(), "", 0x70010001, practicePosition(player()));
        practiceHurt(player(), monster.objId, monster.hp);
    }
    EXPECT_EQ(player().data<PracticeScene>().drops.size(), 20u);
}

TEST_F(Origin, WhoIsTooWeakForAFightStaysWhereHeIs) {
    // Lowered after the login, below the 70 that the fight asks for. The wait lets the client
    // learn of it before the window opens.
    player().setProp(RoleProp::level, 60);
    wait(.1);
    ASSERT_TRUE(open(OriginLoadData{.openPage = 2, .index = 2, .id = 20002}));
    wait(1);
    tap("前往夺回");
    EXPECT_TRUE(isOpen(OriginLoadData::key));
    EXPECT_TRUE(sees("人物达到70级后才可进入"));
}

TEST_F(Origin, AFightWinsOneWithItsSkill) {
    constexpr int Wolf = 20002, Skill = 113012;
    enterMainScreen();
    // Enough attack for the fight to be won in the time that the loop below gives it.
    player().battle[RoleProp::attack] = 400000;
    std::int64_t power = player().role.power;
    ASSERT_TRUE(open(OriginLoadData{.openPage = 2, .index = 2, .id = Wolf}));
    wait(1);
    tap("前往夺回");
    wait(2);
    ASSERT_EQ(the<RoleManager>().getCopyId(), 113002);
    EXPECT_FALSE(isOpen(OriginLoadData::key));
    shot("origin-fight");
    // Kills whatever stands there once a second until the skill is his, for 40 rounds at most.
    // Monsters that appear later are met by a later round.
    for (int i = 0; i < 40 && !the<SkillManager>().getSkillGetted(Skill); ++i) {
        // Goes through a copy of the map, since a kill may remove the monster from the original
        // during the loop.
        for (const auto& [id, monster] : std::map(player().data<PracticeScene>().monsters))
            practiceHurt(player(), id, monster.hp);
        wait(1);
    }
    EXPECT_TRUE(the<SkillManager>().getSkillGetted(Skill));
    EXPECT_GT(player().role.power, power);
    shot("origin-fight-won");
    // Leaves the copy first, so that the window is looked at from outside and no longer from
    // within the fight.
    the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
    wait(2);
    ASSERT_TRUE(open(OriginLoadData{.openPage = 2, .index = 2, .id = Wolf}));
    wait(1);
    EXPECT_TRUE(sees("LV:1"));
    EXPECT_FALSE(sees("前往夺回"));
    close(OriginLoadData::key);
    ASSERT_TRUE(open("Skill"));
    tap("被动");
    wait(.2);
    // Moves the list up by 450 so that the skill is in view before it is looked for by its name,
    // skill113012.
    drag({300, 600}, {300, 150});
    wait(1);
    tap(findNamed("skill" + std::to_string(Skill)));
    EXPECT_FALSE(sees("升级")) << "it is what it is";
    shot("origin-skill");
}

TEST_F(Origin, ItsSkillFliesToThePad) {
    ASSERT_TRUE(open("World"));
    ASSERT_TRUE(open("Main"));
    wait(1);
    constexpr int Slot = 104;
    // Read before the kills, so that the check at the end shows that the reveal has opened the
    // slot.
    EXPECT_FALSE(the<FuncManager>().getFuncState(Slot));
    shot("origin-pad-before");
    for (int i = 0; i < 10; ++i) practiceOriginKill(player(), 0x70010001);
    wait(.3);
    ASSERT_TRUE(isOpen(OriginGetData::key));
    shot("origin-reveal");
    EXPECT_TRUE(sees("金刚护体"));
    tap("确定");
    // Gives the skill time to fly to its slot after the window has been confirmed.
    wait(.8);
    EXPECT_FALSE(isOpen(OriginGetData::key));
    EXPECT_TRUE(the<FuncManager>().getFuncState(Slot));
    shot("origin-pad-after");
}

TEST_F(Origin, ALongFightDoesNotWinOneAfterAnother) {
    // Sixty kills in one go with no time between them, far more than the test above needs for a
    // reveal.
    auto fight = [this] {
        for (int i = 0; i < 60; ++i) practiceOriginKill(player(), 0x70010001);
        wait(.3);
    };
    fight();
    EXPECT_TRUE(the<OriginManager>().isWon(10004));
    // The next one has no data yet, however many kills there were. It takes a pause of a minute,
    // after which the same sixty kills win it.
    EXPECT_FALSE(the<OriginManager>().getDataById(10005));
    wait(60);
    fight();
    EXPECT_TRUE(the<OriginManager>().isWon(10005));
}

TEST_F(Origin, TheRageSkillHoldsTheHeroUntilItHasBeenSeen) {
    ASSERT_TRUE(open(OriginGetData{.originId = 10002}));
    // The hero is held while the window is open. The last check matters most: if the lock stayed,
    // he could not go on after the window had closed by itself.
    EXPECT_TRUE(the<LockManager>().islock());
    wait(5.2); // it goes on by itself
    wait(.6);
    EXPECT_FALSE(isOpen(OriginGetData::key));
    EXPECT_FALSE(the<LockManager>().islock());
}

TEST_F(Origin, AnUnknownOneClosesAtOnce) {
    // The flight to a slot is asked for as well, and the window still has to close without a tap
    // when it finds no such origin.
    open(OriginGetData{.needFly = true, .iconIndex = 103, .originId = 999});
    wait(.1);
    EXPECT_FALSE(isOpen(OriginGetData::key));
}

} // namespace
} // namespace zk
