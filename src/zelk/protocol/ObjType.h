#pragma once
#include "protocol/Records.h"

// What an item id, or the id of something in the world, tells by its bits.
namespace zk::ObjType {

bool isEquip(ItemId id); // soldier equipment too, growth equipment not
bool isSoldierEquip(ItemId id);
bool isGrowthEquip(ItemId id);
bool isFlyEquip(ItemId id);
bool isSuperEquip(ItemId id);
bool isRing(ItemId id); // of a marriage
bool isWing(ItemId id);

bool isProp(ItemId id); // an ordinary item
bool isMoney(ItemId id);
bool isRubble(ItemId id); // a rune
bool isPiece(ItemId id);
bool isPet(ItemId id);
bool isSoldier(ItemId id);
bool isDanDrug(ItemId id);
bool isGrowDan(ItemId id);
bool isGrowQualityDan(ItemId id);
bool isJinJieDan(ItemId id);
bool isEtherealize(ItemId id);
bool isEtherealizeBack(ItemId id);
bool isTitle(ItemId id);
bool isFashion(ItemId id);
bool isGem(ItemId id);

// Equal codes are the same slot, and the same slot for the same career.
constexpr ItemId getSecondType(ItemId id) { return id & 0xFFF00000; }
constexpr ItemId getThirdType(ItemId id) { return id & 0xFFFF0000; }

bool isMonster(std::uint32_t type);
bool isBoss(std::uint32_t type);
bool isRole(const ObjId& id);  // a player's
bool isImage(const ObjId& id); // the mirror image of one

// The parts of an equipment's id: 0x1SSCQLLV.
constexpr int slotOf(ItemId id) { return int(id >> 20 & 0xFF); }
constexpr int careerOf(ItemId id) { return int(id >> 16 & 0xF); }
constexpr int qualityOf(ItemId id) { return int(id >> 12 & 0xF); }
constexpr int levelOf(ItemId id) { return int(id >> 4 & 0xFF); }
constexpr ItemId equip(int slot, int career, int quality, int level, int variant = 0) {
    return 0x10000000u | ItemId(slot) << 20 | ItemId(career) << 16 | ItemId(quality) << 12 | ItemId(level) << 4 |
           ItemId(variant);
}

// Search codes, to which a level << 4, a quality << 12 and a career << 16 are added.
enum : ItemId {
    EQUIP_WEAPON = 0x10100000,
    EQUIP_SCAPULA = 0x10200000,
    EQUIP_NECKLACE = 0x10300000,
    EQUIP_CLOTHES = 0x10400000,
    EQUIP_BRACELET = 0x10700000,
    EQUIP_BELT = 0x10800000,
    EQUIP_RING = 0x10900000,
    EQUIP_SHOE = 0x10A00000,
};

} // namespace zk::ObjType
