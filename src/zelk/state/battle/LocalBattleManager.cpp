#include "state/battle/LocalBattleManager.h"

#include "state/battle/SiegeCities.h"

namespace zk {

ZK_MANAGER(LocalBattleManager)

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeCityBrushNotify, isRegister);
}

GCGetNewSiegeDataRsp& LocalBattleManager::getDataCenter() {
    completeCities(_data.cityList, false);
    return _data;
}

} // namespace zk
