/*
 * Writes what the smelting and conversion replies report into the player's record, and answers
 * from the tables what a level gives, costs and allows. The affinity level itself is read from
 * that record, so the class stores nothing but the last state of its red dot. That dot rests on
 * canSmelt and getLeftToday, and events go out when it flips.
 */
#include "state/growth/FlyUpManager.h"

#include "base/Numbers.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FlyUpManager)

ZK_SPENDS(CGItemDevourReq, GCItemDevourRsp)
ZK_SPENDS(CGXianYuanTranslateReq, GCXianYuanTranslateRsp)

void FlyUpManager::registerAll(bool isRegister) {
    registerCmd(&FlyUpManager::onGCXianYuanDataRsp, isRegister);
    registerCmd(&FlyUpManager::onGCItemDevourRsp, isRegister);
    registerCmd(&FlyUpManager::onGCXianYuanTranslateRsp, isRegister);
    registerCmd(&FlyUpManager::onGCPlayerDataUpdata, isRegister, MsgManager::MSG_STATE_LEVEL - 1); // his new step
}

// Each step opens a boss.
void FlyUpManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    if (RoleManager::valueIn(changes, RoleProp::flyStep)) the<CopyManager>().checkAllRedState();
}

void FlyUpManager::onGCItemDevourRsp(const GCItemDevourRsp& devoured) {
    if (PlayerRecord* human = the<RoleManager>().getHumanData())
        human->setProp(RoleProp::dailyDevourExp, devoured.dailyDevourExp);
}
void FlyUpManager::onGCXianYuanTranslateRsp(const GCXianYuanTranslateRsp& converted) {
    if (PlayerRecord* human = the<RoleManager>().getHumanData())
        human->setProp(RoleProp::translateTimes, converted.translateTimes);
}

// ---- its levels

const XianYuanConfig& FlyUpManager::rowAt(int level) { return rowOrNone<XianYuanConfig>(level); }
const XianYuanRulesConfig& FlyUpManager::rules() { return requireRecord<XianYuanRulesConfig>(); }
// Levels count from 0, so the top one is a row less than the table holds: 11 rows make it level
// 10. An empty table gives 0 instead of -1.
int FlyUpManager::getMaxXianYuanLevel() const { return std::max(0, int(require<XianYuanConfig>().size()) - 1); }

std::vector<FlyUpManager::Gain> FlyUpManager::getBasePropAndNextLevelAddition() const {
    int level =
        int(std::clamp<std::int64_t>(the<RoleManager>().getProp(RoleProp::xianYuanLevel), 0, getMaxXianYuanLevel()));
    // At the top there is no next row to compare with, and the size check below then gives a gain
    // of 0. Otherwise attributes are matched by position: 100 now and 130 next give 30.
    const auto &now = rowAt(level).prop, &next = rowAt(addClamped(level, 1)).prop;
    std::vector<Gain> gains;
    for (std::size_t i = 0; i < now.size(); ++i)
        gains.push_back({now[i], i < next.size() ? next[i].value - now[i].value : 0});
    return gains;
}

std::int64_t FlyUpManager::getDailyDevourLimit(int vipLevel) const {
    const auto& limits = rules().devourLimit;
    // VIP levels beyond the list use its last entry: with 4 entries, VIP 9 reads index 3.
    return limits.empty() ? 0 : limits[std::size_t(std::clamp(vipLevel, 0, int(limits.size()) - 1))];
}

// What the present level lacks comes out of those below it.
int FlyUpManager::getExChangeXianYuanLevel(int level, std::int64_t exp) const {
    exp = subClamped(exp, getTranslateCost(level));
    // Each pass steps down first and then adds the upgrade experience of that lower level. From
    // level 5 with 30 experience and a cost of 100, 70 are lacking; level 4 gives back 50, level 3
    // another 60, and 3 is returned. Level 0 ends it even if something is still lacking.
    for (level = std::min(level, getMaxXianYuanLevel()); exp < 0 && level > 0; exp += getUpgradeExpByLevel(level))
        --level;
    return level;
}

FlyUpManager::GrowSysData FlyUpManager::makeGrowSysData(Conversion to) const {
    const auto& role = the<RoleManager>();
    auto found = rules().translateTo.find(to);
    if (found == rules().translateTo.end()) return {};
    GrowSysData data{.upExp = found->second.gain, .funLevel = found->second.funLevel};
    data.funState = role.getLevel() >= data.funLevel;
    if (to == EXPID) data.curExp = role.getProp(RoleProp::exp), data.sumExp = role.getProp(RoleProp::expMax);
    return data;
}

std::int64_t FlyUpManager::getLeftToday() const {
    const auto& role = the<RoleManager>();
    std::int64_t most = getDailyDevourLimit(clampTo<int>(role.getProp(RoleProp::vipLevel)));
    // A limit below what was already smelted leaves 0, not a negative rest.
    return std::max<std::int64_t>(0, subClamped(most, role.getProp(RoleProp::dailyDevourExp)));
}

void FlyUpManager::onGCXianYuanDataRsp(const GCXianYuanDataRsp& data) {
    PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human) return;
    human->setProp(RoleProp::translateTimes, data.translateTimes);
    human->setProp(RoleProp::dailyDevourExp, data.dailyDevourExp);
}

bool FlyUpManager::canSmelt(const ItemData& item) const {
    constexpr int PillsFrom = 6; // the level from which advance pills can be smelted
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    return cfg && cfg->xianYuanExp > 0 && item.getVanishTime() <= 0 &&
           (!ObjType::isJinJieDan(item.getItemId()) ||
            the<RoleManager>().getProp(RoleProp::xianYuanLevel) >= PillsFrom) &&
           !the<ForgeManager>().isItemDataHasGem(item);
}

bool FlyUpManager::checkXianYuanRedWidget() {
    auto& bag = the<BagManager>();
    constexpr int Function = 383;
    bool hasRoom = the<FuncManager>().getFuncState(Function) && getLeftToday() > 0 &&
                   the<RoleManager>().getProp(RoleProp::xianYuanLevel) < getMaxXianYuanLevel();
    // canSmelt has to come first, since it makes sure that the item has a table row before that
    // row is read here. Without room the bag is not searched.
    bool on = hasRoom && std::any_of(bag.getBagItems().begin(), bag.getBagItems().end(), [&](const auto& entry) {
                  return canSmelt(*entry.second) && bag.getCfg(entry.second->getItemId())->isXianYuanLowQuality;
              });
    // _red takes the new state and gives back the old one, so repeated checks with the same
    // outcome send no events.
    if (std::exchange(_red, on) != on) {
        the<EventManager>().dispatchEvent(EventName::FLY_UP_MANAGER_UPDATE_UI_XIAN_YUAN_RED_STATE, on);
        the<EventManager>().dispatchEvent(EventName::FLY_UP_MANAGER_UPDATE_ROLE_BTN);
    }
    return on;
}

} // namespace zk
