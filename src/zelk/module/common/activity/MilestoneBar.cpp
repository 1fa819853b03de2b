/*
 * Draws the way as a background, a bar and a separate node for the notches. show() rebuilds that
 * node and works out the filled length on the same pass, using placeOf() for both, so the fill
 * meets a notch just when its milestone is reached.
 */
#include "module/common/activity/MilestoneBar.h"

#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr float Thickness = 18, CellScale = .85f, CellY = 26, NumberY = -24;

} // namespace

MilestoneBar::MilestoneBar(float length, float firstStretch) : _firstStretch(firstStretch) {
    size(length, Thickness)->anchor(.5f, .5f);
    Point middle{length / 2, Thickness / 2};
    add<Sprite9>("image/orvathshengdian_jindutiao_di.png", Size{length + 6, Thickness + 6})->pos(middle);
    _bar =
        add<ProgressBar>("image/lingchong_jindutiao.png", Size{length, Thickness - 4})->anchor(.5f, .5f)->pos(middle);
    _notches = add<Node>();
}

float MilestoneBar::percent() const { return _bar->percent(); }

// Of 5 notches on a length of 500 the first stands at 100 and the others follow every 100; with a
// first stretch of 60 they stand at 60, 170, 280, 390 and 500. A single one stands at the end,
// whatever the first stretch.
float MilestoneBar::placeOf(std::size_t index, std::size_t count) const {
    float first = _firstStretch > 0 && count > 1 ? _firstStretch : width() / float(count);
    return count > 1 ? first + (width() - first) * float(index) / float(count - 1) : width();
}

MilestoneBar* MilestoneBar::show(const std::vector<Milestone>& milestones, std::int64_t process) {
    float filled = 0, before = 0;
    double reached = 0;
    _notches->removeChildren();
    for (std::size_t i = 0; i < milestones.size(); ++i) {
        const auto& [needs, prize, got, text] = milestones[i];
        float x = placeOf(i, milestones.size());
        // Between two notches the fill grows in proportion to what that stretch takes. For needs
        // of 100 and 500 on a length of 500, a process of 300 gives 250 + 250 * 200 / 400 = 375,
        // or 75 percent. The divisor is above zero, as process lies between reached and needs
        // here.
        if (double(process) >= double(needs)) filled = x;
        else if (double(process) > reached)
            filled = before + (x - before) * float((double(process) - reached) / (double(needs) - reached));
        before = x, reached = double(needs);
        _notches->add<Sprite>("image/orvathshengdian_jindutiao_fenge.png")->pos(x, Thickness / 2);
        _notches->add<Label>(text.empty() ? std::to_string(needs) : text, 16, Palette::COLOR_NEW_12)
            ->pos(x, NumberY + Thickness / 2);
        auto* cell = _notches->add<ItemCell>(prize)->setShowQualityEffect(true)->setColourGray(got)->scale(CellScale);
        cell->anchor(.5f, 0)->pos(x, CellY);
        if (got) _notches->add<Sprite>("word/fuli_yilingqua.png")->pos(x, CellY + ItemCell::WIDTH * CellScale / 2);
    }
    _bar->percent(filled / width() * 100);
    return this;
}

} // namespace zk
