#include "state/people/LoveManager.h"

#include "core/Tables.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MANAGER(LoveManager)

std::vector<MarryConfig*> LoveManager::getMarryConfig() const { return rowsOf<MarryConfig>(); }

int LoveManager::getRingLevel() const {
    const MarryConfig* rings = require<MarryConfig>().find(1);
    if (!rings) return 0;
    for (const auto& [slot, worn] : the<BagManager>().getEquips())
        if (worn->getItemId() == rings->marryRingItemId) return worn->getEquipLevel();
    return 0;
}

std::vector<ItemAttr> LoveManager::getBuffAttr(int ringLevel) const {
    const auto* level = require<WeddingRingIntensifyConfig>().find(ringLevel);
    return level ? level->buffAttrList : std::vector<ItemAttr>();
}

} // namespace zk
