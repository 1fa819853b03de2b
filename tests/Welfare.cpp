/*
 * Walks through the pages of the welfare hall: signing in, gifts, time online, blessings, codes,
 * sitting and the notice. A test acts by taps, by events or by messages pushed to the client, and
 * checks the texts shown, the managers' state and the number of requests sent. The clock and the
 * starting state are set before the game is entered, since what the pages show follows from both.
 * Waits are part of the checks where a draw, a countdown or a reconnection takes time.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "loaddata/Benefit.h"
#include "loaddata/Main.h"
#include "practice/Activities.h"
#include "practice/PracticeServer.h"
#include "protocol/Benefit.h"
#include "protocol/Hangup.h"
#include "protocol/Preferential.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "state/activity/BenefitManager.h"
#include "state/activity/OnLineManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

using Pages = BenefitManager::PageId;

// The welfare hall, with a hero who has come before.
class Welfare : public PlayerTest {
protected:
    // Doesn't enter the game, so that a test can still set another date or another starting state
    // before it calls openAt().
    void SetUp() override {
        the<Clock>().stopByHand(Date::at(2026, 12, 11, 9, 0, 0));
        startsWith({"Welfare", "Bag"});
    }
    // The login gift may open by itself on entering and would lie over the hall, so it is closed
    // first.
    void openAt(int page) {
        enterMainScreen();
        close("LoginGift");
        open(BenefitData{.openPage = page});
        wait(.6);
    }
    std::int64_t own(int key) { return the<RoleManager>().getProp(key); }
};

TEST_F(Welfare, HeSignsInAndClaimsTheChest) {
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::vipLevel, 0); };
    openAt(Pages::kSign);
    EXPECT_TRUE(sees("12月"));
    EXPECT_TRUE(sees("本月已签到8天"));
    shot("welfare-sign");
    tap("签到");
    wait(.5);
    EXPECT_TRUE(sees("本月已签到9天"));
    EXPECT_TRUE(sees("再签一次"));
    tap("再签一次");
    // The second sign-in of a day asks for a recharge first; this tap leads there and sends no
    // request.
    wait(.3);
    EXPECT_TRUE(sees("今日充值任意金额"));
    tap("前往充值");
    wait(.5);
    EXPECT_TRUE(isOpen("Vip"));
    close("Vip");
    // The server must know of the recharge before the client is told, or the second sign-in would
    // still be refused.
    practiceDid(*server().player(), Deed::Recharged, 60);
    push(GCVipTopUpRsp{});
    wait(.5);
    tap("再签一次");
    wait(.5);
    // One request for the first sign-in and one for the repeat. The repeat brings an award but no
    // further day, so the count stays at 9.
    EXPECT_EQ(sent<CGReportReq>(), 2);
    EXPECT_FALSE(sees("再签一次"));
    EXPECT_TRUE(sees("本月已签到9天"));
    EXPECT_EQ(practiceEver(*server().player(), Deed::SignedIn), 1) << "days";

    int chests = sent<CGGetReportLevelAwardReq>();
    // The chest has no text to tap, so its place is reckoned from the label beneath it.
    tapAt(find("7天")->toScreen({10, 50}));
    wait(.5);
    EXPECT_EQ(sent<CGGetReportLevelAwardReq>(), chests + 1);
    EXPECT_EQ(the<BenefitManager>().getSignChestState(7), BenefitManager::SignChestState::kFinish);
    // Nine days are too few for this chest, so the tap shows what is in it instead of claiming it.
    tapAt(find("14天")->toScreen({10, 50}));
    wait(.3);
    EXPECT_TRUE(sees("累计签到14天奖励"));
    shot("welfare-sign-chest");
}

// The fourteenth sign-in brings one of four things.
TEST_F(Welfare, AReelPicksTheAward) {
    // Replaces the date from SetUp() before the game is entered; on the 7th the hero has signed in
    // on 6 days.
    the<Clock>().stopByHand(Date::at(2026, 12, 7, 9, 0, 0));
    openAt(Pages::kSign);
    ASSERT_EQ(the<BenefitManager>().getSignInDays(), 6);
    tap("签到");
    wait(.5);
    ASSERT_TRUE(isOpen("SignInAward"));
    shot("welfare-sign-draw");
    tap("领取奖励");
    wait(.8);
    EXPECT_TRUE(isOpen("SignInAward")) << "it still turns";
    // The window closes by itself when the reel has stopped.
    ASSERT_TRUE(comes([&] { return !isOpen("SignInAward"); }, 5));
    EXPECT_EQ(sent<CGReportReq>(), 1);
    EXPECT_TRUE(sees("本月已签到7天"));
}

TEST_F(Welfare, ANewDayAndANewMonthBeginWhileThePageIsOpen) {
    the<Clock>().stopByHand(Date::at(2026, 12, 31, 23, 59, 40));
    openAt(Pages::kSign);
    tap("签到");
    wait(.5);
    EXPECT_TRUE(sees("本月已签到9天"));
    int blessings = sent<CGGetgoldtotaelDateReq>();
    // Thirty seconds from 23:59:40 lead past midnight into 1 January, so day and month change
    // together while the page stays open.
    the<Clock>().advance(30);
    ASSERT_TRUE(comes([&] { return sees("1月") && sees("本月已签到0天"); }, 5)) << testing::PrintToString(texts());
    // The blessings belong to the day as well, so the client has to ask for them again.
    EXPECT_GT(sent<CGGetgoldtotaelDateReq>(), blessings);
    EXPECT_EQ(the<BenefitManager>().getSignState(1), SignState::kEnable);
    const auto& gifts = the<BenefitManager>().getLoginData();
    EXPECT_TRUE(comes([&] { return gifts->loginGiftReceive.size() == 5; }, 3)) << "another login day";
}

TEST_F(Welfare, WhoIsSentOnHisWaySeesIt) {
    openAt(Pages::kSign);
    tapAt({578, 503}); // the copper of the second day
    wait(.5);
    tap("获取途径");
    wait(.5);
    tap("野外");
    wait(1);
    // The way begins and both windows go, or they would cover the walking hero.
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    EXPECT_FALSE(isOpen("Benefit"));
    EXPECT_FALSE(isOpen("PropTips"));
}

TEST_F(Welfare, ALoginGiftWaitsForWhoComesBack) {
    enterMainScreen(12);
    // The other window is closed at every look, as it can come up before the gift; the comma makes
    // isOpen() the result.
    ASSERT_TRUE(comes([&] { return close("OfflineOnlineTips"), isOpen("LoginGift"); }, 40));
    wait(1);
    shot("login-gift");
    EXPECT_TRUE(sees("第二天"));
    tap("收下啦");
    wait(1);
    EXPECT_EQ(last<CGGetLoginGiftReq>().day, 2);
    EXPECT_TRUE(sees("第三天"));
    // The first day was claimed long ago, so pressing the button for it must not send a request.
    the<EventManager>().dispatchEvent(EventName::LOGIN_GIFT_MODULE_SELECT_ITEM, 1);
    wait(1);
    EXPECT_TRUE(sees("已领取"));
    the<EventManager>().dispatchEvent(EventName::LOGIN_GIFT_MODULE_ON_GETBTN);
    wait(.5);
    EXPECT_EQ(sent<CGGetLoginGiftReq>(), 1);
    the<EventManager>().dispatchEvent(EventName::LOGIN_GIFT_MODULE_SELECT_ITEM, 7);
    wait(1);
    shot("login-gift-last");
    // Three days against two claimed make the third claimable, but the choice stays on the
    // seventh. The button acts on the chosen day, so it sends nothing.
    push(GCGetLoginGiftDataRsp{{1, 2, 3}, {1, 2}});
    wait(1);
    EXPECT_FALSE(sees("可领取")) << "he still looks at the last";
    the<EventManager>().dispatchEvent(EventName::LOGIN_GIFT_MODULE_ON_GETBTN);
    EXPECT_EQ(sent<CGGetLoginGiftReq>(), 1) << "it isn't his yet";
}

TEST_F(Welfare, TheLoginGiftsAreFoundUntilAllAreClaimed) {
    enterMainScreen();
    close("LoginGift");
    tapAt({1127, 679}); // shows all icons
    wait(6);
    tap("活动");
    wait(1.1);
    shot("login-gift-icon");
    tap("登录礼包");
    wait(1.1);
    EXPECT_TRUE(isOpen("LoginGift"));
    close("LoginGift");
    // With all seven days claimed the entry has to vanish from the activity menu.
    push(GCGetLoginGiftDataRsp{{1, 2, 3, 4, 5, 6, 7}, {1, 2, 3, 4, 5, 6, 7}});
    wait(1);
    tap("活动");
    wait(.5);
    EXPECT_FALSE(sees("登录礼包"));
}

TEST_F(Welfare, GiftsForLevelsStandInTheirOrder) {
    openAt(Pages::kLevelGift);
    shot("welfare-levels");
    EXPECT_TRUE(sees("30"));
    // Several buttons carry this text and the number picks one of them; the index in the request
    // tells which gift was meant.
    tap("领取", 4); // in the first row
    wait(.5);
    EXPECT_EQ(last<CGGetLevelGiftReq>().index, 5);
    int piece = 0; // of his career
    // The gift lists pieces for several careers and the hero gets his own. The largest position
    // found is therefore that of his piece, and 0 means that none came.
    for (const auto& [itemId, attrs] : require<GiftLevelConfig>().find(5)->propList)
        piece = std::max(piece, the<BagManager>().getItemPosByItemId(itemId));
    ASSERT_TRUE(piece);
    EXPECT_EQ(the<BagManager>().getBagDataByPos(piece)->getExtraAttrList().size(), 2) << "as it was shown";
    EXPECT_EQ(the<BenefitManager>().checkLevelGiftCanget(*require<GiftLevelConfig>().find(5)),
              BenefitManager::LevelGiftState::kGot);
    // Gift 1 has none left and wasn't claimed, which makes it a missed one.
    push(GCGetGiftLevelDataRsp{.levelGiftNum = {{1, 0}}});
    wait(.5);
    EXPECT_TRUE(sees("已错过"));
    GCGetGiftLevelDataRsp all;
    for (const GiftLevelConfig* gift : rowsOf<GiftLevelConfig>()) all.levelGiftReceived.push_back(gift->index);
    push(all);
    close("Benefit");
    // Asked for a page that no longer exists, the hall shows the sign-in page instead.
    open(BenefitData{.openPage = Pages::kLevelGift});
    EXPECT_FALSE(sees("等级礼包")) << "nothing is left there";
    EXPECT_TRUE(sees("本月已签到"));
}

TEST_F(Welfare, OthersMayBeFasterWithARareGift) {
    constexpr int Gift = 13, Rarest = 5'000'000; // of which the server has none at all
    // The row is changed before the client enters, so the page is built with it.
    require<GiftLevelConfig>().find(Gift)->level = Rarest;
    openAt(Pages::kLevelGift);
    // One step of transLevel counts as 10000 levels: 500 steps reach the 5,000,000 exactly.
    server().player()->setProp(RoleProp::transLevel, Rarest / 10000);
    // The client believes that one is left and sends its claim; the refusal has to bring its count
    // down to 0.
    push(GCGetGiftLevelDataRsp{.levelGiftNum = {{Gift, 1}}});
    the<BenefitManager>().onGetLevelGiftHandler(Gift);
    waitFor("礼包已被领完");
    EXPECT_EQ(the<BenefitManager>().getLevelGiftNum(Gift), 0);
}

TEST_F(Welfare, TimeOnlineIsPaidByADraw) {
    openAt(Pages::kOnline);
    EXPECT_TRUE(sees("00:17:0"));
    EXPECT_TRUE(sees("可领取"));
    shot("welfare-online");
    tap("抽奖");
    wait(1);
    // Seventeen minutes reach the marks at 5 and 15 but not the one at 30. The results are known
    // here while the reel is still turning.
    EXPECT_EQ(the<OnLineManager>().wonIn(30), 0u);
    EXPECT_NE(the<OnLineManager>().wonIn(5), 0u);
    wait(3);
    shot("welfare-online-draw");
    wait(5);
    EXPECT_FALSE(sees("可领取"));
    shot("welfare-online-drawn");
    tap("抽奖");
    wait(.5);
    EXPECT_TRUE(sees("在线时间还不够哦"));
    wait(1);
    tap("签到奖励");
    wait(.3);
    tap("在线奖励");
    wait(.3);
    // The waits since the page opened add up to about 11 seconds. Starting again from the server's
    // minutes would show 00:17:0 and lose them.
    EXPECT_TRUE(sees("00:17:1")) << "the server tells whole minutes";
    tapAt(find("30分钟")->toScreen({20, -60}));
    wait(.3);
    EXPECT_TRUE(sees("30分钟在线奖励"));
    shot("welfare-online-tips");
}

TEST_F(Welfare, TimeOnlineBeginsWithTheLogin) {
    startsWith({});
    // These 50 seconds pass before the login and must not count; without that the value below
    // could not be under 5.
    wait(50); // on the way there
    enterGame();
    the<OnLineManager>().onCGGetDailyOnlineDataReq();
    wait(1);
    EXPECT_LT(the<OnLineManager>().seconds(), 5);
}

TEST_F(Welfare, DrawsAreShownToTheEndWhenTheNextBringsNothing) {
    openAt(Pages::kOnline);
    tap("抽奖");
    wait(.1);
    EXPECT_NE(the<OnLineManager>().wonIn(15), 0u) << "there are two";
    // The first tap used up both marks, so this one is refused while the first draw still turns.
    // The refusal must not stop that draw from being finished.
    tap("抽奖");
    waitFor("在线时间还不够哦");
    wait(9);
    EXPECT_FALSE(sees("可领取"));
}

TEST_F(Welfare, BlessingsAreFreeOnceAndThenCostGold) {
    openAt(Pages::kBlessing);
    EXPECT_TRUE(sees("免费祈福"));
    shot("welfare-blessing");
    std::int64_t taels = own(RoleProp::tael), gold = own(RoleProp::gold);
    tap("免费祈福");
    wait(.5);
    shot("welfare-blesses");
    wait(1);
    EXPECT_GT(own(RoleProp::tael), taels);
    EXPECT_EQ(own(RoleProp::gold), gold);
    // The next free blessing is eight hours away; the waits may already have taken the countdown
    // below the full hour.
    EXPECT_TRUE(sees("08:00:0") || sees("07:59:5"));
    shot("welfare-blessed");
    tap("祈福", 2); // that for experience
    wait(1.5);
    EXPECT_LT(own(RoleProp::gold), gold);
    // Both kinds are now used up, 8 of 8 and 4 of 4, so the tap must end in the hint without a
    // request.
    push(GCGetgoldtotaelDateRsp{.useTaelCount = 8, .allTaelCount = 8, .useExpCount = 4, .allExpCount = 4});
    wait(.1);
    int blessings = sent<CGgoldtotaelReq>();
    tap("祈福", 2);
    wait(.5);
    EXPECT_TRUE(sees("提升VIP等级可祈福更多次数"));
    EXPECT_EQ(sent<CGgoldtotaelReq>(), blessings);
}

TEST_F(Welfare, WhatIsDoneCountsAlsoWhenItsAnswerIsLost) {
    open("NetState");
    openAt(Pages::kBlessing);
    // The request reaches the server, but the line is cut after .5 seconds of a 2 second delay.
    // The deed is done there while the client hears nothing, and it has to learn of it after
    // reconnecting.
    auto tapInVain = [this](std::string_view text) {
        server().delay = 2;
        tap(text);
        wait(.5);
        cut();
        server().delay = 0;
    };
    tapInVain("免费祈福");
    waitFor("1/8");
    tap("在线奖励");
    waitFor("可领取");
    tapInVain("抽奖");
    EXPECT_TRUE(comes([this] { return !sees("可领取"); }, 10));
}

TEST_F(Welfare, AHigherVipLevelAllowsMoreBlessingsAtOnce) {
    openAt(Pages::kBlessing);
    EXPECT_TRUE(sees("0/8"));
    // The change is made on the server with the page open; the limit must rise from 8 to 11
    // without opening it again.
    server().player()->setProp(RoleProp::vipLevel, 9);
    wait(.5);
    EXPECT_TRUE(sees("0/11")) << testing::PrintToString(texts());
}

TEST_F(Welfare, WhoLacksTaelsCanBlessAtOnce) {
    enterMainScreen();
    close("LoginGift");
    push(GCInvestmentInfoRsp{.investDay = 1});
    push(GCGetFirstAwardDataRsp{.firstAwardFlag = {{1, {.curRecharge = 100}}}});
    wait(.2);
    open(ConsumerGuideData{.openType = 1});
    wait(.6);
    shot("welfare-blessing-small");
    // The small window sends the same request as the blessing page of the hall.
    tap("祈福");
    wait(.5);
    EXPECT_EQ(sent<CGgoldtotaelReq>(), 1);
}

TEST_F(Welfare, AGiftCodeIsTakenAsItIsPrinted) {
    open("NetState");
    openAt(Pages::kCDKey);
    shot("welfare-code");
    tap("领取");
    wait(.3);
    EXPECT_TRUE(sees("请输入激活码"));
    // Hyphen and space don't count: this leaves 9 characters and is refused before anything is
    // sent, while the next one leaves 10.
    type("yun-meng 66");
    tap("领取");
    wait(1.5);
    EXPECT_TRUE(sees("激活码应为10位字母或数字"));
    EXPECT_EQ(sent<CGGiftCodeReq>(), 0);
    type("yun-meng 666");
    server().silent = true; // the network is gone
    // Long enough for the client to notice the silence. The tap then keeps the code in its field,
    // already cleaned and in capitals, so it can be sent later without typing it again.
    wait(10);
    tap("领取");
    wait(.5);
    EXPECT_TRUE(sees("YUNMENG666")) << "it wasn't sent";
    server().silent = false;
    wait(6);
    tap("领取");
    ASSERT_TRUE(comes([&] { return isOpen("TextTips"); }, 3));
    wait(.3);
    shot("welfare-code-taken");
}

TEST_F(Welfare, SittingGathersExperience) {
    startsWith({"Welfare", "Sitting"});
    openAt(Pages::kSit);
    EXPECT_TRUE(sees("25分钟"));
    shot("welfare-sit");
    std::int64_t exp = own(RoleProp::exp);
    tap("领取", 2); // below it is the one for gold
    wait(.5);
    EXPECT_NE(own(RoleProp::exp), exp);
    tap("开始打坐");
    wait(.5);
    EXPECT_EQ(sent<CGStartSitReq>(), 1);
    // A little over a minute, so that the time shown moves from 25 to 26 whole minutes.
    wait(62);
    EXPECT_TRUE(sees("26分钟"));
    close("Benefit");
    wait(.5);
    close("LoginGift");
    wait(.5);
    shot("sitting");
    // Walking ends the sitting by itself; the client has to tell the server without any button.
    the<WorldManager>().walkHero({1900, 1500});
    wait(1.5);
    EXPECT_EQ(sent<CGStopSitReq>(), 1);
}

TEST_F(Welfare, AHigherVipLevelOpensMoreOfTheSittingAtOnce) {
    startsWith({"Welfare", "Sitting"});
    openAt(Pages::kSit);
    server().player()->setProp(RoleProp::vipLevel, 0);
    wait(.1);
    EXPECT_TRUE(sees("VIP2可领取"));
    // Exactly the level asked for is enough, and the open page must follow without being opened
    // again.
    server().player()->setProp(RoleProp::vipLevel, 2); // he has recharged
    wait(.1);
    EXPECT_FALSE(sees("VIP2可领取"));
}

TEST_F(Welfare, TheNoticeLeadsToWhatItTellsOf) {
    openAt(Pages::kNotice);
    EXPECT_TRUE(sees("更新公告"));
    shot("welfare-notice");
    // A place within the notice's text that works as a link to another window.
    tapAt({758, 248});
    EXPECT_TRUE(comes([&] { return isOpen("DailyActivity"); }, 2));
    EXPECT_FALSE(isOpen("Benefit")) << "it would lie over the way from there";
}

} // namespace
} // namespace zk
