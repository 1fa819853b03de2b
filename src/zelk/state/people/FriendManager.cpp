#include "state/people/FriendManager.h"

#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FriendManager)
ZK_SPENDS(CGPresentFriendFlowerReq, GCPresentFriendFlowerRsp)

namespace {

constexpr int FriendRed = 134; // of the friends' button beside the chat

} // namespace

void FriendManager::registerAll(bool isRegister) {
    registerCmd(&FriendManager::onGCFriendDataRsp, isRegister);
    registerCmd(&FriendManager::onGCAddFriendRsq, isRegister);
    registerCmd(&FriendManager::onGCRemoveFriendRsp, isRegister);
    registerCmd(&FriendManager::onGCAddBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCRemoveBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCHatredFriendListRsp, isRegister);
    registerCmd(&FriendManager::onGCLastPmPlayerInfoRsp, isRegister);
    registerCmd(&FriendManager::onGCSearchFriendRsp, isRegister);
    registerCmd(&FriendManager::onGCFriendApplyNotify, isRegister);
    registerCmd(&FriendManager::onGCAnswerFriendApplyRsp, isRegister);
}

void FriendManager::clear() {
    _lists.clear();
    _pm.clear();
    _applies.clear();
    _found.clear();
}

const FriendManager::List& FriendManager::listOf(FriendType type) const {
    static const List none;
    auto found = _lists.find(type);
    return found == _lists.end() ? none : found->second;
}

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

void FriendManager::take(List& list, const PlayerId& id) {
    std::erase_if(list, [&](const FriendRecord& one) { return one.playerId == id; });
}

void FriendManager::onGCFriendDataRsp(const GCFriendDataRsp& all) {
    _lists = all.friendLists;
    _pm = all.pmList;
    _applies = all.applyList;
    updateRed();
}

void FriendManager::onGCSearchFriendRsp(const GCSearchFriendRsp& answer) {
    _found.clear();
    if (!answer.friendInfo.playerId.empty()) _found.push_back(answer.friendInfo);
}

void FriendManager::onGCFriendApplyNotify(const GCFriendApplyNotify& asks) {
    put(_applies, asks.friendInfo);
    updateRed();
}

void FriendManager::onGCAnswerFriendApplyRsp(const GCAnswerFriendApplyRsp& answered) {
    for (const PlayerId& id : answered.playerIdList) take(_applies, id);
    updateRed();
}

void FriendManager::updateRed() { the<RedPointManager>().setRedState(FriendRed, !_applies.empty()); }

std::vector<FlowerEffectConfig*> FriendManager::getFlowereffectCfg() const { return rowsOf<FlowerEffectConfig>(); }
FlowerEffectConfig* FriendManager::getFlowereffectCfg(int kind) const {
    return require<FlowerEffectConfig>().find(kind);
}

} // namespace zk
