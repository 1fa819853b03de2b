/*
 * Turns the camps of a fight into guilds and answers the panels that ask for points, shares of the
 * damage and things picked up. sideOf numbers the camp of a fighter, practiceGuildOf makes a name
 * of that number, and the rankings add up scores or damage under these names. Nothing is stored
 * here: the answers are worked out anew from the player's PracticeFight.
 */
#include "practice/Battles.h"

#include "core/Tables.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/CopyRoom.h"
#include "protocol/GuildContest.h"

#include <algorithm>

// What the panels ask while a fight goes on: camps, scores and rankings.
namespace zk {
namespace {

constexpr const char* Guilds[] = {"云天盟", "破军堂", "逍遥阁"};

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }

// Side 0 is kept for the camp of the first fighter, so there must be one. With camps 1, 2, 3 and
// the first fighter in camp 1, camp 3 has index 2 and becomes side 2. The max lifts index 0 to 1,
// and the remainder keeps the result inside Guilds.
std::size_t sideOf(const PracticeFight& fight, const PracticeFighter& fighter) {
    const std::vector<int>& camps = PracticeFightRules::of(fight.copyType).camps;
    if (fighter.camp == fight.fighters.front().camp) return 0;
    return std::max<std::size_t>(1, std::size_t(std::ranges::find(camps, fighter.camp) - camps.begin()) %
                                        std::size(Guilds));
}
// Counts places from 1. Without a match it gives rows.size() + 1, so a caller has to compare it
// with the size before using it as an index.
template <class Rows, class IsOwn> int rankOf(const Rows& rows, IsOwn isOwn) {
    return int(std::ranges::find_if(rows, isOwn) - rows.begin()) + 1;
}

// Hurts are kept by monster and then by player, so his part is looked up under each monster and
// summed; monsters that he hasn't touched add nothing.
std::int64_t totalHurt(const PracticeFight& fight, const PlayerId& playerId) {
    std::int64_t all = 0;
    for (const auto& [monsterId, hurts] : fight.hurts)
        if (auto own = hurts.find(playerId); own != hurts.end()) all += own->second;
    return all;
}

} // namespace

std::string practiceOwnGuild(const PracticePlayer& player) {
    return player.role.gangName.empty() ? Guilds[0] : player.role.gangName;
}
std::string practiceGuildOf(PracticePlayer& player, const PracticeFighter& fighter) {
    std::size_t side = sideOf(fightOf(player), fighter);
    return side == 0 ? practiceOwnGuild(player) : Guilds[side];
}
bool practiceIsMate(PracticePlayer& player, const PracticeFighter& fighter) {
    return sideOf(fightOf(player), fighter) == 0;
}
static std::map<std::string, int> guildScores(PracticePlayer& player) {
    std::map<std::string, int> scores;
    for (const PracticeFighter& fighter : fightOf(player).fighters)
        scores[practiceGuildOf(player, fighter)] += fighter.score;
    return scores;
}
std::vector<ContestGangRow> practiceGuildRanking(PracticePlayer& player) {
    std::vector<ContestGangRow> rows;
    for (const auto& [name, score] : guildScores(player)) rows.push_back({name, score});
    // The rows arrive in the order of names, as they come from a map, and the stable sort leaves
    // guilds with equal points in that order.
    std::ranges::stable_sort(rows, std::greater(), &ContestGangRow::point);
    return rows;
}

// ---- what a copy has brought so far

ZK_ANSWER(CGCopyPickItemInfoReq) { player.send(GCCopyPickItemInfoRsp{fightOf(player).picked}); }

// ---- guilds

ZK_ANSWER(CGAskGangPointListReq) {
    auto rows = practiceGuildRanking(player);
    int rank = rankOf(rows, [&](auto& row) { return row.name == practiceOwnGuild(player); });
    // When his guild has no row, the rank lies one past the end; then 0 points are sent and the
    // rows aren't read.
    player.send(GCAskGangPointListRsp{rows, rank, rank <= int(rows.size()) ? rows[std::size_t(rank) - 1].point : 0});
}
ZK_ANSWER(CGAskPlayerPointListReq) {
    GCAskPlayerPointListRsp all{.myPoint = fightOf(player).ownScore()};
    for (const PracticeFighter& fighter : fightOf(player).ranking())
        all.playerPointList.push_back({fighter.playerId, fighter.roleName, fighter.score});
    all.myPointRank = rankOf(all.playerPointList, [&](auto& row) { return row.playerId == player.role.playerId; });
    player.send(all);
}
ZK_ANSWER(CGAskHurtListReq) {
    const PracticeFight& fight = fightOf(player);
    std::map<std::string, double> hurts;
    double all = 0;
    for (const PracticeFighter& fighter : fight.fighters) {
        double hurt = double(totalHurt(fight, fighter.playerId));
        hurts[practiceGuildOf(player, fighter)] += hurt;
        all += hurt;
    }
    GCAskHurtListRsp list;
    // Damage of 300 and 100 gives rates of .75 and .25. The max keeps the division from being by
    // zero before anybody has hurt anything.
    for (const auto& [name, hurt] : hurts) list.hurtList.push_back({name, hurt / std::max(1., all)});
    std::ranges::stable_sort(list.hurtList, std::greater(), &ContestHurtRow::rate);
    list.myGangHurtRank = rankOf(list.hurtList, [&](auto& row) { return row.gangName == practiceOwnGuild(player); });
    list.myGanghurtRate = hurts[practiceOwnGuild(player)] / std::max(1., all);
    player.send(list);
}

} // namespace zk
