#include "base/Clock.h"
#include "events/World.h"
#include "module/manager/Busy.h"
#include "protocol/GameEnum.h"
#include "protocol/Task.h"
#include "state/copy/CopyManager.h"
#include "state/task/TaskManager.h"

namespace zk {

// Whom the story or a guide has sent into a copy goes on with the story by himself, once he is out again and has seen
// what he has won.
class StoryReturn : public BaseManager {
public:
    void clear() override { forget(); }
    void dispose() override {
        forget();
        BaseManager::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&StoryReturn::onTasks, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &StoryReturn::onEntered, isRegister);
    }

private:
    static constexpr std::string_view Timer = "StoryReturn.goOn";

    void onTasks(const GCTaskConditionUpdateRsp& news) {
        if (!isInCopy()) return;
        for (const TaskRecord& record : news.task)
            if (record.state == TaskState::COMPLETED && find(record.id)) _taskId = record.id;
    }
    void onEntered() {
        constexpr double Look = .5, Patience = 60;
        const TaskData* last = the<TaskManager>().getLastTask();
        if (isInCopy() && isPlayerLed() && last && find(last->getId())) _taskId = last->getId();
        if (!_taskId || isInCopy()) return the<SchedulerCaller>().removeCaller(Timer);
        _until = the<Clock>().running() + Patience;
        the<SchedulerCaller>().addCaller(Timer, {this, &StoryReturn::goOn}, 0, Look);
    }
    void goOn() {
        if (the<Clock>().running() > _until) return forget(); // he has turned to something else
        if (!isPlayerFree()) return;
        const TaskData* task = find(_taskId);
        forget();
        if (!task || leadsIntoCopy(*task)) return;
        the<TaskManager>().setLastTaskId(task->getId());
        the<TaskManager>().findWayOrTransfer(*task, "MainTask");
    }
    void forget() {
        _taskId = 0;
        the<SchedulerCaller>().removeCaller(Timer);
    }

    static bool isInCopy() {
        auto& copies = the<CopyManager>();
        return copies.getCurProcessor() && !copies.canJoinTeamCopy();
    }
    static bool leadsIntoCopy(const TaskData& task) { // which he may have left for good reasons
        return task.getState() == TaskState::RECEIVED &&
               task.getCurCondition().conditiontype == TaskCondition::PassCopy;
    }
    static const TaskData* find(int taskId) {
        const TaskData* task = the<TaskManager>().getTaskById(taskId);
        return task && task->getType() == ENUM::TASK_TYPE::MAIN ? task : nullptr;
    }

    int _taskId = 0; // done in the copy, or left for it
    double _until = 0;
};
ZK_MANAGER(StoryReturn)

} // namespace zk
