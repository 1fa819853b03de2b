#include "state/copy/HuntManager.h"

#include "core/Tables.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(HuntManager)

namespace {

// The hardest one that he may enter.
const CopyConfig* suitingCopy() {
    const CopyConfig* best = nullptr;
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.copyType == CopyDef::Hangup && copy.level <= the<RoleManager>().getAllLevel() &&
            (!best || copy.level > best->level))
            best = &copy;
    return best;
}

} // namespace

void HuntManager::registerAll(bool isRegister) {
    registerCmd(&HuntManager::onGCGuaJiDataRsp, isRegister);
    registerCmd(&HuntManager::onGCBuyDoubleGuaJiRsp, isRegister);
}

int HuntManager::getHangupAddExpState() const {
    return _day.useDouble && the<CopyManager>().getCopyActivityTime(CopyDef::Hangup) > 0 ? CopyDef::ActStateDoing : 0;
}

void HuntManager::enterHuntCopyAuto() {
    if (const CopyConfig* copy = suitingCopy())
        the<CopySceneManager>().checkAndEnterScene({.worldId = copy->copyId, .selectData = {.autoAttack = true}});
}

std::string HuntManager::getHuntSceneName() const {
    const CopyConfig* copy = suitingCopy();
    return copy ? copy->name : "";
}

} // namespace zk
