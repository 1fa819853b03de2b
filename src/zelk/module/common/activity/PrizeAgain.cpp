/*
 * Shows a short word and stops if the activity's page is not open. Otherwise it asks the player
 * with an alert, and an OK opens the module for VipData at page 1, while another answer changes
 * nothing.
 */
#include "module/common/activity/PrizeAgain.h"

#include "core/Language.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

void offerPrizeAgain(int activityId, std::string_view alertType) {
    if (!the<OpenActivityManager>().isOpenPage(activityId)) return the<TipsWordManager>().showWord("活动已结束");
    // Captures nothing, so it doesn't matter that the answer comes after this function has
    // returned.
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
