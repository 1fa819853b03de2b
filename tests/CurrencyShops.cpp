/*
 * Checks the shops that take scores and other special money, from the tap on a cell to the request
 * sent, the price taken and the sum shown. CurrencyShops plays them in the running game, where
 * balances are set at the practice server and need a moment to reach the client. GoodsUnits puts
 * single cells on a stage and feeds them rows of ShopConfig, and Shelf takes the place of a page
 * to record what ShopProcessor hands over. Counting the sent CGMallBuyReq tells a purchase the
 * client turns down itself from one the server refuses.
 */
#include "core/Tables.h"
#include "loaddata/Shop.h"
#include "module/common/shop/BaseUnit.h"
#include "module/common/shop/BossMoneyUnit.h"
#include "module/common/shop/LimitBuySellUnit.h"
#include "module/common/shop/ShopProcessor.h"
#include "module/common/shop/ShopSellUnit.h"
#include "practice/PracticeServer.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

class CurrencyShops : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // The button of the cell that shows these goods. Who taps twice buys them once.
    void buy(std::string_view name) {
        // The button is found by its place: the second child of the node that holds the label.
        // Whoever changes the order of children in a cell breaks this helper. A missing label ends
        // only buy(), not the test that called it.
        Node* goods = find(name);
        ASSERT_TRUE(goods) << name << " of " << testing::PrintToString(texts());
        doubleTap(goods->parent()->children()[1].get());
    }
    void give(int currency, std::int64_t amount) {
        // The balance is changed at the server; without the pause held() could still give the
        // client's old value.
        server().player()->setProp(currency, amount);
        wait(.1);
    }
    std::int64_t held(int currency) { return the<RoleManager>().getProp(currency); }
};

TEST_F(CurrencyShops, TheScoreOfBossesIsExchanged) {
    give(RoleProp::bossScore, 1000);
    open("BossMoneyShop");
    wait(1);
    shot("shop-boss-score");
    EXPECT_TRUE(sees("我的积分: 1000"));
    buy("坐骑进阶丹");
    wait(.5);
    // One purchase takes 40 and brings 2 pieces. Had the second tap counted too, 920 would be left
    // and 4 pieces would lie in the bag.
    EXPECT_EQ(held(RoleProp::bossScore), 960);
    EXPECT_EQ(the<BagManager>().getItemCount(0x20050001), 2);
    EXPECT_TRUE(sees("我的积分: 960"));
    EXPECT_FALSE(sees("坐骑资质丹")) << "it comes at the end of the list";
    for (int i = 0; i < 6; ++i) { // more come where its end rests in sight
        drag({640, 180}, {640, 560});
        // True for i = 2 and 5: three drags follow one another without a pause, then the list has
        // 1.5 seconds to come to rest and ask for more.
        if (i % 3 == 2) wait(1.5);
    }
    EXPECT_TRUE(sees("坐骑资质丹"));
    shot("shop-boss-score-end");
}

TEST_F(CurrencyShops, TeamsAskForMoreThanTheirScore) {
    give(RoleProp::teamCopyScore, 100000);
    open("TeamScoreShop");
    wait(1);
    shot("shop-team-score");
    buy("坐骑进阶丹");
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
    drag({640, 180}, {640, 250}, 1);
    wait(1);
    buy("5级生命宝石");
    // Still the one request of the first purchase. With 100000 given there is score enough, so it
    // is the level that stops the second one, and it does so before anything is sent.
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
    wait(1);
    EXPECT_TRUE(sees("等级不足，需要达到120级"));
}

TEST_F(CurrencyShops, TheTreasureShopHasThreeFaces) {
    give(RoleProp::treasureScore, 5000);
    give(RoleProp::honourMoney, 700);
    open("TreasureShop");
    wait(1);
    shot("shop-treasure");
    EXPECT_TRUE(sees("当前积分：5000"));
    buy("5级攻击宝石");
    wait(.5);
    // 5000 - 4760 = 240, taken once although buy() taps twice.
    EXPECT_EQ(held(RoleProp::treasureScore), 4760) << "at the reduced price";
    EXPECT_TRUE(sees("今日可购：4"));
    close("TreasureShop");
    open(TreasureShopData{.openPage = 5});
    wait(1);
    shot("shop-honour");
    EXPECT_TRUE(sees("当前荣誉：700"));
    close("TreasureShop");
    open(TreasureShopData{.openPage = 4});
    wait(1);
    shot("shop-arena");
    // The gem bought above has already sent a CGMallBuyReq. Without forgetting it the count of 0
    // below couldn't hold.
    forgetSent();
    buy("灵宠成长丹");
    wait(1);
    EXPECT_TRUE(sees("需进入前100名"));
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
    // With the rank cleared the client no longer stops the purchase itself, so the refusal now
    // comes from the server. The 1000 given next rule out a lack of money as the reason, and they
    // must all be there afterwards.
    the<CopyManager>().setHistoryRank(0); // as long as the client hasn't heard of it
    give(RoleProp::arenaMoney, 1000);
    buy("灵宠成长丹");
    wait(2);
    EXPECT_TRUE(sees("竞技场历史排名未达到要求"));
    EXPECT_EQ(held(RoleProp::arenaMoney), 1000);
}

// ---- the cells

class GoodsUnits : public SheetTest {
protected:
    void SetUp() override {
        enterMainScreen();
        // Without any VIP level the cell of the VIP goods has to show its condition, which
        // OneOfEachKind looks for.
        server().player()->setProp(RoleProp::vipLevel, 0);
        wait(.1);
    }
    // Gives a copy, so a test can change its row without touching the table. The key must exist,
    // as the result of the search is dereferenced unchecked.
    ShopConfig goods(int key = 114001) { return *the<ShopManager>().getShopCfgById(key); }
};

TEST_F(GoodsUnits, OneOfEachKind) {
    ShopConfig limited = goods(10102), vip = goods(10031), arena = goods(40002), score = goods(114307);
    Node* at = stage();
    auto* chosen = at->add<ShopSellUnit>(goods());
    chosen->pos(-600, 240);
    chosen->showSelect(true);
    at->add<ShopSellUnit>(vip)->pos(-240, 240);
    auto* reduced = at->add<ShopSellUnit>(goods(10003));
    reduced->showDiscountGoods(3);
    reduced->showLimitNode(3, 5);
    reduced->pos(120, 240);
    at->add<BaseUnit>(vip)->pos(-600, 70);
    auto* none = at->add<BaseUnit>(goods());
    none->setAloneCount(0);
    none->pos(-210, 70);
    auto* honour = at->add<HonorSellUnit>(arena);
    honour->showDiscountGoods(3725);
    honour->pos(180, 60);
    at->add<LimitBuySellUnit>(limited)->pos(-600, -190);
    auto* score1 = at->add<BossMoneyUnit>(score);
    score1->setAloneCount(3);
    score1->showDiscountGoods(0);
    score1->pos(-360, -200);
    auto* unlimited = at->add<LimitBuySellUnit>(goods(10101));
    unlimited->showDiscountGoods(20);
    unlimited->pos(-150, -190);
    shot("goods-units");
    EXPECT_TRUE(sees("VIP3可购买"));
    EXPECT_TRUE(sees("八\n折"));
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The last digit is left out because the
    // countdown may already have moved on from 01:02:05.
    EXPECT_TRUE(sees("01:02:0"));
    EXPECT_TRUE(sees("折扣"));
    // After 21 seconds the countdowns of 3 and 20 have run out, while the one of 3725 still runs.
    // So the word for a discount may still be seen, but only together with the word for what
    // remains.
    wait(21);
    EXPECT_FALSE(sees("折扣") && !sees("剩余"));
}

TEST_F(GoodsUnits, WhatIsLeftDecidesWhetherItSells) {
    server().player()->setProp(RoleProp::vipLevel, 1);
    wait(.1);
    struct Case {
        GoodsUnit* unit;
        std::string_view button;
    } cases[] = {{stage()->add<BaseUnit>(goods()), "购买"},
                 {stage()->add<LimitBuySellUnit>(goods()), "购买"},
                 {stage()->add<BossMoneyUnit>(goods()), "兑换"}};
    for (auto& [unit, button] : cases) {
        // The three cells lie on the same spot of the stage. Only the one in question is shown, so
        // that texts and taps can't belong to another.
        for (auto& other : cases) other.unit->visible(other.unit == unit);
        // Told twice on purpose: a repeated count must change nothing. The way from 0 over -1 to 3
        // below then has to take the sold-out mark away again.
        unit->setAloneCount(0);
        unit->setAloneCount(0);
        EXPECT_TRUE(sees("售完") || sees("售罄")) << button;
        forgetSent();
        tap(button);
        EXPECT_FALSE(isOpen("ShopBuyPop") || sent<CGMallBuyReq>());
        unit->setAloneCount(-1);
        unit->setAloneCount(3);
        EXPECT_FALSE(sees("售完") || sees("售罄"));
    }
    // The last round of the loop left only the third cell visible, so the first has to be shown
    // again before its button can be tapped.
    cases[0].unit->visible(true);
    cases[2].unit->visible(false);
    tap("购买");
    ASSERT_TRUE(isOpen("ShopBuyPop"));
    // The largest number on offer is what was left by setAloneCount(3), hence the count of 3 in
    // the request.
    tap("最大");
    tap("购买");
    EXPECT_EQ(last<CGMallBuyReq>().count, 3);
    EXPECT_EQ(last<CGMallBuyReq>().id, 114001);
}

// A list that only notes what it is given.
struct Shelf : ShopGoodsPage {
    // The size of each delivery, empty ones included, so that the test sees when the goods are
    // used up.
    std::vector<std::size_t> batches;
    std::vector<Ref<GoodsUnit>> units;
    std::vector<int> chosen;
    int currency = 0;
    void addSells(const std::vector<Ref<GoodsUnit>>& more, bool) override {
        batches.push_back(more.size());
        units.insert(units.end(), more.begin(), more.end());
    }
    void updataStyle(int priceType) override { currency = priceType; }
    void showSelectMall(int key) override { chosen.push_back(key); }
};

TEST_F(GoodsUnits, ComeInBatchesAndAreDrawnOneByOne) {
    constexpr int Type = 114, Goods = 30, First = 114900;
    for (int i = 0; i < Goods; ++i)
        require<ShopConfig>().add({First + i, ""}) = {.key = First + i,
                                                      .type = Type,
                                                      .itemId = 0x20050001,
                                                      .buyPriceType = RoleProp::gold,
                                                      .buyPriceValue = 100,
                                                      .discountMoney = 80};
    // Declared before the processor that works with it, and therefore destroyed after it.
    Shelf shelf;
    Ref<ShopProcessor> shop = new ShopProcessor(shelf);
    shop->load();
    shop->onTagChange(Type);
    // Choosing the same tag again must not deliver anything: a second batch would show in the list
    // of batches below.
    shop->onTagChange(Type);
    EXPECT_EQ(shelf.currency, RoleProp::gold);
    // Cells are handed over at once but drawn over time. Right after the delivery not even the
    // first is ready; .1 seconds later it is, but the twelfth isn't. Unloading halts the drawing,
    // so even a whole second brings nothing more until load() takes it up again.
    EXPECT_FALSE(shelf.units[0]->isInit());
    wait(.1);
    EXPECT_TRUE(shelf.units[0]->isInit());
    EXPECT_FALSE(shelf.units[11]->isInit());
    shop->unload();
    wait(1);
    EXPECT_FALSE(shelf.units[11]->isInit());
    shop->load();
    wait(1);
    EXPECT_TRUE(shelf.units[11]->isInit()) << "the rest comes with the next opening";
    // The 30 goods come as 12 with the tag, then 12, 6 and 0 with the three scrolls. The first
    // keys of the batches are thus 114900, 114912 and 114924, and the empty one chooses nothing.
    for (int i = 0; i < 3; ++i) shop->onScrollEnd(Type);
    EXPECT_EQ(shelf.batches, (std::vector<std::size_t>{12, 12, 6, 0}));
    EXPECT_EQ(shelf.chosen, (std::vector{First, First + 12, First + 24})) << "the first of each batch";

    stage()->addChild(shelf.units[0].get());
    push(GCMallDataRsp{{{First, {.aloneCount = 3, .aloneAllCount = 0, .time = 60}}}});
    EXPECT_TRUE(sees("折扣"));
    EXPECT_TRUE(sees("售完") || sees("售罄")) << "the smaller limit counts";
    // This answer names no time, and with it the sign of the discount has to go.
    push(GCMallBuyRsp{First, {.aloneCount = 2}});
    EXPECT_FALSE(sees("折扣"));
    shop->dispose();
}

} // namespace
} // namespace zk
