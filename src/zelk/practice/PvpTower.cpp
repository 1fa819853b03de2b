/*
 * Runs a player's climb through the tower on top of the general practice fight. Each second the
 * fight's totals are compared with those seen before, and the difference is added to the climb,
 * which outlasts the change of scene between floors. A death may then send him down, or enough
 * kills on the floor send him up, both through goTo(). When the fight ends, end() ranks him, pays
 * him and writes his row into a log that the whole server shares, and the log request reads it
 * from there.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Buffs.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/Battlefield.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "tables/Battle.h"

#include <algorithm>
#include <utility>

// The tower of nine floors: kills lead up, deaths may lead down, and at the top lies a treasure.
namespace zk {
namespace {

constexpr int Top = 9, Reason = 44;
constexpr int ChestEvery = 60, ChestAfter = 10; // seconds
constexpr std::uint32_t ChestKeeper = 0x70110005;

struct TowerClimb {
    int floor = 0, maxFloor = 0, kills = 0, score = 0, allKills = 0;
    // Totals already counted. If the fight shows 5 kills and 3 were seen, the climb gains 2.
    int seenKills = 0, seenScore = 0, seenDeaths = 0; // of this floor's fight
    int streak = 0, longest = 0;                      // kills without a death
    int untilChest = 0, chests = 0;                   // treasures that he has won
    ObjId keeper{};
};
// How players have fared when the tower was open last.
struct LastClimb {
    std::int64_t day = 0;
    std::vector<HuaShanLogRow> log{};
    ZK_FIELDS(day, log)
};
TowerClimb& climbOf(PracticePlayer& player) { return player.data<TowerClimb>(); }
PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }
const HuaShanConfig& cfg() { return rowOrNone<HuaShanConfig>(); }
// Floors count from 1, so floor 3 reads list[2]. A floor outside the list gives an empty value,
// which goTo() relies on to refuse a floor that doesn't exist.
template <class T> T of(const std::vector<T>& list, int floor) {
    return floor >= 1 && floor <= int(list.size()) ? list[std::size_t(floor) - 1] : T();
}

int floorOf(PracticePlayer& player) {
    const WorldConfig* scene = require<WorldConfig>().find(player.data<PracticeScene>().sceneId);
    return scene ? scene->floor : 0;
}

// Some of his guild climb as well. What they all have struck down makes each of them stronger, to some degree.
int guildKills(PracticePlayer& player) {
    constexpr int Others = 3;
    return climbOf(player).allKills + Others;
}
void spurOn(PracticePlayer& player) {
    constexpr int GuildBonus = 124001;
    bool isIn = fightOf(player).copyType == CopyDef::PVPTower;
    int most = of(cfg().killAddition, climbOf(player).floor);
    // With 5 kills of his own guildKills() gives 8, and a killAddition of 6 lowers that to 6. In
    // the first second floor is still 0, so the limit and the bonus are 0 too.
    practicePileBuff(player, GuildBonus, isIn ? std::min(guildKills(player), most) : 0);
}

void tell(PracticePlayer& player) { player.send(GCHuaShanDataRsp{climbOf(player).kills, climbOf(player).score}); }

void goTo(PracticePlayer& player, int floor) {
    const CopyConfig* copy = require<CopyConfig>().find(CopyDef::COPY_ID_PVP_TOWER);
    // The time left is read before the change of scene and written back after it, so one time
    // limit spans all floors.
    int scene = copy ? of(copy->sceneList, floor) : 0, left = fightOf(player).secondsLeft;
    // A fall from floor 1 asks for floor 0, finds no scene and leaves him where he is with his
    // kills kept.
    if (!scene) return;
    TowerClimb& climb = climbOf(player);
    // Only the kills towards the next floor start again. Score, allKills and the streak go on.
    climb.floor = floor, climb.kills = 0;
    climb.seenKills = climb.seenScore = climb.seenDeaths = 0;
    // Otherwise watchChest() would look for the old floor's keeper among the new floor's monsters.
    climb.keeper.clear();
    practiceEnterScene(player, scene, CopyDef::COPY_ID_PVP_TOWER);
    fightOf(player).secondsLeft = left;
}

void watchChest(PracticePlayer& player) {
    TowerClimb& climb = climbOf(player);
    auto& monsters = player.data<PracticeScene>().monsters;
    // A living keeper returns before the countdown, so the wait for the next one runs only after
    // his death. Clearing the id makes each death count as one treasure.
    if (auto keeper = monsters.find(climb.keeper); keeper != monsters.end()) {
        if (keeper->second.status != ObjStatus::DEAD) return;
        ++climb.chests;
        climb.keeper.clear();
    }
    if (--climb.untilChest > 0) return;
    if (climb.untilChest < 0) {
        climb.untilChest = ChestAfter;
        return player.send(GCBrushChestNotify{});
    }
    ObjRecord& keeper = practicePlace(player, "", ChestKeeper, {1200, 650});
    // The name is set before practiceShow(), so that the keeper is shown with it.
    keeper.objName = "秘宝守护者";
    climb.keeper = keeper.objId;
    practiceShow(player, keeper);
    climb.untilChest = ChestEvery;
}

std::vector<HuaShanRankRow> ranking(PracticePlayer& player) {
    std::vector<HuaShanRankRow> rows;
    for (const PracticeFighter& fighter : fightOf(player).fighters) {
        bool isHimself = fighter.playerId == player.role.playerId;
        // The climb's score spans all floors while a fighter's is only that of this fight, so the
        // others get 12 points for each floor below: 36 on floor 4.
        int soFar = 12 * std::max(0, climbOf(player).floor - 1); // the others have climbed as well
        rows.push_back({fighter.playerId, fighter.roleName, isHimself ? climbOf(player).score : fighter.score + soFar});
    }
    // Equal scores keep the order of the fighters. The player is taken to be the first of them, so
    // he wins a tie.
    std::ranges::stable_sort(rows, std::greater(), &HuaShanRankRow::score);
    return rows;
}
int rankOf(const std::vector<HuaShanRankRow>& rows, const PracticePlayer& player) {
    // If he isn't among the rows, he ranks behind them all: 11 after 10 rows.
    return int(std::ranges::find(rows, player.role.playerId, &HuaShanRankRow::playerId) - rows.begin()) + 1;
}

void remember(PracticePlayer& player) {
    const TowerClimb& climb = climbOf(player);
    LastClimb& last = player.server.common.data<LastClimb>();
    if (practiceNewDay(last.day)) last.log.clear();
    // A later climb replaces his row, so each player has one at most.
    std::erase_if(last.log, [&](const HuaShanLogRow& row) { return row.playerId == player.role.playerId; });
    last.log.push_back(
        {player.role.playerId, player.role.roleName, climb.maxFloor, climb.allKills, climb.longest, climb.score});
}

// Needs the climb as it stood in the tower, and so must run before a second outside it erases the
// climb.
void end(PracticePlayer& player, const PracticeFight&, bool) {
    const TowerClimb& climb = climbOf(player);
    remember(player);
    GCHuaShanResultNotify result{climb.maxFloor, climb.score, climb.chests, rankOf(ranking(player), player)};
    // Ranks below 4 share the fourth prize, so rank 7 takes entry 4. Without any score he gets
    // that one too, whatever his rank.
    std::vector<Reward> prizes = of(cfg().scoreRankPrize, result.score ? std::min(result.rank, 4) : 4);
    // Nobody has to rise to floor 1, so the prizes begin with floor 2. A maxFloor of 4 adds those
    // of floors 2, 3 and 4.
    for (int floor = 2; floor <= result.maxFloor; ++floor) practiceAddRewards(prizes, of(cfg().risePrize, floor));
    for (const auto& step : cfg().scorePrize)
        if (step.score < result.score) practiceAddRewards(prizes, step.prize);
    // Paid once, however many treasures he has won.
    if (result.chest) practiceAddRewards(prizes, cfg().treasurePrize);
    if (result.maxFloor == Top) practiceAddRewards(prizes, cfg().topPrize);
    practiceGive(player, prizes, Reason);
    player.send(result);
    practiceLeaveSoon(player, 15);
}
const PracticeFightEnd towerEnd(CopyDef::PVPTower, end);

} // namespace

ZK_ANSWER(CGHuaShanLogDataReq) {
    GCHuaShanLogDataRsp log{player.server.common.data<LastClimb>().log};
    for (int i = 1; i <= 15; ++i) {
        RoleRecord role = practicePerson(i + 60);
        // The invented rows fall from floor 9 with 32 kills and 302 points at i = 1 to floor 2
        // with 4 kills and 64 points at i = 15.
        int floor = std::max(1, 9 - i / 2), kills = 34 - 2 * i;
        log.battleLogList.push_back({role.playerId, role.roleName, floor, kills, kills / 3 + 1, floor * 30 + kills});
    }
    player.send(log);
}
ZK_ANSWER(CGHuaShanDataReq) { tell(player); }
ZK_ANSWER(CGHuaShanMaxFloorReq) {
    // In the first second maxFloor is still 0, and the floor of the scene stands in for it.
    player.send(GCHuaShanMaxFloorRsp{std::max(floorOf(player), climbOf(player).maxFloor)});
}
ZK_ANSWER(CGSpecialSkillReq) { player.send(GCSpecialSkillRsp{}); }
// The full count, without the floor's limit that spurOn() applies.
ZK_ANSWER(CGHuaShanGangKillReq) { player.send(GCHuaShanGangKillRsp{guildKills(player)}); }
ZK_ANSWER(CGTopPlayerDataReq) {
    // The same person who leads the invented rows of the log. The player takes his place only
    // while his present climb has reached the top.
    RoleRecord first = practicePerson(61);
    if (climbOf(player).maxFloor == Top) first = player.role;
    player.send(GCTopPlayerDataRsp{first.playerId, first.roleName});
}
ZK_ANSWER(CGChestLogDataReq) {
    CGChestLogDataRsp log;
    if (climbOf(player).chests) log.chestLogList.push_back({player.role.playerId, player.role.roleName});
    for (int number : {62, 64, 67}) {
        RoleRecord other = practicePerson(number);
        log.chestLogList.push_back({other.playerId, other.roleName});
    }
    player.send(log);
}
ZK_ANSWER(CGBattleRankDataReq) {
    auto rows = ranking(player);
    int rank = rankOf(rows, player);
    player.send(GCBattleRankDataRsp{std::move(rows), rank});
}

ZK_ON_SECOND {
    const PracticeFight& fight = fightOf(player);
    TowerClimb& climb = climbOf(player);
    spurOn(player);
    if (fight.copyType != CopyDef::PVPTower) {
        // A floor other than 0 marks a climb left over from the tower. Erasing it lets the next
        // visit begin anew, with its first floor taken from the scene.
        if (climb.floor) climb = {};
        return;
    }
    if (fight.isOver || fight.fighters.empty()) return;
    if (!climb.floor) climb.floor = climb.maxFloor = floorOf(player), climb.untilChest = 20;
    const PracticeFighter own = fight.fighters.front();
    int kills = own.kills - std::exchange(climb.seenKills, own.kills);
    int score = own.score - std::exchange(climb.seenScore, own.score);
    climb.kills += kills, climb.allKills += kills, climb.score += score;
    climb.longest = std::max(climb.longest, climb.streak += kills);
    if (score) tell(player);
    if (climb.floor == Top) watchChest(player);
    if (player.prop(RoleProp::hp) <= 0) return;
    bool hasDied = own.deaths > std::exchange(climb.seenDeaths, own.deaths);
    if (hasDied) climb.streak = 0;
    if (hasDied && randomInt(1, 100) <= int(100 * of(cfg().dropRate, climb.floor)))
        return goTo(player, climb.floor - 1);
    if (climb.floor >= Top || climb.kills < of(cfg().killNum, climb.floor)) return;
    climb.maxFloor = std::max(climb.maxFloor, climb.floor + 1);
    goTo(player, climb.floor + 1);
}

} // namespace zk
