/*
 * Shows what one person says about one task, and moves to that person's next words after each tap.
 * show() draws the talk and notes how far the task has come; a tap ends the talk with the
 * TaskManager and starts a timer; task messages call goOn(), which shortens the wait once the
 * answer is there. When the timer fires, next() picks what the same person says now, and a null
 * from it closes the window. The flag _isHeard divides the two phases: before the tap task
 * messages are ignored, after it further taps are.
 */
#include "module/modules/MainModule/TaskTalkModule.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(TaskTalkModule)

namespace {

constexpr std::string_view AnswerTimer = "task_talk_answer";
constexpr double AnswerTime = 3, Burst = .1; // until he has nothing more to say; messages about tasks come together
constexpr float Shade = 70, FigureScale = 2;
constexpr Size Board{1000, 200}, Name{240, 40};
constexpr float TextX = -270, TextWidth = 530, AnswerX = 380;

std::string_view answerTo(TaskState state) {
    return state == TaskState::ACCEPTABLE ? "接受任务" : state == TaskState::COMPLETED ? "领取奖励" : "继续";
}

} // namespace

void TaskTalkModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&TaskTalkModule::onTaskUpdate, isRegister);
    registerCmd(&TaskTalkModule::onNewTask, isRegister);
    registerCmd(&TaskTalkModule::onEnterScene, isRegister);
    addEvent(EventName::HERO_TASK_AUTO_MOVING, &TaskTalkModule::onSent, isRegister);
}

void TaskTalkModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &TaskTalkModule::onTap}, Shade);
    show(loadData);
}

// The timer goes first because its callback works on this object's task and panel. The figure has
// its own dispose and is not just dropped with the panel it was placed in.
void TaskTalkModule::doUnLoad(const Data& loadData) {
    the<SchedulerCaller>().removeCaller(AnswerTimer);
    if (_figure) std::exchange(_figure, nullptr)->dispose();
    _panel = nullptr, _task = nullptr;
    UIModule::doUnLoad(loadData);
}

void TaskTalkModule::show(const Data& loadData) {
    show(the<TaskManager>().getTaskById(loadData.as<TaskTalkData>().taskId));
}

void TaskTalkModule::show(TaskData* task) {
    the<SchedulerCaller>().removeCaller(AnswerTimer); // he may have come to somebody else meanwhile
    // A null task, one without talk and one without a person all end here, so next() can close the
    // window simply by returning null.
    const ObjLayout* person = task && task->isTalk() ? task->person() : nullptr;
    if (!person) return closeSelf();
    // The panel, figure and button are built again only for another person. The same person going
    // on gets new words alone, without a second fade in.
    bool isOther = _npc != task->npc() || !_panel;
    _task = task, _npc = task->npc(), _said = task->record, _isHeard = false;
    if (isOther) {
        if (_panel) _panel->remove();
        _panel = _root->add<Node>()->pos(0, Board.height / 2 + 24 - the<Scene>().size().height / 2)->pin(.5f, 0);
        showPerson(_panel.get(), person->ObjType, person->ObjName);
        _answer = _panel->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->onTap({this, &TaskTalkModule::onTap});
    }
    _panel->removeChild("words");
    auto* words = _panel->add<Node>()->name("words");
    words->add<Label>("【" + task->getName() + "】", 20, Palette::COLOR_Q_9)->anchor(0, .5f)->pos(TextX - 8, 62);
    words->add<RichText>(task->getTalk(), 22, Palette::COLOR_NEW_12)->wrap(TextWidth)->anchor(0, 1)->pos(TextX, 40);
    // The reward is drawn while the task is offered or finished, not while it is under way. The
    // button then moves down to -48 to leave room for the row at 42; without a row it sits at 0.
    bool isPaid = task->getState() != TaskState::RECEIVED && !task->cfg->reward.empty();
    if (isPaid)
        words->add<RewardRow>(RewardRowOptions{.scale = .75f, .mine = true, .mostWidth = 200})
            ->show(task->cfg->reward)
            ->pos(AnswerX, 42);
    _answer->text(answerTo(task->getState()))->pos(AnswerX, isPaid ? -48 : 0);
}

void TaskTalkModule::showPerson(Node* panel, std::uint32_t kind, const std::string& name) {
    panel->opacity(0)->cascadeOpacity(true)->run(fadeIn(.2f));
    if (_figure) _figure->dispose();
    _figure = ZelkUtil::playStateMovie({.movieName = kind,
                                        .parent = panel,
                                        .x = -390,
                                        .y = -60,
                                        .scaleX = FigureScale,
                                        .scaleY = FigureScale,
                                        .zorder = 1});
    panel->add<Sprite9>("image/duanzao_ditu.png", Board);
    auto* plate = panel->add<Sprite9>("image/jiuyan_yanximingzidi.png", Name)->pos(-390, -74)->z(2);
    plate->add<Label>(name, 20, Palette::COLOR_NEW_5)->pos(Name.width / 2, Name.height / 2);
}

void TaskTalkModule::onTap() {
    // Only the first tap on a talk counts; show() clears the flag when new words are up.
    if (std::exchange(_isHeard, true)) return;
    // This longer wait covers the case that no message comes. If the task is still unchanged after
    // 3 seconds, next() gives null and the window closes.
    the<SchedulerCaller>().addCaller(AnswerTimer, {this, [this] { show(next()); }}, 1, AnswerTime);
    // The id is read before endTalk, so the event below does not depend on _task still being set
    // afterwards.
    int task = _task->getId();
    the<TaskManager>().endTalk(*_task);
    the<EventManager>().dispatchEvent(EventName::GUIDE_DO_ONE_TALK_DONE, task);
}

// What lies beside the talk has sent the hero elsewhere, where nobody speaks to him.
void TaskTalkModule::onSent(const WayTarget& way) {
    if (way.sceneId && !_isHeard) closeSelf();
}

void TaskTalkModule::goOn() {
    // Task messages may concern other tasks, so each one is checked against the task spoken of.
    // The short wait lets the rest of a burst arrive before next() looks.
    if (_isHeard && isAnswered())
        the<SchedulerCaller>().addCaller(AnswerTimer, {this, [this] { show(next()); }}, 1, Burst);
}

// Compares with the copy taken in show(): a new state counts, and so does progress within the same
// state, such as a condition going from 1 to 2.
bool TaskTalkModule::isFurther(const TaskData& task) const {
    return task.getState() != _said.state || task.record.condition != _said.condition;
}

// Who has handed in a task hears of the next one in a message of its own, which can take its time.
bool TaskTalkModule::isAnswered() const {
    auto& tasks = the<TaskManager>();
    // While the player still has the task, only a change in it is an answer. Once it is gone, one
    // following task in the manager is enough, and with none to follow there is nothing to wait
    // for.
    if (const TaskData* same = tasks.getTaskById(_task->getId())) return isFurther(*same);
    const auto& following = _task->cfg->nextTask;
    return following.empty() ||
           std::ranges::any_of(following, [&](int id) { return tasks.getTaskById(id) != nullptr; });
}

TaskData* TaskTalkModule::next() const {
    auto speaks = [this](const TaskData* task) { return task && task->npc() == _npc && task->isTalk(); };
    auto& tasks = the<TaskManager>();
    // A task still held shuts out its followers: it either has something new to say here or the
    // talk ends.
    if (TaskData* same = tasks.getTaskById(_task->getId())) return isFurther(*same) && speaks(same) ? same : nullptr;
    // Followers are tried in table order. With 12 and 13 listed and 12 belonging to another
    // person, 13 is taken if this one speaks about it.
    for (int id : _task->cfg->nextTask)
        if (TaskData* task = tasks.getTaskById(id); speaks(task)) return task;
    return nullptr;
}

} // namespace zk
