#pragma once
#include "core/Processable.h"
#include "protocol/Siege.h"
#include "state/battle/SiegeCities.h"
#include "tables/Contests.h"
#include "tables/Siege.h"

namespace zk {

// The siege of four cities between servers.
class ServerBattleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    GCGetCrossSiegeDataRsp& getDataCenter(); // how it stands: one record, which changes in place
    static bool isOwnServer(int id);         // false for nobody
    bool hasGradeReward() const;             // of the season, which waits
    bool hasToDo() const;                    // for the red dot of its icon
    const CrossSiegeConfig& getBaseCfg() const;
    std::vector<CrossSiegeGradeConfig*> getGradingCfg() const; // by rising score
    bool maySignUp() const;
    void showLoginTips(); // invites him once a day, while he may sign up

private:
    void onGCGetCrossSiegeDataRsp(const GCGetCrossSiegeDataRsp& answer) { _data = answer, markIcon(); }
    void onGCAskCrossSiegeStatueRsp(const GCAskCrossSiegeStatueRsp& siege) {
        if (siege.isCross) _data.state = siege.state, markIcon();
    }
    void markIcon() const;
    void askForIcon();
    void onGCGetCsGradAwardsRsp(const GCGetCsGradAwardsRsp& answer) { _data.segRewardState[answer.grade] = true; }
    void onGCCrossSiegeApplyRsp(const GCCrossSiegeApplyRsp& answer) { _data.isApply = answer.isApply; }
    void onGCCrossSiegeCityBrushNotify(const GCCrossSiegeCityBrushNotify& change) { _data.cityList = change.cityList; }
    void onGCAskZhuInfoRsp(const GCAskZhuInfoRsp& king) { setBeastRider(king.aniMasterPlayerId); }

    GCGetCrossSiegeDataRsp _data;
};

} // namespace zk
