/*
 * Holds the player's tasks as the server reports them and leads the hero from one stage to the
 * next. Messages pass through take, which updates the tasks and stops a fight that has served its
 * end. findWayOrTransfer opens a screen, enters a copy or sends the hero off; his arrival leads to
 * runAtNpc, and a talk ends in endTalk with a request. The server's answer then decides whether he
 * goes on by himself. In between, _lastTask, _underWay, _fightsFor and _accepts hold task ids,
 * with 0 for none, so a task that has vanished is simply not found.
 */
#include "state/task/TaskManager.h"

#include "core/InGame.h"
#include "core/LoadingManager.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "events/Task.h"
#include "loaddata/Addon.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(TaskManager)
ZK_IN_GAME(2, [] { the<TaskManager>().dispatchInitTaskEvent(); })
ZK_STARTUP(CGTaskListReq, GCTaskListRsp)

namespace {

constexpr int LastNewbieLevel = 10;
constexpr int Shown = 8;
constexpr int Loops = 20;

// Types in the order of the list.
constexpr int TypeOrder[] = {ENUM::TASK_TYPE::MAIN,  ENUM::TASK_TYPE::CHANGECAREER, ENUM::TASK_TYPE::HIDE,
                             ENUM::TASK_TYPE::DAILY, ENUM::TASK_TYPE::GANG,         ENUM::TASK_TYPE::KILL,
                             ENUM::TASK_TYPE::BRANCE};

} // namespace

void TaskManager::registerAll(bool isRegister) {
    registerCmd(&TaskManager::onGCTaskListRsp, isRegister);
    registerCmd(&TaskManager::onGCNewTaskRsp, isRegister);
    registerCmd(&TaskManager::onGCTaskConditionUpdateRsp, isRegister);
    registerCmd(&TaskManager::onGCAllDailyTaskDoneRsp, isRegister);
    addEvent(EventName::HERO_ARRIVED, &TaskManager::onArrived, isRegister);
}

void TaskManager::clear() {
    _tasks.clear();
    _lastTask = _underWay = _fightsFor = _accepts = 0;
    _collecting = _grownUp = false;
}

// ---- what the server tells

void TaskManager::onGCTaskListRsp(const GCTaskListRsp& answer) {
    // This list is complete, so what it doesn't name is gone. Tasks that stay keep their objects,
    // and with them the state from before, which take needs.
    std::erase_if(_tasks, [&](const auto& entry) {
        return std::none_of(answer.task.begin(), answer.task.end(),
                            [&](const TaskRecord& record) { return record.id == entry.first; });
    });
    take(answer.task);
}

void TaskManager::take(const std::vector<TaskRecord>& tasks) {
    // Done for all tasks, also those that the message doesn't name; otherwise an older change
    // would still look like a new one.
    for (auto& [id, task] : _tasks) task->oldState = task->record.state;
    for (const TaskRecord& record : tasks) {
        TaskData* known = getTaskById(record.id);
        // Has to be worked out before the record is overwritten below. Going from condition 1 to 2
        // counts as further, while a mere rise in process doesn't, so the fight goes on.
        bool isFurther = record.state != TaskState::RECEIVED || (known && known->record.condition != record.condition);
        if (record.state == TaskState::FINISHED) _tasks.erase(record.id);
        else if (known) known->record = record;
        else _tasks[record.id] = new TaskData(record);
        // The hero has fought for this condition only.
        if (record.id == _fightsFor && isFurther) {
            _fightsFor = 0;
            the<HangupManager>().setHangup(false);
        }
    }
}

void TaskManager::onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& answer) {
    // Found before take runs, because take may reset _fightsFor and drop finished tasks from the
    // map. The Ref keeps the task alive beyond that.
    Ref<TaskData> busy = getTaskById(_fightsFor ? _fightsFor : _lastTask);
    auto isErrand = [](const TaskData& task) {
        const TaskCondition& asked = task.getCurCondition();
        // A talk with the very person who takes the task back is no errand, as there is nobody
        // else to return to.
        bool isTalk = asked.conditiontype == TaskCondition::Talk && task.cfg && task.cfg->commitNpc != asked.npcId;
        return isTalk || asked.conditiontype == TaskCondition::Collect ||
               asked.conditiontype == TaskCondition::HoldItem;
    };
    // Also judged before take: afterwards the task may be completed and no longer show which
    // condition the hero was busy with.
    bool isMeant = _fightsFor || (busy && busy->getState() == TaskState::RECEIVED && isErrand(*busy));
    take(answer.task);
    // Who has fought, gathered, asked around or brought things for somebody goes back to him.
    if (busy && isMeant && busy->getState() == TaskState::COMPLETED && busy->person()) return findWayOrTransfer(*busy);
    // _accepts is set by endTalk when an offer is taken. While the server still calls the task
    // acceptable, the id is kept for a later message.
    const TaskData* taken = getTaskById(_accepts);
    if (!taken || taken->getState() == TaskState::ACCEPTABLE) return;
    _accepts = 0;
    const TaskCondition& asked = taken->getCurCondition();
    // He sets out only if there is a place, a copy or a screen to go to; other tasks wait for the
    // player.
    if (taken->way() || asked.conditiontype == TaskCondition::PassCopy || !asked.screen.empty())
        findWayOrTransfer(*taken);
}

void TaskManager::onGCAllDailyTaskDoneRsp(const GCAllDailyTaskDoneRsp& answer) {
    for (auto& [id, task] : _tasks) task->oldState = task->record.state;
    std::erase_if(_tasks, [&](const auto& entry) {
        return entry.second->getType() == answer.operate;
    }); // 3 and 4 are also their types
}

// ---- the tasks

TaskData* TaskManager::getTaskById(int taskId) const {
    auto found = _tasks.find(taskId);
    return found == _tasks.end() ? nullptr : found->second.get();
}

std::uint32_t TaskManager::getFoughtMonster() const {
    const TaskData* task = getTaskById(_fightsFor);
    bool isThere = task && task->getCurCondition().sceneId == the<WorldManager>().getQuarnel().getWorldId();
    return isThere ? task->getCurCondition().monsterId : 0; // elsewhere he fights whoever comes
}

TaskInfoConfig* TaskManager::getTaskCfgById(int taskId) const { return require<TaskInfoConfig>().find(taskId); }

// Returns a map of its own, ordered by id, so callers can go through it while messages change
// _tasks.
std::map<int, Ref<TaskData>> TaskManager::getTaskListByType(int type) const {
    std::map<int, Ref<TaskData>> tasks;
    for (const auto& [id, task] : _tasks)
        if (task->getType() == type) tasks[id] = task;
    return tasks;
}

std::vector<Ref<TaskData>> TaskManager::getMain8TaskList() const {
    std::vector<Ref<TaskData>> shown;
    // Earlier types fill the places first, and within a type the lower ids. With 1 main, 3 daily
    // and 6 gang tasks, only 4 of the gang are shown and kill tasks get no place.
    for (int type : TypeOrder)
        for (const auto& [id, task] : getTaskListByType(type))
            if (int(shown.size()) < Shown) shown.push_back(task);
    return shown;
}

Ref<TaskData> TaskManager::taskWith(const ObjId& person) const {
    // Only tasks in the short list count, so a person whose task didn't fit in it yields nothing.
    for (const Ref<TaskData>& task : getMain8TaskList())
        if (task->npc() && std::to_string(task->npc()) == person) return task;
    return nullptr;
}

// Gives the first match by id, or two null pointers. They point into the task and its condition
// without holding them, so they shouldn't be kept across messages.
std::pair<TaskData*, const TaskCondition*>
TaskManager::checkCdtTypeOnTask(int cdtType, const std::function<bool(const TaskCondition&)>& check) const {
    for (const auto& [id, task] : _tasks)
        if (const TaskCondition& condition = task->getCurCondition();
            task->getState() == TaskState::RECEIVED && condition.conditiontype == cdtType && check(condition))
            return {task.get(), &condition};
    return {};
}

std::string TaskManager::getTaskCdtDesc(const TaskData& task, std::string_view colour) const {
    const TaskCondition& condition = task.getCurCondition();
    std::string text = condition.desc.empty() ? task.getDesc() : condition.desc;
    // Items to be held are counted in the bag, so the text follows it without a message about the
    // task.
    int done = condition.conditiontype == TaskCondition::HoldItem ? the<BagManager>().getItemCount(condition.itemId)
                                                                  : task.record.process;
    // A completed task shows no numbers, nor does one that asks for a single thing. Having 7 of 5
    // is shown as 5 of 5.
    if (task.getState() == TaskState::COMPLETED) text = L("task_done", text);
    else if (condition.count > 1) text = L("task_progress", text, std::min(done, condition.count), condition.count);
    return std::string(colour) + text;
}

int TaskManager::loopOf(int type) const {
    // The first task of the type speaks for all of them; a loop number below 1 counts as 1.
    for (const auto& [id, task] : _tasks)
        if (task->getType() == type) return std::max(1, task->cfg->loopNum);
    return 1;
}

int TaskManager::getSumLoopNumByType(int type) const {
    int last = 0;
    // The highest loop number among the rows of this type is taken as the sum. Where the table
    // gives none, Loops stands in with 20.
    for (auto& [id, row] : require<TaskInfoConfig>())
        if (row.type == type) last = std::max(last, row.loopNum);
    return last ? last : Loops;
}

int TaskManager::getPriceByType(int type) const { return type == ENUM::TASK_TYPE::GANG ? 4 : 5; }

bool TaskManager::isNewBie() const {
    // Level 10 is still a newbie, 11 is not. Once passed, _grownUp holds until clear, whatever
    // level is read later.
    if (the<RoleManager>().getLevel() > LastNewbieLevel) _grownUp = true;
    return !_grownUp;
}

void TaskManager::onClickMainIconHideTask() {
    // The loop ends with its first task; without a hidden task nothing opens.
    for (const auto& [id, task] : getTaskListByType(ENUM::TASK_TYPE::HIDE))
        return openScreen(TaskReceiveHideData{task->getCurCondition().hideData});
}

void TaskManager::dispatchInitTaskEvent() {
    bool isGuided = !the<GuideManager>().getGuideMap().empty(); // which sends him there itself
    // The exchange stands first so that the flag is used up even when a guide is running. After
    // the other order, the story could begin at a later call.
    bool begins = std::exchange(_storyBegins, false) && !isGuided;
    for (const auto& [id, task] : getTaskListByType(ENUM::TASK_TYPE::MAIN)) {
        // Unless the story begins, only a condition marked isAuto is selected, and the hero isn't
        // sent anywhere for it.
        if (!begins && !task->getCurCondition().isAuto) continue;
        the<EventManager>().dispatchEvent(EventName::SELECT_MAIN_TASK_TASK_ID, TaskIdEvent{id});
        if (begins && _lastTask != id) findWayOrTransfer(*task); // an activity has the place of the list
        return;
    }
}

// ---- the way to them

void TaskManager::findWayOrTransfer(const TaskData& task, std::string_view) {
    // Looks the task up again by its id, because the caller's may have left the list meanwhile,
    // and holds it while screens and events run.
    Ref<TaskData> held = getTaskById(task.getId());
    if (!held || (_collecting && held->getId() == _lastTask)) return; // he is at it
    _lastTask = held->getId();
    // Setting out for any task drops the plan to follow up one just accepted, so the server's
    // answer doesn't turn the hero round.
    _accepts = 0;
    const TaskCondition& condition = held->getCurCondition();
    if (held->getState() == TaskState::RECEIVED && condition.conditiontype == TaskCondition::PassCopy) {
        // Who is weaker than it asks for sees that first, and what it brings.
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(condition.copyId);
        // Equal power is enough to enter directly: with 500 asked, 500 goes in and 499 sees the
        // screen. A copy without a row skips this check.
        if (copy && copy->power > the<RoleManager>().getHumanData()->getPower())
            return openScreen(CopyEnterData{condition.copyId});
        the<CopySceneManager>().checkAndEnterScene({.worldId = condition.copyId});
        return;
    }
    // A screen goes before any walking, even if the condition also names a person or a place.
    if (held->getState() == TaskState::RECEIVED && !condition.screen.empty())
        return openScreen(condition.screen, LoadFields{{"openPage", std::to_string(condition.openPage)}});
    // Who lacks what the task asks for sees where to get it.
    if (held->getState() == TaskState::RECEIVED && condition.conditiontype == TaskCondition::HoldItem) {
        // With 3 of 5 items the sources are shown. With all 5 he goes to the person, if the task
        // names one.
        if (the<BagManager>().getItemCount(condition.itemId) < condition.count)
            return openScreen(SourcePopData{.itemId = condition.itemId});
        if (!held->npc()) return runAtNpc(*held); // the server takes it wherever he is
    }
    std::optional<FindWayEvent> way = held->way();
    if (!way) return runAtNpc(*held); // it needs nobody
    // Noted before the hero is sent off, so that onArrived finds it even if the arrival is
    // reported at once.
    _underWay = held->getId();
    // A way without a fight sets this to 0, and getFoughtMonster then names no monster.
    _fightsFor = way->selectData.autoAttack ? held->getId() : 0;
    if (way->worldId == the<WorldManager>().getQuarnel().getWorldId())
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, *way);
    else the<TaskFindWayManager>().flyway(WayTarget{way->worldId, way->worldPt, way->selectData});
}

void TaskManager::toRunDailyTask() {
    for (const auto& [id, task] : getTaskListByType(ENUM::TASK_TYPE::DAILY)) return findWayOrTransfer(*task);
}

void TaskManager::onArrived(const FindWayEvent& way) {
    // Taken out at once, so one way leads to one talk at most. Arriving at somebody else also uses
    // it up, and nothing opens.
    Ref<TaskData> task = getTaskById(std::exchange(_underWay, 0));
    if (task && task->npc() && std::to_string(task->npc()) == way.selectData.selectObjId) runAtNpc(*task);
}

// The hero stands before whom the task names.
void TaskManager::runAtNpc(TaskData& task) {
    const TaskCondition& condition = task.getCurCondition();
    int npc = task.npc();
    // A talk needs a person with a place in the world for its screen; without one it counts as
    // held and the server is told directly. A kill does nothing here.
    if (task.isTalk() && task.person()) openScreen(TaskTalkData{task.getId()});
    else if (task.isTalk()) endTalk(task);
    else if (condition.conditiontype == TaskCondition::HoldItem) request(CGTaskNextReq{task.getId()});
    else if (condition.conditiontype == TaskCondition::Collect)
        openScreen(AddonData{.func = "showTaskEffect", .npcId = npc});
}

// Who takes a task on goes about it.
void TaskManager::endTalk(const TaskData& task) {
    if (task.getState() == TaskState::COMPLETED) return request(CGTaskCommitReq{task.getId(), task.npc()});
    // Remembered before the request, so that the answer in onGCTaskConditionUpdateRsp can send the
    // hero on. A talk asked for by a running condition uses the same request but leaves no such
    // mark.
    if (task.getState() == TaskState::ACCEPTABLE) _accepts = task.getId();
    request(CGTaskTalkDoneReq{task.getId(), task.npc()});
}

} // namespace zk
