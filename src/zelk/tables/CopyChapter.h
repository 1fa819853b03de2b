#pragma once
#include "tables/Values.h"

namespace zk {

// Story copies that belong together. The key counts how far the player is with all of them, as a copy's id does:
// CopyDef::StateReward while their prize waits for him, StatePassed once he has it.
struct CopyChapterConfig {
    static constexpr std::string_view table = "cfg.copy.copychapterconfig";

    std::string title{};
    std::vector<int> copies{};
    std::vector<Reward> rewards{}; // for passing each of them
    ZK_FIELDS(title, copies, rewards)
};

} // namespace zk
