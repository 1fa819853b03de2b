/*
 * Keeps the rooms in which up to three members gather for a team copy, from their opening to the
 * start. The rooms are shared by the whole server, while each player's RoomSeat holds the id of
 * his own; seat and leave change both together, and the handlers rely on that. Requests open, join
 * and leave rooms, invite others and set who is ready. Once a second the first player of a room
 * lets letPeopleAct fill free seats and, where a person is captain, counts down to the start.
 * start then closes the room and hands its members to practiceStartTeam.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Company.h"
#include "practice/Copies.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/TeamCopies.h"
#include "protocol/Chat.h"
#include "protocol/CopyRoom.h"
#include "protocol/GameEnum.h"
#include "protocol/Team.h"

#include <algorithm>
#include <utility>

// TeamRooms in which players gather for a team copy. People of the practice game have rooms of their own, and fill the
// seats that nobody else takes.
namespace zk {
namespace {

constexpr std::size_t Seats = 3;
// The first is the pause after an invitation, or when a free seat is being kept; the second starts
// anew whenever somebody comes or goes; the third is how long a full and ready room waits for a
// captain who is a person.
constexpr int ComesAfter = 2, JoinsAfter = 5, StartsAfter = 3; // seconds
constexpr int ChoosesFor = 12, ReadsFor = 25; // seconds that nobody else comes while a player is invited
constexpr double Looks = 30;                  // seconds that a seat is kept for who looks at the rooms
// The codes go up by one from RoomFull, so a new one belongs at the end, or those after it would
// change.
enum Error : int { RoomFull = 117001, RoomGone, TooWeak, NotReady };

// A room whose captain is a player has at least one player in it. One whose captain is a person
// may have none, and then no time passes in it.
struct TeamRoom {
    CopyRoomData data{};
    std::vector<PlayerId> coming{}; // people who were invited
    int wait = JoinsAfter;          // seconds until the next one comes
    int startsIn = 0;               // where the captain is played by the server
};
struct TeamRooms {
    std::map<int, TeamRoom> all{};
    // Ids only go up and start at 1. A 0 in RoomSeat therefore means no room, and an id that has
    // been closed never leads into a later room.
    int last = 0;
};
// It is mostly replaced as a whole, so taking a seat also ends his looking at the rooms of a copy.
struct RoomSeat {
    int roomId = 0, looksAt = 0; // a copy
    double lookedAt = 0;
    int lost = 0; // the copy of his room when his connection broke
};

std::map<int, TeamRoom>& roomsOf(PracticeServer& server) { return server.common.data<TeamRooms>().all; }
// Nothing for a player without a room, and also if the id that he holds is no longer in the map.
TeamRoom* roomOf(PracticePlayer& player) {
    auto found = roomsOf(player.server).find(player.data<RoomSeat>().roomId);
    return found == roomsOf(player.server).end() ? nullptr : &found->second;
}
bool isPerson(const PlayerId& playerId) { return practicePersonNumber(playerId) > 0; }
// Points into the member list, so it must not be kept while members are added or removed.
CopyRoomMember* memberOf(TeamRoom& room, const PlayerId& playerId) {
    auto found = std::ranges::find(room.data.memberList, playerId, &CopyRoomMember::playerId);
    return found == room.data.memberList.end() ? nullptr : &*found;
}
bool isFull(const TeamRoom& room) { return room.data.memberList.size() >= Seats; }

// In the order of their seats, without people and without players whom the server can't find. It
// may be empty.
std::vector<PracticePlayer*> playersIn(PracticeServer& server, const TeamRoom& room) {
    std::vector<PracticePlayer*> players;
    for (const CopyRoomMember& member : room.data.memberList)
        if (PracticePlayer* player = isPerson(member.playerId) ? nullptr : server.player(member.playerId))
            players.push_back(player);
    return players;
}
template <class Message> void tell(PracticeServer& server, const TeamRoom& room, const Message& message) {
    for (PracticePlayer* player : playersIn(server, room)) player->send(message);
}

CopyRoomMember seatOf(const RoleRecord& role, int state) {
    return {role.playerId, role.roleName, role.career, role.power, state};
}
// People are about as strong as who plays with them.
RoleRecord personFor(const PlayerId& playerId, std::int64_t power) {
    // Between 85 and 124 percent of the player's power, fixed by the person's number: for 12345
    // and number 7 it is 123 * 92 = 11316. Nobody falls below the power that he has of himself.
    int number = practicePersonNumber(playerId);
    RoleRecord role = practicePerson(number);
    role.power = std::max(role.power, power / 100 * (85 + number % 40));
    return role;
}

// ---- coming and going

TeamRoom& open(PracticeServer& server, int copyId, const CopyRoomMember& captain, std::int64_t limitPower) {
    // Only makes the room. If the captain is a player, the caller has to set his RoomSeat and send
    // him the room.
    TeamRooms& rooms = server.common.data<TeamRooms>();
    int id = ++rooms.last;
    TeamRoom& room = rooms.all[id];
    room.data = {id, copyId, captain.playerId, limitPower, {captain}};
    return room;
}

// The others hear of the newcomer before he is in the list, so he gets no news of himself but the
// whole room afterwards. Whether a seat is free must have been checked by the caller.
void seat(PracticeServer& server, TeamRoom& room, const CopyRoomMember& member) {
    tell(server, room, GCCopyRoomJoinNotify{room.data.copyId, member});
    room.data.memberList.push_back(member);
    room.wait = JoinsAfter, room.startsIn = 0;
    PracticePlayer* player = isPerson(member.playerId) ? nullptr : server.player(member.playerId);
    if (!player) return;
    player->data<RoomSeat>() = {.roomId = room.data.roomId};
    player->send(GCCopyRoomInfoNotify{room.data});
}

// A captain who goes leaves the room to the next player; without players it is closed.
void leave(PracticeServer& server, int roomId, const PlayerId& playerId, bool isKicked = false) {
    auto found = roomsOf(server).find(roomId);
    // Does nothing for an unknown room or for who isn't in it, so callers may pass a room id of 0
    // and needn't check a player who is to be kicked.
    if (found == roomsOf(server).end() || !memberOf(found->second, playerId)) return;
    TeamRoom& room = found->second;
    // Told while he is still on the list, so that he learns of it, too.
    if (isKicked) tell(server, room, GCCopyRoomKickNotify{room.data.copyId, playerId});
    else tell(server, room, GCCopyRoomExitNotify{room.data.copyId, playerId});
    if (PracticePlayer* player = isPerson(playerId) ? nullptr : server.player(playerId)) player->data<RoomSeat>() = {};
    std::erase_if(room.data.memberList, [&](const CopyRoomMember& member) { return member.playerId == playerId; });
    room.wait = JoinsAfter, room.startsIn = 0;
    std::vector<PracticePlayer*> players = playersIn(server, room);
    // The room is gone after this, so nothing below may run. With a person as captain it stays
    // open for other players.
    if (players.empty() && !isPerson(room.data.captainId)) return void(roomsOf(server).erase(found));
    if (room.data.captainId != playerId) return;
    // There is a player at the front: the captain who goes is a player himself, as a person in
    // that place can't be kicked, and a room left without players was closed above.
    room.data.captainId = players.front()->role.playerId;
    tell(server, room, GCCopyRoomInfoNotify{room.data});
}

// All refusals come before he gives up his old seat, so who is turned away keeps it. The room must
// not be the one in which he sits, since leaving that might close it.
void enter(PracticePlayer& player, TeamRoom& room) {
    const CopyConfig* cfg = require<CopyConfig>().find(room.data.copyId);
    if (int refusal = cfg ? practiceTeamRefusal(player, *cfg) : int(RoomGone)) return player.error(refusal);
    if (isFull(room)) return player.error(RoomFull);
    if (player.role.power < room.data.limitPower) return player.error(TooWeak);
    leave(player.server, player.data<RoomSeat>().roomId, player.role.playerId);
    seat(player.server, room, seatOf(player.role, 0));
}

// ---- people

// Nobody sits in two rooms.
PlayerId freePerson(PracticeServer& server, int number) {
    // Searches from the given number onwards and wraps around, so any number from 0 up will do; 5
    // begins with person 6. If everybody has a seat, it is the first person after all.
    for (int i = 0; i < PracticePeople; ++i) {
        PlayerId id = practicePersonId((number + i) % PracticePeople + 1);
        if (std::ranges::none_of(roomsOf(server), [&](auto& entry) { return memberOf(entry.second, id); })) return id;
    }
    return practicePersonId(1);
}

// Each copy has two rooms of theirs with a free seat, and a full one.
void openPeoplesRooms(PracticePlayer& player, int copyId) {
    PracticeServer& server = player.server;
    // Indexed by the number of members, hence one more than there are seats.
    int sizes[Seats + 1] = {};
    for (const auto& [id, room] : roomsOf(server))
        if (room.data.copyId == copyId && isPerson(room.data.captainId)) ++sizes[room.data.memberList.size()];
    // They are ready from the start. Each is put into a room before the next is looked for, so
    // that freePerson passes him over.
    auto person = [&](int number) { return seatOf(personFor(freePerson(server, number), player.role.power), 1); };
    int first = copyId % 100000; // other people in each copy
    for (int size = 1; size <= int(Seats); ++size) {
        // Only the sizes that are missing are opened: with rooms of 1 and 3 members it adds one of
        // 2. When somebody joins a room its size changes, and a later request fills the gap.
        if (sizes[size]) continue;
        // The numbers depend on copy and size, so that the rooms begin with different people: for
        // first 12 and size 2 the search for the captain starts at 146, that for the other member
        // at 95.
        TeamRoom& room = open(server, copyId, person(first * 7 + size * 31), 0);
        for (int i = 1; i < size; ++i) room.data.memberList.push_back(person(first * 5 + size * 17 + i));
    }
}

bool isSeatKept(PracticeServer& server, const TeamRoom& room) {
    std::size_t looking = 0;
    practiceEach(server, [&](PracticePlayer& one) {
        const RoomSeat& seat = one.data<RoomSeat>();
        looking += !seat.roomId && seat.looksAt == room.data.copyId && the<Clock>().running() - seat.lookedAt < Looks;
    });
    // With 2 seats free and 1 player looking, one may still be given away; with 1 free and 1
    // looking it is kept. The list must not exceed the seats, since the difference is unsigned.
    return Seats - room.data.memberList.size() <= looking;
}

// One step a second at most: a person gets ready, or a new one comes. It needs a player in the
// room, whose power sets that of the newcomers.
void letPeopleAct(PracticeServer& server, TeamRoom& room) {
    for (CopyRoomMember& member : room.data.memberList)
        if (isPerson(member.playerId) && !member.state) {
            // Returns after the first one, so several people get ready one after another and not
            // all at once.
            member.state = 1;
            return tell(server, room, GCCopyRoomReadyNotify{room.data.copyId, member.playerId, 1});
        }
    if (isFull(room)) return room.coming.clear();
    if (--room.wait > 0) return;
    // Holds only when nobody sits down now, since seat sets the longer pause.
    room.wait = ComesAfter;
    std::int64_t power = playersIn(server, room).front()->role.power;
    if (!room.coming.empty()) {
        PlayerId next = room.coming.front();
        room.coming.erase(room.coming.begin());
        // Somebody who was invited may have got a seat here in the meantime. Those who were
        // invited don't heed the seats kept for players who are looking.
        if (!memberOf(room, next)) seat(server, room, seatOf(personFor(next, power), 0));
    } else if (!isSeatKept(server, room)) {
        seat(server, room, seatOf(personFor(freePerson(server, randomInt(0, PracticePeople)), power), 0));
    }
}

// ---- the start

bool isEverybodyReady(const TeamRoom& room) {
    // The captain shows that he is ready by starting, so his own state doesn't count.
    return std::ranges::all_of(room.data.memberList, [&](const CopyRoomMember& member) {
        return member.state > 0 || member.playerId == room.data.captainId;
    });
}

// Who can't go leaves the room, and nobody is pulled in without him.
void start(PracticeServer& server, TeamRoom& room) {
    const CopyConfig* cfg = require<CopyConfig>().find(room.data.copyId);
    std::vector<PracticePlayer*> players = playersIn(server, room);
    if (!cfg || players.empty()) return;
    // One refusal stops the start for all. Only the first player who can't go is removed, and the
    // others stay in the room and can try again.
    for (PracticePlayer* player : players)
        if (int refusal = practiceTeamRefusal(*player, *cfg)) {
            player->error(refusal);
            return leave(server, room.data.roomId, player->role.playerId);
        }
    // Gathered before the room is erased, as its member list goes with it. The players must have
    // no seat by the time the team starts.
    std::vector<PlayerId> people;
    for (const CopyRoomMember& member : room.data.memberList)
        if (isPerson(member.playerId)) people.push_back(member.playerId);
    for (PracticePlayer* player : players) {
        player->data<RoomSeat>() = {};
        player->send(GCCopyRoomStartNotify{});
    }
    roomsOf(server).erase(room.data.roomId);
    practiceStartTeam(players, people, *cfg);
}

} // namespace

ZK_ANSWER(CGCopyRoomListReq) {
    if (!require<CopyConfig>().find(request.copyId)) return;
    RoomSeat& own = player.data<RoomSeat>();
    // Renewed with each request for the list, so a seat is kept for as long as he goes on looking.
    // For a player who has a room it has no effect.
    own.looksAt = request.copyId, own.lookedAt = the<Clock>().running();
    openPeoplesRooms(player, request.copyId);
    GCCopyRoomListRsp answer{request.copyId, {}};
    for (const auto& [id, room] : roomsOf(player.server)) {
        if (room.data.copyId != request.copyId) continue;
        const auto& members = room.data.memberList;
        // Not checked, because the captain is always in the list of his room: open puts him there,
        // and leave names another when he goes.
        const CopyRoomMember& captain = *std::ranges::find(members, room.data.captainId, &CopyRoomMember::playerId);
        answer.roomList.push_back({id, captain.playerId, captain.career, captain.playerName, int(members.size())});
    }
    // False sorts before true, so the rooms of players come first. Within each group the order by
    // id stays.
    std::ranges::stable_sort(answer.roomList, {}, [](const CopyRoomRow& row) { return isPerson(row.captainId); });
    player.send(answer);
}

// A second tap makes no second room.
ZK_ANSWER(CGCopyRoomCreateReq) {
    const CopyConfig* cfg = require<CopyConfig>().find(request.copyId);
    TeamRoom* own = roomOf(player);
    if (own && own->data.copyId == request.copyId) {
        // The captain may change the power that he asks for by creating the room again; a negative
        // one counts as 0. Another member just gets the room as it is.
        if (own->data.captainId == player.role.playerId)
            own->data.limitPower = std::max<std::int64_t>(0, request.power);
        return player.send(GCCopyRoomInfoNotify{own->data});
    }
    // Checked before he leaves his old room, so that he doesn't lose it to a request that fails.
    if (int refusal = cfg ? practiceTeamRefusal(player, *cfg) : int(RoomGone)) return player.error(refusal);
    leave(player.server, player.data<RoomSeat>().roomId, player.role.playerId);
    TeamRoom& room =
        open(player.server, request.copyId, seatOf(player.role, 1), std::max<std::int64_t>(0, request.power));
    // open doesn't do this for him, and without it roomOf wouldn't find his room.
    player.data<RoomSeat>() = {.roomId = room.data.roomId};
    player.send(GCCopyRoomInfoNotify{room.data});
}

// Any room is one of a player's before one of the practice game's people.
ZK_ANSWER(CGCopyRoomQuickJoinReq) {
    // Who already has such a room is shown it again. This also keeps enter from being called for
    // the room in which he sits.
    if (TeamRoom* own = roomOf(player);
        own && (own->data.copyId == request.copyId || own->data.roomId == request.roomId))
        return player.send(GCCopyRoomInfoNotify{own->data});
    auto& rooms = roomsOf(player.server);
    if (request.roomId) {
        auto found = rooms.find(request.roomId);
        return found == rooms.end() ? player.error(RoomGone) : enter(player, found->second);
    }
    openPeoplesRooms(player, request.copyId);
    TeamRoom* best = nullptr;
    for (auto& [id, room] : rooms) {
        if (room.data.copyId != request.copyId || isFull(room) || room.data.limitPower > player.role.power) continue;
        // The first room that fits is replaced only when it is a person's and the new one a
        // player's. Among equals the lowest id wins, that is the room opened first.
        if (!best || (isPerson(best->data.captainId) && !isPerson(room.data.captainId))) best = &room;
    }
    if (best) enter(player, *best);
}

ZK_ANSWER(CGCopyRoomExitReq) { leave(player.server, player.data<RoomSeat>().roomId, player.role.playerId); }

ZK_ANSWER(CGCopyRoomKickReq) {
    TeamRoom* room = roomOf(player);
    // Only the captain may do this, and not to himself. Whether the other is in this room is
    // checked by leave.
    if (room && room->data.captainId == player.role.playerId && request.playerId != player.role.playerId)
        leave(player.server, room->data.roomId, request.playerId, true);
}

ZK_ANSWER(CGCopyRoomReadyReq) {
    TeamRoom* room = roomOf(player);
    if (!room) return;
    int state = request.state > 0;
    // He is surely in the list, because his RoomSeat and the members change together. Any change
    // starts the countdown of a person's room anew.
    memberOf(*room, player.role.playerId)->state = state;
    room->startsIn = 0;
    tell(player.server, *room, GCCopyRoomReadyNotify{room->data.copyId, player.role.playerId, state});
}

ZK_ANSWER(CGCopyRoomStartReq) {
    TeamRoom* room = roomOf(player);
    if (!room || room->data.captainId != player.role.playerId) return;
    // The room need not be full: a captain who is alone in it can start, too.
    if (!isEverybodyReady(*room)) return player.error(NotReady);
    start(player.server, *room);
}

// ---- inviting

ZK_ANSWER(CGCopyRoomInviteListReq) {
    // Opening the list gives him 12 seconds in which nobody takes the seat that he wants to offer.
    if (TeamRoom* room = roomOf(player)) room->wait = ChoosesFor;
    GCCopyRoomInviteListRsp lists;
    const auto& team = player.data<TeamData>().memberList; // for which he asks without a copy
    // Members of his present team are left out only when the request names no copy. The power
    // asked for applies to everybody in the three lists.
    auto add = [&](std::vector<CopyRoomInvitee>& list, const RoleRecord& role) {
        if (!request.copyId && std::ranges::count(team, role.playerId, &TeamMember::playerId)) return;
        if (role.power >= request.power) list.push_back({role.playerId, role.roleName, role.level, role.power});
    };
    practiceEach(
        player.server, [&](PracticePlayer& one) { return &one != &player && !one.data<RoomSeat>().roomId; },
        [&](PracticePlayer& one) { add(lists.nearList, one.role); });
    // Six people so that the list isn't empty on a quiet server, with the numbers 3, 12, 21 and so
    // on up to 48.
    for (int i = 0; i < 6; ++i) add(lists.nearList, personFor(practicePersonId(3 + i * 9), player.role.power));
    // People must be about at the moment, players must be found on the server and have no room.
    auto addWhoIsFree = [&](std::vector<CopyRoomInvitee>& list, const PlayerId& id) {
        if (int number = practicePersonNumber(id)) {
            if (practiceIsPersonHere(number)) add(list, personFor(id, player.role.power));
        } else if (PracticePlayer* one = player.server.player(id); one && !one->data<RoomSeat>().roomId)
            add(list, one->role);
    };
    for (const PlayerId& id : practiceFriends(player)) addWhoIsFree(lists.friendList, id);
    if (PracticeGuild* guild = practiceGuild(player))
        for (const auto& [id, member] : guild->record().memberList)
            if (lists.gangMemberList.size() < 8) addWhoIsFree(lists.gangMemberList, id);
    player.send(lists);
}

// Says that he is waiting in this copy and asks the reader to join the team quickly.
static std::string callTo(const CopyConfig& copy) { return "我在“" + copy.name + "”等你，快来加入队伍！"; }

// People come; a player reads about it.
ZK_ANSWER(CGCopyRoomInviteReq) {
    TeamRoom* room = roomOf(player);
    const CopyConfig* cfg = room ? require<CopyConfig>().find(room->data.copyId) : nullptr;
    if (!cfg) return;
    if (isPerson(request.playerId)) {
        // Only the first invitation sets the pause. Otherwise each further one would put off those
        // who are already on their way.
        if (room->coming.empty()) room->wait = ComesAfter;
        return room->coming.push_back(request.playerId);
    }
    PracticePlayer* other = player.server.player(request.playerId);
    if (!other || practiceIsShutOut(player, request.playerId)) return;
    // Time to read and come before others fill the room. Nothing else holds the seat for him.
    room->wait = ReadsFor;
    other->send(GCChatWordNotify{.channel = ENUM::CHAT_CHANNEL::PM,
                                 .playerInfo = practiceInfo(player),
                                 .toPlayer = practiceInfo(*other),
                                 .message = callTo(*cfg)});
}

ZK_ANSWER(CGCopyRoomBroadcastReq) {
    TeamRoom* room = roomOf(player);
    const CopyConfig* cfg = room ? require<CopyConfig>().find(room->data.copyId) : nullptr;
    if (!cfg) return;
    practiceTellAll(player.server, GCChatWordNotify{.channel = ENUM::CHAT_CHANNEL::WORLD,
                                                    .playerInfo = practiceInfo(player),
                                                    .message = callTo(*cfg)});
    // The call also brings one person, who is queued like somebody invited and comes when the
    // pause is over.
    room->wait = ComesAfter;
    room->coming.push_back(freePerson(player.server, randomInt(0, PracticePeople)));
}

// ---- time

// The first player in a room lets time pass for all in it.
ZK_ON_SECOND {
    TeamRoom* room = roomOf(player);
    if (!room || playersIn(player.server, *room).front() != &player) return;
    letPeopleAct(player.server, *room);
    if (!isPerson(room->data.captainId) || !isFull(*room) || !isEverybodyReady(*room)) return;
    if (++room->startsIn >= StartsAfter) start(player.server, *room);
}

// The copy is read before leave, which clears his RoomSeat and may close the room, and is written
// back afterwards so that he can be told when he returns.
ZK_ON_LEAVE {
    const TeamRoom* room = roomOf(player);
    int lost = room ? room->data.copyId : 0;
    leave(player.server, player.data<RoomSeat>().roomId, player.role.playerId);
    player.data<RoomSeat>() = {.lost = lost};
}
// Who comes back learns that his seat is gone.
ZK_ON_ENTER {
    if (int copyId = std::exchange(player.data<RoomSeat>().lost, 0))
        player.send(GCCopyRoomExitNotify{copyId, player.role.playerId});
}

} // namespace zk
