/*
 * Finds people to befriend, either by a typed name or from the server's recommendations, and shows
 * them as up to four cards. Loading the window requests the first recommendations, and a button
 * asks for others. Both kinds of answer end in show(), which throws away the old cards, so a
 * search result takes the place of the recommendations and the other way round. Each card has its
 * own button that hands the request to the FriendManager.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/chat/ChatSender.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/PlayerList.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"
#include "state/player/SettingManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{680, 470}, Card{308, 104}, Add{92, 42};
// Most matches the two by two grid that show() lays out. First goes out when the window loads,
// Others when the player wants a different set.
constexpr int Most = 4, First = 0, Others = 9; // of recommended players; what is asked for

} // namespace

// The player looks for somebody by his name, or takes whom the server recommends.
class FriendAddNewModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FriendAddNewModule::onGCGetNewFriendListRsp, isRegister);
        registerCmd(&FriendAddNewModule::onGCSearchFriendRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, L("friend_tianjiahaoyou"), WindowType::SecondLevel);
        window->onClose({this, &FriendAddNewModule::onClose});
        auto* caption = window->add<Label>(L("friend_shuruwanjianicheng"), 20, COLOR_NEW_6)->anchor(0, .5f);
        caption->pos(-310, 140);
        _box = window->add<EditBox>(Size{320, 42}, "#common2plist/tongyong_xianshikuang.png");
        // The caption starts at -310, so the box begins 10 past its end, however long the
        // translated text is.
        _box->limit(14)->anchor(0, .5f)->pos(-300 + caption->width(), 140);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("friend_shousuo"), 20)
            ->size(120, 46)
            ->pos(250, 140)
            ->onTap({this, [this] {
                         // An empty name gets a hint and is not sent.
                         if (_box->text().empty()) the<TipsWordManager>().showKey("frieddsearch_shuruwanjia");
                         else request(CGSearchFriendReq{_box->text()});
                     }});
        window->add<Label>(L("friend_tuijianhaoyou"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-310, 88);
        window->add<Button>(UIUtil::BLUE, L("friend_huanyipi"), 20)
            ->size(120, 46)
            ->pos(250, 88)
            ->onTap({this, [this] { request(CGGetNewFriendListReq{Others}); }});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{640, 232})->pos(0, -68);
        _cards = window->add<Node>()->pos(0, -68);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FriendAddNewModule::onClose});
        request(CGGetNewFriendListReq{First});
    }

private:
    void onGCGetNewFriendListRsp(const GCGetNewFriendListRsp& answer) {
        // An answer without a list leaves the present cards standing, while an empty list clears
        // them.
        if (answer.playerList) show(*answer.playerList);
    }
    void onGCSearchFriendRsp(const GCSearchFriendRsp& found) {
        // An empty player id means that nobody was found. The message quotes what the box holds
        // now, when the answer arrives, and the cards are cleared.
        if (found.friendInfo.playerId.empty()) {
            the<TipsWordManager>().showKey("chat_mei_you_wan_jia", _box->text());
            return show({});
        }
        show({found.friendInfo});
    }

    // Cards fill the grid row by row: 0 goes to (-157, 55), 1 to (157, 55), 2 to (-157, -55) and 3
    // to (157, -55). As a card is 308 by 104, gaps of 6 remain both ways. Players beyond the
    // fourth are dropped.
    void show(const std::vector<FriendRecord>& players) {
        _cards->removeChildren();
        for (int i = 0; i < std::min(Most, int(players.size())); ++i)
            addCard(players[std::size_t(i)], {i % 2 ? 157.f : -157.f, i < 2 ? 55.f : -55.f});
    }

    void addCard(const FriendRecord& player, Point at) {
        constexpr float TextX = 102, Upper = 72;
        auto* card = _cards->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Card)->pos(at);
        card->add<ChatHead>(.9f)
            ->pos(52, Card.height / 2)
            ->show({.playerId = player.playerId, .career = player.career});
        addPlayerName(card, player.playerName, player.vipLevel, {TextX, Upper}, 130);
        card->add<Label>("Lv." + std::to_string(player.level), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, 32);
        // The handler keeps its own copy of the id, since the record it came from need not outlive
        // this call. The button's x is 308 - 46 - 10 = 252.
        card->add<Button>(UIUtil::YELLOW, "+ " + L("friendnode_tianjia"), 18)
            ->size(Add)
            ->pos(Card.width - Add.width / 2 - 10, 32)
            ->onTap({this, [id = player.playerId](Button* button) { ask(id, button); }});
    }

    // A player who has the refuseFriend setting on can't send requests either; he gets a notice
    // and the button stays usable.
    static void ask(const PlayerId& id, Button* button) {
        if (the<SettingManager>().getSetting("refuseFriend"))
            return the<TipsWordManager>().showKey("friend_cao_zuo_yijingjuejue_shenqing");
        the<FriendManager>().onAddReq(id);
        // The button is shut off as soon as the request is handed over, without waiting for an
        // answer. A later show() builds new cards with live buttons.
        button->grey(true, true)->enabled(false);
    }

    EditBox* _box = nullptr;
    Node* _cards = nullptr;
};
ZK_MODULE(FriendAddNewModule)

} // namespace zk
