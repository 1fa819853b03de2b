#include "state/battle/ServerBattleManager.h"

namespace zk {

ZK_MANAGER(ServerBattleManager)

void ServerBattleManager::registerAll(bool isRegister) {
    registerCmd(&ServerBattleManager::onGCGetCrossSiegeDataRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeCityBrushNotify, isRegister);
    registerCmd(&ServerBattleManager::onGCAskZhuInfoRsp, isRegister);
}

GCGetCrossSiegeDataRsp& ServerBattleManager::getDataCenter() {
    completeCities(_data.cityList, true);
    return _data;
}

} // namespace zk
