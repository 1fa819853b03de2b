/*
 * Keeps the player's lists of people, the requests to him and the senders of unread private
 * messages, all fed by server messages. The handlers change the lists through put and take, which
 * work by player id, and tell the player in a short notice. Handlers that touch requests or unread
 * messages call updateRed afterwards, which derives the button's red point from them and from the
 * mail's. The lists of friends, enemies and blocked players share one map by type.
 */
#include "state/people/FriendManager.h"

#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Friend.h"
#include "events/Net.h"
#include "protocol/GameEnum.h"
#include "state/people/ChatData.h"
#include "state/people/EmailManager.h"
#include "state/player/SettingManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FriendManager)
ZK_SPENDS(CGPresentFriendFlowerReq, GCPresentFriendFlowerRsp)
ZK_SPENDS(CGTransferToEnemyReq, GCTransferToEnemyRsp)

namespace {

constexpr int FriendRed = 134; // of the friends' button beside the chat

} // namespace

void FriendManager::registerAll(bool isRegister) {
    registerCmd(&FriendManager::onGCFriendDataRsp, isRegister);
    registerCmd(&FriendManager::onGCFriendStateNotify, isRegister);
    registerCmd(&FriendManager::onGCAddFriendRsq, isRegister);
    registerCmd(&FriendManager::onGCFriendAskedRsp, isRegister);
    registerCmd(&FriendManager::onGCFriendRefusedNotify, isRegister);
    registerCmd(&FriendManager::onGCFriendFlowerNotify, isRegister);
    registerCmd(&FriendManager::onGCRemoveFriendRsp, isRegister);
    registerCmd(&FriendManager::onGCAddBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCRemoveBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCHatredFriendListRsp, isRegister);
    registerCmd(&FriendManager::onGCLastPmPlayerInfoRsp, isRegister);
    registerCmd(&FriendManager::onGCSearchFriendRsp, isRegister);
    registerCmd(&FriendManager::onGCFriendApplyNotify, isRegister);
    registerCmd(&FriendManager::onGCAnswerFriendApplyRsp, isRegister);
    addEvent(EventName::CHAT_MSG_LIST_UPDATE_PM, &FriendManager::onPrivateMessage, isRegister);
    addEvent(EventName::NET_ANSWER_LOST, &FriendManager::openFriendModule, isRegister);
}

void FriendManager::clear() {
    _lists.clear();
    _pm.clear();
    _applies.clear();
    _found.clear();
    _unread.clear();
}

const FriendManager::List& FriendManager::listOf(FriendType type) const {
    // Gives callers a valid reference for a type without a list, and adds no entry to the map for
    // it.
    static const List none;
    auto found = _lists.find(type);
    return found == _lists.end() ? none : found->second;
}

// The pointer leads into the list and is good until the list changes; null means he isn't in it.
const FriendRecord* FriendManager::find(const List& list, const PlayerId& id) {
    auto found = std::ranges::find(list, id, &FriendRecord::playerId);
    return found == list.end() ? nullptr : &*found;
}

// Who is there already stays where he is.
void FriendManager::put(List& list, const FriendRecord& record) {
    auto found = std::ranges::find(list, record.playerId, &FriendRecord::playerId);
    if (found == list.end()) list.push_back(record);
    else *found = record;
}

std::string FriendManager::take(List& list, const PlayerId& id) {
    const FriendRecord* found = find(list, id);
    // The name is copied before the erasing, which would leave found pointing at something else.
    // It is empty for someone who wasn't there, and callers then stay silent.
    std::string name = found ? found->playerName : "";
    std::erase_if(list, [&](const FriendRecord& one) { return one.playerId == id; });
    return name;
}

int FriendManager::heartsOf(int relationValue) {
    int hearts = 0;
    // Each threshold reached adds one: 600 passes 1, 100 and 500 and gives 3 hearts. Below 1 there
    // are none, from 10000 on all five.
    for (int needs : {1, 100, 500, 2000, 10000}) hearts += relationValue >= needs;
    return hearts;
}

FriendManager::SceneText FriendManager::setSceneTextColor(std::string_view sceneName) {
    constexpr Color Here = Color::rgb(0x0b8109), Away = Color::rgb(0x784619);
    // An empty scene name stands for someone who is offline.
    return sceneName.empty() ? SceneText{L("friend_lixian"), Away} : SceneText{std::string(sceneName), Here};
}

void FriendManager::onGCFriendDataRsp(const GCFriendDataRsp& all) {
    _lists = all.friendLists;
    auto isHere = [](const FriendRecord& one) { return one.lastTime == 0; };
    // Friends who are online, with a lastTime of 0, move to the front, and both groups keep the
    // server's order. This happens only here; later changes of state leave everyone in place.
    std::ranges::stable_partition(_lists[FriendType::kFriend], isHere);
    _pm = all.pmList;
    _applies = all.applyList;
    updateRed();
}

void FriendManager::onGCSearchFriendRsp(const GCSearchFriendRsp& answer) {
    _found.clear();
    // An answer without an id means that nobody was found, so the result is either empty or one
    // player.
    if (!answer.friendInfo.playerId.empty()) _found.push_back(answer.friendInfo);
}

// ---- what others do, and what has become of his own requests: each is told in a word

void FriendManager::onGCFriendStateNotify(const GCFriendStateNotify& state) {
    auto renew = [&](List& list) {
        // put would append a stranger, so the check keeps him out of lists he isn't in. One person
        // may stand in several lists, and each is renewed.
        if (find(list, state.friendInfo.playerId)) put(list, state.friendInfo);
    };
    for (auto& [type, list] : _lists) renew(list);
    renew(_pm);
}

void FriendManager::onGCFriendApplyNotify(const GCFriendApplyNotify& asks) {
    const FriendRecord& who = asks.friendInfo;
    // With this setting the request is refused at once: it enters no list, lights no red point and
    // isn't told.
    if (the<SettingManager>().getSetting("refuseFriend")) return onOkAddFriendReq(FriendAnswer::Refuse, who.playerId);
    // Someone who asks again replaces his earlier request instead of standing there twice.
    put(_applies, who);
    updateRed();
    tellKey("friend_asks", who.playerName);
    openScreen(PopFriendSelectData{.type = 3, .friendData = {.playerId = who.playerId, .name = who.playerName}});
}

void FriendManager::onGCFriendAskedRsp(const GCFriendAskedRsp& asked) { tellKey("friend_asked", asked.playerName); }
void FriendManager::onGCFriendRefusedNotify(const GCFriendRefusedNotify& refused) {
    tellKey("friend_refused", refused.playerName);
}

void FriendManager::onGCAddFriendRsq(const GCAddFriendRsq& answer) {
    put(_lists[FriendType::kFriend], answer.friendInfo);
    take(_applies, answer.friendInfo.playerId); // they may have asked each other
    // Must follow take, or a request that has just been settled would still light the button.
    updateRed();
    tellKey("friend_won", answer.friendInfo.playerName);
}
void FriendManager::onGCRemoveFriendRsp(const GCRemoveFriendRsp& answer) {
    // The answer brings just an id, so the name for the notice comes from the entry that is
    // removed.
    std::string name = take(_lists[FriendType::kFriend], answer.playerId);
    if (!name.empty()) tellKey("friend_lost", name);
}
void FriendManager::onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer) {
    put(_lists[answer.type], answer.friendInfo);
    // Blocking someone also drops his request; making him an enemy leaves it open.
    if (answer.type == FriendType::kBlack) take(_applies, answer.friendInfo.playerId);
    updateRed();
    tellKey(answer.type == FriendType::kHatred ? "friend_hatred_won" : "friend_black_won",
            answer.friendInfo.playerName);
}
void FriendManager::onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer) {
    std::string name = take(_lists[answer.type], answer.playerId);
    if (!name.empty()) tellKey(answer.type == FriendType::kHatred ? "friend_hatred_lost" : "friend_black_lost", name);
}

void FriendManager::openEnemyModule() {
    // The mark goes before the list is asked for, as the answer may set it again.
    the<RedPointManager>().markIcon(ENUM::ICON_ID::FRIEND, false);
    request(CGHatredFriendListReq{});
}

// Whoever has killed the player since makes the icon of his enemies worth a tap.
void FriendManager::onGCHatredFriendListRsp(const GCHatredFriendListRsp& all) {
    // The old list is kept for comparison while the new one takes its place.
    List before = std::exchange(_lists[FriendType::kHatred], all.friendList);
    for (const FriendRecord& enemy : all.friendList) {
        const FriendRecord* known = find(before, enemy.playerId);
        if (!known) tellKey("friend_hatred_killed", enemy.playerName);
        // Someone new is compared with 0. An enemy known with 2 kills who now has 3 sets the mark;
        // with 2 again he doesn't. A new one with 0 is told but sets no mark.
        if (enemy.beKillNum > (known ? known->beKillNum : 0))
            the<RedPointManager>().markIcon(ENUM::ICON_ID::FRIEND, true);
    }
}

void FriendManager::onGCFriendFlowerNotify(const GCFriendFlowerNotify& gift) {
    FriendFlowerData data{
        .playerId = gift.playerId, .name = gift.playerName, .flowerType = gift.flowerType, .count = gift.count};
    auto& events = the<EventManager>();
    // A listener takes the gift over; otherwise its screen is opened, so it isn't shown in both
    // ways.
    if (events.isHeard(EventName::FRIEND_FLOWER_GIFT_UPDATE))
        events.dispatchEvent(EventName::FRIEND_FLOWER_GIFT_UPDATE, data);
    else openScreen(data);
}

void FriendManager::onGCAnswerFriendApplyRsp(const GCAnswerFriendApplyRsp& answered) {
    // One answer can settle several requests, and the red point is worked out once after them all.
    for (const PlayerId& id : answered.playerIdList) take(_applies, id);
    updateRed();
}

void FriendManager::updateRed() const {
    auto& red = the<RedPointManager>();
    // Any one of the three is enough. The mail's part is read from its red point, so EmailManager
    // sets that before it calls this.
    red.setRedState(FriendRed, !_applies.empty() || !_unread.empty() || red.getRedState(EmailManager::RedId));
}

void FriendManager::onPrivateMessage(const ChatMessageEvent& message) {
    const ChatRow& row = message.chatData->getChatUIInfo();
    // The player's own messages come through the same event and must not count as unread.
    if (row.isSelfSend) return;
    // The sender is noted, not the message, so reading him once with setRead settles all he has
    // sent.
    _unread.insert(row.sender.playerId);
    updateRed();
}
void FriendManager::setRead(const PlayerId& id) {
    // The red point is worked out anew only when he really had something unread.
    if (_unread.erase(id)) updateRed();
}

std::vector<FlowerEffectConfig*> FriendManager::getFlowereffectCfg() const { return rowsOf<FlowerEffectConfig>(); }
FlowerEffectConfig* FriendManager::getFlowereffectCfg(int kind) const {
    return require<FlowerEffectConfig>().find(kind);
}

} // namespace zk
