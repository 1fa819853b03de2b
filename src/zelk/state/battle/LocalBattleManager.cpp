#include "state/battle/LocalBattleManager.h"

#include "core/Tables.h"

namespace zk {

ZK_MANAGER(LocalBattleManager)

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCAskCrossSiegeStatueRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeCityBrushNotify, isRegister);
    registerCmd(&LocalBattleManager::onGCAskNsZhuInfoRsp, isRegister);
    registerCmd(&LocalBattleManager::onEnterScene, isRegister);
}

GCGetNewSiegeDataRsp& LocalBattleManager::getDataCenter() {
    completeCities(_data.cityList, false);
    return _data;
}

const LocalSiegeConfig& LocalBattleManager::getBaseCfg() const { return requireRecord<LocalSiegeConfig>(); }
const SiegeStreakConfig& LocalBattleManager::getSerialCfg() const { return rowOrNone<SiegeStreakConfig>(); }

} // namespace zk
