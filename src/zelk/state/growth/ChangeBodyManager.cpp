#include "state/growth/ChangeBodyManager.h"

namespace zk {

ZK_MANAGER(ChangeBodyManager)

void ChangeBodyManager::registerAll(bool isRegister) { registerCmd(&ChangeBodyManager::onGCAwakeDataRsp, isRegister); }

} // namespace zk
