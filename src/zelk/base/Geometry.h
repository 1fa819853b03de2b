#pragma once
#include <cmath>
#include <cstdint>

namespace zk {

// Points of the design size; the origin is the lower left corner and y grows upward.
struct Point {
    float x = 0;
    float y = 0;
    bool operator==(const Point&) const = default;
    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(float by) const { return {x * by, y * by}; }
};
inline float distance(Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

struct Size {
    float width = 0;
    float height = 0;
    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    bool operator==(const Rect&) const = default;
    bool empty() const { return width <= 0 || height <= 0; }
    float right() const { return x + width; }
    float top() const { return y + height; }
    Point middle() const { return {x + width / 2, y + height / 2}; }
    bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool intersects(const Rect& other) const {
        return x < other.right() && other.x < right() && y < other.top() && other.y < top();
    }
    Rect united(const Rect& other) const; // the smallest around both; an empty one counts for nothing
    Rect intersected(const Rect& other) const;
};

struct Color {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;
    bool operator==(const Color&) const = default;
    static constexpr Color rgb(std::uint32_t hex) {
        return {std::uint8_t(hex >> 16), std::uint8_t(hex >> 8), std::uint8_t(hex), 255};
    }
};

// Maps x, y to a·x + c·y + tx, b·x + d·y + ty.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    bool operator==(const Affine&) const = default;
    Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // First the other one, then this.
    Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
    }
    bool upright() const { return b == 0 && c == 0; } // boxes stay boxes
    Affine inverse() const;                           // of a flat one, one that maps everything to far away
    Rect apply(const Rect& rect) const;               // the box around the mapped one
};

} // namespace zk
