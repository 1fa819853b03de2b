/*
 * Reports a running peak battle to its player on every second second, and settles it when it ends.
 * Each report is built anew from the PracticeFight and PracticeScene in the player's data. At the
 * end the rewards are given, the result is sent, and the season learns of it through
 * practicePeakEnd. The boss hook hands out its own goods apart from that.
 */
#include "practice/PeakBattle.h"

#include "core/Tables.h"
#include "protocol/CopyDef.h"
#include "tables/Battle.h"

#include <algorithm>
#include <cmath>

// The peak battle: three against three, with resources, towers and a boss.
namespace zk {
namespace {

constexpr int Reason = 45, TellEvery = 2, Towers = 8, ScoreOfTower = 25;
constexpr int FirstCamp = 2;
constexpr ItemId ScoreItem = 2709520385;

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }

void tellKills(PracticePlayer& player) {
    GCCross3v3KillInfoRsp all;
    for (const PracticeFighter& fighter : fightOf(player).fighters) {
        all.campMap[fighter.playerId] = fighter.camp;
        all.nameMap[fighter.playerId] = fighter.roleName;
        all.killMap[fighter.playerId] = fighter.kills;
        all.deadMap[fighter.playerId] = fighter.deaths;
        // Help is a tenth of the score, rounded down: 47 points show as 4. practicePeakEnd books
        // it in the same way.
        all.helpMap[fighter.playerId] = fighter.score / 10;
        all.awakeMap[fighter.playerId] = practicePeakForm(player.server, fighter.playerId);
    }
    player.send(all);
}

void tellBoss(PracticePlayer& player) {
    auto bosses = practiceBosses(player);
    if (bosses.empty()) return player.send(GCCross3v3BossDataRsp{});
    int backIn = std::max(0, bosses.front().backIn);
    // A boss that is still due back is told with health 0, whatever hpRate holds.
    player.send(GCCross3v3BossDataRsp{backIn, backIn ? 0 : bosses.front().hpRate});
}

void tellMap(PracticePlayer& player) {
    GCCross3v3PosInfoRsp places;
    const PracticeScene& scene = player.data<PracticeScene>();
    for (const PracticeFighter& fighter : fightOf(player).fighters) {
        PracticePlayer* real = player.server.player(fighter.playerId);
        // Figures played as monsters are found by objId, people by playerId, and a player's own
        // position is the last resort. Whoever is in none of these is left out of the map.
        if (auto foe = scene.monsters.find(fighter.objId); foe != scene.monsters.end())
            places.posMap[fighter.playerId] = foe->second.pos;
        else if (auto mate = scene.people.find(fighter.playerId); mate != scene.people.end())
            places.posMap[fighter.playerId] = mate->second.pos;
        else if (real) places.posMap[fighter.playerId] = practicePosition(*real);
    }
    player.send(places);
}

void tellScores(PracticePlayer& player) {
    int all = 0;
    GCCross3v3SumResNotify resources;
    GCCross3v3PlayerResDataRsp held;
    for (const PracticeFighter& fighter : fightOf(player).everybody()) {
        all += fighter.score;
        std::int64_t gathered = fighter.score * PeakResources;
        (fighter.camp == FirstCamp ? resources.sumRes1 : resources.sumRes2) += gathered;
        PracticePlayer* real = player.server.player(fighter.playerId);
        // The sums for the camps hold all that was gathered; only this map takes off what a player
        // has spent. With 12 points and 20 spent it tells 60 - 20 = 40.
        held.moneyMap[fighter.playerId] = gathered - (real ? practicePeakSpent(*real) : 0);
    }
    GCCross3v3TowerStateRsp towers;
    // The flag is true while the points of both sides together are below the tower's step. At 60
    // points towers 1 and 2 (25 and 50) are false, and 3 to 8 are true.
    for (int tower = 1; tower <= Towers; ++tower) towers.posStateMap[tower] = all < tower * ScoreOfTower;
    player.send(resources);
    player.send(held);
    player.send(towers);
}

void end(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    GCCross3v3ResultNotify result{.result = isWon};
    if (const CopyConfig* copy = require<CopyConfig>().find(fight.copyId))
        practiceAddRewards(result.awards, copy->item, isWon ? 2 : 1);
    const PeakBattleConfig& cfg = rowOrNone<PeakBattleConfig>();
    const auto& told = isWon ? cfg.winRewardShow : cfg.loseRewardShow;
    practiceAddRewards(result.awards, {told.begin(), told.end()});
    practiceGive(player, result.awards, Reason);
    // Added after practiceGive, so the score is shown in the result but not given as an item.
    // practicePeakEnd adds the same amount to the season.
    result.awards.push_back({ScoreItem, isWon ? PeakWinScore : PeakLoseScore, 0});
    player.send(result);
    practicePeakEnd(player, fight, isWon);
    practiceLeaveSoon(player, 15);
}
const PracticeFightEnd battleEnd(CopyDef::PeakBattle, end);

} // namespace

// What it brings goes to all of the side that has struck it down, and some of it lies there.
void practicePeakBoss(PracticePlayer& player, MapPos at) {
    constexpr float Ring = 90;
    if (fightOf(player).copyType != CopyDef::PeakBattle) return;
    const PeakBattleConfig& cfg = rowOrNone<PeakBattleConfig>();
    practiceGive(player, {cfg.bossGoodReward.begin(), cfg.bossGoodReward.end()}, Reason);
    // Pieces are dropped one by one on a circle around the place, one radian apart, so piece 0
    // lies at x + 90.
    for (const Reward& reward : cfg.bossNormalReward)
        for (int i = 0; i < int(reward.count); ++i)
            practiceDrop(player, reward.itemId, {at.x + Ring * std::cos(float(i)), at.y + Ring * std::sin(float(i))});
}

ZK_ANSWER(CGCross3v3KillInfoReq) { tellKills(player); }
ZK_ANSWER(CGCross3v3BossDataReq) { tellBoss(player); }

// Reports go out while secondsLeft is even, such as 300 and 298, and stop once isOver is set. The
// two requests above are answered at any time.
ZK_ON_SECOND {
    const PracticeFight& fight = fightOf(player);
    if (fight.copyType != CopyDef::PeakBattle || fight.isOver || fight.secondsLeft % TellEvery) return;
    tellKills(player);
    tellBoss(player);
    tellMap(player);
    tellScores(player);
}

} // namespace zk
