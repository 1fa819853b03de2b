/*
 * Takes the player from account and server to a role in the game, and back in after a broken
 * connection. Each try has a goal, set by connect: once the connection stands, onNetStatus sends
 * the account, onGCInitRsp gets the roles, requestLogin asks for one, and onGCLoginRsp ends the
 * try. The goal decides who goes on at each step: for Login others choose the role and take the
 * answer over, for Reenter and AtOnce it is done here. The account, the last server and the
 * servers played on are kept in the DeviceStore.
 */
#include "state/LoginManager.h"

#include "core/LoadingManager.h"
#include "core/Questions.h"
#include "core/Tables.h"
#include "engine/DeviceStore.h"
#include "events/Module.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/WorldManager.h"
#include "tables/Login.h"

#include <algorithm>
#include <sstream>

namespace zk {

ZK_MANAGER(LoginManager)

namespace {

constexpr std::string_view LastServer = "serverName";
constexpr std::string_view LastAccount = "account";
constexpr std::string_view Waiting = "login", WaitingTimer = "LoginManager_waiting";
constexpr int ServersInPage = 10;
constexpr double AnswerTime = 8; // seconds that a server gets for a connection and its answer
constexpr double LongestWait = 10;

} // namespace

void LoginManager::registerAll(bool isRegister) {
    addEvent(EventName::NET_STATUS_CHANGE, &LoginManager::onNetStatus, isRegister, MsgManager::MSG_STATE_LEVEL);
    registerCmd(&LoginManager::onGCInitRsp, isRegister);
    registerCmd(&LoginManager::onGCCloseNotify, isRegister);
    registerCmd(&LoginManager::onGCError, isRegister);
    registerCmd(&LoginManager::onGCLoginRsp, isRegister);
}

// Keyboards add a blank to a word that they have proposed.
void LoginManager::setAccount(std::string_view account) {
    // "  ab " has begin 2 and a length of 3 + 1 - 2 = 2, which gives "ab". With blanks only, begin
    // is the size, and substr gives an empty text.
    std::size_t begin = std::min(account.find_first_not_of(' '), account.size());
    _account = account.substr(begin, account.find_last_not_of(' ') + 1 - begin);
}

// ---- servers

void LoginManager::initAccountInfo() {
    auto& store = the<DeviceStore>();
    if (_account.empty()) _account = store.getStringForKey(LastAccount);
    std::string last = store.getStringForKey(LastServer);
    // A remembered name is the only one that can match; without it the first recommended server
    // with a type below 2 is taken. When the remembered server is no longer in the table, the
    // first row is used, not a recommended one.
    const ServerConfig* chosen = nullptr;
    for (auto& [id, server] : require<ServerConfig>()) {
        if (!last.empty() ? server.name == last : server.recommended && server.type < 2) chosen = &server;
        if (chosen) break;
    }
    if (!chosen && require<ServerConfig>().size()) chosen = &require<ServerConfig>().begin()->second;
    if (!chosen) return;
    ServerRecord record = SDKManager::recordOf(*chosen);
    record.account = _account;
    takeServer(record);
}

void LoginManager::selectServer(const ServerRecord& server) {
    the<DeviceStore>().setStringForKey(LastServer, server.name);
    takeServer(server);
}

// Unlike selectServer it stores nothing. A name that isn't in the table leaves _serverId as it
// was, yet the event is sent.
void LoginManager::takeServer(const ServerRecord& server) {
    for (auto& [id, cfg] : require<ServerConfig>())
        if (cfg.name == server.name) _serverId = int(id.number);
    the<EventManager>().dispatchEvent(EventName::LOGIN_SELECT_SERVER_EVENT, server);
}

std::string LoginManager::getServerName() const {
    const ServerConfig* cfg = require<ServerConfig>().find(_serverId);
    return cfg ? cfg->name : std::string();
}

std::string LoginManager::playedKey() const { return "servers_" + _account; }

// The last chosen one first, then those where he has played, the latest first.
std::vector<ServerRecord> LoginManager::getSelfSeverList() const {
    // Both texts hold one name a line. The last server is usually among the played ones too, so
    // the count keeps it from being listed twice; names that have left the table drop out.
    std::vector<ServerRecord> own;
    std::istringstream names(the<DeviceStore>().getStringForKey(LastServer) + "\n" +
                             the<DeviceStore>().getStringForKey(playedKey()));
    for (std::string name; std::getline(names, name);)
        for (auto& [id, cfg] : require<ServerConfig>())
            if (cfg.name == name && !std::ranges::count(own, name, &ServerRecord::name))
                own.push_back(SDKManager::recordOf(cfg));
    return own;
}

// Moves the current server to the front: "S1", "S2" become "S2", "S1" after playing on S2.
// _account and _serverId must already be those of this login. The list belongs to the account,
// while LastServer is one for the whole device.
void LoginManager::rememberServer() {
    std::string names = getServerName();
    std::istringstream before(the<DeviceStore>().getStringForKey(playedKey()));
    for (std::string name; std::getline(before, name);)
        if (name != getServerName()) names += "\n" + name;
    the<DeviceStore>().setStringForKey(playedKey(), names);
    the<DeviceStore>().setStringForKey(LastServer, getServerName());
}

std::vector<ServerRecord> LoginManager::getRecommendSeverList() const {
    std::vector<ServerRecord> list = getSelfSeverList();
    // Keeps one at most. A plain resize(1) would put a blank record into an empty list.
    list.resize(std::min<std::size_t>(list.size(), 1));
    for (auto& [id, cfg] : require<ServerConfig>())
        if (cfg.recommended && !std::ranges::count(list, cfg.name, &ServerRecord::name))
            list.push_back(SDKManager::recordOf(cfg));
    return list;
}

std::vector<LoginManager::Segment> LoginManager::getSegInfo() const {
    if (!require<ServerConfig>().size()) return {};
    // The ends are the ids of the first and last rows, so the table has to run in ascending order.
    int first = int(require<ServerConfig>().begin()->first.number), last = 0;
    for (auto& [id, cfg] : require<ServerConfig>()) last = int(id.number);
    // Rounded down to a full page: ids 12 to 34 give start 10 and (34 - 10 + 9) / 10 = 3 pages, 11
    // to 40.
    int start = (first - 1) / ServersInPage * ServersInPage;
    return {{start, (last - start + ServersInPage - 1) / ServersInPage, {}}};
}

void LoginManager::showServerList() { the<EventManager>().dispatchEvent(EventName::LOGIN_SHOW_SERVER_LIST); }

// ---- the connection

bool LoginManager::isUnderWay() const {
    // Another account or server makes it a different try, which may begin although the old one
    // still has time. After onGCLoginRsp the goal is None, so a loss during the game can be
    // answered at once.
    NetStatus status = the<MsgManager>().status();
    return _goal != Goal::None && (status == NetStatus::Connecting || status == NetStatus::Success) &&
           the<Clock>().running() < _triedAt + AnswerTime && _triedAs == _account + std::to_string(_serverId);
}

// Notes first what isUnderWay compares later. The goal stays until the role is in the game or the
// player goes back to the servers.
void LoginManager::connect(Goal goal) {
    _goal = goal;
    _triedAt = the<Clock>().running();
    _triedAs = _account + std::to_string(_serverId);
    const ServerConfig* server = require<ServerConfig>().find(_serverId);
    // Without a row or a host it turns to the local machine.
    the<MsgManager>().connect(server && !server->host.empty() ? server->host : "127.0.0.1", server ? server->port : 0);
}

// An answer that comes at once needs no sign, and until then the player may still choose another server.
void LoginManager::waitForAnswer() {
    the<SchedulerCaller>().addCaller(WaitingTimer, {this, [this] { showWaiting(true); }}, 1, .5);
}

void LoginManager::showWaiting(bool isWaiting) {
    // Removed in both cases: a timer left from waitForAnswer would otherwise open the layer after
    // the answer had closed it.
    the<SchedulerCaller>().removeCaller(WaitingTimer);
    the<EventManager>().dispatchEvent(isWaiting ? EventName::OPEN_WAITING_LAYRE : EventName::CLOSE_WAITING_LAYER,
                                      WaitingLayerEvent{std::string(Waiting), isWaiting ? LongestWait : 0});
}

void LoginManager::initLogin() {
    // A second tap during a try must not break the connection that is being made.
    if (isUnderWay()) return;
    the<DeviceStore>().setStringForKey(LastAccount, _account);
    // Set before connecting, as the first status event uses it up.
    _isFirstTry = true;
    showWaiting(true);
    connect(Goal::Login);
}

// Before a role is in the game only the account comes back.
void LoginManager::reEnterGame() {
    if (!isUnderWay()) connect(_playerId.empty() ? Goal::Login : Goal::Reenter);
}

void LoginManager::enterAtOnce() {
    if (_account.empty()) _account = "practice";
    // A server that was chosen before is kept.
    if (!_serverId) initAccountInfo();
    connect(Goal::AtOnce);
}

void LoginManager::onNetStatus(const NetStatusEvent& event) {
    // Only the first event after initLogin can report LOGIN_UNREACHABLE; failures of later tries,
    // such as those of reEnterGame, are not announced here.
    bool isFirstTry = std::exchange(_isFirstTry, false);
    showWaiting(false);
    if (event.status != NetStatus::Success) {
        if (isFirstTry) the<EventManager>().dispatchEvent(EventName::LOGIN_UNREACHABLE);
    } else if (_goal != Goal::None) {
        if (_goal == Goal::Login) waitForAnswer();
        // With the goal None nobody wants to log in, and a connection that stands sends nothing.
        request(CGInitReq{_account, "", _serverId, GameLauncher::GAME_VERSION});
    }
}

void LoginManager::onGCInitRsp(const GCInitRsp& answer) {
    showWaiting(false);
    // AtOnce asks for its role and still goes on to LOGIN_ANSWERED. Reenter leaves before that
    // event when its role is still in the list, so that the login screens don't react to it.
    if (_goal == Goal::AtOnce && !answer.roleList.empty()) requestLogin(answer.roleList.front().playerId);
    if (_goal == Goal::Reenter && std::ranges::count(answer.roleList, _playerId, &RoleRecord::playerId))
        return requestLogin(_playerId);
    the<EventManager>().dispatchEvent(EventName::LOGIN_ANSWERED);
    if (_goal != Goal::Reenter) return;
    // The role is gone. Later, or the login screen would take this answer for its own.
    the<SchedulerCaller>().addCaller("LoginManager_roleGone", {this, &LoginManager::backToSelectSever}, 1, 0);
}

void LoginManager::requestLogin(const PlayerId& playerId) {
    // The choice is made, whoever made it.
    _choosesRole = false;
    if (_goal == Goal::Login) waitForAnswer();
    request(CGLoginReq{playerId, _goal == Goal::Reenter});
}

// Refused: the next try may begin at once.
void LoginManager::endTry() {
    showWaiting(false);
    // Puts the end of the try at -100 + 8, long past, so isUnderWay says no even while the
    // connection stands. The goal is kept.
    _triedAt = -100;
}
void LoginManager::onGCCloseNotify(const GCCloseNotify&) { endTry(); }
void LoginManager::onGCError(const GCError&) {
    // In the game the goal is None, and an error then concerns some other request.
    if (_goal != Goal::None) endTry();
}

// What has changed while the connection was broken, as the server tells any other change.
static void tellMissed(const GCLoginRsp& answer) {
    const auto& role = the<RoleManager>();
    PropMap values = answer.humanData.baseAttr;
    // insert keeps what baseAttr already has; level and power are then set over both from their
    // own fields.
    values.insert(answer.battleData.begin(), answer.battleData.end());
    values[RoleProp::level] = answer.humanData.level;
    values[RoleProp::power] = answer.humanData.power;
    for (int place : {RoleProp::sceneId, RoleProp::line, RoleProp::copyId}) values.erase(place); // told as he arrives
    // Only differences are left: with level 40 known and 41 in the answer, level stays, while an
    // unchanged tael goes. Nothing is sent when there was no earlier record to compare with.
    std::erase_if(values, [&role](const auto& one) { return role.getProp(one.first) == one.second; });
    if (role.getHumanData() && !values.empty())
        the<MsgManager>().dispatchMsg(GCPlayerDataUpdata{.baseAttrI64 = std::move(values)});
}

void LoginManager::onGCLoginRsp(const GCLoginRsp& answer) {
    showWaiting(false);
    // Ends the try before anything else reacts, so later errors and status events are not taken
    // for part of it.
    Goal goal = std::exchange(_goal, Goal::None);
    _playerId = answer.humanData.playerId;
    rememberServer();
    the<EventManager>().dispatchEvent(EventName::LOGIN_ANSWERED);
    if (goal == Goal::Login) return; // the login screens take the answer over
    // Has to come before takeOver, which overwrites the old values that it compares with.
    if (goal == Goal::Reenter) tellMissed(answer);
    takeOver(answer);
    if (goal == Goal::Reenter) {
        resumeGame();
    } else {
        // AtOnce gets here. takeOver has run before, as the scene is read from the RoleManager.
        the<LoadingManager>().startRequestData({});
        the<WorldManager>().enterWorld({.worldId = the<RoleManager>().getSceneId()});
    }
}

// The server knows this connection for a new one, and what it told last may have been lost: all is asked again, and the
// hero arrives anew where he stands.
void LoginManager::resumeGame() {
    auto& loading = the<LoadingManager>();
    // A loading that was cut off goes on with what it still lacks; a finished one is asked for in
    // full.
    loading.isWaiting() ? loading.requestMissing() : loading.startRequestData({});
    EnterWorldEvent back{.worldId = the<RoleManager>().getSceneId(),
                         .line = int(the<RoleManager>().getProp(RoleProp::line))};
    GameWorld& world = the<WorldManager>().getQuarnel();
    // A place in another world would mean nothing in this one, so x and y are then left unset.
    if (world.getHero() && world.getWorldId() == back.worldId)
        back.x = world.getHero()->getPosition().x, back.y = world.getHero()->getPosition().y;
    the<WorldManager>().enterWorld(back);
    the<EventManager>().dispatchEvent(EventName::NET_RECONNECT_SUCCESS);
    the<Questions>().askAgain();
}

// For Goal::Login nothing here calls this; whoever handles that answer has to.
void LoginManager::takeOver(const GCLoginRsp& answer) {
    _clientIp = answer.ip;
    _isDeveloper = answer.isDeveloper;
    the<SchedulerCaller>().setServerTime(answer.nowtime);
    the<RoleManager>().setHumanData(answer.humanData);
    the<RoleManager>().setBattleData(answer.battleData);
}

void LoginManager::updateBeforeLoginTime(const PlayerId& playerId) {
    the<DeviceStore>().setIntegerForKey("loginTime_" + playerId, the<SchedulerCaller>().getServerTime());
}

// All state of the player starts afresh.
void LoginManager::backToSelectSever() {
    // Disconnects before the managers are cleared, so that no more answers are asked of the old
    // connection. With _playerId empty, a later reEnterGame would log in rather than reenter.
    showWaiting(false);
    the<MsgManager>().disconnect();
    clearManagers();
    _playerId.clear();
    // A late status event then sends no CGInitReq, and isUnderWay lets the next login begin at
    // once.
    _goal = Goal::None;
    _locked = _choosesRole = false;
    the<EventManager>().dispatchEvent(EventName::LOGIN_BACK_TO_SERVERS);
}

// By way of the server choice, which is where he stays when the server can't be reached.
void LoginManager::backToSelectRole() {
    backToSelectSever();
    // Set only now, since backToSelectSever clears it; it lasts until requestLogin.
    _choosesRole = true;
    initLogin();
}

} // namespace zk
