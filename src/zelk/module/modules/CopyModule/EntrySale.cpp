/*
 * Works out how many entries are still for sale, asks the player for his consent and sends the
 * purchase. Nothing is counted here: the number left follows from what CopyManager holds about the
 * copy.
 */
#include "module/modules/CopyModule/EntrySale.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/MsgManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"

namespace zk {

// A copy without progress counts as nothing bought. With 3 on sale and 1 bought, 2 are left.
int EntrySale::left(int copyId) const {
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
    return subClamped(CopyUtil::getCopyBuyCount(copyId), progress ? progress->buyTimes : 0);
}

void EntrySale::ask(int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    // An unknown copy, one without a price and one that is sold out all get the same tip.
    if (!cfg || !cfg->buyMoney.currency || left(copyId) <= 0)
        return the<TipsWordManager>().showKey("copySingleBuyTimeFull");
    the<AlertManager>().showAlert({.alertType = AlertType::SINGLE_COPY_BUY_TIMES,
                                   .content = L("copySingleBuyTips", left(copyId), cfg->buyMoney.amount,
                                                GameUtil::getPropName(cfg->buyMoney.currency)),
                                   .finishHandler = {this,
                                                     [this, copyId](AlertMode answer) {
                                                         // The answer comes later, so the id is copied into
                                                         // the handler; any answer but YES does nothing.
                                                         if (answer == AlertMode::YES) buy(copyId);
                                                     }},
                                   .yesLabel = L("copySingleBuyTimes"),
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

// Checks neither price nor number left; ask does that before it comes here.
void EntrySale::buy(int copyId) { the<MsgManager>().request(CGBuyCopyTimesReq{copyId}); }

} // namespace zk
