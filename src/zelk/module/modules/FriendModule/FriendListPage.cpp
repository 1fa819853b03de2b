/*
 * Draws a list of players that a derived page supplies through players(), and remembers which one
 * was tapped. updateList() drops the choice and lays the rows out anew, fill() draws one row, and
 * onTap() stores the id, redraws and requests his data. Only the id is kept, so chosen() looks the
 * record up afresh and gives null once he has left the list.
 */
#include "module/modules/FriendModule/FriendListPage.h"

#include "core/Language.h"
#include "module/common/NpcTips.h"
#include "protocol/Player.h"
#include "state/people/FriendManager.h"

namespace zk {

FriendListPage::FriendListPage(Node* container, FriendNode::ListType type, std::string_view emptyKey, float above)
    : BasePage(container), _type(type) {
    _list = _root->add<ListView>(Size{FriendNode::Card.width, Room.height - above}, FriendNode::Card.height);
    _list->gap(4)->pos(0, -above / 2);
    _list->onRowTap({this, [this](ListRow& row, Point) { onTap(row); }});
    _empty = _root->add<NpcTips>(L(emptyKey), NpcTipsOptions{.scale = .8f, .lableSize = 22})->pos(-70, -above / 2);
}

void FriendListPage::openShow() {
    showPage();
    updateList();
}

void FriendListPage::updateList() {
    _chosen.clear();
    _empty->visible(players().empty());
    _list->rows({this, [this] { return int(players().size()); }}, {this, &FriendListPage::fill});
}

const FriendRecord* FriendListPage::chosen() const { return FriendManager::find(players(), _chosen); }

void FriendListPage::fill(ListRow& row) {
    // Rows count from 1, and the list may have shrunk since they were laid out: with 3 players row
    // 3 reads element 2, and row 4 is left alone.
    if (std::size_t(row.index()) > players().size()) return;
    const FriendRecord& player = players()[std::size_t(row.index()) - 1];
    // A reused row already holds its card, found by the name given below.
    FriendNode* shown = row.isNew() ? row.add<FriendNode>(_type) : row.child<FriendNode>("player");
    shown->name("player");
    shown->updateData(player)->highlight(player.playerId == _chosen);
}

void FriendListPage::onTap(ListRow& row) {
    if (std::size_t(row.index()) > players().size()) return;
    _chosen = players()[std::size_t(row.index()) - 1].playerId;
    _list->refresh();
    request(CGGetPlayerInfoReq{.playerId = _chosen});
}

} // namespace zk
