/*
 * Checks the notices that pop up about items and progress: better equipment, rare finds, things
 * about to expire, quick use, invitations and things that can be raised. Bag records are pushed to
 * the client as if the server had sent them, and the hint manager is then fed by hand or reacts by
 * itself. What counts is which window is open, when it gives way to the next, and which request a
 * tap or a countdown sends. The server stays silent, so no answer to such a request changes the
 * bag behind a test's back.
 */
#include "core/Notices.h"
#include "events/Bag.h"
#include "events/Guide.h"
#include "loaddata/Origin.h"
#include "practice/PracticeServer.h"
#include "protocol/Guild.h"
#include "protocol/Realm.h"
#include "protocol/Rubbles.h"
#include "protocol/World.h"
#include "state/activity/TreasureManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Sword = 0x101120A0, BetterSword = 0x10114320, Helmet = 0x102120A0, Fox = 0x20700001,
                 Ticket = 0x20020002;

// Starts each test with an empty bag and no pending hints, so that the notices seen come from the
// test's own pushes.
class ItemNotices : public PlayerTest {
protected:
    ItemNotices() {
        enterGame();
        wait(.5);
        push(GCBagDataRsp{});
        the<ElevateTipsManager>().clear();
        server().silent = true;
        // Adds one for each click event named DressBeastEquipBtn and nothing for other buttons.
        // The tests read the total as the number of equipment hints that ended by tap or timeout.
        the<EventManager>().addEventListener<std::string>(
            EventName::BUTTON_CLICK_EVENT, _ear.get(),
            [this](const std::string& button) { _closings += button == "DressBeastEquipBtn"; });
    }
    void TearDown() override {
        // The listener captures this test, so it is taken off before the base class tears down the
        // rest.
        _ear->dispose();
        PlayerTest::TearDown();
    }
    // The sId is made from the item id, so different items differ in it too. Two stacks of the
    // same item need an sId set by hand.
    static ItemRecord item(ItemId itemId, int pos) {
        return {.itemId = itemId,
                .sId = ItemSId(itemId),
                .bagType = GameDef::BAGTYPE_BAG,
                .pos = pos,
                .count = 1,
                .bind = 1};
    }
    void hold(const ItemRecord& record) { push(GCItemChangeNotify{{record}, 0}); }
    void level(int to) { push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, to}}}); }
    void hint(ItemId itemId, int pos, double gain = 10) {
        // The record has to be in the bag first, because the hint is given the bag's own entry at
        // that place.
        hold(item(itemId, pos));
        the<ElevateTipsManager>().pushBetterEequipt(*the<BagManager>().getBagDataByPos(pos), gain);
    }
    bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }

    Ref<Processable> _ear = new Processable;
    int _closings = 0;
};

TEST_F(ItemNotices, BetterThingsAreWornByThemselvesUpToLevel50) {
    level(50);
    hint(Sword, 3);
    wait(.5);
    EXPECT_TRUE(sees("穿戴 05"));
    shot("item_hint");
    wait(2);
    // The better piece takes over the hint but not a fresh countdown. Since the first hint 0.5 + 2
    // + 2.3 = 4.8 seconds pass without a request; at 5.3 the piece at place 4 has been put on.
    hint(BetterSword, 4, 20);
    EXPECT_TRUE(sees("落霞剑"));
    wait(2.3);
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    wait(.5);
    EXPECT_EQ(last<CGDressEquipReq>().pos, 4);
    EXPECT_FALSE(isOpen("ItemHint"));
    EXPECT_EQ(_closings, 1);
}

TEST_F(ItemNotices, WhatIsPutOnByHandMeanwhileStaysOn) {
    level(50);
    hint(BetterSword, 3);
    // The sword now sits in the weapon slot and the old one has taken its place in the bag, so
    // place 3 holds something other than what the hint was for. Six seconds outlast the countdown
    // of five.
    ItemRecord worn = item(BetterSword, GameDef::WEAPON);
    worn.bagType = GameDef::BAGTYPE_EQUIP;
    hold(worn);
    hold(item(Sword, 3)); // which he wore before
    wait(6);
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    EXPECT_FALSE(isOpen("ItemHint"));
}

TEST_F(ItemNotices, AHintThatHasWaitedTellsOfTheBestPiece) {
    level(51);
    // While this window is open hints are held back, and the piece with the gain of 20 is the one
    // shown afterwards.
    openScreen(OriginGetData{.originId = 10001});
    hint(Sword, 3);
    hint(BetterSword, 4, 20);
    EXPECT_FALSE(isOpen("ItemHint"));
    close("OriginGet");
    ASSERT_TRUE(comes([&] { return isOpen("ItemHint"); }, 5));
    wait(.5);
    EXPECT_TRUE(sees("落霞剑"));
}

TEST_F(ItemNotices, LaterTheHintGoesUnworn) {
    level(51);
    hint(Sword, 3);
    hint(Helmet, 4);
    // Above level 50 the hint runs out after about eight seconds: still there at 7.8, gone at 8.3,
    // and nothing is put on. The helmet's hint then follows.
    wait(7.8);
    EXPECT_EQ(_closings, 0);
    wait(.5);
    EXPECT_EQ(_closings, 1);
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    EXPECT_TRUE(isOpen("ItemHint")) << "with the next thing";
    tap("穿戴");
    EXPECT_EQ(last<CGDressEquipReq>().pos, 4);
    EXPECT_FALSE(isOpen("ItemHint"));
}

TEST_F(ItemNotices, OneThatSomethingElseClosesMakesRoomForTheNext) {
    level(51);
    hint(Sword, 3);
    hint(Helmet, 4);
    wait(.5);
    // Closed from outside, without its own button or timer. The queue must move on all the same,
    // or the helmet would wait forever.
    close("ItemHint");
    wait(.5);
    EXPECT_TRUE(sees("青霜冠"));
    close("ItemHint");
    wait(.1);
    EXPECT_FALSE(isOpen("ItemHint"));
    // The same holds for rare finds: two foxes give two notices, and closing the second leaves
    // none.
    for (int pos : {5, 6}) {
        ItemRecord fox = item(Fox, pos);
        fox.isGet = true;
        hold(fox);
    }
    close("ItemRareTips");
    wait(.1);
    EXPECT_TRUE(isOpen("ItemRareTips"));
    close("ItemRareTips");
    wait(.1);
    EXPECT_FALSE(isOpen("ItemRareTips"));
}

TEST_F(ItemNotices, AnItemThatHasGoneIsNotWorn) {
    level(51);
    hint(Sword, 3);
    wait(.5);
    // A record with only its bag and place set empties that place. The tap must then neither send
    // a request nor leave the hint in the queue.
    hold({.bagType = GameDef::BAGTYPE_BAG, .pos = 3});
    tap("穿戴");
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    EXPECT_EQ(the<ElevateTipsManager>().getBetterEquipCount(), 0);
}

TEST_F(ItemNotices, RareThings) {
    for (int pos : {1, 2}) {
        ItemRecord fox = item(Fox, pos);
        // Marks the item as newly gained; both foxes carry it, and each gets a notice of its own.
        fox.isGet = true;
        hold(fox);
    }
    frame();
    ASSERT_TRUE(sees("恭喜您获得了珍稀道具"));
    shot("item_rare");
    tap("确定");
    EXPECT_TRUE(isOpen("ItemRareTips")) << "one after another";
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("ItemRareTips"));
}

TEST_F(ItemNotices, ThingsThatRunOut) {
    ItemRecord ticket = item(Ticket, 3);
    ticket.count = 5;
    ticket.vanishTime = the<SchedulerCaller>().getServerTime() + 605;
    hold(ticket);
    frame();
    ASSERT_TRUE(sees("就过期了，快去使用吧！"));
    shot("item_vanish");
    tap("立即使用");
    // One is used, although the stack holds five.
    EXPECT_EQ(last<CGUseItemReq>().count, 1);
    EXPECT_FALSE(isOpen("ItemVanishTips"));

    open("Setting");
    for (int pos : {4, 5}) {
        // Each stack gets its own sId, so the two count as separate things with separate notices.
        ticket.pos = pos, ticket.sId = ItemSId(pos);
        hold(ticket);
    }
    ticket.count = 0;
    hold(ticket); // the one at 5 is gone before he has read of it
    close("Setting");
    // Only the stack at place 4 is left to tell of, so one notice comes and no second one follows.
    ASSERT_TRUE(comes([&] { return isOpen("ItemVanishTips"); }, 3));
    close("ItemVanishTips");
    EXPECT_FALSE(comes([&] { return isOpen("ItemVanishTips"); }, 3));
}

TEST_F(ItemNotices, ItemsToUseAtOnce) {
    constexpr ItemId Chest = 0x20040001;
    ItemRecord chests = item(Chest, 5);
    chests.count = 3;
    hold(chests);
    the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
    wait(.5);
    shot("item_quick_use");
    // Pushing the same stack again refreshes the open notice: the tap uses 7, not the 3 it was
    // opened with.
    chests.count = 7;
    hold(chests);
    the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
    tap("使用");
    EXPECT_EQ(last<CGUseItemReq>().count, 7);
    EXPECT_FALSE(isOpen("ItemQuickUse"));

    the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
    // The notice stays for about 15 seconds: open at 14.8, closed at 15.2.
    wait(14.8);
    EXPECT_TRUE(isOpen("ItemQuickUse"));
    wait(.4);
    EXPECT_FALSE(isOpen("ItemQuickUse"));
}

TEST_F(ItemNotices, ElixirsAsManyAsMayBeTaken) {
    constexpr ItemId Elixir = 0x20810001; // 20 in all, 5 a day
    struct Case {
        int taken, today, offered;
    };
    // The offer is the smallest of what is left in all, left today and held. With 18 taken and 1
    // today that is min(20 - 18, 5 - 1, 8) = 2; with 9 and 2 it is min(11, 3, 8) = 3.
    for (auto [taken, today, offered] : {Case{0, 0, 5}, {18, 1, 2}, {9, 2, 3}}) {
        ItemRecord pile = item(Elixir, 5);
        pile.count = 8;
        hold(pile);
        push(GCDrugUseRsp{{{Elixir, {taken, today}}}});
        the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
        wait(.5);
        tap("使用");
        EXPECT_EQ(last<CGUseItemReq>().count, offered);
    }
}

TEST_F(ItemNotices, OneNoticeAtATime) {
    constexpr ItemId Chest = 0x20040001;
    level(51);
    hold(item(Chest, 5));
    the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
    hint(Sword, 3);
    struct Shape {
        const char* name;
        Size size;
    };
    for (auto [name, size] : {Shape{"4-3", {1280, 960}}, {"20-9", {1600, 720}}}) {
        // Main is closed and opened again at the new size, and the notice has to survive that.
        close("Main");
        resize(size);
        open("Main");
        EXPECT_TRUE(isOpen("ItemQuickUse"));
        EXPECT_FALSE(isOpen("ItemHint"));
        // Ends the quick-use notice, which lets the waiting hint in. Further down the roles are
        // swapped: quick use waits until the hint is ended by its own event.
        the<EventManager>().dispatchEvent(EventName::ITEM_QUICK_USE_MODULE_ON_BASE_BTN);
        EXPECT_TRUE(isOpen("ItemHint"));
        wait(.5);
        shot(std::string("item_hint_") + name);
        the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
        EXPECT_FALSE(isOpen("ItemQuickUse"));
        the<EventManager>().dispatchEvent(EventName::GUIDE_DRESS_EQUIP_EVENT);
        EXPECT_TRUE(isOpen("ItemQuickUse"));
        wait(.5);
        shot(std::string("item_quick_use_") + name);
        // Puts a hint back in the queue, so that the next round starts as the first did, with
        // quick use open and a hint waiting.
        hint(Sword, 3);
    }
}

TEST_F(ItemNotices, AnInvitationWaitsForAnOriginThatIsWon) {
    openScreen(OriginGetData{.originId = 10001});
    // All of these come from the same guild, so they must add up to one notice, and that one only
    // after the other window has closed.
    for (int i = 0; i < 50; ++i)
        push(GCGangInviteNotify{.gangId = "1", .gangName = "天下第一", .playerName = "西门问天"});
    EXPECT_TRUE(isOpen("OriginGet"));
    EXPECT_FALSE(isOpen("GangInvite"));
    close("OriginGet");
    EXPECT_TRUE(isOpen("GangInvite"));
    close("GangInvite");
    EXPECT_FALSE(isOpen("GangInvite")) << "one guild asks once";
}

TEST_F(ItemNotices, WhatCanBeRaised) {
    auto& hints = the<ElevateTipsManager>();
    int went = 0;
    // Each entry's action writes its type into went, which shows whose action has run.
    auto raise = [&](int type, std::string text) {
        hints.pushGrowUpType({.type = type,
                              .icon = "icon/item/pill-mount.png",
                              .text = std::move(text),
                              .action = {_ear.get(), [&went, type] { went = type; }}});
    };
    for (int type : {1, 2, 3, 4, 5}) raise(type, "第" + std::to_string(type) + "个可以进阶了");
    wait(.5);
    EXPECT_TRUE(sees("第1个可以进阶了"));
    shot("grow-up");
    tap("立即进阶");
    EXPECT_EQ(went, 1);
    wait(.5);
    EXPECT_TRUE(sees("第2个"));
    // Type 3 is still waiting, so the notice on screen stays. Removing type 2, which is on screen,
    // brings up the next one left, type 4.
    hints.removeGrowUpType(3);
    EXPECT_TRUE(sees("第2个")) << "another one has been raised";
    hints.removeGrowUpType(2);
    wait(.5);
    EXPECT_TRUE(sees("第4个"));
    // Left alone, a notice gives way to the next after roughly twelve seconds.
    wait(12.2);
    EXPECT_TRUE(sees("第5个"));
    // Type 6 is already waiting when the player opts out. The notice on screen still runs its
    // action, but neither 6 nor the later 7 may appear.
    raise(6, "第6个");
    tap("本次登录不再提示");
    tap("第5个");
    EXPECT_EQ(went, 5);
    raise(7, "第7个");
    EXPECT_FALSE(isOpen("TipsGrowUp")) << "he wants no more of them";
}

TEST_F(ItemNotices, WhoHasBeenDefeatedIsToldHowToBecomeStronger) {
    push(GCPlayerReliveRsp{});
    EXPECT_FALSE(isOpen("TipsHint")) << "there is nothing to raise";
    // The notice needs at least one thing that can be raised; with this set, the same message from
    // the server brings it up.
    the<ElevateTipsManager>().setTips("gem", true);
    push(GCPlayerReliveRsp{});
    wait(.5);
    EXPECT_TRUE(sees("提升战力"));
    shot("tips-hint");
    // By now 8.3 seconds have passed and the notice has closed by itself. The next one is used to
    // opt out, after which another defeat brings up nothing.
    wait(7.8);
    EXPECT_FALSE(isOpen("TipsHint"));
    push(GCPlayerReliveRsp{});
    wait(.5);
    tap("本次登录不再提示");
    tap("前往");
    EXPECT_TRUE(isOpen("ElevateTips"));
    push(GCPlayerReliveRsp{});
    EXPECT_FALSE(isOpen("TipsHint"));
}

// From the notice on, box after box, until there is no room for more runes.
TEST_F(ItemNotices, BoxesOfRunes) {
    constexpr ItemId Box = 0x20040022, BetterBox = 0x2004030D, Fire = 0x20500101;
    int pos = 5;
    // Places 5, 6 and 7 hold 3 and 4 boxes of one kind and 9 of another. The result window counts
    // a kind over its stacks, so it shows 3 + 4 = 7.
    for (auto [box, count] : {std::pair{Box, 3}, {Box, 4}, {BetterBox, 9}}) {
        ItemRecord pile = item(box, pos++);
        pile.count = count;
        hold(pile);
    }
    the<ElevateTipsManager>().pushQuickUseItem(*the<BagManager>().getBagDataByPos(5));
    wait(.5);
    tap("使用");
    EXPECT_EQ(last<CGUseItemReq>().count, 1);
    // The notice stays until the runes arrive, and then gives way to the window that shows them.
    EXPECT_TRUE(isOpen("ItemQuickUse"));
    std::vector<ItemRecord> runes;
    for (int i = 2; i <= 5; ++i) runes.push_back({.itemId = Fire, .pos = i, .count = 1});
    server().player()->send(GCItemChangeNotify{}); // the answer, without which the same isn't asked for again
    wait(.1);
    push(GCRubbleObtainNotify{runes});
    EXPECT_FALSE(isOpen("ItemQuickUse"));
    ASSERT_TRUE(isOpen("ShowGetRubblePop"));
    wait(.3);
    EXPECT_TRUE(sees("7"));
    shot("runes_got");
    // A tap inside the window, just below the middle, must not close it.
    tapAt(the<Scene>().centre() + Point{0, 60});
    EXPECT_TRUE(isOpen("ShowGetRubblePop"));
    // Clears the record of sent requests, so that the next check can't be met by the earlier use.
    forgetSent();
    tap("使用");
    EXPECT_EQ(last<CGUseItemReq>().pos, 5);
    runes.clear();
    // Fills the places 1 to 295, which leaves too little room for another box. The tap then closes
    // the window instead of sending a request.
    for (int i = 1; i <= 295; ++i) runes.push_back({.itemId = Fire, .pos = i, .count = 1});
    push(GCRubbleObtainNotify{runes});
    forgetSent();
    tap("使用");
    EXPECT_EQ(sent<CGUseItemReq>(), 0);
    EXPECT_FALSE(isOpen("ShowGetRubblePop"));
}

TEST_F(ItemNotices, EverythingThatWasGot) {
    constexpr ItemId Stone = 0x20030001;
    auto& bag = the<BagManager>();
    for (int count : {1, 7, 13}) {
        // Amounts run upwards from 20, so "21" belongs to the second entry and is there only when
        // count is above 1.
        for (int i = 0; i < count; ++i) bag.pushNeedtoShowItem({new ItemData(i % 2 ? Stone : Sword), 20 + i, 4});
        open("showGetPop");
        wait(1);
        shot("items_got_" + std::to_string(count));
        EXPECT_EQ(sees("21"), count > 1);
        // One tap both closes the window and empties the list; otherwise the next round would show
        // the old entries as well.
        tapAt(the<Scene>().centre());
        EXPECT_TRUE(bag.getNeedtoShowItems().empty());
        wait(.2);
        EXPECT_FALSE(isOpen("showGetPop"));
    }
    the<TreasureManager>().setBeiLv(6);
    // This entry carries a named reason in place of the plain 4 used above, and the window is
    // expected to show a line of praise.
    bag.pushNeedtoShowItem({new ItemData(Stone), 20, PLAY_CHARGE_NOTIFY_REASON::JubaoPlateReward});
    open("showGetPop");
    wait(1);
    shot("items_got_bowl");
    EXPECT_TRUE(sees("厉害了我的哥"));
}

} // namespace
} // namespace zk
