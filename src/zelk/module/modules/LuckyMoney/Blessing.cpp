#include "module/modules/LuckyMoney/Blessing.h"

#include "base/Utf8.h"

namespace zk::luckymoney {

std::string_view cutBlessing(std::string_view typed) {
    constexpr double Most = 60, Letter = 1.5; // any other sign weighs as much as it has bytes
    double weight = 0;
    for (std::size_t at = 0, length; at < typed.size(); at += length) {
        length = utf8::length(typed, at);
        weight += length == 1 && !(typed[at] & 0x80) ? Letter : double(length);
        if (weight > Most) return typed.substr(0, at);
    }
    return typed;
}

} // namespace zk::luckymoney
