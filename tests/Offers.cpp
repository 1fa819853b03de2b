/*
 * Opens the popups that offer or ask for something and checks where their buttons lead: to another
 * screen, to a notice or to a request to the server. Each test starts in a game that SetUp has
 * entered. The outcome is read from the open screens, the data that a screen was opened with, and
 * the requests that were sent. Some tests change table records or static flags on the way, so the
 * order of the steps within a test is part of what it says.
 */
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "events/Guide.h"
#include "events/Net.h"
#include "loaddata/FestivalActivity.h"
#include "loaddata/FirstRecharge.h"
#include "loaddata/Main.h"
#include "practice/PracticeServer.h"
#include "protocol/Benefit.h"
#include "protocol/Recharge.h"
#include "state/LoginManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Launcher.h"

namespace zk {
namespace {

// Popups that offer something over the main screen.
class Offers : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // Writes straight into the client's data. The practice server isn't told, so this serves what
    // the client decides by itself.
    void hold(int currency, std::int64_t amount) { the<RoleManager>().getHumanData()->setProp(currency, amount); }
    void advertise(std::string type, float time = 0) {
        // A card left from the step before is closed first, so that the new type starts afresh.
        // The wait afterwards lets it slide in before anything taps it.
        if (isOpen("AdTips")) close("AdTips");
        open(AdTipsData{.type = std::move(type), .time = time});
        wait(.6);
    }
};

TEST_F(Offers, CardsSlideInAndLeadToWhatIsOpen) {
    standIn({"FirstRecharge", "FestivalActivity", "CostRebate"});
    advertise("showFirstGiftAd", 5);
    shot("advert-card");
    // A tap beside the card must leave it open, while the tap on its button below closes it and
    // opens the other screen.
    tapAt({400, 300});
    EXPECT_TRUE(isOpen("AdTips")) << "the game goes on beside it";
    tap("充点小钱");
    EXPECT_TRUE(isOpen("FirstRecharge"));
    EXPECT_FALSE(isOpen("AdTips"));
    advertise("showVipCardAd");
    shot("advert-vip-card");
    tap("立即激活");
    EXPECT_EQ(openedWith<FestivalActivityData>().openPage, 160);
    advertise("showTitlePlanAd");
    tap("立即购买");
    wait(1);
    EXPECT_TRUE(sees("活动未开启"));
    EXPECT_FALSE(isOpen("CostRebate"));
    // The first try had no data and brought just a notice. Now a rebate is there, and its end lies
    // 60 seconds ahead of the server's time so that it still runs when the button is tapped again.
    push(GCGetCostRebateDataRsp{{{1, CostRebateState::kCanGet}}, the<SchedulerCaller>().getServerTime() + 60});
    advertise("showTitlePlanAd");
    tap("立即购买");
    EXPECT_TRUE(isOpen("CostRebate"));
    advertise("showInvestPlanAd", 2);
    // advertise has already waited .6, so 2.6 seconds have passed for a card that was given 2.
    wait(2);
    EXPECT_FALSE(isOpen("AdTips"));
}

TEST_F(Offers, LargeOnesLeadToRecharging) {
    for (const char* type : {"showFirstRecordPlanAd", "showVipMarryTips", "showVipFlyShoesTips"}) {
        advertise(type);
        shot(type);
        tap("前往充值");
        EXPECT_TRUE(isOpen("Vip"));
        // The first type stays open under Vip and the other two close. The comparison goes through
        // std::string because two const char pointers would compare addresses, not text.
        EXPECT_EQ(isOpen("AdTips"), type == std::string("showFirstRecordPlanAd"));
        close("Vip");
    }
    // A static flag, set back right below so that later tests don't see it. The check between is
    // an EXPECT, as an ASSERT could return before the reset.
    GameLauncher::IS_AUDIT_VERSION = true;
    EXPECT_FALSE(open(AdTipsData{.type = "showVipMarryTips"}));
    GameLauncher::IS_AUDIT_VERSION = false;
}

TEST_F(Offers, ARatingIsRewardedAfterSomeTimeInTheStore) {
    open("AppGrade");
    shot("app-grade");
    tap("给个好评");
    wait(1);
    EXPECT_TRUE(sees("暂不支持评分"));
    auto& launcher = requireRecord<LauncherConfig>();
    // Until here no store was known and the button brought a notice. From here on it leads to the
    // store.
    launcher.itunesAppId = "123", launcher.urls["review"] = "https://example.invalid/%s";
    // Plays a visit to the store: the tap, the time spent there, and the event that tells of the
    // return to the game.
    auto comeBackAfter = [&](double seconds) {
        tap("给个好评");
        wait(seconds);
        the<EventManager>().dispatchEvent(EventName::EVENT_APP_EVENT, std::string("APP_ENTER_FOREGROUND_EVENT"));
        wait(.1);
    };
    // Ten seconds are too few and 17 are enough. The limit lies somewhere between, and the test
    // doesn't fix it further.
    comeBackAfter(10);
    EXPECT_EQ(sent<CGFiveStarLikeTakeReq>(), 0);
    comeBackAfter(17);
    EXPECT_EQ(sent<CGFiveStarLikeTakeReq>(), 1);
    EXPECT_EQ(the<BagManager>().getItemCount(0x20030001), 20) << "all that stood there";
    close("AppGrade");
    open("AppGrade");
    comeBackAfter(20);
    EXPECT_EQ(sent<CGFiveStarLikeTakeReq>(), 1) << "once";
    the<LoginManager>().backToSelectSever();
    enterGame();
    EXPECT_TRUE(comes([this] { return !isOpen("Loading"); }, 10));
    open("AppGrade");
    comeBackAfter(20);
    // The expected count is 0 and not 1 because the requests are counted anew after the login. A
    // second reward would show as 1.
    EXPECT_EQ(sent<CGFiveStarLikeTakeReq>(), 0) << "also after another login";
}

TEST_F(Offers, GuidesShowWhatHelps) {
    standIn({"FirstRecharge"});
    // Refused without an amount and a handler. With both, the same type opens in the test of the
    // VIP cards.
    EXPECT_FALSE(open(ConsumerGuideData{.openType = 2}));
    open(ConsumerGuideData{.openType = 1, .isAsked = true});
    EXPECT_TRUE(sees("铜钱可以通过以下途径获得"));
    close("ConsumerGuide");
    open(ConsumerGuideData{.openType = 1});
    EXPECT_TRUE(sees("您的铜钱不足"));
    shot("guide-taels");
    open(ConsumerGuideData{.openType = 5});
    EXPECT_TRUE(sees("符石精华不足"));
    // The guide of type 1 was not closed before type 5 was opened, so the repeated request has to
    // clear away both.
    open(ConsumerGuideData{.openType = 5});
    EXPECT_FALSE(isOpen("ConsumerGuide")) << "asked for again, all go";
    open(ConsumerGuideData{.openType = 3});
    shot("guide-boss-home");
    EXPECT_TRUE(sees("达到VIP3才可进入")) << testing::PrintToString(texts());
    tap("点击查看更多特权");
    wait(.6);
    shot("guide-boss-home-back");
    EXPECT_TRUE(sees("详细特权"));
    tap("点击返回");
    wait(.6);
    EXPECT_FALSE(sees("详细特权"));
    close("ConsumerGuide");
    open(ConsumerGuideData{.openType = 4});
    shot("guide-first-recharge");
    tap("充点小钱");
    EXPECT_EQ(openedWith<FirstRechargeData>().openPage, 2);
    EXPECT_FALSE(isOpen("ConsumerGuide"));
}

TEST_F(Offers, VipCardsAreBoughtAfterAQuestion) {
    // 900 covers the 120 asked for as well as the card for 880.
    hold(RoleProp::gold, 900);
    int wentOn = 0;
    // The handler is bound to a raw pointer. This Ref keeps the node alive until the test ends.
    Ref<Node> owner = new Node;
    open(ConsumerGuideData{.openType = 2, .needGoldCount = 120, .finishHandler = {owner.get(), [&] { ++wentOn; }}});
    shot("guide-vip");
    tap("确定消费");
    EXPECT_EQ(wentOn, 1);
    // The button is reached from the label of the price: a point in the label's own coordinates,
    // turned into one on the screen.
    tapAt(find("880元宝")->toScreen({250, 10}));
    EXPECT_TRUE(sees("直升VIP6"));
    tapAt({20, 20});
    EXPECT_TRUE(sees("直升VIP6")) << "it waits for an answer";
    tap("确定");
    EXPECT_EQ(last<CGBuyVipCardReq>().cardType, 2);
    EXPECT_FALSE(isOpen("ConsumerGuide"));
}

TEST_F(Offers, NewPlayersAreWelcomedOnce) {
    open("FirstReward");
    shot("first-reward");
    // The server answers after .3 seconds, so the tap beside it, the tap on the button and the
    // guide's event all fall before the answer. They must make one request together, and the
    // window stays until the answer is there.
    server().delay = .3;
    tapAt({20, 20});
    tap("收下礼物");
    the<EventManager>().dispatchEvent(EventName::GUIDE_TAKE_FIRST_REWARD_EVENT);
    EXPECT_EQ(sent<CGTakeFirstRewardReq>(), 1);
    EXPECT_TRUE(isOpen("FirstReward"));
    wait(.5);
    EXPECT_FALSE(isOpen("FirstReward"));
}

TEST_F(Offers, PreviewsShowWhatACardLeadsTo) {
    open(DoublePreviewTipsData{.itemId = 550502666});
    wait(.5);
    shot("double-preview");
    EXPECT_TRUE(sees("激活VIP卡获得"));
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("DoublePreviewTips"));
    // For this item no text is expected, just that the window still closes with a tap.
    open(DoublePreviewTipsData{.itemId = 5});
    wait(.5);
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("DoublePreviewTips"));
}

} // namespace
} // namespace zk
