#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace zk {

// One value that is put into a text.
class FormatArg {
public:
    template <class T>
    requires std::is_integral_v<T> FormatArg(T value) : _kind(Integer), _integer(std::int64_t(value)) {}
    template <class T>
    requires std::is_enum_v<T> FormatArg(T value) : _kind(Integer), _integer(std::int64_t(value)) {}
    FormatArg(double value) : _kind(Number), _number(value) {}
    FormatArg(std::string_view value) : _kind(Text), _text(value) {}
    FormatArg(const std::string& value) : _kind(Text), _text(value) {}
    FormatArg(const char* value) : _kind(Text), _text(value) {}

    void write(std::string& out, std::string_view flags, char directive) const;

private:
    enum Kind { Integer, Number, Text } _kind;
    std::int64_t _integer = 0;
    double _number = 0;
    std::string_view _text;
};

// Fills the directives of a text (%s, %d, %02d, %.1f, %X, %%) in order. Texts come from tables, so one that doesn't fit
// its values is borne: a value is written as what it is, and a directive without a value stays as it stands.
std::string formatText(std::string_view text, std::span<const FormatArg> values);

template <class... Args> std::string format(std::string_view text, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) return formatText(text, {});
    else {
        const FormatArg values[] = {FormatArg(args)...};
        return formatText(text, values);
    }
}

} // namespace zk
