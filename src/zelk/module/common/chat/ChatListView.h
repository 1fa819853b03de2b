#pragma once
#include "engine/ScrollView.h"
#include "module/common/chat/ChatListItem.h"

#include <deque>
#include <map>

namespace zk {

// Messages with the latest one at the bottom. Only those in and near the view have rows, which serve others of the same
// layout when they have left it, so thousands of them scroll like ten. Its owner keeps the messages, the oldest first:
//
//     _list = _root->add<ChatListView>(Size{464, 626});
//     _list->addDataSizeFunc({this, &X::count})->addItemInfoFunc({this, &X::messageAt})->reload();
class ChatListView : public NodeOf<ChatListView, ScrollView> {
public:
    explicit ChatListView(Size view);

    ChatListView* addItemInfoFunc(Callback<Ref<ChatData>(int index)> function); // from 1
    ChatListView* addDataSizeFunc(Callback<int()> function);
    ChatListView* addEndEventFunc(Callback<void(std::string_view end)> function); // "bottom": the latest is in sight

    ChatListView* reload();                     // shows the latest
    void dropFirst(std::int64_t removed);       // the oldest message, of that time, is no longer in the data
    ChatListView* setNextToBottom(bool follow); // messages that come next move the others up
    // 0: the messages don't fill the view; 1: the latest stands at its bottom; 2: the player reads older ones. Asked
    // when there is a new one, which the next frame then shows if there is room.
    int getBottomLocation();

    Size contentExtent() const override { return {width(), std::max(0.f, _high - _low)}; }

protected:
    void scrolled() override;
    void update(float dt) override;

private:
    Ref<ChatListItem> fetch(int index);
    void showAt(const Ref<ChatListItem>& item, float bottom);
    void recycle(int index);
    bool extendUp();
    bool extendDown();
    void look();
    float offset() const { return height() + scroll().y - _high; } // of the messages' own points in the view's
    int first() const { return _shown.begin()->first; }
    int last() const { return _shown.rbegin()->first; }

    Callback<Ref<ChatData>(int)> _item;
    Callback<int()> _count;
    Callback<void(std::string_view)> _atEnd;
    std::map<int, Ref<ChatListItem>> _shown; // by index
    std::map<ChatLayout, std::deque<Ref<ChatListItem>>> _free;
    Ref<Node> _rows; // the latest at a reload stands at 0, older ones above it
    float _low = 0, _high = 0;
    bool _follows = false, _looking = false, _isNew = false;
};

} // namespace zk
