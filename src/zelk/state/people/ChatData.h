#pragma once
#include "engine/text/TextLayout.h"
#include "protocol/Records.h"

namespace zk {

// A message as the chat shows it.
struct ChatRow {
    int channel = 0;
    std::int64_t time = 0; // no other one has the same
    bool isSelfSend = false;
    PlayerInfo sender{}; // nobody for what the system says
    std::vector<TextRun> txtList{};
};

class ChatData : public Object {
public:
    explicit ChatData(ChatRow row) : _row(std::move(row)) {}
    const ChatRow& getChatUIInfo() const { return _row; }

private:
    ChatRow _row;
};

} // namespace zk
