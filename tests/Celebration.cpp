/*
 * Goes through the pages of the celebration's window, the lucky cards and the eggs, and compares
 * what is shown with what the practice server books. show() opens one activity, taps or direct
 * requests act on it, and gold() and itemCount() read the result from the server and not from the
 * screen. Pushed messages bring about states that play wouldn't reach soon, and a silent server
 * stands for answers that get lost. Time and the activities' dates are moved to let them end.
 * Prices here depend on what was done before, so the order of the steps counts.
 */
#include "tables/Celebration.h"

#include "base/Clock.h"
#include "core/InGame.h"
#include "core/Tables.h"
#include "loaddata/LuckyCard.h"
#include "loaddata/OrvathActivity.h"
#include "module/manager/ItemUse.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/LuckyCard.h"
#include "protocol/Orvath.h"
#include "protocol/RoleProp.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/item/BagManager.h"
#include "support/PlayerTest.h"

#include <limits>

namespace zk {
namespace {

// The window's page that show() asks for. The activity within it is chosen by its own id.
constexpr int Function = 528;

// The celebration's window with its games and shops, the lucky cards and the eggs.
class Celebration : public PlayerTest {
protected:
    void SetUp() override {
        // Names what the player starts with, so it has to come before enterGame().
        startsWith({"Activities", "Bag", "Player", "Growth", "Skill", "Celebration", "CelebrationGames"});
        enterGame();
        wait(1.5);
    }
    PracticePlayer& player() { return *server().player(); }
    std::int64_t gold() { return player().prop(RoleProp::gold); }
    // The wait lets the page open and its data arrive. Opening also asks for fresh data, which
    // some tests use by closing the window and showing it again.
    void show(int activityId) {
        open(OrvathActivityData{.openPage = Function, .openActiId = activityId});
        wait(.6);
    }
    void tapNamed(std::string_view name) { tap(findNamed(name)); }
    // The first wait lets the question appear and the second gives the server time to answer, so
    // gold can be checked right after the call.
    void yes() {
        wait(.3);
        tap("确定");
        wait(.2);
    }
};

TEST_F(Celebration, ShowsWhatIsPlayedElsewhereAndLeadsThere) {
    for (int id : {770001, 780001, 790001}) {
        show(id);
        EXPECT_TRUE(sees("活动倒计时"));
        shot("celebration-" + std::to_string(id));
        close("OrvathActivity");
    }
    // The three buttons treat the window differently. Where treasures are found it stays open
    // beneath, while going off to fight closes it.
    show(770001);
    tap("我要探宝");
    wait(.5);
    EXPECT_TRUE(isOpen("TreasureShop") && sees("剩余")) << "where treasures are reduced for a while";
    close("TreasureShop");
    close("OrvathActivity");
    show(780001);
    tap("我要探宝");
    wait(.5);
    EXPECT_TRUE(sees("鉴宝")) << "where treasures are found";
    close("Treasure");
    EXPECT_TRUE(isOpen("OrvathActivity"));
    close("OrvathActivity");
    show(790001);
    tap("我要挂机");
    EXPECT_FALSE(isOpen("OrvathActivity"));
}

TEST_F(Celebration, DoublesExperienceWhileItSaysSo) {
    int share = practiceExpShare(player());
    // Thirty days later the celebration is over. Doubling is worth 100 points of the share, and
    // what he has from elsewhere must remain.
    the<Clock>().advance(30 * 86400);
    EXPECT_EQ(practiceExpShare(player()), share - 100);
}

TEST_F(Celebration, BeginsWithTheFirstOneThatRuns) {
    open("OrvathActivity");
    wait(.6);
    EXPECT_TRUE(findNamed("tab"));
    close("OrvathActivity");
    // Moves the server's opening 100 days into the past, as these activities are counted from that
    // day. With none left, the window must refuse to open.
    player().setProp(RoleProp::serverOpenTime, player().prop(RoleProp::serverOpenTime) - 100 * 86400);
    wait(.2);
    open("OrvathActivity");
    wait(.2);
    EXPECT_FALSE(isOpen("OrvathActivity")) << "nothing runs any more";
}

TEST_F(Celebration, TheTurtlePaysAllWhoAreThereWhenItFalls) {
    show(730001);
    shot("celebration-turtle");
    // The first number is the turtle's state. With 0 the button only tells that it isn't there and
    // the window stays, with 1 it closes the window to lead him off.
    push(GCTortoiseDataRsp{0, 2000000000});
    tap("我要元宝");
    EXPECT_TRUE(comes([&] { return sees("金龟未刷新！"); }, 5));
    ASSERT_TRUE(isOpen("OrvathActivity"));
    push(GCTortoiseDataRsp{1, 2000000000});
    tap("我要元宝");
    EXPECT_FALSE(isOpen("OrvathActivity"));

    // Taken from the table, so the test goes where the client would lead him even if the place is
    // changed.
    const auto& place = require<CelebrationConfig>().find(730001)->tortoiseOther;
    practiceEnterScene(player(), place.sceneId, 0, 1, place.pos);
    wait(1.5);
    // Stays empty if no monster has that name, which the assertion after the loop catches before
    // damage is dealt to nothing.
    ObjId turtle;
    for (const auto& [id, monster] : player().data<PracticeScene>().monsters)
        if (monster.objName == "超级金龟") turtle = id;
    ASSERT_FALSE(turtle.empty());
    std::int64_t before = gold();
    practiceHurt(player(), turtle, 1000000000);
    wait(2);
    EXPECT_EQ(gold(), before + 200);
    // Showing the page once more fetches the state anew. It must now be 0, although 1 was pushed
    // before.
    show(730001);
    EXPECT_EQ(the<OrvathActivityManager>().data<GCTortoiseDataRsp>()->tortoiseState, 0);
    // Had the turtle come back at once, the gold could have risen again.
    wait(20);
    EXPECT_EQ(gold(), before + 200) << "it stays away for some minutes";
}

// The same gift as above, but this time by the client's own means: the button, the way there and
// the hero's blows, with no help from practiceHurt.
TEST_F(Celebration, TheHeroIsLedToTheTurtleAndStrikesIt) {
    enterMainScreen(1);
    show(730001);
    std::int64_t before = gold();
    tap("我要元宝");
    EXPECT_TRUE(comes([&] { return sees("超级金龟"); }, 60));
    wait(3);
    shot("celebration-turtle-struck");
    EXPECT_TRUE(comes([&] { return gold() == before + 200; }, 60));
}

TEST_F(Celebration, ADoubleTapOnAClaimLeadsNowhere) {
    // Both deeds are needed, since one of the two pages pays for spending and the other for
    // recharging.
    for (std::string_view deed : {Deed::Spent, Deed::Recharged}) practiceDid(player(), deed, 150);
    wait(1);
    for (auto [id, claim] : {std::pair(750001, "领取奖励"), {720001, "领取"}}) {
        show(id);
        // The node is kept because its label may change with the first tap. The second tap must
        // hit the same button, whatever it says by then, and not take him to the page for
        // recharging.
        Node* button = find(claim);
        tap(button);
        wait(.15);
        tap(button);
        wait(.5);
        EXPECT_TRUE(isOpen("OrvathActivity") && !isOpen("Vip"));
        close("OrvathActivity");
    }
}

TEST_F(Celebration, CardsAreShuffledAndPaidForOneByOne) {
    show(740001);
    shot("celebration-cards");
    std::int64_t before = gold();
    tapNamed("refresh");
    wait(.3);
    shot("celebration-cards-shuffle");
    EXPECT_EQ(last<CGRefreshSecretCardReq>().activityId, 740001);
    tapNamed("start");
    EXPECT_TRUE(comes([&] { return sees("卡牌正在移动，请稍后"); }, 1));
    wait(2);
    EXPECT_TRUE(sees("2")) << "free ones are left";
    // Nothing may be sent while the cards still move, and the tap is answered by a notice alone.
    EXPECT_EQ(sent<CGStartSecretCardReq>(), 0);
    tapNamed("start");
    wait(.2);
    // A tap beside the cards cuts the dealing short. The page must come through that in order,
    // which the next steps rely on.
    tapAt({600, 380}); // who is in a hurry
    wait(.2);
    tapNamed("refresh");
    EXPECT_TRUE(comes([&] { return sees("还没有翻开卡牌，不能重置"); }, 5));
    // The price depends on how many are open already and not on the card. Cards 4, 5 and 6 cost
    // 10, 20 and 40, which makes the 70 that are missing at the end.
    std::int64_t prices[] = {10, 20, 40};
    for (int card : {1, 2, 3}) {
        tapNamed("card" + std::to_string(card + 3));
        wait(.3);
        EXPECT_TRUE(sees("是否花费" + std::to_string(prices[card - 1]) + "元宝翻开这张卡牌？"));
        yes();
        EXPECT_EQ(last<CGOpenSecretCardReq>().cardIndex, card + 3);
        wait(.8);
    }
    EXPECT_EQ(gold(), before - 70);
    shot("celebration-cards-open");
    tapNamed("start");
    wait(.3);
    EXPECT_TRUE(sees("奖励列表") && sees("已获得"));
    shot("celebration-cards-list");
    tapAt({1200, 50});
    wait(.2);
    EXPECT_FALSE(sees("已获得"));
    // With cards still closed it asks first, and the request goes out after the answer. Before the
    // first card was opened the same button refused.
    tapNamed("refresh");
    wait(.3);
    EXPECT_TRUE(sees("还有卡牌没有翻开"));
    yes();
    wait(2);
    EXPECT_EQ(sent<CGResetSecretCardReq>(), 1);
    EXPECT_TRUE(sees("免费刷新"));
}

TEST_F(Celebration, ACardWhoseAnswerNeverComesCanBeTurnedAgain) {
    show(740001);
    // From here requests are counted but not answered, so the client has to help itself.
    server().silent = true;
    // Card 1 is there and closed. The cards 99 and -3 don't exist, nor need the prizes in the log
    // be known, and the page must bear both.
    push(GCSecretCardDataRsp{
        .state = 1, .cardDataMap = {{1, 0}, {99, 7}, {-3, -9}}, .cardLogMap = {{1, -5}, {2, 99999}}});
    wait(.3);
    for (int time : {1, 2}) {
        tapNamed("card1");
        yes();
        tapNamed("card2");
        wait(.3);
        EXPECT_FALSE(sees("是否花费")) << "what the next one costs isn't known yet";
        // After this time the client gives up waiting. The second round proves it: card 1 can be
        // asked for again, which makes two requests.
        wait(7);
        EXPECT_EQ(sent<CGOpenSecretCardReq>(), time);
    }
    push(GCOpenSecretCardRsp{0, 50, 3}); // odd values
    push(GCOpenSecretCardRsp{0, 1, -3});
    push(GCResetSecretCardRsp{7, {{4, 123456}}, {}});
    wait(2);
    shot("celebration-cards-odd");
}

TEST_F(Celebration, ALuckyCardThatMultipliesPaysGold) {
    constexpr int Place = 22; // among what comes after entering
    // Runs the same call twice, as two logins would. The invitation must open the first time and
    // stay away the second.
    for (int login : {1, 2}) {
        for (const InGameCall& call : inGameCalls())
            if (call.place == Place) call.call();
        wait(.3);
        EXPECT_EQ(isOpen("LuckyCardEnter"), login == 1) << "he is invited once";
        if (login == 1) close("LuckyCardEnter");
    }
    open("LuckyCardEnter");
    wait(.3);
    shot("celebration-lucky-invitation");
    tap("点击这里马上让元宝翻倍>>");
    EXPECT_FALSE(isOpen("LuckyCardEnter"));
    wait(.5);
    shot("celebration-lucky");
    EXPECT_TRUE(sees("[紫烟]花费80元宝"));
    tap("开始");
    wait(2);
    shot("celebration-lucky-started");
    tapNamed("card2");
    wait(.3);
    EXPECT_TRUE(sees("是否花费20元宝翻开这张卡牌？"));
    yes();
    wait(1);
    // Sets up a game in which one card is open and the second is still closed, so the price of the
    // next one is known.
    push(GCSecretCardDataRsp{.state = 1,
                             .cardDataMap = {{1, 10001}, {2, 0}},
                             .cardLogMap = {{1, 10001}, {2, 20000}, {3, 20000}},
                             .configKey = 1001});
    // The server's real answer may have opened this window. It has to be shut for the next two
    // checks to mean something.
    close("LuckyCardGetGold");
    push(GCOpenSecretCardRsp{0, 3, 15}); // of another game
    EXPECT_FALSE(isOpen("LuckyCardGetGold"));
    // The 15 stands for tenths, so 1.5 times. It is the second card to be opened and costs 40, and
    // 40 * 1.5 gives the 60 in the text. The answer just before carried another activity's id and
    // had to be ignored.
    push(GCOpenSecretCardRsp{910001, 2, 15});
    ASSERT_TRUE(isOpen("LuckyCardGetGold"));
    wait(.6);
    shot("celebration-lucky-gold");
    EXPECT_TRUE(sees("花费40元宝翻开卡牌，获得1.5倍奖励，共计60元宝"));
    tapAt({100, 100});
    wait(.6);
    EXPECT_FALSE(isOpen("LuckyCardGetGold"));
    tap("奖励列表");
    wait(.3);
    shot("celebration-lucky-list");
    EXPECT_TRUE(sees("1.5倍"));
    close("LuckyCard");
}

TEST_F(Celebration, WinnersRiseByWhenThereAreMany) {
    open("LuckyCard");
    wait(.5);
    // Thirteen winners are more than the list has room for. The one with 1.5 times is sent first
    // and must be left out, as the multiplier is too small.
    std::vector<LuckyCardWin> wins{{"没赢多少", 20, 1.5, 0, 30}};
    for (int who = 0; who < 12; ++who) wins.push_back({"#ff0000客" + std::to_string(who), 20, 2.5, 0, 37.2});
    push(GCSecretCardBroadRsp{wins});
    wait(1);
    shot("celebration-winners");
    // The win of 37.2 is shown as 38, so it is rounded up. The colour code at the front of the
    // name must appear as plain text.
    EXPECT_TRUE(sees("[#ff0000客0]花费20元宝翻开卡牌，获得2.5倍奖励,共计38元宝")) << "a name is no markup";
    EXPECT_FALSE(sees("没赢多少") || sees("客9"));
    // The later names come into view as the first ones leave, and after the last the list starts
    // over.
    EXPECT_TRUE(comes([&] { return sees("客9") && !sees("客0]"); }, 10));
    EXPECT_TRUE(comes([&] { return sees("客0]"); }, 20)) << "and from the first on again";
}

TEST_F(Celebration, TheLuckyCardsOfTheServerPayWhatTheyShow) {
    open("LuckyCard");
    wait(.5);
    tap("开始");
    wait(2);
    // Ordered by how many cards were opened before. Since the loop opens cards 1 to 8 in turn,
    // card - 1 is the right index here.
    std::int64_t prices[] = {20, 40, 80, 120, 180, 260, 360, 500};
    int multipliers = 0;
    for (int card = 1; card <= 8; ++card) {
        std::int64_t before = gold();
        // Asks the server directly, without the question about the price, so the sums are the
        // server's own.
        the<MsgManager>().request(CGOpenSecretCardReq{910001, card});
        wait(.2);
        // The window tells a multiplying card from a plain one. The first kind must leave him
        // richer than before, and the second takes exactly its price.
        if (isOpen("LuckyCardGetGold")) {
            ++multipliers;
            EXPECT_GT(gold(), before) << "all pay more than they cost";
            close("LuckyCardGetGold");
        } else EXPECT_EQ(gold(), before - prices[card - 1]);
        wait(.6);
    }
    EXPECT_EQ(multipliers, 3);
    shot("celebration-lucky-over");
    wait(7);
    EXPECT_TRUE(find("开始")) << "others are dealt";
    tap("开始");
    EXPECT_EQ(sent<CGStartSecretCardReq>(), 2);
}

TEST_F(Celebration, TheMysteryShopSellsOneOfEachAndFillsItsShelfAnew) {
    show(800001);
    shot("celebration-shop");
    open("Main"); // whose popup asks how many
    std::int64_t before = gold();
    // A copy, because buying and refilling replace what the manager holds. The request is compared
    // with the shelf as it was when he tapped.
    auto slots = the<OrvathActivityManager>().data<GCSecretShopDataRsp>()->secretShopMap;
    tapNamed("buy1");
    wait(.5);
    shot("celebration-shop-buy");
    tap("购买");
    wait(.5);
    EXPECT_EQ(last<CGSecretShopBuyReq>().mallId, slots.at(1).mallId);
    EXPECT_LT(gold(), before);
    before = gold();
    // Three refills are free, and the gold read just before must still be the same after them. The
    // fourth asks for 20.
    for (int left : {2, 1, 0}) {
        tap("刷新", 1);
        wait(1.1);
        EXPECT_EQ(the<OrvathActivityManager>().data<GCSecretShopDataRsp>()->freeTimes, left);
    }
    EXPECT_FALSE(the<FestivalActivityManager>().isCanget(800001));
    EXPECT_EQ(gold(), before);
    tap("刷新", 1);
    wait(.3);
    EXPECT_TRUE(sees("是否花费20元宝进行刷新？"));
    yes();
    EXPECT_EQ(gold(), before - 20);
    // Less than the 20 that a refill costs. He is then shown the way to recharging instead.
    player().setProp(RoleProp::gold, 5);
    wait(1);
    tap("刷新", 1);
    wait(.3);
    EXPECT_TRUE(sees("元宝不足，请先充值"));
    tap("立即充值");
    EXPECT_TRUE(isOpen("Vip"));
}

TEST_F(Celebration, TheGrowthShopSellsByStageWithinItsLimits) {
    show(610001);
    shot("celebration-growth");
    open("Main");
    EXPECT_TRUE(sees("六阶及以下坐骑专享"));
    // Level 75 belongs to the eighth stage. It is set for all systems on the server, so it doesn't
    // matter which of them the next tab looks at.
    for (GrowthData& system : player().data<GCGrowthSystemRsp>().growthDataList) system.level = 75;
    tap("仙羽商店");
    wait(.5);
    EXPECT_TRUE(sees("八阶仙羽专享"));
    shot("celebration-growth-high");
    std::int64_t before = gold();
    tapNamed("buy4");
    wait(.5);
    tap("购买");
    wait(.5);
    // Each tab is an activity of its own: the page was opened with 610001, but the purchase must
    // name the one now on show.
    EXPECT_EQ(last<CGGrowthShopBuyReq>().activityId, 620001);
    EXPECT_LT(gold(), before);
    before = gold();
    // Sends the same purchase again past the client's checks, so it is the server that has to keep
    // the limit.
    the<MsgManager>().request(last<CGGrowthShopBuyReq>());
    wait(.3);
    shot("celebration-growth-sold");
    EXPECT_EQ(gold(), before) << "one was all that he could have";
    // A stage that would do but a flag that forbids it. The refusal has to come from the flag.
    push(GCGrowthShopDataRsp{.growthLevel = 8, .buyFlag = 1});
    wait(.2);
    tapNamed("buy1");
    wait(.3);
    EXPECT_TRUE(sees("您暂时不能购买该商品"));
}

TEST_F(Celebration, DiceMoveTheMarkerToWhereTheServerSays) {
    show(810001);
    shot("celebration-board");
    tapNamed("one");
    wait(.3);
    shot("celebration-board-rolls");
    EXPECT_EQ(last<CGLuckyRichLotteryReq>().times, 1);
    wait(4);
    shot("celebration-board-rolled");
    tapNamed("ten");
    wait(.2);
    // Cuts the ten throws short. The marker must still end up where the answer put it.
    tapAt({740, 400}); // who is in a hurry
    wait(.5);
    shot("celebration-board-ten");
    // Refers to the manager's data, so the claim further down can be seen through it.
    const auto& told = *the<OrvathActivityManager>().data<GCLuckyRichDataRsp>();
    // One throw and ten are gone, so he began with 15. Eleven throws move the marker by at least
    // one step each, hence at least 11.
    EXPECT_EQ(told.leftTimes, 4);
    EXPECT_GE(told.curStep, 11);
    wait(2);
    tapNamed("ten");
    // Four are left, too few for ten, and the notice comes instead of a roll.
    EXPECT_TRUE(comes([&] { return sees("剩余转动次数不足"); }, 5));
    tap("领取奖励");
    wait(.5);
    EXPECT_EQ(last<CGLuckyRichPrizeReq>().prizeKey, 1);
    EXPECT_TRUE(told.prize.at(1));
    shot("celebration-board-claimed");
    // The 600 bring six more throws, and 4 + 6 are the 10 expected once the page has been shown
    // anew.
    practiceDid(player(), Deed::Recharged, 600);
    close("OrvathActivity");
    show(810001);
    EXPECT_EQ(the<OrvathActivityManager>().data<GCLuckyRichDataRsp>()->leftTimes, 10);
}

TEST_F(Celebration, ItsPagesBearOddValues) {
    // The loop uses its negative and not the smallest int, because -odd is formed below and would
    // overflow for that one.
    constexpr int Most = std::numeric_limits<int>::max();
    for (int id : {800001, 810001, 620001, 750001}) {
        show(id);
        for (int odd : {Most, -Most}) {
            // The messages for the other pages are sent too, so those for a page that isn't open
            // are tried as well.
            push(GCSecretShopDataRsp{{{-4, {odd, odd}}, {Most, {133001, -1}}}, odd, odd});
            push(GCGrowthShopDataRsp{odd, {{133110, -odd}}, 77, odd});
            // Forgets what is known, so that the next answer speaks of a board without data. The
            // one after it brings the board back with odd numbers.
            the<OrvathActivityManager>().clear();
            push(GCLuckyRichLotteryRsp{3, 4, 5, 6}); // of a board that isn't known
            push(GCLuckyRichDataRsp{odd, odd, odd, {{odd, true}}, odd});
            push(GCLuckyRichLotteryRsp{odd, -odd, odd, odd});
            push(GCLuckyRichPrizeRsp{{{odd, true}}});
            push(GCChestCarnivalPrizeRsp{750001, {{odd, true}}});
            wait(.3);
        }
        close("OrvathActivity");
        show(id);
        // Opening the page again has to replace the odd values with the server's, or they would
        // stay for good.
        EXPECT_TRUE(sees("6天")) << "it is as before";
        close("OrvathActivity");
    }
}

TEST_F(Celebration, AnEggIsSmashedForOneOfTwoPrizes) {
    using namespace ENUM::ITEM_ID;
    auto useEgg = [&](ItemId egg) {
        // Looks the egg up in the bag each time, as its place may have changed since the last one
        // was used.
        open(OrvathOpenEquipData{.itemData =
                                     the<BagManager>().getBagDataByPos(the<BagManager>().getItemPosByItemId(egg))});
        wait(.3);
    };
    enterMainScreen(1);
    GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(ORVATH_ITEMID_1)); // as the bag does
    wait(.3);
    shot("celebration-egg");
    tapNamed("egg2");
    wait(.3);
    shot("celebration-egg-asks");
    yes();
    shot("celebration-egg-smashed");
    // The egg breaks on the screen first, and the request follows later. Leaving the two checks in
    // this order shows that nothing is used up too early.
    EXPECT_EQ(sent<CGUseItemReq>(), 0);
    wait(1.5);
    EXPECT_EQ(sent<CGUseItemReq>(), 1);
    // He had two, and one must be left for the second half.
    EXPECT_EQ(player().itemCount(ORVATH_ITEMID_1), 1);
    EXPECT_EQ(player().itemCount(ORVATH_ITEMID_OPEN_1) + player().itemCount(ORVATH_ITEMID_OPEN_2), 1);
    wait(1.5);
    shot("celebration-egg-open");
    EXPECT_FALSE(isOpen("showGetPop")) << "he sees it here";
    close("OrvathOpenEquip");

    player().setProp(RoleProp::gold, 30000);
    wait(.2);
    // The first egg may already have given the better prize, so the count from here is what the
    // end is compared with.
    int best = player().itemCount(ORVATH_ITEMID_OPEN_2);
    useEgg(ORVATH_ITEMID_1);
    server().silent = true;
    for (int i = 0; i < 2; ++i) {
        tapNamed("eye");
        wait(.3);
        yes();
    }
    EXPECT_EQ(sent<CGUpgradeImmortallChestReq>(), 1) << "the eye isn't paid for twice";
    // Lets the unanswered request lapse, after which the eye can be tapped again.
    wait(5);
    server().silent = false;
    tapNamed("eye");
    wait(.3);
    EXPECT_TRUE(sees("您确定花费10000元宝开天眼吗？"));
    yes();
    // 30000 less one price of 10000. The taps while the server was silent have cost nothing.
    EXPECT_EQ(gold(), 20000);
    EXPECT_TRUE(sees("本次砸蛋必定获得极品大奖"));
    shot("celebration-egg-gold");
    server().silent = true;
    tapNamed("egg1");
    // The smashed egg gets no answer either. After this time it must be whole enough to be tapped
    // again, and the eye that was paid for must still count.
    wait(8);
    server().silent = false;
    tapNamed("egg1"); // no answer came
    wait(.2);
    tapAt({640, 340});
    wait(.5);
    // With the eye open the better prize is certain, so exactly one more is expected and not one
    // of two.
    EXPECT_EQ(player().itemCount(ORVATH_ITEMID_OPEN_2), best + 1);
    shot("celebration-egg-best");
}

TEST_F(Celebration, WhatEndsMeanwhileSaysSoAndTakesNothing) {
    show(740001);
    // Changes the loaded table itself, which client and server both go by here. The page is
    // already open, so it has to notice the end without being shown again.
    for (int id : {740001, 910001})
        require<ActivityConfig>().find(id)->closeTime = {.year = 2020, .month = 1, .day = 1};
    std::int64_t before = gold();
    EXPECT_TRUE(comes([&] { return sees("活动已结束"); }, 8));
    EXPECT_FALSE(sees("神秘卡牌"));
    // Now the end is counted from the server's opening and lies ahead, so the activity runs again
    // and its tab has to return.
    require<ActivityConfig>().find(740001)->closeTime = {.openDay = 8};
    EXPECT_TRUE(comes([&] { return sees("神秘卡牌"); }, 8)) << "and one that begins has its tab at once";
    require<ActivityConfig>().find(740001)->closeTime = {.year = 2020, .month = 1, .day = 1};
    // Both requests go past the page, which no longer offers them. The server has to refuse on its
    // own, and the unchanged gold shows that it does.
    the<MsgManager>().request(CGRefreshSecretCardReq{740001});
    the<MsgManager>().request(CGOpenSecretCardReq{910001, 1});
    wait(.5);
    EXPECT_EQ(gold(), before);
}

} // namespace
} // namespace zk
