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

} // namespace zk
