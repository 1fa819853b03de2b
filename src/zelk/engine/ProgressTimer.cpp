/*
 * Shows a share of a picture, either as a straight strip cut from one edge or as a fan of
 * triangles around the middle. The percentage is the only state that moves: run animates it
 * through an action, and draw builds the shape anew from it each time.
 */
#include "engine/ProgressTimer.h"

#include "base/Instance.h"
#include "engine/Action.h"

#include <algorithm>
#include <numbers>

namespace zk {
namespace {

constexpr int RunTag = 0x70726f67;

// Where a ray from the middle leaves a square of side 1, clockwise from the top.
Point onEdge(float turn) {
    float angle = turn * 2 * std::numbers::pi_v<float>;
    float x = std::sin(angle), y = std::cos(angle);
    // Stretches the ray until its longer side reaches the edge. At an eighth of a turn both sides
    // are about .707, so the point is (1, 1), the upper right corner.
    float reach = .5f / std::max(std::abs(x), std::abs(y));
    return {.5f + x * reach, .5f + y * reach};
}

} // namespace

ProgressTimer::ProgressTimer(std::string_view name, Kind kind) : _kind(kind) {
    anchor(.5f, .5f);
    picture(name);
}

ProgressTimer* ProgressTimer::picture(std::string_view name) {
    _picture = the<PictureCache>().get(name);
    size(_picture->size);
    redraw();
    return this;
}

ProgressTimer* ProgressTimer::percent(float to) {
    to = std::clamp(to, 0.f, 100.f);
    if (_percent != to) redraw();
    _percent = to;
    return this;
}

ProgressTimer* ProgressTimer::reverse(bool to) { return _reverse = to, redraw(), this; }
ProgressTimer* ProgressTimer::fill(Color color) { return _fill = color, redraw(), this; }

ProgressTimer* ProgressTimer::run(float time, float from, float to, Callback<void()> done) {
    // All runs share one tag, so the earlier one is stopped before it can write its percentages
    // between those of the new one.
    stopAction(RunTag);
    percent(from);
    Ref<Action> steps =
        sequence({change(time, from, to, {this, [this](float value) { percent(value); }}), call(std::move(done))});
    steps->tag(RunTag);
    NodeOf<ProgressTimer>::run(steps);
    return this;
}

void ProgressTimer::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    float share = _percent / 100;
    if (share <= 0 || (!_picture->texture && !_fill.a)) return;
    Rect box{0, 0, width(), height()};
    if (_kind != Radial) {
        Rect part = _kind == FromLeft     ? Rect{0, 0, share, 1}
                    : _kind == FromRight  ? Rect{1 - share, 0, share, 1}
                    : _kind == FromBottom ? Rect{0, 0, 1, share}
                                          : Rect{0, 1 - share, 1, share};
        return canvas.part(*_picture, place, box, part, paint);
    }
    // A fan from the middle; the corners of the square stand at odd eighths of a turn.
    std::vector<float> turns{0};
    // Without these points a triangle would cut straight across a corner. Half a turn gives 0,
    // .125, .375 and .5, so three triangles; a corner equal to the share is left out, as the share
    // itself is added next.
    for (float corner : {.125f, .375f, .625f, .875f})
        if (corner < share) turns.push_back(corner);
    turns.push_back(share);
    std::vector<Vertex> corners;
    auto vertex = [&](Point p) {
        // Mirrors the point before the picture coordinates are taken from it, so the fan turns the
        // other way but the picture is not flipped.
        if (_reverse) p.x = 1 - p.x;
        return Vertex{{p.x * width(), p.y * height()}, p.x, 1 - p.y, _fill.a ? _fill : Color{}};
    };
    for (std::size_t i = 1; i < turns.size(); ++i)
        for (Point p : {Point{.5f, .5f}, onEdge(turns[i - 1]), onEdge(turns[i])}) corners.push_back(vertex(p));
    canvas.triangles(_fill.a ? nullptr : _picture.get(), place, corners, paint);
}

} // namespace zk
