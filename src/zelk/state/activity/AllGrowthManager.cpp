/*
 * Holds the server's last answer on growth tasks and works out counts, prize states and red points
 * from it and the tables. Answers to claims are written into that same copy, so the getters show
 * them without a new request. The day's prize rests on the count of done tasks, and the red point
 * on both the day's prize and the single tasks.
 */
#include "state/activity/AllGrowthManager.h"

#include "core/Spending.h"
#include "core/Tables.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(AllGrowthManager)
ZK_SPENDS(CGGrowthTaskPrizeReq, GCGrowthTaskPrizeRsp)
ZK_SPENDS(CGGrowthExtraPrizeReq, GCGrowthExtraPrizeRsp)

void AllGrowthManager::registerAll(bool isRegister) {
    registerCmd(&AllGrowthManager::onGCGrowthTaskDataRsp, isRegister);
    registerCmd(&AllGrowthManager::onGCGrowthTaskPrizeRsp, isRegister);
    registerCmd(&AllGrowthManager::onGCGrowthExtraPrizeRsp, isRegister);
}

const GrowthTaskConfig* AllGrowthManager::getCfg(int taskId) const { return require<GrowthTaskConfig>().find(taskId); }
const GrowthDayConfig* AllGrowthManager::getDayCfg(int day) const { return require<GrowthDayConfig>().find(day); }

std::vector<ActivityGrowthTask> AllGrowthManager::growthTaskPrize(int day) const {
    std::vector<ActivityGrowthTask> tasks;
    for (const ActivityGrowthTask& task : _known.taskList)
        if (const GrowthTaskConfig* cfg = getCfg(task.taskId); cfg && cfg->day == day) tasks.push_back(task);
    return tasks;
}

int AllGrowthManager::taskCount(int day) const {
    return int(std::ranges::count(rowsOf<GrowthTaskConfig>(), day, &GrowthTaskConfig::day));
}

bool AllGrowthManager::isDone(const ActivityGrowthTask& task) const {
    const GrowthTaskConfig* cfg = getCfg(task.taskId);
    // A task can have several prizes. With three of them, a claimed state at prizeIndex 2 is still
    // open, and at 3 it is done.
    return task.prizeState == AMState::kGot && cfg && task.prizeIndex >= int(cfg->prize.size());
}

int AllGrowthManager::doneCount(int day) const {
    auto tasks = growthTaskPrize(day);
    // Counts what is open and subtracts it, because tasks missing from the server's list count as
    // done. With 8 tasks in the table and 3 listed, one of them done, 2 are open and the result is
    // 6.
    auto open = std::ranges::count_if(tasks, [this](const ActivityGrowthTask& task) { return !isDone(task); });
    return std::max(0, taskCount(day) - int(open));
}

AMState AllGrowthManager::isGrowthDayRewardGeted(int day) const {
    auto told = _known.dayPrizeState.find(day);
    AMState state = told == _known.dayPrizeState.end() ? AMState::kDisable : told->second;
    // The stored state may lag behind claims made since, so a disabled prize is raised to
    // claimable here once all tasks are done. Without the test for tasks, a day that has none
    // would pass as 0 of 0.
    bool isEarned = state == AMState::kDisable && isOpen(day) && taskCount(day) > 0 && doneCount(day) == taskCount(day);
    return isEarned ? AMState::kCanGet : state;
}

bool AllGrowthManager::hasRed(int day) const {
    return isOpen(day) &&
           (isGrowthDayRewardGeted(day) == AMState::kCanGet ||
            std::ranges::count(growthTaskPrize(day), AMState::kCanGet, &ActivityGrowthTask::prizeState) > 0);
}

void AllGrowthManager::onGCGrowthTaskPrizeRsp(const GCGrowthTaskPrizeRsp& claimed) {
    for (ActivityGrowthTask& task : _known.taskList)
        if (task.taskId == claimed.taskId) task.prizeState = AMState::kGot;
}

void AllGrowthManager::onGCGrowthExtraPrizeRsp(const GCGrowthExtraPrizeRsp& claimed) {
    _known.dayPrizeState[claimed.day] = AMState::kGot;
}

std::string AllGrowthManager::valueText(int taskType, std::int64_t value) {
    switch (taskType) {
    case GrowthTaskConfig::Power: return std::to_string(value / 10000) + "万";
    case GrowthTaskConfig::Online: return std::to_string(value / 3600);
    case GrowthTaskConfig::Mount:
    // Ten stars make a step and steps count from 1: 22 gives 22 / 10 + 1 = 3 and 22 % 10 = 2, so
    // "3阶2星". The divisions above drop the rest, so a power of 25000 reads "2万".
    case GrowthTaskConfig::Wings: return std::to_string(value / 10 + 1) + "阶" + std::to_string(value % 10) + "星";
    default: return std::to_string(value);
    }
}

} // namespace zk
