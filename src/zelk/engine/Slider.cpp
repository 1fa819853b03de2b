/*
 * Two controls that turn touches into a value. A slider's touch goes through set(), which clamps
 * the value and moves the parts by place(), and touch() itself calls the handlers. A switch's tap
 * also goes through set(), but there set() calls the handler, so a change by the program is told
 * as well.
 */
#include "engine/Slider.h"

#include "engine/Action.h"
#include "engine/Button.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float TrackHeight = 14, FingerReach = 12;
constexpr Size SwitchSize{72, 34};
constexpr float KnobAside = 18, SwitchTime = .12f;

} // namespace

Slider::Slider(float width, float maximum, std::string_view track, std::string_view thumb) : _maximum(maximum) {
    anchor(.5f, .5f);
    _track = add<Sprite9>(track)->anchor(0, .5f);
    _fill = add<Sprite9>("#common2plist/tongyong_jindutiao.png")->anchor(0, .5f);
    _thumb = add<Sprite>(thumb);
    keepDrags(true);
    // The size comes last because place() needs the thumb and the two bars.
    size({width, TrackHeight});
}

Slider* Slider::onChange(Callback<void(float)> handler) { return _onChange = std::move(handler), this; }
Slider* Slider::onRelease(Callback<void(float)> handler) { return _onRelease = std::move(handler), this; }
// Setting the value again clamps it to the new maximum: 80 becomes 50 when the maximum falls to
// 50. No handler hears of it.
Slider* Slider::maximum(float to) { return _maximum = to, set(_value); }
Slider* Slider::set(float value) {
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // doesn't allow.
    _value = std::clamp(value, 0.f, std::max(0.f, _maximum));
    place();
    return this;
}

void Slider::place() {
    if (!_thumb) return;
    // The thumb's middle stays half a thumb away from both ends. With width 200, thumb 40 and
    // value 25 of 100 it is at 20 + 0.25 * 160 = 60; touch() reckons the same way back.
    float half = thumbWidth() / 2, at = half + (_maximum > 0 ? _value / _maximum : 0) * (width() - 2 * half);
    _track->size(size())->pos(0, height() / 2);
    _fill->size({at, height()})->pos(0, height() / 2);
    _thumb->pos(at, height() / 2);
}

bool Slider::isHit(Point screen) const {
    Point own = fromScreen(screen);
    return own.x >= -FingerReach && own.x <= width() + FingerReach &&
           std::abs(own.y - height() / 2) <= std::max(height(), _thumb->height()) / 2 + FingerReach;
}

bool Slider::touch(const TouchEvent& event) {
    // A handler may drop the last other reference to this slider, and _onRelease is still read
    // after _onChange has run.
    Ref<Slider> held = this;
    float before = _value, half = thumbWidth() / 2;
    set((fromScreen(event.at).x - half) / std::max(1.f, width() - 2 * half) * _maximum);
    if (_value != before && _onChange) _onChange(_value);
    if (event.phase >= TouchEvent::Ended && _onRelease) _onRelease(_value);
    return true;
}

Switch::Switch(bool on) : _on(on) {
    anchor(.5f, .5f);
    size(SwitchSize);
    _track = add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", SwitchSize)
                 ->pos(SwitchSize.width / 2, SwitchSize.height / 2);
    _knob = add<Sprite>("#common2plist/cm_but_huakuai.png");
    show(0);
}

Switch* Switch::onChange(Callback<void(bool)> handler) { return _onChange = std::move(handler), this; }

void Switch::show(float time) {
    // The knob's middle is at 36 + 18 = 54 when on and at 18 when off.
    Point to{SwitchSize.width / 2 + (_on ? KnobAside : -KnobAside), SwitchSize.height / 2};
    _track->picture(_on ? "#common2plist/tongyong_jindutiao.png" : "#common2plist/tongyong_jindutiaodi.png");
    // A slide still under way would go on moving the knob to the old side.
    _knob->stopActions();
    if (time > 0) _knob->run(moveTo(time, to)->ease("out"));
    else _knob->pos(to);
}

Switch* Switch::set(bool on) {
    // An unchanged state tells nobody, so a handler may set the same state again without calling
    // itself forever.
    if (_on == on) return this;
    Ref<Switch> held = this;
    _on = on;
    show(isRunning() ? SwitchTime : 0);
    if (_onChange) _onChange(on);
    return this;
}

bool Switch::touch(const TouchEvent& event) {
    if (event.isTap() && !event.scrolling && isHit(event.at)) {
        Button::tapSound();
        set(!_on);
    }
    return true;
}

} // namespace zk
