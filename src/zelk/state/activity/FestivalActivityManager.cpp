/*
 * Works out which activities have a tab in a window and which hold something to claim.
 * OpenActivityManager decides what is open, the page table where it is shown. A marks message
 * drives the rest: it replaces the set of claimable activities, dispatches an event for each one
 * that changed, marks the main icons again and then looks for activities that have begun or ended.
 */
#include "state/activity/FestivalActivityManager.h"

#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "state/activity/OpenActivityManager.h"
#include "tables/Main.h"

#include <algorithm>
#include <iterator>

namespace zk {

ZK_MANAGER(FestivalActivityManager)

void FestivalActivityManager::registerAll(bool isRegister) {
    registerCmd(&FestivalActivityManager::onGCServiceActivityMarksRsp, isRegister);
}

void FestivalActivityManager::clear() {
    _shown.clear();
    _canGet.clear();
    _running.clear();
}

const ActivityPageConfig* FestivalActivityManager::getPageInfo(int activityId, std::string_view window) const {
    const ActivityConfig* cfg = the<OpenActivityManager>().getCfg(activityId);
    // An activity that names no window may have a page in several; one that names a window is
    // shown in that one alone.
    if (!cfg || (!cfg->window.empty() && cfg->window != window)) return nullptr;
    for (const auto& [key, page] : require<ActivityPageConfig>())
        if (page.activityType == cfg->activityType && page.window == window) return &page;
    return nullptr;
}

std::vector<int> FestivalActivityManager::getOpenPanelList(std::string_view window) const {
    // Pairs sort by sortKey first and by id second, so activities that share a place still come in
    // a fixed order.
    std::vector<std::pair<int, int>> open; // by their place
    for (const auto& [key, cfg] : require<ActivityConfig>()) {
        int id = int(key.number);
        const ActivityPageConfig* page = getPageInfo(id, window);
        if (page && the<OpenActivityManager>().isOpenPage(id)) open.emplace_back(page->sortKey, id);
    }
    std::ranges::sort(open);
    std::vector<int> ids;
    for (auto [place, id] : open) ids.push_back(id);
    return ids;
}

std::vector<int> FestivalActivityManager::getOpenActIdListByClassify(int classify) const {
    std::vector<int> ids;
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.classify == classify && the<OpenActivityManager>().isOpenPage(int(key.number)))
            ids.push_back(int(key.number));
    return ids;
}

int FestivalActivityManager::getShowIndex(std::string_view window) const {
    auto found = _shown.find(window);
    return found == _shown.end() ? 0 : found->second;
}

void FestivalActivityManager::onGCServiceActivityMarksRsp(const GCServiceActivityMarksRsp& marks) {
    // The new set is in place before the events go out, so a listener that calls isCanget() gets
    // the new answer. The symmetric difference holds both gains and losses: from {1, 2} to {2, 3}
    // it is 1 and 3.
    std::set<int> before = std::exchange(_canGet, {marks.canGetList.begin(), marks.canGetList.end()});
    std::vector<int> changed;
    std::ranges::set_symmetric_difference(before, _canGet, std::back_inserter(changed));
    for (int id : changed)
        the<EventManager>().dispatchEvent(EventName::FESTIVAL_ACTIVITY_UPDATE_RED_POINT, IndexEvent{id});
    if (!changed.empty()) markIcons();
    // Done even when no mark has changed, as an activity can begin with nothing to claim yet.
    findBegun();
}

// Each icon that leads to something that can be claimed. One may ask for a kind of activity, or for a celebration.
void FestivalActivityManager::markIcons() {
    std::set<std::string_view> windows;
    for (const auto& [key, page] : require<ActivityPageConfig>()) windows.insert(page.window);
    for (const auto& [key, icon] : require<MainIconConfig>()) {
        // A name such as "x|20" splits into window "x" and 20. Without a bar, substr takes the
        // whole name and asked stays 0, which accepts every activity with a page in that window.
        std::size_t bar = icon.moduleName.find('|');
        std::string_view window = std::string_view(icon.moduleName).substr(0, bar);
        if (!windows.contains(window)) continue;
        int asked = bar == std::string::npos ? 0 : std::atoi(icon.moduleName.c_str() + bar + 1);
        bool isMarked = std::ranges::any_of(_canGet, [&](int id) {
            if (!getPageInfo(id, window)) return false;
            // The config can be dereferenced here because getPageInfo() returns a page only for an
            // activity that has one.
            const ActivityConfig& cfg = *the<OpenActivityManager>().getCfg(id);
            return !asked || asked == cfg.activityType || asked == cfg.classify;
        });
        the<RedPointManager>().markIcon(int(key.number), isMarked);
    }
}

void FestivalActivityManager::findBegun() {
    std::set<int> running;
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (the<OpenActivityManager>().isOngoing(int(key.number))) running.insert(int(key.number));
    OngoingActivityEvent begun;
    // Only the newcomers are listed: from {1, 2} to {2, 3} that is 3. If activities have merely
    // ended, the event goes out with an empty list.
    std::ranges::set_difference(running, _running, std::back_inserter(begun.openList));
    if (std::exchange(_running, running) != running) // windows look at all of them again: some may have ended
        the<EventManager>().dispatchEvent(EventName::FESTIVAL_ACTIVITY_ADD_ONGOING_ACTIVITY, begun);
}

} // namespace zk
