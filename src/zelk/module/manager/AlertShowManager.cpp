/*
 * Keeps a remembered answer as a number under the alert's type and reads it back; the tip decides
 * where it lies: in a map that lasts until clear(), or in the device store, as an integer or as
 * text that carries its day. Both methods have to treat each tip alike. An unknown tip stores
 * nothing and reads as 0.
 */
#include "module/manager/AlertShowManager.h"

#include "core/Date.h"
#include "engine/DeviceStore.h"

#include <charconv>

namespace zk {

ZK_MANAGER(AlertShowManager)

using namespace AlertNoShowTips;

void AlertShowManager::setNoNeedShow(std::string_view alertType, std::string_view alertNoShowTips, int value) {
    auto& store = the<DeviceStore>();
    if (alertNoShowTips == NO_TIP_THIS_LOGIN) _noTipThisLogin.insert_or_assign(std::string(alertType), value);
    else if (alertNoShowTips == NO_TIP_EVER) store.setIntegerForKey(alertType, value);
    else if (alertNoShowTips == NO_TIP_TODAY || alertNoShowTips == NO_TIP_TODAY_AND_BUYUSE)
        store.setStringForKey(alertType, std::to_string(Date().getDay()) + "_" + std::to_string(value));
}

int AlertShowManager::isNoNeedShow(std::string_view alertType, std::string_view alertNoShowTips) const {
    if (alertNoShowTips == NO_TIP_THIS_LOGIN) {
        auto found = _noTipThisLogin.find(alertType);
        return found == _noTipThisLogin.end() ? 0 : found->second;
    }
    if (alertNoShowTips == NO_TIP_EVER) return int(the<DeviceStore>().getIntegerForKey(alertType));
    if (alertNoShowTips != NO_TIP_TODAY && alertNoShowTips != NO_TIP_TODAY_AND_BUYUSE) return 0;

    std::string stored = the<DeviceStore>().getStringForKey(alertType);
    int day = 0, value = 0;
    const char* end = stored.data() + stored.size();
    // Parsing stops at the underscore: "3_2" gives day 3 and value 2. Empty text leaves both at 0,
    // which reads as nothing remembered.
    const char* bar = std::from_chars(stored.data(), end, day).ptr;
    if (bar != end) std::from_chars(bar + 1, end, value);
    return day == Date().getDay() ? value : 0;
}

} // namespace zk
