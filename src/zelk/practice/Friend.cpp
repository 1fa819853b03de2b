#include "protocol/Friend.h"

#include "practice/PracticeServer.h"

// The lists of other players.
namespace zk {

ZK_ANSWER(CGAddBlacklistReq) { player.send(GCAddBlacklistRsp{request.type, {.playerId = request.playerId}}); }

} // namespace zk
