#include "protocol/RoleProp.h"
#include "protocol/Trade.h"
#include "state/activity/RankManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ConsignManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

using namespace zk;

class Market : public PlayerTest {
protected:
    ConsignManager& market = the<ConsignManager>();
    template <class Request> void ask(const Request& request) {
        the<MsgManager>().request(request);
        wait(.1);
    }
};

TEST_F(Market, BuysAndSells) {
    startsWith({"Bag"});
    enterGame();
    ask(CGGetConsignItemsReq{});
    ASSERT_FALSE(market.getConsignItems().empty());
    ConsignItem lot = *std::ranges::max_element(market.getConsignItems(), {},
                                                [](const ConsignItem& one) { return one.itemData.count; });
    ItemId item = lot.itemData.itemId;
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::gold);
    int held = the<BagManager>().getItemCount(item);
    ask(CGConsignBuyReq{lot.itemData.sId, 2});
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 2 * lot.price);
    EXPECT_EQ(the<BagManager>().getItemCount(item), held + 2);
    ASSERT_EQ(market.getRccordList(ConsignManager::TYPE_BUY).size(), 1u);

    ask(CGConsignAddBoothReq{the<BagManager>().getItemPosByItemId(0x20050001), 1, 1});
    ASSERT_EQ(market.getStalls().size(), 1u);
    EXPECT_TRUE(comes([&] { return market.getStalls().empty(); }, 900)) << "somebody buys what is cheap";
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 2 * lot.price + 1);
}

TEST_F(Market, RankingsHoldThePlayerAmongOthers) {
    enterGame();
    ask(CGGetPlayerRankingInfoReq{});
    auto& ranks = the<RankManager>();
    const PlayerId& own = the<RoleManager>().getPlayerId();
    EXPECT_EQ(ranks.getRankingData(RankType::powerType).size(), 100u);
    int rank = ranks.getRankByRankLink(RankType::powerType, own);
    ASSERT_GT(rank, 0);
    for (const RankRow& row : ranks.getSelfRankList(RankType::powerType)) {
        auto values = ranks.packRankValueList(RankType::powerType, row);
        EXPECT_EQ(values.power, values.truePower) << values.name;
    }
}
