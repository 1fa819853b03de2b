#pragma once
#include "base/Fields.h"
#include "base/PlayerText.h"

#include <array>
#include <cstdint>
#include <cstring>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

// How messages travel. Numbers take as few bytes as they need; a struct is its length and then its fields in order,
// without those at its end that have their default value. So a reader bears missing fields, unknown ones at the end,
// and any bytes whatsoever.
namespace zk {

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

template <class T>
concept HasFields = requires {
    &T::template visitFields<T, int>;
};
template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};
template <class T>
concept IsOptional = requires(T v) {
    v.has_value();
    v.reset();
};

inline void writeNumber(Bytes& out, std::uint64_t number) {
    for (; number >= 0x80; number >>= 7) out.push_back(std::uint8_t(number | 0x80));
    out.push_back(std::uint8_t(number));
}

// Takes a number off the front; false when the bytes end before it does.
inline bool readNumber(ByteView& in, std::uint64_t& number) {
    number = 0;
    for (std::size_t at = 0; at < in.size() && at < 10; ++at) {
        number |= std::uint64_t(in[at] & 0x7F) << (7 * at);
        if (in[at] < 0x80) {
            in = in.subspan(at + 1);
            return true;
        }
    }
    return false;
}

// While it lives, what is read may not take more memory than this; a few bytes can claim to be very long lists.
class ReadLimit {
public:
    explicit ReadLimit(std::size_t bytes) : _before(std::exchange(_left, bytes)) {}
    ~ReadLimit() { _left = _before; }
    static bool take(std::size_t count, std::size_t size) {
        if (count > _left / size) return false;
        _left -= count * size;
        return true;
    }

private:
    static inline thread_local std::size_t _left = std::size_t(-1);
    std::size_t _before;
};

template <class T> void encode(const T& record, Bytes& out);
template <class T> bool decode(ByteView in, T& record);

template <class T> void writeValue(const T& value, Bytes& out) {
    if constexpr (std::is_enum_v<T>) {
        writeValue(std::underlying_type_t<T>(value), out);
    } else if constexpr (std::is_floating_point_v<T>) {
        std::uint8_t bytes[sizeof(T)];
        std::memcpy(bytes, &value, sizeof(T));
        out.insert(out.end(), bytes, bytes + sizeof(T));
    } else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
        std::int64_t wide = value;
        writeNumber(out, std::uint64_t(wide) << 1 ^ std::uint64_t(wide >> 63)); // small negative ones stay short
    } else if constexpr (std::is_integral_v<T>) {
        writeNumber(out, value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        writeNumber(out, value.size());
        out.insert(out.end(), value.begin(), value.end());
    } else if constexpr (HasFields<T>) {
        std::size_t start = out.size();
        out.push_back(0); // most structs are shorter than 128 bytes
        encode(value, out);
        std::size_t length = out.size() - start - 1;
        if (length < 0x80) {
            out[start] = std::uint8_t(length);
        } else {
            Bytes head;
            writeNumber(head, length);
            out[start] = head[0];
            out.insert(out.begin() + std::ptrdiff_t(start) + 1, head.begin() + 1, head.end());
        }
    } else if constexpr (IsOptional<T>) {
        out.push_back(value.has_value());
        if (value) writeValue(*value, out);
    } else {
        writeNumber(out, value.size());
        for (const auto& entry : value) {
            if constexpr (IsMap<T>) {
                writeValue(entry.first, out);
                writeValue(entry.second, out);
            } else {
                writeValue(typename T::value_type(entry), out);
            }
        }
    }
}

template <class T> bool readValue(ByteView& in, T& value) {
    if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        if (!readValue(in, number)) return false;
        value = T(number);
        return true;
    } else if constexpr (std::is_floating_point_v<T>) {
        if (in.size() < sizeof(T)) return false;
        std::memcpy(&value, in.data(), sizeof(T));
        in = in.subspan(sizeof(T));
        return value == value; // no reader is prepared for a NaN
    } else if constexpr (std::is_integral_v<T>) {
        std::uint64_t number;
        if (!readNumber(in, number)) return false;
        if constexpr (std::is_same_v<T, bool>) value = number != 0;
        else if constexpr (std::is_signed_v<T>) value = T(std::int64_t(number >> 1 ^ (0 - (number & 1))));
        else value = T(number);
        return true;
    } else if constexpr (std::is_same_v<T, std::string>) {
        std::uint64_t length;
        if (!readNumber(in, length) || length > in.size()) return false;
        value.assign(reinterpret_cast<const char*>(in.data()), length);
        in = in.subspan(length);
        return true;
    } else if constexpr (HasFields<T>) {
        std::uint64_t length;
        if (!readNumber(in, length) || length > in.size()) return false;
        if (!decode(in.first(length), value)) return false;
        in = in.subspan(length);
        return true;
    } else if constexpr (IsOptional<T>) {
        if (in.empty()) return false;
        bool given = in[0];
        in = in.subspan(1);
        value.reset();
        return !given || readValue(in, value.emplace());
    } else {
        std::uint64_t count;
        if (!readNumber(in, count) || count > in.size()) return false; // an entry takes a byte at least
        constexpr std::size_t Node = IsMap<T> ? 64 : 0; // around each entry, and slower to make than its bytes tell
        if (!ReadLimit::take(count, sizeof(typename T::value_type) + Node)) return false;
        value.clear();
        if constexpr (requires { value.reserve(count); }) value.reserve(std::min<std::uint64_t>(count, 1024));
        while (count--) {
            if constexpr (IsMap<T>) {
                typename T::key_type key{};
                if (!readValue(in, key) || !readValue(in, value[std::move(key)])) return false;
            } else {
                typename T::value_type entry{};
                if (!readValue(in, entry)) return false;
                value.push_back(std::move(entry));
            }
        }
        return true;
    }
}

// The bytes of each field of a struct with its default values.
template <class T> const std::vector<Bytes>& defaultFields() {
    static const std::vector<Bytes> fields = [] {
        std::vector<Bytes> made;
        const T record{};
        eachField(record, [&made](std::string_view, const auto& value) { writeValue(value, made.emplace_back()); });
        return made;
    }();
    return fields;
}

template <class T> void encode(const T& record, Bytes& out) {
    const std::vector<Bytes>& defaults = defaultFields<T>();
    std::size_t index = 0;
    std::size_t needed = out.size(); // where the last field ends that has another value
    eachField(record, [&](std::string_view, const auto& value) {
        std::size_t start = out.size();
        writeValue(value, out);
        const Bytes& usual = defaults[index++];
        bool isUsual = out.size() - start == usual.size() &&
                       std::equal(usual.begin(), usual.end(), out.begin() + std::ptrdiff_t(start));
        if (!isUsual) needed = out.size();
    });
    out.resize(needed);
}

// False when a field can't be read; the fields before it are then filled.
template <class T> bool decode(ByteView in, T& record) {
    bool sound = true;
    eachField(record, [&](std::string_view name, auto& value) {
        if (!sound || in.empty()) return;
        sound = readValue(in, value);
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(value)>, std::string>)
            if (holdsName(name)) makePlainName(value);
    });
    return sound;
}

} // namespace zk
