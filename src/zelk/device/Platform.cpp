/*
 * Names the platform in small letters and computes MD5 sums without a library. md5 pads the text
 * to whole blocks of 64 bytes, lets mix fold them into the state one after the other, and prints
 * the state as hexadecimal digits.
 */
#include "device/Platform.h"

#include <SDL.h>
#include <array>
#include <bit>
#include <cctype>
#include <cmath>
#include <cstdint>

namespace zk::Platform {
namespace {

using State = std::array<std::uint32_t, 4>;

// Each round of 16 steps reads the block's 16 words in another order: step 17 takes word (5 * 17 +
// 1) % 16 = 6.
void mix(State& state, const unsigned char* block) {
    static constexpr int Turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    auto [a, b, c, d] = state;
    for (unsigned step = 0; step < 64; ++step) {
        unsigned round = step / 16, word = 0;
        std::uint32_t mixed = 0;
        if (round == 0) mixed = (b & c) | (~b & d), word = step;
        else if (round == 1) mixed = (d & b) | (~d & c), word = (5 * step + 1) % 16;
        else if (round == 2) mixed = b ^ c ^ d, word = (3 * step + 5) % 16;
        else mixed = c ^ (b | ~d), word = 7 * step % 16;
        const unsigned char* bytes = block + word * 4;
        // The constant of each step is computed from the sine, and the word is put together lowest
        // byte first, whatever the machine's own byte order.
        mixed += a + std::uint32_t(std::floor(std::abs(std::sin(double(step + 1))) * 4294967296.)) +
                 (std::uint32_t(bytes[0]) | std::uint32_t(bytes[1]) << 8 | std::uint32_t(bytes[2]) << 16 |
                  std::uint32_t(bytes[3]) << 24);
        a = d, d = c, c = b;
        b += std::rotl(mixed, Turns[round][step % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

} // namespace

std::string name() {
    std::string text = SDL_GetPlatform();
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

std::string md5(std::string_view text) {
    std::string padded(text);
    padded += '\x80';
    // Leaves 8 bytes of the last block for the length: 3 characters are padded to 56 bytes, but 56
    // characters need a second block and give 120.
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    for (int shift = 0; shift < 64; shift += 8) padded += char(std::uint64_t(text.size()) * 8 >> shift);
    State state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (std::size_t at = 0; at < padded.size(); at += 64)
        mix(state, reinterpret_cast<const unsigned char*>(padded.data()) + at);
    std::string digits;
    // Lowest byte first, but its high half before its low one: 0x67452301 becomes "01234567".
    for (std::uint32_t part : state)
        for (int shift = 0; shift < 32; shift += 8)
            for (int half : {4, 0}) digits += "0123456789abcdef"[part >> (shift + half) & 15];
    return digits;
}

} // namespace zk::Platform
