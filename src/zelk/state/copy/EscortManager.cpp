#include "state/copy/EscortManager.h"

#include "state/copy/CopyManager.h"

namespace zk {

ZK_MANAGER(EscortManager)

void EscortManager::registerAll(bool isRegister) {
    registerCmd(&EscortManager::onGCGetEscortTaskRsp, isRegister);
    registerCmd(&EscortManager::onGCCommitEscortTaskRsp, isRegister);
}

void EscortManager::onGCGetEscortTaskRsp(const GCGetEscortTaskRsp& escort) {
    _info = Info{
        the<SchedulerCaller>().getServerTime() + escort.leftTime, escort.escortQuality, escort.doublePrize == 1, {}};
    const EscortPrizeConfig* prizes = the<CopyManager>().getEscortprizeconfig(
        escort.prizeKey ? escort.prizeKey : the<CopyManager>().getEscortPrizeKey());
    if (prizes && escort.escortQuality >= 1 && escort.escortQuality <= int(prizes->prize.size()))
        _info->rewards = prizes->prize[std::size_t(escort.escortQuality - 1)];
}

} // namespace zk
