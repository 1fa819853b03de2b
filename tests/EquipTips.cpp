/*
 * Shows pieces of equipment in their tips and checks the texts, the buttons offered and the
 * requests that these send. Most pieces are built as records, pushed as a server's message and
 * fetched from the bag, so the tests work on what the client holds; items made from an id alone
 * serve as previews. Then show takes the way of a click, while showPop opens one window directly.
 * Where a button leads to another module, the data it is opened with is checked.
 */
#include "loaddata/Bag.h"
#include "loaddata/Chat.h"
#include "loaddata/Forge.h"
#include "module/modules/BagModule/EquipAttrs.h"
#include "module/modules/BagModule/EquipTipsText.h"
#include "module/util/ItemTips.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "protocol/GameDef.h"
#include "protocol/Growth.h"
#include "protocol/Love.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "support/PlayerTest.h"

#include <limits>

namespace zk {
namespace {

constexpr ItemId Sword = 0x10115460, SmallSword = 0x101120A0, FlySword = 0x141065A0;

class EquipTips : public PlayerTest {
protected:
    EquipTips() { enterGame(); }

    // The record is a copy, so the caller's keeps its old count and sId. Giving another piece with
    // the same bag and pos puts it where the first one was.
    Ref<ItemData> give(ItemRecord record) {
        record.count = 1;
        record.sId = ++_lastId;
        push(GCItemChangeNotify{{record}, 0});
        return the<BagManager>().getEquipData(record.bagType, record.pos);
    }
    Ref<ItemData> wear(ItemRecord record) {
        record.bagType = GameDef::BAGTYPE_EQUIP;
        record.pos = BagManager::getEquipPos(record.itemId);
        return give(record);
    }
    void show(const Ref<ItemData>& item) {
        GameUtil::clickItemDataHandler(item);
        wait(.8);
    }
    void showPop(const Ref<ItemData>& item) {
        open(EquipTipsPopData{.itemData = item, .mode = item->getBagType()});
        wait(.8);
    }

private:
    ItemSId _lastId = 500;
};

// The place is always 3 in the bag, so two of these given one after the other meet there unless
// pos is changed.
ItemRecord made(ItemId id, int value, int level = 0) {
    return {.itemId = id,
            .bagType = GameDef::BAGTYPE_BAG,
            .pos = 3,
            .bind = 1,
            .level = level,
            .baseAttrList = {{.key = RoleProp::attack, .value = value}}};
}

TEST_F(EquipTips, ComparesWithTheWornPieceAndPutsItOn) {
    wear(made(SmallSword, 100, 3));
    showPop(give(made(Sword, 900, 7)));
    EXPECT_TRUE(sees("+7") && sees("+3"));
    EXPECT_TRUE(sees("人物穿戴"));
    EXPECT_TRUE(sees("要求:人物70级") && sees("要求:人物10级"));
    EXPECT_FALSE(sees("卸下"));
    shot("equip-tips");
    tap("穿戴");
    EXPECT_FALSE(isOpen("EquipTipsPop"));
    // The window closes at once, but the request follows only within the next half second.
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    wait(.5);
    EXPECT_EQ(last<CGDressEquipReq>().pos, 3);
}

TEST_F(EquipTips, PutsOnNothingElseThatLiesThereNow) {
    showPop(give(made(Sword, 900)));
    // The second piece takes place 3 while the tips still show the first. The request names a
    // place and no piece, so sending it now would put on the wrong one.
    give(made(SmallSword, 100));
    tap("穿戴");
    wait(.5);
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
}

TEST_F(EquipTips, WornPieceGoesToTheForge) {
    standIn({"Forge"});
    showPop(wear(made(Sword, 900)));
    shot("equip-tips-worn");
    tap("锻造");
    wait(.1);
    EXPECT_EQ(openedWith<ForgeData>().openPage, ForgeManager::type_intensify);
    EXPECT_EQ(openedWith<ForgeData>().bagPos, GameDef::WEAPON);
    close("Forge");
    showPop(give({.itemId = FlySword, .bagType = GameDef::BAGTYPE_Fly_EQUIP, .pos = 65}));
    tap("锻造");
    wait(.1);
    EXPECT_EQ(openedWith<ForgeData>().openPage, ForgeManager::type_wash) << "the others don't know flying pieces";
    EXPECT_EQ(openedWith<ForgeData>().bagType, GameDef::BAGTYPE_Fly_EQUIP);
}

TEST_F(EquipTips, PreviewOfAFlyingPieceTellsWhatItCanRoll) {
    // Made from an id alone, the item has no rolled values, so question marks stand in their
    // place.
    show(new ItemData(FlySword));
    EXPECT_TRUE(sees("天罡剑"));
    EXPECT_TRUE(sees("+????"));
    EXPECT_TRUE(sees("(阶数不足)"));
    shot("equip-tips-flying");
    tap("获取途径");
    wait(.1);
    EXPECT_TRUE(sees("飞升BOSS"));
    shot("equip-tips-source");
    tapAt({10, 10});
    wait(.4);
    EXPECT_FALSE(isOpen("EquipTipsPop"));
}

TEST_F(EquipTips, AnOwnFlyingPieceTellsWhatItsKindGives) {
    // The record has no attributes, so the 1050 can't come from it.
    show(give({.itemId = FlySword, .bagType = GameDef::BAGTYPE_BAG, .pos = 3}));
    EXPECT_TRUE(sees("+1050"));
}

TEST_F(EquipTips, WrongNumbersOfAServerShowAsSomething) {
    constexpr int Least = std::numeric_limits<int>::min(), Most = std::numeric_limits<int>::max();
    for (int wrong : {Least, Most}) {
        for (ItemId id : {Sword, FlySword, ItemId(0x10D06010), ItemId(0x10C04011)}) {
            ItemRecord record = made(id, 0, wrong);
            record.equipLevel = wrong, record.vanishTime = wrong, record.pos = 7;
            // Shifted by 20 bits the value is far beyond an int, at about 2 to the 51st, but still
            // fits 64 bits.
            record.baseAttrList = {{.key = RoleProp::attack, .value = std::int64_t(wrong) << 20}};
            record.extraAttrList.assign(2000, {.key = wrong, .value = wrong, .quality = Most, .level = wrong});
            record.levelAttrList = record.fairyAttrList = record.extraAttrList;
            record.burnishMap = {{1, wrong}, {wrong, wrong}};
            record.gemIdMap = {{wrong, 5}};
            Ref<ItemData> item = give(record);
            // Nothing is expected of the texts: the test is that the windows open and close with
            // such numbers at all.
            showPop(item);
            close("EquipTipsPop");
            show(item);
            // Which window the click opens depends on the item, so each candidate is closed.
            close("RingTips");
            close("EquipTips");
            close("EquipTipsPop");
        }
    }
}

// Each five levels fill the five stars with the next picture.
TEST_F(EquipTips, StarsTellHowFarAPieceIsIntensified) {
    std::map<std::string_view, char> letters{{"image/zhujiemian_xingxingb.png", '-'},
                                             {"image/zuoqi_xingxinglv.png", 'g'},
                                             {"image/zhujiemian_xingxinga.png", 'y'},
                                             {"image/zuoqi_xingxingzi.png", 'p'}};
    // Level 6 is one full row and one more: the first star has the second picture, the other four
    // still the first. Level 16 begins with g again after the full row of p.
    for (auto [level, stars] : std::map<int, std::string>{
             {0, "-----"}, {3, "ggg--"}, {5, "ggggg"}, {6, "ygggg"}, {15, "ppppp"}, {16, "gpppp"}, {30, "ppppg"}}) {
        std::string shown;
        // A picture that isn't in letters is added with a zero character, which makes the
        // comparison fail.
        for (int star = 1; star <= 5; ++star) shown += letters[starOfLevel(star, level)];
        EXPECT_EQ(shown, stars) << level;
    }
}

TEST_F(EquipTips, WhatIsMadeOfAPieceGoesToAnother) {
    Ref<ItemData> receives = wear(made(Sword, 900, 2));
    ItemRecord gives = made(Sword, 100, 12);
    gives.burnishMap = {{1, 9}};
    gives.pos = 5;
    open(EquipInheritData{.sorceData = receives});
    wait(.6);
    tap("确认转移");
    EXPECT_EQ(sent<CGTransEquipIntensifyReq>(), 0) << "nothing to take it from";
    standIn({"ShowItem"});
    Ref<ItemData> other = give(gives);
    tap("放入");
    ASSERT_EQ(openedWith<ShowItemData>().itemDataList[1].size(), 1u);
    // Does what a choice in the ShowItem window would do: it hands the piece back through the
    // callback.
    openedWith<ShowItemData>().callBack(other);
    close("ShowItem");
    wait(.8);
    EXPECT_TRUE(sees("+12"));
    shot("equip-inherit");
    int most = the<ForgeManager>().getEquipRefineMax(*receives);
    // The 9 of the giving piece is cut to what the receiving one can bear.
    EXPECT_TRUE(sees("精炼度" + std::to_string(std::min(9, most))));
    tap("确认转移");
    tap("确定");
    EXPECT_EQ(last<CGTransEquipIntensifyReq>().pos, 5);
    EXPECT_EQ(last<CGTransEquipIntensifyReq>().dstPos, GameDef::WEAPON);
    EXPECT_FALSE(isOpen("EquipInherit"));
}

// Ordinary pieces have tips of their own, with their scores.
TEST_F(EquipTips, OrdinaryPieceStandsBesideTheWornOne) {
    constexpr ItemId OthersStaff = 0x10125460;
    constexpr std::string_view Actions[] = {"穿上", "存入", "出售", "强化", "镶嵌", "取出", "续费"};
    standIn({"Warehouse", "Forge"});
    ItemRecord worn = made(SmallSword, 100);
    worn.extraAttrList = {{.key = RoleProp::attack, .value = 30, .quality = 2}};
    auto offers = [&](std::vector<std::string_view> expected) {
        std::vector<std::string> seen = texts();
        // Counts instead of only looking, so a missing button, a doubled one and one too many all
        // fail.
        for (std::string_view action : Actions)
            EXPECT_EQ(std::count(seen.begin(), seen.end(), action),
                      std::count(expected.begin(), expected.end(), action))
                << action;
    };
    Ref<ItemData> own = wear(worn), other = give(made(Sword, 900));
    show(other);
    EXPECT_TRUE(sees("穿戴中"));
    offers({"穿上", "出售"});
    shot("equip-tip-panel");
    tap("出售");
    wait(.1);
    EXPECT_TRUE(sees("可获得"));
    tap("取消");
    tap("穿上");
    EXPECT_EQ(last<CGDressEquipReq>().pos, 3);
    EXPECT_FALSE(isOpen("EquipTips"));
    // Forgets the request for the sword, or the count of 0 below couldn't hold.
    forgetSent();
    // The staff takes place 3 from the sword, which lives on through other and is shown again
    // below.
    show(give(made(OthersStaff, 900)));
    tap("穿上");
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    EXPECT_TRUE(sees("职业"));

    open("Warehouse");
    // With the warehouse open, the button to store stands where the one to sell was.
    show(other);
    offers({"穿上", "存入"});
    close("EquipTips");
    close("Warehouse");
    show(own);
    offers({"强化", "镶嵌"});
    shot("equip-tip-worn");
    tap("镶嵌");
    EXPECT_EQ(openedWith<ForgeData>().openPage, ForgeManager::type_gemmounting);
    show(new ItemData(Sword));
    offers({});
    EXPECT_TRUE(sees("随机生成极品属性")) << "what such a piece can get";
    close("EquipTips");
    Ref<ItemData> prize = new ItemData(Sword);
    // With a number set, the text names how many attributes come; without it, as above, it speaks
    // of them in general.
    prize->growthCount = 2;
    show(prize);
    EXPECT_TRUE(sees("随机生成2条极品属性"));
    shot("equip-tip-prize");
    close("EquipTips");
}

TEST_F(EquipTips, WhatAMountWearsAsksForItsStep) {
    constexpr ItemId Saddle = 0x16405320;
    // Level 12 isn't yet the fifth step that the saddle asks for, hence the note behind the
    // requirement.
    push(GCGrowthSystemRsp{{{.type = 1, .level = 12}}});
    show(give({.itemId = Saddle, .bagType = GameDef::BAGTYPE_BAG, .pos = 3}));
    EXPECT_TRUE(sees("五阶马鞍(5阶)"));
    EXPECT_TRUE(sees("坐骑5阶(阶数不足)"));
    EXPECT_TRUE(sees("750"));
    shot("saddle-tips");
    ItemData sword(ItemRecord{.itemId = FlySword, .extraAttrList = {{RoleProp::attack, 30, 1, 5}}});
    EXPECT_TRUE(the<ForgeManager>().getFlyEquipBaseAttrList(sword, true).empty()) << "which also wakes attributes";
}

TEST_F(EquipTips, RunesAndRingsHaveTheirOwn) {
    Ref<ItemData> rune = new ItemData(0x20500101);
    rune->setLevel(9); // past its last level
    show(rune);
    EXPECT_TRUE(sees("烈火") && sees("680"));
    shot("rune-tips");
    tapAt({10, 10});
    EXPECT_FALSE(isOpen("RubbleTipsPop"));

    standIn({"Love"});
    ItemRecord ring = made(0x10D06010, 300);
    ring.equipLevel = 4;
    show(give(ring));
    EXPECT_TRUE(sees("永恒之戒"));
    EXPECT_TRUE(sees("情侣技能"));
    EXPECT_TRUE(sees("+2400")) << "what its buff adds";
    shot("ring-tips");
    tap("使用");
    EXPECT_TRUE(isOpen("Love"));
    EXPECT_FALSE(isOpen("RingTips"));
    // For the worn ring the experience comes from this message and not from the item's record.
    push(GCGetWeddingRingDataNotify{.ringExp = 4321});
    show(wear(ring));
    EXPECT_TRUE(sees("4321")) << "the worn one goes on growing";
    close("RingTips");
    // wear has changed only its own copy, so the bag is set here again. Though marked as worn,
    // somebody else's ring must show the 55 of its record and not the 4321 of the player's own.
    ring.bagType = GameDef::BAGTYPE_EQUIP, ring.exp = 55;
    GameUtil::clickItemDataHandler(new ItemData(ring), {.hideBtn = true});
    EXPECT_TRUE(sees("55/")) << "that of somebody who shows it in the chat";
}

TEST_F(EquipTips, NewPiecesFlyToTheirSlots) {
    int closed = 0;
    struct Owner : Object {};
    Ref<Owner> owner = new Owner;
    // After 1.7 seconds the window must still be open, and after 3.7 it must have closed by itself
    // and run the callback once.
    open(EquipGetActionData{.equipActionData = {{GameDef::WEAPON, Sword}, {GameDef::SHOE, 0x10A15460}},
                            .closeCallBack = {owner.get(), [&] { ++closed; }}});
    wait(.9);
    shot("equip-get");
    wait(.8);
    EXPECT_TRUE(isOpen("EquipGetAction"));
    shot("equip-got");
    wait(2);
    EXPECT_FALSE(isOpen("EquipGetAction"));
    EXPECT_EQ(closed, 1);
}

} // namespace
} // namespace zk
