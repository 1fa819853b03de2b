#pragma once
#include "events/Task.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/TaskPage.h"
#include "state/task/TaskData.h"

#include <set>

namespace zk {

// The task tracker. A tap on a task takes the hero to where it is done, and some tasks go on by themselves.
class TaskCopyUI : public CopyInfoUI {
public:
    void unload() override;
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onGCTaskListRsp(const GCTaskListRsp&);
    void onItems();
    void onGCNewTaskRsp(const GCNewTaskRsp& news);
    void onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& news);
    void onGCAllDailyTaskDoneRsp(const GCAllDailyTaskDoneRsp&);
    void onShowPage(const ShowEvent& event);
    void onSelectIndex(int index);
    void onSelectId(const TaskIdEvent& event);
    void onClear();

    void addInfoPage();
    void closeInfoPage();
    void updateInfoPage();
    TaskPage::Rows getRows();
    TaskPage::Rows getTaskInfo();
    TaskPage::Rows getMainTaskInfo();
    TaskRow rowOf(const TaskData& task);
    void openHideTask(int taskId);

    void updateTask(bool onlyProgress = false);
    void onDelayUpdate();
    void onClick(const std::string& name);
    void onConditionUpdate(const TaskData& task);
    void leaveScreenOf(const TaskData& task);
    void onFinished(int taskId);
    void playDoneEffect();

    void checkTimeStart();
    void onShowTime();

    Ref<TaskPage> _infoPage;
    bool _isGuidePage = false;
    // What the next refresh is for: these tasks have come further, or more than that has changed.
    std::set<int> _progressed;
    bool _isListChanged = false, _delayUpdate = false;
    int _nextFindTask = 0;                         // task that the hero goes on with by himself, 0 for none
    int _oldTaskType = 0;                          // of the task that the player last ran, 0 for none
    std::map<int, std::int64_t> _timeListByTaskId; // when hidden tasks end
    Ref<Node> _doneEffect;
};

} // namespace zk
