/*
 * Shows whether a duel was won, with a line each for place and score and an arrow for the way they
 * moved. Closing is locked for the first moments, then releases the start lock and leaves the
 * copy. The timer that lifts the lock and the close method share one flag, so the order of setting
 * it matters.
 */
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/pvp/DuelLines.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/world/LockManager.h"

namespace zk {

static constexpr std::string_view LockTimer = "copy_over_lock_click";

// A duel of one against one is over. Who closes it goes on.
class PVPResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPResultData>();
        // Any result other than 1 is shown as a loss.
        bool isWon = data.result == 1;
        // Set before the effect and the button are given onClose, so that a tap still meant for
        // the fight cannot close the result. The caller runs once, after 2 seconds.
        _isLocked = true;
        the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _isLocked = false; }}, 1, 2);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPResultModule::onClose});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 200});
        _root->add<Sprite>(isWon ? "word/xianjiedoufa_tiaozhanchenggong.png" : "word/xianjiedoufa_tiaozhanshibai.png")
            ->pos(0, 136);
        addLine(DuelLines::place(data, Look), data.changeRank, 28);
        addLine(DuelLines::score(data, Look), data.changeScore, -28);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("pvp_result_queding"))
            ->size(170, 58)
            ->pos(0, -142)
            ->onTap({this, [this](Button*) { onClose(); }});
        if (isWon) the<AudioManager>().playAudio(2006);
    }
    void doUnLoad(const Data& loadData) override {
        // The callback writes to this module, so it must not outlive it when the module is
        // unloaded early.
        the<SchedulerCaller>().removeCaller(LockTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    static constexpr DuelLines::Look Look{Palette::COLOR_NEW_10_STR, Palette::COLOR_NEW_12_STR};

    // An arrow beside it tells which way it went.
    void addLine(const std::string& text, int change, float y) {
        constexpr Color Edge{20, 30, 38, 255};
        auto* line = _root->add<RichText>(text, 18, Palette::COLOR_NEW_12)->outline(Edge)->pos(0, y);
        if (change == 0) return;
        _root->add<Sprite>("image/duanzao_jiantou_lv.png")->pos(line->width() / 2 + 20, y)->scaleY(change > 0 ? 1 : -1);
    }
    void onClose() {
        if (_isLocked) return;
        // Locked again so that a second tap or a close set off by leaving does not unlock and
        // leave twice.
        _isLocked = true;
        the<LockManager>().unlock("PVPWaitStart");
        the<CopyManager>().leave();
        UIModule::onClose();
    }

    bool _isLocked = false; // just after it has opened
};
ZK_MODULE(PVPResultModule)

} // namespace zk
