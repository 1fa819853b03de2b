#pragma once
#include "base/Codec.h"
#include "base/TypeName.h"

#include <gtest/gtest.h>
#include <limits>
#include <random>
#include <string_view>
#include <vector>

namespace zk {

// The same numbers each time. With --gtest_shuffle they are others, and --gtest_random_seed brings those back.
inline std::mt19937 wildNumbers() {
    return std::mt19937(unsigned(7 + testing::UnitTest::GetInstance()->random_seed()));
}

// Fills a field with what no sound server would send: the ends of its range, and small numbers that may name something.
template <class T> void fillWildly(T& value, std::mt19937& random) {
    if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        fillWildly(number, random);
        value = T(number);
    } else if constexpr (std::is_same_v<T, bool>) {
        value = random() % 2;
    } else if constexpr (std::is_arithmetic_v<T>) {
        using Limits = std::numeric_limits<T>;
        const T ends[] = {Limits::lowest(), Limits::max(), T(Limits::max() / 2 + 1), T(-1), T(0)};
        value = random() % 2 ? T(random() % 12) : ends[random() % std::size(ends)];
        if constexpr (Limits::has_infinity)
            if (random() % 8 == 0) value = random() % 2 ? Limits::infinity() : -Limits::infinity();
    } else if constexpr (std::is_same_v<T, std::string>) {
        constexpr const char* Texts[] = {"", "1", "-9223372036854775808", "<line:1>\n#ff0000", "\xff%s%d"};
        value = Texts[random() % std::size(Texts)];
    } else if constexpr (HasFields<T>) {
        eachField(value, [&random](std::string_view, auto& field) { fillWildly(field, random); });
    } else if constexpr (IsOptional<T>) {
        if (random() % 2) fillWildly(value.emplace(), random);
    } else {
        for (unsigned left = random() % 3; left; --left) {
            if constexpr (IsMap<T>) {
                typename T::key_type key{};
                fillWildly(key, random);
                fillWildly(value[key], random);
            } else {
                typename T::value_type entry{};
                fillWildly(entry, random);
                value.push_back(std::move(entry));
            }
        }
    }
}

// A message of the protocol, whichever it is. The build lists them all, a source file for each header in protocol/.
struct AnyMessage {
    template <class Message> static AnyMessage of() {
        return {typeName<Message>(),
                [](ByteView bytes) {
                    Message message{};
                    decode(bytes, message);
                    Bytes out;
                    encode(message, out);
                    return out;
                },
                [](std::mt19937& random) {
                    Message message{};
                    fillWildly(message, random);
                    Bytes out;
                    encode(message, out);
                    return out;
                }};
    }

    std::string_view name;
    Bytes (*readAndWrite)(ByteView bytes); // what is left of such bytes
    Bytes (*wild)(std::mt19937& random);   // with extreme values

    Bytes wildFrame(std::mt19937& random) const { // as it comes over the connection
        Bytes frame, body = wild(random);
        writeNumber(frame, nameHash(name));
        frame.insert(frame.end(), body.begin(), body.end());
        return frame;
    }

    static std::vector<AnyMessage>& all();
};

struct AnyMessages {
    AnyMessages(std::initializer_list<AnyMessage> some) { AnyMessage::all().insert(AnyMessage::all().end(), some); }
};

} // namespace zk
