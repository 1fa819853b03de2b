/*
 * Puts a yes-or-no question before an entry, and takes the player to a boss with auto-attack on.
 * Neither decides about the entry itself: the first leaves it to the caller's goOn, the second to
 * the checks of the copy's processor or of the scene manager.
 */
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"

#include "core/Language.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "state/copy/CopyManager.h"

namespace zk {

void BossSceneProcessor::askAndEnter(std::string_view alertType, std::string question, std::function<void()> goOn) {
    the<AlertManager>().showAlert({.alertType = alertType,
                                   .content = std::move(question),
                                   .finishHandler = {this,
                                                     [goOn = std::move(goOn)](AlertMode answer) {
                                                         if (answer == AlertMode::YES) goOn();
                                                     }},
                                   .yesLabel = L("tips_sure"),
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

bool goToBoss(int copyId, std::uint32_t bossId) {
    the<ModuleManager>().close("BossBattle"); // the hall of bosses would lie over the scene
    auto& copies = the<CopyManager>();
    CopyEntry entry{.worldId = copyId, .monsterId = bossId, .selectData = {.autoAttack = true}};
    // The type of the target copy decides, not the scene he stands in. Where that type has no
    // BaseProcessor, the scene manager gets the same entry.
    if (auto* rules = dynamic_cast<BaseProcessor*>(copies.getProcessorByType(copies.getCopyType(copyId))))
        return rules->checkAndEnterScene(entry);
    return the<CopySceneManager>().checkAndEnterScene(entry);
}

} // namespace zk
