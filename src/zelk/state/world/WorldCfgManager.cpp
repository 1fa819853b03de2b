/*
 * Looks up rows of the scene, map and object tables by id. An object type without a row of its own
 * takes the one that its monster row's resid names; with neither row the result is null.
 */
#include "state/world/WorldCfgManager.h"

#include "core/Tables.h"

namespace zk {

WorldConfig* WorldCfgManager::getWorldCfg(int sceneId) const { return require<WorldConfig>().find(sceneId); }
GlobalWorldConfig* WorldCfgManager::getGlobalWorldCfg(int sceneId) const {
    return require<GlobalWorldConfig>().find(sceneId);
}
MapConfig* WorldCfgManager::getMapCfg(int mapCfg) const { return require<MapConfig>().find(mapCfg); }

ObjConfig* WorldCfgManager::getObjCfg(std::uint32_t objType) const {
    if (ObjConfig* own = require<ObjConfig>().find(objType)) return own;
    const MonsterConfig* monster = require<MonsterConfig>().find(objType);
    return monster ? require<ObjConfig>().find(monster->resid) : nullptr;
}

} // namespace zk
