#pragma once
#include "module/common/chat/ChatSender.h"
#include "state/people/ChatData.h"

#include <array>

namespace zk {

class RichText;
class Sprite9;

// A message as a row of a ChatListView. It is no node itself but has two, for two layers: all texts of a list are drawn
// after all that lies under them. Its nodes serve any message of the same layout.
class ChatListItem : public Object {
public:
    ChatListItem(int index, Ref<ChatData> message, float width);
    void updateInfo(int index, Ref<ChatData> message);
    // In a wide list portraits are larger.
    static ChatLayout layoutOf(const ChatRow& row, float width);

    int getIndex() const { return _index; }
    ChatListItem* setIndex(int index) { return _index = index, this; }
    ChatLayout getType() const { return layoutOf(_message->getChatUIInfo(), _width); }
    std::int64_t getTime() const { return _message->getChatUIInfo().time; }
    Size getItemSize() const { return _size; }
    const std::array<Ref<Node>, 2>& getSubList() const { return _layers; } // what lies below, and the text

private:
    void build();
    void followLink();
    void showText(const ChatRow& row);
    void placeGame(float text);
    void placeNotice(float text);
    void placeRedPacket(const ChatRow& row, float text);
    void placeTalk(const ChatRow& row, float text);
    void placeBubble(float edge, float top, float text);
    bool isOwn() const { return _layout == ChatLayout::Own || _layout == ChatLayout::OwnWide; }

    int _index;
    Ref<ChatData> _message;
    const float _width;
    const ChatLayout _layout;
    Size _size;
    std::array<Ref<Node>, 2> _layers{new Node, new Node};
    Ref<RichText> _text;
    Ref<Sprite9> _bubble, _tag, _strip;
    Ref<Sprite> _icon, _line;
    Ref<Label> _channel;
    Ref<ChatHead> _head;
    Ref<ChatNameLine> _name;
};

} // namespace zk
