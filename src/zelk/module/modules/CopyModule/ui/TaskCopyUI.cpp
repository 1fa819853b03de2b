/*
 * Runs the task tracker: it shows the hero's tasks as rows and sends him on to the next one by
 * itself. Messages and bag events only leave notes in _progressed, _isListChanged and
 * _nextFindTask and ask for a refresh through updateTask. onDelayUpdate then redraws the page,
 * clears the notes and, if a next task is noted, runs it through onClick just as a tap would.
 * Hidden tasks have end times of their own, gathered while the rows are built and counted down by
 * a timer each second.
 */
#include "module/modules/CopyModule/ui/TaskCopyUI.h"

#include "base/Log.h"
#include "core/ClassRegistry.h"
#include "core/Notices.h"
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "events/Bag.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/Busy.h"
#include "module/modules/MainModule/InfoPage/TaskInfoGuidePage.h"
#include "module/modules/MainModule/InfoPage/TaskInfoPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/HuntManager.h"
#include "state/growth/OriginManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>
#include <optional>

namespace zk {

ZK_CLASS(TaskCopyUI)

namespace {

using namespace ENUM::TASK_TYPE;

constexpr float FromTop = 5;
constexpr std::string_view TimeTimer = "MainTask_Show_Time", LeaveTimer = "TaskCopyUI_leaveScreen",
                           GuideKey = "main_task_close";
constexpr float UpdateDelay = .5f;
constexpr double TimeToRead = 2;
constexpr int HuntingLevel = 50, HideTaskIcon = 53;
constexpr int UsualLoops = 20, LastLoop = 20, UsualOrigin = 20002, TellsOriginLevel = 2;
constexpr std::uint32_t DoneMovie = 0x95100002;

void showTaskTitle() { the<EventManager>().dispatchEvent(EventName::GUIDE_SHOW_MIN_BOX_EVENT, std::string("task")); }

std::string descOf(const TaskData& task) {
    std::string desc = the<TaskManager>().getTaskCdtDesc(task, Palette::COLOR_1_STR);
    const TaskCondition& condition = task.getCurCondition();
    // Such a condition shows the level that opens an origin instead of the usual text, which stays
    // as the fallback when no level is found.
    if (condition.showDescType != TellsOriginLevel) return desc;
    std::string level = the<OriginManager>().getOpenLevelDes(condition.originId ? condition.originId : UsualOrigin);
    return level.empty() ? desc : Palette::COLOR_1_STR + level;
}

// How many loops of a task that comes in rounds are done; none for other tasks.
struct Loops {
    int done = 0, all = 0;
};
std::optional<Loops> loopsOf(int type) {
    const auto& tasks = the<TaskManager>();
    int loop = 0;
    if (type == DAILY) loop = int(the<RoleManager>().getProp(RoleProp::taskDailyNum));
    else if (type == GANG) loop = tasks.getTaskGangNum();
    else if (type == KILL) loop = tasks.getTaskKillNum();
    else return std::nullopt;
    int all = tasks.getSumLoopNumByType(type);
    // The counter names the loop under way, so one less is done: loop 5 gives 4, and both 0 and 1
    // give 0. A sum of 0 in the table stands for the usual number, so loop 5 then reads 4/20.
    return Loops{std::max(1, loop) - 1, all ? all : UsualLoops};
}

} // namespace

void TaskCopyUI::registerAll(bool isRegister) {
    registerCmd(&TaskCopyUI::onGCTaskListRsp, isRegister);
    registerCmd(&TaskCopyUI::onGCNewTaskRsp, isRegister);
    registerCmd(&TaskCopyUI::onGCTaskConditionUpdateRsp, isRegister);
    registerCmd(&TaskCopyUI::onGCAllDailyTaskDoneRsp, isRegister);
    addEvent(EventName::SHOW_MAIN_TASK_PAGE, &TaskCopyUI::onShowPage, isRegister);
    addEvent(EventName::GUIDE_SELECT_MAIN_TASK_EVENT, &TaskCopyUI::onSelectIndex, isRegister);
    addEvent(EventName::SELECT_MAIN_TASK_TASK_ID, &TaskCopyUI::onSelectId, isRegister);
    addEvent(EventName::CLEAR_MAIN_TASK_SELECT, &TaskCopyUI::onClear, isRegister);
    addEvent(EventName::BAG_POS_UPDATE_EVENT, &TaskCopyUI::onItems, isRegister);
}

void TaskCopyUI::doLoad(const Data& loadData) {
    CopyInfoUI::doLoad(loadData);
    _root->pos(0, FromTop);
    addInfoPage();
    the<GuideManager>().setCanStopMainTaskGuide(GuideKey);
    // Has to follow addInfoPage: building the rows fills the list of end times that decides
    // whether the timer is needed.
    checkTimeStart();
}

void TaskCopyUI::unload() {
    // Without this guard a repeated unload would give the guide its permission back a second time.
    if (!isLoaded()) return;
    the<GuideManager>().setCanStopMainTaskGuide(GuideKey, true);
    closeInfoPage();
    CopyInfoUI::unload();
}

void TaskCopyUI::dispose() {
    for (std::string_view timer : {TimeTimer, LeaveTimer}) the<SchedulerCaller>().removeCaller(timer);
    CopyInfoUI::dispose();
}

// ---- the page

void TaskCopyUI::addInfoPage() {
    if (_infoPage) return;
    // The style is remembered with the page. Rows and refreshes must fit the page that was built,
    // even when the manager has changed its mind since; onDelayUpdate is where the two are
    // compared.
    _isGuidePage = the<TaskManager>().isOldTaskPanelStyle();
    if (_isGuidePage) _infoPage = new TaskInfoGuidePage(_root.get());
    else _infoPage = new TaskInfoPage(_root.get());
    _infoPage->load();
    _infoPage->updatePage(getRows());
    showTaskTitle();
}

void TaskCopyUI::closeInfoPage() {
    // The member is emptied before dispose runs, so nothing called from there can reach the old
    // page through it.
    if (_infoPage) std::exchange(_infoPage, nullptr)->dispose();
}

void TaskCopyUI::updateInfoPage() {
    // The whole list is rebuilt unless all that is known to have changed is the progress of
    // certain tasks. Empty _progressed means that nothing is known in detail, so it also leads to
    // a rebuild.
    if (_infoPage && (_isGuidePage || _isListChanged || _progressed.empty())) {
        _infoPage->updatePage(getRows());
    } else if (_infoPage) {
        std::map<int, std::string> descs;
        // A task may have gone since it was noted; it is then left out.
        for (int id : _progressed)
            if (const TaskData* task = the<TaskManager>().getTaskById(id)) descs[id] = descOf(*task);
        _infoPage->updateDesc(descs);
    }
    checkTimeStart();
}

void TaskCopyUI::onShowPage(const ShowEvent& event) {
    if (event.isShow) addInfoPage();
    else closeInfoPage();
}

// The first task counts as 1, whatever stands above it.
void TaskCopyUI::onSelectIndex(int index) {
    // The list page has the source row on top, so index 1 becomes 2 there. The guide page has no
    // such row, and the audit version drops it.
    bool isList = !_isGuidePage && !GameLauncher::IS_AUDIT_VERSION;
    if (_infoPage) _infoPage->selectTaskByIndex(index + (isList ? 1 : 0));
}

void TaskCopyUI::onSelectId(const TaskIdEvent& event) {
    if (_infoPage) _infoPage->toRunTaskById(event.taskId);
}

void TaskCopyUI::onClear() {
    // Type 0 matches no task in onGCNewTaskRsp, so only main tasks marked as automatic go on by
    // themselves after this.
    _oldTaskType = 0;
    the<TaskManager>().setLastTask();
}

// ---- its rows

TaskPage::Rows TaskCopyUI::getRows() { return _isGuidePage ? getMainTaskInfo() : getTaskInfo(); }

TaskPage::Rows TaskCopyUI::getMainTaskInfo() {
    // The guide page has no rows for hidden tasks, but their end times are still needed for the
    // icon. getStar holds that time here.
    for (const auto& [id, task] : the<TaskManager>().getTaskListByType(HIDE)) _timeListByTaskId[id] = task->getStar();
    // Returns within the first pass: this page shows a single main task.
    for (const auto& [id, task] : the<TaskManager>().getTaskListByType(MAIN))
        return {{.name = std::to_string(id),
                 .type = MAIN,
                 .desc = the<TaskManager>().getTaskCdtDesc(*task, Palette::COLOR_1_STR),
                 .resetDesc = task->getDesc(),
                 .callFunc = {this, &TaskCopyUI::onClick}}};
    return {};
}

TaskPage::Rows TaskCopyUI::getTaskInfo() {
    TaskPage::Rows rows{{.name = "onSource", .type = SOURCE, .callFunc = {this, &TaskCopyUI::onClick}}};
    // rowOf also notes the end times of hidden tasks, so building the rows is more than reading.
    for (const Ref<TaskData>& task : the<TaskManager>().getMain8TaskList()) rows.push_back(rowOf(*task));
    if (the<RoleManager>().getLevel() >= HuntingLevel)
        rows.push_back(
            {.name = "onHook",
             .type = TaskRow::Hunting,
             .title = L("task_panel_btn_onHook"),
             .desc = Palette::COLOR_1_STR + L("task_panel_btn_onHookContent", the<HuntManager>().getHuntSceneName()),
             .callFunc = {this, &TaskCopyUI::onClick}});
    // Done last, so that it also takes away the source and hunting rows.
    if (GameLauncher::IS_AUDIT_VERSION) std::erase_if(rows, [](const TaskRow& row) { return row.type != MAIN; });
    return rows;
}

TaskRow TaskCopyUI::rowOf(const TaskData& task) {
    int id = task.getId();
    auto loops = loopsOf(task.getType());
    TaskRow row{.name = std::to_string(id),
                .type = task.getType(),
                .title = task.getName() + (loops ? format("(%d/%d)", loops->done, loops->all) : std::string()),
                .desc = descOf(task),
                .isDone = task.getState() == TaskState::COMPLETED,
                .callFunc = {this, &TaskCopyUI::onClick}};
    // Only a finished task needs the person, for the hint that leads back to him.
    const ObjLayout* person = row.isDone ? task.person() : nullptr; // who takes it back
    if (row.type == MAIN) row.navigate = person ? L("task_back_to", person->ObjName) : task.getNavigate();
    // loops has a value here, because loopsOf returns one for both of these types; the callback
    // below depends on it.
    if ((row.type == DAILY || row.type == GANG) && !row.isDone) {
        row.isBtnBeside = true;
        row.btnText = L("taskdone_title");
        row.btnFunc = {this, [id, loops = *loops] {
                           the<ModuleManager>().open(
                               TaskDoneBuyData{.taskId = id, .sumLoop = loops.all, .curLoop = loops.done});
                       }};
    }
    // The callback keeps the id, not the task, and openHideTask looks it up when tapped. A task
    // that is gone by then opens nothing.
    if (row.type == HIDE) {
        row.btnText = task.getState() == TaskState::RECEIVED ? "立即前往" : "领取奖励";
        row.btnFunc = {this, [this, id] { openHideTask(id); }};
        _timeListByTaskId[id] = task.getStar();
    }
    return row;
}

void TaskCopyUI::openHideTask(int taskId) {
    const TaskData* task = the<TaskManager>().getTaskById(taskId);
    if (task && !task->getCurCondition().hideData.empty())
        openScreen(TaskReceiveHideData{task->getCurCondition().hideData});
}

// ---- refreshes. Messages about tasks come in bursts, and those of half a second share one.

void TaskCopyUI::updateTask(bool onlyProgress) {
    // Noted before the early return below, so that a change which arrives during the wait still
    // leads to a rebuild.
    if (!onlyProgress) _isListChanged = true;
    // The flag stays true while a refresh is waiting. Of five messages within the half second the
    // first starts the wait and the others only leave their notes.
    if (std::exchange(_delayUpdate, true)) return;
    // No timer with a key: the hunting map has a tracker of its own, beside the one that waits for the hero's return.
    _root->run(sequence({delay(UpdateDelay), call({this, &TaskCopyUI::onDelayUpdate})}));
}

void TaskCopyUI::onDelayUpdate() {
    // Cleared first, because updateTask below has to be able to start another wait.
    _delayUpdate = false;
    // The manager has moved from the guide to the list while the guide page is up. The page is
    // replaced by the other class, which builds its own rows, so no update is needed.
    if (_infoPage && _isGuidePage && !the<TaskManager>().isOldTaskPanelStyle()) {
        closeInfoPage();
        addInfoPage();
    } else {
        updateInfoPage();
        if (_infoPage && _isGuidePage) showTaskTitle();
    }
    // Only after the redraw, which reads both notes.
    _progressed.clear();
    _isListChanged = false;
    // He isn't led away from what he has won, nor into a copy behind it.
    bool isReading = isPlayerTalking() && !the<ModuleManager>().isOpen(TaskTalkData::key);
    // The next task stays noted and another refresh is started, so this is tried again every half
    // second until he has finished reading.
    if (_nextFindTask && isReading) return updateTask(true);
    // Taken out before it is run, so one note sends the hero on once. In the audit version it is
    // dropped without effect.
    int next = std::exchange(_nextFindTask, 0);
    if (!next || GameLauncher::IS_AUDIT_VERSION) return;
    if (_infoPage) _infoPage->selectTaskById(next);
    onClick(std::to_string(next));
}

void TaskCopyUI::onGCTaskListRsp(const GCTaskListRsp&) {
    // The list is new as a whole, so single notes of progress no longer matter, and with none left
    // updateInfoPage rebuilds the rows. This one doesn't wait for the shared refresh.
    _progressed.clear();
    updateInfoPage();
}

// Some tasks ask for them.
void TaskCopyUI::onItems() {
    // The bag changes often, so a refresh is asked for only if a listed task counts items that are
    // held.
    bool isAsked = std::ranges::any_of(the<TaskManager>().getMain8TaskList(), [](const Ref<TaskData>& task) {
        return task->getCurCondition().conditiontype == TaskCondition::HoldItem;
    });
    if (isAsked) updateTask();
}

void TaskCopyUI::onGCAllDailyTaskDoneRsp(const GCAllDailyTaskDoneRsp&) { updateTask(); }

// ---- going on

void TaskCopyUI::onClick(const std::string& name) {
    if (isHide()) return;
    if (name == "onHook") return the<HuntManager>().enterHuntCopyAuto();
    auto& tasks = the<TaskManager>();
    // A name that is no number, such as that of the source row, becomes 0 in atoi. If no task is
    // found, only the click event below goes out.
    if (Ref<TaskData> task = tasks.getTaskById(std::atoi(name.c_str()))) {
        // Remembered for onGCNewTaskRsp and onFinished, which choose the next task by the kind
        // that was run last.
        _oldTaskType = task->getType();
        WRITE_INFO("run task " + name, "task");
        tasks.setLastTaskId(task->getId());
        tasks.findWayOrTransfer(*task, "MainTask");
    }
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("MainTaskClick"));
}

// A main task goes on where its table says so, others after one of their kind.
void TaskCopyUI::onGCNewTaskRsp(const GCNewTaskRsp& news) {
    const auto& tasks = the<TaskManager>();
    // After daily tasks the way leads on to gang tasks. Only when none of those is held may a new
    // kill task take over.
    bool isDailyOver = _oldTaskType == DAILY && tasks.getTaskListByType(GANG).empty();
    auto goesOn = [&](const TaskRecord& record) {
        const TaskData* task = tasks.getTaskById(record.id);
        if (!task) return false;
        int type = task->getType();
        if (type == MAIN) return task->getCurCondition().isAuto;
        // The same kind goes on, except for branch tasks. The test for type 0 keeps a cleared
        // _oldTaskType from matching.
        return (type && type == _oldTaskType && type != BRANCE) || (type == KILL && isDailyOver);
    };
    auto next = std::find_if(news.task.begin(), news.task.end(), goesOn);
    // The first match in the message wins. Without one, a task noted earlier stays next.
    if (next != news.task.end()) _nextFindTask = next->id;
    updateTask();
}

void TaskCopyUI::onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& news) {
    bool onlyProgress = true;
    for (const TaskRecord& record : news.task) {
        Ref<TaskData> task = the<TaskManager>().getTaskById(record.id);
        // A record whose task the manager no longer has stands for one that is finished.
        if (task) onConditionUpdate(*task);
        else onFinished(record.id);
        // A task that goes from 3 to 4 of 10 keeps its state, and only its text is renewed. One
        // that becomes complete changes its state, and a single such record is enough to have the
        // whole list rebuilt.
        if (task && task->getState() == task->getOldState()) _progressed.insert(record.id);
        else onlyProgress = false;
    }
    updateTask(onlyProgress);
}

void TaskCopyUI::onConditionUpdate(const TaskData& task) {
    bool isNewState = task.getState() != task.getOldState();
    if (task.getState() == TaskState::COMPLETED) playDoneEffect();
    if (task.getState() == TaskState::COMPLETED && isNewState) leaveScreenOf(task);
    const TaskData* last = the<TaskManager>().getLastTask();
    // The task that was run last goes on only when its state changes, not at each bit of progress.
    // If none was run, any main task may go on.
    bool isOwn = last ? last->getId() == task.getId() && isNewState : task.getType() == MAIN;
    if (isOwn && task.getCurCondition().isAuto) _nextFindTask = task.getId();
}

// Who has done in a screen what the task asked for is led back to the task.
void TaskCopyUI::leaveScreenOf(const TaskData& task) {
    const std::string& screen = task.getCurCondition().screen;
    if (screen.empty() || task.getType() != MAIN || !the<ModuleManager>().isOpen(screen)) return;
    tellPlayer(L("task_done_in_screen", task.getName()));
    // The screen's name and the id are copied into the callback, since the task may be gone when
    // it runs two seconds later.
    auto goOn = [this, screen, id = task.getId()] {
        the<ModuleManager>().close(screen);
        onClick(std::to_string(id));
    };
    the<SchedulerCaller>().addCaller(LeaveTimer, {this, goOn}, 1, TimeToRead);
}

// After the last loop of a round the hero goes on with another round.
void TaskCopyUI::onFinished(int taskId) {
    // The task itself is no longer held, so its kind and loop come from the table.
    const TaskInfoConfig* cfg = the<TaskManager>().getTaskCfgById(taskId);
    if (!cfg || cfg->loopNum != LastLoop || _oldTaskType == MAIN) return;
    // The order is the preference: daily, gang, kill, without the kind just finished. After the
    // last daily loop, with gang and kill tasks held, the last entry of the gang list comes next.
    for (int type : {DAILY, GANG, KILL}) {
        auto held = the<TaskManager>().getTaskListByType(type);
        if (type == cfg->type || held.empty()) continue;
        _nextFindTask = held.rbegin()->first;
        WRITE_INFO("after the last loop of " + std::to_string(taskId) + " on to " + std::to_string(_nextFindTask),
                   "task");
        return;
    }
}

void TaskCopyUI::playDoneEffect() {
    constexpr Point Place{300, -30};
    if (_doneEffect) _doneEffect->remove();
    _doneEffect =
        ZelkUtil::playMovie(
            {.movieName = DoneMovie, .parent = _root.get(), .x = Place.x, .y = Place.y, .playEndRemove = true})
            ->getContainer();
}

// ---- the time that is left for hidden tasks

void TaskCopyUI::checkTimeStart() {
    auto& timers = the<SchedulerCaller>();
    // The timer exists only while end times are noted. One that is already running is left alone,
    // so that frequent refreshes don't put off its next tick.
    if (_timeListByTaskId.empty()) timers.removeCaller(TimeTimer);
    else if (!timers.hasCaller(TimeTimer)) timers.addCaller(TimeTimer, {this, &TaskCopyUI::onShowTime}, 0, 1);
}

void TaskCopyUI::onShowTime() {
    auto now = std::int64_t(GameUtil::getTimerS());
    // A task that ends in this very second stays for one more tick. Those past their end go first,
    // so the differences below are never negative.
    std::erase_if(_timeListByTaskId, [now](const auto& entry) { return entry.second < now; });
    std::map<int, std::string> times;
    for (const auto& [id, end] : _timeListByTaskId) {
        times[id] = GameUtil::getTimerString(double(end - now));
        // All hidden tasks share one icon, so with several of them the text of the last one in the
        // list remains.
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_UPDATE_ICON_TEXT,
                                          IconTextEvent{.iconId = HideTaskIcon, .timeTxt = times[id]});
    }
    if (_infoPage) _infoPage->updateShowTimeItem(times);
    // Stops this timer once the last entry has run out.
    checkTimeStart();
}

} // namespace zk
