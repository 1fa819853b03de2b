#pragma once
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "state/people/ChatDraft.h"

namespace zk {

// The lower end of the chat window: the line that is written, what can be put into it, and the ways to other things
// that are said. It stands with its lower right corner at its origin.
class ChatInput : public NodeOf<ChatInput> {
public:
    ChatInput();

    ChatInput* showPage(int channel);               // that the message goes to
    ChatInput* writeTo(const std::string& partner); // empties the line; without a name for nobody
    void updateTrumpetCount();
    bool isEditing() const { return _editing; } // and two seconds longer

    void onSelectItem(const ItemRecord& item);
    void onSelectEmoji(int emojiId);
    const ChatDraft& draft() const { return _draft; }
    ChatInput* resume(const ChatDraft& draft);

private:
    void addLine();
    void addWays();
    void updateInputList();
    void beginEditing();
    void endEditing();
    void sendPosition();
    void send();
    bool checkPartner(CGChatWordReq& message);
    void onVoice(const TouchEvent& event, bool pressed);
    bool isPrivate() const { return _page == ENUM::CHAT_CHANNEL::PM; }
    int channel() const { return std::max<int>(_page, ENUM::CHAT_CHANNEL::WORLD); }

    ChatDraft _draft;
    int _page = 0;
    Ref<EditBox> _field;
    Ref<RichText> _line;
    Ref<Label> _trumpets, _hint;
    bool _editing = false, _canRecord = false;
};

} // namespace zk
