/*
 * Shows both teams of a coming duel and, if a time is given, counts its seconds down. It closes
 * when the count runs out or when an event asks for it, and then runs the callback that came with
 * the load data. A short lock holds off closing right after opening, and both timers end with the
 * module.
 */
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/pvpAcross/VersusNode.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr std::string_view LockTimer = "2v4_over_lock_click", TimeTimer = "2v4_match_time_update";
constexpr double LockTime = .6;

// Who will fight whom, until it begins.
class PVPAcrossMatchModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        // The event goes through the same onClose as the countdown, so it too is ignored while the
        // lock holds.
        addEvent(EventName::GUIDE_CLOSE_COPY_OVER_MODULE, &PVPAcrossMatchModule::onClose, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPAcrossMatchData>();
        _closeFunc = data.closeFunc;
        _isLocked = true;
        the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _isLocked = false; }}, 1, LockTime);
        // The effect gets no callback to close with, unlike in the result modules: the match is
        // not for the player to dismiss.
        the<UIManager>().addUIShowEffect(_root.get(), {});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 400});
        _root->add<Sprite9>("image/kuafu_ditiao.png", Size{420, 44})->pos(0, 164);
        _root->add<Label>(data.stateName.empty() ? "匹配成功" : data.stateName, 24, Palette::COLOR_Q_9)->pos(0, 164);
        _root->add<VersusNode>(data.team2, data.team4)->pos(0, -58);
        auto* word = _root->add<Sprite>("word/kuafu_zi_zhandoukaishi")->pos(0, 98);
        // Without a time there are no digits and no countdown, and the module stays until the
        // event closes it.
        if (data.time <= 0) return;
        _digits = _root->add<Node>()->anchor(1, .5f)->pos(-word->width() / 2 - 8, 98);
        _left = data.time;
        showTime();
        // Repeats each second until unloading. Even with a time of 1 the first tick comes after
        // the lock of .6 seconds has ended, so the closing tick is not swallowed.
        the<SchedulerCaller>().addCaller(TimeTimer, {this, &PVPAcrossMatchModule::countDown}, 0, 1);
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(LockTimer);
        the<SchedulerCaller>().removeCaller(TimeTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    void showTime() { GameUtil::numToPic(_digits.get(), _left, NumCol::TEQUAN, -8); }
    void countDown() {
        // A time of 3 shows 3, 2 and 1, and the third tick closes; 0 is never drawn.
        if (--_left < 1) onClose();
        else showTime();
    }
    void onClose() {
        if (_isLocked) return;
        // The callback is taken out of the field before it runs, so a further close, even one it
        // sets off itself, finds nothing to run again.
        if (Callback<void()> done = std::exchange(_closeFunc, {})) done();
        UIModule::onClose();
    }

    Callback<void()> _closeFunc;
    Ref<Node> _digits;
    int _left = 0;          // seconds
    bool _isLocked = false; // just after it has opened
};

} // namespace
ZK_MODULE(PVPAcrossMatchModule)
} // namespace zk
