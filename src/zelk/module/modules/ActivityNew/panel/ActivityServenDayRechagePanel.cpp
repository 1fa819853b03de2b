#include "base/Format.h"
#include "module/modules/ActivityNew/panel/PrizeListPage.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

// Prizes for the gold that the player has recharged in all while the activity runs.
class ActivityServenDayRechagePanel : public PrizeListPage {
public:
    explicit ActivityServenDayRechagePanel(Node* container) : PrizeListPage(container, "活动倒计时：") {
        addRecharging();
    }

protected:
    void registerAll(bool isRegister) override {
        PrizeListPage::registerAll(isRegister);
        drawOn<GCCumulativeChargeRsp>(isRegister);
    }
    Entry entryOf(int key) const override {
        std::int64_t paid = the<OpenActivityManager>().getOpenActProcess(activityId()),
                     needs = reward(key).rechargeGold;
        return {format(cfg().desckey, needs), stateOf(key, paid >= needs), paid, needs};
    }
};
ZK_PAGE(ActivityServenDayRechagePanel)

} // namespace zk
