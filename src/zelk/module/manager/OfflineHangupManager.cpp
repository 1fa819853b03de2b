#include "module/manager/OfflineHangupManager.h"
#include "core/SettingManager.h"
#include "module/ModuleManager.h"

namespace zk {

constexpr std::int64_t LittleTime = 5 * 3600;

void OfflineHangupManager::showOfflineTips() {
    the<ModuleManager>().open("OfflineAccounts"); // closes by itself when there is nothing to tell
    if (the<SettingManager>().getOfflineTime() < LittleTime) the<ModuleManager>().open("OfflineOnlineTips");
}

} // namespace zk
