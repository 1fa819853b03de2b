/*
 * These tests run the game against a practice server and check the screens that come up by
 * themselves: queued announcements and offers, friend requests, gifts, ratings. A test enters the
 * game, brings about an occasion by pushing a server message, changing the practice player or
 * using a screen, and then gives the expected screen a limit in seconds. That a screen stays away
 * can be shown only by letting time pass, so such checks follow a wait. The order of the steps is
 * mostly the point: the same message or tap has a different outcome before and after its condition
 * holds.
 */
#include "core/Notices.h"
#include "core/Tables.h"
#include "events/Module.h"
#include "loaddata/ChangeCareer.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Gang.h"
#include "loaddata/Main.h"
#include "loaddata/Role.h"
#include "module/UIManager.h"
#include "practice/PracticeServer.h"
#include "protocol/Combat.h"
#include "protocol/Forge.h"
#include "protocol/Friend.h"
#include "protocol/Hangup.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "protocol/Task.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/item/BagManager.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "support/PlayerTest.h"
#include "tables/Copy.h"
#include "tables/Launcher.h"

namespace zk {
namespace {

// Screens that no other one leads to, and when a player meets them.
class Occasions : public PlayerTest {
protected:
    // Hides the comes of PlayerTest that takes a condition. A test here that waits for something
    // other than a screen has to write PlayerTest::comes.
    bool comes(std::string_view screen, int seconds = 8) {
        return PlayerTest::comes([&] { return isOpen(screen); }, seconds);
    }
};

TEST_F(Occasions, NothingComesOverAWindowThatHeUses) {
    enterMainScreen();
    open("Setting");
    // Both are queued while Setting is open. The order counts, as Announce is expected first and
    // the offer after it.
    the<UIManager>().pushWaitingOpenModule("Announce");
    the<UIManager>().pushWaitingOpenModule(AdTipsData::key, AdTipsData{.type = "showFirstGiftAd"});
    wait(3);
    EXPECT_FALSE(isOpen("Announce"));
    close("Setting");
    ASSERT_TRUE(comes("Announce"));
    wait(1);
    close("Announce");
    // The offer has to stay away for 15 seconds after Announce has closed, and then has 40 more to
    // appear, so it may come as late as 55 seconds after the close.
    wait(15);
    EXPECT_FALSE(isOpen(AdTipsData::key)) << "he gets time in between";
    EXPECT_TRUE(comes(AdTipsData::key, 40)); // others have their turn as well
}

TEST_F(Occasions, NothingComesOverAChoiceBesideAButton) {
    enterMainScreen();
    // The same rule for a smaller choice: nothing for five seconds while it is open, then Announce
    // within the eight that comes allows by default.
    open("pkselect");
    the<UIManager>().pushWaitingOpenModule("Announce");
    wait(5);
    EXPECT_FALSE(isOpen("Announce"));
    close("pkselect");
    EXPECT_TRUE(comes("Announce"));
}

// Such a card stays for as long as he likes, and others wait for an answer.
TEST_F(Occasions, WhoAsksDoesNotWaitForACardAtTheSide) {
    // The id is also the end of the name, so ask("2") comes from 来客2. That is how the checks tell
    // whose request is on display.
    auto ask = [this](const PlayerId& id) {
        push(GCFriendApplyNotify{{.playerId = id, .playerName = "来客" + id}});
        wait(1.5);
    };
    enterMainScreen();
    openScreen(CopyContiPopTipsData{.titleStr = "符石塔"});
    wait(1);
    EXPECT_TRUE(sees("符石塔"));
    ask("1");
    EXPECT_TRUE(sees("来客1"));
    // Both arrive while the first request is still unanswered and have to wait behind it. The
    // second is then answered elsewhere, so cancelling the first has to lead straight to the
    // third.
    ask("2");
    ask("3");
    push(GCAnswerFriendApplyRsp{{"2"}}); // in the list of those who ask
    tap("取消");
    wait(1.5);
    EXPECT_TRUE(sees("来客3")) << "an answer for one is none for the next";
}

TEST_F(Occasions, NobodyAsksWhileAGuidePointsAtSomething) {
    createRole();
    waitFor("点这里");
    push(GCFriendApplyNotify{{.playerId = "1", .playerName = "来客"}});
    wait(2);
    // The request is kept although its popup is held back. Without this check a lost request would
    // pass the test as well.
    EXPECT_EQ(the<FriendManager>().getApplyFriendList().size(), 1u);
    EXPECT_FALSE(isOpen("PopFriendSelect"));
}

TEST_F(Occasions, TheStoryGoesOnByItselfAfterItsCopy) {
    constexpr int Task = 10004, Tomb = 2401;
    enterMainScreen();
    // The task is received before he enters and completed while he is inside. The talk is then due
    // when he leaves, with no tap on the task.
    push(GCTaskListRsp{{{.id = Task, .state = TaskState::RECEIVED}}});
    the<CopySceneManager>().checkAndEnterScene({.worldId = Tomb, .autoBuy = 1});
    // Completion must not be pushed before he is really in the copy, or the test would show an
    // ordinary talk in the town.
    ASSERT_TRUE(PlayerTest::comes([] { return the<RoleManager>().getCopyId() == Tomb; }, 10));
    wait(1);
    push(GCTaskConditionUpdateRsp{{{.id = Task, .state = TaskState::COMPLETED}}});
    the<CopyManager>().leave();
    EXPECT_TRUE(comes("TaskTalk", 30)) << testing::PrintToString(the<ModuleManager>().openModules());
}

TEST_F(Occasions, ARoundOfTasksIsFinishedForGold) {
    startsWith({"Task"});
    enterMainScreen();
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::gold);
    tap("一键完成");
    wait(.3);
    shot("task-round-for-gold");
    tap("全部完成");
    wait(1);
    // The whole round costs 20 * 5 = 100 gold and half of that is taken, so exactly 50 must be
    // gone.
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 20 * 5 / 2) << "half, for a VIP";
    EXPECT_FALSE(sees("清扫赤焰狐"));
}

TEST_F(Occasions, ExperienceIsMultipliedAgainOnceItHasEnded) {
    constexpr ItemId Pill = 0x20801002;
    enterMainScreen();
    PlayerId own = the<RoleManager>().getPlayerId();
    // The same removal is sent twice with different surroundings. Here the bag holds no pill, so
    // there is nothing to offer.
    push(GCRemoveBuffNotify{{{own, 3202}}});
    wait(3);
    EXPECT_FALSE(isOpen(ConsumeData::key)) << "he has nothing for it";
    server().player()->addItem(Pill, 2);
    // The stronger buff is added before the weaker one is removed. In the other order there would
    // be a moment without either, and the prompt would be right to come.
    push(GCAddBuffNotify{{{.buffId = 3203, .targetId = own, .lastTime = 60}}});
    push(GCRemoveBuffNotify{{{own, 3202}}});
    wait(3);
    EXPECT_FALSE(isOpen(ConsumeData::key)) << "a stronger one has taken its place";
    close("ItemQuickUse"); // it would wait for that
    // Now no multiplier is left and the bag holds pills, so both conditions for the prompt are
    // met. One of two pills is used, which leaves 1.
    push(GCRemoveBuffNotify{{{own, 3203}}});
    ASSERT_TRUE(comes(ConsumeData::key)) << testing::PrintToString(the<ModuleManager>().openModules());
    shot("experience-again");
    tap("使用");
    wait(.3);
    EXPECT_EQ(the<BagManager>().getItemCount(Pill), 1);
}

TEST_F(Occasions, TheHuntTellsWhatTheWildHasDropped) {
    enterMainScreen();
    // Takes the first copy of the hunting type from the table instead of a fixed id, so the test
    // follows changes of the table. One is enough, hence the break.
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.copyType == HuntCopyType) {
            the<CopySceneManager>().checkAndEnterScene({.worldId = copy.copyId, .autoBuy = 1});
            break;
        }
    waitFor("今日累计收益", 5);
    tap("掉落");
    wait(.3);
    EXPECT_TRUE(isOpen("DropModule"));
    shot("wild-drops");
}

TEST_F(Occasions, OneOfferADayComesAWhileAfterTheLogin) {
    enterMainScreen();
    ASSERT_TRUE(comes(AdTipsData::key, 60));
    EXPECT_TRUE(sees("首充豪礼"));
    wait(1);
    shot("offer-of-the-day");
    // With the second before it, that makes 23 seconds without a tap, after which the offer has to
    // be gone.
    wait(22);
    EXPECT_FALSE(isOpen(AdTipsData::key)) << "it goes by itself";
}

TEST_F(Occasions, AnOfferOfACardShowsHowItDressesHim) {
    enterGame();
    open(AdTipsData{.type = "showVipCardAd"});
    wait(1);
    Point card = the<Scene>().centre();
    Node* text = find("立即激活");
    ASSERT_TRUE(text);
    // The point to tap is measured from the middle of the button's label, in screen units. It
    // follows the label when the card moves, but has to be changed when the distance between the
    // two does.
    card = text->toScreen(Point{text->width() / 2, text->height() / 2});
    tapAt(card + Point{-72, 84});
    wait(.3);
    shot("card-preview");
    EXPECT_TRUE(isOpen(DoublePreviewTipsData::key));
}

TEST_F(Occasions, ATransferAsksForARatingOnce) {
    enterMainScreen();
    // Opens and closes the window of a transfer and tells whether the rating comes within three
    // seconds.
    auto transfer = [&] {
        open(ChangeCareerLevelUpData{.transLevel = 1});
        close(ChangeCareerLevelUpData::key);
        return comes("AppGrade", 3);
    };
    // The order of the three calls matters. The first, without a store, must not use up the one
    // time that he is asked, or the second would fail.
    EXPECT_FALSE(transfer()) << "without a store";
    requireRecord<LauncherConfig>().itunesAppId = "1";
    EXPECT_TRUE(transfer());
    close("AppGrade");
    EXPECT_FALSE(transfer());
}

TEST_F(Occasions, TaelsAreSoldWhereTheyAreMissing) {
    enterGame();
    open(ConsumerGuideData{.openType = 1});
    wait(.3);
    shot("taels-guide");
    std::int64_t taels = the<RoleManager>().getProp(RoleProp::tael);
    tap("元宝购买");
    wait(.3);
    ASSERT_TRUE(isOpen(BuyPopData::key));
    // The gold arrives while the popup is already open, so the next check shows that the popup
    // follows the balance without being opened again.
    server().player()->addProp(RoleProp::gold, 5000); // he recharges
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(the<RoleManager>().getProp(RoleProp::gold))));
    shot("taels-for-gold");
    tap("购买", 2);
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::tael), taels + 1000);
}

TEST_F(Occasions, TheSuitsMarkTellsItsAttributes) {
    startsWith({"Bag", "Forge"});
    enterGame();
    open(RoleData{.openPage = GameDef::ROLE_PAGE_ROLE});
    wait(.6);
    tap("套装");
    wait(1);
    shot("suit-attributes");
    EXPECT_TRUE(isOpen(SuitTipsPopData::key));
}

TEST_F(Occasions, OfficersExpelFromAListOfAllMembers) {
    startsWith({"Guild"});
    enterGame();
    open(GangMainData{2});
    wait(.3);
    shot("guild-members");
    // The test ends with the list open. Nobody is really expelled.
    tap("逐出仙盟");
    wait(.3);
    EXPECT_TRUE(isOpen("GangDismiss"));
}

TEST_F(Occasions, WhoIsTooWeakForAStorysCopySeesWhatItAsksFor) {
    // This is the id of a task. In the test of the story above, Tomb is the world id of a copy and
    // 10004 is called Task.
    constexpr int Tomb = 10004;
    startsWith({"Task"});
    enterMainScreen();
    push(GCTaskListRsp{{{.id = Tomb, .state = TaskState::RECEIVED}}});
    // His power is lowered after the task has arrived and before it is tapped, so the tap has to
    // stop at the entry window instead of taking him in.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::power, 1000}}});
    wait(1);
    tap("古墓疑云");
    wait(.5);
    ASSERT_TRUE(isOpen(CopyEnterData::key));
    shot("copy-too-hard");
}

TEST_F(Occasions, AFullBagOffersToSellWhatHeCanNotUse) {
    constexpr ItemId Sword = 0x101120A0;
    enterMainScreen();
    server().player()->addItem(Sword, 1);
    wait(.2);
    // He puts on the first sword, so those that follow are the same as what he wears and of no use
    // to him.
    the<BagManager>().dressEquip(the<BagManager>().getItemPosByItemId(Sword));
    // The limit ends the loop when the bag does not fill: 500 rounds of .05 seconds are 25 seconds
    // of waiting at most.
    for (int i = 0; i < 500 && !the<BagManager>().isBagFull(); ++i) {
        server().player()->addItem(Sword, 1);
        wait(.05);
    }
    ASSERT_TRUE(comes("RecoveryItem"));
    wait(1);
    shot("full-bag");
    tap("确认出售");
    wait(1);
    EXPECT_FALSE(the<BagManager>().isBagFull());
}

TEST_F(Occasions, AGiftWelcomesANewPlayerAfterHisFirstTalk) {
    struct Unled { // no guide keeps him from it
        // The lock is static and would outlast the test. The destructor takes it back even when an
        // ASSERT leaves the test early.
        Unled() { GuideManager::LOCK_GUIDE = true; }
        ~Unled() { GuideManager::LOCK_GUIDE = false; }
    } unled;
    createRole();
    waitFor("接受任务", 60);
    EXPECT_FALSE(isOpen("FirstReward"));
    tap("接受任务");
    ASSERT_TRUE(comes("FirstReward", 30));
    wait(.5);
    shot("first-reward");
    close("FirstReward"); // without taking it
    wait(1);
    EXPECT_FALSE(isOpen("FirstReward"));
    // Stands for the end of a talk without playing one: the event names TaskTalk as the screen
    // that was unloaded.
    the<EventManager>().dispatchEvent(EventName::MODULABLE_UNLOADED, std::string(TaskTalkData::key));
    ASSERT_TRUE(comes("FirstReward", 30)) << "after the next talk";
    // Counted just before the gift is taken, since the bag may already hold some. The amount is
    // left open, it just has to grow.
    int before = the<BagManager>().getItemCount(0x20010001);
    tap("收下礼物");
    wait(.5);
    EXPECT_FALSE(isOpen("FirstReward"));
    EXPECT_GT(the<BagManager>().getItemCount(0x20010001), before);
    the<EventManager>().dispatchEvent(EventName::MODULABLE_UNLOADED, std::string(TaskTalkData::key));
    // The absence is watched for as long as the gift was given to appear above.
    EXPECT_FALSE(comes("FirstReward", 30)) << "once is enough";
    tap("继续任务");
    ASSERT_TRUE(comes(TaskTalkData::key, 30));
    open("Setting");
    tap("返回登录"); // in the middle of a talk
    wait(1);
    tap("登录");
    ASSERT_TRUE(comes("Main", 30));
    EXPECT_FALSE(comes("FirstReward", 10)) << "he has had it before he left";
}

} // namespace
} // namespace zk
