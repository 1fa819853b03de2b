/*
 * Draws life in two ways. The simple bar moves its front at once and lets a frame handler lower
 * the back after it. The layered bar needs the size of a layer from initBar before setHp can draw
 * anything, and keeps just the present layer and the full one beneath.
 */
#include "module/common/fight/HPBars.h"

#include "engine/Label.h"
#include "module/util/Palette.h"

#include <cmath>

namespace zk {
namespace {

constexpr float HoldTime = .2f;   // before the back follows
constexpr float DrainSpeed = 200; // percent a second
constexpr std::string_view LayerImages[] = {
    "#main2plist/zhujiemian_bosshongtiao.png", "#main2plist/zhujiemian_bosschengtiao.png",
    "#main2plist/zhujiemian_bosshuangtiao.png", "#main2plist/zhujiemian_bosszitiao.png"};

} // namespace

UIHPBar::UIHPBar(std::string_view front, std::string_view back, Size own) {
    _back = add<ProgressBar>(back, own);
    _front = add<ProgressBar>(front, own);
}

UIHPBar* UIHPBar::setPercent(float percent) {
    percent = std::min(percent, 100.f);
    // A gain moves both at once. The front is set last, because these comparisons need its old
    // value.
    if (_front->percent() <= percent) {
        _back->percent(percent);
    } else if (_back->percent() > percent) {
        // From 80 to 50 the back waits 0.2 seconds, then takes about 0.15 to follow; another loss
        // meanwhile does not start the wait again.
        if (_back->percent() <= _front->percent()) _wait = HoldTime; // what drains already goes on
        onFrame({this, &UIHPBar::drain});
    }
    _front->percent(percent);
    return this;
}

void UIHPBar::drain(float dt) {
    _wait -= dt;
    if (_wait > 0) return;
    _back->percent(std::max(_front->percent(), _back->percent() - DrainSpeed * dt));
    if (_back->percent() <= _front->percent()) onFrame({});
}

UIMultiHPBar::UIMultiHPBar(Size own) { size(own); }

UIMultiHPBar* UIMultiHPBar::initBar(double maxHp, int hpCount) {
    // Rounded up, so 1000 in 3 layers makes 334 each and full life still counts as 3. A count of 0
    // leaves setHp without effect.
    _perLayer = hpCount > 0 ? std::ceil(maxHp / hpCount) : 0;
    if (hpCount > 1 && !_count)
        _count = add<Label>("", 18, Palette::COLOR_1)
                     ->outline({59, 59, 59, 255}, 2)
                     ->anchor(1, .5f)
                     ->pos(width() - 8, height() / 2)
                     ->z(10000);
    return this;
}

ProgressBar* UIMultiHPBar::bar(int layer) {
    Ref<ProgressBar>& made = _bars[layer];
    if (!made) made = add<ProgressBar>(LayerImages[(layer - 1) % 4], size())->anchor(0, 0)->z(layer);
    return made.get();
}

UIMultiHPBar* UIMultiHPBar::setHp(double hp) {
    if (_perLayer <= 0) return this;
    _layer = std::max(0, int(std::ceil(hp / _perLayer)));
    // Goes through a copy, since erasing from the map itself would break the loop.
    for (auto& [layer, old] : std::map(_bars))
        if (layer > _layer || layer < _layer - 1) old->remove(), _bars.erase(layer);
    if (_count) _count->visible(_layer > 0)->text("X" + std::to_string(_layer));
    if (!_glint) _glint = add<Sprite>("#main2plist/zhujiemian_guangbiao.png")->z(9999);
    _glint->visible(_layer > 0);
    if (_layer == 0) return this;

    double rest = std::fmod(hp, _perLayer);
    // No rest means a full layer, not an empty one: 668 of 334 each is layer 2 at 100.
    float percent = rest == 0 ? 100 : float(rest * 100 / _perLayer);
    if (_layer > 1) bar(_layer - 1)->percent(100);
    bar(_layer)->percent(percent);
    _glint->pos(width() * percent / 100, height() / 2)->visible(percent < 100);
    return this;
}

} // namespace zk
