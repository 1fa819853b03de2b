/*
 * Runs a duel from the waiting room to the score and the prizes. A request to be matched starts a
 * countdown; the tick pairs the player with another who waits, or with the server once it runs
 * out, and the challenge request leads into the fight. endDuel scores a fight that was decided and
 * watchDuel one that he left, and both tell the new ranking to the room. Prizes come through
 * award, from closeRoom for who is in the room and from the tick for who was fighting when it
 * closed.
 */
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/Days.h"
#include "practice/DuelRoom.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/Duel.h"
#include "tables/Battle.h"

#include <algorithm>

// Duels of one against one: the waiting room, opponents, scores and the ranking, and what its places bring when the
// room closes.
namespace zk {
namespace {

constexpr int FightCopy = 119013, MatchAfter = 5, People = 20, WonScore = 10, LostScore = 3, FirstTitle = 6,
              TitleDays = 7;
constexpr int LeftDuel = 127511;
constexpr int LastPlaces[] = {1, 2, 3, 10, 50}; // of the bands that have a reward

struct Duels {
    int score = 0;
    std::int64_t day = 0; // on which he has won it
    bool fights = false;  // in a duel that isn't decided yet
    int best = 0;         // the day's highest score, whose steps he has been paid
    ZK_FIELDS(score, day, fights, best)
};
// Everybody begins each day anew.
int& scoreOf(PracticeRole& player) {
    // Read the score through here and not from the field, as the first look on a new day sets it
    // and best to 0.
    Duels& own = player.data<Duels>();
    if (practiceNewDay(own.day)) own.score = own.best = 0;
    return own.score;
}
// He waits while secondsLeft is above 0, then is matched, then ready; outside the room the tick
// sets all of it back. Two matched players each hold the other's id in rival.
struct Waiting {
    int secondsLeft = 0; // until somebody is found, 0 while he doesn't wait
    bool isMatched = false, isReady = false;
    PlayerId rival{}; // a player; empty for who is played by the server
};

struct DuelRoom : PracticeDuelRoom {};

bool isIn(PracticePlayer& player, int copyType) {
    const PracticeFight& fight = player.data<PracticeFight>();
    return fight.copyType == copyType && fight.copyId;
}

std::vector<DuelRankRow> ranking(PracticePlayer& player) {
    std::vector<DuelRankRow> rows;
    auto add = [&](const RoleRecord& role, int score) {
        rows.push_back({0, role.playerId, role.roleName, role.career, role.gangName, role.power, score});
    };
    for (int i = 1; i <= People; ++i) add(practicePerson(i), (People - i) * 6);
    practiceEach(player.server, [&](PracticePlayer& one) { add(one.role, scoreOf(one)); });
    // Stable, so on equal scores the server's people, added first, stay ahead of the players.
    std::ranges::stable_sort(rows, std::greater(), &DuelRankRow::score);
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i].rank = int(i) + 1;
    for (DuelRankRow& row : rows)
        if (std::string name = practiceGuildName(player.server, row.playerId); !name.empty()) row.gangName = name;
    return rows;
}
DuelRankRow standing(PracticePlayer& player) {
    auto rows = ranking(player);
    auto own = std::ranges::find(rows, player.role.playerId, &DuelRankRow::playerId);
    return own == rows.end() ? DuelRankRow() : *own;
}

void tellRanking(PracticeServer& server) {
    practiceEach(
        server, [](PracticePlayer& one) { return isIn(one, CopyDef::PVPReady); },
        [](PracticePlayer& one) { one.send(GCUpdatePVPRankNotify{ranking(one)}); });
}

void endDuel(PracticePlayer& player, const PracticeFight&, bool isWon) {
    // Settled here, or watchDuel would take points again once he is out.
    player.data<Duels>().fights = false;
    // The old place has to be read before the score changes. A loss takes 3 but not more than he
    // has: from 2 it takes 2.
    int before = standing(player).rank, gained = isWon ? WonScore : -std::min(LostScore, scoreOf(player));
    scoreOf(player) += gained;
    DuelRankRow now = standing(player);
    int& best = player.data<Duels>().best;
    // Each step is paid once a day. With best at 30, a fall to 27 and then a win to 37 pay only
    // the steps from 31 to 37.
    int paid = std::exchange(best, std::max(best, now.score));
    for (const PvpAwardConfig* step : rowsOf<PvpAwardConfig>())
        if (step->point <= now.score && step->point > paid) practiceGive(player, step->autoAwards);
    player.send(GCPVPResultNotify{isWon, now.rank, before - now.rank, now.score, gained});
    practiceLeaveSoon(player, PracticeReadsResult);
    tellRanking(player.server);
}
const PracticeFightEnd duelEnd(CopyDef::PVP, endDuel);

// Who has gone out of a duel, or hasn't come back to it in time, has lost it.
void watchDuel(PracticePlayer& player) {
    Duels& own = player.data<Duels>();
    if (isIn(player, CopyDef::PVP)) return void(own.fights = !player.data<PracticeFight>().isOver);
    // The mark is cleared first, so one duel costs points once; at a score of 0 nothing is taken
    // or told.
    if (!std::exchange(own.fights, false) || scoreOf(player) == 0) return;
    scoreOf(player) -= std::min(LostScore, scoreOf(player));
    player.error(LeftDuel);
    tellRanking(player.server);
}

// ---- the end of the activity

void award(PracticePlayer& player) {
    GCPVPAwardNotify notify;
    auto rows = ranking(player);
    // These three rows exist even with few players, since ranking adds the server's 20 people.
    for (int i = 0; i < 3; ++i) notify.rank.push_back({rows[std::size_t(i)].roleName});
    int rank = standing(player).rank;
    if (rank == 1) practiceGainTitle(player, notify.titleId = FirstTitle, TitleDays);
    auto band = std::ranges::find_if(LastPlaces, [&](int last) { return rank <= last; });
    // Rank 7 falls in the band up to 10, the fourth, so row 4 is looked up. Past 50 it is row 6,
    // and where there is no such row the award stays empty.
    if (const auto* prize = require<PvpRewardShowConfig>().find(int(band - std::begin(LastPlaces)) + 1))
        notify.rankAward = prize->reward;
    practiceGive(player, notify.rankAward);
    player.send(notify);
}
void closeRoom(PracticePlayer& player, const PracticeFight&, bool) {
    award(player);
    practiceLeaveSoon(player);
}
const PracticeFightEnd roomEnd(CopyDef::PVPReady, closeRoom);
const PracticeDoor roomDoor(CopyDef::COPY_ID_PVP_READY, practiceDuelLine<CopyDef::COPY_ID_PVP_READY>);

// ---- opponents

// Another player who waits as well.
PracticePlayer* findRival(PracticePlayer& player) {
    // The search doesn't stop at the first, so the last one that fits is taken.
    PracticePlayer* found = nullptr;
    practiceEach(
        player.server,
        [&](PracticePlayer& one) {
            const Waiting& waiting = one.data<Waiting>();
            return &one != &player && waiting.secondsLeft > 0 && isIn(one, CopyDef::PVPReady);
        },
        [&](PracticePlayer& one) { found = &one; });
    return found;
}
void match(PracticePlayer& player, const PlayerId& rival) {
    Waiting& waiting = player.data<Waiting>();
    // With secondsLeft at 0 findRival passes him over, so nobody else is given the same rival.
    waiting.secondsLeft = 0, waiting.isMatched = true, waiting.isReady = false, waiting.rival = rival;
    player.send(GCPVPMatchRsp{});
}
void waitAnew(PracticePlayer& player) {
    Waiting& waiting = player.data<Waiting>();
    waiting.secondsLeft = MatchAfter, waiting.isMatched = waiting.isReady = false, waiting.rival.clear();
}
// He who was found for the player, while he still is there.
PracticePlayer* rivalOf(PracticePlayer& player) {
    const PlayerId& id = player.data<Waiting>().rival;
    PracticePlayer* rival = id.empty() ? nullptr : player.server.player(id);
    // Both have to name each other: who has come back and waits anew is no longer this player's
    // rival.
    bool isThere = rival && isIn(*rival, CopyDef::PVPReady) && rival->data<Waiting>().rival == player.role.playerId;
    return isThere ? rival : nullptr;
}

} // namespace

ZK_ANSWER(CGGetPVPRankReq) { player.send(GCGetPVPRankRsp{ranking(player)}); }
ZK_ANSWER(CGGetPVPInfoReq) {
    player.send(GCGetPVPInfoRsp{isIn(player, CopyDef::PVPReady) ? MatchAfter : 0, standing(player), ranking(player)});
}
ZK_ANSWER(CGPVPMatchReq) {
    if (!isIn(player, CopyDef::PVPReady)) return;
    if (player.data<Waiting>().isMatched) player.send(GCPVPMatchRsp{}); // which was lost with his connection
    else waitAnew(player);
}
ZK_ANSWER(CGPVPChallengeReq) {
    Waiting& waiting = player.data<Waiting>();
    if (!waiting.isMatched || waiting.isReady || !isIn(player, CopyDef::PVPReady)) return;
    if (waiting.rival.empty()) return practiceEnterScene(player, FightCopy, FightCopy);
    // The first to be ready stays in the room; the challenge of the second takes both in.
    waiting.isReady = true;
    if (PracticePlayer* rival = rivalOf(player); rival && rival->data<Waiting>().isReady)
        practiceEnterTogether({{rival, 1}, {&player, 2}}, FightCopy, FightCopy);
}

// The duel he left and the prize he is owed come before the check of the room, as they concern who
// is outside it. A matched player whose rival is gone goes back to waiting. Counting down from 5,
// the fifth tick without another player brings an opponent played by the server.
ZK_ON_SECOND {
    watchDuel(player);
    if (player.data<DuelRoom>().isDue(player.data<PracticeFight>(), CopyDef::PVPReady, CopyDef::PVP)) award(player);
    Waiting& waiting = player.data<Waiting>();
    if (!isIn(player, CopyDef::PVPReady) || player.data<PracticeFight>().isOver) {
        waiting.secondsLeft = 0, waiting.isMatched = waiting.isReady = false, waiting.rival.clear();
        return;
    }
    if (!waiting.rival.empty() && !rivalOf(player)) { // he has left
        waitAnew(player);
        return player.send(GCPVPMatchFailedNotify{MatchAfter});
    }
    if (waiting.secondsLeft <= 0) return;
    if (PracticePlayer* rival = findRival(player)) {
        match(*rival, player.role.playerId);
        return match(player, rival->role.playerId);
    }
    if (--waiting.secondsLeft == 0) match(player, "");
}

} // namespace zk
