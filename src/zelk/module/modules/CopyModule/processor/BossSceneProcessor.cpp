#include "module/modules/CopyModule/processor/BossSceneProcessor.h"

#include "core/Language.h"
#include "module/manager/AlertManager.h"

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

} // namespace zk
