#pragma once
#include "protocol/Records.h"

namespace zk {

// An elixir. The key is its item id.
struct DrugConfig {
    static constexpr std::string_view table = "cfg.role.drugconfig";

    int type = 1;                 // its stage
    std::vector<ItemAttr> attr{}; // that each gives for good
    int useMaxNum = 0;            // as many in all
    int dayMaxNum = 0;            // and so many of them in a day
    ZK_FIELDS(type, attr, useMaxNum, dayMaxNum)
};

inline constexpr int ElixirsADay = 30; // of all kinds together

} // namespace zk
