#include "practice/PracticeServer.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"

// What a player asks about others, and what he changes money into.
namespace zk {

ZK_ANSWER(CGGetPlayerDetailInfoReq) {
    PracticePlayer* other = player.server.player(request.playerId);
    if (!other) return;
    GCGetPlayerDetailInfoRsp answer;
    answer.humanData = other->role;
    for (const auto& [key, value] : other->battle) answer.humanData.baseAttr[key] = value;
    answer.equips = other->items[GameDef::BAGTYPE_EQUIP];
    answer.eqstreData = other->eqstre;
    player.send(answer);
}

ZK_ANSWER(CGAddTaelReq) {
    constexpr int TaelForGold = 1;
    if (request.count < 1 || !player.pay(RoleProp::gold, request.count)) return;
    player.addProp(request.addType == 2 ? RoleProp::bindTael : RoleProp::tael, request.count * TaelForGold);
}

} // namespace zk
