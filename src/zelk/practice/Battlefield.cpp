/*
 * Answers with the standing of the camps, the first in each camp's ranking and the player's own
 * score, on request and every third second of a battlefield. When the fight ends, end() ranks his
 * camp, gathers and gives both rewards, sends the result and has him leave. The figures come from
 * his PracticeFight; no state is kept here.
 */
#include "protocol/Battlefield.h"

#include "core/Tables.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "tables/Battle.h"

#include <algorithm>

// The battlefield of three camps: how they stand, and what it brings.
namespace zk {
namespace {

constexpr int Reason = 41, TellEvery = 3; // seconds

void tell(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    GCGetBattleRsp battle{.campScore = fight.campScores()};
    for (const PracticeFighter& fighter : fight.ranking())
        battle.topList.try_emplace(fighter.camp, fighter.playerId, fighter.roleName);
    player.send(battle);
    player.send(GCUpdateBattleScoreNotify{fight.ownScore()});
}

void end(PracticePlayer& player, const PracticeFight& fight, bool) {
    int score = fight.ownScore(), camp = fight.fighters.front().camp;
    GCBattleResultNotify result{.campRank = 1, .score = score, .campScore = fight.campScores()};
    // The rank is 1 plus the number of camps with strictly more points, so equals share a place:
    // of 80, 80 and 50 points the camps rank 1, 1 and 3.
    for (auto [other, points] : result.campScore) result.campRank += points > result.campScore[camp];
    for (const BattleAwardConfig* award : rowsOf<BattleAwardConfig>())
        if (award->point <= score) practiceAddRewards(result.reward, award->autoAwards);
    // The camp's rank sets how much of the copy's item it brings: 3 for the first, 2 for the
    // second, 1 from the third on.
    if (const CopyConfig* copy = require<CopyConfig>().find(fight.copyId))
        practiceAddRewards(result.campReward, copy->item, std::max(1, 4 - result.campRank));
    if (const auto* place = require<BattleRewardShowConfig>().find(result.campRank))
        practiceAddRewards(result.campReward, place->reward);
    practiceGive(player, result.reward, Reason);
    practiceGive(player, result.campReward, Reason);
    player.send(result);
    practiceLeaveSoon(player, 30);
}
const PracticeFightEnd battleEnd(CopyDef::BattleField, end);

} // namespace

ZK_ANSWER(CGGetCopyLineReq) {} // one line is enough for everybody here
ZK_ANSWER(CGGetBattleReq) { tell(player); }

ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType == CopyDef::BattleField && !fight.isOver && fight.secondsLeft % TellEvery == 0) tell(player);
}

} // namespace zk
