#include "state/growth/DrugManager.h"

#include "base/Numbers.h"
#include "core/Tables.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(DrugManager)

DrugConfig* DrugManager::getCfg(ItemId itemId) const { return require<DrugConfig>().find(itemId); }

int DrugManager::getUseNum(ItemId itemId) const {
    const DrugConfig* cfg = getCfg(itemId);
    if (!cfg) return 0;
    auto found = _taken.find(itemId);
    ElixirUse taken = found == _taken.end() ? ElixirUse() : found->second;
    int left = std::min(subClamped(cfg->useMaxNum, taken.useNum), subClamped(cfg->dayMaxNum, taken.dayUseNum));
    return std::clamp(left, 0, the<BagManager>().getItemCount(itemId));
}

} // namespace zk
