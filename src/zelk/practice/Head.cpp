#include "tables/Head.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Player.h"

// Portraits and their frames.
namespace zk {
namespace {

enum : int { HeadId = 118, HeadName = 119 };

const std::map<int, HeadRecord> Activated{{1, {}}, {2, {}}, {4, {}}};

// What a frame gives is his while he uses it.
struct FrameBonus {
    int frame = 0;
    ZK_FIELDS(frame)
};
const std::vector<ItemAttr>& bonusOf(int frame) { return rowOrNone<HeadConfig>(frame).prop; }

} // namespace

ZK_ANSWER(CGHeadDataReq) { player.send(GCHeadDataRsp{Activated}); }

ZK_ANSWER(CGModifyUseHeadReq) {
    if (request.headId != 0 && !Activated.contains(request.headId)) return;
    int before = std::exchange(player.data<FrameBonus>().frame, request.headId);
    practiceChangeAttributes(player, bonusOf(before), bonusOf(request.headId));
    player.setProp(HeadId, request.headId);
    player.send(GCModifyUseHeadRsp{});
}

ZK_ANSWER(CGModifyHeadNameReq) {
    player.role.baseAttrString[HeadName] = request.headName;
    player.send(GCPlayerDataUpdata{.baseAttrString = {{HeadName, request.headName}}});
}

} // namespace zk
