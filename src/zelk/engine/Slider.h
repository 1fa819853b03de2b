#pragma once
#include "engine/Sprite.h"

namespace zk {

// A track with a thumb that the finger moves, from 0 at its left end to a maximum. It tells each change while it is
// dragged and, apart from that, the release.
class Slider : public NodeOf<Slider> {
public:
    explicit Slider(float width, float maximum = 100, std::string_view track = "#common2plist/tongyong_jindutiaodi.png",
                    std::string_view thumb = "#common2plist/cm_but_huakuai.png");

    Slider* maximum(float to);
    float maximum() const { return _maximum; }
    Slider* set(float value); // fractions too; tells nobody
    float get() const { return _value; }
    float thumbWidth() const { return _thumb->width(); }
    Slider* onChange(Callback<void(float value)> handler);
    Slider* onRelease(Callback<void(float value)> handler);

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool isHit(Point screen) const override; // the thumb reaches over the track

protected:
    void resized() override { place(); }

private:
    void place();

    Ref<Sprite9> _track, _fill;
    Ref<Sprite> _thumb;
    float _maximum, _value = 0;
    Callback<void(float)> _onChange, _onRelease;
};

// On or off, with a knob that slides across. It tells each change, by a tap or by the program.
class Switch : public NodeOf<Switch> {
public:
    explicit Switch(bool on = false);
    Switch* set(bool on);
    bool get() const { return _on; }
    Switch* onChange(Callback<void(bool on)> handler);

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;

private:
    void show(float time);

    Ref<Sprite9> _track;
    Ref<Sprite> _knob;
    Callback<void(bool)> _onChange;
    bool _on;
};

} // namespace zk
