/*
 * Runs the waiting room while a match is sought: it puts up the standing page, asks the server for
 * the player's data and counts down on a strip in the main layer. Answers and notices lead to
 * showInfo() for the page, to wait() for the strip, or to both. The standing itself is kept by
 * PvpAcrossManager and read through info(), not from the messages; only the time of a failed match
 * is copied from its notice into that record.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/DuelInfoPages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/copy/CopyManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr std::string_view ReadyTimer = "PVPAcrossReadyCopyUI.readyTimeCountDown";

// The waiting room of two against four: the player's standing, and the time until the next try to find a match.
class PVPAcrossReadyCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        if (!isDisposed()) {
            // The strip hangs in the main layer and not under _root, so it has to be taken down
            // here.
            endCountdown();
            the<CopyManager>().setExitBtnState(false);
            the<CopyManager>().showActLeftTime(false);
        }
        _pages.dispose();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("PVPAcrossEnter");
        _pages.show("PVPAcrossInfoPage", _root.get());
        the<CopyManager>().setExitBtnState(true);
        the<CopyManager>().showActLeftTime(true);
        request(CGGet2v4InfoReq{});
    }
    void registerAll(bool isRegister) override {
        registerCmd(&PVPAcrossReadyCopyUI::onInfo, isRegister);
        registerCmd(&PVPAcrossReadyCopyUI::onRanking, isRegister);
        registerCmd(&PVPAcrossReadyCopyUI::onResult, isRegister);
        registerCmd(&PVPAcrossReadyCopyUI::onNoMatch, isRegister);
    }

private:
    static GCGet2v4InfoRsp& info() { return the<PvpAcrossManager>().get2v4Info(); }

    void onInfo(const GCGet2v4InfoRsp&) { showInfo(), wait(); }
    void onRanking(const GCUpdate2v4RankNotify&) { showInfo(); }
    void onResult(const GC2v4ResultNotify&) { showInfo(), wait(); }
    void onNoMatch(const GC2v4MatchFailedNotify& notify) {
        // Dropped until showInfo() has run once.
        if (!_isKnown) return;
        tellKey("pvpready_copy_pipei_tip");
        // wait() reads the time from the manager's record, so the new value has to be there first.
        info().time = notify.time;
        wait();
    }
    void showInfo() {
        _isKnown = true;
        if (auto* page = dynamic_cast<PVPAcrossInfoPage*>(_pages.current())) page->updatePage(info());
    }

    void wait() {
        // The deadline moves even while a strip is up: a further notice changes the running
        // countdown and adds no second strip. A time of 0 or less starts none.
        _until = GameUtil::getTimerS() + info().time;
        if (info().time <= 0 || _countdown) return;
        constexpr Size Strip{480, 35};
        _countdown = new Node;
        the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->addChild(_countdown.get(), 10);
        _countdown->pos(640, 510)->pin(.5f, .5f);
        _countdown->add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png", Strip);
        _countdown->add<Sprite>("#main2plist/zhujiemian_jian.png")->pos(-90, 0);
        _time = _countdown->add<Label>("", 20, Palette::COLOR_NEW_12);
        _time->anchor(0, .5f)->pos(-60, 0);
        the<SchedulerCaller>().addCaller(ReadyTimer, {this, &PVPAcrossReadyCopyUI::countDown}, 0, 1);
        countDown();
    }
    void countDown() {
        // Rounded up, so 2.3 seconds left show as 3. At -0.5 the result is still 0, and the strip
        // goes once a full second has passed beyond the deadline.
        int left = int(std::ceil(_until - GameUtil::getTimerS()));
        if (left < 0) return endCountdown();
        _time->text(L("pvpready_copy_start_tip", left));
    }
    void endCountdown() {
        the<SchedulerCaller>().removeCaller(ReadyTimer);
        // Emptied as it is removed, so that the next wait() can build a new strip.
        if (_countdown) std::exchange(_countdown, nullptr)->remove();
    }

    PageHost _pages;
    Ref<Node> _countdown;
    Ref<Label> _time;
    double _until = 0;
    bool _isKnown = false; // his standing
};

} // namespace
ZK_CLASS(PVPAcrossReadyCopyUI)
} // namespace zk
