#include "protocol/Shop.h"

#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "tables/Shop.h"

#include <algorithm>

// Buying in the shops.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, SoldOut = 8 };

// How many a player may buy, below 0 for any number.
int limitOf(const ShopConfig& goods) {
    for (int limit : {goods.aloneCount.value_or(-1), goods.aloneAllCount, goods.aloneWeekCount})
        if (limit > 0) return limit;
    return -1;
}

} // namespace

ZK_ANSWER(CGMallDataReq) { player.send(player.data<GCMallDataRsp>()); }

ZK_ANSWER(CGMallBuyReq) {
    const ShopConfig* goods = require<ShopConfig>().find(request.id);
    if (!goods || request.count < 1) return;
    auto& records = player.data<GCMallDataRsp>().mallDataMap;
    int limit = limitOf(*goods), left = records.contains(request.id) ? records[request.id].aloneCount : limit;
    if (left >= 0 && left < request.count) return player.error(SoldOut);
    if (!player.pay(goods->buyPriceType, goods->price() * request.count)) return player.error(TooLittleGold);
    player.addItem(goods->itemId, goods->count * request.count, goods->bind.value_or(1));
    if (left >= 0) records[request.id].aloneCount = left - request.count;
    player.send(GCMallBuyRsp{request.id, records[request.id]});
}

} // namespace zk
