/*
 * Gathers what the server tells of the season, the team and the players to invite into one record,
 * and keeps two waiting times beside it: one for inviting a player again, on the running clock,
 * and one for entering a battle again, on server time. The season's data, asked for on entering
 * the game, and each claimed prize lead to checkRewards(), which sets the red dots.
 */
#include "state/battle/PeakBattleManager.h"

#include "base/Clock.h"
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

namespace zk {

ZK_MANAGER(PeakBattleManager)
ZK_IN_GAME(0, [] { the<PeakBattleManager>().askForIcon(); })

void PeakBattleManager::registerAll(bool isRegister) {
    registerCmd(&PeakBattleManager::onGCCross3v3PlayerResDataRsp, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3StateRsp, isRegister);
    registerCmd(&PeakBattleManager::onGCGetCross3v3SignUpDataRsp, isRegister);
    registerCmd(&PeakBattleManager::onGCGetCross3v3PlayerDataRsp, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3UpdatePlayerNotify, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3AddPlayerListNotify, isRegister);
    // These four messages all carry the whole team, so one template replaces the map instead of
    // adding or removing single members.
    registerCmd(&PeakBattleManager::onTeam<GCCross3v3SignUpRsp>, isRegister);
    registerCmd(&PeakBattleManager::onTeam<GCCross3v3JoinNotify>, isRegister);
    registerCmd(&PeakBattleManager::onTeam<GCCross3v3KickNotify>, isRegister);
    registerCmd(&PeakBattleManager::onTeam<GCCross3v3ExitNotify>, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3ChangeAwakeNofity, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3BattleStartNotify, isRegister);
    registerCmd(&PeakBattleManager::onGCCross3v3TakeRewardRsp, isRegister);
}

// ---- the team

void PeakBattleManager::onGCGetCross3v3SignUpDataRsp(const GCGetCross3v3SignUpDataRsp& all) {
    _data.gangMap = all.gangMap;
    _data.friendMap = all.friendMap;
    _data.playerMap = all.playerDataMap;
    _data.season = all.season;
}

void PeakBattleManager::onGCCross3v3UpdatePlayerNotify(const GCCross3v3UpdatePlayerNotify& change) {
    // The same player may be in both the guild's and the friends' list, so both are searched.
    // Someone who is in neither is not added.
    for (PeakPlayerMap* map : {&_data.gangMap, &_data.friendMap})
        if (auto known = map->find(change.playerId); known != map->end()) known->second = change.playerData;
}

void PeakBattleManager::onGCCross3v3AddPlayerListNotify(const GCCross3v3AddPlayerListNotify& more) {
    // A where of 1 means the guild, anything else the friends. A player already listed is
    // overwritten, not doubled.
    for (const PeakPlayer& player : more.playerList)
        (more.where == 1 ? _data.gangMap : _data.friendMap)[player.playerId] = player;
}

// Changes a member already in the team and ignores an id that isn't, as operator[] would add an
// empty member and raise playerCount().
void PeakBattleManager::onGCCross3v3ChangeAwakeNofity(const GCCross3v3ChangeAwakeNofity& change) {
    if (auto member = _data.playerMap.find(change.playerId); member != _data.playerMap.end())
        member->second.awakeId = change.awakeId;
}

bool PeakBattleManager::isCdTiming(const PlayerId& playerId) const {
    auto until = _invited.find(playerId);
    // Entries are not removed when they run out; the comparison makes them void. Invited at clock
    // 100 for 30 seconds, a player is blocked until just before 130.
    return until != _invited.end() && until->second > the<Clock>().running();
}
void PeakBattleManager::addCdTime(const PlayerId& playerId, double seconds) {
    _invited[playerId] = the<Clock>().running() + seconds;
}

// ---- the season

std::vector<PeakSegmentConfig*> PeakBattleManager::getSegmentCfg() const { return rowsOf<PeakSegmentConfig>(); }

const PeakSegmentConfig* PeakBattleManager::getSegment(int score) const {
    const PeakSegmentConfig* reached = nullptr;
    // The first segment is taken whatever the score, so a score below all of them still gets the
    // lowest. With segments at 0, 100 and 300, a score of 250 ends at 100. The result is null just
    // for an empty table.
    for (const PeakSegmentConfig* segment : getSegmentCfg())
        if (!reached || score >= segment->score) reached = segment;
    return reached;
}

const PeakBattleConfig& PeakBattleManager::getBattleCfg() const { return rowOrNone<PeakBattleConfig>(); }

void PeakBattleManager::askForIcon() {
    constexpr int Function = 94;
    if (the<FuncManager>().getFuncState(Function)) request(CGGetCross3v3PlayerDataReq{});
}

void PeakBattleManager::checkRewards() const {
    constexpr int SegmentReward = 99, Icon = 134;
    bool canClaim = false;
    for (const auto& [index, segment] : require<PeakSegmentConfig>()) {
        // A segment that the server didn't mention counts as not claimed yet.
        auto claimed = _data.segRewardState.find(int(index.number));
        bool isClaimed = claimed != _data.segRewardState.end() && claimed->second;
        // Segments at score 0 are passed over, or a player with no points would see a prize
        // waiting.
        canClaim = canClaim || (segment.score > 0 && segment.score <= _data.segScore && !isClaimed);
    }
    the<RedPointManager>().setRedState(SegmentReward, canClaim);
    the<RedPointManager>().markIcon(Icon, canClaim);
}

std::int64_t PeakBattleManager::getNextEnterTime() const {
    // A time that has passed is reported as 0, so callers needn't compare it with the clock
    // themselves.
    return _nextEnterTime > the<SchedulerCaller>().getServerTime() ? _nextEnterTime : 0;
}

void PeakBattleManager::updateNextEnterTime() {
    constexpr int Wait = 30; // seconds
    // Resources belong to the battle he has just left. The next one starts from none until the
    // server tells his share.
    _data.selfResCount = 0;
    _nextEnterTime = the<SchedulerCaller>().getServerTime() + Wait;
}

void PeakBattleManager::onGCCross3v3PlayerResDataRsp(const GCCross3v3PlayerResDataRsp& resources) {
    // The map holds amounts by player. If he isn't in it, the count known so far stays.
    auto own = resources.moneyMap.find(the<RoleManager>().getPlayerId());
    if (own != resources.moneyMap.end()) _data.selfResCount = own->second;
}

} // namespace zk
