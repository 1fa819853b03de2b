#pragma once
#include "core/Processable.h"
#include "protocol/Recharge.h"
#include "tables/Recharge.h"

namespace zk {

// The packs that are sold for gold for a limited time.
class CostRebateManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    CostRebateConfig* getAwardCfgByIndex(int pack) const; // nothing for an unknown one
    std::vector<int> getCostRebateIndexList() const;      // all packs, in the order of their buttons
    void reqRebateData() { request(CGGetCostRebateDataReq{}); }
    const std::map<int, CostRebateState>& getCostRebateList() const { return _packs; }
    CostRebateState getCostRebateState(int pack) const;
    std::int64_t getCloseTime() const { return _closeTime; } // in seconds of the server
    bool isCostRebateOpen() const;

private:
    void onGCGetCostRebateDataRsp(const GCGetCostRebateDataRsp& all);
    void onGCBuyCostRebateAwardRsp(const GCBuyCostRebateAwardRsp& bought);

    std::map<int, CostRebateState> _packs;
    std::int64_t _closeTime = 0;
    bool _hasTold = false; // in this login, that there is something for him
};

} // namespace zk
