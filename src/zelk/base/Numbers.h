/*
 * Narrows and calculates without wrapping round. The conversions compare with the limits before
 * they cast; the arithmetic lets compiler builtins report an overflow and then tells from the
 * signs of the operands which limit was passed.
 */
#pragma once
#include <concepts>
#include <limits>
#include <type_traits>
#include <utility>

// Sums of numbers that a server or a table gave: what would overflow stays at the end of the range.
namespace zk {

template <std::integral To, std::integral From> constexpr To clampTo(From value) {
    // std::cmp_less compares by value across signedness, so -1 for an unsigned type gives 0.
    if (std::cmp_less(value, std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
    if (std::cmp_greater(value, std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
    return To(value);
}

template <std::integral To> constexpr To clampTo(double value) {
    // Negated so that a NaN ends here too and is never cast.
    if (!(value > double(std::numeric_limits<To>::min()))) return std::numeric_limits<To>::min();
    return value < double(std::numeric_limits<To>::max()) ? To(value) : std::numeric_limits<To>::max();
}

template <std::integral T> constexpr T addClamped(T a, std::type_identity_t<T> b) {
    T sum{};
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    // Only operands of the same sign overflow, so b alone decides: 100 + 100 in int8_t gives 127.
    return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <std::integral T> constexpr T subClamped(T a, std::type_identity_t<T> b) {
    T rest{};
    if (!__builtin_sub_overflow(a, b, &rest)) return rest;
    // For unsigned types this is the lower end: 3 - 5 gives 0.
    return b > 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <std::integral T> constexpr T mulClamped(T a, std::type_identity_t<T> b) {
    T product{};
    if (!__builtin_mul_overflow(a, b, &product)) return product;
    return (a < 0) != (b < 0) ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

} // namespace zk
