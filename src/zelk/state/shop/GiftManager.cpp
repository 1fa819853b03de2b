#include "state/shop/GiftManager.h"

namespace zk {

ZK_MANAGER(GiftManager)

} // namespace zk
