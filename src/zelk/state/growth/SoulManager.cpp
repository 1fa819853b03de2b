/*
 * Writes the soul level and experience from the server into the player's record, and works out
 * from the level table what a level gives and how far experience would carry it. No copy is kept
 * here: each answer reads the role's properties again.
 */
#include "state/growth/SoulManager.h"

#include "base/Numbers.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"

namespace zk {

ZK_MANAGER(SoulManager)
ZK_SPENDS(CGSoulLevelUpReq, GCPlayerDataUpdata)

void SoulManager::onGCOpenSoulPageRsp(const GCOpenSoulPageRsp& soul) {
    PlayerRecord* human = the<RoleManager>().getHumanData();
    // Without a player record there is nowhere to put the values, and the message is dropped.
    if (!human) return;
    human->setProp(RoleProp::soulLevel, soul.soulLevel);
    human->setProp(RoleProp::soulExp, soul.soulExp);
}

SoulManager::SoulData SoulManager::buildData(int soulLevel, std::int64_t soulExp) const {
    // Levels count from 0, so a table of 101 rows has 100 as its highest level. An empty table
    // gives 0, not -1.
    auto levels = require<SoulLevelConfig>().size();
    const auto &now = rowOrNone<SoulLevelConfig>(soulLevel),
               &next = rowOrNone<SoulLevelConfig>(addClamped(soulLevel, 1));
    return {.level = soulLevel,
            .maxLevel = std::max(0, int(levels) - 1),
            .hp = now.hp,
            .nextHp = next.hp,
            .absort = now.absort,
            .nextAbsort = next.absort,
            .exp = soulExp,
            .expCfg = now.expMax};
}

SoulManager::SoulData SoulManager::getMainData() const {
    const auto& role = the<RoleManager>();
    return buildData(clampTo<int>(role.getProp(RoleProp::soulLevel)), role.getProp(RoleProp::soulExp));
}

SoulManager::Rise SoulManager::getCanUpdateSoulLevel(std::int64_t exp) const {
    const auto& role = the<RoleManager>();
    int start = clampTo<int>(role.getProp(RoleProp::soulLevel)), level = start;
    exp = addClamped(exp, role.getProp(RoleProp::soulExp));
    // Climbs level by level, paying each row's expMax from what is left. With 350 in all at level
    // 3, and rows 3 and 4 asking 100 and 200, 250 and then 50 remain and level 5 is reached. A
    // missing row ends the climb, and so does one that asks 0 or less, which would otherwise be
    // passed for free.
    while (const SoulLevelConfig* next = require<SoulLevelConfig>().find(level)) {
        if (next->expMax <= 0 || exp < next->expMax) break;
        exp -= next->expMax;
        ++level;
    }
    return {level > start, level};
}

std::int64_t SoulManager::getOrgHp() const { return the<RoleManager>().getProp(RoleProp::hp); }
std::int64_t SoulManager::getOrgMp() const { return the<RoleManager>().getProp(RoleProp::mp); }

} // namespace zk
