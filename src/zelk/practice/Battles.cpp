#include "core/Tables.h"
#include "practice/Fight.h"
#include "protocol/Battlefield.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/CopyRoom.h"
#include "protocol/GoldBattle.h"
#include "protocol/GuildContest.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"

#include <algorithm>

// What the panels ask while a fight goes on: camps, scores and rankings.
namespace zk {
namespace {

constexpr const char* Guilds[] = {"云天盟", "破军堂", "逍遥阁"};

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }

// Guilds fight as the camps do.
std::string guildOf(const PracticeFight& fight, const PracticeFighter& fighter) {
    const std::vector<int>& camps = PracticeFightRules::of(fight.copyType).camps;
    auto place = std::size_t(std::ranges::find(camps, fighter.camp) - camps.begin());
    return Guilds[place % std::size(Guilds)];
}
std::map<std::string, int> guildScores(const PracticeFight& fight) {
    std::map<std::string, int> scores;
    for (const PracticeFighter& fighter : fight.fighters) scores[guildOf(fight, fighter)] += fighter.score;
    return scores;
}
template <class Row> std::vector<Row> bestFirst(const std::map<std::string, int>& scores) {
    std::vector<Row> rows;
    for (const auto& [name, score] : scores) rows.push_back({name, score});
    std::ranges::stable_sort(rows, std::greater(), &Row::point);
    return rows;
}
template <class Rows, class IsOwn> int rankOf(const Rows& rows, IsOwn isOwn) {
    return int(std::ranges::find_if(rows, isOwn) - rows.begin()) + 1;
}

int scoreOf(const PracticeFight& fight) { return fight.fighters.empty() ? 0 : fight.fighters.front().score; }
std::int64_t totalHurt(const PracticeFight& fight, const PlayerId& playerId) {
    std::int64_t all = 0;
    for (const auto& [monsterId, hurts] : fight.hurts)
        if (auto own = hurts.find(playerId); own != hurts.end()) all += own->second;
    return all;
}

} // namespace

// ---- what a copy has brought so far

ZK_ANSWER(CGCopyPickItemInfoReq) { player.send(GCCopyPickItemInfoRsp{fightOf(player).picked}); }

// ---- battles

ZK_ANSWER(CGGetBattleReq) {
    const PracticeFight& fight = fightOf(player);
    GCGetBattleRsp battle{.campScore = fight.campScores()};
    for (const PracticeFighter& fighter : fight.ranking())
        battle.topList.try_emplace(fighter.camp, fighter.playerId, fighter.roleName);
    player.send(battle);
    player.send(GCUpdateBattleScoreNotify{scoreOf(fight)});
}

ZK_ANSWER(CGCrossPVPGetGameReq) {
    const PracticeFight& fight = fightOf(player);
    if (fight.fighters.size() < 2) return;
    const PracticeFighter &own = fight.fighters[0], &foe = fight.fighters[1];
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto obj = monsters.find(foe.objId);
    GoldBattleRival rival{.playerId = foe.playerId,
                          .roleName = foe.roleName,
                          .level = foe.level,
                          .career = foe.career,
                          .lifeCount = std::max(0, 5 - foe.deaths)};
    if (obj != monsters.end()) rival.hp = obj->second.hp, rival.maxHp = obj->second.maxHp;
    player.send(GCCrossPVPGetGameRsp{
        .lifeCount = std::max(0, 5 - own.deaths), .hp = player.prop(RoleProp::hp), .player = rival});
}

// ---- guilds

ZK_ANSWER(CGAskGangPointListReq) {
    auto rows = bestFirst<ContestGangRow>(guildScores(fightOf(player)));
    int rank = rankOf(rows, [](auto& row) { return row.name == Guilds[0]; });
    player.send(GCAskGangPointListRsp{rows, rank, rank <= int(rows.size()) ? rows[std::size_t(rank) - 1].point : 0});
}
ZK_ANSWER(CGAskPlayerPointListReq) {
    GCAskPlayerPointListRsp all{.myPoint = scoreOf(fightOf(player))};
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
        hurts[guildOf(fight, fighter)] += hurt;
        all += hurt;
    }
    GCAskHurtListRsp list;
    for (const auto& [name, hurt] : hurts) list.hurtList.push_back({name, hurt / std::max(1., all)});
    std::ranges::stable_sort(list.hurtList, std::greater(), &ContestHurtRow::rate);
    list.myGangHurtRank = rankOf(list.hurtList, [](auto& row) { return row.gangName == Guilds[0]; });
    list.myGanghurtRate = hurts[Guilds[0]] / std::max(1., all);
    player.send(list);
}
ZK_ANSWER(CGGetGrabBossInfoReq) {
    const PracticeFight& fight = fightOf(player);
    GCGetGrabBossInfoRsp all;
    for (const auto& row : bestFirst<ContestGangRow>(guildScores(fight)))
        all.gangScoreMap.push_back({int(all.gangScoreMap.size()) + 1, row.name, row.point});
    for (const PracticeFighter& fighter : fight.ranking())
        if (guildOf(fight, fighter) == Guilds[0])
            all.playerScoreMap.push_back(
                {int(all.playerScoreMap.size()) + 1, fighter.roleName, fighter.score, fighter.playerId});
    player.send(all);
}
ZK_ANSWER(CGGetAllGrabBossInfoReq) {
    GCGetAllGrabBossInfoRsp all;
    for (const PracticeBoss& boss : practiceBosses(player)) all.bossList[boss.monsterId] = boss.backIn;
    player.send(all);
}

ZK_ANSWER(CGligeanceGangScoreReq) {
    GCLigeanceGangScoreNotify all{.totemHpRate = practiceBossInView(player).hpRate};
    for (auto [camp, score] : fightOf(player).campScores())
        all.gangScoreMap[std::to_string(camp)] = {
            .gangName = Guilds[std::size_t(camp) % 3], .hpRate = 1, .gangScore = score};
    player.send(all);
}
ZK_ANSWER(CGLigeanceSelfResDataReq) {
    const PracticeFight& fight = fightOf(player);
    player.send(GCLigeanceSelfResDataRsp{request.from, fight.fallen * 10, scoreOf(fight)});
}

} // namespace zk
