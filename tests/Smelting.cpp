/*
 * Fills the smelting page of the forge, starts it and checks what is sent, gained or refused. The
 * fixture gives the player two equal old swords and one better belt, so that the quick fill has
 * something to take and something to leave. A smelt is sent a moment after the tap, not with it,
 * and several tests act within that gap: they replace a piece or leave the window, and then expect
 * no request.
 */
#include "events/Forge.h"
#include "loaddata/Forge.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Smelting : public PlayerTest {
protected:
    static constexpr ItemId OldSword = 0x101120A0;
    void SetUp() override {
        startsWith({"Forge", "Smelt"});
        enterGame();
        push(GCUpdataFuncRsp{{{ForgeManager::openFunction(ForgeManager::type_smelt), 1}}});
        for (ItemId piece : {OldSword, OldSword, ObjType::equip(GameDef::BELT, 1, 5, 70)}) me().addItem(piece, 1);
        wait(.1);
    }
    PracticePlayer& me() { return *server().player(); }
    void show() {
        ASSERT_TRUE(open(ForgeData{.openPage = ForgeManager::type_smelt}));
        wait(.6);
    }
    std::int64_t taels() { return the<RoleManager>().getProp(RoleProp::tael); }
};

TEST_F(Smelting, OldPiecesAreSmeltedAtOnce) {
    show();
    EXPECT_TRUE(sees("3  阶"));
    tapAt({640 - 54 - 178 - 300, 360 - 24 + 226}); // puts in what is worse than what he wears
    wait(.2);
    shot("forge-smelt");
    EXPECT_TRUE(sees("+8"));
    std::int64_t before = taels();
    tap("智能熔炼");
    EXPECT_EQ(sent<CGRecycleReq>(), 0) << "a moment later";
    waitFor("熔炼成功！");
    wait(.3);
    EXPECT_EQ(last<CGRecycleReq>().itemList.size(), 2u);
    EXPECT_EQ(taels(), before + 480);
    EXPECT_EQ(the<BagManager>().getItemCount(OldSword), 0);
    EXPECT_TRUE(sees("88/200"));
}

TEST_F(Smelting, SomethingPreciousAsksBeforeItIsPutIn) {
    show();
    // This is (252, 508) on the screen, the first place of the furnace: empty, it opens the bag to
    // pick from; filled, it gives its piece back.
    Point first{640 - 54 - 178 - 186 + 30, 360 - 24 + 172};
    tapAt(first);
    wait(.5);
    shot("forge-smelt-pick");
    ASSERT_TRUE(sees("青霜剑"));
    Node* belt = find("带");
    ASSERT_TRUE(belt);
    // The touch goes 50 beside the middle of the caption along y, onto the cell that belongs to
    // it.
    Point cell = belt->toScreen({belt->width() / 2, belt->height() / 2 + 50});
    tapAt(cell);
    EXPECT_TRUE(sees("这是适合您职业的高品质装备"));
    // Refusing the question leaves the belt unchosen, so 放入 finds nothing to put in.
    tap("取消");
    tap("放入");
    EXPECT_TRUE(sees("请先选择要放入的物品"));
    tapAt(cell);
    tap("放入"); // the question
    tap("放入"); // the window
    wait(.2);
    shot("forge-smelt-precious");
    EXPECT_TRUE(sees("+40"));
    tapAt(first); // out again
    wait(.1);
    tap("智能熔炼");
    EXPECT_TRUE(sees("请先选择要放入的物品"));
}

TEST_F(Smelting, TheChoiceEndsWithThePage) {
    // The choice is tested by turning to another page and back, and that page needs its function
    // open too.
    push(GCUpdataFuncRsp{{{ForgeManager::openFunction(ForgeManager::type_intensify), 1}}});
    show();
    tapAt({640 - 54 - 178 - 186 + 30, 360 - 24 + 172});
    wait(.5);
    ASSERT_TRUE(sees("青霜剑"));
    for (int page : {int(ForgeManager::type_intensify), int(ForgeManager::type_smelt)})
        the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_SELECT_PAGE, page), wait(.3);
    EXPECT_TRUE(sees("熔炼获得"));
    EXPECT_FALSE(sees("青霜剑"));
}

TEST_F(Smelting, WhatComesIntoThePlaceOfAThingIsNotSmelted) {
    show();
    std::vector<ItemRecord> swords;
    for (const auto& [pos, item] : me().items[GameDef::BAGTYPE_BAG])
        if (item.itemId == OldSword) swords.push_back(item);
    // The position stays and the serial changes, so another piece now lies where the chosen one
    // was. The records are copies, so the server's own bag keeps its old serials.
    auto takesItsPlace = [this](ItemRecord& sword) {
        sword.sId = server().newSerial();
        push(GCItemChangeNotify{{sword}, 0});
    };
    tapAt({640 - 54 - 178 - 300, 360 - 24 + 226});
    wait(.2);
    EXPECT_TRUE(sees("+8"));
    // One sword of two is lost before the tap, and the gain falls from +8 to +4. The other goes
    // after the tap, while the smelt still waits, and the request must then be dropped.
    takesItsPlace(swords[0]);
    EXPECT_TRUE(sees("+4"));
    tap("智能熔炼");
    takesItsPlace(swords[1]);
    wait(1);
    EXPECT_EQ(sent<CGRecycleReq>(), 0);
    EXPECT_FALSE(sees("熔炼成功！"));
}

TEST_F(Smelting, WhoLeavesAtOnceKeepsHisThings) {
    show();
    tapAt({640 - 54 - 178 - 300, 360 - 24 + 226});
    tap("智能熔炼");
    close("Forge");
    wait(1);
    EXPECT_EQ(sent<CGRecycleReq>(), 0);
}

} // namespace
} // namespace zk
