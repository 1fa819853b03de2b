#pragma once
#include "core/Processable.h"
#include "protocol/GoldBattle.h"

namespace zk {

// The championship, as the server told it last.
class GoldBattleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    GCCrossPVPGetDataRsp& getBattleData() { return _data; } // one record, which changes in place
    bool isInRound() const;                                 // the player has a duel in the present round
    void openBattleModule();
    void checkAndEnterBattleScene(); // back into a duel that he has left

private:
    void onGCCrossPVPGetDataRsp(const GCCrossPVPGetDataRsp& answer) { _data = answer; }
    void onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify);
    void onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify) { _data.lifeCount = notify.lifeCount; }

    GCCrossPVPGetDataRsp _data;
};

} // namespace zk
