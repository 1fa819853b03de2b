#include "protocol/Shop.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Days.h"
#include "practice/PeakBattle.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Equip.h"
#include "tables/Shop.h"

#include <algorithm>
#include <cstdlib>

// Buying in the shops.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, NotForHim = 6, SoldOut = 129002, LowPlace = 5002, LowSegment = 127619 };

// How many a player may buy, below 0 for any number.
int limitOf(const ShopConfig& goods) {
    for (int limit : {goods.aloneCount.value_or(-1), goods.aloneAllCount, goods.aloneWeekCount})
        if (limit > 0) return limit;
    return -1;
}

constexpr ItemId WisdomBook = 537067800;
void readBook(PracticePlayer& player, int count) {
    constexpr std::int64_t Week = 7 * 86400;
    std::int64_t end = std::max(std::int64_t(the<Clock>().now()), player.prop(RoleProp::wisdomBookLastTime));
    player.setProp(RoleProp::wisdomBookLastTime, end + Week * count);
}
const PracticeItem wisdomBook(WisdomBook, readBook); // one that was given to him

// What the book gives as long as it lasts.
struct Wisdom {
    std::vector<ItemAttr> attrs{};
    ZK_FIELDS(attrs)
};
void countWisdom(PracticePlayer& player) {
    bool lasts = double(player.prop(RoleProp::wisdomBookLastTime)) > the<Clock>().now();
    auto& counted = player.data<Wisdom>().attrs;
    if (counted.empty() != lasts) return;
    std::vector<ItemAttr> now = lasts ? requireRecord<WisdomBookConfig>().attrShow : std::vector<ItemAttr>();
    practiceChangeAttributes(player, counted, now);
    counted = std::move(now);
}

// What lasts for a time goes on longer: the wisdom book, and a guardian that is worn.
bool prolong(PracticePlayer& player, const ShopConfig& goods, int count) {
    if (goods.itemId == WisdomBook) return readBook(player, count), true;
    auto now = std::int64_t(the<Clock>().now());
    ItemRecord* worn = player.itemAt(GameDef::BAGTYPE_EQUIP, ObjType::slotOf(goods.itemId));
    if (!worn || worn->itemId != goods.itemId || goods.vanishTime <= 0) return false;
    worn->vanishTime = std::max(now, worn->vanishTime) + goods.vanishTime * count;
    player.send(GCItemChangeNotify{{*worn}});
    return true;
}

// Goods of the celebration are sold by its own pages.
bool sellsTo(PracticePlayer& player, const ShopConfig& goods) {
    constexpr int Mystery = 133, Growth = 1330;
    return goods.type != Mystery && goods.type != Growth && player.prop(RoleProp::vipLevel) >= goods.vipLevel &&
           player.prop(RoleProp::flyStep) >= goods.flyStep && player.role.level >= std::atoi(goods.buyLevel.c_str());
}

struct OwnMall {
    std::string day{}, week{};
    std::map<int, std::int64_t> orders{}; // the latest purchase of each goods
    ZK_FIELDS(day, week, orders)
};

// Of some goods there are only so many a day for all players together.
struct SoldToday {
    std::string day{};
    std::map<int, int> counts{};
    ZK_FIELDS(day, counts)
};
int stockOf(PracticePlayer& player, const ShopConfig& goods) {
    auto& sold = player.server.common.data<SoldToday>();
    if (practiceNewDay(sold.day)) sold.counts.clear();
    return goods.maxCount ? std::max(0, *goods.maxCount - sold.counts[goods.key]) : -1;
}

// What is left of everything that is limited or reduced. Limits of a day and of a week begin anew with it, and the
// reduced prices hold until midnight.
std::map<int, MallRecord>& mallOf(PracticePlayer& player) {
    auto& own = player.data<OwnMall>();
    auto& records = player.data<GCMallDataRsp>().mallDataMap;
    Date now = Date::now();
    std::string week = now.format("%G%V");
    bool isNewDay = practiceNewDay(own.day), isNewWeek = std::exchange(own.week, week) != week;
    for (const auto& [key, goods] : require<ShopConfig>()) {
        int limit = limitOf(goods);
        bool isDaily = goods.aloneCount.value_or(-1) > 0, isWeekly = !isDaily && goods.aloneAllCount <= 0;
        if (limit < 0 && goods.discountMoney <= 0) continue;
        auto [record, isNew] = records.try_emplace(goods.key);
        if (isNew || (isDaily && isNewDay) || (isWeekly && isNewWeek)) record->second.aloneCount = limit;
        record->second.maxCount = stockOf(player, goods);
        if (goods.discountMoney > 0)
            record->second.time = 86400 - now.getHour() * 3600 - now.getMinute() * 60 - now.getSeconds();
    }
    // What can be bought only so often ever is told as that, too.
    for (auto& [key, record] : records)
        if (const auto* goods = require<ShopConfig>().find(key);
            goods && !goods->aloneCount && goods->aloneAllCount > 0)
            record.aloneAllCount = record.aloneCount;
    return records;
}

void buy(PracticePlayer& player, const CGMallBuyReq& request) {
    const ShopConfig* goods = require<ShopConfig>().find(request.id);
    if (!goods || request.count < 1) return;
    if (!sellsTo(player, *goods)) return player.error(NotForHim);
    auto& records = mallOf(player);
    std::int64_t& order = player.data<OwnMall>().orders[request.id];
    if (request.order && request.order == order) return player.send(GCMallBuyRsp{request.id, records[request.id]});
    int left = records.contains(request.id) ? records[request.id].aloneCount : -1;
    int stock = stockOf(player, *goods);
    if ((left >= 0 && left < request.count) || (stock >= 0 && stock < request.count)) {
        player.send(GCMallDataRsp{records}); // others may have bought meanwhile
        return player.error(SoldOut);
    }
    if (goods->openLevel >= 0 && goods->openLevel < practiceBestArenaRank(player)) return player.error(LowPlace);
    if (goods->copy3v3Level > practicePeakScore(player)) return player.error(LowSegment);
    if (!player.pay(goods->buyPriceType, goods->price() * request.count)) return player.error(TooLittleGold);
    if (!prolong(player, *goods, request.count))
        player.giveItem(goods->itemId, goods->count * request.count, goods->bind.value_or(1));
    order = request.order;
    if (left >= 0) records[request.id].aloneCount = left - request.count;
    if (stock >= 0) player.server.common.data<SoldToday>().counts[request.id] += request.count;
    player.send(GCMallBuyRsp{request.id, mallOf(player)[request.id]});
}

} // namespace

// Whoever looks into a shop at midnight sees at once that he may buy again.
ZK_ON_SECOND {
    countWisdom(player);
    std::string day = player.data<OwnMall>().day;
    if (!day.empty() && practiceNewDay(day)) player.send(GCMallDataRsp{mallOf(player)});
}

ZK_ANSWER(CGMallDataReq) { player.send(GCMallDataRsp{mallOf(player)}); }
ZK_ANSWER(CGMallBuyReq) { buy(player, request); }

// The sale has what is reduced for a while, in the order of its keys.
ZK_ANSWER(CGSaleShopBuyReq) {
    constexpr int InSale = 9;
    int place = 0;
    for (const ShopConfig* goods : rowsOf<ShopConfig>())
        if (goods->type == InSale && ++place == request.mallIndex && goods->key == request.mallId)
            return buy(player, {.id = request.mallId});
    player.error(SoldOut);
}

} // namespace zk
