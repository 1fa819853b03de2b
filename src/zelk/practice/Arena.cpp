/*
 * Ranks players on a ladder and moves them up it when they beat somebody above. Asking for the
 * arena places a newcomer by his power and sends him the neighbours he may fight. A challenge
 * spends an attempt, stores the rival in Challenge and enters the copy; endFight later reads that
 * Challenge to trade the ranks and pay. Ranks that no player holds are filled with people made up
 * from the rank number, so nothing is stored for them. A tick each second runs down the cooldown
 * and, after midnight, renews the attempts and mails the rank's reward.
 */
#include "protocol/Arena.h"

#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Battle.h"

#include <algorithm>
#include <cmath>

// The ranked arena: whom he may challenge, his fights and their results.
namespace zk {
namespace {

constexpr int Copy = 9001, TimePrice = 10, Above = 7, Below = 3;
constexpr int Times = 10, TimesToBuy = 5; // a day
enum Error : int { TooLittleGold = 3, NoTimes = 5001, HasLeft = 5003, InCopy };
constexpr int Cooldown = 300, WonMoney = 100, LostMoney = 40, GoldOfARank = 2;

// Any number of players may share this rank: playerAt finds no holder for it, and place takes it
// to mean not yet placed.
constexpr int Last = 200; // where everybody begins

// leftBuyTimes leaves out the VIP allowance, which leftToBuy adds on reading, so it may fall below
// zero: at VIP 2 the seventh purchase brings it to -2 and the sum to 0.
struct Standing {
    int rank = Last, best = Last;
    int times = Times, leftBuyTimes = TimesToBuy, cdTime = 0;
    std::int64_t day = 0; // of these times
    ZK_FIELDS(rank, best, times, leftBuyTimes, cdTime, day)
};
// Keeps the rank that the rival held when he was challenged; 0 means that there has been no
// challenge.
struct Challenge {
    PlayerId playerId{};
    int rank = 0;
    ZK_FIELDS(playerId, rank)
};

// Another player who holds that rank, here or away.
PracticeRole* playerAt(PracticePlayer& player, int rank) {
    for (PracticeRole* other : practiceRoles(player.server))
        if (rank < Last && other != &player && other->data<Standing>().rank == rank) return other;
    return nullptr;
}

// The people there stand by their power: each rank asks for a little more than the one below.
constexpr double LowestPower = 110000, Step = 1.0185;
// A real player goes before a made-up one. The made-up one depends on the rank alone, so asking
// twice gives the same person.
RoleRecord holderOf(PracticePlayer& player, int rank) {
    if (const PracticeRole* holder = playerAt(player, rank)) return holder->role;
    RoleRecord person = practicePerson((rank - 1) % PracticePeople + 1);
    // Rank 200 has 110000 and rank 199 has 1.0185 times that, 112035. The level then drops until
    // its usual power is no more than this, but not below 1.
    person.power = std::int64_t(LowestPower * std::pow(Step, Last - rank));
    while (person.level > 1 && practiceUsualPower(person.level) > person.power) --person.level;
    return person;
}
// Whoever comes from the end of the list stands among his equals.
void place(PracticePlayer& player) {
    Standing& own = player.data<Standing>();
    if (own.rank < Last) return;
    // The inverse of the power in holderOf: 120000 gives log(1.0909) / log(1.0185) = 4.7, so four
    // ranks above the last, 196. Whoever is weaker than LowestPower gets 0 and stays at the end.
    double above = std::log(std::max(1., double(player.role.power) / LowestPower)) / std::log(Step);
    // If a player has this rank already, the loop goes down to the first that none holds. It ends
    // at Last at the latest, since playerAt finds nobody there.
    own.rank = std::max(1, Last - int(above));
    while (playerAt(player, own.rank)) ++own.rank;
    own.best = std::min(own.best, own.rank);
}

std::vector<ArenaChallenger> challengersOf(PracticePlayer& player) {
    int own = player.data<Standing>().rank;
    std::vector<ArenaChallenger> all;
    // From rank 5 this gives 1 to 4 and 6 to 8. From 200 it runs on to 203, where holderOf makes
    // up people weaker than LowestPower.
    for (int rank = std::max(1, own - Above); rank <= own + Below; ++rank) {
        if (rank == own) continue;
        RoleRecord other = holderOf(player, rank);
        all.push_back({other.playerId, other.roleName, other.career, rank, other.power});
    }
    return all;
}

// Each VIP level allows one more.
int leftToBuy(PracticePlayer& player) {
    return player.data<Standing>().leftBuyTimes + int(player.prop(RoleProp::vipLevel));
}

void sendInfo(PracticePlayer& player) {
    const Standing& own = player.data<Standing>();
    player.send(GCArenaInfoRsp{own.rank, own.times, own.cdTime, leftToBuy(player), own.best, challengersOf(player)});
}

// Tells the player itself when it refuses, so callers just return. Cooldowns add up: two fights at
// once leave 600 seconds.
bool useTime(PracticePlayer& player) {
    Standing& own = player.data<Standing>();
    if (own.times <= 0) return player.error(NoTimes), false;
    --own.times;
    own.cdTime += Cooldown;
    return true;
}

// Pays the money as well as reporting it, so it must run once for each fight, and after the ranks
// have changed.
GCArenaResultNotify resultOf(PracticePlayer& player, bool isWon) {
    int money = isWon ? WonMoney : LostMoney;
    player.addProp(RoleProp::arenaMoney, money);
    return {.result = isWon, .rank = player.data<Standing>().rank, .rewardAttrs = {{RoleProp::arenaMoney, money}}};
}

// Who has lost his rank has the one that the other leaves.
void tellChallenged(PracticePlayer& player, const PlayerId& id, bool isWon, int changeRank) {
    // Reads the other's rank as it is now, so endFight must have traded the ranks before. The
    // result and the change are given from his side.
    PracticePlayer* other = player.server.player(id);
    if (!other) return;
    other->send(GCArenaReportNotify{.playerId = player.role.playerId,
                                    .playerName = player.role.roleName,
                                    .result = isWon,
                                    .rank = other->data<Standing>().rank,
                                    .changeRank = changeRank});
    sendInfo(*other);
}

void endFight(PracticePlayer& player, const PracticeFight&, bool isWon) {
    Standing& own = player.data<Standing>();
    const Challenge& challenge = player.data<Challenge>();
    // At rank 50 a win over 45 raises him by 5. If he has meanwhile come to 40 the difference is
    // negative and counts as 0, so a win cannot lower him.
    int risen = isWon && challenge.rank ? std::max(0, own.rank - challenge.rank) : 0;
    PracticeRole* outdone = risen ? playerAt(player, challenge.rank) : nullptr;
    // Must come before his own rank changes, for the loser gets the rank that he is leaving.
    if (outdone) outdone->data<Standing>().rank = own.rank;
    own.rank -= risen;
    tellChallenged(player, challenge.playerId, !isWon, outdone ? -risen : 0);
    GCArenaResultNotify result = resultOf(player, isWon);
    result.changeRank = risen;
    constexpr int AmongHundred = 2, AmongTen = 3, Days = 7;
    // Judged by the new rank; a winner who now stands at 8 gains both titles.
    if (isWon && own.rank <= 100) practiceGainTitle(player, AmongHundred, Days);
    if (isWon && own.rank <= 10) practiceGainTitle(player, AmongTen, Days);
    // Gold is paid just for ranks above his best so far: from a best of 60 to 52 it is 8 * 2 = 16.
    // Losing a rank and winning it back brings none.
    if (own.rank < own.best) {
        int better = own.best - own.rank;
        own.best = own.rank;
        player.addProp(RoleProp::gold, better * GoldOfARank);
        player.send(GCArenaGoldResultNotify{better * GoldOfARank, own.best, better});
    }
    player.send(GCArenaReportNotify{.relation = 1,
                                    .playerId = challenge.playerId,
                                    .playerName = practiceRole(player.server, challenge.playerId).roleName,
                                    .result = isWon,
                                    .rank = own.rank,
                                    .changeRank = risen});
    player.send(result);
    practiceLeaveSoon(player, 30);
}
const PracticeFightEnd arenaEnd(CopyDef::Arena, endFight);

// Who comes back after the game has closed meets the same rival again.
const PracticeDoor arenaDoor(Copy, [](PracticePlayer& player, int line) {
    // The rival is built again from the stored rank, and without a challenge the rival's data is
    // left as it is.
    if (int rank = player.data<Challenge>().rank) player.data<PracticeRival>().role = holderOf(player, rank);
    return std::max(1, line);
});

// What his rank brings at midnight, also of nights that he has been away.
void payRank(PracticePlayer& player, int nights) {
    const ArenaRewardConfig* own = nullptr;
    int rank = player.data<Standing>().rank;
    // Keeps the last bracket that fits, which relies on the table going up by ranking: with
    // brackets from 1, 2 and 11, rank 7 ends at the one from 2.
    for (auto& [key, bracket] : require<ArenaRewardConfig>())
        if (bracket.ranking <= rank) own = &bracket;
    if (!own || own->itemReward.empty()) return;
    // A copy, because the counts are multiplied: three nights turn 20 pieces into 60 in a single
    // mail.
    std::vector<Reward> things = own->itemReward;
    for (Reward& thing : things) thing.count *= nights;
    std::string days = nights == 1 ? "今日" : std::to_string(nights) + "天";
    practiceMail(player.server, player.role.playerId,
                 {.title = "竞技场排名奖励",
                  .content = "您在竞技场中排名第" + std::to_string(rank) + "，这是" + days + "的排名奖励。",
                  .things = things});
}

} // namespace

int practiceArenaRank(PracticePlayer& player) { return player.data<Standing>().rank; }
int practiceBestArenaRank(PracticePlayer& player) { return player.data<Standing>().best; }

ZK_ANSWER(CGArenaInfoReq) {
    place(player);
    sendInfo(player);
}
ZK_ANSWER(CGGetArenaHistoryRankReq) { sendInfo(player); }
ZK_ANSWER(CGArenaTimesReq) { player.send(GCArenaTimesRsp{player.data<Standing>().times}); }
ZK_ANSWER(CGArenaStartReq) { player.send(GCArenaStartRsp{}); }

ZK_ANSWER(CGArenaBuyTimesReq) {
    Standing& own = player.data<Standing>();
    if (leftToBuy(player) <= 0) return player.error(NoTimes);
    if (!player.pay(RoleProp::gold, TimePrice)) return player.error(TooLittleGold);
    ++own.times, --own.leftBuyTimes;
    player.send(GCArenaBuyTimesRsp{own.times, leftToBuy(player)});
}

ZK_ANSWER(CGArenaChallengeReq) {
    // The list is made afresh, so a rival whom the client still shows but who is out of reach by
    // now is refused.
    auto all = challengersOf(player);
    auto other = std::ranges::find(all, request.playerId, &ArenaChallenger::playerId);
    if (other == all.end()) { // he has risen or fallen meanwhile
        player.error(HasLeft);
        return sendInfo(player);
    }
    // Asked before useTime, so that a refusal costs no attempt.
    if (player.data<PracticeScene>().copyId) return player.error(InCopy);
    if (!useTime(player)) return;
    // Both must be set before he enters: the scene needs its rival, and endFight and arenaDoor
    // read the Challenge.
    player.data<Challenge>() = {other->playerId, other->rank};
    player.data<PracticeRival>().role = holderOf(player, other->rank);
    player.send(GCArenaChallengeRsp{});
    practiceEnterScene(player, Copy, Copy);
}

// Counts as a won fight and pays as one, but touches no rank.
ZK_ANSWER(CGFinishAllArenaReq) {
    if (!useTime(player)) return;
    practiceDid(player, Deed::fought(CopyDef::Arena));
    player.send(resultOf(player, true));
}

// day holds the midnight of the last renewal. On the very first tick it is 0 and is just noted, so
// a new player gets neither a renewal nor a reward.
ZK_ON_SECOND {
    Standing& own = player.data<Standing>();
    own.cdTime = std::max(0, own.cdTime - 1);
    std::int64_t before = std::exchange(own.day, practiceMidnight());
    if (!before || before == own.day) return;
    own.times = Times, own.leftBuyTimes = TimesToBuy;
    if (int nights = practiceDaysSince(before); nights > 0) payRank(player, nights);
    sendInfo(player);
}

} // namespace zk
