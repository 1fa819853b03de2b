/*
 * Holds two views of the homes: _list with a short row for each known one, and _home with the full
 * data of a single one. Server answers feed both, mostly through the template onHome, which
 * decides whether an answer may replace _home. Entering a home scene empties _home, asks for fresh
 * data and starts a timer that counts down the time in the spring between answers. The getters for
 * buttons, ways and texts read _home and the config tables, so they show little until that data
 * has come.
 */
#include "state/people/HomelandManager.h"

#include "base/Format.h"
#include "core/DateUtil.h"
#include "core/InGame.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Day.h"
#include "events/World.h"
#include "protocol/CopyDef.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>
#include <cmath>

// The list of homes, and the one around the player. What can be made of it stands in HomelandWorks.cpp.
namespace zk {

ZK_MANAGER(HomelandManager)
ZK_SPENDS(CGBuildHomeReq, GCBuildHomeNotify)
ZK_SPENDS(CGHomeOpenReq, GCHomeOpenRsp)
ZK_SPENDS(CGHomeUpgradeReq, GCHomeUpgradeRsp)
ZK_SPENDS(CGHomeBuildWenReq, GCHomeBuildWenRsp)
ZK_SPENDS(CGHomeUpBossReq, GCHomeUpBossRsp)
ZK_SPENDS(CGHomeCallBossReq, GCHomeCallBossRsp)
ZK_SPENDS(CGHomeFieldReq, GCHomeFieldRsp)
ZK_SPENDS(CGGetHomeTreeAwardsReq, GCPlayerDataUpdata)
ZK_SPENDS(CGOrderHomeBoozeReq, GCOrderHomeBoozeRsp)
ZK_IN_GAME(17, [] { the<HomelandManager>().onRequestListData(); })
ZK_IN_GAME(18, [] { the<HomelandManager>().popTreeWindow(); })

namespace {

// One key for adding and removing the timer; onEntered, clear and registerAll must use the same
// one, or it would run on.
constexpr std::string_view SecondTimer = "HomelandManager_second";
// Half the side of a square around the water point, border excluded: 149 off on both axes is
// inside, 150 on either is not.
constexpr float WaterReach = 150;

// The two lists run in parallel: a name and its picture share an index, so add or remove them in
// pairs.
struct IconSet {
    std::vector<std::string> names, pictures;
};
const IconSet Banquet{{"酒宴", "家园商城"}, {"feast", "shop"}},
    Garden{{"饲养灵兽", "升级兽园"}, {"pet-fox", "stronger"}},
    Field{{"种植", "浇水", "全体催熟", "一键收获"}, {"coin-sprout", "gourd-practice", "clock", "luck-bag"}},
    NoSpring{{"建造温泉", "家园商城"}, {"hot-spring", "shop"}}, Spring{{"泡温泉", "升级"}, {"hot-spring", "stronger"}},
    OthersSpring{{"泡温泉"}, {"hot-spring"}};

} // namespace

// Serves for signing on and off alike. Answers that carry a homeData share the template onHome;
// the others have handlers of their own. Signing off also stops the timer, which calls into this
// object.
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
    registerCmd(&HomelandManager::onHome<GCHomeFieldRsp>, isRegister);
    registerCmd(&HomelandManager::onGCOrderHomeBoozeRsp, isRegister);
    registerCmd(&HomelandManager::onGChomeBoozeNotify, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &HomelandManager::onEntered, isRegister);
    addEvent(EventName::NEW_DAY, &HomelandManager::onNewDay, isRegister);
    if (!isRegister) the<SchedulerCaller>().removeCaller(SecondTimer);
}

void HomelandManager::clear() {
    the<SchedulerCaller>().removeCaller(SecondTimer);
    _list.clear();
    _home = {};
    _booked = {};
    // With _treeShown reset, popTreeWindow may open its window once more.
    _treeShown = _listKnown = false;
}

// ---- the list

const HomeRow* HomelandManager::getHome(const PlayerId& playerId) const {
    // The pointer leads into _list, so it must not be kept across a server answer: a new list or
    // an added row can leave it dangling.
    auto found = std::ranges::find(_list, playerId, &HomeRow::playerId);
    return found == _list.end() ? nullptr : &*found;
}

std::vector<std::vector<HomeRow>> HomelandManager::getCanVisitListData() const {
    // The lists overlap: a friend who is also in the guild stands in all three. The player's own
    // home is in none.
    std::vector<std::vector<HomeRow>> lists(3);
    for (const HomeRow& home : _list) {
        if (home.playerId == the<RoleManager>().getPlayerId()) continue;
        if (the<FriendManager>().isFriendList(home.playerId)) lists[0].push_back(home);
        if (the<GangManager>().getMember(home.playerId)) lists[1].push_back(home);
        lists[2].push_back(home);
    }
    return lists;
}

// Matches any part of the name, and case counts. An empty name matches every row, the player's own
// included.
std::vector<HomeRow> HomelandManager::getSearchListByName(std::string_view name) const {
    std::vector<HomeRow> found;
    for (const HomeRow& home : _list)
        if (home.name.find(name) != std::string::npos) found.push_back(home);
    return found;
}

// A player without a row counts as TempClose, so callers can't tell a missing home from one closed
// for a time.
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
    const HomeSteadConfig& stead = getHomeSteadCfg();
    EnterWorldEvent home{.worldId = stead.sceneId, .x = stead.entrance.x, .y = stead.entrance.y, .line = line};
    if (line) the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, home);
}

const HomeSteadConfig& HomelandManager::getHomeSteadCfg() const { return requireRecord<HomeSteadConfig>(); }

void HomelandManager::onGCBuildHomeNotify(const GCBuildHomeNotify& built) {
    // Replaces a known row rather than adding a second, as getHome would find only the first.
    auto known = std::ranges::find(_list, built.buildData.playerId, &HomeRow::playerId);
    if (known == _list.end()) _list.push_back(built.buildData);
    else *known = built.buildData;
}

void HomelandManager::onGCHomeOpenRsp(const GCHomeOpenRsp& opened) {
    for (HomeRow& home : _list)
        if (home.playerId == the<RoleManager>().getPlayerId()) home.line = opened.line, home.state = HomeState::Open;
}

// ---- the home

// What he changes of his own home while he visits another one shows only in the list.
template <class Answer> void HomelandManager::onHome(const Answer& answer) {
    const HomeData& told = answer.homeData;
    // The list takes level and state from every answer, even from one that is then kept out of
    // _home.
    for (HomeRow& home : _list)
        if (home.playerId == told.playerId) home.homeLevel = told.homeLevel, home.state = told.state;
    // The answer to CGGetHomeDataReq is always taken: onEntered has just emptied _home, so there
    // is no owner yet to compare with. Other answers must concern the home already held, as long
    // as he stands in a home scene; outside of one, any is taken.
    bool isAround = std::is_same_v<Answer, GCGetHomeDataRsp> || told.playerId == _home.playerId;
    if (isInHomeScene() && !isAround) return;
    _home = told;
    // The moment from which getCloseHomeRetainTime counts the seconds passed.
    _told = the<SchedulerCaller>().getServerTime();
}

void HomelandManager::onEntered() {
    // Comes before the scene check, so leaving a home stops the timer and going from one home to
    // the next doesn't start a second.
    the<SchedulerCaller>().removeCaller(SecondTimer);
    if (!isInHomeScene()) return;
    _home = {}; // which was another one
    request(CGGetHomeDataReq{});
    the<SchedulerCaller>().addCaller(SecondTimer, {this, &HomelandManager::onSecond}, 0, 1);
}

void HomelandManager::onNewDay() { // he may bathe again
    if (isInHomeScene()) request(CGGetHomeDataReq{});
}

// The server tells the time in the spring only now and then.
void HomelandManager::onSecond() {
    // Runs only while the hero is in the water: 90 seconds left become 87 after three ticks there.
    // The next answer taken into _home overwrites the count.
    if (_home.spaTime > 0 && isInHomeSpaWaterArea()) --_home.spaTime;
}

bool HomelandManager::isInHomeScene() const { return the<RoleManager>().getCopyType() == CopyDef::Home; }
bool HomelandManager::isInMyHomeScene() const { return isInHomeScene() && getHomeInfoType() == InfoType::Self; }
// Until the data arrives after entering, _home has no owner, so even his own home counts as Other.
HomelandManager::InfoType HomelandManager::getHomeInfoType() const {
    return _home.playerId == the<RoleManager>().getPlayerId() ? InfoType::Self : InfoType::Other;
}

std::vector<std::string> HomelandManager::getHomeInfoBtnTextCfg(bool isOtherHome) const {
    if (isOtherHome) return {"进入家园", "拜访他人"};
    return {"建造家园", "拜访记录"};
}

// A guest bathes, and has nothing else to do there.
HomelandManager::Icons HomelandManager::getConstructIconDataByType(IconType type) const {
    const IconSet* set = nullptr;
    // Guests are sorted out first, so the branches below hold for the owner alone. A guest gets
    // buttons only at a spring that is built.
    if (getHomeInfoType() == InfoType::Other) set = type == IconType::Spa && isBuildSpa() ? &OthersSpring : nullptr;
    else if (type == IconType::Booze) set = &Banquet;
    else if (type == IconType::Boss) set = &Garden;
    else if (type == IconType::Grass) set = &Field;
    else if (type == IconType::Spa) set = isBuildSpa() ? &Spring : &NoSpring;
    // The time is filled in even when there are no buttons to show.
    Icons icons{.timeStr = getSpaRetainTimeStr()};
    if (!set) return icons;
    icons.iconName = set->names;
    for (const std::string& picture : set->pictures) icons.icon.push_back("icon/main/" + picture + ".png");
    return icons;
}

const HomeNpcTalkConfig* HomelandManager::getNpcTalkCfgByType(NpcTalkType type) const {
    return require<HomeNpcTalkConfig>().find(int(type));
}
std::string HomelandManager::getHomeLogCfgShowByType(int logId) const { return rowOrNone<HomeLogConfig>(logId).show; }

void HomelandManager::findWay(const MapPos& place) const {
    // All findWay... methods end here. Outside a home scene the call does nothing, as the places
    // are points of that scene.
    FindWayEvent way{.worldId = getHomeSteadCfg().sceneId, .worldPt = place};
    if (isInHomeScene()) the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
}

// ---- the spring

bool HomelandManager::isInHomeSpaWaterArea() const {
    const Hero* hero = the<WorldManager>().getHero();
    // The hero may not exist yet, and without a built spring the spot is no bath, so onSecond
    // takes nothing off.
    if (!hero || !isInHomeScene() || !isBuildSpa()) return false;
    MapPos water = getHomeSteadCfg().water;
    Point at = hero->getPosition();
    return std::abs(at.x - water.x) < WaterReach && std::abs(at.y - water.y) < WaterReach;
}

std::string HomelandManager::getSpaRetainTimeStr() const {
    return _home.spaTime > 0 ? DateUtil::getTimeStr3(_home.spaTime) : "";
}

std::string HomelandManager::getSpaInfoEffectByLevel(int level) const {
    const HomeUpgradeConfig* row = getUpgradeCfg(int(HomeUpgradeType::Spa), level);
    return row ? format("%d家园币/分钟", row->homeBi) : "无";
}

} // namespace zk
