/*
 * Counts what a player does by name and day, and works out from it what activities owe him. A row
 * of the table becomes a PracticeActivity through the maker registered for its type, made anew at
 * each call, so what must last stands in the player's data. A claim goes through state() and
 * claim() to give(), which notes the key, hands out the prize and renews the marks. Rankings are
 * paid apart from that, by mail. Each second notes the login before it settles old claims and
 * tells marks and progress, which may depend on it.
 */
#include "practice/Activities.h"

#include "base/Clock.h"
#include "base/Format.h"
#include "core/OpenTime.h"
#include "core/Tables.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int Activity = 93; // reason of what a player gets
constexpr std::int64_t DaySeconds = 86400;

// All that he has done, by name and day, and claimed, by activity.
struct Deeds {
    // The inner key is the midnight at which the day began, so that a sum over a period can start
    // with lower_bound().
    std::map<std::string, std::map<std::int64_t, std::int64_t>> done{};
    std::map<int, std::vector<int>> claimed{};
    std::map<int, std::int64_t> claimedOn{}; // day, of activities that begin anew each day
    ZK_FIELDS(done, claimed, claimedOn)
};
struct PaidRankings {
    std::vector<int> activities{};
    std::map<int, std::int64_t> amounts{}; // what he had done when it was settled
    ZK_FIELDS(activities, amounts)
};
struct ToldMarks {
    // Empty until the first message, which makes even an empty list differ from it and be sent.
    std::optional<std::vector<int>> canGet;
    std::vector<int> running;
    std::map<int, std::int64_t> progress;
};

// A static inside the function is built at its first use. Kinds register from static objects in
// other files, whose order of construction isn't fixed, so a plain global might not exist yet.
std::map<int, PracticeActivityKind::Make>& kinds() {
    static std::map<int, PracticeActivityKind::Make> all;
    return all;
}

// Rounded down to midnight because deeds are kept under midnights: with an opening at 10:00 the
// deeds of that whole day count.
std::int64_t openedAt(const PracticeRole& player, const ActivityConfig& cfg) {
    std::int64_t opened = secondsOf(cfg.openTime, practiceProp(player.role, RoleProp::serverOpenTime));
    return practiceMidnight(std::max<std::int64_t>(0, opened));
}

} // namespace

PracticeActivityKind::PracticeActivityKind(Make make, std::initializer_list<int> types) {
    for (int type : types) kinds()[type] = make;
}

// Without an opening time nothing runs, whatever the table says.
bool practiceRuns(PracticePlayer& player, const ActivityConfig& cfg) {
    std::int64_t opened = player.prop(RoleProp::serverOpenTime); // he has this from the start of the feature
    return opened > 0 && isRunning(cfg, opened);
}

std::unique_ptr<PracticeActivity> practiceActivity(PracticePlayer& player, int activityId) {
    const ActivityConfig* cfg = require<ActivityConfig>().find(activityId);
    // An unknown id gets end() as well, so that the next line returns before it would dereference
    // cfg.
    auto kind = cfg ? kinds().find(cfg->activityType) : kinds().end();
    return kind == kinds().end() || !practiceRuns(player, *cfg) ? nullptr : kind->second(player, activityId, *cfg);
}

void practiceDid(PracticeRole& player, std::string_view deed, std::int64_t amount) {
    player.data<Deeds>().done[std::string(deed)][practiceMidnight()] += amount;
}

std::int64_t practiceDone(PracticeRole& player, std::string_view deed, const ActivityConfig& cfg) {
    std::int64_t sum = 0;
    const auto& days = player.data<Deeds>().done[std::string(deed)];
    for (auto day = days.lower_bound(openedAt(player, cfg)); day != days.end(); ++day) sum += day->second;
    return sum;
}

int practiceGrowth(PracticeRole& player, int system) {
    // The levels are read from the growth message kept in the player's data, so they are as fresh
    // as that.
    const auto& systems = player.data<GCGrowthSystemRsp>().growthDataList;
    auto found = std::ranges::find(systems, system, &GrowthData::type);
    return found == systems.end() ? 0 : found->level;
}

std::int64_t practiceOn(PracticePlayer& player, std::string_view deed, std::int64_t midnight) {
    const auto& days = player.data<Deeds>().done[std::string(deed)];
    auto found = days.find(midnight);
    return found == days.end() ? 0 : found->second;
}

std::int64_t practiceEver(PracticePlayer& player, std::string_view deed) {
    std::int64_t sum = 0;
    for (const auto& [day, amount] : player.data<Deeds>().done[std::string(deed)]) sum += amount;
    return sum;
}

std::int64_t practiceClose(PracticePlayer& player, const ActivityConfig& cfg) {
    return secondsOf(cfg.closeTime, player.prop(RoleProp::serverOpenTime));
}

// Him among others, who recharge more than they spend. The first three places stay empty until somebody has done as
// much as they ask for.
static std::vector<RankRow> placesOf(PracticePlayer& player, const ActivityConfig& cfg, std::string_view deed,
                                     std::int64_t amount) {
    const auto& asked = cfg.otherParam;
    const std::int64_t least[] = {asked.firstRankGold, asked.secondRankGold, asked.thirdRankGold};
    std::vector<RankRow> rows{{0, "900001", "云中君", 3280}, {0, "900002", "紫烟", 1288}, {0, "900004", "小桃", 198}};
    if (deed == Deed::Recharged)
        for (RankRow& row : rows) row.number *= 10;
    // He is added last and the sort is stable, so at an equal amount he stands behind the others.
    // With nothing done, or less than rankGold, he isn't listed.
    if (amount > 0 && amount >= asked.rankGold) rows.push_back({0, player.role.playerId, player.role.roleName, amount});
    std::ranges::stable_sort(rows, std::greater(), &RankRow::number);
    std::size_t taken = 0;
    for (RankRow& row : rows) {
        while (taken < std::size(least) && row.number < least[taken]) ++taken;
        row.rank = int(++taken);
    }
    return rows;
}

std::optional<PracticeRanks> practiceRanks(PracticePlayer& player, int activityId, std::string_view deed) {
    const ActivityConfig* cfg = require<ActivityConfig>().find(activityId);
    if (!cfg || !practiceRuns(player, *cfg)) return {};
    std::int64_t amount = practiceDone(player, deed, *cfg), close = practiceClose(player, *cfg);
    // In the last day the ranking is over, so the settled amount is shown and later deeds don't
    // move him. Until it has been settled the running sum stands in.
    if (the<Clock>().now() >= double(close - DaySeconds)) amount = practiceSettled(player, activityId).value_or(amount);
    return PracticeRanks{amount, placesOf(player, *cfg, deed, amount), close};
}

static int placeIn(const std::vector<RankRow>& rows, const PlayerId& player) {
    auto own = std::ranges::find(rows, player, &RankRow::playerId);
    return own == rows.end() ? 0 : own->rank;
}

std::optional<std::int64_t> practiceSettled(PracticeRole& player, int activityId) {
    const auto& settled = player.data<PaidRankings>().amounts;
    auto found = settled.find(activityId);
    return found == settled.end() ? std::nullopt : std::optional(found->second);
}

// Can be called again and again: it returns until a day before the close and once the activity is
// in the paid list. It doesn't ask whether the activity still runs, so a player who comes after
// its close is paid too.
void practicePayRanking(PracticePlayer& player, int activityId, std::string_view deed,
                        const std::function<int()>& placeOf) {
    const ActivityConfig* cfg = require<ActivityConfig>().find(activityId);
    auto& paid = player.data<PaidRankings>().activities;
    if (!cfg || player.prop(RoleProp::serverOpenTime) <= 0 || std::ranges::count(paid, activityId) ||
        the<Clock>().now() < double(practiceClose(player, *cfg) - DaySeconds))
        return;
    // Noted before the amount is looked at, so that a player who has done nothing is settled as
    // well, with 0, and not looked at again.
    paid.push_back(activityId);
    std::int64_t amount = player.data<PaidRankings>().amounts[activityId] = practiceDone(player, deed, *cfg);
    if (!amount) return;
    int place = placeOf ? placeOf() : placeIn(placesOf(player, *cfg, deed, amount), player.role.playerId), next = 1;
    std::vector<Reward> things(cfg->otherParam.participatePrize.begin(), cfg->otherParam.participatePrize.end());
    constexpr int Flowers = 125; // there all get the prize for taking part, elsewhere those without a place
    std::string told = cfg->name + "已结束，感谢您的参与。";
    for (const ActivityReward& tier : cfg->reward) { // without a range each is for one place
        // Tiers without a range take places 1, 2, 3 in turn. If the fourth has the range 4 to 10,
        // it covers these, and next becomes 11 for a tier without a range after it.
        int first = tier.rankRange.first ? tier.rankRange.first : next, last = std::max(first, tier.rankRange.last);
        next = last + 1;
        if (place < first || place > last) continue;
        // The prize for taking part is already in things. It goes when a tier fits, except for
        // Flowers, where the prize of the place is put in front of it. Place 0 fits no tier that
        // starts at 1 or later, so it keeps just the prize for taking part.
        if (cfg->activityType != Flowers) things.clear();
        things.insert(things.begin(), tier.prize.begin(), tier.prize.end());
        told = format("恭喜您在%s中位列第%d名，奖励已随信附上。", cfg->name, place);
    }
    if (things.empty()) return;
    practiceMail(player.server, player.role.playerId, {.title = cfg->name + "奖励", .content = told, .things = things});
}

void practiceMarks(PracticePlayer& player) {
    std::vector<int> canGet, running;
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        auto activity = practiceActivity(player, int(key.number));
        if (!activity) continue;
        running.push_back(int(key.number));
        if (activity->beckons()) canGet.push_back(int(key.number));
    }
    auto& told = player.data<ToldMarks>();
    // A change in what runs sends the message too, even if the same prizes can be claimed.
    if (told.canGet == canGet && told.running == running) return;
    told.canGet = canGet, told.running = running;
    player.send(GCServiceActivityMarksRsp{canGet});
}

// He may have gone on while the page that shows it is open.
static void tellProgress(PracticePlayer& player) {
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        auto activity = practiceActivity(player, int(key.number));
        if (!activity) continue;
        std::int64_t now = activity->progress();
        // The first look only stores the value, so nothing is told then. If it was 3 and is now 5,
        // tell() is called once, and the exchange keeps 5 for the next comparison.
        std::int64_t& told = player.data<ToldMarks>().progress.try_emplace(int(key.number), now).first->second;
        if (std::exchange(told, now) != now) activity->tell();
    }
}

// ---- what most kinds have in common

std::int64_t PracticeActivity::today(std::string_view deed) { return practiceOn(player, deed, practiceMidnight()); }

int PracticeActivity::days(std::string_view deed, std::int64_t least) {
    const auto& days = player.data<Deeds>().done[std::string(deed)];
    // Days on which nothing was noted have no entry and don't count, even when least is 0.
    return int(std::count_if(days.lower_bound(openedAt(player, cfg)), days.end(),
                             [&](const auto& day) { return day.second >= least; }));
}

int PracticeActivity::daysInRow(std::string_view deed) {
    const auto& days = player.data<Deeds>().done[std::string(deed)];
    int row = 0;
    // Goes back from today until a day has no entry or lies before the opening. Today and the two
    // days before it give 3; without an entry for today it is 0, however long the row was up to
    // yesterday.
    for (std::int64_t day = practiceMidnight(); day >= openedAt(player, cfg) && days.contains(day); ++row)
        day = practiceMidnight(day, -1);
    return row;
}

int PracticeActivity::day() { return practiceDaysSince(openedAt(player, cfg)) + 1; }

std::vector<int>& PracticeActivity::claimed() {
    auto& own = player.data<Deeds>();
    // Nothing clears the list at midnight; it happens here, when a daily kind is next asked. So
    // keys must be read and added through this method, not in the map.
    if (isDaily() && practiceNewDay(own.claimedOn[id])) own.claimed[id].clear();
    return own.claimed[id];
}

std::vector<int> PracticeActivity::keys() {
    std::vector<int> all(cfg.reward.size());
    // Keys count from 1 and the table's prizes from 0, hence the - 1 in state() and prize().
    for (std::size_t i = 0; i < all.size(); ++i) all[i] = int(i) + 1;
    return all;
}

AMState PracticeActivity::state(int key) {
    // Asked first, so that a prize he has can't become claimable again, however far he gets.
    if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
    // The key may come straight from a client's request, so it is checked before it serves as an
    // index.
    if (key < 1 || key > int(cfg.reward.size())) return AMState::kDisable;
    return process() >= needs(cfg.reward[std::size_t(key) - 1]) ? AMState::kCanGet : AMState::kDisable;
}

std::vector<Reward> PracticeActivity::prize(int key) {
    if (key < 1 || key > int(cfg.reward.size())) return {};
    const auto& prizes = cfg.reward[std::size_t(key) - 1].prize;
    return {prizes.begin(), prizes.end()};
}

bool PracticeActivity::beckons() {
    return std::ranges::any_of(keys(), [this](int key) { return state(key) == AMState::kCanGet; });
}

void PracticeActivity::hasPlayed() {
    for (int key : keys())
        if (state(key) == AMState::kCanGet) claimed().push_back(key);
}

void PracticeActivity::give(int key) {
    // Must stand before practiceMarks(), which would otherwise still find the prize claimable and
    // keep its mark.
    claimed().push_back(key);
    practiceGive(player, prize(key), Activity);
    practiceMarks(player);
}

void PracticeActivity::claim(int key) {
    give(key);
    player.send(GCServiceActivityPrizeRsp{id, key});
}

// ---- answers

ZK_ANSWER(CGServiceActivityDataReq) {
    if (auto activity = practiceActivity(player, request.activityId)) activity->tell();
}

ZK_ANSWER(CGServiceActivityPrizeReq) {
    auto activity = practiceActivity(player, request.activityId);
    // Asking for kCanGet turns away unknown keys, prizes not yet reached and a second claim of the
    // same one. The missing activity has to be tested first, as state() needs one.
    if (!activity || activity->state(request.prizeKey) != AMState::kCanGet) return player.error(NoSuchActivity);
    activity->claim(request.prizeKey);
}

// The server has opened on the day on which he first came to it, and stays in its first week, so that he finds its
// activities whenever he comes.
ZK_NEW_ROLE { player.setProp(RoleProp::serverOpenTime, practiceMidnight()); }
ZK_BEGINNER { player.setProp(RoleProp::serverOpenTime, practiceMidnight()); }

// Set when his past is made up and taken back at the first second after it, so that old claims are
// settled once.
struct Claims {
    bool areDue = false;
};
ZK_HAS_PLAYED { player.data<Claims>().areDue = true; }

// What he was told is forgotten, so the marks are sent again after each entry. An opening more
// than six days back moves up to six days ago; a later one stays as it is.
ZK_ON_ENTER {
    player.data<ToldMarks>() = {};
    std::int64_t weekAgo = practiceMidnight(practiceMidnight(), -6), opened = player.prop(RoleProp::serverOpenTime);
    if (opened > 0 && opened < weekAgo) player.setProp(RoleProp::serverOpenTime, weekAgo);
}

// try_emplace() leaves an existing entry alone, so a day of being online counts as one login and
// not one for each second.
ZK_ON_SECOND {
    player.data<Deeds>().done[std::string(Deed::LoggedIn)].try_emplace(practiceMidnight(), 1);
    if (std::exchange(player.data<Claims>().areDue, false)) // all that he has done counts by now
        for (const auto& [key, cfg] : require<ActivityConfig>())
            if (auto activity = practiceActivity(player, int(key.number))) activity->hasPlayed();
    practiceMarks(player);
    tellProgress(player);
}

} // namespace zk
