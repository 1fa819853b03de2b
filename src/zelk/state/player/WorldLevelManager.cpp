#include "state/player/WorldLevelManager.h"

namespace zk {

ZK_MANAGER(WorldLevelManager)

} // namespace zk
