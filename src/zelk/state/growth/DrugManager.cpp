/*
 * Works out how many of an elixir the player may take now, from the limits in the table, the uses
 * last reported by the server and the stock in the bag. Counts and red dot both rest on
 * getCanUseData.
 */
#include "state/growth/DrugManager.h"

#include "base/Numbers.h"
#include "core/Tables.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(DrugManager)

DrugConfig* DrugManager::getCfg(ItemId itemId) const { return require<DrugConfig>().find(itemId); }

std::vector<ItemId> DrugManager::getTypeList(int stage) const {
    std::vector<ItemId> elixirs;
    for (const auto& [itemId, row] : require<DrugConfig>())
        if (row.type == stage) elixirs.push_back(ItemId(itemId.number));
    return elixirs;
}

std::optional<DrugManager::CanUse> DrugManager::getCanUseData(ItemId itemId) const {
    const DrugConfig* cfg = getCfg(itemId);
    if (!cfg) return {};
    auto found = _taken.find(itemId);
    ElixirUse taken = found == _taken.end() ? ElixirUse() : found->second;
    int today = 0;
    // The limit across all elixirs needs the day's uses of each, not just of this one.
    for (const auto& [elixir, use] : _taken) today = addClamped(today, use.dayUseNum);
    // The tightest limit wins, then the bag caps it: with 6 left ever, 2 left for the day, 5 left
    // of all and 1 held, the result is 1.
    int ever = subClamped(cfg->useMaxNum, taken.useNum), day = subClamped(cfg->dayMaxNum, taken.dayUseNum),
        ofAll = subClamped(ElixirsADay, today), held = the<BagManager>().getItemCount(itemId);
    return CanUse{.canUseNum = std::clamp(std::min({ever, day, ofAll}), 0, held),
                  .isCanUseMax = ever <= 0,
                  .isToDayCan = day > 0,
                  .isDayCan = ofAll > 0,
                  .useNum = taken.useNum,
                  .useMaxNum = cfg->useMaxNum,
                  .bagNum = held};
}

bool DrugManager::getRedState() const {
    for (const auto& [itemId, row] : require<DrugConfig>())
        if (getUseNum(ItemId(itemId.number)) > 0) return true;
    return false;
}

int DrugManager::getUseNum(ItemId itemId) const {
    auto use = getCanUseData(itemId);
    return use ? use->canUseNum : 0;
}

} // namespace zk
