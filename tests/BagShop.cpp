/*
 * Puts a shop cell straight on the stage and writes the bosses' times straight into their manager,
 * then taps through the windows that follow and checks the request sent or the text shown.
 */
#include "loaddata/Shop.h"
#include "module/modules/BagModule/SellCell.h"
#include "protocol/Shop.h"
#include "state/copy/CopyManager.h"
#include "state/shop/ShopManager.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

// What few screens lead to: goods of the bag's shop, and the bosses that the player waits for.
class BagShop : public SheetTest {};

TEST_F(BagShop, ATapOnGoodsAsksHowMany) {
    enterGame();
    open("Main");
    auto goods = require<BagShopConfig>().begin();
    ASSERT_NE(goods, require<BagShopConfig>().end());
    // The key of the row is the item's id, and the same id has to come back in the request.
    auto itemId = ItemId(goods->first.number);
    auto* cell = stage()->add<SellCell>(SellCell::BagShop, itemId)->pos(-400, 0);
    shot("bag-shop-cell");
    tapAt(cell->toScreen({40, 40})); // its icon
    ASSERT_TRUE(isOpen(ShopBuyPopData::key));
    shot("bag-shop-buy");
    tap("购买");
    wait(.2);
    EXPECT_EQ(last<CGBagShopBuyReq>().itemId, itemId);
}

TEST_F(BagShop, BossesThatComeBack) {
    enterGame();
    // Ten seconds after the start, the boss that takes 40 has 30 left, or 29 once the waits have
    // passed. The one that takes 5 is back already.
    the<CopyManager>().getBossReliveData() = {.startTime = the<SchedulerCaller>().getServerTime() - 10,
                                              .bossReliveDataList = {{105053, 0x70110001, 40}, {1, 1, 5}}};
    open("WisdomBossTips");
    wait(.3);
    shot("wisdom-bosses");
    EXPECT_TRUE(sees("30秒后刷新") || sees("29秒后刷新"));
    EXPECT_TRUE(sees("山魈王") && sees("BOSS") && sees("已刷新"));
    tap("前往");
    EXPECT_FALSE(isOpen("WisdomBossTips"));
}

} // namespace
} // namespace zk
