/*
 * Holds the single pieces of screen effects, each a still picture or a movie behind the same node.
 * A piece is placed with initEffect, moved with nextStep and hidden with returnSelf, after which
 * initEffect can bring it back. The kinds differ in their picture or movie and in what they add to
 * placing and stepping. makeScreenEffect picks the kind by its number.
 */
#include "module/manager/effects/IScreenEffect.h"

#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/effects/Chance.h"

#include <iterator>

namespace zk {

IScreenEffect::IScreenEffect(std::string_view picture) : _content(new Sprite(picture)) {}

IScreenEffect::IScreenEffect(std::uint32_t movie, bool endless) {
    _player = ZelkUtil::playMovie({.movieName = movie, .loopTime = endless ? -1 : 1, .useBlend = true});
    _content = _player->getContainer();
    // A movie that plays once hides its piece at the end by itself. The step count is not touched
    // by this and goes on with nextStep.
    if (!endless) _player->completeFunc = {this, &IScreenEffect::returnSelf};
}

void IScreenEffect::dispose() {
    if (isDisposed()) return;
    if (_player) _player->dispose();
    _content->remove();
    Disposable::dispose();
}

void IScreenEffect::returnSelf() {
    if (_player) _player->stop();
    _content->visible(false);
}

void IScreenEffect::initEffect(const EffectPlace& place, Point speed) {
    // A piece that is used again has stopped somewhere in its movie, so it is sent back to the
    // first frame; step, spin and speed are likewise set anew.
    if (_player) _player->gotoAndPlay(1);
    _step = 1;
    _spin = place.rotation;
    _speed = speed;
    _content->visible(true)->pos(place.at)->scale(place.scale)->rotation(place.rotation);
}

void IScreenEffect::nextStep(const EffectPlace& place) {
    // Speed and spin are added to the place that is handed in, so that place must not contain them
    // yet. A piece placed at rotation 12 stands at 24 after one step and at 36 after two, if it is
    // given its own place each time.
    _content->pos(place.at + _speed)->scale(place.scale)->rotation(place.rotation + _spin);
    ++_step;
}

namespace {

class FlowerScreenEffect : public IScreenEffect {
public:
    FlowerScreenEffect() : IScreenEffect("image/huaban.png") {}
};

class HeartScreenEffect : public IScreenEffect {
public:
    HeartScreenEffect() : IScreenEffect("image/jishou_shoucangjindu.png") {}
};

class MoneyScreenEffect : public IScreenEffect {
public:
    MoneyScreenEffect() : IScreenEffect("word/tongqian.png") {}
    void nextStep(const EffectPlace& place) override {
        constexpr float Turn = 10;
        // The turn lives in the node alone, as EffectPlace has no field for it.
        getContent()->turn(getContent()->turn() + Turn);
        IScreenEffect::nextStep(place);
    }
};

class FireworksScreenEffect : public IScreenEffect {
public:
    FireworksScreenEffect() : IScreenEffect(0x97100007, false) {}
    void initEffect(const EffectPlace& place, Point speed) override {
        IScreenEffect::initEffect(place, speed);
        // Must follow the base, which sets the scale of the place. This one replaces it with .5 to
        // 1.5.
        getContent()->scale(.5f + chance());
    }
};

class FireScreenEffect : public IScreenEffect {
public:
    FireScreenEffect() : IScreenEffect(0x97100003, true) {}
    void initEffect(const EffectPlace& place, Point speed) override {
        IScreenEffect::initEffect(place, speed);
        getContent()->scale(.5f + .5f * chance());
    }
};

class BombScreenEffect : public IScreenEffect {
public:
    BombScreenEffect() : IScreenEffect(0x97100004, false) {}
};

class ArrowrainScreenEffect : public IScreenEffect {
public:
    ArrowrainScreenEffect() : IScreenEffect(0x97100006, false) {}
};

class ThunderScreenEffect : public IScreenEffect {
public:
    ThunderScreenEffect() : IScreenEffect(0x91120015, false) {}
};

template <class Effect> Ref<IScreenEffect> make() { return new Effect; }

} // namespace

Ref<IScreenEffect> makeScreenEffect(int effectType) {
    constexpr Ref<IScreenEffect> (*Kinds[])() = {
        make<FlowerScreenEffect>, make<FireworksScreenEffect>, make<FireScreenEffect>,    make<HeartScreenEffect>,
        make<BombScreenEffect>,   make<ArrowrainScreenEffect>, make<ThunderScreenEffect>, make<MoneyScreenEffect>};
    // The numbers count from 1 in the order of the list: 1 is the flower, 8 the coin, while 0 and
    // 9 give nothing. A new kind belongs at the end, or the rows' numbers shift.
    return effectType >= 1 && effectType <= int(std::size(Kinds)) ? Kinds[effectType - 1]() : nullptr;
}

} // namespace zk
