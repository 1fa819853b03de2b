#pragma once
#include "module/BasePage.h"
#include "module/modules/MainModule/InfoPage/OriginStrip.h"
#include "protocol/Skill.h"

#include <cstdlib>
#include <map>

namespace zk {

// A line of the task list.
struct TaskRow {
    std::string name; // the task's id, or "onHook" for the way to the hunting map, "onSource" for the origins
    int type = 0;     // ENUM::TASK_TYPE, or Hunting
    std::string title{};
    std::string desc{};      // rich text, what is to be done
    std::string navigate{};  // how a main task leads on
    std::string resetDesc{}; // its story
    bool isDone = false;     // it can be handed in
    std::string btnText{};   // without one there is no button
    Callback<void()> btnFunc{};
    bool isBtnBeside = false;                           // a small one behind the last line
    Callback<void(const std::string& name)> callFunc{}; // goes on with it

    static constexpr int Hunting = 50;
    int taskId() const { return std::atoi(name.c_str()); } // 0 for what is no task
};

// What the task tracker shows: one task while the player is new, later a list.
class TaskPage : public BasePage {
public:
    using Rows = std::vector<TaskRow>;
    explicit TaskPage(Node* container);

    virtual void updatePage(Rows rows) = 0;
    virtual void updateDesc(const std::map<int, std::string>&) {}         // by task, where nothing else has changed
    virtual void updateShowTimeItem(const std::map<int, std::string>&) {} // the time that is left, by task
    virtual void selectTaskByIndex(int index) = 0;                        // marks it and goes on with it
    virtual void selectTaskById(int) {}                                   // only marks it
    virtual void toRunTaskById(int) {}

protected:
    void registerAll(bool isRegister) override;

    Ref<OriginStrip> _origin; // for the page to place

private:
    void onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp&) { _origin->refresh(); }
    void onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify&) { _origin->refresh(); }
};

} // namespace zk
