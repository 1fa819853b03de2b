#include "state/people/FriendManager.h"

#include "base/Instance.h"

namespace zk {

ZK_MANAGER(FriendManager)

void FriendManager::registerAll(bool isRegister) {
    registerCmd(&FriendManager::onGCAddBlacklistRsp, isRegister);
    registerCmd(&FriendManager::onGCRemoveBlacklistRsp, isRegister);
}

bool FriendManager::isIn(FriendType list, const PlayerId& id) const {
    auto found = _lists.find(list);
    return found != _lists.end() && found->second.contains(id);
}

void FriendManager::onAddBlacklistReq(const PlayerId& id) { request(CGAddBlacklistReq{FriendType::kBlack, id}); }

void FriendManager::onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer) {
    _lists[answer.type].insert(answer.friendInfo.playerId);
}
void FriendManager::onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer) {
    _lists[answer.type].erase(answer.playerId);
}

} // namespace zk
