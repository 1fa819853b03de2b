#include "protocol/Guide.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "tables/Guide.h"

// Who begins at level 1 is shown the game; what he has seen is remembered.
namespace zk {
namespace {

constexpr int FarewellGold = 50;

struct SeenGuides {
    bool isShown = false;
    std::map<int, int> steps{}; // by guide the last one that is done
    bool isRewarded = false;
    ZK_FIELDS(isShown, steps, isRewarded)
};

} // namespace

ZK_BEGINNER { player.data<SeenGuides>().isShown = true; }

ZK_ON_ENTER {
    const SeenGuides& seen = player.data<SeenGuides>();
    if (!seen.isShown) return;
    GCGuideListNotify list;
    for (auto [guide, step] : seen.steps) list.guides.push_back({guide, step});
    player.send(list);
}

ZK_ANSWER(CGDoneGuideStepReq) {
    auto& steps = player.data<SeenGuides>().steps;
    auto [guide, step] = request.guide;
    if (step < 0) steps.erase(guide);
    else if (steps.size() < 1000 || steps.contains(guide)) steps[guide] = std::max(steps[guide], step);
}

// A step that the server is to do: it takes him somewhere, or there is nothing to it.
ZK_ANSWER(CGDoGuideStepReq) {
    const GuideConfig* guide = require<GuideConfig>().find(request.guide.id);
    int step = request.guide.step;
    if (!guide || step < 1 || step > int(guide->operate.size())) return;
    for (int id : guide->operate[std::size_t(step) - 1])
        if (const auto* operation = require<OperateConfig>().find(id); operation && operation->object.pos)
            practiceSetPosition(player, {operation->object.pos->x, operation->object.pos->y});
    player.send(GCDoGuideStepRsp{request.guide});
}

ZK_ANSWER(CGGetGuideMarryRewardReq) {
    if (!std::exchange(player.data<SeenGuides>().isRewarded, true)) player.addProp(RoleProp::bindGold, FarewellGold);
}

} // namespace zk
