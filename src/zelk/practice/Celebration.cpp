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

struct ChargeGifts : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return true; }
    std::int64_t process() override { return today(Deed::Recharged); }
    std::int64_t needs(const ActivityReward& prize) override { return prize.rechargeGold; }
    void tell() override { player.send(GCChargeGiftDataRsp{process(), claimed(), closeTime()}); }
};
ZK_PRACTICE_ACTIVITY(ChargeGifts, 72)

// Prizes on a way, told by whether they are claimed.
template <class Answer> struct Carnival : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::map<int, bool> got() {
        std::map<int, bool> all;
        for (int key : claimed()) all[key] = true;
        return all;
    }
    void tell() override { player.send(Answer{process(), got(), closeTime()}); }
};
struct ChestCarnival : Carnival<GCChestCarnivalDataRsp> {
    using Carnival::Carnival;
    std::int64_t process() override { return done(Deed::Spent); }
};
struct HuntCarnival : Carnival<GCTreasureGiftDataRsp> {
    using Carnival::Carnival;
    std::int64_t process() override { return done(Deed::Hunted); }
};
ZK_PRACTICE_ACTIVITY(ChestCarnival, 75)
ZK_PRACTICE_ACTIVITY(HuntCarnival, 76)

// Whether he has the prize now; else he hears why not.
bool claims(PracticePlayer& player, PracticeActivity* activity, int key) {
    if (!activity || activity->state(key) != AMState::kCanGet) return player.error(NoSuchActivity), false;
    activity->give(key);
    return true;
}

void tell(PracticePlayer& player, int activityId) {
    if (auto activity = practiceActivity(player, activityId)) activity->tell();
}

} // namespace

template <class Answer> static void tellRanking(PracticePlayer& player, int activityId, std::string_view deed) {
    const ActivityConfig* cfg = require<ActivityConfig>().find(activityId);
    if (!cfg || !practiceRuns(player, *cfg)) return;
    std::int64_t amount = practiceDone(player, deed, *cfg);
    player.send(Answer{amount, practiceRanking(player, amount), practiceClose(player, *cfg)});
}
ZK_ANSWER(CGConsumeRankExtraReq) { tellRanking<GCConsumeRankExtraRsp>(player, request.activityId, Deed::Spent); }
ZK_ANSWER(CGChargeRankExtraReq) { tellRanking<GCChargeRankExtraRsp>(player, request.activityId, Deed::Recharged); }

ZK_ANSWER(CGChestCarnivalDataReq) { tell(player, request.activityId); }
ZK_ANSWER(CGTreasureGiftDataReq) { tell(player, request.activityId); }

ZK_ANSWER(CGChestCarnivalPrizeReq) {
    auto activity = practiceActivity(player, request.activityId);
    auto* carnival = dynamic_cast<ChestCarnival*>(activity.get());
    if (claims(player, carnival, request.prizeKey))
        player.send(GCChestCarnivalPrizeRsp{request.activityId, carnival->got()});
}

ZK_ANSWER(CGTreasureGiftPrizeReq) {
    auto activity = practiceActivity(player, request.activityId);
    auto* carnival = dynamic_cast<HuntCarnival*>(activity.get());
    if (claims(player, carnival, request.prizeKey))
        player.send(GCTreasureGiftPrizeRsp{request.activityId, carnival->got()});
}

ZK_ANSWER(CGChargeGiftDataReq) { tell(player, request.activityId); }

ZK_ANSWER(CGChargeGiftPrizeReq) {
    auto gifts = practiceActivity(player, request.activityId);
    if (claims(player, gifts.get(), request.prizeKey)) player.send(GCChargeGiftPrizeRsp{gifts->claimed()});
}

} // namespace zk
