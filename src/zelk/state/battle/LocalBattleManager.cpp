#include "state/battle/LocalBattleManager.h"

namespace zk {

ZK_MANAGER(LocalBattleManager)

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeCityBrushNotify, isRegister);
    registerCmd(&LocalBattleManager::onGCAskNsZhuInfoRsp, isRegister);
    registerCmd(&LocalBattleManager::onEnterScene, isRegister);
}

GCGetNewSiegeDataRsp& LocalBattleManager::getDataCenter() {
    completeCities(_data.cityList, false);
    return _data;
}

} // namespace zk
