/*
 * Lets two married roles wait for a child and shorten the wait by absorbs. Each role has a record
 * of its own, but an absorb and the birth are written to both, also when the spouse is away;
 * messages go only to a spouse who is here. Expecting a child sets the moment of birth, absorbs
 * bring it nearer, and a request for the birth succeeds once it has passed. A role that enters the
 * game catches up with the record of its spouse.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "base/Utf8.h"
#include "core/Tables.h"
#include "practice/Days.h"
#include "practice/Marriage.h"
#include "practice/World.h"
#include "protocol/Growth.h"
#include "protocol/Love.h"
#include "protocol/RoleProp.h"
#include "tables/Love.h"

#include <algorithm>

// The child of a couple. Both share the time of its birth; each has absorbs of his own.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, NoneLeft = 7, NotUsable = 8 };
// birthTimer holds the moment of birth, not the seconds left; 0 means that none has been set.
constexpr std::int64_t UntilBirth = 9000; // seconds

struct Expecting {
    ChildBirthInfo info{};
    std::string day{};
    int welfare = 0; // items that his spouse has put by
    ZK_FIELDS(info, day, welfare)
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// Counts begin anew each day.
ChildBirthInfo& infoOf(PracticeRole& role) {
    // The counts have to be read through this function, or those of an earlier day would still
    // hold. allAbsorbNum isn't reset, since its limit is for the whole wait.
    Expecting& own = role.data<Expecting>();
    if (practiceNewDay(own.day)) own.info.freeNum = own.info.onlineTime = own.info.totayAbsorbNum = 0;
    return own.info;
}
void tellInfo(PracticePlayer& player) { player.send(GCChildBirthInfoRsp{infoOf(player)}); }

void nameChild(PracticePlayer& player, const std::string& name) {
    player.role.baseAttrString[RoleProp::childName] = name;
    player.send(GCPlayerDataUpdata{.baseAttrString = {{RoleProp::childName, name}}});
}

// It is called after the parent who was there.
void bear(PracticePlayer& player) {
    std::string name = "小" + player.role.roleName.substr(0, utf8::length(player.role.roleName, 0));
    infoOf(player).isBorn = true;
    nameChild(player, name);
    // A spouse who is away gets only the mark here; the name follows when he enters the game.
    if (PracticeRole* spouse = practiceSpouseRole(player)) infoOf(*spouse).isBorn = true;
    if (PracticePlayer* spouse = practiceSpouseHere(player)) {
        nameChild(*spouse, name);
        tellInfo(*spouse);
    }
}

} // namespace

void practiceExpectChild(PracticePlayer& player) {
    PracticeRole* spouse = practiceSpouseRole(player);
    ChildBirthInfo& own = infoOf(player);
    ChildBirthInfo* other = spouse ? &infoOf(*spouse) : nullptr;
    for (ChildBirthInfo* one : {&own, other})
        if (one && !one->isBorn && !one->birthTimer) one->birthTimer = now() + UntilBirth;
    // The earlier moment holds for both: if one has 4000 seconds left and the other has just been
    // given 9000, both get the 4000.
    if (other && !own.isBorn && !other->isBorn)
        own.birthTimer = other->birthTimer = std::min(own.birthTimer, other->birthTimer);
    tellInfo(player);
    if (PracticePlayer* there = practiceSpouseHere(player)) tellInfo(*there);
}

ZK_ANSWER(CGChildBirthInfoReq) { tellInfo(player); }

ZK_ANSWER(CGChildBirthAbsorbReq) {
    const auto& cfg = requireRecord<ChildBirthConfig>();
    ChildBirthInfo& own = infoOf(player);
    bool isFree = request.kind == ChildAbsorb::Free;
    if (own.isBorn || !own.birthTimer) return player.error(NotUsable);
    if (own.allAbsorbNum >= cfg.countLimitTotal) return player.error(NoneLeft);
    // A free absorb needs enough seconds online today and is limited by freeNum alone. Paid ones
    // are measured by totayAbsorbNum, which free ones raise too: with a daily limit of 10, 2 free
    // and 8 others leave no paid one.
    if (isFree ? own.freeNum >= cfg.freeLimitDay || own.onlineTime < cfg.freeOnline
               : own.totayAbsorbNum >= cfg.countLimitDay)
        return player.error(NoneLeft);
    // Payment comes after the other checks, so that a refusal by one of them costs nothing.
    if (!isFree && !player.pay(RoleProp::gold, cfg.consume)) return player.error(TooLittleGold);
    own.freeNum += isFree;
    ++own.totayAbsorbNum;
    ++own.allAbsorbNum;
    // The moment may fall before the present, which only means that the child is due.
    own.birthTimer -= cfg.reduceTimerOnce;
    if (PracticeRole* spouse = practiceSpouseRole(player)) infoOf(*spouse).birthTimer = own.birthTimer;
    player.send(GCChildBirthAbsorbRsp{own});
    tellInfo(player);
    if (PracticePlayer* spouse = practiceSpouseHere(player)) tellInfo(*spouse);
}

ZK_ANSWER(CGChildBirthBornReq) {
    const ChildBirthInfo& own = infoOf(player);
    if (own.isBorn) return player.send(GCChildBirthBornRsp{ChildBirthResult::Success}); // the spouse was there first
    if (!own.birthTimer || own.birthTimer > now()) {
        player.error(NotYetDue);
        return player.send(GCChildBirthBornRsp{ChildBirthResult::Fail});
    }
    bear(player);
    player.send(GCChildBirthBornRsp{ChildBirthResult::Success});
}

// ---- what the spouse puts by as the child grows

static void tellWelfare(PracticePlayer& player) { player.send(GCMateWelfareNotify{player.data<Expecting>().welfare}); }

void practiceChildGrew(PracticePlayer& player) {
    PracticeRole* spouse = practiceSpouseRole(player);
    if (!spouse) return;
    // This goes to the role's data, so it adds up while the spouse is away.
    ++spouse->data<Expecting>().welfare;
    if (PracticePlayer* there = practiceSpouseHere(player)) tellWelfare(*there);
}

ZK_ANSWER(CGGetMateWelfareReq) {
    // The count is set to 0 as it is read, so a second request brings nothing until the child has
    // grown again.
    if (int count = std::exchange(player.data<Expecting>().welfare, 0))
        player.giveItem(requireRecord<ChildBirthConfig>().childGrowItemReward, count);
    tellWelfare(player);
}

// ---- time

ZK_ON_SECOND { ++infoOf(player).onlineTime; }

// What the spouse has done meanwhile counts for both.
ZK_ON_ENTER {
    if (PracticeRole* spouse = practiceSpouseRole(player)) {
        ChildBirthInfo &own = infoOf(player), &other = infoOf(*spouse);
        if (!own.isBorn && other.isBorn) own.isBorn = true;
        // Absorbs only lower the moment, so the smaller of the two is the newer.
        if (own.birthTimer && other.birthTimer) own.birthTimer = std::min(own.birthTimer, other.birthTimer);
        if (own.isBorn && player.role.baseAttrString[RoleProp::childName].empty())
            nameChild(player, spouse->role.baseAttrString[RoleProp::childName]);
    }
    tellInfo(player);
    tellWelfare(player);
}

} // namespace zk
