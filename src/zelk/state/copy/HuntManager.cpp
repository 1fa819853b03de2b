/*
 * Picks the hunting copy for the player, sends him there and keeps count of what he earns. The
 * choice goes through suitingCopy, by the day's time left and his level, and ends in
 * onChangeScene, which starts the hunt on the spot or enters the copy first. The day's figures
 * come from the server and are raised by the addGet methods, while `_totalExp` runs apart from
 * them until the activity ends.
 */
#include "state/copy/HuntManager.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldCfgManager.h"
#include "tables/Monster.h"

namespace zk {

ZK_MANAGER(HuntManager)

namespace {

constexpr int ActivityLevel = 90;

// The hardest one that he may enter.
const CopyConfig* hardestOf(int copyType) {
    const CopyConfig* best = nullptr;
    // Among rows of equal level the first one stays, as a later one must be strictly higher. The
    // result is null when his level suffices for none.
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.copyType == copyType && copy.level <= the<RoleManager>().getAllLevel() &&
            (!best || copy.level > best->level))
            best = &copy;
    return best;
}

const CopyConfig* easiestOf(int copyType) {
    const CopyConfig* best = nullptr;
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.copyType == copyType && (!best || copy.level < best->level)) best = &copy;
    return best;
}

} // namespace

// Copies of HuntCopyType count while some of the day's time is left; if his level suits none of
// them, the choice falls back to Hangup.
const CopyConfig* HuntManager::suitingCopy() const {
    const CopyConfig* timed = _day.toDayLeftTime > 0 ? hardestOf(HuntCopyType) : nullptr;
    return timed ? timed : hardestOf(CopyDef::Hangup);
}

void HuntManager::registerAll(bool isRegister) {
    registerCmd(&HuntManager::onGCGuaJiDataRsp, isRegister);
    registerCmd(&HuntManager::onGCBuyDoubleGuaJiRsp, isRegister);
    registerCmd(&HuntManager::onActivity, isRegister);
}

// The next one begins from nothing.
void HuntManager::onActivity(const GCCopyActivityStateNotify& notify) {
    auto hunt = notify.copyList.find(CopyDef::Hangup);
    // A copy missing from the notice leaves the total alone; a state of 0 or less clears it.
    if (hunt != notify.copyList.end() && hunt->second <= 0) _totalExp = 0;
}

std::optional<HuntManager::Place> HuntManager::getHuntCopyCfgData() const {
    const CopyConfig* copy = hardestOf(CopyDef::Hangup);
    if (!copy || copy->sceneList.empty()) return {};
    Place place{.mapID = copy->copyId};
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(copy->sceneList.front());
    if (scene)
        for (const auto& group : scene->monsterpos)
            for (const auto& [monsterId, grounds] : group) {
                const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(monsterId);
                if (!monster || grounds.empty()) continue;
                // Both lists grow together, so that an index means the same monster in each. Of 5
                // grounds the one at index 2 is taken, and of 4 as well.
                place.coordinate.push_back(grounds[grounds.size() / 2]);
                place.name.push_back(monster->name);
            }
    if (place.name.empty()) return {};
    return place;
}

void HuntManager::onChangeScene(const Place& place) {
    if (the<RoleManager>().getCopyId() == place.mapID) return the<HangupManager>().setHangup(true);
    the<CopySceneManager>().checkAndEnterScene({.worldId = place.mapID, .selectData = {.autoAttack = true}});
}

std::string HuntManager::getRewardDes() const {
    return L("HangUpCopy_exp_add") + "#7df130" + std::to_string(_day.exp) + "\n#fffbe5" + L("propWord106") +
           "：#7df130" + std::to_string(_day.bindTael);
}

int HuntManager::getHangupAddExpState() const {
    bool takesPart = the<RoleManager>().getLevel() >= ActivityLevel;
    return takesPart && the<CopyManager>().getCopyActivityTime(CopyDef::Hangup) > 0 ? CopyDef::ActStateDoing : 0;
}

void HuntManager::enterHuntCopyAuto() {
    const CopyConfig* copy = suitingCopy();
    if (!copy) copy = easiestOf(CopyDef::Hangup); // from which level on he is told
    if (copy) onChangeScene({.mapID = copy->copyId});
}

std::string HuntManager::getHuntSceneName() const {
    const CopyConfig* copy = suitingCopy();
    return copy ? copy->name : "";
}

} // namespace zk
