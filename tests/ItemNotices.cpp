#include "core/BagManager.h"
#include "core/ElevateTipsManager.h"
#include "core/RoleManager.h"
#include "events/Bag.h"
#include "events/Guide.h"
#include "practice/PracticeServer.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Sword = 0x101120A0, BetterSword = 0x10114320, Helmet = 0x102120A0, Fox = 0x20700001,
                 Ticket = 0x20020002;

class ItemNotices : public PlayerTest {
protected:
    ItemNotices() {
        enterGame();
        wait(.5);
        push(GCBagDataRsp{});
        the<ElevateTipsManager>().clear();
        server().silent = true;
        the<EventManager>().addEventListener<std::string>(
            EventName::BUTTON_CLICK_EVENT, _ear.get(),
            [this](const std::string& button) { _closings += button == "DressBeastEquipBtn"; });
    }
    void TearDown() override {
        _ear->dispose();
        PlayerTest::TearDown();
    }
    static ItemRecord item(ItemId itemId, int pos) {
        return {.itemId = itemId, .sId = ItemSId(itemId), .bagType = GameDef::BAGTYPE_BAG, .pos = pos, .count = 1};
    }
    void hold(const ItemRecord& record) { push(GCItemChangeNotify{{record}, 0}); }
    void level(int to) { push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, to}}}); }
    void hint(ItemId itemId, int pos, double gain = 10) {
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
    hint(BetterSword, 4, 20);
    EXPECT_TRUE(sees("落霞剑"));
    wait(2.3);
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    wait(.5);
    EXPECT_EQ(last<CGDressEquipReq>().pos, 4);
    EXPECT_FALSE(isOpen("ItemHint"));
    EXPECT_EQ(_closings, 1);
}

TEST_F(ItemNotices, LaterTheHintGoesUnworn) {
    level(51);
    hint(Sword, 3);
    hint(Helmet, 4);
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

TEST_F(ItemNotices, AnItemThatHasGoneIsNotWorn) {
    level(51);
    hint(Sword, 3);
    wait(.5);
    hold({.bagType = GameDef::BAGTYPE_BAG, .pos = 3});
    tap("穿戴");
    EXPECT_EQ(sent<CGDressEquipReq>(), 0);
    EXPECT_EQ(the<ElevateTipsManager>().getBetterEquipCount(), 0);
}

TEST_F(ItemNotices, RareThings) {
    for (int pos : {1, 2}) {
        ItemRecord fox = item(Fox, pos);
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
    EXPECT_EQ(last<CGUseItemReq>().count, 1);
    EXPECT_FALSE(isOpen("ItemVanishTips"));
}

} // namespace
} // namespace zk
