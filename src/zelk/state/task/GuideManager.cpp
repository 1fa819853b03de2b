#include "state/task/GuideManager.h"

#include "core/InGame.h"
#include "core/Tables.h"
#include "engine/DeviceStore.h"
#include "state/task/TaskManager.h"

namespace zk {

ZK_MANAGER(GuideManager)
ZK_IN_GAME(0, [] { the<GuideManager>().createGuideFormList(); })

void GuideManager::registerAll(bool isRegister) {
    addEvent(EventName::GUIDE_STEP_CHANGE, &GuideManager::onStepChange, isRegister);
    addEvent(EventName::GUIDE_DONE_EVENT, &GuideManager::onDone, isRegister);
}

void GuideManager::clear() {
    _running.clear();
    _done.clear();
    _forbidding.clear();
}

GuideConfig* GuideManager::getGuideCfg(int guideId) const { return require<GuideConfig>().find(guideId); }
OperateConfig* GuideManager::getOperateCfg(int operateId) const { return require<OperateConfig>().find(operateId); }

void GuideManager::addGuide(int guideId, int step) {
    if (!getGuideCfg(guideId) || _running.contains(guideId)) return;
    if (LOCK_GUIDE || the<DeviceStore>().getBoolForKey(OverOnDevice)) return;
    _done.erase(guideId);
    _running[guideId] = step;
    the<EventManager>().dispatchEvent(EventName::GUIDE_START_EVENT, GuideStep{guideId, step});
}

void GuideManager::tempCloseAllGuide() {
    for (const auto& [id, step] : std::exchange(_running, {}))
        the<EventManager>().dispatchEvent(EventName::GUIDE_KILL_GUIDE_EVENT, id);
}

void GuideManager::createGuideFormList() {
    for (const Ref<TaskData>& task : the<TaskManager>().getMain8TaskList())
        if (task->cfg && task->getState() == TaskState::RECEIVED)
            for (int guideId : task->cfg->guideId)
                if (!isGuideDone(guideId)) addGuide(guideId);
}

void GuideManager::onStepChange(const GuideStep& done) {
    auto guide = _running.find(done.id);
    if (guide == _running.end()) return;
    if (done.step == 0) _running.erase(guide);
    else guide->second = done.step + 1;
}

void GuideManager::onDone(int guideId) {
    _running.erase(guideId);
    _done.insert(guideId);
}

void GuideManager::setCanStopMainTaskGuide(std::string_view key, bool on) {
    if (on) _forbidding.erase(std::string(key));
    else _forbidding.emplace(key);
}

} // namespace zk
