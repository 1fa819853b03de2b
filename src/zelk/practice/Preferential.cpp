/*
 * Answers requests about the double rewards activity and pays its first configured reward for a
 * comment that isn't empty.
 */
#include "protocol/Preferential.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "tables/Activity.h"

namespace zk {
namespace {

constexpr int DoubledRewards = 310001, Survey = 93; // the activity, and the reason of what it pays

const ActivityReward* survey() {
    const ActivityConfig* cfg = require<ActivityConfig>().find(DoubledRewards);
    return cfg && !cfg->reward.empty() ? &cfg->reward[0] : nullptr;
}

} // namespace

ZK_ANSWER(CGGetDoubleActivityDataReq) { player.send(player.data<GCGetDoubleActivityDataRsp>()); }

ZK_ANSWER(CGDoubleActivityCommentReq) {
    int& answered = player.data<GCGetDoubleActivityDataRsp>().version;
    const ActivityReward* paid = survey();
    // The exchange stands last, so an empty comment doesn't use up the prize. Once the condition
    // is stored as the version, a further comment finds it equal and is answered without pay.
    if (paid && !request.content.empty() && std::exchange(answered, paid->condition) != paid->condition)
        practiceGive(player, {paid->prize.begin(), paid->prize.end()}, Survey);
    player.send(GCDoubleActivityCommentRsp{});
}

} // namespace zk
