/*
 * Walks, reads, writes and cuts UTF-8 text by characters. The walks here step by length, which
 * judges the bytes at a place, so counting, cutting and decoding agree on where a character
 * starts, even in broken text.
 */
#include "base/Utf8.h"

namespace zk::utf8 {

std::size_t length(std::string_view text, std::size_t at) {
    // Places past the end read as 0, which continues no character, so one cut off at the end
    // counts as single bytes.
    auto byte = [&](std::size_t place) { return place < text.size() ? std::uint8_t(text[place]) : 0; };
    std::uint8_t first = byte(at);
    std::size_t wanted = first >= 0xF0 && first < 0xF5   ? 4
                         : first >= 0xE0 && first < 0xF0 ? 3
                         : first >= 0xC2 && first < 0xE0 ? 2
                                                         : 1;
    for (std::size_t i = 1; i < wanted; ++i)
        if ((byte(at + i) & 0xC0) != 0x80) return 1;
    return wanted;
}

// The place must lie inside the text.
char32_t decode(std::string_view text, std::size_t at) {
    std::size_t size = length(text, at);
    std::uint8_t first = std::uint8_t(text[at]);
    if (size == 1) return first < 0x80 ? first : 0xFFFD;
    // Keeps the value bits of the first byte. E5 A4 A9 has size 3: 5, then 0x24 and 0x29, makes
    // 0x5929.
    char32_t code = first & (0x7F >> size);
    for (std::size_t i = 1; i < size; ++i) code = code << 6 | (std::uint8_t(text[at + i]) & 0x3F);
    return code;
}

void append(std::string& text, char32_t code) {
    if (code < 0x80) {
        text += char(code);
        return;
    }
    int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    // The leading ones tell the size: for 0x5929 more is 2, which gives 0xE0 | 5 = 0xE5.
    text += char((0xFF00 >> (more + 1) & 0xFF) | code >> (6 * more));
    while (more--) text += char(0x80 | (code >> (6 * more) & 0x3F));
}

std::size_t count(std::string_view text) {
    std::size_t characters = 0;
    for (std::size_t at = 0; at < text.size(); at += length(text, at)) ++characters;
    return characters;
}

std::string_view cutCharacters(std::string_view text, std::size_t most) {
    std::size_t at = 0;
    while (most-- && at < text.size()) at += length(text, at);
    return text.substr(0, at);
}

// "a" and a character of three bytes, cut at 3 bytes, leave only "a".
std::string_view cutBytes(std::string_view text, std::size_t most) {
    std::size_t at = 0;
    while (at < text.size() && at + length(text, at) <= most) at += length(text, at);
    return text.substr(0, at);
}

bool isBlank(std::string_view text) {
    for (std::size_t at = 0; at < text.size(); at += length(text, at)) {
        char32_t code = decode(text, at);
        if (code != U' ' && code != U'\u00A0' && code != U'\u3000') return false;
    }
    return true;
}

} // namespace zk::utf8
