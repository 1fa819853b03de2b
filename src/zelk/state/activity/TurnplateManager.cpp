/*
 * Keeps the state of the wheel and its log of wins. A full answer replaces the wheel, while
 * answers to a draw or an exchange update only the fields they affect. Requests carry the activity
 * set by setSelectActId, so that has to be called first, and again after clear.
 */
#include "state/activity/TurnplateManager.h"

#include "core/Notices.h"
#include "core/Questions.h"
#include "core/Spending.h"
#include "core/Tables.h"

#include <limits>

namespace zk {

ZK_MANAGER(TurnplateManager)
ZK_SPENDS(CGPlayTurnPlateReq, GCPlayTurnPlateRsp)
ZK_SPENDS(CGTurnPlateExchangeReq, GCTurnPlateExchangeRsp)
ZK_ASKS(CGTurnPlateLogReq)

void TurnplateManager::registerAll(bool isRegister) {
    registerCmd(&TurnplateManager::onGCTurnPlateDataRsp, isRegister);
    registerCmd(&TurnplateManager::onGCPlayTurnPlateRsp, isRegister);
    registerCmd(&TurnplateManager::onGCTurnPlateExchangeRsp, isRegister);
    registerCmd(&TurnplateManager::onGCTurnPlateLogRsp, isRegister);
}

void TurnplateManager::clear() {
    _activityId = 0;
    _wheel = {};
    _log = {};
}

const TurnplateConfig* TurnplateManager::getItemIdBuyKey(int slot) const {
    return require<TurnplateConfig>().find(slot);
}

const TurnplateExchangeConfig* TurnplateManager::getExchangeCfgKey(int key) const {
    return require<TurnplateExchangeConfig>().find(key);
}

std::vector<int> TurnplateManager::getShopItemList() const {
    std::vector<int> keys;
    for (const auto& [key, row] : require<TurnplateExchangeConfig>()) keys.push_back(int(key.number));
    return keys;
}

int TurnplateManager::getExchangeMapByKey(int key) const {
    auto made = _wheel.exchangeMap.find(key);
    // An exchange that was not made yet has no entry and counts as 0.
    return made == _wheel.exchangeMap.end() ? 0 : made->second;
}

void TurnplateManager::onGCPlayTurnPlateRsp(const GCPlayTurnPlateRsp& drawn) {
    // The other fields, such as the exchange counts, are not part of this answer and keep their
    // values.
    _wheel.freeTimes = drawn.freeTimes;
    _wheel.score = drawn.score;
    _wheel.prizePool = drawn.prizePool;
}

void TurnplateManager::onGCTurnPlateExchangeRsp(const GCTurnPlateExchangeRsp& made) {
    _wheel.score = made.score;
    // A first exchange creates its entry at 0 and raises it to 1; the limit keeps the count from
    // overflowing.
    if (int& times = _wheel.exchangeMap[made.key]; times < std::numeric_limits<int>::max()) ++times;
}

void TurnplateManager::onGCTurnPlateLogRsp(const GCTurnPlateLogRsp& log) {
    // Stored before the screen opens, so that it finds the new lists.
    _log = log;
    openScreen("TurnplateLogTips");
}

} // namespace zk
