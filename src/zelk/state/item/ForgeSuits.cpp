/*
 * Works out which suit a worn slot belongs to, what the suit gives and costs, and why a piece can
 * or can't be forged. The forged type lives in the bag's slot data: the forging answer writes it
 * there, and the queries read it back. An item's equip level picks the row of EquipSuitConfig, and
 * the suit index, which is the slot's group, picks the entry in that row. canSuit rests on
 * checkEquipCanSuitByType, which takes its cost from getSuitCost.
 */
#include "core/Tables.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

// Worn slots that are forged for a suit: those of a group make one together, the second type after the first.
namespace zk {
namespace {

constexpr int LowestStep = 5, LowestQuality = 5;
int stepOf(const ItemData& item) { return BagManager::getEquipLevel(item.getItemId()); }
// The index counts from 1: index 1 gives list[0], while 0 or size + 1 gives nullptr. The pointer
// leads into the list and lives no longer than it does.
template <class List> const typename List::value_type* at(const List& list, int index) {
    return index >= 1 && index <= int(list.size()) ? &list[std::size_t(index) - 1] : nullptr;
}

} // namespace

void ForgeManager::onGCEquipSuiltRsp(const GCEquipSuiltRsp& forged) {
    // The slot's data is copied, changed and written back whole, so that its other fields keep
    // their values.
    EqstreData data = the<BagManager>().getEqstreData(forged.pos);
    data.suitType = forged.type;
    the<BagManager>().setEqstreData(forged.pos, std::move(data));
}

const std::vector<std::string>& ForgeManager::getSuitfontNameList() {
    static const std::vector<std::string> names{"地煞", "天罡"};
    return names;
}

std::map<int, std::vector<int>> ForgeManager::getSuitGroups() {
    std::map<int, std::vector<int>> groups;
    // The row is used unchecked, because the slots sorted here were taken from the same table.
    auto sortOf = [](int slot) { return require<SuitSlotConfig>().find(slot)->sort; };
    for (const auto& [slot, cfg] : require<SuitSlotConfig>()) groups[cfg.group].push_back(int(slot.number));
    // Order follows the sort column, not the slot number: slots 3 and 7 with sort 2 and 1 become
    // 7, 3.
    for (auto& [group, slots] : groups) std::ranges::sort(slots, {}, sortOf);
    return groups;
}

ForgeManager::SuitStep ForgeManager::getSuitStepDataByPos(int slot, int step) const {
    const SuitSlotConfig* own = require<SuitSlotConfig>().find(slot);
    if (!own || !require<EquipSuitConfig>().find(step)) return {};
    auto& bag = the<BagManager>();
    SuitStep suit{.suitIndex = own->group, .suitType = bag.getEqstreData(slot).suitType};
    suit.posList = getSuitGroups()[own->group];
    for (int each : suit.posList) {
        const ItemData* worn = bag.getEquipByPos(each);
        int type = bag.getEqstreData(each).suitType;
        // An empty slot, an unforged one or an equip level without a suit row doesn't count
        // towards the suit.
        if (!worn || type <= 0 || !require<EquipSuitConfig>().find(stepOf(*worn))) continue;
        suit.actPosStepMap[each] = {type, stepOf(*worn)};
        // The weakest piece decides: steps 7, 5 and 6 give 7, then 5, then 5. Zero means that none
        // has counted yet.
        suit.suitStep = suit.suitStep ? std::min(suit.suitStep, stepOf(*worn)) : stepOf(*worn);
    }
    if (!suit.suitStep) suit.suitStep = step;
    return suit;
}

std::string ForgeManager::getSuitName(int suitStep, int suitIndex) {
    const EquipSuitConfig* cfg = require<EquipSuitConfig>().find(suitStep);
    const std::string* name = cfg ? at(cfg->suitTxt, suitIndex) : nullptr;
    return name ? *name : std::string();
}

std::vector<ItemAttr> ForgeManager::getSuitAttrs(int suitStep, int suitIndex, int type) {
    const EquipSuitConfig* cfg = require<EquipSuitConfig>().find(suitStep);
    const auto* attrs = cfg ? at(type == Earth ? cfg->xProp : cfg->sProp, suitIndex) : nullptr;
    return attrs ? *attrs : std::vector<ItemAttr>();
}

// Looks up slot, then career, then type. A gap at any level gives an empty list, which
// checkEquipCanSuitByType reports as LowStep.
std::vector<ItemCount> ForgeManager::getSuitCost(const ItemData& worn, int type) const {
    const EquipSuitConfig* cfg = require<EquipSuitConfig>().find(stepOf(worn));
    if (!cfg) return {};
    auto bySlot = cfg->cost.find(worn.getPos());
    if (bySlot == cfg->cost.end()) return {};
    auto byCareer = bySlot->second.find(int(the<RoleManager>().getProp(RoleProp::career)));
    if (byCareer == bySlot->second.end()) return {};
    auto byType = byCareer->second.find(type);
    return byType == byCareer->second.end() ? std::vector<ItemCount>() : byType->second;
}

// The first condition that fails is the one reported, so the order decides which reason the player
// gets; 0 means that nothing stands in the way.
int ForgeManager::checkEquipCanSuitByType(const ItemData& worn, int type) const {
    int forged = worn.getEqstreData().suitType;
    std::vector<ItemCount> cost = getSuitCost(worn, type);
    if (!require<SuitSlotConfig>().find(worn.getPos())) return WrongSlot;
    if (forged >= type) return Forged;
    if (stepOf(worn) < LowestStep || cost.empty()) return LowStep;
    if (BagManager::getEquipQuality(worn.getItemId()) < LowestQuality) return LowQuality;
    // The type is also the number of stars needed: type 2 asks for 2.
    if (the<EquipManager>().getEquipStar(worn) < type) return FewStars;
    if (type == Heaven && forged != Earth) return NeedsEarth;
    bool enough = std::ranges::all_of(
        cost, [](const ItemCount& each) { return the<BagManager>().getItemCount(each.itemId) >= each.count; });
    return enough ? 0 : int(FewMaterials);
}

bool ForgeManager::canSuit(const ItemData& worn) const {
    // At most one of the two can be 0, as Earth needs a slot not yet forged to it and Heaven needs
    // one that is.
    return checkEquipCanSuitByType(worn, Earth) == 0 || checkEquipCanSuitByType(worn, Heaven) == 0;
}

} // namespace zk
