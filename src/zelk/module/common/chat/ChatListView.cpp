/*
 * Shows a long run of messages, numbered from 1 for the oldest, through a few reused rows. Shown
 * rows lie between _low, the bottom of the newest, and _high, the top of the oldest, and offset()
 * turns such a height into one in the view. reload() fills the view from the newest message
 * upward; later look() adds rows at both ends and gives far ones back to _free. A change of _high
 * moves _rows, so it needs an equal shift to keep what is seen in place.
 */
#include "module/common/chat/ChatListView.h"

namespace zk {
namespace {
constexpr float Beyond = .5f; // of the view's height that rows are kept above and below it
constexpr float Near = 20;
} // namespace

ChatListView::ChatListView(Size view) : NodeOf(view, Vertical) {
    bounces(false);
    showBar(false);
    _rows = content()->add<Node>();
    // showAt() puts part n of an item under child n, so these two allow an item two parts at most.
    _rows->add<Node>();
    _rows->add<Node>();
}

ChatListView* ChatListView::addItemInfoFunc(Callback<Ref<ChatData>(int)> function) {
    return _item = std::move(function), this;
}
ChatListView* ChatListView::addDataSizeFunc(Callback<int()> function) { return _count = std::move(function), this; }
ChatListView* ChatListView::addEndEventFunc(Callback<void(std::string_view)> function) {
    return _atEnd = std::move(function), this;
}

// ---- rows

Ref<ChatListItem> ChatListView::fetch(int index) {
    Ref<ChatData> message = _item(index);
    if (!message) return nullptr;
    // recycle() files items by getType(), which must equal the layout worked out here, or a
    // message would get a row of another layout.
    auto& free = _free[ChatListItem::layoutOf(message->getChatUIInfo(), width())];
    if (free.empty()) return new ChatListItem(index, message, width());
    Ref<ChatListItem> item = free.front();
    free.pop_front();
    item->updateInfo(index, message);
    return item;
}

void ChatListView::showAt(const Ref<ChatListItem>& item, float bottom) {
    for (std::size_t layer = 0; layer < item->getSubList().size(); ++layer) {
        item->getSubList()[layer]->pos(0, bottom);
        _rows->children()[layer]->addChild(item->getSubList()[layer].get());
    }
    _shown[item->getIndex()] = item;
}

void ChatListView::recycle(int index) {
    Ref<ChatListItem> item = _shown.at(index);
    for (const Ref<Node>& part : item->getSubList()) part->detach();
    _free[item->getType()].push_back(item);
    _shown.erase(index);
}

// ---- the messages

ChatListView* ChatListView::reload() {
    while (!_shown.empty()) recycle(first());
    stopScrolling();
    _low = _high = 0;
    _follows = false;
    int count = _count ? _count() : 0;
    // Stops once the rows pass the view's top: in a view of 626, seven rows of 100 make _high 700,
    // and at a scroll of 74 offset() is 0, with the newest row on the bottom edge.
    for (int index = count; index >= 1 && _high <= height(); --index) {
        Ref<ChatListItem> item = fetch(index);
        if (!item) break;
        showAt(item, _high);
        _high += item->getItemSize().height;
    }
    _rows->y(-_high);
    toEnd();
    return this;
}

// The oldest message has gone: all others have moved one place down.
void ChatListView::dropFirst(std::int64_t removed) {
    if (_shown.empty()) return;
    // The oldest row shown may belong to a later message; then no row goes and just the indices
    // move.
    if (_shown.begin()->second->getTime() == removed) {
        float gone = _shown.begin()->second->getItemSize().height;
        recycle(first());
        _high -= gone;
        _rows->y(-_high);
        shift({0, -std::min(gone, scroll().y)});
    }
    std::map<int, Ref<ChatListItem>> moved;
    for (auto& [index, item] : _shown) moved[index - 1] = item->setIndex(index - 1);
    _shown = std::move(moved);
}

ChatListView* ChatListView::setNextToBottom(bool follow) {
    _follows = follow;
    _isNew = true;
    needsUpdate(true);
    return this;
}

int ChatListView::getBottomLocation() {
    _isNew = true;
    needsUpdate(true);
    float above = _low + offset();
    return above > Near ? 0 : above > -Near ? 1 : 2;
}

// ---- what comes into view

void ChatListView::scrolled() { look(); }

void ChatListView::update(float dt) {
    ScrollView::update(dt);
    if (!std::exchange(_isNew, false)) return;
    // Tested before look(), whose new rows lower _low and would hide that the latest one stood at
    // the bottom.
    if (_low + offset() > -Near) _follows = true;
    look();
}

// Rows come and go at both ends; what is seen stays where it is.
void ChatListView::look() {
    if (_looking || _shown.empty()) return;
    _looking = true;
    while (extendUp() || extendDown()) {
    }
    float above = height() * (1 + Beyond), below = -height() * Beyond;
    // One row is kept so that first() and last() stay valid. A row goes only when its lower edge
    // is above the limit up to which extendUp() adds, so a row just added isn't dropped again.
    for (float size; _shown.size() > 1; _high -= size, _rows->y(-_high), shift({0, -size})) {
        size = _shown.begin()->second->getItemSize().height;
        if (_high + offset() - size <= above) break;
        recycle(first());
    }
    for (float size; _shown.size() > 1; _low += size) {
        size = _shown.rbegin()->second->getItemSize().height;
        if (_low + offset() + size >= below) break;
        recycle(last());
    }
    bool isLatest = last() == _count();
    if (isLatest) _follows = false;
    // Cleared before the event, so that a handler that moves the list can have look() run again.
    _looking = false;
    if (isLatest && _low + offset() > -Near) _atEnd("bottom");
}

bool ChatListView::extendUp() {
    if (first() <= 1 || _high + offset() > height() * (1 + Beyond)) return false;
    Ref<ChatListItem> item = fetch(first() - 1);
    if (!item) return false;
    showAt(item, _high);
    float size = item->getItemSize().height;
    _high += size;
    _rows->y(-_high);
    shift({0, size});
    return true;
}

bool ChatListView::extendDown() {
    if (last() >= _count() || _low + offset() < -height() * Beyond) return false;
    Ref<ChatListItem> item = fetch(last() + 1);
    if (!item) return false;
    _low -= item->getItemSize().height;
    showAt(item, _low);
    if (_follows) shift({0, range().y - scroll().y});
    return true;
}

} // namespace zk
