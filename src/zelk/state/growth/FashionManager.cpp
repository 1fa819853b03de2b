/*
 * Keeps the player's fashions, the worn pair and the two fashion levels as the server reports
 * them, and derives stars, costs, attributes and red dots from these and the tables. Requests
 * change nothing here; the state moves when the answer arrives, and most handlers then call
 * checkCanGemMountWidget to refresh the dots. Expired fashions stay in _fashions, so ownership has
 * to be asked through checkSkinState or getFashionStar, not by looking into the map.
 */
#include "state/growth/FashionManager.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/HeroIcon.h"
#include "state/item/Attrs.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FashionManager)
ZK_SPENDS(CGUpgradeFashionStarReq, GCUpgradeFashionStarRsp)
ZK_SPENDS(CGUpgradeFashionLevelReq, GCUpgradeFashionLevelRsp)

void FashionManager::registerAll(bool isRegister) {
    registerCmd(&FashionManager::onGCAddFashionNotify, isRegister);
    registerCmd(&FashionManager::onGCDressFashionRsp, isRegister);
    registerCmd(&FashionManager::onGCUpgradeFashionStarRsp, isRegister);
    registerCmd(&FashionManager::onGCUpgradeFashionLevelRsp, isRegister);
    registerCmd(&FashionManager::onGCPlayerDataUpdata, isRegister,
                MsgManager::MSG_STATE_LEVEL - 1); // he has it by then
}

// Levels start at 1, not 0. A waiting _onKnown is dropped as well, so it cannot run on the data of
// the next login.
void FashionManager::clear() {
    _fashions.clear();
    _worn = {};
    _levels[0] = _levels[1] = 1;
    _known = false;
    _onKnown = {};
}

void FashionManager::onGCAddFashionNotify(const GCAddFashionNotify& gained) {
    for (const FashionRecord& fashion : gained.fashionList) _fashions[fashion.fashionId] = fashion;
    _known = true;
    // The callback is taken out before it runs, so it fires once and may set a new one itself. By
    // then the fashions are stored and _known is true.
    if (auto known = std::exchange(_onKnown, {})) known();
    checkCanGemMountWidget();
}

void FashionManager::onGCDressFashionRsp(const GCDressFashionRsp& dressed) {
    _worn = {dressed.avatarId, dressed.weaponId};
    the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_MANAGER_HUAN_HUA_STATE,
                                      GrowthStateEvent{GrowthSystemType::E_SHEN_BING});
}

void FashionManager::onGCUpgradeFashionLevelRsp(const GCUpgradeFashionLevelRsp& levels) {
    // At least 1 even for an empty table, because clamp needs its upper bound not to be below the
    // lower. With 30 rows an answer of 0 becomes 1 and 31 becomes 30.
    int most = std::max(1, int(require<FashionLevelConfig>().size()));
    _levels[0] = std::clamp(levels.clothesFashionLevel, 1, most);
    _levels[1] = std::clamp(levels.weaponFashionLevel, 1, most);
    checkCanGemMountWidget();
}

void FashionManager::onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp& raised) {
    // Creates the record if the fashion is new, and leaves the end time of a known one alone.
    FashionRecord& fashion = _fashions[raised.fashionId];
    fashion.fashionId = raised.fashionId;
    fashion.fashionStar = raised.fashionStar;
    checkCanGemMountWidget();
}

void FashionManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Only the presence of the money in the message matters here; the amount is read from
    // RoleManager later, in isCanUpdateLevel.
    if (RoleManager::valueIn(changes, RoleProp::clothesFashionMoney) ||
        RoleManager::valueIn(changes, RoleProp::weaponFashionMoney))
        checkCanGemMountWidget();
}

// ---- the fashions

FashionConfig* FashionManager::getFashionCfg(int id) const {
    // The number may be a fashion's id or that of the item that gives it; the fashion's id goes
    // first. Rows without an item are never matched by item.
    if (FashionConfig* row = require<FashionConfig>().find(id)) return row;
    for (FashionConfig* row : rowsOf<FashionConfig>())
        if (row->propId && row->propId == ItemId(id)) return row;
    return nullptr;
}

std::vector<GrowthvaryMenu> FashionManager::getShowGrowthvaryMenuCfg() const {
    return {{0, L("fashion_clothes")}, {1, L("fashion_weapons")}};
}

const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& FashionManager::getGrowthvaryCfgMap() {
    if (!_entries.empty()) return _entries;
    for (auto& [key, row] : require<FashionConfig>()) {
        Ref<GrowthvaryEntry> entry = new GrowthvaryEntry;
        entry->id = int(key.number);
        entry->isFashon = row.isFashion();
        entry->type = row.type % 2 ? 0 : 1;
        entry->name = row.name;
        entry->itemId = row.propId;
        entry->fashion = &row;
        _entries[entry->type].push_back(entry);
    }
    return _entries;
}

GrowthvaryEntry* FashionManager::getDefaulData() {
    GrowthvaryEntry *any = nullptr, *owned = nullptr;
    for (const Ref<GrowthvaryEntry>& entry : getGrowthvaryCfgMap().at(0)) {
        if (!entry->isFashon) continue;
        if (entry->id == _worn.avatarId) return entry.get();
        if (!any) any = entry.get();
        if (!owned && checkSkinState(entry->id).has()) owned = entry.get();
    }
    return owned ? owned : any;
}

std::vector<int> FashionManager::getFashionList() const {
    std::vector<int> all;
    for (const auto& [key, row] : require<FashionConfig>())
        if (row.isFashion()) all.push_back(int(key.number));
    return all;
}

// Taking off sends 0 for the slot. _worn keeps its old value until onGCDressFashionRsp brings the
// new pair.
void FashionManager::wear(int id, bool on) {
    const FashionConfig* row = getFashionCfg(id);
    if (!row) return;
    bool isWeapon = row->type == int(FashionType::Weapon);
    CGDressFashionReq request;
    (isWeapon ? request.weaponId : request.avatarId) = on ? id : 0;
    this->request(request);
}

// The -1 for a missing or expired fashion differs from star 0, which is an owned one without a
// raise.
int FashionManager::getFashionStar(int id) const {
    auto own = _fashions.find(id);
    return own == _fashions.end() || !checkSkinState(id).has() ? -1 : std::clamp(own->second.fashionStar, 0, 99);
}

int FashionManager::getOwnedCount() const {
    return int(std::ranges::count_if(_fashions, [this](const auto& own) { return checkSkinState(own.first).has(); }));
}

SkinState FashionManager::checkSkinState(int id, bool) const {
    auto own = _fashions.find(id);
    // Runs only if the id is not a fashion's own, and then looks for an owned fashion that comes
    // from this item.
    for (auto it = _fashions.begin(); own == _fashions.end() && it != _fashions.end(); ++it)
        if (const FashionConfig* row = getFashionCfg(it->first); row && row->propId && row->propId == ItemId(id))
            own = it;
    if (own == _fashions.end()) return {};
    std::int64_t end = own->second.endTime;
    // An end time of 0 means for good. A fashion that ends exactly now has already expired.
    if (end > 0 && double(end) <= the<Clock>().now()) return {SkinState::Expired, end};
    bool isWorn = own->first == _worn.avatarId || own->first == _worn.weaponId;
    return {isWorn ? SkinState::Worn : SkinState::Owned, end};
}

bool FashionManager::checkSkinCanCompound(int id, bool) const {
    const FashionConfig* row = getFashionCfg(id);
    if (!row || !row->isFashion()) return false;
    // Getting a fashion and raising it are one rule: a missing one has star -1, so next is 0 and
    // costOf(0) is its price, while star 2 asks for costOf(3).
    int next = getFashionStar(id) + 1;
    return next <= row->maxStar() && the<BagManager>().getItemCount(row->propId) >= row->costOf(next);
}

bool FashionManager::isCanUpdateStar(FashionType type) const {
    auto all = getFashionList();
    // The ids come from the table itself, so getFashionCfg finds a row for each of them.
    return std::any_of(all.begin(), all.end(),
                       [&](int id) { return getFashionCfg(id)->type == int(type) && checkSkinCanCompound(id); });
}

std::int64_t FashionManager::getLevelCost(FashionType type) const {
    // The price stands in the row of the level to be reached: level 5 reads row 6. At the top
    // there is no such row, and the 0 returned makes isCanUpdateLevel refuse.
    const auto* next = require<FashionLevelConfig>().find(addClamped(getFashionLevel(type), 1));
    if (!next) return 0;
    return type == FashionType::Clothes ? next->clothesFashionCostNum : next->weaponFashionCostNum;
}

bool FashionManager::isCanUpdateLevel(FashionType type) const {
    int money = type == FashionType::Clothes ? RoleProp::clothesFashionMoney : RoleProp::weaponFashionMoney;
    std::int64_t cost = getLevelCost(type);
    return cost > 0 && the<RoleManager>().getProp(money) >= cost;
}

// Sums the owned fashions that can grow; the others are added in getPropartyList. If none is
// owned, the attributes of the first missing one are returned with value 0, so that the keys are
// still there to show.
std::vector<ItemAttr> FashionManager::getStarTotals(FashionType type) const {
    std::vector<ItemAttr> all, none;
    for (const auto& [key, row] : require<FashionConfig>()) {
        if (row.type != int(type) || row.growthType <= 0) continue;
        if (int star = getFashionStar(int(key.number)); star >= 0) addAttrs(all, row.attrsAt(star));
        else if (none.empty()) none = row.attrsAt(0);
    }
    for (ItemAttr& attr : none) attr.value = 0;
    return all.empty() ? none : all;
}

const std::vector<ItemAttr>& FashionManager::getLevelRates(FashionType type, int level) {
    // Static because a reference to it is returned, which must outlive the call.
    static const std::vector<ItemAttr> none;
    const FashionLevelConfig* row = require<FashionLevelConfig>().find(level);
    return !row ? none : type == FashionType::Clothes ? row->clothesFashionAttrRate : row->weaponFashionAttrRate;
}

std::vector<ItemAttr> FashionManager::raised(std::vector<ItemAttr> attrs, const std::vector<ItemAttr>& rates) {
    for (ItemAttr& attr : attrs)
        if (auto rate = std::ranges::find(rates, attr.key, &ItemAttr::key); rate != rates.end())
            attr.value = std::int64_t(double(attr.value) * (1 + double(rate->value) / 10000));
    return attrs;
}

std::vector<ItemAttr> FashionManager::getPropartyList() const {
    std::vector<ItemAttr> all;
    for (FashionType type : {FashionType::Clothes, FashionType::Weapon})
        addAttrs(all, raised(getStarTotals(type), getLevelRates(type, getFashionLevel(type))));
    // Fashions that do not grow give their star 0 attributes whatever their star, and the fashion
    // level does not raise them.
    for (const auto& [id, fashion] : _fashions)
        if (const FashionConfig* row = getFashionCfg(id); row && row->growthType <= 0 && getFashionStar(id) >= 0)
            addAttrs(all, row->attrsAt(0));
    // Removes the zero lines that getStarTotals returns for a type without owned fashions.
    std::erase_if(all, [](const ItemAttr& attr) { return !attr.value; });
    return all;
}

// ---- red dots

bool FashionManager::checkFashionRedWidget() const {
    return isCanUpdateStar(FashionType::Clothes) || isCanUpdateStar(FashionType::Weapon) ||
           isCanUpdateLevel(FashionType::Clothes) || isCanUpdateLevel(FashionType::Weapon);
}

// Both arguments are ignored. The icon and the page are told even when nothing can be raised, so
// that a dot that is no longer due goes out.
bool FashionManager::checkCanGemMountWidget(bool, int) {
    the<HeroIcon>().update();
    the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_FASON});
    return checkFashionRedWidget();
}

} // namespace zk
