#include "state/growth/ArtifactsManager.h"

namespace zk {

ZK_MANAGER(ArtifactsManager)

void ArtifactsManager::registerAll(bool isRegister) { registerCmd(&ArtifactsManager::onData, isRegister); }

} // namespace zk
