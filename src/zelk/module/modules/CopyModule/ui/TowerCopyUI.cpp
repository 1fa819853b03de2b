/*
 * Shows the tower floor, the monsters left and the floor's rewards, and leads the hero from floor
 * to floor. updateUI takes each state; a count of 0 or the finish notice marks the floor as
 * cleared, which stops the automatic fight and sends him to the gate. Once the next world is
 * entered, onEnterWorldEnd undoes this and asks for the new state.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "events/Copy.h"
#include "events/World.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/FoldingRewards.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {
namespace {

constexpr float GroundHeight = 84;

// A floor of the tower: what is left to fight and what it brings. From a cleared floor the hero walks on to the next.
class TowerCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        auto& copies = the<CopyManager>();
        // The wave number is the floor. _floor is set before the calls below because they read it,
        // and the manager learns of it before a count of 0 can finish the floor, which copies that
        // value.
        if (state.wave != _floor) {
            _floor = state.wave;
            updateRewardItems();
            showEnterFloor();
            copies.setCurTowerFloor(_floor);
        }
        _first->set(L("tower_copy_dangqianceng", state.wave, copies.getTowerMaxFloor()));
        _second->set(L("tower_copy_shenyuguaiwu", state.monsterCount));
        if (state.monsterCount == 0) onSceneFinishNotify();
    }
    void dispose() override {
        if (!isDisposed()) the<CopyManager>().setTowerCopy(false);
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("TowerEnter");
        the<CopyManager>().setTowerCopy(true);
        addGround(GroundHeight);
        _first = addLine(26, "", 20);
        _second = addLine(58, "", 20);
        the<EventManager>().dispatchEvent(EventName::COPY_ENTER_TOWER, CopySceneEvent{CopyDef::COPY_ID_TOWER});
        the<HangupManager>().setHangup(true);
    }
    void registerAll(bool isRegister) override {
        registerCmd(&TowerCopyUI::onFinish, isRegister);
        addEvent(EventName::ENTRANCE_ENTER_END, &TowerCopyUI::onEnterWorldEnd, isRegister);
    }

private:
    void onFinish(const GCSceneFinishNotify&) { onSceneFinishNotify(); }

    // Told twice at times, which changes nothing.
    void onSceneFinishNotify() {
        // A second pass would store the fight setting after it was switched off, and the hero
        // would then not fight by himself on the next floor.
        if (std::exchange(_isFinished, true)) return;
        auto& fight = the<HangupManager>();
        fight.setHangupBefore(fight.getHangup());
        fight.setHangup(false);
        CopyUtil::createLeaveGate();
        walkToGate();
        // The walk is ordered again every second, so one that was broken off is taken up again.
        _root->run(sequence({delay(1), call({this, &TowerCopyUI::walkToGate})})->forever());
        auto& copies = the<CopyManager>();
        copies.setTowerFloor(copies.getCurTowerFloor());
    }
    void walkToGate() { walkHere({.toObjId = "copyLeaveNpc"}); }
    void onEnterWorldEnd() {
        // This ends the repeated walk, which would otherwise go on after the change of floor.
        _root->stopActions();
        _isFinished = false;
        the<HangupManager>().setHangup(the<HangupManager>().getHangupBefore());
        request(CGGetCopyInfoReq{the<RoleManager>().getCopyId()});
    }

    void showEnterFloor() {
        // The word hangs two levels above _root, outside the panel, and removes itself after .3 +
        // 1.2 + .5 = 2 seconds. Without such a node it is left out.
        Node* host = _root->parent() ? _root->parent()->parent() : nullptr;
        if (!host) return;
        auto* word = host->add<Label>("第" + std::to_string(_floor) + "层", 56.f, Palette::COLOR_NEW_12)
                         ->outline({20, 30, 38, 255}, 2)
                         ->pos(0, 110)
                         ->opacity(0);
        word->run(sequence({fadeIn(.3f), delay(1.2f), fadeOut(.5f), removeSelf()}));
    }

    void updateRewardItems() {
        const TowerConfig* floor = the<CopyManager>().getTowerconfig(_floor);
        // A floor without an entry in the table leaves the rewards as they were.
        if (!floor) return;
        // Made with the first floor that has an entry and used again for the later ones.
        if (!_rewards) _rewards = _root->add<FoldingRewards>()->pos(0, -GroundHeight - 6);
        _rewards->show(floor->reward);
    }

    RichText *_first = nullptr, *_second = nullptr;
    FoldingRewards* _rewards = nullptr;
    int _floor = 0;
    bool _isFinished = false;
};

} // namespace
ZK_CLASS(TowerCopyUI)
} // namespace zk
