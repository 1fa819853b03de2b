/*
 * Runs three festival games: eggs smashed for prizes drawn by weight, draws earned with the gold
 * spent today, and poems whose place the player must find and dig at. The requests at the end look
 * up the running activity or the open poem and check it before they change anything. Each game
 * keeps its own record with the player; nestOf, draws and outingOf start the daily counters again
 * on a new day, so records have to be reached through them. A hook that runs every second counts
 * online time towards free eggs and marks poems as solved.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Riddle.h"
#include "protocol/RoleProp.h"
#include "tables/Festival.h"

#include <algorithm>
#include <cmath>
#include <numeric>

// The games of festivals. What is won is drawn here.
namespace zk {
namespace {

constexpr int Game = 93; // reason of what a player gets
constexpr int HuntScore = 10;
enum Error : int { TooLittleGold = 3, NotNow = NoSuchActivity };

// ---- eggs

constexpr int EggCount = 8;

// Eggs are numbered from 1 to EggCount. They and what was in them outlast the day, while the
// counters below belong to one day.
struct Nest {
    std::map<int, LotteryEgg> eggs{};
    // By egg, the row of the lottery table that it held, counted from 1. A 0 means that the table
    // had no row for its colour.
    std::map<int, int> found{};
    int seconds = 0;   // online today
    int freeTaken = 0; // free eggs, of those that the time has brought
    int freeRefresh = 1;
    std::string day{};
    ZK_FIELDS(eggs, found, seconds, freeTaken, freeRefresh, day)
};

// Yesterday's counters are dropped here, at the first access on a new day. The eggs stay as they
// were, so smashed ones don't become whole overnight.
Nest& nestOf(PracticePlayer& player) {
    Nest& nest = player.data<Nest>();
    if (practiceNewDay(nest.day)) nest.seconds = nest.freeTaken = 0, nest.freeRefresh = 1;
    return nest;
}

// One egg in four is coloured on average. The finds go with the old eggs, or a whole egg would
// already show a prize.
void layEggs(Nest& nest) {
    nest.found.clear();
    for (int egg = 1; egg <= EggCount; ++egg)
        nest.eggs[egg] = randomInt(1, 4) == 1 ? LotteryEgg::Coloured : LotteryEgg::Plain;
}

struct Eggs : PracticeActivity {
    Eggs(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), nest(nestOf(player)), game(require<LotteryConfig>().find(id)) {
        // Needed the first time alone: a nest whose eggs are all smashed still has its entries and
        // waits for refresh().
        if (nest.eggs.empty()) layEggs(nest);
    }
    bool isDaily() override { return true; }
    std::int64_t process() override { return today(Deed::Smashed); }
    std::int64_t progress() override { return earned(); } // each egg is told by itself

    // Counts the thresholds that the time online has passed. With 10, 30 and 60 minutes, 1900
    // seconds pass 600 and 1800, which makes 2.
    int earned() const {
        return game ? int(std::ranges::count_if(game->freeMinutes,
                                                [this](int minutes) { return nest.seconds >= minutes * 60; }))
                    : 0;
    }
    int freeLeft() const { return std::max(0, earned() - nest.freeTaken); }
    // The next threshold is found by the number of those passed, which works as long as
    // freeMinutes ascends. With 10 and 30 minutes and 700 seconds online, one is passed and 30 -
    // 11 = 19 minutes remain.
    int untilFree() const {
        if (!game || earned() >= int(game->freeMinutes.size())) return 0;
        return game->freeMinutes[std::size_t(earned())] - nest.seconds / 60;
    }
    // The comparison counts on the order of LotteryEgg, where the whole states come before the
    // smashed ones.
    std::vector<int> whole() const {
        std::vector<int> all;
        for (auto [egg, state] : nest.eggs)
            if (state <= LotteryEgg::Coloured) all.push_back(egg);
        return all;
    }
    // A free egg is worth a sign only while something is left to smash.
    bool beckons() override {
        return nest.freeRefresh > 0 || (freeLeft() > 0 && !whole().empty()) || PracticeActivity::beckons();
    }
    // The seconds have to be set first, because earned() reads them. With freeTaken equal to it,
    // no free egg is left over.
    void hasPlayed() override {
        nest.seconds = PracticePlayedBefore;
        nest.freeRefresh = 0, nest.freeTaken = earned();
    }
    void tell() override {
        player.send(GCLotteryDataRsp{id, nest.eggs, nest.found, freeLeft(), nest.freeRefresh, untilFree(), process(),
                                     claimed()});
    }

    // Which row of the table an egg holds.
    int draw(bool coloured) const {
        // Weights are added up for one colour, then a number from 1 to the sum is counted down row
        // by row. With weights 5, 3 and 2, a 6 leaves 1 after the first row and falls below zero
        // at the second, which wins.
        int sum = 0, last = 0;
        for (const auto& row : game->lottery)
            if (row.coloured == coloured) sum += row.weight;
        // The lower bound of 1 keeps the range valid if no row has this colour; the loop then
        // finds nothing and 0 is returned.
        int at = randomInt(1, std::max(1, sum));
        for (int row = 1; row <= int(game->lottery.size()); ++row) {
            const auto& prize = game->lottery[std::size_t(row) - 1];
            if (prize.coloured != coloured) continue;
            last = row;
            if ((at -= prize.weight) <= 0) break;
        }
        return last;
    }
    // Free eggs are used up first and the rest is paid in one sum: 5 eggs with 2 free cost 3 times
    // costMoney. Payment stands before every change, so a refusal leaves the nest untouched.
    void smash(std::vector<int> eggs, bool all) {
        int free = std::min(freeLeft(), int(eggs.size()));
        if (!game || eggs.empty()) return player.error(NotNow);
        if (!player.pay(RoleProp::gold, game->costMoney * (int(eggs.size()) - free)))
            return player.error(TooLittleGold);
        nest.freeTaken += free;
        GCLotteryDrawRsp answer{.activityId = id, .all = all};
        std::vector<Reward> won;
        for (int egg : eggs) {
            // Read before the next lines overwrite the state with a smashed one.
            bool coloured = nest.eggs[egg] == LotteryEgg::Coloured;
            int row = draw(coloured);
            answer.lotteryMap[egg] = nest.eggs[egg] = coloured ? LotteryEgg::ColouredSmashed : LotteryEgg::PlainSmashed;
            answer.lotteryItemMap[egg] = nest.found[egg] = row;
            if (row) won.push_back(game->lottery[std::size_t(row) - 1].item);
        }
        // The deed is counted before process() is read, so the answer already includes these eggs.
        practiceDid(player, Deed::Smashed, std::int64_t(eggs.size()));
        answer.freeLottery = freeLeft(), answer.process = process();
        practiceGive(player, won, Game);
        player.send(answer);
        practiceMarks(player);
    }
    void refresh() {
        // Either 0 or 1, so that the subtraction below can't take more than was there. Gold is
        // asked for only when it is 0.
        int free = std::min(1, nest.freeRefresh);
        if (!game || (!free && !player.pay(RoleProp::gold, game->refreshMoney))) return player.error(TooLittleGold);
        nest.freeRefresh -= free;
        layEggs(nest);
        player.send(GCRefreshLotteryRsp{id, 0, nest.eggs, nest.freeRefresh});
        practiceMarks(player);
    }

    Nest& nest;
    // Null if the lottery table doesn't know this activity. Then no egg is free, and smash() and
    // refresh() refuse.
    const LotteryConfig* game;
};
ZK_PRACTICE_ACTIVITY(Eggs, 18)

// ---- the lucky lottery

struct Draws {
    int made = 0;
    std::string day{};
    ZK_FIELDS(made, day)
};

// Nothing here is claimed by key, hence the empty list and the disabled state; prizes come from
// draw() alone.
struct LuckyDraw : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    static constexpr int GoldForOne = 200;
    std::vector<int> keys() override { return {}; }
    AMState state(int) override { return AMState::kDisable; }
    Draws& draws() {
        Draws& own = player.data<Draws>();
        if (practiceNewDay(own.day)) own.made = 0;
        return own;
    }
    // With 1000 gold spent today and 2 draws made, 1000 / 200 - 2 = 3 are left.
    int left() { return std::max(0, int(today(Deed::Spent) / GoldForOne) - draws().made); }
    bool beckons() override { return left() > 0; }
    std::int64_t progress() override { return today(Deed::Spent); }
    void tell() override { player.send(GCLuckyLotteryDataRsp{today(Deed::Spent), left()}); }
    void draw() {
        // An empty reward list has to stop here, since the slot below is drawn from 1 to its size.
        if (left() <= 0 || cfg.reward.empty()) return player.error(NotNow);
        // Counted before the answer is built, so left() there is what remains after this draw.
        ++draws().made;
        int slot = randomInt(1, int(cfg.reward.size()));
        practiceGive(player, prize(slot), Game);
        player.send(GCLuckyLotteryRsp{slot, left()});
        practiceMarks(player);
    }
};
ZK_PRACTICE_ACTIVITY(LuckyDraw, 14)

// ---- poems about places

constexpr int MostPoems = 10, RareEvery = 10, Calendar = 19; // the kind of activity that they belong to
constexpr float Near = 150;

// The message to the client is also the record. A riddleId of 0 means that no poem is open, and
// digCount goes on from day to day, as only given is reset.
struct Outing {
    GCRiddleRsp now{};
    int given = 0;
    std::string day{};
    ZK_FIELDS(now, given, day)
};

bool isSpring(PracticePlayer& player) {
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.activityType == Calendar && practiceRuns(player, cfg)) return true;
    return false;
}

Outing& outingOf(PracticePlayer& player) {
    Outing& own = player.data<Outing>();
    if (practiceNewDay(own.day)) own.given = 0;
    // Worked out anew at each access, so the message agrees with the count after a change of day,
    // too: 3 given leave 7.
    own.now.left = MostPoems - own.given;
    return own;
}

void tellOuting(PracticePlayer& player, bool wantsNext) {
    Outing& own = outingOf(player);
    auto& poems = require<RiddleConfig>();
    // A poem that is still open is sent again instead of a new one, and an empty table is ruled
    // out before a random row is taken.
    if (!own.now.riddleId && wantsNext && own.now.left > 0 && poems.size() && isSpring(player)) {
        auto poem = std::next(poems.begin(), randomInt(0, int(poems.size()) - 1));
        const WorldConfig* scene = require<WorldConfig>().find(poem->second.copyId);
        // The spot lies in the middle half of the scene, away from its edges. For 2000 by 1300
        // that is x from 500 to 1500 and y from 325 to 975.
        Extent size = scene ? scene->maxRect : Extent{2000, 1300};
        own.now.riddleId = int(poem->first.number), own.now.isSolved = false;
        own.now.pos = {float(randomInt(size.width / 4, size.width * 3 / 4)),
                       float(randomInt(size.height / 4, size.height * 3 / 4))};
        ++own.given, --own.now.left;
    }
    player.send(own.now);
}

} // namespace

ZK_ANSWER(CGLotteryDrawReq) {
    auto eggs = practiceActivity<Eggs>(player, request.activityId);
    if (!eggs) return player.error(NotNow);
    std::vector<int> whole = eggs->whole();
    // A key that is unknown or already smashed leaves the list empty, which smash() answers with
    // NotNow.
    if (!request.all) std::erase_if(whole, [&](int egg) { return egg != request.key; });
    eggs->smash(whole, request.all);
}

ZK_ANSWER(CGRefreshLotteryReq) {
    if (auto eggs = practiceActivity<Eggs>(player, request.activityId)) eggs->refresh();
    else player.error(NotNow);
}

ZK_ANSWER(CGLuckyLotteryReq) {
    if (auto lottery = practiceActivity<LuckyDraw>(player, request.activityId)) lottery->draw();
    else player.error(NotNow);
}

ZK_ANSWER(CGRiddleReq) { tellOuting(player, true); }

ZK_ANSWER(CGRiddleClearReq) {
    // The poem given up still counts for the day, and no new one is drawn until the player asks.
    outingOf(player).now.riddleId = 0;
    tellOuting(player, false);
}

ZK_ANSWER(CGRiddleDigReq) {
    Outing& own = outingOf(player);
    const RiddleConfig* poem = require<RiddleConfig>().find(own.now.riddleId);
    MapPos at = practicePosition(player);
    bool isThere = poem && player.data<PracticeScene>().sceneId == poem->copyId &&
                   std::hypot(at.x - own.now.pos.x, at.y - own.now.pos.y) < Near;
    if (!isThere || !isSpring(player)) return player.error(NotNow);
    // With digCount at 9, this dig makes it 10 and is rare. Its prize counts are multiplied
    // further down, 3 becoming 30.
    GCRiddleDigRsp found{.isRare = ++own.now.digCount % RareEvery == 0};
    for (const auto& [key, place] : require<RiddleSceneConfig>())
        if (place.copy_id == poem->copyId) found.prize = place.prize;
    if (found.isRare)
        for (Reward& reward : found.prize) reward.count *= RareEvery;
    // Has to be 0 before tellOuting() below, which draws the next poem only when none is open.
    own.now.riddleId = 0;
    practiceGive(player, found.prize, Game);
    practiceDid(player, Deed::Hunted);
    player.addProp(RoleProp::treasureScore, HuntScore);
    player.send(found);
    tellOuting(player, true);
}

// Whoever stands in the place that his poem means has solved it; and time online brings free eggs.
ZK_ON_SECOND {
    ++nestOf(player).seconds;
    Outing& own = outingOf(player);
    const RiddleConfig* poem = require<RiddleConfig>().find(own.now.riddleId);
    if (!poem || own.now.isSolved || player.data<PracticeScene>().sceneId != poem->copyId) return;
    own.now.isSolved = true;
    player.send(own.now);
}

} // namespace zk
