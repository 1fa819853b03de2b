/*
 * Remembers the chest count and the bonfire's experience as the server last told them, and pairs
 * that experience with the time CopyManager gives.
 */
#include "state/activity/DataManager.h"

#include "state/copy/CopyManager.h"

namespace zk {

ZK_MANAGER(DataManager)

void DataManager::registerAll(bool isRegister) {
    registerCmd(&DataManager::onGCGetCityCollectCountRsp, isRegister);
    registerCmd(&DataManager::onGCCityCollectCountNotify, isRegister);
    registerCmd(&DataManager::onGCRoastDataNotify, isRegister);
}

std::optional<DataManager::RoastData> DataManager::getRoastData() const {
    int time = the<CopyManager>().getCopyActivityTime(CopyDef::RoastID);
    // Only exactly 0 means none: a negative time is passed on.
    if (time == 0) return {};
    return RoastData{time, _roastExp};
}

} // namespace zk
