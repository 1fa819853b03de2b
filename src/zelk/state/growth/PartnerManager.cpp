/*
 * Looks up how an item is shown, and picks its picture by step.
 */
#include "state/growth/PartnerManager.h"

#include "core/Tables.h"

#include <algorithm>

namespace zk {

ItemShowConfig* PartnerManager::getItemShowSpine(ItemId itemId) const { return require<ItemShowConfig>().find(itemId); }

std::string PartnerManager::getItemShow(ItemId itemId, int step) const {
    const ItemShowConfig* row = getItemShowSpine(itemId);
    if (!row || row->movieList.empty()) return {};
    // With three pictures, step 0 gives the first and step 5 the third.
    return row->movieList[std::size_t(std::clamp(step, 1, int(row->movieList.size()))) - 1];
}

} // namespace zk
