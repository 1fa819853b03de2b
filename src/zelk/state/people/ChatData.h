#pragma once
#include "engine/text/TextLayout.h"
#include "protocol/Records.h"

namespace zk {

// How a message stands in a list.
enum class ChatLayout {
    Game = 1,  // what the game says
    OtherWide, // as Other and Own, in a list that is wide enough for larger portraits
    Notice,    // a line in the middle
    RedPacket,
    OwnWide,
    Other, // another player's, on the left
    Own,   // on the right
};

// A message as the chat shows it.
struct ChatRow {
    ChatLayout type = ChatLayout::Other;
    int channel = 0;
    std::int64_t time = 0;     // no other one has the same
    std::int64_t removeId = 0; // time of the message that had to go for it, 0 for none
    bool isSelfSend = false;
    PlayerInfo sender{};                    // nobody for what the system says
    PlayerId toPlayerId{};                  // of a private message
    std::string title{"image/cm_null.png"}; // picture of the title that the sender wears
    std::string iconUrl{};                  // of a red packet
    std::vector<TextRun> txtList{};
    std::vector<ItemRecord> itemList{}; // that the text shows
};

class ChatData : public Object {
public:
    explicit ChatData(ChatRow row) : _row(std::move(row)) {}
    const ChatRow& getChatUIInfo() const { return _row; }
    const PlayerInfo& getSenderInfo() const { return _row.sender; }
    const PlayerId& getToPlayerId() const { return _row.toPlayerId; }

private:
    ChatRow _row;
};

} // namespace zk
