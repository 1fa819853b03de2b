#include "state/battle/ServerBattleManager.h"

#include "core/Tables.h"

namespace zk {

ZK_MANAGER(ServerBattleManager)

void ServerBattleManager::registerAll(bool isRegister) {
    registerCmd(&ServerBattleManager::onGCGetCrossSiegeDataRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCAskCrossSiegeStatueRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeApplyRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeCityBrushNotify, isRegister);
    registerCmd(&ServerBattleManager::onGCAskZhuInfoRsp, isRegister);
}

GCGetCrossSiegeDataRsp& ServerBattleManager::getDataCenter() {
    completeCities(_data.cityList, true);
    return _data;
}

const CrossSiegeConfig& ServerBattleManager::getBaseCfg() const { return requireRecord<CrossSiegeConfig>(); }
std::vector<CrossSiegeGradeConfig*> ServerBattleManager::getGradingCfg() const {
    return rowsOf<CrossSiegeGradeConfig>();
}

} // namespace zk
