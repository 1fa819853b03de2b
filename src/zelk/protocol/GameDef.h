#pragma once
#include "protocol/Records.h"

// Numbers that the whole client agrees on.
namespace zk::GameDef {

// Slots of worn equipment; those up to TREASURE can be intensified and hold gems.
enum Slot : int {
    WEAPON = 1,
    HELMET,
    NECKLACE,
    CLOTHES,
    AMULET,
    HAND,
    SHOUZHUO,
    BELT,
    RING,
    SHOE,
    TREASURE,
    SHOUHU,
    MARRY_RING,
    HEARTLOCK,
    IMM_RING_1
};
inline constexpr int CURRENT_EQUIPT_MAX = 12;

// Where items lie.
enum BagType : int {
    BAGTYPE_BAG = 1,
    BAGTYPE_EQUIP,
    BAGTYPE_DEPOT,
    BAGTYPE_Fly_EQUIP,
    BAGTYPE_Fly_EQUIP_KID,
    BAGTYPE_EQUIP_KID,
    BAGTYPE_GROWTH
};

enum Career : int { ZHAN_SHI = 1, FA_SHI = 2, BOY = 1 };

// Pages of the role screen.
enum RolePage : int {
    ROLE_PAGE_ROLE = 1,
    ROLE_Realm = 2,
    ROLE_PAGE_FASON = 3,
    ROLE_PAGE_TITLE = 4,
    ROLE_PAGE_SOUL = 5,
    ROLE_PAGE_BAG = 6,
    ROLE_PAGE_SKILL,
    ROLE_PAGE_TRAN,
    ROLE_PAGE_GOVERMMENT,
    ROLE_PAGE_DAN_DRUG,
    ROLE_PAGE_EXP_CHANGE,
};
// Tabs of a viewed player.
enum CheckPage : int {
    CHECK_MOUT = 1,
    CHECK_WING,
    CHECK_WEAPONE,
    CHECK_SUPERWP,
    CHECK_PET,
    CHECK_PET_WEAPONE,
    CHECK_PET_MOUNT,
    CHECK_PET_WING
};

enum EquipKind : int { EQUIP_NORMAL = 1, EQUIP_FLY };
enum SkillKind : int {
    SKILL_CAREER_TYPE = 1,
    SKILL_ANGER_TYPE,
    SKILL_ARTIFACTS_TYPE,
    SKILL_UNACT_TYPE,
    SKILL_TITLE_TYPE
};

// The cards that give a new name.
inline constexpr ItemId NAME_CHANGE_ROLE = 537067781;
inline constexpr ItemId NAME_CHANGE_GANG = 537067782;

inline constexpr int GEM = 10; // mode of the item tips
inline constexpr std::string_view UPGRADE_GROW_UP = "upgrade_grow_up";
inline bool isMakeUiMode = false;

} // namespace zk::GameDef
