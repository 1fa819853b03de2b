#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/Duel.h"

#include <algorithm>

// Duels of one against one: the waiting room, opponents, scores and the ranking.
namespace zk {
namespace {

constexpr int FightCopy = 119013, MatchAfter = 5, People = 20, WonScore = 10, LostScore = 3;

struct Duels {
    int score = 0;
    ZK_FIELDS(score)
};
struct Waiting {
    int secondsLeft = 0; // until somebody is found, 0 while he doesn't wait
    bool isMatched = false;
};

std::vector<DuelRankRow> ranking(PracticePlayer& player) {
    std::vector<DuelRankRow> rows;
    auto add = [&](const RoleRecord& role, int score) {
        rows.push_back({0, role.playerId, role.roleName, role.career, role.gangName, role.power, score});
    };
    for (int i = 1; i <= People; ++i) add(practicePerson(i), (People - i) * 6);
    add(player.role, player.data<Duels>().score);
    std::ranges::stable_sort(rows, std::greater(), &DuelRankRow::score);
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i].rank = int(i) + 1;
    return rows;
}
DuelRankRow standing(PracticePlayer& player) {
    auto rows = ranking(player);
    return *std::ranges::find(rows, player.role.playerId, &DuelRankRow::playerId);
}

void endDuel(PracticePlayer& player, const PracticeFight&, bool isWon) {
    int before = standing(player).rank, gained = isWon ? WonScore : LostScore;
    player.data<Duels>().score += gained;
    DuelRankRow now = standing(player);
    player.send(GCPVPResultNotify{isWon, now.rank, before - now.rank, now.score, gained});
}
const PracticeFightEnd duelEnd(CopyDef::PVP, endDuel);

} // namespace

ZK_ANSWER(CGGetPVPRankReq) { player.send(GCGetPVPRankRsp{ranking(player)}); }
ZK_ANSWER(CGGetPVPInfoReq) {
    bool isWaiting = player.data<PracticeFight>().copyType == CopyDef::PVPReady;
    player.send(GCGetPVPInfoRsp{isWaiting ? MatchAfter : 0, standing(player), ranking(player)});
}
ZK_ANSWER(CGPVPMatchReq) {
    if (player.data<PracticeFight>().copyType == CopyDef::PVPReady) player.data<Waiting>() = {MatchAfter, false};
}
ZK_ANSWER(CGPVPChallengeReq) {
    bool isMatched = std::exchange(player.data<Waiting>().isMatched, false);
    if (isMatched && player.data<PracticeFight>().copyType == CopyDef::PVPReady)
        practiceEnterScene(player, FightCopy, FightCopy);
}

// Who has left the room is no longer matched.
ZK_ON_SECOND {
    Waiting& waiting = player.data<Waiting>();
    if (player.data<PracticeFight>().copyType != CopyDef::PVPReady) waiting = {};
    if (waiting.secondsLeft <= 0 || --waiting.secondsLeft > 0) return;
    waiting.isMatched = true;
    player.send(GCPVPMatchRsp{});
}

} // namespace zk
