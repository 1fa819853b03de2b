#include "state/people/HomelandManager.h"

#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(HomelandManager)

void HomelandManager::registerAll(bool isRegister) { registerCmd(&HomelandManager::onGCGetHomeDataRsp, isRegister); }

bool HomelandManager::isInHomeScene() const { return the<RoleManager>().getCopyType() == CopyDef::Home; }
bool HomelandManager::isInMyHomeScene() const {
    return isInHomeScene() && _home.playerId == the<RoleManager>().getPlayerId();
}

} // namespace zk
