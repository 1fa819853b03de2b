/*
 * Shows the victory screen of a guild boss activity: band, stars, title, reward cells and a
 * button, laid out by the helpers in CopyRewards. The rewards come from the load data, and the
 * button and the show effect are both given onClose.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "loaddata/Copy.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/CopyRewards.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

namespace zk {
namespace {

constexpr int Victory = 2006;

// What the player gets when his guild's boss activity has ended.
class GangBossRewardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        CopyRewards::addBand(_root.get(), "word/chongwufuben_zi_tiaozhanchenggong.png");
        // The number of stars is fixed and doesn't depend on the load data.
        CopyRewards::addStars(_root.get(), 3);
        CopyRewards::addTitle(_root.get());
        // The list passes through the guild manager's atRewardRate first, so the cells show its
        // result and not the raw awardList.
        CopyRewards::addCells(_root.get(),
                              the<GangManager>().atRewardRate(loadData.as<GangBossRewardData>().awardList));
        _root->add<Label>(L("gang_boss_tip_close"), 18.f, Palette::COLOR_9)->pos(0, CopyRewards::HintY);
        _root->add<Button>(UIUtil::YELLOW, L("gang_boss_btn_yes"))
            ->size(CopyRewards::ButtonSize)
            ->pos(0, CopyRewards::ButtonsY)
            ->onTap({this, &GangBossRewardModule::onClose});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GangBossRewardModule::onClose});
        the<AudioManager>().playAudio(Victory);
    }
};

} // namespace
ZK_MODULE(GangBossRewardModule)
} // namespace zk
