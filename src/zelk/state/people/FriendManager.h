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

    bool isBlackFriendList(const PlayerId& id) const { return isIn(FriendType::kBlack, id); }
    void onAddBlacklistReq(const PlayerId& id); // asks for it; the answer puts him in

private:
    bool isIn(FriendType list, const PlayerId& id) const;
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer);
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer);

    std::map<FriendType, std::set<PlayerId>> _lists;
};

} // namespace zk
