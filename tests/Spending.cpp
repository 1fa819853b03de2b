/*
 * Tests that nothing is paid for or given twice, and that wrong requests bring no gain. The first
 * test goes through the client's message manager, which holds back a repeated request. The others
 * mostly use an OtherPlayer that asks the practice server directly, past any check of the client,
 * so the server has to refuse by itself. They compare what the player has, or count the answers he
 * has heard, before and after.
 */
#include "core/Questions.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "protocol/Artifacts.h"
#include "protocol/Bag.h"
#include "protocol/Benefit.h"
#include "protocol/Chat.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/CopyRoom.h"
#include "protocol/GameEnum.h"
#include "protocol/Homeland.h"
#include "protocol/Login.h"
#include "protocol/Orvath.h"
#include "protocol/Preferential.h"
#include "protocol/RoleProp.h"
#include "protocol/Rubbles.h"
#include "protocol/Shop.h"
#include "protocol/Skill.h"
#include "protocol/Task.h"
#include "protocol/Tower.h"
#include "protocol/Trade.h"
#include "support/AnyMessage.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// What fast fingers, a slow server and other players' requests may not do.
class Spending : public PlayerTest {
protected:
    void SetUp() override {
        // Entering the game sends requests of its own, so the count starts afresh after it.
        enterGame();
        forgetSent();
    }
    // Returns all requests of this type since the last forgetSent(), whatever their contents, so
    // the numbers in the test add up over both purchases.
    template <class Request> int sentAfter(const Request& request) {
        the<MsgManager>().request(request);
        return sent<Request>();
    }
};

TEST_F(Spending, IsAskedForOnceUntilTheAnswerComes) {
    const CGBuyCopyTimesReq one{2401}, other{2402};
    server().delay = 2;
    // Four tries within 1.2 seconds, all before the answer that takes 2.
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(sentAfter(one), 1);
        wait(.3);
    }
    EXPECT_EQ(sentAfter(other), 2) << "which is another purchase";
    wait(2.5);
    EXPECT_EQ(sentAfter(one), 3) << "after its answer";
    server().silent = true;
    // The request sent just before is never answered. After 4 seconds it still blocks the next
    // one, after 6 it doesn't, so the limit lies between.
    wait(4);
    EXPECT_EQ(sentAfter(one), 3);
    wait(2);
    EXPECT_EQ(sentAfter(one), 4) << "an answer that is lost isn't waited for any longer";
}

TEST_F(Spending, WrongRequestsGainNothing) {
    constexpr ItemId Potion = 0x20010002;
    constexpr int Room = 2711;
    OtherPlayer other(server());
    for (int count : {-1, 0}) EXPECT_FALSE(other->addItem(Potion, count));
    EXPECT_FALSE(other->takeItem(Potion, -1));
    // More than one place holds, so it is split: 999 + 999 + 502. These are the three places
    // counted at the end of the test.
    EXPECT_TRUE(other->addItem(Potion, 2500));
    EXPECT_EQ(other->itemCount(Potion), 2500);
    for (const auto& [pos, item] : other->items[1]) EXPECT_LE(item.count, 999);

    // Into the room that he sits in, under the name of another one.
    other.ask(CGCopyRoomCreateReq{Room, 0});
    // Tries a range of ids, so that the room he has just made is among those he asks to join.
    for (int id = 1; id < 20; ++id) other.ask(CGCopyRoomQuickJoinReq{id, 0});
    EXPECT_GT(other.heard<GCCopyRoomInfoNotify>(), 1);

    // Nobody speaks as the game, with or without words.
    other.ask(CGChatEmojiReq{.channel = ENUM::CHAT_CHANNEL::SYSTEM, .emojiId = 1});
    EXPECT_EQ(other.heard<GCChatEmojiNotify>(), 0);

    // Whoever asks for another account has left the game, and one that is refused is nobody's.
    other.ask(CGInitReq{.account = "blocked"});
    EXPECT_FALSE(other->inGame);
    other.ask(CGCreateRoleReq{.career = 1, .roleName = "不速之客"});
    EXPECT_TRUE(server().rolesOf("blocked").empty());
    EXPECT_EQ(server().rolesOf("青衫客").front().items[1].size(), 3u) << "what he had is kept";
}

TEST_F(Spending, OneOfSeveralGiftsIsMadeBetter) {
    constexpr ItemId Gift = 0x20E08001;
    OtherPlayer other(server());
    int pos = other->addItem(Gift, 3)->pos;
    other.ask(CGUpgradeGiftSelectReq{pos});
    // Sorting may only join gifts of one level. Of 3 one was raised, and one is added: 3 at level
    // 0 and 1 at level 2.
    other->addItem(Gift, 1);
    other.ask(CGBagSortReq{});
    std::map<int, int> counts; // by level
    for (const auto& [place, item] : other->items[1])
        if (item.itemId == Gift) counts[item.level] += item.count;
    EXPECT_EQ(counts, (std::map<int, int>{{0, 3}, {2, 1}}));
}

TEST_F(Spending, APieceThatFindsNoRoomComesLaterAsItWasShown) {
    constexpr ItemId Shown = 0x101231E0, Other = 0x10111010;
    startsWith({"Welfare"});
    OtherPlayer other(server());
    // Fills the bag until nothing more fits, so the gift below finds no place.
    while (other->addItem(Other, 1)) {
    }
    other.ask(CGGetLevelGiftReq{5});
    EXPECT_EQ(other->itemCount(Shown), 0);
    other->items[1].clear();
    // Time has to pass on the server before it hands over what it owes.
    for (int second = 0; second < 5; ++second) server().update(1);
    ASSERT_EQ(other->itemCount(Shown), 1);
    for (const auto& [pos, item] : other->items[1])
        if (item.itemId == Shown) EXPECT_EQ(item.extraAttrList.front().value, 180);
}

TEST_F(Spending, ARoundThatIsDoneForGoldPaysAsTheOthersDo) {
    startsWith({"Task"});
    OtherPlayer other(server());
    // The level comes first in the pair, as the experience may be lower after a level is gained.
    auto gained = [&] { return std::pair(other->role.level, other->prop(RoleProp::exp)); };
    auto before = gained();
    other.ask(CGAllDailyTaskDoneReq{ENUM::TASK_TYPE::DAILY});
    EXPECT_GT(gained(), before);
}

// The client asks once; here both requests reach the server.
TEST_F(Spending, WhatIsAskedForTwiceIsGivenOnce) {
    startsWith({"Activities", "Artifacts", "Origin", "Towers"});
    OtherPlayer other(server());
    practiceDid(*other, Deed::Hunted, 1000);
    for (int i = 0; i < 3; ++i) practiceOriginKill(*other, 0x70010001);
    // With a full bag the prizes must be remembered too, and a second request must not add to what
    // is owed.
    while (other->addItem(0x10111010, 1)) {
    }
    const CGTreasureGiftPrizeReq hunts{760001, 1};
    const std::pair<std::string_view, std::function<void()>> Requests[] = {
        {"an artifact", [&] { other.ask(CGGetArtifactsReq{2}); }},
        {"for a wave", [&] { other.ask(CGGetExpTowerFirstRewardReq{2}); }},
        {"for hunts", [&] { other.ask(hunts); }},
        {"an origin's level", [&] { other.ask(CGUpBenSourceReq{20001}); }},
    };
    for (const auto& [what, ask] : Requests) {
        Bytes before = other.has();
        ask();
        Bytes once = other.has();
        // The first request has to change something; otherwise one that is refused both times
        // would pass.
        EXPECT_TRUE(once != before) << what;
        ask();
        EXPECT_TRUE(other.has() == once) << what;
    }
    EXPECT_FALSE(other->owed.empty()) << "his bag is full: the prizes come later";
}

// So it may be asked again when a lost connection is back.
TEST_F(Spending, WhatOnlyAsksChangesNothingTheSecondTime) {
    server().startsWith.reset();
    OtherPlayer other(server());
    std::mt19937 random = wildNumbers();
    int questions = 0;
    for (const AnyMessage& message : AnyMessage::all()) {
        if (!Questions::has(message.name)) continue;
        ++questions;
        // The first sending may change something, its exact repetition may not. Each message gets
        // two different random contents.
        for (int i = 0; i < 2; ++i) {
            Bytes frame = message.wildFrame(random);
            server().receive(*other, frame);
            Bytes once = other.has();
            server().receive(*other, frame);
            EXPECT_TRUE(other.has() == once) << message.name;
        }
        other->out.clear();
    }
    // Without this the test would pass even if hardly any message were found to be a question.
    EXPECT_GT(questions, 150);
}

TEST_F(Spending, WhatHeHasIsNotSoldAgain) {
    startsWith({"Homeland"});
    OtherPlayer one(server()), other(server(), "凌波客");
    one.ask(CGChangeNameReq{.newName = "听雨"});
    one.ask(CGBuildHomeReq{.name = "听雨轩"});
    ASSERT_EQ(one.heard<GCBuildHomeNotify>(), 1);
    // Both kinds of gold, so that a price taken from either is noticed.
    auto money = [&] { return std::pair(one->prop(RoleProp::gold), one->prop(RoleProp::bindGold)); };
    auto before = money();
    one.ask(CGChangeNameReq{.newName = "听雨"});
    one.ask(CGHomeOpenReq{});
    EXPECT_EQ(money(), before);
    other.ask(CGChangeNameReq{.newName = "听雨"});
    EXPECT_EQ(other->role.roleName, "凌波客") << "a name is one player's";
}

TEST_F(Spending, NothingIsPaidInAnotherWay) {
    constexpr int Floor = 3301, Plan = 150001, ElsewhereWorn = 1002;
    startsWith({"Activities", "Bag", "Offers", "Runes", "Towers"});
    OtherPlayer other(server());
    other.ask(CGBuyInvestmentReq{});
    other.ask(CGChargeGiftPrizeReq{Plan, 1});
    EXPECT_EQ(other.heard<GCChargeGiftPrizeRsp>(), 0) << "the plan remembers only what it has paid itself";
    constexpr int HalfPrice = 133001; // in the mystery shop, once
    other.ask(CGMallBuyReq{.id = HalfPrice, .count = 1});
    EXPECT_EQ(other.heard<GCMallBuyRsp>(), 0);
    other.ask(CGWearRubbleReq{.awakeId = ElsewhereWorn, .srcPos = 1, .dstPos = 1});
    EXPECT_EQ(other.heard<GCWearRubbleRsp>(), 0) << "he has one set";
    // The floor is marked as passed, so that the refusal can't come from a floor he hasn't won
    // yet.
    practiceCopy(*other, Floor).state = CopyDef::StatePassed;
    other.ask(CGAccomplishCopyReq{Floor});
    EXPECT_EQ(other.heard<GCGetAccomplishRewardRsp>(), 0) << "a tower is swept as a whole, once a day";
}

} // namespace
} // namespace zk
