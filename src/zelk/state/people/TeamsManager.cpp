/*
 * Keeps a copy of the player's team as the server reports it and answers who leads, who follows
 * and what the team adds to experience. Whole teams replace the copy, while joining, leaving and a
 * change of leader alter only their part of it.
 */
#include "state/people/TeamsManager.h"

#include "core/LoadingManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(TeamsManager)
ZK_STARTUP(CGGetTeamDataReq, GCGetTeamDataRsp)

void TeamsManager::registerAll(bool isRegister) {
    registerCmd(&TeamsManager::onGCGetTeamDataRsp, isRegister);
    registerCmd(&TeamsManager::onGCUpdateTeamDataNotify, isRegister);
    registerCmd(&TeamsManager::onGCCreateTeamRsp, isRegister);
    registerCmd(&TeamsManager::onGCJoinTeamNotify, isRegister);
    registerCmd(&TeamsManager::onGCQuitTeamNotify, isRegister);
    registerCmd(&TeamsManager::onGCDeleteMemberTeamNotify, isRegister);
    registerCmd(&TeamsManager::onGCLeaderChangeNotify, isRegister);
}

void TeamsManager::take(const std::optional<TeamData>& team) {
    // A message without a team leaves the present one alone. The team is emptied by remove() or
    // clear().
    if (team) _team = *team;
}

void TeamsManager::onGCJoinTeamNotify(const GCJoinTeamNotify& notify) {
    // Erasing first keeps one entry for each player when a member is reported again; the newer
    // data wins and moves to the end.
    std::erase_if(_team.memberList,
                  [&](const TeamMember& member) { return member.playerId == notify.member.playerId; });
    _team.memberList.push_back(notify.member);
}

void TeamsManager::remove(const PlayerId& playerId) {
    // When the player himself goes, the whole team goes with him, the leader's id included.
    if (playerId == the<RoleManager>().getPlayerId()) _team = {};
    else std::erase_if(_team.memberList, [&](const TeamMember& member) { return member.playerId == playerId; });
}

bool TeamsManager::isLeader() const { return hasTeam() && _team.leaderId == the<RoleManager>().getPlayerId(); }

bool TeamsManager::isFollowingLeader() const {
    const TeamMember* own = getMemberInfo(the<RoleManager>().getPlayerId());
    // The leader never counts as following, even if his own entry is marked so.
    return own && own->isFollowing && !isLeader();
}

const TeamMember* TeamsManager::getMemberInfo(const PlayerId& playerId) const {
    auto found = std::find_if(_team.memberList.begin(), _team.memberList.end(),
                              [&](const TeamMember& member) { return member.playerId == playerId; });
    return found == _team.memberList.end() ? nullptr : &*found;
}

// The player himself doesn't count: 4 members give 3 times TeamExpForEach, and 1 or none gives 0.
int TeamsManager::getExpAddition() const { return std::max(0, getMemberCount() - 1) * TeamExpForEach; }
bool TeamsManager::isCanTeamsScene() const { return the<CopyManager>().canJoinTeamCopy(); }
std::vector<std::string> TeamsManager::getTeamsTagCfg() const { return {"好友", "仙盟", "附近"}; }

} // namespace zk
