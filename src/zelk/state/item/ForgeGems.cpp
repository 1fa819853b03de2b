/*
 * Keeps track of the gems mounted in each slot and compares them with those in the bag. Server
 * answers reach setGem, which writes the slot's data back to BagManager; the other methods only
 * read. A gem's level is the low byte of its id, and its type comes from GemConfig. The red dot
 * for mounting rests on getGemHoleCfgbyItem, which joins the hole conditions, the mounted gems and
 * the best gem in the bag.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

// The gems in the holes of worn equipment.
namespace zk {
namespace {

constexpr int Red = 1; // of the types of gems
int levelOf(ItemId gem) { return int(gem & 0xFF); }
int total(const std::map<int, ItemId>& gems) {
    int levels = 0;
    for (const auto& [hole, gem] : gems) levels += levelOf(gem);
    return levels;
}

} // namespace

GemConfig* ForgeManager::getGemCfg(ItemId gemId) const { return require<GemConfig>().find(gemId); }

// An id of 0 takes the gem out, as the answer to a removal passes it. The entry is erased rather
// than set to 0, and a gem already in the hole is simply replaced.
void ForgeManager::setGem(int slot, int hole, ItemId gemId) {
    EqstreData data = the<BagManager>().getEqstreData(slot);
    if (gemId) data.gemMap[hole] = gemId;
    else data.gemMap.erase(hole);
    // The data above is a copy, so the change takes effect only when it is handed back.
    the<BagManager>().setEqstreData(slot, std::move(data));
}

ForgeManager::BagGems ForgeManager::getGemsInBag() const {
    BagGems bag;
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        const GemConfig* cfg = ObjType::isGem(item->getItemId()) ? getGemCfg(item->getItemId()) : nullptr;
        // Gems without a config have no known type, so they are neither listed nor counted in the
        // maxima.
        if (!cfg) continue;
        bag.gems.push_back(item.get());
        // A type seen for the first time starts at 0 here, so its first gem sets the maximum.
        int& most = bag.maxLevel[cfg->gemType];
        most = std::max(most, levelOf(item->getItemId()));
    }
    return bag;
}

// Needs a worn piece, since its position picks the row. Without a row the result is empty and its
// orgCfg is null.
ForgeManager::GemHoleCfg ForgeManager::getGemHoleCfgbyItem(const ItemData& worn) const {
    const GemHoleConfig* cfg = require<GemHoleConfig>().find(worn.getPos());
    if (!cfg) return {};
    GemHoleCfg holes{.gemType = cfg->gemType, .gemMap = worn.getEqstreData().gemMap, .orgCfg = cfg};
    // A hole stored with id 0 would otherwise show up as filled.
    std::erase_if(holes.gemMap, [](const auto& hole) { return !hole.second; });
    std::int64_t vip = the<RoleManager>().getProp(RoleProp::vipLevel),
                 step = BagManager::getEquipLevel(worn.getItemId());
    BagGems bag = getGemsInBag();
    auto best = bag.maxLevel.find(cfg->gemType);
    for (int hole = 1; hole <= int(cfg->openCondition.size()); ++hole) {
        const auto& [kind, limit] = cfg->openCondition[std::size_t(hole) - 1];
        // VIP holes compare the player's VIP level, the others the level of the piece. Closed
        // holes are skipped whole, so they neither get a place nor ask for a gem.
        if ((kind == GemHoleConfig::Vip ? vip : step) < limit) continue;
        // The right side is evaluated before the entry is inserted, so the first open hole gets 1.
        // If only holes 1 and 3 are open, the map is 1 to 1 and 3 to 2.
        holes.holeMap[hole] = int(holes.holeMap.size()) + 1;
        auto gem = holes.gemMap.find(hole);
        int present = gem == holes.gemMap.end() ? 0 : levelOf(gem->second);
        // An empty hole counts as level 0, so a gem of level 1 is enough for it. A mounted gem
        // needs a strictly higher one: level 4 in the bag does not replace level 4.
        holes.canMount |= best != bag.maxLevel.end() && best->second > present;
    }
    return holes;
}

bool ForgeManager::isItemDataHasGem(const ItemData& item) const {
    return std::any_of(item.getGemIdMap().begin(), item.getGemIdMap().end(),
                       [](const auto& gem) { return gem.second != 0; });
}

// The sum of levels decides, not the single best gem: two gems of level 3 beat one of level 5. On
// a tie the earlier list wins, and no lists give an empty map.
std::map<int, ItemId> ForgeManager::getBetterGemInList(const std::vector<std::map<int, ItemId>>& lists) {
    auto better = std::ranges::max_element(lists, {}, &total);
    return better == lists.end() ? std::map<int, ItemId>() : *better;
}

std::vector<ForgeManager::GemTips> ForgeManager::getTipsShowCfg(const ItemData& item, const EqstreData& slot) const {
    std::vector<GemTips> rows;
    const GemHoleConfig* holes = require<GemHoleConfig>().find(BagManager::getEquipPos(item.getItemId()));
    for (int hole = 1; holes && hole <= int(holes->openCondition.size()); ++hole) {
        const auto& [kind, limit] = holes->openCondition[std::size_t(hole) - 1];
        GemTips row{.gemImg = "image/tips_weixiangqian.png", .gemName = L("forge_hole_empty")};
        auto mounted = slot.gemMap.find(hole);
        // A mounted id without a config falls through to the branches for an empty hole. A known
        // gem is shown whether or not the hole's condition is met.
        if (const GemConfig* gem = mounted == slot.gemMap.end() ? nullptr : getGemCfg(mounted->second)) {
            row.gemImg = holes->gemType == Red ? "image/tips_hongbaoshi.png" : "image/tips_huangbaoshi.png";
            row.gemName = gem->name;
            row.hasGem = true;
            for (const ItemAttr& attr : gem->prop)
                row.propStr += (row.propStr.empty() ? "" : "  ") + L("propWord" + std::to_string(attr.key)) + " +" +
                               the<RoleManager>().getAttrValue(attr.key, attr.value);
        } else if (kind == GemHoleConfig::Vip) row.viplevel = limit;
        else if (BagManager::getEquipLevel(item.getItemId()) < limit) row.gemName = L("forge_hole_step", limit);
        rows.push_back(std::move(row));
    }
    return rows;
}

} // namespace zk
