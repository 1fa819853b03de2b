/*
 * Shows the players of a boss fight how guilds and guild mates stand, and pays them when it ends.
 * One snapshot made by ranks() serves the request, the regular news during the fight and the final
 * result. At the end his places are looked up in that snapshot, turned into prizes and sent to
 * him, and then he is led out.
 */
#include "tables/GrabBoss.h"

#include "core/Tables.h"
#include "practice/Battles.h"
#include "practice/DuelRoom.h"
#include "practice/Guild.h"
#include "protocol/CopyDef.h"
#include "protocol/GuildContest.h"

#include <algorithm>

// Guilds fight for many bosses: their ranking and that of the player's guild, and whom its members follow.
namespace zk {
namespace {

constexpr int TellEvery = 3; // seconds

// A rank is the position in its list, counted from 1 while rows are added, so both sources have to
// come in ranking order. Fighters who are no mates are skipped before counting: a player fifth of
// all but second among his mates gets rank 2.
GCGetGrabBossInfoRsp ranks(PracticePlayer& player) {
    GCGetGrabBossInfoRsp all;
    for (const ContestGangRow& guild : practiceGuildRanking(player))
        all.gangScoreMap.push_back({int(all.gangScoreMap.size()) + 1, guild.name, guild.point});
    for (const PracticeFighter& fighter : player.data<PracticeFight>().ranking())
        if (practiceIsMate(player, fighter))
            all.playerScoreMap.push_back(
                {int(all.playerScoreMap.size()) + 1, fighter.roleName, fighter.score, fighter.playerId});
    return all;
}

std::vector<Reward> prizesOf(const GCGrabBossResultNotify& result) {
    std::vector<Reward> all;
    // Ranks count from 1 and the lists from 0, so rank 2 takes entry 1. A rank of 0 or one past
    // the end of the list adds nothing.
    auto add = [&](const std::vector<std::vector<Reward>>& byRank, int rank) {
        if (rank >= 1 && rank <= int(byRank.size())) practiceAddRewards(all, byRank[std::size_t(rank) - 1]);
    };
    if (const auto* prizes = require<GrabBossConfig>().find(1)) {
        const std::vector<std::vector<Reward>>* guilds[] = {&prizes->fistGangPrize, &prizes->secondGangPrize,
                                                            &prizes->thirdGangPrize};
        add(prizes->gangRankPrize, result.gangRankIndex);
        // Prizes by personal rank exist for the first three guilds; the check also keeps the index
        // inside the array of three.
        if (result.gangRankIndex >= 1 && result.gangRankIndex <= 3)
            add(*guilds[result.gangRankIndex - 1], result.personalRankIndex);
    }
    if (const auto* extra = require<GrabBossPrizeConfig>().find(result.extraPrizeIndex))
        add(extra->extraPrize, result.gangRankIndex);
    return all;
}

void end(PracticePlayer& player, const PracticeFight&, bool) {
    GCGetGrabBossInfoRsp all = ranks(player);
    GCGrabBossResultNotify result;
    for (const GrabBossRow& guild : all.gangScoreMap) {
        if (guild.rank <= 3) result.gangInfoList.push_back(guild.name);
        if (guild.name == practiceOwnGuild(player)) result.gangRankIndex = guild.rank;
    }
    auto self = std::ranges::find(all.playerScoreMap, player.role.playerId, &GrabBossRow::playerId);
    if (self != all.playerScoreMap.end()) result.personalRankIndex = self->rank;
    // Has to be set before prizesOf() runs, which finds the extra prizes by this index and then
    // picks among them by the guild's rank.
    result.extraPrizeIndex = 1;
    practiceGiveMember(player, prizesOf(result));
    player.send(result);
    practiceLeaveSoon(player, 30);
}
const PracticeFightEnd grabBossEnd(CopyDef::GrabBoss, end);
const PracticeDoor grabBossDoor(CopyDef::COPY_ID_GRAB_BOSS, practiceDuelLine<CopyDef::COPY_ID_GRAB_BOSS>);

} // namespace

ZK_ANSWER(CGGetGrabBossInfoReq) { player.send(ranks(player)); }
ZK_ANSWER(CGGetAllGrabBossInfoReq) {
    GCGetAllGrabBossInfoRsp all{.worldLevel = PracticeWorldLevel};
    for (const PracticeBoss& boss : practiceBosses(player)) all.bossList[boss.monsterId] = boss.backIn;
    player.send(all);
}

// The best of his guild fights the boss that has most life left.
ZK_ANSWER(CGGrabBossFollowReq) {
    GCGrabBossFollowRsp leader;
    double most = 0;
    // Bosses that are waiting to come back are passed over, and so are those without life, as the
    // search starts at 0. Of equals the first one stays; if none is left, the answer keeps its
    // default position.
    for (const PracticeBoss& boss : practiceBosses(player))
        if (!boss.backIn && boss.hpRate > most)
            most = boss.hpRate, leader.pos = player.data<PracticeScene>().monsters.at(boss.objId).pos;
    player.send(leader);
}

ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType == CopyDef::GrabBoss && !fight.isOver && fight.secondsLeft % TellEvery == 0)
        player.send(ranks(player));
}

} // namespace zk
