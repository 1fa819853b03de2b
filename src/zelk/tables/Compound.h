#pragma once
#include "tables/Values.h"

// Making items out of others.
namespace zk {

// What is made of what. The key is the formula's id.
struct FormulaConfig {
    static constexpr std::string_view table = "cfg.compound.formulaconfig";

    int type = 0; // category
    std::string name{};
    std::vector<ItemCount> costItem{}; // for one
    std::int64_t costTael = 0;
    ItemCount result{};

    ZK_FIELDS(type, name, costItem, costTael, result)
};

// A category of formulas. The first digit of its key is the page that it stands on.
struct FormulaTypeConfig {
    static constexpr std::string_view table = "cfg.compound.formulatypeconfig";

    std::string name{};

    ZK_FIELDS(name)
};

// A tab of recipes for equipment.
struct EquipMenuConfig {
    static constexpr std::string_view table = "cfg.compound.equipmenuconfig";

    std::string name{};
    int panelType = 1;                   // 1: up to five pieces, the more the better; 2: three of them
    std::vector<std::string> menuName{}; // its categories
    std::vector<int> menuStar{};         // and the stars of what each of them makes
    std::vector<int> position{};         // slots
    int careerType = 0;

    ZK_FIELDS(name, panelType, menuName, menuStar, position, careerType)
};

// A piece of equipment that is made out of others.
struct EquipCompoundConfig {
    static constexpr std::string_view table = "cfg.compound.equipcompoundconfig";

    struct Piece {
        ItemId itemId = 0;
        int star = 0;
        ZK_FIELDS(itemId, star)
    };

    Piece targetEquip{};
    Piece sourceEquip{};                // each of those that go into it
    std::vector<ItemCount> costItems{}; // used up beside them
    std::vector<int> succRate{};        // in percent, by how many pieces go into it

    ZK_FIELDS(targetEquip, sourceEquip, costItems, succRate)
};

} // namespace zk
