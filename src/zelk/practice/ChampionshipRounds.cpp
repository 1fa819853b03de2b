/*
 * Runs a repeating tournament by the clock: a sign-up, then a time to prepare and a time to fight
 * for each round, then a rest and a new sign-up. A server has one cup in its common data; pass
 * moves it through nextPhase whenever a phase has run out, and is called when a player enters and
 * on the second hook. The last four rounds are played in lists of sixteen for each zone, where the
 * end of a round decides who goes on and pays the bets. The request handlers work on the same cup
 * and refuse what doesn't suit its phase.
 */
#include "base/Clock.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Championship.h"
#include "practice/Company.h"
#include "practice/Copies.h"
#include "practice/Days.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/Coins.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "tables/Battle.h"
#include "tables/Contests.h"

#include <algorithm>
#include <cmath>

// The championship from its sign-up to its champions: rounds, the bracket of the last sixteen, and bets.
namespace zk {
namespace {

using enum GoldBattlePhase;
using Cup = PracticeChampionship;

constexpr int SignUpTime = 180, RestTime = 120; // seconds
constexpr int Lives = 5, HonourZone = 8, HonourNeeded = 1000, HonourAtFirst = 640;
// Has to agree with roundOf16: sixteen need four rounds to leave one, 16, 8, 4, 2, and so the
// bracket starts three rounds before the last.
constexpr std::size_t Finalists = 16;
constexpr ItemId Token = 0x20E1B801;
enum Error : int {
    TooLittleGold = 3,
    LevelTooLow = 6,
    // The errors below count up from this one, SignedUp being 127602 and NoNeedOfLives 127607, so
    // a new one in between would shift those after it.
    SignUpOver = 127601,
    SignedUp,
    NoToken,
    BetsClosed,
    BetTwice,
    TooLittleBound,
    NoNeedOfLives
};

struct Honour { // points that all duels have brought, also those that he has spent
    int score = HonourAtFirst;
    ZK_FIELDS(score)
};

double now() { return the<Clock>().now(); }
// Takes the number of rows for the last round's id, which holds as long as the rounds are numbered
// from 1 without a gap. With 10 rows the bracket covers rounds 7 to 10.
int lastRound() { return int(require<CrossPvpRoundConfig>().size()); }
int roundOf16() { return lastRound() - 3; }
const CrossPvpRoundConfig& cfgOf(int round) { return rowOrNone<CrossPvpRoundConfig>(round); }

// An entry fixes the zone for the whole championship, so a level or a score gained on the way
// doesn't move him to another list. Without one the honour score counts before the level.
int zoneOf(PracticePlayer& player) {
    if (const Cup::Entry* own = practiceChampionship(player.server).entry(player.role.playerId)) return own->battleId;
    if (player.data<Honour>().score >= HonourNeeded) return HonourZone;
    int zone = 0;
    // The last row whose minLevel he reaches wins, so the rows must come in rising order of level.
    // The first one is taken in any case, for somebody who is below all of them. With least levels
    // of 1, 60 and 90, level 75 ends in the second.
    for (const auto& [id, row] : require<CrossPvpBattleConfig>())
        if (id.number != HonourZone && (!zone || player.role.level >= row.minLevel)) zone = int(id.number);
    return zone;
}

// Somebody from another server.
GoldBattlePlayer stranger(int zone, int number) {
    // Zone and number alone make up the id, so the same pair stands for the same opponent on each
    // call. Zone 2 and number 9 give server 2 + 9 % 7 = 4 and 702009 in the lower 32 bits. Numbers
    // must stay below 1000, or they run into the next zone's.
    constexpr std::int64_t FirstId = 700000;
    constexpr int Servers = 7, HighestLevel = 130;
    RoleRecord person = practicePerson((zone * 37 + number * 5) % PracticePeople + 1);
    const auto& cfg = rowOrNone<CrossPvpBattleConfig>(zone);
    std::int64_t server = 2 + number % Servers;
    // The inner std::max keeps the upper bound from falling below minLevel, which std::clamp
    // requires: a zone from level 150 on gives 150, though HighestLevel is 130.
    return {.playerId = std::to_string(server << 32 | (FirstId + zone * 1000 + number)),
            .roleName = person.roleName,
            .level =
                std::clamp(person.level, cfg.minLevel, std::max(cfg.minLevel, std::min(cfg.maxLevel, HighestLevel))),
            .career = person.career};
}

// As many again stand in the other half of the lists.
int signedUp(const Cup& cup) {
    // The number grows evenly while the sign-up runs and then stays. With 90 of the 180 seconds
    // left it is 48 + 35, and each real entry adds one.
    constexpr int AtFirst = 48, Later = 70;
    double passed = cup.phase == SignUp ? 1 - cup.left() / SignUpTime : 1;
    return AtFirst + int(Later * std::clamp(passed, 0., 1.)) + int(cup.entries.size());
}

// ---- the bracket

// Whoever of these neighbours still fights in this round.
GoldBattlePlayer* standing(Cup& cup, std::vector<GoldBattlePlayer>& top, std::size_t from, std::size_t count) {
    // A player's round tells whether he is still in: a loser keeps the round that he lost, and a
    // winner is already one ahead once decide has run. The end is cut to the size of the list, so
    // an empty or short one gives null.
    for (std::size_t i = from; i < std::min(from + count, top.size()); ++i)
        if (top[i].round == cup.round) return &top[i];
    return nullptr;
}
// How many neighbouring places have come down to one fighter by now: 1, 2, 4 and 8 in the four
// rounds of the bracket.
std::size_t neighbours(const Cup& cup) { return std::size_t(1) << std::max(0, cup.round - roundOf16()); }

// Players of this server stand together, so that they meet.
void seat(PracticeServer& server, Cup& cup) {
    for (const auto& [id, row] : require<CrossPvpBattleConfig>()) {
        int zone = int(id.number);
        std::vector<GoldBattlePlayer>& top = cup.top[zone];
        // Each zone of the table gets a full list, also one that nobody of this server has
        // entered.
        top.clear();
        for (auto& [playerId, entry] : cup.entries) {
            if (entry.battleId != zone || entry.isOut) continue;
            // Once sixteen are seated, further entries of the zone drop out here, before they
            // could be added.
            if (top.size() == Finalists) entry.isOut = true;
            RoleRecord role = practiceRole(server, playerId);
            if (!entry.isOut) top.push_back({playerId, role.roleName, role.level, role.career});
        }
        // Numbers 1 to 16 at most are used here, which keeps these ids apart from number 99 of the
        // first champions and from 100 and up, the rivals of earlier rounds.
        for (int number = 1; top.size() < Finalists; ++number) top.push_back(stranger(zone, number));
        // Must be the cup's present round, since standing passes over whoever has another one.
        for (GoldBattlePlayer& player : top) player.round = cup.round;
    }
}

// Of two who haven't come the second goes on.
void decide(Cup& cup, GoldBattlePlayer& one, GoldBattlePlayer& other) {
    // An entry that is already past the cup's round has won its duel.
    auto hasWon = [&](const Cup::Entry* entry) { return entry && entry->round > cup.round; };
    auto *first = cup.entry(one.playerId), *second = cup.entry(other.playerId);
    // Chance decides only between two strangers. Against a stranger an entry goes on only if it
    // has won, and the first of two entries likewise needs a win of his own, or else the second
    // goes on.
    bool firstWins = first || second ? hasWon(first) || (!first && !hasWon(second)) : randomInt(0, 1) == 1;
    GoldBattlePlayer& winner = firstWins ? one : other;
    winner.round = cup.round + 1;
    // endRound has marked everybody who didn't win as out, so one who goes on without a duel must
    // be brought back in here.
    if (Cup::Entry* entry = cup.entry(winner.playerId)) entry->round = winner.round, entry->isOut = false;
}

// ---- bets

void payBet(PracticeServer& server, Cup& cup, const PlayerId& playerId, const GoldBattleBet& bet) {
    const CrossPvpRoundConfig& cfg = cfgOf(cup.round);
    // Kinds count from 1. A 0 wraps round to the largest size and is turned away by the check
    // below, which also covers lists of different lengths.
    std::size_t kind = std::size_t(bet.betType) - 1;
    if (kind >= std::min({cfg.bet.size(), cfg.betWin.size(), cfg.betLose.size()})) return;
    bool isWon = false;
    std::string name;
    // A bet holds only the player's id and no zone, so all lists are searched. Losers stay in
    // them, and so the name is found for a lost bet as well.
    for (const auto& [zone, top] : cup.top)
        if (auto chosen = std::ranges::find(top, bet.playerId, &GoldBattlePlayer::playerId); chosen != top.end())
            isWon = chosen->round > cup.round, name = chosen->roleName;
    std::string round = "第" + std::to_string(cup.round) + "场";
    practiceMail(server, playerId,
                 {.title = "跨服争霸竞猜",
                  .content = round + (isWon ? "竞猜成功，" + name + "获得了胜利！这是您赢得的绑元。"
                                            : "竞猜失败，" + name + "落败了。这是返还给您的绑元。"),
                  .things = {{coinOf(RoleProp::bindGold), isWon ? cfg.betWin[kind] : cfg.betLose[kind], 0}}});
}

// ---- rounds

void endRound(PracticeServer& server, Cup& cup) {
    // The order matters: running duels are settled first, so that their results count before
    // whoever hasn't got past this round is marked as out. The bracket is decided after that, and
    // the bets come last because they look at the winners' raised rounds. cup.round must stay the
    // same throughout.
    practiceEach(server, [](PracticePlayer& one) { practiceSettleDuel(one); });
    for (auto& [playerId, entry] : cup.entries)
        if (!entry.isOut && entry.round <= cup.round) entry.isOut = true; // he hasn't come
    std::size_t count = neighbours(cup);
    // Earlier rounds have no lists, there only the entries count.
    if (cup.round >= roundOf16())
        for (auto& [zone, top] : cup.top)
            for (std::size_t from = 0; from < top.size(); from += 2 * count) {
                // Each step takes two blocks that lie side by side. With a count of 2 these are
                // places 0-1 against 2-3, then 4-5 against 6-7; in the last round 0-7 meet 8-15.
                GoldBattlePlayer *one = standing(cup, top, from, count),
                                 *other = standing(cup, top, from + count, count);
                // Where one side has nobody left in this round, the pair is passed over and nobody
                // is raised.
                if (one && other) decide(cup, *one, *other);
            }
    for (const auto& [playerId, bets] : cup.bets)
        if (auto bet = bets.find(cup.round); bet != bets.end()) payBet(server, cup, playerId, bet->second);
}

// Needs endRound to have run for the last round: only then does the winner stand one round above
// all others of his list.
void crown(PracticeServer& server, Cup& cup) {
    std::map<int, GCCrossPVPChampionNotify> champions;
    for (const auto& [zone, top] : cup.top) {
        auto best = std::ranges::max_element(top, {}, &GoldBattlePlayer::round);
        if (best == top.end()) continue;
        std::vector<Reward> prize = rowOrNone<CrossPvpBattleConfig>(zone).areaChampionList;
        if (zone == HonourZone)
            practiceAddRewards(prize, rowOrNone<GoldBattleConfig>().areaChampion); // the grand final
        // Looks are known only for players of this server; a stranger is shown with those of an
        // empty record.
        RoleRecord role = cup.entry(best->playerId) ? practiceRole(server, best->playerId) : RoleRecord{};
        cup.champions[zone] = best->roleName;
        champions[zone] = {.playerId = best->playerId,
                           .name = best->roleName,
                           .level = best->level,
                           .career = best->career,
                           .avatarId = role.looks.avatarId,
                           .weaponId = role.looks.weaponId,
                           .wingId = role.looks.wingId,
                           .itemList = prize};
        if (cup.entry(best->playerId))
            practiceMail(server, best->playerId,
                         {.title = "跨服争霸冠军", .content = "恭喜您夺得本届跨服争霸的战区冠军！", .things = prize});
    }
    practiceEach(
        server,
        [&](PracticePlayer& one) { return cup.entry(one.role.playerId) || cup.bets.contains(one.role.playerId); },
        [&](PracticePlayer& one) {
            // A zone without a champion gives an empty message here, which still carries the
            // player's own awards. Somebody who has only bet gets the champion of the zone that
            // his score or level leads to.
            GCCrossPVPChampionNotify champion = champions[zoneOf(one)];
            if (const Cup::Entry* own = cup.entry(one.role.playerId)) champion.selfItemList = own->awards;
            one.send(champion);
        });
}

// Replaces the whole cup, so entries, bets and lists are gone and only the names of the champions
// are carried over.
void beginAnew(Cup& cup, double at) { cup = {.endsAt = at + SignUpTime, .champions = cup.champions}; }

// One call makes exactly one step. What a phase needs from the old round, as endRound does, has to
// come before prepare changes it.
void nextPhase(PracticeServer& server, Cup& cup) {
    auto prepare = [&](int round) {
        // Counts from the end of the last phase and not from now, so late calls don't stretch the
        // timetable. At least one second is added, so that the loop in pass gets on even with a
        // time of 0 in the table. The round is set before seat, which copies it to the players.
        cup.phase = Prepare, cup.round = round, cup.endsAt += std::max(1, cfgOf(round).readyTime);
        if (round == roundOf16()) seat(server, cup);
    };
    if (cup.phase == SignUp) {
        prepare(1);
    } else if (cup.phase == Prepare) {
        cup.phase = Fight, cup.endsAt += std::max(1, rowOrNone<GoldBattleConfig>().time);
    } else if (cup.phase == Fight) {
        endRound(server, cup);
        if (cup.round < lastRound()) {
            prepare(cup.round + 1);
        } else {
            cup.phase = Over, cup.endsAt += RestTime;
            crown(server, cup);
        }
    } else {
        // In a late call this is the present moment, so catching up ends with a fresh sign-up of
        // full length instead of playing through all the championships that were missed.
        beginAnew(cup, std::max(cup.endsAt, now()));
    }
    for (const auto& [playerId, entry] : cup.entries) // what he has reached
        if (PracticePlayer* player = server.player(playerId)) practiceTellChampionship(*player);
    practiceTellAll(server, GCCrossPVPUpdateNotify{cup.phase, cup.round});
}

void pass(PracticeServer& server) {
    // A loop, since several phases may have run out since the last call; each is then played
    // through in order, with its duels, bets and mails.
    Cup& cup = practiceChampionship(server);
    while (now() >= cup.endsAt) nextPhase(server, cup);
}

// One begins at the hour that the activities tell, too, unless somebody of this server takes part in the last.
void keepHour(PracticeServer& server) {
    constexpr int Late = 5; // seconds
    Cup& cup = practiceChampionship(server);
    // The last condition keeps a sign-up that has just begun from being begun again on each second
    // of the window: for its first 5 seconds more than 175 of the 180 are left, and by then the
    // window has closed.
    if (!cup.entries.empty() || !cup.bets.empty() || (cup.phase == SignUp && cup.left() > SignUpTime - Late)) return;
    double second = now() - double(practiceMidnight());
    for (auto [opens, time] : practiceHours(CopyDef::COPY_ID_GOLD_BATTLE)) {
        if (second < double(opens) || second >= double(opens + Late)) continue;
        beginAnew(cup, now());
        practiceTellAll(server, GCCrossPVPUpdateNotify{cup.phase, cup.round});
    }
}

// Whoever watches the last sixteen hears the other watchers.
void cheer(PracticePlayer& player) {
    constexpr int Every = 7; // seconds
    constexpr const char* Lines[] = {"%s必胜！", "我押了%s，稳了！", "%s加油！", "%s这一场不好打……",
                                     "%s的剑法又精进了"};
    const Cup& cup = practiceChampionship(player.server);
    int moment = clampTo<int>(cup.left());
    auto top = cup.top.find(zoneOf(player));
    if (cup.round < roundOf16() || cup.phase == Over || moment % Every || top == cup.top.end()) return;
    std::vector<std::string> names; // of those who still fight
    for (const GoldBattlePlayer& one : top->second)
        if (one.round == cup.round) names.push_back(one.roleName);
    if (names.empty()) return;
    player.send(GCSubtitleNotify{
        format(Lines[moment / Every % int(std::size(Lines))], names[std::size_t(moment) % names.size()]),
        practicePersonId(moment % PracticePeople + 1)});
}

} // namespace

// ---- what is known of it

double PracticeChampionship::left() const { return std::max(0., endsAt - now()); }
PracticeChampionship::Entry* PracticeChampionship::entry(const PlayerId& playerId) {
    auto found = entries.find(playerId);
    return found == entries.end() ? nullptr : &found->second;
}
// Null outside the fight, and also for one who has already won in this round, since his round is
// then ahead of the cup's.
PracticeChampionship::Entry* PracticeChampionship::fighter(const PlayerId& playerId) {
    Entry* own = entry(playerId);
    return own && !own->isOut && own->round == round && phase == Fight ? own : nullptr;
}

// The way to reach the cup, as the first call sets it up: an end of 0 means that it hasn't begun
// yet. Each zone gets a stranger's name as its champion, so the list isn't empty before the first
// final.
PracticeChampionship& practiceChampionship(PracticeServer& server) {
    auto& cup = server.common.data<PracticeChampionship>();
    if (cup.endsAt > 0) return cup;
    cup.endsAt = now() + SignUpTime;
    for (const auto& [id, row] : require<CrossPvpBattleConfig>())
        cup.champions[int(id.number)] = stranger(int(id.number), 99).roleName;
    return cup;
}

void practiceTellChampionship(PracticePlayer& player) {
    Cup& cup = practiceChampionship(player.server);
    int zone = zoneOf(player);
    // The time is rounded up, so 0.4 seconds show as 1 and not as 0 while the phase still runs.
    GCCrossPVPGetDataRsp all{.battleInfo = {.battleId = zone,
                                            .playerCount = signedUp(cup),
                                            .state = cup.phase,
                                            .time = clampTo<int>(std::ceil(cup.left())),
                                            .round = cup.round},
                             .round16 = roundOf16(),
                             .championMap = cup.champions,
                             .honourScore = player.data<Honour>().score,
                             .honourNeedScore = HonourNeeded};
    if (auto top = cup.top.find(zone); top != cup.top.end()) all.battleInfo.topList = top->second;
    if (auto bets = cup.bets.find(player.role.playerId); bets != cup.bets.end()) all.betList = bets->second;
    if (const Cup::Entry* own = cup.entry(player.role.playerId)) {
        constexpr int NoOpponent = 2;
        all.battleId = own->battleId, all.lifeCount = own->lives, all.playerRound = own->round;
        all.roundState = own->isOut ? NoOpponent : 0;
    }
    player.send(all);
}

// Gives an empty player if he hasn't signed up or if nobody is left in the other block.
GoldBattlePlayer practiceRivalInRound(PracticeServer& server, const PlayerId& playerId) {
    constexpr int Others = 100; // who don't reach the last sixteen
    Cup& cup = practiceChampionship(server);
    const Cup::Entry* own = cup.entry(playerId);
    if (!own) return {};
    // This may add an empty list before the bracket is seated; crown and cheer pass over such a
    // list.
    auto& top = cup.top[own->battleId];
    auto place = std::size_t(std::ranges::find(top, playerId, &GoldBattlePlayer::playerId) - top.begin());
    // Outside the lists the rival depends only on zone and round, so asking again in the same
    // round gives the same one.
    if (place == top.size()) return stranger(own->battleId, Others + cup.round);
    std::size_t count = neighbours(cup);
    // Flipping the lowest bit of the block's number gives the block next to it. Place 5 with a
    // count of 2 is in block 2, its rival in block 3, which starts at place 6.
    const GoldBattlePlayer* rival = standing(cup, top, (place / count ^ 1) * count, count);
    return rival ? *rival : GoldBattlePlayer{};
}

// Expects a player who has signed up, as the zone of his entry chooses the award, and must be
// called while cup.round is still the round of the duel.
std::vector<Reward> practicePayDuel(PracticePlayer& player, bool isWon) {
    constexpr int Reason = 46;
    Cup& cup = practiceChampionship(player.server);
    Cup::Entry& entry = cup.entries[player.role.playerId];
    const auto& awards = isWon ? cfgOf(cup.round).winAward : cfgOf(cup.round).loseAward;
    auto own = awards.find(entry.battleId);
    if (own == awards.end()) return {};
    practiceGive(player, own->second, Reason);
    // Gathered over all rounds for the message at the end, where crown sends them as his own list.
    practiceAddRewards(entry.awards, own->second);
    // Honour money counts for the score as well. It can open the honour zone, but only for the
    // next sign-up, because zoneOf goes by the entry until then.
    for (const Reward& reward : own->second)
        if (currencyOf(reward.itemId) == RoleProp::honourMoney) player.data<Honour>().score += int(reward.count);
    return own->second;
}

std::int64_t practiceBetsOn(PracticeServer& server, const PlayerId& playerId) {
    constexpr int Least = 1500, Step = 500;
    const Cup& cup = practiceChampionship(server);
    std::int64_t all = Least;
    // Makes up a sum that stays the same for the same id, in steps of 250. The digit 1 has the
    // code 49 and adds 4 * 500 / 2 = 1000, a 0 adds 750, so the id 10 begins at 3250.
    for (char digit : playerId) all += digit % 5 * Step / 2;
    for (const auto& [id, bets] : cup.bets)
        if (auto bet = bets.find(cup.round); bet != bets.end() && bet->second.playerId == playerId)
            all += cfgOf(cup.round).bet[std::size_t(bet->second.betType) - 1];
    return all;
}

// ---- what players do

ZK_BEGINNER { player.data<Honour>().score = 0; }
ZK_NEW_ROLE { player.addItem(Token, 5); }
ZK_ON_ENTER {
    pass(player.server);
    if (practiceChampionship(player.server).entry(player.role.playerId)) practiceTellChampionship(player);
}
// The phase is brought up to date first, since the other two go by it.
ZK_ON_SECOND {
    pass(player.server);
    keepHour(player.server);
    cheer(player);
}

ZK_ANSWER(CGCrossPVPGetDataReq) { practiceTellChampionship(player); }

ZK_ANSWER(CGCrossPVPSignUpReq) {
    Cup& cup = practiceChampionship(player.server);
    const auto& zone = rowOrNone<CrossPvpBattleConfig>(zoneOf(player));
    if (cup.phase != SignUp) return player.error(SignUpOver);
    if (cup.entry(player.role.playerId)) return player.error(SignedUp);
    if (player.role.level < ENUM::GOLDBATTLE_DEFINE::APPLY_LEVEL) return player.error(LevelTooLow);
    // Comes after the other checks because it takes the token; whoever is refused above keeps his.
    // A zone without an itemId costs nothing.
    if (zone.itemId && !player.takeItem(zone.itemId, std::max(1, zone.itemCount))) return player.error(NoToken);
    // The right side is evaluated before the entry is made, so zoneOf still chooses by score and
    // level and doesn't read the new, empty entry.
    cup.entries[player.role.playerId] = {.battleId = zoneOf(player), .lives = Lives};
    player.send(GCCrossPVPSignUpRsp{signedUp(cup)});
}

ZK_ANSWER(CGCrossPVPBuyLifeReq) {
    Cup& cup = practiceChampionship(player.server);
    Cup::Entry* own = cup.entry(player.role.playerId);
    if (!own || own->isOut || cup.phase != Prepare || own->lives >= Lives) return player.error(NoNeedOfLives);
    // The price is for each missing life: with 2 of 5 left he pays three times moneyCount and is
    // filled up at once.
    if (!player.pay(RoleProp::gold, cfgOf(cup.round).moneyCount * (Lives - own->lives)))
        return player.error(TooLittleGold);
    own->lives = Lives;
    player.send(GCCrossPVPBuyLifeRsp{Lives});
}

ZK_ANSWER(CGCrossPVPBetReq) {
    Cup& cup = practiceChampionship(player.server);
    auto zone = cup.top.find(request.battleId);
    // Lists are seated only for the last sixteen, so there is nothing to bet on before. The chosen
    // one must also still be in, as those who have lost stay in the list.
    bool isOpen = cup.phase == Prepare && request.round == cup.round && zone != cup.top.end() &&
                  std::ranges::any_of(zone->second, [&](const GoldBattlePlayer& one) {
                      return one.playerId == request.playerId && one.round == cup.round;
                  });
    if (!isOpen) return player.error(BetsClosed);
    const std::vector<int>& amounts = cfgOf(cup.round).bet;
    if (request.betType < 1 || request.betType > int(amounts.size())) return;
    auto& bets = cup.bets[player.role.playerId];
    // Bets are kept by round, one for each, and so one player can back a single fighter in a
    // round, whatever the zone.
    if (bets.contains(cup.round)) return player.error(BetTwice);
    int amount = amounts[std::size_t(request.betType) - 1];
    if (player.prop(RoleProp::bindGold) < amount) return player.error(TooLittleBound);
    // The stake is gone at once; what comes back, won or lost, payBet sends by mail when the round
    // ends.
    player.addProp(RoleProp::bindGold, -amount);
    bets[cup.round] = {request.playerId, request.betType};
    player.send(GCCrossPVPBetRsp{cup.round, request.playerId, request.betType});
}

} // namespace zk
