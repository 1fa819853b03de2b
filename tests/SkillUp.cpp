/*
 * Learns and raises skills on the skill page of the character window, with the practice server
 * answering. The fixture starts with the "Skill" module and opens two functions; a test then calls
 * show(), which can name a skill to select. Results are read from SkillManager and BagManager, and
 * the count of sent upgrade requests shows whether a refusal was made before anything left the
 * client.
 */
#include "loaddata/Role.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "state/item/BagManager.h"
#include "state/world/SkillManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class SkillUp : public PlayerTest {
protected:
    static constexpr int Passive = 113001, NeedsTransfer = 113002;
    // The player begins with ten of these: the first level takes one and leaves 9.
    static constexpr ItemId Book = 0x20E0D002;
    void SetUp() override {
        startsWith({"Skill"});
        enterGame();
        push(GCUpdataFuncRsp{{{7, 1}, {380, 1}}});
        wait(.1);
    }
    void show(int skillId = 0) {
        ASSERT_TRUE(open(RoleData{.openPage = GameDef::ROLE_PAGE_SKILL, .skillId = skillId}));
        wait(.3);
    }
    int level(int skillId = Passive) { return the<SkillManager>().getSkillLevel(skillId); }
};

TEST_F(SkillUp, ASkillIsLearnedAndRaised) {
    std::int64_t power = server().player()->role.power;
    show();
    shot("skill-learn");
    EXPECT_TRUE(sees("灵台清明")) << "what can be learned shows first";
    EXPECT_TRUE(sees("技能残卷*1"));
    tap("激活");
    wait(.2);
    EXPECT_EQ(level(), 1);
    EXPECT_TRUE(sees("灵台清明学习成功"));
    EXPECT_EQ(the<BagManager>().getItemCount(Book), 9);
    EXPECT_GT(server().player()->role.power, power);
    wait(1);
    // Learning has already sent a request of the same type, so the count starts afresh for the two
    // taps that follow.
    forgetSent();
    tap("升级");
    tap("升级");
    EXPECT_EQ(sent<CGUpgradeSkillReq>(), 1) << "one at a time";
    wait(.2);
    EXPECT_EQ(level(), 2);
    shot("skill-raised");
}

TEST_F(SkillUp, WhatStandsInTheWayIsTold) {
    show();
    tap(findNamed("skill" + std::to_string(NeedsTransfer)));
    tap("激活");
    EXPECT_TRUE(sees("人物等级不足，需达到1转80级"));
    EXPECT_EQ(sent<CGUpgradeSkillReq>(), 0);
    server().player()->takeItem(Book, 10);
    wait(1.1);
    tap(findNamed("skill" + std::to_string(Passive)));
    tap("激活");
    EXPECT_EQ(sent<CGUpgradeSkillReq>(), 0);
    wait(1.5);
    EXPECT_TRUE(sees("技能残卷不足"));
    Node* learn = findNamed("skill" + std::to_string(Passive));
    // The dot is a child node of the skill's entry, so one more child after the book arrives means
    // that it is marked.
    std::size_t undotted = learn->children().size();
    server().player()->addItem(Book, 1);
    wait(.2);
    EXPECT_GT(learn->children().size(), undotted) << "it is marked while he looks at it";
}

TEST_F(SkillUp, EachKindTellsWhereItComesFrom) {
    show();
    // The list is dragged 450 to bring the next entry within reach, and dragged back by as much
    // further on.
    drag({300, 600}, {300, 150});
    wait(1);
    tap(findNamed("skill1002"));
    shot("skill-career");
    EXPECT_TRUE(sees("(冷却时间6秒)"));
    EXPECT_TRUE(sees("等级：10/10"));
    EXPECT_TRUE(sees("已达最高级"));
    drag({300, 150}, {300, 600});
    wait(1);
    tap(findNamed("skill113102"));
    shot("skill-realm");
    EXPECT_TRUE(sees("问道之心·1级"));
    EXPECT_TRUE(sees("尚未激活"));
}

TEST_F(SkillUp, TheTutorialRaisesItAsFarAsItGoes) {
    show(Passive);
    the<EventManager>().dispatchEvent("guide_skill_up_event");
    wait(5);
    EXPECT_EQ(level(), 4) << "ten books last for four levels";
    EXPECT_FALSE(sees("不足"));
    forgetSent();
    // Nothing more may be sent once the books are gone, or the guide would go on asking for ever.
    wait(2);
    EXPECT_FALSE(sentAny());
}

} // namespace
} // namespace zk
