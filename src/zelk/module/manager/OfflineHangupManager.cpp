#include "module/manager/OfflineHangupManager.h"

#include "core/InGame.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"

namespace zk {

ZK_IN_GAME(17, [] { the<OfflineHangupManager>().showOfflineTips(); })

constexpr int OfflineCard = 10027; // among the goods of the shop

void OfflineHangupManager::showOfflineTips() {
    the<UIManager>().pushWaitingOpenModule("OfflineAccounts"); // closes by itself when there is nothing to tell
}

void OfflineHangupManager::gotoShopBuyCard() { the<ModuleManager>().open(ShopData{.mallId = OfflineCard}); }

} // namespace zk
