#include "state/activity/OpenActivityManager.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(OpenActivityManager)

std::int64_t OpenActivityManager::secondsOf(const OpenTime& time) {
    if (time.openDay <= 0)
        return time.year ? Date::at(time.year, time.month, time.day, time.hour, time.min, time.sec) : -1;
    std::int64_t opened = the<RoleManager>().getServerOpenTime();
    Date first(opened > 0 ? opened : the<SchedulerCaller>().getServerTime());
    return Date::at(first.getYear(), first.getMonth(), first.getDay() + time.openDay - 1, time.hour, time.min,
                    time.sec);
}

ActivityConfig* OpenActivityManager::getCfg(int activityId) const { return require<ActivityConfig>().find(activityId); }

bool OpenActivityManager::isOngoing(int activityId) const {
    const ActivityConfig* cfg = getCfg(activityId);
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    return cfg && secondsOf(cfg->openTime) <= now && now < secondsOf(cfg->closeTime);
}

int OpenActivityManager::getOpenActIdByType(int type) const {
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.activityType == type && isOngoing(int(key.number))) return int(key.number);
    return 0;
}

std::vector<int> OpenActivityManager::getOpenPanelList(int windowType) const {
    std::vector<int> open;
    for (const auto& [key, page] : require<ActivityPageConfig>())
        if (page.windowType == windowType && isOngoing(page.index)) open.push_back(page.index);
    return open;
}

} // namespace zk
