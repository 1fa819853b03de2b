#pragma once
#include "core/Processable.h"
#include "protocol/Preferential.h"
#include "tables/Offers.h"

namespace zk {

// The lucky wheel: draws, points and what was won.
class TurnplateManager : public BaseManager {
public:
    static constexpr int Slots = 10;

    void registerAll(bool isRegister) override;
    void clear() override;

    void setSelectActId(int activityId) { _activityId = activityId; } // the activity on show

    void onCGTurnPlateDataReq() { request(CGTurnPlateDataReq{_activityId}); }
    void onCGPlayTurnPlateReq(int count) { request(CGPlayTurnPlateReq{_activityId, count}); }
    void onCGTurnPlateExchangeReq(int key) { request(CGTurnPlateExchangeReq{_activityId, key}); }
    void onCGTurnPlateLogReq() { request(CGTurnPlateLogReq{_activityId}); } // and shows it
    void setSaveToRes() { _log = {}; } // the wins on show are told: the next look at them asks anew

    int getFreeTimes() const { return _wheel.freeTimes; }       // free draws left
    int getNextFreeTime() const { return _wheel.nextFreeTime; } // minutes online until the next one, 0 without one
    int getScore() const { return _wheel.score; }
    std::int64_t getPrizePool() const { return _wheel.prizePool; }

    const TurnplateConfig* getItemIdBuyKey(int slot) const;          // nothing for an unknown one
    const TurnplateExchangeConfig* getExchangeCfgKey(int key) const; // from 1
    std::vector<int> getShopItemList() const;                        // keys of all exchanges
    int getExchangeMapByKey(int key) const;                          // how often it was made
    const std::vector<TurnPlateWin>& getAllItemSaveList() const { return _log.allList; }
    const std::vector<TurnPlateOwnWin>& getSelfItemSaveList() const { return _log.selfList; }

private:
    void onGCTurnPlateDataRsp(const GCTurnPlateDataRsp& told) { _wheel = told; }
    void onGCPlayTurnPlateRsp(const GCPlayTurnPlateRsp& drawn);
    void onGCTurnPlateExchangeRsp(const GCTurnPlateExchangeRsp& made);
    void onGCTurnPlateLogRsp(const GCTurnPlateLogRsp& log);

    int _activityId = 0;
    GCTurnPlateDataRsp _wheel;
    GCTurnPlateLogRsp _log;
};

} // namespace zk
