#pragma once
#include "engine/Button.h"
#include "events/Chat.h"
#include "module/common/chat/ChatLine.h"
#include "protocol/Friend.h"

#include <vector>

namespace zk {

class ChatData;
class ChatListView;
class NpcTips;

// The talk with one player, and the line to write to him.
class PrivateChat : public NodeOf<PrivateChat> {
public:
    explicit PrivateChat(Size room);

    void talkWith(const FriendRecord& partner);
    void talkWithNobody(); // the player is asked to choose somebody
    const PlayerId& partner() const { return _partner; }
    bool isWriting() const { return _line->isEditing() || !_line->draft().text.empty(); }

    void onMessage(const ChatMessageEvent& message);
    void onSelectEmoji(const SelectEmojiEvent& emoji);

private:
    void addInput(Size room);
    void updateList();
    void openEmojis(Button* button);
    void openItems();
    void sendPlace();
    void send();
    void sendText(const ChatDraft& draft);
    bool checkPartner() const;
    void onVoice(const TouchEvent& event, bool pressed);

    PlayerId _partner;
    std::vector<Ref<ChatData>> _messages; // the oldest first
    Label* _name;
    ChatListView* _list;
    NpcTips* _nobody;
    ChatLine* _line = nullptr;
};

} // namespace zk
