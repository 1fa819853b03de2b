/*
 * Runs one sweep for a cell from startCD() until its time is over or stopCD() ends it. One timer
 * serves all cells and is on only while a sweep runs; its ticks turn the effects and tell the
 * cells the milliseconds left. Cells are held as bare pointers, so a cell has to be stopped with
 * force before it is destroyed.
 */
#include "module/manager/CDEffectManager.h"

#include "engine/ProgressTimer.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr std::string_view SweepTimer = "CDEffectManager.onTiming";
constexpr double Tick = .02;
constexpr float ImageSide = 89; // that the sweeps are drawn for

double now() { return the<Clock>().now() * 1000; }

} // namespace

void CDEffectManager::dispose() {
    startTimer(false);
    while (!_sweeps.empty()) stopCD(_sweeps.begin()->first, true);
    Disposable::dispose();
}

int CDEffectManager::running() const {
    return int(std::count_if(_sweeps.begin(), _sweeps.end(), [](const auto& entry) { return !entry.second.isOver; }));
}

void CDEffectManager::startCD(double startTime, double cd, CooldownCell* cell) {
    Sweep& sweep = _sweeps[cell];
    sweep.startTime = startTime;
    sweep.cd = cd;
    // A second start on the same cell reuses the effect that is there, be it still running or kept
    // hidden.
    if (!sweep.effect) addEffect(cell, sweep);
    sweep.effect->visible(true);
    sweep.isOver = false;
    setCurrentCD(cell, sweep, now());
    startTimer(true);
}

void CDEffectManager::addEffect(CooldownCell* cell, Sweep& sweep) {
    sweep.effect = new ProgressTimer(cell->getCDEffectStr(), ProgressTimer::Radial);
    sweep.effect->reverse(true)->percent(100);
    sweep.isKept = cell->addCDEffect(sweep.effect.get(), sweep.cd);
    Size size = cell->getCDEffectSize();
    sweep.effect->scale(size.width / ImageSide, size.height / ImageSide);
}

void CDEffectManager::setCurrentCD(CooldownCell* cell, const Sweep& sweep, double time) {
    double left = sweep.cd - (time - sweep.startTime);
    // A length of 0 must not reach the division below.
    if (left < 0 || sweep.cd <= 0) return;
    // With 2500 of 10000 left the sweep stands at 25 percent.
    sweep.effect->percent(float(std::floor(left * 100 / sweep.cd)));
    cell->updateCD(left);
}

void CDEffectManager::startTimer(bool start) {
    if (_isStart == start) return;
    _isStart = start;
    if (start) the<SchedulerCaller>().addCaller(SweepTimer, {this, &CDEffectManager::onTiming}, 0, Tick);
    else the<SchedulerCaller>().removeCaller(SweepTimer);
}

void CDEffectManager::onTiming() {
    double time = now();
    // stopCD() may erase from _sweeps, which would break the loop over it, so finished cells are
    // gathered first.
    std::vector<CooldownCell*> over;
    for (auto& [cell, sweep] : _sweeps) {
        if (sweep.isOver) continue;
        if (time - sweep.startTime > sweep.cd) over.push_back(cell);
        else setCurrentCD(cell, sweep, time);
    }
    for (CooldownCell* cell : over) stopCD(cell);
}

void CDEffectManager::stopCD(CooldownCell* cell, bool force) {
    auto found = _sweeps.find(cell);
    if (found == _sweeps.end()) return;
    if (!force && found->second.isKept) {
        // The entry stays in the map, hidden and marked as over, so running() no longer counts it
        // and the timer can stop.
        found->second.effect->visible(false);
        found->second.isOver = true;
        cell->updateCD(0);
    } else {
        found->second.effect->remove();
        _sweeps.erase(found);
        cell->removeCDEffect();
    }
    if (running() == 0) startTimer(false);
}

} // namespace zk
