/*
 * Holds the player's items by container and cell and keeps them in step with the server. Most
 * answers are turned into item records and handed to takeIn, which stores each one through
 * updateItemData and then tells the screens which cells changed; sorting does its own storing and
 * telling. Storing an item in the bag can also queue a notice about a rare or soon vanishing one.
 * Lookups, checks for use and comparisons by power all read from this store.
 */
#include "state/item/BagManager.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/LoadingManager.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Bag.h"
#include "events/Module.h"
#include "protocol/Coins.h"
#include "protocol/Forge.h"
#include "protocol/Growth.h"
#include "protocol/ObjType.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"

#include <algorithm>
#include <set>

namespace zk {

ZK_SPENDS(CGUseItemReq, GCItemChangeNotify)
ZK_SPENDS(CGRecycleReq, GCItemChangeNotify)

ZK_MANAGER(BagManager)
ZK_STARTUP(CGBagDataReq, GCBagDataRsp)

namespace {

const std::string NoticeTimer = "BagManager_checkShown";
constexpr std::int64_t LongestDuration = 31536000; // up to a year a vanish time is a duration
constexpr std::int64_t TellsOfEnd = 86400;         // seconds before an item runs out
constexpr int PercentKeys = 1000;

// Neighbours are told together, and no cell between two of them that hasn't changed.
void tellPlaces(std::string_view event, const std::set<int>& places) {
    // Cells 3, 4, 5 and 9 become two events, 3 to 5 and 9 to 9. The set is sorted, which the
    // joining of neighbours relies on, and an empty one sends nothing.
    for (auto place = places.begin(); place != places.end();) {
        CellRangeEvent range{*place, *place};
        while (++place != places.end() && *place == range.last + 1) ++range.last;
        the<EventManager>().dispatchEvent(event, range);
    }
}

int wornBagType(ItemId itemId) {
    return ObjType::isFlyEquip(itemId) ? GameDef::BAGTYPE_Fly_EQUIP : GameDef::BAGTYPE_EQUIP;
}

std::string leftText(std::int64_t seconds) {
    // Only the two largest units are shown and the rest is cut off: 90000 seconds give 1 day and 1
    // hour, 3700 give 1 hour and 1 minute.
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
    registerCmd(&BagManager::onGCUpgradeGiftSelectRsp, isRegister);
    registerCmd(&BagManager::onGCDressEquipRsp, isRegister);
    registerCmd(&BagManager::onGCUndressEquipRsp, isRegister);
    // The body of onPieces stands further down in this file, so answers that use it have to be
    // registered here, where the template can be instantiated.
    registerCmd(&BagManager::onPieces<GCDressComderEquipRsp>, isRegister);
    registerCmd(&BagManager::onPieces<GCDressGrowthEquipRsp>, isRegister);
    registerCmd(&BagManager::onPieces<GCIntensifyEquipRsp>, isRegister);
    registerCmd(&BagManager::onPieces<GCTransEquipIntensifyRsp>, isRegister);
    registerCmd(&BagManager::onPieces<GCEquipAdvanceRsp>, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &BagManager::onScreenUnloaded, isRegister);
}

// The set of vanishing items already told of goes as well, so they are told of again when they
// come in anew.
void BagManager::clear() {
    _items.clear();
    _equipChanges.clear();
    _eqstre.clear();
    _toShow.clear();
    _rare.items.clear();
    _vanishing.items.clear();
    _toldVanishing.clear();
    _canBag = false;
}

// ---- what is where

const ItemMap& BagManager::items(int bagType) const {
    // One shared empty map stands in for a container that isn't there, so the reference stays
    // valid and asking creates nothing.
    static const ItemMap none;
    auto found = _items.find(bagType);
    return found == _items.end() ? none : found->second;
}

// The store keeps the item alive, not the caller. Whoever needs it beyond the next change should
// hold a Ref, as the notices do.
ItemData* BagManager::getEquipData(int bagType, int pos) const {
    const ItemMap& all = items(bagType);
    auto found = all.find(pos);
    return found == all.end() ? nullptr : found->second.get();
}

// Shares the items through their Refs and keeps their cells as keys, where getEquipsInBag gives
// bare pointers without cells.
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
std::vector<ItemData*> BagManager::getFashionInBag() const { return those(getBagItems(), &ObjType::isFashion); }

std::map<ItemId, ItemMap> BagManager::getBagIdItems() const {
    std::map<ItemId, ItemMap> kinds;
    for (const auto& [pos, item] : getBagItems()) kinds[item->getItemId()][pos] = item;
    return kinds;
}

BagManager::Held BagManager::find(ItemId itemId, int bind, const std::function<bool(const ItemData&)>& filter) const {
    Held held;
    for (const auto& [pos, item] : getBagItems()) {
        // A negative bind accepts bound and unbound items alike, and an empty filter lets
        // everything through.
        if (item->getItemId() != itemId || (bind >= 0 && item->getBind() != bind) || (filter && !filter(*item)))
            continue;
        held.count = addClamped(held.count, item->getCount());
        // Cells come in ascending order, so this is the lowest match: 10 pieces in cell 4 and 5 in
        // cell 7 give a count of 15 at cell 4.
        if (!held.pos) held.pos = pos;
    }
    return held;
}

ItemConfig* BagManager::getCfg(ItemId itemId) const { return require<ItemConfig>().find(itemId); }

int BagManager::getFreeCellNum() const {
    return subClamped(clampTo<int>(the<RoleManager>().getProp(RoleProp::cellNum)), int(getBagItems().size()));
}

// ---- what the server tells

// Comes at every login, also after a lost connection, while screens show what was there before. What has changed since
// is told as any other change.
void BagManager::onGCBagDataRsp(const GCBagDataRsp& all) {
    // Comes first, because updateItemData reads it for each worn piece when the records are taken
    // in below.
    _eqstre = all.eqstreMap;
    // Records are compared by their written bytes, so a difference in any written field counts as
    // a change.
    auto written = [](const ItemRecord& record) {
        Bytes bytes;
        writeValue(record, bytes);
        return bytes;
    };
    std::map<std::pair<int, int>, ItemRecord> places;
    std::map<std::pair<int, int>, Bytes> before;
    std::map<ItemId, std::int64_t> gained;
    // What was held is counted as negative and what arrives is added: 5 before and 8 now leave 3.
    // Each old cell also starts out as emptied, so one that the new list doesn't mention is
    // cleared.
    for (const auto& [bagType, items] : _items)
        for (const auto& [pos, item] : items) {
            gained[item->getItemId()] -= item->getCount();
            before[{bagType, pos}] = written(item->record());
            places[{bagType, pos}] = item->record();
            places[{bagType, pos}].count = 0; // empty now
        }
    for (ItemRecord record : all.itemList) {
        // Filled in before the key is built, so that the record meets the bag cell that was held
        // before.
        if (!record.bagType) record.bagType = GameDef::BAGTYPE_BAG;
        gained[record.itemId] += record.count;
        places[{record.bagType, record.pos}] = std::move(record);
    }
    std::vector<ItemRecord> records;
    GCItemChangeNotify changes;
    for (auto& [place, record] : places) {
        // On a first load nothing was there before and no change is reported. A cell that was
        // empty until now has no bytes in before and so differs. The copy has to be made here,
        // since the next line moves the record away.
        if (!before.empty() && before[place] != written(record)) changes.changeItemList.push_back(record);
        records.push_back(std::move(record));
    }
    bool isSame = std::ranges::all_of(gained, [](const auto& item) { return item.second == 0; });
    if (isSame)
        changes.reason = PLAY_CHARGE_NOTIFY_REASON::bagSort; // all of it lies elsewhere, of which nobody is told
    // Sent as an ordinary change message so that its other handlers hear of it too. The takeIn
    // after it covers the full list, also when there was nothing to report.
    if (!changes.changeItemList.empty()) the<MsgManager>().dispatchMsg(changes);
    takeIn(records);
}

const EqstreData& BagManager::getEqstreData(int slot) const {
    static const EqstreData none{};
    auto found = _eqstre.find(slot);
    return found == _eqstre.end() ? none : found->second;
}

void BagManager::setEqstreData(int slot, EqstreData data) {
    // The worn piece gets its copy before the data is moved into the map; the other way round it
    // would get what the move left behind. With nothing worn the data still stays with the slot,
    // and the next piece put there receives it.
    if (ItemData* worn = getEquipByPos(slot)) worn->setEqstreData(data);
    _eqstre[slot] = std::move(data);
    _equipChanges[slot] = true;
}

void BagManager::updateItemData(const ItemRecord& record) {
    int bagType = record.bagType ? record.bagType : int(GameDef::BAGTYPE_BAG);
    // Marked before the count is looked at, so taking a piece off is noted as well as putting one
    // on.
    if (bagType == GameDef::BAGTYPE_EQUIP || bagType == GameDef::BAGTYPE_Fly_EQUIP) _equipChanges[record.pos] = true;
    if (record.count <= 0) return clearPlace(bagType, record.pos);
    Ref<ItemData>& place = _items[bagType][record.pos];
    // The same item keeps its object, so whoever holds a Ref sees the new values. A different item
    // gets a new object, or an old holder would find its item turned into another.
    bool isNew = !place || place->getSId() != record.sId || place->getItemId() != record.itemId;
    if (isNew) place = new ItemData;
    place->setRecord(record);
    place->setBagType(bagType);
    // The strengthening belongs to the slot and not to the piece, so whatever lies there takes it
    // over.
    if (bagType == GameDef::BAGTYPE_EQUIP) place->setEqstreData(getEqstreData(record.pos));
    // An item that has merely moved to another cell is new to that cell, so isGet must also say
    // that it was gained.
    if (bagType == GameDef::BAGTYPE_BAG) checkNotices(*place, isNew && record.isGet);
}

// Uses find so that clearing a cell in an unknown container doesn't create the container.
void BagManager::clearPlace(int bagType, int pos) {
    if (auto found = _items.find(bagType); found != _items.end()) found->second.erase(pos);
}

void BagManager::onGCItemChangeNotify(const GCItemChangeNotify& change) { takeIn(change.changeItemList); }

void BagManager::takeIn(const std::vector<ItemRecord>& records) {
    std::map<int, std::set<int>> places; // by container
    // Everything is stored before the first event goes out. When a piece moves between bag and
    // body, a listener would otherwise see it in both places or in neither. The sets also let a
    // cell that comes twice be told once.
    for (const ItemRecord& record : records) {
        updateItemData(record);
        places[record.bagType ? record.bagType : int(GameDef::BAGTYPE_BAG)].insert(record.pos);
    }
    tellPlaces(EventName::BAG_POS_UPDATE_EVENT, places[GameDef::BAGTYPE_BAG]);
    tellPlaces(EventName::BAG_DEPOT_UPDATE_EVENT, places[GameDef::BAGTYPE_DEPOT]);
    constexpr int Worn[] = {GameDef::BAGTYPE_EQUIP, GameDef::BAGTYPE_Fly_EQUIP, GameDef::BAGTYPE_DEPOT};
    // Sent once however many cells changed, and after the events for the cells.
    if (std::ranges::any_of(Worn, [&places](int bagType) { return !places[bagType].empty(); }))
        the<EventManager>().dispatchEvent(EventName::DRESS_EQUIP_CHANGE_EVENT);
}

void BagManager::onGCBagSortRsp(const GCBagSortRsp& sorted) {
    if (sorted.bag.empty()) return; // the bag or the warehouse, whichever it is, was empty before
    // The first record decides for the whole answer, which covers one container.
    bool isDepot = sorted.bag.begin()->second.bagType == GameDef::BAGTYPE_DEPOT;
    ItemMap& items = _items[isDepot ? GameDef::BAGTYPE_DEPOT : GameDef::BAGTYPE_BAG];
    std::map<ItemSId, Ref<ItemData>> known; // whoever shows one of them finds it in its new place
    // The exchange empties the container, so old cells that the answer doesn't fill stay empty.
    for (const auto& [pos, item] : std::exchange(items, {})) known.emplace(item->getSId(), item);
    for (const auto& [pos, record] : sorted.bag) {
        // Puts the old object into its new cell first. updateItemData then finds the same item
        // there and keeps it; without this each moved item would become a new object. Extracting
        // also means that no object is placed twice.
        if (auto item = known.extract(record.sId)) items[record.pos] = item.mapped();
        updateItemData(record);
    }
    auto& events = the<EventManager>();
    events.dispatchEvent(isDepot ? EventName::DEPOT_ITEMS_SORT_EVENT : EventName::BAG_ITEMS_SORT_EVENT,
                         ItemsSortEvent{sorted.bag});
    if (!isDepot) events.dispatchEvent(EventName::BAG_ITEMS_SORT_END_EVENT);
}

// Both halves go into one call, so neighbouring cells are told together and only after both are
// stored.
void BagManager::onGCSplitItemRsp(const GCSplitItemRsp& split) { takeIn({split.item1, split.item2}); }

void BagManager::onGCUpgradeGiftSelectRsp(const GCUpgradeGiftSelectRsp& upgraded) {
    const ItemData* gift = getBagDataByPos(upgraded.pos);
    if (!gift) return;
    // The answer carries only cell and level, so the rest is copied from the gift held now. With
    // its id unchanged the item keeps its object.
    ItemRecord better = gift->record();
    better.level = upgraded.level;
    takeIn({better});
}

void BagManager::onGCDressEquipRsp(const GCDressEquipRsp& dressed) {
    // The worn slot and the bag cell are taken in together, so the dress event finds both sides of
    // the swap done.
    takeIn({dressed.equip, dressed.bag});
    the<EventManager>().dispatchEvent(EventName::EQUIP_GET_ACTION_MODULE_DRESS_EQUIP, dressed.equip.itemId);
}

void BagManager::onGCUndressEquipRsp(const GCUndressEquipRsp& undressed) {
    // Names just the container and the slot, so that the slot is emptied. The container is worked
    // out from the piece's id.
    ItemRecord empty{.bagType = wornBagType(undressed.equip.itemId), .pos = undressed.pos};
    takeIn({empty, undressed.equip});
}

// Serves several answers whose fields differ: the requires tests pick, at compile time, the
// records that an answer has. A new answer with an equip field, or with srcEquip and dstEquip,
// works without a branch of its own.
template <class Answer> void BagManager::onPieces(const Answer& answer) {
    std::vector<ItemRecord> records;
    auto add = [&records](const ItemRecord& record) {
        // A record with cell 0 names no place and is left out, or it would be stored at a cell
        // that doesn't exist.
        if (record.pos) records.push_back(record);
    };
    if constexpr (std::is_same_v<Answer, GCDressGrowthEquipRsp>)
        add(answer.bag); // the other one is worn by the growth system
    else if constexpr (requires { answer.equip; }) add(answer.equip);
    if constexpr (requires { answer.srcEquip; }) add(answer.srcEquip), add(answer.dstEquip);
    if constexpr (std::is_same_v<Answer, GCDressComderEquipRsp>) add(answer.bag);
    takeIn(records);
    if constexpr (std::is_same_v<Answer, GCIntensifyEquipRsp>) {
        // Works on a copy of the slot's data so that its other fields survive. It runs after
        // takeIn, when the piece is in its cell and setEqstreData can hand it the new level.
        EqstreData slot = getEqstreData(answer.equip.pos);
        slot.intensifyLevel = answer.intensifyLevel;
        slot.intensifyExp = answer.intensifyExp;
        setEqstreData(answer.equip.pos, std::move(slot));
    }
}

// ---- notices

void BagManager::openRare(ItemData& item) {
    // at throws for an unknown id, so only items that checkNotices has found in this map may be
    // queued as rare.
    openScreen(ItemRareTipsData{&item, RoleProp::needTipsRareMap.at(item.getItemId())});
}
void BagManager::openVanishing(ItemData& item) { openScreen(ItemVanishTipsData{&item}); }

void BagManager::checkNotices(ItemData& item, bool isNew) {
    // Only the first in the queue opens a screen. Later ones wait until closeNotice has removed
    // the one before them.
    auto tell = [&item](Notices& notices) {
        notices.items.push_back(&item);
        if (notices.items.size() == 1) notices.open(item);
    };
    if (isNew && RoleProp::needTipsRareMap.contains(item.getItemId())) tell(_rare);
    std::int64_t left = subClamped(item.getVanishTime(), the<SchedulerCaller>().getServerTime());
    // A vanish time of up to a year is a duration and has no end date to warn of. Otherwise the
    // warning comes with 86400 seconds or less to go: 86400 left is told, 86401 is not yet.
    if (item.getVanishTime() <= LongestDuration || left <= 0 || left > TellsOfEnd ||
        !RoleProp::vanishDataMap.contains(item.getItemId()))
        return;
    // This runs at every update of a bag item, and the set of ids keeps the same one from being
    // told again.
    if (_toldVanishing.insert(item.getSId()).second) tell(_vanishing);
}

void BagManager::closeNotice(Notices& notices, const ItemData* item) {
    // The next notice opens only if something was removed, so closing the same item a second time
    // does nothing.
    if (std::erase_if(notices.items, [item](const auto& told) { return told.get() == item; }) && !notices.items.empty())
        notices.open(*notices.items.front());
}

void BagManager::onScreenUnloaded(const std::string& screen) {
    for (Notices* notices : {&_rare, &_vanishing}) {
        if (screen != notices->screen || notices->items.empty()) continue;
        // Covers a screen that went away without closeNotice being called. The check when the
        // timer fires matters: if the notice was closed properly in the meantime, another item is
        // in front and must not be skipped. The name includes the screen, so the two queues don't
        // share a timer.
        the<SchedulerCaller>().addCaller(NoticeTimer + screen,
                                         {this,
                                          [this, notices, told = notices->items.front()] {
                                              if (!notices->items.empty() && notices->items.front() == told)
                                                  closeNotice(*notices, told.get());
                                          }},
                                         1, 0);
    }
}

// ---- using and wearing

void BagManager::useItem(int pos, int count) { request(CGUseItemReq{pos, count}); }
void BagManager::dressEquip(int pos) { request(CGDressEquipReq{pos}); }
void BagManager::unDressEquip(int slot, int bagType) { request(CGUndressEquipReq{bagType, slot}); }

bool BagManager::canUseItemByCareer(ItemId itemId) const {
    const ItemConfig* cfg = getCfg(itemId);
    // The career in the table goes before the one held in the item's id, which is only asked when
    // the table gives none.
    int career = cfg && cfg->career ? cfg->career : getEquipCareer(itemId);
    int own = int(the<RoleManager>().getProp(RoleProp::career));
    // Careers 0 and 9 suit everybody, and a player whose own career is still 0 is refused nothing.
    return career == 0 || career == 9 || own == 0 || career == own;
}

// Gives the first reason that applies, and an empty text if the item can be used. The item must be
// in the table before the other limits can be read, so that is tested first.
std::string BagManager::whyNotUsable(const ItemData& item) const {
    const ItemConfig* cfg = getCfg(item.getItemId());
    auto& role = the<RoleManager>();
    if (!cfg) return L("bag_item_unknown");
    if (!canUseItemByCareer(item.getItemId())) return L("bag_item_career");
    if (checkItemInvalid(item.getVanishTime())) return L("bag_item_over");
    if (auto locked = getItemCanUseTimeDesc(cfg->lockTime)) return *locked;
    // The stricter of the two levels counts: a useLevel of 50 and a minLevel of 80 ask for 80.
    int level = std::max(cfg->useLevel, cfg->minLevel);
    if (role.getAllLevel() < level) return L("bag_item_level", RoleManager::levelText(level));
    if (role.getTransLevel() < cfg->transLevel) return L("bag_item_trans", cfg->transLevel);
    // The fly step is only asked for when the item sets no minLevel.
    if (cfg->minLevel <= 0 && role.getProp(RoleProp::flyStep) < cfg->flyupLevel)
        return L("bag_item_flystep", cfg->flyupLevel);
    return {};
}

bool BagManager::checkItemInvalid(std::int64_t vanishTime) const {
    // Durations of up to a year are never over, since they aren't dates that could be compared
    // with the server's time.
    return vanishTime > LongestDuration && vanishTime <= the<SchedulerCaller>().getServerTime();
}

std::optional<std::string> BagManager::getItemLeftTimeDesc(std::int64_t vanishTime) const {
    // No vanish time gives no text at all, while one that has passed gives the text for an item
    // that is over.
    if (vanishTime == 0) return std::nullopt;
    std::int64_t left =
        vanishTime <= LongestDuration ? vanishTime : vanishTime - the<SchedulerCaller>().getServerTime();
    return left > 0 ? leftText(left) : L("bag_item_over");
}

std::optional<std::string> BagManager::getItemCanUseTimeDesc(std::int64_t lockTime) const {
    std::int64_t left = lockTime - the<SchedulerCaller>().getServerTime();
    // Nothing is returned once the lock is past, and whyNotUsable takes that as leave to go on.
    if (lockTime == 0 || left <= 0) return std::nullopt;
    return L("bag_item_locked", leftText(left));
}

ItemId BagManager::getCoinToItemId(int currency) { return coinOf(currency); }

// These four read parts of the id that only equipment has, so other items give 0. For the career
// this 0 means that everybody may use the item.
int BagManager::getEquipLevel(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::levelOf(itemId) / 10 : 0; }
int BagManager::getEquipPos(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::slotOf(itemId) : 0; }
int BagManager::getEquipQuality(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::qualityOf(itemId) : 0; }
int BagManager::getEquipCareer(ItemId itemId) { return ObjType::isEquip(itemId) ? ObjType::careerOf(itemId) : 0; }

// ---- comparing

double BagManager::getQualityAttrLevel(int key) {
    const AttrWeightConfig* row = require<AttrWeightConfig>().find(key);
    // An attribute without a row counts with its plain value.
    return row ? row->weight : 1;
}

double BagManager::power(const std::vector<ItemAttr>& attrs, bool worn, const BattleRecord* battle) {
    double sum = 0;
    for (const ItemAttr& attr : attrs) {
        if (attr.value <= 0) continue;
        // Keys above 1000 are percentages of the attribute 1000 below, in ten-thousandths. Key
        // 1005 with the value 500 is 5% of attribute 5: it is turned into points first and then
        // weighed with the weight of 5.
        bool isPercent = attr.key > PercentKeys;
        std::int64_t points =
            isPercent ? the<RoleManager>().getAttrValueByAddPercent(attr.key, double(attr.value) / 10000, worn, battle)
                      : attr.value;
        sum += double(points) * getQualityAttrLevel(isPercent ? attr.key - PercentKeys : attr.key);
    }
    return sum;
}

double BagManager::equipPower(const ItemData& item) {
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    // An item that brings no base attributes of its own is valued by those in the table, so it
    // doesn't seem worthless beside a worn piece.
    const auto& base = item.getBaseAttrList().empty() && cfg ? cfg->attr : item.getBaseAttrList();
    return power(base) + power(item.getExtraAttrList()) + power(item.getLevelAttrList()) +
           power(item.getFairyAttrList());
}

ItemData* BagManager::getChangeTargetEquipData(const ItemData& item) const {
    ItemId id = item.getItemId();
    // A piece is compared with whatever is worn in the slot its id names, which may be nothing.
    return getEquipData(wornBagType(id), getEquipPos(id));
}

BagManager::WornPair BagManager::getTheSameFlyRing(ItemId itemId) const {
    int slot = getEquipPos(itemId);
    return {getEquipData(GameDef::BAGTYPE_Fly_EQUIP, slot), getEquipData(GameDef::BAGTYPE_Fly_EQUIP_KID, slot)};
}

BagManager::Comparison BagManager::checkEquipState(const ItemData& item) const {
    if (!ObjType::isEquip(item.getItemId()) || ObjType::isSoldierEquip(item.getItemId())) return {};
    // Settled before any power is worked out, so a strong piece for another career never shows as
    // Better.
    if (!canUseItemByCareer(item.getItemId())) return {EquipState::NotForMe, 0};
    const ItemData* worn = getChangeTargetEquipData(item);
    // An empty slot counts as 0, so the whole power is the gain. A piece of 1200 against a worn
    // one of 1500 gives -300 and is Worse.
    double gain = equipPower(item) - (worn ? equipPower(*worn) : 0);
    return {gain > 0 ? EquipState::Better : gain < 0 ? EquipState::Worse : EquipState::Same, gain};
}

BagManager::Comparison BagManager::isGoodThings(const ItemData& item) const {
    Comparison compared = checkEquipState(item);
    // A better piece that can't be used yet is answered like no comparison at all.
    return compared.state == EquipState::Better && canUseItem(item) ? compared : Comparison{};
}

// Nothing that is better than what the player wears.
std::map<int, BagManager::Sale> BagManager::getBagOnkeyRecycleMap() const {
    std::map<int, Sale> sales;
    for (const auto& [pos, item] : getBagItems()) {
        const ItemConfig* cfg = getCfg(item->getItemId());
        // Only Better keeps a piece back, so equipment for another career can be sold.
        bool isWanted = checkEquipState(*item).state == EquipState::Better;
        if (cfg && !cfg->sellQuick.empty() && cfg->sellPriceValue > 0 && !isWanted)
            sales[pos] = {item.get(), cfg->sellPriceValue * item->getCount(), cfg};
    }
    return sales;
}

} // namespace zk
