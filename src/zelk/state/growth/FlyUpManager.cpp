#include "state/growth/FlyUpManager.h"

#include "events/Growth.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FlyUpManager)

void FlyUpManager::registerAll(bool isRegister) { registerCmd(&FlyUpManager::onGCXianYuanDataRsp, isRegister); }

void FlyUpManager::onGCXianYuanDataRsp(const GCXianYuanDataRsp& data) {
    PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human) return;
    human->setProp(RoleProp::translateTimes, data.translateTimes);
    human->setProp(RoleProp::dailyDevourExp, data.dailyDevourExp);
}

bool FlyUpManager::checkXianYuanRedWidget() {
    auto& bag = the<BagManager>();
    bool on = std::any_of(bag.getBagItems().begin(), bag.getBagItems().end(), [&](const auto& entry) {
        const ItemConfig* cfg = bag.getCfg(entry.second->getItemId());
        return cfg && cfg->xianYuanExp > 0 && cfg->isXianYuanLowQuality;
    });
    if (std::exchange(_red, on) != on) {
        the<EventManager>().dispatchEvent(EventName::FLY_UP_MANAGER_UPDATE_UI_XIAN_YUAN_RED_STATE, on);
        the<EventManager>().dispatchEvent(EventName::FLY_UP_MANAGER_UPDATE_ROLE_BTN);
    }
    return on;
}

} // namespace zk
