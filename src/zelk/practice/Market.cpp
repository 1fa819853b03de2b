#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "protocol/Trade.h"
#include "tables/Item.h"

#include <algorithm>

// The market: players and the people of the practice game sell to each other.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, BagFull = 4, NotUsable = 8, TooFew = 1521 };
constexpr int Lasts = 24 * 60 * 60, MostStalls = 20, PeoplesLots = 30;
constexpr int SellsOnceIn = 40; // seconds that a stall with a fair price waits, on average

struct Market {
    std::vector<ConsignItem> lots{};
    std::map<ItemSId, std::int64_t> ends{}; // server time in seconds
    ZK_FIELDS(lots, ends)
};
struct Deals {
    GCConsignDealRecordRsp records{};
    std::vector<ItemSId> collected{};
    ZK_FIELDS(records, collected)
};

// What the people of the game offer, with a fair price.
struct Goods {
    ItemId itemId;
    int count;
    std::int64_t price;
};
constexpr Goods Usual[] = {
    {0x200C0103, 5, 12},  {0x200C0204, 3, 20},  {0x200C0305, 2, 34},  {0x20050001, 20, 15}, {0x20050002, 20, 16},
    {0x20050003, 15, 17}, {0x20050004, 15, 15}, {0x20050008, 8, 25},  {0x20820002, 4, 40},  {0x20830001, 2, 90},
    {0x10115460, 1, 260}, {0x10414320, 1, 180}, {0x102131E0, 1, 120}, {0x10914320, 1, 210}, {0x20A00002, 1, 880},
};
std::int64_t fairPrice(ItemId item) {
    auto goods = std::ranges::find(Usual, item, &Goods::itemId);
    const ItemConfig* cfg = require<ItemConfig>().find(item);
    return goods != std::end(Usual) ? goods->price : 10 + (cfg ? cfg->quality * cfg->quality * 10 : 0);
}

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

Market& marketOf(PracticeServer& server) {
    Market& market = server.common.data<Market>();
    auto ofPeople = [](const ConsignItem& lot) { return practicePersonNumber(lot.playerId) > 0; };
    std::erase_if(market.lots, [&](const ConsignItem& lot) { // their stalls are cleared, a player's waits for him
        return ofPeople(lot) && market.ends[lot.itemData.sId] <= now();
    });
    for (auto many = std::ranges::count_if(market.lots, ofPeople); many < PeoplesLots; ++many) {
        const Goods& goods = Usual[std::size_t(randomInt(0, int(std::size(Usual)) - 1))];
        RoleRecord seller = practicePerson(randomInt(1, PracticePeople));
        ItemSId sId = server.newSerial();
        market.ends[sId] = now() + randomInt(Lasts / 4, Lasts);
        market.lots.push_back({.itemData = {.itemId = goods.itemId, .sId = sId, .count = goods.count, .bind = 1},
                               .price = std::max<std::int64_t>(1, goods.price * randomInt(80, 140) / 100),
                               .playerId = seller.playerId,
                               .playerName = seller.roleName});
    }
    for (ConsignItem& lot : market.lots) lot.timeLeft = market.ends[lot.itemData.sId] - now();
    return market;
}

ConsignItem* lotOf(Market& market, ItemSId sId) {
    auto lot = std::ranges::find(market.lots, sId, [](const ConsignItem& one) { return one.itemData.sId; });
    return lot == market.lots.end() ? nullptr : &*lot;
}

void tellStalls(PracticePlayer& player) {
    GCConsignBoothRsp own;
    for (const ConsignItem& lot : marketOf(player.server).lots)
        if (lot.playerId == player.role.playerId) own.itemList.push_back(lot);
    player.send(own);
}

// So many pieces change hands. The seller gets his gold wherever he is.
ConsignItem sell(PracticeServer& server, ItemSId sId, int count) {
    Market& market = server.common.data<Market>();
    ConsignItem& lot = *lotOf(market, sId);
    ConsignItem deal = lot;
    deal.itemData.count = count;
    deal.timeLeft.reset();
    if (PracticeRole* seller = server.roleOf(lot.playerId)) {
        seller->data<Deals>().records.sell.insert(seller->data<Deals>().records.sell.begin(), deal);
        PracticePlayer* there = server.player(lot.playerId);
        if (there) there->addProp(RoleProp::gold, lot.price * count);
        else seller->role.baseAttr[RoleProp::gold] += lot.price * count;
    }
    if ((lot.itemData.count -= count) <= 0)
        std::erase_if(market.lots, [sId](const ConsignItem& one) { return one.itemData.sId == sId; });
    return deal;
}

} // namespace

ZK_ANSWER(CGGetConsignItemsReq) { player.send(GCGetConsignItemsRsp{marketOf(player.server).lots}); }

ZK_ANSWER(CGConsignBuyReq) {
    const ConsignItem* lot = lotOf(marketOf(player.server), request.sId);
    if (!lot || request.count < 1 || request.count > lot->itemData.count || lot->timeLeft.value_or(0) <= 0)
        return player.error(TooFew);
    if (lot->playerId == player.role.playerId) return player.error(NotUsable);
    if (!player.pay(RoleProp::gold, lot->price * request.count)) return player.error(TooLittleGold);
    ConsignItem deal = sell(player.server, request.sId, request.count);
    player.giveItem(deal.itemData.itemId, request.count, deal.itemData.bind);
    auto& bought = player.data<Deals>().records.buy;
    bought.insert(bought.begin(), deal);
    player.send(GCConsignBuyRsp{request.sId, request.count});
}

// ---- what he keeps an eye on

ZK_ANSWER(CGGetConsignCollectReq) {
    GCGetConsignCollectRsp all;
    Market& market = marketOf(player.server);
    for (ItemSId sId : player.data<Deals>().collected)
        if (const ConsignItem* lot = lotOf(market, sId)) all.itemList.push_back(*lot);
    player.send(all);
}
ZK_ANSWER(CGConsignAddCollectReq) {
    auto& collected = player.data<Deals>().collected;
    if (!std::ranges::count(collected, request.sId)) collected.push_back(request.sId);
    player.send(GCConsignAddCollectRsp{request.sId});
}
ZK_ANSWER(CGConsignSubCollectReq) {
    std::erase(player.data<Deals>().collected, request.sId);
    player.send(GCConsignSubCollectRsp{request.sId});
}

// ---- his own stalls

ZK_ANSWER(CGConsignBoothReq) { tellStalls(player); }
ZK_ANSWER(CGConsignAddBoothReq) {
    ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, request.pos);
    Market& market = marketOf(player.server);
    auto own = std::ranges::count(market.lots, player.role.playerId, &ConsignItem::playerId);
    if (!item || request.count < 1 || request.count > item->count) return player.error(TooFew);
    if (!item->bind || request.price < 1 || request.price > 1000000 || own >= MostStalls)
        return player.error(NotUsable);
    ConsignItem lot{.itemData = *item,
                    .price = request.price,
                    .playerId = player.role.playerId,
                    .playerName = player.role.roleName};
    lot.itemData.count = request.count;
    lot.itemData.sId = player.server.newSerial();
    lot.itemData.bagType = lot.itemData.pos = 0;
    market.ends[lot.itemData.sId] = now() + Lasts;
    market.lots.push_back(lot);
    player.changeItem(*item, item->count - request.count);
    tellStalls(player);
}
ZK_ANSWER(CGConsignSubBoothReq) {
    Market& market = marketOf(player.server);
    const ConsignItem* lot = lotOf(market, request.sId);
    if (!lot || lot->playerId != player.role.playerId) return player.error(NotUsable);
    player.giveItem(lot->itemData.itemId, lot->itemData.count, lot->itemData.bind);
    std::erase_if(market.lots, [&](const ConsignItem& one) { return one.itemData.sId == request.sId; });
    tellStalls(player);
}
ZK_ANSWER(CGConsignReBoothReq) {
    Market& market = marketOf(player.server);
    const ConsignItem* lot = lotOf(market, request.sId);
    if (!lot || lot->playerId != player.role.playerId) return player.error(NotUsable);
    market.ends[request.sId] = now() + Lasts;
    tellStalls(player);
}
ZK_ANSWER(CGConsignDealRecordReq) { player.send(player.data<Deals>().records); }

// Who asks no more than twice what a thing is worth finds a buyer.
ZK_ON_SECOND {
    if (randomInt(1, SellsOnceIn) != 1) return;
    Market& market = player.server.common.data<Market>();
    for (const ConsignItem& lot : market.lots) {
        if (lot.playerId != player.role.playerId || lot.price > 2 * fairPrice(lot.itemData.itemId)) continue;
        if (market.ends[lot.itemData.sId] <= now()) continue;
        sell(player.server, lot.itemData.sId, randomInt(1, lot.itemData.count));
        return tellStalls(player);
    }
}

} // namespace zk
