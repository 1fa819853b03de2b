/*
 * Plays two clients of one game side by side and checks that what one player does in friendship,
 * chat, courtship, a shared copy, divorce or hostility reaches the other's screen and state. Plain
 * calls act for the first client, while second->turn runs its lambda as the other, so the same tap
 * or the<...>() then touches another player's data. Between a request and the check of its effect
 * both(seconds) lets the two sides run on. The helpers build on each other: marry() starts with
 * befriend() and ends with dress(), and a test begins at the stage it needs.
 */
#include "core/RedPointManager.h"
#include "loaddata/Friend.h"
#include "loaddata/Love.h"
#include "practice/Friends.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "protocol/Chat.h"
#include "protocol/CopyDef.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "state/people/ChildManager.h"
#include "state/people/FriendManager.h"
#include "state/people/LoveManager.h"
#include "support/TwoClientsTest.h"

namespace zk {
namespace {

// From the first word to the last one: what one does the other reads at once.
class Couples : public TwoClientsTest {
protected:
    // The order matters: startsWith is called before the base SetUp, and the roles of first and
    // other are read after it. Both clients then get the same two screens, so that the tests begin
    // from the same place on either side.
    void SetUp() override {
        startsWith({"Friend", "Love", "Marriage"});
        TwoClientsTest::SetUp();
        hero = first->role.playerId, id = other->role.playerId;
        name = first->role.roleName;
        toMainScreen();
        second->turn([&] { toMainScreen(); });
        both(5.5);
        auto clear = [] {
            for (auto key : {"OfflineAccounts", "OfflineOnlineTips"}) the<ModuleManager>().close(key);
        };
        // A single pass could miss a window that opens just after it was told to close. The second
        // pass, .3 seconds later, catches it on both sides.
        for (int i = 0; i < 2; ++i) {
            clear();
            second->turn(clear);
            both(.3);
        }
    }
    static void toMainScreen() {
        the<ModuleManager>().open("World");
        the<ModuleManager>().open("Main");
    }
    // The first client asks and the other confirms. It ends with the news on the first screen, so
    // a caller can build on the friendship at once.
    void befriend() {
        the<FriendManager>().onAddReq(id);
        otherReads("申请加您为好友");
        second->turn([&] { tap("确定"); });
        reads("成为好友");
    }
    void marry() {
        befriend();
        // The gift opens FriendFlower on the other's side. It is closed there before the proposal
        // arrives and has to be answered.
        the<FriendManager>().onCGPresentFriendFlowerReq(id, 2, 40);
        both(.3);
        second->turn([&] { close("FriendFlower"); });
        the<MsgManager>().request(CGProposeMarriageReq{id, "一生一世", 1});
        otherReads("一生一世");
        second->turn([&] { tap("接受"); });
        both(1);
        // A failed ASSERT leaves only marry(): dress() is skipped, but the test that called it
        // goes on with its next line.
        ASSERT_TRUE(love.isMarry());
        dress();
    }
    // The wedding clothes; then a child is on its way.
    void dress() {
        // Expects a couple just married, with the offer of clothes on both screens. Each side has
        // to put on its own and confirm its own window; a tap of the first client does nothing for
        // the other.
        both(1);
        tap("立即穿上");
        second->turn([&] { tap("立即穿上"); });
        reads("点击获得");
        shot("couple-expects");
        tap("确定");
        second->turn([&] { tap("确定"); });
        both(1);
        EXPECT_TRUE(sees("距离仙胎出生还有"));
        close("Love");
        second->turn([&] { close("Love"); });
        both(6);
    }
    void settle() { both(6); } // until what was told has gone

    // Bound once, when the fixture is built, and so it stays with the first client. Inside
    // second->turn ask the<LoveManager>() anew, as the wedding check does.
    LoveManager& love = the<LoveManager>();
    // hero is the first player and id the other one, so requests sent in second->turn must name
    // hero.
    PlayerId hero, id;
    std::string name;
};

TEST_F(Couples, BeginAsFriendsWhoTalk) {
    open("FriendAddNew");
    both(.3);
    shot("couple-1-find");
    type("青衫客");
    tap("搜索");
    both(.3);
    shot("couple-2-found");
    tap("+ 添加");
    both(.3);
    otherReads("申请加您为好友");
    second->turn([&] { shot("couple-3-asked"); });
    shot("couple-4-asks");
    second->turn([&] { tap("确定"); });
    otherReads("您与" + name + "已成为好友");
    reads("您与青衫客已成为好友");
    close("FriendAddNew");

    open(FriendData{.pmPlayerId = id});
    both(.3);
    type("你好呀");
    tap("发送");
    both(.5);
    shot("couple-5-talk");
    second->turn([&] {
        shot("couple-6-heard");
        // Opened without naming a partner: the other must still find the thread of the one who has
        // just written.
        open(FriendData{});
    });
    both(.3);
    otherReads("你好呀");
    second->turn([&] { shot("couple-7-thread"); });
    second->turn([&] { close("Friend"); });
    close("Friend");

    open(FriendFlowerData{.type = "SendFlower", .playerId = id, .name = "青衫客"});
    both(.2);
    tap("赠送");
    both(.5);
    shot("couple-8-gave");
    reads("青衫客收到了您的心意");
    otherReads("沉迷于您的魅力无法自拔");
    second->turn([&] {
        shot("couple-9-given");
        tap("回馈");
    });
    both(.3);
    second->turn([&] { shot("couple-10-thanks"); });
}

TEST_F(Couples, ProposeMarryAndPart) {
    befriend();
    settle();
    the<FriendManager>().onCGPresentFriendFlowerReq(id, 2, 40);
    both(.3);
    second->turn([&] { close("FriendFlower"); });
    open("Marry");
    both(.3);
    tap("简约婚礼");
    tap("选择好友列表");
    both(.3);
    tap("青衫客");
    both(.3);
    // Read once before both proposals. The refused one must cost nothing, so the sum is still
    // bound; the accepted one takes 520, so it is bound - 520.
    std::int64_t bound = first->prop(RoleProp::bindGold);
    for (const char* answer : {"拒绝", "接受"}) {
        tap("求婚", 2);
        both(.3);
        shot("couple-20-proposed");
        reads("求婚已经送达");
        otherReads("向您求婚");
        second->turn([&] {
            shot("couple-21-be-married");
            tap(answer);
        });
        // The std::string makes this compare the text; two const char* would only compare
        // addresses.
        reads(answer == std::string("拒绝") ? "婉拒了您的求婚" : "答应了您的求婚");
        EXPECT_EQ(first->prop(RoleProp::bindGold), bound - (love.isMarry() ? 520 : 0));
    }
    both(.6);
    ASSERT_TRUE(love.isMarry());
    second->turn([&] {
        EXPECT_TRUE(the<LoveManager>().isMarry());
        shot("couple-22-wedding-hers");
    });
    shot("couple-23-wedding-his");
    dress();
    shot("couple-24-after");

    // The one who wants to part hears that it has been said, and what becomes of it.
    open("DivorceApply");
    both(.3);
    tap("协议离婚");
    reads("请等待对方答复");
    otherReads("希望与您协议离婚");
    second->turn([&] {
        shot("couple-26-asked-to-part");
        tap("取消");
    });
    reads("不同意离婚");
    // The second request puts the same question on the other's screen. The first one must have
    // gone by then, or otherReads could be content with the old text.
    settle();
    open("DivorceApply");
    both(.3);
    tap("协议离婚");
    otherReads("希望与您协议离婚");
    second->turn([&] { tap("确定"); });
    reads("已经离婚");
    otherReads("已经离婚");
    EXPECT_FALSE(love.isMarry());
    shot("couple-27-parted");
}

TEST_F(Couples, EnterTheirCopyAndHaveAChild) {
    marry();
    shot("couple-30-married");
    open(LoveData{.openPage = LoveManager::Copy});
    both(.5);
    tap("邀请入队");
    otherReads("邀请您一起挑战情缘副本");
    second->turn([&] { tap("确定"); });
    both(.6);
    EXPECT_TRUE(sees("青衫客"));
    second->turn([&] {
        EXPECT_TRUE(sees(name));
        shot("couple-31-team");
        tap("开始战斗");
    });
    both(2);
    shot("couple-32-count");
    both(4);
    // The copy id is kept for each client by itself, so it is asked on both sides: one of them
    // inside says nothing about the other.
    EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::LOVE_ID);
    shot("couple-33-inside");
    second->turn([&] {
        EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::LOVE_ID);
        shot("couple-34-inside-hers");
    });

    // Both see the child come.
    for (int i = 0; i < 5; ++i) {
        the<ChildManager>().childBirthAbsorbReq(ChildAbsorb::Gold);
        both(.3);
    }
    // Only the first client pays and asks for the birth. The other does nothing here, so its own
    // checkChildBorn and the child's name show that the news has reached it.
    the<ChildManager>().childBirthBornReq();
    both(1);
    EXPECT_TRUE(the<ChildManager>().checkChildBorn());
    second->turn([&] {
        EXPECT_TRUE(the<ChildManager>().checkChildBorn());
        EXPECT_FALSE(the<RoleManager>().getHumanData()->getChildName().empty());
        shot("couple-35-child-hers");
    });
    shot("couple-36-child-his");
}

TEST_F(Couples, OneWhoIsLeftHearsOfIt) {
    marry();
    // Read after the wedding, so that only the price of parting counts: 300, paid by the one who
    // leaves. The other isn't asked and has nothing to tap.
    std::int64_t bound = first->prop(RoleProp::bindGold);
    open("DivorceApply");
    both(.3);
    tap("强制离婚");
    reads("已经离婚");
    otherReads("已经离婚");
    EXPECT_EQ(first->prop(RoleProp::bindGold), bound - 300);
    second->turn([&] { shot("couple-40-left"); });
}

TEST_F(Couples, EnemiesFindEachOther) {
    // A helper brings the killing about, so no fight has to be played. From here on the way leads
    // through the windows: the list of enemies, the question about the price, then the hunt.
    practiceKilledBy(*first, id);
    reads("您被青衫客击败");
    shot("couple-50-killed");
    open("Enemy");
    both(.5);
    tap("追踪");
    reads("是否花费");
    tap("确定");
    otherReads("追踪到了您的身边");
    shot("couple-51-hunted");
    second->turn([&] { shot("couple-52-hunted-hers"); });
}

TEST_F(Couples, SeeWhoHasWrittenMeanwhile) {
    the<MsgManager>().request(CGAnswerFriendApplyReq{.isAll = true}); // nobody else is worth a dot
    both(.2);
    second->turn([&] {
        the<MsgManager>().request(
            CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::PM, .toPlayerId = hero, .message = "看到了吗"});
    });
    both(.5);
    auto& friends = the<FriendManager>();
    EXPECT_TRUE(friends.hasUnread(id));
    EXPECT_TRUE(the<RedPointManager>().getRedState(134));
    // Opens the talk with somebody else on purpose. Opening the window alone must not mark the
    // other's message as read; only the tap on his name does, and it clears the red dot with it.
    open(FriendData{.pmPlayerId = practicePersonId(3)});
    both(.5);
    EXPECT_TRUE(friends.hasUnread(id));
    shot("couple-60-unread");
    tap("青衫客");
    both(.2);
    EXPECT_TRUE(sees("看到了吗"));
    EXPECT_FALSE(friends.hasUnread(id) || the<RedPointManager>().getRedState(134));

    // His talk is still the chosen one, but the mail covers it, so a new message has to stay
    // unread until the friends are shown again.
    tap("邮件");
    second->turn([&] {
        the<MsgManager>().request(
            CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::PM, .toPlayerId = hero, .message = "还在吗"});
    });
    both(.5);
    EXPECT_TRUE(friends.hasUnread(id)) << "he looks at his mail";
    tap("好友");
    both(.2);
    EXPECT_FALSE(friends.hasUnread(id));
}

TEST_F(Couples, WhatIsWrittenToWhoIsAwayWaitsForHim) {
    befriend();
    OtherPlayer third(server(), "远行客");
    // Taken while he is still there, since the talk and the later login need the id after he has
    // left.
    PlayerId away = third.id();
    third->leave();
    open(FriendData{.pmPlayerId = away});
    both(.5);
    type("等你回来");
    tap("发送");
    reads("上线后会看到您的消息");
    EXPECT_TRUE(sees("等你回来"));
    // The result is dropped on purpose: what he heard earlier must not count, so that the 1 below
    // is the message that waited for his login.
    third.heard<GCChatWordNotify>();
    third.ask(CGLoginReq{away, true});
    EXPECT_EQ(third.heard<GCChatWordNotify>(), 1);
}

} // namespace
} // namespace zk
