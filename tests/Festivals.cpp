/*
 * Plays the festival and merged-server activities against a practice server: smashing eggs,
 * lotteries, login gifts, recharge chests, collected words and buried finds. A test brings the
 * player into a state, often with practiceDid() or by changing an activity's closing time in the
 * table, then taps through a page. It judges by the texts on the screen, the requests that were
 * sent, and the gold and items on the server. Many waits are chosen to fall before or after an
 * animation or an answer, so their lengths are part of what is tested.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "loaddata/CombineActivity.h"
#include "loaddata/ExcitingActivity.h"
#include "loaddata/HolidayActivity.h"
#include "loaddata/Love.h"
#include "loaddata/LuckyActivity.h"
#include "loaddata/MagpieFestival.h"
#include "practice/Activities.h"
#include "protocol/Homeland.h"
#include "protocol/Love.h"
#include "protocol/Riddle.h"
#include "protocol/RoleProp.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/RiddleManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "support/PlayerTest.h"
#include "tables/Festival.h"

namespace zk {
namespace {

// The words to collect have consecutive ids that start at FirstWord.
constexpr ItemId Stone = 0x20030001, Clothes = 0x20A00003, FirstWord = 0x20E1E001;

// What is on at festivals and on merged servers, and the games that are played there.
class Festivals : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Activities", "Bag", "Player", "Festivals"});
        enterGame();
        wait(1.5);
    }
    PracticePlayer& player() { return *server().player(); }
    std::int64_t gold() { return player().prop(RoleProp::gold); }
    bool isMarked(int activityId) { return the<FestivalActivityManager>().isCanget(activityId); }
    // The second argument picks one among buttons with the same text, counted from 1. The wait is
    // a little longer than the second during which the button would stay dumb.
    void take(std::string_view text, int which = 1) { // such a button answers once a second
        tap(text, which);
        wait(1.1);
    }
    void tapEgg(int egg) { tap(findNamed("egg" + std::to_string(egg))); }
};

TEST_F(Festivals, AnEggIsPaidForOnceAndShowsWhatTheServerHasDrawn) {
    open(ExcitingActivityData{.openPage = 18});
    wait(1);
    shot("festival-eggs");
    ASSERT_TRUE(sees("剩余免费次数：1"));
    std::int64_t before = gold();
    tapEgg(2);
    wait(.3);
    shot("festival-egg-cracks");
    // The request goes out between .3 and 1.5 seconds after the tap. Sending it earlier would
    // break the promise tested below, that whoever leaves the page in time has smashed nothing.
    EXPECT_EQ(sent<CGLotteryDrawReq>(), 0) << "not before the shell has burst";
    wait(1.2);
    EXPECT_EQ(last<CGLotteryDrawReq>().key, 2);
    EXPECT_EQ(gold(), before) << "the first one is free";
    shot("festival-egg-open");

    tapEgg(3);
    wait(.3);
    EXPECT_TRUE(sees("你确定花费20元宝砸一次蛋吗？"));
    tap("确定");
    wait(.1);
    // A tap anywhere cuts the animation short, so the request is there after .2 seconds.
    tapAt({640, 500}); // who is in a hurry doesn't watch
    wait(.1);
    EXPECT_EQ(last<CGLotteryDrawReq>().key, 3);
    EXPECT_EQ(gold(), before - 20);

    tap("全部砸开");
    wait(.3);
    // Two eggs are gone, and the price of 120 is that of six more at 20 each.
    EXPECT_TRUE(sees("你确定花费120元宝全部砸开吗？"));
    tap("确定");
    wait(.1);
    // The change of page comes before the shells burst. The count stays at the two earlier
    // requests, and no gold is taken although he had confirmed.
    tap("砸蛋福利"); // the eggs are out of sight, and nothing is smashed
    wait(1.5);
    EXPECT_EQ(sent<CGLotteryDrawReq>(), 2);
    EXPECT_EQ(gold(), before - 20);
    shot("festival-egg-rebates");
    tap("疯狂砸蛋");
    tap("全部砸开");
    wait(.3);
    tap("确定");
    wait(2);
    // 20 for the single egg and 120 for the rest make 140. The attempt that was broken off has
    // cost nothing.
    EXPECT_EQ(gold(), before - 140);
    shot("festival-eggs-all");
    tap("全部砸开");
    EXPECT_TRUE(comes([&] { return sees("没有可砸的蛋，请刷新"); }, 5));
    tap("砸蛋福利");
    wait(.5);
    int stones = player().itemCount(Stone);
    take("领取", 4);
    EXPECT_EQ(player().itemCount(Stone), stones + 10);

    // The proposal arrives while the activity's window is open. It must be held back, not dropped:
    // it has to come up once the window is closed.
    push(GCProposeMarriageNotify{"77", "花想容", 2, "一生一世"});
    EXPECT_FALSE(comes([&] { return isOpen(BeMarryData::key); }, 3)) << "no question lies over the game";
    close(ExcitingActivityData::key);
    EXPECT_TRUE(comes([&] { return isOpen(BeMarryData::key); }, 3));
}

TEST_F(Festivals, TheMinutesUntilAFreeEggPassWhileTheyAreSeen) {
    open(ExcitingActivityData{.openPage = 18});
    waitFor("累计在线10分");
    // One second more than a minute, so that the shown ten minutes have surely become nine.
    wait(61);
    EXPECT_TRUE(sees("累计在线9分"));
}

TEST_F(Festivals, EggsCanBeSmashedAfterAnAnswerThatNeverCame) {
    open(ExcitingActivityData{.openPage = 18});
    wait(1);
    // The first request is sent but gets no answer. After six seconds the page must have stopped
    // waiting for it, or the second tap would send nothing and the count would stay at 1.
    server().silent = true;
    tapEgg(1);
    wait(6);
    server().silent = false;
    shot("festival-egg-waits");
    tapEgg(1);
    wait(1.5);
    EXPECT_EQ(sent<CGLotteryDrawReq>(), 2);
}

TEST_F(Festivals, TheSecondEggWaitsUntilItsPriceIsKnown) {
    open(ExcitingActivityData{.openPage = 18});
    wait(1);
    ASSERT_TRUE(sees("剩余免费次数：1"));
    std::int64_t before = gold();
    // The answer takes two seconds, so the taps after 1.5 seconds fall into the time when the page
    // can't know whether the next egg is free. They must neither ask for a price nor send
    // anything. Once the answer is there, the same tap names the 20 gold.
    server().delay = 2;
    tapEgg(1);
    wait(1.5);
    tapEgg(2);
    tap("全部砸开");
    EXPECT_FALSE(sees("元宝全部砸开吗"));
    wait(2.5);
    EXPECT_EQ(sent<CGLotteryDrawReq>(), 1);
    EXPECT_EQ(gold(), before);
    tapEgg(2);
    wait(.3);
    EXPECT_TRUE(sees("你确定花费20元宝砸一次蛋吗？"));
}

TEST_F(Festivals, AnActivityThatEndsMeanwhileSaysSoAndTakesNothing) {
    practiceDid(player(), Deed::Spent, 400);
    // Both activities end five seconds from now. The pages are opened before that, and the waits
    // of .5 and 6 seconds carry the clock beyond it, so he taps on pages that were still valid
    // when they opened.
    Date soon(std::int64_t(the<Clock>().now()) + 5);
    for (int id : {140001, 180001})
        require<ActivityConfig>().find(id)->closeTime = {.year = soon.getYear(),
                                                         .month = soon.getMonth(),
                                                         .day = soon.getDay(),
                                                         .hour = soon.getHour(),
                                                         .min = soon.getMinute(),
                                                         .sec = soon.getSeconds()};
    open(LuckyActivityData{.openPage = 14});
    wait(.5);
    open(ExcitingActivityData{.openPage = 18});
    wait(6);
    EXPECT_TRUE(sees("已结束"));
    std::int64_t before = gold();
    tapEgg(5);
    wait(1.5);
    EXPECT_TRUE(comes([&] { return sees("活动已结束"); }, 3));
    EXPECT_EQ(gold(), before);
    shot("festival-over");
    // The lottery's page lies beneath and was opened while the activity was on. Its draw is
    // refused by now, and the two draws that 400 gold had earned must still be shown.
    close("ExcitingActivity");
    int stones = player().itemCount(Stone);
    tap("试试手气");
    wait(1.5);
    EXPECT_TRUE(sees("可抽奖次数 2次")) << "the draw is not lost to the page";
    EXPECT_EQ(player().itemCount(Stone), stones);
}

TEST_F(Festivals, GoldThatIsSpentEarnsDraws) {
    constexpr int Lottery = 140001;
    // A draw is earned with each 200 gold: 450 give two draws and leave 150 to the next at 600.
    // The 60 spent later make 510, which leaves 90.
    practiceDid(player(), Deed::Spent, 450);
    wait(1.2);
    EXPECT_TRUE(isMarked(Lottery));
    open(LuckyActivityData{.openPage = 14});
    wait(.5);
    ASSERT_TRUE(sees("可抽奖次数 2次"));
    EXPECT_TRUE(sees("再消费 150 元宝"));
    shot("festival-lottery");
    tap("试试手气");
    wait(1.5);
    shot("festival-lottery-runs");
    // The second tap only ends the running animation. If it were taken for a new draw, two
    // requests would have been sent.
    tap("试试手气"); // a tap on the way: it is over
    wait(.2);
    EXPECT_EQ(sent<CGLuckyLotteryReq>(), 1);
    shot("festival-lottery-won");
    wait(2);
    // With this box tapped the result is there after .3 seconds, without a tap to cut the run
    // short.
    tap(findNamed("checkBtn"));
    tap("试试手气");
    wait(.3);
    EXPECT_TRUE(sees("可抽奖次数 0次"));
    wait(1);
    tap("试试手气");
    EXPECT_TRUE(comes([&] { return sees("没有抽奖次数"); }, 5));
    EXPECT_FALSE(isMarked(Lottery));
    practiceDid(player(), Deed::Spent, 60); // in a screen before the page
    wait(1.2);
    EXPECT_TRUE(sees("再消费 90 元宝"));
}

TEST_F(Festivals, LoggingInPaysOnceMoreAfterARecharge) {
    open(HolidayActivityData{.openPage = 13});
    wait(.5);
    shot("festival-login");
    int before = player().itemCount(Stone);
    take("领取奖励", 2);
    EXPECT_EQ(player().itemCount(Stone), before + 20);
    take("再领一次");
    EXPECT_TRUE(sees("今日充值任意金额"));
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    close("Vip");
    close("HolidayActivity");
    practiceDid(player(), Deed::Recharged, 60);
    // The window is closed and opened again after the recharge. The second helping equals the
    // first, so the 20 stones become 40.
    open(HolidayActivityData{.openPage = 13});
    wait(.5);
    take("再领一次");
    EXPECT_EQ(player().itemCount(Stone), before + 40);
    EXPECT_TRUE(sees("已领取"));
    close("HolidayActivity");
    open(HolidayActivity2Data{.openPage = 13});
    wait(.5);
    take("领取奖励", 2);
    take("再领一次"); // he had recharged before
    EXPECT_TRUE(sees("已领取"));
}

TEST_F(Festivals, NobodyIsSentToRechargeForWhatHasEnded) {
    open(HolidayActivityData{.openPage = 13});
    wait(.5);
    take("领取奖励", 2);
    // The activity is closed behind the page's back, after the first gift was taken. Of the two
    // possible answers, that it is over and that he should recharge, only the first may appear.
    require<ActivityConfig>().find(130001)->closeTime = {.year = 2020, .month = 1, .day = 1};
    tap("再领一次");
    EXPECT_TRUE(comes([&] { return sees("活动已结束"); }, 3));
    EXPECT_FALSE(sees("前往充值"));
    close("HolidayActivity");

    open("MagpieFestival");
    wait(.5);
    require<ActivityConfig>().find(360006)->closeTime = {.year = 2020, .month = 1, .day = 1};
    tap("领取奖励");
    EXPECT_FALSE(isOpen("Vip"));
}

TEST_F(Festivals, RechargingOpensChestsAndPaysRebates) {
    practiceDid(player(), Deed::Recharged, 600);
    open(ExcitingActivityData{.openPage = 17});
    wait(1);
    shot("festival-chests");
    EXPECT_TRUE(sees("600元宝") && sees("已累计1天"));
    // Looking into a chest that isn't earned yet must send no request, which is why the count of
    // them is checked at 0.
    tap(findNamed("chest12")); // for three days: he may look at what is in it
    wait(.3);
    EXPECT_TRUE(sees("累计3天每日充值60元宝"));
    EXPECT_EQ(sent<CGServiceActivityPrizeReq>(), 0);
    shot("festival-chest-content");
    close("CopyTips");
    // The number in the chest's name is the prizeKey that is sent, here 21.
    tap(findNamed("chest21"));
    wait(.5);
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 21);
    shot("festival-chest-open");
    tap("充值返利");
    wait(.5);
    shot("festival-rebates");
    int before = player().itemCount(Stone);
    take("领取", 3);
    EXPECT_EQ(player().itemCount(Stone), before + 30);
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 1);
}

TEST_F(Festivals, AdvancingIsPaidBackStepByStep) {
    // 25 pills pay the steps of 8 and 12, together 20. The next step is reached at 38, so 13 are
    // missing, and the server refuses the third tap.
    practiceDid(player(), Deed::Advanced, 25);
    open(CombineActivityData{.openPage = 26});
    wait(.5);
    EXPECT_TRUE(sees("今日进阶再消耗8坐骑进阶丹"));
    take("领取奖励");
    EXPECT_TRUE(sees("今日进阶再消耗12坐骑进阶丹"));
    take("领取奖励");
    EXPECT_TRUE(sees("还需消耗：13"));
    shot("festival-ladder");
    int before = player().itemCount(Stone);
    tap("领取奖励"); // the server says why not
    EXPECT_TRUE(comes([&] { return sees("条件尚未达成"); }, 3));
    EXPECT_EQ(player().itemCount(Stone), before);
}

TEST_F(Festivals, TheMagpiesBridgeGrowsWithEachDay) {
    open("MagpieFestival");
    wait(1);
    EXPECT_TRUE(sees("已累充14天"));
    shot("festival-bridge");
    take("领取奖励"); // for six days
    EXPECT_EQ(last<CGValentinePrizeReq>().prizeKey, 1);
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    EXPECT_FALSE(isOpen("MagpieFestival"));
    close("Vip");
    // The recharge adds a day to the fourteen, which opens the prize for fifteen. Today's second
    // prize adds another, and so the bridge comes to sixteen.
    practiceDid(player(), Deed::Recharged, 1980);
    wait(1.2);
    open("MagpieFestival");
    wait(1);
    // The 0 stands for today's prize, which goes by a different request with a key of its own. The
    // same button is tapped each time, so the order of the list is the order in which the page
    // offers the prizes.
    for (int prize : {2, 0}) { // for fifteen days, and then those of today
        take("领取奖励");
        if (prize) {
            EXPECT_EQ(last<CGValentinePrizeReq>().prizeKey, prize);
        } else {
            EXPECT_EQ(last<CGValentineOtherReq>().prizeKey, 1);
        }
    }
    take("领取奖励");
    wait(1);
    EXPECT_TRUE(sees("已累充16天")) << "the second prize of today adds one";
    shot("festival-bridge-grown");
    tap("洞天家园");
    wait(.5);
    shot("festival-home");
    player().setProp(RoleProp::gold, 0); // bound gold pays as well
    tap("进入家园");
    wait(.3);
    EXPECT_TRUE(sees("您的家园尚未创建"));
    tap("确定");
    wait(.5);
    EXPECT_EQ(last<CGBuildHomeReq>().name, "洞天仙境");
    EXPECT_FALSE(isOpen("MagpieFestival")) << "he is on his way there";
}

TEST_F(Festivals, FourWordsMakeAFashion) {
    open(MagpieFestivalData{.openPage = 2});
    wait(.5);
    shot("festival-words");
    tap("兑换时装");
    EXPECT_TRUE(comes([&] { return sees("请努力集齐四字哦"); }, 5));
    // The page itself sees that words are missing, and the server is never asked.
    EXPECT_EQ(sent<CGConvertFashionReq>(), 0);
    // Adding the second and the fourth is enough for the exchange, so he must hold the other two
    // from the start.
    for (ItemId word : {FirstWord + 1, FirstWord + 3}) player().addItem(word, 1);
    wait(1);
    take("兑换时装");
    EXPECT_EQ(player().itemCount(FirstWord), 0);
    EXPECT_EQ(player().itemCount(Clothes), 1);
    EXPECT_FALSE(sees("兑换时装"));
    tap("获取来源");
    wait(1);
    // The way to the source leads to another window's page, where the exchange is already spent
    // too.
    EXPECT_EQ(the<FestivalActivityManager>().getShowIndex("HolidayActivity"), 200001);
    shot("festival-fashion");
    EXPECT_FALSE(sees("兑换时装")) << "it is the same exchange";
}

TEST_F(Festivals, TheCalendarTurnsToTheNewDay) {
    open(HolidayActivity2Data{.openPage = 19});
    wait(1);
    EXPECT_TRUE(sees("5月1日"));
    // A whole day passes while the calendar is open, and it has to turn without being opened
    // again.
    the<Clock>().advance(86400);
    wait(3);
    EXPECT_FALSE(sees("5月1日"));
}

TEST_F(Festivals, APoemLeadsToWhatLiesBuried) {
    open(HolidayActivity2Data{.openPage = 19});
    wait(1);
    shot("festival-calendar");
    tap("前往 >", 2); // the first one of today
    wait(.5);
    ASSERT_TRUE(isOpen("Riddle"));
    EXPECT_FALSE(isOpen("HolidayActivity2"));
    shot("festival-riddle");
    auto riddle = the<RiddleManager>().getDigData();
    ASSERT_TRUE(riddle);
    // Digging is tried from afar first: the count must stay at 0, so that the 1 at the end can
    // come only from the right place.
    the<RiddleManager>().dig();
    wait(.2);
    EXPECT_EQ(the<RiddleManager>().getDigCount(), 0) << "he isn't there";
    the<TaskFindWayManager>().flyway(WayTarget{riddle->copyId, riddle->pos});
    EXPECT_TRUE(comes([&] { return sees("本次踏青地点："); }, 20));
    // The window may have come up again by itself on arrival, so it is opened only if it hasn't.
    if (!isOpen("Riddle")) open("Riddle");
    // The text of the button for digging is contained in that of the button for going there.
    // Looking for the shorter one alone would succeed too early, so the longer one has to be gone
    // as well.
    EXPECT_TRUE(comes([&] { return !sees("前往踏青") && sees("踏青"); }, 10));
    shot("festival-riddle-solved");
    tap("踏青", 1);
    EXPECT_TRUE(comes([&] { return sees("踏青所得"); }, 5));
    shot("festival-riddle-found");
    EXPECT_EQ(the<RiddleManager>().getDigCount(), 1);
    EXPECT_TRUE(the<RiddleManager>().getDigData()) << "the next one";
}

} // namespace
} // namespace zk
