/*
 * Drives the friend, chat, flower, enemy and mail screens as a player would, by taps and typed
 * text, and checks them against the managers' lists and the messages that go out. The first group
 * puts two players on one server: ask() speaks for the other one, while tap(), type() and the
 * friend manager act for the hero. The later groups have a single player, with practice people or
 * posted mail on the other side. Answers travel through the server, so checks on them come after
 * wait() or waitFor().
 */
#include "base/Clock.h"
#include "core/RedPointManager.h"
#include "device/RecorderManager.h"
#include "engine/EditBox.h"
#include "events/Chat.h"
#include "loaddata/FlowerRank.h"
#include "loaddata/Friend.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Guild.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/people/EmailManager.h"
#include "state/people/FriendManager.h"
#include "state/player/SettingManager.h"
#include "support/Listener.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

// Two players on one server: each hears at once what the other does.
class TwoFriends : public TwoPlayersTest {
protected:
    // The ids exist only once both have joined. heard() returns what has come since its last call,
    // so the bare call at the end throws away notices from joining and the tests count from zero.
    void SetUp() override {
        TwoPlayersTest::SetUp();
        join();
        id = other->role.playerId;
        hero = the<RoleManager>().getPlayerId();
        heard<GCFriendApplyNotify>();
    }
    // Bound while the fixture is constructed, which is before SetUp(); the two ids below stay
    // empty until then.
    FriendManager& friends = the<FriendManager>();
    PlayerId id, hero;
};

// The hero asks first and the other answers by message; then the roles turn round and the hero
// answers in the pop-up. Both halves expect one GCAddFriendRsq, since reading the count starts it
// anew.
TEST_F(TwoFriends, AskAndAreAnsweredWithAWord) {
    friends.onAddReq(id);
    wait(.2);
    EXPECT_TRUE(sees("已向青衫客发送好友申请"));
    EXPECT_EQ(heard<GCFriendApplyNotify>(), 1);
    // The request alone makes nobody a friend; that takes the answer.
    EXPECT_FALSE(friends.isFriendList(id));
    ask(CGAnswerFriendApplyReq{FriendAnswer::Accept, hero});
    waitFor("您与青衫客已成为好友");
    EXPECT_TRUE(friends.isFriendList(id));
    EXPECT_EQ(heard<GCAddFriendRsq>(), 1);

    ask(CGRemoveFriendReq{hero});
    waitFor("您与青衫客已解除好友关系");
    EXPECT_FALSE(friends.isFriendList(id));

    ask(CGAddFriendReq{hero});
    waitFor("申请加您为好友");
    shot("friend-asked");
    tap("确定");
    waitFor("您与青衫客已成为好友");
    EXPECT_EQ(heard<GCAddFriendRsq>(), 1);
}

// Each has an open application from the other here. One acceptance must settle both, or the hero
// would keep an application from somebody who is his friend already.
TEST_F(TwoFriends, WhoHaveAskedEachOtherAnswerOnce) {
    friends.onAddReq(id);
    ask(CGAddFriendReq{hero});
    wait(.1);
    EXPECT_EQ(friends.getApplyFriendList().size(), 1u);
    ask(CGAnswerFriendApplyReq{FriendAnswer::Accept, hero});
    wait(.2);
    EXPECT_TRUE(friends.isFriendList(id));
    EXPECT_TRUE(friends.getApplyFriendList().empty());
}

// Goes through three ways of turning somebody down: by hand, by a setting that does it for the
// hero, and by the blacklist, first his own and then the other's.
TEST_F(TwoFriends, RefuseAndBlock) {
    ask(CGAddFriendReq{hero});
    waitFor("申请加您为好友");
    tap("取消");
    wait(.1);
    EXPECT_EQ(heard<GCFriendRefusedNotify>(), 1);
    EXPECT_TRUE(friends.getApplyFriendList().empty());

    // With the setting at 1 the refusal goes out without a pop-up. The count is 1 once more, not
    // 2, because the check above has taken the first refusal. It is set back to 0 so that the next
    // application isn't refused by the setting.
    the<SettingManager>().setSetting("refuseFriend", 1);
    ask(CGAddFriendReq{hero});
    wait(.1);
    EXPECT_EQ(heard<GCFriendRefusedNotify>(), 1) << "he wants to be asked by nobody";
    EXPECT_FALSE(isOpen("PopFriendSelect"));
    the<SettingManager>().setSetting("refuseFriend", 0);

    // The block follows the application at once, so it has to clear the application away as well.
    ask(CGAddFriendReq{hero});
    friends.onAddBlacklistReq(id);
    wait(.1);
    EXPECT_TRUE(friends.getApplyFriendList().empty());
    // The hero lifts his own block first; the refusal that follows can then only come from the
    // other's blacklist.
    friends.onRemoveBlacklistReq(id);
    ask(CGAddBlacklistReq{FriendType::kBlack, hero});
    friends.onAddReq(id);
    waitFor("对方拒绝了您的好友申请");
    // The blocked hero is told of the refusal, but the one who blocked him hears nothing of the
    // request.
    EXPECT_EQ(heard<GCFriendApplyNotify>(), 0);
}

TEST_F(TwoFriends, TalkInAThreadOfTheirOwn) {
    open(FriendData{});
    wait(.1);
    // The screen is already open without a partner, so this second open() has to lead it to the
    // right thread instead of starting from nothing.
    open(FriendData{.pmPlayerId = id}); // by the menu of a player on that screen
    waitFor("青衫客");
    type("在吗？");
    tap("发送");
    waitFor("在吗？");
    EXPECT_EQ(heard<GCChatWordNotify>(), 1);
    ask(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::PM, .toPlayerId = hero, .message = "在的<e>3</e>"});
    waitFor("在的");
    // Pushed to the client directly as a private message from player 9, who has no part in the
    // open thread.
    push(GCChatWordNotify{ENUM::CHAT_CHANNEL::PM, {.playerId = "9", .name = "别人"}, {}, "打扰了", {}});
    EXPECT_FALSE(sees("打扰了")) << "that is another talk";
    type("@他 也好");
    wait(6);
    tap("发送");
    waitFor("@他 也好");
    shot("friend-talk");

    // Whoever writes isn't torn away from whom he writes to.
    type("我还没说完");
    // The typed line is still unsent while the friendship changes the lists beside it. The thread
    // must stay where it is, and the same line goes out further down.
    ask(CGAddFriendReq{hero});
    // Accepted through the manager and not in the pop-up, so the hero touches nothing on the
    // screen he is writing on.
    friends.onOkAddFriendReq(FriendAnswer::Accept, id);
    wait(.3);
    EXPECT_TRUE(friends.isFriendList(id));
    EXPECT_TRUE(sees("在的"));

    wait(6);
    tap("发送");
    waitFor("我还没说完");
    ask(CGRemoveFriendReq{hero});
    waitFor("您与青衫客已解除好友关系");
    EXPECT_TRUE(sees("在的")) << "nor is he who reads";
}

// Records once to the end and once broken off by closing the screen; only the first may send
// anything.
TEST_F(TwoFriends, HearEachOther) {
    open(FriendData{.pmPlayerId = id});
    waitFor("青衫客");
    Node* voice = findNamed("voice");
    // Half the width and height is the middle of the button in its own coordinates; press() and
    // release() want a point on the screen.
    Point at = voice->toScreen({voice->width() / 2, voice->height() / 2});
    press(at);
    comesTrue([] { return the<RecorderManager>().hasHeard(); }); // the microphone keeps real time
    // Holding for about 1.5 seconds is shown as 2″, as the length appears in whole seconds.
    wait(1.5);
    release(at);
    wait(.2);
    EXPECT_EQ(last<CGChatVoiceReq>().toPlayerId, id);
    EXPECT_TRUE(sees("2″"));
    EXPECT_EQ(heard<GCChatVoiceNotify>(), 1);
    wait(6);
    // Clears the record of the first voice message, which would otherwise spoil the check for zero
    // below.
    forgetSent();
    press(at);
    wait(1.5);
    // The finger is still down when the screen goes, so closing has to end the recording and drop
    // it; the release comes only afterwards.
    close("Friend");
    EXPECT_FALSE(isOpen("Record"));
    EXPECT_EQ(sent<CGChatVoiceReq>(), 0) << "who closes the screen says nothing";
    release(at);
}

TEST_F(TwoFriends, GiveFlowersAndThanks) {
    other->addItem(0x20E19002, 5);
    ask(CGPresentFriendFlowerReq{hero, 2, 3});
    waitFor("沉迷于您的魅力无法自拔");
    // Three flowers make 27, that is 9 for each when he starts from nothing.
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::glamourValue), 27);
    // Giving back opens the flower window with the giver already chosen. The hero owns no such
    // flower, so the window offers to buy one and asks before it spends anything.
    tap("回馈");
    EXPECT_TRUE(sees("青衫客"));
    tap("赠送");
    waitFor("你确定花费10元宝送花吗？");
    tap("确定");
    wait(.2);
    EXPECT_EQ(heard<GCFriendFlowerNotify>(), 1);
    EXPECT_TRUE(sees("1")) << "the next ones are counted anew";
}

TEST_F(TwoFriends, FindEachOtherAsEnemies) {
    practiceEnterScene(*other, 1002, 0);
    // The fixture's own member hero, an id, hides the function of that name in the base class, so
    // the call has to name TwoPlayersTest.
    practiceKilledBy(TwoPlayersTest::hero(), id);
    open("Enemy");
    waitFor("青衫客");
    // The second defeat happens while the enemy list is open, and so it must leave no red mark on
    // the icon.
    practiceKilledBy(TwoPlayersTest::hero(), id);
    wait(.2);
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(ENUM::ICON_ID::FRIEND)) << "he sees it in the list";
    shot("friend-enemy");
    tap("追踪");
    waitFor("是否花费");
    // Read before the confirmation, so that the check below proves the price was taken exactly
    // once.
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::gold);
    tap("确定");
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - EnemyTransferPrice);
    EXPECT_FALSE(isOpen("Enemy"));
}

// ---- alone among the people of the practice game

class PracticeFriends : public PlayerTest {
protected:
    FriendManager& friends = the<FriendManager>();
};

// The thanks arrive as a private message too, which puts the giver's thread first in the list read
// below.
TEST_F(PracticeFriends, ThankForFlowers) {
    startsWith({"Friend"});
    enterMainScreen();
    open(FriendFlowerData{.type = "SendFlower"});
    tap("选择好友");
    wait(.2);
    shot("friend-flower-whom");
    tap("柳临渊");
    tap("赠送");
    waitFor("沉迷于您的魅力无法自拔", 10);
    close("FriendFlower");
    open(FriendData{.pmPlayerId = friends.getPmList()[0].playerId});
    waitFor("谢谢你送的玫瑰");
}

TEST_F(PracticeFriends, GetFlowersThatCameWhileTheWindowWasOpen) {
    constexpr ItemId Rose = 0x20E19001;
    startsWith({"Friend"});
    enterMainScreen();
    // Takes away whatever roses he has, so that the window opens with a stock of zero.
    server().player()->takeItem(Rose, server().player()->itemCount(Rose));
    wait(.2);
    open(FriendFlowerData{.type = "SendFlower"});
    tap("选择好友");
    tap("柳临渊");
    // The rose comes after the receiver was chosen. Sending must use this new stock; with the old
    // one it would offer to buy a flower and send no request.
    server().player()->addItem(Rose, 1);
    wait(.2);
    tap("赠送");
    EXPECT_FALSE(sees("元宝送花"));
    EXPECT_EQ(sent<CGPresentFriendFlowerReq>(), 1);
}

TEST_F(PracticeFriends, MayLeaveWhileTheyAreChosenForFlowers) {
    startsWith({"Friend"});
    enterMainScreen();
    open(FriendFlowerData{.type = "SendFlower"});
    tap("选择好友");
    wait(.2);
    // The row is looked up while its friend is still there and tapped when all are gone. The tap
    // must choose nobody.
    Node* row = find("柳临渊");
    // Runs over a copy, because each push takes an entry out of the list itself.
    for (const FriendRecord& one : std::vector(friends.getFriendList())) push(GCRemoveFriendRsp{one.playerId});
    tap(row);
    EXPECT_TRUE(sees("选择好友"));
    open(FriendFlowerData{.type = "SendFlower"});
    tap("选择好友");
    waitFor("您还没有好友");
}

// A place is sent at once, while a thing and an emoji are gathered in the input line and leave
// together in one message.
TEST_F(PracticeFriends, TalkWithEmojisPlacesAndThings) {
    startsWith({"Friend", "Bag"});
    enterMainScreen();
    PlayerId partner = practicePersonId(11);
    open(FriendData{.pmPlayerId = partner});
    wait(.3);
    tap(findNamed("place"));
    waitFor("我在云梦镇");
    wait(6);
    tap(findNamed("thing"));
    wait(.5);
    tap(L("ShowItemModule_bag"));
    wait(.3);
    shot("friend-thing");
    // Picks the thing by sending the event itself instead of tapping a cell in the bag.
    the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_MODULE_SELECTINDEX, IndexEvent{1});
    wait(.3);
    tap(findNamed("emoji"));
    wait(.3);
    shot("friend-emoji");
    tap(findNamed("3"));
    wait(.3);
    shot("friend-line");
    tap("发送");
    wait(.5);
    EXPECT_EQ(last<CGChatWordReq>().itemList.size(), 1u);
    EXPECT_EQ(last<CGChatWordReq>().toPlayerId, partner);
    EXPECT_TRUE(last<CGChatWordReq>().message.ends_with("<e>3</e>"));
    wait(3);
    shot("friend-thread");
    // Three is the least there can be: the place, the composed line and one answer.
    EXPECT_GE(the<ChatManager>().getPmList(partner).size(), 3u) << "he answers";
}

// Needs no friends to begin with: practice-1 accepts the request unasked, and practice-2 can be
// talked to without being a friend.
TEST_F(PracticeFriends, CanBeAnybodyWhoTalks) {
    enterGame();
    friends.onAddReq("practice-1");
    waitFor("您与云中鹤已成为好友");
    open(FriendData{.pmPlayerId = "practice-2"});
    waitFor("青萝");
}

TEST_F(PracticeFriends, KeepWhomHeHasChosenMeanwhile) {
    startsWith({"Friend"});
    enterMainScreen();
    open(FriendData{});
    wait(.3);
    // While the server is silent, the contact asked for below stays unanswered and the hero has
    // time to turn to somebody else.
    server().silent = true;
    open(FriendData{.pmPlayerId = "practice-2"}); // no contact yet
    tap("柳临渊");
    type("晚上一起去？");
    server().silent = false;
    friends.saveToPmList("practice-2"); // the answer comes late
    wait(.3);
    // Makes sure the late contact did arrive; without it the check of the receiver would prove
    // nothing.
    ASSERT_TRUE(sees("青萝"));
    tap("发送");
    EXPECT_NE(last<CGChatWordReq>().toPlayerId, "practice-2");
}

TEST_F(PracticeFriends, AreLookedFor) {
    startsWith({"Friend"});
    enterMainScreen();
    open("FriendLists");
    type("查无此人");
    tap("搜索");
    waitFor("未找到玩家");
    type(practicePerson(40).roleName);
    tap("搜索");
    waitFor("战斗力");
    shot("friend-found");
    // Nobody is chosen yet, so the button only gives a hint. The tap on the found row chooses the
    // player and opens his menu, and the tap in the corner closes the menu while the choice stays.
    tap("加入黑名单");
    waitFor("请先选择一名玩家");
    tap("战斗力");
    waitFor("查看资料");
    shot("friend-menu");
    tapAt({30, 30});
    tap("加入黑名单");
    tap("确定");
    waitFor("加入黑名单");
    tap("黑名单");
    wait(.2);
    EXPECT_TRUE(sees(practicePerson(40).roleName));
    shot("friend-blocked");
}

TEST_F(PracticeFriends, AreAskedForByATask) {
    startsWith({"Friend"});
    enterMainScreen();
    // He starts with an empty list, so the ten friends expected below come from the one tap.
    for (const FriendRecord& one : std::vector(friends.getFriendList())) friends.onRemoveFriendReq(one.playerId);
    wait(.2);
    tap("结交好友");
    waitFor("一键添加");
    tap("一键添加");
    waitFor("已申请");
    close("FriendAdd");
    EXPECT_GE(friends.getFriendList().size(), 10u) << "one tap is enough, though he had none";
    // Taken before the second task is tapped, since its reward is seen only as a growing number of
    // roses.
    int flowers = the<BagManager>().getItemCount(0x20E19001);
    wait(3);
    tap("广结善缘");
    EXPECT_TRUE(comes([&] { return the<BagManager>().getItemCount(0x20E19001) > flowers; }, 10));
}

TEST_F(PracticeFriends, AndEnemiesCanBeFoughtWhereTheyAre) {
    startsWith({"Friend"});
    enterMainScreen();
    PlayerId enemy = friends.getFriendHatredList()[1].playerId;
    open("Enemy");
    wait(.3);
    // Tells the client alone that the hero is inside a copy, which forbids tracking; the 0 pushed
    // afterwards lets him out again.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::copyId, 1}}});
    tap("追踪");
    waitFor("请先离开当前副本");
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::copyId, 0}}});
    tap("追踪");
    waitFor("是否花费");
    tap("确定");
    wait(3);
    PracticePlayer& player = *server().player();
    // On the practice server the tracked enemy stands in the scene as a monster, under his player
    // id with an "m" before it.
    ASSERT_TRUE(player.data<PracticeScene>().monsters.contains("m" + enemy));
    shot("friend-hunt");
    practiceHurt(player, "m" + enemy, 1000000);
    wait(.2);
    EXPECT_EQ(FriendManager::find(friends.getFriendHatredList(), enemy)->killNum, 1);
}

TEST_F(PracticeFriends, AreRankedByFlowers) {
    startsWith({"Friend", "Activities"});
    enterMainScreen();
    open("FlowerRank");
    // Names on the board carry the server in front. This person leads the board of receivers and
    // is missing from the board of givers, which tells the two tabs apart.
    std::string first = "S1." + practicePerson(13).roleName;
    waitFor(first);
    tap("护花榜");
    wait(.3);
    EXPECT_FALSE(sees(first));
    shot("friend-flower-rank");
    tap("奖励列表");
    waitFor("总排行第2-3名");
    shot("friend-flower-rewards");
    close("FlowerReward");
    tap("鲜花榜");
    wait(.3);
    tap(first, 2);
    waitFor("赠送给");
    EXPECT_TRUE(sees(practicePerson(13).roleName));
    // The gift counts for the hero as giver, so the other board has to show him with 12 when he
    // returns to it.
    friends.onCGPresentFriendFlowerReq(practicePersonId(13), 1, 12);
    wait(.3);
    close("FriendFlower");
    tap("护花榜");
    wait(.3);
    EXPECT_TRUE(sees("护花数量:12"));
}

TEST_F(PracticeFriends, AreFoundAfterALostConnection) {
    startsWith({"Friend", "Activities"});
    the<ModuleManager>().open("NetState");
    enterMainScreen();
    for (auto [screen, shown] : {std::pair{"FlowerRank", "S1."}, {"FriendAddNew", "Lv."}, {"FriendAdd", "战力:"}}) {
        // The request of each screen is lost in the silence, and then the connection is cut. After
        // reconnecting the open screen has to ask again by itself; the check before the cut shows
        // that it had nothing yet.
        server().silent = true;
        open(screen);
        wait(.3);
        EXPECT_FALSE(sees(shown)) << screen;
        cut();
        server().silent = false;
        EXPECT_TRUE(comes([&] { return sees(shown); }, 5)) << screen;
        close(screen);
    }
    open("Enemy");
    push(GCFriendDataRsp{}); // all of them were taken off meanwhile
    wait(.1);
    EXPECT_TRUE(sees("您还没有仇人"));
}

TEST_F(PracticeFriends, AreTalkedToAfterALostConnection) {
    open("NetState");
    enterMainScreen();
    server().silent = true;
    open(FriendData{.pmPlayerId = "practice-2"}); // no contact yet
    wait(.3);
    // The name of the partner was never answered, so it can appear only if the thread asks anew
    // after the cut.
    cut();
    server().silent = false;
    waitFor("青萝", 8);
}

TEST_F(PracticeFriends, AreAnsweredOneByOne) {
    startsWith({"Friend"});
    enterGame();
    open(FriendApplyData{friends.getApplyFriendList()});
    // Two applications wait at the start. The second half of the double tap must not refuse the
    // next person, so one is left.
    doubleTap("拒绝");
    wait(.2);
    EXPECT_EQ(friends.getApplyFriendList().size(), 1u);
    tap("拒绝");
    wait(.3);
    EXPECT_TRUE(friends.getApplyFriendList().empty());
}

TEST_F(PracticeFriends, WaitForRoomInAFullList) {
    startsWith({"Friend"});
    enterGame();
    // Asks persons 84 to 176. With the friends he starts with this reaches the limit of 100, and
    // requests beyond it add nobody.
    for (int person = 84; person < 84 + 93; ++person) friends.onAddReq(practicePersonId(person));
    wait(.3);
    ASSERT_EQ(friends.getFriendList().size(), 100u);
    friends.onRemoveFriendReq(practicePersonId(84));
    // An empty id with true answers all applications together. Two are waiting, but the removal
    // has left 99 friends, so one gets in and the other keeps waiting.
    friends.onOkAddFriendReq(FriendAnswer::Accept, {}, true);
    wait(.3);
    EXPECT_EQ(friends.getFriendList().size(), 100u);
    EXPECT_EQ(friends.getApplyFriendList().size(), 1u);
}

TEST_F(PracticeFriends, ArePaidForTheirPlaceByFlowers) {
    startsWith({"Friend", "Activities"});
    enterGame();
    friends.onCGPresentFriendFlowerReq(practicePersonId(11), 1, 12);
    wait(1.2);
    // Counts only the reward mails of the givers' board that carry more than one thing.
    auto prizes = [] {
        return std::ranges::count_if(the<EmailManager>().getOrderEmailList(), [](const Ref<EmailData>& mail) {
            return mail->record.title == "护花榜奖励" && mail->record.attachment.size() > 1;
        });
    };
    EXPECT_EQ(prizes(), 0);
    // Six days and one hour, 522000 seconds, which takes the ranking past its end. Before that no
    // prize may come.
    the<Clock>().advance(6 * 86400 + 3600);
    wait(2.2);
    EXPECT_EQ(prizes(), 1);
    // Given after the end: the board must stay at 12 and not rise to 15.
    friends.onCGPresentFriendFlowerReq(practicePersonId(11), 1, 3);
    wait(.2);
    open("FlowerRank");
    waitFor("已结束");
    tap("护花榜");
    wait(.3);
    EXPECT_TRUE(sees("护花数量:12")) << "nothing counts any more";
}

// ---- mail

class Mails : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // Posts through the server and waits a moment, so that a test can read the mail list straight
    // after the call.
    void send(const PracticeMail& mail) {
        practiceMail(server(), the<RoleManager>().getPlayerId(), mail);
        wait(.1);
    }
    EmailManager& mails = the<EmailManager>();
};

TEST_F(Mails, KeepWhatFindsNoRoom) {
    constexpr ItemId Stone = 0x20030001;
    PracticePlayer& player = *server().player();
    // Fills the bag: addItem() returns false as soon as nothing more fits.
    while (player.addItem(0x10112010, 1)) {
    }
    send({.title = "奖励", .content = "请查收", .things = {{Stone, 5, 0}, {0xA0300001, 100, 0}}});
    open(FriendData{.openPage = 2});
    waitFor("请查收");
    tap("领取");
    waitFor("背包已满");
    // With a full bag, taking and deleting must do neither, for the mail is the only place where
    // the things still are.
    tap("删除");
    waitFor("是否先领取附件");
    tap("领取并删除");
    wait(.3);
    ASSERT_EQ(mails.getOrderEmailList().size(), 1u) << "nothing is lost";
    EXPECT_TRUE(mails.isEmailHasAttachment(1));
    EXPECT_EQ(the<BagManager>().getItemCount(Stone), 0);

    // Setting the count of one stack to 0 frees a single place, and that is enough to take
    // everything and delete the mail.
    player.changeItem(player.items[GameDef::BAGTYPE_BAG].begin()->second, 0);
    tap("删除");
    waitFor("是否先领取附件");
    tap("领取并删除");
    waitFor("邮件删除成功");
    EXPECT_TRUE(mails.getOrderEmailList().empty());
    EXPECT_EQ(the<BagManager>().getItemCount(Stone), 5);
    EXPECT_TRUE(sees(L("email_empty")));
}

TEST_F(Mails, AreReadTickedAndDeletedTogether) {
    open(FriendData{.openPage = 2});
    for (const char* title : {"第一封", "第二封", "一二三四五六七八九"})
        send({.title = title, .content = std::string(title) + "的内容", .from = "青萝", .isLetter = true});
    // The first letter is open without a tap.
    EXPECT_TRUE(sees("第一封的内容"));
    // Nine characters are cut to eight and three dots.
    EXPECT_TRUE(sees("一二三四五六七八..."));
    tap("第二封");
    waitFor("第二封的内容");
    EXPECT_EQ(mails.getOrderEmailList()[1]->record.status, 1);
    tap("全选");
    tap("删除");
    waitFor("是否删除所有选中的邮件");
    // Saying no keeps the ticks, so the next delete asks about the same three letters.
    tap("否");
    EXPECT_EQ(mails.getOrderEmailList().size(), 3u);
    tap("删除");
    tap("是");
    waitFor("邮件删除成功");
    EXPECT_TRUE(mails.getOrderEmailList().empty());
}

TEST_F(Mails, AreOnlyDeletedWhenTheyAreMeant) {
    open(FriendData{.openPage = 2});
    for (const char* title : {"第一封", "第二封", "第三封", "第四封"})
        send({.title = title, .content = std::string(title) + "的内容", .from = "青萝", .isLetter = true});
    tap("第三封");
    // The second tap must not hit the letter that moves up: four become three.
    doubleTap("删除");
    wait(.4);
    EXPECT_EQ(mails.getOrderEmailList().size(), 3u);

    // Every answer now comes a second late. The first deletion is answered while the question
    // about the ticked letters is open, and another letter arrives as well. Saying yes must delete
    // the letters ticked before and spare the newcomer.
    server().delay = 1;
    tap("第四封");
    tap("删除");
    wait(.6);
    tap("第二封");
    tap("全选");
    tap("删除");
    waitFor("是否删除所有选中的邮件");
    wait(1); // the answer to the first one comes, and nothing is chosen any more
    send({.title = "第五封", .isLetter = true});
    tap("是");
    wait(2.2);
    ASSERT_EQ(mails.getOrderEmailList().size(), 1u);
    EXPECT_EQ(mails.getOrderEmailList()[0]->record.title, "第五封");
}

TEST_F(Mails, ThatHaveMadeRoomAreReadOnceMore) {
    for (int i = 0; i < 61; ++i) send({.title = "信" + std::to_string(i), .from = "青萝", .isLetter = true});
    // Asks the server directly, without the mail page, after 61 letters have come in one by one.
    the<MsgManager>().request(CGEmailOperateReq{{{1, EmailOperation::Read}}});
    wait(.1);
    EXPECT_EQ(mails.getOrderEmailList()[0]->record.status, 1);
}

TEST_F(Mails, HoldRunesBesideOtherThings) {
    open(FriendData{.openPage = 2});
    // One rune and seven other things in threes, eight attachments in all.
    std::vector<Reward> things{{0x20500101, 1, 0}};
    for (ItemId item : {0x20030001u, 0x20010001u, 0x20010002u, 0x20040022u, 0x20E19001u, 0x20E19002u, 0x20E19003u})
        things.push_back({item, 3, 1});
    send({.title = "宝物", .content = "#0b8109很多宝物", .things = things});
    waitFor("很多宝物");
    shot("mail-runes");
    tap("领取");
    waitFor("邮件领取成功");
    shot("mail-taken");
}

TEST_F(Mails, HoldNoMarksOfTheClientInLetters) {
    open(FriendData{.openPage = 2});
    send({.title = "#ff0000红", .content = "<line:1>点我\n<fs90>大", .from = "青萝", .isLetter = true});
    // Player letters are plain text: neither the link nor the size mark may take effect.
    auto runs = EmailManager::parseEmail(mails.getOrderEmailList()[0]->record);
    for (const TextRun& run : runs) EXPECT_TRUE(run.link.empty() && run.size == 0);
}

} // namespace
} // namespace zk
