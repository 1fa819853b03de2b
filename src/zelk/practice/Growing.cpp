/*
 * Runs two kinds of activities on top of PracticeActivity: tasks whose prizes open day by day, and
 * rankings that are settled at a given moment. What a player has claimed, and the value that he
 * had at the settlement, live in his stored data, so the activity objects can be made anew when
 * needed. Requests go through the state of a task or day before they give a prize. Once a second
 * his time online is counted and the rankings are settled; settling stores his value before it
 * asks for his place, because the ranking is built from the stored values.
 */
#include "tables/Growing.h"

#include "base/Clock.h"
#include "core/OpenTime.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/AllGrowth.h"
#include "protocol/RoleProp.h"
#include "tables/Growth.h"

#include <algorithm>

// Growth tasks of seven days, and rankings by how far somebody has grown.
namespace zk {
namespace {

constexpr int Reason = 93, Rank = 6, Climb = 32; // the latter two kinds of activities
constexpr std::string_view Online = "online";    // seconds

// ---- tasks

struct GrowthPrizes {
    // The count is also the index of the next prize: who has claimed 2 gets prize[2] next.
    std::map<int, int> claimed{}; // how many of each task's prizes
    std::vector<int> days{};      // whose extra prize he has
    int daysBefore = 0;           // that had opened before he came
    ZK_FIELDS(claimed, days, daysBefore)
};

struct GrowthTasks : PracticeActivity {
    GrowthTasks(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), own(player.data<GrowthPrizes>()) {}
    std::vector<int> keys() override { return {}; } // claimed in their own way
    // On day 3 of the activity, with 2 days opened before he came, days 1 to 5 are open; more than
    // Days never are.
    int openDay() { return std::min(GrowthTaskConfig::Days, day() + own.daysBefore); }

    // An unknown type of task has no progress, so a prize with a condition above 0 stays out of
    // reach.
    std::int64_t processOf(const GrowthTaskConfig& task) {
        switch (task.taskType) {
        case GrowthTaskConfig::Level: return player.role.level;
        case GrowthTaskConfig::Power: return player.role.power;
        case GrowthTaskConfig::Recharged: return done(Deed::Recharged);
        case GrowthTaskConfig::Spent: return done(Deed::Spent);
        case GrowthTaskConfig::Mount: return practiceGrowth(player, 1); // its stars; the tenth ends a step
        case GrowthTaskConfig::Wings: return practiceGrowth(player, 2);
        case GrowthTaskConfig::Victories: return done(Deed::Won);
        case GrowthTaskConfig::Online: return done(Online);
        default: return 0;
        }
    }
    // The next prize of a task, or nothing once it is done.
    const GrowthTaskConfig::Tier* next(int taskId) {
        const GrowthTaskConfig* task = require<GrowthTaskConfig>().find(taskId);
        if (!task) return nullptr;
        auto got = std::size_t(own.claimed[taskId]);
        // A task whose day is still to come gives nothing here either, so an empty answer alone
        // does not prove that it is done. That is why dayState() looks at the day before it asks
        // for the tasks.
        return task->day <= openDay() && got < task->prize.size() ? &task->prize[got] : nullptr;
    }
    bool isReached(int taskId) {
        const GrowthTaskConfig::Tier* tier = next(taskId);
        // The row can be used without another check, as next() has already found it.
        return tier && processOf(*require<GrowthTaskConfig>().find(taskId)) >= tier->condition;
    }
    // The extra prize of an open day is ready when none of that day's tasks has a prize left to
    // claim, even one not yet reached. Days below 1 or not yet open are disabled.
    AMState dayState(int day) {
        if (std::ranges::find(own.days, day) != own.days.end()) return AMState::kGot;
        if (day < 1 || day > openDay()) return AMState::kDisable;
        for (const auto& [key, task] : require<GrowthTaskConfig>())
            if (task.day == day && next(int(key.number))) return AMState::kDisable;
        return AMState::kCanGet;
    }
    bool beckons() override {
        for (int day = 1; day <= openDay(); ++day)
            if (dayState(day) == AMState::kCanGet) return true;
        return std::ranges::any_of(require<GrowthTaskConfig>(),
                                   [this](const auto& task) { return isReached(int(task.first.number)); });
    }
    // Marks whatever is reached as claimed and gives nothing for it. Each round of the inner loop
    // moves on to the next prize of the task, so it stops at the first one not reached or after
    // the last. Tasks come before days, because a day is ready only when its tasks are claimed.
    void hasPlayed() override {
        for (const auto& [key, task] : require<GrowthTaskConfig>())
            while (isReached(int(key.number))) ++own.claimed[int(key.number)];
        for (int day = 1; day <= openDay(); ++day)
            if (dayState(day) == AMState::kCanGet) own.days.push_back(day);
    }
    // Tasks with nothing left are not listed. Those of later days are, as disabled ones, since
    // isReached() refuses them. Prizes are numbered from 1 here: with 2 claimed, the third one is
    // told.
    void tell() override {
        GCGrowthTaskDataRsp answer{.openDay = openDay()};
        for (const auto& [key, task] : require<GrowthTaskConfig>()) {
            int taskId = int(key.number), got = own.claimed[taskId];
            if (got >= int(task.prize.size())) continue;
            answer.taskList.push_back(
                {taskId, got + 1, isReached(taskId) ? AMState::kCanGet : AMState::kDisable, processOf(task)});
        }
        for (int day = 1; day <= GrowthTaskConfig::Days; ++day) answer.dayPrizeState[day] = dayState(day);
        player.send(answer);
    }

    GrowthPrizes& own;
};
ZK_PRACTICE_ACTIVITY(GrowthTasks, 12)

std::unique_ptr<GrowthTasks> growthTasks(PracticePlayer& player) {
    constexpr int Tasks = 120001;
    return practiceActivity<GrowthTasks>(player, Tasks);
}

// ---- rankings

// What he had when rankings were settled: who grows later keeps his place.
struct SettledRanks {
    std::map<int, std::int64_t> values{}; // by activity
    ZK_FIELDS(values)
};

// Once it is settled each of the first places has a prize. Others are there for whoever reaches a value.
struct Ranking : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    enum Measure { Level = 101, Power, Guilds }; // or a growth system
    static constexpr int ForRank = 10;           // key of its prize

    std::int64_t process() override { return valueOf(player.role, practiceGrowth(player, cfg.secondType)); }
    // Doubling frees the lowest bit for the settlement, so the number changes when either the
    // value or the settlement does: a value of 7 gives 14 before it and 15 after.
    std::int64_t progress() override { return process() * 2 + isSettled(); }
    std::int64_t valueOf(const RoleRecord& role, int growth) {
        return cfg.secondType == Level ? role.level : cfg.secondType == Power ? role.power : growth;
    }
    // Everybody on the server, in the same order as in its rankings: of equals the stronger one is first.
    std::vector<RankRow> places() {
        // Power is carried beside the row only to break ties, as the finished rows have no field
        // filled from it.
        std::vector<std::pair<RankRow, std::int64_t>> all; // with their power
        auto add = [&](const RoleRecord& role, std::int64_t value) {
            // Whoever has a value of 0 does not appear in the ranking, which is how ownRank() can
            // come to 0.
            if (value) all.push_back({{0, role.playerId, role.roleName, value}, role.power});
        };
        for (int number = 1; number <= PracticePeople; ++number) {
            RoleRecord role = practicePerson(number);
            add(role, valueOf(role, practiceGrowthLevel(number, role.level, cfg.secondType)));
        }
        for (PracticeRole* one : practiceRoles(player.server)) {
            const auto& settled = one->data<SettledRanks>().values;
            auto kept = settled.find(id);
            // A value kept at the settlement goes before the present one, so what a player gains
            // afterwards does not move him up.
            add(one->role,
                kept == settled.end() ? valueOf(one->role, practiceGrowth(*one, cfg.secondType)) : kept->second);
        }
        // Sorts by value and then power, both from the greatest: 50 with power 900 comes before 50
        // with 700, and both before 49 with 2000. Full equals stay in the order in which they were
        // added, the people of the practice game before the players.
        std::ranges::stable_sort(all, std::greater(),
                                 [](const auto& one) { return std::pair(one.first.number, one.second); });
        std::vector<RankRow> rows;
        for (auto& [row, power] : all) {
            row.rank = int(rows.size()) + 1;
            rows.push_back(std::move(row));
        }
        return rows;
    }
    int guildRank() { // by power; 0 for who has no guild
        PracticeGuild* own = practiceGuild(player);
        if (!own) return 0;
        // Counts the guilds that are strictly stronger, so equal ones share a place: powers of 90,
        // 70 and 70 give 1, 2 and 2.
        return 1 + int(std::ranges::count_if(practiceGuilds(player.server), [own](auto& other) {
                   return other.second.record().gangPower > own->record().gangPower;
               }));
    }
    int ownRank() {
        if (cfg.secondType == Guilds) return guildRank();
        auto rows = places();
        auto own = std::ranges::find(rows, player.role.playerId, &RankRow::playerId);
        return own == rows.end() ? 0 : own->rank;
    }
    // The first fitting row of the table wins. A row for masters is passed over by who does not
    // lead his guild, and the search goes on, so a later row for the same places can still fit
    // him. Rank 0 fits none.
    const ActivityReward* ownTier() {
        int rank = ownRank();
        bool leads = player.prop(RoleProp::gangPost) == int(GangPost::Leader);
        for (const ActivityReward& tier : cfg.reward)
            if (rank && rank >= tier.rankRange.first && rank <= tier.rankRange.last && (leads || !tier.isMaster))
                return &tier;
        return nullptr;
    }
    bool isSettled() {
        std::int64_t at = secondsOf(cfg.settlementTime, player.prop(RoleProp::serverOpenTime));
        // A negative moment counts as no settlement at all, so such a ranking stays open.
        return at >= 0 && the<Clock>().now() >= double(at);
    }
    bool comesByMail() { return cfg.activityType == Climb || cfg.secondType == Guilds; } // the prize for a place
    // Runs again and again, so each step must bear repetition. Before the settlement a kept value
    // is dropped and places follow present growth; afterwards try_emplace keeps the first value
    // and ignores later ones.
    void settle() {
        auto& values = player.data<SettledRanks>().values;
        if (!isSettled()) return void(values.erase(id));
        values.try_emplace(id, process());
        if (!comesByMail() || std::ranges::find(claimed(), ForRank) != claimed().end()) return;
        // Noted even when he has no place worth a prize, so the ranking is not built again for him
        // each second and a mail goes out once at most.
        claimed().push_back(ForRank);
        const ActivityReward* tier = ownTier();
        if (!tier) return;
        practiceMail(player.server, player.role.playerId,
                     {.title = cfg.name,
                      .content = cfg.name + "已结束，这是您的名次奖励。",
                      .things = {tier->prize.begin(), tier->prize.end()}});
    }
    std::vector<int> keys() override {
        std::vector<int> all{ForRank};
        for (int key = 1; key <= int(cfg.extraPrize.size()); ++key) all.push_back(key);
        return all;
    }
    AMState state(int key) override {
        if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
        // The prize for a place is fetched by hand only where it does not come by mail. ownTier()
        // stands last because it may build and sort the whole ranking. Extra prizes are keys from
        // 1, so key 1 reads entry 0.
        bool can = key == ForRank ? !comesByMail() && isSettled() && ownTier()
                                  : key >= 1 && key <= int(cfg.extraPrize.size()) &&
                                        process() >= cfg.extraPrize[std::size_t(key) - 1].prizeCond;
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    // Needs a key for which state() says that it can be got: ownTier() is empty for who has no
    // prize for his place, and other keys are used as an index.
    std::vector<Reward> prize(int key) override {
        const auto& prizes = key == ForRank ? ownTier()->prize : cfg.extraPrize[std::size_t(key) - 1].prize;
        return {prizes.begin(), prizes.end()};
    }
    void tell() override {
        constexpr int Listed = 100;
        auto rows = places();
        RankRow first = rows[0];
        // Keeps the first 100 and his own row: for a player at place 250 that makes 101 rows.
        std::erase_if(rows,
                      [this](const RankRow& row) { return row.rank > Listed && row.playerId != player.role.playerId; });
        player.send(GCRankActivityDataRsp{.activityId = id,
                                          .rankList = rows,
                                          .rankState = isSettled(),
                                          .process = process(),
                                          .prize = claimed(),
                                          .firstPlayerId = first.playerId,
                                          .firstPlayerName = first.roleName,
                                          .firstCareer = practiceRole(player.server, first.playerId).career});
    }
};
ZK_PRACTICE_ACTIVITY(Ranking, Rank)

// The first places are paid by mail when the ranking is settled. The other prizes are for steps, by their place in the
// list.
struct Climbing : Ranking {
    using Ranking::Ranking;
    static constexpr int Places = 3;
    // Here growthLevel in the table is compared with a step and not with a level, and the client
    // is told the step too.
    std::int64_t step() { return growthStep(int(process())); }
    // Goes past Ranking, whose keys are ForRank and the extra prizes, since the prizes here lie in
    // cfg.reward.
    std::vector<int> keys() override { return PracticeActivity::keys(); }
    AMState state(int key) override {
        if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
        // Keys 1 to 3 cannot be claimed by hand, as they belong to the places; the first prize for
        // a step is key 4, which reads entry 3.
        bool can =
            key > Places && key <= int(cfg.reward.size()) && step() >= cfg.reward[std::size_t(key) - 1].growthLevel;
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    std::vector<Reward> prize(int key) override { return PracticeActivity::prize(key); }
    void tell() override {
        RankRow first = places()[0];
        player.send(GCRankActivityDataRsp{.activityId = id,
                                          .process = step(),
                                          .prize = claimed(),
                                          .firstPlayerId = first.playerId,
                                          .firstPlayerName = first.roleName,
                                          .firstCareer = practiceRole(player.server, first.playerId).career});
    }
};
ZK_PRACTICE_ACTIVITY(Climbing, Climb)

} // namespace

ZK_ANSWER(CGGrowthTaskDataReq) {
    if (auto tasks = growthTasks(player)) tasks->tell();
}

ZK_ANSWER(CGGrowthTaskPrizeReq) {
    auto tasks = growthTasks(player);
    if (!tasks || !tasks->isReached(request.taskId)) return player.error(NoSuchActivity);
    // Copied before the count goes up, because next() would then mean the following prize. It
    // cannot be empty here, since isReached() has just held.
    std::vector<Reward> prize = tasks->next(request.taskId)->itemList;
    ++tasks->own.claimed[request.taskId];
    practiceGive(player, prize, Reason);
    player.send(GCGrowthTaskPrizeRsp{request.taskId});
    practiceMarks(player);
}

ZK_ANSWER(CGGrowthExtraPrizeReq) {
    auto tasks = growthTasks(player);
    const GrowthDayConfig* day = require<GrowthDayConfig>().find(request.day);
    if (!tasks || !day || tasks->dayState(request.day) != AMState::kCanGet) return player.error(NoSuchActivity);
    tasks->own.days.push_back(request.day);
    practiceGive(player, {day->prize.begin(), day->prize.end()}, Reason);
    player.send(GCGrowthExtraPrizeRsp{request.day});
    practiceMarks(player);
}

// On the first day of the activity a new role thus finds days 1 to 3 open.
ZK_NEW_ROLE { player.data<GrowthPrizes>().daysBefore = 2; }

// One deed a second makes the count of Online a time in seconds. Other kinds of activities are
// skipped, because of those here just Rank and Climb are made as a Ranking, on which settle() is
// called.
ZK_ON_SECOND {
    practiceDid(player, Online);
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        if (cfg.activityType != Rank && cfg.activityType != Climb) continue;
        if (auto ranking = practiceActivity<Ranking>(player, int(key.number))) ranking->settle();
    }
}

} // namespace zk
