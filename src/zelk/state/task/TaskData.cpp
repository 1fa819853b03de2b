/*
 * Joins what the server says of one task with its row in the task table, and works out whom the
 * hero must see, what is said and where to go. Nearly all answers depend on the state: the giver
 * while it can be accepted, the taker once it is completed, otherwise the current condition. npc
 * makes that choice, and person and way look up its result in the world's layouts.
 */
#include "state/task/TaskData.h"

#include "core/Language.h"
#include "core/Tables.h"

namespace zk {
namespace {

// Where somebody stands who is always there.
const ObjLayout* placeOf(int npcId, int& sceneId) {
    // Leaves sceneId as it was when nobody is found; an id of 0 matches nobody.
    for (auto& [scene, layout] : require<GlobalWorldConfig>())
        for (const ObjLayout& npc : layout.npcLayout)
            if (npcId && npc.ObjId == std::to_string(npcId)) {
                sceneId = int(scene.number);
                return &npc;
            }
    return nullptr;
}

} // namespace

TaskData::TaskData(TaskRecord record)
    : record(record), oldState(record.state), cfg(require<TaskInfoConfig>().find(record.id)) {}

// Conditions count from 1, so condition 1 is the entry at index 0. The empty one is static because
// a reference to it is returned.
const TaskCondition& TaskData::getCurCondition() const {
    static const TaskCondition None{};
    return cfg && record.condition >= 1 && record.condition <= int(cfg->condition.size())
               ? cfg->condition[std::size_t(record.condition - 1)]
               : None;
}

int TaskData::npc() const {
    if (!cfg) return 0;
    if (getState() == TaskState::ACCEPTABLE) return cfg->acceptNpc;
    if (getState() == TaskState::COMPLETED) return cfg->commitNpc;
    return getCurCondition().npcId;
}

const ObjLayout* TaskData::person() const {
    int sceneId = 0;
    return placeOf(npc(), sceneId);
}

bool TaskData::isTalk() const {
    return getState() != TaskState::RECEIVED || getCurCondition().conditiontype == TaskCondition::Talk;
}

std::string TaskData::getTalk() const {
    if (!cfg) return "";
    bool isOffer = getState() == TaskState::ACCEPTABLE, isDone = getState() == TaskState::COMPLETED;
    const std::string& told = isOffer ? cfg->acceptTalk : isDone ? cfg->commitTalk : getCurCondition().talk;
    // Without a text of its own an offer falls back to the description of the task, the other
    // states to a general phrase.
    return !told.empty() ? told : isOffer ? cfg->desc : L(isDone ? "task_talk_done" : "task_talk_heard");
}

std::optional<FindWayEvent> TaskData::way() const {
    int sceneId = 0;
    if (const ObjLayout* place = placeOf(npc(), sceneId))
        return FindWayEvent{.worldId = sceneId,
                            .worldPt = {place->X, place->Y},
                            .toObjId = place->ObjId,
                            .selectData = {.selectObjId = place->ObjId}};
    // Reached when the person has no fixed place or there is none. Only a task in progress leads
    // to a spot of its own, and only a kill turns on autoAttack there.
    const TaskCondition& condition = getCurCondition();
    if (getState() != TaskState::RECEIVED || !condition.sceneId) return {};
    return FindWayEvent{.worldId = condition.sceneId,
                        .worldPt = condition.pos,
                        .selectData = {.autoAttack = condition.conditiontype == TaskCondition::Kill}};
}

} // namespace zk
