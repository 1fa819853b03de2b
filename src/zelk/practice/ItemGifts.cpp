/*
 * Handles the items and requests that take something from a player and hand out something else in
 * return. Trials store an end time per membership, which the second tick clears once it has
 * passed. practiceUseGift tries member cards, then vouchers, then paid boxes, while the two gift
 * requests find their item and its table row through giftAt. The handlers check the request first,
 * then take payment or the item, and then give, so a refusal costs the player nothing.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Guild.h"
#include "practice/Payment.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/ItemUse.h"
#include "tables/Vip.h"

// Items whose use asks the player something: gifts to choose from, boxes that are paid for, vouchers, rename cards.
namespace zk {
namespace {

constexpr ItemId Gift = 0x20E08001, Box = 0x20E08002, Voucher = 0x20020001;
enum Error : int { NameTaken = 2, TooLittleGold = 3, NotUsable = 8 };
namespace Reason = PLAY_CHARGE_NOTIFY_REASON;

// Sets cfg in either case and returns the item just when a row exists for it, so a non-null result
// means that cfg may be read.
ItemRecord* giftAt(PracticePlayer& player, int pos, const GiftSelectConfig*& cfg) {
    ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
    cfg = item ? require<GiftSelectConfig>().find(item->itemId) : nullptr;
    return cfg ? item : nullptr;
}

// What members have can be tried for a day; the two memberships run out each for itself.
enum Grade : int { None = 0, Gold = 1, Super = 3 };
struct Trial {
    // Ends in clock seconds; zero means that no trial is running.
    std::int64_t until = 0, superUntil = 0;
    ZK_FIELDS(until, superUntil)
};
void showMembership(PracticePlayer& player) {
    const Trial& own = player.data<Trial>();
    // Super hides gold while both run, and gold shows again if it outlasts super.
    player.setProp(RoleProp::goldMember, own.superUntil ? Super : own.until ? Gold : None);
}
template <std::int64_t Trial::*Until> void tryMembership(PracticePlayer& player, int count) {
    constexpr std::int64_t Day = 86400;
    std::int64_t& until = player.data<Trial>().*Until;
    // Counts from the later of now and the current end, so time left is kept: with 5 hours to go,
    // two items give 53 hours from now.
    until = std::max(std::int64_t(the<Clock>().now()), until) + Day * count;
    showMembership(player);
}
const PracticeItem trials[] = {{0x20010003, tryMembership<&Trial::until>},
                               {0x20010004, tryMembership<&Trial::superUntil>}};

} // namespace

// An end that has passed must be set to zero, because showMembership tests for zero and does not
// look at the clock. Zeroing also keeps the next tick from showing the same change again.
ZK_ON_SECOND {
    Trial& own = player.data<Trial>();
    for (std::int64_t* until : {&own.until, &own.superUntil})
        if (*until && *until <= std::int64_t(the<Clock>().now())) *until = 0, showMembership(player);
}

ZK_NEW_ROLE {
    for (auto [itemId, count] :
         {std::pair(Gift, 1), {Box, 6}, {Voucher, 40}, {GameDef::NAME_CHANGE_ROLE, 1}, {ItemId(0x141053C0), 1}})
        player.addItem(itemId, count);
}

// Cards that make him a member at once; no use for who is more already.
static bool useCard(PracticePlayer& player, ItemRecord& item) {
    for (const auto& [number, card] : require<VipCardConfig>()) {
        // A card whose target level has no row is passed over like a card that does not match.
        const VipConfig* level = card.itemId == item.itemId ? require<VipConfig>().find(card.toVip) : nullptr;
        if (!level) continue;
        // True means that the item was dealt with, even by a refusal, so practiceUseGift goes no
        // further. The card is kept.
        if (player.prop(RoleProp::vipLevel) >= card.toVip) return player.error(NotUsable), true;
        player.changeItem(item, item.count - 1, Reason::useItem);
        player.setProp(RoleProp::vipExp, level->vipExp);
        player.setProp(RoleProp::vipLevel, card.toVip);
        return true;
    }
    return false;
}

// Returns false when the item is none of the kinds handled here. A refusal counts as handled and
// returns true. Cards are used up one at a time, whatever count says.
bool practiceUseGift(PracticePlayer& player, ItemRecord& item, int count) {
    if (useCard(player, item)) return true;
    if (item.itemId == Voucher) {
        player.changeItem(item, item.count - count, Reason::useItem);
        practiceCredit(player, count);
        return true;
    }
    const ItemUseConfig* use = require<ItemUseConfig>().find(item.itemId);
    const GiftListConfig* gift = use ? require<GiftListConfig>().find(use->effectId) : nullptr;
    if (!gift) return false;
    // Price and contents both scale with count: three boxes at 50 cost 150, and a part with count
    // 2 yields 6.
    if (!player.pay(use->price.currency, use->price.amount * count)) return player.error(TooLittleGold), true;
    player.changeItem(item, item.count - count, Reason::useItem);
    for (int key : gift->dropItemList)
        if (const GiftItemConfig* part = require<GiftItemConfig>().find(key))
            player.giveItem(part->itemId, int(part->count) * count, part->bind, Reason::openGift);
    return true;
}

ZK_ANSWER(CGOpenGiftSelectReq) {
    const GiftSelectConfig* cfg;
    ItemRecord* item = giftAt(player, request.pos, cfg);
    // Levels start at 1, so an item still at level 0 uses the first list.
    std::size_t level = item ? std::size_t(std::max(1, item->level)) : 0;
    // The item test must come first, since cfg is null without an item.
    if (!item || level > cfg->itemList.size() || int(request.chooseList.size()) != cfg->choose)
        return player.error(NotUsable);
    const std::vector<Reward>& list = cfg->itemList[level - 1];
    // Choices count from 1. They are checked in a pass of their own, so that a bad one is refused
    // before the gift is spent.
    for (int choice : request.chooseList)
        if (choice < 1 || choice > int(list.size())) return player.error(NotUsable);
    player.changeItem(*item, item->count - 1, Reason::useItem);
    for (int choice : request.chooseList) {
        const Reward& reward = list[std::size_t(choice) - 1];
        player.giveItem(reward.itemId, int(reward.count), reward.bind, Reason::openGift);
    }
    player.send(GCOpenGiftSelectRsp{});
}

ZK_ANSWER(CGUpgradeGiftSelectReq) {
    const GiftSelectConfig* cfg;
    ItemRecord* item = giftAt(player, request.pos, cfg);
    int level = item ? std::max(1, item->level) : 0;
    // upgradeCost[level - 1] is the price of leaving that level: going from 2 to 3 costs
    // upgradeCost[1].
    if (!item || level >= cfg->maxLevel || level > int(cfg->upgradeCost.size())) return player.error(NotUsable);
    if (!player.pay(RoleProp::gold, cfg->upgradeCost[std::size_t(level) - 1])) return player.error(TooLittleGold);
    int others = item->count - 1; // on the same pile
    item->level = level + 1;
    // The level belongs to the whole pile, so one item keeps the record and the rest are given
    // back separately. From a pile of 5, one is raised and 4 are returned.
    if (others) player.changeItem(*item, 1), player.giveItem(item->itemId, others, item->bind);
    player.send(GCUpgradeGiftSelectRsp{request.pos, item->level});
}

ZK_ANSWER(CGChangeNameReq) {
    // Guild names leave here, before the checks and the price that apply to a player's name.
    if (request.operate == RenameKind::Guild) return practiceRenameGuild(player, request.newName);
    constexpr int CardPrice = 200;
    if (request.newName.empty() || !Lexicon::isLegal(request.newName) || player.server.isNameTaken(request.newName))
        return player.error(NameTaken);
    // A rename card is used first; gold is charged just when none could be taken.
    if (!player.takeItem(GameDef::NAME_CHANGE_ROLE, 1, Reason::useItem) && !player.pay(RoleProp::gold, CardPrice))
        return player.error(TooLittleGold);
    player.role.roleName = request.newName;
    player.server.keep(player); // so that nobody else takes it
    player.send(GCPlayerDataUpdata{.baseAttrString = {{RoleProp::roleName, request.newName}}});
    practiceShowAnew(player);
    practiceTellFriends(player);
    player.send(GCChangeNameRsp{});
}

} // namespace zk
