/*
 * Hands out gifts that a player gets once, sells VIP levels and reports how many things he has
 * picked up. Whether a gift was given is a flag in the player's data, set in the same step that
 * checks it, so repeated requests are answered but give nothing more. A purchase of VIP is checked
 * first, then paid, and only then changes his properties.
 */
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Benefit.h"
#include "protocol/Hangup.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "tables/Benefit.h"
#include "tables/Copy.h"
#include "tables/Text.h"
#include "tables/Vip.h"

// What a player gets once, and VIP levels for gold.
namespace zk {
namespace {

constexpr int Given = 19;

struct OwnGifts {
    bool welcomed = false, rated = false;
    ZK_FIELDS(welcomed, rated)
};

struct FieldDrops {
    std::map<ItemId, int> all{};
    ZK_FIELDS(all)
};

} // namespace

ZK_ANSWER(CGTakeFirstRewardReq) {
    if (!std::exchange(player.data<OwnGifts>().welcomed, true))
        practiceGive(player, requireRecord<GlobalConfig>().firstReward, Given);
    player.send(GCTakeFirstRewardRsp{});
}

ZK_ANSWER(CGFiveStarLikeTakeReq) {
    if (!std::exchange(player.data<OwnGifts>().rated, true))
        practiceGive(player, requireRecord<GiftFiveStarConfig>().rewards, Given);
    player.send(GCFiveStarLikeTakeRsp{1});
}

ZK_ON_ENTER {
    if (player.data<OwnGifts>().rated) player.send(GCFiveStarLikeTakeRsp{1});
}

ZK_ANSWER(CGBuyVipCardReq) {
    const VipCardConfig* card = require<VipCardConfig>().find(request.cardType);
    const VipConfig* level = card ? require<VipConfig>().find(card->toVip) : nullptr;
    // Refused before anything is paid when the table has no such card or level, or when he is
    // already at that level or above it.
    if (!level || player.prop(RoleProp::vipLevel) >= card->toVip) return player.error(8);
    if (!player.pay(card->cost.currency, card->cost.amount)) return player.error(3);
    player.setProp(RoleProp::vipExp, level->vipExp);
    player.setProp(RoleProp::vipLevel, card->toVip);
}

void practiceFieldPick(PracticePlayer& player, ItemId itemId) {
    const auto* copy = require<CopyConfig>().find(player.prop(RoleProp::copyId));
    // Counts a pick where the table has no row for his copyId, or in a copy of the hunting type;
    // in other copies the tally stays as it is.
    if (!copy || copy->copyType == HuntCopyType) ++player.data<FieldDrops>().all[itemId];
}
ZK_NEW_ROLE { player.data<FieldDrops>().all = {{0x20010001, 36}, {0x20030001, 12}, {0x200C0103, 3}}; }
ZK_ANSWER(CGDropDataReq) { player.send(GCDropDataRsq{player.data<FieldDrops>().all}); }

} // namespace zk
