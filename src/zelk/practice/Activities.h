#pragma once
#include "practice/Days.h"
#include "practice/PracticeServer.h"
#include "protocol/Activity.h"
#include "tables/Activity.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace zk {

// What players do that activities pay for. Whatever lets them do it tells it here, under a name of its own or one of
// these; it is counted day by day.
namespace Deed {
inline constexpr std::string_view Recharged = "recharged", Spent = "spent", LoggedIn = "loggedIn"; // gold, gold, days
inline constexpr std::string_view SpentBound = "spent bound";                                      // gold
inline constexpr std::string_view Hunted = "hunted";                                               // for treasures
inline constexpr std::string_view Won = "won";                                // over a boss, or through a copy
inline constexpr std::string_view Advanced = "advanced", Smashed = "smashed"; // items for the mount; eggs
inline constexpr std::string_view Slain = "slain", Cleared = "cleared";       // monsters; copies
inline constexpr std::string_view SignedIn = "signed", Blessed = "blessed";
inline constexpr std::string_view Escorted = "escort", EscortedAtDouble = "escort double", Robbed = "robbed";
inline constexpr std::string_view RanAlone = "solo copy", RanForExp = "exp copy";       // fought or swept
inline std::string fought(int copyType) { return "fight " + std::to_string(copyType); } // to its end, in such a copy
} // namespace Deed
void practiceDid(PracticeRole& player, std::string_view deed, std::int64_t amount = 1);
std::int64_t practiceDone(PracticeRole& player, std::string_view deed, const ActivityConfig& cfg); // while it has run
std::int64_t practiceOn(PracticePlayer& player, std::string_view deed, std::int64_t midnight); // on the day after it
std::int64_t practiceEver(PracticePlayer& player, std::string_view deed);

// What activities count that other features keep.
int practiceGrowth(PracticeRole& player, int system); // its level, 0 before it is open
int practiceArenaRank(PracticePlayer& player);
int practiceBestArenaRank(PracticePlayer& player);
bool practiceHasRecharged(PracticePlayer& player);
// His guild has come to this place in a battle. The first time is paid by mail, as an activity of that kind tells.
enum class PracticeBattle { Guilds = 7, Territories = 24 };
void practiceGuildPlace(PracticePlayer& player, PracticeBattle battle, int place);

// So long has the grown hero been online on the day on which his player first comes.
inline constexpr int PracticePlayedBefore = 17 * 60; // seconds

// An error: what he wants comes too late, or too early.
inline constexpr int NoSuchActivity = 130001;

bool practiceRuns(PracticePlayer& player, const ActivityConfig& cfg);
std::int64_t practiceClose(PracticePlayer& player, const ActivityConfig& cfg); // in seconds
void practiceLimitedDrop(PracticePlayer& player); // of a boss or a copy, while something drops only for a time
// What else comes of such a victory:
//     const PracticeVictory words([](PracticePlayer& player) { ... });
struct PracticeVictory {
    using Call = void (*)(PracticePlayer& player);
    explicit PracticeVictory(Call call);
};

// A player in an activity of this server. Each kind is a class of a few lines in a file of its page's; the kinds whose
// prizes stand one by one in the table need no more than this:
//
//     struct Spending : PracticeActivity {
//         std::int64_t process() override { return done(Deed::Spent); }
//         std::int64_t needs(const ActivityReward& prize) override { return prize.consume; }
//         void tell() override { player.send(GCConsumeTotalDataRsp{id, process(), claimed()}); }
//     };
//     ZK_PRACTICE_ACTIVITY(Spending, 9)
//
// Claims, red dots and times are dealt with for all of them.
class PracticeActivity {
public:
    PracticeActivity(PracticePlayer& player, int id, const ActivityConfig& cfg) : player(player), id(id), cfg(cfg) {}
    virtual ~PracticeActivity() = default;

    virtual void tell() = 0; // how far he is
    virtual std::int64_t process() { return 0; }
    virtual std::int64_t progress() { return process(); } // he is told anew whenever it is another one
    virtual std::int64_t needs(const ActivityReward& prize) { return prize.condition; }
    virtual bool isDaily() { return false; } // its prizes can be had again each day

    // ---- for kinds with other prizes: by key, as the client claims them
    virtual std::vector<int> keys();
    virtual AMState state(int key);
    virtual std::vector<Reward> prize(int key);
    virtual void claim(int key); // one that he can get: gives it, and tells so
    virtual bool beckons();      // he can claim something, or draw for free

    virtual void hasPlayed(); // before his player comes: what he could claim then he has

    void give(int key);          // without a word, for kinds with messages of their own
    std::vector<int>& claimed(); // keys that he has
    std::int64_t closeTime() { return practiceClose(player, cfg); }

protected:
    std::int64_t done(std::string_view deed) { return practiceDone(player, deed, cfg); }
    std::int64_t today(std::string_view deed);               // since midnight
    int day();                                               // of the activity, from 1
    int days(std::string_view deed, std::int64_t least = 1); // on which he did so much, while it has run
    int daysInRow(std::string_view deed);                    // up to today

    PracticePlayer& player;
    int id;
    const ActivityConfig& cfg;
};

// He is in it while it runs; nothing otherwise.
std::unique_ptr<PracticeActivity> practiceActivity(PracticePlayer& player, int activityId);
// The same as one of a class, and nothing where it is of another.
template <class Activity> std::unique_ptr<Activity> practiceActivity(PracticePlayer& player, int activityId) {
    std::unique_ptr<PracticeActivity> any = practiceActivity(player, activityId);
    auto* found = dynamic_cast<Activity*>(any.get());
    if (found) any.release();
    return std::unique_ptr<Activity>(found);
}
// A ranking by what players have done while it runs.
struct PracticeRanks {
    std::int64_t amount = 0; // his own
    std::vector<RankRow> places{};
    std::int64_t closeTime = 0;
};
std::optional<PracticeRanks> practiceRanks(PracticePlayer& player, int activityId, std::string_view deed);
// Rankings end a day before their activity. Whoever has done something for one is then paid by mail, once. His place
// may be counted in another way than in practiceRanks(); 0 is for none.
void practicePayRanking(PracticePlayer& player, int activityId, std::string_view deed,
                        const std::function<int()>& placeOf = {});
std::optional<std::int64_t> practiceSettled(PracticeRole& player, int activityId); // what he had done by then
void practiceMarks(PracticePlayer& player); // tells him where he can claim something, if that or what runs has changed

struct PracticeActivityKind {
    using Make = std::unique_ptr<PracticeActivity> (*)(PracticePlayer&, int, const ActivityConfig&);
    PracticeActivityKind(Make make, std::initializer_list<int> types);
};
#define ZK_PRACTICE_ACTIVITY(Class, ...)                                                                               \
    static const ::zk::PracticeActivityKind kindOf##Class(                                                             \
        [](::zk::PracticePlayer& player, int id, const ::zk::ActivityConfig& cfg)                                      \
            -> std::unique_ptr<::zk::PracticeActivity> { return std::make_unique<Class>(player, id, cfg); },           \
        {__VA_ARGS__});

} // namespace zk
