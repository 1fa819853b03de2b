/*
 * Decides who may take which prize of several festival activities and hands it out. Each type
 * overrides parts of PracticeActivity: the keys that exist, the state of a key, the progress and
 * the message that shows them. States are worked out on request from the deeds counted for the
 * player and the keys already claimed. Collecting and Magpies refuse the common claim(), and their
 * requests further down check the state before they pay. Won fights come in through
 * practiceLimitedDrop, which also passes them on to the registered listeners.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// What festivals and merged servers pay for: logging in, recharging day after day, advancing, collecting words.
namespace zk {
namespace {

constexpr int Words = 20, LimitedDrops = 28, MagpieFestival = 36; // kinds of activities
// Recharged gold is divided by this before it is compared with prizeCond or sent for the bridge.
constexpr int GoldForMoney = 10;
constexpr int Festival = 93; // reason of what a player gets
enum Error : int { TooLittle = 3, NotNow = NoSuchActivity };

bool holds(const std::vector<int>& keys, int key) { return std::ranges::find(keys, key) != keys.end(); }

// Each day has a prize; whoever recharges on it gets it twice. Another one is for so many days in a row.
struct LoggingIn : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // The first three are keys of prizes, not days; the last is how many days in a row the third
    // prize asks for.
    static constexpr int Today = 1, Again = 2, InRow = 3, DaysInRow = 3;
    bool isDaily() override { return true; }
    std::vector<int> keys() override { return {Today, Again, InRow}; }
    AMState state(int key) override {
        // Looked up in Rows, apart from the daily claims, so that this prize is had once per
        // activity and not once per day.
        if (key == InRow && player.data<Rows>().got.contains(id)) return AMState::kGot;
        if (holds(claimed(), key)) return AMState::kGot;
        // The first prize is there for whoever logs in. The second needs a recharge on the same
        // day, and the third a configured prize as well as the days.
        bool can = key == Today || (key == Again && today(Deed::Recharged) > 0) ||
                   (key == InRow && !cfg.otherParam.prize.empty() && daysInRow(Deed::LoggedIn) >= DaysInRow);
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    std::vector<Reward> prize(int key) override {
        if (key == InRow) return {cfg.otherParam.prize.begin(), cfg.otherParam.prize.end()};
        // Both daily keys give the reward of the current day, whichever of them was asked for.
        // After the last row its reward stays: day 9 of a table with 7 rows gives row 7.
        return PracticeActivity::prize(std::min(day(), int(cfg.reward.size())));
    }
    void claim(int key) override {
        if (key == InRow) player.data<Rows>().got[id] = true;
        PracticeActivity::claim(key);
    }
    void tell() override {
        player.send(GCLoginActivityDataRsp{.activityId = id,
                                           .activityDay = day(),
                                           .loginDays = daysInRow(Deed::LoggedIn),
                                           .todayPrize = state(Today),
                                           .extraPrize = state(Again),
                                           .continuePrize = state(InRow)});
    }
    struct Rows {
        std::map<int, bool> got{}; // prizes for days in a row, by activity
        ZK_FIELDS(got)
    };
};
ZK_PRACTICE_ACTIVITY(LoggingIn, 13, 25)

// One prize a day, for the gold recharged on it.
struct RechargingEachDay : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return true; } // the last prize is there for all days that follow
    // Day 9 with 7 rewards shows 7. The inner bound of 1 keeps the limits of the clamp in order
    // when the table is empty.
    int shownDay() { return std::clamp(day(), 1, std::max(1, int(cfg.reward.size()))); }
    std::int64_t process() override { return today(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.rechargeGold; }
    std::vector<int> keys() override { return {shownDay()}; }
    // Keys of other days are refused, so a prize not taken on its day can't be had later.
    AMState state(int key) override { return key == shownDay() ? PracticeActivity::state(key) : AMState::kDisable; }
    void tell() override { player.send(GCMServerChargeRsp{id, day(), process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(RechargingEachDay, 30)

struct Advancing : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::int64_t process() override { return done(Deed::Advanced); }
    // For this kind of activity costItemCount holds the number of advances that the prize asks
    // for.
    std::int64_t needs(const ActivityReward& prize) override { return prize.costItemCount; }
    void tell() override { player.send(GCMServerUpgradeRsp{id, process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(Advancing, 26)

// Chests for days on which a sum was reached, and rebates for all that was recharged.
struct RechargingOnDays : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Keys are looked up, as they needn't match the position in the table. Null means that the
    // activity has no such prize.
    const ActivityReward* find(int key) {
        auto found = std::ranges::find(cfg.reward, key, &ActivityReward::key);
        return found == cfg.reward.end() ? nullptr : &*found;
    }
    std::int64_t process() override { return done(Deed::Recharged); }
    std::vector<int> keys() override {
        std::vector<int> all;
        for (const ActivityReward& prize : cfg.reward) all.push_back(prize.key);
        return all;
    }
    AMState state(int key) override {
        if (holds(claimed(), key)) return AMState::kGot;
        const ActivityReward* prize = find(key);
        if (!prize) return AMState::kDisable;
        // A row with days asks on how many days its sum was reached; one without them compares the
        // sum with all that was recharged. So 3 days and 500 gold need three days of 500 each,
        // while 0 days and 2000 gold need 2000 in total.
        bool can = prize->days > 0 ? days(Deed::Recharged, prize->rechargeGold) >= prize->days
                                   : process() >= prize->rechargeGold;
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    std::vector<Reward> prize(int key) override {
        const ActivityReward* found = find(key);
        return found ? std::vector<Reward>{found->prize.begin(), found->prize.end()} : std::vector<Reward>{};
    }
    void tell() override {
        GCContinueChargeRsp answer{.activityId = id, .prize = claimed(), .process = process()};
        // The map goes by sum, so chests for 3 and for 7 days with the same sum share one entry,
        // and both would write the same count. Rebates are left out, as process tells them.
        for (const ActivityReward& prize : cfg.reward)
            if (prize.days > 0) answer.chargeMap[int(prize.rechargeGold)] = days(Deed::Recharged, prize.rechargeGold);
        player.send(answer);
    }
};
ZK_PRACTICE_ACTIVITY(RechargingOnDays, 17)

// A calendar and a list of drops: nothing to claim.
struct ToRead : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::vector<int> keys() override { return {}; }
    AMState state(int) override { return AMState::kDisable; }
    void tell() override {}
};
ZK_PRACTICE_ACTIVITY(ToRead, 19, 28)

// Words for a fashion, once.
struct Collecting : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // There is a single prize with key 1. Each word has to be there in its full count; more of one
    // doesn't make up for another.
    AMState state(int key) override {
        if (key != 1 || cfg.reward.empty()) return AMState::kDisable;
        if (holds(claimed(), key)) return AMState::kGot;
        bool has = std::ranges::all_of(
            cfg.reward[0].item, [this](const Reward& word) { return player.itemCount(word.itemId) >= word.count; });
        return has ? AMState::kCanGet : AMState::kDisable;
    }
    void claim(int) override { player.error(NotNow); } // it has a request of its own
    // Takes the words without looking whether they are there, so the caller must have seen
    // kCanGet. That state also guarantees that reward[0] exists.
    void exchange() {
        for (const Reward& word : cfg.reward[0].item) player.takeItem(word.itemId, int(word.count), Festival);
        give(1);
        player.send(GCConvertFashionRsp{});
    }
    void tell() override { player.send(GCFashionConvertRsp{id, state(1) == AMState::kGot}); }
};
ZK_PRACTICE_ACTIVITY(Collecting, Words)

// ---- the magpies' bridge

struct Bridge {
    int daysBefore = 0, daysAdded = 0; // until this server has counted, and by prizes
    // Keys from 1 that were claimed today, without the OfToday that the common keys carry.
    std::vector<int> ofToday{};        // prizes
    std::string day{};
    ZK_FIELDS(daysBefore, daysAdded, ofToday, day)
};

struct Magpies : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Keys up to 100 are prizes for the length of the bridge. Those above are extraPrize rows, so
    // 103 is the third of them.
    static constexpr int OfToday = 100; // keys of the prizes for today lie above it
    // A new day empties the list of today's prizes, while the days that the bridge has gained
    // remain.
    Bridge& bridge() {
        auto& own = player.data<Bridge>();
        if (practiceNewDay(own.day)) own.ofToday.clear();
        return own;
    }
    // The length of the bridge: 14 days from before, 2 added by prizes and 5 with a recharge make
    // 21.
    std::int64_t process() override { return bridge().daysBefore + bridge().daysAdded + days(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.days; }
    std::vector<int> keys() override {
        std::vector<int> all = PracticeActivity::keys();
        for (int key = 1; key <= int(cfg.extraPrize.size()); ++key) all.push_back(OfToday + key);
        return all;
    }
    AMState state(int key) override {
        if (key <= OfToday) return PracticeActivity::state(key);
        // Has to come before the lookup below, which would otherwise read past the end of
        // extraPrize.
        if (key - OfToday > int(cfg.extraPrize.size())) return AMState::kDisable;
        if (holds(bridge().ofToday, key - OfToday)) return AMState::kGot;
        // The division cuts off the rest: 985 gold count as 98, which reaches a prizeCond of 98
        // but not 99.
        bool can = today(Deed::Recharged) / GoldForMoney >= cfg.extraPrize[std::size_t(key - OfToday) - 1].prizeCond;
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    void claim(int) override { player.error(NotNow); } // they have requests of their own
    // Expects the key without OfToday and already checked by the caller, as it indexes the table
    // directly.
    void claimOfToday(int key) {
        const auto& prizes = cfg.extraPrize[std::size_t(key) - 1].prize;
        bridge().ofToday.push_back(key);
        // The first prize of the day doesn't lengthen the bridge, the others add a day each. This
        // happens before process() is sent, so the client gets the new length.
        if (key > 1) ++bridge().daysAdded;
        practiceGive(player, {prizes.begin(), prizes.end()}, Festival);
        player.send(GCValentineOtherRsp{int(process()), key});
        practiceMarks(player);
    }
    void tell() override {
        player.send(GCValentineChargeRsp{id, today(Deed::Recharged) / GoldForMoney, int(process()), claimed(),
                                         bridge().ofToday});
    }
};
ZK_PRACTICE_ACTIVITY(Magpies, MagpieFestival)

std::unique_ptr<Magpies> openMagpies(PracticePlayer& player) {
    // Some requests carry no usable activity id, so the first activity of this kind that opens for
    // the player is taken, or null if none does.
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.activityType == MagpieFestival)
            if (auto magpies = practiceActivity<Magpies>(player, int(key.number))) return magpies;
    return nullptr;
}

} // namespace

ZK_ANSWER(CGContinueChargeReq) {
    if (auto activity = practiceActivity(player, request.activityId)) activity->tell();
}

ZK_ANSWER(CGFashionConvertReq) {
    if (auto activity = practiceActivity(player, request.activityId)) activity->tell();
}

ZK_ANSWER(CGConvertFashionReq) {
    auto words = practiceActivity<Collecting>(player, request.activityId);
    // Two different refusals: the fashion is already there or the activity isn't, against words
    // that are still missing.
    if (!words || words->state(1) == AMState::kGot) return player.error(NotNow);
    if (words->state(1) != AMState::kCanGet) return player.error(TooLittle);
    words->exchange();
}

ZK_ANSWER(CGValentineChargeReq) {
    if (auto magpies = openMagpies(player)) magpies->tell();
}

ZK_ANSWER(CGValentinePrizeReq) {
    auto magpies = practiceActivity<Magpies>(player, request.activityId);
    // Keys above OfToday are turned away, because those prizes have to go through claimOfToday(),
    // which marks them for the day and may lengthen the bridge.
    if (!magpies || request.prizeKey > Magpies::OfToday || magpies->state(request.prizeKey) != AMState::kCanGet)
        return player.error(NotNow);
    magpies->give(request.prizeKey);
    player.send(GCValentinePrizeRsp{request.prizeKey});
}

ZK_ANSWER(CGValentineOtherReq) {
    auto magpies = openMagpies(player);
    // The clamp comes before the addition, so a huge number from the request can't overflow it.
    // Numbers below 1 are refused on the next line.
    int key = Magpies::OfToday + std::clamp(request.prizeKey, 0, Magpies::OfToday);
    if (!magpies || request.prizeKey < 1 || magpies->state(key) != AMState::kCanGet) return player.error(NotNow);
    magpies->claimOfToday(request.prizeKey);
}

static std::vector<PracticeVictory::Call>& victories() {
    // Kept inside a function so that the list exists when the first PracticeVictory registers, in
    // whatever order the static objects of different files are built.
    static std::vector<PracticeVictory::Call> all;
    return all;
}
PracticeVictory::PracticeVictory(Call call) { victories().push_back(call); }

void practiceLimitedDrop(PracticePlayer& player) {
    constexpr int FromLevel = 15; // when the window that tells of it opens
    // The deed and the listeners come before the check of the level, so wins of low players count
    // for them, too.
    practiceDid(player, Deed::Won);
    for (PracticeVictory::Call call : victories()) call(player);
    if (player.role.level < FromLevel) return;
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        // Every activity of this kind that runs gives one drop, so two of them at once give two.
        if (cfg.activityType != LimitedDrops || cfg.reward.empty() || !practiceRuns(player, cfg)) continue;
        const auto& drops = cfg.reward[0].prize;
        if (!drops.empty()) practiceGive(player, {drops[std::size_t(randomInt(0, int(drops.size()) - 1))]}, Festival);
    }
}

// The bridge has grown for two weeks, and two of the words are there.
ZK_NEW_ROLE {
    player.data<Bridge>().daysBefore = 14;
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.activityType == Words && !cfg.reward.empty())
            for (std::size_t i = 0; i < cfg.reward[0].item.size(); i += 2)
                player.addItem(cfg.reward[0].item[i].itemId, int(cfg.reward[0].item[i].count));
}

} // namespace zk
