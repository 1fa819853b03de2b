#pragma once
#include "tables/Values.h"

namespace zk {

// A realm that the player can rise to. The key is its number, 0 for where everybody begins.
struct RealmConfig {
    static constexpr std::string_view table = "cfg.main.realmconfig";

    std::string nameImg{};        // picture of its name
    std::vector<ItemAttr> prop{}; // that it gives
    ItemCount item{};             // that rising to it takes, if anything
    std::int64_t power = 0;       // that it needs

    ZK_FIELDS(nameImg, prop, item, power)
};

// What an exchange of experience for energy takes and brings. The key is the player level.
struct EnergyConfig {
    static constexpr std::string_view table = "cfg.role.energyconfig";

    std::int64_t costExp = 0;
    std::int64_t addEnergy = 0;

    ZK_FIELDS(costExp, addEnergy)
};
inline constexpr int EnergyExchangesADay = 2;

} // namespace zk
