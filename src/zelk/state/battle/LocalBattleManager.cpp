#include "state/battle/LocalBattleManager.h"

#include "core/Spending.h"
#include "core/Tables.h"
#include "state/player/WorldLevelManager.h"

namespace zk {

ZK_SPENDS(CGNewSiegeSupportReq, GCNewSiegeSupportRsp)
ZK_SPENDS(CGGetNsDailyRewardsReq, GCGetNsDailyRewardsRsp)
ZK_SPENDS(CGNewSiegeGetSerialAwardsReq, GCNewSiegeGetSerialAwardsRsp)

ZK_MANAGER(LocalBattleManager)

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCAskCrossSiegeStatueRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeCityBrushNotify, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeGetSerialAwardsRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCAskNsZhuInfoRsp, isRegister);
    registerCmd(&LocalBattleManager::onEnterScene, isRegister);
}

GCGetNewSiegeDataRsp& LocalBattleManager::getDataCenter() {
    completeCities(_data.cityList, false);
    if (_data.winPlayers.size() < 2) _data.winPlayers.resize(2);
    return _data;
}

const LocalSiegeConfig& LocalBattleManager::getBaseCfg() const { return requireRecord<LocalSiegeConfig>(); }
std::vector<SiegeStreakConfig*> LocalBattleManager::getSerialCfg() const { return rowsOf<SiegeStreakConfig>(); }

const std::vector<std::vector<Reward>>& LocalBattleManager::getSerialAwards() const {
    static const std::vector<std::vector<Reward>> none;
    const auto* awards = &none;
    for (const SiegeStreakConfig* step : getSerialCfg())
        if (step->worldLevel <= the<WorldLevelManager>().getWorldLevel()) awards = &step->serialWinAwards;
    return *awards;
}

} // namespace zk
