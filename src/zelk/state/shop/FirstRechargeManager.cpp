/*
 * Follows the three recharge gifts and the rewards for recharging on several days, and lights the
 * icon when something can be taken. Each answer that carries gifts passes through takeIn, which
 * merges them and then works out the red point anew. The rewards for several days count only while
 * at least one gift is of the daily kind, so the gifts decide which of the two phases the player
 * is in.
 */
#include "state/shop/FirstRechargeManager.h"

#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "device/SDKManager.h"
#include "protocol/GameEnum.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGGetTopup300AwardsReq, GCGetTopup300AwardsRsp)

ZK_MANAGER(FirstRechargeManager)

static constexpr int Gifts = 3;

void FirstRechargeManager::registerAll(bool isRegister) {
    // Gives the map its three entries before the first answer arrives.
    if (isRegister) clear();
    registerCmd(&FirstRechargeManager::onGCGetFirstAwardDataRsp, isRegister);
    registerCmd(&FirstRechargeManager::onGCTakeFirstAwardRsp, isRegister);
    registerCmd(&FirstRechargeManager::onGCVipTopUpRsp, isRegister);
    registerCmd(&FirstRechargeManager::onGCGetTopup300AwardsRsp, isRegister);
}

void FirstRechargeManager::clear() {
    _gifts.clear();
    // The bare index creates a default entry, so getRechargeData has gifts 1 to 3 even when the
    // server hasn't told of them.
    for (int gift = 1; gift <= Gifts; ++gift) _gifts[gift];
    _days = _persons = 0;
    _claimed.clear();
}

// Both kinds share one table, the daily rows 10 higher: gift 2 is row 2 as a first gift and row 12
// as a daily one.
FirstRechargeConfig* FirstRechargeManager::getFirstRechargeCfg(int gift, FirstRechargeType type) const {
    constexpr int OfTheDay = 10;
    return require<FirstRechargeConfig>().find(gift + (type == FirstRechargeType::kDaily ? OfTheDay : 0));
}

FirstRechargeConfig* FirstRechargeManager::getFirstRechargeCfg(int gift) const {
    auto found = _gifts.find(gift);
    return found == _gifts.end() ? nullptr : getFirstRechargeCfg(gift, found->second.type);
}

bool FirstRechargeManager::isDaily() const {
    return std::ranges::any_of(_gifts, [](auto& gift) { return gift.second.type == FirstRechargeType::kDaily; });
}

std::int64_t FirstRechargeManager::getTopUpGold() const {
    // True counts as 1 here, so the result is above 0 in the daily phase even if each curRecharge
    // is 0.
    std::int64_t most = isDaily(); // whoever has the offers of the day has had the first gifts
    for (const auto& [gift, data] : _gifts) most = std::max(most, data.curRecharge);
    return most;
}

// Days and claimed rewards must be set before takeIn, because the red point that it updates is
// worked out from them.
void FirstRechargeManager::onGCGetFirstAwardDataRsp(const GCGetFirstAwardDataRsp& all) {
    _days = all.contiTopupDay;
    _persons = all.personAccount;
    _claimed = all.contiTopupState;
    takeIn(all.firstAwardFlag);
}

void FirstRechargeManager::onGCVipTopUpRsp(const GCVipTopUpRsp& recharged) {
    the<SDKManager>().onCredited();
    takeIn(recharged.firstAwardFlag);
    // Asked after takeIn, so that this recharge itself may have brought the daily offers. This
    // answer carries no count of days, hence the new request.
    if (isDaily()) reqRechargeData(); // it may have been enough for one more of the days
}

void FirstRechargeManager::onGCGetTopup300AwardsRsp(const GCGetTopup300AwardsRsp& taken) {
    // The bounds keep the index minus one valid and limit how far the list below can grow.
    if (taken.index < 1 || taken.index > 100) return;
    // The list may be shorter than the index: taking reward 3 with an empty list leaves 0, 0, 1.
    if (_claimed.size() < std::size_t(taken.index)) _claimed.resize(std::size_t(taken.index));
    _claimed[std::size_t(taken.index) - 1] = 1;
    updateFRRedPoint();
}

bool FirstRechargeManager::isContiRewardReady(int index) const {
    const ContiRechargeConfig* cfg = require<ContiRechargeConfig>().find(index);
    return cfg && cfg->day <= _days && !isContiRewardTaken(index);
}

// A reward beyond the end of the list counts as not taken.
bool FirstRechargeManager::isContiRewardTaken(int index) const {
    return std::size_t(index) <= _claimed.size() && _claimed[std::size_t(index) - 1] == 1;
}

// Gifts that the message leaves out keep their data. Numbers outside 1 to 3 are ignored, so the
// map keeps exactly its three keys.
void FirstRechargeManager::takeIn(const std::map<int, FirstRechargeGift>& gifts) {
    for (const auto& [gift, data] : gifts)
        if (gift >= 1 && gift <= Gifts) _gifts[gift] = data;
    updateFRRedPoint();
}

void FirstRechargeManager::updateFRRedPoint() {
    bool waits = std::any_of(_gifts.begin(), _gifts.end(),
                             [](const auto& gift) { return gift.second.state == FirstRechargeState::kEnable; });
    // Rewards for several days can light the icon only in the daily phase.
    for (int index = 1; index <= ContiRewards && isDaily(); ++index) waits = waits || isContiRewardReady(index);
    the<RedPointManager>().markIcon(ENUM::ICON_ID::SHOUCHONG, waits);
}

} // namespace zk
