#include "state/activity/ActivityManager.h"

#include "core/Tables.h"
#include "state/activity/OpenActivityManager.h"
#include "tables/Copy.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ActivityManager)

std::map<int, bool> ActivityManager::getDoubleCopyList() const {
    std::map<int, bool> copies;
    for (const auto& [id, activity] : require<ActivityConfig>()) {
        const std::vector<int>& types = activity.otherParam.copyTypes;
        if (types.empty() || !the<OpenActivityManager>().isOpenPage(int(id.number))) continue;
        for (const auto& [copyId, copy] : require<CopyConfig>())
            if (std::ranges::count(types, copy.copyType)) copies[copy.copyId] = true;
    }
    return copies;
}

} // namespace zk
