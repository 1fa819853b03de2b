/*
 * Turns items from the bag into others in two ways. A formula is carried out as often as the
 * request, the tael and the materials all allow, and that one number decides what is paid, used up
 * and given. Equipment is a matter of luck: the chosen pieces and the further items are checked
 * first, then taken, and only then does a random number decide whether there is a new piece.
 */
#include "tables/Compound.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Forge.h"
#include "practice/World.h"
#include "protocol/Forge.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// Making items out of others, as often as the player can pay for it, and equipment out of equipment.
namespace zk {
namespace {

constexpr int Bag = GameDef::BAGTYPE_BAG;

// Free here means that bind is set; without onlyFree, bound and unbound items count alike.
int held(PracticePlayer& player, ItemId itemId, bool onlyFree) {
    int count = 0;
    for (const auto& [pos, item] : player.items[Bag])
        if (item.itemId == itemId && (item.bind || !onlyFree)) count += item.count;
    return count;
}

// Free ones first.
void use(PracticePlayer& player, ItemId itemId, int count) {
    // bind 1 is used up before bind 0: of 3 bound and 4 unbound items, a need of 5 takes the 3 and
    // then 2. The loop goes through a copy, as the bag is changed on the way.
    for (int bind : {1, 0})
        for (const auto& [pos, item] : std::map(player.items[Bag])) {
            if (item.itemId != itemId || item.bind != bind || count <= 0) continue;
            int taken = std::min(count, item.count);
            player.changeItem(*player.itemAt(Bag, pos), item.count - taken);
            count -= taken;
        }
}

} // namespace

ZK_ANSWER(CGCompoundItemAllReq) {
    const FormulaConfig* formula = require<FormulaConfig>().find(request.formulaId);
    if (!formula) return player.send(GCCompoundItemAllRsp{});
    int made = std::clamp(request.count, 0, 999);
    // A formula without a price in tael has to skip this, or it would divide by 0.
    if (formula->costTael > 0)
        made = int(std::min(std::int64_t(made), player.prop(RoleProp::tael) / formula->costTael));
    for (const ItemCount& cost : formula->costItem)
        made = std::min(made, held(player, cost.itemId, false) / int(cost.count));
    // Counts the sets that bound items can fill alone. At 3 items a set, 4 bound and 5 unbound
    // ones make 3 sets, of which 1 result is bound and 2 are not.
    int free = made; // what bound ones go into is bound
    for (const ItemCount& cost : formula->costItem)
        free = std::min(free, held(player, cost.itemId, true) / int(cost.count));
    player.pay(RoleProp::tael, formula->costTael * made);
    for (const ItemCount& cost : formula->costItem) use(player, cost.itemId, int(cost.count) * made);
    for (auto [count, bind] : {std::pair(free, 1), {made - free, 0}})
        player.giveItem(formula->result.itemId, int(formula->result.count) * count, bind);
    player.send(GCCompoundItemAllRsp{made});
}

// ---- equipment

namespace {

constexpr std::size_t FewestPieces = 3;
enum Error : int { TooFew = 5, NotUsable = 8 };

void givePiece(PracticePlayer& player, ItemId piece, int stars, int bind = 1) {
    ItemRecord* made = player.addItem(piece, 1, bind);
    if (!made) return;
    made->extraAttrList = practiceBestAttributes(piece, stars);
    player.changeItem(*made, 1);
}

} // namespace

// Some pieces to make others of.
ZK_NEW_ROLE {
    for (int i = 0; i < 6; ++i) givePiece(player, ObjType::equip(GameDef::WEAPON, player.role.career, 5, 70), 1);
    for (int i = 0; i < 3; ++i) givePiece(player, ObjType::equip(GameDef::RING, player.role.career, 5, 80), 1);
}

// What goes into it is gone, also when it fails.
ZK_ANSWER(CGEquipCoumpReq) {
    const EquipCompoundConfig* recipe = require<EquipCompoundConfig>().find(request.index);
    // In a set, a place that was sent twice counts as one piece.
    std::set<int> places(request.sourceEquipPos.begin(), request.sourceEquipPos.end());
    auto isMeant = [&](int pos) {
        const ItemRecord* piece = player.itemAt(Bag, pos);
        return piece && piece->itemId == recipe->sourceEquip.itemId &&
               practiceStars(*piece) == recipe->sourceEquip.star;
    };
    auto isHeld = [&](const ItemCount& cost) { return player.itemCount(cost.itemId) >= cost.count; };
    // recipe is tested first because isMeant reads it. The length of succRate is also the largest
    // number of pieces, which keeps the index used below within it.
    if (!recipe || places.size() < FewestPieces || places.size() > recipe->succRate.size() ||
        !std::ranges::all_of(places, isMeant))
        return player.error(NotUsable);
    if (!std::ranges::all_of(recipe->costItems, isHeld)) return player.error(TooFew);
    int bind = 1;
    for (int pos : places) {
        // bind has to be read before the piece is taken. A single unbound piece makes the result
        // unbound.
        bind = std::min(bind, player.itemAt(Bag, pos)->bind);
        player.changeItem(*player.itemAt(Bag, pos), 0);
    }
    for (const ItemCount& cost : recipe->costItems) player.takeItem(cost.itemId, int(cost.count));
    // 4 pieces use succRate[3]. A rate of 30 succeeds on 1 to 30, 0 never does and 100 always
    // does.
    bool isMade = randomInt(1, 100) <= recipe->succRate[places.size() - 1];
    if (isMade) givePiece(player, recipe->targetEquip.itemId, recipe->targetEquip.star, bind);
    player.send(GCEquipCoumpRsp{isMade});
}

} // namespace zk
