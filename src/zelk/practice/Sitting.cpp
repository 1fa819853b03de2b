/*
 * Sitting earns experience by the minute, up to a daily limit, and keeps it in a store until the
 * player collects it. A start request notes his position, and the tick each second compares it,
 * counts the time and fills the store. Collecting empties that store at a multiplied rate. The
 * day's count goes through meditationOf, which clears the seconds on a new day but leaves
 * uncollected experience alone.
 */
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Hangup.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// Players who sit in meditation.
namespace zk {
namespace {

constexpr int Reason = PLAY_CHARGE_NOTIFY_REASON::sitExp, ExpOfALevel = 90; // a minute
enum Error : int { TooLittleGold = 3, NotNow = 134003 };

struct Meditation {
    std::int64_t day = 0;
    int seconds = 0;
    std::int64_t exp = 0; // gathered, and not collected yet
    ZK_FIELDS(day, seconds, exp)
};
struct Seat { // where he sits, while he does
    bool sits = false;
    MapPos at{};
};

Meditation& meditationOf(PracticePlayer& player) {
    Meditation& own = player.data<Meditation>();
    if (practiceNewDay(own.day)) own.seconds = 0;
    return own;
}
void tell(PracticePlayer& player) {
    const Meditation& own = meditationOf(player);
    if (player.data<Seat>().sits) player.send(GCStartSitRsp{own.seconds / 60, own.exp});
    else player.send(GCStopSitRsp{own.seconds / 60, own.exp});
}
void standUp(PracticePlayer& player) {
    // The flag falls before tell reads it, so the stop answer goes out, and only to someone who
    // was sitting.
    if (std::exchange(player.data<Seat>().sits, false)) tell(player);
}

} // namespace

ZK_ANSWER(CGStartSitReq) {
    if (player.prop(RoleProp::hp) <= 0 || player.data<PracticeScene>().copyId) return player.error(NotNow);
    player.data<Seat>() = {true, practicePosition(player)};
    tell(player);
}
ZK_ANSWER(CGStopSitReq) { standUp(player); }

ZK_ANSWER(CGGetSitExpReq) {
    Meditation& own = meditationOf(player);
    if (own.exp <= 0) return player.error(NotNow);
    int ratio = 1;
    for (const SitOption& option : SitOptions)
        if (request.getType == 2 ? option.isUseGold
                                 : !option.isUseGold && option.vip <= player.prop(RoleProp::vipLevel))
            ratio = std::max(ratio, option.ratio);
    // Gold is asked for only after the store proved not to be empty.
    if (request.getType == 2 && !player.pay(RoleProp::gold, SitGold)) return player.error(TooLittleGold);
    practiceGainExp(player, std::exchange(own.exp, 0) * ratio, Reason);
    tell(player);
}

ZK_NEW_ROLE { meditationOf(player) = {practiceMidnight(), 25 * 60, 25 * 60 * 120}; }

ZK_ON_ENTER {
    player.data<Seat>() = {};
    if (player.data<Meditation>().exp > 0) tell(player);
}

// Seconds survive standing up, so a broken minute is continued later. At level 10 the step from 59
// to 60 seconds stores 10 * 90 = 900.
ZK_ON_SECOND {
    if (std::int64_t day = player.data<Meditation>().day; day && day != practiceMidnight()) tell(player);
    if (!player.data<Seat>().sits) return;
    if (practicePosition(player) != player.data<Seat>().at || player.prop(RoleProp::hp) <= 0) return standUp(player);
    Meditation& own = meditationOf(player);
    if (own.seconds >= SitMinutes * 60 || ++own.seconds % 60) return;
    own.exp += player.role.level * ExpOfALevel;
    tell(player);
}

} // namespace zk
