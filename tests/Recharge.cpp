/*
 * Follows money through the practice payment to gold, gifts, packs and the recharge ranking. A
 * purchase goes by buy(), which decides how the payment will answer and then taps a price in the
 * Vip window; the tests compare the gold, the sum the server has counted as paid, and the requests
 * sent. Several offers depend on the day, so the clock is moved forward or the loaded activity
 * table is given an end in the past. Where a tap must not ask the server, the requests sent so far
 * are forgotten or counted first.
 */
#include "protocol/Recharge.h"

#include "base/Clock.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "engine/DeviceStore.h"
#include "loaddata/FirstRecharge.h"
#include "loaddata/Main.h"
#include "practice/Payment.h"
#include "practice/PracticeServer.h"
#include "protocol/GameEnum.h"
#include "protocol/Player.h"
#include "state/activity/OpenActivityManager.h"
#include "state/item/BagManager.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Activity.h"

namespace zk {
namespace {

class Recharge : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    std::int64_t gold() { return the<RoleManager>().getProp(RoleProp::gold); }
    int paid() { return practicePaid(*server().player()); }
    // The answer is set before the tap, since the tap starts the payment. Vip is left open, so a
    // test that goes on elsewhere closes it. The wait of 0.2 seconds is short on purpose: a second
    // buy() right after the first counts as a double tap.
    void buy(std::string_view price, PracticePayment::Answer answer = PracticePayment::Yes) {
        the<PracticePayment>().answer = answer;
        if (!isOpen("Vip")) open("Vip");
        tap(price);
        wait(.2);
    }
};

TEST_F(Recharge, MoneyBecomesGold) {
    std::int64_t before = gold();
    buy("¥30");
    EXPECT_EQ(gold(), before + 360);
    EXPECT_EQ(paid(), 30);
    EXPECT_TRUE(sees("支付成功"));
    buy("¥30");
    EXPECT_EQ(paid(), 30) << "a double tap pays once";
    wait(1);
    buy("¥30");
    EXPECT_EQ(paid(), 60) << "a new purchase";
    wait(1);
    buy("¥30", PracticePayment::No);
    wait(1);
    EXPECT_TRUE(sees("支付未完成"));
    // Two paid purchases at 360 make 720; the refused third one adds nothing.
    EXPECT_EQ(gold(), before + 720);
}

TEST_F(Recharge, APaymentWithoutAnAnswerIsTriedAgainAndPaidOnce) {
    std::int64_t before = gold();
    buy("¥30", PracticePayment::Nothing);
    // The server has booked the money, but its answer is lost, so the client knows of no gold yet.
    EXPECT_EQ(paid(), 30);
    EXPECT_EQ(gold(), before);
    buy("¥30");
    EXPECT_EQ(sent<CGPracticePayReq>(), 1) << "the answer may still come";
    wait(10);
    buy("¥30");
    // After ten seconds the request goes out again. The sum stays at 30, because the server
    // recognises the order and only answers it.
    EXPECT_EQ(sent<CGPracticePayReq>(), 2);
    EXPECT_EQ(paid(), 30);
    EXPECT_EQ(gold(), before + 360);
    // The same answer once more: an order that is settled must not give its gold twice.
    push(GCPracticePayRsp{last<CGPracticePayReq>().order, true});
    EXPECT_EQ(gold(), before + 360);
}

TEST_F(Recharge, TheFirstGiftsAreEarnedAndClaimed) {
    open("FirstRecharge");
    wait(.2);
    EXPECT_TRUE(sees("再充值300元宝即可领取"));
    EXPECT_TRUE(sees("已有86人领取"));
    shot("first-recharge-2");
    tap("首充6元");
    shot("first-recharge-1");
    tap("充点钱玩玩");
    ASSERT_TRUE(isOpen("Vip"));
    buy("¥30");
    close("Vip");
    wait(1);
    // The slow answer keeps the first request under way while the second tap falls, which must not
    // send another.
    server().delay = .5;
    tap("领取");
    tap("领取");
    EXPECT_EQ(sent<CGTakeFirstAwardReq>(), 1);
    EXPECT_EQ(last<CGTakeFirstAwardReq>().flag, 1);
    wait(1);
    auto& bag = the<BagManager>();
    // From the item to its place and from there to its data. The pointer is null when the gift has
    // not arrived, so it is asserted before use.
    ItemData* guardian = bag.getBagDataByPos(bag.getItemPosByItemId(0x10C05023));
    ASSERT_TRUE(guardian);
    EXPECT_EQ(guardian->getExtraAttrList().size(), 2u) << "as was shown";
    EXPECT_GT(double(guardian->getVanishTime()), the<Clock>().now()) << "it serves for a week";
    tap("领取"); // of the second gift, to which it has gone on
    wait(1);
    EXPECT_EQ(last<CGTakeFirstAwardReq>().tabs, 1);
    EXPECT_TRUE(sees("再充值700元宝即可领取"));
    shot("first-recharge-3");
    tap("首充6元");
    forgetSent();
    tap("已领取");
    EXPECT_FALSE(sentAny());
}

TEST_F(Recharge, OffersOfTheDayTakeTheirPlace) {
    // Two days of three are done. All gifts are of the daily type, which makes the window for the
    // first recharge give way to the daily one.
    GCGetFirstAwardDataRsp daily{.contiTopupDay = 2, .contiTopupState = {1}};
    for (int gift : {1, 2, 3}) daily.firstAwardFlag[gift].type = FirstRechargeType::kDaily;
    daily.firstAwardFlag[3].state = FirstRechargeState::kEnable;
    server().player()->data<GCGetFirstAwardDataRsp>() = daily;
    open("FirstRecharge");
    wait(.2);
    EXPECT_FALSE(isOpen("FirstRecharge"));
    ASSERT_TRUE(isOpen("DailyFirstRecharge"));
    wait(.2);
    shot("first-recharge-daily");
    EXPECT_TRUE(sees("累计3天(2/3)充值300元宝"));
    tap("领取");
    waitFor("现在还不能领取", 3);
    tap("神兵进阶");
    shot("first-recharge-daily-3");
    buy("¥30");
    close("Vip");
    wait(.3);
    EXPECT_TRUE(sees("累计3天(3/3)充值300元宝")) << "today counts at once";
    close("DailyFirstRecharge");
    // With the third gift taken and only two days reached, nothing waits and the icon is unmarked.
    // The third day alone makes the difference in the next push.
    daily.firstAwardFlag[3].state = FirstRechargeState::kFinish;
    push(daily);
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(ENUM::ICON_ID::SHOUCHONG));
    daily.contiTopupDay = 3;
    push(daily);
    EXPECT_TRUE(the<RedPointManager>().isIconMarked(ENUM::ICON_ID::SHOUCHONG)) << "the second of these rewards waits";
    // A static flag that later tests share. The checks below are EXPECT and not ASSERT, so a
    // failure still reaches the line that resets it.
    GameLauncher::IS_AUDIT_VERSION = true;
    EXPECT_FALSE(open("DailyFirstRecharge"));
    EXPECT_FALSE(open("FirstRecharge"));
    GameLauncher::IS_AUDIT_VERSION = false;
}

TEST_F(Recharge, PacksAreBoughtForGoldOnce) {
    // The packs hang on function 75; with state 0 the window does not open.
    push(GCUpdataFuncRsp{.funcState = {{75, 1}}});
    open("CostRebate");
    wait(.2);
    shot("cost-rebate");
    std::int64_t before = gold();
    tap("马上获得");
    ASSERT_TRUE(sees("是否花费188元宝购买神兵礼包？"));
    tap("确定");
    wait(1);
    EXPECT_EQ(gold(), before - 188);
    forgetSent();
    tap("已购买");
    EXPECT_FALSE(sentAny());
    close("CostRebate");
    open("CostRebate");
    wait(.1);
    EXPECT_TRUE(sees("288")) << "the next one that can be bought";
    shot("cost-rebate-2");
    close("CostRebate");
    open(CostRebateData{.openPage = 4});
    wait(.1);
    shot("cost-rebate-4");
    // Five gold are too few for any price here. The client must refuse before asking, which the
    // count of requests since forgetSent() shows.
    server().player()->setProp(RoleProp::gold, 5);
    wait(1);
    tap("马上获得");
    EXPECT_TRUE(sees("元宝不足"));
    EXPECT_EQ(sent<CGBuyCostRebateAwardReq>(), 0);
    push(GCGetCostRebateDataRsp{{{4, CostRebateState::kFinish}}, 5});
    EXPECT_TRUE(sees("已结束"));
}

TEST_F(Recharge, WhatADayHasEarnedAndNobodyHasClaimedComesByMail) {
    auto& gifts = server().player()->data<GCGetFirstAwardDataRsp>().firstAwardFlag;
    for (int gift : {1, 2, 3}) gifts[gift].type = FirstRechargeType::kDaily;
    buy("¥6");
    close("Vip");
    // The ¥6 earned a gift that was not claimed. When the day is over it arrives as one mail, and
    // the count towards the gifts begins anew.
    the<Clock>().advance(86400);
    open("FirstRecharge");
    wait(1);
    EXPECT_TRUE(sees("再充值300元宝即可领取")) << "a new day has begun";
    EXPECT_EQ(the<EmailManager>().getOrderEmailList().size(), 1u);
}

TEST_F(Recharge, PacksEndWithTheirTime) {
    push(GCUpdataFuncRsp{.funcState = {{75, 1}}});
    open("CostRebate");
    wait(.2);
    // Three days end the offer while its window is open, so the window itself has to notice and
    // stop selling.
    the<Clock>().advance(3 * 86400);
    wait(1.5);
    EXPECT_TRUE(sees("已结束"));
    tap("马上获得");
    EXPECT_FALSE(sees("是否花费"));
}

TEST_F(Recharge, PacksThatAreClosedSaySo) {
    push(GCUpdataFuncRsp{.funcState = {{75, 0}}});
    open("CostRebate");
    wait(.2);
    EXPECT_FALSE(isOpen("CostRebate"));
    EXPECT_TRUE(sees("活动未开启"));
}

TEST_F(Recharge, ThePopupOffersWhatSuitsThePlayer) {
    // The reference is not const: this changes the loaded table itself. Whatever is not the
    // recharge ranking closed in the year 2000.
    for (auto& [id, activity] : require<ActivityConfig>())
        if (activity.activityType != OpenActivityManager::kRechargeRank) activity.closeTime = {.year = 2000};
    server().player()->setProp(RoleProp::vipExp, 0);
    wait(.1);
    open("Recharge");
    wait(.1);
    shot("recharge");
    EXPECT_TRUE(sees("充6元"));
    EXPECT_TRUE(sees("首充好礼"));
    EXPECT_FALSE(sees("开服特惠")) << "nothing is on offer there";
    // The point is kept because the text changes after the payment. The second tap hits the same
    // button, which by then offers 充30元.
    Point pay = find("充6元")->toScreen({20, 10});
    tapAt(pay);
    wait(.2);
    tapAt(pay);
    EXPECT_EQ(paid(), 6) << "a double tap doesn't pay for the next one, too";
    EXPECT_TRUE(sees("充30元"));
    EXPECT_FALSE(sees("首充好礼"));
    // An amount beyond all steps, to reach the largest offer.
    server().player()->setProp(RoleProp::vipExp, std::int64_t(1) << 60);
    wait(.1);
    EXPECT_TRUE(sees("充1288元"));
    tap("充值冲榜");
    EXPECT_TRUE(isOpen("RechargeRank"));
    close("RechargeRank");
    tap("更多额度");
    EXPECT_TRUE(isOpen("Vip"));
}

TEST_F(Recharge, TheRankingAlwaysHasItsFirstPlacesAndPaysThem) {
    server().player()->setProp(RoleProp::serverOpenTime, std::int64_t(the<Clock>().now()));
    wait(.1);
    open("RechargeRank");
    wait(.5);
    shot("recharge-rank");
    EXPECT_TRUE(sees("累计充值100元即可上榜"));
    EXPECT_TRUE(sees("需充值3000元宝")) << "the third place is free";
    EXPECT_TRUE(sees("第4-10名奖励"));
    // ¥328 counts as 3280, ten for each yuan, which is enough for the third place at 3000.
    buy("¥328");
    close("Vip");
    close("RechargeRank");
    open("RechargeRank");
    wait(.5);
    shot("recharge-rank-own");
    EXPECT_TRUE(sees("3280"));
    // An empty ranking must still show its first places with their prices, 10000 for the first.
    push(GCChargeRankDataRsp{});
    EXPECT_TRUE(sees("需充值10000元宝"));
    close("RechargeRank");
    // Ends the ranking in the table. From then on the window is refused, and the reward for the
    // place comes by mail.
    require<ActivityConfig>().find(80001)->closeTime = {.year = 2000, .month = 1, .day = 1};
    open("RechargeRank");
    wait(.1);
    EXPECT_TRUE(sees("活动未开启"));
    EXPECT_FALSE(isOpen("RechargeRank"));
    wait(1.5);
    EXPECT_EQ(the<EmailManager>().getOrderEmailList().size(), 1u);
}

} // namespace
} // namespace zk
