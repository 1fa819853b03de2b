/*
 * Paints plain colours, either as one rectangle of the node's size or as a list of triangles
 * gathered beforehand. Lines, boxes and circles all end in polygon(), which appends to that list,
 * so shapes pile up in call order until clear() empties it. draw() then only hands the list to the
 * canvas.
 */
#include "engine/Shapes.h"

#include "engine/Scene.h"

#include <numbers>

namespace zk {

ColorLayer::ColorLayer(Color fill, Size own) : _fill(fill) {
    anchor(.5f, .5f);
    if (own == Size{}) fillScreen(1.5f);
    else size(own);
}

ColorLayer* ColorLayer::fill(Color to) {
    _fill = to;
    redraw();
    return this;
}

void ColorLayer::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    // Only red, green and blue take the tint: 200 under a tint of 128 gives 200 * 128 / 255 = 100.
    // The alpha stays the fill's own.
    if (_fill.a == 0) return;
    Paint own = paint;
    own.tint = {std::uint8_t(_fill.r * paint.tint.r / 255), std::uint8_t(_fill.g * paint.tint.g / 255),
                std::uint8_t(_fill.b * paint.tint.b / 255), _fill.a};
    canvas.fill(place, {0, 0, size().width, size().height}, own);
}

Drawing* Drawing::line(const std::vector<Point>& points, float width, Color color) {
    for (std::size_t i = 1; i < points.size(); ++i) {
        Point along = points[i] - points[i - 1];
        float length = std::hypot(along.x, along.y);
        // A repeated point has no direction and would divide by zero below.
        if (length <= 0) continue;
        // The direction turned by a quarter and cut to half the width: from (0, 0) to (10, 0) with
        // width 4 it is (0, 2).
        Point side{-along.y / length * width / 2, along.x / length * width / 2};
        polygon({points[i - 1] + side, points[i - 1] - side, points[i] - side, points[i] + side}, color);
    }
    return this;
}

Drawing* Drawing::box(const Rect& box, Color fill, float border, Color borderColor) {
    polygon({{box.x, box.y}, {box.right(), box.y}, {box.right(), box.top()}, {box.x, box.top()}}, fill);
    if (border > 0) {
        // The border lies inside the box. At 100 by 50 with a border of 4, the level lines run at
        // y 2 and 48, and the upright ones only from 4 to 46, so that no corner is painted twice.
        Rect in{box.x + border / 2, box.y + border / 2, box.width - border, box.height - border};
        line({{box.x, in.y}, {box.right(), in.y}}, border, borderColor);
        line({{box.x, in.top()}, {box.right(), in.top()}}, border, borderColor);
        line({{in.x, box.y + border}, {in.x, box.top() - border}}, border, borderColor);
        line({{in.right(), box.y + border}, {in.right(), box.top() - border}}, border, borderColor);
    }
    return this;
}

Drawing* Drawing::circle(Point centre, float radius, Color fill, int segments) {
    std::vector<Point> corners;
    for (int i = 0; i < segments; ++i) {
        float angle = 2 * std::numbers::pi_v<float> * float(i) / float(segments);
        corners.push_back({centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle)});
    }
    return polygon(corners, fill);
}

Drawing* Drawing::polygon(const std::vector<Point>& corners, Color fill) {
    // A fan around the first corner: four corners give 0 1 2 and 0 2 3, fewer than three give
    // nothing.
    for (std::size_t i = 2; i < corners.size(); ++i)
        for (Point corner : {corners[0], corners[i - 1], corners[i]}) _corners.push_back({corner, 0, 0, fill});
    redraw();
    return this;
}

Drawing* Drawing::clear() {
    _corners.clear();
    redraw();
    return this;
}

void Drawing::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (!_corners.empty()) canvas.triangles(nullptr, place, _corners, paint);
}

} // namespace zk
