/*
 * Keeps button, mark and progress text as children and shows those that fit the state. state() and
 * progress() both end in place(), which decides on visibility and position from _state and the
 * text, so they can be called in either order.
 */
#include "module/common/activity/PrizeButton.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr int TapEvery = 1000; // an answer may take a while
constexpr float ProgressGap = 18, ProgressSize = 18;

} // namespace

PrizeButton::PrizeButton(const PrizeLook& look)
    : _button(add<Button>(look.images, look.text, look.fontSize)->size(look.size)->clickInterval(TapEvery)),
      _got(add<Sprite>(look.got)), _progress(add<Label>("", ProgressSize)), _isAlive(look.isAlive) {
    state(_state);
}

PrizeButton* PrizeButton::state(AMState to) {
    _state = to;
    // A grey button takes taps only if the look is alive and a handler is there; onTake() makes up
    // for it when the handler comes after the state.
    _button->grey(to != AMState::kCanGet, true)->touchable(to == AMState::kCanGet || (_isAlive && _hasHandler));
    UIUtil::updateObjRedWid(_button, to == AMState::kCanGet);
    place();
    return this;
}

PrizeButton* PrizeButton::progress(std::int64_t has, std::int64_t needs, bool isEnough) {
    return progress(GameUtil::getNumShow(double(has)) + "/" + GameUtil::getNumShow(double(needs)),
                    isEnough ? Palette::COLOR_Q_3 : Palette::COLOR_Q_6);
}

PrizeButton* PrizeButton::progress(std::string_view text, Color color) {
    _progress->text(text)->color(color);
    place();
    return this;
}

// Button and progress stand around its middle together.
void PrizeButton::place() {
    // The mark replaces both button and text. With a text the button moves down by 18, and for a
    // height of 50 the text stands at 25 + 18 - 14 = 29; without one the button is back in the
    // middle.
    bool got = _state == AMState::kGot, tells = !got && !_progress->text().empty();
    _got->visible(got);
    _button->visible(!got)->y(tells ? -ProgressGap : 0);
    _progress->visible(tells)->y(_button->height() / 2 + ProgressGap - 14);
}

PrizeButton* PrizeButton::onTake(Callback<void()> handler) {
    _button->onTap({this, [handler] { handler(); }});
    _hasHandler = true;
    if (_isAlive) _button->touchable(true);
    return this;
}

} // namespace zk
