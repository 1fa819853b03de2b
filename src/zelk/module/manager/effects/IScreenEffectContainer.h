#pragma once
#include "module/manager/effects/ScreenEffectFactory.h"

namespace zk {

// One running effect: it lets its pieces go in waves, and moves them until they have left the screen.
class IScreenEffectContainer : public Disposable {
public:
    IScreenEffectContainer(const ScreenEffectConfig& options, const StartArea& area, ScreenEffectFactory& factory);
    void dispose() override;

    void setStartTime(std::int64_t now) { _startTime = _lastWaveTime = now; }
    std::int64_t getStartTime() const { return _startTime; } // milliseconds
    int getPlayTime() const { return _options.playTime; }    // of new waves
    int getCleanTime() const { return _options.cleanTime; }  // after which it ends whatever is still there
    bool onUpdate(std::int64_t now);                         // so does this: true when nothing is on the screen
    void createNextEffects();                                // a wave

protected:
    virtual void initEffect(IScreenEffect& effect) = 0; // places a new piece
    virtual bool judgeMoveOut(IScreenEffect& effect) = 0;
    virtual EffectPlace getNewPos(const IScreenEffect& effect) { return effect.place(); } // to which its speed is added

    const StartArea _area;
    Node* layer() const { return _layer.get(); }

private:
    bool nextStep();

    const ScreenEffectConfig _options;
    ScreenEffectFactory& _factory;
    Ref<Node> _layer;
    std::int64_t _startTime = 0, _lastWaveTime = 0;
    std::vector<Ref<IScreenEffect>> _effects;
};

// By the number that a row tells as its containerType; nothing for an unknown one.
Ref<IScreenEffectContainer> makeEffectContainer(const ScreenEffectConfig& options, const StartArea& area,
                                                ScreenEffectFactory& factory);

} // namespace zk
