/*
 * Answers what players ask about the celebration's activities, and tells them unasked when the set
 * of running ones changes. A request looks an activity up by its id and lets it tell its state; a
 * request for a prize goes through claims(), which checks the key and gives the prize before the
 * handler answers with the keys claimed so far. The activity types differ mainly in the deed that
 * they count and in the message that they send. Of these types, the lucky board alone keeps a
 * state of its own in the player's data, which roll() moves on.
 */
#include "tables/Celebration.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Orvath.h"

// Activities that run together under a function. Most have messages of their own.
namespace zk {

namespace {

// What runs, as he has last heard it.
struct ToldCelebration {
    GCCelebrationActivityRsp open{};
};

// An asked call is answered in any case; the one of each second stays silent while the map equals
// the one sent last. The funcId is remembered with it, and the hook below takes it from there, so
// who hasn't asked yet hears nothing.
void tellWhatRuns(PracticePlayer& player, int funcId, bool isAsked) {
    GCCelebrationActivityRsp now{funcId};
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.classify == funcId && practiceRuns(player, cfg)) now.openActMap[int(key.number)] = int(key.number);
    auto& told = player.data<ToldCelebration>().open;
    if (!isAsked && told.openActMap == now.openActMap) return;
    told = now;
    player.send(now);
}

} // namespace

ZK_ANSWER(CGCelebrationActivityReq) { tellWhatRuns(player, request.funcId, true); }
ZK_ON_SECOND {
    if (int funcId = player.data<ToldCelebration>().open.funcId) tellWhatRuns(player, funcId, false);
    practicePayRanking(player, 700001, Deed::Spent);
    practicePayRanking(player, 710001, Deed::Recharged);
}

namespace {

struct ChargeGifts : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return true; }
    std::int64_t process() override { return today(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.rechargeGold; }
    void tell() override { player.send(GCChargeGiftDataRsp{process(), claimed(), closeTime()}); }
};
ZK_PRACTICE_ACTIVITY(ChargeGifts, 72)

// Prizes on a way, told by whether they are claimed.
template <class Answer> struct Carnival : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    // Has the claimed keys alone: a missing key means not claimed, and false isn't stored.
    std::map<int, bool> got() {
        std::map<int, bool> all;
        for (int key : claimed()) all[key] = true;
        return all;
    }
    void tell() override { player.send(Answer{process(), got(), closeTime()}); }
};
struct ChestCarnival : Carnival<GCChestCarnivalDataRsp> {
    using Carnival::Carnival;
    std::int64_t process() override { return done(Deed::Spent); }
};
struct HuntCarnival : Carnival<GCTreasureGiftDataRsp> {
    using Carnival::Carnival;
    std::int64_t process() override { return done(Deed::Hunted); }
};
ZK_PRACTICE_ACTIVITY(ChestCarnival, 75)
ZK_PRACTICE_ACTIVITY(HuntCarnival, 76)

// Activities that are played elsewhere.
template <class Answer> struct Announced : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    void tell() override { player.send(Answer{closeTime()}); }
};
using ChestDiscount = Announced<GCShapeDiscountRsp>;
using HuntDiscount = Announced<GCServerTreasureRsp>;
using DoubleExp = Announced<GCServerDoubleDataRsp>;
ZK_PRACTICE_ACTIVITY(ChestDiscount, 77)
ZK_PRACTICE_ACTIVITY(HuntDiscount, 78)
ZK_PRACTICE_ACTIVITY(DoubleExp, 79)

// The lucky board. Recharging earns rolls, and the steps that the dice bring are paid for, too.
struct BoardOf {
    // at is a cell counted from 1, and 0 before his first roll. times is the factor that waits for
    // his next prize; kept here, it outlasts a request. rolled may be negative, which means free
    // rolls.
    int rolled = 0, at = 0, steps = 0, times = 1;
    ZK_FIELDS(rolled, at, steps, times)
};

struct LuckyBoard : PracticeActivity {
    // With 250 recharged, left() gives 250 / 100 + 15 = 17 while rolled is -15, and 0 once 3 or
    // more rolls are used.
    static constexpr int GoldForRoll = 100, Reason = 93;
    // Needs a row for id, as the result of find() is dereferenced at once. own refers to the
    // player's data, so what roll() changes outlasts this object.
    LuckyBoard(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), own(player.data<BoardOf>()), game(*require<CelebrationConfig>().find(id)) {
    }
    // Of all rolls ever, as those that he has used: the activity's days go on with the server's first week.
    int left() { return std::max(0, int(practiceEver(player, Deed::Recharged) / GoldForRoll) - own.rolled); }
    bool beckons() override { return left() > 0 || PracticeActivity::beckons(); }
    void hasPlayed() override { own.rolled += left(); }
    std::vector<int> keys() override {
        std::vector<int> all(game.luckyRichManOther.extraPirze.size());
        for (std::size_t i = 0; i < all.size(); ++i) all[i] = int(i) + 1;
        return all;
    }
    // Keys outside the list are turned away before it is indexed. A prize with times at 30 can be
    // had from the 30th step on, wherever he stands.
    AMState state(int key) override {
        const auto& steps = game.luckyRichManOther.extraPirze;
        if (key < 1 || key > int(steps.size())) return AMState::kDisable;
        if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
        return own.steps >= steps[std::size_t(key) - 1].times ? AMState::kCanGet : AMState::kDisable;
    }
    // Indexes without a check of its own, so the key must be one that state() has let through.
    std::vector<Reward> prize(int key) override {
        return {game.luckyRichManOther.extraPirze[std::size_t(key) - 1].prize};
    }
    std::map<int, bool> got() {
        std::map<int, bool> all;
        for (int key : claimed()) all[key] = true;
        return all;
    }
    void tell() override { player.send(GCLuckyRichDataRsp{left(), own.at, own.steps, got(), closeTime()}); }

    // Plays one roll or ten: a times of 1 or less counts as one, more as ten, and ten are refused
    // as a whole when fewer are left. The answer has the points of the last roll, but at and steps
    // after the whole series.
    void roll(int times) {
        times = times > 1 ? 10 : 1;
        // An empty board must stop here, since walk() divides by the number of cells.
        if (left() < times || game.luckyRichManPrize.empty()) return player.error(NoSuchActivity);
        own.rolled += times;
        int points = 0;
        std::vector<Reward> won;
        while (times-- > 0) {
            points = randomInt(1, 6);
            // The dice alone count as steps; a move that a cell causes doesn't bring the extra
            // prizes nearer.
            own.steps += points;
            walk(points);
            // From here on cell() is where this second move led. The grid of that cell isn't
            // followed, so a roll moves him twice at most.
            if (int grid = cell().grid) walk(grid);
            // Replaces a waiting factor instead of multiplying it, and holds for a prize on this
            // same cell, too.
            if (cell().times > 1) own.times = cell().times;
            if (!cell().prize.itemId) continue;
            won.push_back(cell().prize);
            // The factor is spent on one prize: a count of 5 with a factor of 3 becomes 15, and
            // the next prize is single again.
            won.back().count *= std::exchange(own.times, 1);
        }
        practiceGive(player, won, Reason);
        player.send(GCLuckyRichLotteryRsp{points, own.at, own.steps, left()});
        practiceMarks(player);
    }
    // Goes round on cells 1 to count: on 24 cells, 5 on from 22 gives (22 + 5 - 1 + 24) % 24 + 1 =
    // 3. The added count keeps the sum from going below zero when a cell sends him back by up to a
    // whole round.
    void walk(int cells) {
        int count = int(game.luckyRichManPrize.size());
        own.at = (own.at + cells - 1 + count) % count + 1;
    }
    // Needs at to be 1 or more, which holds once walk() has run.
    const CelebrationConfig::Cell& cell() const { return game.luckyRichManPrize[std::size_t(own.at) - 1]; }

    BoardOf& own;
    const CelebrationConfig& game;
};
ZK_PRACTICE_ACTIVITY(LuckyBoard, 81)

// Whether he has the prize now; else he hears why not.
bool claims(PracticePlayer& player, PracticeActivity* activity, int key) {
    // Null is asked first. Where this function returns true, handlers can use the activity without
    // a check.
    if (!activity || activity->state(key) != AMState::kCanGet) return player.error(NoSuchActivity), false;
    activity->give(key);
    return true;
}

void tell(PracticePlayer& player, int activityId) {
    if (auto activity = practiceActivity(player, activityId)) activity->tell();
}

} // namespace

ZK_ANSWER(CGConsumeRankExtraReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Deed::Spent))
        player.send(GCConsumeRankExtraRsp{ranks->amount, ranks->places, ranks->closeTime});
}
ZK_ANSWER(CGChargeRankExtraReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Deed::Recharged))
        player.send(GCChargeRankExtraRsp{ranks->amount, ranks->places, ranks->closeTime});
}

ZK_ANSWER(CGChestCarnivalDataReq) { tell(player, request.activityId); }
ZK_ANSWER(CGTreasureGiftDataReq) { tell(player, request.activityId); }

ZK_ANSWER(CGChestCarnivalPrizeReq) {
    auto carnival = practiceActivity<ChestCarnival>(player, request.activityId);
    if (claims(player, carnival.get(), request.prizeKey))
        player.send(GCChestCarnivalPrizeRsp{request.activityId, carnival->got()});
}

ZK_ANSWER(CGTreasureGiftPrizeReq) {
    auto carnival = practiceActivity<HuntCarnival>(player, request.activityId);
    if (claims(player, carnival.get(), request.prizeKey))
        player.send(GCTreasureGiftPrizeRsp{request.activityId, carnival->got()});
}

ZK_ANSWER(CGChargeGiftDataReq) { tell(player, request.activityId); }

ZK_ANSWER(CGChargeGiftPrizeReq) {
    auto gifts = practiceActivity<ChargeGifts>(player, request.activityId);
    if (claims(player, gifts.get(), request.prizeKey)) player.send(GCChargeGiftPrizeRsp{gifts->claimed()});
}

ZK_ANSWER(CGShapeDiscountReq) { tell(player, request.activityId); }
ZK_ANSWER(CGServerTreasureReq) { tell(player, request.activityId); }
ZK_ANSWER(CGServerDoubleDataReq) { tell(player, request.activityId); }
ZK_ANSWER(CGLuckyRichDataReq) { tell(player, request.activityId); }

ZK_ANSWER(CGLuckyRichLotteryReq) {
    if (auto board = practiceActivity<LuckyBoard>(player, request.activityId)) board->roll(request.times);
    else player.error(NoSuchActivity);
}

ZK_ANSWER(CGLuckyRichPrizeReq) {
    auto board = practiceActivity<LuckyBoard>(player, request.activityId);
    if (claims(player, board.get(), request.prizeKey)) player.send(GCLuckyRichPrizeRsp{board->got()});
}

// Who has recharged before the celebration's first day has some rolls from the start.
ZK_NEW_ROLE { player.data<BoardOf>().rolled = -15; }

} // namespace zk
