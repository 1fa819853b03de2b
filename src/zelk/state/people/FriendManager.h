#pragma once
#include "core/Processable.h"
#include "protocol/Friend.h"

#include <map>
#include <set>

namespace zk {

// The other players that the player keeps in lists.
class FriendManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _lists.clear(); }

    bool isFriendList(const PlayerId& id) const { return _lists[FriendType::kFriend].contains(id); }
    bool isBlackFriendList(const PlayerId& id) const { return _lists[FriendType::kBlack].contains(id); }
    bool isFriendHatredList(const PlayerId& id) const { return _lists[FriendType::kHatred].contains(id); } // an enemy

    // Each asks for it; the answer puts him into the list or takes him out.
    void onAddFriendReq(const PlayerId& id) { request(CGAddFriendReq{id}); }
    void onRemoveFriendReq(const PlayerId& id) { request(CGRemoveFriendReq{id}); }
    void onAddBlacklistReq(const PlayerId& id) { request(CGAddBlacklistReq{FriendType::kBlack, id}); }
    void onRemoveBlacklistReq(const PlayerId& id) { request(CGRemoveBlacklistReq{FriendType::kBlack, id}); }
    void onAddHatredReq(const PlayerId& id) { request(CGAddBlacklistReq{FriendType::kHatred, id}); }
    void onRemoveHatredListReq(const PlayerId& id) { request(CGRemoveBlacklistReq{FriendType::kHatred, id}); }

private:
    void onGCAddFriendRsq(const GCAddFriendRsq& answer);
    void onGCRemoveFriendRsp(const GCRemoveFriendRsp& answer) { _lists[FriendType::kFriend].erase(answer.playerId); }
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer);
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer) { _lists[answer.type].erase(answer.playerId); }
    void onGCHatredFriendListRsp(const GCHatredFriendListRsp& answer);

    mutable std::map<FriendType, std::set<PlayerId>> _lists;
};

} // namespace zk
