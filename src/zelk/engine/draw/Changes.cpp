/*
 * Finds what to draw anew by comparing two numbers for each tile, one mixed from what has gone and
 * one from what has come. A frame starts with begin, which sets both to zero; gone and come then
 * go through add, and end joins differing tiles into boxes. A tile that nothing was told about
 * stays zero on both sides and counts as unchanged.
 */
#include "engine/draw/Changes.h"

#include <algorithm>
#include <cmath>

namespace zk {

void Changes::begin(int width, int height) {
    _anew = width != _width || height != _height;
    _width = width, _height = height;
    // Rounded up, so that a narrow rest at the edge has tiles too: 100 pixels make 4 columns.
    _columns = (width + Side - 1) / Side, _rows = (height + Side - 1) / Side;
    for (auto* tiles : {&_before, &_now}) tiles->assign(std::size_t(_columns) * std::size_t(_rows), 0);
}

void Changes::add(std::vector<std::uint64_t>& tiles, const Rect& pixels, std::uint64_t content) const {
    auto tile = [](float at, int most) { return int(std::clamp(std::floor(at / Side), 0.f, float(most))); };
    // The left one may reach _columns, the right one may not: a box wholly beyond the right edge
    // then covers no tile.
    int left = tile(pixels.x, _columns), right = tile(pixels.right(), _columns - 1);
    int bottom = tile(pixels.y, _rows), top = tile(pixels.top(), _rows - 1);
    for (int row = bottom; row <= top; ++row)
        for (int column = left; column <= right; ++column) {
            std::uint64_t& all = tiles[std::size_t(row * _columns + column)];
            all = mixed(all, content);
        }
}

const std::vector<Rect>& Changes::end() {
    _boxes.clear();
    int changed = 0;
    std::size_t below = 0; // the first box that ends at the row's lower edge
    for (int row = 0; row < _rows && !_anew; ++row) {
        std::size_t own = _boxes.size();
        for (int column = 0, from; column < _columns; ++column) {
            auto differs = [&](int at) {
                return at < _columns &&
                       _now[std::size_t(row * _columns + at)] != _before[std::size_t(row * _columns + at)];
            };
            if (!differs(column)) continue;
            for (from = column; differs(column); ++column) ++changed;
            _boxes.push_back({float(from * Side), float(row * Side), float((column - from) * Side), Side});
        }
        // A box as wide as one right below it makes that one higher.
        for (std::size_t i = below; i < own; ++i) {
            auto above = std::find_if(_boxes.begin() + std::ptrdiff_t(own), _boxes.end(), [&](const Rect& box) {
                return box.x == _boxes[i].x && box.width == _boxes[i].width && box.y == _boxes[i].top();
            });
            if (above == _boxes.end()) continue;
            above->height += _boxes[i].height, above->y = _boxes[i].y;
            // The joined box stands among the row's own, so the next row can make it higher still;
            // this one is dropped as empty below.
            _boxes[i].height = 0;
        }
        below = own;
    }
    std::erase_if(_boxes, [](const Rect& box) { return box.empty(); });
    // Cutting everything along many boxes would cost more than what lies between them.
    if (_anew || changed * 4 > _columns * _rows * 3) _boxes = {{0, 0, float(_width), float(_height)}};
    return _boxes;
}

} // namespace zk
