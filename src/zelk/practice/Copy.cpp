#include "protocol/Copy.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjDef.h"
#include "tables/Copy.h"

#include <algorithm>

// Copies: entries, the fight, the result and sweeps; and the hours of timed activities.
namespace zk {
namespace {

enum : int { CopyReason = 40 };
enum Error : int { TooLittleGold = 3, LevelTooLow = 10, NoEntries = 11 };
constexpr int Town = CopyDef::RoastID;
constexpr int BackAfter = 6; // seconds in a copy that is done

struct Sweep {
    int copyId = 0;
    std::int64_t endTime = 0;
    ZK_FIELDS(copyId, endTime)
};
struct Way {
    int secondsLeft = 0;
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

struct OwnCopies {
    std::map<int, CopyProgress> all{};
    ZK_FIELDS(all)
};
std::map<int, CopyProgress>& copiesOf(PracticePlayer& player) { return player.data<OwnCopies>().all; }

int entriesLeft(PracticePlayer& player, const CopyConfig& cfg) {
    const CopyProgress& progress = copiesOf(player)[cfg.copyId];
    return cfg.times <= 0 ? 1 : cfg.times + progress.buyTimes - progress.times;
}

void tell(PracticePlayer& player, int copyId) {
    player.send(GCUpdateCopyDataNotify{{{copyId, copiesOf(player)[copyId]}}});
}

void enterCopy(PracticePlayer& player, const CopyConfig& cfg, int sceneId, const CGEnterSceneReq& request) {
    if (player.role.level < cfg.level % 10000) return player.error(LevelTooLow);
    if (entriesLeft(player, cfg) <= 0) return player.error(NoEntries);
    if (cfg.times > 0) {
        ++copiesOf(player)[cfg.copyId].times;
        tell(player, cfg.copyId);
    }
    practiceEnterScene(player, sceneId, cfg.copyId, request.line, request.pos);
}

} // namespace

ZK_ANSWER(CGEnterSceneReq) {
    int worldId = request.worldId ? request.worldId : Town;
    for (auto& [id, cfg] : require<CopyConfig>()) {
        auto scene = std::find(cfg.sceneList.begin(), cfg.sceneList.end(), worldId);
        if (cfg.copyId != worldId && scene == cfg.sceneList.end()) continue;
        int sceneId = scene != cfg.sceneList.end() ? *scene : cfg.sceneList.empty() ? worldId : cfg.sceneList.front();
        // A connection that comes back is still inside.
        if (player.prop(183) == cfg.copyId && player.data<PracticeScene>().copyId != cfg.copyId)
            return practiceEnterScene(player, sceneId, cfg.copyId, request.line, request.pos);
        return enterCopy(player, cfg, sceneId, request);
    }
    practiceEnterScene(player, worldId, 0, request.line, request.pos);
}

ZK_ON_ENTER {
    GCUpdateCopyDataNotify all;
    for (auto& [id, cfg] : require<CopyConfig>()) {
        CopyProgress& progress = copiesOf(player)[cfg.copyId];
        if (!progress.state && player.role.level >= cfg.level % 10000) progress.state = CopyDef::StateOpen;
        all.copyList[cfg.copyId] = progress;
    }
    player.send(all);
}

void practiceCopyKill(PracticePlayer& player) {
    PracticeScene& scene = player.data<PracticeScene>();
    const CopyConfig* cfg = require<CopyConfig>().find(scene.copyId);
    bool isDone = std::all_of(scene.monsters.begin(), scene.monsters.end(),
                              [](const auto& entry) { return entry.second.status == ObjStatus::DEAD; });
    if (!cfg || !isDone || cfg->copyType == CopyDef::Hangup) return;
    CopyProgress& progress = copiesOf(player)[cfg->copyId];
    GCCopyResultNotify result{.copyId = cfg->copyId,
                              .result = 1,
                              .param = 1,
                              .star = cfg->score.empty() ? 3 : cfg->score.back(),
                              .rewardItems = cfg->item};
    if (progress.state < CopyDef::StatePassed) result.firstRewardItems = cfg->firstFinishReward;
    progress.state = CopyDef::StatePassed;
    progress.star = 3;
    tell(player, cfg->copyId);
    practiceGive(player, result.rewardItems, CopyReason);
    practiceGive(player, result.firstRewardItems, CopyReason);
    player.send(result);
    player.data<Way>().secondsLeft = BackAfter;
    practiceTaskCopy(player, cfg->copyId);
}

ZK_ON_SECOND {
    int& left = player.data<Way>().secondsLeft;
    if (left > 0 && --left == 0 && player.data<PracticeScene>().copyId) practiceEnterScene(player, Town, 0);
}

ZK_ANSWER(CGExitCopyReq) {
    player.data<Way>().secondsLeft = 0;
    practiceEnterScene(player, Town, 0);
}

ZK_ANSWER(CGGetCopyInfoReq) {
    const PracticeScene& scene = player.data<PracticeScene>();
    const CopyConfig* cfg = require<CopyConfig>().find(scene.copyId);
    int left = int(std::count_if(scene.monsters.begin(), scene.monsters.end(),
                                 [](const auto& entry) { return entry.second.status != ObjStatus::DEAD; }));
    player.send(
        GCGetCopyInfoRsp{.copyId = request.copyId, .wave = 1, .monsterCount = left, .time = cfg ? cfg->copyTime : 0});
}

ZK_ANSWER(CGBuyCopyTimesReq) {
    const CopyConfig* cfg = require<CopyConfig>().find(request.copyId);
    if (!cfg || !cfg->buyMoney.currency) return;
    if (!player.pay(cfg->buyMoney.currency, cfg->buyMoney.amount)) return player.error(TooLittleGold);
    ++copiesOf(player)[cfg->copyId].buyTimes;
    tell(player, cfg->copyId);
}

// ---- sweeps

ZK_ANSWER(CGAccomplishCopyReq) {
    const CopyConfig* cfg = require<CopyConfig>().find(request.copyId);
    if (!cfg || copiesOf(player)[request.copyId].state < CopyDef::StatePassed || player.data<Sweep>().copyId) return;
    if (entriesLeft(player, *cfg) <= 0) return player.error(NoEntries);
    ++copiesOf(player)[request.copyId].times;
    tell(player, request.copyId);
    Sweep& sweep = player.data<Sweep>() = {request.copyId, now() + cfg->accomplishTime * 3};
    player.send(GCUpdateAccomplishCopyNotify{sweep.copyId, sweep.endTime});
}

ZK_ANSWER(CGGetAccomplishRewardReq) {
    Sweep& sweep = player.data<Sweep>();
    const CopyConfig* cfg = require<CopyConfig>().find(sweep.copyId);
    if (!cfg || request.copyId != sweep.copyId || now() < sweep.endTime) return;
    sweep = {};
    practiceGive(player, cfg->item, CopyReason);
    player.send(GCGetAccomplishRewardRsp{request.copyId, cfg->item});
}

// ---- timed activities

constexpr int ToldAhead = 1800; // seconds before an activity opens

ZK_ANSWER(CGGetCopyActivityStateReq) {
    GCCopyActivityStateNotify all;
    Date today;
    int second = today.getHour() * 3600 + today.getMinute() * 60 + today.getSeconds();
    for (auto& [id, act] : require<CopyActConfig>()) {
        int& time = all.copyList[int(id.number)];
        for (const auto& hour : act.openTime) {
            int opens = hour.hour * 3600 + hour.minute * 60;
            if (second >= opens && second < opens + act.time) time = opens + act.time - second;
            else if (second < opens && opens - second <= ToldAhead && time == 0) time = second - opens;
        }
    }
    player.send(all);
}

} // namespace zk
