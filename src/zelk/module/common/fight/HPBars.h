#pragma once
#include "engine/ProgressBar.h"

#include <map>

namespace zk {

class Label;

// A bar whose losses drain away: the front jumps to the new value, the back holds the old one for a moment and follows.
class UIHPBar : public NodeOf<UIHPBar> {
public:
    UIHPBar(std::string_view front, std::string_view back, Size size = {});
    UIHPBar* setPercent(float percent);
    float getPercentage() const { return _front->percent(); }
    UIHPBar* setBar2Opacity(float to) { return _back->opacity(to), this; }
    UIHPBar* setBar2Percentage(float to) { return _back->percent(to), this; }
    float backPercentage() const { return _back->percent(); }

private:
    void drain(float dt);
    Ref<ProgressBar> _front, _back;
    float _wait = 0;
};

// The life of a boss in several layers, each in its own colour over the one beneath, with the number of those left.
class UIMultiHPBar : public NodeOf<UIMultiHPBar> {
public:
    explicit UIMultiHPBar(Size size = {221, 18});
    UIMultiHPBar* initBar(double maxHp, int hpCount);
    UIMultiHPBar* setHp(double hp);
    int layer() const { return _layer; } // the present one, 0 when there is no life left

private:
    ProgressBar* bar(int layer);
    std::map<int, Ref<ProgressBar>> _bars; // the present one and the one beneath
    Ref<Sprite> _glint;
    Ref<Label> _count;
    double _perLayer = 0;
    int _layer = 0;
};

} // namespace zk
