#pragma once
#include "tables/Values.h"

namespace zk {

// A game server. The key is its number.
struct ServerConfig {
    static constexpr std::string_view table = "cfg.login.serverconfig";

    std::string name{};
    int type = 0;          // 0 new, 1 full, 2 closed for repair, 3 and more not open yet
    std::string tip_str{}; // what is said about the repair
    std::string host{};
    int port = 0;
    bool recommended = false;

    ZK_FIELDS(name, type, tip_str, host, port, recommended)
};

} // namespace zk
