#include "state/battle/ServerBattleManager.h"

#include "state/battle/SiegeCities.h"

namespace zk {

ZK_MANAGER(ServerBattleManager)

void ServerBattleManager::registerAll(bool isRegister) {
    registerCmd(&ServerBattleManager::onGCGetCrossSiegeDataRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeCityBrushNotify, isRegister);
}

GCGetCrossSiegeDataRsp& ServerBattleManager::getDataCenter() {
    completeCities(_data.cityList, true);
    return _data;
}

} // namespace zk
