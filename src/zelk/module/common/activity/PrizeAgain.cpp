#include "module/common/activity/PrizeAgain.h"

#include "core/Language.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"

namespace zk {

void offerPrizeAgain(std::string_view alertType) {
    auto onAnswer = [](AlertMode answer) {
        if (answer == AlertMode::OK) the<ModuleManager>().openOrTell(VipData{.openPage = 1});
    };
    the<AlertManager>().showAlert({.alertType = alertType,
                                   .content = L("sign_tips_recharge_again"),
                                   .finishHandler = onAnswer,
                                   .mode = AlertMode::YES,
                                   .yesLabel = L("sign_tips_btn_yes"),
                                   .size = {440, 240}});
}

} // namespace zk
