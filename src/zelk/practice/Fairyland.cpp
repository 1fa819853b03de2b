#include "core/Tables.h"
#include "practice/Fight.h"
#include "protocol/Boss.h"
#include "protocol/Combat.h"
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

const BossOtherConfig* other() { return require<BossOtherConfig>().find(1); }

} // namespace

// He pays as he arrives.
ZK_ON_SECOND {
    int type = player.data<PracticeFight>().copyType;
    const auto* scene = require<BossSceneConfig>().find(player.data<PracticeScene>().sceneId);
    if ((type != CopyDef::Fairyland && type != CopyDef::CrossFairyland) || !scene || scene->level < 1) return;
    int& paid = player.data<Fairyland>().keyFlag;
    const auto* floor = require<Boss7TaskConfig>().find(scene->level);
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
    player.send(GCAddBuffNotify{
        {{.buffId = cfg->bossSevenBuffId, .targetId = player.role.playerId, .lastTime = BuffTime, .overlayCount = 1}}});
}

} // namespace zk
