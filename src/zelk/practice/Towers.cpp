/*
 * Keeps each player's progress in the tower copies and pays for it. During a fight
 * practiceWaveDone records the wave and gives its rewards; when the fight ends, the function tied
 * to its copy type records the floor, if it was won, and tells the client. A sweep pays for the
 * floors between today's mark and the best one. All of this shares Towers, which is to be read
 * through towersOf, because that call also starts the new day.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Copies.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/Realm.h"
#include "protocol/Tower.h"
#include "tables/Copy.h"
#include "tables/Item.h"

#include <algorithm>

// The copies that are climbed floor by floor: how far a player is, today and ever, his sweeps, and the daily reward of
// the rune tower.
namespace zk {
namespace {

enum : int { TowerReason = 41 };
enum Error : int { NothingToSweep = 110004 };

// The floors after today up to ever are those that can still be swept.
struct Climb {
    int today = 0, ever = 0;
    ZK_FIELDS(today, ever)
};
struct Towers {
    int day = 0;
    Climb boss{}, exp{}, realm{};
    int realmWave = 0;   // cleared in the storey after today's last one
    int expRewarded = 0; // wave up to which first rewards are claimed
    int runeFloor = 0;
    bool isRuneClaimed = false;
    ZK_FIELDS(day, boss, exp, realm, realmWave, expRewarded, runeFloor, isRuneClaimed)
};

// With a new day all floors are to be done again.
Towers& towersOf(PracticeRole& role) {
    Towers& towers = role.data<Towers>();
    Date now;
    // The date becomes one number, such as 2024, 5, 17 to 20240517, so that a plain comparison
    // shows a new day.
    int today = (now.getYear() * 100 + now.getMonth()) * 100 + now.getDay();
    if (std::exchange(towers.day, today) != today) {
        // Only the marks of the day go back; the best floors, expRewarded and runeFloor stay.
        towers.boss.today = towers.exp.today = towers.realm.today = towers.realmWave = 0;
        towers.isRuneClaimed = false;
    }
    return towers;
}

void tellClimb(PracticePlayer& player) {
    Climb climb = towersOf(player).boss;
    player.send(GCGetPlotTowerInfoRsp{climb.today, climb.ever});
}
void tellExp(PracticePlayer& player) {
    const Towers& towers = towersOf(player);
    player.send(GCGetExpTowerInfoRsp{towers.exp.today, towers.exp.ever, towers.expRewarded});
}
void tellRealm(PracticePlayer& player) {
    const Towers& towers = towersOf(player);
    player.send(GCGetMiJingInfoRsp{towers.realm.today, towers.realm.ever, towers.realmWave});
}
void tellRunes(PracticePlayer& player) {
    const Towers& towers = towersOf(player);
    // The second number is the floor whose daily reward waits, 0 once it is claimed.
    player.send(GCGetRubbleTowerDataRsp{towers.runeFloor, towers.isRuneClaimed ? 0 : towers.runeFloor});
}

// Kept apart from Towers::day, which any call of towersOf may already have moved on before the
// client has been told.
struct ToldTowers {
    std::int64_t day = 0;
};
void tellAll(PracticePlayer& player) {
    // Marks the day as told here too, so that the tick after an entry needn't repeat it all.
    practiceNewDay(player.data<ToldTowers>().day);
    tellClimb(player);
    tellExp(player);
    tellRealm(player);
    tellRunes(player);
}

// Marks only rise, so a lower floor, or the 0 of a lost fight or an unknown copy, changes nothing.
void reach(Climb& climb, int floor) {
    climb.today = std::max(climb.today, floor);
    climb.ever = std::max(climb.ever, floor);
}
template <class Row> int floorOf(int copyId) {
    for (auto& [floor, row] : require<Row>())
        if (row.copyId == copyId) return int(floor.number);
    return 0;
}

// The wave counts from 1, as it is used less one as an index; callers must not pass 0. A wave
// beyond the list can still have a special reward.
std::vector<Reward> rewardsOf(const MiJingConfig& storey, int wave) {
    std::vector<Reward> rewards;
    if (wave <= int(storey.waveReward.size())) rewards = storey.waveReward[std::size_t(wave) - 1];
    if (auto special = storey.specialWaveReward.find(wave); special != storey.specialWaveReward.end())
        practiceAddRewards(rewards, special->second);
    return rewards;
}

// For all floors up to the best one; of the storey in which he stands in the realm, for the waves that are left.
std::vector<Reward> rewardsOf(int copyType, Climb climb, int realmWave) {
    std::vector<Reward> all;
    // With today 2 and ever 5, floors 3, 4 and 5 are new.
    auto isNew = [climb](int floor) { return floor > climb.today && floor <= climb.ever; };
    if (copyType == CopyDef::PlotBoss) {
        for (auto& [floor, row] : require<CopyClimbConfig>())
            if (isNew(int(floor.number))) practiceAddRewards(all, row.dailyReward);
    } else if (copyType == CopyDef::MiJing) {
        for (auto& [floor, row] : require<MiJingConfig>()) {
            // Only the storey right after today's last has waves done already. With today 3, ever
            // 5 and realmWave 2, storey 4 pays from wave 3 on and storey 5 from wave 1.
            int had = floor.number == climb.today + 1 ? realmWave : 0;
            for (int wave = had + 1; isNew(int(floor.number)) && wave <= int(row.waveReward.size()); ++wave)
                practiceAddRewards(all, rewardsOf(row, wave));
        }
    } else if (const CopyConfig* copy = require<CopyConfig>().find(CopyDef::COPY_ID_EXP_TOWER)) {
        // Here the climb counts waves instead of floors. Every other copy type ends up in this
        // branch, just as the sweep request falls back to towers.exp.
        for (const auto& [wave, rewards] : copy->waveReward)
            if (isNew(wave)) practiceAddRewards(all, rewards);
    }
    return all;
}

// A fight that was won takes the player one floor up; in the experience tower each wave counts.
void endClimb(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    int floor = isWon ? floorOf<CopyClimbConfig>(fight.copyId) : 0;
    reach(towersOf(player).boss, floor);
    tellClimb(player);
    practiceCopyResult(player, fight, isWon);
    // A lost fight looks up floor 0. The title is gained only if the item could be taken, which is
    // tried after the result has been handled.
    ItemId title = rowOrNone<CopyClimbConfig>(floor).titleReward; // comes as an item, which is used at once
    if (title && player.takeItem(title, 1)) practiceGainTitle(player, rowOrNone<ItemConfig>(title).effect);
}
// Nothing is recorded here, because practiceWaveDone has counted each wave already, so a lost
// fight keeps its waves.
void endExp(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    tellExp(player);
    practiceCopyResult(player, fight, isWon);
}
void endRealm(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    // After a win, realmWave belongs to the next storey and starts at 0. After a loss it stays,
    // and a sweep pays only for the waves behind it.
    if (isWon) reach(towersOf(player).realm, floorOf<MiJingConfig>(fight.copyId)), towersOf(player).realmWave = 0;
    tellRealm(player);
    practiceCopyResult(player, fight, isWon);
}
void endRunes(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    // There is no mark for today in the rune tower, only the best floor, on which the daily reward
    // depends.
    int& best = towersOf(player).runeFloor;
    if (isWon) best = std::max(best, floorOf<RuneTowerConfig>(fight.copyId));
    practiceCopyResult(player, fight, isWon);
    tellRunes(player);
}
const PracticeFightEnd climbEnd(CopyDef::PlotBoss, &endClimb), expEnd(CopyDef::ExpTower, &endExp),
    realmEnd(CopyDef::MiJing, &endRealm), runesEnd(CopyDef::RuneTower, &endRunes);

// What the current run has brought so far. The tick empties it once the player is in no copy, so
// the sum is still there when the fight ends.
struct WaveGains {
    std::vector<Reward> rewards{};
};

std::vector<Reward> rewardsOfWave(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType == CopyDef::Tower) {
        auto floors = rowsOf<TowerConfig>();
        // These floors are found by the scene in which he stands, not by copy or wave.
        auto floor = std::ranges::find(floors, player.data<PracticeScene>().sceneId, &TowerConfig::sceneId);
        return floor == floors.end() ? std::vector<Reward>() : (*floor)->reward;
    }
    if (fight.copyType != CopyDef::MiJing) {
        const auto& waves = rowOrNone<CopyConfig>(fight.copyId).waveReward;
        auto wave = waves.find(fight.wave);
        return wave == waves.end() ? std::vector<Reward>() : wave->second;
    }
    return rewardsOf(rowOrNone<MiJingConfig>(floorOf<MiJingConfig>(fight.copyId)), fight.wave);
}

} // namespace

int practiceWavesDone(PracticePlayer& player) {
    int copyType = player.data<PracticeFight>().copyType;
    const Towers& towers = towersOf(player);
    // The experience tower counts the waves of the day, the realm those of the storey he is at;
    // other copies give 0.
    return copyType == CopyDef::ExpTower ? towers.exp.today : copyType == CopyDef::MiJing ? towers.realmWave : 0;
}
void practiceWaveDone(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType == CopyDef::NewTeam || fight.wave < 1) return; // a team's are told with the rest of its fight
    if (fight.copyType == CopyDef::ExpTower) reach(towersOf(player).exp, fight.wave);
    // Set and not raised to a maximum: it follows the wave of the storey that is being fought.
    if (fight.copyType == CopyDef::MiJing) towersOf(player).realmWave = fight.wave;
    practiceGainInRun(player, rewardsOfWave(player));
}
// The rewards are given at once; the sum is only a record of them, and giving it again would pay
// twice.
void practiceGainInRun(PracticePlayer& player, const std::vector<Reward>& rewards) {
    practiceAddRewards(player.data<WaveGains>().rewards, rewards);
    practiceGive(player, rewards, TowerReason);
}
const std::vector<Reward>& practiceWaveGains(PracticePlayer& player) { return player.data<WaveGains>().rewards; }

ZK_ON_SECOND {
    if (!player.data<PracticeFight>().copyId) player.data<WaveGains>() = {};
    if (practiceNewDay(player.data<ToldTowers>().day)) tellAll(player);
}

int practiceRuneFloor(PracticeRole& role) { return towersOf(role).runeFloor; }

// Expects floors numbered from 1 without gaps, and marks the copy of each as passed.
template <class Row> static void passUpTo(PracticePlayer& player, int last) {
    for (int floor = 1; floor <= last; ++floor)
        practiceCopy(player, rowOrNone<Row>(floor).copyId).state = CopyDef::StatePassed;
}

// A new role has a past: boss floors up to 6 can be swept on the first day, as today is 0, and of
// two waves in the experience tower only the first is already claimed. The copies are marked as
// passed to agree with these numbers.
ZK_NEW_ROLE {
    constexpr int SecondFloor = 10001;
    player.data<GCTitleDataRsp>().titleMap[SecondFloor] = {};
    Towers& towers = player.data<Towers>() = {
        .boss = {.ever = 6}, .exp = {.ever = 2}, .realm = {.ever = 1}, .expRewarded = 1, .runeFloor = 4};
    passUpTo<CopyClimbConfig>(player, towers.boss.ever);
    passUpTo<MiJingConfig>(player, towers.realm.ever);
    passUpTo<RuneTowerConfig>(player, towers.runeFloor);
}

ZK_ON_ENTER { tellAll(player); }

ZK_ANSWER(CGGetPlotTowerInfoReq) { tellClimb(player); }
ZK_ANSWER(CGGetExpTowerInfoReq) { tellExp(player); }
ZK_ANSWER(CGGetRubbleTowerDataReq) { tellRunes(player); }

ZK_ANSWER(CGAccomplishTowerCopyReq) {
    Towers& towers = towersOf(player);
    // The choice has to match that in rewardsOf, or a sweep would pay for one tower and mark
    // another.
    Climb& climb = request.copyType == CopyDef::PlotBoss ? towers.boss
                   : request.copyType == CopyDef::MiJing ? towers.realm
                                                         : towers.exp;
    if (climb.today >= climb.ever) return player.error(NothingToSweep);
    // Reckoned before today is raised; afterwards no floor would count as new.
    std::vector<Reward> rewards = rewardsOf(request.copyType, climb, towers.realmWave);
    climb.today = climb.ever;
    // The storey that was begun lies within the sweep, so its waves are paid and the count starts
    // again.
    if (request.copyType == CopyDef::MiJing) towers.realmWave = 0;
    practiceRan(player, request.copyType);
    practiceGive(player, rewards, TowerReason);
    player.send(GCAccomplishTowerCopyRsp{request.copyType, climb.today, rewards});
}

// All of them from the last one that was claimed to the best wave.
ZK_ANSWER(CGGetExpTowerFirstRewardReq) {
    Towers& towers = towersOf(player);
    // He can't claim beyond his best wave: asking for 5 with a best of 2 and 1 already claimed
    // pays for wave 2 only.
    int upTo = std::min(request.wave, towers.exp.ever);
    for (auto& [wave, row] : require<ExpTowerConfig>())
        if (wave.number > towers.expRewarded && wave.number <= upTo) practiceGive(player, row.firstReward, TowerReason);
    // Asking for a lower wave must not move the mark back, or rewards could be claimed twice.
    towers.expRewarded = std::max(towers.expRewarded, upTo);
    player.send(GCGetExpTowerFirstRewardRsp{towers.expRewarded});
}

ZK_ANSWER(CGGetRubbleTowerDailyRewardReq) {
    Towers& towers = towersOf(player);
    const RuneTowerConfig* floor = require<RuneTowerConfig>().find(towers.runeFloor);
    // The floor is tested first, so without a row for it the day's claim isn't used up. The
    // exchange lets the reward through once a day.
    if (floor && !std::exchange(towers.isRuneClaimed, true)) practiceGive(player, floor->dailyReward, TowerReason);
}

// Today's rewards of the floors that he knows are his already.
ZK_HAS_PLAYED {
    Towers& towers = towersOf(player);
    for (Climb* climb : {&towers.boss, &towers.exp, &towers.realm}) climb->today = climb->ever;
    towers.isRuneClaimed = true;
}

} // namespace zk
