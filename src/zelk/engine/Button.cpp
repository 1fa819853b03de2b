/*
 * Turns touches into clicks and shows the state of the button. A touch that begins on an enabled
 * button holds it, moves switch the pressed look off and on as the finger leaves and returns, and
 * an end on the button leads to click, which may still refuse it. Each change of the pressed look
 * swaps labels and starts update, which moves the scale frame by frame until drawAll has nothing
 * left to scale.
 */
#include "engine/Button.h"

#include "base/Clock.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Shrunk = .94f, Grown = 1.08f;
constexpr float SqueezeSpeed = 1.2f; // of the scale, a second
constexpr Color LabelEdge{42, 26, 10, 190};
constexpr float LabelSize = 22;

// Null for an empty name, which is how draw knows that it must fall back to another picture.
Ref<Picture> pictureOf(std::string_view name) { return name.empty() ? nullptr : the<PictureCache>().get(name); }

} // namespace

Button::Button(std::string_view picture, std::string_view label, float fontSize)
    : Button(ButtonImages{picture}, label, fontSize) {}

Button::Button(const ButtonImages& own, std::string_view label, float fontSize) {
    anchor(.5f, .5f);
    images(own);
    size(_normal->size);
    if (!label.empty()) text(label)->labelSize(fontSize);
}

Button* Button::images(const ButtonImages& own) {
    _normal = the<PictureCache>().get(own.normal);
    _pressedPicture = pictureOf(own.pressed);
    _disabled = pictureOf(own.disabled);
    redraw();
    return this;
}

Button* Button::text(std::string_view to) {
    if (!_label) {
        _label = add<Label>(to, LabelSize);
        _label->outline(LabelEdge);
    } else {
        _label->text(to);
    }
    placeLabel();
    return this;
}

Button* Button::stateLabel(State state, std::string_view text, Color color, Color outline) {
    Ref<Label>& label = _stateLabels[state];
    // Takes the font size that the plain label has at this moment; labelSize later changes the
    // plain label only.
    if (!label) label = add<Label>(text, _label ? _label->fontSize() : LabelSize);
    label->text(text)->color(color)->outline(outline);
    placeLabel();
    showLabel();
    return this;
}

// Looks for a label of the present state, then for a disabled button the pressed one, then the
// normal one, and shows the plain label only if none is found. With just a pressed label set, a
// normal button shows the plain label, and a pressed or disabled one shows the pressed label.
void Button::showLabel() {
    Label* shown = _stateLabels[state()].get();
    if (!shown && !_enabled) shown = _stateLabels[Pressed].get();
    if (!shown) shown = _stateLabels[Normal].get();
    for (const Ref<Label>& label : _stateLabels)
        if (label) label->visible(label.get() == shown);
    if (_label) _label->visible(!shown);
}

void Button::placeLabel() {
    Point middle{width() / 2 + _labelOffset.x, height() / 2 + _labelOffset.y};
    if (_label) _label->pos(middle);
    for (const Ref<Label>& label : _stateLabels)
        if (label) label->pos(middle);
    if (_face) _face->pos(middle);
}

void Button::resized() { placeLabel(); }

Button* Button::labelColor(Color to) {
    // An empty label is made to carry the look, so the look can be set before the text.
    if (!_label) text("");
    _label->color(to);
    return this;
}
Button* Button::labelOutline(Color color, float width) {
    if (!_label) text("");
    _label->outline(color, width);
    return this;
}
Button* Button::labelSize(float fontSize) {
    if (!_label) text("");
    _label->fontSize(fontSize);
    return this;
}
Button* Button::labelOffset(float x, float y) {
    _labelOffset = {x, y};
    placeLabel();
    return this;
}

Button* Button::face(std::string_view picture) {
    if (!_face) _face = add<Sprite>(picture);
    else _face->picture(picture);
    placeLabel();
    return this;
}

Button* Button::onTap(Callback<void(Button*)> handler) { return _onTap = std::move(handler), this; }
Button* Button::onPress(Callback<void(const TouchEvent&)> handler) { return _onPress = std::move(handler), this; }
Button* Button::onRelease(Callback<void(const TouchEvent&)> handler) { return _onRelease = std::move(handler), this; }
Button* Button::enabled(bool to) { return _enabled = to, showLabel(), redraw(), this; }
Button* Button::clickInterval(int milliseconds) { return _interval = milliseconds, this; }
Button* Button::greyLocks(bool to) { return _greyLocks = to, this; }
Button* Button::countsOnce(bool to) { return _countsOnce = to, this; }
Button* Button::grows(bool to) { return _grows = to, this; }
Button* Button::hitCircle(float radius) { return _circle = radius, this; }
Button* Button::hitChild(Node* child) { return _hitChild = child, this; }
Button* Button::silent(bool to) { return _silent = to, this; }

bool Button::isHit(Point screen) const {
    if (Node* child = _hitChild.get()) return child->isHit(screen);
    if (_circle <= 0) return Node::isHit(screen);
    // The point is brought into the button's own coordinates first, so the radius is measured in
    // those and not in screen units.
    return distance(fromScreen(screen), {width() / 2, height() / 2}) <= _circle;
}

void Button::click() {
    if (!_enabled || (_greyLocks && isGrey())) return;
    std::int64_t now = std::int64_t(the<Clock>().running() * 1000);
    // A dropped click does not restart the interval. With 500 and a click at 2000, one at 2400 is
    // dropped and one at 2500 counts.
    if (_interval > 0 && _lastClick > 0 && now - _lastClick < _interval) return;
    // At least 1, because 0 means that there was no click yet.
    _lastClick = std::max<std::int64_t>(1, now);
    if (!_silent) tapSound();
    if (_countsOnce) the<Scene>().swallowSecondTap();
    Ref<Button> held = this; // the handler may close its screen
    if (_onTap) _onTap(this);
    else if (!answers()) unanswered();
}

void Button::showPressed(bool to) {
    if (_pressed == to) return;
    _pressed = to;
    showLabel();
    needsUpdate(true);
    redraw();
}

// Lets go of everything at once, without the spring back. A touch that ends afterwards finds
// nothing held and makes no click.
void Button::exiting() {
    _held = false;
    showPressed(false);
    _squeeze = 1;
}

bool Button::touch(const TouchEvent& event) {
    if (event.phase == TouchEvent::Began) {
        _held = _enabled;
        // The touch is taken but not held, so its later phases do nothing, even if the button is
        // enabled meanwhile.
        if (!_enabled) return true;
        showPressed(true);
        if (_onPress) _onPress(event);
        return true;
    }
    if (!_held) return true;
    if (event.phase == TouchEvent::Moved) {
        showPressed(!event.scrolling && isHit(event.at));
        return true;
    }
    // Worked out before showPressed(false), which clears the _pressed that it reads.
    bool clicked = _pressed && event.phase == TouchEvent::Ended && !event.scrolling && isHit(event.at);
    showPressed(false);
    _held = false;
    // The release handler may drop the button, and click still has to run on it.
    Ref<Button> held = this;
    if (_onRelease) _onRelease(event);
    if (clicked) click();
    return true;
}

// It gives way quickly under the finger and springs back.
void Button::update(float dt) {
    float goal = !_pressed ? 1 : _grows ? Grown : Shrunk;
    float step = SqueezeSpeed * dt;
    // The step is cut off at the goal, so the exact comparison below comes true. Shrinking from 1
    // to .94 takes .06 / 1.2 = .05 seconds.
    _squeeze = _squeeze < goal ? std::min(goal, _squeeze + step) : std::max(goal, _squeeze - step);
    if (_squeeze == goal) needsUpdate(false);
    redraw();
}

void Button::drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) {
    if (_squeeze == 1) return Node::drawAll(canvas, parent, paint);
    Point middle = toParent().apply(Point{width() / 2, height() / 2});
    // Scales about the middle in the parent's coordinates, so the middle stays where it is: with
    // middle.x at 100 and a scale of .94, 94 + 6 is 100 again.
    Affine squeezed = parent * Affine{_squeeze, 0, 0, _squeeze, middle.x * (1 - _squeeze), middle.y * (1 - _squeeze)};
    Node::drawAll(canvas, squeezed, paint);
}

void Button::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    const Picture* picture = _normal.get();
    Paint own = paint;
    if (!_enabled) {
        if (_disabled) picture = _disabled.get();
        else if (_pressedPicture) picture = _pressedPicture.get();
    } else if (_pressed) {
        // Without a pressed picture the normal one is darkened to four fifths, 255 to 204, and
        // keeps its alpha.
        if (_pressedPicture) picture = _pressedPicture.get();
        else
            own.tint = {std::uint8_t(own.tint.r * 4 / 5), std::uint8_t(own.tint.g * 4 / 5),
                        std::uint8_t(own.tint.b * 4 / 5), own.tint.a};
    }
    Size whole = picture->size;
    // The borders are a third of the picture on each side: 30 and 20 for one of 90 by 60.
    canvas.nineSlice(*picture, place, size(), {whole.width / 3, whole.width / 3, whole.height / 3, whole.height / 3},
                     own);
}

} // namespace zk
