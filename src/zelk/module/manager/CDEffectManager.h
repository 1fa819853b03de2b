#pragma once
#include "core/Processable.h"
#include "engine/ProgressTimer.h"
#include "module/manager/CDManager.h"

namespace zk {

// Draws the sweeps on the cells and tells them the time left, for as long as any runs.
class CDEffectManager : public Disposable {
public:
    void dispose() override;
    void startCD(double startTime, double cd, CooldownCell* cell);
    void stopCD(CooldownCell* cell, bool force = false); // force also removes a sweep that the cell keeps
    int running() const;

private:
    struct Sweep {
        Ref<ProgressTimer> effect;
        double startTime = 0, cd = 0;
        bool isKept = false, isOver = false;
    };
    void addEffect(CooldownCell* cell, Sweep& sweep);
    static void setCurrentCD(CooldownCell* cell, const Sweep& sweep, double now);
    void startTimer(bool start);
    void onTiming();

    std::map<CooldownCell*, Sweep> _sweeps;
    bool _isStart = false;
};

} // namespace zk
