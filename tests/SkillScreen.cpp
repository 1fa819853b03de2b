/*
 * Plays the skill window as a user would, by tapping nodes against the practice server. Each test
 * starts with that window open, because the fixture enters the game, pushes the functions of the
 * bar and opens it. Tests of the bar compare SkillManager's battle list before and after the taps;
 * a swap reaches that list once the window has closed and the server has answered, so they close
 * it and wait first.
 */
#include "core/RedPointManager.h"
#include "engine/CheckBox.h"
#include "loaddata/Role.h"
#include "practice/PracticeServer.h"
#include "protocol/GameDef.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "state/world/SkillManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class SkillScreen : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        wait(.5);
        GCUpdataFuncRsp functions;
        for (int slot = 2; slot <= 7; ++slot)
            functions.funcState.push_back({the<SkillManager>().getSkillFunc(slot), 1});
        push(functions);
        ASSERT_TRUE(open("Skill"));
        wait(.3);
    }
    // Slots count from 1 and the list from 0, so slot 2 reads entry 1. An empty slot gives 0, and
    // two empty slots would look like a finished swap, hence the assertion in the first test.
    static int skillIn(int slot) {
        const PlayerSkill* skill = the<SkillManager>().getBattleSkill()[std::size_t(slot) - 1];
        return skill ? skill->skillType : 0;
    }
};

TEST_F(SkillScreen, SkillsChangePlacesOnTheBar) {
    shot("skills");
    int second = skillIn(2), third = skillIn(3);
    ASSERT_TRUE(second && third);
    tap(findNamed("SkillItem2")); // the plain attack is selected, which never moves
    EXPECT_TRUE(sees("该技能不能放入技能栏"));
    tap(findNamed("SkillItem2")); // selects
    EXPECT_TRUE(sees(the<SkillManager>().getSkillCfg(second)->describe));
    tap(findNamed("skill" + std::to_string(third)));
    tap(findNamed("SkillItem2"));
    shot("skills-moved");
    EXPECT_EQ(skillIn(2), second) << "the server hears of it when the screen closes";
    close("Skill");
    wait(.3);
    EXPECT_EQ(skillIn(2), third);
    EXPECT_EQ(skillIn(3), second);
}

TEST_F(SkillScreen, WhatWasMovedStaysThoughTheServerIsSlow) {
    int second = skillIn(2), third = skillIn(3), fourth = skillIn(4);
    // The second move is made .1 after the first, long before its answer. From (second, third,
    // fourth) in slots 2 to 4, the first move gives (third, second, fourth) and the next (fourth,
    // second, third), which must survive the late answers.
    server().delay = 2;
    auto move = [this](int skill, std::string_view place) {
        tap(findNamed("skill" + std::to_string(skill)));
        tap(findNamed(place));
        close("Skill");
    };
    move(third, "SkillItem2");
    ASSERT_TRUE(open("Skill"));
    wait(.1);
    move(fourth, "SkillItem2");
    wait(5);
    EXPECT_EQ(skillIn(2), fourth);
    EXPECT_EQ(skillIn(3), second);
    EXPECT_EQ(skillIn(4), third);
}

TEST_F(SkillScreen, ATickStaysWhileOthersAreLookedAt) {
    auto choose = [this](int slot) { tap(findNamed("skill" + std::to_string(skillIn(slot)))); };
    // The label lies inside the check box, so its parent holds the state.
    auto isTicked = [this] { return dynamic_cast<CheckBox&>(*find("自动释放")->parent()).selected(); };
    choose(2);
    ASSERT_TRUE(isTicked());
    tap("自动释放");
    choose(3);
    choose(2);
    EXPECT_FALSE(isTicked());
}

TEST_F(SkillScreen, TheCharacterScreenLeadsToTheBar) {
    close("Skill");
    push(GCUpdataFuncRsp{{{7, 1}, {380, 1}}});
    ASSERT_TRUE(open(RoleData{.openPage = GameDef::ROLE_PAGE_SKILL}));
    wait(.3);
    tap(findNamed("setting"));
    wait(.5);
    ASSERT_TRUE(isOpen("SkillSwitch"));
    shot("skills-from-character");
    close(RoleData::key);
    int second = skillIn(2), third = skillIn(3);
    tap(findNamed("skill" + std::to_string(third)));
    tap(findNamed("SkillItem2"));
    close("SkillSwitch");
    wait(.3);
    EXPECT_EQ(skillIn(2), third);
    EXPECT_EQ(skillIn(3), second);
}

TEST_F(SkillScreen, WhatCanBeLearnedHasADotAndIsLearnedOnTheCharacterScreen) {
    auto isMarked = [] { return the<RedPointManager>().isIconMarked(161); };
    EXPECT_FALSE(isMarked());
    server().player()->addItem(0x20E0D002, 1);
    wait(2.5);
    EXPECT_TRUE(isMarked());
    close("Skill");
    push(GCUpdataFuncRsp{{{7, 1}}});
    open(RoleData{.openPage = GameDef::ROLE_PAGE_SKILL});
    wait(.3);
    tap(findNamed("setting"));
    wait(.5);
    tap("被动");
    wait(.2);
    shot("skills-to-learn");
    tap("学习");
    wait(.3);
    // The tap on 学习 closes the switch window and uncovers the character screen, where 激活 does the
    // learning and clears the dot.
    EXPECT_FALSE(isOpen("SkillSwitch"));
    tap("激活");
    wait(.3);
    EXPECT_FALSE(isMarked());
}

TEST_F(SkillScreen, OthersWorkByThemselves) {
    tap("被动");
    wait(.2);
    shot("skills-passive");
    EXPECT_TRUE(sees("金石之躯"));
    EXPECT_TRUE(sees("一转后学会"));
    // The passive page has no bar to place anything on.
    EXPECT_EQ(findNamed("SkillItem2"), nullptr);
}

} // namespace
} // namespace zk
