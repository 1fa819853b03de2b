#include "protocol/Shop.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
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

// What lasts for a time goes on longer: the wisdom book, and a guardian that is worn.
bool prolong(PracticePlayer& player, const ShopConfig& goods, int count) {
    constexpr ItemId WisdomBook = 537067800;
    constexpr std::int64_t Week = 7 * 86400;
    auto now = std::int64_t(the<Clock>().now());
    if (goods.itemId == WisdomBook) {
        std::int64_t end = std::max(now, player.prop(RoleProp::wisdomBookLastTime));
        player.setProp(RoleProp::wisdomBookLastTime, end + Week * count);
        return true;
    }
    ItemRecord* worn = player.itemAt(GameDef::BAGTYPE_EQUIP, ObjType::slotOf(goods.itemId));
    if (!worn || worn->itemId != goods.itemId || goods.vanishTime <= 0) return false;
    worn->vanishTime = std::max(now, worn->vanishTime) + goods.vanishTime * count;
    player.send(GCItemChangeNotify{{*worn}});
    return true;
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
    if (!prolong(player, *goods, request.count))
        player.addItem(goods->itemId, goods->count * request.count, goods->bind.value_or(1));
    if (left >= 0) records[request.id].aloneCount = left - request.count;
    player.send(GCMallBuyRsp{request.id, records[request.id]});
}

} // namespace zk
