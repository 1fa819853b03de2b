/*
 * Runs one screen effect: it makes pieces in waves, moves them a step with each update and gives
 * them back to the factory when they are done. onUpdate first adds a wave if one is due, then lets
 * nextStep judge and move each piece. The containers below fill in three questions: where a piece
 * starts, when it is out and where it goes next. makeEffectContainer chooses among them by the
 * row's containerType.
 */
#include "module/manager/effects/IScreenEffectContainer.h"

#include "engine/Scene.h"
#include "module/LayerManager.h"
#include "module/manager/effects/Chance.h"

#include <algorithm>
#include <iterator>

namespace zk {

IScreenEffectContainer::IScreenEffectContainer(const ScreenEffectConfig& options, const StartArea& area,
                                               ScreenEffectFactory& factory)
    : _area(area), _options(options), _factory(factory), _layer(the<LayerManager>().getLayer(options.layer)) {}

void IScreenEffectContainer::dispose() {
    // Pieces still in use are disposed of here and do not go back to the factory.
    for (const auto& effect : _effects) effect->dispose();
    _effects.clear();
    Disposable::dispose();
}

bool IScreenEffectContainer::onUpdate(std::int64_t now) {
    // playTime ends only the making of waves; pieces that are out finish their way. With a start
    // at 1000, a playTime of 3000 and a waveTime of 500, a last wave at 3600 is not followed by
    // one at 4100. The wait counts from the last wave made, so a late frame also delays those
    // after it.
    if (now < _startTime + _options.playTime && _lastWaveTime + _options.waveTime <= now) {
        createNextEffects();
        _lastWaveTime = now;
    }
    return nextStep();
}

void IScreenEffectContainer::createNextEffects() {
    for (int i = 0; i < _options.numPerWave; ++i) {
        Ref<IScreenEffect> effect = _factory.createEffect(_options.effectType);
        if (!effect) return;
        _effects.push_back(effect);
        // returnSelf only hides a piece, so one that is used again may still hang in its layer and
        // must not be added twice.
        if (!effect->getContent()->parent()) _layer->addChild(effect->getContent(), _options.zorder);
        initEffect(*effect);
    }
}

bool IScreenEffectContainer::nextStep() {
    // The predicate does the work as well, which is sound because it is asked just once for each
    // piece. It judges before it moves, so a piece is drawn at its last place for a frame before
    // it is taken out.
    std::erase_if(_effects, [this](const Ref<IScreenEffect>& effect) {
        if (judgeMoveOut(*effect)) {
            _factory.returnEffect(effect);
            return true;
        }
        effect->nextStep(getNewPos(*effect));
        return false;
    });
    // True once no piece is left in use.
    return _effects.empty();
}

namespace {

constexpr float Beyond = 10; // an edge of the screen

// Straight down, faster and faster.
class FreefallEffectContainer : public IScreenEffectContainer {
public:
    FreefallEffectContainer(const ScreenEffectConfig& options, const StartArea& area, ScreenEffectFactory& factory)
        : IScreenEffectContainer(options, area, factory) {
        // Lists the drop of each step: about 15 for the first, 23.82 for the hundredth. It ends
        // once a single step would cross the whole area, and the do loop leaves at least one entry
        // even for an area without height.
        do {
            float time = .03f * float(_fall.size() + 1);
            _fall.push_back(15 + .98f * time * time);
        } while (_fall.back() < area.size.height + Beyond);
    }

protected:
    void initEffect(IScreenEffect& effect) override {
        effect.initEffect(
            {{_area.at.x + _area.size.width * chance(), _area.at.y + 300 * chance()}, .5f + .5f * chance()}, {});
    }
    bool judgeMoveOut(IScreenEffect& effect) override {
        // The area hangs down from its corner: with y 640 and height 640 a piece is out below -10.
        return effect.place().at.y < _area.at.y - _area.size.height - Beyond;
    }
    EffectPlace getNewPos(const IScreenEffect& effect) override {
        EffectPlace place = effect.place();
        // Steps count from 1, so the first takes entry 0. A piece that outlasts the list keeps
        // falling by the last entry.
        place.at.y -= _fall[std::min(std::size_t(effect.getStep()), _fall.size()) - 1];
        return place;
    }

private:
    std::vector<float> _fall; // a step
};

// What floats drifts aside, and back from the edges of the screen.
class DriftingContainer : public IScreenEffectContainer {
public:
    using IScreenEffectContainer::IScreenEffectContainer;

protected:
    static Point drift(float rise) {
        float way = chance();
        // Five bands of about equal chance: .9 gives 2, .65 gives 1, .5 gives 0, and .2 itself
        // falls to -2.
        return {way > .8f ? 2.f : way > .6f ? 1.f : way > .4f ? 0.f : way > .2f ? -1.f : -2.f, rise};
    }
    static bool turnBack(IScreenEffect& effect) {
        float x = effect.place().at.x;
        Point speed = effect.getSpeed();
        if (x < 0 || x > the<Scene>().size().width) effect.setSpeed({-speed.x, speed.y});
        // Always false, so that it can stand behind the || of judgeMoveOut: a piece that is not
        // out yet gets its turn and stays. One at x 1 with speed -2 goes to -1, is turned here and
        // is back at 1 a step later.
        return false;
    }
};

class FallingEffectContainer : public DriftingContainer {
public:
    using DriftingContainer::DriftingContainer;

protected:
    void initEffect(IScreenEffect& effect) override {
        Point at{_area.at.x + _area.size.width * chance(), _area.at.y + 150 * chance()};
        effect.initEffect({at, .2f + .8f * chance(), 15 * chance()}, drift(-5));
    }
    bool judgeMoveOut(IScreenEffect& effect) override {
        return effect.place().at.y < _area.at.y - _area.size.height - Beyond || turnBack(effect);
    }
};

class RiseEffectContainer : public DriftingContainer {
public:
    using DriftingContainer::DriftingContainer;

protected:
    void initEffect(IScreenEffect& effect) override {
        effect.initEffect({{_area.at.x + _area.size.width * chance(), _area.at.y}, .8f + .2f * chance(), 10 * chance()},
                          drift(3));
    }
    bool judgeMoveOut(IScreenEffect& effect) override {
        // Here the area stands on its corner and reaches upwards. At 3 a step, a piece in an area
        // 640 high is out after 217 steps, at 651.
        return effect.place().at.y > _area.at.y + _area.size.height + Beyond || turnBack(effect);
    }
    EffectPlace getNewPos(const IScreenEffect& effect) override {
        return {effect.place().at, 1, effect.place().rotation};
    }
};

// Here and there in the area, for as many steps as it tells.
class RandomEffectContainer : public IScreenEffectContainer {
public:
    using IScreenEffectContainer::IScreenEffectContainer;

protected:
    void initEffect(IScreenEffect& effect) override {
        // The corner is a point of the screen and is converted for the layer; width and height are
        // added to it as they are.
        Point corner = layer()->fromScreen(_area.at);
        effect.initEffect({{corner.x + _area.size.width * chance(), corner.y + _area.size.height * chance()}}, {});
    }
    // The count starts at 1 and is judged before the move, so a step of 30 gives exactly 30 moves.
    // With 0 the piece goes back in the very update that made it.
    bool judgeMoveOut(IScreenEffect& effect) override { return effect.getStep() > _area.step; }
};

// At one point.
class FixEffectContainer : public IScreenEffectContainer {
public:
    using IScreenEffectContainer::IScreenEffectContainer;

protected:
    void initEffect(IScreenEffect& effect) override { effect.initEffect({_area.at}, {}); }
    bool judgeMoveOut(IScreenEffect& effect) override { return effect.getStep() > _area.step; }
    EffectPlace getNewPos(const IScreenEffect& effect) override {
        return {effect.place().at, 1, effect.place().rotation};
    }
};

template <class Container> Ref<IScreenEffectContainer> make(const ScreenEffectConfig& options, const StartArea& area,
                                                            ScreenEffectFactory& factory) {
    return new Container(options, area, factory);
}

} // namespace

Ref<IScreenEffectContainer> makeEffectContainer(const ScreenEffectConfig& options, const StartArea& area,
                                                ScreenEffectFactory& factory) {
    // The makers share one signature, so the type of one serves for all. Their order is the row's
    // containerType, from 1 for free fall to 5 for the fixed point; other numbers give nothing.
    constexpr decltype(&make<FixEffectContainer>) Rules[] = {make<FreefallEffectContainer>,
                                                             make<FallingEffectContainer>, make<RiseEffectContainer>,
                                                             make<RandomEffectContainer>, make<FixEffectContainer>};
    int type = options.containerType;
    return type >= 1 && type <= int(std::size(Rules)) ? Rules[type - 1](options, area, factory) : nullptr;
}

} // namespace zk
