/*
 * Plays the pages for the investment plan, limited goods, stones, the wheel and red packets
 * against the practice server. A tap is followed by a wait, and then the requests sent, the text
 * on screen and the server's player are compared. Some tests leave out the pages and send requests
 * or push answers themselves, to see what happens without a button in between. Days pass by
 * advancing the clock, and an activity ends when the closing date in its table row is moved into
 * the past.
 */
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "loaddata/Preferential.h"
#include "loaddata/RedPacketActivity.h"
#include "module/manager/ItemUse.h"
#include "module/util/UIUtil.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "protocol/GameEnum.h"
#include "protocol/Preferential.h"
#include "protocol/RedPacket.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/InvestManager.h"
#include "state/activity/RedPacketManager.h"
#include "state/activity/TurnplateManager.h"
#include "state/item/BagManager.h"
#include "state/people/EmailManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"
#include "tables/Activity.h"
#include "tables/Copy.h"

#include <limits>

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001, Compass = 0x20E20001, Packet = 0x20E20011;

// The preferential window, and the weekend of red packets.
class Bargains : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Activities", "Bag", "Player", "Offers", "RedPacketWeekend"});
        enterGame();
        wait(1.5);
    }
    PracticePlayer& player() { return *server().player(); }
    std::int64_t gold() { return player().prop(RoleProp::gold); }
    void take(std::string_view text, int which = 1) { // such a button answers once a second
        tap(text, which);
        wait(1.1);
    }
    void drawOne() { tap(findNamed("drawOne")); }
};

TEST_F(Bargains, TheInvestmentPlanPaysFromTheDayOnWhichItIsBought) {
    open(PreferentialData{.openPage = 15});
    wait(.5);
    shot("bargain-plan");
    tap("领取");
    EXPECT_TRUE(comes([&] { return sees("请先购买投资计划"); }, 3));
    std::int64_t before = gold();
    tap("888激活");
    wait(.3);
    tap("购买");
    wait(.5);
    EXPECT_EQ(gold(), before - 888);
    shot("bargain-plan-bought");
    take("领取", 3); // the first one, counted from below
    EXPECT_EQ(last<CGGetIncomeReq>().day, 1);
    EXPECT_TRUE(sees("VIP1再领一次"));
    // Day 1 has two prizes: the plain one is asked for as day 1, the VIP one as 1 + 10 = 11. At
    // VIP level 0 the second is refused, and at level 1 it is asked for.
    player().setProp(RoleProp::vipLevel, 0);
    wait(.3);
    take("领取", 3);
    EXPECT_TRUE(sees("您的VIP等级不足"));
    player().setProp(RoleProp::vipLevel, 1);
    take("领取", 3);
    EXPECT_EQ(last<CGGetIncomeReq>().day, 11);

    tap("全服返利");
    wait(.5);
    EXPECT_TRUE(sees("全服20人购买") && sees("(58/50)"));
    shot("bargain-plan-all");
    int stones = player().itemCount(Stone);
    // 58 buyers have passed the steps at 20 and at 50, so the claim goes through and brings 20
    // stones.
    take("领取", 3);
    EXPECT_EQ(player().itemCount(Stone), stones + 20);
}

TEST_F(Bargains, TheInvestmentPlanPaysAgainWhenMidnightPasses) {
    // At level 0 the VIP prize of day 1 is out of reach, so the next claim that can succeed is
    // that of day 2.
    player().setProp(RoleProp::vipLevel, 0);
    open(PreferentialData{.openPage = 15});
    wait(.5);
    the<InvestManager>().buy();
    wait(.5);
    take("领取", 3);
    // A whole day, so midnight passes whatever the hour at which the test runs.
    the<Clock>().advance(86400);
    wait(3);
    take("领取", 3);
    EXPECT_EQ(last<CGGetIncomeReq>().day, 2);
}

TEST_F(Bargains, TheInvestmentPlanPaysByMailWhatItOwesWhenItsActivityIsOver) {
    constexpr int Day = 86400, Open = 14;
    // Thirteen days after the first is the fourteenth, so the plan is bought at the very end and
    // the days that it still owes lie behind the activity. Each further day then brings one more
    // mail: one in all after the first, two after the second.
    the<Clock>().advance((Open - 1) * Day);
    wait(1.5);
    the<InvestManager>().buy();
    wait(.5);
    for (int mails : {1, 2}) {
        the<Clock>().advance(Day);
        wait(2.5);
        EXPECT_EQ(std::ranges::count(the<EmailManager>().getOrderEmailList(), "投资计划收益",
                                     [](const Ref<EmailData>& mail) { return mail->record.title; }),
                  mails);
    }
}

TEST_F(Bargains, ANoticeTellsOnceADayThatThePlanPays) {
    // Runs the registered call itself instead of waiting for its turn after entering; calls with
    // another place are passed over.
    auto remind = [] {
        constexpr int Place = 18; // among what comes after entering
        for (const InGameCall& call : inGameCalls())
            if (call.place == Place) call.call();
    };
    enterMainScreen(1);
    remind();
    wait(3);
    EXPECT_FALSE(isOpen("InvestTips")) << "he hasn't bought it";
    the<InvestManager>().buy();
    wait(1.5);
    remind();
    ASSERT_TRUE(comes([&] { return isOpen("InvestTips"); }, 20));
    wait(.5);
    shot("bargain-plan-notice");
    tap("前往查看");
    wait(.5);
    EXPECT_EQ(the<FestivalActivityManager>().getShowIndex("FestivalActivity"), 150001);
    EXPECT_FALSE(isOpen("InvestTips"));
}

TEST_F(Bargains, LimitedGoodsCanBeBought) {
    open(PreferentialData{.openPage = 33});
    wait(2);
    shot("bargain-limited");
    EXPECT_TRUE(sees("灵宠灵果"));
    close("Preferential");
    open(PreferentialData{.openPage = 132});
    wait(2);
    shot("bargain-limited-all");
    EXPECT_TRUE(sees("流云羽衣"));
    tap("个人限购");
    wait(1);
    EXPECT_TRUE(sees("灵宠灵果"));
    EXPECT_FALSE(sees("流云羽衣"));
}

TEST_F(Bargains, TwoCopiesPayDoubleForATime) {
    constexpr int Palace = 2511;
    open(PreferentialData{.openPage = 31});
    wait(.5);
    shot("bargain-double");
    const CopyConfig& palace = *require<CopyConfig>().find(Palace);
    EXPECT_TRUE(sees(palace.name));
    // Works out the reward anew at each call, so the same lambda gives twice the table's count
    // while the activity runs, and the plain count once its closing date has been moved.
    auto pays = [&] { return practiceCopyRewards(player(), palace, false).at(0).count; };
    EXPECT_EQ(pays(), 2 * palace.item[0].count);
    require<ActivityConfig>().find(310001)->closeTime = {.year = 2020, .month = 1, .day = 1};
    EXPECT_EQ(pays(), palace.item[0].count);
}

TEST_F(Bargains, AStoneIsOpenedForWhatItTakes) {
    open(PreferentialData{.openPage = 34});
    wait(.5);
    shot("bargain-stones");
    int held = player().itemCount(Compass);
    ASSERT_TRUE(sees(std::to_string(held) + "/1"));
    tap(findNamed("check1"));
    wait(1.1);
    shot("bargain-stone-cracks");
    // The compass is gone while the stone is still cracking; the tap that follows only shortens
    // the show.
    EXPECT_EQ(player().itemCount(Compass), held - 1);
    tapAt({640, 300}); // who is in a hurry
    wait(.3);
    shot("bargain-stone-open");
    EXPECT_TRUE(sees("鉴宝成功"));
    wait(2);
    // With no compass left the client answers by itself: the message appears, and the number of
    // requests stays at 1.
    player().takeItem(Compass, player().itemCount(Compass));
    wait(.3);
    tap(findNamed("check2"));
    EXPECT_TRUE(comes([&] { return sees("鉴宝罗盘 不足!"); }, 5));
    EXPECT_EQ(sent<CGCheckStoneReq>(), 1);

    open("Main"); // which buys what the shop sells
    tap("奇石商店");
    wait(.5);
    shot("bargain-stone-shop");
    EXPECT_TRUE(sees("库存: 20"));
    std::int64_t before = gold();
    tap("购买", 6);
    EXPECT_TRUE(comes([&] { return sent<CGMallBuyReq>() > 0; }, 5));
    EXPECT_LT(gold(), before);
}

TEST_F(Bargains, TheWheelStopsOnWhatTheServerHasDrawn) {
    open(PreferentialData{.openPage = 35});
    wait(.5);
    auto& wheel = the<TurnplateManager>();
    int points = wheel.getScore();
    EXPECT_TRUE(sees("累计在线1分后"));
    EXPECT_TRUE(comes([&] { return sees("免费次数：1"); }, 61)) << "a minute online brings a free draw";
    shot("bargain-wheel");
    ASSERT_EQ(wheel.getFreeTimes(), 1);
    EXPECT_TRUE(comes([&] { return the<RedPointManager>().isIconMarked(ENUM::ICON_ID::DISCOUNT); }, 2));
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(ENUM::ICON_ID::TOUZI)) << "it leads to the plan";
    std::int64_t before = gold();
    drawOne();
    wait(1);
    shot("bargain-wheel-turns");
    // The points are there while the wheel still turns: the draw is decided already, and the
    // turning only shows it.
    EXPECT_EQ(wheel.getScore(), points + 10);
    tapAt({600, 400});
    wait(.3);
    shot("bargain-wheel-won");
    EXPECT_EQ(player().data<GCTurnPlateDataRsp>().freeTimes, 0);
    wait(1);
    drawOne();
    wait(.3);
    ASSERT_TRUE(sees("是否花费20元宝进行抽奖？"));
    tap("确定");
    wait(.3);
    EXPECT_LE(gold(), before + 100000);
    EXPECT_EQ(sent<CGPlayTurnPlateReq>(), 2);
    tap("积分兑换"); // the wheel is out of sight: it is over
    wait(.5);
    shot("bargain-wheel-shop");
    tap("幸运转盘");
    wait(.3);
    tap(findNamed("checkBtn"));
    tap(findNamed("drawTen"));
    wait(.3);
    ASSERT_TRUE(sees("是否花费180元宝进行十连抽？"));
    tap("确定");
    wait(.5);
    shot("bargain-wheel-ten");
    // 10 for the free draw, 10 for the paid one and 100 for the ten make 120.
    EXPECT_EQ(wheel.getScore(), points + 120);
    wait(2);
    tap("查看记录");
    wait(.5);
    ASSERT_TRUE(isOpen("TurnplateLogTips"));
    shot("bargain-wheel-log");
    tap("个人记录");
    wait(.3);
    shot("bargain-wheel-own-log");
    close("TurnplateLogTips");

    tap("积分兑换");
    wait(.3);
    tap("兑换");
    EXPECT_TRUE(comes([&] { return sees("兑换成功"); }, 5));
    // Ten points are too few for the prize. The client says so without asking the server, so the
    // number of requests stays at 1.
    push(GCTurnPlateDataRsp{.score = 10});
    wait(.6);
    tap("兑换");
    EXPECT_TRUE(comes([&] { return sees("积分不足!"); }, 5));
    EXPECT_EQ(sent<CGTurnPlateExchangeReq>(), 1);
}

TEST_F(Bargains, TenDrawsWaitUntilTheirPriceIsKnown) {
    open(PreferentialData{.openPage = 35});
    ASSERT_TRUE(comes([&] { return sees("免费次数：1"); }, 65));
    std::int64_t before = gold();
    // With answers two seconds late, the client doesn't know yet how many free draws are left when
    // the ten are tapped. Nothing may be sent for them then: one request, and no gold spent. The
    // waits add up to 2.3 seconds, so the answer is in before the check.
    server().delay = 2;
    drawOne();
    wait(.3);
    tap(findNamed("drawTen"));
    wait(2);
    EXPECT_EQ(sent<CGPlayTurnPlateReq>(), 1);
    EXPECT_GE(gold(), before) << "the last free one is drawn already";
}

TEST_F(Bargains, AWheelWhoseAnswerNeverComesCanBeTurnedAgain) {
    open(PreferentialData{.openPage = 35});
    wait(.5);
    push(GCTurnPlateDataRsp{.freeTimes = 3});
    // From here on the server says nothing, and the client sees only what the test pushes. The
    // wheel has to give up a lost answer within 7 seconds, or the second draw would send no
    // request.
    server().silent = true;
    drawOne();
    wait(7);
    drawOne();
    EXPECT_EQ(sent<CGPlayTurnPlateReq>(), 2);
    constexpr int Least = std::numeric_limits<int>::min(), Most = std::numeric_limits<int>::max();
    // The limits of int and the prizes 99 and -1 go through the client's sums and look-ups. The
    // third request shows that the wheel can still be used afterwards.
    push(GCTurnPlateDataRsp{.freeTimes = 1, .score = Least, .exchangeMap = {{1, Least}, {2, Most}}}); // odd values
    push(GCPlayTurnPlateRsp{.prizeList = {99, -1}, .freeTimes = 1, .score = Most, .prizePool = -5});
    wait(7);
    drawOne();
    EXPECT_EQ(sent<CGPlayTurnPlateReq>(), 3);
}

TEST_F(Bargains, WhatEndsMeanwhileTakesNothing) {
    open(PreferentialData{.openPage = 35});
    wait(.5);
    // The page is opened before its activities end, so its buttons are still there. The requests
    // therefore go out and are refused, and gold and compasses have to stay as they were.
    for (int id : {340001, 350001})
        require<ActivityConfig>().find(id)->closeTime = {.year = 2020, .month = 1, .day = 1};
    std::int64_t before = gold();
    int compasses = player().itemCount(Compass);
    drawOne();
    wait(.3);
    tap("确定");
    EXPECT_TRUE(comes([&] { return sees("活动已结束，或条件尚未达成"); }, 5));
    tap("奇石鉴定");
    wait(.5);
    EXPECT_TRUE(sees("活动已结束"));
    tap(findNamed("check1"));
    wait(1);
    EXPECT_EQ(sent<CGCheckStoneReq>(), 1);
    EXPECT_EQ(gold(), before);
    EXPECT_EQ(player().itemCount(Compass), compasses);
}

TEST_F(Bargains, TheWeekendsPrizeComesTwiceForWhoRecharges) {
    open(RedPacketActivityData{.openPage = 47});
    wait(.5);
    shot("packets-login");
    int stones = player().itemCount(Stone);
    tap(findNamed("claim"));
    wait(1.1);
    EXPECT_EQ(player().itemCount(Stone), stones + 20);
    tap(findNamed("claim"));
    wait(.3);
    EXPECT_TRUE(sees("今日充值任意金额"));
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    close("Vip");
    std::int64_t before = gold();
    tap(findNamed("exchange1"));
    wait(.3);
    EXPECT_TRUE(sees("确认花费50元宝兑换小福红包吗?"));
    tap("确定");
    wait(.5);
    EXPECT_EQ(gold(), before - 50);
    EXPECT_TRUE(sees("剩余次数：4"));
}

// The first answer comes before the second tap.
TEST_F(Bargains, ADoubleTapBuysOnce) {
    // Takes a way to find the button and not the button itself, as the first answer may have
    // changed the page in between. The 0.15 seconds let that answer in and are still short enough
    // for a double tap.
    auto tapTwice = [&](auto find) {
        tap(find());
        wait(.15);
        tap(find());
        wait(.3);
    };
    auto exchange = [&] { return findNamed("exchange1"); };
    open(RedPacketActivityData{.openPage = 47});
    wait(.5);
    tap(exchange());
    wait(.3);
    tap("本次登录不再提示");
    tap("确定");
    wait(1);
    tapTwice(exchange);
    // One request was confirmed in the question, and one comes from the double tap, which is no
    // longer asked about.
    EXPECT_EQ(sent<CGWeekendConvertReq>(), 2);
    close("RedPacketActivity");
    open(PreferentialData{.openPage = 35});
    wait(.5);
    tap("积分兑换");
    wait(.5);
    tapTwice([&] { return find("兑换", 2); });
    EXPECT_EQ(sent<CGTurnPlateExchangeReq>(), 1);
}

TEST_F(Bargains, NoPrizeIsHadOnceMoreByAskingInAnotherWay) {
    constexpr int Plan = 150001, Weekend = 470002;
    constexpr ItemId OfThePlan = 0x20050001;
    // Sends the claim without a page, so that the refusal can't come from a button.
    auto claim = [&](int activity, int key) {
        the<MsgManager>().request(CGServiceActivityPrizeReq{activity, key});
        wait(.3);
    };
    practiceDid(player(), Deed::Recharged, 100);
    the<MsgManager>().request(CGBuyInvestmentReq{});
    int stones = player().itemCount(Stone), ofThePlan = player().itemCount(OfThePlan);
    for (int key : {1, 2, 3, 4}) claim(Weekend, key);
    EXPECT_EQ(player().itemCount(Stone), stones + 2 * 20) << "two days' prizes are all that there is";
    for (int times = 0; times < 2; ++times) claim(Plan, 1);
    EXPECT_EQ(player().itemCount(OfThePlan), ofThePlan) << "the plan is claimed on its own page";
}

TEST_F(Bargains, WhatTheInvestmentPaysIsMarkedOnTheWayToIt) {
    enterMainScreen();
    auto isMarked = [&](std::string_view text) { return find(text)->parent()->child(UIUtil::RedDotName) != nullptr; };
    EXPECT_FALSE(isMarked("VIP"));
    the<MsgManager>().request(CGBuyInvestmentReq{});
    wait(1.5);
    shot("vip-marked");
    EXPECT_TRUE(isMarked("VIP"));
    open(VipData{.openPage = 4});
    wait(.5);
    EXPECT_TRUE(sees("第1天"));
    close("Vip");
    // The mark stays while something can still be claimed, so all four have to be taken: day 1,
    // its VIP prize, and those for 20 and for 50 buyers.
    for (int key : {1, 1 + InvestConfig::VipBonus, 20, 50}) { // the last ones are for all buyers
        the<MsgManager>().request(CGGetIncomeReq{key});
        wait(.5);
    }
    EXPECT_FALSE(isMarked("VIP"));
}

TEST_F(Bargains, ARedPacketIsFilledAndHandedOut) {
    GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(Packet), 1);
    wait(.5);
    shot("packets-send");
    EXPECT_TRUE(the<FestivalActivityManager>().isCanget(420001)) << "he hasn't looked at those of others";
    int held = player().itemCount(Packet);
    ASSERT_GT(held, 0);
    type("我的祝福\n");
    tap("小福红包");
    wait(.3);
    // In the open list a bracket follows the name, which tells an entry from the plain name on the
    // closed box.
    tap("大福红包(");
    wait(.3);
    EXPECT_FALSE(sees("小福红包(")) << "an open list would cover the next choices";
    EXPECT_TRUE(sees("我的祝福")) << "another packet doesn't change what he says";
    tap("大福红包");
    wait(.3);
    tap("小福红包(");
    wait(.3);
    // In UTF-8 each of the two last characters takes three bytes, so the text has 79 + 6 = 85.
    // What is sent ends after the 79 letters: a character that doesn't fit is left out whole.
    std::string letters(79, 'a');
    type(letters + "福福");
    tap("发红包", 1);
    wait(.5);
    EXPECT_EQ(last<CGSendRedBagReq>().detail, letters) << "no character is cut in two";
    EXPECT_EQ(player().itemCount(Packet), held - 1);
    EXPECT_EQ(last<CGSendRedBagReq>().count, 5);
    tap("小福红包");
    wait(.3);
    shot("packets-send-choice");
    tap("鸿运红包(");
    wait(.3);
    EXPECT_TRUE(sees("888"));
    wait(1);
    tap("发红包", 1);
    EXPECT_TRUE(comes([&] { return sees("背包中没有鸿运红包"); }, 5));
    EXPECT_EQ(sent<CGSendRedBagReq>(), 1);
}

TEST_F(Bargains, APacketThatOpensBehindAnotherPageIsClosedAfterwards) {
    open(RedPacketActivityData{.openPage = 42});
    wait(.5);
    tap(findNamed("open"));
    wait(.3);
    // Turns to the other page while the first packet is still opening. After the return the next
    // one has to open, so the first may not be left standing in the way.
    tap("发红包");
    wait(.5);
    tap("拆红包", 1);
    wait(.5);
    tap(findNamed("open"));
    wait(2);
    EXPECT_EQ(sent<CGOpenRedBagReq>(), 2);
    // 3 is less than a packet costs. The ordinary gold must not be spent in its place without a
    // question.
    player().setProp(RoleProp::bindGold, 3);
    std::int64_t before = gold();
    tap(findNamed("open"));
    EXPECT_TRUE(comes([&] { return sees("绑元不足"); }, 5));
    EXPECT_EQ(gold(), before) << "nobody has asked him for it";
}

TEST_F(Bargains, NobodyPaysForAPacketThatBringsNothingMore) {
    constexpr ItemId Large = 0x20E20013;
    auto& packets = the<RedPacketManager>();
    OtherPlayer other(server());
    other->addItem(Large, 5);
    // Five more packets, so that with those already there the list has the seven that are opened
    // below.
    for (int i = 0; i < 5; ++i) other.ask(CGSendRedBagReq{Large, 20, 2888, 50});
    packets.reqRedList();
    wait(.5);
    auto bound = [&] { return player().prop(RoleProp::bindGold); };
    // Counts back from the end of the list, 0 being the last packet, so the list must be longer
    // than the number given.
    auto openOne = [&](int fromTheEnd) {
        packets.setCurRedPackage(packets.getList().rbegin()[fromTheEnd].redBagId);
        packets.openRedPacket();
        wait(.5);
    };
    for (int i = 0; i < 6; ++i) {
        std::int64_t before = bound();
        openOne(i);
        EXPECT_GT(bound(), before);
    }
    std::int64_t before = bound();
    openOne(6);
    EXPECT_TRUE(sees("红包收益已达上限"));
    EXPECT_EQ(bound(), before);

    player().addItem(Large, 2);
    // He has two packets. The first sending leaves 1; the second is refused and leaves 1 as well.
    for (int left : {1, 1}) {
        packets.sendPacket({.itemId = Large, .count = 50, .virtualMoney = 888, .openMoney = 150});
        wait(.5);
        EXPECT_EQ(player().itemCount(Large), left) << "he keeps what would bring nothing";
    }
}

TEST_F(Bargains, PacketsOfOthersAreOpenedOneAfterTheOther) {
    open(RedPacketActivityData{.openPage = 42});
    wait(.5);
    shot("packets-open");
    auto& packets = the<RedPacketManager>();
    // The id is kept by value, as the current packet moves on to the next one after the opening.
    int first = packets.getCurRedPackageData()->redBagId;
    tap(findNamed("open"));
    wait(.3);
    shot("packets-opening");
    tapAt({640, 300});
    wait(.3);
    shot("packets-opened");
    EXPECT_GT(packets.getOpenIncome(), 0);
    EXPECT_NE(packets.getCurRedPackageData()->redBagId, first) << "the next one";
    EXPECT_TRUE(sees("(已拆)"));
    tap("红包消费榜");
    wait(.5);
    EXPECT_TRUE(sees("22")) << "what it has cost counts for the ranking";
    tap("拆红包");
    wait(.5);
    int asked = sent<CGRedBagDataReq>();
    // The only packet runs out in two seconds. The client has to ask for the list again by itself,
    // within the four seconds allowed.
    push(GCRedBagDataRsp{{{.redBagId = 9, .openTimes = 5, .lastTimes = 5, .invalidTime = 2}}});
    EXPECT_TRUE(comes([&] { return sent<CGRedBagDataReq>() > asked; }, 4))
        << "when they expire there may be newer ones";
    push(GCRedBagDataRsp{});
    wait(.3);
    EXPECT_TRUE(sees("暂无可拆红包"));
    shot("packets-none");
    close("RedPacketActivity");

    OtherPlayer other(server());
    other->addItem(Packet, 1);
    other.ask(CGSendRedBagReq{Packet, 5, 188, 10, "#ff0000好运连连"});
    wait(1.2);
    EXPECT_TRUE(the<FestivalActivityManager>().isCanget(420001));
    open(RedPacketActivityData{.openPage = 42});
    wait(.5);
    packets.setCurRedPackage(packets.getList().back().redBagId);
    wait(.2);
    EXPECT_TRUE(sees("#ff0000好运连连")) << "what others say is no markup";
}

} // namespace
} // namespace zk
