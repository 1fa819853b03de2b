/*
 * Checks the windows that reward a new server's players and the scratch card, from the first claim
 * to the state after a day has passed. The tests shape the hero, his guild or the activity table
 * on the server's side and move the clock, then claim through the buttons or by direct requests.
 * Results are read from the visible text, from the requests sent and from the mail that arrives. A
 * request count that stays the same shows that the client refused a tap by itself. Waits matter
 * throughout, as pages refresh and buttons answer only after a while.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "loaddata/ActivityNew.h"
#include "module/util/UIUtil.h"
#include "practice/Activities.h"
#include "practice/Guild.h"
#include "protocol/AllGrowth.h"
#include "protocol/Growth.h"
#include "protocol/Hangup.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/activity/FeaturesPlayManager.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/activity/RankManager.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001, FirstWord = 0x20E1F001;

// The windows for a new server and for growing, and the scratch card.
class GrowthActivities : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Activities", "Bag", "Player", "Growing", "Passion", "Growth"});
        enterGame();
        wait(2.5); // until midnight has passed
    }
    // This is the server's record of the hero, not the client's copy, so a check on it proves what
    // the server really granted.
    PracticePlayer& player() { return *server().player(); }
    void take(std::string_view text, int which = 1) { // such a button answers once a second
        tap(text, which);
        wait(1.1);
    }
};

TEST_F(GrowthActivities, TasksPayStepByStepAndTheWholeDayOnceMore) {
    open(AllGrowthActivityData{.openPage = 12});
    wait(1);
    shot("growing-tasks");
    // Opening the page must ask for its data once and no more.
    EXPECT_EQ(sent<CGGrowthTaskDataReq>(), 1);
    ASSERT_TRUE(sees("角色等级达到30级"));
    EXPECT_TRUE(sees("0/5"));
    int stones = player().itemCount(Stone);
    // Claims the first task directly, which leaves the later rounds with that task's next prize.
    the<MsgManager>().request(CGGrowthTaskPrizeReq{131011});
    wait(.3);
    EXPECT_EQ(player().itemCount(Stone), stones + 10);
    shot("growing-task-claimed");

    // Once all of them are done the day pays, too. A claimed task has its next prize when the page comes back.
    practiceDid(player(), Deed::Won, 10);
    practiceDid(player(), Deed::Recharged, 60);
    practiceDid(player(), "online", 3600);
    // Replaces the whole list, so the server now knows one system of type 1 at level 30 and
    // nothing else.
    player().data<GCGrowthSystemRsp>().growthDataList = {{.type = 1, .level = 30}};
    // Round 1 claims what is ready but doesn't reach 5/5. Asking for the data again brings up the
    // prizes that follow, and claiming those in round 2 completes the day.
    for (int round : {1, 2}) {
        the<MsgManager>().request(CGGrowthTaskDataReq{});
        wait(.3);
        for (int task = 131011; task <= 131015; ++task) the<MsgManager>().request(CGGrowthTaskPrizeReq{task});
        wait(.5);
        EXPECT_EQ(sees("5/5"), round == 2);
    }
    take("领取奖励");
    EXPECT_EQ(last<CGGrowthExtraPrizeReq>().day, 1);
    // Leaving the day and coming back makes the page show the claimed state afresh.
    tap("第二天");
    wait(.3);
    tap("第一天");
    wait(.5);
    shot("growing-day-done");
    // A day still to come may be looked at, but offers no button to claim with.
    tap("第七天");
    wait(.5);
    EXPECT_TRUE(sees("(第7天开启)"));
    EXPECT_FALSE(sees("领取奖励"));
    shot("growing-day-to-come");
}

TEST_F(GrowthActivities, ARankingPaysForItsPlacesOnceItIsSettled) {
    constexpr int Levels = 60001;
    open(OpenServerActivityData{.openPage = 6});
    wait(1);
    shot("growing-ranking");
    EXPECT_TRUE(sees("我的等级") && sees("86"));
    EXPECT_TRUE(sees("以23点服务时间为准"));
    // The dot is a child of the tab, which is the parent of its title, so its mere presence tells
    // whether the tab is marked.
    auto isMarked = [&] { return find("等级达人")->parent()->child(UIUtil::RedDotName) != nullptr; };
    EXPECT_TRUE(isMarked());
    take("领取奖励"); // for his level
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 1);
    EXPECT_FALSE(isMarked());
    tap("仙羽达人");
    // The text may take a moment to change, so it is polled for up to five seconds.
    EXPECT_TRUE(comes([&] { return sees("开服第5天后开启"); }, 5));
    EXPECT_TRUE(sees("我的等级"));
    tap("查看排行");
    wait(.5);
    shot("growing-ranking-places");
    EXPECT_TRUE(sees("等级达人榜"));
    the<MsgManager>().request(CGGetPlayerRankingInfoReq{});
    wait(.5);
    int rank = the<RankManager>().getRankByRankLink(RankType::levelType, player().role.playerId);
    // A rank above 1 makes sure that somebody is ahead of him, which the later rise to the top
    // relies on.
    EXPECT_TRUE(rank > 1 && sees("我的排名:" + std::to_string(rank))) << "the same as in the server's rankings";
    close("ActivityRank");

    player().role.level = 101; // more than anybody has

    // A date long past makes the ranking count as settled without moving the clock.
    require<ActivityConfig>().find(Levels)->settlementTime = {.year = 2020, .month = 1, .day = 1};
    close("OpenServerActivity");
    wait(1.5);
    // Asked with the window closed, so the manager has to learn of the settlement without it.
    EXPECT_TRUE(the<FestivalActivityManager>().isCanget(Levels));
    open(OpenServerActivityData{.openPage = 6});
    wait(1);
    shot("growing-ranking-settled");
    take("领取奖励");
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 10);
    // One claim for his level and one for his place; nothing was sent twice.
    EXPECT_EQ(sent<CGServiceActivityPrizeReq>(), 2);
    tap("野外挂机");
    EXPECT_FALSE(isOpen("OpenServerActivity")) << "he is on his way";
}

TEST_F(GrowthActivities, RankingsThatAreSettledStayAsTheyAreAndPayGuildsByMail) {
    // The id has to match the gangId set on the player below, or he wouldn't belong to this guild.
    PracticeGuild guild{.id = "7"};
    guild.record().memberList[player().role.playerId] = {.memberId = player().role.playerId, .post = GangPost::Leader};
    // Far more power than the other guilds are expected to have, so that this one earns a prize.
    guild.record().gangPower = 1'000'000'000;
    practiceGuilds(server())[guild.id] = guild;
    player().setProp(RoleProp::gangId, 7);
    player().setProp(RoleProp::gangPost, int(GangPost::Leader));
    // That is 514800 seconds in one jump. Starting just after midnight it ends past 23 o'clock on
    // the sixth day, the hour at which rankings are settled.
    the<Clock>().advance(5 * 86400 + 23 * 3600);
    wait(2.5);
    const auto& mails = the<EmailManager>().getOrderEmailList();
    // Exactly one mail, although the jump skips several days at once.
    EXPECT_EQ(std::ranges::count(mails, "仙盟争霸", [](const auto& mail) { return mail->record.title; }), 1);

    player().role.level = 101; // more than anybody has, but too late
    open(OpenServerActivityData{.openPage = 6});
    wait(1);
    tap("等级达人");
    // His own level is shown as it is now, 101, while the settled ranking keeps the 86 it was
    // closed with.
    EXPECT_TRUE(comes([&] { return sees("我的等级") && sees("101") && sees("86"); }, 5));
}

TEST_F(GrowthActivities, ExchangesAreThereAnewEachDay) {
    open(OpenServerActivityData{.openPage = 29});
    wait(1);
    take("兑换", 1); // the lower one, which is limited
    // One exchange leaves four of the five that the whole server gets in a day; the next day
    // starts with five again.
    EXPECT_TRUE(sees("今日全服剩余:4"));
    the<Clock>().advance(86400);
    wait(2.5);
    EXPECT_TRUE(sees("今日全服剩余:5"));
}

TEST_F(GrowthActivities, ANewGuildIsPaidForItsMembers) {
    PracticeGuild guild{.id = "7"};
    for (int i = 0; i < 10; ++i) {
        // The hero comes first and leads; the others get made-up ids from 900001 to 900009, which
        // makes ten members.
        PlayerId id = i ? std::to_string(900000 + i) : player().role.playerId;
        guild.record().memberList[id] = {.memberId = id, .post = i ? GangPost::Member : GangPost::Leader};
    }
    practiceGuilds(server())[guild.id] = guild;
    player().setProp(RoleProp::gangId, 7);
    open(OpenServerActivityData{.openPage = 39});
    wait(1);
    EXPECT_TRUE(sees("10/20"));
    take("领取", 3); // counted from below, after the heading
    EXPECT_EQ(last<CGServiceActivityPrizeReq>().prizeKey, 2);
    EXPECT_TRUE(sees("9/20"));
    shot("growing-guild");
    tap("领取", 2); // thirty are more than he has
    // Still the one request from before, so the tap was turned down without asking the server.
    EXPECT_EQ(sent<CGServiceActivityPrizeReq>(), 1);

    require<ActivityConfig>().find(70001)->openTime.openDay = 1; // which pays for its first battle
    // Two battles are reported, a second place and then a first, but only the earlier one brings a
    // mail.
    for (int place : {2, 1}) practiceGuildPlace(player(), PracticeBattle::Guilds, place);
    wait(.3);
    EXPECT_EQ(the<EmailManager>().getOrderEmailList().size(), 1u);
}

TEST_F(GrowthActivities, ARankingStaysWhereItIsReadWhileTheHeroGrows) {
    open(OpenServerActivityData{.openPage = 6});
    wait(1);
    drag({400, 200}, {400, 500});
    wait(1.5);
    // Makes sure that the drag really scrolled: the row for level 100 is in view and the one for
    // first place isn't. Without that the last check would prove nothing.
    ASSERT_TRUE(sees("等级达到100级可领取") && !sees("第1名可领取"));
    // The new level makes the list refresh, which must not throw it back to its beginning.
    player().setProp(RoleProp::level, 87);
    wait(2);
    EXPECT_TRUE(sees("87"));
    EXPECT_TRUE(sees("等级达到100级可领取") && !sees("第1名可领取"));
}

TEST_F(GrowthActivities, LimitedGoodsAreSoldInTheWindow) {
    open("Main"); // which asks how many
    open(OpenServerActivityData{.openPage = 33});
    wait(2);
    shot("growing-limited-goods");
    EXPECT_TRUE(sees("每天24时刷新物品") && sees("灵宠灵果"));
    tap("购买", 4);
    wait(.5);
    EXPECT_TRUE(isOpen("ShopBuyPop"));
}

TEST_F(GrowthActivities, FourWordsMakeACardThatIsScratched) {
    player().role.level = 86;
    open("FeaturesPlay");
    wait(1);
    shot("scratch-too-early");
    EXPECT_TRUE(sees("9 0 级 可 刮 奖"));
    // 17 * 3600 seconds are shown as 17 hours.
    push(GCOffLineDataNotify{{.offLineTime = 17 * 3600}});
    EXPECT_TRUE(sees("17时")) << "a card has added to it";
    player().setProp(RoleProp::level, 90);
    wait(.3);
    ASSERT_EQ(the<FeaturesPlayManager>().getState(), FeaturesPlayManager::engoughItem);
    shot("scratch-card");
    Node* hint = find("划动刮大奖");
    ASSERT_TRUE(hint);
    // The hint lies on the card, so its position, turned into screen coordinates, serves as the
    // point that the strokes are measured from.
    Point card = hint->parent()->toScreen(hint->pos());
    press({card.x - 150, card.y});
    wait(.1);
    // The prize is asked for at the first touch, before anything has been wiped away.
    EXPECT_EQ(sent<CGDabaoReq>(), 1);
    drag({card.x - 150, card.y}, {card.x + 100, card.y + 10}, .3);
    shot("scratch-wiped");
    wait(.5);
    shot("scratch-won");
    tapAt(card);
    EXPECT_EQ(sent<CGDabaoReq>(), 1) << "the next card isn't there yet";
    wait(2);
    EXPECT_TRUE(sees("集齐\"激情打宝\"可刮奖")) << "one word is gone";
    shot("scratch-word-missing");

    // Somebody gives him what he lacks.
    tap(findNamed("ask4"));
    wait(.3);
    // The fourth word is the one that was used up, and the message asks for it by name.
    EXPECT_TRUE(sees("给您赠送一个【宝】字"));
    tap("确定");
    wait(.5);
    EXPECT_TRUE(isOpen("Chat"));
    EXPECT_FALSE(isOpen("FeaturesPlay"));
    // FirstWord + 3 is the fourth word. Somebody needs a while to answer, so this polls for up to
    // eight seconds.
    EXPECT_TRUE(comes([&] { return player().itemCount(FirstWord + 3) > 0; }, 8));
    close("Chat");
    open("FeaturesPlay");
    wait(.5);
    // From here on requests stay unanswered; after the wait the card has to be offered again.
    server().silent = true;
    tap("划动刮大奖");
    wait(6);
    EXPECT_TRUE(sees("划动刮大奖")) << "an answer that never comes takes nothing";
}

TEST_F(GrowthActivities, WhoIsBelowLevelSixtyFindsAdvice) {
    player().setProp(RoleProp::level, 52);
    wait(.3);
    open("FeaturesPlay");
    wait(.5);
    tap("急\n速\n升\n级");
    wait(.5);
    shot("scratch-advice");
    // 60 - 52 leaves 8 levels, and the text must follow to 7 when he reaches 53 with the window
    // open.
    EXPECT_TRUE(sees("离60级还差8级") && sees("首充直升60级"));
    player().setProp(RoleProp::level, 53);
    wait(.3);
    EXPECT_TRUE(sees("离60级还差7级"));
    the<MsgManager>().request(CGPracticePayReq{"order", 1});
    wait(.5);
    EXPECT_EQ(player().role.level, 60) << "as he was promised";
    EXPECT_TRUE(sees("刮奖可得"));
}

} // namespace
} // namespace zk
