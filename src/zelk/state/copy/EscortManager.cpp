/*
 * Follows the player's escort from the server's start message to its result, and tells the panels
 * through events. An escort counts as running while `_info` holds a value; the start message fills
 * it, and the result or clear empties it. The deadline is kept apart as a server time, from which
 * getEscortInfo works out the time left at each call.
 */
#include "state/copy/EscortManager.h"

#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "loaddata/Escort.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "tables/Escort.h"

namespace zk {

ZK_MANAGER(EscortManager)
ZK_SPENDS(CGModifyQualityReq, GCModifyQualityRsp)
ZK_SPENDS(CGGetEscortTaskReq, GCGetEscortTaskRsp)

void EscortManager::registerAll(bool isRegister) {
    registerCmd(&EscortManager::onGCGetEscortTaskRsp, isRegister);
    registerCmd(&EscortManager::onGCCommitEscortTaskRsp, isRegister);
    registerCmd(&EscortManager::onGCRobEscortNotify, isRegister);
}

// Passing the deadline gives 0 and does not end the escort: with `_endTime` 1000, a call at 940
// gives 60 and one at 1010 gives 0.
std::optional<EscortInfo> EscortManager::getEscortInfo() const {
    std::optional<EscortInfo> info = _info;
    if (info)
        info->escortTime = clampTo<int>(std::max<std::int64_t>(0, _endTime - the<SchedulerCaller>().getServerTime()));
    return info;
}

void EscortManager::onGCGetEscortTaskRsp(const GCGetEscortTaskRsp& escort) {
    _endTime = addClamped<std::int64_t>(the<SchedulerCaller>().getServerTime(), escort.leftTime);
    _info = EscortInfo{.isDouble = escort.doublePrize == 1};
    if (const auto* rank = require<EscortInfoConfig>().find(escort.escortQuality))
        _info->quality = rank->quality, _info->qualityColor = rank->qualityColor;
    const EscortPrizeConfig* prizes = the<CopyManager>().getEscortprizeconfig(
        escort.prizeKey ? escort.prizeKey : the<CopyManager>().getEscortPrizeKey());
    // Quality counts from 1 and the list from 0, so quality 3 takes prize[2]; outside that range
    // the rewards stay unset.
    if (prizes && escort.escortQuality >= 1 && escort.escortQuality <= int(prizes->prize.size()))
        _info->rewards = prizes->prize[std::size_t(escort.escortQuality - 1)];
    the<EventManager>().dispatchEvent(EventName::WORLD_BOSS_SHOW_ESCORT_INFO_PAGE, *getEscortInfo());
}

void EscortManager::onGCCommitEscortTaskRsp(const GCCommitEscortTaskRsp& result) {
    // Emptied before the event, so that a listener asking getEscortInfo finds no escort.
    _info.reset();
    the<EventManager>().dispatchEvent(EventName::WORLD_BOSS_HIDE_ESCORT_INFO_PAGE);
    openScreen(EscortResultData{result});
}

void EscortManager::onGCRobEscortNotify(const GCRobEscortNotify& robbed) {
    tellKey("escort_robbed_other", robbed.playerName, robbed.escortExp, robbed.escortTael);
}

// Were EscortVipPercent 4, level 5 would give 0.2; levels above 100 count as 100.
double EscortManager::getVipAddonRatio() const {
    return double(std::clamp<std::int64_t>(the<RoleManager>().getProp(RoleProp::vipLevel), 0, 100)) * EscortVipPercent /
           100;
}

void EscortManager::enterEscortScene() {
    the<CopySceneManager>().checkAndEnterScene({.worldId = CopyDef::COPY_ID_ESCORT});
}

void EscortManager::toTakeAgain() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human || human->getEscortTimes() <= 0 || the<RoleManager>().getCopyType() != CopyDef::Escort) return;
    walkHere({.toObjId = getTakeNpcId(), .selectData = {.selectObjId = getTakeNpcId()}});
}

} // namespace zk
