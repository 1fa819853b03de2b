/*
 * Keeps the player's standing in the duels and, apart from it, a map from player to team and place
 * for the game now fought. The game's answer builds that map anew, and getIsEnemy() reads it to
 * tell friend from foe. Deaths are not stored but passed on as events.
 */
#include "state/battle/PvpAcrossManager.h"

#include "core/EventManager.h"
#include "events/Battle.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(PvpAcrossManager)

void PvpAcrossManager::registerAll(bool isRegister) {
    registerCmd(&PvpAcrossManager::onGCGet2v4InfoRsp, isRegister);
    registerCmd(&PvpAcrossManager::onGCUpdate2v4RankNotify, isRegister);
    registerCmd(&PvpAcrossManager::onGC2v4ResultNotify, isRegister);
    registerCmd(&PvpAcrossManager::onGCGet2v4GameInfoRsp, isRegister);
    registerCmd(&PvpAcrossManager::onGCUpdate2v4GameInfoNotify, isRegister);
}

void PvpAcrossManager::clear() {
    _info = {};
    _places.clear();
}

std::string PvpAcrossManager::getSelverRoleName(const DuelFighter& player) {
    // Server "S1" and role "Ann" give "S1.Ann"; without a server there is no leading dot.
    return player.serverName.empty() ? player.roleName : player.serverName + "." + player.roleName;
}

bool PvpAcrossManager::getIsEnemy(const PlayerId& playerId) const {
    auto other = _places.find(playerId), own = _places.find(the<RoleManager>().getPlayerId());
    // Both must be listed. Before the teams are known, or for an onlooker, nobody is an enemy.
    return other != _places.end() && own != _places.end() && other->second.type != own->second.type;
}

void PvpAcrossManager::onGC2v4ResultNotify(const GC2v4ResultNotify& result) {
    // Copies four fields instead of replacing the record, so that the player told by the rank
    // message stays.
    _info.rank = result.rank;
    _info.score = result.score;
    _info.count = result.count;
    _info.time = result.time;
}

void PvpAcrossManager::onGCUpdate2v4GameInfoNotify(const GCUpdate2v4GameInfoNotify& notify) {
    if (!notify.die.empty())
        the<EventManager>().dispatchEvent(EventName::UPDATE_DIE_DEAD, FighterDeadEvent{notify.die, true});
}

void PvpAcrossManager::onGCGet2v4GameInfoRsp(const GCGet2v4GameInfoRsp& game) {
    // Fighters of the previous duel would otherwise still count as friends or enemies.
    _places.clear();
    // The third of team4 gets type 4 and index 3.
    for (auto [type, team] : {std::pair(2, &game.team2), std::pair(4, &game.team4)})
        for (std::size_t i = 0; i < team->size(); ++i) _places[(*team)[i].playerId] = {type, int(i) + 1};
}

} // namespace zk
