/*
 * Builds the category tree of the market's buying page and keeps the list of goods that match the
 * last choice. Each way of choosing ends in a predicate handed to find, which stores it; findAgain
 * runs it over the goods on sale and sorts the result by price. An empty predicate stands for the
 * collected goods instead. Because the predicate is kept, the same search can be repeated when the
 * goods change.
 */
#include "module/modules/ConsignModule/BuyPanelProcessor.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Trade.h"

#include <algorithm>

namespace zk {

namespace {

constexpr int GroupStep = 10000;
constexpr ItemId SoldierEquip = 0x1F000000, Soldiers = 0x21000000;
constexpr int SoldierSlots = 6, LeastSoldier = 2, BestSoldier = 5;
constexpr std::size_t SoldiersAt = 4; // categories before them

} // namespace

// ---- categories

BuyPanelProcessor::BuyPanelProcessor() {
    // _conditions has no initialiser of its own, so it must be filled before valueOf reads it.
    // showNothing then stores a predicate that refuses everything, since an empty one would list
    // the collected goods.
    restConditions();
    showNothing();
    _types.push_back({L("consign_buy_interest"), ConsignManager::SELECT_COLLECT_TYPE});
    for (const auto& [key, row] : require<ConsignTypeConfig>()) {
        // Rounds down to the group: 20003 gives 20000. A new group opens whenever this differs
        // from the last one, so the rows of a group must follow each other in the table.
        std::int64_t top = key.number - key.number % GroupStep;
        if (_types.back().selectType != ConsignManager::SELECT_OTHER_TYPE || _types.back().objType != top)
            _types.push_back({row.name, ConsignManager::SELECT_OTHER_TYPE, top});
        // The row whose number is the group itself only gives the name; the others become its
        // parts.
        if (key.number != top) _types.back().stypelist.push_back({key.number, row.name});
    }
    Type gear{L("BuyPanelProcessor_mingJiangZhuangBei"), ConsignManager::SELECT_ITEM_TYPE, SoldierEquip};
    for (int slot = 1; slot <= SoldierSlots; ++slot) {
        // The slot goes into the bits from 20 up: slot 1 gives 0x1F100000, slot 6 gives
        // 0x1F600000.
        ItemId code = SoldierEquip | ItemId(slot) << 20;
        gear.stypelist.push_back({code, GameUtil::getSoldierEquipPosName(code)});
    }
    std::string soldier = L("BuyPanelProcessor_mingJiang");
    Type soldiers{soldier, ConsignManager::SELECT_ITEM_TYPE, Soldiers};
    for (int quality = LeastSoldier; quality <= BestSoldier; ++quality)
        soldiers.stypelist.push_back({Soldiers | ItemId(quality), GameUtil::getQualityColorName(quality) + soldier});
    // With a short table the two go to the end, as an iterator past it would be invalid.
    auto at = _types.begin() + std::ptrdiff_t(std::min(_types.size(), SoldiersAt));
    _types.insert(at, {gear, soldiers});
}

const BuyPanelProcessor::Type& BuyPanelProcessor::setCurTag(int tag) {
    // _types holds at least the collected goods, so the range is not empty and current() has an
    // element to return.
    _tag = std::clamp(tag, 1, int(_types.size()));
    return current();
}

// ---- what is listed

void BuyPanelProcessor::find(Fits fits) {
    _fits = std::move(fits);
    findAgain();
}

void BuyPanelProcessor::findAgain() {
    _items.clear();
    if (!_fits) _items = the<ConsignManager>().getCollectItems();
    else
        std::ranges::copy_if(the<ConsignManager>().getConsignItems(), std::back_inserter(_items),
                             [this](const ConsignItem& item) {
                                 // The player's own goods are left out here; the collected list
                                 // above is taken as it is.
                                 return item.playerId != the<RoleManager>().getPlayerId() && _fits(item);
                             });
    sort();
}

void BuyPanelProcessor::sort() {
    // Stable, so goods of equal price keep their order; both directions compare strictly, as a
    // sort requires.
    std::ranges::stable_sort(_items, [this](const ConsignItem& one, const ConsignItem& other) {
        return _isAscending ? one.price < other.price : one.price > other.price;
    });
}

void BuyPanelProcessor::showConsignItemsOther(int key) {
    find([key](const ConsignItem& item) { return the<ConsignManager>().getConsignType(item.itemData.itemId) == key; });
}

void BuyPanelProcessor::showConsignItems(ItemId code, bool isQuick) {
    std::vector<int> attributes; // that it must have
    // A condition left at "none" yields -1 and adds nothing. All the attributes gathered must be
    // on the item, and choosing one twice asks no more than once.
    for (Condition one : {peerless1, peerless2, peerless3})
        if (int key = valueOf(one); key > 0 && !isQuick) attributes.push_back(key);
    find([=](const ConsignItem& item) {
        return fits(item.itemData, code, isQuick) && std::ranges::all_of(attributes, [&](int key) {
                   return std::ranges::count(item.itemData.extraAttrList, key, &ItemAttr::key) > 0;
               });
    });
}

bool BuyPanelProcessor::fits(const ItemRecord& item, ItemId code, bool isQuick) {
    constexpr ItemId Level = 0xFF0, Quality = 0xF000;
    ItemId id = item.itemId;
    if (ObjType::isSoldier(code)) {
        // A soldier's quality is read from its configuration, while the wanted one sits in the
        // lowest four bits of the code: 0x21000003 asks for quality 3.
        const ItemConfig* cfg = ObjType::isSoldier(id) ? the<BagManager>().getCfg(id) : nullptr;
        return cfg && cfg->quality == int(code & 0xF);
    }
    if (!ObjType::isEquip(code)) return false;
    if (ObjType::isSoldierEquip(id)) return ObjType::getSecondType(id) == ObjType::getSecondType(code);
    if (ObjType::getThirdType(id) != ObjType::getThirdType(code)) return false;
    ItemId told = (code & Level ? Level : 0) | (isQuick ? 0 : Quality); // level 0 is any
    // XOR leaves the bits that differ. Low bits 0x3280 against 0x4280 differ in 0x7000, within
    // Quality: a full search refuses the item, a quick one accepts it.
    return !((id ^ code) & told);
}

// ---- the search for equipment

const std::vector<int>& BuyPanelProcessor::getMenu(Condition condition) {
    static const std::vector<int> Slots{1, 4, 3, 2, 7, 8, 9, 10}, Careers{1, 2}, Qualities{1, 2, 3, 4, 5},
        Levels{0, 40, 50, 60, 70, 80, 90, 100, 110, 120, 130, 140},
        Attributes{-1, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
    switch (condition) {
    case equipType: return Slots;
    case career: return Careers;
    case equipQuality: return Qualities;
    case equipLevel: return Levels;
    default: return Attributes;
    }
}

std::string BuyPanelProcessor::nameOf(Condition condition, int value) {
    switch (condition) {
    // The name is looked up by an id, so one is made with nothing but the place in it.
    case equipType: return GameUtil::getEquipPosName(ObjType::equip(value, 0, 0, 0));
    case career: return GameUtil::getEquipTypeName(value);
    case equipQuality: return GameUtil::getQualityColorName(value);
    case equipLevel: return GameUtil::getEquiptLevelStr(value);
    default: return value < 0 ? L("SearchPop_wu") : GameUtil::getAttrNameByKey(value);
    }
}

int BuyPanelProcessor::valueOf(Condition condition) const {
    const auto& menu = getMenu(condition);
    // Places count from 1 and setCondition stores them unchecked, hence the clamp. For equipType,
    // place 2 gives 4 and place 99 gives the last value, 10.
    return menu[std::size_t(std::clamp(_conditions[condition], 1, int(menu.size())) - 1)];
}

void BuyPanelProcessor::doSearch() {
    showConsignItems(ObjType::equip(valueOf(equipType), valueOf(career), valueOf(equipQuality), valueOf(equipLevel)),
                     false);
}

} // namespace zk
