#pragma once
#include "base/Codec.h"
#include "base/TypeName.h"

#include <string_view>
#include <vector>

namespace zk {

// A message of the protocol, whichever it is. The build lists them all, a source file for each header in protocol/.
struct AnyMessage {
    template <class Message> static AnyMessage of() {
        return {typeName<Message>(), [](ByteView bytes) {
                    Message message{};
                    decode(bytes, message);
                    Bytes out;
                    encode(message, out);
                    return out;
                }};
    }

    std::string_view name;
    Bytes (*readAndWrite)(ByteView bytes); // what is left of such bytes

    static std::vector<AnyMessage>& all();
};

struct AnyMessages {
    AnyMessages(std::initializer_list<AnyMessage> some) { AnyMessage::all().insert(AnyMessage::all().end(), some); }
};

} // namespace zk
