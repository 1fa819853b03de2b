#pragma once
#include "protocol/ObjType.h"
#include "tables/Copy.h"
#include "tables/World.h"

namespace zk {

// Whose death clears a copy: as its row tells, else the boss of its scene. 0 for nobody.
inline std::uint32_t targetOf(const CopyConfig* copy, const WorldConfig* scene) {
    if (copy && copy->condition) return copy->condition;
    if (scene && !scene->monsterpos.empty())
        for (const auto& [monsterId, places] : scene->monsterpos.front())
            if (ObjType::isBoss(monsterId)) return monsterId;
    return 0;
}

} // namespace zk
