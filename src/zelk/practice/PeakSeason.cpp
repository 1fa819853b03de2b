/*
 * Drives the peak battle's cycle for the server through sign-up, matching, battle and rest. The
 * shared Peak record holds the phase and the teams, and moves on when some player's tick finds the
 * phase's end reached. Requests form and split teams during sign-up; entering the battle then
 * fills the fight with members of the two teams who are not there yet. A finished fight is booked
 * in the player's PeakSeason and bars him from coming in again, while his Purse keeps what he has
 * spent in that battle.
 */
#include "base/Clock.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/Copies.h"
#include "practice/Days.h"
#include "practice/Forms.h"
#include "practice/Guild.h"
#include "practice/PeakBattle.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "tables/Battle.h"
#include "tables/Contests.h"
#include "tables/Role.h"

#include <algorithm>

// The peak battle around its fight: phases, teams of three, the season and its prizes, and the merchant.
namespace zk {
namespace {

using enum PeakBattleState;

// LeastRest keeps the next sign-up at least 30 seconds away from the end of a battle.
constexpr int SignUpTime = 180, MatchTime = 10, BattleTime = 300, LeastRest = 30; // seconds
constexpr int BattleCopy = ENUM::COPY_ID::PEAKBATTLE, Reason = 47, Season = 3;
constexpr std::size_t TeamSize = 3;
// The codes count up from NoSignUp, so NoEntries is 127612 and NoGoods 127621. A name put in
// between or moved changes the numbers that player.error sends.
enum Error : int {
    TooLittleGold = 3,
    NoSignUp = 127611,
    NoEntries,
    TeamFull,
    NotFree,
    NotSignedUp,
    NotOwner,
    NoMatch,
    NoSuchForm,
    LowSegment,
    Claimed,
    NoGoods
};

struct Member {
    PlayerId playerId{};
    int awakeId = 0;
    ZK_FIELDS(playerId, awakeId)
};
using Team = std::vector<Member>; // its owner first

// The order of the teams has a meaning: rivalsOf pairs them by index. Pointers into the vector,
// such as those from teamOf, do not outlast a change to it.
struct Peak {
    PeakBattleState state = SignUp;
    double endsAt = 0; // of the phase; 0 before the very first one
    std::vector<Team> teams{};
    std::vector<PlayerId> done{}; // whose battle is over
    ZK_FIELDS(state, endsAt, teams, done)
};

// It derives from the message so that its base can be sent as it stands. The entries of the day
// are outside that base and are told by CGCross3V3CopyTimesReq.
struct PeakSeason : GCGetCross3v3PlayerDataRsp {
    std::string day{}; // to which the entries belong
    int entries = 0, bought = 0;
    ZK_FIELDS(segScore, segRewardState, battleCount, winCount, sumKillCount, sumDeadCount, sumHelpCount, day, entries,
              bought)
};
struct Invited { // people who are about to come
    std::vector<PlayerId> people{};
};
// The end of the battle serves as its mark. enterBattle empties the purse only when this differs
// from the current end, so leaving and coming back keeps what was spent and bought.
struct Purse {
    double battle = 0; // when it ends
    std::int64_t spent = 0;
    std::map<int, int> bought{};
};

double now() { return the<Clock>().now(); }
const PeakBattleConfig& cfg() { return rowOrNone<PeakBattleConfig>(); }

// Entries are reset on the first access of a new day, not by a timer. Code that reads them has to
// come through here, or it may see yesterday's counts. Score and battle counts stay.
PeakSeason& seasonOf(PracticeRole& player) {
    auto& own = player.data<PeakSeason>();
    if (practiceNewDay(own.day)) own.entries = own.bought = 0;
    return own;
}

// ---- phases

// The next start that the table tells, but for one that is just now.
double nextStart() {
    auto day = cfg().actTime.find(Date::now().getWeekday());
    // A weekday that the table lacks uses the row with key 1.
    if (day == cfg().actTime.end()) day = cfg().actTime.find(1);
    double midnight = double(practiceMidnight());
    // The first start in the table's order that is at least 30 seconds away wins, so the nearest
    // one is found only if the list is in order of time. At 12:00 with starts at 12:00 and 14:00
    // it gives 14:00.
    if (day != cfg().actTime.end())
        for (const auto& start : day->second)
            if (double at = midnight + start.hour * 3600 + start.minute * 60; at >= now() + LeastRest) return at;
    // With no start left today the rest lasts until the next midnight, or for 30 seconds if
    // midnight is nearer than that.
    return std::max(midnight + 86400, now() + LeastRest);
}

Peak& peakOf(PracticeServer& server) {
    Peak& peak = server.common.data<Peak>();
    // Whoever touches the record first starts the first sign-up, and it then has its full 180
    // seconds.
    if (peak.endsAt <= 0) peak.endsAt = now() + SignUpTime;
    return peak;
}
// Null means that he is not signed up. Signing up, joining and leaving keep a player in one team
// at most, so the first match is enough. The pointer holds only until the teams next change.
Team* teamOf(PracticeServer& server, const PlayerId& playerId) {
    for (Team& team : peakOf(server).teams)
        if (std::ranges::count(team, playerId, &Member::playerId)) return &team;
    return nullptr;
}

void tellState(PracticePlayer& player) {
    const Peak& peak = peakOf(player.server);
    const PlayerId& id = player.role.playerId;
    bool isIn = teamOf(player.server, id);
    player.send(GCCross3v3StateRsp{.state = peak.state,
                                   .endTime = std::int64_t(peak.endsAt),
                                   .isApply = isIn,
                                   .matchSuccess = isIn && peak.state == Battle,
                                   .isOver = std::ranges::count(peak.done, id) > 0});
}

// One call moves on by one phase, and its end is counted from now, not from the old end. If nobody
// was there for an hour after sign-up closed, matching still gets its 10 seconds and the battle
// its 300.
void nextPhase(PracticeServer& server, Peak& peak) {
    switch (peak.state) {
    case SignUp: peak.state = Matching, peak.endsAt = now() + MatchTime; break;
    case Matching: peak.state = Battle, peak.endsAt = now() + BattleTime; break;
    case Battle: peak.state = Over, peak.endsAt = nextStart(); break;
    // A fresh record also clears the teams and the list of those who are done. Until then, through
    // the rest, tellState still reports them.
    case Over: peak = {.endsAt = now() + SignUpTime}; break;
    }
    practiceEach(server, tellState);
    if (peak.state == Battle)
        practiceEach(server, [&](PracticePlayer& one) {
            one.send(GCCross3v3BattleStartNotify{teamOf(server, one.role.playerId) != nullptr});
        });
    if (peak.state == SignUp) practiceEach(server, [](PracticePlayer& one) { one.send(GCCross3v3ExitNotify{}); });
}

// ---- people

PeakPlayer describe(PracticeServer& server, const PlayerId& id) {
    constexpr int FirstForm = 1001, Forms = 4, BestScore = 260;
    RoleRecord role = practiceRole(server, id);
    PeakPlayer player{.playerId = id, .roleName = role.roleName};
    int number = practicePersonNumber(id);
    // Number 0 means that the id is not one of the server's own people, and only then is a role
    // looked up.
    PracticeRole* real = number ? nullptr : server.roleOf(id);
    // A person's score comes from his number, so it is the same whenever he is described: number 7
    // has 371 % 260 = 111.
    if (real) player.score = seasonOf(*real).segScore;
    else player.score = number * 53 % BestScore;
    // The first form is only a default for a real player. mapOf puts the one chosen at sign-up in
    // its place.
    if (auto forms = practiceForms(role.level); real && !forms.empty()) player.awakeId = forms.front().awakeId;
    // Number 7 gives 1001 + 3 = 1004.
    if (!real) player.awakeId = FirstForm + number % Forms;
    const Team* team = teamOf(server, id);
    enum { Free = 1, Matched = 2, Offline = 3 };
    bool isHere = real ? server.player(id) != nullptr : practiceIsPersonHere(number);
    // Here the flag tells whether he can be invited, and join takes nobody but those with 1. A
    // sign-up makes a team of one, so a real player alone in his team is still free. A person gets
    // into a team only by invitation, so any team makes him matched.
    player.leaderFlag = !isHere ? Offline : team && (!real || team->size() > 1) ? Matched : Free;
    return player;
}
PeakPlayerMap mapOf(PracticeServer& server, const Team& team) {
    enum { Owner = 1, Plain = 0 };
    PeakPlayerMap all;
    for (const Member& member : team) {
        PeakPlayer& player = all[member.playerId] = describe(server, member.playerId);
        // Within a team the same field tells the owner from the others, so the value from describe
        // is replaced. Whoever stands first is the owner.
        player.leaderFlag = &member == &team.front() ? Owner : Plain;
        player.awakeId = member.awakeId;
    }
    return all;
}
template <class Message> void tellTeam(PracticeServer& server, const Team& team) {
    for (const Member& member : team)
        if (PracticePlayer* player = server.player(member.playerId)) player->send(Message{mapOf(server, team)});
}
// Whoever could invite him sees how he is now.
void tellOthers(PracticeServer& server, const PlayerId& id) {
    practiceTellAll(server, GCCross3v3UpdatePlayerNotify{id, describe(server, id)});
}

std::vector<PlayerId> guildMates(PracticePlayer& player) {
    std::vector<PlayerId> mates;
    if (PracticeGuild* guild = practiceGuild(player))
        for (const auto& [id, member] : guild->record().memberList)
            if (id != player.role.playerId) mates.push_back(id);
    return mates;
}

// He stays signed up, with a team of his own.
template <class Message> void takeOut(PracticeServer& server, Team& team, const PlayerId& id) {
    auto member = std::ranges::find(team, id, &Member::playerId);
    // Whoever is alone already has a team of his own, so there is nothing to split and nothing is
    // sent.
    if (member == team.end() || team.size() < 2) return;
    // Copied before the erase, which makes the iterator invalid; the new team needs his id and
    // form.
    Member gone = *member;
    // If the owner goes, the next member moves to the front and so becomes the owner.
    team.erase(member);
    tellTeam<Message>(server, team);
    // A person of the server never signed up himself, so he gets no team and is simply free again.
    if (!practicePersonNumber(id)) {
        peakOf(server).teams.push_back({gone}); // `team` may have moved
        tellTeam<Message>(server, peakOf(server).teams.back());
    }
    tellOthers(server, id);
}

// Carries out an invitation on a later tick than the request, so phase, room and guest are checked
// again. If a team of two has two guests waiting, the first fills it and the second is dropped
// here without an error.
void join(PracticePlayer& player, const PlayerId& guest) {
    PracticeServer& server = player.server;
    Peak& peak = peakOf(server);
    PeakPlayer invited = describe(server, guest);
    Team* team = teamOf(server, player.role.playerId);
    if (peak.state != SignUp || !team || team->size() >= TeamSize || invited.leaderFlag != 1) return;
    int form = invited.awakeId;
    if (const Team* own = teamOf(server, guest)) {
        // A guest who has signed up brings the form he chose then; a person keeps the one from
        // describe.
        form = own->front().awakeId;
        // His flag was 1, so he is alone in that team and nobody else loses his place.
        std::erase_if(peak.teams, [&](const Team& one) { return one.front().playerId == guest; });
        // The erase may have moved the teams, so the old pointer must not be used any more.
        team = teamOf(server, player.role.playerId);
    }
    team->push_back({guest, form});
    tellTeam<GCCross3v3JoinNotify>(server, *team);
    if (PracticePlayer* other = server.player(guest)) tellState(*other);
    tellOthers(server, guest);
}

// Forms follow from the role's level alone, so a form is his as soon as his level brings it.
bool owns(const PracticePlayer& player, int awakeId) {
    return std::ranges::count(practiceForms(player.role.level), awakeId, &GrowthAwake::awakeId) > 0;
}

// ---- the battle

const Team* rivalsOf(PracticeServer& server, const Team* team) { // teams of this server are matched in pairs
    const auto& teams = peakOf(server).teams;
    // Flipping the lowest bit pairs 0 with 1 and 4 with 5, in both directions. With an odd number
    // of teams the last one has no rival. The pointer must lead into this very vector and must not
    // be null.
    auto rival = std::size_t(team - teams.data()) ^ 1;
    return rival < teams.size() ? &teams[rival] : nullptr;
}

// Whoever belongs to the two teams is played by the server until he comes himself.
void castTeams(PracticePlayer& player) {
    PracticeScene& scene = player.data<PracticeScene>();
    // Not null here, as enterBattle has turned away whoever has no team.
    const Team* own = teamOf(player.server, player.role.playerId);
    for (const Team* team : {own, rivalsOf(player.server, own)}) {
        if (!team) continue;
        // Those who need no figure: the player himself and members of this team who are in the
        // fight already. Each member placed below joins the set, so his figure is not given away
        // again.
        std::set<PlayerId> cast{player.role.playerId};
        for (const PracticeFighter& known : player.data<PracticeFight>().everybody())
            if (std::ranges::count(*team, known.playerId, &Member::playerId)) cast.insert(known.playerId);
        for (const Member& member : *team) {
            if (!cast.insert(member.playerId).second) continue;
            auto& fighters = player.data<PracticeFight>().fighters;
            auto figure = std::ranges::find_if(fighters, [&](const PracticeFighter& one) {
                // An empty objId marks a mate, as in playGone. His own team thus takes figures
                // without one and the rivals take figures with one, and a figure already cast is
                // passed over.
                return one.objId.empty() == (team == own) && !cast.contains(one.playerId);
            });
            // No figure of this side is left, so the remaining members are not placed. A team of
            // fewer than three leaves the other figures as they were.
            if (figure == fighters.end()) break;
            RoleRecord role = practiceRole(player.server, member.playerId);
            figure->playerId = role.playerId, figure->roleName = role.roleName;
            figure->career = role.career, figure->level = role.level, figure->power = role.power;
            if (team == own) continue;
            // A foe's monster is filed under its objId, so a new id means a new monster. The place
            // is read before the erase, the client is told that the old one has left, and
            // practiceFoe puts the new one where it stood.
            MapPos at = scene.monsters[figure->objId].pos;
            scene.monsters.erase(figure->objId);
            player.send(GCObjLeaveNotify{{figure->objId}});
            figure->objId = "m" + role.playerId;
            practiceFoe(player, *figure, at);
        }
    }
}

// So is who has left it, until he comes back.
void playGone(PracticePlayer& player) {
    PracticeFight& fight = player.data<PracticeFight>();
    // Taking the list out empties it, so whoever has left is put back into the fight once and not
    // again on the next tick.
    for (PracticeFighter& one : std::exchange(fight.gone, {})) {
        // The front entry is the player's own, which practicePeakEnd relies on too, so its camp
        // tells mates from foes.
        bool isMate = one.camp == fight.fighters.front().camp;
        one.objId = isMate ? "" : "m" + one.playerId;
        // A foe comes in at the player's position, unless a monster with his id is there already.
        if (!isMate && !player.data<PracticeScene>().monsters.contains(one.objId))
            practiceFoe(player, one, practicePosition(player));
        fight.fighters.push_back(one);
    }
}

void enterBattle(PracticePlayer& player) {
    const Peak& peak = peakOf(player.server);
    // Asking again from inside changes nothing, so a running fight is not set up anew.
    if (player.data<PracticeScene>().copyId == BattleCopy) return;
    if (peak.state != Battle || !teamOf(player.server, player.role.playerId) ||
        std::ranges::count(peak.done, player.role.playerId))
        return player.error(NoMatch);
    practiceEnterScene(player, BattleCopy, BattleCopy);
    if (Purse& purse = player.data<Purse>(); purse.battle != peak.endsAt) purse = {.battle = peak.endsAt};
    PracticeFight& fight = player.data<PracticeFight>();
    // Whoever comes late gets only what is left of the phase: 100 seconds into the battle at most
    // 200 remain. The minimum keeps a shorter time that the fight may have of its own.
    fight.secondsLeft = std::min(fight.secondsLeft, practicePeakTime(player.server));
    if (practiceOthersIn(player).empty()) castTeams(player);
}
const PracticeEntrance battle(BattleCopy, enterBattle);

std::int64_t held(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    // With 20 points and 60 spent he holds 100 - 60 = 40. Outside a peak battle it is 0, so goods
    // with a price are refused there.
    return fight.copyType == CopyDef::PeakBattle ? fight.ownScore() * PeakResources - player.data<Purse>().spent : 0;
}

} // namespace

int practicePeakScore(PracticePlayer& player) { return seasonOf(player).segScore; }
int practicePeakTime(PracticeServer& server) {
    const Peak& peak = peakOf(server);
    // 0 is kept for no battle at all. A battle whose end is reached, but whose phase has not moved
    // on yet, still gives 1.
    return peak.state == Battle ? std::max(1, clampTo<int>(peak.endsAt - now())) : 0;
}

bool practicePeakMates(PracticePlayer& player, PracticePlayer& other) {
    const Team* team = teamOf(player.server, player.role.playerId);
    // Both pointers lead into the same vector, so equal pointers mean one team. Two players
    // without a team are not mates, although both pointers are null.
    return team && team == teamOf(player.server, other.role.playerId);
}
bool practicePeakMeets(PracticePlayer& player, PracticePlayer& other) {
    const Team *own = teamOf(player.server, player.role.playerId), *his = teamOf(player.server, other.role.playerId);
    // Mates count as well as rivals, since both belong in the same battle.
    return own && his && (own == his || rivalsOf(player.server, own) == his);
}

std::int64_t practicePeakSpent(PracticePlayer& player) { return player.data<Purse>().spent; }

int practicePeakForm(PracticeServer& server, const PlayerId& playerId) {
    if (const Team* team = teamOf(server, playerId))
        return std::ranges::find(*team, playerId, &Member::playerId)->awakeId;
    // A person has a form even without a team, worked out from his number; a real player without
    // one gets 0.
    return practicePersonNumber(playerId) ? describe(server, playerId).awakeId : 0;
}

void practicePeakEnd(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    PeakSeason& season = seasonOf(player);
    season.segScore += isWon ? PeakWinScore : PeakLoseScore;
    ++season.battleCount, season.winCount += isWon;
    if (!fight.fighters.empty()) {
        const PracticeFighter& own = fight.fighters.front();
        season.sumKillCount += own.kills, season.sumDeadCount += own.deaths, season.sumHelpCount += own.score / 10;
    }
    player.send<GCGetCross3v3PlayerDataRsp>(season);
    // The season counts the fight in any case, but only a member of a current team is marked as
    // done. That mark makes enterBattle refuse him and sets isOver in tellState.
    if (!teamOf(player.server, player.role.playerId)) return;
    peakOf(player.server).done.push_back(player.role.playerId);
    tellState(player);
}

// A new role starts amid a season whose numbers agree: 16 wins at 3 points and 10 losses at 1 make
// 58 points from 26 battles. Reward 2 counts as taken.
ZK_NEW_ROLE {
    PeakSeason& season = seasonOf(player);
    season.segScore = 58, season.segRewardState[2] = true;
    season.battleCount = 26, season.winCount = 16;
    season.sumKillCount = 171, season.sumDeadCount = 64, season.sumHelpCount = 98;
}

ZK_ON_ENTER {
    if (teamOf(player.server, player.role.playerId)) tellState(player);
}

// This runs for each player, but the first one past the end sets a later end, so the others do not
// move the phase again. The phase comes before the invitations, so those still waiting when
// sign-up closes are dropped by join. Whoever has left is put back only while the fight lasts.
ZK_ON_SECOND {
    Peak& peak = peakOf(player.server);
    if (now() >= peak.endsAt) nextPhase(player.server, peak);
    for (const PlayerId& guest : std::exchange(player.data<Invited>().people, {})) join(player, guest);
    const PracticeFight& fight = player.data<PracticeFight>();
    bool fights = fight.copyType == CopyDef::PeakBattle && !fight.isOver;
    if (fights) playGone(player);
    practiceChangeForm(player,
                       fights ? practicePeakForm(player.server, player.role.playerId) : practiceTowerHero(player));
}

// ---- teams

ZK_ANSWER(CGGetCross3v3SignUpDataReq) {
    PracticeServer& server = player.server;
    GCGetCross3v3SignUpDataRsp all{.season = Season};
    for (const PlayerId& id : guildMates(player)) all.gangMap[id] = describe(server, id);
    for (const PlayerId& id : practiceFriends(player)) all.friendMap[id] = describe(server, id);
    if (const Team* team = teamOf(server, player.role.playerId)) all.playerDataMap = mapOf(server, *team);
    tellState(player);
    player.send(all);
}
ZK_ANSWER(CGGetCross3v3PlayerDataReq) { player.send<GCGetCross3v3PlayerDataRsp>(seasonOf(player)); }
ZK_ANSWER(CGCross3V3CopyTimesReq) {
    const PeakSeason& own = seasonOf(player);
    player.send(GCCross3V3CopyTimesRsp{own.entries, own.bought});
}

ZK_ANSWER(CGCross3v3SignUpReq) {
    Peak& peak = peakOf(player.server);
    PeakSeason& own = seasonOf(player);
    if (peak.state != SignUp) return player.error(NoSignUp);
    // Signing up twice is answered with the state and costs no second entry.
    if (teamOf(player.server, player.role.playerId)) return tellState(player);
    if (!owns(player, request.awakeId)) return player.error(NoSuchForm);
    // The day allows copyTimes plus what was bought. One more is bought only if the client asks
    // for it with buyFlag 1, and both the daily limit and the price list must have room.
    if (own.entries >= cfg().copyTimes + own.bought) {
        if (request.buyFlag != 1 || own.bought >= cfg().buyTimes || own.bought >= int(cfg().buyMoney.size()))
            return player.error(NoEntries);
        // The count is still that before this purchase, so the first of the day costs the price at
        // index 0, the second that at index 1.
        const Price& price = cfg().buyMoney[std::size_t(own.bought)];
        if (!player.pay(price.currency, price.amount)) return player.error(TooLittleGold);
        ++own.bought;
    }
    ++own.entries;
    peak.teams.push_back({{player.role.playerId, request.awakeId}});
    tellState(player);
    player.send(GCCross3v3SignUpRsp{mapOf(player.server, peak.teams.back())});
}

ZK_ANSWER(CGCross3v3InviteReq) {
    PracticeServer& server = player.server;
    const Team* team = teamOf(server, player.role.playerId);
    std::vector<PlayerId> mates = guildMates(player), friends = practiceFriends(player);
    bool isKnown = std::ranges::count(mates, request.playerId) || std::ranges::count(friends, request.playerId);
    if (peakOf(server).state != SignUp) return player.error(NoSignUp);
    if (!team || !isKnown) return player.error(NotFree);
    if (team->size() >= TeamSize) return player.error(TeamFull);
    if (describe(server, request.playerId).leaderFlag != 1) return player.error(NotFree);
    // Players take part with an entry of their own.
    if (!practicePersonNumber(request.playerId) && !teamOf(server, request.playerId)) return player.error(NotSignedUp);
    // Only noted here; join does the rest on the player's next tick and checks again.
    player.data<Invited>().people.push_back(request.playerId);
}

ZK_ANSWER(CGCross3v3KickReq) {
    Team* team = teamOf(player.server, player.role.playerId);
    if (peakOf(player.server).state != SignUp) return player.error(NoSignUp);
    if (!team || team->front().playerId != player.role.playerId) return player.error(NotOwner);
    // An owner who names himself is ignored, as leaving has its own request. An id from outside
    // the team is ignored by takeOut.
    if (request.playerId != player.role.playerId) takeOut<GCCross3v3KickNotify>(player.server, *team, request.playerId);
}
ZK_ANSWER(CGCross3v3ExitReq) {
    Team* team = teamOf(player.server, player.role.playerId);
    if (peakOf(player.server).state != SignUp) return player.error(NoSignUp);
    if (team) takeOut<GCCross3v3ExitNotify>(player.server, *team, player.role.playerId);
}

ZK_ANSWER(CGCross3v3ChangeAwakeReq) {
    Team* team = teamOf(player.server, player.role.playerId);
    if (!team || peakOf(player.server).state != SignUp) return player.error(NoSignUp);
    if (!owns(player, request.awakeId)) return player.error(NoSuchForm);
    // The search cannot fail, because teamOf found this team by the same id.
    std::ranges::find(*team, player.role.playerId, &Member::playerId)->awakeId = request.awakeId;
    for (const Member& member : *team)
        if (PracticePlayer* mate = player.server.player(member.playerId))
            mate->send(GCCross3v3ChangeAwakeNofity{player.role.playerId, request.awakeId});
}

// ---- the season

ZK_ANSWER(CGCross3v3TakeRewardReq) {
    const auto* segment = require<PeakSegmentConfig>().find(request.rewardIndex);
    PeakSeason& own = seasonOf(player);
    // A segment with score 0 has no reward to claim, even though everybody has reached it.
    if (!segment || segment->score <= 0 || own.segScore < segment->score) return player.error(LowSegment);
    // Reading and marking are one step, done before the reward is given, so a second request finds
    // it claimed.
    if (std::exchange(own.segRewardState[request.rewardIndex], true)) return player.error(Claimed);
    practiceGive(player, segment->awards, Reason);
    player.send(GCCross3v3TakeRewardRsp{request.rewardIndex});
}

ZK_ANSWER(CGCross3v3RankReq) {
    constexpr int People = 40;
    GCCross3v3RankRsp ranking;
    for (int i = 0; i < People; ++i) {
        RoleRecord role = practicePerson(i + 100);
        // The upper half of these ids runs from 2 to 7, while this server's people have 1 there,
        // so practicePersonNumber takes none of them for its own.
        std::int64_t id = std::int64_t(2 + i % 6) << 32 | (800000 + i);
        // Row 0 has 268 points from 138 fights, and the last, row 39, has 34 points from 21.
        int score = 268 - i * 6, fights = score / 2 + 4;
        ranking.rankList.push_back({std::to_string(id), role.roleName, score, fights * 7, fights * 3, fights * 4,
                                    fights, fights * (82 - i) / 100});
    }
    for (PracticeRole* one : practiceRoles(player.server))
        if (const PeakSeason& own = seasonOf(*one); own.battleCount)
            ranking.rankList.push_back({one->role.playerId, one->role.roleName, own.segScore, own.sumKillCount,
                                        own.sumDeadCount, own.sumHelpCount, own.battleCount, own.winCount});
    // The sort is stable, so at equal scores the made-up rows stay ahead of the players added
    // after them.
    std::ranges::stable_sort(ranking.rankList, std::greater(), &PeakRankRow::score);
    player.send(ranking);
}

// ---- the merchant

ZK_ANSWER(CGCross3v3MallListReq) {
    GCCross3v3MallListRsp all;
    // Tells what is left, so a limit of 5 with 2 bought gives 3. Goods without an entry in the
    // purse are not listed.
    for (auto [goods, bought] : player.data<Purse>().bought)
        all.limitMap[goods] = rowOrNone<Cross3v3ShopConfig>(goods).count - bought;
    player.send(all);
}

ZK_ANSWER(CGCross3v3BuyReq) {
    constexpr int BuffTime = 300;
    const auto* goods = require<Cross3v3ShopConfig>().find(request.itemId);
    Purse& purse = player.data<Purse>();
    // Camp 0 means goods for both sides. A missing row makes this false, and the check below then
    // stops before it reads the row.
    bool isForHim = goods && (!goods->camp || goods->camp == player.prop(RoleProp::camp));
    if (!isForHim || request.count != 1 || purse.bought[request.itemId] >= goods->count || held(player) < goods->price)
        return player.error(NoGoods);
    // Booked before the answer is built, so held tells what remains after the purchase.
    purse.spent += goods->price;
    practiceGive(player, goods->award, Reason);
    if (goods->buffId) practiceGiveBuff(player, goods->buffId, BuffTime);
    player.send(GCCross3v3PlayerResDataRsp{{{player.role.playerId, held(player)}}});
    // The count is raised within this line: the first of 3 pieces answers with 2 left.
    player.send(GCCross3v3BuyRsp{request.itemId, goods->count - ++purse.bought[request.itemId]});
}

// Marks the reward of each segment that the score has reached as taken, so asking for one of them
// answers Claimed.
ZK_HAS_PLAYED {
    for (const auto& [index, segment] : require<PeakSegmentConfig>())
        if (segment.score <= seasonOf(player).segScore) seasonOf(player).segRewardState[int(index.number)] = true;
}

} // namespace zk
