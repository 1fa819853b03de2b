/*
 * Runs a player's fight for the divine general and the one for the castle, which share the copy
 * type Siege and differ by copy id. Each second fallen monsters are credited to the nearer of two
 * places, and in the contest they become layers of two buffs. The counts live in ContestResources
 * until he is outside a siege. When the contest ends, his guild's place goes into LastContest,
 * which later shapes the ranking.
 */
#include "protocol/GuildContest.h"

#include "base/Geometry.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Battles.h"
#include "practice/Buffs.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "protocol/CopyDef.h"
#include "tables/Battle.h"
#include "tables/Siege.h"

#include <algorithm>

// Two fights of guilds: for a divine general, whom one of them holds, and for the flag of a castle.
namespace zk {
namespace {

constexpr int Castle = 10001, Reason = 43, TellEvery = 3; // seconds
constexpr int ResourcesOfOne = 10, KillsOfALayer = 3, MostLayers = 20;
constexpr const char *Holder = "破军堂", *HolderLeader = "剑问苍穹";

// What he has gathered at the two places, by the monsters that have fallen there.
struct ContestResources {
    // Counting happens on the tick and also on a request, so only falls beyond this number are
    // credited.
    int fallen = 0; // that have been counted
    // Index 0 belongs to attackPosition and strongBuff, index 1 to defendPosition and weakenBuff.
    int kills[2]{};
    bool holds = false; // his guild has taken the general
};

// The places of the players' guilds when it was fought last.
struct LastContest {
    std::map<GangId, int> places{};
    ZK_FIELDS(places)
};

PracticeBoss theBoss(PracticePlayer& player) {
    auto bosses = practiceBosses(player);
    return bosses.empty() ? PracticeBoss{} : bosses.front();
}

// Whoever has struck it down last holds it.
GCSiegeBossHpRateRsp contest(PracticePlayer& player) {
    PracticeBoss boss = theBoss(player);
    // Kept by reference: once the boss was seen waiting to come back, the general stays his, even
    // after its return, until the tick finds him outside a siege.
    bool& isHis = player.data<ContestResources>().holds;
    isHis = isHis || boss.backIn > 0;
    return {boss.backIn ? 0 : boss.hpRate, isHis ? practiceOwnGuild(player) : Holder};
}

// The gate holds until some of its guards have fallen.
GCGetSiegeInfoRsp siege(PracticePlayer& player) {
    // With three fallen gateFlag is still false; the fourth makes it true.
    constexpr int Guards = 3;
    const PracticeFight& fight = player.data<PracticeFight>();
    GCGetSiegeInfoRsp info{.gateFlag = fight.fallen > Guards,
                           .hpRate = int(10000 * theBoss(player).hpRate),
                           .selfPoint = fight.ownScore()};
    for (const PracticeFighter& fighter : fight.fighters)
        info.gangPointMap[fighter.objId.empty() ? practiceOwnGuild(player) : Holder] += fighter.score;
    return info;
}

// There is one layer even without kills: 2 kills give 1, 3 give 2, and from 57 on it stays at 20.
int layersOf(int kills) { return std::min(MostLayers, 1 + kills / KillsOfALayer); }

void countResources(PracticePlayer& player, const SiegeConfig& cfg) {
    auto& own = player.data<ContestResources>();
    const PracticeFight& fight = player.data<PracticeFight>();
    MapPos at = practicePosition(player);
    auto far = [at](MapPos place) { return distance({at.x, at.y}, {place.x, place.y}); };
    // New falls go to the place he is nearer to at the moment of counting, at equal distance to
    // the second. The maximum keeps a count that has begun anew from taking kills away.
    own.kills[far(cfg.attackPosition) < far(cfg.defendPosition) ? 0 : 1] += std::max(0, fight.fallen - own.fallen);
    own.fallen = fight.fallen;
}

void end(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    GCSiegeResultNotify result{.winGangName = Holder, .masterName = HolderLeader, .myPoint = fight.ownScore()};
    result.myGangPointRank = isWon ? 1 : 2;
    if (isWon) {
        result.winGangName = practiceOwnGuild(player);
        result.masterName = player.role.roleName;
    }
    if (const CopyConfig* copy = require<CopyConfig>().find(fight.copyId))
        practiceAddRewards(result.awards, copy->item, isWon ? 2 : 1);
    // The result lists only the copy's awards; what the steps of the score bring is given on top.
    practiceGive(player, result.awards, Reason);
    for (const SiegeGradeAwardsConfig* step : rowsOf<SiegeGradeAwardsConfig>())
        if (step->point < result.myPoint) practiceGive(player, step->autoAwards, Reason);
    player.send(result);
    practiceGuildPlace(player, PracticeBattle::Guilds, result.myGangPointRank);
    if (const PracticeGuild* own = practiceGuild(player))
        player.server.common.data<LastContest>().places[own->id] = result.myGangPointRank;
    practiceLeaveSoon(player, 15);
}
const PracticeFightEnd contestEnd(CopyDef::COPY_ID_SIEGE, end);

// What his score in the castle has reached comes with what it brings to everybody.
void endCastle(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    for (const SiegeGradeAwardsConfig* step : rowsOf<SiegeGradeAwardsConfig>())
        if (step->point <= fight.ownScore()) practiceGainInRun(player, step->autoAwards);
    practiceCopyResult(player, fight, isWon);
}
const PracticeFightEnd castleEnd(Castle, endCastle);

} // namespace

ZK_ANSWER(CGAskLastSiegeDataReq) {
    std::vector<PracticeGuild*> guilds;
    for (auto& [id, guild] : practiceGuilds(player.server)) guilds.push_back(&guild);
    for (const auto& [id, place] : player.server.common.data<LastContest>().places) {
        auto guild = std::ranges::find(guilds, id, [](const PracticeGuild* one) { return one->id; });
        // The guilds start in the order of their ids, then each remembered one that still exists
        // moves to its place and those between shift by one. With A B C D and place 1 for D, the
        // rotation gives D A B C. A place beyond the number of guilds means the last.
        auto target = guilds.begin() + std::min<std::ptrdiff_t>(place, std::ssize(guilds)) - 1;
        if (guild == guilds.end()) continue;
        if (guild < target) std::rotate(guild, guild + 1, target + 1);
        else std::rotate(target, guild, guild + 1);
    }
    GCAskLastSiegeDataRsp last;
    for (PracticeGuild* guild : guilds) {
        // Points follow from the rank alone, read before the row is added: 1500 for the first,
        // 1370 for the second.
        last.rankings.push_back({guild->record().name, 1500 - 130 * int(last.rankings.size())});
        if (guild != practiceGuild(player)) continue;
        last.myGangRank = int(last.rankings.size()), last.myGangPoint = last.rankings.back().point;
    }
    player.send(last);
}
ZK_ANSWER(CGGetSiegeInfoReq) { player.send(siege(player)); }
ZK_ANSWER(CGSiegeBossHpRateReq) { player.send(contest(player)); }
ZK_ANSWER(CGSiegeBuffInfoReq) {
    const SiegeConfig* cfg = require<SiegeConfig>().find(1);
    if (!cfg || (request.buffId != cfg->strongBuff && request.buffId != cfg->weakenBuff)) return;
    // Counts first, so that falls since the last tick are in the answer: 7 kills give 3 layers and
    // 70 resources.
    countResources(player, *cfg);
    int kills = player.data<ContestResources>().kills[request.buffId == cfg->strongBuff ? 0 : 1];
    player.send(GCSiegeBuffInfoRsp{request.buffId, layersOf(kills), kills * ResourcesOfOne});
}

// The castle counts falls too, but passes 0 layers for both buffs, as does any time outside a
// siege. Once the fight is over, counting and reports stop while the layers are still passed on.
ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    const SiegeConfig* cfg = require<SiegeConfig>().find(1);
    if (!cfg) return;
    ContestResources& own = player.data<ContestResources>();
    bool isOn = fight.copyType == CopyDef::Siege, isContest = isOn && fight.copyId != Castle;
    if (!isOn) own = {};
    else if (!fight.isOver) countResources(player, *cfg);
    practicePileBuff(player, cfg->strongBuff, isContest ? layersOf(own.kills[0]) : 0);
    practicePileBuff(player, cfg->weakenBuff, isContest ? layersOf(own.kills[1]) : 0);
    if (!isOn || fight.isOver) return;
    if (fight.secondsLeft % TellEvery) return;
    if (fight.copyId == Castle) return player.send(siege(player));
    player.send(GCSiegeDataBrodcast{fight.ownScore()});
    player.send(contest(player));
}

} // namespace zk
