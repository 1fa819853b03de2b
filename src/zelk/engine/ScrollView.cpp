#include "engine/ScrollView.h"
#include "base/Clock.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr float DragStart = 10;    // a finger that moves so far drags
constexpr float Friction = 3.2f;   // of a throw, a second
constexpr float SlowestThrow = 25; // points a second
constexpr float Spring = 11;       // back from beyond an end
constexpr float Elastic = .45f;    // of the drag beyond an end
constexpr float BarShown = .8f;    // seconds after the last move
constexpr float BarWidth = 5;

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
    return {std::max(0.f, box.right()), std::max(0.f, -box.y)};
}

ScrollView* ScrollView::contentSize(Size to) { return _toldSize = to, this; }

Point ScrollView::range() const {
    Size extent = contentExtent();
    return {_direction & Horizontal ? std::max(0.f, extent.width - width()) : 0, _direction & Vertical ? std::max(0.f, extent.height - height()) : 0};
}

void ScrollView::place() { _content->pos(-_scroll.x, height() + _scroll.y); }

ScrollView* ScrollView::scroll(Point to) {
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

void ScrollView::stopScrolling() {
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
        value += over(value, limit) != 0 ? step * Elastic : step;
        if (!_bounces) value = std::clamp(value, 0.f, limit);
    };
    if (_direction & Horizontal) along(to.x, -way.x, most.x);
    if (_direction & Vertical) along(to.y, way.y, most.y);
    scroll(to);
}

bool ScrollView::letsTouchesIn(Point screen) const { return Rect{0, 0, width(), height()}.contains(fromScreen(screen)); }

bool ScrollView::touch(const TouchEvent& event) {
    Ref<ScrollView> held = this;
    Affine inverse = toScreen().inverse();
    Point own = inverse.apply(event.at);
    double now = the<Clock>().running();
    switch (event.phase) {
    case TouchEvent::Began:
        _held = true;
        _dragging = false;
        stopScrolling();
        _last = own, _lastTime = now;
        tell(Event::Began, event.at);
        return true;
    case TouchEvent::Moved: {
        if (!_held || !_draggable || event.scrolling) return true;
        Point start = inverse.apply(event.start);
        if (!_dragging) {
            float along = std::max(_direction & Horizontal ? std::abs(own.x - start.x) : 0, _direction & Vertical ? std::abs(own.y - start.y) : 0);
            if (along < DragStart) return true;
            _dragging = true;
            the<Scene>().startScrolling(event.finger, this);
        }
        Point way = own - _last;
        float passed = float(std::max(.004, now - _lastTime));
        Point speed{-way.x / passed, way.y / passed};
        _speed = _speed * .4f + speed * .6f;
        _last = own, _lastTime = now;
        moveBy(way);
        tell(Event::Moved, event.at);
        return true;
    }
    default:
        _held = false;
        if (now - _lastTime > .08) _speed = {}; // it rested before it was let go
        if (!(_direction & Horizontal)) _speed.x = 0;
        if (!(_direction & Vertical)) _speed.y = 0;
        needsUpdate(true);
        tell(Event::Ended, event.at);
        if (!_dragging && !event.borrowed && event.isTap() && !event.scrolling && isHit(event.at)) {
            tell(Event::Clicked, event.at);
            clicked(event.at);
        }
        return true;
    }
}

void ScrollView::update(float dt) {
    if (_barTime > 0) {
        _barTime -= dt;
        redraw();
    }
    if (_held) return;
    if (_glideTime > 0) {
        _glide += dt;
        float share = std::min(1.f, _glide / _glideTime);
        scroll(share == 1 ? _goal : _from + (_goal - _from) * eased("out", share));
        if (share == 1) {
            Callback<void()> done = std::exchange(_glided, {});
            _glideTime = 0;
            done();
            tell(Event::ScrollEnd, {});
        }
        return;
    }
    Point most = range(), to = _scroll;
    bool moves = false;
    auto along = [&](float& value, float& speed, float limit) {
        float beyond = over(value, limit);
        if (beyond != 0 && _bounces) {
            speed *= std::exp(-Spring * 2 * dt);
            value += speed * dt - beyond * (1 - std::exp(-Spring * dt));
            if (std::abs(over(value, limit)) < .5f) value = std::clamp(value, 0.f, limit), speed = 0;
            moves = true;
        } else if (std::abs(speed) > SlowestThrow) {
            value += speed * dt;
            speed *= std::exp(-Friction * dt);
            if (!_bounces) value = std::clamp(value, 0.f, limit);
            moves = true;
        } else {
            speed = 0;
        }
    };
    bool springs = over(_scroll.x, most.x) != 0 || over(_scroll.y, most.y) != 0;
    if (_speed == Point{} && !(springs && _dragging)) {
        if (_barTime <= 0) needsUpdate(false);
        return;
    }
    along(to.x, _speed.x, most.x);
    along(to.y, _speed.y, most.y);
    if (moves) scroll(to);
    if (_speed != Point{} || over(to.x, most.x) != 0 || over(to.y, most.y) != 0) return;
    _dragging = false;
    tell(Event::ScrollEnd, {});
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
    if (!(_direction & Vertical) || extent.height <= height() + 1) return;
    float length = std::max(24.f, height() * height() / extent.height);
    float share = std::clamp(_scroll.y / (extent.height - height()), 0.f, 1.f);
    Paint own = paint;
    own.tint = {154, 109, 41, 255};
    own.alpha *= .75f * std::min(1.f, _barTime / .3f);
    canvas.fill(place, {width() - BarWidth - 1, (height() - length) * (1 - share), BarWidth, length}, own);
}

} // namespace zk
