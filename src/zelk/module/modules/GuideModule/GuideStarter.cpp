#include "events/Main.h"
#include "events/Module.h"
#include "module/manager/Busy.h"
#include "module/modules/GuideModule/GuidePlaces.h"
#include "state/task/GuideManager.h"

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
    }

private:
    void onMain();
    void onUnloaded(const std::string& moduleName) {
        if (moduleName == "Main") clear();
    }
    void onFunctions();
    void startNext();

    static constexpr double ShowTime = 2.5; // until the icon of a new function comes in
    double _quietUntil = 0;
};
ZK_MANAGER(GuideStarter)

constexpr std::string_view Timer = "GuideStarter.startNext";
constexpr double Interval = .5;

void GuideStarter::clear() { the<SchedulerCaller>().removeCaller(Timer); }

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
    for (int id : guides.createGuideFormList()) {
        const GuideConfig* cfg = guides.getGuideCfg(id);
        GuideBegin begin = cfg && cfg->begin ? *cfg->begin : GuideBegin();
        if (!begin.inFight && isPlayerBusy()) continue;
        if (begin.place.empty() || GuidePlaces::find(begin.place)) return guides.addGuide(id);
    }
}

} // namespace zk
