#pragma once
#include "base/Geometry.h"
#include "protocol/Siege.h"

namespace zk {

// Somebody who takes part in a siege, as lists tell of him.
struct SiegePlayerRow {
    std::string name{}, server{}, online{}, scene{};
    Color onlineColor{}, sceneColor{};
    int zone = 0;
};
// Servers only tell of their own players.
SiegePlayerRow siegePlayerRow(const SiegeJoinRow& player, bool isCross);

} // namespace zk
