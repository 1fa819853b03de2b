#include "core/Tables.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "protocol/Boss.h"
#include "protocol/CopyDef.h"
#include "tables/Boss.h"

// The fairyland: floors that cost keys and pay for monsters, each once a day, and a buff that can be bought.
namespace zk {
namespace {

constexpr int BuffTime = 1800; // seconds

struct Fairyland {
    int keyFlag = 0; // 1 << n for floor n
    std::int64_t day = 0;
    std::map<int, int> fallen{}; // monsters, by floor
    ZK_FIELDS(keyFlag, day, fallen)
};
struct Counted {
    int fallen = 0; // of the present fight
};

const BossOtherConfig* other() { return require<BossOtherConfig>().find(1); }

Fairyland& todayOf(PracticePlayer& player) {
    Fairyland& own = player.data<Fairyland>();
    if (practiceNewDay(own.day)) own = {.day = own.day};
    return own;
}

int floorOf(PracticePlayer& player) { // 0 elsewhere
    int type = player.data<PracticeFight>().copyType;
    const auto* scene = require<BossSceneConfig>().find(player.data<PracticeScene>().sceneId);
    return (type == CopyDef::Fairyland || type == CopyDef::CrossFairyland) && scene ? scene->level : 0;
}

} // namespace

// He hears how far he is with his floor's task, and is paid for it. Who comes back goes on where he was.
static void tellTask(PracticePlayer& player, int level, const Boss7TaskConfig& floor) {
    int now = player.data<PracticeFight>().fallen, before = std::exchange(player.data<Counted>().fallen, now);
    int more = now < before ? now : now - before; // another fight has begun
    if (!more) return;
    int& fallen = todayOf(player).fallen[level];
    bool wasDone = fallen >= floor.taskDst;
    player.send(GCGetBossSevenTaskDstRsp{fallen += more});
    if (!wasDone && fallen >= floor.taskDst) practiceGive(player, floor.taskRewardList);
}

// He pays keys as he arrives.
ZK_ON_SECOND {
    int level = floorOf(player);
    const auto* floor = level < 1 ? nullptr : require<Boss7TaskConfig>().find(level);
    if (!floor) return;
    tellTask(player, level, *floor);
    int& paid = todayOf(player).keyFlag;
    if (level > 30 || paid & 1 << level || !other()) return;
    paid |= 1 << level;
    if (floor->costKeyNum) player.takeItem(other()->bossSevenKey, floor->costKeyNum);
    player.send(GCGetBossSevenKeyFlagRsp{paid});
}

ZK_NEW_ROLE {
    if (other()) player.addItem(other()->bossSevenKey, 5);
}

ZK_ANSWER(CGGetBossSevenKeyFlagReq) { player.send(GCGetBossSevenKeyFlagRsp{todayOf(player).keyFlag}); }
ZK_ANSWER(CGGetBossSevenTaskDstReq) { player.send(GCGetBossSevenTaskDstRsp{todayOf(player).fallen[floorOf(player)]}); }

ZK_ANSWER(CGBossSevenBuyBuffReq) {
    const BossOtherConfig* cfg = other();
    if (!cfg) return;
    if (!player.pay(cfg->bossSevenBuffCost.currency, cfg->bossSevenBuffCost.amount)) return player.error(3);
    practiceGiveBuff(player, cfg->bossSevenBuffId, BuffTime);
}

} // namespace zk
