/*
 * Mirrors the guild warehouse in _room, a map from position to item. Server notices carry only the
 * cells that changed or were cleaned, and both kinds end in that map. Around it stand helpers that
 * sift the bag for what may be handed in, price items by their config row, and judge whether an
 * item can be used or beats what is worn. The last part builds the choices for the cleaning rule.
 * The player's tickets live in his own member record, not in _room.
 */
#include "base/Numbers.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

// The guild's warehouse: what lies there, what may go there, and what it costs.
namespace zk {

// Without a member record the tickets read as 0, and setRoomMoneyValue drops its value.
std::int64_t GangManager::getRoomMoneyValue() {
    const GangMember* own = getMember(the<RoleManager>().getPlayerId());
    return own ? own->gangTicket : 0;
}
void GangManager::setRoomMoneyValue(std::int64_t value) {
    if (GangMember* own = getMember(the<RoleManager>().getPlayerId())) own->gangTicket = value;
}

// A missing item or a count of 0 frees the cell, so a notice can empty a cell by sending it
// without a count.
void GangManager::setRoomItemCellData(int pos, Ref<ItemData> item) {
    if (item && item->getCount() > 0) _room[pos] = std::move(item);
    else _room.erase(pos);
}
void GangManager::onGCWarehouseNotify(const GCWarehouseNotify& changed) {
    for (const ItemRecord& item : changed.items)
        if (item.pos >= 0) setRoomItemCellData(item.pos, new ItemData(item));
}
void GangManager::onGCCleanGangWareHouseRsp(const GCCleanGangWareHouseRsp& cleaned) {
    for (int pos : cleaned.pos) _room.erase(pos);
}

std::vector<Ref<ItemData>> GangManager::getRoomArrayData(const ItemMap& items) {
    std::vector<Ref<ItemData>> list;
    for (const auto& [pos, item] : items) list.push_back(item);
    return list;
}

bool GangManager::isCanSaveInRoom(ItemId itemId) const {
    return !noCanSaveInList.contains(itemId) && require<GangWarehouseConfig>().find(itemId);
}

// Nothing that is bound, that ends, or that the player has made something of.
ItemMap GangManager::getBagNotBindItemsMap() const {
    ItemMap items;
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        if (item->getBind() == 0 || item->getVanishTime() > 0 || !isCanSaveInRoom(item->getItemId())) continue;
        if (ObjType::isFlyEquip(item->getItemId()) &&
            (item->getLevel() != 0 || !item->getLevelAttrList().empty() || !item->getFairyAttrList().empty()))
            continue;
        // The bag position stays the key, so a chosen item still leads back to its cell.
        items[pos] = item;
    }
    return items;
}

std::int64_t GangManager::getUnitPrice(const ItemData& item, Deal deal) const {
    const GangWarehouseConfig* cfg = require<GangWarehouseConfig>().find(item.getItemId());
    return !cfg ? 0 : deal == SaveIn ? cfg->save : cfg->take;
}
std::int64_t GangManager::getSumUnitPrice(const ItemMap& items, Deal deal) const {
    std::int64_t sum = 0;
    for (const auto& [pos, item] : items) sum = addClamped(sum, getUnitPrice(*item, deal));
    return sum;
}
int GangManager::getGangRoomCapacity() const { return requireRecord<GangOtherConfig>().roomCapacity; }

// Growth gear is measured by the step of its own system, and a step equal to limitLevel is enough.
// Without a growth row the bag decides, on a bare item made from the id.
bool GangManager::isCanUseRoomItem(ItemId itemId) const {
    auto& growth = the<GrowthSystemManager>();
    if (const GrowthEquipConfig* cfg = ObjType::isGrowthEquip(itemId) ? growth.getEquipCfgById(itemId) : nullptr)
        return growth.getSystemStep(cfg->growthType) >= cfg->limitLevel;
    return the<BagManager>().canUseItem(ItemData(itemId));
}

GangManager::Trend GangManager::getTrendFlag(const ItemData& item) const {
    using enum BagManager::EquipState;
    auto& growth = the<GrowthSystemManager>();
    if (const GrowthEquipConfig* cfg =
            ObjType::isGrowthEquip(item.getItemId()) ? growth.getEquipCfgById(item.getItemId()) : nullptr) {
        // With nothing worn at that place the whole power counts as gain. Power 120 against 100
        // gives {true, true}, 90 gives {true, false}, and 100 gives {false, false}.
        const ItemData* worn = growth.getEquipDataByPos(cfg->growthType, cfg->dressPos);
        double gain = BagManager::equipPower(item) - (worn ? BagManager::equipPower(*worn) : 0);
        return {gain != 0, gain > 0};
    }
    auto state = the<BagManager>().checkEquipState(item).state;
    return {state == Better || state == Worse, state == Better};
}

// ---- the rule by which it is cleaned

static GangManager::BoxData boxData(std::vector<std::string> texts) {
    // The texts are moved first, so the loop must count data.texts. Each id equals the index of
    // its text.
    GangManager::BoxData data{std::move(texts), {}};
    for (int id = 0; id < int(data.texts.size()); ++id) data.ids.push_back(id);
    return data;
}
GangManager::BoxData GangManager::getGrowStepBoxData() {
    std::vector<std::string> texts{"不清理"};
    for (int step = 1; step <= 10; ++step) texts.push_back(std::to_string(step) + "阶及以下");
    return boxData(std::move(texts));
}
GangManager::BoxData GangManager::getGrowQualityBoxData() {
    return boxData({"不清理", "白色及以下", "绿色及以下", "蓝色及以下", "紫色及以下", "橙色及以下"});
}
// Unlike in the other two boxes, id 0 is a star count here, not the choice to clean nothing.
GangManager::BoxData GangManager::getGrowStarBoxData() {
    return boxData({"0星", "1星及以下", "2星及以下", "3星及以下"});
}

// Counts from 1, with 0 for a value that isn't listed: in {0, 1, 2, 3} the value 2 gives 3.
int GangManager::getSelectBoxIndex(const std::vector<int>& ids, int value) {
    auto found = std::ranges::find(ids, value);
    return found == ids.end() ? 0 : int(found - ids.begin()) + 1;
}

} // namespace zk
