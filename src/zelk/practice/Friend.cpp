#include "protocol/Friend.h"

#include "practice/PracticeServer.h"

// The lists of other players.
namespace zk {
namespace {

FriendRecord recordOf(PracticePlayer& player, const PlayerId& id) {
    const PracticePlayer* other = player.server.player(id);
    if (!other) return {.playerId = id};
    return {.playerId = id,
            .playerName = other->role.roleName,
            .career = other->role.career,
            .level = other->role.level,
            .power = other->role.power};
}

} // namespace

ZK_ANSWER(CGAddFriendReq) { player.send(GCAddFriendRsq{recordOf(player, request.playerId)}); }
ZK_ANSWER(CGRemoveFriendReq) { player.send(GCRemoveFriendRsp{request.playerId}); }
ZK_ANSWER(CGAddBlacklistReq) { player.send(GCAddBlacklistRsp{request.type, recordOf(player, request.playerId)}); }
ZK_ANSWER(CGRemoveBlacklistReq) { player.send(GCRemoveBlacklistRsp{request.type, request.playerId}); }

} // namespace zk
