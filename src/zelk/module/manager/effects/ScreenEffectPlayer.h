#pragma once
#include "module/manager/effects/ScreenEffectFactory.h"

namespace zk {

// Moves all running effects, some thirty times a second whatever the frame rate is.
class ScreenEffectPlayer : public Disposable {
public:
    ScreenEffectPlayer();
    ~ScreenEffectPlayer() override;
    bool start(const ScreenEffectConfig& options); // false for a row that tells no effect
    void stopAll();

private:
    void onUpdate();

    ScreenEffectFactory _factory;
    std::vector<Ref<IScreenEffectContainer>> _running;
};

} // namespace zk
