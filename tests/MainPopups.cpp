/*
 * Checks the popups that open over the main screen. A test puts config rows, role values or bag
 * contents into the client, opens a popup by its data or its key, then taps its buttons. It judges
 * the result by the texts on screen, the requests sent and whether the popup is still open. State
 * is written straight into the managers or arrives as a pushed server answer.
 */
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/Hangup.h"
#include "protocol/Task.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Item.h"
#include "tables/Task.h"

namespace zk {
namespace {

// Popups over the main screen, each opened by its key.
class MainPopups : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // Writes the client's own copy of the role without a server message, and serves for more than
    // currencies: the VIP level goes through here too.
    void hold(int currency, std::int64_t amount) { the<RoleManager>().getHumanData()->setProp(currency, amount); }
    // The count replaces what the place holds, so 0 empties it.
    void give(ItemId itemId, int count, int pos) {
        the<BagManager>().updateItemData(
            {.itemId = itemId, .bagType = GameDef::BAGTYPE_BAG, .pos = pos, .count = count});
    }
};

TEST_F(MainPopups, RemainingLoopsAreBoughtForGold) {
    constexpr int Daily = 77001, Guild = 77002;
    // The config row goes in before the task arrives, so that the task's type can be looked up.
    for (auto [id, type] : {std::pair{Daily, ENUM::TASK_TYPE::DAILY}, {Guild, ENUM::TASK_TYPE::GANG}}) {
        require<TaskInfoConfig>().add({id, ""}) = {.type = type};
        push(GCNewTaskRsp{{{.id = id}}});
    }
    // 25 gold pays for 5 daily loops at 5 each, or for 10 loops at a VIP's half of 50, but not for
    // the guild's 40.
    hold(RoleProp::gold, 25);
    open(TaskDoneBuyData{.taskId = Daily, .sumLoop = 20, .curLoop = 15});
    shot("task-done-buy");
    EXPECT_TRUE(sees("只需12元宝"));
    tap("全部完成");
    EXPECT_EQ(last<CGAllDailyTaskDoneReq>().operate, 3);
    EXPECT_FALSE(isOpen("TaskDoneBuy"));

    hold(RoleProp::vipLevel, 1);
    open(TaskDoneBuyData{.taskId = Daily, .sumLoop = 20, .curLoop = 10}); // 50 gold, half of it for him
    // An answer about the guild's tasks must leave the daily popup open, or the next tap would
    // find no button.
    push(GCAllDailyTaskDoneRsp{ENUM::TASK_TYPE::GANG});
    tap("全部完成");
    EXPECT_FALSE(isOpen("TaskDoneBuy"));
    open(TaskDoneBuyData{.taskId = Daily, .sumLoop = 20, .curLoop = 15});
    push(GCAllDailyTaskDoneRsp{ENUM::TASK_TYPE::DAILY});
    EXPECT_FALSE(isOpen("TaskDoneBuy")) << "a new day's round costs more";
    push(GCNewTaskRsp{{{.id = Guild}}});

    open(TaskDoneBuyData{.taskId = Guild, .sumLoop = 20, .curLoop = 10}); // 40 gold
    EXPECT_FALSE(sees("成为VIP"));
    // With 25 gold against 40 the tap offers a recharge and the popup stays.
    tap("全部完成");
    EXPECT_TRUE(sees("前往充值"));
    EXPECT_EQ(sent<CGAllDailyTaskDoneReq>(), 1);
    EXPECT_TRUE(isOpen("TaskDoneBuy"));
    close("TaskDoneBuy");
    open(TaskDoneBuyData{.taskId = 5});
    EXPECT_FALSE(isOpen("TaskDoneBuy"));
}

TEST_F(MainPopups, WhatHasRunOutIsRenewedFromTheBag) {
    standIn({"Shop"});
    require<ItemConfig>().add({0x20801002, ""}) = {.name = "双倍经验丹", .icon = "pill", .quality = 4};
    // The pills lie in places 60 and 62 with another item between them, so the total is 1 + 3 = 4
    // and the 9 must not count.
    give(0x20801002, 1, 60);
    give(0x20801002, 3, 62);
    give(0x20801001, 9, 61);
    open(ConsumeData{});
    shot("consume");
    EXPECT_TRUE(sees("×4"));
    // Two taps raise the amount to 3: place 60 gives its 1 and place 62 the other 2, hence two
    // requests.
    for (int i = 0; i < 2; ++i) tapAt(the<Scene>().centre() + Point{90, -42}); // the plus
    tap("使用");
    EXPECT_EQ(sent<CGUseItemReq>(), 2) << "of both places";
    EXPECT_EQ(last<CGUseItemReq>().pos, 62);
    EXPECT_EQ(last<CGUseItemReq>().count, 2);
    open(ConsumeData{.consumeType = 2});
    tap("获取途径");
    EXPECT_FALSE(isOpen("Consume"));
    for (int pos : {60, 62}) give(0x20801002, 0, pos);
    give(0x20801001, 0, 61);
    open(ConsumeData{.consumeType = 1});
    tap("获取途径");
    EXPECT_TRUE(isOpen("Shop"));
}

TEST_F(MainPopups, DropsAreListedFourToARow) {
    open("DropModule");
    EXPECT_EQ(sent<CGDropDataReq>(), 1);
    GCDropDataRsq drops{{{99, 5}, {0x20030002, 0}}};
    // Five items with a real count need a second row; 99 and the count of 0 are the odd entries
    // beside them.
    for (ItemId item : {0x20010001u, 0x20010002u, 0x20020003u, 0x20030001u, 0x200C0103u}) drops.dropMap[item] = 12;
    push(drops);
    wait(.5);
    shot("drop-list");
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("DropModule"));
}

TEST_F(MainPopups, WaysToBecomeStrongerFollowTheirList) {
    standIn({"Forge"});
    auto& tips = the<ElevateTipsManager>();
    tips.setTips("gem", true);
    open("ElevateTips");
    wait(.5);
    // Set while the popup is open, so the list has to take it up without being opened again.
    tips.setTips("intensify", true);
    wait(.5);
    shot("elevate-tips");
    tap("装备强化");
    EXPECT_TRUE(isOpen("Forge"));
    close("Forge");
    tap("清空提示");
    EXPECT_TRUE(tips.getShowTipsCfgList().empty());
    EXPECT_FALSE(isOpen("ElevateTips"));
}

TEST_F(MainPopups, AStepOfGrowthIsCelebrated) {
    push(GCGrowthSystemRsp{{{.type = 1, .level = 11}, {.type = 2, .level = 999}}});
    open(UpgradeEffectData{});
    wait(.5);
    shot("upgrade-effect");
    EXPECT_TRUE(sees("护体") || sees("每升一级，生命提高60"));
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("UpgradeEffect"));
    open(UpgradeEffectData{.growthType = 2}); // past the top
    EXPECT_FALSE(sees("激活技能"));
}

} // namespace
} // namespace zk
