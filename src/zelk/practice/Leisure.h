#pragma once
#include "practice/World.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {

// What a while at a fire or a table brings. Who has just reached the place doesn't rise level upon level by it.
inline std::int64_t practiceLeisureExp(PracticePlayer& player, std::int64_t exp) {
    return std::min(exp, player.prop(RoleProp::expMax) / 50);
}

} // namespace zk
