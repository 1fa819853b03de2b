/*
 * Keeps the running effects and drives them with a single timer. start adds an effect and lets its
 * first wave go at once; onUpdate moves the effects and drops those that have ended, and with the
 * last one stopAll also empties the factory and removes the timer.
 */
#include "module/manager/effects/ScreenEffectPlayer.h"

#include "module/manager/effects/IScreenEffectContainer.h"

namespace zk {
namespace {

constexpr std::string_view Timer = "ScreenEffectPlayer.onUpdate";
constexpr double Step = .035;

std::int64_t now() { return std::int64_t(the<Clock>().running() * 1000); } // the server's time may jump

} // namespace

ScreenEffectPlayer::ScreenEffectPlayer() = default;
ScreenEffectPlayer::~ScreenEffectPlayer() = default;

bool ScreenEffectPlayer::start(const ScreenEffectConfig& options) {
    Ref<IScreenEffectContainer> effect = _factory.createEffectContainer(options);
    if (!effect) return false;
    _running.push_back(effect);
    effect->setStartTime(now());
    effect->createNextEffects();
    the<SchedulerCaller>().addCaller(Timer, {this, &ScreenEffectPlayer::onUpdate}, 0, Step);
    return true;
}

void ScreenEffectPlayer::onUpdate() {
    std::int64_t time = now();
    std::erase_if(_running, [time](const Ref<IScreenEffectContainer>& effect) {
        std::int64_t age = time - effect->getStartTime();
        // With a playTime of 3000, an empty screen at age 1000 is a pause between waves, at 3000
        // the end. At cleanTime it ends unmoved, whatever is still there.
        bool ended = age >= effect->getCleanTime() || (effect->onUpdate(time) && age >= effect->getPlayTime());
        if (ended) effect->dispose();
        return ended;
    });
    if (_running.empty()) stopAll();
}

void ScreenEffectPlayer::stopAll() {
    for (const auto& effect : _running) effect->dispose();
    _running.clear();
    _factory.disposeAllEffects();
    the<SchedulerCaller>().removeCaller(Timer);
}

} // namespace zk
