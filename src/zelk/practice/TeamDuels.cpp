/*
 * Runs a player from the waiting room through a matched fight to his score and award, one step
 * each second. Wait holds the countdowns: waitOn lets secondsLeft run out, formMatch picks partner
 * and foes, and startMatch takes the team into the fight when startsIn runs out. watchFight then
 * reports deaths and ends the fight, after which endDuel books the score. The ranking is built
 * anew on each call from the server's people and the players' own daily scores, so nothing has to
 * keep it up to date.
 */
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/Days.h"
#include "practice/DuelRoom.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/Duel.h"
#include "tables/Battle.h"

#include <algorithm>

// Duels of two against four. Players who wait at the same time are partners; the server plays the others.
namespace zk {
namespace {

constexpr int FightCopy = 119121, MatchAfter = 10, StartAfter = 5; // seconds
constexpr int Lives = 5, People = 20, WonScore = 10, LostScore = 3, RewardedFights = 10;

struct TeamDuels {
    int score = 0, count = 0;
    std::int64_t day = 0; // of these
    ZK_FIELDS(score, count, day)
};
// Scores should be reached through here, as this is where those of an earlier day are set back to
// 0.
TeamDuels& duelsOf(PracticeRole& player) {
    TeamDuels& own = player.data<TeamDuels>();
    if (practiceNewDay(own.day)) own.score = own.count = 0;
    return own;
}
// Passes through three phases: both numbers 0 on arrival, secondsLeft running while no match is
// formed, then startsIn running once there is one. Outside the waiting room it is wiped each
// second.
struct Wait {
    int secondsLeft = 0; // until a match is formed, 0 while there is one
    int startsIn = 0;    // seconds until it begins
    PlayerId partner{};  // a player; empty for who is played by the server
};
// A type of its own keeps this room's state apart from that of other duel rooms in the player's
// data.
struct TeamDuelRoom : PracticeDuelRoom {};
struct Fallen {
    std::map<PlayerId, int> counts; // that have been told
};

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }
bool isWaiting(PracticePlayer& player) {
    return fightOf(player).copyId && !fightOf(player).isOver && fightOf(player).copyType == CopyDef::PVPAcrossReady;
}

// ---- the ranking

DuelFighter standing(PracticePlayer& player) {
    const TeamDuels& own = duelsOf(player);
    const RoleRecord& role = player.role;
    return {.playerId = role.playerId,
            .roleName = role.roleName,
            .serverName = "S1",
            .level = role.level,
            .power = role.power,
            .score = own.score,
            .battleCount = own.count,
            .maxHp = player.prop(RoleProp::maxHp)};
}
// The server's people fill twenty rows with falling scores: the first has 19 * 7 = 133 points and
// 133 / 6 + 1 = 23 battles, the last 0 points and 1 battle. So the list is never empty and has at
// least the three rows that giveAward reads. The sort is stable, which puts these people before
// players with an equal score.
std::vector<DuelFighter> ranking(PracticePlayer& player) {
    std::vector<DuelFighter> rows;
    for (int i = 1; i <= People; ++i) {
        RoleRecord role = practicePerson(i + People);
        rows.push_back({.playerId = role.playerId,
                        .roleName = role.roleName,
                        .serverName = "S" + std::to_string(2 + i % 4),
                        .level = role.level,
                        .power = role.power,
                        .score = (People - i) * 7,
                        .battleCount = (People - i) * 7 / 6 + 1});
    }
    practiceEach(player.server, [&](PracticePlayer& one) { rows.push_back(standing(one)); });
    std::ranges::stable_sort(rows, std::greater(), &DuelFighter::score);
    return rows;
}
// A player who isn't in the list gets the place after its last row.
int rankOf(PracticePlayer& player) {
    auto rows = ranking(player);
    return int(std::ranges::find(rows, player.role.playerId, &DuelFighter::playerId) - rows.begin()) + 1;
}

// ---- the fight

// Foes go by the id of their figure, which is what a player selects.
PlayerId idOf(const PracticeFighter& fighter) { return fighter.objId.empty() ? fighter.playerId : fighter.objId; }

// A figure's health comes from its monster in the scene, a player's from his properties. Who is
// neither, such as a figure shown before the fight's scene exists, gets 1.
DuelFighter show(PracticePlayer& player, const PracticeFighter& fighter) {
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto figure = monsters.find(fighter.objId);
    PracticePlayer* real = player.server.player(fighter.playerId);
    return {.playerId = idOf(fighter),
            .roleName = fighter.roleName,
            .serverName = real ? "S1" : "S" + std::to_string(2 + fighter.career),
            .level = fighter.level,
            .power = fighter.power,
            .score = fighter.score,
            .maxHp = figure != monsters.end() ? figure->second.maxHp
                     : real                   ? real->prop(RoleProp::maxHp)
                                              : 1,
            .kill = fighter.kills,
            .die = fighter.deaths};
}
// The lives belong to the side as a whole: partners who died twice and once leave 5 - 3 = 2. A
// fighter with an objId is a foe, and the result stops at 0.
int livesOf(const PracticeFight& fight, bool foes) {
    int left = Lives;
    for (const PracticeFighter& fighter : fight.everybody())
        if (fighter.objId.empty() != foes) left -= fighter.deaths;
    return std::max(0, left);
}

void endDuel(PracticePlayer& player, const PracticeFight&, bool isWon) {
    TeamDuels& own = duelsOf(player);
    // The leader must be read before the score changes, or the comparison at the end could never
    // find a new one.
    PlayerId leader = ranking(player).front().playerId;
    int gained = isWon ? WonScore : LostScore;
    own.score += gained, ++own.count;
    GC2v4ResultNotify result{.result = isWon,
                             .rank = rankOf(player),
                             .score = own.score,
                             .changeScore = gained,
                             .count = own.count,
                             .time = MatchAfter};
    const auto* prizes = require<Pvp2v4Config>().find(1);
    // The count already includes this fight, so the tenth of the day still brings a prize and the
    // eleventh brings none.
    if (prizes && own.count <= RewardedFights) result.award = isWon ? prizes->winAward : prizes->loseAward;
    practiceGive(player, result.award);
    player.send(result);
    practiceLeaveSoon(player, PracticeReadsResult);
    if (DuelFighter now = ranking(player).front(); now.playerId != leader)
        practiceEach(player.server, isWaiting, [&](PracticePlayer& one) { one.send(GCUpdate2v4RankNotify{now}); });
}
const PracticeFightEnd duelEnd(CopyDef::PVPAcross, endDuel);

void watchFight(PracticePlayer& player) {
    const PracticeFight& fight = fightOf(player);
    auto& told = player.data<Fallen>().counts;
    for (const PracticeFighter& fighter : fight.fighters) {
        // Stores the new number of deaths while returning the old one. When a new fight starts at
        // 0 after 3 were told, the 0 is stored silently and the next death is told again. Two
        // deaths within one second make one message.
        int before = std::exchange(told[fighter.playerId], fighter.deaths);
        if (fighter.deaths <= before) continue;
        auto killer = std::ranges::find(fight.fighters, fighter.killer, &PracticeFighter::playerId);
        player.send(GCUpdate2v4GameInfoNotify{idOf(fighter), killer == fight.fighters.end() ? "" : idOf(*killer),
                                              livesOf(fight, false), livesOf(fight, true)});
    }
    // The fight ends when a side has no lives left or time runs out. Equal lives count as a loss
    // for the player.
    int own = livesOf(fight, false), others = livesOf(fight, true);
    if (own == 0 || others == 0 || fight.secondsLeft <= 1) practiceEndFight(player, own > others);
}

// ---- the waiting room

void giveAward(PracticePlayer& player) {
    GCPVPAwardNotify award;
    auto rows = ranking(player);
    for (int i = 0; i < 3; ++i) award.rank.push_back({rows[std::size_t(i)].roleName});
    int rank = rankOf(player);
    // Takes the first band that reaches his rank: with bands up to 3 and up to 10, rank 5 gets the
    // second. This relies on the rows coming in rising order of rank.
    for (auto& [row, band] : require<Pvp2v4AwardConfig>())
        if (award.rankAward.empty() && rank <= band.rank) award.rankAward = band.award;
    practiceGive(player, award.rankAward);
    player.send(award);
}
void closeRoom(PracticePlayer& player, const PracticeFight&, bool) {
    giveAward(player);
    practiceLeaveSoon(player);
}
const PracticeFightEnd roomEnd(CopyDef::PVPAcrossReady, closeRoom);
const PracticeDoor roomDoor(CopyDef::COPY_ID_PVPACROSS_READY, practiceDuelLine<CopyDef::COPY_ID_PVPACROSS_READY>);

// Null has two meanings: an empty id is a partner played by the server, while a set id means that
// the player has gone or no longer waits. waitOn tells them apart by the id.
PracticePlayer* partnerOf(PracticePlayer& player) {
    const PlayerId& id = player.data<Wait>().partner;
    PracticePlayer* partner = id.empty() ? nullptr : player.server.player(id);
    return partner && isWaiting(*partner) ? partner : nullptr;
}

void formMatch(PracticePlayer& player) {
    PracticePlayer* partner = nullptr;
    // Only players whose countdown still runs qualify, which leaves out those already matched. If
    // several do, the last one visited is taken.
    practiceEach(
        player.server,
        [&](PracticePlayer& one) { return &one != &player && isWaiting(one) && one.data<Wait>().secondsLeft > 0; },
        [&](PracticePlayer& one) { partner = &one; });
    GC2v4MatchNotify match{.team2 = {standing(player)}};
    if (partner) match.team2.push_back(standing(*partner));
    // Without a partner one figure fills the second place; the foes are four either way. An objId
    // again tells foes from friends.
    for (const PracticeFighter& figure : practiceFigures(player.role, partner ? 0 : 1, 4))
        (figure.objId.empty() ? match.team2 : match.team4).push_back(show(player, figure));
    player.data<Wait>() = {0, StartAfter, partner ? partner->role.playerId : ""};
    player.send(match);
    if (!partner) return;
    // Both name each other and get the same countdown, so either can notice that the other has
    // left.
    partner->data<Wait>() = {0, StartAfter, player.role.playerId};
    partner->send(match);
}

// Whichever partner's countdown ends first takes both in. Once the other is in the fight he no
// longer counts as waiting, so his own Wait is wiped instead of starting a second one.
void startMatch(PracticePlayer& player) {
    std::vector<PracticeEntrant> team{{&player, 2}};
    if (PracticePlayer* partner = partnerOf(player)) team.push_back({partner, 2});
    practiceEnterTogether(team, FightCopy, FightCopy);
}

void waitOn(PracticePlayer& player) {
    Wait& wait = player.data<Wait>();
    // Comes before the countdowns, so a match whose partner has gone is dropped and the wait
    // begins again at 10. Otherwise the first call sets 10, the eleventh forms the match and the
    // sixteenth starts it.
    if (!wait.partner.empty() && !partnerOf(player)) { // he has left
        wait = {MatchAfter};
        player.send(GC2v4MatchFailedNotify{MatchAfter});
    } else if (wait.startsIn > 0) {
        if (--wait.startsIn == 0) startMatch(player);
    } else if (wait.secondsLeft <= 0) {
        wait.secondsLeft = MatchAfter;
    } else if (--wait.secondsLeft == 0) {
        formMatch(player);
    }
}

} // namespace

ZK_ANSWER(CGGet2v4RankReq) { player.send(GCGet2v4RankRsp{ranking(player)}); }

ZK_ANSWER(CGGet2v4InfoReq) {
    const TeamDuels& own = duelsOf(player);
    Wait& wait = player.data<Wait>();
    // Asking starts the wait again from 10, so the number sent is the one the server counts from.
    // A match already formed is left alone.
    if (isWaiting(player) && wait.startsIn <= 0) wait.secondsLeft = MatchAfter;
    player.send(GCGet2v4InfoRsp{wait.secondsLeft, rankOf(player), own.score, own.count, ranking(player).front()});
}

ZK_ANSWER(CGGet2v4GameInfoReq) {
    const PracticeFight& fight = fightOf(player);
    GCGet2v4GameInfoRsp game{.count2 = livesOf(fight, false), .count4 = livesOf(fight, true)};
    for (const PracticeFighter& fighter : fight.fighters)
        (fighter.objId.empty() ? game.team2 : game.team4).push_back(show(player, fighter));
    player.send(game);
}

// The fight is looked at after waitOn, which may just have started it, so it can be watched within
// the same second. giveAward is called here as well as from closeRoom, when the duel room says
// that it is due.
ZK_ON_SECOND {
    if (isWaiting(player)) waitOn(player);
    else player.data<Wait>() = {};
    const PracticeFight& fight = fightOf(player);
    if (player.data<TeamDuelRoom>().isDue(fight, CopyDef::PVPAcrossReady, CopyDef::PVPAcross)) giveAward(player);
    if (fight.copyId && fight.copyType == CopyDef::PVPAcross && !fight.isOver) watchFight(player);
}

} // namespace zk
