#pragma once
#include "core/Processable.h"
#include "protocol/PeakBattle.h"

namespace zk {

struct PeakBattleConfig;

// The peak battle of three against three.
class PeakBattleManager : public BaseManager {
public:
    struct Data {
        std::int64_t selfResCount = 0; // resources that the player still holds
    };

    void registerAll(bool isRegister) override;
    void clear() override { _data = {}, _nextEnterTime = 0; }

    const Data& getBattleData() const { return _data; }
    const PeakBattleConfig& getBattleCfg() const;
    std::int64_t getNextEnterTime() const; // when he may go into one again, 0 for at once
    void updateNextEnterTime();            // he has left one

private:
    void onGCCross3v3PlayerResDataRsp(const GCCross3v3PlayerResDataRsp& resources);

    Data _data;
    std::int64_t _nextEnterTime = 0;
};

} // namespace zk
