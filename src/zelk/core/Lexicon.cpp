/*
 * Cleans chat text and checks names against the banned words of the lexicon table. delErrorChar
 * strips marks and characters that can't be sent, filter stars out banned words, and isLegal
 * refuses a name at its first fault. Words are sought in a lowered copy, whose positions are then
 * used on the original.
 */
#include "core/Lexicon.h"

#include "base/Utf8.h"
#include "core/Tables.h"
#include "tables/Text.h"

#include <algorithm>
#include <cctype>

namespace zk::Lexicon {
namespace {

// Takes one whole character, not an empty view. The size limit keeps out those of four UTF-8
// bytes, as most emoji are.
bool canBeSent(std::string_view character) {
    unsigned char first = static_cast<unsigned char>(character[0]);
    return first >= 0x20 && first != 0x7f && character != "#" && character != "<" && character != ">" &&
           character.size() < 4;
}

// The length of a whole mark at its start: a colour, a size, a link, an emoji or a thing. 0 for none.
std::size_t markLength(std::string_view text) {
    constexpr std::size_t Color = 7;
    constexpr std::pair<std::string_view, std::string_view> Marks[] = {
        {"<line:", ">"}, {"<fs", ">"}, {"<e>", "</e>"}, {"<i>", "</i>"}};
    if (text[0] == '#' && text.size() >= Color &&
        std::ranges::all_of(text.substr(1, Color - 1), [](unsigned char c) { return std::isxdigit(c) != 0; }))
        return Color;
    // An opening without its end is no mark and gives 0. delErrorChar then drops just the "<", so
    // "<fs" leaves "fs".
    for (auto [begin, end] : Marks)
        if (std::size_t at = text.starts_with(begin) ? text.find(end) : text.npos; at != text.npos)
            return at + end.size();
    return 0;
}

// Only ASCII letters change, each byte for one byte, so an offset here is the same offset in the
// original text.
std::string lower(std::string_view text) {
    std::string made(text);
    for (char& c : made)
        if (static_cast<unsigned char>(c) < 0x80) c = char(std::tolower(c));
    return made;
}

// The first banned word from a place on.
struct Found {
    std::size_t at = std::string::npos, length = 0;
};
Found findBanned(const std::string& text, std::size_t from) {
    Found first;
    for (auto& [key, row] : require<LexiconConfig>()) {
        // An empty word would be found everywhere with length 0, and filter would never get on.
        if (row.word.empty()) continue;
        std::size_t at = text.find(lower(row.word), from);
        // The earliest word wins, and at the same place the longest, so that no tail of it stays
        // readable. The length means something only when a place was found.
        if (at < first.at || (at == first.at && row.word.size() > first.length)) first = {at, row.word.size()};
    }
    return first;
}

} // namespace

std::string delErrorChar(std::string_view text) {
    std::string kept;
    for (std::size_t at = 0; at < text.size();) {
        // Marks are tried first, as the character test would take only the "#" from "#ff0000Hi"
        // and leave "ff0000Hi" instead of "Hi".
        if (std::size_t mark = markLength(text.substr(at))) {
            at += mark;
            continue;
        }
        std::size_t length = utf8::length(text, at);
        if (canBeSent(text.substr(at, length))) kept.append(text, at, length);
        at += length;
    }
    return kept;
}

std::string filter(std::string_view text) {
    std::string plain = lower(text), made;
    std::size_t done = 0;
    for (Found found = findBanned(plain, 0); found.at != std::string::npos; found = findBanned(plain, done)) {
        made.append(text, done, found.at - done);
        done = found.at + found.length;
        // Counts characters, not bytes: a banned word of two Chinese characters takes six bytes
        // but becomes "**".
        made.append(utf8::count(text.substr(found.at, found.length)), '*');
    }
    return made.append(text.substr(done));
}

bool isLegal(std::string_view name, std::string* offending) {
    auto refuse = [offending](std::string_view part) {
        if (offending) *offending = part;
        return false;
    };
    for (std::size_t at = 0, length; at < name.size(); at += length) {
        length = utf8::length(name, at);
        std::string_view character = name.substr(at, length);
        // The second space is the full-width one of Chinese input, which canBeSent lets through.
        if (character == " " || character == "　" || !canBeSent(character)) return refuse(character);
    }
    Found found = findBanned(lower(name), 0);
    // The part is cut from the name as it was typed, not from its lowered copy.
    return found.at == std::string::npos || refuse(name.substr(found.at, found.length));
}

} // namespace zk::Lexicon
