/*
 * Draws a slanted fill bar and puts a glint where its fill ends, both placed by one percentage
 * that is rounded up.
 */
#include "module/modules/MainModule/ui/GlintBar.h"

#include "engine/Clip.h"

#include <algorithm>
#include <cmath>

namespace zk {

constexpr float Slant = 28;

int beganPercent(std::int64_t value, std::int64_t most) {
    if (most <= 0) return value > 0 ? 100 : 0;
    // Rounding up keeps a trace of life visible: 1 of 1000 gives 0.1 and shows as 1, while 995 of
    // 1000 gives 100, which hides the glint.
    return std::clamp(int(std::ceil(std::clamp(double(value) * 100 / double(most), 0., 100.))), 0, 100);
}

GlintBar::GlintBar(std::string_view picture, std::string_view glint) {
    _bar = new ProgressBar(picture);
    size(_bar->size())->skewX(Slant);
    addChild(_bar->anchor(0, 0));
    _glint = add<ClipNode>(size())->add<Sprite>(glint);
}

GlintBar* GlintBar::show(std::int64_t value, std::int64_t most) {
    int percent = beganPercent(value, most);
    _bar->percent(float(percent));
    _glint->pos(width() * float(percent) / 100, height() / 2)->visible(percent > 0 && percent < 100);
    return this;
}

} // namespace zk
