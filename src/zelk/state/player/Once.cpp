/*
 * Remembers on the device, for each player id, what has been shown; a true answer from
 * isFirstTime() or isFirstTimeToday() also stores the mark, so the next call gives false.
 */
#include "state/player/Once.h"

#include "core/Date.h"
#include "engine/DeviceStore.h"
#include "state/player/RoleManager.h"

namespace zk {

static std::string keyOf(std::string_view what) {
    return "seen_" + std::string(what) + "_" + the<RoleManager>().getPlayerId();
}

// Both kinds of mark share one key, so a name should be used with one kind: a day's mark would
// overwrite the "1".
static bool isNew(std::string_view what, const std::string& mark) {
    if (the<DeviceStore>().getStringForKey(keyOf(what)) == mark) return false;
    the<DeviceStore>().setStringForKey(keyOf(what), mark);
    return true;
}

bool hasSeen(std::string_view what) { return the<DeviceStore>().getStringForKey(keyOf(what)) == "1"; }
bool isFirstTime(std::string_view what) { return isNew(what, "1"); }
bool isFirstTimeToday(std::string_view what) { return isNew(what, Date::now().format("%Y%m%d")); }

} // namespace zk
