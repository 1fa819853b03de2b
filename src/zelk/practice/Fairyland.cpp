#include "core/Tables.h"
#include "practice/Fight.h"
#include "protocol/Boss.h"
#include "protocol/CopyDef.h"
#include "tables/Boss.h"

// The fairyland: floors that cost keys, once each, and a buff that can be bought.
namespace zk {
namespace {

constexpr int BuffTime = 1800; // seconds

struct Fairyland {
    int keyFlag = 0; // 1 << n for floor n
    ZK_FIELDS(keyFlag)
};
struct Task {
    int fallen = 0; // monsters that he knows of
};

const BossOtherConfig* other() { return require<BossOtherConfig>().find(1); }

} // namespace

// He hears how far he is with his floor's task, and is paid for it.
static void tellTask(PracticePlayer& player, const Boss7TaskConfig& floor) {
    int now = player.data<PracticeFight>().fallen, before = std::exchange(player.data<Task>().fallen, now);
    if (now == before) return;
    player.send(GCGetBossSevenTaskDstRsp{now});
    if (before < floor.taskDst && now >= floor.taskDst) practiceGive(player, floor.taskRewardList);
}

// He pays keys as he arrives.
ZK_ON_SECOND {
    int type = player.data<PracticeFight>().copyType;
    const auto* scene = require<BossSceneConfig>().find(player.data<PracticeScene>().sceneId);
    if ((type != CopyDef::Fairyland && type != CopyDef::CrossFairyland) || !scene || scene->level < 1) return;
    int& paid = player.data<Fairyland>().keyFlag;
    const auto* floor = require<Boss7TaskConfig>().find(scene->level);
    if (floor) tellTask(player, *floor);
    if (scene->level > 30 || paid & 1 << scene->level || !floor || !other()) return;
    paid |= 1 << scene->level;
    if (floor->costKeyNum) player.takeItem(other()->bossSevenKey, floor->costKeyNum);
    player.send(GCGetBossSevenKeyFlagRsp{paid});
}

ZK_NEW_ROLE {
    if (other()) player.addItem(other()->bossSevenKey, 5);
}

ZK_ANSWER(CGGetBossSevenKeyFlagReq) { player.send(GCGetBossSevenKeyFlagRsp{player.data<Fairyland>().keyFlag}); }

ZK_ANSWER(CGBossSevenBuyBuffReq) {
    const BossOtherConfig* cfg = other();
    if (!cfg) return;
    if (!player.pay(cfg->bossSevenBuffCost.currency, cfg->bossSevenBuffCost.amount)) return player.error(3);
    practiceGiveBuff(player, cfg->bossSevenBuffId, BuffTime);
}

} // namespace zk
