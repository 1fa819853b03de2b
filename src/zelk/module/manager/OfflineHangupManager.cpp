#include "module/manager/OfflineHangupManager.h"

#include "core/SettingManager.h"
#include "module/UIManager.h"

namespace zk {

constexpr std::int64_t LittleTime = 5 * 3600;

void OfflineHangupManager::showOfflineTips() {
    the<UIManager>().pushWaitingOpenModule("OfflineAccounts"); // closes by itself when there is nothing to tell
    if (the<SettingManager>().getOfflineTime() < LittleTime)
        the<UIManager>().pushWaitingOpenModule("OfflineOnlineTips");
}

} // namespace zk
