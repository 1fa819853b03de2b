#include "events/Bag.h"

#include "loaddata/Role.h"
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
    Point cell(int pos) {
        return the<Scene>().centre() + Point{float((pos - 1) % 5) * 84 + 62, 182 - float((pos - 1) / 5 % 5) * 84};
    }
};

TEST_F(Bag, ShowsWhatTheServerHolds) {
    EXPECT_TRUE(sees("1/8"));
    shot("bag");
    server().player()->takeItem(Stone, 20);
    wait(.1);
    EXPECT_TRUE(sees("300"));
}

TEST_F(Bag, PagesTurnUpToTheLast) {
    drag(cell(5), cell(1));
    wait(.6);
    EXPECT_TRUE(sees("2/8"));
    EXPECT_FALSE(sees("320"));
    shot("bag-page2");
    for (int page = 3; page <= 8; ++page) {
        drag(cell(5), cell(1));
        wait(.6);
        EXPECT_TRUE(sees(std::to_string(page) + "/8"));
    }
    standIn({"AddCell"});
    tapAt(cell(3)); // place 178 of 100 open ones
    EXPECT_EQ(openedWith<AddCellData>().num, 78);
    close("AddCell");
    tap("整理");
    wait(.6);
    EXPECT_TRUE(sees("1/8"));
    EXPECT_EQ(sent<CGBagSortReq>(), 1);
    tap("整理");
    EXPECT_EQ(sent<CGBagSortReq>(), 1) << "too soon";
    wait(5.1);
    tap("整理");
    EXPECT_EQ(sent<CGBagSortReq>(), 2);
}

TEST_F(Bag, TipsOfAnItem) {
    tap("320");
    ASSERT_TRUE(sees("强化石"));
    EXPECT_TRUE(sees("拆分"));
    shot("item-tips");
    tap("获取途径");
    EXPECT_TRUE(sees("[商城]"));
    shot("item-tips-source");
    tap("返回");
    tap("出售");
    EXPECT_TRUE(sees("铜钱 * 9600"));
    shot("item-tips-sale");
    tap("确定");
    wait(.1);
    EXPECT_FALSE(isOpen("PropTips"));
    EXPECT_FALSE(sees("320"));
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
    for (int pos : {7, 9, 8, 9}) tapAt(cell(pos));
    shot("bag-batch");
    tap("确认存入");
    EXPECT_EQ(moved, (std::vector{7, 8}));
    the<EventManager>().dispatchEvent(EventName::BAG_ITEMS_DEPOT, std::vector{7, 8});
    EXPECT_TRUE(sees("批量存入"));
    tap("返回背包");
    close("Warehouse");
    tapAt(cell(6));
    EXPECT_TRUE(isOpen("PropTips"));
    ear->dispose();
}

} // namespace
} // namespace zk
