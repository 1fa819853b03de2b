/*
 * Plays a boss fight from guide events instead of real damage. The events change a hurt list held
 * in _data, and redraw sends it through the inherited onBossHurtListRsp, as if it had been
 * received. One timer lowers the boss's life step by step until setLife reaches 0 or the panel
 * unloads.
 */
#include "core/ClassRegistry.h"
#include "events/Guide.h"
#include "module/modules/CopyModule/ui/Boss53CopyUI.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Timer = "GuideWorldBossUI.updateHeroPos";
constexpr std::uint32_t GuideBoss = 0x70111027;

// The tutorial's world boss, whose fight the client makes up.
class GuideWorldBossUI : public Boss53CopyUI {
protected:
    void registerAll(bool isRegister) override {
        Boss53CopyUI::registerAll(isRegister);
        addEvent(EventName::GUIDE_ADD_MACHINE_EVENT, &GuideWorldBossUI::onAddMachineEvent, isRegister);
        addEvent(EventName::GUIDE_REMOVE_MACHINE_EVENT, &GuideWorldBossUI::onRemoveMachineEvent, isRegister);
        addEvent(EventName::GUIDE_START_REDUCE_BOSS_EVENT, &GuideWorldBossUI::onGuideStartReduceBossBlood, isRegister);
        addEvent(EventName::GUIDE_KILL_BOSS_EVENT, &GuideWorldBossUI::onGuideKillBossEvent, isRegister);
    }
    void addOwn() override {
        Boss53CopyUI::addOwn();
        // Starts at full life, with one empty row so that setFirst has an entry to put a name in.
        _data = {.monsterId = GuideBoss, .hpRate = 1, .hurtList = {{}}};
        redraw();
    }
    void onUnload() override {
        the<SchedulerCaller>().removeCaller(Timer);
        Boss53CopyUI::onUnload();
    }

    void showBoss(const GCGetNewBossHurtListRsp& hurts) override {
        // Stored before the test, so a message with a negative rate is kept but not drawn.
        _data = hurts;
        if (hurts.hpRate < 0) return;
        _uiNode->showBossInfo(rowOf(hurts));
        _uiNode->showTypeGuideWorldBossNode(firstOf(hurts));
    }
    void onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) override {
        if (bosses.way == OtherBosses) showOtherBossList(bosses);
    }

private:
    // Passes a copy, since showBoss assigns its argument to _data.
    void redraw() { onBossHurtListRsp(GCGetNewBossHurtListRsp(_data)); }
    void setFirst(const std::string& name) {
        if (_data.hurtList.empty()) return;
        _data.hurtList.front().playerName = name;
        redraw();
    }
    void onAddMachineEvent(const GuideFightersEvent& fighters) { setFirst(fighters.tempFirst); }
    void onRemoveMachineEvent() {
        // The first row goes back to the player's own name once the machine fighters leave.
        if (const PlayerRecord* human = the<RoleManager>().getHumanData()) setFirst(human->getRoleName());
    }
    void onGuideStartReduceBossBlood(const GuideBossFallsEvent& fall) {
        _reduceRate = fall.reduceRate;
        // A repeat count of 0 sets no limit, so the timer has to be removed by name.
        the<SchedulerCaller>().addCaller(Timer, {this, &GuideWorldBossUI::updateFalseDataAndUI}, 0, fall.updateTime);
    }
    void updateFalseDataAndUI() { setLife(_data.hpRate - _reduceRate); }
    void onGuideKillBossEvent() { setLife(0); }
    void setLife(double rate) {
        constexpr double Nothing = 1e-9; // steps of a tenth don't end exactly at 0
        // Ten steps of 0.1 from 1 leave about 1.4e-16, which would pass for life; anything up to
        // Nothing becomes 0, so the test below can compare exactly.
        _data.hpRate = rate > Nothing ? rate : 0;
        // The kill event comes through here too, which ends a fall that is still running.
        if (_data.hpRate == 0) the<SchedulerCaller>().removeCaller(Timer);
        redraw();
    }

    GCGetNewBossHurtListRsp _data; // what was last drawn
    double _reduceRate = 0;
};

} // namespace
ZK_CLASS(GuideWorldBossUI)
} // namespace zk
