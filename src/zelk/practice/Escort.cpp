#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/DailyActivity.h"
#include "protocol/RoleProp.h"
#include "tables/Copy.h"

// Escorts: one is taken, and handed in before its time is over.
namespace zk {
namespace {

constexpr int Times = 3, Time = 600, Best = 4, NoTimes = 5001, Reason = 43;
constexpr int Prizes = 40; // row of the table

struct EscortRun {
    int secondsLeft = 0, quality = 0;
};

void end(PracticePlayer& player, bool isInTime) {
    EscortRun escort = std::exchange(player.data<EscortRun>(), {});
    const EscortPrizeConfig* prizes = require<EscortPrizeConfig>().find(Prizes);
    GCCommitEscortTaskRsp result{.result = !isInTime, .prizeKey = Prizes, .escortQuality = escort.quality};
    if (isInTime && prizes && escort.quality <= int(prizes->prize.size())) {
        const std::vector<Reward>& prize = prizes->prize[std::size_t(escort.quality) - 1];
        practiceGive(player, prize, Reason);
        if (prize.size() > 1) result.escortExp = prize[0].count, result.escortTael = prize[1].count;
    }
    player.send(result);
}

} // namespace

ZK_BEGINNER { player.setProp(RoleProp::escortTimes, Times); }
ZK_NEW_ROLE { player.setProp(RoleProp::escortTimes, Times); }

ZK_ANSWER(CGGetEscortTaskReq) {
    EscortRun& escort = player.data<EscortRun>();
    if (escort.secondsLeft > 0) return;
    if (player.prop(RoleProp::escortTimes) <= 0) return player.error(NoTimes);
    player.addProp(RoleProp::escortTimes, -1);
    escort = {Time, randomInt(1, Best)};
    player.send(GCGetEscortTaskRsp{.prizeKey = Prizes, .escortQuality = escort.quality, .leftTime = Time});
}
ZK_ANSWER(CGCommitEscortTaskReq) {
    if (player.data<EscortRun>().secondsLeft > 0) end(player, true);
}
ZK_ON_SECOND {
    EscortRun& escort = player.data<EscortRun>();
    if (escort.secondsLeft > 0 && --escort.secondsLeft == 0) end(player, false);
}

} // namespace zk
