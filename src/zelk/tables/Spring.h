#pragma once
#include "tables/Values.h"

namespace zk {

// What holds for the hot spring. The first row is read.
struct SpringExtraConfig {
    static constexpr std::string_view table = "cfg.spring.springextraconfig";

    std::vector<Prize> prize{}; // for a right guess
    ZK_FIELDS(prize)
};

// A swimmer of its contest.
struct SpringNpcConfig {
    static constexpr std::string_view table = "cfg.spring.springnpcconfig";

    std::string name{};
    std::string icon{};
    ZK_FIELDS(name, icon)
};

} // namespace zk
