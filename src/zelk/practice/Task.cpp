/*
 * Moves a player's task records from offer to reward, driven by his requests, by kills and copies
 * reported from outside and by a check each second. In a record, condition is a number from 1 into
 * the configured list and process counts towards that one condition. Whatever meets it goes
 * through advance, which steps to the next condition or marks the task COMPLETED. Handing in
 * erases the record and puts the configured followers into the same map. A date kept beside the
 * map tells when the daily round starts afresh.
 */
#include "protocol/Task.h"

#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "tables/Task.h"

// Tasks: offered one after another, met by talks, kills and copies, handed in for a reward.
namespace zk {
namespace {

constexpr int FirstMainTask = 10001, FirstDailyTask = 30001;
constexpr int LoopsOfARound = 20, GoldError = 3, TaskReason = 19;
constexpr int DailyLevel = 36; // from which who has begun at level 1 is offered the daily round

struct OwnTasks {
    std::map<int, TaskRecord> all{};
    std::int64_t day = 0; // of his daily round, 0 for who has none
    ZK_FIELDS(all, day)
};

std::map<int, TaskRecord>& tasksOf(PracticePlayer& player) { return player.data<OwnTasks>().all; }

void tell(PracticePlayer& player, const TaskRecord& task) { player.send(GCTaskConditionUpdateRsp{{task}}); }

// The present condition is met: on to the next, or to who takes the task back.
void advance(PracticePlayer& player, TaskRecord& task, const TaskInfoConfig& cfg) {
    // With two conditions, 1 becomes 2 and the task stays RECEIVED; when 2 is met it stays 2 and
    // the state becomes COMPLETED. An empty list completes at once. process is cleared before the
    // client is told, so the next condition counts from 0.
    task.process = 0;
    if (task.condition < int(cfg.condition.size())) ++task.condition;
    else task.state = TaskState::COMPLETED;
    tell(player, task);
}

// One event can count for several tasks. With a count of 3 the first two calls only tell the new
// process and the third calls advance. Neither adds or erases records, so the map can be walked
// meanwhile.
void progress(PracticePlayer& player, const std::function<bool(const TaskCondition&)>& isMeant) {
    for (auto& [id, task] : tasksOf(player)) {
        const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(id);
        if (!cfg || task.state != TaskState::RECEIVED || task.condition > int(cfg->condition.size())) continue;
        const TaskCondition& condition = cfg->condition[std::size_t(task.condition - 1)];
        if (!isMeant(condition)) continue;
        if (++task.process >= condition.count) advance(player, task, *cfg);
        else tell(player, task);
    }
}

} // namespace

void practiceTaskKill(PracticePlayer& player, std::uint32_t monsterId) {
    progress(player, [monsterId](const TaskCondition& condition) {
        return condition.conditiontype == TaskCondition::Kill && condition.monsterId == monsterId;
    });
}
void practiceTaskCopy(PracticePlayer& player, int copyId) {
    progress(player, [copyId](const TaskCondition& condition) {
        return condition.conditiontype == TaskCondition::PassCopy && condition.copyId == copyId;
    });
}

// Stores an absolute value where progress adds one, so it may be called again and again: an
// unchanged value is skipped and sends nothing. With a count of 30, reaching 28 is told as
// progress and 30 advances. A task moves on by at most one condition per call; a following one of
// the same kind waits for the next call.
void practiceTaskReach(PracticePlayer& player, int conditionType, int reached) {
    for (auto& [id, task] : tasksOf(player)) {
        const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(id);
        if (!cfg || task.state != TaskState::RECEIVED || task.condition > int(cfg->condition.size())) continue;
        const TaskCondition& condition = cfg->condition[std::size_t(task.condition - 1)];
        if (condition.conditiontype != conditionType || task.process == reached) continue;
        task.process = reached;
        if (reached >= condition.count) advance(player, task, *cfg);
        else tell(player, task);
    }
}

// Each day has a round of its own.
void renewDaily(PracticePlayer& player) {
    OwnTasks& own = player.data<OwnTasks>();
    std::int64_t today = practiceMidnight();
    // Setting the day is what ends this case; without it the first daily task would be offered
    // anew each second.
    if (!own.day && player.isBeginner && player.role.level >= DailyLevel) {
        own.day = today;
        practiceOfferTask(player, FirstDailyTask);
    }
    // The exchange stores today while it compares the old day, so the renewal below runs once per
    // day. Who has no round stops at the first test and keeps his 0.
    if (!own.day || std::exchange(own.day, today) == today) return;
    std::erase_if(own.all, [](const auto& entry) {
        const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(entry.first);
        return cfg && cfg->type == ENUM::TASK_TYPE::DAILY;
    });
    player.send(GCAllDailyTaskDoneRsp{ENUM::TASK_TYPE::DAILY});
    player.setProp(RoleProp::taskDailyNum, 1);
    practiceOfferTask(player, FirstDailyTask, false);
}

// How far he is, whatever he has done it for.
int reached(PracticePlayer& player, int conditionType) {
    // Worn pieces are counted, while intensify levels are summed over the slots: levels 3, 0 and 5
    // give 8. Other condition types give 0.
    int worn = 0, intensified = 0;
    for (const auto& [pos, piece] : player.items[GameDef::BAGTYPE_EQUIP]) worn += piece.count > 0;
    for (const auto& [pos, slot] : player.eqstre) intensified += slot.intensifyLevel;
    return conditionType == TaskCondition::ReachLevel  ? player.role.level
           : conditionType == TaskCondition::Wear      ? worn
           : conditionType == TaskCondition::Intensify ? intensified
                                                       : 0;
}

ZK_ON_SECOND {
    for (int type : {TaskCondition::ReachLevel, TaskCondition::Wear, TaskCondition::Intensify})
        practiceTaskReach(player, type, reached(player, type));
    renewDaily(player);
}

// Overwrites a record that has the same id, so its progress is lost.
void practiceOfferTask(PracticePlayer& player, int taskId, bool isTaken) {
    TaskState state = isTaken ? TaskState::RECEIVED : TaskState::ACCEPTABLE;
    player.send(GCNewTaskRsp{{tasksOf(player)[taskId] = {.id = taskId, .state = state}}});
}

// Gives 0 for a task he doesn't have, also once it is handed in. As advance leaves condition at
// the last one, completion adds one: three conditions give 1, 2, 3 and then 4.
int practiceTaskStep(PracticePlayer& player, int taskId) {
    auto found = tasksOf(player).find(taskId);
    if (found == tasksOf(player).end()) return 0;
    return found->second.condition + (found->second.state == TaskState::COMPLETED);
}

ZK_ANSWER(CGTaskListReq) {
    GCTaskListRsp all;
    for (const auto& [id, task] : tasksOf(player)) all.task.push_back(task);
    player.send(all);
}

ZK_ANSWER(CGTaskTalkDoneReq) {
    auto found = tasksOf(player).find(request.id);
    const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(request.id);
    if (found == tasksOf(player).end() || !cfg) return;
    TaskRecord& task = found->second;
    if (task.state == TaskState::ACCEPTABLE && request.npc == cfg->acceptNpc) {
        task.state = TaskState::RECEIVED;
        // The first condition may be met before the task is accepted, such as level 30 by a player
        // of level 32; then it is passed at once. Later ones of that kind are left to the check
        // each second. The test for an empty list must come first, as front() needs an entry.
        bool isMet = cfg->condition.empty() ||
                     reached(player, cfg->condition.front().conditiontype) >= cfg->condition.front().count;
        return isMet ? advance(player, task, *cfg) : tell(player, task);
    }
    if (task.state != TaskState::RECEIVED || task.condition > int(cfg->condition.size())) return;
    const TaskCondition& condition = cfg->condition[std::size_t(task.condition - 1)];
    if (request.npc != condition.npcId ||
        (condition.conditiontype != TaskCondition::Talk && condition.conditiontype != TaskCondition::Collect))
        return;
    if (++task.process >= condition.count) advance(player, task, *cfg);
    else tell(player, task);
}

ZK_ANSWER(CGTaskNextReq) {
    auto found = tasksOf(player).find(request.taskId);
    const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(request.taskId);
    if (found == tasksOf(player).end() || !cfg || found->second.state != TaskState::RECEIVED ||
        found->second.condition > int(cfg->condition.size()))
        return;
    const TaskCondition& condition = cfg->condition[std::size_t(found->second.condition - 1)];
    // Items are taken as the last test, so a wrong state or condition costs nothing.
    if (condition.conditiontype == TaskCondition::HoldItem && player.takeItem(condition.itemId, condition.count))
        advance(player, found->second, *cfg);
}

ZK_ANSWER(CGTaskCommitReq) {
    auto& tasks = tasksOf(player);
    auto found = tasks.find(request.id);
    const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(request.id);
    if (found == tasks.end() || !cfg || found->second.state != TaskState::COMPLETED || request.npc != cfg->commitNpc)
        return;
    // Copied because the erase destroys the record that found points to. Erasing before the reward
    // also means that a repeated request finds no task to hand in.
    TaskRecord done = found->second;
    done.state = TaskState::FINISHED;
    tasks.erase(found);
    tell(player, done);
    practiceGive(player, cfg->reward, TaskReason);
    GCNewTaskRsp next;
    for (int id : cfg->nextTask) next.task.push_back(tasks[id] = {.id = id});
    if (cfg->type == ENUM::TASK_TYPE::DAILY) player.setProp(RoleProp::taskDailyNum, cfg->loopNum + 1);
    if (!next.task.empty()) player.send(next);
    if (cfg->type == ENUM::TASK_TYPE::CHANGECAREER) practiceTransfer(player, request.id);
}

// The loops that are left of a round are done at once, for gold. The daily ones cost a VIP half of it.
ZK_ANSWER(CGAllDailyTaskDoneReq) {
    int type = request.operate, left = 0;
    const TaskInfoConfig* next = nullptr;
    if (type != ENUM::TASK_TYPE::DAILY && type != ENUM::TASK_TYPE::GANG) return;
    // The present loop counts as left: loop 15 gives 20 - 15 + 1 = 6. A loop number below 1 is
    // taken as 1, and one above 20 still leaves 1, so 0 means that he has no task of this type.
    for (const auto& [id, task] : tasksOf(player))
        if (const auto* cfg = require<TaskInfoConfig>().find(id); cfg && cfg->type == type)
            left = std::max(1, LoopsOfARound - std::max(1, cfg->loopNum) + 1), next = cfg;
    if (!left) return;
    // Six daily loops cost 30, or 15 for a VIP; five cost 25 and, rounded down, 12.
    std::int64_t cost = left * (type == ENUM::TASK_TYPE::GANG ? 4 : 5);
    if (type == ENUM::TASK_TYPE::DAILY && player.prop(RoleProp::vipLevel) > 0) cost /= 2;
    if (!player.pay(RoleProp::gold, cost)) return player.error(GoldError);
    std::erase_if(tasksOf(player), [&](const auto& entry) {
        const TaskInfoConfig* cfg = require<TaskInfoConfig>().find(entry.first);
        return cfg && cfg->type == request.operate;
    });
    std::vector<Reward> rewards;
    // Follows the first follower of each task and stops early where the chain ends or a follower
    // has no configuration. next points into the table, so erasing the player's records above
    // doesn't touch it.
    for (; next && left > 0; --left) {
        practiceAddRewards(rewards, next->reward);
        next = next->nextTask.empty() ? nullptr : require<TaskInfoConfig>().find(next->nextTask.front());
    }
    practiceGive(player, rewards, TaskReason);
    player.send(GCAllDailyTaskDoneRsp{request.operate});
}

// With the day set here, a new role has the daily round at once and the level test in renewDaily
// doesn't apply to him.
ZK_NEW_ROLE {
    player.data<OwnTasks>().day = practiceMidnight();
    for (int id : {FirstMainTask, FirstDailyTask}) tasksOf(player)[id] = {.id = id};
}
ZK_BEGINNER { tasksOf(player)[FirstMainTask] = {.id = FirstMainTask}; }

} // namespace zk
