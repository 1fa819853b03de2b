#include "state/people/HomelandManager.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/InGame.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/World.h"
#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(HomelandManager)
ZK_SPENDS(CGBuildHomeReq, GCBuildHomeNotify)
ZK_SPENDS(CGHomeOpenReq, GCHomeOpenRsp)
ZK_SPENDS(CGHomeUpgradeReq, GCHomeUpgradeRsp)
ZK_SPENDS(CGHomeBuildWenReq, GCHomeBuildWenRsp)
ZK_SPENDS(CGHomeUpBossReq, GCHomeUpBossRsp)
ZK_IN_GAME(18, [] { the<HomelandManager>().onRequestListData(); })

void HomelandManager::registerAll(bool isRegister) {
    registerCmd(&HomelandManager::onGCGetHomeListRsp, isRegister);
    registerCmd(&HomelandManager::onGCBuildHomeNotify, isRegister);
    registerCmd(&HomelandManager::onGCHomeOpenRsp, isRegister);
    registerCmd(&HomelandManager::onHome<GCGetHomeDataRsp>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeReNameRsp>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeCloseRsp>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeUpDogStateNotify>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeImageNotify>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeUpgradeRsp>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeBuildWenRsp>, isRegister);
    registerCmd(&HomelandManager::onHome<GCHomeUpBossRsp>, isRegister);
}

void HomelandManager::clear() {
    _list.clear();
    _home = {};
}

// ---- the list

const HomeRow* HomelandManager::getHome(const PlayerId& playerId) const {
    auto found = std::ranges::find(_list, playerId, &HomeRow::playerId);
    return found == _list.end() ? nullptr : &*found;
}

std::vector<HomeRow> HomelandManager::getSearchListByName(std::string_view name) const {
    std::vector<HomeRow> found;
    for (const HomeRow& home : _list)
        if (home.name.find(name) != std::string::npos) found.push_back(home);
    return found;
}

HomeState HomelandManager::getPlayerHomeStateByPlayerId(const PlayerId& playerId) const {
    const HomeRow* home = getHome(playerId);
    return home ? home->state : HomeState::TempClose;
}
int HomelandManager::getSceneLineByPlayerId(const PlayerId& playerId) const {
    const HomeRow* home = getHome(playerId);
    return home ? home->line : 0;
}
bool HomelandManager::isCreateMyHome() const { return getHome(the<RoleManager>().getPlayerId()); }
int HomelandManager::getMyHomeSceneLine() const { return getSceneLineByPlayerId(the<RoleManager>().getPlayerId()); }

void HomelandManager::gotoHomeScene(int line) {
    if (!line) line = getMyHomeSceneLine();
    EnterWorldEvent home{.worldId = getHomeSteadCfg().sceneId, .line = line};
    if (line) the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, home);
}

const HomeSteadConfig& HomelandManager::getHomeSteadCfg() const { return requireRecord<HomeSteadConfig>(); }

void HomelandManager::onGCBuildHomeNotify(const GCBuildHomeNotify& built) {
    auto known = std::ranges::find(_list, built.buildData.playerId, &HomeRow::playerId);
    if (known == _list.end()) _list.push_back(built.buildData);
    else *known = built.buildData;
}

void HomelandManager::onGCHomeOpenRsp(const GCHomeOpenRsp& opened) {
    for (HomeRow& home : _list)
        if (home.playerId == the<RoleManager>().getPlayerId()) home.line = opened.line, home.state = HomeState::Open;
}

// ---- the home

bool HomelandManager::isInHomeScene() const { return the<RoleManager>().getCopyType() == CopyDef::Home; }
bool HomelandManager::isInMyHomeScene() const { return isInHomeScene() && getHomeInfoType() == InfoType::Self; }
HomelandManager::InfoType HomelandManager::getHomeInfoType() const {
    return _home.playerId == the<RoleManager>().getPlayerId() ? InfoType::Self : InfoType::Other;
}

std::string HomelandManager::getSpaRetainTimeStr() const {
    int left = _home.spaTime;
    return left > 0 ? format("%02d:%02d:%02d", left / 3600, left / 60 % 60, left % 60) : "";
}

void HomelandManager::findWay(const MapPos& place) const {
    FindWayEvent way{.worldId = getHomeSteadCfg().sceneId, .worldPt = place};
    if (isInHomeScene()) the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
}

// ---- its parts

int HomelandManager::getUpgradeLevel(int part) const {
    switch (part) {
    case int(HomeUpgradeType::Build): return _home.homeLevel;
    case int(HomeUpgradeType::Wall): return _home.gateLevel;
    case int(HomeUpgradeType::Spa): return _home.wenLevel;
    case HomeGarden: return _home.bossGardenLevel;
    default: return 0;
    }
}

const HomeUpgradeConfig* HomelandManager::getUpgradeCfg(int part, int level) const {
    return require<HomeUpgradeConfig>().find(homeKey(part, level));
}

Price HomelandManager::getUpgradeCostUpgradeType(int part, int level) const {
    const HomeUpgradeConfig* row = getUpgradeCfg(part, level);
    return row ? row->cost : Price{};
}

std::string HomelandManager::getResumeTextByUpgradeType(int part, int level) const {
    Price cost = getUpgradeCostUpgradeType(part, level);
    return cost.currency ? std::to_string(cost.amount) + L("propWord" + std::to_string(cost.currency)) : "";
}

int HomelandManager::getUpgradeBossGardenNeedHouseLevelByLevel(int level) const {
    const HomeUpgradeConfig* row = getUpgradeCfg(HomeGarden, level);
    return row ? row->houseLevel : 0;
}

bool HomelandManager::isEngouhNeedByUpgradeType(int part) const {
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(getUpgradeLevel(part), 1));
    return next && _home.homeLevel >= next->houseLevel && _home.gateLevel >= next->wallLevel;
}

bool HomelandManager::isEngouhCostByUpgradeType(int part) const {
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(getUpgradeLevel(part), 1));
    return next && the<RoleManager>().getProp(next->cost.currency) >= next->cost.amount;
}

HomeBossRipenConfig* HomelandManager::getHomeBossRipenCfgByLevel(int level) const {
    return require<HomeBossRipenConfig>().find(level);
}

} // namespace zk
