#pragma once
#include "Fields.h"

#include <charconv>
#include <map>
#include <optional>
#include <string>

namespace zk {

// Reads a value from its text; what is no such value leaves it as it is. Lists and structs can't be told in a text.
template <class T> bool readText(std::string_view text, T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
        value = text;
        return true;
    } else if constexpr (std::is_same_v<T, bool>) {
        value = text == "true" || text == "1";
        return true;
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number = std::underlying_type_t<T>(value);
        bool read = readText(text, number);
        value = T(number);
        return read;
    } else if constexpr (std::is_arithmetic_v<T>) {
        return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
    } else {
        return false;
    }
}
template <class T> bool readText(std::string_view text, std::optional<T>& value) {
    T read{};
    if (!readText(text, read)) return false;
    value = std::move(read);
    return true;
}

// Fills a struct from texts by the names of its fields; names that it lacks are passed over.
template <class T> T fromTexts(const std::map<std::string, std::string>& texts) {
    T record{};
    if constexpr (requires { &T::template visitFields<T, int>; }) {
        eachField(record, [&texts](std::string_view name, auto& value) {
            if (auto found = texts.find(std::string(name)); found != texts.end()) readText(found->second, value);
        });
    }
    return record;
}

} // namespace zk
