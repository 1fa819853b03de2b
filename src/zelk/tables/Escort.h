#pragma once
#include "tables/Values.h"

namespace zk {

// A rank of those who are escorted, from 1 for the least.
struct EscortInfoConfig {
    static constexpr std::string_view table = "cfg.copy.escortinfoconfig";

    std::string image{};  // portrait
    std::string namebg{}; // plate with her name
    std::string quality{};
    std::string qualityColor{}; // of that word, as "#c440ff"

    ZK_FIELDS(image, namebg, quality, qualityColor)
};

} // namespace zk
