/*
 * Shows the player's contacts in four groups that fold, beside a private talk with one of them.
 * showContacts() copies the groups from FriendManager into _entries, a flat run of heads and
 * contacts, and fill() draws each row from it. choose() handles a group, talkWith() a contact, and
 * onChanged() an answer that may have altered a group. _group is the chosen head while _talkGroup
 * is where the partner stands, and the two may differ. _wanted holds somebody who is not yet among
 * the talks until an answer brings him.
 */
#include "module/modules/FriendModule/FriendPanel.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "loaddata/Friend.h"
#include "module/ModuleManager.h"
#include "module/common/chat/ChatSender.h"
#include "module/modules/FriendModule/PlayerList.h"
#include "module/modules/FriendModule/PrivateChat.h"
#include "module/util/UIUtil.h"
#include "state/people/ChatData.h"
#include "state/people/FriendManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

ZK_PAGE(FriendPanel)

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";
constexpr Size Side{316, 560}, Talk{728, 560}, Head{300, 46}, Row{300, 88}, Way{98, 44};
// The side spans -530 to -214 and the talk -198 to 530, so 16 lie between them and the whole is
// centred.
constexpr float SideX = -372, TalkX = 166, TopHeight = 44, WaysHeight = 56;
constexpr ButtonImages HeadImages{"#common2plist/cm_but_xialahongbai_normal.png",
                                  "#common2plist/cm_but_xialahongbai_pressed.png"};

std::string headText(int group) {
    const auto& list = the<FriendManager>().getShowListByIndex(group);
    // Whoever has a lastTime of 0 counts as online: with 3 such among 8 records the head gets 3
    // and 8.
    return L("friendnode_tab_" + std::to_string(group), std::ranges::count(list, 0, &FriendRecord::lastTime),
             list.size());
}

} // namespace

FriendPanel::FriendPanel(Node* container) : BasePage(container) {
    _groups[Talks].isOpen = true;
    _chat = _root->add<PrivateChat>(Talk)->pos(TalkX, 0);
    addSide();
    // This comes last, because it draws the contacts and may begin a talk, which need both _list
    // and _chat.
    choose(Talks, true, true);
}

void FriendPanel::addSide() {
    auto* side = _root->add<Sprite9>(Paper, Side)->pos(SideX, 0);
    side->add<Label>(L("friend_contacts"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(16, Side.height - TopHeight / 2);
    side->add<Button>(UIUtil::BLUE, L("friend_lists"), 18)
        ->size(112, 34)
        ->pos(Side.width - 66, Side.height - TopHeight / 2)
        ->onTap({this, [] { the<ModuleManager>().openOrTell("FriendLists"); }});
    // 560 - 44 - 56 - 6 = 454 high from y 58, so the list ends at 512, just below the title strip
    // that begins at 516.
    _list = side->add<ListView>(Size{Row.width, Side.height - TopHeight - WaysHeight - 6}, Row.height);
    _list->anchor(0, 0)->pos(8, WaysHeight + 2);
    _list->rows({this, [this] { return int(_entries.size()); }}, {this, &FriendPanel::fill});
    auto addWay = [&](int place, std::string_view textKey, auto open) {
        auto* way = side->add<Button>(UIUtil::YELLOW, L(textKey), 18)->size(Way);
        // The places -1, 0 and 1 give centres at 56, 158 and 260 in the 316 wide side.
        return way->pos(Side.width / 2 + float(place) * (Way.width + 4), WaysHeight / 2 + 2)->onTap({this, open});
    };
    addWay(-1, "friendnode_tianjia", [] { the<ModuleManager>().openOrTell("FriendAddNew"); });
    _applies = addWay(0, "friendnode_shenqing", [] {
        // The applications are read at the tap, not when the button is made.
        the<ModuleManager>().openOrTell(FriendApplyData{the<FriendManager>().getApplyFriendList()});
    });
    addWay(1, "friendnode_songhua", [] { the<ModuleManager>().openOrTell(FriendFlowerData{.type = "SendFlower"}); });
}

void FriendPanel::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&FriendPanel::onGCFriendDataRsp, isRegister);
    registerCmd(&FriendPanel::onGCFriendStateNotify, isRegister);
    registerCmd(&FriendPanel::onGCFriendApplyNotify, isRegister);
    registerCmd(&FriendPanel::onGCAnswerFriendApplyRsp, isRegister);
    registerCmd(&FriendPanel::onGCAddFriendRsq, isRegister);
    registerCmd(&FriendPanel::onGCRemoveFriendRsp, isRegister);
    registerCmd(&FriendPanel::onGCAddBlacklistRsp, isRegister);
    registerCmd(&FriendPanel::onGCRemoveBlacklistRsp, isRegister);
    registerCmd(&FriendPanel::onGCHatredFriendListRsp, isRegister);
    registerCmd(&FriendPanel::onGCLastPmPlayerInfoRsp, isRegister);
    addEvent(EventName::CHAT_MSG_LIST_UPDATE_PM, &FriendPanel::onMessage, isRegister);
    addEvent(EventName::CHAT_SELECT_EMOJI_EVENT, &FriendPanel::onSelectEmoji, isRegister);
}

void FriendPanel::doLoad(const Data& loadData) {
    updateApplies();
    _wanted.clear();
    if (!loadData.as<FriendData>().pmPlayerId.empty()) return; // onChosen begins the talk
    // The partner may have left his group meanwhile, so he is looked up again. If he is gone, only
    // the contacts are drawn.
    const FriendRecord* contact =
        _talkGroup ? FriendManager::find(the<FriendManager>().getShowListByIndex(_talkGroup), _chat->partner())
                   : nullptr;
    if (contact) talkWith(_talkGroup, *contact);
    else showContacts();
}

// What was written while he looked at his mails is read now, unless he has come to talk with somebody else.
void FriendPanel::onChosen(const Data& asked) {
    if (const PlayerId& other = asked.as<FriendData>().pmPlayerId; !other.empty()) return talkTo(other);
    if (!_wanted.empty()) return;
    // This goes before showContacts(), because the rows take their red dots from what is still
    // unread.
    the<FriendManager>().setRead(_chat->partner());
    showContacts();
}

void FriendPanel::talkTo(const PlayerId& other) {
    auto& friends = the<FriendManager>();
    if (const FriendRecord* contact = FriendManager::find(friends.getPmList(), other)) return talkWith(Talks, *contact);
    // He is no talk contact yet, so his id is kept, and onGCLastPmPlayerInfoRsp() begins the talk
    // once he stands in the private list.
    _wanted = other;
    friends.saveToPmList(other);
}

void FriendPanel::onUnload() { the<EventManager>().dispatchEvent(EventName::CHAT_CANCEL_RECORD); }

// ---- the groups

void FriendPanel::showContacts() {
    _entries.clear();
    for (int group = Talks; group <= Groups; ++group) {
        const auto& list = the<FriendManager>().getShowListByIndex(group);
        Group& shown = _groups[std::size_t(group)];
        // onChanged() compares with this size, so it is renewed for folded groups too.
        shown.rows = list.size();
        _entries.push_back({group});
        // The head above is added even for an empty group. With 2, 3, 0 and 1 contacts and only
        // the first group showing, there are 4 heads and 2 contacts, so 6 entries.
        if (shown.shows)
            for (const FriendRecord& contact : list) _entries.push_back({group, contact});
    }
    _list->refresh();
}

void FriendPanel::fill(ListRow& row) {
    // Rows count from 1. A row may have been a head before and be a contact now, so it is emptied
    // here and given its size again by either method below.
    const Entry entry = _entries[std::size_t(row.index()) - 1];
    row.removeChildren();
    if (entry.contact) addContact(row, entry.group, *entry.contact);
    else addHead(row, entry.group);
}

void FriendPanel::addHead(ListRow& row, int group) {
    row.size(Head);
    auto* head = row.add<Button>(HeadImages, headText(group), 20)->size(Head.width - 4, Head.height - 4);
    // The chosen group's head is disabled, so its own tap can't fold it; another head has to be
    // chosen first.
    head->labelColor(COLOR_NEW_6)->labelOutline({}, 0)->enabled(group != _group)->pos(Head.width / 2, Head.height / 2);
    head->add<Sprite>("#main2plist/cm_but_shousuo_normal.png")
        ->scale(.6f)
        ->rotation(group == _group ? 90 : 0)
        ->pos(26, head->height() / 2);
    head->onTap({this, [this, group] {
                     // This turns isOpen round, not shows. At first group 2 shows its rows but
                     // counts as folded, so its first tap opens it and talks with its first
                     // contact, if it has one. After another head has been chosen, the next tap
                     // folds group 2 and ends the talk.
                     bool opens = !_groups[std::size_t(group)].isOpen;
                     _wanted.clear();
                     choose(group, opens, opens);
                 }});
}

void FriendPanel::addContact(ListRow& row, int group, const FriendRecord& contact) {
    row.size(Row);
    // The same player can stand in more than one group, so the group has to match as well.
    bool isChosen = group == _talkGroup && contact.playerId == _chat->partner();
    Size card{Row.width - 4, Row.height - 4};
    // The tap keeps its own copy of the contact, since the entry that fill() holds is gone by
    // then.
    row.add<Sprite9>("#common2plist/cm_but_lan_normal.png", card)
        ->anchor(0, 0)
        ->pos(2, 2)
        ->onTap({this, [this, group, contact] {
                     _wanted.clear(); // a late answer about somebody else doesn't take him away
                     talkWith(group, contact);
                 }});
    if (isChosen) row.add<Sprite9>("image/haoyou_xuanzhongkuang.png", card)->anchor(0, 0)->pos(2, 2);

    auto* portrait = row.add<ChatHead>(.85f)->pos(46, Row.height / 2);
    portrait->show({.playerId = contact.playerId, .career = contact.career});
    portrait->grey(contact.lastTime != 0, true);
    portrait->onTap({this, [id = contact.playerId](Node* tapped) {
                         Point at = tapped->toScreen({tapped->width(), tapped->height()});
                         the<EventManager>().dispatchEvent(
                             EventName::ROLE_SHOW_PLAYER_MENU,
                             PlayerMenuEvent{.playerId = id, .pos = ScreenPos{at.x, at.y}});
                     }});

    UIUtil::updateObjRedWid(portrait, the<FriendManager>().hasUnread(contact.playerId));
    constexpr float Left = 92, Upper = 60, Lower = 28;
    addPlayerName(&row, contact.playerName, contact.vipLevel, {Left, Upper}, 118,
                  contact.lastTime ? COLOR_Q_2 : COLOR_NEW_5);
    row.add<Label>(std::to_string(contact.level), 18, COLOR_NEW_6)->anchor(1, .5f)->pos(Row.width - 14, Upper);
    // If heartsOf() gives 3, hearts 1 to 3 keep their colour and 4 and 5 are grey.
    for (int heart = 1; heart <= 5; ++heart)
        row.add<Sprite>("image/kuafu_hongxin.png")
            ->size(24, 22)
            ->grey(heart > FriendManager::heartsOf(contact.relationValue))
            ->pos(Left + 12 + 28 * float(heart - 1), Lower);
}

void FriendPanel::updateApplies() {
    UIUtil::updateObjRedWid(_applies, !the<FriendManager>().getApplyFriendList().empty());
}

// ---- choosing

void FriendPanel::choose(int group, bool opens, bool talks) {
    _group = group;
    _groups[std::size_t(group)].isOpen = _groups[std::size_t(group)].shows = opens;
    const auto& list = the<FriendManager>().getShowListByIndex(group);
    // talkWith() draws the contacts itself. If no talk is wanted or the group is empty, the talk
    // ends, and a _talkGroup of 0 records that.
    if (talks && !list.empty()) return talkWith(group, list.front());
    _talkGroup = 0;
    _chat->talkWithNobody();
    showContacts();
}

void FriendPanel::talkWith(int group, const FriendRecord& contact) {
    _talkGroup = group;
    // Until the page is loaded, a talk can be chosen without marking its messages as read.
    if (isLoaded()) the<FriendManager>().setRead(contact.playerId);
    _chat->talkWith(contact);
    showContacts();
}

// A group that has changed is opened. Whoever talks goes on talking with the same player.
void FriendPanel::onChanged(int group) {
    // The blacklist answers pass their type plus 1, so type 2 means group 3. A number without a
    // group ends here.
    if (group < Talks || group > Groups) return;
    auto& friends = the<FriendManager>();
    Group& changed = _groups[std::size_t(group)];
    // rows is the size at the last showContacts(). An equal size counts as no change, and nothing
    // is drawn again.
    if (friends.getShowListByIndex(group).size() == changed.rows) return;
    // Whoever is writing keeps his talk and the chosen group; only the rows and the sizes are
    // renewed.
    if (_chat->isWriting()) return showContacts();
    // There is no talk, or the partner has left his group. The first contact is talked with only
    // if the changed group was folded; when the partner is removed from an open group 2, the talk
    // just ends.
    if (!_talkGroup || !FriendManager::find(friends.getShowListByIndex(_talkGroup), _chat->partner()))
        return choose(group, true, !changed.isOpen);
    // The partner is still there, so only the chosen head and the folding change.
    _group = group;
    changed.isOpen = changed.shows = true;
    showContacts();
}

void FriendPanel::onGCRemoveFriendRsp(const GCRemoveFriendRsp&) { onChanged(Friends); }
void FriendPanel::onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& gone) { onChanged(addClamped(int(gone.type), 1)); }

void FriendPanel::onGCLastPmPlayerInfoRsp(const GCLastPmPlayerInfoRsp&) {
    const FriendRecord* contact = FriendManager::find(the<FriendManager>().getPmList(), _wanted);
    // He hasn't come yet, so _wanted stays for a later answer.
    if (!contact) return showContacts();
    _wanted.clear();
    _group = Talks;
    // The group is opened before talkWith(), which builds the rows by these flags.
    _groups[Talks].isOpen = _groups[Talks].shows = true;
    talkWith(Talks, *contact);
}

// ---- the talk

void FriendPanel::onMessage(const ChatMessageEvent& message) {
    _chat->onMessage(message);
    // While the page hangs nowhere, the message stays unread for now; onChosen() can mark it
    // later.
    if (_root->parent()) the<FriendManager>().setRead(_chat->partner());
    showContacts();
}
void FriendPanel::onSelectEmoji(const SelectEmojiEvent& emoji) { _chat->onSelectEmoji(emoji); }

} // namespace zk
