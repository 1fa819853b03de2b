/*
 * Plays the bag page of the role window by taps and drags, and compares what the screen shows with
 * the messages that are pushed and with what the practice server holds. The fixture enters the
 * game and opens the page before a test starts. Its helpers walk the scene tree: one gathers the
 * cells, others look inside a cell for the shade or for a movie. Places count from 1 and run on
 * over pages of 25, and the expected numbers rest on that.
 */
#include "events/Bag.h"

#include "core/RedPointManager.h"
#include "engine/Movie.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/Role.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/CDEffectManager.h"
#include "module/manager/ItemUse.h"
#include "practice/PracticeServer.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001;

class Bag : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Bag"});
        enterGame();
        open(RoleData{.openPage = GameDef::ROLE_PAGE_BAG});
        wait(.6);
    }
    // A page has 5 columns and 5 rows, 84 apart. The row wraps at 5, so a place of a later page
    // gives the point that it has while its own page is shown. Place 7 is in the second column and
    // row, {146, 98} from the centre; so is place 32.
    Point cell(int pos) {
        return the<Scene>().centre() + Point{float((pos - 1) % 5) * 84 + 62, 182 - float((pos - 1) / 5 % 5) * 84};
    }

    // The cells of the bag, which leave taps to their page.
    static std::vector<ItemCell*> cells(Node* in = the<Scene>().root()) {
        std::vector<ItemCell*> found;
        auto* cell = dynamic_cast<ItemCell*>(in);
        if (cell && !cell->touchable()) found.push_back(cell);
        for (const Ref<Node>& child : in->children())
            for (ItemCell* inside : cells(child.get())) found.push_back(inside);
        return found;
    }
    // How many cells have been redrawn since the last call: that takes away the shade that this one leaves.
    static int redrawn() {
        // The shade serves as a marker: a redraw takes it away, so a cell without it is new or has
        // been redrawn. The first call in a test only sets the markers, and its result is of no
        // use.
        int count = 0;
        for (ItemCell* cell : cells()) {
            count += !hasShade(cell);
            cell->setRedShader(true);
        }
        return count;
    }
    static bool hasShade(Node* in) {
        auto* picture = dynamic_cast<Sprite9*>(in);
        return (picture && picture->pictureName() == "#common2plist/bangpai_hongzhezhao.png") ||
               std::ranges::any_of(in->children(), [](const auto& child) { return hasShade(child.get()); });
    }
    static bool hasMovie(Node* in) {
        return dynamic_cast<Movie*>(in) ||
               std::ranges::any_of(in->children(), [](const auto& child) { return hasMovie(child.get()); });
    }
    static ItemRecord stones(int pos, int count) {
        return {.itemId = Stone, .sId = 1000 + pos, .bagType = GameDef::BAGTYPE_BAG, .pos = pos, .count = count};
    }
};

// A full bag of 400 places makes the cells of one page, and then those beside it, as one of 40 does.
TEST_F(Bag, ManyPlacesTakeNoMoreCellsThanFew) {
    std::vector<std::size_t> made[2];
    for (int places : {40, 400}) {
        close("Role");
        the<ModuleManager>().disposeModule("Role");
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::cellNum, places}}});
        GCBagDataRsp full;
        for (int pos = 1; pos <= places; ++pos) full.itemList.push_back(stones(pos, pos));
        push(full);
        open(RoleData{.openPage = GameDef::ROLE_PAGE_BAG});
        for (double passes : {.05, .6}) {
            wait(passes);
            // Index 0 is the round with 40 places, index 1 that with 400. Each gets two counts: 25
            // cells soon after opening, then 50 with the next page. At 25 a page, 400 places make
            // the 16 pages checked below.
            made[places > 40].push_back(cells().size());
        }
    }
    EXPECT_EQ(made[0], (std::vector<std::size_t>{25, 50}));
    EXPECT_EQ(made[1], made[0]);
    EXPECT_TRUE(sees("1/16"));
}

TEST_F(Bag, ChangesRedrawTheirCellsAndNoOthers) {
    redrawn();
    // Places 2 and 3 are on page 1, and 40 is on page 2, whose cells are made already. Place 99 is
    // on page 4, which has no cells yet.
    push(GCItemChangeNotify{{stones(2, 7), stones(3, 8), stones(40, 9), stones(99, 5)}});
    EXPECT_EQ(redrawn(), 3) << "the last one is on another page";
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::hp, 5}, {RoleProp::tael, 12345}}});
    wait(.3);
    EXPECT_EQ(redrawn(), 0);
    ItemRecord sword{.itemId = 0x10115460, .sId = 7, .bagType = GameDef::BAGTYPE_BAG, .pos = 1, .count = 1};
    ItemRecord better = sword, worn = sword;
    // The worn piece has the item id of the sword. Putting it on changes the verdict on the sword
    // at place 1 but not on the better one at place 2, so one cell is redrawn.
    better.pos = 2, better.itemId = 0x10116500, worn.bagType = GameDef::BAGTYPE_EQUIP;
    push(GCItemChangeNotify{{sword, better}});
    redrawn();
    push(GCItemChangeNotify{{worn}});
    EXPECT_EQ(redrawn(), 1) << "it is no better than the one that he wears";
}

TEST_F(Bag, BetterPiecesStillGleamAfterAnotherPage) {
    auto gleaming = [] { return std::ranges::count_if(cells(), [](ItemCell* cell) { return hasMovie(cell); }); };
    auto before = gleaming();
    EXPECT_GT(before, 0);
    for (std::string_view tab : {"角色", "背包"}) {
        tap(tab);
        wait(.6);
    }
    EXPECT_EQ(gleaming(), before);
}

TEST_F(Bag, ShowsWhatTheServerHolds) {
    EXPECT_TRUE(sees("1/16"));
    shot("bag");
    server().player()->takeItem(Stone, 20);
    wait(.1);
    EXPECT_TRUE(sees("300"));
}

TEST_F(Bag, PagesTurnUpToTheLast) {
    // From the fifth column to the first is 336 to the left, which turns one page forward.
    drag(cell(5), cell(1));
    wait(.6);
    EXPECT_TRUE(sees("2/16"));
    EXPECT_FALSE(sees("320"));
    shot("bag-page2");
    // Page 8 holds places 176 to 200, so its third cell is place 178. To open it takes 178 - 160 =
    // 18 more places.
    for (int page = 3; page <= 8; ++page) {
        drag(cell(5), cell(1));
        wait(.6);
        EXPECT_TRUE(sees(std::to_string(page) + "/16"));
    }
    standIn({"AddCell"});
    tapAt(cell(3)); // place 178 of 160 open ones
    EXPECT_EQ(openedWith<AddCellData>().num, 18);
    close("AddCell");
    tap("整理");
    wait(.6);
    EXPECT_TRUE(sees("1/16"));
    EXPECT_EQ(sent<CGBagSortReq>(), 1);
    tap("整理");
    EXPECT_EQ(sent<CGBagSortReq>(), 1) << "too soon";
    wait(5.1);
    tap("整理");
    EXPECT_EQ(sent<CGBagSortReq>(), 2);
}

TEST_F(Bag, SortingChangesPagesThatWereSeenBefore) {
    auto turn = [this](int from, int to) {
        drag(cell(from), cell(to));
        wait(.6);
    };
    // Place 55 is on page 3. Turning to page 2 gets the cells of page 3 made beside it, so they
    // show the pile already and have to change when the sorting moves it to place 1.
    push(GCItemChangeNotify{{stones(55, 777)}});
    turn(5, 1);
    turn(1, 5);
    push(GCBagSortRsp{{{1, stones(1, 777)}}});
    wait(.6);
    EXPECT_TRUE(sees("777"));
    turn(5, 1);
    turn(5, 1);
    EXPECT_TRUE(sees("3/16"));
    EXPECT_FALSE(sees("777"));
}

TEST_F(Bag, AFullOneHasARedDot) {
    auto marked = [] { return the<BagManager>().checkCanBag(); };
    EXPECT_FALSE(marked());
    int held = int(the<BagManager>().getBagItems().size());
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::cellNum, held}}});
    EXPECT_TRUE(marked());
    EXPECT_TRUE(the<RedPointManager>().isIconMarked(IconStateEvent::Bag));
    // A record with nothing but a place empties that place, so the bag is no longer full.
    push(GCItemChangeNotify{{{.pos = the<BagManager>().getBagItems().begin()->first}}});
    EXPECT_FALSE(marked());
}

TEST_F(Bag, TipsOfAnItem) {
    tap("320");
    ASSERT_TRUE(sees("强化石"));
    EXPECT_TRUE(sees("拆分"));
    shot("item-tips");
    doubleTap("获取途径"); // shows them as well as a single one
    EXPECT_TRUE(sees("[商城]"));
    shot("item-tips-source");
    tap("返回");
    tap("出售");
    // 320 stones at 30 each.
    EXPECT_TRUE(sees("铜钱 * 9600"));
    shot("item-tips-sale");
    tap("确定");
    wait(.1);
    EXPECT_FALSE(isOpen("PropTips"));
    EXPECT_FALSE(sees("320"));
}

TEST_F(Bag, WhatWasUsedCoolsDown) {
    auto use = [this](std::string_view count) {
        tap(count);
        tap("使用");
        wait(.1);
    };
    use("99");
    ASSERT_TRUE(sees("98"));
    wait(1);
    EXPECT_EQ(the<CDEffectManager>().running(), 1);
    shot("bag-cooldown");
    use("98");
    EXPECT_TRUE(sees("冷却中"));
    EXPECT_TRUE(sees("98"));
    // About 5.2 seconds have gone by since the first use, and the cool-down is over.
    wait(4);
    EXPECT_EQ(the<CDEffectManager>().running(), 0);
    use("98");
    EXPECT_TRUE(sees("97"));
}

TEST_F(Bag, UsingAThingTurnsTheScreenToWhereItIsUsed) {
    constexpr ItemId SkillBook = 0x20E0D002;
    push(GCUpdataFuncRsp{{{7, 1}}});
    server().player()->giveItem(SkillBook, 1);
    wait(.2);
    GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(SkillBook));
    wait(.2);
    EXPECT_TRUE(sees("被动技能"));
}

TEST_F(Bag, ItemsGoIntoTheWarehouse) {
    standIn({"Warehouse", "PropTips"});
    std::vector<int> moved;
    Ref<Processable> ear = new Processable;
    the<EventManager>().addEventListener<MoveItemsEvent>(
        EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES, ear.get(),
        [&moved](const MoveItemsEvent& move) { moved = move.posList; });
    tap("仓库");
    tapAt(cell(6));
    EXPECT_FALSE(isOpen("PropTips")) << "a second tap may follow";
    tapAt(cell(6));
    EXPECT_EQ(moved, std::vector{6});
    tap("批量存入");
    tap("确认存入");
    EXPECT_TRUE(sees("请点击要存入的物品"));
    // Place 9 is tapped twice: the second tap takes it out of the choice again, which leaves 7 and
    // 8.
    for (int pos : {7, 9, 8, 9}) tapAt(cell(pos));
    shot("bag-batch");
    tap("确认存入");
    EXPECT_EQ(moved, (std::vector{7, 8}));
    the<EventManager>().dispatchEvent(EventName::BAG_ITEMS_DEPOT, std::vector{7, 8});
    EXPECT_TRUE(sees("批量存入"));
    tap("返回背包");
    close("Warehouse");
    tapAt(cell(9));
    EXPECT_TRUE(isOpen("PropTips"));
    // The listener writes to a local vector by reference, so it has to be gone before the test
    // returns.
    ear->dispose();
}

} // namespace
} // namespace zk
