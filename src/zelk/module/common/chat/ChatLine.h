#pragma once
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "state/people/ChatDraft.h"

namespace zk {

// The line that a player writes for others, shown as they will see it: with its emojis and items. A tap lets him type.
//
//     _line = add<ChatLine>(Size{314, 40})->pos(-360, 30);
//     _line->addEmoji(3);
//     message.message = _line->draft().text;
class ChatLine : public NodeOf<ChatLine> {
public:
    explicit ChatLine(Size field);

    // A line that begins with "@NAME " goes to somebody of that name, who is then told apart from the text. With a
    // fixed partner it is text like any other.
    ChatLine* namesPartner(bool to); // and shows the name
    ChatLine* hasFixedPartner();
    ChatLine* set(const ChatDraft& draft);
    const ChatDraft& draft() const { return _draft; }
    bool isEditing() const { return _editing; } // and two seconds longer

    void addItem(const ItemRecord& item);
    void addEmoji(int emojiId);

private:
    void show();
    void beginEditing();
    void endEditing();

    ChatDraft _draft;
    EditBox* _field;
    RichText* _line;
    Label* _hint;
    bool _editing = false, _namesPartner = false, _hasFixedPartner = false;
};

} // namespace zk
