/*
 * Computes boxes and affine maps whose results depend on several edges or corners at once.
 */
#include "base/Geometry.h"

#include <algorithm>

namespace zk {

Rect Rect::united(const Rect& other) const {
    if (empty()) return other;
    if (other.empty()) return *this;
    float left = std::min(x, other.x), bottom = std::min(y, other.y);
    return {left, bottom, std::max(right(), other.right()) - left, std::max(top(), other.top()) - bottom};
}

Rect Rect::intersected(const Rect& other) const {
    // Boxes that don't meet get a side of 0, so empty() holds: spans 0 to 10 and 20 to 30 give 10
    // - 20, raised to 0.
    float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(0.f, std::min(right(), other.right()) - left),
            std::max(0.f, std::min(top(), other.top()) - bottom)};
}

Affine Affine::inverse() const {
    float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, 1e9f, 1e9f};
    float by = 1 / area;
    // The last two terms take the shift back through the inverted 2x2 part.
    return {d * by, -b * by, -c * by, a * by, (c * ty - d * tx) * by, (b * tx - a * ty) * by};
}

Rect Affine::apply(const Rect& rect) const {
    // Turning or mirroring can make any corner the outermost, so all four are mapped.
    Point corners[] = {apply(Point{rect.x, rect.y}), apply(Point{rect.right(), rect.y}),
                       apply(Point{rect.x, rect.top()}), apply(Point{rect.right(), rect.top()})};
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

} // namespace zk
