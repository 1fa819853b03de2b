#pragma once
#include "protocol/Records.h"

#include <string_view>

namespace zk {

// Somebody in the world whom the hero walks up to when he is tapped, and what happens when he stands there, unless he
// comes for a task:
//
//     const NpcVisit merchant("5062_merchant", [](const ObjId&) { the<ModuleManager>().open("PeakBattleShop"); });
struct NpcVisit {
    using Arrived = void (*)(const ObjId& id);
    NpcVisit(std::string_view idPrefix, Arrived arrived); // of all whose id begins so
};

} // namespace zk
