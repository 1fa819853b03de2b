/*
 * Builds a window with three tabs, a page for each, and up to two buttons that act on the player
 * chosen in that page. show() picks the page and dresses the buttons from the Tabs table, where a
 * button without a text key is hidden. A tap on a button goes to act(), which changes no list
 * itself but opens a question with the chosen player and the type from the table. Answers about
 * searches and the blacklist arrive here and make the current page draw its list again.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Friend.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/FriendListPage.h"
#include "module/util/UIUtil.h"

#include <array>

namespace zk {
namespace {

struct Change {
    std::string_view textKey;
    // One of the Type numbers in PopFriendSelectModule.cpp, so both must change together: 1 and 4
    // add to a list, 2 and 5 take away.
    int type; // of the question that is asked first
};
struct Tab {
    std::string_view textKey, page;
    std::array<Change, 2> actions; // the main one last
};
// The page names are spelled as in the ZK_PAGE lines, one with its namespace. A lone action stands
// second with an empty one before it, because show() tells a pair by its first key.
constexpr Tab Tabs[] = {
    {"friend_lists_find", "FriendSearchPanel", {{{"playerMenu_jiaweichouren", 4}, {"playerMenu_jiaRuHeiMingDang", 1}}}},
    {"friend_lists_black", "FriendBLackPanel", {{{}, {"playermenu_shanchuheimingdan", 2}}}},
    {"friend_lists_hatred", "friends::FriendHatredPanel", {{{}, {"playerMenu_shanchuchouren", 5}}}}};
constexpr Size Frame{740, 620}, Answer{160, 54};

} // namespace

// Finds players, and keeps the lists of those whom the player has blocked or fights.
class FriendListsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FriendListsModule::onGCSearchFriendRsp, isRegister);
        registerCmd(&FriendListsModule::onGCAddBlacklistRsp, isRegister);
        registerCmd(&FriendListsModule::onGCRemoveBlacklistRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, L("friend_lists"), WindowType::SecondLevel);
        window->onClose({this, &FriendListsModule::onClose});
        std::vector<std::string> labels;
        for (const Tab& tab : Tabs) labels.push_back(L(tab.textKey));
        _tabs = window->add<TabRow>(labels, Size{145, 48}, Callback<void(int)>{this, &FriendListsModule::show});
        _tabs->pos(-330, 218);
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{692, 396})->pos(0, -8);
        _place = window->add<Node>()->pos(0, -8);
        for (int i = 0; i < 2; ++i) {
            _actions[std::size_t(i)] = window->add<Button>(UIUtil::BLUE, "", 20)->size(Answer);
            // _tab is read at the tap, so the same two buttons serve whichever tab is open.
            _actions[std::size_t(i)]->onTap({this, [this, i] { act(Tabs[_tab].actions[std::size_t(i)]); }});
        }
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FriendListsModule::onClose});
        _tabs->select(1);
        show(1);
    }

private:
    FriendListPage* page() const { return dynamic_cast<FriendListPage*>(_pages.current()); }

    void show(int tab) {
        // Tabs count from 1 in the row and from 0 in the table: tab 3 reads Tabs[2].
        _tab = std::size_t(tab) - 1;
        _pages.show(Tabs[_tab].page, _place.get());
        bool isPair = !Tabs[_tab].actions[0].textKey.empty();
        for (std::size_t i = 0; i < 2; ++i) {
            std::string_view textKey = Tabs[_tab].actions[i].textKey;
            _actions[i]->images(isPair ? UIUtil::BLUE : UIUtil::YELLOW_FLOWER)->size(Answer);
            // A pair stands at -90 and 90, each 160 wide, which leaves 20 between them. A lone
            // button goes to the middle.
            _actions[i]->visible(!textKey.empty())->pos(isPair ? (i ? 90.f : -90.f) : 0.f, -246);
            if (!textKey.empty()) _actions[i]->text(L(textKey));
        }
    }

    void act(const Change& action) {
        const FriendRecord* player = page() ? page()->chosen() : nullptr;
        // updateList() forgets the choice, so after a new list a player must be tapped again
        // before a button works.
        if (!player) return the<TipsWordManager>().showKey("friend_lists_choose");
        the<ModuleManager>().openOrTell(PopFriendSelectData{
            .type = action.type, .friendData = {.playerId = player->playerId, .name = player->playerName}});
    }

    void update() {
        if (page()) page()->updateList();
    }
    void onGCSearchFriendRsp(const GCSearchFriendRsp& found) {
        // An empty id in the answer means that nobody was found. The list is drawn again in either
        // case.
        if (found.friendInfo.playerId.empty()) the<TipsWordManager>().showKey("chat_mei_you_wan_jia", "");
        update();
    }
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp&) { update(); }
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp&) { update(); }

    std::size_t _tab = 0;
    TabRow* _tabs = nullptr;
    Ref<Node> _place;
    std::array<Button*, 2> _actions{};
};
ZK_MODULE(FriendListsModule)

} // namespace zk
