#include "state/growth/RubblesManager.h"

#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(RubblesManager)

void RubblesManager::registerAll(bool isRegister) {
    registerCmd(&RubblesManager::onGCRubbleDataRsp, isRegister);
    registerCmd(&RubblesManager::onGCRubbleObtainNotify, isRegister);
    registerCmd(&RubblesManager::onGCRubbleLoseNotify, isRegister);
    registerCmd(&RubblesManager::onGCWearRubbleRsp, isRegister);
    registerCmd(&RubblesManager::onGCUnloadRubbleRsp, isRegister);
    registerCmd(&RubblesManager::onGCUpgradeRubbleRsp, isRegister);
}

void RubblesManager::clear() {
    _bag.clear();
    _sets.clear();
}

RuneConfig* RubblesManager::getRuneCfg(ItemId itemId) const { return require<RuneConfig>().find(itemId); }

std::string RubblesManager::getRubblesAttrDesc(const std::vector<ItemAttr>& attrs, std::string_view nameColour,
                                               std::string_view valueColour) {
    std::string text;
    for (const ItemAttr& attr : attrs) {
        if (!text.empty()) text += "\n";
        text += std::string(nameColour) + L("propWord" + std::to_string(attr.key)) + " " + std::string(valueColour) +
                "+" + the<RoleManager>().getAttrValue(attr.key, attr.value);
    }
    return text;
}

const RubblesManager::Runes& RubblesManager::getAwakeRubbles(int awakeId) const {
    static const Runes none;
    auto set = _sets.find(awakeId);
    return set == _sets.end() ? none : set->second;
}

void RubblesManager::onGCRubbleDataRsp(const GCRubbleDataRsp& all) {
    clear();
    for (const ItemRecord& rune : all.rubbleList) _bag[rune.pos] = new ItemData(rune);
    for (const auto& [set, runes] : all.awakeMap)
        for (const ItemRecord& rune : runes) _sets[set][rune.pos] = new ItemData(rune);
    checkRubblesRedWid();
}

void RubblesManager::onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained) {
    for (const ItemRecord& rune : gained.newRubbleList) _bag[rune.pos] = new ItemData(rune);
    checkRubblesRedWid();
}

void RubblesManager::onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost) {
    for (int pos : lost.posList) _bag.erase(pos);
    checkRubblesRedWid();
}

// What lies at the end of the way takes the place of what goes there.
void RubblesManager::move(Runes& from, int at, Runes& to, int place) {
    Ref<ItemData> moved = from.contains(at) ? from[at] : nullptr, back = to.contains(place) ? to[place] : nullptr;
    auto put = [](Runes& runes, int pos, const Ref<ItemData>& rune) {
        if (!rune) return void(runes.erase(pos));
        runes[pos] = rune;
        rune->getItemData()->pos = pos;
    };
    put(from, at, back);
    put(to, place, moved);
}

void RubblesManager::onGCWearRubbleRsp(const GCWearRubbleRsp& worn) {
    move(_bag, worn.srcPos, _sets[worn.awakeId], worn.dstPos);
    checkRubblesRedWid();
}

void RubblesManager::onGCUnloadRubbleRsp(const GCUnloadRubbleRsp& taken) {
    move(_sets[taken.awakeId], taken.dstPos, _bag, taken.srcPos);
    checkRubblesRedWid();
}

void RubblesManager::onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised) {
    Runes& set = _sets[raised.awakeId];
    if (auto rune = set.find(raised.dstPos); rune != set.end()) rune->second->setLevel(raised.level);
}

bool RubblesManager::checkRubblesRedWid() {
    const Runes& worn = getAwakeRubbles();
    auto typeOf = [this](const Ref<ItemData>& rune) {
        const RuneConfig* cfg = getRuneCfg(rune->getItemId());
        return cfg ? cfg->stoneType : 0;
    };
    std::set<int> types;
    for (const auto& [slot, rune] : worn) types.insert(typeOf(rune));
    const auto& tower = the<CopyRuneTowerManager>().getTowerData();
    int open = CopyRuneTowerManager::socketsAt(tower ? tower->copyRubbleTowerFloor : 0);
    bool on = int(worn.size()) < open && std::any_of(_bag.begin(), _bag.end(), [&](const auto& rune) {
                  return typeOf(rune.second) && !types.contains(typeOf(rune.second));
              });
    the<RedPointManager>().markIcon(ENUM::ICON_ID::RUBBLES, on);
    return on;
}

} // namespace zk
