/*
 * Lets a number be stepped, held, typed or set within a range. Buttons and program go through
 * setCurCount(), typing through onTyped(), and both end in change(), which stores the clamped
 * value before it tells the owner, and only if it differs. show() then writes the number back and
 * hides a button at an end that has a text.
 */
#include "module/common/choice/SetNumbBar.h"

#include "engine/Button.h"
#include "engine/Sprite.h"
#include "module/common/choice/NumInputLabel.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr float BoxHeight = 38, ButtonGap = 28, FirstWait = .35f;

} // namespace

SetNumbBar::SetNumbBar(const SetNumbOptions& options, Callback<void(std::int64_t)> callBack)
    : _options(options), _callBack(std::move(callBack)), _count(clamped(options.initCount)) {
    float side = options.width / 2 + ButtonGap;
    add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{options.width, BoxHeight});
    _number = add<NumInputLabel>(std::to_string(_count), 20.f, Palette::COLOR_NEW_5)
                  ->anchor(.5f, .5f)
                  ->touchable(options.keybord);
    _number->typedAnew()->onChange({this, &SetNumbBar::onTyped})->onClose({this, &SetNumbBar::show});
    _less = addStepButton(options.subBtnImage, -side, -1);
    _more = addStepButton(options.addBtnImage, side, 1);
    if (!options.maxBtnImage.empty()) {
        auto* most = add<Button>(options.maxBtnImage);
        most->pos(side + ButtonGap + most->width() / 2, 0)->onTap({this, [this] { setCurCount(_options.maxCount); }});
    }
    // show() sets the visibility of both step buttons, so it has to come after they are made.
    show();
}

Button* SetNumbBar::addStepButton(std::string_view image, float x, int direction) {
    auto* button = add<Button>(image)->pos(x, 0)->keepDrags(true);
    return button->onPress({this, [this, direction] { hold(direction); }})->onRelease({this, [this] { hold(0); }});
}

// The first step comes at once, the next ones after a moment, so that a tap is one step.
void SetNumbBar::hold(int direction) {
    if (std::exchange(_direction, direction) == direction) return;
    _heldTime = -FirstWait;
    onFrame(direction ? Callback<void(float)>{this, &SetNumbBar::onHeld} : Callback<void(float)>());
    if (direction) setCurCount(_count + direction * _options.var);
}

void SetNumbBar::onHeld(float dt) {
    Ref<SetNumbBar> held = this;
    // _heldTime starts at -.35, so with a speedTime of .05 the second step comes after .4 seconds.
    // A frame of .1 makes two steps. Taking off at least .01 ends the loop for a speedTime of 0,
    // and a callback that lets go ends it through _direction.
    for (_heldTime += dt; _heldTime >= _options.speedTime && _direction;
         _heldTime -= std::max(.01f, _options.speedTime))
        setCurCount(_count + _direction * _options.var);
}

std::int64_t SetNumbBar::clamped(std::int64_t count) const {
    // The minimum wins if the two cross: from 1 to 0 gives 1.
    return std::max(_options.minCount, std::min(count, _options.maxCount));
}

void SetNumbBar::change(std::int64_t count) {
    if (std::exchange(_count, count) != count) _callBack(count);
}

SetNumbBar* SetNumbBar::setCurCount(std::int64_t count) {
    // The callback may remove the bar, so it is held, but not while nobody refers to it yet:
    // dropping that first reference would delete it.
    Ref<SetNumbBar> held = references() ? this : nullptr;
    change(clamped(count));
    show();
    return this;
}

SetNumbBar* SetNumbBar::setMinCount(std::int64_t count) {
    _options.minCount = count;
    return setCurCount(_count);
}

SetNumbBar* SetNumbBar::setMaxCount(std::int64_t count) {
    _options.maxCount = count;
    return setCurCount(_count);
}

// What is typed may be too small until its last digit is there, so it stays as it is until the keyboard closes.
void SetNumbBar::onTyped(std::int64_t number) {
    // show() writes through setNumber(), which reports back here; that isn't typing.
    if (_showing) return;
    change(clamped(number));
    if (number > _options.maxCount) show();
}

void SetNumbBar::show() {
    _showing = true;
    // One digit more than the maximum has may be typed, so with 50 as the most, 500 gets through
    // to onTyped() and becomes 50.
    _number->maxLen(int(std::to_string(_options.maxCount).size()) + 1)->setNumber(std::to_string(_count));
    _showing = false;
    bool isLeast = !_options.minText.empty() && _count == _options.minCount;
    bool isMost = !_options.maxText.empty() && _count == _options.maxCount;
    // Changes just the text shown; the label keeps its digits for the next key.
    if (isLeast || isMost) _number->text(isLeast ? _options.minText : _options.maxText);
    _less->visible(!isLeast);
    _more->visible(!isMost);
}

} // namespace zk
