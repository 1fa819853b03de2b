#include "state/player/Once.h"

#include "core/Date.h"
#include "engine/DeviceStore.h"
#include "state/player/RoleManager.h"

namespace zk {

static bool isNew(std::string_view what, const std::string& mark) {
    std::string key = "seen_" + std::string(what) + "_" + the<RoleManager>().getPlayerId();
    if (the<DeviceStore>().getStringForKey(key) == mark) return false;
    the<DeviceStore>().setStringForKey(key, mark);
    return true;
}

bool isFirstTime(std::string_view what) { return isNew(what, "1"); }
bool isFirstTimeToday(std::string_view what) { return isNew(what, Date::now().format("%Y%m%d")); }

} // namespace zk
