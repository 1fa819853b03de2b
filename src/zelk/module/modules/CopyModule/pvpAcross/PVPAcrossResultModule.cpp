/*
 * Shows how a duel of two against four ended: won or lost, the new place and score, and prizes if
 * there are any. The layout has two heights, depending on whether prizes came. Closing releases
 * the start lock in either case but leaves the copy just when the player is still in the fight.
 */
#include "base/Log.h"
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/pvp/DuelLines.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"

namespace zk {
namespace {

// A duel of two against four is over. Who closes it leaves the fight.
class PVPAcrossResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPAcrossResultData>();
        // Any result other than 1 counts as lost. Prizes are judged by the list alone, so a lost
        // duel can show some too.
        bool isWon = data.result == 1, isRewarded = !data.award.empty();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPAcrossResultModule::onClose});
        // Prizes make the window 100 higher, 50 at either end: the text moves up by 50 and the
        // button down from -88 to -138, with the prizes in the gap. These numbers have to change
        // together.
        auto* window = _root->add<Window>(Size{560, isRewarded ? 400.f : 300.f}, "", WindowType::SpecialLevel);
        window->onClose({this, &PVPAcrossResultModule::onClose});
        auto* in = window->add<Node>()->pos(0, isRewarded ? 50 : 0); // of what stands above the prizes
        in->add<Sprite>(isWon ? "word/jingjichang_zi_tiaozhanchenggong.png" : "word/jingjichang_zi_tiaozhanshibai.png")
            ->pos(0, 92);
        in->add<RichText>(DuelLines::place(data, LightGround), 22, Palette::COLOR_NEW_5)->pos(0, 34);
        in->add<RichText>(DuelLines::score(data, LightGround), 22, Palette::COLOR_NEW_5)->pos(0, -4);
        if (isRewarded) window->add<RewardRow>(RewardRowOptions{.mostWidth = 500})->pos(0, -42)->show(data.award);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("pvp_result_queding"))
            ->size(170, 58)
            ->pos(0, isRewarded ? -138 : -88)
            ->onTap({this, [this](Button*) { onClose(); }});
        // The sound goes with the win, whether or not it brought prizes.
        if (isWon) the<AudioManager>().playAudio(2006);
    }

private:
    static constexpr DuelLines::Look LightGround{Palette::COLOR_Q_3_STR, Palette::COLOR_NEW_5_STR};

    void onClose() {
        // Comes before the check, so that the lock is released even if the player is no longer in
        // the fight.
        the<LockManager>().unlock("PVPWaitStart");
        // Asked once and kept, so that the log and the decision to leave rest on the same answer.
        bool isInFight = the<RoleManager>().getCopyType() == CopyDef::PVPAcross;
        if (LOG_LEVEL > 0 && isInFight) WRITE_INFO("在pvp战斗场景,执行退出,", "copy");
        else if (LOG_LEVEL > 0) WRITE_ERROR("没有pvp战斗场景,", "copy");
        if (isInFight) the<CopyManager>().leave();
        UIModule::onClose();
    }
};

} // namespace
ZK_MODULE(PVPAcrossResultModule)
} // namespace zk
