#include "module/manager/OfflineHangupManager.h"

#include "core/InGame.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_IN_GAME(17, [] { the<OfflineHangupManager>().showOfflineTips(); })

constexpr std::int64_t LittleTime = 5 * 3600;
constexpr int OfflineCard = 10027; // among the goods of the shop

void OfflineHangupManager::showOfflineTips() {
    the<UIManager>().pushWaitingOpenModule("OfflineAccounts"); // closes by itself when there is nothing to tell
    if (the<SettingManager>().getOfflineTime() < LittleTime)
        the<UIManager>().pushWaitingOpenModule("OfflineOnlineTips");
}

void OfflineHangupManager::gotoShopBuyCard() { the<ModuleManager>().open(ShopData{.mallId = OfflineCard}); }

} // namespace zk
