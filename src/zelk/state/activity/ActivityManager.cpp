#include "state/activity/ActivityManager.h"

namespace zk {

ZK_MANAGER(ActivityManager)

} // namespace zk
