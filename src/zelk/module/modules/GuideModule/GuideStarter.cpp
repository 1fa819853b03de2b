#include "engine/Scene.h"
#include "events/Main.h"
#include "events/Module.h"
#include "loaddata/Achievement.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "module/manager/NewFunctionManager.h"
#include "module/modules/GuideModule/GuidePlaces.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

#include <algorithm>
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
    bool isHeldByWindow();
    void start(int guide);
    void onDone(int guide);
    void goOn();

    static constexpr double ShowTime = 2.5; // until the icon of a new function comes in
    double _quietUntil = 0;
    double _freeAt = 0;          // when no window lay before him last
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

// A guide without a place of its own would lead him away from the window before him. One that he has left alone for a
// while doesn't keep him from it.
bool GuideStarter::isHeldByWindow() {
    constexpr double LeftAlone = 20;
    double now = the<Clock>().running();
    bool isBanner = the<ModuleManager>().isOpen(AchievementTipsData::key); // which may lie over the middle, too
    if (!isPlayerReading() || isBanner) _freeAt = now;
    return now > _freeAt && std::min(now - _freeAt, the<Scene>().sinceLastTouch()) < LeftAlone;
}

void GuideStarter::startNext() {
    auto& guides = the<GuideManager>();
    if (!guides.getGuideMap().empty() || the<Clock>().running() < _quietUntil) return;
    if (the<NewFunctionManager>().isShowing()) return;
    bool isReading = isHeldByWindow();
    for (int id : guides.createGuideFormList()) {
        const GuideConfig* cfg = guides.getGuideCfg(id);
        GuideBegin begin = cfg && cfg->begin ? *cfg->begin : GuideBegin();
        if (!begin.inFight && (isPlayerBusy() || the<NewFunctionManager>().isToShow(begin.funcId))) continue;
        if (begin.place.empty() ? !isReading : GuidePlaces::find(begin.place).has_value()) return start(id);
    }
}

// Guides hold the hero. Once he is free again he goes on to where he was going.
void GuideStarter::start(int guide) {
    auto& tasks = the<TaskManager>();
    bool isAtWork =
        the<TaskFindWayManager>().isOnWay() || (the<HangupManager>().getHangup() && tasks.getFoughtMonster());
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
