/*
 * Decides which bag items may be smelted, in what order they are offered, which are picked by
 * themselves, and what a selection yields. The functions keep no state: they read the item tables,
 * the bag and the player's managers anew at each call.
 */
#include "module/modules/ForgeModule/smeltPanel/Smelting.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>
#include <tuple>

namespace zk::Smelting {
namespace {

constexpr ItemId VipItem = 0x20020002; // smelted only from VIP level 2
constexpr int VipItemLevel = 2, PreciousEquip = 5, PreciousItem = 4;

const ItemConfig* cfgOf(const ItemData& item) { return the<BagManager>().getCfg(item.getItemId()); }

// Super equipment and soldier equipment have tables of their own, the latter by equip level. Null
// if the level has no row.
const SmeltRefund* refundOf(const ItemData& item) {
    if (ObjType::isSuperEquip(item.getItemId())) return require<SuperEquipRecycleConfig>().find(item.getLevel());
    if (ObjType::isSoldierEquip(item.getItemId()))
        return require<SoldierEquipRecycleConfig>().find(item.getEquipLevel());
    return require<EnhanceRecycleConfig>().find(item.getLevel());
}

bool isSmeltable(const ItemData& item) {
    ItemId id = item.getItemId();
    const ItemConfig* cfg = cfgOf(item);
    if (!cfg || ObjType::isFlyEquip(id) || the<ForgeManager>().isItemDataHasGem(item)) return false;
    if (id == VipItem && the<VipManager>().getVipLevel() < VipItemLevel) return false;
    // One kind of gain in the item's own row is enough. Failing that, ordinary equipment still
    // qualifies if its enhancement level pays something back.
    if (cfg->digestMoney > 0 || cfg->digestExp > 0 || !cfg->recycleItem.empty() || cfg->recycleExp > 0) return true;
    if (!ObjType::isEquip(id) || ObjType::isSuperEquip(id)) return false;
    const SmeltRefund* refund = require<EnhanceRecycleConfig>().find(item.getLevel());
    return refund && (refund->money > 0 || !refund->item.empty());
}

int kindOf(ItemId id) {
    return ObjType::isProp(id) ? 1 : ObjType::isEquip(id) ? 2 : ObjType::isGrowthEquip(id) ? 3 : 4;
}

} // namespace

std::vector<Ref<ItemData>> smeltable() {
    std::vector<Ref<ItemData>> items;
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        if (isSmeltable(*item)) items.push_back(item);
    std::ranges::stable_sort(items, {}, [](const Ref<ItemData>& item) {
        // Compared left to right: kind, then other careers before the player's own (false sorts
        // before true), then lower quality, then lower level. Ties keep the bag's order. cfgOf
        // can't be null here, as isSmeltable has refused items without a row.
        return std::tuple(kindOf(item->getItemId()), GameUtil::isMyCareerItem(item->getItemId()), cfgOf(*item)->quality,
                          item->getLevel());
    });
    return items;
}

bool isLesser(const ItemData& item) {
    ItemId id = item.getItemId();
    if (ObjType::isGrowthEquip(id)) return the<GrowthSystemManager>().isEquipSmelt(item);
    if (!ObjType::isEquip(id)) return false;
    const ItemData* worn = the<BagManager>().getEquipByPos(BagManager::getEquipPos(id));
    // Both quality and power must be strictly lower. An empty slot gives false, so something that
    // could still be worn is not picked.
    return worn && GameUtil::getConfigQuality(id) < GameUtil::getConfigQuality(worn->getItemId()) &&
           GameUtil::getEquipPower(item) < GameUtil::getEquipPower(*worn);
}

SmeltGain gainOf(const std::vector<Ref<ItemData>>& items) {
    SmeltGain all;
    for (const Ref<ItemData>& item : items) {
        const ItemConfig* cfg = cfgOf(*item);
        // An item without a row adds nothing, and the rest still count.
        if (!cfg) continue;
        SmeltGain gain = smeltGain(item->record(), *cfg, refundOf(*item));
        all.tael += gain.tael;
        all.exp += gain.exp;
        all.smeltExp += gain.smeltExp;
        all.items.insert(all.items.end(), gain.items.begin(), gain.items.end());
    }
    all.items = GameUtil::mergeItems(all.items);
    return all;
}

std::string warning(const ItemData& item) {
    ItemId id = item.getItemId();
    int quality = GameUtil::getConfigQuality(id);
    // Own-career equipment from quality 5 has its own text. The same quality for another career
    // falls through to the general one, since 5 is also at least 4.
    if (ObjType::isEquip(id) && !ObjType::isSoldierEquip(id) && GameUtil::isMyCareerItem(id) &&
        quality >= PreciousEquip)
        return L("SmeltAddPop_desc_2");
    bool isPrecious = quality >= PreciousItem || (!ObjType::isSoldier(id) && item.getLevel() > 0);
    return isPrecious ? L("SmeltAddPop_desc_3") : "";
}

} // namespace zk::Smelting
