#include "state/copy/CopySceneManager.h"

#include "core/Notices.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {

// The scene that he comes to, and where he goes there.
std::pair<int, MapPos> goalOf(const CopyEntry& entry) {
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(entry.worldId);
    int sceneId =
        copy && !copy->sceneList.empty() && entry.worldId == copy->copyId ? copy->sceneList.front() : entry.worldId;
    MapPos to{entry.x, entry.y};
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(sceneId);
    if (entry.monsterId && scene)
        for (const auto& group : scene->monsterpos)
            if (auto found = group.find(entry.monsterId); found != group.end() && !found->second.empty())
                to = found->second.front();
    return {sceneId, to};
}

} // namespace

bool CopySceneManager::checkToSceneAndShowReason(int copyId) {
    auto [may, reason] = CopyUtil::checkToScene(copyId);
    if (!may) tellPlayer(reason);
    return may;
}

bool CopySceneManager::isKnown(int worldId) {
    bool isThere = the<CopyManager>().getCopyCfg(worldId) || the<WorldCfgManager>().getWorldCfg(worldId);
    if (!isThere) tellKey("copy_tips_no_such_place");
    return isThere;
}

bool CopySceneManager::goOn(const CopyEntry& entry) {
    if (!isKnown(entry.worldId) || !CopyUtil::checkEnterCondition(entry.worldId)) return false;
    the<WorldManager>().enterWorld({.worldId = entry.worldId, .x = entry.x, .y = entry.y, .line = entry.line});
    return true;
}

bool CopySceneManager::checkAndEnterScene(const CopyEntry& entry) {
    if (!isKnown(entry.worldId)) return false;
    if (walkThere(entry)) return true;
    if (!checkToSceneAndShowReason(entry.worldId)) return false;
    auto onAnswer = [this, entry](AlertMode mode) {
        if (mode != AlertMode::YES) return;
        CopyEntry paid = entry;
        paid.autoBuy = 1;
        enter(paid);
    };
    if (!entry.autoBuy && !CopyUtil::checkEnterCondition(entry.worldId, 1, {this, onAnswer})) return false;
    enter(entry);
    return true;
}

bool CopySceneManager::walkThere(const CopyEntry& entry) {
    auto [sceneId, to] = goalOf(entry);
    const Hero* hero = the<WorldManager>().getHero();
    if (!hero || sceneId != the<WorldManager>().getQuarnel().getWorldId()) return false;
    if (to == MapPos{} && !entry.selectData.autoAttack && entry.selectData.selectObjId.empty()) return false;
    if (hero->isDeath()) tellKey("copy_tips_dead");
    else sendHero("find_boss", {.worldPt = to, .selectData = entry.selectData});
    return true;
}

void CopySceneManager::enter(const CopyEntry& entry) {
    if (walkThere(entry) || !checkToSceneAndShowReason(entry.worldId)) return; // he may have been asked meanwhile
    auto [sceneId, to] = goalOf(entry);
    the<EventManager>().dispatchEvent(
        EventName::MAP_ENTER_WORLD,
        EnterWorldEvent{
            .worldId = entry.worldId, .x = entry.x, .y = entry.y, .line = entry.line, .autoBuy = entry.autoBuy});
    if (entry.monsterId || entry.selectData.autoAttack || !entry.selectData.selectObjId.empty())
        the<TaskFindWayManager>().goOnIn(sceneId, to, entry.selectData);
}

} // namespace zk
