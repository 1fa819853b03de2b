/*
 * Tells the kind of an item, monster or player from its id alone, without a table or stored state.
 * Most tests mask the id and compare the leading hex digits; equipment is told by its slot digits,
 * and players and their images by the text of a long id. The kinds overlap: a rune is also a prop,
 * and a boss also a monster, so a caller that wants the narrower kind has to ask for it first.
 */
#include "protocol/ObjType.h"

namespace zk::ObjType {
namespace {

// bits may have no digit outside mask, or nothing matches.
constexpr bool starts(ItemId id, ItemId bits, ItemId mask) { return (id & mask) == bits; }
constexpr bool isWorn(ItemId id) { return starts(id, 0x10000000, 0xF0000000); }

} // namespace

// Slots of the 0x1 ids: normal ones below 0x20, then the marriage rings, flying pieces, growth equipment and, with 0xF,
// the soldiers'.
bool isSoldierEquip(ItemId id) { return id >= 0x1F100000 && id < 0x1F700000; }
// Growth slots end before 0xA0, so the soldiers' slots, 0xF1 to 0xF6, still count as isEquip.
bool isGrowthEquip(ItemId id) { return isWorn(id) && slotOf(id) >= 0x60 && slotOf(id) < 0xA0; }
bool isFlyEquip(ItemId id) { return isWorn(id) && slotOf(id) >= 0x40 && slotOf(id) < 0x60; }
// Slot 13 is 0x10D00000. EQUIP_RING is slot 9, an ordinary one, and gives false here.
bool isRing(ItemId id) { return isWorn(id) && slotOf(id) == 13; }
bool isSuperEquip(ItemId id) { return isWorn(id) && slotOf(id) == 11; }
bool isWing(ItemId id) { return starts(id, 0x20C80000, 0xFFFF0000); }
bool isEquip(ItemId id) { return isWorn(id) && !isGrowthEquip(id); }

// 0x20000001 lies outside the 0xA family and passes isProp as well.
bool isMoney(ItemId id) { return starts(id, 0xA0000000, 0xF0000000) || id == 0x20000001; }
bool isGem(ItemId id) { return starts(id, 0x200C0000, 0xFFFF0000); }
bool isRubble(ItemId id) { return starts(id, 0x20500000, 0xFFF00000); }
bool isPiece(ItemId id) { return starts(id, 0x20600000, 0xFFF00000); }
bool isPet(ItemId id) { return starts(id, 0x20700000, 0xFFF00000); }
// Only the last digit is free: 0x21000000 to 0x2100000F.
bool isSoldier(ItemId id) { return starts(id, 0x21000000, 0xFFFFFFF0); }
bool isDanDrug(ItemId id) { return starts(id, 0x20810000, 0xFFFF0000); }
bool isGrowDan(ItemId id) { return starts(id, 0x20820000, 0xFFFF0000); }
bool isGrowQualityDan(ItemId id) { return starts(id, 0x20830000, 0xFFFF0000); }
bool isJinJieDan(ItemId id) { return starts(id, 0x20840000, 0xFFFF0000); }
bool isEtherealize(ItemId id) { return starts(id, 0x20900000, 0xFFF00000); }
// 0x20900100 passes, 0x20900101 doesn't.
bool isEtherealizeBack(ItemId id) { return isEtherealize(id) && (id & 0xFF) == 0; }
bool isTitle(ItemId id) { return starts(id, 0x20C00000, 0xFFFF0000); }
bool isFashion(ItemId id) { return starts(id, 0x20A00000, 0xFFF00000); }
bool isProp(ItemId id) { return starts(id, 0x20000000, 0xFF000000) || starts(id, 0x30000000, 0xF0000000); }

bool isMonster(std::uint32_t type) { return starts(type, 0x70000000, 0xF0000000); }
bool isBoss(std::uint32_t type) { return starts(type, 0x70110000, 0xFFFF0000); }

// Players have long numbers, whose upper half names their server; their mirror images have an "m" in front.
bool isImage(const ObjId& id) { return !id.empty() && id[0] == 'm'; }
// At least ten characters, all of them digits.
bool isRole(const ObjId& id) { return id.size() > 9 && id.find_first_not_of("0123456789") == ObjId::npos; }

} // namespace zk::ObjType
