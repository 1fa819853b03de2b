/*
 * Draws the whole picture at full size and clips it to the filled share, so the picture stays in
 * place while the visible edge moves with the percentage. A new percentage only asks for a redraw
 * and leaves the node's size alone.
 */
#include "engine/ProgressBar.h"

#include "base/Instance.h"

#include <algorithm>

namespace zk {

ProgressBar::ProgressBar(std::string_view name, Size own, Direction direction) : _direction(direction) {
    anchor(.5f, .5f);
    picture(name);
    // An empty size takes that of the picture, which must therefore be set first.
    size(own == Size{} ? _picture->size : own);
}

ProgressBar* ProgressBar::picture(std::string_view name) {
    _picture = the<PictureCache>().get(name);
    redraw();
    return this;
}

ProgressBar* ProgressBar::percent(float to) {
    to = std::clamp(to, 0.f, 100.f);
    if (_percent != to) redraw();
    _percent = to;
    return this;
}

Point ProgressBar::end() const {
    // At 30 percent of a width of 200, the edge is at x 60 for ToRight and at 140 for ToLeft.
    float share = _percent / 100;
    switch (_direction) {
    case ToRight: return {width() * share, height() / 2};
    case ToLeft: return {width() * (1 - share), height() / 2};
    case Up: return {width() / 2, height() * share};
    default: return {width() / 2, height() * (1 - share)};
    }
}

void ProgressBar::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    float share = _percent / 100;
    if (share <= 0) return;
    Rect box{0, 0, width(), height()};
    Rect filled = _direction == ToRight  ? Rect{0, 0, width() * share, height()}
                  : _direction == ToLeft ? Rect{width() * (1 - share), 0, width() * share, height()}
                  : _direction == Up     ? Rect{0, 0, width(), height() * share}
                                         : Rect{0, height() * (1 - share), width(), height() * share};
    // A full bar needs no clip; the pop below must keep the same condition, or the clips no longer
    // pair up.
    if (share < 1) canvas.pushClip(place, filled);
    Size whole = _picture->size;
    canvas.nineSlice(*_picture, place, {box.width, box.height},
                     {whole.width / 3, whole.width / 3, whole.height / 3, whole.height / 3}, paint);
    if (share < 1) canvas.popClip();
}

} // namespace zk
