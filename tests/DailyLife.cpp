/*
 * Leads a player through a day: the list of activities and its chests, copies, timed events,
 * rewards bought back, offline time and the change at midnight. The clock is stopped by hand
 * before the game is entered, and wait or advance then carries it over the moment in question.
 * Deeds are noted straight at the practice server; the window is reopened or the data asked for
 * again before they are looked for. Several tests change the time zone or a table row instead,
 * because the end of a day depends on where the server is said to stand.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "loaddata/Arena.h"
#include "loaddata/DailyActivity.h"
#include "loaddata/Shop.h"
#include "module/util/GameUtil.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/PracticeServer.h"
#include "protocol/Arena.h"
#include "protocol/Bag.h"
#include "protocol/Hangup.h"
#include "protocol/RoleProp.h"
#include "state/activity/DailyActivityManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/DailyActivity.h"
#include "tables/Role.h"

#include <cstdlib>
#include <ctime>

namespace zk {
namespace {

// What a day offers.
class DailyLife : public PlayerTest {
protected:
    void SetUp() override {
        // Half a minute before 14:00, when the timed activity begins, so that a short wait crosses
        // the hour. Tests that need midnight stop the clock again before they enter.
        the<Clock>().stopByHand(Date::at(2026, 12, 21, 13, 59, 30)); // a Monday
        startsWith({"DailyLife", "Bag", "Offline"});
    }
    void openAt(int page) {
        enterMainScreen();
        open(DailyActivityData{.openPage = page});
        wait(.8);
    }
    PracticePlayer& player() { return *server().player(); }
};

TEST_F(DailyLife, FillsTheChests) {
    openAt(DailyActivityManager::kMustDo);
    EXPECT_TRUE(sees("每日签到"));
    EXPECT_TRUE(sees("次数：0/1"));
    shot("daily-list");
    practiceDid(player(), Deed::SignedIn);
    practiceDid(player(), Deed::Blessed, 5);
    close("DailyActivity");
    open("DailyActivity");
    wait(.8);
    EXPECT_EQ(the<DailyActivityManager>().getCurActiveValue(), 20) << "no more than two blessings count";
    EXPECT_TRUE(sees("已完成"));
    shot("daily-chest");
    // The chest is hit by its place relative to the label with its value, so a change of layout
    // has to be followed here. The second tap below finds it already taken and must send nothing.
    tapAt(find("20活跃")->toScreen({20, 54}));
    wait(.5);
    EXPECT_EQ(last<CGGetActivityRewardReq>().active, 20);
    EXPECT_EQ(the<DailyActivityManager>().getActiveRewardList()[0].state, DailyActivityManager::LivenessState::kGot);
    tapAt(find("20活跃")->toScreen({20, 54}));
    wait(.5);
    EXPECT_EQ(sent<CGGetActivityRewardReq>(), 1);
}

TEST_F(DailyLife, CountsTheCopiesToWhichItLeads) {
    openAt(DailyActivityManager::kMustDo);
    EXPECT_TRUE(sees("次数：0/2") && sees("次数：0/3"));
    // Three runs fill two counters: one goes to the activity with 2 a day, and the other two share
    // the one with 3, hence 1/2 and 2/3. Each copy is left again before the next is entered.
    for (int copyId : std::initializer_list<int>{CopyDef::COPY_ID_EXP_TOWER, CopyDef::COPY_ID_TOWER, 2501}) {
        the<MsgManager>().request(CGEnterSceneReq{.worldId = copyId});
        wait(.5);
        the<MsgManager>().request(CGExitCopyReq{});
        wait(.5);
    }
    close("DailyActivity");
    open("DailyActivity");
    wait(.8);
    EXPECT_TRUE(sees("次数：1/2") && sees("次数：2/3"));
}

// So nobody is led to what he can't enter yet.
TEST_F(DailyLife, ActivitiesOpenAtTheLevelsOfTheirCopies) {
    // Each pair is an activity and the copy it leads to. Both levels come from tables of their
    // own, so a change in one has to be made in the other as well.
    constexpr int Solo = 135005, ForExp = 135006, Battlefield = 135012, Duels = 135013;
    for (auto [activity, copyId] :
         std::map<int, int>{{Solo, 2201}, {ForExp, CopyDef::COPY_ID_EXP_TOWER}, {Battlefield, 5004}, {Duels, 5009}})
        EXPECT_EQ(require<DailyActivityConfig>().find(activity)->openLevel,
                  the<CopyManager>().getCopyCfg(copyId)->level)
            << activity;
}

TEST_F(DailyLife, ActivitiesBeginAndEndWhileHeLooks) {
    constexpr int Duels = 135013;
    // Changed before the window opens, so that the list is built with it. The clock stands on a
    // Monday, and 2, 4 and 6 leave that day out.
    require<DailyActivityConfig>().find(Duels)->weekDay = {2, 4, 6};
    openAt(DailyActivityManager::kLimit);
    EXPECT_TRUE(sees("14:00开启"));
    shot("daily-timed");
    // From 13:59:30 this leads past 14:00:00. The 31 minutes advanced below then pass the end as
    // well, and the next beginning shown is 18:30.
    wait(32);
    EXPECT_FALSE(sees("14:00开启"));
    // Asks for the list on each call instead of keeping an entry, since a kept one might not
    // follow the change of state.
    auto first = [] { return the<DailyActivityManager>().getActivityDataList(DailyActivityManager::kLimit)[0]; };
    EXPECT_EQ(first()->state, DailyState::kOpen);
    the<Clock>().advance(31 * 60);
    wait(2.5);
    EXPECT_EQ(first()->state, DailyState::kWillOpen);
    EXPECT_TRUE(sees("18:30开启"));
    EXPECT_TRUE(sees("每周二、四、六")) << "that one rests today";
}

TEST_F(DailyLife, OneTapLeadsToAnActivity) {
    openAt(DailyActivityManager::kMustDo);
    Node* icon = find("祈福");
    tapAt(icon->toScreen({-50, -14}));
    wait(.3);
    EXPECT_TRUE(sees("活动时间：全天"));
    shot("daily-info");
    close("DailyActivityInfo");
    tap("前往", 1);
    wait(.5);
    // Being led away also closes the list, so nothing covers the place he has come to.
    EXPECT_FALSE(isOpen("DailyActivity"));
}

TEST_F(DailyLife, TheWeekMarksToday) {
    openAt(DailyActivityManager::kMustDo);
    tap("活动周历");
    wait(.5);
    EXPECT_TRUE(sees("12:00"));
    shot("daily-week");
}

TEST_F(DailyLife, WhatWasMissedIsBoughtBack) {
    openAt(DailyActivityManager::kFindRes);
    EXPECT_TRUE(sees("（可找回5次，额外2次）"));
    shot("daily-missed");
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::bindGold);
    tap("找回", 4); // the first of the list stands below the others
    wait(.3);
    ASSERT_TRUE(isOpen("FindResDialog"));
    shot("daily-missed-price");
    tap("确定");
    wait(.5);
    EXPECT_FALSE(isOpen("FindResDialog"));
    auto bought = last<CGRetrieveOldDataReq>();
    EXPECT_EQ(bought.operate, 2);
    EXPECT_LT(the<RoleManager>().getProp(RoleProp::bindGold), gold);
    // A single bound coin can't cover the price, so the rest would have to come from gold. The
    // question must appear first, and until it is answered the gold stays as it was.
    player().setProp(RoleProp::bindGold, 1);
    gold = the<RoleManager>().getProp(RoleProp::gold);
    tapAt({1040, 498}); // for the arena
    wait(.3);
    tap("确定");
    wait(.5);
    EXPECT_TRUE(isOpen("BindGoldTips")) << "whether gold may pay for the rest";
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold);
    shot("daily-missed-gold");
    close("BindGoldTips");
    close("FindResDialog");
    tapAt(find("铜钱找回")->toScreen({-60, 10}));
    wait(.5);
    EXPECT_TRUE(sees("1.5万")) << "coins for the arena";
    EXPECT_TRUE(sees("1.8")) << "and less of what it brings" << testing::PrintToString(texts());
    // Both kinds of coins are emptied, so that neither can step in for the other.
    player().setProp(RoleProp::tael, 0);
    player().setProp(RoleProp::bindTael, 0);
    tapAt({1040, 498});
    wait(.3);
    tap("确定");
    waitFor("铜钱不足");
    close("FindResDialog");
    tap("资源找回");
    tapAt(findNamed("help")->toScreen({20, 20}));
    wait(.3);
    EXPECT_TRUE(sees("前几天错过的活动奖励"));
}

struct Price {
    // type 2 pays in 绑元 and 1 in 铜钱. steps tells how often the button for more is tapped, or, if
    // negative, the one for less.
    int type, times, extra, steps;
    std::string_view total;
};
TEST_F(DailyLife, FurtherRunsCostMore) {
    enterGame();
    // The dialog starts with the ordinary runs: 3 at 20 make 60, and one fewer makes 40. An extra
    // run costs its surcharge on top, 20 + 30 = 50, so nine taps stop at both extras with 60 + 2 *
    // 50 = 160. Coins buy no extras: nine taps leave 3 * 10 = 30. Where nothing was missed the
    // total stays 0.
    for (auto [type, times, extra, steps, total] : {Price{2, 3, 2, 0, "共需60绑元"},
                                                    {2, 3, 2, -1, "共需40绑元"},
                                                    {2, 3, 2, 9, "共需160绑元"},
                                                    {1, 3, 2, 9, "共需30铜钱"},
                                                    {1, 0, 0, 3, "共需0铜钱"}}) {
        Ref<FindResData> missed = new FindResData;
        missed->row = {
            .resType = 1, .times = times, .extraTimes = extra, .talePrice = 10, .goldPrice = 20, .extraPrice = 30};
        open(FindResDialogData{.data = missed, .findType = type});
        for (int i = 0; i < std::abs(steps); ++i) tapAt({640 + (steps > 0 ? 149.f : -149.f), 378});
        EXPECT_TRUE(sees(total)) << total << testing::PrintToString(texts());
        close("FindResDialog");
    }
    EXPECT_EQ(sent<CGRetrieveOldDataReq>(), 0);
}

// The chests are empty again, and what wasn't done can be bought back.
TEST_F(DailyLife, MidnightBeginsANewDay) {
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 23, 59, 0));
    openAt(DailyActivityManager::kMustDo);
    practiceDid(player(), Deed::SignedIn);
    practiceDid(player(), Deed::Blessed, 2);
    // Fetches the new state without reopening the window, so the counters on the open screen have
    // to follow by themselves.
    the<MsgManager>().request(CGActivityInfoReq{});
    wait(.5);
    ASSERT_EQ(the<DailyActivityManager>().getCurActiveValue(), 20);
    EXPECT_TRUE(sees("次数：2/2"));
    // Remembered before midnight, because the row may already hold runs from earlier days; the new
    // day has to add 5 to them.
    int missed = the<DailyActivityManager>().getFindResDataList(2)[1]->row.times;
    // Leads from just after 23:59 into the first minute of the next day. The client has to notice
    // this itself, hence the wait with comes instead of a fixed check.
    the<Clock>().advance(70);
    ASSERT_TRUE(comes([&] { return the<DailyActivityManager>().getCurActiveValue() == 0; }, 6));
    wait(.5);
    EXPECT_FALSE(sees("次数：2/2"));
    auto list = the<DailyActivityManager>().getFindResDataList(2);
    EXPECT_EQ(list[0]->row.times, 2) << "he had blessed twice";
    EXPECT_EQ(list[1]->row.times, missed + 5) << "and never fought in the arena";
}

// Its midnight may come at any hour of his.
TEST_F(DailyLife, ADayEndsWhereTheServerStands) {
    openAt(DailyActivityManager::kMustDo);
    constexpr std::int64_t Day = 86400, Left = 5;
    std::int64_t now = std::int64_t(the<Clock>().now()) % Day;
    // Moves the server's zone until its day has 5 seconds left. If now is 50400 seconds into the
    // day, the offset is 86400 - 5 - 50400 = 35995 seconds, just under 10 hours.
    requireRecord<TimeZoneConfig>().serverTimeZone = double(Day - Left - now) / 3600;
    wait(1.5);
    // Counted 1.5 seconds in, which leaves 3.5 until midnight. Two seconds later nothing may have
    // been asked yet; the request has to come within the time after that.
    int asked = sent<CGActivityInfoReq>();
    wait(2);
    EXPECT_EQ(sent<CGActivityInfoReq>(), asked);
    EXPECT_TRUE(comes([&] { return sent<CGActivityInfoReq>() > asked; }, 6));
}

struct Zone {
    // Changes the zone for the whole process, and tzset makes the C library take it up. At the end
    // of the scope it becomes UTC0, whatever it was before.
    explicit Zone(const char* name) { setenv("TZ", name, 1), tzset(); }
    ~Zone() { setenv("TZ", "UTC0", 1), tzset(); }
};

// Wherever this machine stands, the practice server begins its day when the countdowns say so.
TEST_F(DailyLife, CountdownsEndAtThePracticeServersMidnight) {
    // The sign in TZ is turned round: -5:30 lies five and a half hours east of UTC. The zone has
    // to be set before the game is entered.
    Zone zone("HERE-5:30");
    enterGame();
    open(ArenaRewardRuleData{15});
    wait(.2);
    std::int64_t left = practiceMidnight() + 86400 - std::int64_t(the<Clock>().now());
    EXPECT_TRUE(sees(GameUtil::getTimerString(double(left)))) << left;
}

TEST_F(DailyLife, ADayCountsAsOneWhenClocksArePutForwardOrBack) {
    Zone zone("CET-1CEST,M3.5.0,M10.5.0/3");
    // These days last 23 and 25 hours. From 23:30 on the day before to 0:30 on the day after only
    // 24 hours pass in March, and 26 in October. Dividing seconds by 86400 would give 1, yet two
    // midnights have been crossed. For the same reason going back two midnights can't simply
    // subtract 172800 seconds.
    for (auto [month, day] : {std::pair(3, 29), {10, 25}}) {
        the<Clock>().stopByHand(Date::at(2026, month, day + 1, 0, 30));
        EXPECT_EQ(practiceDaysSince(Date::at(2026, month, day - 1, 23, 30)), 2);
        EXPECT_EQ(practiceMidnight(practiceMidnight(), -2), Date::at(2026, month, day - 1));
    }
}

TEST_F(DailyLife, CopiesCanBeEnteredAnewEachDay) {
    constexpr int Copy = 9001;
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 23, 59, 0));
    enterMainScreen();
    practiceCopy(player(), Copy) = {.times = 3, .buyTimes = 1, .state = 2, .star = 3};
    // The copy was changed in the server's data only; the client knows of the three runs once it
    // is told.
    practiceTellCopies(player(), {Copy});
    the<MsgManager>().request(CGArenaBuyTimesReq{});
    wait(1);
    ASSERT_EQ(the<CopyManager>().getCopyItem(Copy)->times, 3);
    int told = sent<CGActivityInfoReq>();
    the<Clock>().advance(70);
    ASSERT_TRUE(comes([&] { return the<CopyManager>().getCopyItem(Copy)->times == 0; }, 4));
    EXPECT_EQ(the<CopyManager>().getCopyItem(Copy)->buyTimes, 0);
    EXPECT_EQ(the<CopyManager>().getCopyItem(Copy)->star, 3) << "what he has done there stays";
    EXPECT_TRUE(comes([&] { return sent<CGActivityInfoReq>() > told; }, 4));
}

TEST_F(DailyLife, OfflineTimeIsBoughtOrAdded) {
    openAt(DailyActivityManager::kMustDo);
    // Only what the shop would be opened with matters here, so the real window isn't needed.
    standIn({ShopData::key});
    tapAt({1114, 582});
    wait(.3);
    EXPECT_EQ(openedWith<ShopData>().mallId, 20008);
    close(ShopData::key);
    player().addItem(0x20710004, 3);
    wait(1);
    // The second tap follows the first by .2 seconds, and together they may use only one piece.
    for (int tap : {1, 2}) wait(.1 * tap), tapAt({1114, 582});
    wait(.3);
    EXPECT_EQ(sent<CGUseItemReq>(), 1);
    wait(1);
    tapAt({1114, 582}); // 12 hours by now
    wait(1.1);
    tapAt({1114, 582});
    wait(.3);
    EXPECT_TRUE(sees("已超过15小时"));
    // The last tap was turned down with a message, so the number of requests stays at 2 although a
    // piece is still left.
    EXPECT_EQ(sent<CGUseItemReq>(), 2);
}

} // namespace
} // namespace zk
