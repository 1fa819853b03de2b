#pragma once
#include "core/Processable.h"
#include "tables/Monster.h"
#include "tables/World.h"

namespace zk {

// What the tables tell about scenes and what stands in them.
class WorldCfgManager : public Disposable {
public:
    WorldConfig* getWorldCfg(int sceneId) const;
    GlobalWorldConfig* getGlobalWorldCfg(int sceneId) const;
    MapConfig* getMapCfg(int mapCfg) const;
    ObjConfig* getObjCfg(std::uint32_t objType) const; // of a monster also the figure that its row names
};

} // namespace zk
