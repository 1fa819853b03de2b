/*
 * Runs an escort from the request that takes it to one of three ends: arrived, late or robbed. The
 * state is in EscortRun, where secondsLeft above 0 means that an escort is under way; the step of
 * each second counts it down, renews the daily times, sets sides and wakes bandits. All three ends
 * go through end, which works out the prize, clears the run and tells the client. Carts played by
 * the server live among the monsters of the scene, and robbing one pays through the same
 * gainByRobbing as robbing a player.
 */
#include "tables/Escort.h"

#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/Mount.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Vip.h"

#include <algorithm>

// Escorts: one is taken, led past bandits and other players, and handed in before its time is over. Whoever strikes
// down somebody with an escort robs it.
namespace zk {
namespace {

constexpr int Times = 3, Robberies = 3;         // a day
constexpr int Time = 600, Reason = 43;          // seconds
constexpr int Prizes = 40;                      // row of the table
constexpr int LateShare = 50, RobbedShare = 60; // percent of the prize that is left
// Those after NoEscort count on from it: NotThere is 135003, IsDead 135006.
enum Error : int {
    TooLittleGold = 3,
    TooFewItems = 5,
    NoTimes = 7,
    NoEscort = 135002,
    NotThere,
    IsBest,
    Escorts,
    IsDead
};
enum Result : int { Arrived = 0, Late = 1, Robbed = 3 };
enum Side : int { Robbers = 1, Travellers }; // who is no robber any more today travels, too
// The sum is the object type of a cart, so quality 3 is 0x60250003, and subtracting Cart gives the
// quality back, as findRobbed does.
constexpr std::uint32_t Cart = 0x60250000;   // and the quality
constexpr const char *TakeNpc = "60111", *CommitNpc = "60211";
constexpr float Reach = 260;

// quality and isDouble are fixed when the escort is taken and keep their values after it has
// ended; only secondsLeft tells whether they matter.
struct EscortRun {
    int secondsLeft = 0, quality = 0;
    bool isDouble = false;
    std::int64_t day = 0; // of his times, 0 for who has none
    int ofVip = 0;        // of them
    ZK_FIELDS(secondsLeft, quality, isDouble, day, ofVip)
};
// Carts that the server plays, and how often each has been robbed.
struct CartsSeen {
    // Deaths as last seen by this player, so that findRobbed notices each new one once.
    std::map<PlayerId, int> deaths{};
};

bool isThere(PracticePlayer& player) { return player.data<PracticeFight>().copyType == CopyDef::Escort; }
int best() { return int(require<EscortInfoConfig>().size()); }

// Gives the origin if the layout has no such NPC.
Point placeOf(const char* npc) {
    for (const ObjLayout& one : rowOrNone<GlobalWorldConfig>(CopyDef::COPY_ID_ESCORT).npcLayout)
        if (one.ObjId == npc) return {one.X, one.Y};
    return {};
}
bool standsAt(PracticePlayer& player, const char* npc) {
    MapPos at = practicePosition(player);
    return isThere(player) && distance({at.x, at.y}, placeOf(npc)) <= Reach;
}

// Qualities count from 1, so quality 1 reads prize[0], and one outside the table gives no prize.
// Fractions are cut off: 155 at 0.5 gives 77.
std::vector<Reward> prizeOf(int quality, double times) {
    const EscortPrizeConfig& prizes = rowOrNone<EscortPrizeConfig>(Prizes);
    if (quality < 1 || quality > std::ssize(prizes.prize)) return {};
    std::vector<Reward> prize = prizes.prize[std::size_t(quality) - 1];
    for (Reward& reward : prize) reward.count = std::int64_t(double(reward.count) * times);
    return prize;
}

// A level that he gains during the day counts at once.
void giveTimesOfVip(PracticePlayer& player) {
    // Adds only the difference to what he got today: with 1 given and 3 allowed now, exchange
    // stores 3, returns 1, and 2 times are added. Calling it every second is therefore harmless.
    const VipConfig& vip = rowOrNone<VipConfig>(player.prop(RoleProp::vipLevel));
    auto extra = vip.prerogation.find(int(VipPrerogationType::EscortExtraTimes));
    int& given = player.data<EscortRun>().ofVip;
    if (extra != vip.prerogation.end() && extra->second > given)
        player.addProp(RoleProp::escortTimes, extra->second - std::exchange(given, extra->second));
}

void renewDay(PracticePlayer& player) {
    EscortRun& own = player.data<EscortRun>();
    // ofVip must be 0, and the basic times set, before giveTimesOfVip adds the extra ones on top.
    // A day other than 0 also switches on the daily checks in ZK_ON_SECOND.
    own.day = practiceMidnight(), own.ofVip = 0;
    player.setProp(RoleProp::escortTimes, Times);
    giveTimesOfVip(player);
    player.setProp(RoleProp::robTimes, Robberies);
    if (player.prop(RoleProp::nextEscortQuality) < 1) player.setProp(RoleProp::nextEscortQuality, 1);
}

// ---- an escort

void showCart(PracticePlayer& player) {
    // Reads secondsLeft, so it has to be called after that has been set or cleared. A follower
    // type of 0 takes the cart away.
    const EscortRun& escort = player.data<EscortRun>();
    bool runs = escort.secondsLeft > 0;
    practiceTell(player,
                 GCObjFollowersNotify{player.role.playerId, runs ? Cart + std::uint32_t(escort.quality) : 0, 0});
    if (!runs) practiceShowGrowth(player); // his own company again
}

void tellRun(PracticePlayer& player) {
    const EscortRun& escort = player.data<EscortRun>();
    player.send(GCGetEscortTaskRsp{Prizes, escort.quality, escort.isDouble, escort.secondsLeft});
}

// Without a cart he is nobody to be robbed, and comes to rest.
void calmBandits(PracticePlayer& player) {
    // Erases just the bandits angry at this player; entries whose key is an image are carts and
    // stay.
    std::erase_if(player.data<PracticeScene>().angry, [&](const auto& entry) {
        return entry.second == player.role.playerId && !ObjType::isImage(entry.first);
    });
}

void end(PracticePlayer& player, Result how) {
    EscortRun& escort = player.data<EscortRun>();
    // The VIP bonus is added to the factor, not multiplied: if EscortVipPercent were 10, VIP level
    // 3 would give 2.3 for a double escort. Late and Robbed replace the whole factor, so neither
    // bonus counts then.
    double times = (escort.isDouble ? 2 : 1) + double(player.prop(RoleProp::vipLevel) * EscortVipPercent) / 100;
    if (how == Late) times = LateShare / 100.;
    if (how == Robbed) times = RobbedShare / 100.;
    std::vector<Reward> prize = prizeOf(escort.quality, times);
    GCCommitEscortTaskRsp result{.result = how,
                                 .prizeKey = Prizes,
                                 .escortQuality = escort.quality,
                                 .doublePrize = how == Arrived && escort.isDouble};
    // The first reward of the row is reported as experience and the second as tael, so the order
    // in the table matters.
    if (prize.size() > 1) result.escortExp = prize[0].count, result.escortTael = prize[1].count;
    if (how == Arrived) {
        practiceDid(player, Deed::Escorted);
        if (escort.isDouble) practiceDid(player, Deed::EscortedAtDouble);
    }
    // Cleared before calmBandits and showCart, since showCart would otherwise show the cart once
    // more.
    escort.secondsLeft = 0;
    if (isThere(player)) calmBandits(player);
    practiceGive(player, prize, Reason);
    showCart(player);
    player.send(result);
}

void gainByRobbing(PracticePlayer& robber, const std::string& victim, int quality) {
    // Without robberies left he gets nothing, though the victim still loses his part. Otherwise
    // the loot is the 40 percent that RobbedShare leaves over.
    if (robber.prop(RoleProp::robTimes) <= 0) return;
    robber.addProp(RoleProp::robTimes, -1);
    std::vector<Reward> loot = prizeOf(quality, (100 - RobbedShare) / 100.);
    practiceGive(robber, loot, Reason);
    practiceDid(robber, Deed::Robbed);
    GCRobEscortNotify notify{.playerName = victim};
    if (loot.size() > 1) notify.escortExp = loot[0].count, notify.escortTael = loot[1].count;
    robber.send(notify);
}

// ---- what goes on there

// Robbers can strike those who travel, and are struck back.
void takeSide(PracticePlayer& player) {
    // Whoever has an escort travels even with robberies left, so he cannot be robber and prey at
    // once.
    bool travels = player.data<EscortRun>().secondsLeft > 0 || player.prop(RoleProp::robTimes) <= 0;
    int side = travels ? Travellers : Robbers;
    player.data<PracticeScene>().sides[player.role.playerId] = side;
    // Told on a change only, as this runs every second.
    if (player.prop(RoleProp::camp) != side) practiceShowLook(player, RoleProp::camp, side);
}

// Bandits go for whoever passes with an escort, until he has left them behind.
void ambush(PracticePlayer& player) {
    // Two distances keep a bandit from wavering: between 230 and 480 an angry one stays angry and
    // a calm one stays calm.
    constexpr float Sees = 230, LetsGo = 480;
    PracticeScene& scene = player.data<PracticeScene>();
    MapPos at = practicePosition(player);
    for (const auto& [id, bandit] : scene.monsters) {
        if (bandit.status == ObjStatus::DEAD || ObjType::isImage(id)) continue;
        float away = distance({at.x, at.y}, {bandit.pos.x, bandit.pos.y});
        auto angry = scene.angry.find(id);
        // try_emplace leaves a bandit with the player he is already after, and the branch below
        // lets him go only for that same player.
        if (away < Sees) scene.angry.try_emplace(id, player.role.playerId);
        else if (away > LetsGo && angry != scene.angry.end() && angry->second == player.role.playerId)
            scene.angry.erase(angry);
    }
}

void showAnew(PracticePlayer& player, const ObjRecord& cart) { // with another look, or elsewhere
    practiceTell(player, GCObjLeaveNotify{{cart.objId}});
    practiceShow(player, cart);
}

// The carts of others roll from one end of the way to the other, and begin anew.
void rollCarts(PracticePlayer& player) {
    constexpr float Speed = 60;
    PracticeScene& scene = player.data<PracticeScene>();
    Point start = placeOf(TakeNpc), goal = placeOf(CommitNpc);
    int number = 0;
    for (auto& [id, cart] : scene.monsters) {
        if (!ObjType::isImage(id)) continue;
        // Spreads the qualities over the carts: with 4 qualities, carts 1 to 4 get 2, 3, 4 and 1.
        // The number counts dead carts too, so a death does not shift the others.
        int quality = 1 + ++number % std::max(1, best());
        // True for a cart that has not been set up yet. Once its type fits, name and starting
        // place are left alone; without this test the name would grow every second.
        if (cart.objType != Cart + std::uint32_t(quality)) {
            cart.objType = Cart + std::uint32_t(quality);
            cart.objName += "的镖车";
            cart.pos = {start.x + 260.f * float(number), start.y - 90};
            showAnew(player, cart);
        }
        // A cart that is down or has an entry in angry stands still.
        if (cart.status == ObjStatus::DEAD || scene.angry.contains(id)) continue;
        // One step is at most Speed long: 300 away, the factor is 60 / 300 = 0.2, which moves it
        // 60. At 60 or less it goes back to the start instead.
        Point at{cart.pos.x, cart.pos.y}, to = at + (goal - at) * (Speed / std::max(Speed, distance(at, goal)));
        if (distance(at, goal) > Speed)
            practiceTell(player, GCObjMoveNotify{id, cart.pos, {to.x, to.y}, int(Speed), {}});
        else to = start;
        cart.pos = {to.x, to.y};
        // The jump back is shown as leaving and appearing, not as a walk across the whole way.
        if (to == start) showAnew(player, cart);
    }
}

void findRobbed(PracticePlayer& player) {
    auto& seen = player.data<CartsSeen>().deaths;
    for (const PracticeFighter& cart : player.data<PracticeFight>().fighters) {
        // seen starts at 0, so a first death gives 0 >= 1, which is false, and goes on. The
        // exchange takes place whoever the killer was, so a death caused by another is not looked
        // at again.
        if (!ObjType::isImage(cart.objId) || std::exchange(seen[cart.playerId], cart.deaths) >= cart.deaths) continue;
        const auto& carts = player.data<PracticeScene>().monsters;
        auto robbed = carts.find(cart.objId);
        if (cart.killer == player.role.playerId && robbed != carts.end())
            gainByRobbing(player, cart.roleName, int(robbed->second.objType - Cart));
    }
}

void onStruckDown(PracticePlayer& player) {
    const auto& fighters = player.data<PracticeFight>().fighters;
    // The killer is read from the first fighter of his fight. If that is empty, himself or nobody
    // the server knows, no one gains, but the escort still ends as robbed.
    PracticePlayer* robber = fighters.empty() ? nullptr : player.server.player(fighters.front().killer);
    if (robber && robber != &player && !fighters.front().killer.empty())
        gainByRobbing(*robber, player.role.roleName, player.data<EscortRun>().quality);
    end(player, Robbed);
}

} // namespace

ZK_BEGINNER { renewDay(player); }
ZK_NEW_ROLE { renewDay(player); }

ZK_ON_ENTER {
    if (player.data<EscortRun>().secondsLeft > 0) tellRun(player);
}

ZK_ANSWER(CGGetEscortDataReq) { player.send(GCGetEscortDataRsp{Prizes, player.data<EscortRun>().secondsLeft}); }

// The better she is already, the rarer she is followed by a better one.
ZK_ANSWER(CGModifyQualityReq) {
    // Quality 1 has 70 percent, 2 has 50, and 3 or more have 35, as the index stops at the last
    // entry.
    constexpr int Chance[] = {70, 50, 35}; // percent, by the present quality
    const EscortPrizeConfig& prizes = rowOrNone<EscortPrizeConfig>(Prizes);
    int quality = std::max(1, int(player.prop(RoleProp::nextEscortQuality)));
    if (player.prop(RoleProp::escortTimes) <= 0) return player.error(NoTimes);
    if (quality >= best()) return player.error(IsBest);
    if (request.goldRefresh) {
        // Gold leads straight to the best quality, without a roll.
        if (!player.pay(RoleProp::gold, prizes.goldRefresh)) return player.error(TooLittleGold);
        quality = best();
    } else {
        const ItemCount& cost = prizes.normalRefresh;
        if (!player.takeItem(cost.itemId, int(cost.count), Reason)) return player.error(TooFewItems);
        // The comparison adds 1 or 0. The item is already gone by then, also when the roll fails.
        quality += randomInt(1, 100) <= Chance[std::min<std::size_t>(std::size(Chance), std::size_t(quality)) - 1];
    }
    player.setProp(RoleProp::nextEscortQuality, quality);
    player.send(GCModifyQualityRsp{Prizes});
}

ZK_ANSWER(CGGetEscortTaskReq) {
    EscortRun& escort = player.data<EscortRun>();
    // Every refusal comes before a time is taken, so a failed request costs nothing.
    if (escort.secondsLeft > 0) return player.error(Escorts);
    if (player.prop(RoleProp::hp) <= 0) return player.error(IsDead);
    if (player.prop(RoleProp::escortTimes) <= 0) return player.error(NoTimes);
    if (!isThere(player)) { // he has set out elsewhere, and is taken to where the way begins
        // He is fetched only from a scene whose copyId is 0; from within another copy he is
        // refused.
        if (player.data<PracticeScene>().copyId) return player.error(NotThere);
        practiceEnterScene(player, CopyDef::COPY_ID_ESCORT, CopyDef::COPY_ID_ESCORT);
    }
    player.addProp(RoleProp::escortTimes, -1);
    escort.secondsLeft = Time;
    escort.quality = std::clamp(int(player.prop(RoleProp::nextEscortQuality)), 1, std::max(1, best()));
    // Decided on setting out: an activity that begins or ends on the way changes nothing.
    escort.isDouble = practiceActTime(CopyDef::COPY_ID_ESCORT) > 0;
    // Only after quality has been read above; the next escort starts at the lowest again.
    player.setProp(RoleProp::nextEscortQuality, 1);
    takeSide(player);
    showCart(player);
    tellRun(player);
}

ZK_ANSWER(CGCommitEscortTaskReq) {
    if (player.data<EscortRun>().secondsLeft <= 0) return player.error(NoEscort);
    if (!standsAt(player, CommitNpc)) return player.error(NotThere);
    end(player, Arrived);
}

ZK_ON_SECOND {
    EscortRun& escort = player.data<EscortRun>();
    if (escort.day && escort.day != practiceMidnight()) renewDay(player);
    if (escort.day) giveTimesOfVip(player);
    if (isThere(player)) {
        // end and gainByRobbing change what his side depends on without calling takeSide, so this
        // catches up within a second.
        takeSide(player);
        findRobbed(player);
        if (practiceLeads(player)) rollCarts(player);
    }
    if (escort.secondsLeft <= 0) return;
    if (player.prop(RoleProp::hp) <= 0) return onStruckDown(player);
    if (isThere(player)) ambush(player);
    constexpr int ShowsAgain = 5; // to those who have come meanwhile
    if (--escort.secondsLeft == 0) end(player, Late);
    else if (escort.secondsLeft % ShowsAgain == 0) showCart(player);
}

} // namespace zk
