/*
 * Handles what surrounds playing a copy: buying entries, sweeping passed copies without a fight,
 * and rankings. A sweep either pays at once for scrolls or runs as the player's one timed Sweep,
 * which can be shortened for gold and is claimed later. The group sweep takes all entries left in
 * many copies and may buy more. Records keeps his best result per copy, which the ranking sets
 * among eight made-up rivals.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/Copies.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Item.h"

#include <algorithm>
#include <set>

// What the halls of copies ask for beside an entry: further entries, sweeps, and who was best.
namespace zk {
namespace {

enum : int { SweepReason = 42 };
enum Error : int { TooLittleGold = 3, NoEntries = 7, NothingToBuy = 110002, NothingToSweep = 110004 };
constexpr ItemId Scroll = 0x200A0005;
constexpr int Scrolls = 3; // for a sweep that takes no time

// A copyId of 0 means that no timed sweep is running or waiting to be claimed.
struct Sweep {
    int copyId = 0;
    std::int64_t endTime = 0;
    ZK_FIELDS(copyId, endTime)
};
struct Records {
    std::map<int, int> best{}; // by copy
    ZK_FIELDS(best)
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }
void tellSweep(PracticePlayer& player) {
    const Sweep& sweep = player.data<Sweep>();
    player.send(GCUpdateAccomplishCopyNotify{sweep.copyId, sweep.endTime});
}

bool isPassed(PracticePlayer& player, int copyId) { return practiceCopy(player, copyId).state >= CopyDef::StatePassed; }
// With limits, the stars are the number of limits reached: 25 against 10, 20 and 30 gives 2.
// Without any, the stored value is used.
int starsOf(PracticePlayer& player, const CopyConfig& cfg) {
    int star = practiceCopy(player, cfg.copyId).star;
    return cfg.score.empty() ? star
                             : int(std::ranges::count_if(cfg.score, [star](int limit) { return star >= limit; }));
}

// Gold stands in for scrolls that are missing.
bool payScrolls(PracticePlayer& player) {
    const ItemConfig* scroll = require<ItemConfig>().find(Scroll);
    int held = std::min(player.itemCount(Scroll), Scrolls);
    std::int64_t price = std::int64_t(scroll ? scroll->buyPriceValue : 0) * (Scrolls - held);
    // Gold goes first, so a failed payment leaves the scrolls in the bag. Holding one scroll at a
    // price of 10 costs 20 gold and that scroll.
    if (price > 0 && !player.pay(RoleProp::gold, price)) return false;
    return held == 0 || player.takeItem(Scroll, held, SweepReason);
}

} // namespace

ZK_ON_ENTER {
    if (player.data<Sweep>().copyId) tellSweep(player);
}

ZK_ANSWER(CGBuyCopyTimesReq) {
    // Copies may share one count of entries, so the limit and price come from the copy that counts
    // for the requested one.
    const CopyConfig* cfg = require<CopyConfig>().find(practiceCountedBy(request.copyId));
    if (!cfg || practiceEntriesToBuy(player, *cfg) <= 0) return player.error(NothingToBuy);
    if (!player.pay(cfg->buyMoney.currency, cfg->buyMoney.amount)) return player.error(TooLittleGold);
    std::vector<int> copies = practiceCountedTogether(*cfg);
    // Each copy of the shared count gets the purchase, to keep their numbers alike.
    for (int copyId : copies) ++practiceCopy(player, copyId).buyTimes;
    copies.push_back(request.copyId);
    practiceTellCopies(player, copies);
    practiceShareEntry(player, request.copyId);
}

// ---- a single copy: some are done at once for scrolls, others take their time and are claimed afterwards

ZK_ANSWER(CGAccomplishCopyReq) {
    const CopyConfig* cfg = require<CopyConfig>().find(request.copyId);
    Sweep& sweep = player.data<Sweep>();
    // Only timed sweeps exclude each other; one done at once is possible while another runs.
    if (!cfg || cfg->times <= 0 || !isPassed(player, request.copyId) || (cfg->accomplishTime > 0 && sweep.copyId))
        return;
    if (practiceEntriesLeft(player, *cfg) <= 0) return player.error(NoEntries);
    if (cfg->accomplishTime <= 0 && !payScrolls(player)) return player.error(TooLittleGold);
    // The entry is used up at the start, also for a timed sweep whose rewards come only with the
    // claim.
    practiceCountEntry(player, *cfg);
    practiceRan(player, cfg->copyType);
    practiceTaskCopy(player, cfg->copyId);
    if (cfg->accomplishTime > 0) {
        // The time is multiplied by the stars, at least by one: 600 seconds at 3 stars end after
        // 1800.
        sweep = {request.copyId, now() + cfg->accomplishTime * std::max(1, starsOf(player, *cfg))};
        return tellSweep(player);
    }
    std::vector<Reward> rewards = practiceCopyRewards(player, *cfg, false);
    practiceAddRewards(rewards, practiceCopyDrops(request.copyId));
    practiceGive(player, rewards, SweepReason);
    player.send(GCGetAccomplishRewardRsp{request.copyId, rewards});
}

ZK_ANSWER(CGDecAccomplishTimeReq) {
    Sweep& sweep = player.data<Sweep>();
    std::int64_t left = sweep.endTime - now();
    if (!sweep.copyId || request.copyId != sweep.copyId || left <= 0) return;
    // A minute begun costs a whole gold: 60 seconds cost 1, 61 cost 2.
    if (!player.pay(RoleProp::gold, (left + 59) / 60)) return player.error(TooLittleGold);
    // The sweep stays in place, ended as of now, so that the claim finds it and passes its time
    // check.
    sweep.endTime = now();
    tellSweep(player);
}

ZK_ANSWER(CGGetAccomplishRewardReq) {
    Sweep& sweep = player.data<Sweep>();
    const CopyConfig* cfg = require<CopyConfig>().find(sweep.copyId);
    if (!cfg || request.copyId != sweep.copyId || now() < sweep.endTime) return;
    // Cleared before the rewards are given, so a second claim finds nothing. From here on the
    // copy's id must come from the request.
    sweep = {};
    std::vector<Reward> rewards = practiceCopyRewards(player, *cfg, false);
    practiceAddRewards(rewards, practiceCopyDrops(request.copyId));
    practiceGive(player, rewards, SweepReason);
    player.send(GCGetAccomplishRewardRsp{request.copyId, rewards});
}

// ---- many copies at once: their free entries, and with the flag those that he can buy as well

ZK_ANSWER(CGAccomplishCopyGroupReq) {
    std::vector<Reward> all;
    std::vector<int> swept;
    bool isShort = false;
    // The set drops repeated ids, so no copy is swept twice in one request.
    for (int copyId : std::set<int>(request.copyList.begin(), request.copyList.end())) {
        const CopyConfig* cfg = require<CopyConfig>().find(copyId);
        if (!cfg || cfg->times <= 0 || !isPassed(player, copyId)) continue;
        int left = std::max(0, practiceEntriesLeft(player, *cfg)),
            more = request.buyFlag ? std::max(0, practiceEntriesToBuy(player, *cfg)) : 0;
        // Buys as many as the gold allows, trying one fewer each time: wanting 3 at 50 with 120
        // gold fails at 150, then pays 100 for 2.
        for (; more && !player.pay(cfg->buyMoney.currency, cfg->buyMoney.amount * more); --more) isShort = true;
        if (left + more == 0) continue;
        CopyProgress& progress = practiceCopy(player, copyId);
        // How many of the entries left are free ones. It must be read before times grows: with 2
        // free, 1 used and 3 left, 1 is free and 2 were bought earlier.
        int free = std::clamp(practiceFreeEntries(player, *cfg) - progress.times, 0, left);
        progress.times += left + more;
        practiceRan(player, cfg->copyType, left + more);
        practiceTaskCopy(player, copyId);
        progress.buyTimes += more;
        // Entries that were bought pay twice: those from before as their card shows.
        practiceAddRewards(all, practiceCopyRewards(player, *cfg, false), free + 2 * more);
        // Continuing those numbers with 1 bought now: 1 + 2 = 3 ordinary rewards, 3 - 1 = 2 of the
        // other kind, and 3 + 2 = 5 rolls of drops.
        practiceAddRewards(all, practiceCopyRewards(player, *cfg, true), left - free);
        practiceAddRewards(all, practiceCopyDrops(copyId), left + 2 * more);
        swept.push_back(copyId);
    }
    if (isShort) player.error(TooLittleGold);
    // When gold was short he has already had that error, so he isn't sent a second one.
    if (swept.empty()) return isShort ? void() : player.error(NothingToSweep);
    practiceTellCopies(player, swept);
    practiceGive(player, all, SweepReason);
    player.send(GCAccomplishCopyGroupRsp{all});
}

// ---- rankings

void practiceKeepRecord(PracticePlayer& player, int copyId, int record) {
    const CopyConfig* cfg = require<CopyConfig>().find(copyId);
    int& best = player.data<Records>().best[copyId];
    bool isHigher = cfg && cfg->copyType == CopyDef::Tower;
    // 0 stands for no record yet. In a tower the higher result wins, elsewhere the lower.
    if (!best || (isHigher ? record > best : record < best)) best = record;
}

// Eight others, between whom he has his place.
ZK_ANSWER(CGCopyRankReq) {
    constexpr const char* Others[] = {"独孤求败", "听雨眠",   "剑问苍穹", "月下独酌",
                                      "沧海一粟", "青衫磊落", "云深不知", "踏雪寻梅"};
    const CopyConfig* cfg = require<CopyConfig>().find(request.copyId);
    if (!cfg) return;
    bool isTower = cfg->copyType == CopyDef::Tower;
    int top = int(rowsOf<TowerConfig>().size()); // the best of them has climbed it to the end
    GCCopyRankRsp answer{request.copyId};
    // Rivals' results run from the top floor downwards in a tower, else from 62 up to 321 in steps
    // of 37. Their power goes from 160 down to 90 percent of the player's own.
    for (int i = 0; i < int(std::size(Others)); ++i)
        answer.rankList.push_back({"42949691" + std::to_string(i + 10), Others[i],
                                   isTower ? std::max(1, top - i) : 62 + i * 37, player.role.power * (16 - i) / 10});
    // Without a record he gets no row of his own.
    if (int own = player.data<Records>().best[request.copyId])
        answer.rankList.push_back({player.role.playerId, player.role.roleName, own, player.role.power});
    // Being stable, the sort leaves him behind a rival with the same result, since his row was
    // added last.
    std::ranges::stable_sort(answer.rankList, [isTower](const CopyRankRow& a, const CopyRankRow& b) {
        return isTower ? a.floor > b.floor : a.floor < b.floor;
    });
    player.send(answer);
}

} // namespace zk
