/*
 * Gives the attributes, limits and costs of forging and keeps the red dots that show where
 * something can be done. Changes of equipment or of opened functions lead to checkRedWidget, which
 * runs a test on each worn piece, page by page, through check. The slots found are kept in _red by
 * page, and the forge icon is lit while any page has one. A page in _blocked keeps its old slots
 * until it is released, and then everything is checked again.
 */
#include "state/item/ForgeManager.h"

#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Bag.h"
#include "events/Forge.h"
#include "events/Main.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MANAGER(ForgeManager)
ZK_IN_GAME(11, [] { the<ForgeManager>().checkRedWidget(); })

namespace {

constexpr int ForgeIcon = 162, FlyUp = 380;
constexpr int LevelsForQuality = 20; // so much further a piece of the next quality can be intensified
constexpr int LevelsForFlyStep = 10;
constexpr int BestQuality = 7;

} // namespace

void ForgeManager::registerAll(bool isRegister) {
    registerCmd(&ForgeManager::onGCAddEquipGemRsp, isRegister);
    registerCmd(&ForgeManager::onGCDecEquipGemRsp, isRegister);
    registerCmd(&ForgeManager::onGCEquipSuiltRsp, isRegister);
    addEvent(EventName::DRESS_EQUIP_CHANGE_EVENT, &ForgeManager::checkRedWidget, isRegister);
    addEvent(EventName::UPDATE_FUNC_EVENT, &ForgeManager::checkRedWidget, isRegister);
}

void ForgeManager::clear() {
    _selectedPage = type_intensify;
    _red.clear();
    _blocked.clear();
}

std::vector<ItemData*> ForgeManager::getNormalEquipList(const std::map<int, Ref<ItemData>>& equips) const {
    std::vector<ItemData*> pieces;
    for (const auto& [slot, item] : equips)
        if (slot <= GameDef::TREASURE) pieces.push_back(item.get());
    return pieces;
}

// ---- intensifying

IntensifyConfig* ForgeManager::getIntensifyCfg(int level) const { return require<IntensifyConfig>().find(level); }
int ForgeManager::getEquipIntensifyMax(ItemId itemId) const {
    return std::min(int(require<IntensifyConfig>().size()), BagManager::getEquipQuality(itemId) * LevelsForQuality);
}

std::vector<ItemAttr> ForgeManager::getIntensifyAttrList(ItemId itemId, int level) const {
    std::vector<ItemAttr> attrs;
    const IntensifyAttrConfig* cfg = require<IntensifyAttrConfig>().find(BagManager::getEquipPos(itemId));
    if (!cfg || level <= 0) return attrs;
    for (const ItemAttr& each : cfg->attr) attrs.push_back({.key = each.key, .value = each.value * level});
    return attrs;
}

std::map<int, std::int64_t> ForgeManager::getIntensifyAttrMap(ItemId itemId, int level) const {
    std::map<int, std::int64_t> values;
    for (const ItemAttr& attr : getIntensifyAttrList(itemId, level)) values[attr.key] = attr.value;
    return values;
}

// ---- advancing, refining, washing

EquipAdvanceConfig* ForgeManager::getAdvanceCfg(ItemId itemId) const {
    return require<EquipAdvanceConfig>().find(itemId);
}

std::vector<ItemAttr> ForgeManager::getRefineAttrList(const std::map<int, int>& burnishMap) const {
    const auto& gains = requireRecord<EquipAttrOtherConfig>().burnishAttr;
    std::vector<ItemAttr> attrs{{.key = RoleProp::attack}, {.key = RoleProp::defense}, {.key = RoleProp::maxHp}};
    for (std::size_t i = 0; i < std::min(attrs.size(), gains.size()); ++i)
        if (auto level = burnishMap.find(int(i) + 1); level != burnishMap.end())
            attrs[i].value = gains[i] * level->second;
    return attrs;
}

ItemId ForgeManager::getRefineMaterialItemId(int index) const {
    const auto& materials = requireRecord<EquipAttrOtherConfig>().burnishId;
    return index >= 1 && index <= int(materials.size()) ? materials[std::size_t(index) - 1] : 0;
}

std::vector<ItemAttr> ForgeManager::getWashAttrList(const std::vector<ItemAttr>& washed) const {
    std::vector<ItemAttr> attrs;
    for (const ItemAttr& each : washed)
        if (const WashKeyConfig* cfg = require<WashKeyConfig>().find(each.value))
            attrs.push_back({.key = cfg->key, .value = cfg->value, .quality = cfg->star});
    return attrs;
}
int ForgeManager::getQulityBuyWashStar(int star) { return std::clamp(star / 2 + star % 2 + 1, 1, BestQuality); }

// ---- flying equipment

std::vector<ItemAttr> ForgeManager::getFlyEquipBaseAttrList(const ItemData& item, bool forPower) const {
    std::vector<ItemAttr> attrs = item.getExtraAttrList();
    if (forPower)
        std::erase_if(attrs, [](const ItemAttr& attr) {
            return attr.value < 0 || the<GrowthSystemManager>().getSystemStep(attr.quality) < attr.level;
        });
    return attrs;
}

bool ForgeManager::getFlyEquipOpen(int level) const {
    const FuncConfig* cfg = the<FuncManager>().getFuncCfg(FlyUp);
    return cfg && level >= cfg->limit;
}
bool ForgeManager::getFlyEquipForgeOpen() const { return the<FuncManager>().getFuncState(FlyUp); }
int ForgeManager::getFlyEquipIntensifyMaX(int flyStep) { return std::clamp(flyStep, 0, 1000) * LevelsForFlyStep; }

int ForgeManager::getImmFairyAttrLevel(const std::vector<ItemAttr>& fairyAttrs) {
    int grade = 0;
    for (const ItemAttr& attr : fairyAttrs) grade = std::max(grade, attr.quality);
    return grade;
}

// ---- red dots

// Up to its next level: a single try he could nearly always pay for.
bool ForgeManager::canIntensify(const ItemData& worn) const {
    const EqstreData& slot = worn.getEqstreData();
    const IntensifyConfig* next = getIntensifyCfg(slot.intensifyLevel);
    if (worn.getPos() > GameDef::SHOE || !next || slot.intensifyLevel >= getEquipIntensifyMax(worn.getItemId()))
        return false;
    double tries = std::ceil((double(next->fullExp) - slot.intensifyExp) / std::max(1, next->addExp));
    return double(the<RoleManager>().getProp(RoleProp::tael)) >= double(next->tael) * std::max(1., tries);
}

bool ForgeManager::canAdvance(const ItemData& worn) const {
    const EquipAdvanceConfig* cfg = getAdvanceCfg(worn.getItemId());
    return cfg && the<BagManager>().getItemCount(worn.getItemId()) >= cfg->bagCount;
}

bool ForgeManager::check(int page, bool (ForgeManager::*can)(const ItemData& worn) const) {
    std::set<int>& slots = _red[page];
    if (_blocked.contains(page)) return !slots.empty();
    slots.clear();
    bool isOpen = the<FuncManager>().getFuncState(openFunction(typeList(page)));
    for (const ItemData* worn : getNormalEquipList(the<BagManager>().getEquips()))
        if (isOpen && (this->*can)(*worn)) slots.insert(worn->getPos());
    the<RedPointManager>().markIcon(
        ForgeIcon, std::any_of(_red.begin(), _red.end(), [](const auto& red) { return !red.second.empty(); }));
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, page);
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_CHECK_FORGE_RED_END, page);
    return !slots.empty();
}

void ForgeManager::setBlockCheckRed(int page, bool on) {
    if (on) _blocked.insert(page);
    else if (_blocked.erase(page)) checkRedWidget();
}

bool ForgeManager::checkCanForgeWidget(bool, int) {
    bool can = check(type_intensify, &ForgeManager::canIntensify);
    the<ElevateTipsManager>().setTips("intensify", can);
    bool suits = check(type_equipSuit, &ForgeManager::canSuit),
         advances = check(type_advance, &ForgeManager::canAdvance);
    return can || suits || advances;
}

bool ForgeManager::checkCanGemMountWidget(bool, int) {
    bool can = check(type_gemmounting, &ForgeManager::canMountGem);
    the<ElevateTipsManager>().setTips("gem", can);
    return can;
}

void ForgeManager::checkRedWidget() {
    checkCanForgeWidget();
    checkCanGemMountWidget();
}

} // namespace zk
