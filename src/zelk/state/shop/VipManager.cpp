/*
 * Reads the player's VIP level and experience from his role's properties at each call and looks up
 * in the VIP table what a level grants. Payments go from recharge to the SDK, while the use of
 * vouchers is counted on the device. The red mark of the VIP icon follows the festival activities:
 * their update event leads to tellGift, which asks hasGift and passes the answer on. Two hooks run
 * in the game, one for the daily reminder and one that asks three other managers for their data.
 */
#include "state/shop/VipManager.h"

#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "device/SDKManager.h"
#include "engine/DeviceStore.h"
#include "events/Activity.h"
#include "events/Main.h"
#include "protocol/GameEnum.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/InvestManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"
#include "state/shop/CostRebateManager.h"
#include "state/shop/FirstRechargeManager.h"

namespace zk {

ZK_MANAGER(VipManager)
ZK_IN_GAME(8, [] { the<VipManager>().getGoldVipTodayFirstLogin(); })
ZK_IN_GAME(14, [] { the<VipManager>().initVipFunc(); })

static std::string ownKey(std::string_view name) { return std::string(name) + "_" + the<RoleManager>().getPlayerId(); }

void VipManager::registerAll(bool isRegister) {
    addEvent(EventName::FESTIVAL_ACTIVITY_UPDATE_RED_POINT, &VipManager::tellGift, isRegister);
}

int VipManager::getVipLevel() const { return int(the<RoleManager>().getProp(RoleProp::vipLevel)); }
std::int64_t VipManager::getVipExp() const { return the<RoleManager>().getProp(RoleProp::vipExp); }

VipConfig* VipManager::getVipCfg(int vipLevel) const { return require<VipConfig>().find(vipLevel); }

// A level without a row and a right that the row lacks both give 0. The iterator made for a
// missing row is just a placeholder, so row has to be tested before it is compared.
int VipManager::getVipPrerogation(VipPrerogationType type) const {
    const VipConfig* row = getVipCfg(getVipLevel());
    auto granted = row ? row->prerogation.find(int(type)) : decltype(row->prerogation.end()){};
    return row && granted != row->prerogation.end() ? granted->second : 0;
}

std::vector<int> VipManager::getVipBuffList(int vipLevel) const {
    const VipConfig* row = getVipCfg(vipLevel);
    return row ? row->buffList : std::vector<int>();
}

std::vector<VipCardConfig*> VipManager::getVipCardCfg() const { return rowsOf<VipCardConfig>(); }

void VipManager::recharge(const RechargeConfig& goods) {
    the<SDKManager>().doPay({.buyer = the<RoleManager>().getPlayerId(),
                             .proId = goods.index,
                             .index = goods.index,
                             .proName = goods.rechargeDesc,
                             .proDes = goods.rechargeDesc,
                             .proPrice = goods.money});
}

bool VipManager::hasGift() const {
    return the<FestivalActivityManager>().isCanget(
        the<OpenActivityManager>().getOpenActIdByType(InvestManager::kInvest));
}
void VipManager::tellGift() { the<EventManager>().dispatchEvent(EventName::MAIN_ICON_UPDATE_VIP_RED, hasGift()); }

int VipManager::getDaiJinQuangUseTime(int amount) const {
    return int(the<DeviceStore>().getIntegerForKey(ownKey("voucher_" + std::to_string(amount))));
}

// The argument is the size of the voucher use, not the new total: calling this twice with 3 raises
// the count under "voucher_3_" plus the player's id by two. The id in the key keeps players on one
// device apart.
void VipManager::setDaiJingQuangUseTime(int usedCount) {
    if (usedCount > 0)
        the<DeviceStore>().setIntegerForKey(ownKey("voucher_" + std::to_string(usedCount)),
                                            getDaiJinQuangUseTime(usedCount) + 1);
}

void VipManager::getGoldVipTodayFirstLogin() {
    // Membership is tested first, so the daily check is not even asked for players who are no gold
    // members.
    if (the<RoleManager>().getProp(RoleProp::goldMember) > 0 && isFirstTimeToday("goldVipLogin"))
        the<RedPointManager>().markIcon(ENUM::ICON_ID::GOLDVIP, true);
}

void VipManager::initVipFunc() {
    the<FirstRechargeManager>().reqRechargeData();
    the<CostRebateManager>().reqRebateData();
    the<InvestManager>().ask();
}

} // namespace zk
