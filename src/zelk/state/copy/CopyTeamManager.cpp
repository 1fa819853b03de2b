#include "state/copy/CopyTeamManager.h"

#include "core/Notices.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CopyTeamManager)

namespace {

constexpr std::string_view CountdownTimer = "CopyTeamManager_countdown";
constexpr int Countdown = 5, BetweenCalls = 30; // seconds

} // namespace

void CopyTeamManager::registerAll(bool isRegister) {
    registerCmd(&CopyTeamManager::onGCCopyRoomInfoNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomJoinNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomExitNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomKickNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomReadyNotify, isRegister);
    registerCmd(&CopyTeamManager::onGCCopyRoomStartNotify, isRegister);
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
}

void CopyTeamManager::onGCCopyRoomJoinNotify(const GCCopyRoomJoinNotify& notify) {
    if (!_room) return;
    std::erase_if(_room->memberList,
                  [&](const CopyRoomMember& member) { return member.playerId == notify.member.playerId; });
    _room->memberList.push_back(notify.member);
    stopCountdown();
}

void CopyTeamManager::remove(const PlayerId& playerId) {
    if (!_room) return;
    if (playerId == the<RoleManager>().getPlayerId()) return setRoomData();
    std::erase_if(_room->memberList, [&](const CopyRoomMember& member) { return member.playerId == playerId; });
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
    askPlayer("copy_team_start", L("team_start_ask"), {this, [this](AlertMode mode) {
                                                           if (mode == AlertMode::YES) startCopyTeamConfirm();
                                                       }});
}

void CopyTeamManager::startCopyTeamConfirm() {
    stopCountdown();
    if (isCaptain() && isEverybodyReady()) request(CGCopyRoomStartReq{});
}

void CopyTeamManager::startAuto() {
    if (!isCaptain() || !isEverybodyReady() || the<SchedulerCaller>().hasCaller(CountdownTimer)) return;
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

void CopyTeamManager::resetSendBroadcastTime() {
    _broadcastEnd = the<SchedulerCaller>().getServerTime() + BetweenCalls;
}
std::string CopyTeamManager::getCareerIcon(int career) const {
    return career == 2 ? "image/duorenwfuben_touxiangnv.png" : "image/duorenwfuben_touxiangnan.png";
}

} // namespace zk
