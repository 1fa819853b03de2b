#include "state/copy/EscortManager.h"

#include "base/Numbers.h"
#include "state/copy/CopyManager.h"
#include "tables/Escort.h"

namespace zk {

ZK_MANAGER(EscortManager)

void EscortManager::registerAll(bool isRegister) {
    registerCmd(&EscortManager::onGCGetEscortTaskRsp, isRegister);
    registerCmd(&EscortManager::onGCCommitEscortTaskRsp, isRegister);
}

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
    if (prizes && escort.escortQuality >= 1 && escort.escortQuality <= int(prizes->prize.size()))
        _info->rewards = prizes->prize[std::size_t(escort.escortQuality - 1)];
    the<EventManager>().dispatchEvent(EventName::WORLD_BOSS_SHOW_ESCORT_INFO_PAGE, *getEscortInfo());
}

void EscortManager::onGCCommitEscortTaskRsp(const GCCommitEscortTaskRsp&) {
    _info.reset();
    the<EventManager>().dispatchEvent(EventName::WORLD_BOSS_HIDE_ESCORT_INFO_PAGE);
}

} // namespace zk
