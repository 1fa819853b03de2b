#pragma once
#include "core/Processable.h"
#include "protocol/GoldBattle.h"

namespace zk {

struct GoldBattleData : GCCrossPVPGetDataRsp {
    std::int64_t selfBetCount = 0;              // bound gold bet on the player
    std::optional<GoldBattleRival> rivalInfo{}; // whom he fights in this round
};

// The championship, as the server told it last.
class GoldBattleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    GoldBattleData& getBattleData() { return _data; } // one record, which changes in place
    bool isInRound() const;                           // the player has a duel in the present round
    void openBattleModule();
    void checkAndEnterBattleScene(); // back into a duel that he has left

private:
    void onGCCrossPVPGetDataRsp(const GCCrossPVPGetDataRsp& answer) {
        static_cast<GCCrossPVPGetDataRsp&>(_data) = answer;
    }
    void onGCCrossPVPGetGameRsp(const GCCrossPVPGetGameRsp& game);
    void onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify);
    void onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify);

    GoldBattleData _data;
};

} // namespace zk
