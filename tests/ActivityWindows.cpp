/*
 * Checks the windows that hold a tab for each activity, together with the server side that counts
 * deeds and hands out prizes. A test either lets the practice server answer, after reporting deeds
 * or moving dates, or silences it and pushes the answers itself, so that a tap can be judged by
 * the prize key of the request it sends. Waits between the steps give server and client time to
 * follow. Rows of the activity table are changed in place, which affects whatever reads them
 * afterwards.
 */
#include "core/Tables.h"
#include "events/Activity.h"
#include "events/Net.h"
#include "loaddata/CombineActivity.h"
#include "loaddata/FestivalActivity.h"
#include "loaddata/OrvathActivity.h"
#include "loaddata/Preferential.h"
#include "module/PageHost.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "protocol/Growth.h"
#include "protocol/Orvath.h"
#include "protocol/Preferential.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/activity/RedPacketManager.h"
#include "state/people/EmailManager.h"
#include "support/PlayerTest.h"

#include <algorithm>
#include <set>

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001;

// The windows with a tab for each activity, and the activities as the practice server runs them.
class ActivityWindows : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Activities", "Bag", "Player"});
        enterGame();
        wait(1.5);
    }
    PracticePlayer& player() { return *server().player(); }
    bool isMarked(int activityId) { return the<FestivalActivityManager>().isCanget(activityId); }
    int shownIn(std::string_view window) { return the<FestivalActivityManager>().getShowIndex(window); }
};

TEST_F(ActivityWindows, PayOnceForWhatThePlayerDoes) {
    constexpr int Daily = 30001;
    int before = player().itemCount(Stone);
    EXPECT_FALSE(isMarked(Daily));
    practiceDid(player(), Deed::Recharged, 600);
    wait(1.2);
    EXPECT_TRUE(isMarked(Daily));
    open(FestivalActivityData{.openPage = 3});
    wait(1);
    shot("activity-can-get");
    tap("领取", 3); // the first, counted from below
    wait(.3);
    EXPECT_EQ(player().itemCount(Stone), before + 20);
    // Asks for prize 1 once more without a button, so the claim is repeated past the window. The
    // count has to stay at 20 above the start.
    the<OpenActivityManager>().reqGetReward(Daily, 1);
    wait(.3);
    EXPECT_EQ(player().itemCount(Stone), before + 20);
    tap("领取", 3);
    wait(.3);
    EXPECT_FALSE(isMarked(Daily)) << "nothing is left";
    shot("activity-got");
}

TEST_F(ActivityWindows, FollowWhatThePlayerReachesMeanwhile) {
    open(CombineActivityData{.openPage = 26});
    wait(1);
    ASSERT_TRUE(sees("还需消耗：8"));
    // Three of the eight that are still needed: 8 - 3 = 5 has to appear while the window stays
    // open.
    practiceDid(player(), Deed::Advanced, 3); // in the screen that its button opens
    wait(2);
    EXPECT_TRUE(sees("还需消耗：5"));
}

TEST_F(ActivityWindows, AskAgainForWhatWasLostWithTheConnection) {
    // While silent, the server gives no answer, so the page has no prizes to show. The reconnect
    // event has to make the open page ask again, or it would stay empty.
    server().silent = true;
    open(FestivalActivityData{.openPage = 3});
    wait(1);
    EXPECT_FALSE(sees("领取"));
    server().silent = false;
    the<EventManager>().dispatchEvent(EventName::NET_RECONNECT_SUCCESS);
    wait(1);
    EXPECT_TRUE(sees("0/100"));
}

TEST_F(ActivityWindows, ShowEachOfTheirPages) {
    for (std::string window :
         {"FestivalActivity", "HolidayActivity", "HolidayActivity2", "LuckyActivity", "CombineActivity",
          "ExcitingActivity", "OpenServerActivity", "Preferential", "RedPacketActivity", "OrvathActivity"}) {
        if (window == "OrvathActivity") open(OrvathActivityData{.openPage = 528});
        else open(window);
        wait(.3);
        ASSERT_TRUE(isOpen(window)) << window;
        for (int id : the<FestivalActivityManager>().getOpenPanelList(window)) {
            if (!PageEntry::has(the<FestivalActivityManager>().getPageInfo(id, window)->page)) continue;
            for (std::string_view event : {EventName::FESTIVAL_ACTIVITY_BASE_MODULE_SELECT_PANEL,
                                           EventName::ACTIVITY_BASE_MODULE_SELECT_PANEL}) // its tab may be out of sight
                the<EventManager>().dispatchEvent(event, SelectPanelEvent{id});
            wait(.8);
            EXPECT_EQ(shownIn(window), id);
            shot("activity-" + std::to_string(id));
        }
        close(window);
    }
}

TEST_F(ActivityWindows, WhoChoosesOneThatHasEndedIsTold) {
    // The closing times as they were. They are put back after each window, so that the windows
    // that follow still find their activities open.
    std::map<int, OpenTime> ends;
    for (const auto& [key, cfg] : require<ActivityConfig>()) ends[int(key.number)] = cfg.closeTime;
    for (std::string window :
         {"FestivalActivity", "HolidayActivity", "HolidayActivity2", "LuckyActivity", "CombineActivity",
          "ExcitingActivity", "OpenServerActivity", "Preferential", "RedPacketActivity"}) {
        open(window);
        wait(.3);
        // Taken before any row is closed, because the list is of open activities. All of them then
        // end at once, and the one on show is passed over, as it is already chosen.
        std::vector<int> all = the<FestivalActivityManager>().getOpenPanelList(window);
        for (int id : all) require<ActivityConfig>().find(id)->closeTime = {.year = 2020, .month = 1, .day = 1};
        for (int id : all) {
            if (id == shownIn(window)) continue;
            for (std::string_view event :
                 {EventName::FESTIVAL_ACTIVITY_BASE_MODULE_SELECT_PANEL, EventName::ACTIVITY_BASE_MODULE_SELECT_PANEL})
                the<EventManager>().dispatchEvent(event, SelectPanelEvent{id});
            EXPECT_TRUE(comes([&] { return sees("活动已结束"); }, 12)) << id;
            shot("activity-ended-" + std::to_string(id));
        }
        for (int id : all) require<ActivityConfig>().find(id)->closeTime = ends[id];
        close(window);
    }
}

TEST_F(ActivityWindows, BeginWithWhatIsAskedFor) {
    // Here openPage takes a short number, 3 for activity 30001, while openPage2 takes the id
    // itself. A number without a tab falls back to the first tab in FestivalActivity, but
    // Preferential stays shut for an id that isn't its own.
    constexpr int Target = 10001, Daily = 30001, Doubled = 310001;
    open(FestivalActivityData{.openPage = 3});
    EXPECT_EQ(shownIn("FestivalActivity"), Daily);
    close("FestivalActivity");
    open("FestivalActivity");
    EXPECT_EQ(shownIn("FestivalActivity"), Daily) << "the last one";
    close("FestivalActivity");
    open(FestivalActivityData{.openPage = 8});
    EXPECT_EQ(shownIn("FestivalActivity"), Target) << "the first in place of one that has no tab here";
    close("FestivalActivity");
    open(PreferentialData{.openPage2 = Doubled});
    wait(.1);
    EXPECT_TRUE(isOpen("Preferential"));
    close("Preferential");
    open(PreferentialData{.openPage2 = Target});
    wait(.1);
    EXPECT_FALSE(isOpen("Preferential"));
    // Closes every activity there is. With no tab left the window must not open at all, and a
    // notice says why.
    for (auto& [id, activity] : require<ActivityConfig>()) activity.closeTime = {.year = 2000, .month = 1, .day = 1};
    open("FestivalActivity");
    wait(1);
    EXPECT_FALSE(isOpen("FestivalActivity"));
    EXPECT_TRUE(sees("当前没有进行中的活动"));
}

// Some kinds of activity have keys of their own for their prizes.
TEST_F(ActivityWindows, ClaimByTheKeysOfTheirKind) {
    constexpr int Festival = 270001, Mobilisation = 50001;
    server().silent = true;
    open("HolidayActivity");
    if (shownIn("HolidayActivity") != Festival) tap("节日累充");
    push(GCFestivalChargeRsp{.activityId = Festival, .activityDay = 2, .process = 300, .allTimes = 1, .leftTimes = 1});
    wait(1);
    tap("领取", 2);
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 100) << "the prize that can be earned again and again";
    tap("领取", 1);
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 21) << "the first one of the second day";
    close("HolidayActivity");

    open(FestivalActivityData{.openPage = 5});
    // Prize 1 has been taken already, so its button offers it a second time. Before
    // selfChargeCount is set the tap brings a hint that asks for a recharge; once it is 1 the
    // request goes out with key 101, which is 100 above the prize.
    GCMobilizeActivityRsp told{.activityId = Mobilisation, .growthLevelMap = {{3, 100}}, .prize = {1}};
    push(told);
    wait(1);
    tap("再领一次");
    wait(.3);
    EXPECT_TRUE(sees("今日充值任意金额"));
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    close("Vip");
    told.selfChargeCount = 1;
    push(told);
    wait(1);
    tap("再领一次");
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 101);
}

TEST_F(ActivityWindows, ARankingListsWhatComesNextForThePlayer) {
    server().silent = true;
    open("ExcitingActivity");
    GCConsumeRankDataRsp told{.number = 500};
    // The player is put twelfth by his id, with 2000 - 12 = 1988. The list has to show the first
    // three and then places 10 and 12, while 4, 9 and 11 are left out.
    for (int rank = 1; rank <= 20; ++rank)
        told.rankList.push_back({rank, rank == 12 ? player().role.playerId : std::to_string(rank),
                                 "第" + std::to_string(rank) + "人", 2000 - rank});
    push(told);
    wait(.5);
    for (int rank : {1, 2, 3, 10, 12}) EXPECT_TRUE(sees("第" + std::to_string(rank) + "人")) << rank;
    for (int rank : {4, 9, 11}) EXPECT_FALSE(sees("第" + std::to_string(rank) + "人")) << rank;
    push(GCConsumeRankDataRsp{.rankList = {{2, "2", "第2人", 6000}}});
    wait(.5);
    EXPECT_TRUE(sees("需消费10000元宝") && sees("第2人") && sees("需消费3000元宝"));
}

// The first places are paid by mail, steps are claimed.
TEST_F(ActivityWindows, ARankingOfPetsPaysForStepsAndPlaces) {
    constexpr int Pets = 320001;
    player().data<GCGrowthSystemRsp>().growthDataList = {{.type = 4, .level = 60}};
    open(FestivalActivityData{.openPage = 32});
    wait(1);
    shot("activity-pets");
    EXPECT_TRUE(sees("当前灵宠榜第一名") && sees(player().role.roleName));
    tap("领取", 2);
    EXPECT_GT(last<CGServiceActivityPrizeReq>().prizeKey, 3) << "after those of the places";
    tap("查看排行榜");
    EXPECT_TRUE(isOpen("Rank"));
    EXPECT_TRUE(the<EmailManager>().getOrderEmailList().empty());
    // A settlement time in the past makes the places due. Several seconds pass, so a second mail
    // would be noticed.
    require<ActivityConfig>().find(Pets)->settlementTime = {.year = 2020, .month = 1, .day = 1};
    wait(3);
    ASSERT_EQ(the<EmailManager>().getOrderEmailList().size(), 1u) << "once";
    EXPECT_TRUE(the<EmailManager>().isEmailHasAttachment(1));
}

TEST_F(ActivityWindows, RankingsPayTheirPlacesADayBeforeTheyClose) {
    for (std::string_view deed : {Deed::Spent, Deed::SpentBound}) practiceDid(player(), deed, 2000); // second to one
    for (int ranking : {700001, 430001, 160001, 220001}) {
        auto mails = [] { return the<EmailManager>().getOrderEmailList().size(); };
        std::size_t before = mails();
        // One row is moved at a time, so the count may grow by one mail and no more. Closing on
        // openDay 2 makes the payment due a day earlier, which has come already.
        require<ActivityConfig>().find(ranking)->closeTime = {.openDay = 2};
        wait(3);
        EXPECT_EQ(mails(), before + 1) << "once";
    }
    practiceDid(player(), Deed::Spent, 5000); // too late
    open(OrvathActivityData{.openPage = 528, .openActiId = 700001});
    wait(.5);
    EXPECT_TRUE(sees("已结束") && sees("我的排名：2"));
    close("OrvathActivity");
    open("ExcitingActivity");
    wait(.5);
    shot("activity-consumers");
    EXPECT_TRUE(sees("需消费5000元宝") && sees("3280")) << "nobody has spent enough for the first two places";
}

// A new login may take the practice server to another day of its first week.
TEST_F(ActivityWindows, WhatADayPaysForRechargingIsClaimedOnce) {
    constexpr int OfMergedServers = 210001, OfFestivals = 270001, AgainAndAgain = 100;
    practiceDid(player(), Deed::Recharged, 200000);
    for (int activityId : {OfMergedServers, OfFestivals}) {
        int claimed[] = {0, 0}, daysAgo = 3;
        // The first round claims what is open, and the second begins with the server opened a day
        // earlier still, 4 days back in place of 3. What was claimed must not open again, so the
        // second count stays 0.
        for (int& count : claimed) {
            player().setProp(RoleProp::serverOpenTime, practiceMidnight(practiceMidnight(), -daysAgo++));
            auto recharging = practiceActivity(player(), activityId);
            // The prize with key 100 can be earned again and again. It could be open in the second
            // round too and would spoil the count, so it is left out.
            for (int key : recharging->keys())
                if (key != AgainAndAgain && recharging->state(key) == AMState::kCanGet) recharging->give(key), ++count;
        }
        EXPECT_GT(claimed[0], 0);
        EXPECT_EQ(claimed[1], 0) << activityId;
    }
}

// The practice server stays in its first week.
TEST_F(ActivityWindows, EveryRankingIsPaidWithinAWeek) {
    // Values of activityType, not ids of activities. Each row of such a kind must have a mail that
    // is titled with its name.
    constexpr int Kinds[] = {8, 16, 22, 43, 44, 70, 71, 125};
    for (std::string_view deed :
         {Deed::Recharged, Deed::Spent, Deed::SpentBound, FlowersGot, FlowersGiven, std::string_view("redPacketGain")})
        practiceDid(player(), deed, 2000);
    // Puts the opening six days before today's midnight, so today is the seventh day and the
    // rankings have come to be paid.
    player().setProp(RoleProp::serverOpenTime, practiceMidnight() - 6 * 86400);
    wait(3);
    std::set<std::string> paid;
    for (const auto& mail : the<EmailManager>().getOrderEmailList()) paid.insert(mail->record.title);
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (std::ranges::count(Kinds, cfg.activityType)) EXPECT_TRUE(paid.contains(cfg.name + "奖励")) << cfg.name;
}

TEST_F(ActivityWindows, APlaceIsBetterTheLowerItIs) {
    server().silent = true;
    open(FestivalActivityData{.openPage = 1});
    tap("竞技目标");
    // The player stands at place 120. That is good enough for 180 but not for 100, so the second
    // tap sends nothing and the count of requests stays 1.
    push(GCTargetActivityRsp{.activityId = 10003, .process = 120});
    wait(1);
    tap("领取", 3); // for place 180; for 100 and 10 it isn't enough
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 1);
    tap("领取", 2);
    EXPECT_EQ(sent<CGServiceActivityPrizeReq>(), 1);
}

TEST_F(ActivityWindows, AnExchangeTakesWhatItCosts) {
    constexpr ItemId Pill = 0x20050001;
    // Reads both counts anew from the server at each call, so that the exchange is judged as one
    // pair: 20 stones fewer and 5 pills more.
    auto held = [&] { return std::pair(player().itemCount(Stone), player().itemCount(Pill)); };
    auto [stones, pills] = held();
    open(FestivalActivityData{.openPage = 11});
    wait(1);
    ASSERT_TRUE(sees(std::to_string(stones) + "/20"));
    tap("兑换", 2); // without an end, the second of three
    wait(.3);
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 1) << "by its place in the table, not in the list";
    EXPECT_EQ(held(), std::pair(stones - 20, pills + 5));
    EXPECT_TRUE(sees(std::to_string(stones - 20) + "/20"));
    shot("activity-exchange");
    player().takeItem(Stone, player().itemCount(Stone)); // he uses them up meanwhile
    wait(1);
    EXPECT_TRUE(sees("0/20"));
    tap("兑换", 2);
    EXPECT_TRUE(comes([&] { return sees("材料不足"); }, 5));
}

TEST_F(ActivityWindows, NothingOfTheLastActivityIsInSightWhileTheNextIsAskedFor) {
    server().silent = true;
    open(FestivalActivityData{.openPage = 3});
    push(GCCumulativeChargeRsp{.activityId = 30001, .process = 100});
    wait(1);
    EXPECT_TRUE(sees("今日累计充值100元宝"));
    // The new page has no answer yet, and the buttons of the old one must be gone all the same.
    // Otherwise the player would see prizes that belong to another activity.
    tap("开服进阶");
    wait(.5);
    EXPECT_FALSE(sees("领取"));
    push(GCUpgradeActivityRsp{.activityId = 2, .process = 3});
    wait(.5);
    EXPECT_TRUE(sees("今日坐骑达到3阶"));
}

TEST_F(ActivityWindows, AnAnswerLeavesThePrizesWhereTheyAreRead) {
    server().silent = true;
    open(FestivalActivityData{.openPage = 3});
    push(GCCumulativeChargeRsp{.activityId = 30001, .process = 100});
    wait(1);
    ASSERT_FALSE(sees("今日累计充值5000元宝"));
    // Scrolls until the prize for 5000 is in sight. The next answer raises the progress from 100
    // to 600, and the list must keep its position while it takes that in.
    drag({600, 200}, {600, 500});
    wait(1.5);
    ASSERT_TRUE(sees("今日累计充值5000元宝"));
    push(GCCumulativeChargeRsp{.activityId = 30001, .process = 600});
    wait(1);
    EXPECT_TRUE(sees("今日累计充值5000元宝"));
}

TEST_F(ActivityWindows, ACelebrationPaysOneGiftAfterTheOther) {
    constexpr int Gifts = 720001;
    // 550 is enough for two gifts. One button serves them in turn, and each tap has to ask for the
    // next key, 1 and then 2. After that the page counts towards 2000 and the mark goes out.
    practiceDid(player(), Deed::Recharged, 550);
    wait(1.2);
    EXPECT_TRUE(isMarked(Gifts));
    open(OrvathActivityData{.openPage = 528});
    wait(.5);
    for (int gift : {1, 2}) {
        tap("领取");
        wait(.3);
        EXPECT_EQ(last<CGChargeGiftPrizeReq>().prizeKey, gift);
    }
    EXPECT_TRUE(sees("550/2000"));
    EXPECT_FALSE(isMarked(Gifts));
    tap("我要充值");
    EXPECT_TRUE(isOpen("Vip"));
    // This payment adds 300: 550 + 300 = 850, and the page behind Vip has to know it without being
    // opened again.
    the<MsgManager>().request(CGPracticePayReq{"order", 2});
    wait(.3);
    close("Vip");
    EXPECT_TRUE(sees("850/2000")) << "it counts at once";

    // Spending works in the same way: 600 opens two milestones, and 400 more, 1000 in all, opens
    // another.
    practiceDid(player(), Deed::Spent, 600);
    tap("宝库狂欢");
    wait(.5);
    for (int milestone : {1, 2}) {
        tap("领取奖励");
        wait(.3);
        EXPECT_EQ(last<CGChestCarnivalPrizeReq>().prizeKey, milestone);
    }
    shot("activity-carnival");
    practiceDid(player(), Deed::Spent, 400);
    waitFor("领取奖励", 3);
    tap("领取奖励");
    wait(.3);
    tap("我要探宝");
    EXPECT_FALSE(isOpen("OrvathActivity"));
}

TEST_F(ActivityWindows, ASurveyIsPaidOnce) {
    int before = player().itemCount(Stone);
    // Both rounds do the same, but just the first is paid: the count is 50 above the start after
    // each. An empty text may not be sent, so the number of requests at the first tap is still
    // time - 1, which is 0 and then 1.
    for (int time : {1, 2}) {
        open(FeedbackData{.activityId = 310001});
        wait(.2);
        shot("activity-survey-" + std::to_string(time));
        tap("提交");
        EXPECT_EQ(sent<CGDoubleActivityCommentReq>(), time - 1) << "nothing is written yet";
        type("双倍副本很好玩");
        close("Feedback"); // as a tap beside it does
        open(FeedbackData{.activityId = 310001});
        wait(.2);
        EXPECT_TRUE(sees("双倍副本很好玩"));
        tap("提交");
        wait(.3);
        EXPECT_FALSE(isOpen("Feedback"));
        EXPECT_EQ(player().itemCount(Stone), before + 50);
    }
}

TEST_F(ActivityWindows, RedPacketsAreOpenedOneAfterTheOther) {
    auto& packets = the<RedPacketManager>();
    packets.reqRedList();
    wait(.1);
    ASSERT_GE(packets.getList().size(), 2u);
    // The first packet that can be opened has no neighbour on its left. Once it is opened, the
    // search for the first moves on to its right neighbour.
    int first = packets.getFirstCanOpenRedPackage()->redBagId;
    packets.setCurRedPackage(first);
    EXPECT_FALSE(packets.getNextLeftRedPackage());
    packets.openRedPacket();
    wait(.1);
    EXPECT_GT(packets.getOpenIncome(), 0);
    EXPECT_EQ(packets.getCurRedPackageData()->isOpen, RedPacketStatus::Opened);
    EXPECT_EQ(packets.getFirstCanOpenRedPackage(), packets.getNextRightRedPackage());
}

} // namespace
} // namespace zk
