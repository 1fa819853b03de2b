/*
 * Shows how a copy ended and brings the player on from there. Loading hands the result to
 * CopyManager, announces the time left and then takes one of two ways. After a win a short timer
 * closes the window, and closing it may start the walk to the exit. After a failure a button
 * counts down and leaves the copy, on a tap or at zero. Both timers live in the shared scheduler
 * under fixed names, so they are removed on unloading as well as on disposal.
 */
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {
namespace {

constexpr std::string_view CloseTimer = "CopyWinModule.onClose", LeaveTimer = "CopyWinModule.onLeaveCountDown";
constexpr int Won = 5022, Failed = 5023, KilledByMonsters = 2, LeaveAfter = 6;
constexpr double StaysFor = 2;
constexpr float WordY = 0, ReasonY = -86, ButtonY = -142;

// The first word about a solo copy that has just ended, while the hero still stands in it: he has won and walks to the
// way out, or he has failed and is about to be taken out.
class CopyWinModule : public UIModule {
public:
    void dispose() override {
        stopTimers();
        UIModule::dispose();
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const CopyWinData& result = loadData.as<CopyWinData>();
        _isWon = result.result == 1;
        // The type is kept because onClose still needs it, when the copy may already have been
        // left.
        _copyType = the<RoleManager>().getCopyType();
        the<CopyManager>().setCopyResultData(result, _copyType);
        _root->add<Sprite9>("image/zhandou_di.png", Size{the<Scene>().size().width * 1.5f, 122});
        tellTime(LeaveAfter);
        if (_isWon) showSuccess();
        else showFailure(result.result);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyWinModule::onClose});
        the<AudioManager>().playAudio(_isWon ? Won : Failed);
    }
    void doUnLoad(const Data& loadData) override {
        stopTimers();
        // The button belongs to the node tree and this is a bare pointer to it, so it mustn't
        // outlive the loaded window.
        _leave = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    static void stopTimers() {
        the<SchedulerCaller>().removeCaller(CloseTimer);
        the<SchedulerCaller>().removeCaller(LeaveTimer);
    }
    static void tellTime(int seconds) {
        the<EventManager>().dispatchEvent(EventName::COPY_TIME_LEFT, CopyTimeEvent{seconds});
    }

    void showSuccess() {
        auto* word = _root->add<Sprite>("word/chongwufuben_zi_tiaozhanchenggong.png")->pos(0, WordY)->opacity(0);
        // The word takes 0.2 + 1.5 + 0.5 = 2.2 seconds in full, and the timer closes the window
        // after 2, during the fade out.
        word->run(sequence({fadeIn(.2f), delay(1.5f), fadeOut(.5f)}));
        // For this type hanging up is switched on, and onClose neither switches it off again nor
        // starts a walk.
        if (_copyType == CopyDef::SingleBoss) the<HangupManager>().setHangup(true);
        CopyUtil::createLeaveGate();
        the<SchedulerCaller>().addCaller(CloseTimer, {this, &CopyWinModule::onClose}, 1, StaysFor);
    }

    void showFailure(int result) {
        _root->add<Sprite>("word/chongwufuben_zi_tiaozhanshibai.png")->pos(0, WordY)->opacity(0)->run(fadeIn(.2f));
        // Only the tower tells its reasons apart: result 2 names the monsters, and any other
        // failure there gets the last text.
        std::string_view reason = _copyType != CopyDef::Tower  ? "copy_win_shibai"
                                  : result == KilledByMonsters ? "copy_win_beiguaisha"
                                                               : "copy_win_shijiansha";
        _root->add<Label>(L(reason), 20.f, Palette::COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(0, ReasonY);
        _leave = _root->add<Button>(UIUtil::YELLOW, "")->size(176, 65)->pos(0, ButtonY);
        _leave->onTap({this, &CopyWinModule::leave});
        _left = LeaveAfter;
        // Called once by hand so that the button has its text at once. From 6 it shows 5 straight
        // away, then one less each second, and leaves at 0, five seconds after opening. The button
        // and _left must be set before.
        onSecond();
        the<SchedulerCaller>().addCaller(LeaveTimer, {this, &CopyWinModule::onSecond}, 0, 1);
    }
    void onSecond() {
        _leave->text(L("copy_win_tuichufuben", --_left));
        if (_left > 0) return;
        tellTime(LeaveAfter - 1);
        leave();
    }
    void leave() {
        the<CopyManager>().leave();
        onClose();
    }

    // The timer, the leave button and the window's own closing all come through here. Hanging up
    // is switched off before the walk begins, and a failed copy goes straight to the base class.
    void onClose() {
        if (_isWon && _copyType != CopyDef::SingleBoss) {
            the<HangupManager>().setHangup(false);
            walkHere({.toObjId = "copyLeaveNpc"});
        }
        UIModule::onClose();
    }

    bool _isWon = false;
    int _copyType = 0, _left = 0;
    Button* _leave = nullptr;
};

} // namespace
ZK_MODULE(CopyWinModule)
} // namespace zk
