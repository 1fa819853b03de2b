/*
 * Drives a progress bar and reports each value it takes. Every change passes through set, which
 * moves the bar and the glow and then calls progressFunc. A direct showProgress sets the value at
 * once, while a sliding one starts a frame timer that steps towards the target. That timer also
 * counts down the delay given to endLoading and then jumps to End.
 */
#include "module/common/window/LoadingUI.h"

#include "engine/ProgressBar.h"
#include "module/common/ZelkUtil.h"

namespace zk {

constexpr std::uint32_t GlowMovie = 0x94300003;

void LoadingUI::startLoading(Node* parent, Callback<void(float)> progressFunc, float progressStep, const Look& look) {
    _progressFunc = std::move(progressFunc);
    _step = progressStep;
    if (!_container) build(parent, look);
    // Goes past showProgress, which would drop a 0 when the bar already stands at 0, so that the
    // start is reported too.
    _target = 0;
    set(0);
}

void LoadingUI::build(Node* parent, const Look& look) {
    _container = parent->add<Node>()->pos(look.at);
    if (!look.background.empty()) _container->add<Sprite9>(look.background, look.backgroundSize);
    _bar = _container->add<ProgressBar>(look.bar, look.barSize);
    if (look.effect)
        _glow =
            ZelkUtil::playMovie({.movieName = GlowMovie, .parent = _container.get(), .loopTime = -1, .useBlend = true});
}

void LoadingUI::dispose() {
    if (isDisposed()) return;
    the<SchedulerCaller>().removeCaller(timer());
    if (_glow) _glow->dispose();
    if (_container) _container->remove();
    _bar = nullptr;
    Disposable::dispose();
}

void LoadingUI::set(float percent) {
    _percent = percent;
    if (_bar) {
        _bar->percent(percent);
        if (_glow) _glow->getContainer()->pos(_bar->end().x - _bar->width() / 2, 0);
    }
    Ref<LoadingUI> held = this; // it may be disposed by whoever hears of it
    _progressFunc(percent);
}

void LoadingUI::showProgress(float percent, bool slides) {
    if (percent == _percent) return;
    _target = percent;
    if (!slides) return set(percent);
    if (!the<SchedulerCaller>().hasCaller(timer()))
        the<SchedulerCaller>().addCaller(timer(), {this, &LoadingUI::onFrame}, 0, 0);
}

void LoadingUI::endLoading(int delay) {
    _isEnding = true;
    _endDelay = delay;
}

void LoadingUI::onFrame() {
    // A delay of 1 ends on the next frame and 3 on the third; until then the bar goes on sliding.
    if (_isEnding && --_endDelay <= 0) {
        // Comes before set, because the callback there may dispose this object.
        the<SchedulerCaller>().removeCaller(timer());
        return set(End);
    }
    // The step can't overshoot: from 95 with step 10 and target 100 it gives 100. A target below
    // the current value is reached in a single frame.
    if (_percent != _target) set(std::min(_target, _percent + _step));
}

} // namespace zk
