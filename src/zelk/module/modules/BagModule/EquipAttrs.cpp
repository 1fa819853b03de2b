#include "module/modules/BagModule/EquipAttrs.h"

#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

static constexpr int MostLevel = 100000;

// Pieces carry them only where they differ from their kind.
static const std::vector<ItemAttr>& baseOf(const ItemData& piece) {
    const ItemConfig* cfg = the<BagManager>().getEquipCfg(piece.getItemId());
    return piece.getBaseAttrList().empty() && cfg ? cfg->attr : piece.getBaseAttrList();
}

Ref<ItemData> previewOfEquip(const ItemData& item) {
    Ref<ItemData> made = item.copy();
    const ItemConfig* cfg = the<BagManager>().getEquipCfg(item.getItemId());
    if (!cfg) return made;
    if (!made->getLevel()) made->setLevel(cfg->intensify);
    if (made->getBaseAttrList().empty()) made->setBaseAttrList(cfg->attr);
    if (made->getExtraAttrList().empty() && ObjType::isFlyEquip(item.getItemId()) && !cfg->attrRange.empty()) {
        constexpr int Most = 10;
        const AttrRange& range = cfg->attrRange.front();
        ItemAttr unrolled{.key = range.key, .value = -1, .quality = int(range.lowest), .level = int(range.highest)};
        made->setExtraAttrList(std::vector(std::size_t(std::clamp(cfg->extraRate, 0, Most)), unrolled));
    }
    return made;
}

EquipAttrs::EquipAttrs(const ItemData& piece, bool worn, int wearerLevel, const ItemData* gives)
    : isFlying(ObjType::isFlyEquip(piece.getItemId())) {
    // On ordinary pieces the slot holds what has been made of it.
    const EqstreData& slot = piece.getEqstreData();
    level = std::clamp(isFlying ? piece.getEquipLevel() : wearerLevel, 0, MostLevel);
    intensifyLevel = std::clamp(std::max(piece.getLevel(), isFlying ? 0 : slot.intensifyLevel), 0, MostLevel);
    gems = piece.getGemIdMap().empty() && !isFlying ? slot.gemMap : piece.getGemIdMap();
    refined = piece.getBurnishMap();
    std::vector<ItemAttr> washed = (gives ? *gives : piece).getLevelAttrList();
    if (gives) receive(piece, *gives);
    isFlying ? addFlying(piece, worn, washed) : addOrdinary(piece, worn, wearerLevel);
    for (const Section& section : sections) power += section.power;
}

void EquipAttrs::receive(const ItemData& piece, const ItemData& gives) {
    intensifyLevel = std::max(intensifyLevel, std::min(gives.getLevel(), MostLevel));
    if (isFlying) level = std::clamp(gives.getEquipLevel(), 0, MostLevel);
    for (auto [index, refinedTo] : gives.getBurnishMap())
        refined[index] = std::max(refined[index], std::min(refinedTo, the<ForgeManager>().getEquipRefineMax(piece)));
    gems = ForgeManager::getBetterGemInList({gems, gives.getGemIdMap()});
}

void EquipAttrs::add(Type type, std::vector<ItemAttr> attrs, bool worn) {
    constexpr double Most = 1e15; // whatever a server tells, the sum stays a number
    std::int64_t worth = std::int64_t(std::floor(std::clamp(GameUtil::getPowerByAttr(attrs, worn), -Most, Most)));
    if (!attrs.empty()) sections.push_back({type, std::move(attrs), worth});
}

std::vector<ItemAttr> EquipAttrs::intensified(const ItemData& piece) const {
    bool isOwn = intensifyLevel == piece.getLevel() && !piece.getIntensifyAttrList().empty();
    return isOwn ? piece.getIntensifyAttrList()
                 : the<ForgeManager>().getIntensifyAttrList(piece.getItemId(), intensifyLevel);
}

void EquipAttrs::addFlying(const ItemData& piece, bool worn, const std::vector<ItemAttr>& washed) {
    auto& forge = the<ForgeManager>();
    special = piece.getSpecialAttrList();
    add(Base, GameUtil::combineProp(baseOf(piece), special), worn);
    if (!sections.empty()) sections.back().attrs = baseOf(piece); // the special ones are listed below
    add(Extra, forge.getFlyEquipBaseAttrList(piece, true), worn);
    if (!piece.getExtraAttrList().empty()) { // shown also while they don't count
        if (sections.empty() || sections.back().type != Extra) sections.push_back({Extra});
        sections.back().attrs = forge.getFlyEquipBaseAttrList(piece);
    }
    fairyGrade = ForgeManager::getImmFairyAttrLevel(piece.getFairyAttrList());
    add(Fairy, piece.getFairyAttrList(), worn);
    add(Intensify, intensified(piece), worn);
    add(Wash, forge.getWashAttrList(washed), worn);
}

void EquipAttrs::addOrdinary(const ItemData& piece, bool worn, int wearerLevel) {
    auto& forge = the<ForgeManager>();
    add(Base, the<EquipManager>().getBaseAttrListByLevel(piece.getItemId(), baseOf(piece), wearerLevel), worn);
    add(Intensify, intensified(piece), worn);
    if (ObjType::isGrowthEquip(piece.getItemId())) add(Extra, piece.getLevelAttrList(), worn);
    std::vector<ItemAttr> ofGems;
    for (const auto& [hole, gem] : gems)
        if (const GemConfig* cfg = forge.getGemCfg(gem)) ofGems = GameUtil::combineProp(std::move(ofGems), cfg->prop);
    add(Gems, std::move(ofGems), worn);
    if (!refined.empty()) add(Refine, forge.getRefineAttrList(refined), worn);
}

const EquipAttrs::Section* EquipAttrs::find(Type type) const {
    auto found =
        std::find_if(sections.begin(), sections.end(), [type](const Section& section) { return section.type == type; });
    return found == sections.end() ? nullptr : &*found;
}

int EquipAttrs::compare(const EquipAttrs& other, Type type) const {
    const Section *own = find(type), *against = other.find(type);
    if (!own || (against && own->power == against->power)) return 0;
    return !against || own->power > against->power ? 1 : -1;
}

} // namespace zk
