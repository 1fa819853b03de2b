#pragma once
#include "base/Fields.h"

#include <string_view>

namespace zk {

// The chests that lie about in the city. One row, 1.
struct CityCollectConfig {
    static constexpr std::string_view table = "cfg.copy.citycollectconfig";

    int collectCount = 0; // that a player can collect in a day
    ZK_FIELDS(collectCount)
};

} // namespace zk
