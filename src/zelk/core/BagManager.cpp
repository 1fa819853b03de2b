/*
 * Keeps the player's items by container and place, as the server reports them, and answers
 * questions about use, time left and worth. Replies end in updateItemData or clearPlace, which
 * alter single places; events go out only after the items have been altered, so listeners read the
 * new state. Using, wearing and taking off merely send requests: nothing changes here until the
 * reply comes. Checks on equipment read the item's id and its table entry, and comparisons set a
 * piece against the one worn in its slot.
 */
#include "core/BagManager.h"
#include "core/Language.h"
#include "core/LoadingManager.h"
#include "core/ObjType.h"
#include "core/RoleManager.h"
#include "core/Tables.h"
#include "events/Bag.h"
#include <algorithm>

namespace zk {

ZK_MANAGER(BagManager)
ZK_STARTUP(CGBagDataReq, GCBagDataRsp)

namespace {

constexpr std::int64_t LongestDuration = 31536000; // up to a year a vanish time is a duration

// Shows two neighbouring units and drops the rest: 90061 seconds are 1 day and 1 hour, the minute
// and second are left out.
std::string leftText(std::int64_t seconds) {
    if (seconds >= 86400) return format("%d天%d时", seconds / 86400, seconds / 3600 % 24);
    if (seconds >= 3600) return format("%d时%d分", seconds / 3600, seconds / 60 % 60);
    return format("%d分%d秒", seconds / 60, seconds % 60);
}

} // namespace

void BagManager::registerAll(bool isRegister) {
    registerCmd(&BagManager::onGCBagDataRsp, isRegister);
    registerCmd(&BagManager::onGCItemChangeNotify, isRegister);
    registerCmd(&BagManager::onGCBagSortRsp, isRegister);
    registerCmd(&BagManager::onGCSplitItemRsp, isRegister);
    registerCmd(&BagManager::onGCMoveItemDepotRsp, isRegister);
    registerCmd(&BagManager::onGCDressEquipRsp, isRegister);
    registerCmd(&BagManager::onGCUndressEquipRsp, isRegister);
}

void BagManager::clear() {
    _items.clear();
    _equipChanges.clear();
    _toShow.clear();
    _canBag = false;
}

// ---- what is where

const ItemMap& BagManager::items(int bagType) const {
    // One shared empty map lets the method return a reference for a container not heard of yet,
    // without adding an entry.
    static const ItemMap none;
    auto found = _items.find(bagType);
    return found == _items.end() ? none : found->second;
}

// The map's Ref owns the item, so the pointer is for use at once; a later update may put another
// object in this place.
ItemData* BagManager::getEquipData(int bagType, int pos) const {
    const ItemMap& all = items(bagType);
    auto found = all.find(pos);
    return found == all.end() ? nullptr : found->second.get();
}

// The map is a copy but the items are shared: later moves in the bag don't show in it, changes to
// an item do.
ItemMap BagManager::getBagEquips() const {
    ItemMap equips;
    for (const auto& [pos, item] : getBagItems())
        if (ObjType::isEquip(item->getItemId())) equips[pos] = item;
    return equips;
}

static std::vector<ItemData*> those(const ItemMap& items, bool (*fits)(ItemId)) {
    std::vector<ItemData*> found;
    for (const auto& [pos, item] : items)
        if (fits(item->getItemId())) found.push_back(item.get());
    return found;
}
std::vector<ItemData*> BagManager::getEquipsInBag() const { return those(getBagItems(), &ObjType::isEquip); }
std::vector<ItemData*> BagManager::getBagProps() const { return those(getBagItems(), &ObjType::isProp); }
std::vector<ItemData*> BagManager::getGrowthEquipInBag() const { return those(getBagItems(), &ObjType::isGrowthEquip); }

// Sums the stacks that pass all tests; a negative bind accepts both kinds. The map runs by place,
// so the position is the lowest one: 20 at place 3 and 5 at place 8 give count 25, pos 3.
BagManager::Held BagManager::find(ItemId itemId, int bind, const std::function<bool(const ItemData&)>& filter) const {
    Held held;
    for (const auto& [pos, item] : getBagItems()) {
        if (item->getItemId() != itemId || (bind >= 0 && item->getBind() != bind) || (filter && !filter(*item))) continue;
        held.count += item->getCount();
        if (!held.pos) held.pos = pos;
    }
    return held;
}

ItemConfig* BagManager::getCfg(ItemId itemId) const { return require<ItemConfig>().find(itemId); }

// Counts taken places, not pieces: a stack of 99 fills one cell.
int BagManager::getFreeCellNum() const { return int(the<RoleManager>().getProp(RoleProp::cellNum)) - int(getBagItems().size()); }

// ---- what the server tells

void BagManager::onGCBagDataRsp(const GCBagDataRsp& all) {
    clear();
    // Must come before the items, since updateItemData copies a slot's data from here into the
    // worn piece.
    _eqstre = all.eqstreMap;
    for (const ItemRecord& record : all.itemList) updateItemData(record);
}

const EqstreData& BagManager::getEqstreData(int slot) const {
    static const EqstreData none{};
    auto found = _eqstre.find(slot);
    return found == _eqstre.end() ? none : found->second;
}

// Puts one record into its place. It sends no event; that is left to the caller, who may have more
// records to apply.
void BagManager::updateItemData(const ItemRecord& record) {
    // A record without a container belongs to the bag.
    int bagType = record.bagType ? record.bagType : int(GameDef::BAGTYPE_BAG);
    // Marked before the count is looked at, so that a slot that becomes empty is redrawn too.
    if (bagType == GameDef::BAGTYPE_EQUIP) _equipChanges[record.pos] = true;
    if (record.count <= 0) return clearPlace(bagType, record.pos);
    Ref<ItemData>& place = _items[bagType][record.pos];
    // While the same item stays in the place its object is kept, and whoever holds it sees the new
    // numbers. A different item gets a new object, so that a holder of the old one doesn't find it
    // turned into something else.
    if (!place || place->getSId() != record.sId || place->getItemId() != record.itemId) place = new ItemData;
    place->setRecord(record);
    place->setBagType(bagType);
    if (bagType == GameDef::BAGTYPE_EQUIP) place->setEqstreData(getEqstreData(record.pos));
}

// Looks the container up instead of using [], which would create it.
void BagManager::clearPlace(int bagType, int pos) {
    if (auto found = _items.find(bagType); found != _items.end()) found->second.erase(pos);
}

// Applies the records first, then sends at most one event for each container. Changes at 7, 3 and
// 12 of the bag become the range 3 to 12, which also covers places between them that didn't
// change.
void BagManager::onGCItemChangeNotify(const GCItemChangeNotify& change) {
    std::map<int, CellRangeEvent> ranges; // by container
    for (const ItemRecord& record : change.changeItemList) {
        updateItemData(record);
        // The first record of a container starts its range; for later ones try_emplace leaves the
        // range alone, and the next two lines widen it.
        auto [range, isNew] = ranges.try_emplace(record.bagType ? record.bagType : int(GameDef::BAGTYPE_BAG), CellRangeEvent{record.pos, record.pos});
        range->second.first = std::min(range->second.first, record.pos);
        range->second.last = std::max(range->second.last, record.pos);
    }
    auto& events = the<EventManager>();
    for (const auto& [bagType, range] : ranges) {
        if (bagType == GameDef::BAGTYPE_BAG) events.dispatchEvent(EventName::BAG_POS_UPDATE_EVENT, range);
        else if (bagType == GameDef::BAGTYPE_DEPOT) events.dispatchEvent(EventName::BAG_DEPOT_UPDATE_EVENT, range);
        else if (bagType == GameDef::BAGTYPE_EQUIP) events.dispatchEvent(EventName::DRESS_EQUIP_CHANGE_EVENT);
    }
}

// The first record tells which container was sorted; an empty list counts as the bag.
void BagManager::onGCBagSortRsp(const GCBagSortRsp& sorted) {
    bool isDepot = !sorted.bag.empty() && sorted.bag.begin()->second.bagType == GameDef::BAGTYPE_DEPOT;
    // The answer replaces the whole container. Without this, places that are empty after sorting
    // would keep their old items.
    _items[isDepot ? GameDef::BAGTYPE_DEPOT : GameDef::BAGTYPE_BAG].clear();
    for (const auto& [pos, record] : sorted.bag) updateItemData(record);
    auto& events = the<EventManager>();
    events.dispatchEvent(isDepot ? EventName::DEPOT_ITEMS_SORT_EVENT : EventName::BAG_ITEMS_SORT_EVENT, ItemsSortEvent{sorted.bag});
    if (!isDepot) events.dispatchEvent(EventName::BAG_ITEMS_SORT_END_EVENT);
}

void BagManager::onGCSplitItemRsp(const GCSplitItemRsp& split) { onGCItemChangeNotify({{split.item1, split.item2}, 0}); }

void BagManager::onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved) {
    // Without places there is no smallest or largest one to read below.
    if (moved.posList.empty()) return;
    auto [first, last] = std::minmax_element(moved.posList.begin(), moved.posList.end());
    // Only the bag's side is emptied here.
    for (int pos : moved.posList) clearPlace(GameDef::BAGTYPE_BAG, pos);
    the<EventManager>().dispatchEvent(EventName::BAG_POS_UPDATE_EVENT, CellRangeEvent{*first, *last});
}

void BagManager::onGCDressEquipRsp(const GCDressEquipRsp& dressed) {
    // Slot and bag are both up to date before the event below tells of the new piece.
    onGCItemChangeNotify({{dressed.equip, dressed.bag}, 0});
    the<EventManager>().dispatchEvent(EventName::EQUIP_GET_ACTION_MODULE_DRESS_EQUIP, dressed.equip.itemId);
}

void BagManager::onGCUndressEquipRsp(const GCUndressEquipRsp& undressed) {
    // The reply names only the slot that was left. A record without an item stands for it, so both
    // ends of the move take the usual way and the slot is marked as changed.
    ItemRecord empty{.bagType = GameDef::BAGTYPE_EQUIP, .pos = undressed.pos};
    onGCItemChangeNotify({{empty, undressed.equip}, 0});
}

// ---- using and wearing

void BagManager::useItem(int pos, int count) { request(CGUseItemReq{pos, count}); }
void BagManager::dressEquip(int pos) { request(CGDressEquipReq{pos}); }
void BagManager::unDressEquip(int slot, int bagType) { request(CGUndressEquipReq{bagType, slot}); }

bool BagManager::canUseItemByCareer(ItemId itemId) const {
    const ItemConfig* cfg = getCfg(itemId);
    // The table's career goes first; where it has none, the one in the equipment's id counts.
    int career = cfg && cfg->career ? cfg->career : getEquipCareer(itemId);
    int own = int(the<RoleManager>().getProp(RoleProp::career));
    // 0 and 9 fit everyone, and a player whose own career is still 0 is not held back.
    return career == 0 || career == 9 || own == 0 || career == own;
}

// The first obstacle found is the one told, so the order of the tests decides what the player
// reads. The missing table entry has to be tested first, as later tests read from it.
std::string BagManager::whyNotUsable(const ItemData& item) const {
    const ItemConfig* cfg = getCfg(item.getItemId());
    auto& role = the<RoleManager>();
    if (!cfg) return L("bag_item_unknown");
    if (!canUseItemByCareer(item.getItemId())) return L("bag_item_career");
    if (checkItemInvalid(item.getVanishTime())) return L("bag_item_over");
    if (auto locked = getItemCanUseTimeDesc(cfg->lockTime)) return *locked;
    // The table has two level limits, and the higher one holds: 30 and 45 ask for 45.
    int level = std::max(cfg->useLevel, cfg->minLevel);
    if (role.getAllLevel() < level) return L("bag_item_level", level);
    if (role.getTransLevel() < cfg->transLevel) return L("bag_item_trans", cfg->transLevel);
    return {};
}

// A duration never counts as over, since it is no moment to compare with the server's time.
bool BagManager::checkItemInvalid(std::int64_t vanishTime) const { return vanishTime > LongestDuration && vanishTime <= the<SchedulerCaller>().getServerTime(); }

// 0 means no end and gives nothing. 3600 is a duration and reads as 1 hour 0 minutes; values above
// a year are moments, from which the server's time is taken off.
std::optional<std::string> BagManager::getItemLeftTimeDesc(std::int64_t vanishTime) const {
    if (vanishTime == 0) return std::nullopt;
    std::int64_t left = vanishTime <= LongestDuration ? vanishTime : vanishTime - the<SchedulerCaller>().getServerTime();
    return left > 0 ? leftText(left) : L("bag_item_over");
}

// Unlike a vanish time, a lock time is always a moment. Nothing is returned once it has passed.
std::optional<std::string> BagManager::getItemCanUseTimeDesc(std::int64_t lockTime) const {
    std::int64_t left = lockTime - the<SchedulerCaller>().getServerTime();
    if (lockTime == 0 || left <= 0) return std::nullopt;
    return L("bag_item_locked", leftText(left));
}

ItemId BagManager::getCoinToItemId(int currency) {
    switch (currency) {
    case RoleProp::gold: return 0xA0100001;
    case RoleProp::bindGold: return 0x20000001;
    case RoleProp::tael: return 0xA0300001;
    case RoleProp::exp: return 0xA0400001;
    case RoleProp::gangContribute: return 0xA0500001;
    case RoleProp::gangMoney: return 0xA0600001;
    case RoleProp::honourMoney: return 0xA0700001;
    case RoleProp::teamCopyScore: return 0xA1600001;
    default: return 0;
    }
}

// Whole tens make a step: level 47 gives 4.
int BagManager::getEquipLevel(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::levelOf(itemId) / 10 : 0; }
// 0 is no slot, so looking up the worn piece for something that isn't equipment finds nothing.
int BagManager::getEquipPos(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::slotOf(itemId) : 0; }
int BagManager::getEquipQuality(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::qualityOf(itemId) : 0; }
int BagManager::getEquipCareer(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::careerOf(itemId) : 0; }

// ---- comparing

double BagManager::power(const std::vector<ItemAttr>& attrs) {
    // What a point of an attribute is worth.
    static const std::map<int, double> weights{{RoleProp::maxHp, .25}, {RoleProp::attack, 5}, {RoleProp::defense, 5}, {RoleProp::hitRatio, 4}, {RoleProp::dodge, 4}, {RoleProp::crit, 4}, {RoleProp::tenacit, 4}};
    double sum = 0;
    for (const ItemAttr& attr : attrs) {
        auto weight = weights.find(attr.key);
        // Attributes without a weight count 1 a point, and values of 0 or less add nothing. 1000
        // maxHp and 20 attack make 250 + 100 = 350.
        if (attr.value > 0) sum += double(attr.value) * (weight == weights.end() ? 1 : weight->second);
    }
    return sum;
}

double BagManager::equipPower(const ItemData& item) {
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    // An item that carries no base attributes of its own is valued by those of its table entry.
    const auto& base = item.getBaseAttrList().empty() && cfg ? cfg->attr : item.getBaseAttrList();
    return power(base) + power(item.getExtraAttrList()) + power(item.getLevelAttrList()) + power(item.getFairyAttrList());
}

ItemData* BagManager::getChangeTargetEquipData(const ItemData& item) const { return getEquipByPos(getEquipPos(item.getItemId())); }

// An empty slot counts as power 0, so a first piece with some power is Better. 350 against a worn
// 300 gives Better with a gain of 50. Pieces of another career are sorted out before their power
// is looked at, with gain 0.
BagManager::Comparison BagManager::checkEquipState(const ItemData& item) const {
    if (!ObjType::isEquip(item.getItemId())) return {};
    if (!canUseItemByCareer(item.getItemId())) return {EquipState::NotForMe, 0};
    const ItemData* worn = getChangeTargetEquipData(item);
    double gain = equipPower(item) - (worn ? equipPower(*worn) : 0);
    return {gain > 0 ? EquipState::Better : gain < 0 ? EquipState::Worse : EquipState::Same, gain};
}

} // namespace zk
