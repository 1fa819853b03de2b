#pragma once
#include "protocol/ObjType.h"
#include "tables/Item.h"

#include <algorithm>

namespace zk {

// The player's smelting level. The key is the level, from 0.
struct RecycleConfig {
    static constexpr std::string_view table = "cfg.equip.recycleconfig";

    std::vector<ItemAttr> attr{};
    std::int64_t upgradeExp = 0; // to the next one, 0 at the last

    ZK_FIELDS(attr, upgradeExp)
};

// What a piece gives back of what was put into it. The key is its level.
struct SmeltRefund {
    std::int64_t money = 0;
    std::vector<Reward> item{};

    ZK_FIELDS(money, item)
};
struct EnhanceRecycleConfig : SmeltRefund {
    static constexpr std::string_view table = "cfg.equip.enhancerecycleconfig";
};
struct SuperEquipRecycleConfig : SmeltRefund { // of treasures
    static constexpr std::string_view table = "cfg.equip.superequiprecyleconfig";
};
struct SoldierEquipRecycleConfig : SmeltRefund { // by equipment level
    static constexpr std::string_view table = "cfg.equip.comderequiprecycleconfig";
};

struct SmeltGain {
    std::int64_t tael = 0, exp = 0, smeltExp = 0;
    std::vector<Reward> items{};
};
// All that one place of the bag gives when it is smelted.
inline SmeltGain smeltGain(const ItemRecord& item, const ItemConfig& cfg, const SmeltRefund* refund) {
    bool isEquip = ObjType::isEquip(item.itemId);
    std::int64_t count = std::max(0, item.count);
    SmeltGain gain{.tael = cfg.digestMoney * count,
                   .exp = cfg.digestExp * count,
                   .smeltExp = cfg.recycleExp * (isEquip ? 1 : count),
                   .items = cfg.recycleItem};
    if (ObjType::isPet(item.itemId)) { // it has an entry for each of its levels
        bool hasEntry = item.level >= 1 && item.level <= int(cfg.recycleItem.size());
        gain.items.clear();
        if (hasEntry) gain.items.push_back(cfg.recycleItem[std::size_t(item.level) - 1]);
    }
    if (isEquip && refund) {
        gain.tael += refund->money * count;
        gain.items.insert(gain.items.end(), refund->item.begin(), refund->item.end());
    }
    for (Reward& each : gain.items) each.count *= count;
    return gain;
}

} // namespace zk
