/*
 * Lays out a panel with a title, the condition for clearing the copy and the rewards, title and
 * rewards both supplied by a subclass. The condition line starts blank and is filled by updateUI
 * once the last wave has come and the target is a boss.
 */
#include "module/modules/CopyModule/ui/VipCopyUI.h"

#include "core/Language.h"
#include "module/modules/CopyModule/ui/CopyTarget.h"
#include "tables/Monster.h"

namespace zk {

void VipCopyUI::initUI() {
    auto [title, rewards] = titleAndRewards();
    addGround(250);
    addHeading(20, title);
    addHeading(48, L("copy_new_tongguantiaojian"));
    _condition = addLine(74, "", 16);
    addHeading(102, L("copy_new_tongguanjiangli"));
    _root->add<RewardBox>(RewardBoxOptions{.view = {190, 120}, .columns = 3, .scale = .7f, .step = 60})
        ->pos((PanelWidth - 180) / 2, -120)
        ->show(rewards);
    begin();
}

void VipCopyUI::updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) {
    SoloCopyUI::updateUI(state, copy, scene);
    std::uint32_t target = targetOf(copy, scene);
    // With a maxwave of 10, waves 1 to 9 leave the line as it was.
    if (!scene || !ObjType::isBoss(target) || state.wave != scene->maxwave) return;
    if (const MonsterConfig* boss = the<CopyManager>().getMonsterCfg(target))
        showKill(_condition, boss->name, state.monsterCount);
}

} // namespace zk
