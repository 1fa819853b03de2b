#include "engine/Action.h"
#include "engine/Scene.h"
#include "events/Battle.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/Escort.h"
#include "module/UIModule.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

namespace zk {

// How the escort stands, beside the main screen: for scenes whose side bar doesn't tell it.
class MainEscortModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::WORLD_BOSS_SHOW_ESCORT_INFO_PAGE, &MainEscortModule::showEscort, isRegister);
        addEvent(EventName::WORLD_BOSS_HIDE_ESCORT_INFO_PAGE, &MainEscortModule::showIdle, isRegister);
        addEvent(EventName::MAIN_MIN_MENU_EXPAND, &MainEscortModule::fold, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _root->pos(0, the<Scene>().size().height - 190)->pin(0, 1);
        if (auto escort = the<EscortManager>().getEscortInfo()) showEscort(*escort);
        else showIdle();
        _isFolded = false;
        the<CopyManager>().setExitBtnState(true, "",
                                           {this, [this] {
                                                CopyUtil::checkLeaveScene({this, &MainEscortModule::findExitPos});
                                            }});
    }
    void doUnLoad(const Data& loadData) override {
        the<CopyManager>().setExitBtnState(false);
        _pages.dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    static constexpr Reward Preview{0xA0400001, 1, 0};

    void showEscort(const EscortInfo& escort) { show("EscortPage", escort); }
    void showIdle() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        show("EscortPage2", EscortIdleData{.rewards = {Preview},
                                           .findFunc = {this, &MainEscortModule::findEscort},
                                           .escortCount = human ? int(human->getEscortTimes()) : 0,
                                           .robTimes = human ? int(human->getRobTimes()) : 0});
    }
    void show(std::string_view page, const Data& data) { // one that is there stays as it is
        if (_pages.find(page)) return;
        _pages.dispose();
        _pages.show(page, _root.get(), data);
    }

    void fold(const bool& wasHidden) {
        if (wasHidden != _isFolded) return;
        _isFolded = !wasHidden;
        _root->run(moveBy(.2f, {wasHidden ? 270.f : -270.f, 0}));
    }
    void findEscort() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human || human->getEscortTimes() <= 0) return the<TipsWordManager>().showKey("escort_jinriyihusong3ci");
        ObjId there = the<EscortManager>().getTakeNpcId();
        walkHere({.toObjId = there, .selectData = {.selectObjId = there}});
        the<TaskFindWayManager>().resetOldFindInfo();
    }
    void findExitPos() { // the nearest gateway
        const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(the<RoleManager>().getSceneId());
        const Hero* hero = the<WorldManager>().getQuarnel().getHero();
        if (!layout || !hero) return;
        const ObjLayout* nearest = nullptr;
        auto way = [at = hero->getPosition()](const ObjLayout& gate) { return distance(at, {gate.X, gate.Y}); };
        for (const ObjLayout& gate : layout->gateWayLayout)
            if (!nearest || way(gate) < way(*nearest)) nearest = &gate;
        if (!nearest) return;
        the<HangupManager>().setHangup(false);
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                          FindWayEvent{.worldId = CopyDef::RoastID,
                                                       .toObjId = nearest->ObjId,
                                                       .selectData = {.selectObjId = nearest->ObjId}});
    }

    bool _isFolded = false;
};
ZK_MODULE(MainEscortModule)

} // namespace zk
