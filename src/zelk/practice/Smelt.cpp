/*
 * Turns chosen bag items into tael, experience, materials and progress of the player's smelter.
 * Each request gathers the gains of all its items first and hands them out together at the end.
 * The smelter's own experience then raises its level, whose row grants attributes.
 */
#include "tables/Smelt.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// Things of the bag become money, experience and materials, whether they are sold or smelted.
namespace zk {
namespace {

constexpr int Sold = 20; // reason of what he gains

struct Smelter {
    int level = 0;
    std::int64_t exp = 0;
    ZK_FIELDS(level, exp)
};

const RecycleConfig& levelOf(const Smelter& smelter) { return rowOrNone<RecycleConfig>(smelter.level); }

// The refund row depends on the kind of item: soldier equipment is looked up by equipLevel, the
// others by level.
const SmeltRefund* refundOf(const ItemRecord& item) {
    if (ObjType::isSuperEquip(item.itemId)) return require<SuperEquipRecycleConfig>().find(item.level);
    if (ObjType::isSoldierEquip(item.itemId)) return require<SoldierEquipRecycleConfig>().find(item.equipLevel);
    return require<EnhanceRecycleConfig>().find(item.level);
}

void tellLevel(PracticePlayer& player) {
    const Smelter& smelter = player.data<Smelter>();
    player.send(CGRecycleDataRsp{smelter.level, smelter.exp});
}

void gainLevel(PracticePlayer& player, std::int64_t exp) {
    if (exp <= 0) return;
    Smelter& smelter = player.data<Smelter>();
    // A copy of the old attributes, needed after the loop to exchange them for those of the new
    // level.
    std::vector<ItemAttr> before = levelOf(smelter).attr;
    smelter.exp += exp;
    // One gain may cross several levels: if they need 100 and 200, 330 leaves 30 and goes up two.
    // A level with no positive upgradeExp is the last.
    for (std::int64_t full; (full = levelOf(smelter).upgradeExp) > 0 && smelter.exp >= full; ++smelter.level)
        smelter.exp -= full;
    practiceChangeAttributes(player, before, levelOf(smelter).attr);
    tellLevel(player);
}

} // namespace

ZK_NEW_ROLE { player.data<Smelter>() = {3, 80}; }

// He is told once of all that it brings.
ZK_ANSWER(CGRecycleReq) {
    SmeltGain all;
    for (int pos : request.itemList) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        const ItemConfig* cfg = item ? require<ItemConfig>().find(item->itemId) : nullptr;
        if (!cfg) continue;
        SmeltGain gain = smeltGain(*item, *cfg, refundOf(*item));
        // Price and gain are worked out before changeItem touches the record they read.
        std::int64_t price = cfg->sellPriceValue * item->count;
        player.changeItem(*item, 0, Sold);
        // The better of the two counts, not their sum: three pieces at 50 beat a refund of 120 and
        // bring 150.
        all.tael += std::max(price, gain.tael);
        all.exp += gain.exp;
        all.smeltExp += gain.smeltExp;
        for (const Reward& thing : gain.items) {
            // Bound and unbound pieces of one item stay separate rewards.
            auto same = std::ranges::find_if(all.items, [&](const Reward& other) {
                return other.itemId == thing.itemId && other.bind == thing.bind;
            });
            if (same == all.items.end()) all.items.push_back(thing);
            else same->count += thing.count;
        }
    }
    player.addProp(RoleProp::tael, all.tael, Sold);
    practiceGainExp(player, all.exp, Sold);
    practiceGive(player, all.items, Sold);
    gainLevel(player, all.smeltExp);
}

ZK_ANSWER(CGRecycleDataReq) { tellLevel(player); }

} // namespace zk
