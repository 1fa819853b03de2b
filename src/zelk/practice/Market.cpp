/*
 * Runs one market for the whole server, on which players and the people of the game offer goods
 * for gold. The lots and their end times lie in the server's common data; marketOf() brings them
 * up to date before nearly every use, by clearing, refilling and renewing the time left. offer()
 * puts a lot up, sell() and clear() take from it or remove it. Buying and stalling work out the
 * new bag first, then take the payment, and only then set the bag, so a refusal changes nothing.
 * Each player's MarketBook keeps his deals and the lots he watches.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/People.h"
#include "practice/Trade.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjType.h"
#include "protocol/Trade.h"
#include "tables/Item.h"

#include <algorithm>

// The market: players and the people of the practice game sell to each other.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, BagFull = 4, NotUsable = 8, TooFew = 1521 };
// Names without a number go on from the one before: Sold is 129002, NoPlace 129006 and OwnGoods
// 129007. Sold also answers who reaches for a stall that isn't his.
enum MarketError : int { TooFewTaels = 129001, Sold, WrongPrice = 129005, NoPlace, OwnGoods };
// The 160 lots are just enough to show everything once: 4 * 6 gems, 36 usual goods and at most 5 *
// 2 * 10 pieces of equipment. Who adds to these lists has to raise it too, or the last pieces may
// not appear.
constexpr int Hour = 60 * 60, Lasts = 72 * Hour, MostStalls = 20, PeoplesLots = 160;
constexpr int Deposit = 100, AdvertPrice = 5; // taels that come back with the goods or their price, and gold
// For one piece, not for the whole lot.
constexpr std::int64_t HighestPrice = 9999999;
constexpr std::size_t MostRecords = 50;
constexpr int SellsOnceIn = 40; // seconds that a stall with a fair price waits, on average
// Seconds for each player until the market first advertises to all, and between later adverts.
constexpr int FirstAdvert = 70, AdvertEvery = 420;

// Each lot has its end under the same serial number. The end is what counts; timeLeft in a lot is
// only derived from it and is as old as the last marketOf().
struct Market {
    std::vector<ConsignItem> lots{};
    std::map<ItemSId, std::int64_t> ends{}; // server time in seconds
    ZK_FIELDS(lots, ends)
};
struct Adverts {
    int untilNext = FirstAdvert;
};
// The deals are kept as the message that shows them. The serials he watches may outlive their lots
// and are sorted out when used.
struct MarketBook {
    GCConsignDealRecordRsp records{};
    std::vector<ItemSId> collected{};
    ZK_FIELDS(records, collected)
};

// What the people of the game offer beside equipment, with a fair price.
struct Goods {
    ItemId itemId;
    // Laid out in full when none of the kind is on sale; a further lot holds a random number from
    // 1 up to this.
    int count;
    // Gold for a single piece.
    std::int64_t price;
};
constexpr Goods Usual[] = {
    {0x20050001, 20, 12}, {0x20050002, 20, 16}, {0x20050003, 15, 17}, {0x20050004, 15, 15}, {0x20050008, 8, 25},
    {0x20820002, 4, 40},  {0x20820003, 3, 42},  {0x20830001, 2, 90},  {0x20830002, 2, 90},  {0x20810001, 10, 8},
    {0x20600001, 12, 8},  {0x20600002, 10, 8},  {0x20A00002, 1, 320}, {0x20A10002, 1, 320}, {0x20700002, 1, 520},
    {0x20E16101, 10, 5},  {0x30120002, 20, 3},  {0x20040002, 3, 28},  {0x20E19001, 9, 6},   {0x20020062, 5, 16},
    {0x21000002, 1, 60},  {0x21000003, 1, 150}, {0x21000004, 1, 420}, {0x21000005, 1, 990}, {0x1F104000, 1, 110},
    {0x1F204000, 1, 105}, {0x1F304000, 1, 100}, {0x1F404000, 1, 95},  {0x1F504000, 1, 115}, {0x1F604000, 1, 125},
    {0x165030A0, 1, 60},  {0x169030A0, 1, 60},  {0x171030A0, 1, 60},  {0x164041E0, 1, 180}, {0x168041E0, 1, 180},
    {0x170041E0, 1, 180},
};
constexpr std::int64_t GemPrices[] = {8, 16, 32, 64, 128, 256}; // by level; two make the next one
constexpr int GemColours = 4;
constexpr std::pair<int, int> Equipment[] = {{1, 1}, {2, 10}, {3, 30}, {4, 50}, {5, 70}}; // quality and level
constexpr int Slots = 10;                                                                 // for equipment

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// The pointer leads into the list of lots. Adding or removing one, which marketOf() may do as
// well, makes it invalid.
ConsignItem* lotOf(Market& market, ItemSId sId) {
    auto lot = std::ranges::find(market.lots, sId, [](const ConsignItem& one) { return one.itemData.sId; });
    return lot == market.lots.end() ? nullptr : &*lot;
}

// Puts up a lot under a new serial number and records when it ends. A negative time makes one that
// is already over. The price is for one piece.
ConsignItem& offer(PracticeServer& server, ItemRecord item, std::int64_t price, const RoleRecord& seller, int lasts) {
    Market& market = server.common.data<Market>();
    item.sId = server.newSerial();
    while (lotOf(market, item.sId)) item.sId = server.newSerial(); // lots outlast a server, its numbers don't
    // The goods have left their bag, so its place no longer means anything.
    item.bagType = item.pos = 0;
    market.ends[item.sId] = now() + lasts;
    return market.lots.emplace_back(ConsignItem{.itemData = item,
                                                .price = price,
                                                .playerId = seller.playerId,
                                                .playerName = seller.roleName,
                                                .timeLeft = lasts});
}

// Better quality may bring more marks: quality 5 draws 0 to 3, while quality 2 and below get none.
ItemRecord pieceOf(ItemId id) {
    int marks = randomInt(0, std::max(0, ObjType::qualityOf(id) - 2));
    return {.itemId = id, .count = 1, .bind = 1, .extraAttrList = practiceBestAttributes(id, marks)};
}

// The colour goes into the second lowest byte and the level into the lowest: colour 2 at level 4
// is 0x200C0204.
ItemId gemOf(int colour, int level) { return ItemId(0x200C0000 | colour << 8 | level); }

// Of the usual goods, of gems and of all equipment there is always one, so that who searches finds; the rest is mostly
// equipment.
ItemRecord nextGoods(const Market& market) {
    // Counts the lots of players too, so a kind that one of them sells isn't added for its own
    // sake.
    auto isMissing = [&](ItemId id) {
        return std::ranges::none_of(market.lots, [id](const ConsignItem& lot) { return lot.itemData.itemId == id; });
    };
    std::vector<ItemId> pieces;
    // Tries a hundred combinations and keeps those that the item table knows.
    for (auto [quality, level] : Equipment)
        for (int career : {1, 2})
            for (int slot = 1; slot <= Slots; ++slot)
                if (ItemId id = ObjType::equip(slot, career, quality, level); require<ItemConfig>().find(id))
                    pieces.push_back(id); // the plainest are not made for each place
    // The order sets what is refilled first: gems, then the usual goods, then equipment, and
    // chance only when no kind is missing.
    for (int colour = 1; colour <= GemColours; ++colour)
        for (int level = 1; level <= int(std::size(GemPrices)); ++level)
            if (ItemId gem = gemOf(colour, level); isMissing(gem)) return {.itemId = gem, .count = 4, .bind = 1};
    for (const Goods& goods : Usual)
        if (isMissing(goods.itemId)) return {.itemId = goods.itemId, .count = goods.count, .bind = 1};
    if (auto piece = std::ranges::find_if(pieces, isMissing); piece != pieces.end()) return pieceOf(*piece);
    // Two draws out of three give a piece of equipment, the third one of the usual goods.
    if (randomInt(1, 3) > 1) return pieceOf(pieces[std::size_t(randomInt(0, int(pieces.size()) - 1))]);
    const Goods& goods = Usual[randomInt(0, int(std::size(Usual)) - 1)];
    return {.itemId = goods.itemId, .count = randomInt(1, goods.count), .bind = 1};
}

// The way to the lots for whoever needs a correct timeLeft. It may remove and add lots, so
// pointers taken earlier must not be used after it.
Market& marketOf(PracticeServer& server) {
    Market& market = server.common.data<Market>();
    auto ofPeople = [](const ConsignItem& lot) { return practicePersonNumber(lot.playerId) > 0; };
    std::erase_if(market.lots, [&](const ConsignItem& lot) { // their stalls are cleared, a player's waits for him
        return ofPeople(lot) && market.ends[lot.itemData.sId] <= now();
    });
    // Has to follow the clearing of lots, as it drops every end whose lot is gone.
    std::erase_if(market.ends, [&](const auto& end) { return !lotOf(market, end.first); });
    // Only lots of the people are counted, so the stalls of players don't shrink the supply.
    for (auto many = std::ranges::count_if(market.lots, ofPeople); many < PeoplesLots; ++many) {
        ItemRecord goods = nextGoods(market);
        // Between the fair price and a fifth above it, rounded down: 16 at 115 percent is 18.
        std::int64_t price = practiceFairPrice(goods.itemId) * randomInt(100, 120) / 100; // they buy for less
        // Each lasts between 9 and 72 hours, so that a market filled at one moment doesn't empty
        // at one moment.
        offer(server, goods, price, practicePerson(randomInt(1, PracticePeople)), randomInt(Lasts / 8, Lasts));
    }
    for (ConsignItem& lot : market.lots) lot.timeLeft = market.ends[lot.itemData.sId] - now();
    return market;
}

// What can be bought; a player's stall whose time is over waits for its owner.
void tellGoods(PracticePlayer& player) {
    GCGetConsignItemsRsp all{marketOf(player.server).lots};
    // Takes them out of the copy to be sent; the market keeps them.
    std::erase_if(all.itemList, [](const ConsignItem& lot) { return lot.timeLeft.value_or(0) <= 0; });
    player.send(all);
}

// Unlike tellGoods this shows stalls whose time is over as well, for he must see them to take them
// back or offer them again.
void tellStalls(PracticePlayer& player) {
    GCConsignBoothRsp own;
    for (const ConsignItem& lot : marketOf(player.server).lots)
        if (lot.playerId == player.role.playerId) own.itemList.push_back(lot);
    player.send(own);
}

// The newest deal stands first, so with the fifty-first the oldest falls out at the end.
void remember(std::vector<ConsignItem>& records, const ConsignItem& deal) {
    records.insert(records.begin(), deal);
    if (records.size() > MostRecords) records.pop_back();
}

// Ends a lot and returns the deposit, whether it is sold out or taken down. The lot must exist.
void clear(PracticeServer& server, ItemSId sId) {
    Market& market = server.common.data<Market>();
    // Comes first because the seller is read from the lot that the next line removes.
    practicePay(server, lotOf(market, sId)->playerId, RoleProp::tael, Deposit);
    std::erase_if(market.lots, [sId](const ConsignItem& one) { return one.itemData.sId == sId; });
    market.ends.erase(sId);
}

// So many pieces change hands.
ConsignItem sell(PracticeServer& server, ItemSId sId, int count) {
    // Callers have made sure that the lot exists and holds at least count pieces. With 5 on sale
    // and 2 sold, 3 stay; at 0 the lot is cleared, and pointers to it are void.
    ConsignItem& lot = *lotOf(server.common.data<Market>(), sId);
    // The copy is what goes into the records, since the lot itself may be gone at the end.
    ConsignItem deal = lot;
    deal.itemData.count = count;
    deal.timeLeft.reset();
    // A seller without a role on this server gets neither a record nor gold.
    if (PracticeRole* seller = server.roleOf(lot.playerId)) {
        remember(seller->data<MarketBook>().records.sell, deal);
        practicePay(server, lot.playerId, RoleProp::gold, lot.price * count);
    }
    if ((lot.itemData.count -= count) <= 0) clear(server, sId);
    return deal;
}

void advertise(PracticeServer& server, const ConsignItem& lot, const PlayerInfo& seller) {
    std::string id = std::to_string(lot.itemData.sId), price = std::to_string(lot.price);
    practiceTellAll(server,
                    GCChatWordNotify{.channel = ENUM::CHAT_CHANNEL::WORLD,
                                     .playerInfo = seller,
                                     .message = "低价寄售<a>" + id + "</a>×" + std::to_string(lot.itemData.count) +
                                                "，每件只要" + price + "元宝，先到先得！",
                                     .itemList = {lot.itemData}});
}

} // namespace

// Serves twice: it sets what the people ask, and it is the most a player may ask if his stall is
// to find a buyer. Gems go by level and usual goods by their list. Other things cost 10 plus ten
// times the square of their quality, so quality 4 makes 170 and an unknown item 10.
std::int64_t practiceFairPrice(ItemId item) {
    for (int colour = 1; colour <= GemColours; ++colour)
        for (int level = 1; level <= int(std::size(GemPrices)); ++level)
            if (item == gemOf(colour, level)) return GemPrices[level - 1];
    auto goods = std::ranges::find(Usual, item, &Goods::itemId);
    const ItemConfig* cfg = require<ItemConfig>().find(item);
    return goods != std::end(Usual) ? goods->price : 10 + (cfg ? cfg->quality * cfg->quality * 10 : 0);
}

ZK_ANSWER(CGGetConsignItemsReq) { tellGoods(player); }

ZK_ANSWER(CGConsignBuyReq) {
    // Renews the time left, on which the next check relies.
    Market& market = marketOf(player.server);
    const ConsignItem* lot = lotOf(market, request.sId);
    bool isThere = lot && lot->timeLeft.value_or(0) > 0;
    if (!isThere || request.count < 1 || request.count > lot->itemData.count) {
        // A lot that is gone or over is reported as Sold, a wrong number of pieces as TooFew with
        // the item's id.
        player.error(isThere ? int(TooFew) : int(Sold), isThere ? lot->itemData.itemId : 0);
        return tellGoods(player); // somebody was faster: so it is now
    }
    if (lot->playerId == player.role.playerId) return player.error(OwnGoods);
    ItemRecord goods = lot->itemData;
    goods.count = request.count;
    // Only works out how the bag would look, and yields nothing if the goods don't fit. The room
    // is tested before paying, so a full bag costs no gold.
    auto bag = practiceBagAfter(player, {}, {goods});
    if (!bag) return player.error(BagFull);
    if (!player.pay(RoleProp::gold, lot->price * request.count)) return player.error(TooLittleGold);
    practiceSetBag(player, *bag);
    // Copied now, because selling the last piece removes the lot that the pointer leads to.
    PlayerId seller = lot->playerId;
    remember(player.data<MarketBook>().records.buy, sell(player.server, request.sId, request.count));
    player.send(GCConsignBuyRsp{request.sId, request.count});
    if (PracticePlayer* there = player.server.player(seller)) tellStalls(*there);
}

// ---- what he keeps an eye on

ZK_ANSWER(CGGetConsignCollectReq) {
    GCGetConsignCollectRsp all;
    Market& market = marketOf(player.server);
    // Watched lots that no longer exist are left out of the answer.
    for (ItemSId sId : player.data<MarketBook>().collected)
        if (const ConsignItem* lot = lotOf(market, sId)) all.itemList.push_back(*lot);
    player.send(all);
}
ZK_ANSWER(CGConsignAddCollectReq) {
    auto& collected = player.data<MarketBook>().collected;
    Market& market = marketOf(player.server);
    if (!lotOf(market, request.sId)) return player.error(Sold);
    // Drops lots that are gone and the same serial if already watched, so the list holds no
    // duplicates and the new one stands last.
    std::erase_if(collected, [&](ItemSId sId) { return !lotOf(market, sId) || sId == request.sId; });
    collected.push_back(request.sId);
    player.send(GCConsignAddCollectRsp{request.sId});
}
ZK_ANSWER(CGConsignSubCollectReq) {
    // A serial that he doesn't watch is confirmed all the same.
    std::erase(player.data<MarketBook>().collected, request.sId);
    player.send(GCConsignSubCollectRsp{request.sId});
}

// ---- his own stalls

ZK_ANSWER(CGConsignBoothReq) { tellStalls(player); }
// Moves goods from his bag to a new stall, against a deposit.
ZK_ANSWER(CGConsignAddBoothReq) {
    const ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, request.pos);
    // Stalls whose time is over count as well until he takes them down.
    auto own = std::ranges::count(marketOf(player.server).lots, player.role.playerId, &ConsignItem::playerId);
    if (!item || request.count < 1 || request.count > item->count) return player.error(TooFew, item ? item->itemId : 0);
    // Goods with a bind of 0 can't be offered; the lots that the market makes itself carry 1.
    if (!item->bind) return player.error(NotUsable);
    if (request.price < 1 || request.price > HighestPrice) return player.error(WrongPrice);
    if (own >= MostStalls) return player.error(NoPlace);
    ItemRecord goods = *item;
    goods.count = request.count;
    // Taking something out needs no room, and the count was checked above. The bag is set only
    // after the deposit is paid.
    auto bag = practiceBagAfter(player, {goods}, {});
    if (!player.pay(RoleProp::tael, Deposit)) return player.error(TooFewTaels);
    practiceSetBag(player, *bag);
    offer(player.server, goods, request.price, player.role, Lasts);
    tellStalls(player);
}
// Also the way to get back goods whose time is over. The deposit returns with them through
// clear().
ZK_ANSWER(CGConsignSubBoothReq) {
    const ConsignItem* lot = lotOf(marketOf(player.server), request.sId);
    if (!lot || lot->playerId != player.role.playerId) return player.error(Sold);
    auto bag = practiceBagAfter(player, {}, {lot->itemData});
    if (!bag) return player.error(BagFull); // and the goods stay where they are
    practiceSetBag(player, *bag);
    clear(player.server, request.sId);
    tellStalls(player);
}
// Starts a full 72 hours from now; what was left isn't added. It costs no second deposit and
// revives a stall whose time was over.
ZK_ANSWER(CGConsignReBoothReq) {
    Market& market = marketOf(player.server);
    const ConsignItem* lot = lotOf(market, request.sId);
    if (!lot || lot->playerId != player.role.playerId) return player.error(Sold);
    market.ends[request.sId] = now() + Lasts;
    tellStalls(player);
}
ZK_ANSWER(CGConsignDealRecordReq) { player.send(player.data<MarketBook>().records); }

ZK_ANSWER(CGConsignADReq) {
    const ConsignItem* lot = lotOf(marketOf(player.server), request.sId);
    // A stall that is over can't be advertised, as nobody could buy from it.
    if (!lot || lot->playerId != player.role.playerId || lot->timeLeft.value_or(0) <= 0) return player.error(Sold);
    if (!player.pay(RoleProp::gold, AdvertPrice)) return player.error(TooLittleGold);
    advertise(player.server, *lot, practiceInfo(player));
}
// Lets anyone who saw an advert look at the lot as it is now, which may hold fewer pieces or be
// gone.
ZK_ANSWER(CGCheckADGoodsReq) {
    const ConsignItem* lot = lotOf(marketOf(player.server), request.sId);
    if (!lot || lot->timeLeft.value_or(0) <= 0) return player.error(Sold);
    player.send(GCCheckADGoodsRsp{*lot});
}

// A grown role trades already: some goods are on sale, and one has found no buyer.
ZK_NEW_ROLE {
    for (ItemId piece : {0x1F104000u, 0x1F304000u, 0x1F604000u}) player.addItem(piece, 1);
    player.addItem(0x21000003, 1);
    player.addItem(0x30120002, 30);
    constexpr std::pair<Goods, int> Own[] = {
        {{0x200C0105, 2, 150}, 50 * Hour}, {{0x20A00002, 1, 380}, 20 * Hour}, {{0x20050001, 30, 40}, -Hour}};
    for (const auto& [goods, left] : Own)
        offer(player.server, {.itemId = goods.itemId, .count = goods.count, .bind = 1}, goods.price, player.role, left);
    const RoleRecord other = practicePerson(7);
    auto deal = [](ItemId item, int count, std::int64_t price, const RoleRecord& seller) {
        // The empty last value leaves the time open, as sell() does for a finished deal.
        return ConsignItem{{.itemId = item, .count = count, .bind = 1}, price, seller.playerId, seller.roleName, {}};
    };
    player.data<MarketBook>().records = {{deal(0x20830001, 2, 92, other), deal(0x200C0204, 3, 60, other)},
                                         {deal(0x20050002, 20, 17, player.role)}};
}

// Who asks no more than a thing is worth finds a buyer.
ZK_ON_SECOND {
    Market& market = player.server.common.data<Market>();
    int& untilAdvert = player.data<Adverts>().untilNext;
    if (--untilAdvert == 0) {
        untilAdvert = AdvertEvery;
        std::vector<const ConsignItem*> lots;
        // Only the people's lots are drawn here; a player's own is advertised when he pays for it.
        // The pointers are good for this one use, as the next marketOf() may void them.
        for (const ConsignItem& lot : marketOf(player.server).lots)
            if (practicePersonNumber(lot.playerId)) lots.push_back(&lot);
        if (lots.empty()) return;
        const ConsignItem& lot = *lots[std::size_t(randomInt(0, int(lots.size()) - 1))];
        return advertise(player.server, lot, *practiceOther(lot.playerId));
    }
    if (randomInt(1, SellsOnceIn) != 1) return;
    for (const ConsignItem& lot : market.lots) {
        // The first of his stalls that asks no more than the fair price is the one that sells.
        if (lot.playerId != player.role.playerId || lot.price > practiceFairPrice(lot.itemData.itemId)) continue;
        // Looks at the end itself, because the market was fetched here without renewing timeLeft.
        if (market.ends[lot.itemData.sId] <= now()) continue;
        sell(player.server, lot.itemData.sId, randomInt(1, lot.itemData.count));
        // Must leave the loop at once: sell() may have removed the very lot it stands on. So one
        // lucky draw sells from one stall.
        return tellStalls(player);
    }
}

} // namespace zk
