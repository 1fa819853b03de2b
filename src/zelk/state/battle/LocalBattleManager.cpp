/*
 * Holds the state of the siege in one record, which the server's messages replace or change in
 * part, and derives the icon's red dot from it. The data is asked for when the game is entered and
 * again on each new day, provided the function is open. Full data and a new state of this server's
 * siege both mark the icon again.
 */
#include "state/battle/LocalBattleManager.h"

#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Day.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/WorldLevelManager.h"

namespace zk {

ZK_SPENDS(CGNewSiegeSupportReq, GCNewSiegeSupportRsp)
ZK_SPENDS(CGGetNsDailyRewardsReq, GCGetNsDailyRewardsRsp)
ZK_SPENDS(CGNewSiegeGetSerialAwardsReq, GCNewSiegeGetSerialAwardsRsp)

ZK_MANAGER(LocalBattleManager)
ZK_IN_GAME(0, [] { the<LocalBattleManager>().askForIcon(); })

void LocalBattleManager::registerAll(bool isRegister) {
    registerCmd(&LocalBattleManager::onGCGetNewSiegeDataRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCAskCrossSiegeStatueRsp, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeCityBrushNotify, isRegister);
    registerCmd(&LocalBattleManager::onGCNewSiegeGetSerialAwardsRsp, isRegister);
    // The answer hands a player's id to setBeastRider(), and entering a scene hands it an empty
    // one, so a rider doesn't carry over from the scene before.
    registerCmd(&LocalBattleManager::onGCAskNsZhuInfoRsp, isRegister);
    registerCmd(&LocalBattleManager::onEnterScene, isRegister);
    addEvent(EventName::NEW_DAY, &LocalBattleManager::askForIcon, isRegister); // its cities pay again
}

GCGetNewSiegeDataRsp& LocalBattleManager::getDataCenter() {
    completeCities(_data.cityList, false);
    // Callers may read the first two winners without checking the size. It is repeated at each
    // call because a new answer replaces the whole record.
    if (_data.winPlayers.size() < 2) _data.winPlayers.resize(2);
    return _data;
}

bool LocalBattleManager::isOwnGuild(const GangId& id) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Both "" and "0" stand for no guild. Without these checks a player without a guild would own
    // every city that nobody holds.
    return !id.empty() && id != "0" && human && human->getGangId() == id;
}
bool LocalBattleManager::hasToDo() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Comparing his guild with itself looks idle, but it is false for a player who has none.
    bool mayInspire =
        human && isOwnGuild(human->getGangId()) && human->getLevel() >= ENUM::SERVER_BATTLE_DEFINE::INSPIRE_LEVEL;
    return (mayInspire && canInspire(_data)) ||
           hasCityReward(_data, [](const SiegeCity& city) { return isOwnGuild(city.gangId); });
}
void LocalBattleManager::markIcon() const { the<RedPointManager>().markIcon(ENUM::ICON_ID::LOCALBATTLE, hasToDo()); }
void LocalBattleManager::askForIcon() {
    constexpr int Function = 531;
    if (the<FuncManager>().getFuncState(Function)) request(CGGetNewSiegeDataReq{});
}

const LocalSiegeConfig& LocalBattleManager::getBaseCfg() const { return requireRecord<LocalSiegeConfig>(); }
std::vector<SiegeStreakConfig*> LocalBattleManager::getSerialCfg() const { return rowsOf<SiegeStreakConfig>(); }

const std::vector<std::vector<Reward>>& LocalBattleManager::getSerialAwards() const {
    // Static because a reference to it is returned when the world is below the first step.
    static const std::vector<std::vector<Reward>> none;
    const auto* awards = &none;
    // Goes on to the end, so the last step reached wins, which relies on their rising order. With
    // steps at 1, 50 and 100, world level 70 gives the awards of 50.
    for (const SiegeStreakConfig* step : getSerialCfg())
        if (step->worldLevel <= the<WorldLevelManager>().getWorldLevel()) awards = &step->serialWinAwards;
    return *awards;
}

} // namespace zk
