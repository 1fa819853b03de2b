/*
 * Joins the activity table with the copy table to find the copies that open activities double.
 * Nothing is stored, so each call goes by the pages open at that moment.
 */
#include "state/activity/ActivityManager.h"

#include "core/Tables.h"
#include "state/activity/OpenActivityManager.h"
#include "tables/Copy.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ActivityManager)

std::set<int> ActivityManager::getDoubleCopyList() const {
    std::set<int> copies;
    for (const auto& [id, activity] : require<ActivityConfig>()) {
        const std::vector<int>& types = activity.otherParam.copyTypes;
        if (types.empty() || !the<OpenActivityManager>().isOpenPage(int(id.number))) continue;
        for (const auto& [copyId, copy] : require<CopyConfig>())
            if (std::ranges::count(types, copy.copyType)) copies.insert(copy.copyId);
    }
    // A copy named by two open activities is in the set once.
    return copies;
}

} // namespace zk
