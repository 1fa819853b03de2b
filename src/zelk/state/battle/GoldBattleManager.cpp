#include "state/battle/GoldBattleManager.h"

#include "base/Clock.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "protocol/Coins.h"
#include "protocol/CopyDef.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(GoldBattleManager)
ZK_IN_GAME(5, [] { the<GoldBattleManager>().checkAndEnterBattleScene(); })

void GoldBattleManager::registerAll(bool isRegister) {
    registerCmd(&GoldBattleManager::onGCCrossPVPGetDataRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateNotify, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPGetGameRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateLifeNotify, isRegister);
}

void GoldBattleManager::onGCCrossPVPGetDataRsp(const GCCrossPVPGetDataRsp& answer) {
    static_cast<GCCrossPVPGetDataRsp&>(_data) = answer;
    _toldAt = the<Clock>().running();
}

void GoldBattleManager::onGCCrossPVPGetGameRsp(const GCCrossPVPGetGameRsp& game) {
    _data.lifeCount = game.lifeCount;
    _data.selfBetCount = game.selfBetCount;
    if (game.player) _data.rivalInfo = game.player;
}

void GoldBattleManager::onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify) {
    _data.lifeCount = notify.lifeCount;
    if (_data.rivalInfo) _data.rivalInfo->lifeCount = notify.otherLifeCount;
}

void GoldBattleManager::onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify) {
    _data.battleInfo.state = notify.state;
    _data.battleInfo.round = notify.round;
}

// ---- what the tables tell of it

std::vector<CrossPvpBattleConfig*> GoldBattleManager::getBattleListConfig() const {
    return rowsOf<CrossPvpBattleConfig>();
}
const CrossPvpBattleConfig* GoldBattleManager::getBattleListConfig(int battleId) const {
    return require<CrossPvpBattleConfig>().find(battleId);
}
const CrossPvpRoundConfig* GoldBattleManager::getBattleRoundConfig(int round) const {
    return require<CrossPvpRoundConfig>().find(round);
}

static std::int64_t countOf(const std::vector<Reward>& rewards, int currency) {
    std::int64_t count = 0;
    for (const Reward& reward : rewards)
        if (currencyOf(reward.itemId) == currency) count += reward.count;
    return count;
}
std::int64_t GoldBattleManager::getGoldCount(const std::vector<Reward>& rewards) {
    return countOf(rewards, RoleProp::gold);
}
std::int64_t GoldBattleManager::getHonourScore(const std::vector<Reward>& rewards) {
    return countOf(rewards, RoleProp::honourMoney);
}
std::int64_t GoldBattleManager::getChampionRewardByBattleId(int battleId) const {
    return getGoldCount(rowOrNone<CrossPvpBattleConfig>(battleId).areaChampionList);
}
std::string GoldBattleManager::getChampionNameByBattleId(int battleId) const {
    auto champion = _data.championMap.find(battleId);
    return champion == _data.championMap.end() ? "" : champion->second;
}

double GoldBattleManager::getPhaseTime() const {
    return std::max(0., _data.battleInfo.time - (the<Clock>().running() - _toldAt));
}
std::string GoldBattleManager::getTimeDesc(double seconds) {
    int left = clampTo<int>(std::max(0., seconds));
    return format("%02d:%02d:%02d", left / 3600, left / 60 % 60, left % 60);
}

// ---- the duels

bool GoldBattleManager::isInRound() const {
    GoldBattlePhase phase = _data.battleInfo.state;
    return _data.battleId && _data.lifeCount > 0 && _data.playerRound == _data.battleInfo.round &&
           (phase == GoldBattlePhase::Prepare || phase == GoldBattlePhase::Fight);
}

void GoldBattleManager::openBattleModule() { openScreen(isInRound() ? "GoldBattleReady" : "GoldBattle"); }

void GoldBattleManager::checkAndEnterBattleScene() {
    if (isInRound() && _data.battleInfo.state == GoldBattlePhase::Fight)
        the<WorldManager>().enterWorld({.worldId = CopyDef::COPY_ID_GOLD_BATTLE});
}

} // namespace zk
