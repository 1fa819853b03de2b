/*
 * Looks up copies in the copy table and keeps the activity times from the last state notice. The
 * queries by scene build on getCopyId, which scans the scene lists of the copies. Leaving goes to
 * the main city unless an exit function is set.
 */
#include "core/CopyManager.h"
#include "core/RoleManager.h"
#include "core/Tables.h"
#include "core/WorldManager.h"
#include <algorithm>

namespace zk {

ZK_MANAGER(CopyManager)

void CopyManager::registerAll(bool isRegister) { registerCmd(&CopyManager::onGCCopyActivityStateNotify, isRegister); }

int CopyManager::getCopyId(int sceneId) const {
    for (auto& [id, copy] : require<CopyConfig>())
        if (std::find(copy.sceneList.begin(), copy.sceneList.end(), sceneId) != copy.sceneList.end()) return int(id.number);
    return 0;
}

CopyConfig* CopyManager::getCopyCfg(int copyId) const {
    // A copy's own id wins; only an id without a row of its own is taken for a scene's.
    CopyConfig* own = require<CopyConfig>().find(copyId);
    return own ? own : require<CopyConfig>().find(getCopyId(copyId));
}

int CopyManager::getCopyTypeBySceneId(int sceneId) const {
    const CopyConfig* copy = require<CopyConfig>().find(getCopyId(sceneId));
    // A scene that belongs to no copy counts as the open world.
    return copy ? copy->copyType : int(CopyDef::MainScene);
}

int CopyManager::getCopyType() const { return getCopyTypeBySceneId(the<RoleManager>().getSceneId()); }
CopyTypeConfig* CopyManager::getCopyTypeCfg(int copyType) const { return require<CopyTypeConfig>().find(copyType); }

int CopyManager::getCopyActivityTime(int id) const {
    auto found = _times.find(id);
    return found == _times.end() ? 0 : found->second;
}

void CopyManager::leave() {
    // The function stays set after the call, so later leaves use it too until setExitFunc replaces
    // it.
    if (_exit) return _exit();
    the<WorldManager>().enterWorld({.worldId = CopyDef::RoastID});
}

} // namespace zk
