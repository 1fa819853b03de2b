/*
 * Checks the window that opens for an item: which actions it offers, and whether it still acts
 * rightly when the bag changes while it is open. Records are pushed to the client first, the
 * window is opened on the bag's own entry, and then buttons are tapped and the sent requests
 * counted. The last tests cover the notice about the wisdom book's end and items that aren't
 * known.
 */
#include "module/util/ItemTips.h"

#include "core/SchedulerCaller.h"
#include "loaddata/Bag.h"
#include "module/manager/AlertManager.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001;

class ItemTips : public PlayerTest {
protected:
    ItemTips() { enterGame(); }

    // Gives the player such an item and opens its tips.
    void show(ItemRecord record) {
        push(GCItemChangeNotify{{record}, 0});
        // A shop item lies in no bag, so nothing is found for it and the window gets data made
        // from the record itself.
        ItemData* held = the<BagManager>().getEquipData(record.bagType, record.pos);
        close("PropTips");
        open(PropTipsData{.itemData = held ? held : new ItemData(record)});
        wait(.2);
    }
};

TEST_F(ItemTips, OffersWhatCanBeDoneWithAThing) {
    constexpr std::string_view Actions[] = {"拆分", "出售", "存入", "取出", "使用"};
    // The actions not listed in offers are checked as well and must be absent, so an empty list
    // means no button at all.
    struct {
        const char* what;
        int bagType, count;
        bool warehouse;
        std::vector<std::string_view> offers;
    } cases[] = {
        {"a single one", GameDef::BAGTYPE_BAG, 1, false, {"出售", "使用"}},
        {"a pile", GameDef::BAGTYPE_BAG, 5, false, {"拆分", "出售", "使用"}},
        {"beside the warehouse", GameDef::BAGTYPE_BAG, 5, true, {"存入", "使用"}},
        {"in the warehouse", GameDef::BAGTYPE_DEPOT, 5, true, {"取出"}},
        {"kept there", GameDef::BAGTYPE_DEPOT, 5, false, {}},
        {"of a shop", 0, 1, false, {}},
    };
    standIn({"Warehouse"});
    for (auto& each : cases) {
        if (each.warehouse) open("Warehouse");
        else close("Warehouse");
        show({.itemId = Stone, .bagType = each.bagType, .pos = 9, .count = each.count, .bind = 1});
        for (std::string_view action : Actions)
            EXPECT_EQ(sees(action), std::count(each.offers.begin(), each.offers.end(), action) == 1)
                << each.what << ": " << action;
    }
}

TEST_F(ItemTips, SplitsWhatIsLeftOfAPile) {
    standIn({"SetNumb"});
    show({.itemId = Stone, .bagType = GameDef::BAGTYPE_BAG, .pos = 9, .count = 5, .bind = 1});
    // The pile grows while its window is open. The limit must follow the bag: 7 - 1 = 6, since one
    // has to stay behind, and not the 4 that the first count would give.
    push(GCItemChangeNotify{{{.itemId = Stone, .bagType = GameDef::BAGTYPE_BAG, .pos = 9, .count = 7, .bind = 1}}, 0});
    tap("拆分");
    EXPECT_EQ(openedWith<SetNumbData>().maxCount, 6);
    // Stands for the player choosing 2 in the number window.
    openedWith<SetNumbData>().parentCallBack(2);
    EXPECT_EQ(last<CGSplitItemReq>().count, 2);
    EXPECT_FALSE(isOpen("PropTips"));
}

TEST_F(ItemTips, NothingElseIsSoldUsedOrWornInThePlaceOfAThing) {
    constexpr ItemId Sword = 0x101120A0;
    // Puts an item at place 9 over whatever lies there; the sId tells two items of the same kind
    // apart.
    auto put = [this](ItemId itemId, ItemSId sId) {
        push(GCItemChangeNotify{
            {{.itemId = itemId, .sId = sId, .bagType = GameDef::BAGTYPE_BAG, .pos = 9, .count = 1, .bind = 1}}, 0});
    };
    // The round with the sword replaces it with another sword, so comparing place and item id
    // alone would not notice the change.
    for (ItemId shown : {Stone, Sword})
        for (bool sells : {true, false}) {
            put(shown, 1);
            GameUtil::clickItemDataHandler(the<BagManager>().getBagDataByPos(9));
            wait(.2);
            // When selling, the swap happens between the question and its confirmation; otherwise
            // between opening the window and the tap.
            if (sells) tap("出售");
            put(Sword, 2);
            tap(sells ? "确定" : shown == Sword ? "穿上" : "使用");
            EXPECT_TRUE(sees("物品已移除！"));
            EXPECT_FALSE(isOpen("PropTips") || isOpen("EquipTips"));
            // Gives the message time to go, so that the next round doesn't find the old one.
            wait(3);
        }
    // The sum covers all four rounds: not a single request may have been sent.
    EXPECT_EQ(sent<CGRecycleReq>() + sent<CGUseItemReq>() + sent<CGDressEquipReq>(), 0);
}

TEST_F(ItemTips, WisdomBookTellsThatItRunsOut) {
    standIn({"WisdomBookTips", "WisdomBookStateTips"});
    auto& equipment = the<EquipManager>();
    auto ends = [this](int seconds) {
        std::int64_t end = the<SchedulerCaller>().getServerTime() + seconds;
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::wisdomBookLastTime, end}}});
    };
    // More than two days are left, too long for a notice.
    ends(200000);
    equipment.checkWisdomBookTips();
    EXPECT_FALSE(isOpen("WisdomRightTips"));
    // 7300 seconds are 2 hours, 1 minute and 40 seconds, shown as 02时01分 with the seconds dropped.
    ends(7300);
    equipment.checkWisdomBookTips();
    wait(.6);
    EXPECT_TRUE(sees("天书即将过期") && sees("02时01分"));
    shot("wisdom-tips");
    tap("查看");
    EXPECT_TRUE(isOpen("WisdomBookTips"));
    close("Role"); // it would lie above the next one
    ends(-60);
    equipment.checkWisdomBookTips();
    wait(.6);
    EXPECT_TRUE(sees("天书已过期"));
    // The notice about the expired book closes by itself within this time.
    wait(8);
    EXPECT_FALSE(isOpen("WisdomRightTips"));
}

TEST_F(ItemTips, UnknownThingOpensNothing) {
    // Neither an id that isn't known nor data without an item may leave a window open.
    open(PropTipsData{.itemData = new ItemData(0x2001FFFF)});
    open(PropTipsData{});
    tapAt({5, 5});
    EXPECT_FALSE(isOpen("PropTips"));
}

} // namespace
} // namespace zk
