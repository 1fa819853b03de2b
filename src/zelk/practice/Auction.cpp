/*
 * Sells each lot once an hour to the highest bidder, with the bids kept in data common to the
 * server. A bid takes the player's gold at once, and bid stores it as the top one, returns the
 * gold of whoever was outbid and tells everybody the price. A bid's endTime shows which hour's
 * sale it belongs to, so lotOf can pass over an old one. settle has to run before a new sale's
 * bids are taken, as it marks the old winner as paid out; otherwise the next bid would treat him
 * as outbid.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "practice/Trade.h"
#include "protocol/Trade.h"
#include "tables/Trade.h"

// The auction: each lot is on sale for a part of every hour. Who is outbid has his gold back at once.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, NotOnSale = 129003, TooLow = 129004 };
constexpr std::int64_t Hour = 3600, HighestBid = 2000000000;
constexpr int PeopleBidOnceIn = 15, PeoplesLimit = 3; // seconds; and times the reserve

struct TradeBid {
    std::int64_t price = 0;
    PlayerId playerId{};
    std::string name{};
    std::int64_t endTime = 0; // when the lot is his
    bool isSettled = false;   // he has it, and is told until it is on sale again
    ZK_FIELDS(price, playerId, name, endTime, isSettled)
};
struct TradeBids {
    std::map<int, TradeBid> top{}; // by lot
    ZK_FIELDS(top)
};
// Holds what players were last told, so that tellStates speaks of changes alone.
struct KnownStates {
    std::map<int, std::pair<TradeLotState, std::int64_t>> states; // with the time at which it opens
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

TradeLot lotOf(PracticeServer& server, int key, const TradeLotConfig& cfg, const PlayerId& forWhom) {
    // With start 20 and minutes 15 the lot is closed at 10:10, open from 10:20 and over from
    // 10:35. The next hour brings new times and, with them, a new sale.
    std::int64_t time = now(), open = time - time % Hour + cfg.start * 60, end = open + cfg.minutes * 60;
    TradeLot lot{.itemKey = key, .openTime = open, .endTime = end};
    lot.state = time < open ? TradeLotState::Close : time < end ? TradeLotState::Opening : TradeLotState::Over;
    const TradeBid& top = server.common.data<TradeBids>().top[key];
    // A top bid with another end is from an earlier sale, so the lot shows no price and no bidder.
    // The lookup above adds an empty bid for a lot that has none yet.
    if (top.endTime != end) return lot;
    lot.maxPrice = top.price;
    lot.playerId = top.playerId;
    lot.playerName = top.name;
    lot.selfPrice = top.playerId == forWhom ? top.price : 0;
    return lot;
}

// Made for each player separately, since selfPrice is his own bid.
GCTradeLotsNotify lotsFor(PracticePlayer& player) {
    GCTradeLotsNotify all;
    for (const auto& [key, cfg] : require<TradeLotConfig>())
        all.lotList.push_back(lotOf(player.server, int(key.number), cfg, player.role.playerId));
    return all;
}

// The last bidder of each lot whose time has come gets it. What he bid is spent now, and no longer his to get back.
void settle(PracticeServer& server) {
    for (auto& [key, top] : server.common.data<TradeBids>().top) {
        // A running sale is skipped before its mark is touched. One that has ended is marked
        // before anything is given, so later calls do not reward it twice.
        if (top.endTime > now() || std::exchange(top.isSettled, true)) continue;
        // Counted as spent here and not when he bids, since until the end he may still be outbid
        // and get the gold back.
        if (PracticeRole* winner = server.roleOf(top.playerId)) practiceDid(*winner, Deed::Spent, top.price);
        if (const TradeLotConfig* cfg = require<TradeLotConfig>().find(key); cfg && !top.playerId.empty())
            practiceMail(server, top.playerId,
                         {.title = "竞拍成功",
                          .content = "恭喜您以" + std::to_string(top.price) + "元宝拍得" + cfg->name +
                                     "，拍品已随信附上，请注意查收。",
                          .things = {cfg->item},
                          .from = "拍卖行"});
    }
}

void giveBack(PracticeServer& server, const TradeBid& bid, const std::string& lot) {
    practicePay(server, bid.playerId, RoleProp::gold, bid.price);
    practiceMail(server, bid.playerId,
                 {.title = "竞拍出价已被超过",
                  .content = "您对" + lot + "的出价已被其他玩家超过，" + std::to_string(bid.price) +
                             "元宝已全额退还。竞拍结束前，您可以再次出价。",
                  .from = "拍卖行"});
}

// Expects that the caller has checked the price and taken the gold.
void bid(PracticeServer& server, int key, const TradeLotConfig& cfg, TradeBid fresh) {
    TradeBid& top = server.common.data<TradeBids>().top[key];
    TradeBid outdone = std::exchange(top, std::move(fresh));
    // Nothing goes back for a settled bid, whose gold is spent, for an empty one, or to a player
    // who raises his own bid: he has paid just the difference.
    if (!outdone.isSettled && !outdone.playerId.empty() && outdone.playerId != top.playerId)
        giveBack(server, outdone, cfg.name);
    practiceEach(server, [&](PracticePlayer& one) {
        one.send(GCMaxPriceNotify{.itemKey = key,
                                  .maxPrice = top.price,
                                  .playerId = top.playerId,
                                  .playerName = top.name,
                                  .selfPrice = top.playerId == one.role.playerId ? top.price : 0});
    });
}

std::int64_t leastBid(const TradeLot& lot, const TradeLotConfig& cfg) {
    // The first bid too must be a step above the reserve: with a reserve of 100 and steps of 10 it
    // is 110, and after a bid of 150 it is 160.
    return std::max(lot.maxPrice, cfg.leastPrice) + cfg.singlePrice;
}

// Everybody hears of a lot that has opened or ended, also when the next one of its kind follows at once.
void tellStates(PracticeServer& server) {
    auto& known = server.common.data<KnownStates>().states;
    for (const auto& [key, cfg] : require<TradeLotConfig>()) {
        TradeLot lot = lotOf(server, int(key.number), cfg, {});
        // The opening time belongs to the comparison because a lot that lasts the whole hour goes
        // from Opening to Opening; the time alone shows that it is a new sale.
        std::pair now{lot.state, lot.openTime};
        auto [told, isNew] = known.try_emplace(int(key.number), now);
        // A lot seen for the first time is noted without telling anybody.
        if (isNew || std::exchange(told->second, now) == now) continue;
        practiceEach(server, [&](PracticePlayer& one) {
            one.send(lotsFor(one));
            one.send(GCNewItemStateNotify{lot.itemKey, lot.state});
        });
    }
}

void peopleBid(PracticeServer& server) {
    for (const auto& [key, cfg] : require<TradeLotConfig>()) {
        TradeLot lot = lotOf(server, int(key.number), cfg, {});
        std::int64_t price = leastBid(lot, cfg);
        // With a reserve of 100 the people bid up to 300 and leave the rest to players.
        if (lot.state != TradeLotState::Opening || price > cfg.leastPrice * PeoplesLimit) continue;
        // They do not outbid one another. For each lot one try in 15 succeeds, so at one try a
        // second a bid comes after 15 seconds on average.
        if (practicePersonNumber(lot.playerId) || randomInt(1, PeopleBidOnceIn) != 1) continue;
        RoleRecord person = practicePerson(randomInt(1, PracticePeople));
        bid(server, int(key.number), cfg, {price, person.playerId, person.roleName, lot.endTime});
    }
}

} // namespace

ZK_ANSWER(CGOfferPriceReq) {
    // Closes the previous sale first, so that its winner is not replaced while still unsettled and
    // given his gold back.
    settle(player.server);
    const TradeLotConfig* cfg = require<TradeLotConfig>().find(request.itemKey);
    if (!cfg) return player.error(NotOnSale);
    TradeLot lot = lotOf(player.server, request.itemKey, *cfg, player.role.playerId);
    if (lot.state != TradeLotState::Opening) return player.error(NotOnSale);
    if (request.offerPrice < leastBid(lot, *cfg) || request.offerPrice > HighestBid) return player.error(TooLow);
    // His earlier bid is held already: raising 500 to 800 takes 300 more.
    std::int64_t held = request.offerPrice - lot.selfPrice;
    if (player.prop(RoleProp::gold) < held) return player.error(TooLittleGold);
    player.addProp(RoleProp::gold, -held);
    bid(player.server, request.itemKey, *cfg,
        {request.offerPrice, player.role.playerId, player.role.roleName, lot.endTime});
}

// What has ended is settled before he gets the list, and changes are told first so that the list
// he gets last is the present one.
ZK_ON_ENTER {
    settle(player.server);
    tellStates(player.server); // from now on he hears of changes
    player.send(lotsFor(player));
}

// The bids are common to all, so one player's tick does the work for the server. People bid last,
// when ended sales have been settled.
ZK_ON_SECOND {
    if (player.server.player() != &player) return; // once for all
    settle(player.server);
    tellStates(player.server);
    peopleBid(player.server);
}

} // namespace zk
