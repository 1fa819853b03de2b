/*
 * Moves things between the bag and the store, opens more places and sells in bulk, by taps on the
 * windows or by events sent past them. A move goes from the client to the practice server, and
 * BagManager changes with the answer, so the tests wait before they count. Several of them delay,
 * cut off or replace that answer to check that the client matches it with the right move. Counts
 * are compared with values read earlier in the same test, not with fixed totals.
 */
#include "events/Bag.h"
#include "loaddata/Bag.h"
#include "loaddata/Role.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Key = 0x20020062;

class Warehouse : public PlayerTest {
protected:
    // The starting state is chosen before the game is entered, and the bag page stands open when a
    // test body begins.
    Warehouse() {
        startsWith({"Bag", "Forge"});
        open("NetState");
        enterGame();
        open(RoleData{.openPage = GameDef::ROLE_PAGE_BAG});
        wait(.6);
    }
    // Places in the store, whose cells stand left of the bag's.
    Point cell(int pos) const {
        // Positions count from 1, six to a row and five rows to a page. Position 8 gives column 1
        // and row 1, so the offset is (-426, 98); position 31 falls on the first cell again, so
        // this doesn't turn pages.
        return the<Scene>().centre() + Point{float((pos - 1) % 6) * 84 - 510, 182 - float((pos - 1) / 6 % 5) * 84};
    }
    // The bag has five to a row: position 6 begins the second row at (62, 98).
    Point bagCell(int pos) const {
        return the<Scene>().centre() + Point{float((pos - 1) % 5) * 84 + 62, 182 - float((pos - 1) / 5 % 5) * 84};
    }
    // Two taps without a wait between them count as a double tap, which moves the thing to the
    // other side.
    void twice(Point at) {
        tapAt(at);
        tapAt(at);
        wait(.4);
    }
    std::size_t stored() const { return the<BagManager>().getDepotItems().size(); }
    // Needs no open store window and no cell on the screen, so moves can follow each other without
    // any time passing.
    static void move(DepotMove way, int pos = 1) {
        the<EventManager>().dispatchEvent(EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES, MoveItemsEvent{way, {pos}});
    }
    // The key fills the emptied first place, so that a later move from position 1 finds something.
    // A failed ASSERT leaves just this helper, not the test that called it.
    void storeTheFirst() { // and something else comes into its place
        move(DepotMove::Store);
        wait(.4);
        ASSERT_EQ(stored(), 1u);
        server().player()->addItem(Key, 1);
        wait(.1);
    }
};

TEST_F(Warehouse, ThingsMoveBetweenBagAndStore) {
    std::size_t before = the<BagManager>().getBagItems().size(), kept = stored();
    tap("仓库");
    wait(.6);
    twice(bagCell(2));
    EXPECT_EQ(stored(), kept + 1);
    EXPECT_EQ(the<BagManager>().getBagItems().size(), before - 1);
    tap("批量存入");
    // Position 2 was emptied above, so these are other places; one thing and then three make kept
    // + 4.
    for (int pos : {3, 4, 6}) tapAt(bagCell(pos));
    tap("确认存入");
    wait(.4);
    EXPECT_EQ(stored(), kept + 4);
    shot("warehouse");
    twice(cell(1));
    EXPECT_EQ(stored(), kept + 3);

    tap("批量取出");
    // Nothing is chosen yet: the client gives a hint and stays in batch mode, so the same button
    // works again below.
    tap("确认取出");
    EXPECT_TRUE(sees("请点击要取出的物品"));
    tapAt(cell(2));
    tapAt(cell(3));
    frame();
    shot("warehouse-batch");
    tap("确认取出");
    wait(.4);
    EXPECT_EQ(stored(), kept + 1);
    EXPECT_FALSE(sees("确认取出"));
    tap("返回背包");
    wait(.2);
    EXPECT_FALSE(isOpen("Warehouse"));
    tap("仓库");
    wait(.2);
    close("Role");
    EXPECT_FALSE(isOpen("Warehouse")) << "it goes with the bag";
}

TEST_F(Warehouse, AFullStoreTellsThatItIsTheStore) {
    // The store gets exactly as many places as it has things, which leaves no room for one more.
    server().player()->setProp(RoleProp::depotCellNum, int(stored()));
    tap("仓库");
    wait(.6);
    twice(bagCell(2));
    EXPECT_TRUE(sees("仓库已满"));
}

TEST_F(Warehouse, MovesAreAnsweredInTheirTurn) {
    tap("仓库");
    twice(bagCell(2));
    twice(bagCell(3));
    std::size_t kept = stored(), held = the<BagManager>().getBagItems().size();
    // Both moves are under way at once and no window is left to receive the answers. One thing
    // goes in and one comes out, so the counts stay equal; the check of position 2 shows that the
    // right place was emptied.
    move(DepotMove::Store, 5);
    move(DepotMove::TakeOut, 1);
    close("Role"); // before the server has answered
    wait(.2);
    EXPECT_EQ(stored(), kept);
    EXPECT_EQ(the<BagManager>().getBagItems().size(), held);
    EXPECT_TRUE(the<BagManager>().getEquipData(GameDef::BAGTYPE_DEPOT, 2));
}

TEST_F(Warehouse, WhatWasLostWithTheConnectionIsAskedAgain) {
    storeTheFirst();
    // The answer takes 2 seconds and the line is cut after .2, so the move is sent but its result
    // never arrives.
    server().delay = 2;
    std::size_t held = the<BagManager>().getBagItems().size();
    move(DepotMove::Store);
    wait(.2);
    cut(); // before the answer
    server().delay = 0;
    wait(5);
    EXPECT_EQ(stored(), 2u);
    EXPECT_EQ(the<BagManager>().getBagItems().size(), held - 1);
    server().player()->addItem(Key, 1);
    move(DepotMove::TakeOut);
    wait(.4);
    EXPECT_EQ(stored(), 1u) << "the answer is not taken for that of the first move";
    // The lost move left held - 1; the new key and the thing taken out add one each.
    EXPECT_EQ(the<BagManager>().getBagItems().size(), held + 1);
}

TEST_F(Warehouse, ARefusalMayBeTheOnlyAnswer) {
    storeTheFirst();
    // Keeps the server's own answers away for the whole test, so the two pushed messages are what
    // the client gets.
    server().delay = 100;
    move(DepotMove::Store);
    // The error must settle the first move. Otherwise the next answer would be taken for the store
    // move, and position 1 of the bag would be emptied instead of the store.
    push(GCError{1});
    move(DepotMove::TakeOut);
    push(GCMoveItemDepotRsp{{1}});
    EXPECT_EQ(stored(), 0u);
    EXPECT_TRUE(the<BagManager>().getBagDataByPos(1)) << "what was refused is still there";
}

TEST_F(Warehouse, MorePlacesOpenForKeysAndBoundGold) {
    int open = int(the<RoleManager>().getProp(RoleProp::depotCellNum));
    server().player()->addItem(Key, 4);
    wait(.2);
    // The local variable named open hides the fixture's method, hence the qualified call.
    PlayerTest::open(AddCellData{.type = 2, .num = 6});
    wait(.1);
    EXPECT_TRUE(sees("4/6"));
    shot("add-cell");
    tap("立即开启");
    // Four keys of six are there; the two that are missing cost 40 bound gold, 20 each.
    EXPECT_TRUE(sees("40"));
    tap("取 消");
    EXPECT_TRUE(sees("4/6"));
    tap("立即开启");
    // Read after the cancelled attempt, so the difference below belongs to the confirmed one
    // alone.
    std::int64_t bound = the<RoleManager>().getProp(RoleProp::bindGold);
    tap("确 定");
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::depotCellNum), open + 6);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::bindGold), bound - 40);
    EXPECT_EQ(the<BagManager>().getItemCount(Key), 0);
}

TEST_F(Warehouse, SellsAllButWhatThePlayerKeeps) {
    auto sales = the<BagManager>().getBagOnkeyRecycleMap();
    // One entry is kept back, so a second is needed for anything to be sold.
    ASSERT_GE(sales.size(), 2u);
    tap("一键出售");
    wait(.8);
    shot("one-key-sale");
    tapAt(the<Scene>().centre() + Point{-306, 130}); // the first stays
    tap("确认出售");
    wait(.2);
    EXPECT_EQ(last<CGRecycleReq>().itemList.size(), sales.size() - 1);
    // The map's keys are bag positions, and its first entry is the one shown first and tapped
    // away.
    EXPECT_TRUE(the<BagManager>().getBagDataByPos(sales.begin()->first));
}

} // namespace
} // namespace zk
