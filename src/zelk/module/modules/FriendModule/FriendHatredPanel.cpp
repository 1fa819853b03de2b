/*
 * Shows the list of enemies through FriendListPage and adds a count above it, which is written
 * again with each list update and whenever a removal of the hatred type is answered.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "module/modules/FriendModule/FriendListPage.h"
#include "module/util/Palette.h"
#include "state/people/FriendManager.h"

namespace zk::friends {

// The player's enemies, and how many there can be.
class FriendHatredPanel : public FriendListPage {
public:
    explicit FriendHatredPanel(Node* container)
        : FriendListPage(container, FriendNode::Enemies, "friendhatred_wuchoudi", Above) {
        _count = _root->add<Label>("", 20, Palette::COLOR_NEW_6)->anchor(0, .5f);
        // x is -640 / 2 = -320, the left edge of the cards, and y is (380 - 34) / 2 = 173, the
        // middle of the 34 high strip that the list leaves free.
        _count->pos(-FriendNode::Card.width / 2, (Room.height - Above) / 2);
    }

    void updateList() override {
        FriendListPage::updateList();
        updateCount();
    }

protected:
    void registerAll(bool isRegister) override {
        FriendListPage::registerAll(isRegister);
        registerCmd(&FriendHatredPanel::onGCRemoveBlacklistRsp, isRegister);
    }
    const List& players() const override { return the<FriendManager>().getFriendHatredList(); }

private:
    static constexpr float Above = 34;

    void updateCount() { _count->text(L("friendhatred_shuliang", players().size(), FriendManager::FriendHatredMax)); }
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& gone) {
        if (gone.type == FriendType::kHatred) updateCount();
    }

    Label* _count;
};
ZK_PAGE(friends::FriendHatredPanel)

} // namespace zk::friends
