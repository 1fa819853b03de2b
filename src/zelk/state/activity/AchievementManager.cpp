/*
 * Keeps the player's achievement records by id and joins them with the config tables whenever a
 * screen asks for totals or lists. A full answer from the server replaces the records, a notice
 * changes some of them and may queue banners, and a prize answer marks one as claimed. Each of
 * these ends by setting the icon's red point anew. Banners run one at a time: the front of the
 * queue stays there until its screen unloads, and a timer then brings the next.
 */
#include "state/activity/AchievementManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Module.h"
#include "loaddata/Achievement.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(AchievementManager)
ZK_IN_GAME(4, [] { the<MsgManager>().request(CGGetAchievementDataReq{}); })
ZK_SPENDS(CGGetAchievementPrizeReq, GCGetAchievementPrizeRsp)

namespace {

constexpr int Icon = 144;
constexpr std::size_t MostAnnounced = 5; // at a time, or the last ones would come too late
constexpr std::string_view NextTimer = "AchievementManager_next";

// Claimed ones count too, so claiming a prize never lowers the progress.
bool isReached(const AchievementRecord& record) { return record.state != AchievementState::kUnfinished; }

} // namespace

void AchievementManager::registerAll(bool isRegister) {
    registerCmd(&AchievementManager::onGCGetAchievementDataRsp, isRegister);
    registerCmd(&AchievementManager::onGCAchievementNotify, isRegister);
    registerCmd(&AchievementManager::onGCGetAchievementPrizeRsp, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &AchievementManager::onScreenUnloaded, isRegister);
}

void AchievementManager::clear() {
    _records.clear();
    _toAnnounce.clear();
}

// ---- what there is

const AchievementConfig* AchievementManager::getAchievementCfg(int achievementId) const {
    return require<AchievementConfig>().find(achievementId);
}

// Looks up with find(), so asking for an id without a record adds nothing to the map; the caller
// gets a fresh record that carries just the id.
AchievementRecord AchievementManager::getAchievementData(int achievementId) const {
    auto found = _records.find(achievementId);
    return found == _records.end() ? AchievementRecord{.achievementId = achievementId} : found->second;
}

std::map<int, AchievementManager::Category> AchievementManager::getAchievementInfo() const {
    std::map<int, Category> all;
    for (const auto& [type, cfg] : require<AchievementTypeConfig>()) {
        int showType = int(type.number);
        // The number of a group is its place in the row, from 1: groups {A, B} become subType 1
        // and 2. The sort_index of an achievement is matched against the same numbers below.
        Category& category = all[showType] = {.name = cfg.name, .showType = showType};
        for (const std::string& name : cfg.groups)
            category.subData.push_back(
                {.name = name, .showType = showType, .subType = int(category.subData.size()) + 1});
    }
    // Creates the overview if the type table has no row for it; otherwise the name and groups from
    // that row stay.
    Category& overview = all[kMain];
    for (const auto& [id, cfg] : require<AchievementConfig>()) {
        AchievementRecord record = getAchievementData(int(id.number));
        bool reached = isReached(record);
        // The overview adds up points, not achievements: one worth 10 adds 10 to the total at once
        // and 10 to the progress when it is reached.
        overview.totalPro += cfg.point, overview.curPro += reached * cfg.point;
        auto category = all.find(cfg.showType);
        // Achievements of the overview itself stop here, or they would be added to its points as
        // single units. Those of an unknown category have still given their points above.
        if (cfg.showType == kMain || category == all.end()) continue;
        ++category->second.totalPro, category->second.curPro += reached;
        auto& groups = category->second.subData;
        // With a sort_index that fits no group, the achievement counts for its category alone.
        if (cfg.sort_index < 1 || cfg.sort_index > std::ssize(groups)) continue;
        AchievementGroup& group = groups[std::size_t(cfg.sort_index) - 1];
        ++group.totalPro, group.curPro += reached;
        group.achievementData[record.achievementId] = record;
    }
    return all;
}

std::vector<AchievementRecord> AchievementManager::getAchievementList(int showType, int subType) const {
    std::vector<AchievementRecord> list;
    for (const auto& [id, cfg] : require<AchievementConfig>())
        if (cfg.showType == showType && (showType == kMain || cfg.sort_index == subType))
            list.push_back(getAchievementData(int(id.number)));
    // Indexed by the number of the state, which is why sound() lets nothing above kReceive into
    // the records. The sort is stable, so equal states keep the order of the table.
    constexpr int Places[] = {1, 0, 2}; // by state
    std::ranges::stable_sort(list, {}, [&](const AchievementRecord& record) { return Places[int(record.state)]; });
    return list;
}

// Goes through the records instead of the table, and passes over those whose id has no row.
bool AchievementManager::canGet(int showType, int subType) const {
    return std::ranges::any_of(_records, [&](const auto& entry) {
        const AchievementConfig* cfg = getAchievementCfg(entry.first);
        return cfg && entry.second.state == State::kFinished && cfg->showType == showType &&
               (!subType || cfg->sort_index == subType);
    });
}

// ---- what the server tells

static AchievementRecord sound(AchievementRecord record) {
    // A state out of range falls back to unfinished and negative progress to 0, so a state of -1
    // can't become an index in getAchievementList().
    int state = int(record.state);
    if (state < 0 || state > int(AchievementState::kReceive)) record.state = AchievementState::kUnfinished;
    record.curPro = std::max<std::int64_t>(0, record.curPro);
    return record;
}

void AchievementManager::onGCGetAchievementDataRsp(const GCGetAchievementDataRsp& all) {
    // Emptied first, so that records missing from the new list don't linger. Nothing is queued
    // here: banners come from notices alone.
    _records.clear();
    for (const AchievementRecord& record : all.achievementList) _records[record.achievementId] = sound(record);
    mark();
}

void AchievementManager::onGCAchievementNotify(const GCAchievementNotify& moved) {
    // Must be read before the loop fills the queue. If the queue already holds something, a banner
    // is on show or its successor is due, and opening another here would put two up at once.
    bool isIdle = _toAnnounce.empty();
    for (const AchievementRecord& record : moved.achievementList) {
        // Compares with the old record, so it has to come before the overwrite. A notice repeated
        // for a finished achievement then brings no second banner.
        bool isNew = !isReached(getAchievementData(record.achievementId));
        _records[record.achievementId] = sound(record);
        // Beyond the limit the record is still stored, only the banner is dropped: of seven
        // reached at once with an empty queue, the first five are announced.
        if (isNew && record.state == State::kFinished && getAchievementCfg(record.achievementId) &&
            _toAnnounce.size() < MostAnnounced)
            _toAnnounce.push_back(record.achievementId);
    }
    mark();
    if (isIdle) announce();
}

void AchievementManager::onGCGetAchievementPrizeRsp(const GCGetAchievementPrizeRsp& claimed) {
    // The index operator makes a record if there was none, so the id has to be filled in as well.
    _records[claimed.achievementId].achievementId = claimed.achievementId;
    _records[claimed.achievementId].state = State::kReceive;
    mark();
}

void AchievementManager::mark() {
    the<RedPointManager>().markIcon(Icon, std::ranges::any_of(_records, [this](const auto& entry) {
                                        return entry.second.state == State::kFinished && getAchievementCfg(entry.first);
                                    }));
}

// ---- one banner after another

void AchievementManager::announce() {
    while (!_toAnnounce.empty() && getAchievementData(_toAnnounce.front()).state == State::kReceive)
        _toAnnounce.pop_front(); // he has found it himself
    // The id stays at the front while its banner is open, and onScreenUnloaded() takes it off.
    if (!_toAnnounce.empty()) openScreen(AchievementTipsData{_toAnnounce.front()});
}

void AchievementManager::onScreenUnloaded(const std::string& screen) {
    // The queue can be empty although a banner closes, since clear() may have run meanwhile;
    // pop_front() on an empty deque is undefined.
    if (screen != AchievementTipsData::key || _toAnnounce.empty()) return;
    _toAnnounce.pop_front();
    the<SchedulerCaller>().addCaller(NextTimer, {this, &AchievementManager::announce}, 1, 0);
}

} // namespace zk
