#include "state/item/ForgeManager.h"

#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Forge.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ForgeManager)

namespace {

constexpr int ForgeIcon = 162;
constexpr int LevelsForQuality = 20; // so much further a piece of the next quality can be intensified
constexpr int Holes = 3, VipHole = 4, VipForHole = 4;
enum GemType : int { Red = 1, Blue = 2 };

} // namespace

void ForgeManager::registerAll(bool isRegister) {
    registerCmd(&ForgeManager::onGCAddEquipGemRsp, isRegister);
    registerCmd(&ForgeManager::onGCDecEquipGemRsp, isRegister);
    registerCmd(&ForgeManager::onGCEquipSuiltRsp, isRegister);
}

void ForgeManager::clear() {
    _red.clear();
    _blocked.clear();
}

std::vector<ItemAttr> ForgeManager::getIntensifyAttrList(int slot, int level) const {
    const IntensifyAttrConfig* cfg = level > 0 ? require<IntensifyAttrConfig>().find(slot) : nullptr;
    std::vector<ItemAttr> attrs;
    if (cfg)
        for (const ItemAttr& each : cfg->attr) attrs.push_back({.key = each.key, .value = each.value * level});
    return attrs;
}

IntensifyConfig* ForgeManager::getIntensifyCfg(int level) const { return require<IntensifyConfig>().find(level); }
int ForgeManager::getEquipIntensifyMax(ItemId itemId) const {
    return std::min(int(require<IntensifyConfig>().size()), BagManager::getEquipQuality(itemId) * LevelsForQuality);
}
GemConfig* ForgeManager::getGemCfg(ItemId gemId) const { return require<GemConfig>().find(gemId); }

// What strikes takes red gems, what shields takes blue ones.
int ForgeManager::gemTypeOf(int slot) {
    constexpr int Striking[] = {GameDef::WEAPON, GameDef::NECKLACE, GameDef::SHOUZHUO, GameDef::RING, GameDef::HAND};
    return std::find(std::begin(Striking), std::end(Striking), slot) != std::end(Striking) ? Red : Blue;
}

bool ForgeManager::isItemDataHasGem(const ItemData& item) const {
    return std::any_of(item.getGemIdMap().begin(), item.getGemIdMap().end(),
                       [](const auto& gem) { return gem.second != 0; });
}

int ForgeManager::getImmFairyAttrLevel(const std::vector<ItemAttr>& fairyAttrs) {
    int grade = 0;
    for (const ItemAttr& attr : fairyAttrs) grade = std::max(grade, attr.quality);
    return grade;
}

// ---- what has been made

void ForgeManager::setGem(int slot, int hole, ItemId gemId) {
    EqstreData data = the<BagManager>().getEqstreData(slot);
    if (gemId) data.gemMap[hole] = gemId;
    else data.gemMap.erase(hole);
    the<BagManager>().setEqstreData(slot, std::move(data));
}

void ForgeManager::onGCEquipSuiltRsp(const GCEquipSuiltRsp& forged) {
    EqstreData data = the<BagManager>().getEqstreData(forged.pos);
    data.suitType = forged.type;
    the<BagManager>().setEqstreData(forged.pos, std::move(data));
}

// ---- red dots

bool ForgeManager::canIntensify(const ItemData& worn) const {
    int level = worn.getEqstreData().intensifyLevel;
    const IntensifyConfig* next = getIntensifyCfg(level + 1);
    if (!next || level >= getEquipIntensifyMax(worn.getItemId()) ||
        the<RoleManager>().getProp(RoleProp::tael) < next->tael)
        return false;
    return !next->item.itemId || the<BagManager>().getItemCount(next->item.itemId) >= next->item.count;
}

// An open hole is empty, or holds a lesser gem of the same kind than the bag.
bool ForgeManager::canMountGem(const ItemData& worn) const {
    const auto& mounted = worn.getEqstreData().gemMap;
    int holes = the<RoleManager>().getProp(RoleProp::vipLevel) >= VipForHole ? VipHole : Holes;
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        ItemId gem = item->getItemId();
        const GemConfig* cfg = ObjType::isGem(gem) ? getGemCfg(gem) : nullptr;
        if (!cfg || (cfg->gemType == Red) != (gemTypeOf(worn.getPos()) == Red)) continue;
        for (int hole = 1; hole <= holes; ++hole) {
            auto present = mounted.find(hole);
            if (present == mounted.end() || !present->second ||
                (present->second >> 8 == gem >> 8 && present->second < gem))
                return true;
        }
    }
    return false;
}

bool ForgeManager::check(int page, bool (ForgeManager::*can)(const ItemData& worn) const) {
    std::set<int>& slots = _red[page];
    if (_blocked.contains(page)) return !slots.empty();
    slots.clear();
    for (const auto& [slot, worn] : the<BagManager>().getEquips())
        if (slot <= GameDef::TREASURE && (this->*can)(*worn)) slots.insert(slot);
    the<RedPointManager>().markIcon(
        ForgeIcon, std::any_of(_red.begin(), _red.end(), [](const auto& red) { return !red.second.empty(); }));
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, page);
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_CHECK_FORGE_RED_END, page);
    return !slots.empty();
}

void ForgeManager::setBlockCheckRed(int page, bool on) {
    on ? void(_blocked.insert(page)) : void(_blocked.erase(page));
}

bool ForgeManager::checkCanForgeWidget(bool, int) {
    bool can = check(type_intensify, &ForgeManager::canIntensify);
    the<ElevateTipsManager>().setTips("intensify", can);
    return can;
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
