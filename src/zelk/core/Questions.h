#pragma once
#include "base/Codec.h"
#include "base/Instance.h"

#include <string_view>
#include <vector>

namespace zk {

// What was asked while the connection was lost, or just before, is asked again once the player is back, so nobody who
// asks need think of it. Only questions are: they change nothing, so one too many does no harm. Their names tell them
// from commands, and whoever takes something under such a name says so with ZK_SPENDS.
class Questions : public Object {
public:
    void onSend(std::string_view name, ByteView frame);
    void onMessage(std::uint64_t number);
    void askAgain(); // what this connection hasn't been asked yet

private:
    struct Question {
        std::string_view name;
        std::uint32_t answer;
        Bytes frame;
    };
    std::vector<Question> _asked; // that still wait for their answers, the oldest first
    std::vector<Question> _lost;  // with the last connection
};

} // namespace zk
