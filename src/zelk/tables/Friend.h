#pragma once
#include "tables/Values.h"

namespace zk {

// A kind of flower that players give each other. The key is its number, from 1.
struct FlowerEffectConfig {
    static constexpr std::string_view table = "cfg.friend.flowereffectconfig";

    std::string name{};
    ItemId itemId = 0;
    int glamour = 0;  // charm that one brings to who gets it
    int relation = 0; // and intimacy to both, if they are friends
    ZK_FIELDS(name, itemId, glamour, relation)
};

} // namespace zk
