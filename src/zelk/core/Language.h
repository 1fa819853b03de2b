#pragma once
#include "base/Format.h"

namespace zk {

// The text of a key, as it stands in the text table. A key that the table lacks is its own text, and is told in the
// log.
const std::string& langText(std::string_view langKey);

// The text of a key, or the text itself where none is known by that key.
std::string textOrKey(std::string_view keyOrText);

// The text of a key with the values filled in, when there are any. L is short for it.
template <class... Args> std::string getLang(std::string_view langKey, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) return langText(langKey);
    else return format(langText(langKey), args...);
}
template <class... Args> std::string L(std::string_view langKey, const Args&... args) {
    return getLang(langKey, args...);
}

} // namespace zk
