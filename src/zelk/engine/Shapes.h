#pragma once
#include "engine/Node.h"

namespace zk {

// A rectangle of one colour. Without a size it covers the whole screen and its margins, around its place.
class ColorLayer : public NodeOf<ColorLayer> {
public:
    explicit ColorLayer(Color fill, Size size = {});
    Color fill() const { return _fill; }
    ColorLayer* fill(Color to);

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Color _fill;
};

// Lines, circles and boxes drawn in plain colours, in the node's own points.
class Drawing : public NodeOf<Drawing> {
public:
    Drawing* line(const std::vector<Point>& points, float width, Color color);
    Drawing* box(const Rect& box, Color fill, float border = 0, Color borderColor = {});
    Drawing* circle(Point centre, float radius, Color fill, int segments = 32);
    Drawing* polygon(const std::vector<Point>& corners, Color fill); // without dents
    Drawing* clear();

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    std::vector<Vertex> _corners;
};

} // namespace zk
