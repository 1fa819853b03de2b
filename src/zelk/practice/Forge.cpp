#include "protocol/Forge.h"

#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Equip.h"

// What is made of a player's equipment.
namespace zk {
namespace {

enum Error : int { TooLittleTael = 3 };
constexpr int CritEvery = 4; // blows

} // namespace

// He wears the first set of his career.
ZK_NEW_ROLE {
    constexpr int Worn = GameDef::BAGTYPE_EQUIP;
    for (ItemId piece : {0x101020A0, 0x102020A0, 0x103020A0, 0x104020A0, 0x108020A0, 0x10A020A0}) {
        int slot = ObjType::slotOf(piece);
        player.items[Worn][slot] = {.itemId = piece | ItemId(player.role.career) << 16,
                                    .sId = player.server.newSerial(),
                                    .bagType = Worn,
                                    .pos = slot,
                                    .count = 1};
    }
}

ZK_ANSWER(CGIntensifyEquipReq) {
    const ItemRecord* worn = player.itemAt(GameDef::BAGTYPE_EQUIP, request.pos);
    EqstreData& slot = player.eqstre[request.pos];
    const IntensifyConfig* next = require<IntensifyConfig>().find(slot.intensifyLevel + 1);
    if (!worn || !next) return;
    if (!player.pay(RoleProp::tael, next->tael)) return player.error(TooLittleTael);
    int crit = (slot.intensifyExp / next->addExp) % CritEvery == CritEvery - 1 ? 2 : 1;
    slot.intensifyExp += next->addExp * crit;
    if (slot.intensifyExp >= next->fullExp) {
        slot.intensifyExp -= next->fullExp;
        ++slot.intensifyLevel;
        if (const IntensifyAttrConfig* gains = require<IntensifyAttrConfig>().find(request.pos))
            for (const ItemAttr& gain : gains->attr) player.addProp(gain.key, gain.value);
    }
    player.send(GCIntensifyEquipRsp{*worn, slot.intensifyLevel, slot.intensifyExp, crit});
}

} // namespace zk
