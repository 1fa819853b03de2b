/*
 * Checks the screens through which the player enters the day's battles, and the windows that
 * report results, rewards and logs. The usual path is to push an activity's state, open its
 * screen, tap the button and look either for a refusal on the screen or for a scene request sent
 * to the server. Requests are counted since the last time they were forgotten, so a test clears
 * them before a tap whose request it wants to count from zero. Where the test supplies an answer
 * itself, it silences the practice server first.
 */
#include "engine/Button.h"
#include "engine/DeviceStore.h"
#include "loaddata/Arena.h"
#include "module/common/window/Window.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/GuildContest.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The ways into the battles of the day, and what their ends tell.
class BattleEntries : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // The sign of the seconds picks the state: 0 is closed, a negative number counts down to the
    // opening, a positive one to the end. The short wait lets the screen take it in.
    void opens(int activity, int seconds) {
        push(GCCopyActivityStateNotify{{{activity, seconds}}});
        wait(.1);
    }
    // Looks at the last scene request, and asks first whether there is one at all. The half second
    // gives the tap time to lead to a request.
    bool asksIn(int worldId) {
        wait(.5);
        return sent<CGEnterSceneReq>() && last<CGEnterSceneReq>().worldId == worldId;
    }
    // Climbs from the text to the nearest window around it and taps that window's close button. If
    // the text is missing or lies in no window, the assertion ends this helper but not the test
    // that called it.
    void closeWindowOf(std::string_view text) {
        Node* at = find(text);
        while (at && !dynamic_cast<Window*>(at)) at = at->parent();
        ASSERT_TRUE(at);
        tap(dynamic_cast<Window*>(at)->getCloseBtn());
    }
    static double now() { return the<Clock>().now(); }
};

TEST_F(BattleEntries, TheBattlefield) {
    opens(5004, 0);
    open("Battle");
    wait(.5);
    EXPECT_TRUE(sees("开放时间详见活动大厅"));
    tap("进入");
    wait(.2);
    EXPECT_TRUE(sees("当前不在活动时间"));
    // 3700 seconds are 1 hour, 1 minute and 40 seconds. The seconds are left out of the expected
    // text because they run on.
    opens(5004, -3700);
    EXPECT_TRUE(sees("距离开启：01:01:"));
    shot("battlefield-entry");
    wait(1);
    tap("进入");
    wait(1);
    EXPECT_TRUE(sees("活动尚未开启"));
    opens(5004, 600);
    EXPECT_TRUE(sees("距离结束："));
    // The time of leaving is kept on the device under the player's id. Having left 100 seconds ago
    // he is refused, 200 seconds ago he is let in, so the limit lies between the two.
    std::string key = the<RoleManager>().getPlayerId() + "battleLeaveTime";
    the<DeviceStore>().setIntegerForKey(key, std::int64_t(now()) - 100);
    wait(1);
    // Without this an earlier request could pass for the answer to the next tap.
    forgetSent();
    tap("进入");
    EXPECT_FALSE(asksIn(5004)) << "he has just left it";
    the<DeviceStore>().setIntegerForKey(key, std::int64_t(now()) - 200);
    wait(1);
    tap("进入");
    EXPECT_TRUE(asksIn(5004));
    EXPECT_FALSE(isOpen("Battle"));
}

TEST_F(BattleEntries, NobodyIsCalledOutOfACopy) {
    constexpr std::pair<std::string_view, std::string_view> Ways[] = {
        {"Battle", "进入"},   {"PVPEnter", "进入"},       {"PVPAcrossEnter", "进入"},
        {"PVPTower", "进入"}, {"TowerEnter", "立即挑战"}, {"SingleCopyEnter", "挑战"}};
    practiceEnterScene(*server().player(), 2401, 2401);
    wait(1);
    // The activities are running, so a refusal below comes from the copy he is in and not from the
    // hour.
    for (int activity : {5004, 5009, 5010, 5014}) opens(activity, 600);
    for (auto [screen, button] : Ways) {
        open(screen);
        wait(.4);
        // Counting starts anew for each screen, so one that sends a request is named by its own
        // failure.
        forgetSent();
        tap(button);
        wait(.4);
        EXPECT_EQ(sent<CGEnterSceneReq>(), 0) << screen;
        EXPECT_TRUE(sees("请先离开当前副本")) << screen;
        close(screen);
    }
    EXPECT_EQ(the<RoleManager>().getCopyId(), 2401);
}

TEST_F(BattleEntries, TheBattlefieldsEndAndRewards) {
    // His camp decides which score he sees: as one of 1002 he gets 640, and the 900 of camp 1001
    // stays hidden. The prop needs a moment to reach the client before the result opens.
    server().player()->setProp(RoleProp::camp, 1002);
    wait(.1);
    BattleResultData lost;
    lost.campRank = 2, lost.score = 35, lost.campScore = {{1001, 900}, {1002, 640}};
    lost.reward = {{0x20040001, 2, 0}, {0x20030003, 10, 0}};
    open(lost);
    wait(.5);
    EXPECT_TRUE(sees("失败") && sees("640"));
    EXPECT_FALSE(sees("900"));
    shot("battlefield-result");
    tap("确定");
    EXPECT_FALSE(isOpen("BattleResult"));
    open("BattleRewardShow");
    // The rows are not there right after opening; a second later they are.
    EXPECT_FALSE(sees("积分达到50"));
    wait(1);
    EXPECT_TRUE(sees("积分达到50"));
    shot("battlefield-rewards");
}

TEST_F(BattleEntries, TheGuildsBoss) {
    opens(5001, 600);
    open("PVPBoss");
    wait(.5);
    shot("guild-boss-entry");
    tap("进入");
    wait(.2);
    EXPECT_TRUE(sees("只有仙盟成员才能参加该活动"));
    server().silent = true;
    tap(findNamed("ranking"));
    // The same answer comes twice, as it might after two taps. Asking for a second node with the
    // guild's name shows whether a second window was opened.
    for (int i = 0; i < 2; ++i) {
        push(GCAskLastSiegeDataRsp{{{"破军堂", 900}, {"云天盟", 700}}, 2, 700});
        wait(.3);
    }
    EXPECT_TRUE(sees("破军堂"));
    EXPECT_FALSE(find("破军堂", 2)) << "one ranking is enough";
    shot("guild-boss-last");
    closeWindowOf("破军堂");
    wait(.3);
    EXPECT_FALSE(sees("破军堂"));
    EXPECT_TRUE(isOpen("PVPBoss"));
    server().silent = false;
    // Now he has a guild, so the next refusal is about the closed activity and no longer about
    // membership.
    server().player()->setProp(RoleProp::gangId, 1);
    wait(1);
    opens(5001, 0);
    tap("进入");
    wait(1);
    EXPECT_TRUE(sees("活动未开启"));
    opens(5001, 600);
    tap("进入");
    EXPECT_TRUE(asksIn(5001));
    EXPECT_FALSE(isOpen("PVPBoss"));
}

TEST_F(BattleEntries, TheTower) {
    opens(5014, 600);
    open("PVPTower");
    wait(.5);
    shot("pvp-tower-entry");
    server().silent = true;
    tap("日志");
    push(GCHuaShanLogDataRsp{
        {{.playerId = "1", .roleName = "探花", .score = 5}, {.playerId = "2", .roleName = "状元", .score = 9}}});
    wait(.5);
    EXPECT_TRUE(sees("状元"));
    // The log takes the place of the entry's contents: the shop button is gone while it is open
    // and back once it is closed.
    EXPECT_FALSE(sees("荣誉商城"));
    shot("pvp-tower-log");
    closeWindowOf("状元");
    wait(.5);
    EXPECT_TRUE(sees("荣誉商城"));
    server().silent = false;
    // Leaving just now keeps him out, leaving 60 seconds ago does not. Unlike the battlefield's,
    // this time is set in the copy manager and not on the device.
    the<CopyManager>().setLeavePVPTowerSceneTime(now());
    tap("进入");
    wait(.5);
    EXPECT_TRUE(sees("您刚离开战场，请"));
    the<CopyManager>().setLeavePVPTowerSceneTime(now() - 60);
    tap("进入");
    EXPECT_TRUE(asksIn(5014));
    EXPECT_FALSE(isOpen("PVPTower"));
}

TEST_F(BattleEntries, WhatTheTowerTells) {
    // Each entry names the page to show and fills in the fields that page needs; the rest keep
    // their defaults.
    const PVPTowerTipsData pages[] = {
        {.func = "showPage1", .curCount = 12, .maxCount = 50},
        {.func = "showPage2", .itemId = 0x20040001, .count = 3, .name = "S1.状元"},
        {.func = "showPage3", .floor = 7, .leftTime = 2},
        {.func = "showPage4", .nameList = {"S1.状元", "S2.榜眼"}},
        {.func = "showPage5", .rankList = {{1, "S1.状元", 900}, {2, "S2.榜眼", 700}}, .rank = 9, .score = 60}};
    // Runs parallel to the pages above: entry i is a text that page i must show, so both arrays
    // have to grow together.
    const char* told[] = {"12/50", "登顶奖励", "7", "S2.榜眼", "700"};
    for (int i = 0; i < 5; ++i) {
        open(pages[i]);
        wait(.3);
        EXPECT_TRUE(sees(told[i])) << i;
        shot("pvp-tower-tips-" + std::to_string(i + 1));
        // The page with a leftTime of 2 must close by itself: 0.3 seconds have passed before the
        // picture and 2 more follow. The others stay until they are closed.
        if (pages[i].leftTime) wait(2);
        else close("PVPTowerTips");
        EXPECT_FALSE(isOpen("PVPTowerTips")) << i;
    }
}

} // namespace
} // namespace zk
