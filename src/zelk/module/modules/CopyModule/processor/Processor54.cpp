/*
 * Decides by VIP level whether a boss scene is entered for free, for gold or not at all. Who has
 * to pay confirms the price first, then checkGold has the gold checked, and only a YES there calls
 * enterFunc with the entry marked as paid.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/shop/VipManager.h"
#include "tables/Boss.h"

namespace zk {
namespace {

// The home of bosses, free from a VIP level on and for money from a lower one.
class Processor54 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        const BossNewSceneConfig* scene = require<BossNewSceneConfig>().find(entry.worldId);
        int vip = the<VipManager>().getVipLevel();
        // With a free level of 4 and a minimum of 2, VIP 4 enters at once, VIP 2 and 3 are asked
        // to pay, and VIP 1 gets the guide window. A world without a row in the table has no VIP
        // condition here.
        if (!scene || vip >= scene->freeVipLevel) return enterFunc(entry);
        if (vip < scene->minVipLevel) {
            the<ModuleManager>().openOrTell(ConsumerGuideData{.openType = 3});
            return false;
        }
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(entry.worldId);
        // The callback copies the entry but holds the scene only as a pointer, so the table row
        // has to outlive the question.
        askAndEnter("boss_54_buzumianfeiviptishi",
                    L("boss_buzuvipjinru", scene->freeVipLevel, scene->costMoney.amount, copy ? copy->name : ""),
                    [=, this] { checkGold(entry, enterFunc, scene->costMoney); });
        return false;
    }
    void checkGold(const CopyEntry& entry, const EnterFunc& enterFunc, const Price& cost) {
        GameUtil::checkGoldEnough({.needGoldCount = cost.amount,
                                   .useBind = cost.currency == RoleProp::bindGold,
                                   .finishHandler = {this, [=](AlertMode answer) {
                                                         // The captured entry is const inside the handler, so
                                                         // the flag is set on a copy.
                                                         CopyEntry paid = entry;
                                                         paid.autoBuy = 1;
                                                         if (answer == AlertMode::YES) enterFunc(paid);
                                                     }}});
    }
};

} // namespace
ZK_CLASS(Processor54)
} // namespace zk
