/*
 * Draws the hurt list of the boss at which the player stands, along with his own share, and swaps
 * it for a hint once he stands at none. The hint and the boss share the panel, so showing either
 * one clears the other.
 */
#include "module/modules/CopyModule/ui/Boss54CopyUI.h"

#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/common/fight/FightParts.h"

namespace zk {

ZK_CLASS(Boss54CopyUI)

void Boss54CopyUI::showBoss(const GCGetNewBossHurtListRsp& hurts) {
    constexpr Color Colors[] = {{255, 255, 0}, {255, 0, 0}, {255, 143, 22}, {255, 40, 217}};
    if (hurts.hpRate <= 0) return;
    // Shares come as fractions: .25 is passed on as 25.
    HurtInfo info{.hurtTxt = FightLook::percent(hurts.hurt * 100)};
    // The first four ranks have colours of their own; from the fifth on the default is used.
    for (std::size_t i = 0; i < hurts.hurtList.size(); ++i)
        info.hurtList.push_back({.rank = std::to_string(i + 1),
                                 .name = hurts.hurtList[i].playerName,
                                 .hurt = FightLook::percent(hurts.hurtList[i].hurt * 100),
                                 .color = i < std::size(Colors) ? Colors[i] : Color{}});
    _uiNode->showBossInfo(rowOf(hurts));
    _uiNode->showHurtInfo(info);
    _uiNode->showTips("");
}

void Boss54CopyUI::onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) {
    if (bosses.way == OtherBosses) return showOtherBossList(bosses);
    showAllBossList(bosses);
    endBoss();
}

void Boss54CopyUI::endBoss() {
    _uiNode->showBossInfo({});
    _uiNode->showHurtInfo({});
    _uiNode->showTips(L("boss_tuolishiye"), 152, -224);
}

} // namespace zk
