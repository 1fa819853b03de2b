/*
 * Reads worn and bagged pieces from BagManager and joins them with the config tables to give
 * names, attributes, totals and tiers for display. The manager holds no state of its own, so each
 * answer reflects the bag at the moment of the call. Totals go through one summing helper, and a
 * total is then turned into a tier by walking EquipTotalConfig. Three checks hooked to entering
 * the game compare times or pieces and raise notices for the wisdom book, the guardian and better
 * equipment in the bag.
 */
#include "state/item/EquipManager.h"

#include "base/Numbers.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "loaddata/Bag.h"
#include "loaddata/Role.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_IN_GAME(6, [] { the<EquipManager>().checkWisdomBookTips(); })
ZK_IN_GAME(9, [] { the<EquipManager>().checkGuardian(); })
ZK_IN_GAME(12, [] { the<EquipManager>().checkForLogin(); })

static constexpr std::int64_t Day = 86400;
static constexpr int MostRingLevel = 10000;
// With values held to 10^12 and levels to 10^4, a product is at most 10^16, far inside the range
// of std::int64_t.
static constexpr std::int64_t MostValue = 1000000000000; // whatever a server tells, products stay numbers

ItemConfig* EquipManager::getEquipCfg(ItemId itemId) const { return the<BagManager>().getCfg(itemId); }

std::string EquipManager::getEquipName(const ItemData& item) const {
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    return cfg ? cfg->name : std::string();
}

// A level of 0 or less adds no suffix. A piece without a config has an empty name, so only the
// suffix remains.
std::string EquipManager::getEquipNameWithIntenLevel(const ItemData& item) const {
    int level = item.getEqstreData().intensifyLevel;
    return getEquipName(item) + (level > 0 ? "+" + std::to_string(level) : "");
}

// Counts extra attributes with a quality of 2 or more; those of quality 1 do not make a star.
int EquipManager::getEquipStar(const ItemData& item) const {
    const auto& best = item.getExtraAttrList();
    return int(std::count_if(best.begin(), best.end(), [](const ItemAttr& attr) { return attr.quality > 1; }));
}

std::vector<ItemAttr> EquipManager::getBestAttrListById(ItemId itemId) const {
    const EquipBestConfig* cfg = require<EquipBestConfig>().find(BagManager::getEquipPos(itemId));
    if (!cfg) return {};
    // Must be a copy: the scaling below would otherwise change the shared table, and grow it again
    // with the next call.
    std::vector<ItemAttr> best = cfg->attr;
    for (ItemAttr& attr : best) attr.value *= BagManager::getEquipLevel(itemId);
    return best;
}

// Pieces other than rings get their list back unchanged. A ring's values are multiplied by its
// level, with levels below 1 counted as 1: a value of 50 gives 50 at level 0 and 150 at level 3.
std::vector<ItemAttr> EquipManager::getBaseAttrListByLevel(ItemId itemId, std::vector<ItemAttr> base, int level) const {
    if (ObjType::isRing(itemId))
        for (ItemAttr& attr : base)
            attr.value = std::clamp(attr.value, -MostValue, MostValue) * std::clamp(level, 1, MostRingLevel);
    return base;
}

EquipSuitConfig* EquipManager::getEquipSuitCfg(int step) const { return require<EquipSuitConfig>().find(step); }

// Slots above TREASURE are left out, the same limit that ForgeManager::getNormalEquipList keeps.
template <class Level> static int sumOfWorn(Level levelOf) {
    int sum = 0;
    for (const auto& [slot, item] : the<BagManager>().getEquips())
        if (slot <= GameDef::TREASURE) sum += levelOf(*item);
    return sum;
}

int EquipManager::getTotalIntenLevel() const {
    return sumOfWorn([](const ItemData& item) { return item.getEqstreData().intensifyLevel; });
}
int EquipManager::getTotalStarLevel() const {
    return sumOfWorn([this](const ItemData& item) { return getEquipStar(item); });
}
int EquipManager::getTotalGemLevel() const {
    return sumOfWorn([](const ItemData& item) {
        int levels = 0;
        // The lowest byte of a gem's id is its level, so an id ending in 0x05 adds 5 and an empty
        // hole stored as 0 adds nothing.
        for (const auto& [hole, gem] : item.getEqstreData().gemMap) levels += int(gem & 0xFF);
        return levels;
    });
}

// Counts down over the rows of the kind in table order; rows of other kinds leave the count alone
// because the comparison stops before the decrement. Tier 2 becomes 1 at the first matching row
// and 0 at the second, which is returned. Tier 0 drops to -1 at once and so never matches.
EquipTotalConfig* EquipManager::getIntensifySuitCfg(int tier, Total kind) const {
    for (auto& [key, row] : require<EquipTotalConfig>())
        if (row.kind == kind && --tier == 0) return &row;
    return nullptr;
}

// Stops at the first tier that asks for more, so the rows of one kind must stand in rising order
// of their totals. With tiers at 10, 20 and 30, a total of 25 gives 2.
int EquipManager::getTierByTotal(int total, Total kind) const {
    int tier = 0;
    while (const EquipTotalConfig* next = getIntensifySuitCfg(tier + 1, kind)) {
        if (next->total > total) break;
        ++tier;
    }
    return tier;
}

std::vector<int> EquipManager::getGainEquipMethod(int slot) const {
    const EquipSourceConfig* row = require<EquipSourceConfig>().find(slot);
    return row ? row->source : std::vector<int>();
}

std::string EquipManager::getPassiveEffectTips(int effectId) const {
    const PassiveEffectConfig* row = require<PassiveEffectConfig>().find(effectId);
    return row ? row->tips : std::string();
}

const WisdomBookConfig& EquipManager::getWisdombookconfig() const { return requireRecord<WisdomBookConfig>(); }

EquipManager::Guardian EquipManager::getShouhuCfgByIndex(int type) const {
    for (auto& [itemId, row] : require<ShouhuConfig>())
        if (row.type == type) return {ItemId(itemId.number), &row};
    return {};
}

ShouhuConfig* EquipManager::getShouhuCfgByItemId(ItemId itemId) const { return require<ShouhuConfig>().find(itemId); }

EquipManager::Held EquipManager::checkHasEquip(ItemId itemId) const {
    auto& bag = the<BagManager>();
    Held held;
    for (const auto& [slot, item] : bag.getEquips())
        if (item->getItemId() == itemId) held.worn = item.get();
    held.inBag = bag.getBagDataByPos(bag.getItemPosByItemId(itemId));
    return held;
}

void EquipManager::checkWisdomBookTips() {
    std::int64_t end = the<RoleManager>().getProp(RoleProp::wisdomBookLastTime),
                 now = the<SchedulerCaller>().getServerTime();
    // An end of 0 or less means there is no time to tell of. Otherwise the notice opens only
    // within a day of the end, on either side: 100 seconds before it shows type 1 with 100 left,
    // 100 seconds after it type 2 with 0 left.
    if (end <= 0 || now - end >= Day || end - now >= Day) return;
    openScreen(
        WisdomRightTipsData{.showType = end > now ? 1 : 2, .leftTime = int(std::max<std::int64_t>(0, end - now))});
}

void EquipManager::checkGuardian() {
    ItemData* guardian = the<BagManager>().getEquipByPos(GameDef::SHOUHU);
    if (!guardian) return;
    std::int64_t left = subClamped(guardian->getVanishTime(), the<SchedulerCaller>().getServerTime());
    // Only the far side is bounded: a guardian whose time has run out still gets the notice, with
    // alert off, however long ago that was.
    if (left >= Day) return;
    // Other notices come over it at this time; it stays until they have gone.
    openScreen(ShouhuStateTipsData{.itemData = guardian, .alert = left > 0, .retain = true});
}

// Each better piece is pushed separately, so two pieces in the bag that both beat the worn one
// give two tips.
void EquipManager::checkForLogin() {
    for (ItemData* item : the<BagManager>().getEquipsInBag())
        if (auto better = the<BagManager>().isGoodThings(*item); better.state == BagManager::EquipState::Better)
            the<ElevateTipsManager>().pushBetterEequipt(*item, better.gain);
}

} // namespace zk
