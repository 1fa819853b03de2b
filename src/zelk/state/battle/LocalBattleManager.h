#pragma once
#include "core/Processable.h"
#include "protocol/Siege.h"
#include "protocol/World.h"
#include "state/battle/SiegeCities.h"
#include "tables/Contests.h"
#include "tables/Siege.h"

namespace zk {

// The siege of four cities between the guilds of this server.
class LocalBattleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    GCGetNewSiegeDataRsp& getDataCenter();    // how it stands: one record, which changes in place
    static bool isOwnGuild(const GangId& id); // false for nobody
    bool hasToDo() const;                     // for the red dot of its icon
    void askForIcon();
    const LocalSiegeConfig& getBaseCfg() const;
    std::vector<SiegeStreakConfig*> getSerialCfg() const;            // steps by rising world level
    const std::vector<std::vector<Reward>>& getSerialAwards() const; // of the highest step that the world has reached

private:
    void onGCGetNewSiegeDataRsp(const GCGetNewSiegeDataRsp& answer) { _data = answer, markIcon(); }
    void onGCAskCrossSiegeStatueRsp(const GCAskCrossSiegeStatueRsp& siege) {
        if (!siege.isCross) _data.state = siege.state, markIcon();
    }
    void markIcon() const;
    void onGCNewSiegeCityBrushNotify(const GCNewSiegeCityBrushNotify& change) {
        if (change.battleId == _data.battleId) _data.cityList = change.cityList;
    }
    void onGCNewSiegeGetSerialAwardsRsp(const GCNewSiegeGetSerialAwardsRsp& answer) {
        _data.gainerName = answer.gainerName;
    }
    void onGCAskNsZhuInfoRsp(const GCAskNsZhuInfoRsp& king) { setBeastRider(king.aniMasterPlayerId); }
    void onEnterScene(const GCEnterSceneRsp&) { setBeastRider({}); }

    GCGetNewSiegeDataRsp _data;
};

} // namespace zk
