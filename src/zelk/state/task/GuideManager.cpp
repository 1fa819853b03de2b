/*
 * Keeps the running guides with their steps, the finished ones, and those put off for a while. The
 * server's list fills the finished ones and opens the manager: before it comes, no guide is
 * proposed and no step is sent. createGuideFormList proposes guides, addGuide starts one and
 * announces it by event, and GUIDE_STEP_CHANGE then moves it on or ends it. Each such step is
 * reported to the server, whose next list tells again what is over.
 */
#include "state/task/GuideManager.h"

#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/DeviceStore.h"
#include "events/Module.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"

namespace zk {

ZK_MANAGER(GuideManager)

void GuideManager::registerAll(bool isRegister) {
    registerCmd(&GuideManager::onGCGuideListNotify, isRegister);
    addEvent(EventName::GUIDE_STEP_CHANGE, &GuideManager::onStepChange, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &GuideManager::onUnloaded, isRegister);
}

void GuideManager::clear() {
    _running.clear();
    _done.clear();
    _later.clear();
    _forbidding.clear();
    _isShown = false;
}

GuideConfig* GuideManager::getGuideCfg(int guideId) const { return require<GuideConfig>().find(guideId); }
OperateConfig* GuideManager::getOperateCfg(int operateId) const { return require<OperateConfig>().find(operateId); }

// ---- what the server remembers

void GuideManager::onGCGuideListNotify(const GCGuideListNotify& list) {
    _isShown = true;
    // A guide with 3 entries in operate is over from step 3 on. One that reached step 2 stays out
    // of _done and can be proposed again.
    for (const GuideStep& reached : list.guides)
        if (const GuideConfig* cfg = getGuideCfg(reached.id); cfg && reached.step >= int(cfg->operate.size()))
            _done.insert(reached.id);
}

void GuideManager::record(int guideId, int step) {
    if (_isShown) request(CGDoneGuideStepReq{{guideId, step}});
}

void GuideManager::onStepChange(const GuideStep& done) {
    auto guide = _running.find(done.id);
    if (guide == _running.end()) return;
    // Step 0 stands for the end of the guide. Any other is the step just done: after 2 the guide
    // stands at 3, while the server is told 2.
    if (done.step) {
        guide->second = done.step + 1;
        return record(done.id, done.step);
    }
    _running.erase(guide);
    _done.insert(done.id);
    // The end is recorded as the number of steps, not as 0, because onGCGuideListNotify compares
    // with that number.
    if (const GuideConfig* cfg = getGuideCfg(done.id)) record(done.id, int(cfg->operate.size()));
}

// Those that the player has left in their middle begin anew when he is back.
void GuideManager::onUnloaded(const std::string& moduleName) {
    if (moduleName == "Guide") _running.clear();
}

// ---- their course

bool GuideManager::isAllowed() const { return !LOCK_GUIDE && !the<DeviceStore>().getBoolForKey(OverOnDevice); }

void GuideManager::addGuide(int guideId, int step) {
    // A guide that already runs keeps its step, whatever step is passed here.
    if (!getGuideCfg(guideId) || _running.contains(guideId) || !isAllowed()) return;
    // A finished guide may be started again, and counts as not done until it ends once more.
    _done.erase(guideId);
    _running[guideId] = step;
    the<EventManager>().dispatchEvent(EventName::GUIDE_START_EVENT, GuideStep{guideId, step});
}

void GuideManager::jumpGuideToStep(int guideId, int step) {
    the<EventManager>().dispatchEvent(EventName::GUIDE_JUMP_GUIDE_EVENT, GuideJumpEvent{guideId, step});
}

void GuideManager::postpone(int guideId) {
    constexpr double Rest = 20;
    _running.erase(guideId);
    // Put off at 100, a guide is left out of createGuideFormList until the clock shows 120. It is
    // not marked as done.
    _later[guideId] = the<Clock>().running() + Rest;
    the<EventManager>().dispatchEvent(EventName::GUIDE_KILL_GUIDE_EVENT, guideId);
}

void GuideManager::tempCloseAllGuide() {
    // Goes over a copy, since postpone erases from _running and would invalidate the iterator.
    for (const auto& [id, step] : std::map(_running)) postpone(id);
}

void GuideManager::preloadAudio(int guideId) {
    const GuideConfig* cfg = getGuideCfg(guideId);
    if (!cfg) return;
    for (const auto& step : cfg->operate)
        for (int id : step)
            if (const OperateConfig* operation = getOperateCfg(id))
                for (int sound : {operation->object.audio, operation->object.audioId})
                    if (sound > 0) the<AudioManager>().preloadAudio(sound);
}

// ---- which ones

bool GuideManager::isDue(const GuideBegin& begin) const {
    auto& role = the<RoleManager>();
    int level = role.getLevel();
    // A zero in lastLevel, sceneId, taskId or taskState means no such condition. Both bounds are
    // included: with level 5 and lastLevel 10, levels 5 to 10 pass.
    if (level < begin.level || (begin.lastLevel && level > begin.lastLevel)) return false;
    if (begin.sceneId && role.getSceneId() != begin.sceneId) return false;
    if (!the<FuncManager>().getFuncState(begin.funcId)) return false;
    if (!begin.taskId) return true;
    const TaskData* task = the<TaskManager>().getTaskById(begin.taskId);
    return task && (!begin.taskState || int(task->getState()) == begin.taskState);
}

std::vector<int> GuideManager::createGuideFormList() const {
    std::vector<int> due;
    if (!_isShown || !isAllowed()) return due;
    for (const auto& [id, task] : the<TaskManager>().getTaskListByType(ENUM::TASK_TYPE::MAIN))
        if (task->cfg && task->getState() == TaskState::RECEIVED)
            for (int guideId : task->cfg->guideId)
                if (!isGuideDone(guideId)) due.push_back(guideId);
    // Guides of the main task, collected above, need no begin of their own. One that qualifies
    // both ways is listed twice, and running ones are not left out; addGuide ignores them.
    for (auto& [id, cfg] : require<GuideConfig>())
        if (cfg.begin && !isGuideDone(int(id.number)) && isDue(*cfg.begin)) due.push_back(int(id.number));
    std::erase_if(due, [this, now = the<Clock>().running()](int id) {
        auto rests = _later.find(id);
        return rests != _later.end() && now < rests->second;
    });
    return due;
}

// Each key forbids on its own, however often it is given, and has to be released under the same
// name. Leaving out the second argument forbids.
void GuideManager::setCanStopMainTaskGuide(std::string_view key, bool on) {
    if (on) _forbidding.erase(std::string(key));
    else _forbidding.emplace(key);
}

} // namespace zk
