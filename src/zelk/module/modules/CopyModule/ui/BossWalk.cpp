/*
 * Sends the hero to a boss, a player or an object, and remembers only the boss, so that its fall
 * can be told while he walks.
 */
#include "module/modules/CopyModule/ui/BossWalk.h"

#include "module/manager/TipsWordManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {

void BossWalk::toBoss(std::uint32_t bossId, MapPos at, std::string name) {
    sendHero("find_boss", {.worldPt = at, .selectData = {.autoAttack = true}});
    _bossId = bossId, _name = std::move(name);
}

void BossWalk::toPlayer(MapPos at) {
    _bossId = 0;
    sendHero("find_player", {.worldPt = at, .selectData = {.autoAttack = true}});
}

void BossWalk::toObj(const ObjId& obj, std::string_view reason) {
    // The boss is forgotten even when the id is empty and nobody is sent.
    _bossId = 0;
    if (!obj.empty()) sendHero(reason, {.toObjId = obj});
}

void BossWalk::onFallen(std::uint32_t bossId) {
    // Without the test for 0, a report of no boss would match an empty _bossId.
    if (!bossId || bossId != _bossId) return;
    _bossId = 0;
    if (the<TaskFindWayManager>().isOnWay()) the<TipsWordManager>().showKey("boss_yibeijisha", _name);
}

} // namespace zk
