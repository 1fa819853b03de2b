/*
 * Opens the window that tells where an item or a currency comes from, and checks its title, its
 * numbered rows and where their buttons lead. With an item id the name and the ways come from the
 * tables; without one, from the data that the caller passes. One test needs no window: it compares
 * the links of all items with the goods of the shop.
 */
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "support/PlayerTest.h"
#include "tables/Item.h"
#include "tables/Link.h"
#include "tables/Module.h"
#include "tables/Shop.h"

#include <algorithm>
#include <cstdlib>

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001, Fragment = 0x20010002; // one from the shop and the daily activities, one without
constexpr int ToShop = 114001, ToArena = 9002, ToVip = 1001, Nowhere = 77;

class SourcePop : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    bool isOpen() { return the<ModuleManager>().isOpen(SourcePopData::key); }
};

TEST_F(SourcePop, NamesTheItemAndItsWays) {
    // The name and the way passed here must both lose against the item's own, so neither the other
    // name nor the arena may show.
    open(SourcePopData{.itemId = Stone, .itemName = "石头", .source = {ToArena}});
    wait(.5);
    EXPECT_TRUE(sees("以下途径可以获得强化石")) << "its own name counts more";
    EXPECT_TRUE(sees("1.商城"));
    EXPECT_TRUE(sees("2.日常"));
    EXPECT_FALSE(sees("竞技场"));
    shot("source-item");
    tapAt({20, 20});
    EXPECT_FALSE(isOpen());
    open(SourcePopData{.itemId = Fragment, .source = {ToArena}});
    EXPECT_FALSE(sees("竞技场")) << "nor has it other ways than its own";
    close(SourcePopData::key);
    open(SourcePopData{.showType = 2, .itemName = "荣誉", .quality = 5, .source = {ToArena}});
    EXPECT_TRUE(sees("通过以下途径获得更多荣誉"));
    close(SourcePopData::key);
    open(SourcePopData{.source = {ToArena}});
    EXPECT_TRUE(sees("获取途径"));
}

TEST_F(SourcePop, ShopsSellWhatLeadsThere) {
    for (const auto& [id, item] : require<ItemConfig>())
        for (int way : item.source) {
            const LinkConfig* link = require<LinkConfig>().find(way);
            ASSERT_TRUE(link) << item.name << " names the way " << way;
            if (link->params.module != ShopData::key) continue;
            // A field that the link doesn't have reads as 0, which stands for not told.
            auto told = [&](const char* field) {
                auto found = link->params.data.find(field);
                return found == link->params.data.end() ? 0 : std::atoi(found->second.c_str());
            };
            // A link with a mallId leads to one row of the shop, so that row must sell the item.
            // Without it the link opens a page, and any goods of that type will do.
            bool isSold = std::ranges::any_of(require<ShopConfig>(), [&](const auto& row) {
                const ShopConfig& goods = row.second;
                return goods.itemId == ItemId(id.number) &&
                       (told("mallId") ? row.first.number == told("mallId") : goods.type == told("openPage"));
            });
            EXPECT_TRUE(isSold) << item.name << " isn't sold where " << way << " leads";
        }
}

TEST_F(SourcePop, EachButtonGoesTheWayOfItsRow) {
    // Screens that tell how they have been opened.
    for (const char* key : {"Shop", "Arena", "Vip", "ShopBuyPop"}) {
        ModuleCfg& row = require<ModuleCfg>().add(TableKey{0, key});
        row = {.classPath = ".tests.support.StandIn", .onLayer = 12};
    }
    auto opened = [](std::string_view key) { return the<ModuleManager>().isOpen(key); };
    int called = 0;
    Ref<Node> owner = new Node;
    // Nowhere gets no row and no number: the shop is third in this list but second on the screen.
    SourcePopData data{.itemName = "荣誉", .source = {ToArena, Nowhere, ToShop}};
    data.linkDataList = {{"活动", "去看看", {owner.get(), [&called] { ++called; }}}};
    open(data);
    EXPECT_TRUE(sees("1.竞技场"));
    EXPECT_TRUE(sees("2.商城"));
    tap("前往购买");
    EXPECT_TRUE(opened("Shop"));
    EXPECT_FALSE(opened("ShopBuyPop")) << "money isn't sold there";
    EXPECT_FALSE(isOpen());
    close("Shop");
    open(data);
    tap("去看看");
    EXPECT_EQ(called, 1);
    EXPECT_FALSE(isOpen());
    // Now an item id is given, so the same button also opens the window to buy it.
    open(SourcePopData{.itemId = Stone});
    tap("前往购买");
    EXPECT_TRUE(opened("Shop"));
    EXPECT_TRUE(opened("ShopBuyPop"));
}

TEST_F(SourcePop, LongListsFitAllScreens) {
    // A 4:3 screen and a much wider one, with nine ways each. The button is tapped to prove that
    // it can be reached, not only seen.
    for (Size size : {Size{1280, 960}, Size{1600, 720}}) {
        resize(size);
        open(SourcePopData{.itemName = "绑定元宝",
                           .quality = 4,
                           .source = {ToArena, ToShop, ToVip, 9001, 9003, 9004, 9005, 21004, 21006}});
        shot("source-" + std::to_string(int(size.width)) + "x" + std::to_string(int(size.height)));
        EXPECT_TRUE(sees("5.日常"));
        tap("前往充值");
        EXPECT_FALSE(isOpen());
    }
}

} // namespace
} // namespace zk
