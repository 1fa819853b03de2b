/*
 * Keeps the escort page in the side box of the main screen and moves it in and out with the main
 * menu. Loading places the root, shows the page in it and, if the hero is in a copy, switches on
 * the exit button; unloading undoes this. A tap on that button goes through CopyUtil's leave
 * check, which is given findExitPos to send the hero to the nearest gateway.
 */
#include "engine/Action.h"
#include "engine/Scene.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/Escort.h"
#include "module/UIModule.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "tables/World.h"

namespace zk {

// An escort that goes on while the hero is elsewhere, in the side box of the main screen. In a copy it also shows the
// way out.
class MainEscortModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::MAIN_MIN_MENU_EXPAND, &MainEscortModule::fold, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        constexpr float FromTop = 254; // right below the side box's head
        _root->pos(0, the<Scene>().size().height - FromTop)->pin(0, 1);
        _pages.show("EscortSide", _root.get(), EscortIdleData{.rewards = {Preview}});
        // Matches the x of 0 set above; fold() moves by a distance, not to a place, and relies on
        // this flag to know where the box is.
        _isFolded = false;
        if (the<RoleManager>().getCopyId())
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
    // The page gets this one fixed reward; nothing in loadData is read for it.
    static constexpr Reward Preview{0xA0400001, 1, 0};

    void fold(const bool& wasHidden) {
        // A repeated event must not shift the box twice. Unfolded, a false moves it by -270 and
        // sets the flag; a second false then differs from the flag and is dropped, until a true
        // brings it back by 270.
        if (wasHidden != _isFolded) return;
        _isFolded = !wasHidden;
        _root->run(moveBy(.2f, {wasHidden ? 270.f : -270.f, 0}));
    }
    void findExitPos() {
        const ObjLayout* nearest = CopyUtil::nearestGateway();
        if (!nearest) return;
        // Hangup goes off before the walk is ordered, so that it is no longer on when the hero
        // sets out.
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
