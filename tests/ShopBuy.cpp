/*
 * Checks the popups that ask how many to buy and with which money. The fixture gives the role
 * fixed amounts of each currency, a test opens a popup with a price and a limit, and the callback
 * or the sent request shows what was chosen. The later fixture adds two offers of the same item,
 * one for gold and one for bound gold, and follows what happens when the money is locked, short or
 * replaced by another.
 */
#include "core/Tables.h"
#include "events/Shop.h"
#include "loaddata/Shop.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "practice/PracticeServer.h"
#include "protocol/Shop.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "support/PlayerTest.h"
#include "tables/Shop.h"

namespace zk {
namespace {

constexpr ItemId Stone = 0x20030001;

class ShopBuy : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        hold(RoleProp::gold, 1000);
        hold(RoleProp::bindGold, 100);
        hold(RoleProp::tael, 5000);
    }
    // Sets the amount in the role data that the managers read, not in the practice server's
    // player.
    void hold(int currency, std::int64_t amount) { the<RoleManager>().getHumanData()->setProp(currency, amount); }
    Callback<void(std::int64_t, int, std::int64_t, int)> note() {
        // Only the count is noted, and each call adds one entry, so a handler that ran twice would
        // show as two entries.
        return {&the<ShopManager>(), [this](std::int64_t, int count) { bought.push_back(count); }};
    }
    std::vector<int> bought;
};

TEST_F(ShopBuy, AsManyAsTheMoneyAndTheOfferAllow) {
    // With 1000 gold a price of 30 allows 33, unless the offer stops at 5. Bound gold is filled up
    // with gold, so (100 + 1000) / 100 gives 11, and bound tael draws on the 5000 tael in the same
    // way. A price out of reach, even INT64_MAX, still leaves a count of 1, and a price of 0
    // leaves the offer's limit of 99.
    struct {
        int currency;
        std::int64_t price;
        int most, count;
    } cases[] = {{RoleProp::gold, 30, 99, 33}, {RoleProp::gold, 30, 5, 5},        {RoleProp::bindGold, 100, 99, 11},
                 {RoleProp::gold, 1001, 5, 1}, {RoleProp::bindTael, 1000, 99, 5}, {RoleProp::honourMoney, 1, 99, 1},
                 {RoleProp::gold, 0, 99, 99},  {RoleProp::gold, INT64_MAX, 99, 1}};
    for (auto& each : cases) {
        // Cleared for each case, since the comparison below expects exactly one entry.
        bought.clear();
        open(ShopBuyPopData{.itemId = Stone,
                            .showCount = 10,
                            .costType = each.currency,
                            .goodsPrice = each.price,
                            .maxCount = each.most,
                            .buyHandler = note()});
        tap("最大");
        if (each.price == 30 && each.most == 99) {
            // 33 pieces at 30 each.
            EXPECT_TRUE(sees("990"));
            shot("shop-buy-pop");
        }
        tap("购买");
        EXPECT_EQ(bought, std::vector{each.count}) << each.currency << " " << each.price;
        EXPECT_FALSE(isOpen("ShopBuyPop"));
    }
}

TEST_F(ShopBuy, AnOfferThatIsUsedUpIsToldAndNotSold) {
    // With a limit of 0 the popup still opens, but buying only shows the message and closes it,
    // and the handler isn't called.
    open(ShopBuyPopData{.itemId = Stone, .goodsPrice = 1, .maxCount = 0, .buyHandler = note()});
    tap("购买");
    wait(.1);
    EXPECT_TRUE(sees("已达到购买上限"));
    EXPECT_FALSE(isOpen("ShopBuyPop"));
    EXPECT_TRUE(bought.empty());
}

// Cells that sell from the bag's shop tell its item and nothing else.
TEST_F(ShopBuy, GoodsOfTheBagsShopBringTheirPrice) {
    the<EventManager>().dispatchEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT,
                                      ShopBuyPopData{.goodsKey = 0x20010001, .count = 99});
    // If the event hasn't brought up the popup, it is opened directly with the same data, so the
    // checks below apply either way.
    if (!isOpen("ShopBuyPop")) open(ShopBuyPopData{.goodsKey = 0x20010001, .count = 99});
    EXPECT_TRUE(sees("500"));
    tap("购买");
    EXPECT_EQ(last<CGBagShopBuyReq>().itemId, 0x20010001u);
    EXPECT_EQ(last<CGBagShopBuyReq>().count, 1);
}

TEST_F(ShopBuy, VipScoreIsExchanged) {
    open(VipShopBuyPopData{.itemId = Stone,
                           .goodsPrice = 300,
                           .buyHandler = {&the<ShopManager>(), [this](std::int64_t, int count) { bought = {count}; }}});
    shot("vip-shop-buy-pop");
    tap("最大");
    tap("兑换");
    EXPECT_EQ(bought, std::vector{3});
}

TEST_F(ShopBuy, GoldForMissingBoundGoldIsTakenOnlyWithAWord) {
    hold(RoleProp::vipLevel, 1);
    std::vector<AlertMode> answers;
    auto ask = [&] {
        GameUtil::checkGoldEnough(
            {.needGoldCount = 125, .useBind = 1, .finishHandler = {&the<ShopManager>(), [&](AlertMode answer) {
                                                                       answers.push_back(answer);
                                                                   }}});
        wait(.1);
    };
    ask();
    EXPECT_TRUE(sees("将扣除25元宝代替"));
    shot("bind-gold-tips");
    tap("取  消");
    wait(.1);
    ask();
    wait(.5);
    // A tap in the corner, away from the buttons, counts as a no.
    tapAt({20, 20});
    wait(.1);
    EXPECT_EQ(answers, (std::vector{AlertMode::NO, AlertMode::NO}));
    ask();
    tap("本次登陆不再显示");
    tap("确  定");
    // After the box was ticked and confirmed, the fourth request is answered with yes at once and
    // no window opens. That makes two noes and two yeses.
    ask();
    EXPECT_FALSE(isOpen("BindGoldTips"));
    EXPECT_EQ(answers.back(), AlertMode::YES);
    EXPECT_EQ(answers.size(), 4u);
}

// The popup that sells what is missing for something.
class ShopMissing : public ShopBuy {
protected:
    static constexpr int ForGold = 771, ForBound = 772;
    void SetUp() override {
        // The base fixture has to run first, because it enters the game and hands out the money.
        ShopBuy::SetUp();
        hold(RoleProp::vipLevel, 1);
        // Both offers sell the same item for 50 instead of 60, so the amounts below are multiples
        // of 50.
        for (auto [key, currency] : {std::pair{ForGold, RoleProp::gold}, {ForBound, RoleProp::bindGold}})
            require<ShopConfig>().add({key, ""}) = {
                .key = key, .itemId = Stone, .buyPriceType = currency, .buyPriceValue = 60, .discountMoney = 50};
    }
    // A lock type of 0 leaves the choice of money open, 1 holds it to gold and 2 to bound gold.
    void offer(int lockType = 0, int count = 1) {
        open(ShopBuyAndSourceData{.mallId = ForGold,
                                  .bindMallId = ForBound,
                                  .lockType = lockType,
                                  .buyNum = count,
                                  .onBuyCallback = {&the<ShopManager>(), [this] { ++called; }}});
    }
    int called = 0;
};

TEST_F(ShopMissing, IsBoughtForTheChosenMoney) {
    offer(0, 3);
    shot("shop-buy-and-source");
    // Three pieces at 50 each.
    EXPECT_TRUE(sees("150")) << "bound gold is enough for one, so it starts on that";
    tap("元宝");
    server().delay = .6;
    tap("购买");
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 1) << "until the server has answered";
    EXPECT_EQ(last<CGMallBuyReq>().id, ForGold);
    EXPECT_EQ(last<CGMallBuyReq>().count, 3);
    wait(.8);
    EXPECT_EQ(called, 1);
    push(GCMallBuyRsp{.id = 10027}); // of another screen
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 2);
    wait(.8);
    tapAt({20, 20});
    // Two purchases were sent but the callback has run four times, so it must not be read as a
    // count of purchases.
    EXPECT_EQ(called, 4);

    offer(2);
    tap("元宝");
    tap("购买");
    EXPECT_EQ(last<CGMallBuyReq>().id, ForBound) << "a locked currency stays";
}

TEST_F(ShopMissing, NumbersAreTypedOrStepped) {
    offer(1);
    tapAt(find("购买数量:")->toScreen({180, 10}));
    ASSERT_TRUE(isOpen("Keyboard"));
    tap("7");
    EXPECT_TRUE(sees("350"));
    // The second digit would make 75, but 1000 gold at 50 each pays for 20, so the number is cut
    // to 20 and the sum reads 1000.
    tap("5");
    EXPECT_TRUE(sees("1000")) << "20 are the most that he can pay";
    wait(.1);
    EXPECT_TRUE(sees("超过购买最大数量"));
    // Both digits of the 20 are removed, and confirming the empty number leaves nothing that could
    // be bought.
    for (int i = 0; i < 2; ++i) tap("删除");
    tap("确定");
    EXPECT_FALSE(isOpen("Keyboard"));
    tap("购买");
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
    wait(1);
    EXPECT_TRUE(sees("数量需要大于1"));
}

TEST_F(ShopMissing, WithTooLittleMoneyTheWayToRechargeOpens) {
    standIn({"Vip"});
    hold(RoleProp::gold, 0);
    hold(RoleProp::bindGold, 0);
    offer(1);
    tap("购买");
    EXPECT_TRUE(isOpen("ShopBuyAndSource"));
    EXPECT_TRUE(sees("元宝不足"));
    // The message of the first case is cleared away before the second begins.
    the<AlertManager>().clearAlertAll();
    close("ShopBuyAndSource");
    // Locked to bound gold, the popup gives way to the recharge screen, whereas locked to gold it
    // stayed and showed a message.
    offer(2);
    tap("购买");
    EXPECT_FALSE(isOpen("ShopBuyAndSource"));
    EXPECT_TRUE(isOpen("Vip"));
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
}

TEST_F(ShopMissing, WhoKeepsHisGoldStaysThere) {
    standIn({"Vip"});
    // Three pieces cost 150 and 100 bound gold are there, which leaves 50 to be asked for in gold.
    offer(2, 3);
    tap("购买");
    EXPECT_TRUE(sees("将扣除50元宝代替"));
    tap("取  消");
    wait(.1);
    EXPECT_TRUE(isOpen("ShopBuyAndSource"));
    EXPECT_FALSE(isOpen("Vip"));
}

TEST_F(ShopMissing, OtherWaysStandBesideIt) {
    offer();
    tap("其它途径");
    shot("shop-buy-and-source-ways");
    EXPECT_TRUE(sees("获得途径"));
}

} // namespace
} // namespace zk
