/*
 * Looks after the siege between servers: whether the player may sign up, whether something waits
 * to be claimed or done, and the record its screens read. Unlike the siege within the server, its
 * data is not asked for on entering the game; there it just offers the sign-up screen. A new day
 * asks for the data again, if a season is already known.
 */
#include "state/battle/ServerBattleManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Day.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_SPENDS(CGCrossSiegeApplyReq, GCCrossSiegeApplyRsp)
ZK_SPENDS(CGInspireReq, GCInspireRsp)
ZK_SPENDS(CGGetCSDailyAwardReq, GCGetCSDailyAwardRsp)
ZK_SPENDS(CGGetCsGradAwardsReq, GCGetCsGradAwardsRsp)
ZK_SPENDS(CGAuctionReq, GCGetAuctionDataRsp)

ZK_MANAGER(ServerBattleManager)
ZK_IN_GAME(7, [] { the<ServerBattleManager>().showLoginTips(); })

void ServerBattleManager::registerAll(bool isRegister) {
    registerCmd(&ServerBattleManager::onGCGetCrossSiegeDataRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCAskCrossSiegeStatueRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCGetCsGradAwardsRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeApplyRsp, isRegister);
    registerCmd(&ServerBattleManager::onGCCrossSiegeCityBrushNotify, isRegister);
    registerCmd(&ServerBattleManager::onGCAskZhuInfoRsp, isRegister);
    addEvent(EventName::NEW_DAY, &ServerBattleManager::askForIcon, isRegister); // its cities pay again
}

static constexpr int Function = 532;

void ServerBattleManager::askForIcon() {
    bool isKnown = _data.season > 0; // otherwise there are no prizes of yesterday on the icon
    if (isKnown && the<FuncManager>().getFuncState(Function)) request(CGGetCrossSiegeDataReq{});
}
bool ServerBattleManager::maySignUp() const {
    // Needs all three: the sign-up phase, no application made yet, and the function open to the
    // player.
    return _data.state == SiegeState::SignUp && !_data.isApply && the<FuncManager>().getFuncState(Function);
}
void ServerBattleManager::showLoginTips() {
    // The daily check comes last, so it isn't made at a login where he can't sign up anyway.
    if (maySignUp() && isFirstTimeToday("ServerBattleHonour")) openScreen("ServerBattleHonour");
}

GCGetCrossSiegeDataRsp& ServerBattleManager::getDataCenter() {
    // Done at each call, since the record may have been replaced in between. Both steps let the
    // screens rely on a full list of cities and on two entries for winners.
    completeCities(_data.cityList, true);
    if (_data.winPlayers.size() < 2) _data.winPlayers.resize(2);
    return _data;
}

bool ServerBattleManager::isOwnServer(int id) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // An id of 0 stands for no server, so a city that nobody holds is never taken for the player's
    // own. Before his data has come, nothing is.
    return id > 0 && human && human->getCurServerId() == id;
}
bool ServerBattleManager::hasGradeReward() const {
    return std::ranges::any_of(_data.segRewardState, [this](const auto& grade) {
        // Grade 1 is left out, as are grades above his own and those already claimed. At
        // groupIndex 3, with 2 claimed and 3 not, the answer is true; with both claimed it is
        // false, even if 4 is still open.
        return grade.first >= 2 && grade.first <= _data.groupIndex && !grade.second;
    });
}
bool ServerBattleManager::hasToDo() const {
    // One of three reasons is enough: a grade's prize, a chance to inspire, or the reward of a
    // city held by his server. Neither guild nor level is asked for here, as it is in the siege
    // within the server.
    return hasGradeReward() || canInspire(_data) ||
           hasCityReward(_data, [](const SiegeCity& city) { return isOwnServer(city.serverId); });
}
void ServerBattleManager::markIcon() const { the<RedPointManager>().markIcon(ENUM::ICON_ID::SERVERBATTLE, hasToDo()); }

const CrossSiegeConfig& ServerBattleManager::getBaseCfg() const { return requireRecord<CrossSiegeConfig>(); }
std::vector<CrossSiegeGradeConfig*> ServerBattleManager::getGradingCfg() const {
    return rowsOf<CrossSiegeGradeConfig>();
}

} // namespace zk
