#pragma once
#include "base/Geometry.h"

#include <cstdint>
#include <vector>

namespace zk {

// Tells where the screen shows something else than in the frame before: for each of its tiles it compares a number that
// is made of all that went from there with one of all that has come, each in its order.
class Changes {
public:
    // A frame of so many pixels. Of another size than the one before, it is new everywhere.
    void begin(int width, int height);
    // Something was drawn inside the box in the frame before, or is drawn there now; `content` tells what, and all of
    // how. What is the same in both, between the same others, needn't be told.
    void gone(const Rect& pixels, std::uint64_t content) { add(_before, pixels, content); }
    void come(const Rect& pixels, std::uint64_t content) { add(_now, pixels, content); }
    // Boxes of pixels that cover all changes and never each other.
    const std::vector<Rect>& end();

    static std::uint64_t mixed(std::uint64_t all, std::uint64_t next) {
        all = (all ^ next) * 0x9E3779B97F4A7C15u;
        return all ^ (all >> 32);
    }

private:
    void add(std::vector<std::uint64_t>& tiles, const Rect& pixels, std::uint64_t content) const;

    static constexpr int Side = 32; // pixels of a tile
    int _width = 0, _height = 0;
    int _columns = 0, _rows = 0;
    bool _anew = true; // of another size than before
    std::vector<std::uint64_t> _now, _before;
    std::vector<Rect> _boxes;
};

} // namespace zk
