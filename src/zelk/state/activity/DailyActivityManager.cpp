/*
 * Keeps the server's last answer on daily activities and builds the lists for the screens from it
 * and the tables. Rows without a config entry are left out. The state of an activity is worked out
 * from clock, level and counts on each call, so a list once handed out doesn't follow the time and
 * has to be fetched again. The red point depends on the liveness boxes alone and is set after each
 * full answer and each claim.
 */
#include "state/activity/DailyActivityManager.h"

#include "base/Format.h"
#include "core/Date.h"
#include "core/InGame.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "events/Day.h"
#include "events/Net.h"
#include "protocol/GameEnum.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(DailyActivityManager)
ZK_IN_GAME(4, [] { the<MsgManager>().request(CGActivityInfoReq{}); })
ZK_SPENDS(CGGetActivityRewardReq, GCGetActivityRewardRsp)
ZK_SPENDS(CGRetrieveOldDataReq, GCRetrieveOldDataRsp)

namespace {

constexpr int WholeDay = 1440;

DailyState stateOf(const ActivityData& activity) {
    Date now;
    // A 0 from getDayOfWeek() becomes 7, the number that weekDay is compared with. The time is
    // taken in minutes of the day: 20:30 is 1230.
    int day = now.getDayOfWeek() ? now.getDayOfWeek() : 7, minute = now.getHour() * 60 + now.getMinute();
    const DailyActivityRow& row = activity.row;
    bool isToday = activity.cfg.weekDay.empty() || std::ranges::count(activity.cfg.weekDay, day);
    // The order decides: a lock hides all else, and used-up times count before the clock. A
    // maxTimes of 0 means no limit. The end is exclusive: open from 1200 to 1260, an activity will
    // open at 1199, is open at 1200 and finished at 1260.
    if (the<RoleManager>().getLevel() < activity.cfg.openLevel || !isToday) return DailyState::kLock;
    if (row.maxTimes > 0 && row.curTimes >= row.maxTimes) return DailyState::kComplete;
    if (minute < row.openTime) return DailyState::kWillOpen;
    return minute >= row.endTime ? DailyState::kFinish : DailyState::kOpen;
}

} // namespace

std::string ActivityData::timeText() const {
    // Only a window from 0 to 1440 reaches this after the clamping in onGCActivityInfoRsp().
    if (subClamped(row.endTime, row.openTime) >= WholeDay) return L("dailyactivity_quantian");
    return DailyActivityManager::clockText(row.openTime) + "-" + DailyActivityManager::clockText(row.endTime);
}

// 1230 gives "20:30", and the latest end, 1440, gives "24:00".
std::string DailyActivityManager::clockText(int minutes) { return format("%02d:%02d", minutes / 60, minutes % 60); }

void DailyActivityManager::registerAll(bool isRegister) {
    registerCmd(&DailyActivityManager::onGCActivityInfoRsp, isRegister);
    registerCmd(&DailyActivityManager::onGCGetActivityRewardRsp, isRegister);
    registerCmd(&DailyActivityManager::onGCRetrieveOldDataRsp, isRegister);
    addEvent(EventName::NEW_DAY, &DailyActivityManager::ask, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &DailyActivityManager::ask, isRegister);
}

void DailyActivityManager::clear() { _info = {}; }

void DailyActivityManager::onGCActivityInfoRsp(const GCActivityInfoRsp& info) {
    _info = info;
    _info.active = std::max(0, info.active);
    for (DailyActivityRow& row : _info.activityList) {
        // Keeps both ends within the day, which clockText() and the comparisons in stateOf() count
        // on.
        row.openTime = std::clamp(row.openTime, 0, WholeDay);
        row.endTime = std::clamp(row.endTime, 0, WholeDay);
    }
    mark();
}

void DailyActivityManager::onGCGetActivityRewardRsp(const GCGetActivityRewardRsp& claimed) {
    // A box is known by the liveness it takes, and a repeated answer doesn't enter it twice.
    if (!std::ranges::count(_info.rewardList, claimed.active)) _info.rewardList.push_back(claimed.active);
    mark();
}

void DailyActivityManager::mark() {
    the<RedPointManager>().markIcon(ENUM::ICON_ID::MUSTDO,
                                    std::ranges::any_of(getActiveRewardList(), [](const LivenessData& box) {
                                        return box.state == LivenessState::kCanGet;
                                    }));
}

std::vector<Ref<ActivityData>> DailyActivityManager::getActivityDataList(int type) const {
    std::vector<Ref<ActivityData>> list;
    for (const DailyActivityRow& row : _info.activityList) {
        const DailyActivityConfig* cfg = require<DailyActivityConfig>().find(row.id);
        if (!cfg || cfg->type != type) continue;
        Ref<ActivityData> activity = new ActivityData;
        activity->cfg = *cfg, activity->row = row;
        // Comes after cfg and row are filled, since stateOf() reads both.
        activity->state = stateOf(*activity);
        list.push_back(activity);
    }
    // Each entry is the place for the state of that number, so the states come in the order 0, 3,
    // 4, 2, 1. Activities in the same state keep the server's order.
    constexpr int Places[] = {0, 4, 3, 1, 2}; // by state
    std::ranges::stable_sort(list, {}, [&](const auto& activity) { return Places[int(activity->state)]; });
    return list;
}

void DailyActivityManager::reqFindResData() { // it comes with the rest
    // No request is sent: retrieveList is part of the activity answer, so the event can go out at
    // once.
    the<EventManager>().dispatchEvent(EventName::DAILY_ACTIVITY_MANAGER_UPDATE_FIND_RES);
}

std::vector<Ref<FindResData>> DailyActivityManager::getFindResDataList(int resType) const {
    std::vector<Ref<FindResData>> list;
    for (const DailyRetrieveRow& row : _info.retrieveList) {
        const FindResConfig* cfg = require<FindResConfig>().find(row.resType);
        if (!cfg) continue;
        Ref<FindResData> missed = new FindResData;
        missed->typeName = cfg->typeName, missed->row = row;
        missed->row.times = std::clamp(row.times, 0, 999), missed->row.extraTimes = std::clamp(row.extraTimes, 0, 999);
        // resType doesn't filter the rows, it only decides whether extra times count. A row with 0
        // times and 2 extra ones is open for kGold and complete for anything else.
        bool isLeft = missed->row.times > 0 || (resType == kGold && missed->row.extraTimes > 0);
        missed->state = isLeft ? DailyState::kOpen : DailyState::kComplete;
        list.push_back(missed);
    }
    return list;
}

// ---- liveness

int DailyActivityManager::getMaxActiveValue() const {
    // Starts at 1, so the result is never 0, even with an empty table.
    int most = 1;
    for (const LivenessConfig* box : rowsOf<LivenessConfig>()) most = std::max(most, box->liveness);
    return most;
}

std::vector<DailyActivityManager::LivenessData> DailyActivityManager::getActiveRewardList() const {
    std::vector<LivenessData> boxes;
    for (const LivenessConfig* box : rowsOf<LivenessConfig>()) {
        // Claimed goes before reached: with 60 active, boxes at 30, 60 and 90 and the first one
        // claimed, the states are got, claimable and locked.
        bool isGot = std::ranges::count(_info.rewardList, box->liveness) > 0;
        boxes.push_back({box, isGot                           ? LivenessState::kGot
                              : _info.active >= box->liveness ? LivenessState::kCanGet
                                                              : LivenessState::kLock});
    }
    return boxes;
}

} // namespace zk
