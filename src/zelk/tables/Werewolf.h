#pragma once
#include "tables/Values.h"

// The werewolf copy.
namespace zk {

// An identity that a player draws in it. The key is its hero type.
struct CopyTeamOtherConfig {
    static constexpr std::string_view table = "cfg.copy.copyteamotherconfig";

    std::string name{};
    std::string copyTxt{};    // what its skill does
    std::string skillImage{}; // file under icon/skill/
    std::string idImage{};    // the front of its card
    int skillRelieve = 0;     // anger that the skill takes
    ZK_FIELDS(name, copyTxt, skillImage, idImage, skillRelieve)
};

// What the card of a difficulty says. The key is its copy.
struct CopyTeamTowerConfig {
    static constexpr std::string_view table = "cfg.copy.copyteamtowerconfig";

    std::string copyTxt{}; // rich text
    ZK_FIELDS(copyTxt)
};

} // namespace zk
