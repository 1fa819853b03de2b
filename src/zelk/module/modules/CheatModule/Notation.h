#pragma once
#include "base/Codec.h"
#include "base/Data.h"

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

// How a developer writes values in a command, and how they are written out for him.
namespace zk::Notation {

using Words = std::vector<std::string>;
Words split(std::string_view text, char at); // two in a row give an empty word
std::string join(const Words& words, std::string_view between = " ", std::size_t from = 0);

Data::Texts fields(std::string_view text); // "openPage=3,bagPos=2"
// The fields of a message in their order: 5,"text",{1,2} for a record, [1,2] for a list, 5u for an id without a sign.
// Nothing for what can't be read.
std::optional<Bytes> message(std::string_view name, std::string_view fields); // as a frame

template <class T> std::string written(const T& value) {
    if constexpr (std::is_enum_v<T>) return std::to_string(std::int64_t(value));
    else if constexpr (std::is_arithmetic_v<T>) return std::to_string(value);
    else if constexpr (std::convertible_to<T, std::string>) return '"' + std::string(value) + '"';
    else if constexpr (HasFields<T>) {
        std::string all;
        eachField(value, [&all](std::string_view name, const auto& field) {
            all.append(all.empty() ? "" : ", ").append(name).append(" = ").append(written(field));
        });
        return "{" + all + "}";
    } else if constexpr (IsOptional<T>) return value ? written(*value) : "nil";
    else {
        std::string all;
        for (const auto& entry : value) {
            all += all.empty() ? "" : ", ";
            if constexpr (IsMap<T>) all += "[" + written(entry.first) + "] = " + written(entry.second);
            else all += written(typename T::value_type(entry));
        }
        return "{" + all + "}";
    }
}

} // namespace zk::Notation
