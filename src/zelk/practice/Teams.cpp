#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Company.h"
#include "practice/People.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "protocol/Team.h"
#include "tables/Copy.h"

#include <algorithm>
#include <utility>

// Teams of the open world. People join a new one after a while, and who joins any finds one.
namespace zk {
namespace {

constexpr std::size_t Seats = 3;
constexpr int JoinAfter = 4; // seconds from one to the next
constexpr int TeamFull = 117001;
constexpr const char* Call = "快来加入我的队伍！打开“队伍”，点快速加入就能找到我。";

struct Joining {
    int people = 0, wait = 0;        // who will still come, and seconds until the next does
    std::vector<PlayerId> invited{}; // who come before others
};

struct LeftTeam {
    PlayerId mate{}; // another player of it
    double at = 0;
};
struct TeamInvitation {
    PlayerId from{}; // the last player who has invited him
};

TeamMember memberOf(const RoleRecord& role, int sceneId) {
    return {role.playerId, role.roleName, role.career, role.level, role.power, sceneId};
}
int sceneOf(const PracticePlayer& player) { return int(player.prop(RoleProp::sceneId)); }
TeamMember memberOf(const PracticePlayer& player) { return memberOf(player.role, sceneOf(player)); }

bool isIn(const TeamData& team, const PlayerId& playerId) {
    return std::ranges::count(team.memberList, playerId, &TeamMember::playerId) > 0;
}

// All players of a team know the same of it.
template <class Message> void change(PracticeServer& server, const TeamData& team, const Message& news) {
    practiceEach(
        server, [&](PracticePlayer& one) { return isIn(team, one.role.playerId); },
        [&](PracticePlayer& one) { one.data<TeamData>() = team, one.send(news); });
}

void join(PracticeServer& server, TeamData team, const TeamMember& member) {
    team.memberList.push_back(member);
    change(server, team, GCJoinTeamNotify{member});
}

template <class News> void leave(PracticePlayer& player, const PlayerId& playerId, const News& news) {
    TeamData team = player.data<TeamData>();
    if (!isIn(team, playerId)) return;
    change(player.server, team, news);
    if (PracticePlayer* gone = player.server.player(playerId)) gone->data<TeamData>() = {};
    std::erase_if(team.memberList, [&](const TeamMember& member) { return member.playerId == playerId; });
    bool isLed = team.memberList.empty() || team.leaderId != playerId;
    if (!isLed) // a player rather than one of the people
        team.leaderId = std::ranges::max_element(team.memberList, {}, [&](const TeamMember& member) {
                            return player.server.player(member.playerId) != nullptr;
                        })->playerId;
    practiceEach(
        player.server, [&](PracticePlayer& one) { return isIn(team, one.role.playerId); },
        [&](PracticePlayer& one) { one.data<TeamData>() = team; });
    if (!isLed) change(player.server, team, GCLeaderChangeNotify{team.leaderId});
}

// Another player's that has a place left, best of him who has invited this one, or one of people.
TeamData anyTeam(PracticePlayer& player) {
    TeamData found;
    const PlayerId& host = player.data<TeamInvitation>().from;
    practiceEach(
        player.server,
        [&](PracticePlayer& one) {
            const TeamData& team = one.data<TeamData>();
            return team.leaderId == one.role.playerId && !team.memberList.empty() && team.memberList.size() < Seats;
        },
        [&](PracticePlayer& one) {
            if (!isIn(found, host)) found = one.data<TeamData>();
        });
    if (!found.memberList.empty()) return found;
    TeamMember leader = memberOf(practicePerson(randomInt(1, PracticePeople)), sceneOf(player));
    return {leader.playerId, {leader}};
}

} // namespace

// Two keep a new player company: one is with him, the other one elsewhere.
ZK_NEW_ROLE {
    player.data<TeamData>() = {
        player.role.playerId,
        {memberOf(player), memberOf(practicePerson(Luo), sceneOf(player)), memberOf(practicePerson(Jiang), 1003)}};
}

// Who goes leaves other players to themselves, and finds them again if he comes back soon; people wait for him.
ZK_ON_LEAVE {
    const PlayerId& id = player.role.playerId;
    TeamData& team = player.data<TeamData>();
    auto mate = std::ranges::find_if(team.memberList, [&](const TeamMember& member) {
        return member.playerId != id && player.server.roleOf(member.playerId);
    });
    if (mate == team.memberList.end()) return;
    player.data<LeftTeam>() = {mate->playerId, the<Clock>().now()};
    leave(player, id, GCQuitTeamNotify{id});
    team = {};
}
ZK_ON_ENTER {
    constexpr double Soon = 300;
    LeftTeam left = std::exchange(player.data<LeftTeam>(), {});
    bool isSoon = !left.mate.empty() && the<Clock>().now() - left.at < Soon;
    if (PracticePlayer* mate = isSoon ? player.server.player(left.mate) : nullptr) {
        const TeamData& team = mate->data<TeamData>();
        if (!team.memberList.empty() && team.memberList.size() < Seats) join(player.server, team, memberOf(player));
    }
    player.send(GCUpdateTeamDataNotify{player.data<TeamData>()});
}

// Players walk about and grow; people stay as they are.
static TeamData teamNow(PracticePlayer& player) {
    TeamData team = player.data<TeamData>();
    for (TeamMember& member : team.memberList)
        if (const PracticePlayer* one = player.server.player(member.playerId)) {
            int isFollowing = member.isFollowing;
            member = memberOf(*one);
            member.isFollowing = isFollowing;
        }
    return team;
}
ZK_ANSWER(CGGetTeamDataReq) { player.send(GCGetTeamDataRsp{player.data<TeamData>() = teamNow(player)}); }

ZK_ANSWER(CGLeadingSettingReq) {
    TeamData team = player.data<TeamData>();
    for (TeamMember& member : team.memberList)
        if (member.playerId == player.role.playerId) member.isFollowing = request.isFollowing == 1;
    change(player.server, team, GCUpdateTeamDataNotify{team});
    player.send(GCLeadingSettingRsp{});
}

ZK_ANSWER(CGCreateTeamReq) {
    TeamData& team = player.data<TeamData>();
    if (!team.memberList.empty()) return player.send(GCUpdateTeamDataNotify{team});
    team = {player.role.playerId, {memberOf(player)}};
    player.data<Joining>() = {int(Seats) - 1, JoinAfter};
    player.send(GCCreateTeamRsp{team});
}

ZK_ANSWER(CGApplyJoinReq) {
    if (player.data<TeamData>().memberList.empty()) join(player.server, anyTeam(player), memberOf(player));
    player.send(GCUpdateTeamDataNotify{player.data<TeamData>()});
}

// The world hears that he looks for companions.
ZK_ANSWER(CGTeamBroadcastReq) {
    const auto& members = player.data<TeamData>().memberList;
    if (members.empty() || members.size() >= Seats) return;
    const CopyConfig* copy = require<CopyConfig>().find(request.copyId);
    practiceTellAll(player.server, GCChatWordNotify{.channel = ENUM::CHAT_CHANNEL::WORLD,
                                                    .playerInfo = practiceInfo(player),
                                                    .message = (copy ? "“" + copy->name + "”缺人，" : "") + Call});
    player.data<Joining>() = {int(Seats) - 1, JoinAfter};
}

// People come; a player reads about it, and nobody takes his seat meanwhile but who has been invited, too.
ZK_ANSWER(CGInviteTeamReq) {
    const TeamData& team = player.data<TeamData>();
    Joining& joining = player.data<Joining>();
    if (team.memberList.empty() || isIn(team, request.playerId)) return;
    if (team.memberList.size() >= Seats) return player.error(TeamFull);
    if (practicePersonNumber(request.playerId)) {
        joining.invited.push_back(request.playerId);
        joining.people = std::max(joining.people, int(joining.invited.size())), joining.wait = 1;
    } else if (PracticePlayer* other = player.server.player(request.playerId);
               other && !practiceIsShutOut(player, request.playerId)) {
        joining.people = int(joining.invited.size());
        other->data<TeamInvitation>().from = player.role.playerId;
        other->send(GCChatWordNotify{.channel = ENUM::CHAT_CHANNEL::PM,
                                     .playerInfo = practiceInfo(player),
                                     .toPlayer = practiceInfo(*other),
                                     .message = Call});
    }
}

ZK_ANSWER(CGQuitTeamReq) { leave(player, player.role.playerId, GCQuitTeamNotify{player.role.playerId}); }

ZK_ANSWER(CGDeleteMemberTeamReq) {
    if (player.data<TeamData>().leaderId != player.role.playerId || request.playerId == player.role.playerId) return;
    player.data<Joining>() = {};
    leave(player, request.playerId, GCDeleteMemberTeamNotify{request.playerId});
}

// Who has grown is told to his team, whose windows show how strong each is.
static void tellGrowth(PracticePlayer& player) {
    const auto& members = player.data<TeamData>().memberList;
    auto own = std::ranges::find(members, player.role.playerId, &TeamMember::playerId);
    if (own == members.end() || (own->power == player.role.power && own->level == player.role.level)) return;
    TeamData team = teamNow(player);
    change(player.server, team, GCUpdateTeamDataNotify{team});
}

ZK_ON_SECOND {
    tellGrowth(player);
    Joining& joining = player.data<Joining>();
    if (joining.people <= 0 || --joining.wait > 0) return;
    const TeamData& team = player.data<TeamData>();
    if (team.memberList.empty() || team.memberList.size() >= Seats) return void(joining = {});
    --joining.people, joining.wait = JoinAfter;
    auto& invited = joining.invited;
    int number = invited.empty() ? randomInt(1, PracticePeople) : practicePersonNumber(invited.front());
    if (!invited.empty()) invited.erase(invited.begin());
    TeamMember next = memberOf(practicePerson(number), sceneOf(player));
    while (isIn(team, next.playerId)) // there are more people than seats
        next = memberOf(practicePerson(randomInt(1, PracticePeople)), sceneOf(player));
    join(player.server, team, next);
}

} // namespace zk
