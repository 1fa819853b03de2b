/*
 * Plays through the consignment market against a practice server, partly by sending requests
 * directly and partly by tapping the screen. A request goes out through MsgManager, and after a
 * short wait the tests read the outcome from client managers such as ConsignManager, RoleManager
 * and BagManager, so a list is as fresh as the last answer that filled it. Where a test has to
 * arrange or check the server's side, it uses the player's record there or a second player.
 * Starting states are named with startsWith before the game is entered, because later checks count
 * on their goods, such as the three stalls that come with "Market".
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "loaddata/Consign.h"
#include "module/modules/ConsignModule/SalesCell.h"
#include "practice/PracticeServer.h"
#include "protocol/Chat.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "protocol/Trade.h"
#include "state/activity/RankManager.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ConsignManager.h"
#include "state/shop/ShopManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"
#include "tables/Item.h"
#include "tables/Link.h"
#include "tables/Trade.h"

#include <algorithm>
#include <set>

using namespace zk;

class Market : public PlayerTest {
protected:
    ConsignManager& market = the<ConsignManager>();
    // The wait lets the answer arrive and be worked in, so that the next line of a test can read
    // the managers. Without it a test would compare the state from before the request.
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
    // The largest lot is the likeliest to hold the two pieces bought below. It is copied because
    // the purchase changes the list it comes from.
    ConsignItem lot = *std::ranges::max_element(market.getConsignItems(), {},
                                                [](const ConsignItem& one) { return one.itemData.count; });
    ItemId item = lot.itemData.itemId;
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::gold);
    int held = the<BagManager>().getItemCount(item);
    ask(CGConsignBuyReq{lot.itemData.sId, 2});
    // The price is for one piece: two pieces of a lot at 30 cost 60.
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 2 * lot.price);
    EXPECT_EQ(the<BagManager>().getItemCount(item), held + 2);
    ASSERT_EQ(market.getRccordList(ConsignManager::TYPE_BUY).size(), 1u);

    // Offered at a price of 1, so that a buyer is sure to find it cheap. The same 1 comes back in
    // the last check: the seller gets the full price in gold, with nothing held back.
    ask(CGConsignAddBoothReq{the<BagManager>().getItemPosByItemId(0x20050001), 1, 1});
    ASSERT_EQ(market.getStalls().size(), 1u);
    EXPECT_TRUE(comes([&] { return market.getStalls().empty(); }, 900)) << "somebody buys what is cheap";
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 2 * lot.price + 1);
}

TEST_F(Market, HasGoodsOfEachCategory) {
    enterGame();
    ask(CGGetConsignItemsReq{});
    std::set<int> offered;
    for (const ConsignItem& lot : market.getConsignItems()) offered.insert(market.getConsignType(lot.itemData.itemId));
    // Types whose "to" is zero are passed over, so they may be without goods. For the others the
    // row's number must be among the types that getConsignType gave for the lots.
    for (const auto& [key, type] : require<ConsignTypeConfig>())
        if (type.to) EXPECT_TRUE(offered.contains(int(key.number))) << type.name;
}

TEST_F(Market, OffersNothingWhoseTimeIsOver) {
    enterGame();
    OtherPlayer seller(server());
    seller->addItem(0x20050001, 1);
    // The odd price is the mark by which the lot is recognised later. Position 1 is where the
    // seller's one added item is expected to lie.
    seller.ask(CGConsignAddBoothReq{1, 1, 777777});
    // Asks anew at each call, since the client's list would otherwise still show the lot after its
    // time.
    auto isOffered = [&] {
        ask(CGGetConsignItemsReq{});
        return std::ranges::count(market.getConsignItems(), 777777, &ConsignItem::price) > 0;
    };
    EXPECT_TRUE(isOffered());
    // 73 hours are three days and one hour, or 262800 seconds.
    the<Clock>().advance(73 * 3600);
    EXPECT_FALSE(isOffered());
}

TEST_F(Market, NoStallIsDearerThanTheMall) {
    enterGame();
    ask(CGGetConsignItemsReq{});
    // Counts the pairs really compared. If no lot were sold in the mall as well, the loop would
    // check nothing and the test would pass without meaning.
    int compared = 0;
    for (const ConsignItem& lot : market.getConsignItems())
        for (int currency : {1, 2})
            if (const ShopConfig* sold = the<ShopManager>().getShopDeailByItemId(currency, lot.itemData.itemId)) {
                // The mall's price is for sold->count pieces, so the price of one piece is
                // multiplied instead of dividing the other and losing a remainder. With 10 pieces
                // for 50 in the mall, a lot may cost 5 (50 <= 50) but not 6 (60 > 50).
                EXPECT_LE(lot.price * sold->count, sold->price()) << sold->name;
                ++compared;
            }
    EXPECT_GT(compared, 10);
}

// A grown role, with the market open.
class MarketScreen : public Market {
protected:
    void SetUp() override {
        startsWith({"Bag", "Market"});
        enterGame();
        open("Consign");
        wait(1);
    }
    // Reads the client's value at each call; keep the result in a variable to compare before and
    // after.
    std::int64_t gold() const { return the<RoleManager>().getProp(RoleProp::gold); }
    // The player as the server holds him. Changes made here skip the requests, which lets a test
    // set up a purse or a bag directly.
    PracticePlayer& hero() { return *server().player(); }
};

TEST_F(MarketScreen, FindsKeepsAndBuys) {
    EXPECT_TRUE(sees("暂时没有相关商品哦")) << "he has marked nothing";
    tap("宝石");
    wait(.5);
    shot("market-parts");
    tap("防御宝石");
    wait(.5);
    shot("market-goods");
    tap("4级防御宝石");
    // Marks the goods as a favourite. The button then reads differently, so the next tap on the
    // same word reaches the category and no longer the button.
    tap("收藏");
    wait(.2);
    EXPECT_TRUE(sees("取消收藏"));
    tap("收藏"); // the category
    wait(.5);
    ASSERT_EQ(market.getCollectItems().size(), 1u);
    // A copy, since the name, price and item are still needed after the purchase has changed the
    // lists.
    ConsignItem lot = market.getCollectItems().front();
    tap("4级防御宝石");
    tap("购买", 2); // below the page, not its tab
    wait(.2);
    shot("market-buy");
    EXPECT_TRUE(sees(lot.playerName));
    std::int64_t before = gold();
    int held = the<BagManager>().getItemCount(lot.itemData.itemId);
    tap("购买", 2); // not the title
    wait(.3);
    EXPECT_EQ(gold(), before - lot.price);
    EXPECT_EQ(the<BagManager>().getItemCount(lot.itemData.itemId), held + 1);
    EXPECT_FALSE(isOpen("CellPop"));
}

// Who has bought something stands where he was in the list, and may buy the next.
TEST_F(MarketScreen, StaysInTheListAfterBuying) {
    GCGetConsignItemsRsp all;
    // Lots 1 to 16 hold two pieces each and cost 77701 to 77716, so a price on the screen names
    // its lot: 77710 is lot 10.
    for (int i = 1; i <= 16; ++i)
        all.itemList.push_back({{.itemId = 0x200C0204, .sId = ItemSId(i), .count = 2}, 77700 + i, "7", "", 3600});
    push(all);
    tap("宝石");
    wait(.5);
    tap("防御宝石");
    wait(1);
    drag({800, 220}, {800, 370});
    wait(1);
    // Uses the result of find directly, so the text must be on show when this is called.
    auto placeOf = [&](std::string_view text) { return find(text)->toScreen({}); };
    Point other = placeOf("77709");
    tap("77710");
    // The answer is pushed without a request: one piece of lot 10 is gone. Two pieces less one
    // leave the row standing; the second such answer brings it to zero and the row goes. The
    // neighbour's place on the screen shows that the list has not scrolled back either time.
    push(GCConsignBuyRsp{10, 1});
    wait(.5);
    EXPECT_EQ(placeOf("77709"), other);
    EXPECT_TRUE(sees("77710")) << "one is left";
    push(GCConsignBuyRsp{10, 1});
    wait(.5);
    EXPECT_EQ(placeOf("77709"), other);
    EXPECT_FALSE(sees("77710"));
}

TEST_F(MarketScreen, SortsAndShowsCategoriesAgainAfterReopening) {
    tap("成长材料");
    wait(.5);
    tap("进阶材料");
    wait(.5);
    // Takes texts of up to three digits for prices, in the order in which texts() gives them.
    // Other short numbers on the screen are gathered too, which does no harm as the results are
    // just compared with each other.
    auto prices = [&] {
        std::vector<int> all;
        for (const std::string& text : texts())
            if (text.size() < 4 && text.find_first_not_of("0123456789") == text.npos) all.push_back(std::stoi(text));
        return all;
    };
    std::vector<int> rising = prices();
    tap("价格↑");
    wait(.5);
    EXPECT_TRUE(sees("价格↓"));
    // Proves that the order has changed, not that it is falling.
    EXPECT_NE(prices(), rising);
    close("Consign");
    open("Consign");
    wait(1);
    EXPECT_TRUE(sees("资质丹")) << "the parts of the category stay, also once the goods have come";
}

// Any step, as its menu says; the other conditions count.
TEST_F(MarketScreen, SearchesForEquipment) {
    tap("搜索");
    wait(.2);
    shot("market-search");
    tap("白色");
    wait(.2);
    shot("market-search-list");
    // The list opened by tapping the current quality offers the others; choosing one puts it in
    // place of the white one, which the reset at the end brings back.
    tap("紫色");
    tap("搜索装备");
    wait(.5);
    shot("market-found");
    EXPECT_FALSE(isOpen("SearchPop"));
    EXPECT_TRUE(sees("落霞剑"));
    tap("搜索");
    wait(.2);
    EXPECT_TRUE(sees("紫色")) << "the conditions stay";
    tap("重置");
    EXPECT_TRUE(sees("白色"));
}

TEST_F(MarketScreen, SellsWhatIsPutUpOnce) {
    tap("出售");
    wait(1);
    EXPECT_TRUE(sees("已上架：3件"));
    tap("装备");
    wait(1);
    // Noted before the sale, so that the server's bag can be checked for a gap at the same place.
    int pos = the<BagManager>().getItemPosByItemId(0x1F104000);
    std::int64_t tael = the<RoleManager>().getProp(RoleProp::tael);
    shot("market-sale");
    tapAt({908, 545}); // the first one
    wait(.2);
    tapAt({654, 302}); // the price
    wait(.2);
    for (auto digit : {"4", "8", "0"}) tap(digit);
    shot("market-put-up");
    tap("确定");
    wait(.2);
    tap("上架");
    wait(.2);
    shot("market-ask");
    // Clears the record of sent requests, so that the count below covers the last tap alone and
    // would show a request sent twice.
    forgetSent();
    tap("上架出售");
    wait(.3);
    ASSERT_EQ(sent<CGConsignAddBoothReq>(), 1);
    EXPECT_EQ(last<CGConsignAddBoothReq>().price, 480);
    // Putting the goods up costs a deposit of 100 tael, paid at once.
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::tael), tael - 100);
    EXPECT_FALSE(hero().itemAt(GameDef::BAGTYPE_BAG, pos));
    EXPECT_TRUE(sees("已上架：4件"));

    tap("玄甲战刃");
    wait(.2);
    shot("market-take-down");
    tap("下架");
    wait(.3);
    EXPECT_TRUE(sees("已上架：3件"));
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::tael), tael) << "with the goods the deposit comes back";
    EXPECT_EQ(the<BagManager>().getItemCount(0x1F104000), 1);

    tap("交易记录");
    wait(1);
    shot("market-records");
    EXPECT_TRUE(sees("坐骑资质丹"));
    close("ConsignRecordPop");
    tap("发广告");
    wait(.5);
    shot("market-advert");
    auto advertise = [&] {
        tap("5  发广告");
        wait(.2);
        tap("发广告"); // the answer
        wait(1);
    };
    advertise();
    EXPECT_TRUE(sees("请先选择要发广告的商品"));
    tap("5级攻击宝石");
    // An advert costs 5 gold. With 4 it must fail although goods are now chosen; with 5 it goes
    // through.
    hero().setProp(RoleProp::gold, 4);
    advertise();
    EXPECT_FALSE(sees("广告发布成功")) << "nobody has read it";
    hero().setProp(RoleProp::gold, 5);
    wait(5);
    advertise();
    waitFor("广告发布成功");
}

// What is on sale keeps what has been made of it, and waits for room in the bag.
TEST_F(MarketScreen, NothingIsLostWithAFullBag) {
    // Points into the server's record. The blade leaves the bag with the next request, so from
    // then on it is found by its stall id or its item id.
    ItemRecord* blade = hero().itemAt(GameDef::BAGTYPE_BAG, the<BagManager>().getItemPosByItemId(0x1F104000));
    blade->level = 9;
    ask(CGConsignAddBoothReq{blade->pos, 1, 500});
    // The new stall is the last in the list, behind the three that were there from the start.
    ItemSId sId = market.getStalls().back().itemData.sId;
    // Adds single pieces until the server refuses one, which means that no place is left.
    while (hero().addItem(0x10115460, 1)) {
    }
    std::int64_t before = gold();
    // Both requests need a place in the bag and must change nothing: the stall stays the fourth,
    // and no gold is taken for goods that could not be handed over.
    ask(CGConsignSubBoothReq{sId});
    ask(CGConsignBuyReq{market.getConsignItems().front().itemData.sId, 1});
    EXPECT_EQ(market.getStalls().size(), 4u);
    EXPECT_EQ(gold(), before);
    // Taking one piece away frees the one place that the blade needs.
    hero().takeItem(0x10115460, 1);
    ask(CGConsignSubBoothReq{sId});
    EXPECT_EQ(market.getStalls().size(), 3u);
    int pos = the<BagManager>().getItemPosByItemId(0x1F104000);
    // Position 0 means that the item is not in the bag.
    ASSERT_TRUE(pos);
    EXPECT_EQ(the<BagManager>().getBagDataByPos(pos)->getLevel(), 9);
}

// Enters without a prepared state, so stalls, records and adverts are all empty and each page must
// show its own notice.
TEST_F(Market, HasAWordForWhoSellsNothingYet) {
    enterGame();
    open("Consign");
    wait(1);
    tap("出售");
    waitFor("点击即可上架出售");
    shot("market-nothing");
    tap("交易记录");
    waitFor("暂无记录");
    shot("market-no-records");
    close("ConsignRecordPop");
    tap("发广告");
    waitFor("没有出售中的商品");
    shot("market-no-adverts");
}

// Whoever looks for a thing and follows a way to the market finds it there.
TEST_F(Market, SellsWhatItsLinksPromise) {
    enterGame();
    ask(CGGetConsignItemsReq{});
    // Walks from each item through its source links to those that lead to the "Consign" module,
    // and wants at least one lot of that very item. Link ids without a row are passed over.
    for (const auto& [key, item] : require<ItemConfig>())
        for (int linkId : item.source)
            if (const LinkConfig* link = require<LinkConfig>().find(linkId); link && link->params.module == "Consign")
                EXPECT_TRUE(std::ranges::count(market.getConsignItems(), ItemId(key.number),
                                               [](const ConsignItem& lot) { return lot.itemData.itemId; }))
                    << item.name;
}

TEST_F(Market, OpensFromTheMainScreen) {
    startsWith({"Market", "Main"});
    enterMainScreen();
    tapAt({45, 65}); // the menu, and with it all icons
    wait(1);
    tap("寄售");
    wait(.5);
    EXPECT_TRUE(isOpen("Consign"));
    close("Consign");
    tap("活动");
    wait(1.1);
    tap("全服拍卖");
    wait(.5);
    EXPECT_TRUE(isOpen("CrossServiceSale"));
}

TEST_F(Market, TellsHowLongAThingIsOnSale) {
    // Time that has run out shows as zero, not as a negative number. Below a day the clock form is
    // used, up to 86399 seconds; from there whole days count, so 90000 seconds, which are 25
    // hours, give one day and the odd hour is dropped.
    const std::pair<double, std::string> Texts[] = {
        {-5, "00:00:00"}, {3599, "00:59:59"}, {86399, "23:59:59"}, {90000, "1天"}};
    for (const auto& [seconds, text] : Texts) EXPECT_EQ(SalesCell::timeText(seconds), text);
}

// Others read it in the chat, and buy from there. So does the player with what people advertise.
TEST_F(Market, AdvertisesInTheChat) {
    startsWith({"Market"});
    enterMainScreen();
    // Fetches the player's own stalls, which the advert below picks from.
    ask(CGConsignBoothReq{});
    ASSERT_EQ(market.getStalls().size(), 3u);
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::gold);
    ask(CGConsignADReq{market.getStalls().front().itemData.sId});
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), gold - 5);
    open("Chat");
    waitFor("[5级攻击宝石]");
    wait(.5);
    shot("market-chat");
    close("Chat");

    ask(CGGetConsignItemsReq{});
    auto lot = std::ranges::find(market.getConsignItems(), 0x200C0204u,
                                 [](const ConsignItem& one) { return one.itemData.itemId; });
    // A link in the chat carries the lot's id behind "<a>". Following it must open the purchase
    // window of that lot, without the market screen being open.
    the<ChatManager>().chatInfoLinkto("<a>" + std::to_string(lot->itemData.sId));
    wait(.3);
    ASSERT_TRUE(isOpen("CellPop"));
    EXPECT_TRUE(sees(lot->playerName));
    shot("market-advertised");
}

TEST_F(Market, RankingsHoldThePlayerAmongOthers) {
    enterGame();
    ask(CGGetPlayerRankingInfoReq{});
    auto& ranks = the<RankManager>();
    const PlayerId& own = the<RoleManager>().getPlayerId();
    EXPECT_EQ(ranks.getRankingData(RankType::powerType).size(), 100u);
    int rank = ranks.getRankByRankLink(RankType::powerType, own);
    // Rank 0 would mean that the player is not in the list; the rows around him are worth reading
    // once he is.
    ASSERT_GT(rank, 0);
    for (const RankRow& row : ranks.getSelfRankList(RankType::powerType)) {
        auto values = ranks.packRankValueList(RankType::powerType, row);
        EXPECT_EQ(values.power, values.truePower) << values.name;
    }
}
