/*
 * Tells whether double hunting time runs, and picks a hunting copy for the player and sends him
 * there.
 */
#include "core/HuntManager.h"

#include "core/CopyManager.h"
#include "core/CopySceneManager.h"
#include "core/RoleManager.h"
#include "core/Tables.h"

namespace zk {

ZK_MANAGER(HuntManager)

void HuntManager::registerAll(bool isRegister) {
    registerCmd(&HuntManager::onGCGuaJiDataRsp, isRegister);
    registerCmd(&HuntManager::onGCBuyDoubleGuaJiRsp, isRegister);
}

int HuntManager::getHangupAddExpState() const {
    // Both must hold: the player uses double time today, and the hunting activity is open. A
    // negative time means that it has yet to open and doesn't count.
    return _day.useDouble && the<CopyManager>().getCopyActivityTime(CopyDef::Hangup) > 0 ? CopyDef::ActStateDoing : 0;
}

// The hardest one that he may enter.
void HuntManager::enterHuntCopyAuto() {
    // With copies of levels 10, 30 and 50, a player at 40 gets the one of 30. Of equal levels the
    // first in the table stays, and if none fits nothing happens.
    const CopyConfig* best = nullptr;
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.copyType == CopyDef::Hangup && copy.level <= the<RoleManager>().getAllLevel() &&
            (!best || copy.level > best->level))
            best = &copy;
    if (best) the<CopySceneManager>().checkAndEnterScene({.worldId = best->copyId, .selectData = {.autoAttack = true}});
}

} // namespace zk
