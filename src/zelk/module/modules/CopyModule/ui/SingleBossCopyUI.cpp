/*
 * Runs the panel of a boss fight with a countdown: the monsters left, the time of the wave, and
 * the walk to the exit after a win. A new wave number in updateUI restarts the countdown, which
 * then ticks by a timer each second. The result message starts a second timer for the walk. Both
 * timers call back into the panel, so dispose takes them away.
 */
#include "base/SecondsLeft.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/BossWalk.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/GameUtil.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view WaveTimer = "SingleBossCopyUI:updateNextWaveTime",
                           WalkTimer = "SingleBossCopyUI:goToLeaveNpc";
constexpr double WalksAfter = 3.5;

// A boss for the player alone, against the clock. Once it is won the hero walks out.
class SingleBossCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        _monsters->set(L("singleboss_copy_shenyuguaiwu", state.monsterCount));
        // _wave starts at 0, so a state with wave 0 starts no countdown.
        if (state.wave == _wave) return;
        _wave = state.wave;
        _nextWaveTime = std::max(0, state.time);
        // The timer is added before the direct call below, because that call may already remove
        // it: with a time of 0 it shows 00:00, counts to -1 and ends the timer.
        the<SchedulerCaller>().addCaller(WaveTimer, {this, &SingleBossCopyUI::updateNextWaveTime}, 0, 1);
        updateNextWaveTime();
    }
    void dispose() override {
        if (!isDisposed())
            for (std::string_view timer : {WaveTimer, WalkTimer}) the<SchedulerCaller>().removeCaller(timer);
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("BossActivity");
        addGround(84)->onTouch([](const TouchEvent&) { return true; });
        _monsters = addLine(26, "", 20);
        _time = addLine(58, "", 20);
        the<HangupManager>().setHangup(true);
    }
    void registerAll(bool isRegister) override { registerCmd(&SingleBossCopyUI::onCopyResultNotify, isRegister); }

private:
    void updateNextWaveTime() {
        _time->set(L("singleboss_copy_shixian", GameUtil::timeFormat("%M:%S", _nextWaveTime)));
        request(CGCopyPickItemInfoReq{});
        // The time is shown first and lowered afterwards, so 00:00 is still seen. From 2 the panel
        // shows 00:02, 00:01 and 00:00, and the third call removes the timer.
        if (--_nextWaveTime < 0) the<SchedulerCaller>().removeCaller(WaveTimer);
    }
    void onCopyResultNotify(const GCCopyResultNotify& result) {
        if (result.result == 1)
            the<SchedulerCaller>().addCaller(WalkTimer, {this, [] { BossWalk().toObj("copyLeaveNpc", "leave"); }}, 1,
                                             WalksAfter);
    }

    RichText *_monsters = nullptr, *_time = nullptr;
    int _wave = 0;
    SecondsLeft _nextWaveTime;
};

} // namespace
ZK_CLASS(SingleBossCopyUI)
} // namespace zk
