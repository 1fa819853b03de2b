#pragma once
#include "engine/ListView.h"
#include "module/BasePage.h"
#include "module/modules/FriendModule/FriendNode.h"

#include <vector>

namespace zk {

class NpcTips;

// A list of other players: a tap on one chooses him and shows what can be done with him.
class FriendListPage : public BasePage {
public:
    static constexpr Size Room{680, 380}; // around its middle

    virtual void updateList(); // from the service
    void openShow();
    const FriendRecord* chosen() const; // nothing while none is

protected:
    using List = std::vector<FriendRecord>;
    FriendListPage(Node* container, FriendNode::ListType type, std::string_view emptyKey, float above = 0);
    virtual const List& players() const = 0;

    void doLoad(const Data&) override { updateList(); }
    void onChosen(const Data&) override { updateList(); }
    ListView* _list;
    NpcTips* _empty;

private:
    void fill(ListRow& row);
    void onTap(ListRow& row);

    FriendNode::ListType _type;
    PlayerId _chosen;
};

} // namespace zk
