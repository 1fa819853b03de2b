#include "state/growth/SoulManager.h"

#include "core/Tables.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"

namespace zk {

SoulManager::Rise SoulManager::getCanUpdateSoulLevel(std::int64_t exp) const {
    const auto& role = the<RoleManager>();
    int start = int(role.getProp(RoleProp::soulLevel)), level = start;
    exp += role.getProp(RoleProp::soulExp);
    while (const SoulLevelConfig* next = require<SoulLevelConfig>().find(level)) {
        if (next->expMax <= 0 || exp < next->expMax) break;
        exp -= next->expMax;
        ++level;
    }
    return {level > start, level};
}

} // namespace zk
