#include "events/Main.h"
#include "events/Module.h"
#include "module/manager/Busy.h"
#include "module/manager/NewFunctionManager.h"
#include "module/modules/GuideModule/GuidePlaces.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

#include <utility>

namespace zk {

// Begins the guides that the player is to be led through, one after another, each at the moment that suits it.
class GuideStarter : public BaseManager {
public:
    void clear() override;
    void dispose() override {
        clear();
        BaseManager::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAIN_MODULE_LOAD_DONE, &GuideStarter::onMain, isRegister);
        addEvent(EventName::MODULABLE_UNLOADED, &GuideStarter::onUnloaded, isRegister);
        addEvent(EventName::UPDATE_FUNC_EVENT, &GuideStarter::onFunctions, isRegister);
        addEvent(EventName::GUIDE_DONE_EVENT, &GuideStarter::onDone, isRegister);
    }

private:
    void onMain();
    void onUnloaded(const std::string& moduleName) {
        if (moduleName == "Main") clear();
    }
    void onFunctions();
    void startNext();
    void start(int guide);
    void onDone(int guide);
    void goOn();

    static constexpr double ShowTime = 2.5; // until the icon of a new function comes in
    double _quietUntil = 0;
    int _guide = 0, _taskId = 0; // for which he was on his way, or fought, when it began
};
ZK_MANAGER(GuideStarter)

constexpr std::string_view Timer = "GuideStarter.startNext", GoOnTimer = "GuideStarter.goOn";
constexpr double Interval = .5;

void GuideStarter::clear() {
    for (std::string_view timer : {Timer, GoOnTimer}) the<SchedulerCaller>().removeCaller(timer);
}

void GuideStarter::onMain() {
    if (!the<GuideManager>().isShown()) return;
    the<SchedulerCaller>().addCaller(Timer, {this, &GuideStarter::startNext}, 0, Interval);
    startNext();
}

void GuideStarter::onFunctions() {
    if (the<SchedulerCaller>().hasCaller(Timer)) _quietUntil = the<Clock>().running() + ShowTime;
}

void GuideStarter::startNext() {
    auto& guides = the<GuideManager>();
    if (!guides.getGuideMap().empty() || the<Clock>().running() < _quietUntil) return;
    if (the<NewFunctionManager>().isShowing()) return;
    for (int id : guides.createGuideFormList()) {
        const GuideConfig* cfg = guides.getGuideCfg(id);
        GuideBegin begin = cfg && cfg->begin ? *cfg->begin : GuideBegin();
        if (!begin.inFight && (isPlayerBusy() || the<NewFunctionManager>().isToShow(begin.funcId))) continue;
        if (begin.place.empty() || GuidePlaces::find(begin.place)) return start(id);
    }
}

// Guides hold the hero. Once he is free again he goes on to where he was going.
void GuideStarter::start(int guide) {
    auto& tasks = the<TaskManager>();
    bool isAtWork = the<TaskFindWayManager>().isOnWay() || (the<HangupManager>().getHangup() && tasks.getFoughtMonster());
    const TaskData* task = isAtWork ? tasks.getLastTask() : nullptr;
    _guide = guide;
    _taskId = task ? task->getId() : 0;
    the<GuideManager>().addGuide(guide);
}

void GuideStarter::onDone(int guide) {
    if (guide == _guide) the<SchedulerCaller>().addCaller(GoOnTimer, {this, &GuideStarter::goOn}, 1, 0);
}

void GuideStarter::goOn() {
    const TaskData* task = the<TaskManager>().getTaskById(std::exchange(_taskId, 0));
    if (!task || the<TaskFindWayManager>().isOnWay() || the<HangupManager>().getHangup() || isPlayerBusy()) return;
    the<TaskManager>().findWayOrTransfer(*task, "MainTask");
}

} // namespace zk
