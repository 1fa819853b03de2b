/*
 * Decides who may go into a team copy, takes tickets and counts entries as the team goes in, and
 * works out drops, experience and damage bonuses for the copy. practiceTeamRefusal is meant to be
 * asked before practiceStartTeam, which takes payment without asking again. Inspiration is kept
 * per player and tied to a copy id; buying it raises the percentage that practiceDamageShare
 * returns. While a team fight runs, damage and experience are sent to the player each second.
 */
#include "practice/TeamCopies.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/CopyRoom.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"
#include "tables/Growth.h"
#include "tables/Item.h"

#include <algorithm>

// What a team meets in its copy: entries, inspiration and what it all brings.
namespace zk {
namespace {

enum Error : int { TooLittleMoney = 3, NoTicket = 5, LevelTooLow = 6, NoEntries = 7 };
constexpr int TeamReason = 41;
constexpr ItemId ExpTicket = 0x20E11001;

} // namespace

ZK_NEW_ROLE { player.addItem(ExpTicket, 10); }

// For equipment one may help others also when his own entries are used up.
int practiceTeamRefusal(PracticePlayer& player, const CopyConfig& cfg) {
    // Only the last four digits of the configured level are compared, so 10060 asks for level 60.
    if (player.role.level < cfg.level % 10000) return LevelTooLow;
    if (cfg.secondType != CopyDef::sec_equip && practiceEntriesLeft(player, cfg) <= 0) return NoEntries;
    const ItemCount* ticket = practiceTicket(player, cfg);
    return ticket && player.itemCount(ticket->itemId) < ticket->count ? int(NoTicket) : 0;
}

void practiceStartTeam(const std::vector<PracticePlayer*>& players, const std::vector<PlayerId>& people,
                       const CopyConfig& cfg) {
    std::vector<PracticeEntrant> all;
    for (PracticePlayer* player : players) {
        if (const ItemCount* ticket = practiceTicket(*player, cfg))
            player->takeItem(ticket->itemId, int(ticket->count), TeamReason);
        practiceCountEntry(*player, cfg);
        practiceRan(*player, cfg.copyType);
        player->data<PracticeTaken>().copyId = cfg.copyId;
        all.push_back({player, PracticeTeamSide});
    }
    // Everyone has paid and been counted by now, and all enter on the same side. A copy without a
    // scene list uses its own id as the scene.
    practiceEnterTogether(all, cfg.sceneList.empty() ? cfg.copyId : cfg.sceneList.front(), cfg.copyId);
    practiceBring(players, people);
}

// ---- what it brings

// Equipment for his mount, wings or pet, the best that they can wear; 0 while he has none of them.
static ItemId growthPiece(PracticePlayer& player) {
    constexpr int Apart = 2, Highest = 5; // steps that the pieces are made for
    std::vector<ItemId> pieces;
    // A piece fits when its limit is the system's step or one below: step 4 takes limits 3 and 4,
    // and step 7 is cut to 5 and takes 4 and 5. The pieces of all his systems go into one pool.
    for (const GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList)
        for (const auto& [piece, row] : require<GrowthEquipConfig>())
            if (int step = std::min(growthStep(system.level), Highest);
                row.growthType == system.type && row.limitLevel <= step && row.limitLevel + Apart > step)
                pieces.push_back(ItemId(piece.number));
    return pieces.empty() ? 0 : pieces[std::size_t(randomInt(0, int(pieces.size()) - 1))];
}

// What it drops for those who still have entries; who only helps gets honour.
void practiceTeamRewards(PracticePlayer& player, const CopyConfig& cfg, std::vector<Reward>& rewards) {
    constexpr ItemId Honour = 0xA0700001;
    constexpr int HonourForHelp = 50;
    auto rows = rowsOf<CopyTeamConfig>();
    auto row = std::ranges::find(rows, cfg.copyId, &CopyTeamConfig::copyId);
    if (row == rows.end()) return;
    // The entry was counted on going in, so 0 left still earns the drops and only a number below 0
    // marks a helper. His honour replaces whatever rewards held before.
    if (practiceEntriesLeft(player, cfg) < 0) return void(rewards = {{Honour, HonourForHelp, 0}});
    std::vector<Reward> drops = (*row)->dropItems;
    // Works on a copy, so the table row stays whole. Items without a configuration and those of
    // another career go; career 0 suits everybody.
    std::erase_if(drops, [&](const Reward& drop) {
        const ItemConfig* item = require<ItemConfig>().find(drop.itemId);
        return !item || (item->career && item->career != player.role.career);
    });
    if (!drops.empty()) rewards.push_back(drops[std::size_t(randomInt(0, int(drops.size()) - 1))]);
    if (ItemId piece = growthPiece(player)) rewards.push_back({piece, 1, 0});
}

namespace {
// In this copy.
struct TeamInspired {
    int copyId = 0; // where it counts
    int taelNum = 0, goldNum = 0;
};
bool isOfTeams(const PracticeFight& fight) {
    return fight.copyId && (fight.copyType == CopyDef::ExpTeam || fight.copyType == CopyDef::NewTeam);
}
} // namespace

// In an ExpTeam copy three members make two companions, so 1000 becomes 1000 * 130 / 100 = 1300.
// Elsewhere the team list and TeamExpForEach are used; an empty list counts as no companions.
// Multiplying before the division keeps the bonus from being rounded away.
std::int64_t practiceTeamExp(PracticePlayer& player, std::int64_t exp) {
    constexpr int Each = 15; // percent for each companion
    bool isTeamCopy = player.data<PracticeFight>().copyType == CopyDef::ExpTeam;
    std::size_t members = isTeamCopy ? player.data<PracticeScene>().sides.size() : 0;
    if (!members) members = player.data<TeamData>().memberList.size(); // also for who has come back to it alone
    int companions = std::max(0, int(members) - 1);
    return exp * (100 + (isTeamCopy ? Each : TeamExpForEach) * companions) / 100;
}

// Clearing the inspiration outside a copy matters for who enters the same copy again, since
// inspiredOf notices only a changed id. Fighters are entered with 0 first, so those who have done
// no damage are listed too; then their hurts are summed over the monsters.
ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (!fight.copyId) player.data<TeamInspired>() = {};
    if (!isOfTeams(fight) || fight.isOver) return;
    GCCopyRoomDamageNotify damage;
    for (const PracticeFighter& fighter : fight.fighters) damage.playerDamageMap[fighter.playerId] = 0;
    for (const auto& [monster, hurts] : fight.hurts)
        for (const auto& [playerId, hurt] : hurts) damage.playerDamageMap[playerId] += hurt;
    player.send(damage);
    player.send(GCCopyRoomExpDataNotify{.killMonsterNum = fight.fallen, .addExp = fight.exp});
}

// ---- inspiration

namespace {

// Inspiration from another copy is dropped on first use, so readers and buyers should come through
// here.
TeamInspired& inspiredOf(PracticePlayer& player) {
    TeamInspired& own = player.data<TeamInspired>();
    int copyId = player.data<PracticeFight>().copyId;
    if (own.copyId != copyId) own = {copyId};
    return own;
}
void tellInspired(PracticePlayer& player) {
    const TeamInspired& own = inspiredOf(player);
    player.send(GCGetCopyRoomInspireRsp{own.taelNum, own.goldNum});
}

} // namespace

// A percentage: three bought for tael and two for gold give 150, and the full ten give 200.
int practiceDamageShare(PracticePlayer& player) {
    constexpr int Each = 10;
    const TeamInspired& own = inspiredOf(player);
    return 100 + Each * (own.taelNum + own.goldNum);
}

ZK_ANSWER(CGGetCopyRoomInspireReq) { tellInspired(player); }

ZK_ANSWER(CGBuyCopyRoomInspireReq) {
    constexpr int Most = 10, MostForTael = 5, TaelPrice = 2000, GoldPrice = 5;
    TeamInspired& own = inspiredOf(player);
    bool isTael = request.operate == CopyRoomInspire::Tael;
    // At a limit nothing is paid and the present numbers are sent back. Five at most may be bought
    // for tael, while gold may fill all ten.
    if (!own.copyId || own.taelNum + own.goldNum >= Most || (isTael && own.taelNum >= MostForTael))
        return tellInspired(player);
    if (!player.pay(isTael ? RoleProp::tael : RoleProp::bindGold, isTael ? TaelPrice : GoldPrice))
        return player.error(TooLittleMoney);
    ++(isTael ? own.taelNum : own.goldNum);
    tellInspired(player);
}

} // namespace zk
