#pragma once
#include "base/Geometry.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace zk {

// Brings together what is drawn alike, since each change costs: something may be drawn earlier than it came as long as
// it covers nothing that came between.
class DrawOrder {
public:
    void begin(Size points);
    // The next thing; `look` is the same number for all that go out together.
    void add(std::size_t thing, const Rect& box, std::uint64_t look);

    template <class Draw> void each(Draw draw) const {
        for (std::size_t i = 0; i < _used; ++i)
            for (std::size_t thing : _runs[i].things) draw(thing);
    }

private:
    static constexpr int Columns = 64, Rows = 36; // of a grid over the screen
    struct Run {
        std::uint64_t look = 0;
        std::array<std::uint64_t, Rows> covered{}; // a bit for each column
        std::vector<std::size_t> things;
    };
    Size _cell;
    std::vector<Run> _runs; // those from _used on wait for the next frame
    std::size_t _used = 0;
};

} // namespace zk
