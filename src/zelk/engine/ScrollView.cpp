/*
 * Moves its content behind a clipped view by finger, throw, spring or timed glide, all of which go
 * through scroll(). touch() picks begin, drag or letGo for the one finger that holds the view;
 * drag measures a speed, which letGo leaves for the throw or drops. After that update() carries
 * the motion on frame by frame: a glide comes first, then drift, and once the bar's time is over
 * too it asks for no more updates. _scroll counts from the upper left corner of the content, and
 * place() turns it into a position.
 */
#include "engine/ScrollView.h"

#include "base/Clock.h"
#include "engine/Action.h"
#include "engine/Scene.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr float DragStart = 15;    // a finger that moves farther drags, and no longer taps
constexpr float Friction = 3.2f;   // of a throw, a second
constexpr float SlowestThrow = 25; // points a second
constexpr float Caught = 150;      // a finger that comes down on a faster one catches it
constexpr double Rested = .08;     // seconds without a move before the finger goes: no throw
constexpr float Spring = 11;       // back from beyond an end
constexpr float Elastic = .45f;    // of the drag beyond an end
constexpr float BarShown = .8f;    // seconds after the last move
constexpr float BarWidth = 9, ShortestBar = 40;
constexpr std::string_view BarPicture = "image/denglu_tuodongtiao.png";

} // namespace

ScrollView::ScrollView(Size view, Direction direction) : _direction(direction), _content(new Node) {
    anchor(.5f, .5f);
    addChild(_content.get());
    size(view);
}

void ScrollView::resized() {
    if (_content) place();
}

Size ScrollView::contentExtent() const {
    if (_toldSize != Size{}) return _toldSize;
    Rect box = _content->contentBox();
    // Rows go downward from the origin, so their lowest edge is negative: at y = -600 the extent
    // is 600 high.
    return {std::max(0.f, box.right()), std::max(0.f, -box.y)};
}

ScrollView* ScrollView::contentSize(Size to) { return _toldSize = to, this; }

Point ScrollView::range() const {
    Size extent = contentExtent();
    return {_direction & Horizontal ? std::max(0.f, extent.width - width()) : 0,
            _direction & Vertical ? std::max(0.f, extent.height - height()) : 0};
}

// Positions grow upward: in a view 400 high, a scroll of 100 puts the content's origin at 500,
// which is 100 above the upper edge.
void ScrollView::place() { _content->pos(-_scroll.x, height() + _scroll.y); }

ScrollView* ScrollView::scroll(Point to) {
    // Even an unchanged scroll is placed and passed on to scrolled(), as the view may have another
    // size by now; only the bar and the updates aren't woken.
    if (_scroll == to) return place(), scrolled(), this;
    _scroll = to;
    _barTime = BarShown;
    needsUpdate(true);
    place();
    scrolled();
    return this;
}

ScrollView* ScrollView::scrollTo(Point to, float time, Callback<void()> done) {
    stopScrolling();
    if (time <= 0) {
        scroll(to);
        done();
        return this;
    }
    _from = _scroll, _goal = to;
    _glide = 0, _glideTime = time;
    _glided = std::move(done);
    needsUpdate(true);
    return this;
}

ScrollView* ScrollView::clampScroll() {
    Point most = range();
    return scroll({std::clamp(_scroll.x, 0.f, most.x), std::clamp(_scroll.y, 0.f, most.y)});
}

// Rows that are made there may turn out longer than thought.
ScrollView* ScrollView::toEnd() {
    stopScrolling();
    for (int i = 0; i < 4 && (i == 0 || scroll() != range()); ++i) scroll(range());
    return this;
}

bool ScrollView::showThat(std::vector<std::int64_t> what) {
    // _shown is empty before the first call and after exiting(), and then differs from whatever is
    // given.
    bool isOther = _shown != what;
    _shown = std::move(what);
    filled(isOther);
    return isOther;
}

void ScrollView::shift(Point by) {
    // _from moves too, or a running glide would jump back; _goal is left to glideOnTo. scrolled()
    // is not called.
    _scroll = _scroll + by;
    _from = _from + by;
    place();
}

void ScrollView::stopScrolling() {
    // A pending callback of scrollTo is dropped without being called. _moving stays as it is, so
    // that a later drift within the range finds no speed and tells ScrollEnd.
    _speed = {};
    _glideTime = 0;
    _glided = {};
}

ScrollView* ScrollView::draggable(bool to) { return _draggable = to, this; }
ScrollView* ScrollView::bounces(bool to) { return _bounces = to, this; }
ScrollView* ScrollView::showBar(bool to) { return _showBar = to, this; }
ScrollView* ScrollView::onScroll(Callback<void(const Event&)> handler) { return _onScroll = std::move(handler), this; }

void ScrollView::tell(Event::Kind kind, Point at) {
    if (_onScroll) _onScroll({kind, at});
}

float ScrollView::over(float value, float most) const { return value < 0 ? value : value > most ? value - most : 0; }

void ScrollView::moveBy(Point way) {
    Point most = range(), to = _scroll;
    auto along = [&](float& value, float step, float limit) {
        // Beyond an end a step of 10 moves by 4.5; the step that crosses the end still counts in
        // full.
        value += over(value, limit) != 0 ? step * Elastic : step;
        if (!_bounces) value = std::clamp(value, 0.f, limit);
    };
    if (_direction & Horizontal) along(to.x, -way.x, most.x);
    if (_direction & Vertical) along(to.y, way.y, most.y);
    scroll(to);
}

bool ScrollView::letsTouchesIn(Point screen) const {
    return Rect{0, 0, width(), height()}.contains(fromScreen(screen));
}

void ScrollView::exiting() {
    _held = _dragging = false;
    _shown.reset();
}

bool ScrollView::touch(const TouchEvent& event) {
    Ref<ScrollView> held = this;
    if (_held && event.finger != _finger) return true;
    Affine inverse = toScreen().inverse();
    _touched = event.at;
    if (event.phase == TouchEvent::Began) begin(event, inverse.apply(event.at));
    else if (event.phase == TouchEvent::Moved) drag(event, inverse.apply(event.at), inverse.apply(event.start));
    else if (_held) letGo(event);
    return true;
}

// A finger that catches a list on its way only stops it, and taps nothing.
void ScrollView::begin(const TouchEvent& event, Point own) {
    // Asked before stopScrolling, which clears both the glide and the speed.
    bool caught = _draggable && (isGliding() || std::hypot(_speed.x, _speed.y) > Caught);
    _held = true;
    _finger = event.finger;
    _dragging = caught;
    _moving = _moving || caught;
    if (caught) the<Scene>().startScrolling(event.finger, this);
    stopScrolling();
    _last = own, _lastTime = the<Clock>().running();
    tell(Event::Began, event.at);
}

void ScrollView::drag(const TouchEvent& event, Point own, Point start) {
    if (!_held || !_draggable || event.scrolling) return;
    if (!_dragging) {
        float along = std::max(_direction & Horizontal ? std::abs(own.x - start.x) : 0,
                               _direction & Vertical ? std::abs(own.y - start.y) : 0);
        // _last stays where the finger came down, so the first real step makes up for the whole
        // way: with the finger 10 and then 20 points from its start, the content stands still and
        // then moves 20 at once.
        if (along <= DragStart) return;
        _dragging = true;
        the<Scene>().startScrolling(event.finger, this);
    }
    _moving = true;
    double now = the<Clock>().running();
    Point way = own - _last;
    // Moves that come close together count as 4 ms apart, which keeps the speed finite. With 500
    // points a second measured twice from rest, the smoothed speed goes to 300 and then 420.
    float passed = float(std::max(.004, now - _lastTime));
    Point speed{-way.x / passed, way.y / passed};
    _speed = _speed * .4f + speed * .6f;
    _last = own, _lastTime = now;
    moveBy(way);
    tell(Event::Moved, event.at);
}

void ScrollView::letGo(const TouchEvent& event) {
    _held = false;
    // Read before _dragging is cleared. A borrowed touch was swallowed by a node inside this view,
    // so its tap isn't told here.
    bool tapped = !_dragging && !event.borrowed && event.isTap() && !event.scrolling && isHit(event.at);
    _dragging = false;
    if (event.phase == TouchEvent::Cancelled || the<Clock>().running() - _lastTime > Rested) _speed = {};
    if (!(_direction & Horizontal)) _speed.x = 0;
    if (!(_direction & Vertical)) _speed.y = 0;
    needsUpdate(true);
    tell(Event::Ended, event.at);
    if (!tapped) return;
    tell(Event::Clicked, event.at);
    clicked(event.at);
}

void ScrollView::update(float dt) {
    if (_barTime > 0) {
        _barTime -= dt;
        redraw();
    }
    if (_held) return;
    if (isGliding()) glide(dt);
    else if (_moving) drift(dt);
    else if (_barTime <= 0) needsUpdate(false);
}

void ScrollView::glide(float dt) {
    _glide += dt;
    float share = std::min(1.f, _glide / _glideTime);
    // The last step takes the goal itself, free of rounding. Worked out from _from each time, the
    // way follows a goal that glideOnTo has moved.
    scroll(share == 1 ? _goal : _from + (_goal - _from) * eased("out", share));
    tell(Event::Moved, _touched);
    if (share < 1 || !isGliding()) return;
    // Taken out and cleared before the call, so that done may start a glide of its own.
    Callback<void()> done = std::exchange(_glided, {});
    _glideTime = 0;
    _moving = false;
    done();
    tell(Event::ScrollEnd, _touched);
}

// After the finger has gone: on with its speed, and back from beyond an end.
void ScrollView::drift(float dt) {
    Point most = range(), to = _scroll;
    auto along = [&](float& value, float& speed, float limit) {
        float beyond = over(value, limit);
        if (beyond != 0 && _bounces) {
            speed *= std::exp(-Spring * 2 * dt);
            // Exponential, so the pull hardly depends on the frame rate: 100 points beyond an end
            // and without speed, 1/60 s takes back about 16.7.
            value += speed * dt - beyond * (1 - std::exp(-Spring * dt));
            if (std::abs(over(value, limit)) < .5f) value = std::clamp(value, 0.f, limit), speed = 0;
            return true;
        }
        if (std::abs(speed) <= SlowestThrow) return speed = 0, false;
        // Within the range, a throw of 1000 points a second falls to 25 after about 1.15 s and has
        // then gone some 300 points.
        value += speed * dt;
        speed *= std::exp(-Friction * dt);
        if (!_bounces) value = std::clamp(value, 0.f, limit);
        return true;
    };
    bool goesOn = along(to.x, _speed.x, most.x);
    // along stands first, or || would skip the vertical part whenever the horizontal one goes on.
    goesOn = along(to.y, _speed.y, most.y) || goesOn;
    if (goesOn) {
        scroll(to);
        tell(Event::Moved, _touched);
    } else {
        _moving = false;
        tell(Event::ScrollEnd, _touched);
    }
}

void ScrollView::drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) {
    if (!visible()) return;
    Affine place = parent * toParent();
    Rect view{0, 0, width(), height()};
    if (!canvas.sees(place, view)) return;
    canvas.pushClip(place, view);
    Node::drawAll(canvas, parent, paint);
    if (_showBar && _barTime > 0) drawBar(canvas, place, paint);
    canvas.popClip();
}

void ScrollView::draw(Canvas&, const Affine&, const Paint&) {}

void ScrollView::drawBar(Canvas& canvas, const Affine& place, const Paint& paint) {
    Size extent = contentExtent();
    // The one point to spare also keeps the divisor of share above zero.
    if (!(_direction & Vertical) || extent.height <= height() + 1) return;
    // A view of 400 on 1600 points gets a bar of 100; halfway through the range its lower edge
    // lies at 150.
    float length = std::min(height(), std::max(ShortestBar, height() * height() / extent.height));
    float share = std::clamp(_scroll.y / (extent.height - height()), 0.f, 1.f);
    Paint own = paint;
    own.alpha *= std::min(1.f, _barTime / .3f);
    Ref<Picture> picture = the<PictureCache>().get(BarPicture);
    Caps caps{BarWidth / 3, BarWidth / 3, picture->size.height / 3, picture->size.height / 3};
    canvas.nineSlice(*picture, place * Affine{1, 0, 0, 1, width() - BarWidth - 1, (height() - length) * (1 - share)},
                     {BarWidth, length}, caps, own);
}

} // namespace zk
