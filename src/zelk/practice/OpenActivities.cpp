/*
 * Works out what a player has reached in an activity, which rewards he can claim for it and what
 * his client is told. The types build on PracticeActivity and replace process(), what he has
 * reached, and needs(), what a reward asks for; where comparing the two isn't enough, they replace
 * state(), too. claimed() holds the keys that he has already taken. Prizes of guild contests
 * aren't claimed but mailed by practiceGuildPlace, and the rankings by spending are seen to every
 * second.
 */
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "protocol/RoleProp.h"
#include "tables/Growth.h"

#include <algorithm>

// The activities that pay for levels, growing, recharging and spending.
namespace zk {
namespace {

// Second is added to a key for the second claim of a prize in Mobilisation; Repeatable is itself a
// key in DailyRecharging. The two never meet, as they belong to different types.
constexpr int Second = 100, Repeatable = 100; // as the client claims them

// The level, the mount's steps and stars, or the place in the arena.
struct Levels : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    enum Counted { Stars = 3, Place = 5 };
    // Stars are packed behind the step: step 3 with 5 stars gives 305, so a higher step outweighs
    // any stars below 100.
    std::int64_t process() override {
        constexpr int Mount = 1;
        if (cfg.secondType == Place) return practiceArenaRank(player);
        if (cfg.secondType != Stars) return player.role.level;
        int level = practiceGrowth(player, Mount);
        return growthStep(level) * 100 + growthStar(level);
    }
    // A place is better the smaller it is, so the comparison is turned round: place 7 earns a
    // reward with the condition 10, place 12 doesn't. Claimed keys and keys without a reward keep
    // the usual answer.
    AMState state(int key) override {
        AMState usual = PracticeActivity::state(key);
        if (cfg.secondType != Place || usual == AMState::kGot || key < 1 || key > int(cfg.reward.size())) return usual;
        return process() <= cfg.reward[std::size_t(key) - 1].condition ? AMState::kCanGet : AMState::kDisable;
    }
    void tell() override { player.send(GCTargetActivityRsp{id, process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(Levels, 1)

struct VipLevels : Levels {
    using Levels::Levels;
    std::int64_t process() override { return player.prop(RoleProp::vipLevel); }
};
ZK_PRACTICE_ACTIVITY(VipLevels, 160)

struct Steps : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::int64_t process() override { return growthStep(practiceGrowth(player, cfg.secondType)); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.growthLevel; }
    void tell() override { player.send(GCUpgradeActivityRsp{id, process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(Steps, 2)

struct Recharging : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::int64_t process() override { return done(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.rechargeGold; }
    void tell() override { player.send(GCCumulativeChargeRsp{id, process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(Recharging, 37)

struct RechargingToday : Recharging {
    using Recharging::Recharging;
    bool isDaily() override { return true; }
    std::int64_t process() override { return today(Deed::Recharged); }
};
ZK_PRACTICE_ACTIVITY(RechargingToday, 3, 10)

struct Spending : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::int64_t process() override { return done(Deed::Spent); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.consume; }
    void tell() override { player.send(GCConsumeTotalDataRsp{id, process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(Spending, 9)

// Others have recharged, too, and more of them each day.
struct GroupBuying : RechargingToday {
    using RechargingToday::RechargingToday;
    // On day 3 that makes 47 + 30 = 77, or 78 once he has recharged himself.
    int players() { return 47 + 10 * day() + (process() > 0); }
    // The usual state comes first. Only a reward that it finds claimable is tested further: it
    // needs enough players, and his own recharging as well if its flag is above 0. Keys count from
    // 1, so key - 1 is the index.
    AMState state(int key) override {
        AMState own = RechargingToday::state(key);
        if (own != AMState::kCanGet) return own;
        const ActivityReward& prize = cfg.reward[std::size_t(key) - 1];
        bool can = players() >= prize.rechargeNum && (prize.rechargeFlag <= 0 || process() > 0);
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    void tell() override { player.send(GCFirstChargeActivityRsp{id, players(), process(), claimed()}); }
};
ZK_PRACTICE_ACTIVITY(GroupBuying, 4)

// The same over all days, for the window with large pages.
struct GroupBuyingInAll : GroupBuying {
    using GroupBuying::GroupBuying;
    bool isDaily() override { return false; }
    // players() and state() of GroupBuying call process(), so replacing it here changes them, too.
    std::int64_t process() override { return done(Deed::Recharged); }
};
ZK_PRACTICE_ACTIVITY(GroupBuyingInAll, 38)

// Guilds of others take some of the prizes. His own gets one once he leads it and enough players are in it.
struct NewGuilds : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::int64_t process() override {
        PracticeGuild* guild = practiceGuild(player);
        const GangMember* own = guild ? guild->member(player.role.playerId) : nullptr;
        return own && own->post == GangPost::Leader ? std::int64_t(guild->record().memberList.size()) : 0;
    }
    // At least 1, so that the need stays above the 0 that process() gives to whoever leads no
    // guild.
    std::int64_t needs(const ActivityReward& prize) override { return std::max(1, prize.number); }
    void tell() override {
        GCCreateGangDataRsp answer{id};
        for (int key : keys()) {
            answer.prizeState[key] = state(key);
            // Half of the prizes count as taken by others, and his own claim takes one more: of 10
            // he sees 5, then 4.
            answer.prizeCount[key] = cfg.reward[std::size_t(key) - 1].count / 2 - (state(key) == AMState::kGot);
        }
        player.send(answer);
    }
};
ZK_PRACTICE_ACTIVITY(NewGuilds, 39)

// Others grow, too, and more of them each day. Who has recharged gets each prize twice.
struct Mobilisation : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Step 3 on day 2 gives 80 + 10 = 90. From step 9 on the first part would be negative and is
    // held at 0, which leaves the 10 of the days.
    int players(int step) { return std::max(0, 125 - 15 * step) + 5 * day(); }
    std::vector<int> keys() override {
        std::vector<int> all = PracticeActivity::keys();
        // Runs over a copy, because push_back may move the elements of the vector that it extends.
        for (int key : std::vector(all)) all.push_back(key + Second);
        return all;
    }
    // Keys above 100 stand for the second claim: 103 is prize 3 again. It needs the first claim
    // made and some recharging, besides the number of players that both need.
    AMState state(int key) override {
        if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
        bool again = key > Second;
        int place = again ? key - Second : key;
        if (place < 1 || place > int(cfg.reward.size())) return AMState::kDisable;
        const ActivityReward& prize = cfg.reward[std::size_t(place) - 1];
        bool can = players(prize.growthLevel) >= prize.number &&
                   (!again || (state(place) == AMState::kGot && done(Deed::Recharged) > 0));
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    std::vector<Reward> prize(int key) override { return PracticeActivity::prize(key > Second ? key - Second : key); }
    void tell() override {
        GCMobilizeActivityRsp answer{
            .activityId = id, .selfChargeCount = done(Deed::Recharged) > 0, .prize = claimed()};
        for (const ActivityReward& prize : cfg.reward)
            answer.growthLevelMap[prize.growthLevel] = players(prize.growthLevel);
        player.send(answer);
    }
};
ZK_PRACTICE_ACTIVITY(Mobilisation, 5)

struct PrizeDays {
    std::map<int, std::int64_t> days{}; // of the last prizes, by activity
    ZK_FIELDS(days)
};

// Several prizes a day, and one that can be earned again and again.
template <class Answer> struct DailyRecharging : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Brings the claimed keys up to date before they are read, so state() and the counts go
    // through here and not straight to claimed(). A new day removes the day's keys but keeps one
    // Repeatable for each time it was claimed. Keys that remain are moved to the present day by
    // their last digit: 23 becomes 53 on day 5.
    std::vector<int>& got() { // today, and of the other one ever
        if (practiceNewDay(player.data<PrizeDays>().days[id]))
            std::erase_if(claimed(), [](int key) { return key != Repeatable; });
        for (int& key : claimed()) // a new login may take him to another day of the week
            if (key != Repeatable) key = day() * 10 + key % 10;
        return claimed();
    }
    // A key is the day times 10 plus the place among the rewards of that day: on day 3, 32 is the
    // second row for day 3. The last digit leaves room for nine places.
    const ActivityReward* find(int key) {
        int place = key - day() * 10;
        for (const ActivityReward& prize : cfg.reward)
            if (prize.day == day() && --place == 0) return &prize;
        return nullptr;
    }
    // At least 1, as earned() and tell() divide by it.
    std::int64_t each() { return std::max<std::int64_t>(1, cfg.otherParam.rechargeGold); }
    // With 1000 for each and 2500 recharged, 2 are earned, and tell() reports the remaining 500.
    std::int64_t earned() { return practiceEver(player, Deed::Recharged) / each(); } // as long as he has taken them
    std::int64_t taken() { return std::ranges::count(got(), Repeatable); }
    std::vector<int> keys() override {
        std::vector<int> all{Repeatable};
        for (int key = day() * 10 + 1; find(key); ++key) all.push_back(key);
        return all;
    }
    AMState state(int key) override {
        // Never reported as claimed, since more recharging can earn it again.
        if (key == Repeatable) return earned() > taken() ? AMState::kCanGet : AMState::kDisable;
        if (std::ranges::find(got(), key) != got().end()) return AMState::kGot;
        const ActivityReward* prize = find(key);
        return prize && today(Deed::Recharged) >= prize->rechargeGold ? AMState::kCanGet : AMState::kDisable;
    }
    // The result of find() isn't checked here, so the key must be Repeatable or one of today's.
    std::vector<Reward> prize(int key) override {
        const auto& prizes = key == Repeatable ? cfg.otherParam.prize : find(key)->prize;
        return {prizes.begin(), prizes.end()};
    }
    void tell() override {
        Answer answer{.activityId = id, .activityDay = day(), .process = today(Deed::Recharged)};
        std::ranges::remove_copy(got(), std::back_inserter(answer.prize), Repeatable);
        answer.allTimes = int(earned()), answer.leftTimes = int(earned() - taken());
        answer.leftMoney = practiceEver(player, Deed::Recharged) % each();
        player.send(answer);
    }
};
using MergedRecharging = DailyRecharging<GCMServerChargeAllRsp>;
using FestivalRecharging = DailyRecharging<GCFestivalChargeRsp>;
ZK_PRACTICE_ACTIVITY(MergedRecharging, 21)
ZK_PRACTICE_ACTIVITY(FestivalRecharging, 27)

// Their prizes come by mail.
struct GuildContest : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Without keys there is nothing to claim, and claimed() is left to practiceGuildPlace, which
    // notes the place there.
    std::vector<int> keys() override { return {}; }
    AMState state(int) override { return AMState::kDisable; }
    void tell() override { player.send(GCGangActivityDataRsp{id}); }
};
ZK_PRACTICE_ACTIVITY(GuildContest, 7)

struct TerritoryContest : GuildContest {
    using GuildContest::GuildContest;
    void tell() override { player.send(GCMServerLigeanceRsp{id, "900001", "云中君", 1}); }
};
ZK_PRACTICE_ACTIVITY(TerritoryContest, 24)

} // namespace

void practiceGuildPlace(PracticePlayer& player, PracticeBattle battle, int place) {
    PracticeGuild* guild = practiceGuild(player);
    const GangMember* own = guild ? guild->member(player.role.playerId) : nullptr;
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        if (!own || cfg.activityType != int(battle)) continue;
        auto activity = practiceActivity(player, int(key.number));
        // Any entry means that this contest has been settled for him, so a second call sends
        // nothing.
        if (!activity || !activity->claimed().empty()) continue;
        activity->claimed().push_back(place);
        // isMaster must match his post, so a leader gets the leader's reward and not that of the
        // members as well.
        for (const ActivityReward& prize : cfg.reward)
            if (prize.key == place && prize.isMaster == (own->post == GangPost::Leader))
                practiceMail(player.server, player.role.playerId,
                             {.title = cfg.name,
                              .content = "恭喜您的仙盟取得名次，奖励已随信附上。",
                              .things = {prize.prize.begin(), prize.prize.end()}});
    }
}

ZK_ANSWER(CGConsumeRankDataReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Deed::Spent))
        player.send(GCConsumeRankDataRsp{ranks->places, ranks->amount});
}
ZK_ON_SECOND {
    for (int ranking : {160001, 220001}) practicePayRanking(player, ranking, Deed::Spent);
}

} // namespace zk
