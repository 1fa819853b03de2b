/*
 * Keeps a seat for each player, in which he gets ready, invites his spouse and waits at the gate.
 * The ready and invite requests fill the seats, the begin request checks both sides and opens the
 * gate for some seconds, and the entrance takes them in once nobody is waited for any more. A
 * spouse who is no player stands in the inviter's seat as hasPerson. The tick lets such a spouse
 * arrive and closes the gate again.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/Fight.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "practice/TeamCopies.h"
#include "protocol/CopyDef.h"
#include "protocol/Love.h"

#include <algorithm>

// The copy that husband and wife enter together. Each gets ready on his screen, or is invited; after the countdown of
// both clients they go in as a team.
namespace zk {
namespace {

enum Invited : int { // as the texts tell them
    // These go to the client in the echo of an invitation, counted from 1 to TooOften = 9, so a
    // new one put in between would shift those after it.
    Asked = 1,
    Away,
    InCopy,
    CantEnter,
    IsReady,
    TooLow,
    NoEntries,
    Refuses,
    TooOften,
};
constexpr double InviteEvery = 10;              // seconds
constexpr int ComesAfter = 2, GateOpenFor = 10; // the same

struct CoupleSeat {
    bool isReady = false;   // in the team
    bool hasPerson = false; // with a spouse who is no player
    int personComesIn = 0;  // seconds
    // Far enough in the past that the first invitation passes the wait of InviteEvery.
    double invitedAt = -1e9;
    int begun = 0;         // seconds that he still may enter
    bool isAtGate = false; // and waits for the other
};

const CopyConfig& cfg() { return rowOrNone<CopyConfig>(CopyDef::LOVE_ID); }
CoupleSeat& seatOf(PracticePlayer& player) { return player.data<CoupleSeat>(); }
bool isInCopy(PracticePlayer& player) { return player.data<PracticeFight>().copyId != 0; }

MarryCopyPlayer recordOf(const RoleRecord& role) { return {role.playerId, role.roleName, role.power, role.career}; }

void tellTeam(PracticePlayer& player) {
    GCMarryCopyDataNotify team;
    PracticePlayer* spouse = practiceSpouseHere(player);
    // A player who is here and ready comes first; with neither kind of spouse the list goes out
    // empty.
    if (spouse && seatOf(*spouse).isReady) team.otherPlayerData = {recordOf(spouse->role)};
    else if (seatOf(player).hasPerson)
        team.otherPlayerData = {recordOf(practiceRole(player.server, practiceSpouse(player)))};
    player.send(team);
}
void tellBoth(PracticePlayer& player) {
    PracticePlayer* spouse = practiceSpouseHere(player);
    for (PracticePlayer* one : {&player, spouse})
        if (one && seatOf(*one).isReady) tellTeam(*one);
}

void leaveTeam(PracticePlayer& player) {
    PracticePlayer* spouse = practiceSpouseHere(player);
    // Cleared before the spouse is told, since tellTeam looks at this seat and must find it no
    // longer ready.
    seatOf(player) = {};
    if (spouse && seatOf(*spouse).isReady) tellTeam(*spouse);
}

int answerTo(PracticePlayer& player) {
    PlayerId id = practiceSpouse(player);
    CoupleSeat& own = seatOf(player);
    double now = the<Clock>().running();
    if (now - own.invitedAt < InviteEvery) return TooOften;
    PracticePlayer* spouse = practiceSpouseHere(player);
    if (!spouse) {
        if (!practicePersonNumber(id)) return Away;
        own.personComesIn = ComesAfter;
    } else {
        if (seatOf(*spouse).isReady) return IsReady;
        if (isInCopy(*spouse)) return InCopy;
        if (spouse->role.level < cfg().level) return TooLow;
        if (practiceEntriesLeft(*spouse, cfg()) <= 0) return NoEntries;
        spouse->send(GCMarryCopyInviteNotify{player.role.roleName});
    }
    // Only an invitation that went out starts the wait; after Away or TooLow he may ask again at
    // once.
    own.invitedAt = now;
    return Asked;
}

// Both stand at the gate, or he has come with somebody who is no player.
void enterTogether(PracticePlayer& player) {
    PracticePlayer* spouse = practiceSpouseHere(player);
    std::vector<PracticePlayer*> players{&player};
    std::vector<PlayerId> people;
    if (spouse) players.push_back(spouse);
    else people.push_back(practiceSpouse(player));
    // With begun and isAtGate left standing, the tick would later take them out of the team with
    // OtherDidntCome though they have entered.
    for (PracticePlayer* one : players) seatOf(*one) = {};
    practiceStartTeam(players, people, cfg());
    for (PracticePlayer* one : players) one->data<PracticeTaken>().copyId = 0; // they have asked already
}

const PracticeEntrance together(CopyDef::LOVE_ID, [](PracticePlayer& player) {
    CoupleSeat& own = seatOf(player);
    PracticePlayer* spouse = practiceSpouseHere(player);
    if (!own.begun || (!spouse && !own.hasPerson)) return player.error(NotTogether);
    own.isAtGate = true;
    // The first to come only leaves his mark; the call of the second finds it and takes both in.
    // Without a player as spouse there is nobody to wait for.
    if (!spouse || seatOf(*spouse).isAtGate) enterTogether(player);
});

} // namespace

ZK_ANSWER(CGMarryCopyReadyReq) {
    if (practiceSpouse(player).empty()) return player.error(NotMarried);
    seatOf(player).isReady = true;
    tellBoth(player);
}

ZK_ANSWER(CGMarryCopyExitReq) {
    leaveTeam(player);
    player.send(GCMarryCopyExitRsp{});
}

ZK_ANSWER(CGMarryCopyInviteReq) {
    if (practiceSpouse(player).empty()) return player.error(NotMarried);
    player.send(GCMarryCopyInviteEchoRsp{answerTo(player)});
}
ZK_ANSWER(CGMarryCopyRefuseReq) {
    if (PracticePlayer* spouse = practiceSpouseHere(player); spouse && seatOf(*spouse).isReady)
        spouse->send(GCMarryCopyInviteEchoRsp{Refuses});
}

ZK_ANSWER(CGMarryCopyBeginReq) {
    CoupleSeat& own = seatOf(player);
    PracticePlayer* spouse = practiceSpouseHere(player);
    if (!own.isReady || (spouse ? !seatOf(*spouse).isReady : !own.hasPerson)) return player.error(NotTogether);
    // Both are checked before either seat begins, so a refusal opens the gate for neither. The
    // spouse's refusal is told to both, the player's own only to him.
    for (PracticePlayer* one : {&player, spouse})
        if (int error = one ? practiceTeamRefusal(*one, cfg()) : 0) {
            if (one != &player) one->error(error);
            return player.error(error);
        }
    for (PracticePlayer* one : {&player, spouse})
        if (one) {
            seatOf(*one).begun = GateOpenFor;
            one->send(GCMarryCopyBeginNotify{});
        }
}

// Who has bought an entry has bought one for both.
void practiceShareEntry(PracticePlayer& player, int copyId) {
    PracticeRole* spouse = copyId == CopyDef::LOVE_ID ? practiceSpouseRole(player) : nullptr;
    if (!spouse) return;
    ++practiceCopy(*spouse, copyId).buyTimes;
    if (PracticePlayer* there = practiceSpouseHere(player)) practiceTellCopies(*there, {copyId});
}

// Set to 2, personComesIn runs out on the second tick, and the person joins only if the player is
// ready by then; otherwise he has to be invited again. The gate's 10 reaches 0 on the tenth tick:
// who waits there leaves the team, and who hasn't come needs a new begin to enter.
ZK_ON_SECOND {
    CoupleSeat& own = seatOf(player);
    if (own.personComesIn && --own.personComesIn == 0 && own.isReady) {
        own.hasPerson = true;
        tellTeam(player);
    }
    if (!own.begun || --own.begun > 0) return;
    if (own.isAtGate) leaveTeam(player), player.error(OtherDidntCome);
}

ZK_ON_LEAVE { leaveTeam(player); }

} // namespace zk
