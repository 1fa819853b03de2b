/*
 * Fills the panel of a solo copy with its wave line and two boxes of rewards, once, in initUI.
 * Afterwards only the wave line changes, through onWave, which the base class calls when the wave
 * is another one.
 */
#include "module/modules/CopyModule/ui/SingleCopyUI.h"

#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"

namespace zk {

ZK_CLASS(SingleCopyUI)

void SingleCopyUI::initUI() {
    addGround(250)->onTouch([](const TouchEvent&) { return true; });
    auto* head = addLine(20, "#f7b71e" + L("copy_new_fubenjindu"));
    _wave = addLine(20, L("copy_new_wenben_dijibo", 1))->x(LineX + head->width() + 12);
    // Virtual, so a derived panel can bring other rewards and keep this layout.
    Items all = items();
    auto addRow = [this](float below, std::string_view title, const std::vector<Reward>& rewards) {
        addLine(below, "#f7b71e" + L(title));
        _root->add<RewardBox>()->pos(LineX, -below - 14)->show(rewards);
    };
    addRow(50, "copy_new_tongguanjiangli", all.rewardItems);
    addRow(152, "copy_new_bosskenengdiaoluo", all.dropItems);
    begin();
}

SingleCopyUI::Items SingleCopyUI::items() const {
    auto& copies = the<CopyManager>();
    // The list of single copies is asked first, then the plot copies. A copy in neither gives two
    // empty lists.
    if (const auto* row = copies.getCopySingleCfg(currentCopy())) return {row->rewardItems, row->dropItems};
    if (const auto* row = rowOfCopy(copies.getCopyPlotConfig())) return {row->rewardItems, row->dropItems};
    return {};
}

void SingleCopyUI::onWave(const GCGetCopyInfoRsp& state) { _wave->set(L("copy_new_wenben_dijibo", state.wave)); }

} // namespace zk
