#include "module/modules/SpringModule/SpringProcessor.h"

#include "base/Format.h"
#include "core/Language.h"

namespace zk {

namespace {
constexpr std::string_view Timer = "spring_contest_second";
}

void SpringProcessor::registerAll(bool isRegister) { registerCmd(&SpringProcessor::onState, isRegister); }

void SpringProcessor::onUnload() { the<SchedulerCaller>().removeCaller(Timer); }

void SpringProcessor::dispose() {
    if (!isDisposed()) onUnload();
    Processable::dispose();
}

void SpringProcessor::onState(const GCSpringDataRsp& state) {
    _state = state, _left = state.leftTime;
    _owner->updateStateStr(state.isSwimming ? format("第%d轮比赛中", state.round)
                                            : L("sprint_diJiLunZhenbei", state.round));
    _owner->updateLeftTime(state.leftTime);
    _owner->updateSelfLeftTimes(state.guessCount);
    if (!state.rankMap.empty()) _owner->updateRankData(state.rankMap);
    the<SchedulerCaller>().addCaller(Timer, {this, &SpringProcessor::onSecond}, 0, 1);
}

void SpringProcessor::onSecond() {
    if (_state.leftTime > 0) _owner->updateLeftTime(_state.leftTime = --_left);
}

} // namespace zk
