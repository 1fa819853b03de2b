#include "state/shop/CostRebateManager.h"

namespace zk {

ZK_MANAGER(CostRebateManager)

void CostRebateManager::registerAll(bool isRegister) {
    registerCmd(&CostRebateManager::onGCGetCostRebateDataRsp, isRegister);
    registerCmd(&CostRebateManager::onGCBuyCostRebateAwardRsp, isRegister);
}

void CostRebateManager::clear() {
    _packs.clear();
    _closeTime = 0;
}

void CostRebateManager::onGCGetCostRebateDataRsp(const GCGetCostRebateDataRsp& all) {
    _packs = all.costRebateList;
    _closeTime = all.closeTime;
}

void CostRebateManager::onGCBuyCostRebateAwardRsp(const GCBuyCostRebateAwardRsp& bought) {
    _packs[bought.index] = CostRebateState::kGot;
}

CostRebateState CostRebateManager::getCostRebateState(int pack) const {
    auto found = _packs.find(pack);
    return found == _packs.end() ? CostRebateState::kFinish : found->second;
}

bool CostRebateManager::isCostRebateOpen() const {
    return !_packs.empty() && _closeTime > the<SchedulerCaller>().getServerTime();
}

} // namespace zk
