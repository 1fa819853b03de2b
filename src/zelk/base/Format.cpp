/*
 * Fills a text by scanning for percent signs and handing each directive the next value. The
 * value's own kind decides how it is written: texts go in unchanged, numbers are converted to the
 * type that the directive's letter needs before snprintf sees them. So a letter that doesn't suit
 * its value still gives a readable result.
 */
#include "base/Format.h"

#include <charconv>
#include <cmath>
#include <cstdio>

namespace zk {
namespace {

// The shortest form of a number: 3, not 3.0.
std::string plain(double number) {
    // Whole numbers below 1e15 go through an integer, which also keeps the cast in range: 3.0
    // gives 3, 2.5 stays 2.5.
    char text[32];
    auto end = number == std::floor(number) && std::abs(number) < 1e15
                   ? std::to_chars(text, text + 32, std::int64_t(number)).ptr
                   : std::to_chars(text, text + 32, number).ptr;
    return {text, end};
}

template <class T> void writeNumber(std::string& out, std::string_view flags, const char* directive, T value) {
    std::string pattern = "%" + std::string(flags.substr(0, 8)) + directive;
    char text[352]; // holds every number written in full
    int size = std::snprintf(text, sizeof text, pattern.c_str(), value);
    // snprintf returns the length it wanted, so a wide field such as %400d is cut to the 351
    // characters that fit.
    if (size > 0) out.append(text, std::size_t(std::min<int>(size, int(sizeof text) - 1)));
}

} // namespace

void FormatArg::write(std::string& out, std::string_view flags, char directive) const {
    if (_kind == Text) {
        out += _text;
        return;
    }
    double number = _kind == Integer ? double(_integer) : _number;
    // Casting a double outside the range of int64 is undefined, so such a value or a NaN counts as
    // 0; 3.7 becomes 3.
    std::int64_t whole = _kind == Integer ? _integer : std::abs(_number) < 9e18 ? std::int64_t(_number) : 0;
    switch (directive) {
    case 'd':
    case 'i': return writeNumber(out, flags, "lld", static_cast<long long>(whole));
    case 'u': return writeNumber(out, flags, "llu", static_cast<unsigned long long>(whole));
    case 'x': return writeNumber(out, flags, "llx", static_cast<unsigned long long>(whole));
    case 'X': return writeNumber(out, flags, "llX", static_cast<unsigned long long>(whole));
    case 'f': return writeNumber(out, flags, "f", number);
    default: out += _kind == Integer ? std::to_string(_integer) : plain(_number);
    }
}

std::string formatText(std::string_view text, std::span<const FormatArg> values) {
    std::string out;
    out.reserve(text.size() + 16);
    std::size_t next = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] != '%') {
            out += text[at];
            continue;
        }
        std::size_t end = text.find_first_not_of("0123456789.+- ", at + 1);
        if (end != std::string_view::npos && end == at + 1 && text[end] == '%') {
            out += '%';
            at = end;
            continue;
        }
        bool isDirective =
            end != std::string_view::npos && std::string_view("sdiuxXfgc").find(text[end]) != std::string_view::npos;
        if (!isDirective || next >= values.size()) {
            // Since at stays on the percent sign, the next rounds copy the flags and letter as
            // plain characters.
            out += '%';
            continue;
        }
        values[next++].write(out, text.substr(at + 1, end - at - 1), text[end]);
        at = end;
    }
    return out;
}

} // namespace zk
