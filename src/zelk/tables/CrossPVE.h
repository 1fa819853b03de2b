#pragma once
#include "tables/Values.h"

namespace zk {

// A post of the cross-server challenge, and the boss that holds it. The key is the position, from 0.
struct CrossPVEConfig {
    static constexpr std::string_view table = "cfg.copy.crosspveconfig";

    std::uint32_t monsterId = 0;
    std::string titleImg{};       // picture of the post's title
    std::vector<Reward> reward{}; // for beating the boss

    ZK_FIELDS(monsterId, titleImg, reward)
};

} // namespace zk
