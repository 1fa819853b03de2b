/*
 * Gives the home side panels their shared layout and a repeating timer. doLoad starts the timer
 * under the name that timer() returns, and unloading or disposing stops it by the same name, so a
 * subclass must return a constant one.
 */
#include "module/modules/HomelandModule/common/infoPanel/HomeSidePage.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

void HomeSidePage::doLoad(const Data& loadData) {
    FightPage::doLoad(loadData);
    the<SchedulerCaller>().addCaller(timer(), {this, [this] { onSecond(); }}, 0, 1);
}
void HomeSidePage::onUnload() {
    the<SchedulerCaller>().removeCaller(timer());
    FightPage::onUnload();
}
void HomeSidePage::dispose() {
    // Covers a page disposed of without being unloaded. The check stops a repeated dispose from
    // removing a timer that a newer page has started under the same name.
    if (!isDisposed()) the<SchedulerCaller>().removeCaller(timer());
    FightPage::dispose();
}

void HomeSidePage::addLines(const std::vector<std::string_view>& captions, float step) {
    constexpr float First = -20, Second = -50;
    addGround(Board.height);
    _root->add<Sprite9>("image/shijieboss_heitiao.png", Size{250, 36})->anchor(0, 1)->pos(5, -2);
    for (std::size_t i = 0; i < captions.size(); ++i) {
        // With a step of 25 the lines lie at -20, -50, -75, -100 and so on.
        float y = i ? Second - step * float(i - 1) : First;
        auto* label = _root->add<Label>(captions[i], 18, COLOR_Q_9)->outline(FightLook::Edge)->anchor(0, .5f);
        _captions.push_back(label->pos(FightLook::Side, y));
        _values.push_back(FightLook::line(_root.get(), "", {0, y}, 18));
        // Needs both entries pushed, since it looks them up by index.
        placeValue(int(i));
    }
}

// A caption at x 10 and 80 wide puts its value at 95. Call it again whenever a caption's text
// changes.
void HomeSidePage::placeValue(int line) {
    const Label* before = caption(line);
    value(line)->pos(before->x() + before->width() + 5, before->y());
}

std::array<Button*, 2> HomeSidePage::addButtons(std::string_view left, std::string_view right,
                                                Callback<void(Button*)> onTap) {
    std::array<Button*, 2> both{};
    for (std::size_t i = 0; i < both.size(); ++i) {
        std::string_view label = i ? right : left;
        both[i] = _root->add<Button>(i ? UIUtil::BLUE : UIUtil::YELLOW, label, 18)->size(98, 40);
        // The name lets the shared callback tell the buttons apart. Offsets of 58 either way put
        // them 116 apart, leaving a gap of 18 between widths of 98.
        both[i]->labelSize(18)->name(label)->pos(Board.width / 2 + (i ? 58 : -58), -Board.height + 22)->onTap(onTap);
    }
    return both;
}

} // namespace zk
