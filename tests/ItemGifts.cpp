/*
 * Plays through what happens when things are used from the bag: gifts to choose from, chests with
 * keys, cards, recharge vouchers, boxes paid for in gold, and a change of name. Each case starts
 * from the same prepared player, uses an item through the client's own code, then compares what
 * the client shows and holds with what the practice server was sent or keeps. Answers take time to
 * arrive, so a check made before the wait that precedes it could still see the old state.
 */
#include "core/Tables.h"
#include "loaddata/Bag.h"
#include "module/manager/ItemUse.h"
#include "module/modules/BagModule/NameChangeModule.h"
#include "module/util/GameUtil.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Recharge.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/ItemUse.h"

namespace zk {
namespace {

constexpr ItemId Gift = 0x20E08001, Box = 0x20E08002, Voucher = 0x20020001, BetterFlyCrown = 0x142065A0;

class ItemGifts : public PlayerTest {
protected:
    ItemGifts() {
        startsWith({"ItemGifts"});
        enterGame();
    }
    // Looks the place up by id in the client's bag, so the item must have arrived there. After an
    // addItem on the server a short wait has to come first.
    void use(ItemId itemId, int count = 1) {
        GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(itemId), count);
        wait(.5);
    }
    int held(ItemId itemId) const { return the<BagManager>().getItemCount(itemId); }
};

TEST_F(ItemGifts, PlayerChoosesWhatIsInAGift) {
    use(Gift);
    EXPECT_TRUE(sees("流云剑"));
    shot("gift-select");
    tap("升级");
    tap("确定");
    wait(.3);
    EXPECT_TRUE(sees("天罡剑"));
    EXPECT_FALSE(sees("升级，"));
    Node* crown = find("天罡冠");
    ASSERT_TRUE(crown);
    // Half the width and height give the middle of the name; the spot to tap lies 30 above it.
    tapAt(crown->toScreen({crown->width() / 2, crown->height() / 2}) - Point{0, 30}); // its box
    frame();
    shot("gift-select-better");
    // Without an answer the first request stays pending, so the second tap must not send another.
    // Once the wait below has run out, the next tap goes through and is answered.
    server().silent = true;
    for (int taps = 0; taps < 2; ++taps) tap("确定");
    EXPECT_EQ(sent<CGOpenGiftSelectReq>(), 1);
    server().silent = false;
    wait(5); // as long as an answer is waited for
    tap("确定");
    wait(.3);
    EXPECT_FALSE(isOpen("SelectableGift"));
    EXPECT_EQ(held(BetterFlyCrown), 1);
    EXPECT_EQ(held(Gift), 0);
}

// "使用" stands below all that lies in the bag.
TEST_F(ItemGifts, WhateverIsInTheBagIsUsedOrLeadsToItsPlace) {
    constexpr ItemId BoundGold = 0x20000001, KeyOfAChest = 0x20040003;
    PracticePlayer& player = *server().player();
    player.setProp(RoleProp::cellNum, 400);
    player.setProp(RoleProp::vipLevel, 0);
    player.addItem(KeyOfAChest, 1);
    std::vector<std::string> refused;
    for (const auto& [key, cfg] : require<ItemConfig>()) {
        auto id = ItemId(key.number);
        // A top hex digit of 1 marks what is worn: 0x142065A0 >> 28 is 1. Bound gold gives 2 and
        // lies below 0xA0000000, so it has to be named by itself.
        bool isMoney = id >= 0xA0000000 || id == BoundGold, isWorn = id >> 28 == 1;
        // An entry may stand for one id or for a whole family with the low 16 bits cleared:
        // 0x20040003 is also found under 0x20040000.
        bool isKnown = require<ItemUseConfig>().find(id) || require<ItemUseConfig>().find(id & 0xFFFF0000) ||
                       require<GiftSelectConfig>().find(id) || PracticeItemKind::of(id);
        // What is left over is what none of these sources lists; those items are added and used
        // one by one.
        if (isMoney || isWorn || isKnown || id == GameDef::NAME_CHANGE_ROLE || id == GameDef::NAME_CHANGE_GANG)
            continue;
        ItemRecord* item = player.addItem(id, 1);
        ASSERT_TRUE(item);
        int before = player.itemCount(id); // boxes hold others of them
        the<BagManager>().useItem(item->pos);
        frame();
        // The count was taken after adding, so it has to fall, however many of them were there
        // before.
        if (player.itemCount(id) >= before) refused.push_back(cfg.name);
    }
    // Comparing lists instead of a flag makes a failure print the names of the refused items.
    EXPECT_EQ(refused, std::vector<std::string>());
}

TEST_F(ItemGifts, BoxesHoldSomethingAndCardsAreGood) {
    constexpr ItemId Chest = 0x20040002, Key = 0x20040003, Present = 0x20070001, Card = 0x20090101, Stone = 0x20030001;
    PracticePlayer& player = *server().player();
    player.setProp(RoleProp::vipLevel, 0);
    for (ItemId item : {Chest, Present, Card}) player.addItem(item, 1);
    wait(.1);
    use(Present);
    EXPECT_EQ(held(Stone), 10);
    use(Card);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::vipLevel), 4);
    use(Chest);
    EXPECT_EQ(held(Chest), 1) << "he has no key";
    player.addItem(Key, 1);
    wait(.1);
    // Using the key by itself only tells what it is for. Key and chest are spent together, when
    // the chest is used.
    use(Key);
    wait(1.5);
    EXPECT_TRUE(sees("用来打开白银宝箱"));
    use(Chest);
    EXPECT_EQ(held(Chest) + held(Key), 0);
}

TEST_F(ItemGifts, VouchersPayForARecharge) {
    std::int64_t gold = GameUtil::getGoldCount(), recharged = the<RoleManager>().getProp(RoleProp::vipExp);
    use(Voucher);
    shot("vouchers");
    tap("98元"); // more than he has
    EXPECT_TRUE(isOpen("PropGoldRichargeTips"));
    tap("30元");
    wait(.3);
    EXPECT_EQ(held(Voucher), 10);
    // 30 yuan bring 300 gold and 60 more, hence 360, while vipExp rises by the 300 alone.
    EXPECT_EQ(GameUtil::getGoldCount(), gold + 360) << "with the gold on top";
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::vipExp), recharged + 300);
    EXPECT_EQ(server().player()->data<GCGetFirstAwardDataRsp>().firstAwardFlag[1].state, FirstRechargeState::kEnable);
    // The 10 left over and these 88 make up the 98 that are needed. Gold then rises by 980, ten
    // for each yuan and nothing on top.
    server().player()->addItem(Voucher, 88);
    wait(.1);
    use(Voucher);
    tap("98元"); // is no recharge of its own
    wait(.3);
    EXPECT_EQ(GameUtil::getGoldCount(), gold + 360 + 980);
}

TEST_F(ItemGifts, BoxesOpenAsFarAsTheGoldGoes) {
    server().player()->setProp(RoleProp::gold, 70);
    wait(.2);
    use(Box, 5);
    EXPECT_TRUE(sees("100"));
    shot("paid-box");
    tap("领取奖励");
    wait(.3);
    // Five were asked for, but after 60 of the 70 gold is spent the remaining 10 pay for no
    // further box. The second try shows the same: it is refused and costs nothing.
    EXPECT_EQ(held(Box), 3);
    EXPECT_EQ(GameUtil::getGoldCount(), 10);
    use(Box, 3);
    tap("领取奖励");
    wait(.2);
    EXPECT_TRUE(sees("元宝不足"));
    EXPECT_EQ(held(Box), 3);
}

TEST_F(ItemGifts, RoleGetsANewName) {
    // A Chinese character counts as two and a Latin letter as one, up to ten. "a" and four
    // characters make 9; a fifth would make 11, so it is cut off whole.
    for (auto [typed, kept] : std::map<std::string, std::string>{
             {"一二三四五六", "一二三四五"}, {"abcdefghijk", "abcdefghij"}, {"a一二三四五", "a一二三四"}, {"", ""}})
        EXPECT_EQ(NameChangeModule::accepted(typed), kept) << typed;
    use(GameDef::NAME_CHANGE_ROLE);
    // Nothing has been typed yet, so this tap must not send a request.
    tap("确定改名");
    EXPECT_EQ(sent<CGChangeNameReq>(), 0);
    tap("请输入新的角色名字");
    type("云中客二");
    tap("角色改名");
    shot("rename");
    server().silent = true;
    for (int taps = 0; taps < 2; ++taps) tap("确定改名");
    EXPECT_EQ(sent<CGChangeNameReq>(), 1) << "a second tap pays nothing";
    server().silent = false;
    wait(5);
    tap("确定改名");
    wait(.3);
    EXPECT_FALSE(isOpen("NameChange"));
    EXPECT_EQ(the<RoleManager>().getHumanData()->getRoleName(), "云中客二");
    EXPECT_EQ(held(GameDef::NAME_CHANGE_ROLE), 0);
}

TEST_F(ItemGifts, HeroStandsUnderHisNewName) {
    enterMainScreen();
    push(GCPlayerDataUpdata{.baseAttrString = {{RoleProp::roleName, "云中客二"}}});
    frame();
    EXPECT_TRUE(sees("云中客二"));
}

} // namespace
} // namespace zk
