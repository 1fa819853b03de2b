#include "protocol/Friend.h"

#include "practice/People.h"

// The lists of other players.
namespace zk {
namespace {

FriendRecord recordOf(PracticePlayer& player, const PlayerId& id) {
    RoleRecord other = practiceRole(player.server, id);
    return {.playerId = id,
            .playerName = other.roleName,
            .career = other.career,
            .level = other.level,
            .power = other.power};
}

} // namespace

ZK_ANSWER(CGAddFriendReq) { player.send(GCAddFriendRsq{recordOf(player, request.playerId)}); }
ZK_ANSWER(CGRemoveFriendReq) { player.send(GCRemoveFriendRsp{request.playerId}); }
ZK_ANSWER(CGAddBlacklistReq) { player.send(GCAddBlacklistRsp{request.type, recordOf(player, request.playerId)}); }
ZK_ANSWER(CGRemoveBlacklistReq) { player.send(GCRemoveBlacklistRsp{request.type, request.playerId}); }

} // namespace zk
