/*
 * Parses the short text forms that a developer types: words split at a sign, key=value pairs, and
 * nested message fields that become a binary frame. Reader consumes its view from the front, and
 * values and value call each other for nested braces and brackets.
 */
#include "module/modules/CheatModule/Notation.h"

#include "base/TypeName.h"

#include <charconv>

namespace zk::Notation {

// The rest after the last sign is a word too, so "a,,b" gives "a", "" and "b", and an empty text
// gives one empty word.
Words split(std::string_view text, char at) {
    Words words;
    for (std::size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + 1))
        words.emplace_back(text.substr(0, end));
    words.emplace_back(text);
    return words;
}

std::string join(const Words& words, std::string_view between, std::size_t from) {
    std::string text;
    for (std::size_t i = from; i < words.size(); ++i) text.append(i > from ? between : "").append(words[i]);
    return text;
}

// Only the first equals sign divides, so "a=1=2" stores "1=2" under "a". A part without one is
// dropped, and a repeated key keeps its last value.
Data::Texts fields(std::string_view text) {
    Data::Texts texts;
    for (const std::string& each : split(text, ','))
        if (std::size_t equals = each.find('='); equals != each.npos)
            texts[each.substr(0, equals)] = each.substr(equals + 1);
    return texts;
}

namespace {

// Values up to the closing sign, or to the end.
struct Reader {
    std::string_view left;
    int depth = 0;

    bool values(char closing, Bytes& out, int& count) {
        // Bounds the recursion, so deeply nested input fails instead of using up the stack.
        if (++depth > 20) return false;
        while (!left.empty() && left.front() != closing) {
            if (!value(out)) return false;
            ++count;
            if (!left.empty() && left.front() == ',') left.remove_prefix(1);
            else if (!left.empty() && left.front() != closing) return false;
        }
        --depth;
        // message passes a null sign as closing, meaning the values must run to the end of the
        // text.
        if (!closing) return left.empty();
        if (left.empty()) return false;
        left.remove_prefix(1);
        return true;
    }
    bool value(Bytes& out) {
        char first = left.front();
        if (first == '"') {
            std::size_t end = left.find('"', 1);
            if (end == left.npos) return false;
            writeValue(std::string(left.substr(1, end - 1)), out);
            left.remove_prefix(end + 1);
            return true;
        }
        if (first == '{' || first == '[') {
            left.remove_prefix(1);
            Bytes inner;
            int count = 0;
            if (!values(first == '{' ? '}' : ']', inner, count)) return false;
            // The content is gathered in inner first because its prefix must precede it: a record
            // is led by its size in bytes, a list by its number of entries, so [7,8] writes 2.
            writeNumber(out, first == '{' ? inner.size() : std::size_t(count));
            out.insert(out.end(), inner.begin(), inner.end());
            return true;
        }
        std::int64_t number = 0;
        auto [end, error] = std::from_chars(left.data(), left.data() + left.size(), number);
        if (error != std::errc()) return false;
        left.remove_prefix(std::size_t(end - left.data()));
        if (!left.empty() && left.front() == 'u') {
            left.remove_prefix(1);
            writeNumber(out, std::uint64_t(number));
        } else writeValue(number, out);
        return true;
    }
};

} // namespace

std::optional<Bytes> message(std::string_view name, std::string_view fields) {
    Bytes frame;
    std::uint64_t number = 0;
    auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    // The name counts as a number only if all of it was read: "12" is used as it is, "12ab" is
    // hashed.
    bool isNumber = error == std::errc() && end == name.data() + name.size();
    writeNumber(frame, isNumber ? number : nameHash(name));
    int count = 0;
    Reader reader{fields};
    if (!reader.values('\0', frame, count)) return std::nullopt;
    return frame;
}

} // namespace zk::Notation
