/*
 * Keeps which functions are open and which have a red state, both by function id.
 * onUpdateFuncRsp() takes a message into the states and then dispatches events, and for that time
 * getNewState() lists what has just opened. whyClosed() words the reason for a closed function,
 * which checkLevelAndShowError() shows. Red states run apart from this: setFunRedState() calls the
 * registered callbacks on a change.
 */
#include "state/player/FuncManager.h"

#include "core/Language.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Main.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(FuncManager)

void FuncManager::registerAll(bool isRegister) { registerCmd(&FuncManager::onUpdateFuncRsp, isRegister); }

// Callbacks stay registered across a clear and aren't told of the red states dropped here.
void FuncManager::clear() {
    _states.clear();
    _newStates.clear();
    _red.clear();
}

bool FuncManager::getFuncState(int funcId) const {
    if (funcId == 0) return true;
    auto found = _states.find(funcId);
    return found != _states.end() && found->second;
}

std::string FuncManager::whyClosed(int funcId, std::string_view name) const {
    const FuncConfig* cfg = getFuncCfg(funcId);
    if (getFuncState(funcId)) return {};
    if (!cfg) return "该功能尚未开放，敬请期待";
    return (name.empty() ? cfg->name : std::string(name)) + "#0b8109" + std::to_string(cfg->limit) + "级" +
           L("commonLevelCheckOpen");
}

bool FuncManager::checkLevelAndShowError(int funcId, std::string_view name) const {
    if (getFuncState(funcId)) return true;
    if (std::string reason = whyClosed(funcId, name); !reason.empty()) tellPlayer(reason);
    return false;
}

void FuncManager::onUpdateFuncRsp(const GCUpdataFuncRsp& changes) {
    _newStates.clear();
    for (const FuncState& change : changes.funcState) {
        bool open = change.state > 0;
        // Must come before the state is written below, or getFuncState() would already say open
        // and nothing would count as new.
        if (open && !getFuncState(change.id)) _newStates[change.id] = true;
        _states[change.id] = open;
    }
    // Dispatched after the loop, so that listeners find the whole message applied.
    auto& events = the<EventManager>();
    for (const char* bar : {"mainicon", "topicon"})
        events.dispatchEvent(EventName::MAIN_ICON_FUNCTION_UPDATE_EVENT, std::string(bar));
    events.dispatchEvent(EventName::UPDATE_FUNC_EVENT, true);
    the<RedPointManager>().notifyRedInfo(); // what has waited while its function was closed
    _newStates.clear();
}

bool FuncManager::getFunRedState(int funcId) const {
    auto found = _red.find(funcId);
    return found != _red.end() && found->second;
}

void FuncManager::setFunRedState(int funcId, bool state) {
    if (getFunRedState(funcId) == state) return;
    _red[funcId] = state;
    // Goes over a copy, so a callback may add or remove callbacks meanwhile; one removed during
    // the round is still called in it.
    for (const auto& [key, callback] : std::map(_redCallbacks)) callback(funcId, state);
}

// A second callback under the same key replaces the first.
void FuncManager::addFuncRedCallback(std::string_view key, Callback<void(int, bool)> callback) {
    _redCallbacks.insert_or_assign(std::string(key), std::move(callback));
}

void FuncManager::delFuncRedCallback(std::string_view key) {
    if (auto found = _redCallbacks.find(key); found != _redCallbacks.end()) _redCallbacks.erase(found);
}

FuncConfig* FuncManager::getFuncCfg(int funcId) const { return require<FuncConfig>().find(funcId); }

std::string FuncManager::getFuncDesc(int funcId, int career) const {
    const FuncConfig* cfg = getFuncCfg(funcId);
    if (!cfg || cfg->desc.empty()) return {};
    // A career outside the list takes the nearest text: with two texts, career 0 reads index 0 and
    // career 5 index 1. The list must not be empty here, as clamp needs its upper bound to be at
    // least 1.
    return cfg->desc[std::size_t(std::clamp(career, 1, int(cfg->desc.size()))) - 1];
}

MainIconConfig* FuncManager::getIconCfg(int iconId) const { return require<MainIconConfig>().find(iconId); }

} // namespace zk
