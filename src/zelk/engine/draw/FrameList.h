#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace zk {

// What a frame draws, in its order. Stretches that are as in the frame before are named again, not copied: with that a
// frame costs little more than what is new in it. Things are told apart by the number `content`.
template <class Thing> class FrameList {
public:
    void begin() {
        _now.swap(_before);
        _now.clear();
        _repeated.clear();
    }
    std::size_t size() const { return _now.size(); }
    Thing& operator[](std::size_t at) { return _things[_now[at]]; }
    const Thing& operator[](std::size_t at) const { return _things[_now[at]]; }

    void add(const Thing& thing) {
        if (_free.empty()) {
            _now.push_back(std::uint32_t(_things.size()));
            _things.push_back(thing);
        } else {
            _now.push_back(_free.back());
            _free.pop_back();
            _things[_now.back()] = thing;
        }
    }

    // A stretch of the frame before.
    void repeat(std::size_t first, std::size_t count) {
        std::size_t now = _now.size(), end = _repeated.empty() ? 0 : _repeated.back().before + _repeated.back().count;
        if (first < end) { // it has changed its place in the order
            for (std::size_t i = first; i < first + count; ++i) add(Thing(_things[_before[i]]));
            return;
        }
        auto from = _before.begin() + std::ptrdiff_t(first);
        _now.insert(_now.end(), from, from + std::ptrdiff_t(count));
        if (!_repeated.empty() && first == end && now == _repeated.back().now + _repeated.back().count)
            _repeated.back().count += count;
        else _repeated.push_back({first, now, count});
    }

    // Ends the frame and tells what has gone and what has come, each with a number for the stretch that it lies in:
    // between two stretches everything is as before.
    template <class Gone, class Come> void compare(Gone gone, Come come) {
        std::size_t before = 0, now = 0;
        std::uint64_t stretch = 0;
        auto until = [&](std::size_t endBefore, std::size_t endNow) {
            for (++stretch; before < endBefore || now < endNow;) {
                const Thing* old = before < endBefore ? &_things[_before[before]] : nullptr;
                const Thing* next = now < endNow ? &_things[_now[now]] : nullptr;
                if (old && next && old->content == next->content) {
                    ++stretch;
                } else {
                    if (old) gone(*old, stretch);
                    if (next) come(*next, stretch);
                }
                if (old) _free.push_back(_before[before++]);
                if (next) ++now;
            }
        };
        for (const Repeated& part : _repeated) {
            until(part.before, part.now);
            before += part.count, now += part.count;
        }
        until(_before.size(), _now.size());
    }

private:
    struct Repeated {
        std::size_t before, now, count;
    };
    std::vector<Thing> _things;
    std::vector<std::uint32_t> _now, _before, _free; // places of things
    std::vector<Repeated> _repeated;                 // in the same order in both frames
};

} // namespace zk
