/*
 * Shows a menu of what can be done with another player. entries() picks the lines by his relation
 * to the user, and show() lays them out as buttons near the given position. An entry holds a text
 * key and an action. Some actions open another module or send a request at once, and those made by
 * change() first ask for confirmation. The player comes from _data, which doLoad must set before
 * entries() runs.
 */
#include "module/modules/RoleModule/PlayerMenuModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Friend.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/DealManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Guild.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(PlayerMenuModule)

namespace {

constexpr ButtonImages EntryImages{"#common2plist/cm_but_xialahongbai_normal.png",
                                   "#common2plist/cm_but_xialahongbai_pressed.png"};
constexpr Size EntrySize{190, 38};
constexpr float Width = 200, Step = 42, First = 3, Edge = 5, LowestEnd = 20;
constexpr Point FromCentre{-50, 240};

} // namespace

void PlayerMenuModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<PlayerMenuData>();
    show(entries());
}

std::vector<PlayerMenuModule::Entry> PlayerMenuModule::entries() {
    // The lambdas below capture by copy, which copies the id and name themselves and not these
    // references.
    const PlayerId& id = _data.playerInfo.playerId;
    const std::string& name = _data.playerInfo.name;
    auto& friends = the<FriendManager>();
    bool isBlack = friends.isBlackFriendList(id);
    std::vector<Entry> all;
    all.push_back({"playerMenu_chaKanWangJia", [=, this] {
                       openAndClose("NewCheckRole", Data(CheckRoleData{id, name}));
                   }});
    // A blacklisted player gets no private message, gang invitation or trade. Looking at him,
    // sending flowers and changing the relations stay possible.
    if (!isBlack)
        all.push_back({"playerMenu_faSongShiLiao",
                       [=, this] { openAndClose(FriendData::key, Data(FriendData{.pmPlayerId = id})); }});
    if (!isBlack && the<GangManager>().isGangMember())
        all.push_back({"playerMenu_bangPaiYaoQing", [=, this] {
                           request(CGGangInviteReq{id});
                           the<TipsWordManager>().showKey("playerMenu_yiFaSongShengQing");
                           onClose();
                       }});
    if (!isBlack)
        all.push_back({"playerMenu_shengQingJiaoYi", [=, this] {
                           // The menu stays open if the trade request was not accepted for
                           // sending.
                           if (the<DealManager>().requestToDeal(id, name)) onClose();
                       }});
    all.push_back({"playerMenu_songHua", [=, this] {
                       openAndClose(FriendFlowerData::key,
                                    Data(FriendFlowerData{.type = "SendFlower", .playerId = id, .name = name}));
                   }});
    // Friendship is read from the load data, whereas the hatred list and the blacklist are asked
    // of FriendManager.
    if (_data.isFriend == 0)
        all.push_back({"playerMenu_jiaWeiHaoYou", [=, this] {
                           the<FriendManager>().onAddFriendReq(id);
                           onClose();
                       }});
    else
        all.push_back({"playermenu_shanchuhaoyou", change("playermenu_jiechuhaoyou", [](const PlayerId& other) {
                           the<FriendManager>().onRemoveFriendReq(other);
                       })});
    // Exactly one of the two entries appears, adding or removing, and the same holds for the
    // blacklist below.
    if (friends.isFriendHatredList(id))
        all.push_back({"playerMenu_shanchuchouren", change("playermenu_jiechurouren", [](const PlayerId& other) {
                           the<FriendManager>().onRemoveHatredListReq(other);
                       })});
    else
        all.push_back({"playerMenu_jiaweichouren", change("playermenu_tianjiaweichouren", [](const PlayerId& other) {
                           the<FriendManager>().onAddHatredReq(other);
                       })});
    if (isBlack)
        all.push_back({"playermenu_shanchuheimingdan", change("playermenu_jiechuheimingdan", [](const PlayerId& other) {
                           the<FriendManager>().onRemoveBlacklistReq(other);
                       })});
    else
        all.push_back({"playerMenu_jiaRuHeiMingDang",
                       change("playermenu_tianjiaweiheimingdan",
                              [](const PlayerId& other) { the<FriendManager>().onAddBlacklistReq(other); })});
    return all;
}

void PlayerMenuModule::openAndClose(std::string_view module, const Data& loadData) {
    // Closes the menu first, so it is gone when the other module opens.
    onClose();
    the<ModuleManager>().openOrTell(module, loadData);
}

// Wraps a change in a question and returns the action for the button. questionKey serves both as
// the alert's type and as its text, into which the player's name is put.
std::function<void()> PlayerMenuModule::change(std::string_view questionKey,
                                               std::function<void(const PlayerId& id)> change) {
    return [=, this] {
        auto answer = [this, change](AlertMode mode) {
            // Any other answer leaves both the relation and the menu as they are.
            if (mode != AlertMode::YES) return;
            change(_data.playerInfo.playerId);
            onClose();
        };
        the<AlertManager>().showAlert({.alertType = questionKey,
                                       .content = L(questionKey, _data.playerInfo.name),
                                       .finishHandler = {this, answer},
                                       .size = {480, 270},
                                       .btnConY = -90});
    };
}

void PlayerMenuModule::show(const std::vector<Entry>& entries) {
    // Added before the menu and given onClose, so the menu can be left without choosing an entry.
    NodeUtil::newShield(_root.get(), {this, &PlayerMenuModule::onClose}, 0);
    Size screen = the<Scene>().size();
    Point middle{screen.width / 2, screen.height / 2}, at = middle + FromCentre;
    // A given position replaces the default, which lies 50 left of the screen's centre and 240
    // above it.
    if (_data.pos) at = {_data.pos->x, _data.pos->y};
    float height = First + Step * float(entries.size());
    // The menu hangs down from at.y, so a long one is pushed up. With 8 entries the height is 3 +
    // 42 * 8 = 339, and at.y is at least 359.
    at.y = std::max(at.y, height + LowestEnd);
    // Keeps a margin of 20 on the right: on a screen 1000 wide, x is at most 1000 - 200 - 20 =
    // 780.
    at.x = std::min(at.x, screen.width - Width - LowestEnd);
    // at is measured from the screen's corner, while the position under _root counts from the
    // middle.
    auto* menu = _root->add<Node>()->pos(at.x - middle.x, at.y - middle.y);
    // Reaches 5 beyond the entries on the sides: 190 for a button and twice 5 make the width of
    // 200.
    menu->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Size{Width, height + 2 * Edge})
        ->anchor(0, 1)
        ->pos(-Edge, Edge);
    // Centre of the first row: -3 - 21 = -24, the next one at -66. exchange hands out the present
    // y and moves on by one step.
    float y = -First - Step / 2;
    for (const Entry& entry : entries) {
        auto* button = menu->add<Button>(EntryImages, L(entry.textKey), 18.f);
        button->labelColor(Palette::COLOR_NEW_5)->labelOutline({}, 0);
        button->size(EntrySize)->pos(EntrySize.width / 2, std::exchange(y, y - Step));
        // The button keeps its own copy of the action, since the entries vector is gone after
        // doLoad.
        button->onTap({this, [action = entry.action] { action(); }});
    }
}

} // namespace zk
