/*
 * Takes a practice character through the four career transfers and checks what the screen, the
 * role and the bag show afterwards. The tests change the server's player directly or tap buttons
 * by their visible words, then wait so that the client has heard of it before anything is read.
 * Since a button may close the transfer screen, a test opens it again before the next step.
 */
#include "loaddata/ChangeCareer.h"

#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "protocol/Task.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class ChangeCareer : public PlayerTest {
protected:
    // The first transfer takes five of Pill in its second step; SoulStone pays for the cells of
    // the fourth.
    static constexpr ItemId Pill = 0x20010001, SoulStone = 0x20E0D001;
    void SetUp() override {
        startsWith({"ChangeCareer"});
        enterGame();
    }
    PracticePlayer& player() { return *server().player(); }
    void show() {
        ASSERT_TRUE(open("ChangeCareer"));
        wait(.5);
    }
    // Puts the player right before a transfer without playing the earlier ones: passTo(3) sets
    // transfer level 2 and offers task 113003. The fourth alone gets true as the last argument.
    // Closing the level-up screen at the end keeps it out of the way of the test.
    void passTo(int transfer) {
        push(GCTaskConditionUpdateRsp{{{.id = 113001, .state = TaskState::FINISHED}}});
        player().setProp(RoleProp::transLevel, transfer - 1);
        practiceOfferTask(player(), 113000 + transfer, transfer == 4);
        wait(.1);
        close(ChangeCareerLevelUpData::key);
    }
    int transfers() { return the<RoleManager>().getTransLevel(); }
};

TEST_F(ChangeCareer, TheFirstTransferGoesThroughItsTask) {
    show();
    shot("transfer-1");
    EXPECT_TRUE(sees("除妖历练（1/2）"));
    EXPECT_FALSE(sees("二转")) << "the next one has no tab yet";
    tap("接受任务");
    EXPECT_FALSE(isOpen("ChangeCareer"));
    wait(.1);
    show();
    // The screen was opened before the fight, so 2/2 proves that it follows the task while open.
    for (int i = 0; i < 5; ++i) practiceTaskKill(player(), 0x70010001);
    wait(.1);
    EXPECT_TRUE(sees("炼丹固本（2/2）")) << "he has fought on behind it";
    player().addItem(Pill, 5);
    wait(.1);
    tap("前往完成");
    wait(.1);
    EXPECT_EQ(the<BagManager>().getItemCount(Pill), 0);
    show();
    // Read before the task is handed in, for comparison with the power the transfer gives.
    std::int64_t power = player().role.power;
    tap("提交任务");
    wait(1.2);
    EXPECT_EQ(transfers(), 1);
    EXPECT_GT(player().role.power, power);
    for (ItemId promised : {0x10115460, 0x20A00004}) EXPECT_EQ(the<BagManager>().getItemCount(promised), 1) << promised;
    ASSERT_TRUE(isOpen(ChangeCareerLevelUpData::key));
    shot("transfer-success");
    close(ChangeCareerLevelUpData::key);
    show();
    shot("transfer-2");
    EXPECT_TRUE(sees("古墓试炼（1/2）"));
}

TEST_F(ChangeCareer, OpensWhateverTheServerTells) {
    // Below the lowest real level, 0; the screen must still offer the first transfer.
    player().setProp(RoleProp::transLevel, -1);
    show();
    EXPECT_TRUE(sees("接受任务"));
}

TEST_F(ChangeCareer, EachLeadsToTheNext) {
    // Opens the screen anew for each button, because accepting a task closes it, and clears away
    // the level-up screen a finished transfer brings.
    auto press = [&](std::string_view button) {
        show();
        tap(button);
        wait(1.2);
        close(ChangeCareerLevelUpData::key);
    };
    auto kill = [&](std::uint32_t monster, int count) {
        for (int i = 0; i < count; ++i) practiceTaskKill(player(), monster);
        wait(.1);
    };
    auto bring = [&](ItemId item, int count) {
        player().addItem(item, count);
        wait(.1);
        press("前往完成");
    };
    press("接受任务");
    kill(0x70010001, 5);
    bring(Pill, 5);
    press("提交任务");
    ASSERT_EQ(transfers(), 1);

    press("接受任务");
    // Steps count in their order: here the copy comes before the kills, in the third transfer
    // after them.
    practiceTaskCopy(player(), 2401);
    kill(0x70010003, 6);
    press("提交任务");
    ASSERT_EQ(transfers(), 2);

    press("接受任务");
    kill(0x70010004, 6);
    bring(0x20030001, 5);
    practiceTaskCopy(player(), 2402);
    wait(.1);
    press("提交任务");
    ASSERT_EQ(transfers(), 3);
    show();
    EXPECT_TRUE(sees("点亮所有格子(0/12)"));
    shot("transfer-4-begins");
    // A transfer already made shows the sum of its steps, so the smaller 4000 mustn't be left
    // beside 12000.
    tap("三转");
    wait(.2);
    shot("transfer-3-made");
    EXPECT_TRUE(sees("12000")) << "he has got what all its steps give";
    EXPECT_FALSE(sees("4000"));
}

TEST_F(ChangeCareer, ItsGoalsShowStageByStage) {
    ASSERT_TRUE(open(ChangeCareerLevelData{.changeIndex = 3}));
    EXPECT_TRUE(sees("击败幽风谷的幽冥蝠"));
    tap("第二阶段");
    EXPECT_TRUE(sees("收集强化石"));
    shot("transfer-goals");
}

TEST_F(ChangeCareer, EachStepOfTheThirdBringsWhatItTells) {
    passTo(3);
    show();
    shot("transfer-3");
    EXPECT_TRUE(sees("下一阶段") && sees("300"));
    tap("接受任务");
    wait(.1);
    std::int64_t attack = the<RoleManager>().getProp(RoleProp::attack);
    for (int i = 0; i < 6; ++i) practiceTaskKill(player(), 0x70010004);
    wait(1.2);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::attack), attack + 300);
    // Making the transfer grants the steps still open, but not the first one again: 300 grows to
    // 900, not to 1200.
    player().setProp(RoleProp::transLevel, 3);
    wait(1.2);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::attack), attack + 900) << "all steps, each once";
}

TEST_F(ChangeCareer, TheFourthLightsCellsAndAsksForALevel) {
    passTo(4);
    // So much experience would lift him past level 90 at once; that he stays there below shows
    // that the unmade transfer holds him.
    player().setProp(RoleProp::exp, 100000000);
    show();
    EXPECT_TRUE(sees("点亮所有格子(0/12)"));
    tap("开启命格");
    shot("transfer-cell");
    EXPECT_TRUE(sees("60/2"));
    tap("点亮命格");
    wait(.2);
    EXPECT_TRUE(sees("点亮所有格子(1/12)"));
    EXPECT_EQ(the<BagManager>().getItemCount(SoulStone), 58) << "stones pay first";
    // The first cell was lit above, so eleven more make twelve.
    for (int cell = 2; cell <= 12; ++cell) {
        tap("开启命格");
        tap("点亮命格");
        wait(.2);
    }
    shot("transfer-4");
    tap("开启命格");
    EXPECT_FALSE(isOpen(ChangeCareerUnLockTipsData::key)) << "there is no thirteenth";
    player().setProp(RoleProp::level, 90);
    practiceGainExp(player(), 1, 0);
    EXPECT_EQ(player().role.level, 90) << "he rises above it afterwards";
    wait(2.2);
    tap("提交任务");
    wait(.2);
    EXPECT_EQ(transfers(), 4);
    EXPECT_GT(player().role.level, 90);
    close(ChangeCareerLevelUpData::key);
    show();
    shot("transfer-4-made");
    tap("立即前往");
    EXPECT_FALSE(find("达到90级(", 2)) << "there is nowhere to go";
}

} // namespace
} // namespace zk
