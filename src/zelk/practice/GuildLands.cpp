/*
 * Plays the rounds of the war for ten territories and hands out the chests that a guild's
 * territory brings its members each day. All players share one PracticeWar: prepare pairs the
 * guilds, guesses are taken until the war runs, settle moves the territories and pays the guesses,
 * and after a while prepare pairs anew. The tick of a single player drives these steps, so that
 * they happen once for the server. Chests are kept for each player and depend on the war only
 * through the territory his guild holds.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/Territories.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"
#include "tables/Battle.h"

#include <algorithm>

// The territories outside of the fights for them: who holds one, who meets whom, guesses, and the chests of the day.
namespace zk {
namespace {

// 11 isn't a territory but what territoryOf gives for guilds without one; it also serves as key
// into the welfare table.
constexpr int Territories = 10, WithoutTerritory = 11, ResultsFor = 300; // seconds
constexpr int TimesError = 7, LeaderType = 2;
enum Error : int { GuessIsOver = 127509, HasGuessed };

int territoryOf(PracticeServer& server, const GangId& id) {
    for (const auto& [territory, holder] : practiceWar(server).holders)
        if (holder == id) return territory;
    return WithoutTerritory;
}

std::string leaderOf(PracticeGuild& guild) {
    for (const auto& [id, member] : guild.record().memberList)
        if (member.post == GangPost::Leader) return member.memberName;
    return "";
}
std::int64_t powerOf(PracticeServer& server, const GangId& id) {
    auto guild = practiceGuilds(server).find(id);
    return guild == practiceGuilds(server).end() ? 0 : guild->second.record().gangPower;
}

// ---- the war

// A guild without a territory: one that a player leads, or the strongest.
GangId challenger(PracticeServer& server) {
    GangId best;
    // Pairs compare by their first part, so a guild led by a player goes before a stronger one
    // that isn't; power decides only among equals. The result stays empty when no guild is without
    // a territory.
    auto worth = [&](PracticeGuild& guild) {
        bool isPlayers = std::ranges::any_of(guild.record().memberList, [](const auto& each) {
            return each.second.post == GangPost::Leader && !practicePersonNumber(each.first);
        });
        return std::pair(isPlayers, guild.record().gangPower);
    };
    for (auto& [id, guild] : practiceGuilds(server))
        if (territoryOf(server, id) == WithoutTerritory &&
            (best.empty() || worth(guild) > worth(practiceGuilds(server).at(best))))
            best = id;
    return best;
}

void prepare(PracticeServer& server, PracticeWar& war) {
    war.winners.clear(), war.guesses.clear(), war.entrants.clear();
    war.resultsUntil = 0;
    std::erase_if(war.holders, [&](const auto& held) { return !practiceGuilds(server).contains(held.second); });
    // Rounds alternate: 1 meets 2, 3 meets 4 up to 9 and 10, then 2 meets 3 up to 8 and 9, while
    // 10 meets the challenger. The holder of the lower number stands in the odd slot in odd rounds
    // and in the even slot otherwise; settle reads the slots by the same rule.
    war.isForOdd = !war.isForOdd;
    for (int first = war.isForOdd ? 1 : 2, slot = 1; first <= Territories; first += 2, slot += 2) {
        GangId below = first == Territories ? challenger(server) : war.holders[first + 1];
        war.entrants[war.isForOdd ? slot : slot + 1] = war.holders[first];
        war.entrants[war.isForOdd ? slot + 1 : slot] = below;
    }
}

void tellStanding(PracticePlayer& player) {
    PracticeWar& war = practiceWar(player.server);
    auto& guilds = practiceGuilds(player.server);
    GCGetLiegeanceDataRsp answer{.ligeanceWinMap = war.winners};
    if (auto guess = war.guesses.find(player.role.playerId); guess != war.guesses.end())
        answer.guessGangId = guess->second;
    for (const auto& [territory, id] : war.holders)
        if (auto holder = guilds.find(id); holder != guilds.end())
            answer.ligeanceToGangData[territory] = {id, holder->second.record().name, leaderOf(holder->second)};
    for (const auto& [slot, id] : war.entrants)
        if (auto guild = guilds.find(id); guild != guilds.end())
            answer.ligeanceList[slot] = {id, guild->second.record().name, guild->second.record().gangPower};
    player.send(answer);
}
void tellAll(PracticeServer& server) { practiceEach(server, tellStanding); }

void payGuesses(PracticeServer& server, const PracticeWar& war) {
    const LigeanceConfig& cfg = rowOrNone<LigeanceConfig>();
    for (const auto& [playerId, guild] : war.guesses) {
        bool isRight = war.winners.contains(guild);
        practiceMail(server, playerId,
                     {.title = "领地战竞猜奖励",
                      .content = isRight ? "您支持的仙盟在领地战中获胜，支持胜利奖已随信附上。"
                                         : "您支持的仙盟在领地战中落败，支持参与奖已随信附上。",
                      .things = isRight ? cfg.guessWinAwards : cfg.guessFaildAwards});
    }
}

// Where players have fought, what they have reached decides, elsewhere mostly strength.
void settle(PracticeServer& server, PracticeWar& war) {
    for (int first = war.isForOdd ? 1 : 2, slot = 1; first <= Territories; first += 2, slot += 2) {
        GangId holder = war.entrants[war.isForOdd ? slot : slot + 1],
               rival = war.entrants[war.isForOdd ? slot + 1 : slot];
        // The stronger one takes the territory, a tie leaves it with the holder, and when both
        // exist one roll of four turns this round. Guilds in ahead override that; if both are in
        // it, the rival wins because it is checked last.
        bool isTaken = !rival.empty() && (holder.empty() || powerOf(server, rival) > powerOf(server, holder));
        if (!rival.empty() && !holder.empty() && randomInt(1, 4) == 1) isTaken = !isTaken;
        if (war.ahead.contains(holder)) isTaken = false;
        if (war.ahead.contains(rival)) isTaken = true;
        if (const GangId& winner = isTaken ? rival : holder; !winner.empty()) war.winners[winner] = true;
        if (!isTaken) continue;
        // The two swap: a rival from 4 takes 3, and the holder drops to 4. After 10 there is
        // nothing to drop to, so its loser goes without.
        war.holders[first] = rival;
        if (first < Territories) war.holders[first + 1] = holder;
    }
    war.resultsUntil = std::int64_t(the<Clock>().now()) + ResultsFor;
    // Goes by the winners, so it has to come after the loop.
    payGuesses(server, war);
    // The holders are already the new ones here. Those who fought get place 1 if their guild now
    // holds territory 1 and place 2 for another; a guild left without one gets no place here.
    for (const auto& [territory, id] : war.holders)
        practiceEach(
            server,
            [&](PracticePlayer& one) {
                PracticeGuild* guild = practiceGuild(one);
                return guild && guild->id == id && war.fighters.contains(one.role.playerId);
            },
            [&](PracticePlayer& one) { practiceGuildPlace(one, PracticeBattle::Territories, territory == 1 ? 1 : 2); });
}

// ---- the chests of the day

struct TerritoryChests {
    std::int64_t day = 0;
    int merit = 0; // so many have been opened, from the first
    bool leader = false;
    ZK_FIELDS(day, merit, leader)
};
TerritoryChests& chestsOf(PracticePlayer& player) {
    auto& own = player.data<TerritoryChests>();
    // A new day closes all chests again, so they have to be read through here and not straight
    // from the player's data.
    if (own.day != practiceMidnight()) own = {.day = practiceMidnight()};
    return own;
}
bool canClaim(PracticePlayer& player) {
    PracticeGuild* guild = practiceGuild(player);
    // 0 stands for no guild. The table must not have such a row, because what follows the lookup
    // expects a guild.
    int territory = guild ? territoryOf(player.server, guild->id) : 0;
    const LigeanceWelfareConfig* cfg = require<LigeanceWelfareConfig>().find(territory);
    if (!cfg) return false;
    const TerritoryChests& own = chestsOf(player);
    bool leads = guild->member(player.role.playerId)->post == GangPost::Leader;
    if (leads && !own.leader && territory != WithoutTerritory) return true;
    if (own.merit >= int(cfg->welfare.size())) return false;
    const auto& next = cfg->welfare[std::size_t(own.merit)];
    return !next.items.empty() && player.prop(RoleProp::dayGangMoney) >= next.threshold;
}
struct KnownClaim {
    bool waits = false; // as his client marks it
};
void tellClaim(PracticePlayer& player) {
    // Remembers what it sends, so that the tick speaks up only when the answer changes.
    player.send(GCGetLigeanceRedStateRsp{player.data<KnownClaim>().waits = canClaim(player)});
}

void tellChests(PracticePlayer& player) {
    const TerritoryChests& own = chestsOf(player);
    // One number tells both: three chests and the leader's make 13.
    player.send(GCGetLigeanceAwardsRsp{own.merit + (own.leader ? 10 : 0)});
}

} // namespace

// The older guilds hold them from the start.
PracticeWar& practiceWar(PracticeServer& server) {
    auto& war = server.common.data<PracticeWar>();
    if (!war.holders.empty()) return war;
    for (const auto& [id, guild] : practiceGuilds(server))
        if (int next = int(war.holders.size()) + 1; next <= Territories) war.holders[next] = id;
    // The holders have to be filled before: prepare can come back here through challenger and
    // territoryOf, and then returns at the check above. While there are no guilds nothing is set
    // up, and the next call tries again.
    if (!war.holders.empty()) prepare(server, war);
    return war;
}

int practiceWarSlot(PracticeServer& server, const GangId& guild) {
    // Entrants can hold empty ids where nobody stands, and an empty guild must not match those.
    for (const auto& [slot, id] : practiceWar(server).entrants)
        if (!guild.empty() && id == guild) return slot;
    return 0;
}
GangId practiceWarRival(PracticeServer& server, const GangId& guild) {
    int slot = practiceWarSlot(server, guild);
    // Slots 1 and 2 meet, 3 and 4, and so on, so an odd slot looks one up and an even one looks
    // one down.
    return slot ? practiceWar(server).entrants[slot % 2 ? slot + 1 : slot - 1] : "";
}
int practiceWarTerritory(PracticeServer& server, const GangId& guild) {
    int slot = practiceWarSlot(server, guild);
    // Gives the lower territory of the pair, the one fought for: slots 3 and 4 both make 4, less 1
    // in odd rounds, so 3.
    return slot ? (slot + 1) / 2 * 2 - practiceWar(server).isForOdd : 0;
}

ZK_ANSWER(CGGetLiegeanceDataReq) { tellStanding(player); }

ZK_ANSWER(CGGuessWinGangReq) {
    PracticeWar& war = practiceWar(player.server);
    if (war.runs || !war.winners.empty()) return player.error(GuessIsOver), tellStanding(player);
    if (!practiceWarSlot(player.server, request.gangId)) return player.error(NoSuchGuild);
    // The first guess stays, since emplace doesn't replace it; after the error the answer repeats
    // it.
    if (!war.guesses.emplace(player.role.playerId, request.gangId).second) player.error(HasGuessed);
    player.send(GCGuessWinGangRsp{war.guesses[player.role.playerId]});
}

// Marks what he could claim today as opened without giving it. The leader's chest has to be marked
// first, or canClaim would stay true for the leader of a guild with a territory and the loop
// wouldn't end.
ZK_HAS_PLAYED {
    TerritoryChests& own = chestsOf(player);
    own.leader = true;
    while (canClaim(player)) ++own.merit;
}
ZK_ON_ENTER { tellClaim(player); }

// The first one in the game lets time pass for all.
ZK_ON_SECOND {
    if (canClaim(player) != player.data<KnownClaim>().waits) tellClaim(player);
    PracticeServer& server = player.server;
    if (server.player() != &player) return;
    PracticeWar& war = practiceWar(server);
    bool runs = practiceActTime(CopyDef::Copy_ID_LIGEAN) > 0;
    if (std::exchange(war.runs, runs) != runs) {
        // Winners still on show mean that the next pairs haven't been made. After prepare they are
        // empty, which keeps a round from being skipped by turning isForOdd twice.
        if (runs && !war.winners.empty()) prepare(server, war);
        // Both are cleared at the start and not at the end, because settle still needs them.
        if (runs) war.ahead.clear(), war.fighters.clear();
        else settle(server, war);
    } else if (war.resultsUntil && war.resultsUntil <= std::int64_t(the<Clock>().now())) {
        prepare(server, war);
    } else {
        return;
    }
    tellAll(server);
}

ZK_ANSWER(CGGetLigeanceAwardsInfoReq) { tellChests(player); }

// A chest brings those before it along.
ZK_ANSWER(CGGetLigeanceAwardsReq) {
    PracticeGuild* guild = practiceGuildAs(player, request.type == LeaderType ? GangPost::Leader : GangPost::Member);
    if (!guild) return;
    int territory = territoryOf(player.server, guild->id);
    const LigeanceWelfareConfig* cfg = require<LigeanceWelfareConfig>().find(territory);
    TerritoryChests& own = chestsOf(player);
    if (!cfg) return;
    if (request.type == LeaderType) {
        if (own.leader || territory == WithoutTerritory) return player.error(TimesError);
        own.leader = true;
        practiceGive(player, cfg->masterAwards);
        return tellChests(player);
    }
    // Levels count from 1, while merit is how many are open: with one open, level 3 gives the
    // entries at 1 and 2. Only the threshold of the chest asked for is compared.
    if (request.level <= own.merit || request.level > int(cfg->welfare.size())) return player.error(TimesError);
    if (player.prop(RoleProp::dayGangMoney) < cfg->welfare[std::size_t(request.level) - 1].threshold)
        return player.error(TooLittleMerit);
    while (own.merit < request.level) practiceGive(player, cfg->welfare[std::size_t(own.merit++)].items);
    tellChests(player);
}

ZK_ANSWER(CGGetLigeanceRedStateReq) { tellClaim(player); }

} // namespace zk
