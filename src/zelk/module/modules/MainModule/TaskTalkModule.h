#pragma once
#include "engine/Movie.h"
#include "events/World.h"
#include "module/UIModule.h"
#include "protocol/Task.h"
#include "protocol/World.h"

namespace zk {

class Button;
class TaskData;

// Somebody in the world speaks to the hero about a task: he offers it, tells what he knows, or takes it back. A tap
// anywhere goes on; what the same person has to say next follows in the same place.
class TaskTalkModule : public UIModule {
public:
    void reOpenUpdate(const Data& loadData) override { show(loadData); }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void show(const Data& loadData);
    void show(TaskData* task);
    void showPerson(Node* panel, std::uint32_t kind, const std::string& name);
    void onTap();
    void onTaskUpdate(const GCTaskConditionUpdateRsp&) { goOn(); }
    void onNewTask(const GCNewTaskRsp&) { goOn(); }
    void onSent(const WayTarget& way);
    void onEnterScene(const GCEnterSceneRsp&) { closeSelf(); }
    void goOn();
    bool isFurther(const TaskData& task) const;
    bool isAnswered() const;
    TaskData* next() const; // what he speaks about then; nothing once he has ended

    Ref<TaskData> _task; // kept, though the player may have it no longer
    int _npc = 0;
    TaskRecord _said{}; // as far as the task was when he began to speak
    bool _isHeard = false;
    Ref<Node> _panel;
    Button* _answer = nullptr; // it stays, so that quick taps go through the talk
    Ref<MoviePlayer> _figure;
};

} // namespace zk
