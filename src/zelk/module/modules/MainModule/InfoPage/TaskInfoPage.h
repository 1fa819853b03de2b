#pragma once
#include "module/modules/MainModule/InfoPage/TaskPage.h"

namespace zk {

class ListRow;
class ListView;
class MoviePlayer;

// The list of the player's tasks, headed by the origins. The task that he goes on with is marked.
class TaskInfoPage : public TaskPage {
public:
    explicit TaskInfoPage(Node* container);

    void updatePage(Rows rows) override;
    void updateDesc(const std::map<int, std::string>& descs) override;
    void updateShowTimeItem(const std::map<int, std::string>& times) override;
    void selectTaskByIndex(int index) override;
    void selectTaskById(int taskId) override;
    void toRunTaskById(int taskId) override;

private:
    void onRowTap(ListRow& row);
    void buildRow(ListRow& row);
    void fillRow(ListRow& row);
    void fillTask(ListRow& row, const TaskRow& task);
    void showTime(ListRow& row);
    void showMark(ListRow& row);
    void select(int index);
    const TaskRow& rowAt(int index) const { return _taskInfo[std::size_t(index) - 1]; }

    Rows _taskInfo;
    std::map<int, std::string> _timeListByTaskId;
    int _curSelectIndex = 0; // from 1, 0 for none
    Ref<ListView> _list;
    Ref<Node> _mark;
    Ref<MoviePlayer> _glow;
};

} // namespace zk
