/*
 * Carries out one guide item about a task: `begin` hands `runFunction` a table that pairs names
 * with handlers. Checking the state ends the item after a delay, or waits for a task update that
 * reaches the wanted state; starting or stopping the walk ends it after a delay.
 */
#include "module/modules/GuideModule/GuideBase.h"
#include "state/task/TaskManager.h"
#include "state/world/TaskFindWayManager.h"

#include <cstdlib>

namespace zk {

// Waits until the task `taskId` stands at `state` or further, or sends the hero on his way to it, or stops him.
class GuideTask : public GuideBase {
protected:
    void begin() override;

private:
    void guideTaskState();
    void guideFindWay();
    void guideStopFindWay();
    void onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& update);
    // The wanted state comes as text and is compared as a number: with "2", a task at 2 or 3 is
    // far enough, one at 1 isn't.
    bool isFarEnough(TaskState state) const { return int(state) >= std::atoi(object().state.c_str()); }
};
ZK_CLASS(GuideTask)

void GuideTask::begin() {
    static constexpr Function<GuideTask> Functions[] = {{"TaskState", &GuideTask::guideTaskState},
                                                        {"FindWay", &GuideTask::guideFindWay},
                                                        {"StopFindWay", &GuideTask::guideStopFindWay}};
    runFunction(Functions);
}

void GuideTask::guideTaskState() {
    const TaskData* task = the<TaskManager>().getTaskById(object().taskId);
    if (!task) return;
    if (isFarEnough(task->getState())) delayEndItem(tagged("Task_Check_State_End_Delay"));
    else registerCmd(&GuideTask::onGCTaskConditionUpdateRsp, true);
}

void GuideTask::onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& update) {
    // An update may carry several tasks; returning at the first match keeps the item from being
    // ended twice.
    for (const TaskRecord& task : update.task)
        if (task.id == object().taskId && isFarEnough(task.state)) return endItem();
}

void GuideTask::guideFindWay() {
    // An unknown task only leaves out the walk; the item still ends.
    if (const TaskData* task = the<TaskManager>().getTaskById(object().taskId))
        the<TaskFindWayManager>().findWay(task->way());
    delayEndItem(tagged("Task_Find_Way_End_Delay"));
}

void GuideTask::guideStopFindWay() {
    the<TaskFindWayManager>().stopFindWay(object().count);
    delayEndItem(tagged("task_find_way_stop_end_delay"));
}

} // namespace zk
