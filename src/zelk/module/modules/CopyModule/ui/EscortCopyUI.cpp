#include "core/ClassRegistry.h"
#include "events/World.h"
#include "loaddata/Escort.h"
#include "module/PageHost.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {
namespace {

// Where escorts are made: how the present one stands, or the way to the next.
class EscortCopyUI : public CopyInfoUI {
public:
    void unload() override {
        _pages.dispose();
        CopyInfoUI::unload();
    }

protected:
    void doLoad(const Data&) override {
        if (auto escort = the<EscortManager>().getEscortInfo()) showEscort(*escort);
        else showIdle();
    }
    void registerAll(bool isRegister) override {
        addEvent(EventName::WORLD_BOSS_SHOW_ESCORT_INFO_PAGE, &EscortCopyUI::showEscort, isRegister);
        addEvent(EventName::WORLD_BOSS_HIDE_ESCORT_INFO_PAGE, &EscortCopyUI::showIdle, isRegister);
    }

private:
    void showEscort(const EscortInfo& escort) { show("EscortPage", escort); }
    void showIdle() {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_ESCORT);
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        show("EscortPage2", EscortIdleData{.rewards = copy ? copy->rewardDescList : std::vector<Reward>{},
                                           .findFunc = {this, &EscortCopyUI::findEscort},
                                           .escortCount = human ? int(human->getEscortTimes()) : 0,
                                           .robTimes = human ? int(human->getRobTimes()) : 0});
    }
    // One that is shown stays as it is.
    void show(std::string_view page, const Data& data) {
        if (_pages.find(page)) return;
        _pages.dispose();
        _pages.show(page, _root.get(), data);
    }

    void findEscort() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human || human->getEscortTimes() <= 0) return the<TipsWordManager>().showKey("escort_jinriyihusong3ci");
        ObjId there = the<EscortManager>().getTakeNpcId();
        walkHere({.toObjId = there, .selectData = {.selectObjId = there}});
        the<TaskFindWayManager>().resetOldFindInfo();
    }

    PageHost _pages;
};

} // namespace
ZK_CLASS(EscortCopyUI)
} // namespace zk
