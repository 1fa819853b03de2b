#include "practice/PracticeServer.h"
#include "protocol/Player.h"

// Portraits and their frames.
namespace zk {
namespace {

enum : int { HeadId = 118, HeadName = 119 };

const std::map<int, HeadRecord> Activated{{1, {}}, {2, {}}, {4, {}}};

} // namespace

ZK_ANSWER(CGHeadDataReq) { player.send(GCHeadDataRsp{Activated}); }

ZK_ANSWER(CGModifyUseHeadReq) {
    if (request.headId != 0 && !Activated.contains(request.headId)) return;
    player.setProp(HeadId, request.headId);
    player.send(GCModifyUseHeadRsp{});
}

ZK_ANSWER(CGModifyHeadNameReq) {
    player.role.baseAttrString[HeadName] = request.headName;
    player.send(GCPlayerDataUpdata{.baseAttrString = {{HeadName, request.headName}}});
}

} // namespace zk
