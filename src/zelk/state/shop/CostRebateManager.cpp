/*
 * Tracks which limited packs the player can still buy and until when. The server's full answer
 * replaces the states and the closing time, and a purchase then changes a single pack. Which packs
 * exist, and what is in them, comes from the table, not from the server's list.
 */
#include "state/shop/CostRebateManager.h"

#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Main.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CostRebateManager)
ZK_SPENDS(CGBuyCostRebateAwardReq, GCBuyCostRebateAwardRsp)

void CostRebateManager::registerAll(bool isRegister) {
    registerCmd(&CostRebateManager::onGCGetCostRebateDataRsp, isRegister);
    registerCmd(&CostRebateManager::onGCBuyCostRebateAwardRsp, isRegister);
}

void CostRebateManager::clear() {
    _packs.clear();
    _closeTime = 0;
    _hasTold = false;
}

void CostRebateManager::onGCGetCostRebateDataRsp(const GCGetCostRebateDataRsp& all) {
    _packs = all.costRebateList;
    _closeTime = all.closeTime;
    // Needs the new packs and closing time in place, because isCostRebateOpen reads both.
    bool sells = isCostRebateOpen() &&
                 std::ranges::any_of(_packs, [](const auto& pack) { return pack.second == CostRebateState::kCanGet; });
    // The flag is only set when there is something to buy, so an earlier answer without any
    // doesn't use up the one event.
    if (sells && !std::exchange(_hasTold, true))
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ADD_BAIBEIFANLI, true);
}

void CostRebateManager::onGCBuyCostRebateAwardRsp(const GCBuyCostRebateAwardRsp& bought) {
    _packs[bought.index] = CostRebateState::kGot;
}

CostRebateConfig* CostRebateManager::getAwardCfgByIndex(int pack) const {
    return require<CostRebateConfig>().find(pack);
}

std::vector<int> CostRebateManager::getCostRebateIndexList() const {
    std::vector<int> packs;
    for (const auto& [key, row] : require<CostRebateConfig>()) packs.push_back(int(key.number));
    return packs;
}

// The stored state isn't changed when time runs out. A pack that could be bought reads as finished
// from the closing second on, while one already bought stays kGot. Packs that the server hasn't
// named count as finished.
CostRebateState CostRebateManager::getCostRebateState(int pack) const {
    auto found = _packs.find(pack);
    if (found == _packs.end()) return CostRebateState::kFinish;
    bool isTooLate = found->second == CostRebateState::kCanGet && !isCostRebateOpen();
    return isTooLate ? CostRebateState::kFinish : found->second;
}

bool CostRebateManager::isCostRebateOpen() const {
    return !_packs.empty() && _closeTime > the<SchedulerCaller>().getServerTime();
}

} // namespace zk
