/*
 * Puts fashions, skins and suits into one catalogue and answers for any entry whether the player
 * has it, wears it or can get it. Questions about fashions go to FashionManager and those about
 * skins to SkinManager; suits are judged here, from the ids the server has confirmed and the state
 * of their parts. The catalogue is built once from the tables, while ownership is asked for anew
 * on every call. New looks, item changes and the in-game hook end in updateRedWind, which marks
 * the icons.
 */
#include "state/growth/ChangeSkinManager.h"

#include "core/InGame.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "protocol/Mount.h"
#include "protocol/ObjType.h"
#include "state/growth/FashionManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"
#include "state/item/Attrs.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ChangeSkinManager)
ZK_IN_GAME(13, [] { the<ChangeSkinManager>().updateRedWind(); })
ZK_SPENDS(CGVaryChipDevourReq, GCVaryChipDevourRsp)
ZK_SPENDS(CGConvertVaryItemReq, GCConvertVaryItemRsp)
ZK_SPENDS(CGActivateVarySuitReq, GCActivateVarySuitRsp)

void ChangeSkinManager::registerAll(bool isRegister) {
    registerCmd(&ChangeSkinManager::onGCVaryChipDevourRsp, isRegister);
    registerCmd(&ChangeSkinManager::onGCActivateVarySuitRsp, isRegister);
    registerCmd(&ChangeSkinManager::onGCObjFootmarkNotify, isRegister);
    // The managers that store a new skin or fashion have to handle the same message first. Run
    // earlier, updateRedWind would judge the looks by the old state and miss a suit that has just
    // become complete.
    constexpr int AfterTheOthers = MsgManager::MSG_STATE_LEVEL - 1;
    registerCmd(&ChangeSkinManager::onNewLook<GCActivateVaryNotify>, isRegister, AfterTheOthers);
    registerCmd(&ChangeSkinManager::onNewLook<GCAddFashionNotify>, isRegister, AfterTheOthers);
    addEvent(EventName::SHOW_GET_ITEM_TIPS, &ChangeSkinManager::onItemChange, isRegister);
}

// The catalogue in _entries stays, since it is built from tables and holds nothing of the
// player's.
void ChangeSkinManager::clear() {
    _suits.clear();
    _level = {};
}

// Of anybody in the scene.
void ChangeSkinManager::onGCObjFootmarkNotify(const GCObjFootmarkNotify& worn) {
    if (WorldObj* obj = the<WorldManager>().getObj(worn.objId)) obj->updateFiled("footmarkId", worn.footmarkId);
}

// ---- the lines

std::vector<GrowthvaryMenu> ChangeSkinManager::getShowGrowthvaryMenuCfg() const {
    std::vector<GrowthvaryMenu> menu{{0, L("changeskin_fashion")}};
    std::set<int> types;
    for (const auto& [key, skin] : require<GrowthvaryConfig>()) types.insert(skin.type);
    for (int type : types) menu.push_back({type, L("growth_name_" + std::to_string(type))});
    menu.push_back({GrowthvaryEntry::Suits, L("changeskin_suit")});
    if (isSkinUpOpen()) menu.push_back({LevelUp, L("changeskin_level_up")});
    return menu;
}

// Built on the first call and then returned as it is. Of the pointers fashion, skin and suit, an
// entry gets the one for the table it comes from, and updateRedWind tells skins by that.
const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& ChangeSkinManager::getGrowthvaryCfgMap() {
    if (!_entries.empty()) return _entries;
    auto add = [this](int type, std::int64_t id, const std::string& name, ItemId itemId) {
        Ref<GrowthvaryEntry> entry = new GrowthvaryEntry;
        entry->id = int(id);
        entry->type = type;
        entry->name = name;
        entry->itemId = itemId;
        _entries[type].push_back(entry);
        return entry;
    };
    // The rows are bound by reference because the entries keep their addresses; a copy would be
    // gone after its turn of the loop.
    for (auto& [key, row] : require<FashionConfig>()) {
        if (!row.isFashion()) continue;
        auto entry = add(0, key.number, row.name, row.propId);
        entry->isFashon = true;
        entry->fashion = &row;
    }
    for (auto& [key, row] : require<GrowthvaryConfig>()) add(row.type, key.number, row.name, row.itemId)->skin = &row;
    for (auto& [key, row] : require<VarySuitConfig>())
        add(GrowthvaryEntry::Suits, key.number, row.name, row.titleItemId)->suit = &row;
    return _entries;
}

GrowthvaryEntry* ChangeSkinManager::getDefaulData() {
    for (const auto& [type, entries] : getGrowthvaryCfgMap())
        for (const Ref<GrowthvaryEntry>& entry : entries)
            if (checkSkinState(entry->id, entry->isFashon).has()) return entry.get();
    // A line exists only once an entry has been added to it, so front() is never called on an
    // empty list.
    return _entries.empty() ? nullptr : _entries.begin()->second.front().get();
}

std::vector<int> ChangeSkinManager::getChangeShowType() {
    std::vector<int> types;
    for (const auto& [type, entries] : getGrowthvaryCfgMap())
        if (type != GrowthvaryEntry::Suits) types.push_back(type);
    return types;
}

// Fashions are told by the flag, not by the id; other ids from GrowthvaryEntry::Suits up are
// suits. A suit counts as owned once the server has confirmed it, not when its parts are complete,
// and as worn when all parts are worn. In its condition a second value of 0 marks a part as a
// fashion.
SkinState ChangeSkinManager::checkSkinState(int id, bool isFashon) const {
    if (isFashon) return the<FashionManager>().checkSkinState(id);
    if (id < GrowthvaryEntry::Suits) return the<SkinManager>().checkSkinState(id);
    const VarySuitConfig* suit = require<VarySuitConfig>().find(id);
    if (!suit || !_suits.contains(id)) return {};
    bool isWorn = std::ranges::all_of(suit->condition, [this](const auto& part) {
        return checkSkinState(part.first, part.second == 0).state == SkinState::Worn;
    });
    return {isWorn ? SkinState::Worn : SkinState::Owned};
}

bool ChangeSkinManager::checkSkinCanCompound(int id, bool isFashon) const {
    if (isFashon) return the<FashionManager>().checkSkinCanCompound(id);
    return id < GrowthvaryEntry::Suits ? the<SkinManager>().canMake(id) : checkIsCanGetSuitSkin(id);
}

bool ChangeSkinManager::isReadyFor(const GrowthvaryConfig& skin) {
    return the<RoleManager>().getLevel() >= skin.condition.level &&
           the<GrowthSystemManager>().getSystemStep(skin.type) >= skin.condition.growthStep;
}

// Weapons can be covered in two ways, by a skin of their system or by a weapon fashion, so both
// are asked.
bool ChangeSkinManager::hidesForm(int growthType) const {
    return the<SkinManager>().getWornSkin(growthType) ||
           (growthType == GrowthSystemType::E_SHEN_BING && the<FashionManager>().getWearFashion().weaponId);
}

int ChangeSkinManager::getMaxCount(int type) {
    // The call must come before _entries is used: it fills that map and returns it, which makes
    // comparing with _entries.end() valid.
    auto found = getGrowthvaryCfgMap().find(type);
    return found == _entries.end() ? 0 : int(found->second.size());
}

int ChangeSkinManager::getOwnCount(int type) {
    auto found = getGrowthvaryCfgMap().find(type);
    if (found == _entries.end()) return 0;
    return int(std::count_if(found->second.begin(), found->second.end(), [this](const Ref<GrowthvaryEntry>& entry) {
        return checkSkinState(entry->id, entry->isFashon).has();
    }));
}

// The parts need to be owned, not worn. Once the suit itself is gained this turns false, which
// takes its red dot away.
bool ChangeSkinManager::checkIsCanGetSuitSkin(int suitId) const {
    const VarySuitConfig* suit = require<VarySuitConfig>().find(suitId);
    return suit && !_suits.contains(suitId) &&
           std::all_of(suit->condition.begin(), suit->condition.end(),
                       [this](const auto& part) { return checkSkinState(part.first, part.second == 0).has(); });
}

// ---- the level

int ChangeSkinManager::getVarylevelMax() const { return std::max(0, int(require<VaryLevelConfig>().size()) - 1); }

// Levels count from 0, so a table of 11 rows ends at level 10. The flag next adds 1 but stops at
// that end: level 3 reads row 4, level 10 reads row 10 again. The table holds percent, so 15
// becomes 0.15.
double ChangeSkinManager::getAddRate(bool next) const {
    int level = std::clamp(_level.varyLevel, 0, getVarylevelMax());
    return rowOrNone<VaryLevelConfig>(std::min(level + next, getVarylevelMax())).attrRate / 100.;
}

bool ChangeSkinManager::getIsExitGrowthSkin() const { return !the<SkinManager>().getOwned().empty(); }

std::vector<ItemAttr> ChangeSkinManager::getAllGrowthSkinProp() const {
    std::vector<ItemAttr> all;
    for (int skinId : the<SkinManager>().getOwned())
        if (const GrowthvaryConfig* skin = require<GrowthvaryConfig>().find(skinId)) addAttrs(all, skin->prop);
    return all;
}

std::vector<ItemData*> ChangeSkinManager::getCanEatItemDataList() const {
    std::set<ItemId> pieces, needed;
    for (const auto& [key, skin] : require<GrowthvaryConfig>()) {
        // A skin with an end time counts as not yet had, so its pieces are kept for getting it for
        // good.
        SkinState state = checkSkinState(int(key.number));
        (state.has() && !state.endTime ? pieces : needed).insert(skin.costItem.itemId);
    }
    // Skins may share a piece. If one of them is owned for good and another is lacking, the piece
    // is in both sets and must not be offered as food.
    for (ItemId piece : needed) pieces.erase(piece);
    std::vector<ItemData*> food;
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        if (pieces.contains(item->getItemId())) food.push_back(item.get());
    return food;
}

bool ChangeSkinManager::updateRedWind() {
    constexpr int Icon = 184, ShopIcon = 185;
    bool on = checkCanLevelUp(), canExchange = false;
    for (const auto& [type, entries] : getGrowthvaryCfgMap())
        for (const Ref<GrowthvaryEntry>& entry : entries) {
            // The loop does not stop at the first hit, because the shop's dot may depend on a
            // later entry. Fashions and suits have no skin row and light the main icon alone.
            bool can = checkSkinCanCompound(entry->id, entry->isFashon);
            on = on || can;
            canExchange = canExchange || (can && entry->skin);
        }
    the<RedPointManager>().markIcon(Icon, on);
    the<RedPointManager>().markIcon(ShopIcon, canExchange);
    return on;
}

// Fashions or pieces of a skin have come or gone.
void ChangeSkinManager::onItemChange(const ItemChangeEvent& change) {
    ItemId item = change.itemData.itemId;
    if (!item) return;
    auto skins = rowsOf<GrowthvaryConfig>();
    auto skin = std::ranges::find_if(skins, [item](const auto* row) { return row->costItem.itemId == item; });
    if (skin == skins.end() && !ObjType::isFashion(item)) return;
    // The dots are worked out before the event goes out, so listeners find them up to date. The
    // event carries the skin's type, or 0 for a fashion.
    updateRedWind();
    the<EventManager>().dispatchEvent(EventName::SKIN_ITEM_UPDATE,
                                      GrowthStateEvent{skin == skins.end() ? 0 : (*skin)->type});
}

} // namespace zk
