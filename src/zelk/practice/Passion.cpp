/*
 * Trades one of each word in the DabaoConfig list for a drawn prize, and lets a player ask the
 * whole server for a word he lacks. Asking only parks the word in the player's Wish; the handler
 * that runs each second counts it down and hands the item over. Words also come from the victory
 * hook and from a new role's first stock, so the whole exchange rests on that one list.
 */
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Draw.h"
#include "practice/World.h"
#include "protocol/AllGrowth.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "tables/Growing.h"
#include "tables/Item.h"

#include <algorithm>

// The scratch card of the passion treasure, and its words.
namespace zk {
namespace {

constexpr int Reason = 93, TooLittle = 3;

struct Wish {
    ItemId word = 0;
    int in = 0; // seconds until somebody gives it
};

const DabaoConfig& game() { return requireRecord<DabaoConfig>(); }

std::string nameOf(ItemId word) {
    const ItemConfig* cfg = require<ItemConfig>().find(word);
    return cfg ? cfg->name : "";
}

} // namespace

ZK_ANSWER(CGDabaoReq) {
    int level = player.role.level + 10000 * int(player.prop(RoleProp::transLevel));
    bool isCard = std::ranges::all_of(game().words, [&](ItemId word) { return player.itemCount(word) > 0; });
    // Everything is checked before anything is taken, so a refused request costs no words.
    if (level < game().level || !isCard || game().prize.empty()) return player.error(TooLittle);
    for (ItemId word : game().words) player.takeItem(word, 1, Reason);
    const Reward& won = game().prize[practiceDraw(game().prize)].item;
    practiceGive(player, {won}, Reason);
    player.send(GCDabaoRsp{{{.itemId = won.itemId, .count = int(won.count), .bind = won.bind}}});
}

ZK_ANSWER(CGAskDabaoItemReq) {
    if (std::ranges::find(game().words, request.itemId) == game().words.end()) return;
    practiceTellAll(player.server, GCChatWordNotify{ENUM::CHAT_CHANNEL::WORLD,
                                                    practiceInfo(player),
                                                    {},
                                                    "哪位道友能送我一个" + nameOf(request.itemId) + "？"});
    // A new wish replaces one that still waits, so a player has one at most. Counting 4 down gives
    // 3, 2, 1, 0, and the word comes on the fourth tick.
    player.data<Wish>() = {request.itemId, 4};
}

ZK_ON_SECOND {
    Wish& wish = player.data<Wish>();
    if (!wish.word || --wish.in > 0) return;
    ItemId word = std::exchange(wish.word, 0);
    player.giveItem(word, 1, 0, Reason);
    player.send(GCChatWordNotify{
        ENUM::CHAT_CHANNEL::WORLD, practiceOthers()[0], {}, "送你一个" + nameOf(word) + "，祝你好运！"});
    player.send(GCGiveDabaoItemRsp{});
}

static const PracticeVictory words([](PracticePlayer& player) {
    constexpr int FromLevel = 35; // when the card opens
    const auto& all = game().words;
    // The index runs from 0 to size - 1, which is why an empty list has to be ruled out first.
    if (player.role.level >= FromLevel && !all.empty() && randomInt(1, 2) == 1)
        practiceGive(player, {{all[std::size_t(randomInt(0, int(all.size()) - 1))], 1, 0}}, Reason);
});

// One word is missing for the second card.
ZK_NEW_ROLE {
    for (ItemId word : game().words) player.addItem(word, word == game().words.back() ? 1 : 2);
}

} // namespace zk
