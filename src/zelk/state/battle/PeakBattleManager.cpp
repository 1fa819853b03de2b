#include "state/battle/PeakBattleManager.h"

#include "core/Tables.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

namespace zk {

ZK_MANAGER(PeakBattleManager)

void PeakBattleManager::registerAll(bool isRegister) {
    registerCmd(&PeakBattleManager::onGCCross3v3PlayerResDataRsp, isRegister);
}

const PeakBattleConfig& PeakBattleManager::getBattleCfg() const { return rowOrNone<PeakBattleConfig>(); }

std::int64_t PeakBattleManager::getNextEnterTime() const {
    return _nextEnterTime > the<SchedulerCaller>().getServerTime() ? _nextEnterTime : 0;
}

void PeakBattleManager::updateNextEnterTime() {
    constexpr int Wait = 30; // seconds
    _data.selfResCount = 0;
    _nextEnterTime = the<SchedulerCaller>().getServerTime() + Wait;
}

void PeakBattleManager::onGCCross3v3PlayerResDataRsp(const GCCross3v3PlayerResDataRsp& resources) {
    auto own = resources.moneyMap.find(the<RoleManager>().getPlayerId());
    if (own != resources.moneyMap.end()) _data.selfResCount = own->second;
}

} // namespace zk
