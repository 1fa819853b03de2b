/*
 * Checks the halls under their several window names, the pages they hold and the windows that
 * belong to them, such as sweeps, bought entries, tower rules and prizes. A test prepares its
 * state by setting it on the practice player, by sending a request for the practice server to
 * answer, or by pushing a ready answer while the server is silent. It then lets time pass and
 * compares the screen, the managers and the player's items, so the waits between cause and check
 * belong to the test.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "device/SysUtils.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/manager/LinkManager.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/PracticeServer.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The halls in other frames, and what their pages share.
class CopyHalls : public PlayerTest {
protected:
    void SetUp() override {
        // The starting state has to be named before the game is entered with it.
        startsWith({"Towers"});
        enterGame();
    }
};

TEST_F(CopyHalls, SevenTabs) {
    open("Copy2", CopyData{.openPage = 4});
    wait(.3);
    for (auto word : {"符石塔", "进阶副本", "经验副本", "剧情闯关", "寻仙问道"}) EXPECT_TRUE(sees(word)) << word;
    shot("halls-seven");
    tap("经验副本");
    wait(.3);
    // Page 7 is asked for by event while the hall stands under the name Copy2; that window must
    // survive the change of page.
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_PAGE, IndexEvent{7});
    wait(.3);
    EXPECT_TRUE(the<ModuleManager>().isOpen("Copy2"));
    close("Copy2");
    // With these seven functions shut there is no tab left to show, so opening has to fail instead
    // of giving an empty frame.
    for (int function : {76, 77, 78, 79, 80, 81, 450}) the<FuncManager>().setFuncState(function, false);
    EXPECT_FALSE(open("Copy2", CopyData{.openPage = 2})) << "an empty hall";
    EXPECT_TRUE(sees("经验副本")) << "it opens with another place, but has a name of its own";
}

TEST_F(CopyHalls, TabsAtTheSide) {
    open("Copy3", CopyData{.openPage = 10});
    wait(.3);
    EXPECT_TRUE(sees("守护灵宠") && sees("符石塔") && sees("刷本次数"));
    shot("halls-side");
    tap("组队副本");
    wait(.2);
    EXPECT_TRUE(sees("灵渺幻境"));
}

// A tower is swept up to the best floor, once a day.
TEST_F(CopyHalls, SweepsOfATower) {
    // Held by reference, so the checks after the requests read the updated numbers.
    auto& climb = the<CopyManager>().getPlotTowerData();
    EXPECT_GT(climb.towerCopyHistoryNum, climb.towerCopyDailyNum);
    // The same sweep is asked for twice on purpose. The first brings the daily floor up to the
    // best one, so the second has nothing left to pay, and the items below stay at 4 * 2 + 2 * 3 =
    // 14.
    for (int copyType : {CopyDef::PlotBoss, CopyDef::PlotBoss})
        the<MsgManager>().request(CGAccomplishTowerCopyReq{copyType});
    frame();
    EXPECT_EQ(climb.towerCopyDailyNum, climb.towerCopyHistoryNum);
    EXPECT_EQ(server().player()->itemCount(0x20030001), 4 * 2 + 2 * 3);
    the<MsgManager>().request(CGAccomplishTowerCopyReq{CopyDef::MiJing});
    frame();
    EXPECT_EQ(server().player()->itemCount(0x200C0103), 2) << "the prizes of its waves 15 and 30 as well";
}

// His last free entry, and one that he has bought, for which the card shows twice as much.
TEST_F(CopyHalls, ABoughtEntryIsSweptForWhatItsCardShows) {
    constexpr int Copy = 2202;
    PracticePlayer& player = *server().player();
    int free = practiceFreeEntries(player, *the<CopyManager>().getCopyCfg(Copy));
    // With free - 1 entries used and one bought, two are left: the last free one and the bought
    // one. The free one pays 4 and the bought one twice that, so the sweep gives 4 + 8 = 12.
    practiceCopy(player, Copy) = {.times = free - 1, .buyTimes = 1, .state = CopyDef::StatePassed};
    the<MsgManager>().request(CGAccomplishCopyGroupReq{{Copy}});
    frame();
    EXPECT_EQ(player.itemCount(0x20050001), 4 + 2 * 4);
}

TEST_F(CopyHalls, TowersBeginAnewWhileHePlaysOn) {
    constexpr int ClimbTab = 38, RuneTab = 34;
    auto& reds = the<RedPointManager>();
    // The clock is set a minute before midnight, so that the advance of 70 seconds below crosses
    // into the next day, to 00:00:10 or a little later.
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 23, 59, 0));
    wait(1.5);
    // Sweeping the climb and claiming the daily reward of the rune tower put out both red points.
    // Without this the points seen after midnight could be left from the day before.
    the<MsgManager>().request(CGAccomplishTowerCopyReq{CopyDef::PlotBoss});
    the<MsgManager>().request(CGGetRubbleTowerDailyRewardReq{});
    the<MsgManager>().request(CGGetRubbleTowerDataReq{});
    wait(.5);
    EXPECT_FALSE(reds.getRedState(ClimbTab) || reds.getRedState(RuneTab));
    the<Clock>().advance(70);
    wait(1.5);
    EXPECT_TRUE(reds.getRedState(ClimbTab) && reds.getRedState(RuneTab));
}

TEST_F(CopyHalls, RuneTower) {
    open(CopyData{.openPage = 7});
    wait(.5);
    EXPECT_TRUE(sees("第5层") && sees("通关第5层奖励") && sees("开始挑战"));
    EXPECT_TRUE(sees("通关第6层奖励:") && !sees("新的符文类型")) << "it opens a socket";
    shot("halls-rune-tower");
    tap("领 取");
    wait(.3);
    EXPECT_EQ(sent<CGGetRubbleTowerDailyRewardReq>(), 1);
    EXPECT_FALSE(the<RedPointManager>().getRedState(124)) << "nothing is left to claim";
    tap("觉醒顺序");
    wait(.3);
    ASSERT_TRUE(isOpen(CopyAwakeSetData::key));
    close(CopyAwakeSetData::key);

    // The first tap only brings up the rules, and closing them must not enter the copy. The second
    // round ticks the box and confirms, which enters it and stores "true" under the window's key.
    tap("开始挑战");
    ASSERT_TRUE(isOpen(CopyRunePopTipsData::key)) << "its rules";
    close(CopyRunePopTipsData::key);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    tap("开始挑战");
    tap("永不再显示");
    tap("确定");
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 3405);
    EXPECT_FALSE(isOpen("Copy"));
    EXPECT_EQ(the<SysUtils>().getStringForKey(CopyRunePopTipsData::key), "true");
}

TEST_F(CopyHalls, TheRuneTowerStandsThoughItsAnswerCameLate) {
    // The silent server leaves the page without its data when it first opens. The pushed answer
    // arrives while another tab is in front, and the page must still show it on return: 0 floors
    // done means that floor 1 is next.
    server().silent = true;
    open(CopyData{.openPage = 7});
    wait(.3);
    tap("守护灵宠");
    push(GCGetRubbleTowerDataRsp{0, 0});
    tap("符石塔");
    wait(.3);
    EXPECT_TRUE(sees("第1层") && sees("通关第1层奖励"));
}

TEST_F(CopyHalls, Climb) {
    open("Copy2", CopyData{.openPage = 4});
    wait(.5);
    EXPECT_TRUE(sees("寻仙第1关"));
    shot("halls-climb");
    tap("称号");
    wait(.3);
    shot("halls-climb-title");
    tapAt({20, 20});
    wait(.4);
    tap("一键扫荡");
    wait(1);
    ASSERT_TRUE(isOpen(CopyOverData::key));
    close(CopyOverData::key);
    wait(.3);
    // The sweep goes up to the best floor, 6, so the next one offered is the 7th.
    EXPECT_TRUE(sees("寻仙第7关") && sees("明日可扫荡"));
    shot("halls-climb-swept");
    // From floor 20 on the challenge is refused with a message, and no copy may be entered.
    // Pushing 6 afterwards brings back a floor that he can enter, the 7th, which is copy 3307.
    push(GCGetPlotTowerInfoRsp{20, 20});
    wait(.3);
    tap("开始挑战");
    wait(.3);
    EXPECT_TRUE(sees("飞升后才可挑战真仙篇"));
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    push(GCGetPlotTowerInfoRsp{6, 6});
    wait(.3);
    tap("开始挑战");
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 3307);
    EXPECT_FALSE(isOpen("Copy2"));
}

// An entry is bought once, however often he taps, and only its own copy tells that it was.
TEST_F(CopyHalls, BuysOneEntry) {
    // No answer comes by itself, so the window stays open after the first tap and the second one
    // really tests that nothing more is sent.
    server().silent = true;
    open(CopyBuyTimeForVipData{
        .copyId = 2501, .cost = {RoleProp::bindGold, 50}, .vipBuyCount = {{4, 1}, {5, 2}}, .curLeftBuyTime = 1});
    wait(.2);
    shot("halls-buy");
    tap("确定");
    tap("确定");
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 1);
    // Copy 2511 also reports one bought entry, but the window was opened for 2501 and has to wait
    // for that one.
    push(GCUpdateCopyDataNotify{{{2511, {.buyTimes = 1}}}});
    EXPECT_TRUE(isOpen(CopyBuyTimeForVipData::key));
    push(GCUpdateCopyDataNotify{{{2501, {.buyTimes = 1}}}});
    EXPECT_FALSE(isOpen(CopyBuyTimeForVipData::key));
}

// Whoever thinks of a higher VIP level for more entries is told the first one that has them.
TEST_F(CopyHalls, TellsFromWhichVipLevelThereAreMoreEntries) {
    const CopyConfig& cfg = *the<CopyManager>().getCopyCfg(2501);
    // Each row holds his own VIP level, the next level that sells more, and the entries sold
    // there. At level 0 he is told of level 4 with 1 entry, at 4 of level 5 with 2; at 7 nothing
    // is higher, so 0 stands for no line at all.
    for (auto [own, next, entries] : {std::tuple{0, 4, 1}, {4, 5, 2}, {7, 0, 0}}) {
        server().player()->setProp(RoleProp::vipLevel, own);
        wait(.1);
        open(CopyBuyTimeForVipData{.copyId = 2501, .vipBuyCount = cfg.vipBuyCount, .curLeftBuyTime = 1});
        wait(.2);
        EXPECT_TRUE(sees("今日还可购买1次"));
        EXPECT_EQ(next > 0, sees("每日可购买")) << own;
        if (next) EXPECT_TRUE(sees(std::to_string(next)) && sees(L("copypet_vip_buytime_everyday", entries))) << own;
        close(CopyBuyTimeForVipData::key);
    }
}

TEST_F(CopyHalls, AHigherVipLevelSellsMoreEntriesAtOnce) {
    for (int page : {10, 12}) {
        // Set again in each round, because the round before leaves him at level 5. Level 3 sells
        // no entry and level 5 sells two, and the open window must follow the change without being
        // opened anew.
        server().player()->setProp(RoleProp::vipLevel, 3);
        open(CopyData{.openPage = page});
        wait(.3);
        tap(findNamed("more"));
        wait(.2);
        EXPECT_TRUE(sees("今日还可购买0次")) << page;
        server().player()->setProp(RoleProp::vipLevel, 5); // he has recharged
        wait(.2);
        EXPECT_TRUE(sees("今日还可购买2次")) << page;
        for (std::string_view key : {CopyBuyTimeForVipData::key, CopyData::key}) close(key);
    }
}

TEST_F(CopyHalls, SweepsMany) {
    // Static, so that the callback can count without a capture.
    static int all = 0;
    std::vector<Reward> rewards(7, Reward{0x20030001, 2, 0});
    // Fewer than the clearCost of 80, which brings up the question about too little gold. Agreeing
    // to it must still run the callback, once.
    server().player()->setProp(RoleProp::gold, 50);
    wait(.1);
    open(CopyClearData{.freeRemainTimes = 10,
                       .payRemainTimes = 14,
                       .clearCost = 80,
                       .itemList = {rewards, rewards, {rewards[0]}, {rewards[0]}},
                       .rightCallback = [] { ++all; }});
    wait(.2);
    shot("halls-clear");
    tap("全部扫荡", 1);
    wait(.2);
    EXPECT_TRUE(sees("元宝不足以扫荡全部副本")) << "for two of the four";
    tap(L("alert_sure"));
    EXPECT_EQ(all, 1);
}

// A level that he reaches while he plays opens its copies at once.
TEST_F(CopyHalls, LevelsOpenCopies) {
    constexpr int Last = 110024;
    // The state goes from 0 to 1 through the level alone; no notify about the copy is pushed here.
    EXPECT_EQ(the<CopyManager>().getSingleCopyState(Last), 0);
    server().player()->setProp(RoleProp::level, 100);
    wait(1.5);
    EXPECT_EQ(the<CopyManager>().getSingleCopyState(Last), 1);
}

TEST_F(CopyHalls, AChapterOfStoriesPaysOnce) {
    constexpr ItemId Prize = 0x20030002;
    constexpr int StoryTab = 37;
    PracticePlayer& player = *server().player();
    auto claim = [this] {
        tap("领取奖励", 2); // below the title
        wait(.3);
    };
    open("Copy2", CopyData{.openPage = 3});
    wait(.4);
    tap(findNamed("chapter"));
    wait(.3);
    claim();
    EXPECT_TRUE(sees("通关本章的全部副本后才可领取"));
    EXPECT_EQ(player.itemCount(Prize), 0);
    close("Copy2");

    // Two of the three stories are marked as passed on the server's side and then told to the
    // client. The third, 110021, is won in a real fight, so that the red point and the count 3/3
    // come from the normal end of a copy.
    for (int copyId : {2401, 2402}) practiceCopy(player, copyId).state = CopyDef::StatePassed;
    practiceTellCopies(player, {2401, 2402});
    practiceEnterScene(player, 110021, 110021);
    wait(1);
    practiceEndFight(player, true);
    wait(1);
    EXPECT_TRUE(the<RedPointManager>().getRedState(StoryTab));
    // The result window is closed and the copy left before the hall is opened again.
    close(CopyOverData::key);
    the<MsgManager>().request(CGExitCopyReq{});
    wait(1);
    open("Copy2", CopyData{.openPage = 3});
    wait(.4);
    EXPECT_TRUE(sees("第一章 3/3"));
    shot("halls-story-chapter");
    tap(findNamed("chapter"));
    wait(.3);
    shot("halls-story-prize");
    claim();
    EXPECT_EQ(player.itemCount(Prize), 20);
    EXPECT_TRUE(sees("第二章 0/3"));
    // The window has moved on to the second chapter, so the repeated claim is sent as a bare
    // request. The server must refuse to pay twice, and the count stays at 20.
    the<MsgManager>().request(CGPlotCopyRewardReq{2491});
    wait(.3);
    EXPECT_EQ(player.itemCount(Prize), 20);
}

TEST_F(CopyHalls, FamiliesOfSoloCopies) {
    the<LinkManager>().gotoLink(118002);
    wait(.4);
    shot("halls-families");
    // The name is written downwards on the card, so the text to be found has a line break after
    // each character but the last.
    tap("坐\n骑\n试\n炼");
    wait(.4);
    ASSERT_TRUE(isOpen(SingleCopyEnterData::key));
    EXPECT_TRUE(sees("独孤求败")) << "the best one is known before he asks for the ranking";
    EXPECT_FALSE(isOpen(CopyRankData::key));
    tap("挑战");
    wait(1);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 2201);
    EXPECT_FALSE(isOpen("CopySingleEnter"));
}

TEST_F(CopyHalls, SmallCards) {
    struct Case {
        std::string_view key;
        Data data;
    };
    // The data is wrapped in the common type Data, which lets windows with different data go
    // through one loop by their names.
    const Case cases[] = {
        {"CopyTips", Data(CopyTipsData{.funcName = "showExpRewardTips", .title = "首通奖励", .txtList = {"经验丹×3"}})},
        {"CopyReward", Data(CopyRewardData{.groupId = 3, .title = "第一章", .rewards = {{0x20030001, 2, 0}}})},
        {"CopyEnter", Data(CopyEnterData{2201})},
        {"CopyRunePopTips", Data(CopyRunePopTipsData{3401})},
        {"CopyContiPopTips", Data(CopyContiPopTipsData{.titleStr = "符石塔"})}};
    for (const Case& each : cases) {
        open(each.key, each.data);
        wait(.5);
        shot("halls-" + std::string(each.key));
        close(each.key);
    }
    // The loop has closed this window, so it is opened once more to test its button.
    open(CopyEnterData{2201});
    tap("进入");
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 2201);
}

} // namespace
} // namespace zk
