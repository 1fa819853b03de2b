/*
 * Keeps one record per player with the hunting time left today, the doubling flag and the day's
 * takings. Entering, the second tick, a kill and the purchase fetch it through dayOf, which starts
 * it afresh when the date has changed. The tick spends the time while he hunts; practiceHuntKill
 * scales the caller's exp and tael in place, books them in the record and returns the charge
 * reason.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/Hangup.h"
#include "protocol/RoleProp.h"
#include "tables/Main.h"

// The player's day on the hunting map.
namespace zk {

namespace {

constexpr int TimeOfADay = 4 * 3600;
constexpr int SoulFunction = 419, SoulExp = 400;
constexpr int DoubledForAll = 790001; // an activity
enum Error : int { TooLittleGold = 3 };

struct HuntDay {
    int day = 0;
    GCGuaJiDataRsp hunt{.toDayLeftTime = TimeOfADay};
    ZK_FIELDS(day, hunt)
};

// Whoever is in the game at midnight is told that he has all his time again.
GCGuaJiDataRsp& dayOf(PracticePlayer& player) {
    HuntDay& own = player.data<HuntDay>();
    Date now;
    int today = (now.getYear() * 100 + now.getMonth()) * 100 + now.getDay();
    // The new date is stored before the comparison, so the reset happens once per date. A new
    // record has day 0 and is reset too. The assignment also drops the bought doubling and the
    // totals.
    if (std::exchange(own.day, today) != today) player.send(own.hunt = {.toDayLeftTime = TimeOfADay});
    return own.hunt;
}
bool isHunting(PracticePlayer& player) { return player.data<PracticeFight>().copyType == HuntCopyType; }

} // namespace

ZK_ON_ENTER { player.send(dayOf(player)); }

ZK_ON_SECOND {
    GCGuaJiDataRsp& day = dayOf(player);
    if (isHunting(player) && day.toDayLeftTime > 0) --day.toDayLeftTime;
}

int practiceHuntKill(PracticePlayer& player, std::int64_t& exp, std::int64_t& tael) {
    GCGuaJiDataRsp& day = dayOf(player);
    int copyType = player.data<PracticeFight>().copyType;
    if (copyType == CopyDef::Hangup && practiceActTime(CopyDef::Hangup) > 0) exp *= 2; // the hours for it
    if ((copyType == CopyDef::Hangup || isHunting(player)) && practiceActivity(player, DoubledForAll)) exp *= 2;
    // Kills elsewhere or after the time is used up keep the doublings above but stay out of the
    // day's totals.
    if (!isHunting(player) || day.toDayLeftTime <= 0) return PLAY_CHARGE_NOTIFY_REASON::killMonster;
    // Doublings multiply: with the activity running, 100 exp is 200 here and 400 after this line,
    // while 100 tael becomes 200.
    if (day.useDouble) exp *= 2, tael *= 2;
    day.exp += exp, day.bindTael += tael;
    const FuncConfig* soul = require<FuncConfig>().find(SoulFunction);
    if (soul && player.role.level >= soul->limit) player.addProp(RoleProp::soulExp, SoulExp);
    return PLAY_CHARGE_NOTIFY_REASON::guaJiPrize;
}

ZK_ANSWER(CGBuyDoubleGuaJiReq) {
    GCGuaJiDataRsp& day = dayOf(player);
    if (day.useDouble) return;
    if (!player.pay(RoleProp::gold, DoubleGuaJiPrice)) return player.error(TooLittleGold);
    day.useDouble = true;
    player.send(GCBuyDoubleGuaJiRsp{});
}

} // namespace zk
