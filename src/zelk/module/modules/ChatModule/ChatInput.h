#pragma once
#include "engine/Button.h"
#include "module/common/chat/ChatLine.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"

namespace zk {

// The lower end of the chat window: the line that is written, what can be put into it, and the ways to other things
// that are said. It stands with its lower right corner at its origin.
class ChatInput : public NodeOf<ChatInput> {
public:
    ChatInput();

    ChatInput* showPage(int channel);              // that the message goes to
    ChatInput* writeTo(const PlayerInfo& partner); // empties the line; without a name for nobody
    void updateTrumpetCount();
    bool isEditing() const { return _line->isEditing(); }

    void onSelectItem(const ItemRecord& item) { _line->addItem(item); }
    void onSelectEmoji(int emojiId) { _line->addEmoji(emojiId); }
    const ChatDraft& draft() const { return _line->draft(); }
    ChatInput* resume(const ChatDraft& draft);

private:
    void addWays();
    void sendPosition();
    void send();
    bool checkPartner(CGChatWordReq& message);
    const PlayerInfo* partner() const; // nothing for an unknown name
    void onVoice(const TouchEvent& event, bool pressed);
    bool isPrivate() const { return _page == ENUM::CHAT_CHANNEL::PM; }
    int channel() const { return std::max<int>(_page, ENUM::CHAT_CHANNEL::WORLD); }

    int _page = 0;
    ChatLine* _line = nullptr;
    Ref<Label> _trumpets;
    bool _canRecord = false;
};

} // namespace zk
