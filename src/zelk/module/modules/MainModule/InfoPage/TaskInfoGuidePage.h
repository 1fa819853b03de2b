#pragma once
#include "module/modules/MainModule/InfoPage/TaskPage.h"

namespace zk {

class RichText;

// The one task that a new player sees: its story, what it asks for, and a button that goes on with it.
class TaskInfoGuidePage : public TaskPage {
public:
    explicit TaskInfoGuidePage(Node* container);

    void updatePage(Rows rows) override; // without a row all stays as it is
    void selectTaskByIndex(int index) override;

protected:
    void registerAll(bool isRegister) override;

private:
    void run() { selectTaskByIndex(1); }

    TaskRow _task;
    Ref<RichText> _story, _condition;
};

} // namespace zk
