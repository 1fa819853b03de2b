/*
 * Compares the player's level with the openLevel in a module's row and, on request, tells him what
 * he lacks. checkOpen looks the row up by key and leaves the decision to checkOpenByCfg, which may
 * show a tip and then an alert. Both alerts are built by askToGo, where YES opens another screen.
 * Nothing is stored here: the level is read anew for each check.
 */
#include "module/manager/ModuleOpenCheckManager.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr int LevelsOfATransfer = 10000;
constexpr std::string_view LevelColor = "#0b8109";

// The answer may come long after this call has returned, so moduleName must view text that lives
// on, as the literals of both callers do.
void askToGo(std::string content, std::string_view moduleName) {
    the<AlertManager>().showAlert({
        .alertType = AlertType::COMMON_LEVEL_NOT_ENOUGH,
        .content = std::move(content),
        .finishHandler = {&the<ModuleManager>(),
                          [moduleName](AlertMode answer) {
                              if (answer == AlertMode::YES) the<ModuleManager>().open(moduleName);
                          }},
        .yesLabel = L("commonLevelCheckGo"),
    });
}

} // namespace

bool ModuleOpenCheckManager::checkOpen(std::string_view moduleName, bool needTips) {
    const ModuleCfg* cfg = the<ModuleManager>().getModuleCfg(moduleName);
    return cfg && checkOpenByCfg(*cfg, needTips);
}

bool ModuleOpenCheckManager::checkOpenByCfg(const ModuleCfg& moduleCfg, bool needTips) {
    auto& role = the<RoleManager>();
    if (role.getLevel() == 0) return true; // nobody is in the game yet
    // Level 50 after 2 transfers counts as 20050, which meets an openLevel of 20000.
    int level = addClamped(role.getLevel(), mulClamped(role.getTransLevel(), LevelsOfATransfer));
    if (level >= moduleCfg.openLevel) return true;
    if (!needTips || moduleCfg.moduleShowName.empty()) return false;

    std::string needed = std::string(LevelColor) + GameUtil::getLevelStrByOne(moduleCfg.openLevel);
    the<TipsWordManager>().showWord(moduleCfg.moduleShowName + needed + L("commonLevelCheckOpen"));
    const ModuleCfg* needDay = the<ModuleManager>().getModuleCfg("NeedDay");
    // The alert follows the tip when his level also reaches the openLevel of NeedDay. Without that
    // row the tip is all he gets.
    if (needDay && needDay->openLevel <= level) showLevelAlert(moduleCfg.moduleShowName, needed);
    return false;
}

void ModuleOpenCheckManager::showLevelAlert(std::string_view moduleShowName, std::string_view levelTips) {
    askToGo(L("commonLevelCheckAlert", moduleShowName, levelTips), "DailyActivity");
}

void ModuleOpenCheckManager::showMarrylAlert(std::string_view moduleShowName) {
    askToGo(L("commonMarryCheckAlert", moduleShowName), "Love");
}

} // namespace zk
