/*
 * Runs the screen part of an arena fight: a countdown with the hero locked, then the start request
 * and automatic fighting, and at the end the result. initUI takes the lock and starts the timer,
 * and stopCountdown undoes both, whether the count ends, the copy is left or the UI is disposed
 * of. A gold result is held in _best until onResult merges it into the data for the result screen.
 */
#include "base/Format.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Copy.h"
#include "loaddata/Arena.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"

namespace zk {
namespace {

constexpr std::string_view WaitLock = "ArenaWaitStart", CountdownTimer = "ArenaCopyUI.onCountdown";
constexpr int From = 3, CountdownSound = 5024;
constexpr float Height = 64;

// A fight in the arena. The hero stands still while it counts down.
class ArenaCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        // The clean-up runs only on the first call. The number has to be removed by hand, because
        // it hangs in the frame layer and not under _root.
        if (!isDisposed()) {
            stopCountdown();
            showNumber(0);
            the<CopyManager>().showExitBtn(false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("Arena");
        the<ModuleManager>().close("CopyHall");
        addGround(Height)->onTouch([](const TouchEvent&) { return true; });
        _root->add<Button>(UIUtil::YELLOW, L("arenacopy_zhuisha"), 20.f)
            ->size(140, 44)
            ->pos(PanelWidth / 2, -Height / 2)
            ->onTap({this, [] { the<EventManager>().dispatchEvent(EventName::BTN_AUTO_ATTACK); }});
        the<LockManager>().lock(WaitLock);
        the<SchedulerCaller>().addCaller(CountdownTimer, {this, &ArenaCopyUI::onCountdown}, From, 1);
        // Shows 3 at once, without waiting for the first tick. The three timed calls then bring 2,
        // 1 and 0.
        onCountdown();
    }
    void registerAll(bool isRegister) override {
        registerCmd(&ArenaCopyUI::onGoldResult, isRegister);
        registerCmd(&ArenaCopyUI::onResult, isRegister);
        // Without this, leaving during the countdown would let the timer run on to the start
        // request.
        addEvent(EventName::COPY_LEAVE, &ArenaCopyUI::stopCountdown, isRegister);
    }

private:
    void onCountdown() {
        // At 0 nothing is drawn and the fight begins: the start is requested, the lock is
        // released, and only then is automatic fighting switched on.
        showNumber(--_count);
        if (_count > 0) return the<AudioManager>().playAudio(CountdownSound);
        request(CGArenaStartReq{});
        stopCountdown();
        the<HangupManager>().setHangup(true);
    }
    void stopCountdown() {
        the<SchedulerCaller>().removeCaller(CountdownTimer);
        the<LockManager>().unlock(WaitLock);
    }
    void showNumber(int number) {
        // The old number is taken out of the member and removed before a new one is made, so at
        // most one is on screen. Zero or less only clears it.
        if (_number) std::exchange(_number, nullptr)->remove();
        if (number <= 0) return;
        _number = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Sprite>(format("word/huihe_%d.png", number));
        _number->pos(the<Scene>().centre())->pin(.5f, .5f)->opacity(0)->scale(7);
        // The steps last .3 + .1 + .23 + .1 = .73 seconds, so a number has faded before the next
        // tick replaces it.
        _number->run(sequence({delay(.3f), together({fadeIn(.1f), scaleTo(.07f, 2)}), delay(.23f), fadeOut(.1f)}));
    }

    // A new best rank is told apart, before the result.
    void onGoldResult(const GCArenaGoldResultNotify& result) { _best = result; }
    void onResult(const GCArenaResultNotify& result) {
        ArenaResultData data;
        // Fills only the part inherited from the notice; the gold and missing ranks are added
        // below.
        static_cast<GCArenaResultNotify&>(data) = result;
        if (_best) {
            data.gold = _best->gold;
            // Ranks from the gold result replace those of the notice only where they are set. If
            // neither brings a historic rank, the one known to the copy manager is used.
            if (_best->historyRank) data.historyRank = _best->historyRank;
            if (_best->historyChangeRank) data.historyChangeRank = *_best->historyChangeRank;
        }
        if (!data.historyRank) data.historyRank = the<CopyManager>().getHistoryRank();
        request(CGArenaTimesReq{});
        the<ModuleManager>().open(std::move(data));
    }

    // One more than From, because onCountdown subtracts before it shows: 4 becomes 3 on the first
    // call.
    int _count = From + 1;
    Ref<Sprite> _number;
    std::optional<GCArenaGoldResultNotify> _best;
};

} // namespace
ZK_CLASS(ArenaCopyUI)
} // namespace zk
