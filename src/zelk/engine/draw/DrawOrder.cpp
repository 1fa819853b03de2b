/*
 * Gathers things into runs of one look, so that each can hand them out run by run. A thing joins
 * an earlier run only if no run after that one shares a grid cell with it. Otherwise it opens a
 * new run at the end.
 */
#include "engine/draw/DrawOrder.h"

#include <algorithm>

namespace zk {

void DrawOrder::begin(Size points) {
    _cell = {points.width / Columns, points.height / Rows};
    _used = 0;
}

void DrawOrder::add(std::size_t thing, const Rect& box, std::uint64_t look) {
    auto cell = [](float at, float length, int count) { return int(std::clamp(at / length, 0.f, float(count - 1))); };
    int left = cell(box.x, _cell.width, Columns), right = cell(box.right(), _cell.width, Columns);
    int low = cell(box.y, _cell.height, Rows), high = cell(box.top(), _cell.height, Rows);
    // Bits left to right are set: 2 to 4 gives ~0 >> 61 = 7, shifted by 2 to 28.
    std::uint64_t columns = (~std::uint64_t{0} >> (Columns - 1 - right + left)) << left;
    auto lies = [&](const Run& run) {
        for (int row = low; row <= high; ++row)
            if (run.covered[std::size_t(row)] & columns) return true;
        return false;
    };

    // Stops at the newest run that has this look or touches the box, since passing a touched one
    // could put the thing beneath it.
    std::size_t at = _used;
    while (at > 0 && _runs[at - 1].look != look && !lies(_runs[at - 1])) --at;
    if (at > 0 && _runs[at - 1].look == look) {
        --at;
    } else {
        at = _used++;
        if (at == _runs.size()) _runs.emplace_back();
        _runs[at].look = look, _runs[at].covered = {};
        _runs[at].things.clear();
    }
    _runs[at].things.push_back(thing);
    for (int row = low; row <= high; ++row) _runs[at].covered[std::size_t(row)] |= columns;
}

} // namespace zk
