#include "core/Tables.h"
#include "practice/Activities.h"
#include "protocol/Orvath.h"

// Activities that run together under a function. Most have messages of their own.
namespace zk {

ZK_ANSWER(CGCelebrationActivityReq) {
    GCCelebrationActivityRsp answer{request.funcId};
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.classify == request.funcId && practiceRuns(player, cfg))
            answer.openActMap[int(key.number)] = int(key.number);
    player.send(answer);
}

namespace {

constexpr int NotNow = 8; // an error

struct ChargeGifts : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return true; }
    std::int64_t process() override { return today(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.rechargeGold; }
    void tell() override { player.send(GCChargeGiftDataRsp{process(), claimed(), closeTime()}); }
};
ZK_PRACTICE_ACTIVITY(ChargeGifts, 72)

} // namespace

ZK_ANSWER(CGChargeGiftDataReq) {
    if (auto gifts = practiceActivity(player, request.activityId)) gifts->tell();
}

ZK_ANSWER(CGChargeGiftPrizeReq) {
    auto gifts = practiceActivity(player, request.activityId);
    if (!gifts || gifts->state(request.prizeKey) != AMState::kCanGet) return player.error(NotNow);
    gifts->give(request.prizeKey);
    player.send(GCChargeGiftPrizeRsp{gifts->claimed()});
}

} // namespace zk
