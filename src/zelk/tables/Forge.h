#pragma once
#include "tables/Values.h"

// What can be made of the slots and pieces of equipment.
namespace zk {

// The way from a level of intensifying to the next. The key is the level, from 0; the last one has no row.
struct IntensifyConfig {
    static constexpr std::string_view table = "cfg.equip.equipintensifyconfig";

    int fullExp = 0;       // experience that the slot needs
    int addExp = 0;        // that one try brings
    std::int64_t tael = 0; // for one try

    ZK_FIELDS(fullExp, addExp, tael)
};

// What each level of intensifying gives. The key is the slot.
struct IntensifyAttrConfig {
    static constexpr std::string_view table = "cfg.equip.intensifyattrconfig";

    std::vector<ItemAttr> attr{};

    ZK_FIELDS(attr)
};

// The holes of a slot. The key is the slot.
struct GemHoleConfig {
    static constexpr std::string_view table = "cfg.equip.gemholeconfig";

    enum Kind : int { Step = 1, Vip = 2 };
    struct Condition {
        int kind = Step;
        int limit = 0; // step of the worn piece, or VIP level of the player
        ZK_FIELDS(kind, limit)
    };
    int gemType = 0;                        // that they take: 1 red, any other value blue
    std::vector<Condition> openCondition{}; // by hole

    ZK_FIELDS(gemType, openCondition)
};

// A slot that can be forged for a suit. The key is the slot.
struct SuitSlotConfig {
    static constexpr std::string_view table = "cfg.equip.suitslotconfig";

    int sort = 0;  // place in the list
    int group = 0; // the slots of a group make a suit together

    ZK_FIELDS(sort, group)
};

// The suits of a step. The key is the step of the worn piece.
struct EquipSuitConfig {
    static constexpr std::string_view table = "cfg.equip.equipsuitconfig";

    std::vector<std::string> suitTxt{};         // names by group
    std::vector<std::vector<ItemAttr>> xProp{}; // what the first type gives, by group
    std::vector<std::vector<ItemAttr>> sProp{}; // and the second
    using ByType = std::map<int, std::vector<ItemCount>>;
    std::map<int, std::map<int, ByType>> cost{}; // up to three materials by slot, career and type

    ZK_FIELDS(suitTxt, xProp, sProp, cost)
};

// A piece that can become one of the next step. The key is its item id.
struct EquipAdvanceConfig {
    static constexpr std::string_view table = "cfg.equip.equipadvanceconfig";

    ItemId tarEquip = 0;
    int bagCount = 0; // pieces of its own kind that are spent

    ZK_FIELDS(tarEquip, bagCount)
};

// The best attributes that a piece can have. The key is the slot.
struct EquipBestConfig {
    static constexpr std::string_view table = "cfg.equip.equipbestconfig";

    std::vector<ItemAttr> attr{}; // for each step; a quality above 1 is worth a star

    ZK_FIELDS(attr)
};

// Refining. The table is this one record, with an entry each for attack, defence and life.
struct EquipAttrOtherConfig {
    static constexpr std::string_view table = "cfg.equip.equipattrotherconfig";

    std::vector<ItemId> burnishId{};         // materials
    std::vector<std::int64_t> burnishAttr{}; // gained with each level

    ZK_FIELDS(burnishId, burnishAttr)
};

// An attribute that washing can bring. Pieces carry its key.
struct WashKeyConfig {
    static constexpr std::string_view table = "cfg.equip.immrefinekeyconfig";

    int key = 0; // property key
    std::int64_t value = 0;
    int star = 0;       // 12 and more are rare
    std::string show{}; // in place of name and value

    ZK_FIELDS(key, value, star, show)
};

// Taels that raise a piece to an equipment level. The key is the level, from 1.
struct EquipLevelCostConfig {
    static constexpr std::string_view table = "cfg.equip.equiplevelcostconfig";

    std::int64_t costTael = 0;

    ZK_FIELDS(costTael)
};

// What each equipment level gives. The key is the slot.
struct EquipLevelAttrConfig {
    static constexpr std::string_view table = "cfg.equip.equiplevelattrconfig";

    std::vector<ItemAttr> attr{};

    ZK_FIELDS(attr)
};

} // namespace zk
