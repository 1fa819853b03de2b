/*
 * Holds one TeamData and derives every answer about the team from it at the time of the call. An
 * empty member list is the sign for having no team, so there is no flag that could disagree with
 * it. The short handlers here write straight into the same data or pass it to take() and remove().
 */
#pragma once
#include "core/Processable.h"
#include "protocol/Team.h"

namespace zk {

// The player's team in the open world.
class TeamsManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _team = {}; }

    const TeamData& getTeamData() const { return _team; } // without members when he has none
    int getMemberCount() const { return int(_team.memberList.size()); }
    const PlayerId& getLeaderId() const { return _team.leaderId; }
    bool hasTeam() const { return !_team.memberList.empty(); }
    bool isLeader() const;
    bool isFollowingLeader() const;
    const TeamMember* getMemberInfo(const PlayerId& playerId) const;
    // Null without a team, or when the list has no entry for the leader.
    const TeamMember* getTeamLeaderInfo() const { return getMemberInfo(_team.leaderId); }
    int getExpAddition() const; // percent
    bool isCanTeamsScene() const;
    std::vector<std::string> getTeamsTagCfg() const;

private:
    void onGCGetTeamDataRsp(const GCGetTeamDataRsp& answer) { take(answer.teamData); }
    void onGCUpdateTeamDataNotify(const GCUpdateTeamDataNotify& notify) { take(notify.teamData); }
    // This answer brings its team without an optional, so it needs no take().
    void onGCCreateTeamRsp(const GCCreateTeamRsp& answer) { _team = answer.teamData; }
    void onGCJoinTeamNotify(const GCJoinTeamNotify& notify);
    void onGCQuitTeamNotify(const GCQuitTeamNotify& notify) { remove(notify.playerId); }
    void onGCDeleteMemberTeamNotify(const GCDeleteMemberTeamNotify& notify) { remove(notify.playerId); }
    // The members stay as they are, and isLeader() follows the new id at once.
    void onGCLeaderChangeNotify(const GCLeaderChangeNotify& notify) { _team.leaderId = notify.leaderId; }
    void take(const std::optional<TeamData>& team);
    void remove(const PlayerId& playerId);

    TeamData _team;
};
using TeamManager = TeamsManager;

} // namespace zk
