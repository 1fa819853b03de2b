#include "state/battle/LocalBattleManager.h"

namespace zk {

ZK_MANAGER(LocalBattleManager)

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
}

} // namespace zk
