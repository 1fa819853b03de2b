/*
 * Picks one icon after a rise in level and has the main screen open it while the hero stands
 * still. A level event stores the old level in _from, and the next function event uses it to
 * choose _icon. A timer then tries show every second until mayShow agrees. From there ShownTimer
 * is both the name of the lock and the sign that the show is running, until onShown ends it.
 */
#include "module/manager/NewFunctionManager.h"

#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "events/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"

#include <utility>

namespace zk {

ZK_MANAGER(NewFunctionManager)

namespace {

constexpr std::string_view Timer = "NewFunctionManager.show", ShownTimer = "NewFunctionManager.shown";
constexpr double LongestShow = 4;
constexpr int WithEffect = 1; // way to open of an icon

// The first icon of the main screen that such a function brings.
int iconOf(int funcId) {
    for (auto& [id, icon] : require<MainIconConfig>())
        if (icon.funcId == funcId && icon.openType == WithEffect && icon.rowIndex && !icon.parentId)
            return int(id.number);
    return 0;
}

} // namespace

void NewFunctionManager::registerAll(bool isRegister) {
    addEvent(EventName::ROLE_LEVEL_CHANGE_EVENT, &NewFunctionManager::onLevel, isRegister);
    addEvent(EventName::UPDATE_FUNC_EVENT, &NewFunctionManager::onFunctions, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_DONE, &NewFunctionManager::onShown, isRegister);
}

void NewFunctionManager::clear() {
    _from = _icon = 0;
    the<SchedulerCaller>().removeCaller(Timer);
    // Ends a running show as well, else the lock would stay.
    onShown();
}

void NewFunctionManager::dispose() {
    clear();
    BaseManager::dispose();
}

void NewFunctionManager::onLevel(const RoleValueEvent& change) {
    // The first old level is kept: going from 10 to 11 and then 12 before the functions are
    // updated leaves 10 here.
    if (!_from) _from = int(change.oldValue);
}

void NewFunctionManager::onFunctions() {
    if (_icon || !_from) return;
    int level = the<RoleManager>().getLevel();
    for (const auto& [funcId, isNew] : the<FuncManager>().getNewState()) {
        const FuncConfig* cfg = the<FuncManager>().getFuncCfg(funcId);
        // With _from 10 and level 12, limits of 11 and 12 count as new, while 10 does not.
        if (cfg && cfg->limit > _from && cfg->limit <= level) _icon = iconOf(funcId);
        // Without a fitting icon _from stays, so a later update still compares with the same old
        // level.
        if (!_icon) continue;
        _from = 0;
        return the<SchedulerCaller>().addCaller(Timer, {this, &NewFunctionManager::show}, 0, 1);
    }
}

bool NewFunctionManager::isShowing() const { return the<SchedulerCaller>().hasCaller(ShownTimer) || mayShow(); }

bool NewFunctionManager::mayShow() const {
    return _icon && the<GuideManager>().getGuideMap().empty() && the<ModuleManager>().isOpen("Main") && isPlayerFree();
}

// iconOf gives 0 for a function without such an icon, which would equal an empty _icon but for the
// first test.
bool NewFunctionManager::isToShow(int funcId) const { return _icon && _icon == iconOf(funcId); }

// The hero waits meanwhile.
void NewFunctionManager::show() {
    if (!mayShow()) return;
    the<SchedulerCaller>().removeCaller(Timer);
    the<LockManager>().lock(ShownTimer);
    if (Hero* hero = the<WorldManager>().getHero()) hero->stop();
    // Set before the event goes out, so that an answer to it finds the timer to remove. If no
    // answer comes, the lock is released after 4 seconds.
    the<SchedulerCaller>().addCaller(ShownTimer, {this, &NewFunctionManager::onShown}, 1, LongestShow);
    the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_START, std::exchange(_icon, 0));
}

void NewFunctionManager::onShown() {
    the<SchedulerCaller>().removeCaller(ShownTimer);
    the<LockManager>().unlock(ShownTimer);
}

} // namespace zk
