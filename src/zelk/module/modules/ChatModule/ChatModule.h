/*
 * Declares the chat window as a module whose state belongs to one page at a time: the messages of
 * that page, the list that shows them, the input line, and a button for each channel number. The
 * handlers are private, so other code drives it through its load data and through events.
 */
#pragma once
#include "events/Chat.h"
#include "events/Main.h"
#include "events/World.h"
#include "module/UIModule.h"
#include "protocol/Player.h"
#include "state/people/ChatData.h"

#include <deque>

namespace zk {

// Forward declarations are enough here, as the members name these types only inside Ref; code that
// calls into one of them needs its full header.
class Button;
class ChatInput;
class ChatListView;

// The chat: a page for each channel, and a line to write in. It slides in from the right.
class ChatModule : public UIModule {
public:
    void reOpenUpdate(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void createMenu();
    void showChannelPage(int channel);
    void updateChatList();
    void dropList();
    void onMessage(const ChatMessageEvent& message);
    void onRead(const ChatMessageEvent& message);
    void showNewBar();
    void removeNewBar();
    void onPrivate(const ChatLoadData& chat);
    void onTopIcon(const TopIconEvent& event);
    void onError(const GCError& error);
    void onItems(const GCItemChangeNotify&);
    void onMoving(const WayTarget& target);
    void onSelectItem(const ItemRecord& item);
    void onSelectEmoji(const SelectEmojiEvent& emoji);
    void onTrumpet(bool isShown);
    void onResized();
    void makeRoom(bool open);
    void slideOut();

    Ref<ChatListView> _list;
    Ref<ChatInput> _input;
    Ref<Node> _newBar, _fly;
    std::map<int, Ref<Button>> _channels;
    // A deque lets the oldest message leave at the front while new ones join at the back, without
    // moving the rest.
    std::deque<Ref<ChatData>> _messages; // of the page, the oldest first
    int _page = -1;
    bool _closing = false;
};

} // namespace zk
