/*
 * Works out levels, refining limits, enchanting and washing from the config tables and the pieces
 * that BagManager holds, without changing either. Flying pieces come from two bags, the player's
 * own and the child's; enchanting takes both into account, while the stars of washing count only
 * the player's. Suit levels are found by scanning a table in order and keeping the last row that
 * is reached.
 */
#include "core/Tables.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"

#include <algorithm>

// Equipment levels, refining, and what is made of flying equipment.
namespace zk {

// ---- equipment levels and refining

int ForgeManager::getEquipLevelMax() const { return int(require<EquipLevelCostConfig>().size()); }
std::int64_t ForgeManager::getEquipLevelCost(int level) const {
    return rowOrNone<EquipLevelCostConfig>(level).costTael;
}

// Gives the whole gain of a level, not the step from the one before: a table value of 5 is 15 at
// level 3. Level 0 and below give an empty list.
std::vector<ItemAttr> ForgeManager::getEquipLevelAttrList(ItemId itemId, int level) const {
    std::vector<ItemAttr> attrs;
    if (level > 0)
        for (const ItemAttr& each : rowOrNone<EquipLevelAttrConfig>(BagManager::getEquipPos(itemId)).attr)
            attrs.push_back({.key = each.key, .value = each.value * level});
    return attrs;
}

// The quality of the piece picks the row and its equipment level the entry, counted from 1. With
// maxLevel {5, 10}, a piece of level 2 can reach 10, while level 3 is past the end and gives 0.
// Levels below 1 use the first entry.
int ForgeManager::getEquipRefineMax(const ItemData& piece) const {
    const ItemConfig* cfg = the<BagManager>().getEquipCfg(piece.getItemId());
    const std::vector<int>& levels = rowOrNone<EquipRefineConfig>(cfg ? cfg->quality : 0).maxLevel;
    std::size_t step = std::size_t(std::max(1, BagManager::getEquipLevel(piece.getItemId())));
    return step <= levels.size() ? levels[step - 1] : 0;
}

ItemData* ForgeManager::getCnaRefineItemData() const {
    for (ItemData* piece : getNormalEquipList(the<BagManager>().getEquips()))
        for (int index = 1; index <= 3; ++index) {
            // An attribute that was never refined has no entry and counts as 0. A piece whose
            // limit is 0 is passed over, as 0 is not below 0.
            auto level = piece->getBurnishMap().find(index);
            if ((level == piece->getBurnishMap().end() ? 0 : level->second) < getEquipRefineMax(*piece)) return piece;
        }
    return nullptr;
}

// ---- flying equipment

std::vector<ItemData*> ForgeManager::getFlyEquipList() const {
    std::vector<ItemData*> pieces;
    for (int bagType : {GameDef::BAGTYPE_Fly_EQUIP, GameDef::BAGTYPE_Fly_EQUIP_KID})
        for (const auto& [slot, piece] : the<BagManager>().items(bagType)) pieces.push_back(piece.get());
    return pieces;
}

EnchantConfig* ForgeManager::getEnchantCfg(ItemId itemId) const { return require<EnchantConfig>().find(itemId); }

std::vector<ItemData*> ForgeManager::getEnchantEquipList() const {
    std::vector<ItemData*> pieces = getFlyEquipList();
    std::erase_if(pieces, [this](const ItemData* piece) { return !getEnchantCfg(piece->getItemId()); });
    return pieces;
}

std::vector<ItemData*> ForgeManager::getNotSpecailAttrEquipList(ItemId itemId) const {
    std::vector<ItemData*> pieces;
    for (const auto& [pos, piece] : the<BagManager>().getBagItems())
        if (piece->getItemId() == itemId && piece->getSpecialAttrList().empty()) pieces.push_back(piece.get());
    return pieces;
}

// Null is allowed and gives 0, which getEnchantSuitData relies on for slots where nothing is worn.
// A piece without special attributes is not enchanted yet and gives 0 too, even if the table has a
// row for it.
int ForgeManager::getEquipDataEnchatLevel(const ItemData* piece) const {
    const EnchantConfig* cfg =
        piece && !piece->getSpecialAttrList().empty() ? getEnchantCfg(piece->getItemId()) : nullptr;
    return cfg ? cfg->level : 0;
}

std::optional<ForgeManager::EnchantSuit> ForgeManager::getEnchantSuitData(int pos) const {
    std::set<int> slots;
    // The enchant table itself tells which slots form the suit; the set drops repeats, as many
    // items share a slot.
    for (const auto& [itemId, cfg] : require<EnchantConfig>()) slots.insert(ObjType::slotOf(ItemId(itemId.number)));
    if (!slots.contains(pos)) return std::nullopt;
    EnchantSuit suit{.suitPostList{slots.begin(), slots.end()}};
    // Starts above the levels in use, so that the minimum below is set by the slots.
    int reached = 1000;
    for (int slot : slots) {
        // The lookup takes an item id, so one is built with the slot from bit 20 up and bit 28
        // set: slot 3 gives 0x10300000.
        auto [own, kid] = the<BagManager>().getTheSameFlyRing(ItemId(slot) << 20 | 0x10000000);
        // In each slot the better of the two pieces counts, and the weakest slot decides: best
        // levels of 7, 6 and 6 reach 6.
        reached = std::min(reached, std::max(getEquipDataEnchatLevel(own), getEquipDataEnchatLevel(kid)));
    }
    for (const auto& [level, cfg] : require<EnchantSuitConfig>()) {
        if (level.number <= reached) suit.suitLevel = int(level.number);
        // Overwritten on each pass, so the last row decides; the table must run from low to high.
        // With rows 5, 6 and 7 and 6 reached, suitLevel ends as 6 and isMax as false.
        suit.isMax = level.number <= reached;
    }
    return suit;
}

int ForgeManager::getWashOwnStar() const {
    int stars = 0;
    for (const auto& [slot, piece] : the<BagManager>().items(GameDef::BAGTYPE_Fly_EQUIP))
        for (const ItemAttr& attr : getWashAttrList(piece->getLevelAttrList())) stars += attr.quality;
    return stars;
}

// Keeps the last row that is met, so stars must rise with the level. If levels 1 to 3 ask for 10,
// 20 and 30 stars, 25 stars give 2.
int ForgeManager::getWashSuitLevel(int star) const {
    int reached = 0;
    for (const auto& [level, cfg] : require<WashSuitConfig>())
        if (star >= cfg.star) reached = int(level.number);
    return reached;
}

} // namespace zk
