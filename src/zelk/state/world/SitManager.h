#pragma once
#include "core/Processable.h"
#include "protocol/Hangup.h"

#include <span>

namespace zk {

// Sitting in meditation, which gathers experience that the player collects.
class SitManager : public BaseManager {
public:
    // Each has a text under "sit_tip_start_" and its number.
    enum Start { Begins = 1, Sits, Fights, WrongScene, Walks, Escorts, Changed, Dead, LevelTooLow, Otherwise };

    void registerAll(bool isRegister) override;
    void clear() override;

    bool isSitting() const { return _sitting; }
    Start startSit(); // whether he sits down, or why he doesn't

    int getSitTime() const { return _minutes; }
    int getSitTimeMax() const { return SitMinutes; }
    std::int64_t getSitExp() const { return _exp; } // gathered and not collected yet, at multiple 1
    std::span<const SitOption> getExpRatioList() const { return SitOptions; }
    int getCurExpRatio() const; // that his VIP level gives him for nothing
    int getCost() const { return SitGold; }

private:
    void onGCStartSitRsp(const GCStartSitRsp& state) { take(true, state.sitTime, state.sitExp); }
    void onGCStopSitRsp(const GCStopSitRsp& state) { take(false, state.sitTime, state.sitExp); }
    void take(bool sits, int minutes, std::int64_t exp);
    void onWorld(); // he may have begun to walk

    bool _sitting = false;
    int _minutes = 0;
    std::int64_t _exp = 0;
};

} // namespace zk
