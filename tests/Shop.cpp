/*
 * Buys from the shop screen against a practice server and compares three things: the requests that
 * were sent, the bag and money that result, and the words on the screen. The server's answer delay
 * is the main lever, since it decides whether a second tap meets a purchase that is still waiting.
 * The last tests open no screen and walk the shop, item and link tables, to check that prices and
 * links agree with each other.
 */
#include "loaddata/Shop.h"

#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "support/PlayerTest.h"
#include "tables/Item.h"
#include "tables/Link.h"

#include <algorithm>

namespace zk {
namespace {

class ShopScreen : public PlayerTest {
protected:
    static constexpr int Goods = 10028;
    // Hands out the table's own entry, not a copy, so a test that writes to it changes what the
    // shop reads. The offer has to exist in the table, because the pointer is followed at once.
    static ShopConfig& goods() { return *the<ShopManager>().getShopCfgById(Goods); }
    void SetUp() override { enterGame(); }
    void show(ShopData data) {
        ASSERT_TRUE(open(data));
        wait(.5);
    }
};

TEST_F(ShopScreen, SellsWhatIsChosen) {
    show({.mallId = Goods});
    shot("shop");
    std::int64_t gold = server().player()->prop(RoleProp::gold);
    ASSERT_TRUE(sees(goods().name));
    // The answer is held back for .2 seconds, so the second tap falls while the first purchase is
    // still open.
    server().delay = .2;
    tap("购买");
    tap("购买");
    wait(.5);
    EXPECT_EQ(sent<CGMallBuyReq>(), 1) << "a second tap buys nothing";
    EXPECT_EQ(the<BagManager>().getItemCount(goods().itemId), goods().count);
    EXPECT_EQ(server().player()->prop(RoleProp::gold), gold - goods().price());
    EXPECT_TRUE(sees("已有数量：" + std::to_string(goods().count)));
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 2);
}

TEST_F(ShopScreen, ADoubleTapBuysOnceHoweverSoonTheAnswerComes) {
    show({.mallId = Goods});
    doubleTap("购买");
    EXPECT_EQ(the<BagManager>().getItemCount(goods().itemId), goods().count);
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
}

TEST_F(ShopScreen, MoneyThatComesMeanwhileTakesNothingFromUnderHisFinger) {
    show({.mallId = Goods});
    Node* button = find("购买");
    // The point is worked out once, before the money changes, so that press and release hit the
    // same spot even if the screen is refreshed in between.
    Point at = button->toScreen({button->width() / 2, button->height() / 2});
    press(at);
    server().player()->addProp(RoleProp::gold, 7);
    wait(.2);
    release(at);
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
}

TEST_F(ShopScreen, APurchaseWithoutAnAnswerIsTriedAgainAndPaidOnce) {
    show({.mallId = Goods});
    std::int64_t gold = server().player()->prop(RoleProp::gold);
    // 60 seconds is longer than all the waits below together, so no answer arrives until the delay
    // is set back to 0.
    server().delay = 60; // it is made, but nobody hears of it
    tap("购买");
    wait(1);
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
    Bytes refusal;
    // A frame starts with the hash of the message's name, followed by the encoded message.
    writeNumber(refusal, nameHash("GCError"));
    encode(GCError{5}, refusal);
    the<MsgManager>().dispatchFrame(refusal);
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 2) << "something was refused";
    // After five seconds without an answer or a refusal the button works again.
    wait(5);
    server().delay = 0;
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 3);
    wait(.2);
    // Three requests have gone out by now, yet the price is taken from the gold only once.
    EXPECT_EQ(server().player()->prop(RoleProp::gold), gold - goods().price());
}

TEST_F(ShopScreen, WhatAFullBagHasNoPlaceForComesLater) {
    PracticePlayer& player = *server().player();
    constexpr ItemId Sword = 0x10115460;
    player.setProp(RoleProp::cellNum, 25);
    // Swords are added until the server refuses one, which leaves no cell free for the purchase.
    while (player.addItem(Sword, 1)) {
    }
    the<ShopManager>().buy(Goods, 1);
    waitFor("背包已满");
    EXPECT_EQ(player.itemCount(goods().itemId), 0);
    // Taking one sword away makes room, and the goods must then arrive without another request
    // from the player.
    player.takeItem(Sword, 1);
    EXPECT_TRUE(comes([&] { return the<BagManager>().getItemCount(goods().itemId) == goods().count; }, 3));
}

TEST_F(ShopScreen, ALimitRunsOut) {
    // The limit is written into the table entry before the screen opens, so that the screen is
    // built with it.
    goods().aloneCount = 1;
    show({.mallId = Goods});
    EXPECT_TRUE(sees("1/1"));
    EXPECT_TRUE(sees("每日限购：1"));
    tap("购买");
    wait(.3);
    EXPECT_TRUE(sees("已售罄"));
    forgetSent();
    // The button now bears the sold out label, so it has to be found by that, and tapping it must
    // send nothing.
    tap("已售罄");
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
    shot("shop-sold-out");
    // 86400 seconds are one day, enough to pass the daily reset from any hour.
    the<Clock>().advance(86400);
    wait(1.5);
    EXPECT_TRUE(sees("1/1")) << "a new day has begun";
}

TEST_F(ShopScreen, ShopsWithoutATabShowUnderGold) {
    show({.openPage = 23});
    shot("shop-23");
    close("Shop");
    show({.openPage = ShopManager::BOSS_SHOP});
    EXPECT_FALSE(sees("成长")) << "the shelves belong to gold";
    shot("shop-boss");
}

TEST_F(ShopScreen, WhatIsMissingIsBoughtWhereThereIsAlwaysMore) {
    constexpr ItemId Fruit = 0x20050004, Gem = 0x200C0104;
    EXPECT_EQ(the<ShopManager>().getShopDeailByItemId(1, Fruit)->type, 21) << "not the offer of a day";
    EXPECT_FALSE(the<ShopManager>().getShopDeailByItemId(1, Gem)) << "only events and the peak battle sell it";
}

// A price that is struck out is what the mall asks, and what is left of it are the tenths on the badge. Other shops for
// the same money are never dearer than the mall.
TEST_F(ShopScreen, NothingReducedIsCheaperInTheMall) {
    for (const auto& [key, goods] : require<ShopConfig>()) {
        SCOPED_TRACE(std::to_string(key.number) + " " + goods.name);
        // The reduced price must be a whole number of tenths of the full one: 80 of 100 gives 800
        // % 100 = 0, while 85 would leave 50. The max keeps a price of 0 from being a divisor.
        EXPECT_EQ(goods.discountMoney * 10 % std::max<std::int64_t>(1, goods.buyPriceValue), 0);
        if (goods.buyPriceType != RoleProp::gold && goods.buyPriceType != RoleProp::bindGold) continue;
        const ShopConfig* usual =
            the<ShopManager>().getShopDeailByItemId(goods.buyPriceType == RoleProp::bindGold ? 2 : 1, goods.itemId);
        if (!usual) continue;
        // Unit prices are compared by multiplying crosswise, which needs no rounding. If 10 pieces
        // cost 50 here and one costs 6 in the mall, 50 * 1 is set against 6 * 10.
        std::int64_t full = goods.buyPriceValue * usual->count, usualPrice = usual->buyPriceValue * goods.count;
        if (goods.discountMoney) EXPECT_EQ(full, usualPrice);
        else EXPECT_LE(full, usualPrice);
    }
}

// Whoever looks for a thing and follows a way into a shop finds it there.
TEST_F(ShopScreen, SellsWhatItsLinksPromise) {
    for (const auto& [key, item] : require<ItemConfig>())
        for (int linkId : item.source) {
            const LinkConfig* link = require<LinkConfig>().find(linkId);
            if (!link || link->params.module != "Shop") continue;
            auto asked = Data(link->params.data).as<ShopData>();
            const ShopConfig* goods = the<ShopManager>().getShopCfgById(asked.mallId);
            // A link that names goods is looked up on the shelf of those goods; otherwise its page
            // counts, with 1 as the lowest.
            auto shelf = the<ShopManager>().getGoodsByType(goods ? goods->type : std::max(1, asked.openPage));
            EXPECT_TRUE(std::ranges::count(shelf, ItemId(key.number), &ShopConfig::itemId)) << item.name << linkId;
        }
}

} // namespace
} // namespace zk
