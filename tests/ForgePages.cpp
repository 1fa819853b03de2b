/*
 * Walks through the pages for gems, suits and advancing as a player would, by taps on texts and
 * points, and checks the result in the client's managers. SetUp has the server declare the pages
 * open, then show opens one of them. Several texts occur both in the list and elsewhere, so the
 * number given to tap or find decides which one is meant. Holes and places for costs have no text
 * and are tapped by coordinates.
 */
#include "events/Forge.h"
#include "loaddata/Equip.h"
#include "loaddata/Forge.h"
#include "loaddata/Shop.h"
#include "module/util/UIUtil.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

using Pages = ForgeManager;

class ForgePages : public PlayerTest {
protected:
    static constexpr ItemId Gem = 0x200C0103;
    void SetUp() override {
        startsWith({"Forge"});
        enterGame();
        // Opens the pages by the server's word, so the tests don't depend on how far the player
        // has come.
        GCUpdataFuncRsp functions;
        for (auto page : {Pages::type_intensify, Pages::type_gemmounting, Pages::type_equipSuit, Pages::type_advance})
            functions.funcState.push_back({Pages::openFunction(page), 1});
        push(functions);
    }
    void show(int page) {
        // A failed ASSERT leaves only this helper; the calling test goes on.
        ASSERT_TRUE(open(ForgeData{.openPage = page}));
        wait(.6);
    }
    const EqstreData& slot(int slot) { return the<BagManager>().getEqstreData(slot); }
};

TEST_F(ForgePages, GemsAreSetReplacedAndTakenOut) {
    server().player()->addItem(Gem, 2);
    server().player()->addItem(Gem + 1, 1);
    wait(.1);
    show(Pages::type_gemmounting);
    shot("forge-gems");
    // The point (982, 446), given as the sum of the offsets that lead to it.
    Point firstHole{640 - 54 + 166 + 230, 360 - 24 + 110};
    tapAt(firstHole);
    EXPECT_TRUE(sees("点击操作宝石"));
    shot("forge-gems-picker");
    EXPECT_TRUE(sees("镶嵌宝石"));
    tap("4级攻击宝石");
    wait(.3);
    EXPECT_EQ(slot(GameDef::WEAPON).gemMap.at(1), Gem + 1);
    EXPECT_FALSE(sees("点击操作宝石"));
    shot("forge-gems-set");
    tapAt(firstHole);
    // The same window offers to replace, not to set, now that the hole is filled.
    EXPECT_TRUE(sees("替换宝石"));
    tap("卸 下");
    wait(.3);
    EXPECT_TRUE(slot(GameDef::WEAPON).gemMap.empty());

    drag({220, 200}, {220, 600});
    wait(1);
    // The gem taken out of the weapon is used again, this time for the ring: it must go to the
    // slot chosen in the list.
    tap("赤焰戒");
    tapAt(firstHole);
    tap("4级攻击宝石");
    wait(.3);
    EXPECT_EQ(slot(GameDef::RING).gemMap.at(1), Gem + 1);
    EXPECT_TRUE(find("赤焰戒", 2)) << "in the middle, and in the list where he has found it";
}

TEST_F(ForgePages, WhoeverHasNoGemIsSentToTheShop) {
    standIn({ShopData::key});
    show(Pages::type_gemmounting);
    tapAt({640 - 54 + 166 + 230, 360 - 24 + 110});
    tap("前往商城可购买");
    EXPECT_EQ(openedWith<ShopData>().mallId, 10043);
    close(ShopData::key);
    // The page stays open, so the dot must appear without opening it anew.
    server().player()->addItem(Gem, 1);
    wait(1.5);
    EXPECT_TRUE(findNamed("hole2")->child(UIUtil::RedDotName)) << "it can be set now";
}

TEST_F(ForgePages, SlotsAreForgedForSuits) {
    show(Pages::type_equipSuit);
    shot("forge-suits");
    EXPECT_TRUE(sees("需要5阶橙色1星"));
    tap("套装锻造");
    wait(.3);
    EXPECT_EQ(slot(GameDef::WEAPON).suitType, 1);
    // The second suit comes after the first in the same slot, which is why the type goes from 1 to
    // 2.
    tap("天罡套装");
    wait(.3);
    shot("forge-suits-second");
    tap("套装锻造");
    wait(.3);
    EXPECT_EQ(slot(GameDef::WEAPON).suitType, 2);
}

TEST_F(ForgePages, WhatIsSmeltedMeanwhileIsNoLongerChosen) {
    show(Pages::type_advance);
    tap("观星镯");
    wait(.1);
    // The point (642, 492), the first of the two places for pieces to be spent.
    Point cost{640 - 54 + 166 - 220 + 110, 360 - 24 + 156};
    tapAt(cost);
    tap("观星镯", 2);
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_SELECT_PAGE, int(Pages::type_intensify));
    auto& bag = server().player()->items[GameDef::BAGTYPE_BAG];
    // Goes through a copy, as a count of 0 may take the entry out of the bag during the loop.
    for (const auto& [pos, item] : std::map(bag)) server().player()->changeItem(bag.at(pos), 0);
    wait(.1);
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_SELECT_PAGE, int(Pages::type_advance));
    wait(.1);
    // The place must be empty again and offer a choice, though a piece was chosen before the pages
    // changed.
    tapAt(cost);
    EXPECT_TRUE(sees("点击选择装备"));
}

TEST_F(ForgePages, APieceRisesAStep) {
    standIn({EquipTipsData::key});
    std::int64_t power = the<RoleManager>().getHumanData()->getPower();
    show(Pages::type_advance);
    shot("forge-advance");
    ItemId before = the<BagManager>().getEquipByPos(GameDef::SHOUZHUO)->getItemId();
    tap("观星镯");
    wait(.1);
    shot("forge-advance-selected");
    Point cost{640 - 54 + 166 - 220 + 110, 360 - 24 + 156};
    for (int i : {0, 1}) {
        // The two places lie 110 apart, at x 642 and 752.
        tapAt({cost.x + float(i) * 110, cost.y});
        ASSERT_TRUE(sees("点击选择装备"));
        tap("观星镯", 2); // the first one is the worn piece
        wait(.1);
    }
    shot("forge-advance-chosen");
    forgetSent();
    tap("进 阶");
    // Advancing spends pieces, so the request leaves only after the confirmation.
    EXPECT_EQ(sent<CGEquipAdvanceReq>(), 0) << "asked first";
    tap("确定");
    wait(.3);
    EXPECT_EQ(the<BagManager>().getEquipByPos(GameDef::SHOUZHUO)->getItemId(),
              the<Pages>().getAdvanceCfg(before)->tarEquip);
    EXPECT_GT(the<RoleManager>().getHumanData()->getPower(), power);
    shot("forge-advance-done");
}

} // namespace
} // namespace zk
