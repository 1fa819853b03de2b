#include "state/copy/CopyTeamManager.h"

#include "core/Notices.h"
#include "events/Main.h"
#include "events/World.h"
#include "state/copy/CopyManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CopyTeamManager)

namespace {

constexpr std::string_view CountdownTimer = "CopyTeamManager_countdown";
constexpr int BeforeScreens = 500;              // but after the scene's rules
constexpr int Countdown = 5, BetweenCalls = 30; // seconds

} // namespace

void CopyTeamManager::registerAll(bool isRegister) {
    registerCmd(&CopyTeamManager::onGCCopyRoomInfoNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomJoinNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomExitNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomKickNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomReadyNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomStartNotify, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &CopyTeamManager::onEnterWorld, isRegister, BeforeScreens);
}

void CopyTeamManager::clear() {
    setRoomData();
    _inCopy.clear();
    _broadcastEnd = 0;
    _autoStart = false;
}

// ---- the room

void CopyTeamManager::setRoomData(std::optional<CopyRoomData> room) {
    _room = std::move(room);
    if (!_room || !isEverybodyReady()) stopCountdown();
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_UPDATE_ZUDUI_ICON, _room.has_value());
}

void CopyTeamManager::onGCCopyRoomJoinNotify(const GCCopyRoomJoinNotify& notify) {
    if (!_room) return;
    std::erase_if(_room->memberList,
                  [&](const CopyRoomMember& member) { return member.playerId == notify.member.playerId; });
    _room->memberList.push_back(notify.member);
    stopCountdown();
    if (_autoStart) startAuto();
}

void CopyTeamManager::remove(const PlayerId& playerId) {
    if (!_room) return;
    if (playerId == the<RoleManager>().getPlayerId()) return setRoomData();
    std::erase_if(_room->memberList, [&](const CopyRoomMember& member) { return member.playerId == playerId; });
    stopCountdown();
}

void CopyTeamManager::onGCCopyRoomReadyNotify(const GCCopyRoomReadyNotify& notify) {
    if (!_room) return;
    for (CopyRoomMember& member : _room->memberList)
        if (member.playerId == notify.playerId) member.state = notify.state;
    if (!isEverybodyReady()) stopCountdown();
    else if (_autoStart) startAuto();
}

bool CopyTeamManager::isCaptain() const { return _room && _room->captainId == the<RoleManager>().getPlayerId(); }

bool CopyTeamManager::getReadyState() const {
    return _room && std::any_of(_room->memberList.begin(), _room->memberList.end(),
                                [me = the<RoleManager>().getPlayerId()](const CopyRoomMember& member) {
                                    return member.playerId == me && member.state > 0;
                                });
}

// The captain starts, so he need not say that he is ready.
bool CopyTeamManager::isEverybodyReady() const {
    return _room &&
           std::all_of(_room->memberList.begin(), _room->memberList.end(), [this](const CopyRoomMember& member) {
               return member.playerId == _room->captainId || member.state > 0;
           });
}

// ---- the start

void CopyTeamManager::startCopyTeam() {
    if (!isCaptain()) return;
    if (!isEverybodyReady()) return tellKey("team_not_ready");
    askPlayer(StartQuestion, L("team_start_ask"), {this, [this](AlertMode mode) {
                                                       if (mode == AlertMode::YES) startCopyTeamConfirm();
                                                   }});
}

void CopyTeamManager::startCopyTeamConfirm() {
    stopCountdown();
    if (isCaptain() && isEverybodyReady()) request(CGCopyRoomStartReq{});
}

void CopyTeamManager::setAutoStartState(bool on) {
    _autoStart = on;
    if (!on) stopCountdown();
}

void CopyTeamManager::startAuto() {
    if (!isCaptain() || !isEverybodyReady() || _room->memberList.size() < Seats ||
        the<SchedulerCaller>().hasCaller(CountdownTimer))
        return;
    _secondsLeft = Countdown;
    _tellCountdown(L("team_auto_start", _secondsLeft));
    the<SchedulerCaller>().addCaller(CountdownTimer, {this, &CopyTeamManager::countDown}, 0, 1);
}

void CopyTeamManager::countDown() {
    if (--_secondsLeft <= 0) return startCopyTeamConfirm();
    _tellCountdown(L("team_auto_start", _secondsLeft));
}

void CopyTeamManager::stopCountdown() {
    if (!the<SchedulerCaller>().hasCaller(CountdownTimer)) return;
    the<SchedulerCaller>().removeCaller(CountdownTimer);
    _tellCountdown("");
}

void CopyTeamManager::onGCCopyRoomStartNotify(const GCCopyRoomStartNotify&) {
    stopCountdown();
    if (!_room) return;
    _inCopy.clear();
    for (const CopyRoomMember& member : _room->memberList) _inCopy[member.playerId] = member;
    the<WorldManager>().enterWorld({.worldId = _room->copyId});
}

// Who goes into a copy without a room has his team of the open world with him, or nobody.
void CopyTeamManager::onEnterWorld() {
    if (the<CopyManager>().canJoinTeamCopy()) return _inCopy.clear();
    if (!_inCopy.empty()) return;
    for (const TeamMember& member : the<TeamsManager>().getTeamData().memberList)
        _inCopy[member.playerId] = {member.playerId, member.name, member.career, member.power, 1};
    if (const PlayerRecord* human = the<RoleManager>().getHumanData())
        _inCopy.try_emplace(human->getPlayerId(), CopyRoomMember{human->getPlayerId(), human->getRoleName(),
                                                                 human->getCareer(), human->getPower(), 1});
}

void CopyTeamManager::resetSendBroadcastTime() {
    _broadcastEnd = the<SchedulerCaller>().getServerTime() + BetweenCalls;
}
std::string CopyTeamManager::getCareerIcon(int career) const {
    return career == 2 ? "image/duorenwfuben_touxiangnv.png" : "image/duorenwfuben_touxiangnan.png";
}

} // namespace zk
