#include "practice/World.h"
#include "protocol/Hangup.h"
#include "protocol/RoleProp.h"

// The player's day on the hunting map.
namespace zk {

ZK_NEW_ROLE { player.data<GCGuaJiDataRsp>() = {.toDayLeftTime = 4 * 3600, .exp = 126000, .bindTael = 8400}; }

ZK_ON_ENTER { player.send(player.data<GCGuaJiDataRsp>()); }

ZK_ANSWER(CGBuyDoubleGuaJiReq) {
    GCGuaJiDataRsp& day = player.data<GCGuaJiDataRsp>();
    if (day.useDouble || !player.pay(RoleProp::gold, DoubleGuaJiPrice)) return;
    day.useDouble = true;
    player.send(GCBuyDoubleGuaJiRsp{});
}

} // namespace zk
