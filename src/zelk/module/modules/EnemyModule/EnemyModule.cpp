/*
 * Puts up the frame and column heads of the enemy list and leaves the rows to the page
 * FriendHatredPanel. Loading shows that page, tells FriendManager that the module is open and
 * takes the state off the friend icon; a list that arrives while the window is open clears the
 * icon's red point too.
 */
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/Friend.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "protocol/GameEnum.h"
#include "state/people/FriendManager.h"

namespace zk {

// The player's enemies, and how often they have killed each other.
class EnemyModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&EnemyModule::onGCHatredFriendListRsp, isRegister);
    }
    void build() override {
        constexpr Size Frame{760, 560};
        constexpr std::string_view Heads[] = {"common_touxiang", "common_name", "common_level", "common_kill_num",
                                              "common_be_kill_num"};
        // Measured from the window's middle, these are the panel's first five columns less half
        // its width of 696: 50 - 348 = -298, 524 - 348 = 176. Change both files together, and keep
        // the order of Heads.
        constexpr float Columns[] = {-298, -176, -44, 70, 176};
        auto* window = _root->add<Window>(Frame, "word/haoyou_zi_choudi.png", WindowType::SecondLevel);
        window->onClose({this, &EnemyModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{712, 462})->pos(0, -20);
        for (int i = 0; i < 5; ++i) window->add<Label>(L(Heads[i]), 20, Palette::COLOR_NEW_6)->pos(Columns[i], 190);
        _place = window->add<Node>()->pos(0, -38);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The page is found by name, which has to match the one given to ZK_PAGE in its own file.
        _pages.show("enemy::FriendHatredPanel", _place);
        the<FriendManager>().openEnemyModule();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &EnemyModule::onClose});
        the<EventManager>().dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT,
                                          IconStateEvent{.state = "delete", .type = ENUM::ICON_ID::FRIEND});
    }

private:
    // Who has killed him meanwhile stands in the list before him.
    void onGCHatredFriendListRsp(const GCHatredFriendListRsp&) {
        the<RedPointManager>().markIcon(ENUM::ICON_ID::FRIEND, false);
    }

    Node* _place = nullptr;
};
ZK_MODULE(EnemyModule)

} // namespace zk
