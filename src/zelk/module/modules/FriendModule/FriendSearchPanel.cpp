/*
 * Gives two pages on top of FriendListPage: a search by name, and the blacklist, which adds
 * nothing but its source. search() only sends the request. The answer is taken by
 * FriendListsModule, which calls updateList() on the current page, and that reads the found
 * players through players().
 */
#include "core/Language.h"
#include "core/Questions.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/FriendListPage.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"

namespace zk {

ZK_ASKS(CGSearchFriendReq)

// Looks for a player by his name.
class FriendSearchPanel : public FriendListPage {
public:
    explicit FriendSearchPanel(Node* container)
        : FriendListPage(container, FriendNode::All, "frieddsearch_shuruwanjia", Above) {
        // (380 - 60) / 2 + 8 = 168, so the 44 high box ends at 190, the top of the room.
        constexpr float Y = (Room.height - Above) / 2 + 8;
        constexpr Size Box{420, 44};
        _box = _root->add<EditBox>(Box, "#common2plist/tongyong_xianshikuang.png")->pos(-80, Y);
        _box->hint(L("frieddsearch_shuruwanjia"))->limit(14);
        // The name is taken when editing ends, and search() uses this copy, not the box.
        _box->onEnd({this, [this] { _name = _box->text(); }});
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("friend_shousuo"), 20)
            ->size(130, 48)
            ->pos(220, Y)
            ->onTap({this, &FriendSearchPanel::search});
    }

protected:
    const List& players() const override { // nobody whom he has looked for earlier, or on another screen
        // Static, because a reference to it is returned.
        static const List none;
        return _hasAsked ? the<FriendManager>().getFriendSearchList() : none;
    }

private:
    static constexpr float Above = 60;

    void search() {
        if (_name.empty()) return the<TipsWordManager>().showKey("frieddsearch_shuruwanjia");
        // From here on players() gives the manager's result list instead of the empty one.
        _hasAsked = true;
        request(CGSearchFriendReq{_name});
    }

    EditBox* _box;
    std::string _name;
    bool _hasAsked = false;
};
ZK_PAGE(FriendSearchPanel)

// Whom the player has blocked.
class FriendBLackPanel : public FriendListPage {
public:
    explicit FriendBLackPanel(Node* container)
        : FriendListPage(container, FriendNode::All, "friendblack_wuheimingdan") {}

protected:
    const List& players() const override { return the<FriendManager>().getFriendBLackList(); }
};
ZK_PAGE(FriendBLackPanel)

} // namespace zk
