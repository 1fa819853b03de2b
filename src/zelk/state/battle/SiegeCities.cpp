/*
 * Fills in the cities of a siege from the config table, and keeps the hero's shenQi flag in step
 * with who rides the beast.
 */
#include "state/battle/SiegeCities.h"

#include "core/EventManager.h"
#include "core/Tables.h"
#include "events/Battle.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "tables/Siege.h"

#include <utility>

namespace zk {

void completeCities(std::vector<SiegeCity>& cities, bool isCross) {
    constexpr std::size_t Cities = 4;
    if (cities.size() < Cities) cities.resize(Cities);
    for (std::size_t i = 0; i < Cities; ++i) {
        const auto* row = require<SiegeCityConfig>().find(int(i) + 1);
        // City i reads row i + 1, so the first takes row 1. One that has a copyId already keeps
        // what it has.
        if (!row || cities[i].copyId) continue;
        cities[i].name = row->name;
        cities[i].rewardItems = row->rewardItems;
        cities[i].copyId = isCross ? row->crossCopyId : row->copyId;
        cities[i].totemPos = row->totemPos;
        cities[i].gateWayId = isCross ? row->crossGateWayId : row->gateWayId;
    }
}

void setBeastRider(const PlayerId& rider) {
    Hero* hero = the<WorldManager>().getHero();
    bool rides = !rider.empty() && rider == the<RoleManager>().getPlayerId();
    // exchange stores the new state and gives back the old one, so the event goes out on a change
    // and a repeated message stays silent.
    if (hero && std::exchange(hero->shenQi, rides) != rides)
        the<EventManager>().dispatchEvent(EventName::HUMAN_CHANGE_TO_SHENQI_STATE, rides);
}

} // namespace zk
