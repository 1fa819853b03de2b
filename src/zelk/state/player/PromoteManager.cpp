/*
 * Builds the rows that compare the player with a level-based target, and picks the screen to open
 * for them. A table row names a measure; recordOf() looks it up in Measures, reads the present
 * value from the manager in charge and works out the target and the state. getDataListByType()
 * hangs rows with a parent below it and sorts the upper ones by how far they lag.
 */
#include "state/player/PromoteManager.h"

#include "core/Notices.h"
#include "core/Tables.h"
#include "loaddata/Promote.h"
#include "state/activity/OpenActivityManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/RubblesManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::int64_t PowerOfSquaredLevel = 175;
constexpr int LastRound = 20; // of the daily tasks

// Goes over the slots that hold equipment; what an empty slot has been raised to doesn't count.
template <class Value> std::int64_t sumOfSlots(Value value) {
    std::int64_t sum = 0;
    for (const auto& [slot, piece] : the<BagManager>().getEquips())
        sum = addClamped(sum, std::int64_t(value(the<BagManager>().getEqstreData(slot))));
    return sum;
}

std::int64_t levelsOfGems(const EqstreData& slot) {
    std::int64_t sum = 0;
    // The level is the low byte of the gem's number: 4613 is 18 * 256 + 5 and counts 5.
    for (const auto& [hole, gem] : slot.gemMap) sum += gem & 0xFF;
    return sum;
}

// The type is a template argument, so that each instance takes no parameters and fits the pointer
// in Measure.
template <int Type> std::int64_t growthLevel() { return the<GrowthSystemManager>().getSystemLevel(Type); }

struct Measure {
    std::string_view name;
    std::int64_t (*value)();
};
constexpr Measure Measures[] = {
    {"worn", [] { return std::int64_t(the<BagManager>().getEquips().size()); }},
    {"intensify", [] { return sumOfSlots([](const EqstreData& slot) { return slot.intensifyLevel; }); }},
    {"gems", [] { return sumOfSlots(levelsOfGems); }},
    {"mount", growthLevel<GrowthSystemType::E_MOUNT>},
    {"wings", growthLevel<GrowthSystemType::E_ROLE_WING>},
    {"magicWeapon", growthLevel<GrowthSystemType::E_FA_QI>},
    {"pet", growthLevel<GrowthSystemType::E_PET>},
    {"divineWeapon", growthLevel<GrowthSystemType::E_SHEN_BING>},
    {"runes",
     [] {
         std::int64_t sum = 0;
         // A rune of level 0 still counts 1, so that having it shows.
         for (const auto& [slot, rune] : the<RubblesManager>().getAwakeRubbles())
             sum += std::max(1, rune->getItemData()->level);
         return sum;
     }},
    {"realm", [] { return the<RoleManager>().getProp(RoleProp::realm); }},
    {"affinity", [] { return the<RoleManager>().getProp(RoleProp::xianYuanLevel); }},
};

} // namespace

// Grows with the square of the level: level 100 gives 175 * 10000 = 1750000.
std::int64_t PromoteManager::getRecomPower(int level) const {
    return mulClamped(PowerOfSquaredLevel, mulClamped(std::int64_t(level), std::int64_t(level)));
}

PromoteRecord PromoteManager::recordOf(const PromoteConfig& cfg) {
    PromoteRecord record{.cfg = cfg};
    auto& functions = the<FuncManager>();
    auto measure = std::ranges::find(Measures, cfg.measure, &Measure::name);
    if (measure != std::end(Measures)) {
        record.curPro = std::max<std::int64_t>(0, measure->value());
        // perLevel is in hundredths: level 250 with 150 gives 375. Level 30 with 2 would give 0,
        // so the target is at least 1, because the sorting divides by it.
        record.maxPro = std::max<std::int64_t>(1, std::int64_t(the<RoleManager>().getLevel()) * cfg.perLevel / 100);
    }
    // The first case that fits wins, so a locked row never shows as finished or complete. A funcId
    // of 0 counts as open.
    if (!functions.getFuncState(cfg.funcId)) {
        record.state = PromoteState::kLock;
        record.reason = functions.whyClosed(cfg.funcId);
    } else if (cfg.activityId && !the<OpenActivityManager>().isOpenPage(cfg.activityId)) {
        record.state = PromoteState::kFinish;
    } else if (cfg.measure == PromoteConfig::DailyTasks &&
               the<RoleManager>().getProp(RoleProp::taskDailyNum) > LastRound) {
        record.state = PromoteState::kComplete;
    }
    return record;
}

std::vector<PromoteRecord> PromoteManager::getDataListByType(PromoteType type) const {
    std::vector<PromoteRecord> list;
    // Holds indices, not pointers, since the list may move its records as it grows. They hold
    // until the sorting, which therefore comes last.
    std::map<std::int64_t, std::size_t> places; // of the rows that others are sources of
    for (const auto& [key, cfg] : require<PromoteConfig>())
        if (cfg.type == int(type) && !cfg.parent) {
            places[key.number] = list.size();
            list.push_back(recordOf(cfg));
        }
    // A second pass, because a source may stand before its parent in the table. Its own type isn't
    // checked; it goes where its parent is.
    for (const auto& [key, cfg] : require<PromoteConfig>())
        if (auto parent = places.find(cfg.parent); cfg.parent && parent != places.end())
            list[parent->second].subDataList.push_back(recordOf(cfg));
    // Open rows come first, the smallest share ahead: 30 of 100 before 80 of 100. The others share
    // one key and keep the table's order, as the sort is stable.
    std::ranges::stable_sort(list, {}, [](const PromoteRecord& record) {
        bool isOpen = record.state == PromoteState::kOpen;
        return std::pair(!isOpen, isOpen ? double(record.curPro) / double(record.maxPro) : 0);
    });
    return list;
}

void PromoteManager::openPromoteTips() {
    constexpr int Guidance = 552; // a function
    // With nothing to raise and the guidance still closed, no screen opens.
    if (auto& ways = the<ElevateTipsManager>(); !ways.getShowTipsCfgList().empty()) ways.openTipsUI();
    else if (the<FuncManager>().getFuncState(Guidance)) openScreen(PromoteData{});
}

} // namespace zk
