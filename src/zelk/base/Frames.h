#pragma once
#include "base/Codec.h"

#include <utility>

namespace zk {

// Messages on a stream: each frame has its length in four bytes before it.
constexpr std::size_t LargestFrame = 4 * 1024 * 1024;

inline void appendFrame(Bytes& out, ByteView frame) {
    for (int shift = 0; shift < 32; shift += 8) out.push_back(std::uint8_t(frame.size() >> shift));
    out.insert(out.end(), frame.begin(), frame.end());
}

// Takes whole frames off what has come so far.
class FrameReader {
public:
    void add(const std::uint8_t* bytes, std::size_t count) { _in.insert(_in.end(), bytes, bytes + count); }
    bool next(Bytes& frame) {
        if (_in.size() - _at < 4) return rest();
        std::size_t length = 0;
        for (std::size_t i = 0; i < 4; ++i) length |= std::size_t(_in[_at + i]) << (8 * i);
        _tooLong = length > LargestFrame;
        if (_tooLong || _in.size() - _at - 4 < length) return rest();
        auto start = _in.begin() + std::ptrdiff_t(_at + 4);
        frame.assign(start, start + std::ptrdiff_t(length));
        _at += 4 + length;
        return true;
    }
    bool isTooLong() const { return _tooLong; } // nothing that follows can be read
    bool isInMiddle() const { return !_in.empty(); }

private:
    bool rest() {
        _in.erase(_in.begin(), _in.begin() + std::ptrdiff_t(std::exchange(_at, 0)));
        return false;
    }
    Bytes _in;
    std::size_t _at = 0;
    bool _tooLong = false;
};

} // namespace zk
