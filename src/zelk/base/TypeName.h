#pragma once
#include <cstdint>
#include <string_view>

namespace zk {

// The name of a type as it is written in the code, without its namespace.
template <class T> constexpr std::string_view typeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    std::size_t start = name.find("T = ") + 4;
    name = name.substr(start, name.find_first_of(";]", start) - start);
    std::size_t colons = name.rfind("::");
    return colons == std::string_view::npos ? name : name.substr(colons + 2);
}

// A short number for a name, the same in every build (FNV-1a).
constexpr std::uint32_t nameHash(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619u;
    return hash;
}

} // namespace zk
