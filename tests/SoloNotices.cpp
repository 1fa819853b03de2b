/*
 * Checks the windows that come up by themselves or gather people: activity notices, reminders of
 * copies, rooms and their invitations, the order of heroes, and the cards of single copies.
 * Windows of one kind queue, so a test closes the first before it looks for the second. Some data
 * is handed to a window directly and some comes from the managers, which are set to a known state
 * beforehand. Where an answer must come late, the server's delay is raised.
 */
#include "device/GameLauncher.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/modules/CopyModule/single/CopySingleCell.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "protocol/Tower.h"
#include "protocol/World.h"
#include "state/copy/AwakeOrderManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/copy/CopyTipsManager.h"
#include "state/player/FuncManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class SoloNotices : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        wait(.2);
        forgetSent();
    }
    // The two pictures are the same in all notices here; the text tells them apart, and a linkId
    // of 0 leads nowhere.
    CopyActivityPopData notice(const std::string& desc, int linkId) {
        return {"huodong_1001.png", "#main2plist/zi_huodong_1001.png", desc, linkId};
    }
};

TEST_F(SoloNotices, ActivitiesComeOneAfterAnother) {
    open(notice("云梦镇燃起篝火，围坐可得经验。", 0));
    open(notice("跨服BOSS现身，速去挑战！", 118001));
    wait(.6);
    shot("activity-pop");
    tap("立即前往");
    EXPECT_TRUE(sees("篝火")) << "it leads nowhere, and stays";
    // The closing button has no caption or name to find it by, so it is reached as the second
    // child beside the title. A change in the order of children breaks this.
    tap(find("活动开启")->parent()->children()[1].get());
    wait(.6);
    EXPECT_TRUE(sees("跨服BOSS"));
    tap("立即前往");
    EXPECT_TRUE(isOpen("TowerEnter"));
    EXPECT_FALSE(isOpen(CopyActivityPopData::key));
    // The flag is static and outlives the test, so it has to be put back. The checks between are
    // EXPECT, not ASSERT, because a failed ASSERT would return before the reset.
    GameLauncher::IS_AUDIT_VERSION = true;
    EXPECT_FALSE(open(notice("审核", 0)));
    EXPECT_FALSE(open(CopyPopTipsData{}));
    GameLauncher::IS_AUDIT_VERSION = false;
}

TEST_F(SoloNotices, NobodyIsSentToAnActivityThatIsOver) {
    constexpr int Siege = 5051, Link = 118551;
    push(GCCopyActivityStateNotify{{{Siege, 100}}});
    open(notice("攻城战开始，夺取王城！", Link));
    // The second notice waits behind the first. When the state falls to 0 both must go, or the
    // waiting one would come up as the first closes.
    open(notice("攻城战开始，夺取王城！", Link));
    wait(.6);
    EXPECT_TRUE(sees("夺取王城"));
    push(GCCopyActivityStateNotify{{{Siege, 0}}});
    EXPECT_FALSE(isOpen(CopyActivityPopData::key));
}

TEST_F(SoloNotices, RemindersOfCopies) {
    CopyPopTipsData news;
    // The outer list holds two windows' worth: two copies first, then the tower alone after the
    // first is closed.
    news.infoList = {{{"守护灵宠", 21000}, {"龙皇宝殿", 110001}}, {{"七星塔", 118001}}};
    open(news);
    wait(.6);
    shot("copy-pop-tips");
    tap(find("恭喜开启副本")->parent()->children()[1].get());
    EXPECT_TRUE(sees("七星塔") && !sees("守护灵宠"));
    tap("前往");
    EXPECT_TRUE(isOpen("TowerEnter"));
    EXPECT_FALSE(isOpen(CopyPopTipsData::key));
    close("TowerEnter"); // it would lie above the next one

    the<FuncManager>().setFunRedState(80, true);
    open(CopyPopTipsData{.type = CopyTipsManager::Sweep});
    EXPECT_TRUE(sees("乾坤神殿") && !sees("寻仙问道"));
    EXPECT_TRUE(sees("有副本可以挑战") && !sees("恭喜开启副本"));
}

// A copy that opens while he plays is told of, once.
TEST_F(SoloNotices, WhatHasOpenedIsTold) {
    auto& reminders = the<CopyTipsManager>();
    // Reminders left from entering the game are cleared and the table is rebuilt while function
    // 515 is closed. Otherwise the later opening might not count as news.
    for (int type : {CopyTipsManager::Sweep, CopyTipsManager::Play}) reminders.removeCopy(type);
    the<FuncManager>().setFuncState(515, false);
    reminders.initConfigMap();
    reminders.checkRedCopy();
    EXPECT_FALSE(isOpen(CopyPopTipsData::key));
    the<FuncManager>().setFuncState(515, true);
    reminders.checkRedCopy();
    frame();
    EXPECT_TRUE(isOpen(CopyPopTipsData::key) && sees("七星塔"));
    close(CopyPopTipsData::key);
    reminders.checkRedCopy();
    frame();
    EXPECT_FALSE(isOpen(CopyPopTipsData::key));
}

TEST_F(SoloNotices, AReminderThatStillWaitsIsntMadeAgain) {
    auto& reminders = the<CopyTipsManager>();
    reminders.removeCopy(CopyTipsManager::Sweep);
    the<FuncManager>().setFunRedState(76, true);
    reminders.initConfigMap();
    // Three checks stand for three changes of scene before the window has come up. They must yield
    // one window, so nothing follows when it is closed.
    for (int scene = 0; scene < 3; ++scene) reminders.checkRedCopy();
    ASSERT_TRUE(comes([] { return the<ModuleManager>().isOpen(CopyPopTipsData::key); }, 5));
    close(CopyPopTipsData::key);
    wait(1);
    EXPECT_FALSE(isOpen(CopyPopTipsData::key));
}

TEST_F(SoloNotices, RoomsAreMade) {
    bool starts = false;
    CopyTeamCreateData room{.copyId = 2711, .power = 1001};
    // The window reports the tick through this callback. It writes to a local by reference, so the
    // window must not call it after the test has ended.
    room.changeFunc = {&the<CopyTeamManager>(), [&starts](bool to) { starts = to; }};
    // For a beginner no window opens and the room is requested at once, with no limit on power.
    EXPECT_FALSE(open(room)) << "beginners aren't asked";
    EXPECT_EQ(last<CGCopyRoomCreateReq>().power, 0);
    server().player()->setProp(RoleProp::level, 91);
    frame();
    open(room);
    wait(.4);
    tap("1001");
    // Below the own power of 1001 the list offers steps of 250.
    for (const char* part : {"750", "500", "250"}) EXPECT_TRUE(sees(part));
    shot("room-create");
    tap("500");
    tap("队伍满员后自动开始");
    EXPECT_TRUE(starts);
    tap("战力达到");
    forgetSent();
    tap("确定");
    EXPECT_EQ(last<CGCopyRoomCreateReq>().power, 500);
    wait(.3);
    EXPECT_FALSE(isOpen(CopyTeamCreateData::key));
    ASSERT_TRUE(the<CopyTeamManager>().getRoomData());
    EXPECT_EQ(the<CopyTeamManager>().getRoomData()->limitPower, 500);
}

TEST_F(SoloNotices, InvitationsToARoom) {
    // An invitation takes its copy from the room the player is in, so a room has to exist first.
    the<MsgManager>().request(CGCopyRoomCreateReq{2711, 0});
    wait(.3);
    CopyTeamInviteData lists;
    lists.nearList = {{"4294968101", "风清扬", 92, 1200000}, {"4294968103", "听雨眠", 75, 800000}};
    // One person is in both lists. If the tap on 邀请 happened to reach that one, the friends' page
    // must show the mark too; if it reached the other, it must not.
    lists.friendList = {{"4294968103", "听雨眠", 75, 800000}, {"4294968107", "醉卧沙场君莫笑问天下", 90, 900000}};
    open(lists);
    wait(.4);
    EXPECT_FALSE(sees("仙盟"));
    tap("邀请");
    EXPECT_EQ(last<CGCopyRoomInviteReq>().copyId, 2711);
    std::string invited = last<CGCopyRoomInviteReq>().playerId;
    shot("room-invite");
    tap("好友");
    EXPECT_EQ(sees("已邀请"), invited == "4294968103");
    tap("刷新列表");
    tap("刷新列表");
    EXPECT_EQ(sent<CGCopyRoomInviteListReq>(), 1);
    wait(.3);
    // The answer replaces both lists that were handed in, so the friends given above are gone.
    EXPECT_TRUE(sees("现在没有可以邀请的人")) << "he has no friends";
    tap("附近");
    EXPECT_TRUE(sees(practicePerson(3).roleName)) << "the newer list";
    tap("喊话邀请");
    tap("喊话邀请");
    EXPECT_EQ(sent<CGCopyRoomBroadcastReq>(), 1);
    EXPECT_TRUE(sees("秒后可再次喊话邀请"));
    wait(3);
    EXPECT_GT(the<CopyTeamManager>().getRoomData()->memberList.size(), 1u);
}

TEST_F(SoloNotices, HeroesAreDraggedToTheirPlaces) {
    the<AwakeOrderManager>().ask();
    wait(.6);
    ASSERT_TRUE(isOpen(CopyAwakeSetData::key));
    shot("awake-order");
    // Each hero appears twice, and the number picks which: 2 is the upper row. The point lies 60
    // from the label's origin, so that the touch lands on the hero.
    auto middleOf = [this](const char* name, int which) { return find(name, which)->toScreen(Point{0, 60}); };
    Point third = middleOf("雷尊", 1), first = middleOf("剑圣", 1);
    drag(third, first);
    // The request names both who change: hero 1003 goes to place 1 and hero 1001 to place 3.
    EXPECT_EQ(last<CGRubbleTowerSetAwakeReq>().changeAwakeMap, (std::map<int, int>{{1001, 3}, {1003, 1}}));
    wait(.3);
    EXPECT_NEAR(middleOf("雷尊", 1).x, first.x, 1);
    drag(middleOf("火凤", 2), middleOf("玄龟", 1));
    EXPECT_EQ(last<CGRubbleTowerSetAwakeReq>().changeAwakeMap, (std::map<int, int>{{1002, 4}, {1004, 2}}));
    forgetSent();
    // Dropped outside the places, he returns and nothing is sent.
    drag(middleOf("雷尊", 1), Point{5, 5});
    EXPECT_EQ(sent<CGRubbleTowerSetAwakeReq>(), 0);
    wait(.3);
    // The drag below takes .5, longer than this delay, so the answer to the swap before it arrives
    // while a hero is held. The refresh must not lose him.
    server().delay = .2;
    drag(middleOf("雷尊", 2), third);
    EXPECT_EQ(last<CGRubbleTowerSetAwakeReq>().changeAwakeMap, (std::map<int, int>{{1001, 1}, {1003, 3}}))
        << "from the upper row back to where he stood at first";
    drag(middleOf("火凤", 1), middleOf("玄龟", 1), .5);
    EXPECT_EQ(last<CGRubbleTowerSetAwakeReq>().changeAwakeMap, (std::map<int, int>{{1002, 2}, {1004, 4}}))
        << "though the answer came while he dragged";
}

TEST_F(SoloNotices, CardsOfFamilies) {
    push(GCUpdateCopyDataNotify{{{2201, {.state = 1}}, {110031, {.state = 0}}, {2202, {.times = 3, .state = 1}}}});
    auto* root = the<Scene>().root()->add<Node>()->pos(640, 360);
    SingleCopyRow rows[] = {{2201, "坐骑试炼", "image/fuben_jinjie1.png", "全天开放", "SingleCopyEnter",
                             SingleCopyEnterData{CopyDef::sec_mount}},
                            {110031, "灵药秘园", "image/fuben_juqing2.png", "全天开放", "110031"},
                            {2202, "坐骑试炼", "image/fuben_jinjie2.png", "全天开放", "2202"}};
    std::vector<CopySingleCell*> cards;
    for (auto& row : rows)
        cards.push_back(root->add<CopySingleCell>()->pos(float(cards.size()) * 270 - 270, 0)->setCopyInfo(row));
    frame();
    EXPECT_TRUE(sees("VIP1开启") && sees("今日已完成"));
    shot("single-cards");
    tap(findNamed("buy"));
    EXPECT_TRUE(sees("挑战次数已满"));
    // The title is written downwards, with a line break after each character.
    tap("灵\n药\n秘\n园");
    EXPECT_TRUE(sees("是否前往开通"));
    tap("取消");
    // The third card names a copy id instead of a window, and still leads to the single copy
    // window.
    tap("全天开放", 3);
    EXPECT_TRUE(isOpen(SingleCopyEnterData::key));
    // The root hangs on the scene itself and no window owns it, so the test takes it away.
    root->remove();
}

} // namespace
} // namespace zk
