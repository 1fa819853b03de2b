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

// He wears a piece at each place, some old ones and some fine ones.
ZK_NEW_ROLE {
    using namespace GameDef;
    constexpr int Worn = BAGTYPE_EQUIP;
    const auto wear = [&](int slot, ItemId piece) {
        player.items[Worn][slot] = {
            .itemId = piece, .sId = player.server.newSerial(), .bagType = Worn, .pos = slot, .count = 1};
    };
    constexpr std::pair<int, int> Kinds[] = {{2, 10}, {3, 30}, {4, 50}, {5, 70}, {6, 80}}; // quality and level
    constexpr std::pair<int, int> Pieces[] = {{WEAPON, 3}, {HELMET, 1},   {NECKLACE, 2}, {CLOTHES, 2}, {AMULET, 1},
                                              {HAND, 0},   {SHOUZHUO, 3}, {BELT, 1},     {RING, 4},    {SHOE, 2}};
    for (auto [slot, kind] : Pieces)
        wear(slot, ObjType::equip(slot, player.role.career, Kinds[kind].first, Kinds[kind].second));
    wear(TREASURE, 0x10B053C0);
    wear(SHOUHU, 0x10C04001);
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
