#pragma once
#include "core/Processable.h"
#include "events/World.h"
#include "state/task/TaskData.h"

#include <functional>
#include <optional>

namespace zk {

// The player's tasks, and the way to where they are done.
class TaskManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    TaskData* getTaskById(int taskId) const; // nothing once it is finished
    TaskInfoConfig* getTaskCfgById(int taskId) const;
    std::map<int, Ref<TaskData>> getTaskListByType(int type) const;
    std::vector<Ref<TaskData>> getMain8TaskList() const; // those to show, in order
    // A task with a condition of a type that the check accepts; nothing without one.
    std::pair<TaskData*, const TaskCondition*>
    checkCdtTypeOnTask(int cdtType, const std::function<bool(const TaskCondition&)>& check) const;

    std::string getTaskCdtDesc(const TaskData& task, std::string_view colour) const; // rich text
    std::string getTaskTitle() const { return "#main2plist/zhujiemian_zi_renwubai.png"; }
    int getTaskGangNum() const { return loopOf(ENUM::TASK_TYPE::GANG); }
    int getTaskKillNum() const { return loopOf(ENUM::TASK_TYPE::KILL); }
    int getSumLoopNumByType(int type) const; // loops a cycle
    int getPriceByType(int type) const;      // gold for finishing one

    void findWayOrTransfer(const TaskData& task, std::string_view from = {}); // walks in the same scene, else flies
    void toRunDailyTask();
    Ref<TaskData> taskWith(const ObjId& person) const; // of those in the list, the first that leads to him now
    void endTalk(const TaskData& task);                // the hero has heard whom the task names
    TaskData* getLastTask() const { return getTaskById(_lastTask); } // that the player has acted on
    void setLastTaskId(int taskId) { _lastTask = taskId; }
    void setLastTask() { _lastTask = 0; }
    void setTaskCollecting(bool on = false) { _collecting = on; }
    bool isTaskCollecting() const { return _collecting; }

    std::uint32_t getFoughtMonster() const; // kind that the hero fights for a task, 0 for none

    bool isNewBie() const; // once it is over, it is for good
    bool isOldTaskPanelStyle() const { return isNewBie(); }
    void onClickMainIconHideTask(); // shows the hidden task
    void dispatchInitTaskEvent();   // the hero, who has just come, goes on with a main task that does so by itself
    void beginStory() { _storyBegins = true; } // a new role goes to whom he is to meet first

private:
    void onGCTaskListRsp(const GCTaskListRsp& answer);
    void onGCNewTaskRsp(const GCNewTaskRsp& answer) { take(answer.task); }
    void onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& answer);
    void onGCAllDailyTaskDoneRsp(const GCAllDailyTaskDoneRsp& answer);
    void onArrived(const FindWayEvent& way);
    void take(const std::vector<TaskRecord>& tasks);
    void runAtNpc(TaskData& task);
    int loopOf(int type) const;

    std::map<int, Ref<TaskData>> _tasks;
    int _lastTask = 0;
    int _underWay = 0;  // task that the hero walks for
    int _fightsFor = 0; // and for which he fights by himself
    int _accepts = 0;   // and that he has just taken on by a tap, to go about it
    bool _collecting = false;
    bool _storyBegins = false;
    mutable bool _grownUp = false;
};

} // namespace zk
