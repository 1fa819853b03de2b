#pragma once
#include "events/Chat.h"
#include "events/Main.h"
#include "events/World.h"
#include "module/UIModule.h"
#include "protocol/Player.h"
#include "state/people/ChatData.h"

namespace zk {

class Button;
class EditBox;
class ListRow;
class ListView;

// The chat: a page for each channel, and a line to write in. It slides in from the right.
class ChatModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void createMenu();
    void createInput();
    void showChannelPage(int channel);
    void updateChatList();
    void fillRow(ListRow& row);
    void onMessage(const ChatMessageEvent& message);
    void onPrivate(const ChatLoadData& chat);
    void onTopIcon(const TopIconEvent& event);
    void makeRoom(bool open);
    void onError(const GCError& error);
    void onMoving(const WayTarget& target);
    void showNewBar();
    void send();
    void slideOut();
    void onResized();

    Ref<ListView> _list;
    Ref<EditBox> _input;
    Ref<Node> _newBar, _fly;
    std::map<int, Ref<Button>> _channels;
    std::vector<Ref<ChatData>> _messages; // of the page
    int _page = -1;
    bool _closing = false;
};

} // namespace zk
