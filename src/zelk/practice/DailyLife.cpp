/*
 * Turns the counted runs of each activity into the day's liveness, boxes to claim and a stock of
 * missed runs to buy back. lifeOf leads to the kept record: on its first call of a new day it adds
 * what was left undone to the stock and empties the claimed boxes, so the requests go through it
 * before they check or change anything. Liveness isn't kept but summed up from the runs, and the
 * tick compares it with the boxes to tell when another is reached.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/World.h"
#include "protocol/Coins.h"
#include "protocol/DailyActivity.h"
#include "tables/DailyActivity.h"

#include <algorithm>
#include <utility>

// What a day offers: runs of activities, the liveness that they bring, and those that were missed.
namespace zk {
namespace {

constexpr int Reason = 46, MostDays = 3; // whose missed runs are kept
enum Error : int { TooLittleGold = 3, TooLittleTael = 129001, NotNow = 134003 };

struct DailyLife {
    std::int64_t day = 0;
    std::vector<int> boxes{};    // claimed today, by liveness
    std::map<int, int> missed{}; // runs by resType
    // Runs by resType that gold can buy beyond the missed ones, set anew when the day changes.
    std::map<int, int> extra{};
    ZK_FIELDS(day, boxes, missed, extra)
};

int runsOn(PracticePlayer& player, const DailyActivityConfig& cfg, std::int64_t day) {
    return int(std::min<std::int64_t>(cfg.times, practiceOn(player, cfg.deed, day)));
}

// The first time that opens today and isn't over, or the last one.
std::pair<int, int> hoursOf(const DailyActivityConfig& cfg) {
    constexpr int WholeDay = 1440;
    Date now;
    int minute = now.getHour() * 60 + now.getMinute();
    // Without any hours the whole day counts. Hours that open at 36000 seconds and last 3600
    // become 600 to 660; at minute 660 they are over and the next are tried.
    std::pair<int, int> hours{0, WholeDay};
    for (auto [opens, time] : practiceHours(cfg.actId)) {
        int from = int(opens / 60);
        hours = {from, std::min(WholeDay, from + time / 60)};
        if (minute < hours.second) break;
    }
    return hours;
}

// What he hasn't done on the days that are over can be bought back.
DailyLife& lifeOf(PracticePlayer& player) {
    DailyLife& own = player.data<DailyLife>();
    std::int64_t today = practiceMidnight();
    if (own.day == today) return own;
    // A record without a day has missed nothing. Otherwise 1 to 3 days count, however long he was
    // away.
    int days = own.day ? std::clamp(practiceDaysSince(own.day), 1, MostDays) : 0;
    for (const auto& [type, cfg] : require<FindResConfig>()) {
        const DailyActivityConfig* activity = require<DailyActivityConfig>().find(cfg.activity);
        if (!activity || !days || player.role.level < activity->openLevel) continue;
        int& missed = own.missed[int(type.number)];
        // With 2 runs a day, 2 days gone by and 1 run done on the kept day, 2 * 2 - 1 = 3 are
        // added; the stock stops at 3 * 2 = 6.
        missed += days * activity->times - runsOn(player, *activity, own.day);
        missed = std::clamp(missed, 0, MostDays * activity->times);
        own.extra[int(type.number)] = missed ? cfg.extraTimes : 0;
    }
    // Only now, as the loop still needs the day that is over.
    own.day = today;
    own.boxes.clear();
    return own;
}

int livenessOf(PracticePlayer& player) {
    int sum = 0;
    for (const DailyActivityConfig* cfg : rowsOf<DailyActivityConfig>())
        sum += runsOn(player, *cfg, practiceMidnight()) * cfg->active;
    return sum;
}

std::vector<DailyRetrieveRow> missedOf(PracticePlayer& player) {
    std::vector<DailyRetrieveRow> rows;
    DailyLife& own = lifeOf(player);
    for (const auto& [type, cfg] : require<FindResConfig>()) {
        int resType = int(type.number);
        // Asked with contains, since the brackets below would add an entry for an activity that
        // has none yet.
        if (!own.missed.contains(resType)) continue;
        rows.push_back({resType, own.missed[resType], own.extra[resType], cfg.itemList, cfg.talePrice, cfg.goldPrice,
                        cfg.extraPrice});
    }
    return rows;
}

void tellActivities(PracticePlayer& player) {
    GCActivityInfoRsp all{
        .active = livenessOf(player), .rewardList = lifeOf(player).boxes, .retrieveList = missedOf(player)};
    for (const auto& [id, cfg] : require<DailyActivityConfig>()) {
        int runs = runsOn(player, cfg, practiceMidnight());
        auto [opens, ends] = hoursOf(cfg);
        all.activityList.push_back(
            {int(id.number), runs, cfg.times, runs * cfg.active, cfg.times * cfg.active, opens, ends});
    }
    player.send(all);
}

// Not part of the kept record: it is counted afresh when he enters, so boxes reached earlier
// aren't told again.
struct ReachedBoxes {
    std::ptrdiff_t count = 0;
};
std::ptrdiff_t countReached(PracticePlayer& player) {
    return std::ranges::count_if(rowsOf<LivenessConfig>(), [liveness = livenessOf(player)](const LivenessConfig* box) {
        return box->liveness <= liveness;
    });
}

} // namespace

ZK_ANSWER(CGActivityInfoReq) { tellActivities(player); }

// Each box is told as he reaches it.
ZK_ON_ENTER { player.data<ReachedBoxes>().count = countReached(player); }
// The new count is stored whether it rose or fell, so once a new day has lowered it the boxes are
// told again.
ZK_ON_SECOND {
    std::ptrdiff_t reached = countReached(player);
    if (reached > std::exchange(player.data<ReachedBoxes>().count, reached)) tellActivities(player);
}

ZK_ANSWER(CGGetActivityRewardReq) {
    DailyLife& own = lifeOf(player);
    for (const LivenessConfig* box : rowsOf<LivenessConfig>()) {
        if (box->liveness != request.active) continue;
        // A box not reached or already claimed ends in the same NotNow as one that doesn't exist.
        if (livenessOf(player) < box->liveness || std::ranges::count(own.boxes, box->liveness)) break;
        own.boxes.push_back(box->liveness);
        practiceGive(player, box->reward, Reason);
        return player.send(GCGetActivityRewardRsp{box->liveness});
    }
    player.error(NotNow);
}

ZK_ANSWER(CGRetrieveOldDataReq) {
    constexpr int Coins = 1;
    constexpr std::int64_t CoinShare = 60; // percent of the money that coins bring back
    DailyLife& own = lifeOf(player);
    const FindResConfig* cfg = require<FindResConfig>().find(request.retrieveType);
    bool isForCoins = request.operate == Coins;
    if (!cfg) return player.error(NotNow);
    int &missed = own.missed[request.retrieveType], &extra = own.extra[request.retrieveType];
    // Coins reach only the missed runs, gold the extra ones as well. With 3 missed and 2 extra, 4
    // runs for gold are 3 missed and 1 further, and the price is 4 times goldPrice plus once
    // extraPrice.
    if (request.count < 1 || request.count > missed + (isForCoins ? 0 : extra)) return player.error(NotNow);
    int further = std::max(0, request.count - missed);
    std::int64_t price =
        isForCoins ? request.count * cfg->talePrice : request.count * cfg->goldPrice + further * cfg->extraPrice;
    if (!player.pay(isForCoins ? RoleProp::tael : RoleProp::bindGold, price))
        return player.error(isForCoins ? TooLittleTael : TooLittleGold);
    missed -= request.count - further;
    extra -= further;
    std::vector<Reward> all;
    practiceAddRewards(all, cfg->itemList, request.count);
    // For coins, currency is cut to 60 percent and rounded down, 99 to 59, while other items come
    // in full.
    if (isForCoins)
        for (Reward& reward : all)
            if (currencyOf(reward.itemId)) reward.count = reward.count * CoinShare / 100;
    practiceGive(player, all, Reason);
    player.send(GCRetrieveOldDataRsp{missedOf(player)});
}

// The grown hero was lazy yesterday.
ZK_NEW_ROLE {
    DailyLife& own = player.data<DailyLife>();
    own.day = practiceMidnight();
    own.missed = {{1, 2}, {2, 5}, {3, 3}, {5, 2}};
    own.extra = {{2, 2}, {3, 1}};
}
ZK_BEGINNER { player.data<DailyLife>().day = practiceMidnight(); }

} // namespace zk
