#include "state/people/FriendManager.h"

#include "base/Instance.h"

namespace zk {

ZK_MANAGER(FriendManager)

void FriendManager::registerAll(bool isRegister) {
    registerCmd(&FriendManager::onGCAddFriendRsq, isRegister);
    registerCmd(&FriendManager::onGCRemoveFriendRsp, isRegister);
    registerCmd(&FriendManager::onGCAddBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCRemoveBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCHatredFriendListRsp, isRegister);
}

void FriendManager::onGCAddFriendRsq(const GCAddFriendRsq& answer) {
    _lists[FriendType::kFriend].insert(answer.friendInfo.playerId);
}
void FriendManager::onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer) {
    _lists[answer.type].insert(answer.friendInfo.playerId);
}
void FriendManager::onGCHatredFriendListRsp(const GCHatredFriendListRsp& answer) {
    _lists[FriendType::kHatred].clear();
    for (const FriendRecord& enemy : answer.friendList) _lists[FriendType::kHatred].insert(enemy.playerId);
}

} // namespace zk
