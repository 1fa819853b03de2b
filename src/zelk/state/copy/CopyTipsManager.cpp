#include "state/copy/CopyTipsManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/Once.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CopyTipsManager)
ZK_IN_GAME(15, [] { the<CopyTipsManager>().initConfigMap(); })

static constexpr std::string_view Timer = "CopyTipsManager_checkRedCopy";
static constexpr double AfterEntry = 2; // seconds

void CopyTipsManager::registerAll(bool isRegister) {
    addEvent(EventName::ENTRANCE_ENTER_END, &CopyTipsManager::onEntered, isRegister);
    if (!isRegister) the<SchedulerCaller>().removeCaller(Timer);
}

void CopyTipsManager::clear() {
    the<SchedulerCaller>().removeCaller(Timer);
    _known.clear(), _seen.clear();
    _isReady = false;
}

void CopyTipsManager::onEntered() {
    if (_isReady) the<SchedulerCaller>().addCaller(Timer, {this, &CopyTipsManager::checkRedCopy}, 1, AfterEntry);
}

CopyTipsConfig* CopyTipsManager::getCfg(int index) const { return require<CopyTipsConfig>().find(index); }

std::vector<int> CopyTipsManager::getLegalList(const CopyTipsConfig& reminder) const {
    std::vector<int> open;
    for (auto& [index, row] : require<CopyTipsConfig>())
        if (row.group == reminder.group && the<FuncManager>().getFuncState(row.funcId))
            open.push_back(int(index.number));
    return open;
}

void CopyTipsManager::initConfigMap() {
    if (std::exchange(_isReady, true)) return;
    for (auto& [index, row] : require<CopyTipsConfig>())
        if (the<FuncManager>().getFuncState(row.funcId)) _known.insert(int(index.number));
}

bool CopyTipsManager::isWaiting(int type) const {
    if (_seen.contains(type)) return false;
    return std::ranges::any_of(CopyPopTipsData::functions(type), [](const CopyPopTipsData::Function& function) {
        return the<FuncManager>().getFunRedState(function.funcId);
    });
}

// Nobody is disturbed in a fight.
void CopyTipsManager::checkRedCopy() {
    if (!_isReady || the<CopyManager>().getCopyType() != CopyDef::MainScene) return;
    std::map<int, std::vector<CopyPopTipsData::Row>> opened; // by group
    for (auto& [index, row] : require<CopyTipsConfig>())
        if (the<FuncManager>().getFuncState(row.funcId) && _known.insert(int(index.number)).second)
            opened[row.group].push_back({row.name, row.linkId});
    if (!opened.empty()) {
        CopyPopTipsData news;
        for (auto& [group, rows] : opened) news.infoList.push_back(std::move(rows));
        return openScreen(std::move(news));
    }
    for (int type : {Sweep, Play})
        if (isWaiting(type) && isFirstTimeToday("CopyTips" + std::to_string(type))) {
            _seen = {Sweep, Play}; // one a login: they look alike
            return openScreen(CopyPopTipsData{.type = type});
        }
}

} // namespace zk
