/*
 * Remembers which player drew which identity in a team copy, from a full list or single notices,
 * and the score gained there.
 */
#include "state/copy/WerewolfKillManager.h"

#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(WerewolfKillManager)

void WerewolfKillManager::registerAll(bool isRegister) {
    registerCmd(&WerewolfKillManager::onGCGetTeamCopyHeroInfoRsp, isRegister);
    registerCmd(&WerewolfKillManager::onGCTeamCopyChoiceHeroNotify, isRegister);
}

void WerewolfKillManager::clear() {
    _drawn.clear();
    _score = 0;
}

int WerewolfKillManager::getMyselfHeroType() const {
    // The map is keyed by identity, so the player is sought among its values.
    for (const auto& [heroType, playerId] : _drawn)
        if (playerId == the<RoleManager>().getPlayerId()) return heroType;
    return 0;
}

} // namespace zk
