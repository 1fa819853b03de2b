/*
 * Mirrors the rune bag and the worn sets as the server reports them, and derives lists, essence
 * prices and red dots from the two. Each map is keyed by place, and the record inside repeats that
 * place as pos; move() keeps both alike when a rune changes sides. Every handler that changes
 * runes ends in checkRubblesRedWid(), so a new one has to do the same. The dots look at the bag
 * and the player's own set, not at other sets.
 */
#include "state/growth/RubblesManager.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(RubblesManager)
ZK_SPENDS(CGUpgradeRubbleReq, GCUpgradeRubbleRsp)
ZK_SPENDS(CGOpenRubbleBoxReq, GCOpenRubbleBoxRsp)
ZK_SPENDS(CGExchangeRubbleReq, GCRubbleObtainNotify)
ZK_SPENDS(CGRubbleResolveReq, GCRubbleLoseNotify)

static constexpr int WearRed = 122; // of the tab on which they are worn

void RubblesManager::registerAll(bool isRegister) {
    registerCmd(&RubblesManager::onGCRubbleDataRsp, isRegister);
    registerCmd(&RubblesManager::onGCRubbleObtainNotify, isRegister);
    registerCmd(&RubblesManager::onGCRubbleLoseNotify, isRegister);
    registerCmd(&RubblesManager::onGCWearRubbleRsp, isRegister);
    registerCmd(&RubblesManager::onGCUnloadRubbleRsp, isRegister);
    registerCmd(&RubblesManager::onGCUpgradeRubbleRsp, isRegister);
    registerCmd(&RubblesManager::onGCRubbleBoxDataRsp, isRegister);
    registerCmd(&RubblesManager::onGCOpenRubbleBoxRsp, isRegister);
    registerCmd(&RubblesManager::onGCPlayerDataUpdata, isRegister,
                MsgManager::MSG_STATE_LEVEL - 1); // he has it by then
}

void RubblesManager::clear() {
    _bag.clear();
    _sets.clear();
    _won.clear();
    _boxes = {};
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
    // The method returns a reference, so an unknown set needs an empty one that outlives the call.
    // Unlike _sets[awakeId], the lookup adds no entry.
    static const Runes none;
    auto set = _sets.find(awakeId);
    return set == _sets.end() ? none : set->second;
}

void RubblesManager::onGCRubbleDataRsp(const GCRubbleDataRsp& all) {
    _bag.clear();
    _sets.clear();
    for (const ItemRecord& rune : all.rubbleList) _bag[rune.pos] = new ItemData(rune);
    for (const auto& [set, runes] : all.awakeMap)
        for (const ItemRecord& rune : runes) _sets[set][rune.pos] = new ItemData(rune);
    checkRubblesRedWid();
}

void RubblesManager::onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained) {
    for (const ItemRecord& rune : gained.newRubbleList) _bag[rune.pos] = new ItemData(rune);
    _won.insert(_won.end(), gained.newRubbleList.begin(), gained.newRubbleList.end());
    // The oldest go first: of 310 entries the first 10 are dropped and the newest 300 stay.
    if (_won.size() > BagMax) _won.erase(_won.begin(), _won.end() - BagMax);
    checkRubblesRedWid();
}

void RubblesManager::onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost) {
    for (int pos : lost.posList) _bag.erase(pos);
    checkRubblesRedWid();
}

// What lies at the end of the way takes the place of what goes there.
void RubblesManager::move(Runes& from, int at, Runes& to, int place) {
    // Both runes are held here before either map is written, as the first put() may overwrite or
    // erase an entry that the second still needs. Wearing from bag place 7 into a taken slot 2
    // leaves the old rune at 7; with slot 2 empty, place 7 disappears.
    Ref<ItemData> moved = from.contains(at) ? from[at] : nullptr, back = to.contains(place) ? to[place] : nullptr;
    auto put = [](Runes& runes, int pos, const Ref<ItemData>& rune) {
        // An empty place has no entry at all, since the lists and the red dots use each rune
        // without testing for null.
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
    // The fields keep their meaning from wearing: dstPos is the slot and srcPos the place in the
    // bag, so here the way leads from dstPos to srcPos.
    move(_sets[taken.awakeId], taken.dstPos, _bag, taken.srcPos);
    checkRubblesRedWid();
}

void RubblesManager::onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised) {
    Runes& set = _sets[raised.awakeId];
    // A level for a slot without a rune is ignored.
    if (auto rune = set.find(raised.dstPos); rune != set.end()) rune->second->setLevel(raised.level);
    checkRubblesRedWid();
}

void RubblesManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Essence decides whether a worn rune can be raised, so the dots have to follow it.
    if (RoleManager::valueIn(changes, RoleProp::rubbleEssence)) checkRubblesRedWid();
}

void RubblesManager::onGCOpenRubbleBoxRsp(const GCOpenRubbleBoxRsp& opened) {
    _boxes.rubbleBoxState = opened.rubbleBoxState;
    _boxes.boxFiveTimes = opened.boxFiveTimes;
}

// ---- lists

static int towerFloor() {
    const auto& tower = the<CopyRuneTowerManager>().getTowerData();
    // Until the tower's data is there, he counts as having cleared no floor.
    return tower ? tower->copyRubbleTowerFloor : 0;
}

std::map<int, int> RubblesManager::getAwakeTypeMap() const {
    std::map<int, int> worn;
    // Runes without a config row are left out. Should two of one type be worn, the one in the
    // higher slot counts.
    for (const auto& [slot, rune] : getAwakeRubbles())
        if (const RuneConfig* cfg = getRuneCfg(rune->getItemId())) worn[cfg->stoneType] = cfg->quality;
    return worn;
}

std::vector<ItemData*> RubblesManager::getBagSortRubbleList(int stoneType) const {
    std::vector<ItemData*> list;
    for (const auto& [pos, rune] : _bag)
        if (const RuneConfig* cfg = getRuneCfg(rune->getItemId()); cfg && (!stoneType || cfg->stoneType == stoneType))
            list.push_back(rune.get());
    // The filter above has dropped runes without a config row, so the pointer can be used here.
    // Quality outweighs level: quality 5 at level 1 comes before quality 4 at level 30. Equal
    // runes keep their order in the bag.
    std::ranges::stable_sort(list, std::greater(), [this](const ItemData* rune) {
        return std::pair(getRuneCfg(rune->getItemId())->quality, rune->getLevel());
    });
    return list;
}

std::map<int, std::vector<ItemId>> RubblesManager::getAllRubblesData() const {
    std::map<int, std::vector<ItemId>> groups;
    // Rows with floor 0 join those of floor 1.
    for (const auto& [key, row] : require<RuneConfig>()) groups[std::max(1, row.floor)].push_back(ItemId(key.number));
    return groups;
}

int RubblesManager::getUnlockFloor(int slot) const { return requireRecord<RuneSetConfig>().unlockFloor(slot); }

int RubblesManager::getRubbleTowerLevel() const { return towerFloor(); }

// ---- essence

std::int64_t RubblesManager::getUpgradeEssence(const ItemData& rune) const {
    const RuneConfig* cfg = getRuneCfg(rune.getItemId());
    if (!cfg || rune.getLevel() >= cfg->maxLevel) return 0;
    // A row holds the price of reaching its level, by quality: a rune at level 3 reads row 4. A
    // negative level is taken as 0 and reads row 1.
    const auto& cost = rowOrNone<RuneUpgradeConfig>(std::max(0, rune.getLevel()) + 1).essence;
    auto found = cost.find(cfg->quality);
    return found == cost.end() ? 0 : found->second;
}

std::int64_t RubblesManager::getRubbleSoule(const ItemData& rune) const {
    const RuneConfig* cfg = getRuneCfg(rune.getItemId());
    if (!cfg) return 0;
    const auto& base = requireRecord<RuneSetConfig>().getEssence;
    auto start = base.find(cfg->quality);
    std::int64_t essence = start == base.end() ? 0 : start->second;
    // Adds the price of each level reached to the base for the quality, from the same rows that
    // getUpgradeEssence() reads. With a base of 100 and prices of 10, 20 and 30, a rune at level 3
    // brings 160. Levels above the maximum add nothing.
    for (int level = 1; level <= std::min(rune.getLevel(), cfg->maxLevel); ++level) {
        const auto& cost = rowOrNone<RuneUpgradeConfig>(level).essence;
        if (auto spent = cost.find(cfg->quality); spent != cost.end()) essence += spent->second;
    }
    return essence;
}

std::vector<std::pair<ItemId, int>> RubblesManager::getOpenExchangeCfg() const {
    std::vector<std::pair<ItemId, int>> offers;
    for (const auto& [key, offer] : require<RuneExchangeConfig>())
        if (getRuneCfg(ItemId(key.number))) offers.emplace_back(ItemId(key.number), offer.costCount);
    return offers;
}

const RuneBoxConfig* RubblesManager::getRubbleBoxCfg(int box) const {
    // The key counts from 1, and each key has ten ids: key 3 with box 2 gives row 22. Keys 0 and 1
    // both lead to the first group, where the id is the box number itself.
    int inForce = std::max(0, subClamped(_boxes.boxConfigKey, 1));
    return require<RuneBoxConfig>().find(addClamped(mulClamped(inForce, 10), box));
}

// ---- red dots

bool RubblesManager::canWearMore() const {
    auto worn = getAwakeTypeMap();
    // Compares the number of worn runes with the sockets that the cleared floor gives. A type that
    // is already worn doesn't count here, as canWearBetter() deals with it.
    return int(getAwakeRubbles().size()) < CopyRuneTowerManager::socketsAt(towerFloor()) &&
           std::ranges::any_of(_bag, [&](const auto& entry) {
               const RuneConfig* cfg = getRuneCfg(entry.second->getItemId());
               return cfg && cfg->stoneType != EssenceStone && !worn.contains(cfg->stoneType);
           });
}

bool RubblesManager::canWearBetter() const {
    return std::ranges::any_of(getAwakeTypeMap(),
                               [this](const auto& worn) { return checkRubblesCahgenRedWidByType(worn.first); });
}

bool RubblesManager::checkRubblesCahgenRedWidByType(int stoneType) const {
    auto worn = getAwakeTypeMap();
    auto own = worn.find(stoneType);
    auto held = getBagSortRubbleList(stoneType);
    // The list is sorted best first, so its front is enough. Only quality is compared: a higher
    // level at the same quality lights nothing. A type that isn't worn gives false.
    return own != worn.end() && !held.empty() && getRuneCfg(held.front()->getItemId())->quality > own->second;
}

bool RubblesManager::checkRubblesRedWidByPos(const ItemData& rune) const {
    std::int64_t cost = getUpgradeEssence(rune);
    // A price of 0 means that there is no next level to buy; without the first test such a rune
    // would light the dot even with no essence.
    return cost > 0 && the<RoleManager>().getProp(RoleProp::rubbleEssence) >= cost;
}

bool RubblesManager::checkRubblesRedWid() {
    // The icon and the tab get the same state, also when it is false, which puts out a dot that
    // was lit before.
    bool on = canWearMore() || canWearBetter() || std::ranges::any_of(getAwakeRubbles(), [this](const auto& worn) {
                  return checkRubblesRedWidByPos(*worn.second);
              });
    the<RedPointManager>().markIcon(ENUM::ICON_ID::RUBBLES, on);
    the<RedPointManager>().setRedState(WearRed, on);
    return on;
}

} // namespace zk
