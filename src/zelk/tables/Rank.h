#pragma once
#include "protocol/Rank.h"
#include "tables/Values.h"

namespace zk {

// A ranking. The key is its RankType.
struct RankTypeConfig {
    struct Column {
        std::string title{};
        float cx = 0; // middle of its head
        ZK_FIELDS(title, cx)
    };
    static constexpr std::string_view table = "cfg.rank.ranktypeconfig";

    std::string name{}; // on its tab
    std::string group{};
    int funcId = 0; // that opens it
    std::vector<Column> property{};
    std::vector<Reward> award{}; // for its first places
    int cycle = 1;               // 1 given each day, else each week

    ZK_FIELDS(name, group, funcId, property, award, cycle)
};

} // namespace zk
