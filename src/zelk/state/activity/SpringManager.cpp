#include "state/activity/SpringManager.h"

#include "core/Tables.h"

namespace zk {

const SpringExtraConfig* SpringManager::getSpringExtraCfg() const { return require<SpringExtraConfig>().find(1); }

std::string SpringManager::getSpringNpcName(int npcId) const {
    const SpringNpcConfig* npc = require<SpringNpcConfig>().find(npcId);
    return npc ? npc->name : "";
}

} // namespace zk
