/*
 * Moves items between the bag, the depot and the places where they are worn, and keeps the
 * attributes in step with what is worn. Each kind of bag maps a position, counted from 1, to a
 * record that repeats its bag and position; take and put keep the two in agreement. Wearing and
 * undressing first move the pieces, then answer the client, and then pass the gained and lost
 * attributes to practiceGainAttributes. That function also works out percentages and power from
 * the player's Shares. Things that find no place wait in owed until a tick can give them.
 */
#include "protocol/Bag.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Forge.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Growth.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Growth.h"
#include "tables/Item.h"
#include "tables/Role.h"

#include <algorithm>
#include <cmath>
#include <set>

// What a player does with his items: using, wearing, sorting, storing, selling.
namespace zk {
namespace {

namespace Reason = PLAY_CHARGE_NOTIFY_REASON;
constexpr int Bag = GameDef::BAGTYPE_BAG, Depot = GameDef::BAGTYPE_DEPOT;
constexpr ItemId CellKey = 0x20020062; // opens one
constexpr int LargestPile = 999, CellPrice = 20;
enum Error : int { TooLittleGold = 3, BagFull = 4, TooFew = 5, LevelTooLow = 6, NotUsable = 8, DepotFull = 10 };

// What comes of one piece.
struct Use {
    ItemId itemId;
    int exp = 0;       // in thousandths of what his level takes
    ItemId gives[4]{}; // one of them
    int runes = 0;
    ItemId key = 0; // that opens it
};
// A field left out is 0 and switches that effect off in the use answer.
constexpr Use Uses[] = {
    {.itemId = 0x20020003, .exp = 20},
    {.itemId = 0x20020011, .exp = 2},
    {.itemId = 0x20040001, .gives = {0x200C0102, 0x200C0202, 0x200C0302, 0x20030003}},
    {.itemId = 0x20040002, .gives = {0x20030002, 0x20050001, 0x20050004, 0x20820001}, .key = 0x20040003},
    {.itemId = 0x20040022, .runes = 2},
    {.itemId = 0x2004030D, .runes = 5},
};

// Every type but Bag is taken for the depot, so this must not be asked about worn pieces.
int cellsOf(const PracticePlayer& player, int bagType) {
    return int(player.prop(bagType == Bag ? RoleProp::cellNum : RoleProp::depotCellNum));
}

// 0 when every place is taken.
int freePlace(PracticePlayer& player, int bagType) {
    // Gives the lowest gap. Positions start at 1, which leaves 0 free to mean none.
    const auto& items = player.items[bagType];
    for (int pos = 1; pos <= cellsOf(player, bagType); ++pos)
        if (!items.contains(pos)) return pos;
    return 0;
}

// Something must lie there: with an empty place there is no node to take the record from. Callers
// check first.
ItemRecord take(PracticePlayer& player, int bagType, int pos) {
    return std::move(player.items[bagType].extract(pos).mapped());
}
// Replaces whatever lies at that position, so it must be free or its piece taken out before. The
// reference is to the record in the bag.
ItemRecord& put(PracticePlayer& player, int bagType, int pos, ItemRecord item) {
    item.bagType = bagType;
    item.pos = pos;
    return player.items[bagType][pos] = std::move(item);
}

// Equal things together on as few places as they need, the best first.
void sort(PracticePlayer& player, int bagType) {
    std::vector<ItemRecord> all;
    for (auto& [pos, item] : player.items[bagType]) {
        for (ItemRecord& pile : all) {
            // Piles join just when all of these agree, since a joined pile can keep only one
            // binding, one end time and one level. Equipment is never piled.
            if (ObjType::isEquip(item.itemId) || pile.itemId != item.itemId || pile.bind != item.bind ||
                pile.vanishTime != item.vanishTime || pile.level != item.level)
                continue;
            // Fills a pile up to 999 and carries the rest on: 500 pieces meeting a pile of 600
            // give 399 to it, and 101 are left to start another.
            int moved = std::min(item.count, LargestPile - pile.count);
            pile.count += moved;
            item.count -= moved;
        }
        if (item.count > 0) all.push_back(std::move(item));
    }
    std::ranges::stable_sort(all, [](const ItemRecord& a, const ItemRecord& b) {
        auto rank = [](const ItemRecord& item) {
            const ItemConfig* cfg = require<ItemConfig>().find(item.itemId);
            // false sorts before true, so equipment comes first; the minus puts higher quality
            // first, and then the id decides. The sort is stable, so equal ones stay in order.
            return std::tuple(!ObjType::isEquip(item.itemId), cfg ? -cfg->quality : 0, item.itemId);
        };
        return rank(a) < rank(b);
    });
    // The records have been moved out or used up by now. The old positions must go before the
    // piles are laid down from 1 on.
    player.items[bagType].clear();
    for (std::size_t i = 0; i < all.size(); ++i) put(player, bagType, int(i) + 1, std::move(all[i]));
    player.send(GCBagSortRsp{player.items[bagType]});
}

// What percentages add to his attributes goes with whatever has given them. They are worked out anew when he wears
// something else and when there are others: all else gives just what it tells.
struct Shares {
    struct Share {
        std::int64_t hundredths = 0, points = 0; // of a percent, and what they have been worth
        ZK_FIELDS(hundredths, points)
    };
    std::map<int, Share> all{}; // by attribute
    // Stays between 0 and 1: whole points are handed over and the fraction is kept for the next
    // change, so that small gains are not lost.
    double power = 0;           // that is less than a point
    ZK_FIELDS(all, power)
};
constexpr int Percentages = 1000; // keys above are those of the attributes themselves and this

void changeWorn(PracticePlayer& player, const ItemRecord& on, const ItemRecord& off) {
    std::vector<ItemAttr> attrs = practicePieceAttributes(on);
    // What the old piece gave is added with a minus, so both pieces count in one step and
    // percentages are worked out once, from the final values.
    for (const ItemAttr& lost : practicePieceAttributes(off)) attrs.push_back({.key = lost.key, .value = -lost.value});
    practiceCountShares(player, std::move(attrs));
}

// What a mount, a pet and the like wear.
void dressGrowth(PracticePlayer& player, int pos) {
    // The caller has made sure that an item lies there.
    const GrowthEquipConfig* cfg = require<GrowthEquipConfig>().find(player.itemAt(Bag, pos)->itemId);
    auto& systems = player.data<GCGrowthSystemRsp>().growthDataList;
    auto system = std::ranges::find(systems, cfg ? cfg->growthType : 0, &GrowthData::type);
    // Asks for the step that the level amounts to, not the level itself.
    if (system == systems.end() || growthStep(system->level) < cfg->limitLevel) return player.error(LevelTooLow);
    GCDressGrowthEquipRsp answer{.growthType = system->type, .bag = {.bagType = Bag, .pos = pos}};
    // Puts the new piece on and gets the old one back. If nothing was worn there the map makes an
    // empty record, which the count of 0 shows below.
    answer.equip = std::exchange(system->equipMap[cfg->dressPos], take(player, Bag, pos));
    // The old piece goes to the place that the new one has just left, so a full bag is no
    // obstacle.
    if (answer.equip.count) answer.bag = put(player, Bag, pos, answer.equip);
    // Until here equip held the old piece; the client and changeWorn need the new one.
    answer.equip = system->equipMap[cfg->dressPos];
    player.send(answer);
    changeWorn(player, answer.equip, answer.bag);
}

} // namespace

// The list lives inside the function so that it exists as soon as the first static
// PracticeItemKind adds itself, in whatever order source files are initialized.
static std::vector<std::pair<PracticeItemKind::Holds, PracticeItemKind::Use>>& kindUses() {
    static std::vector<std::pair<PracticeItemKind::Holds, PracticeItemKind::Use>> all;
    return all;
}
PracticeItemKind::PracticeItemKind(Holds holds, Use use) { kindUses().emplace_back(holds, use); }
// If several kinds hold an item, the one registered first is used.
PracticeItemKind::Use PracticeItemKind::of(ItemId itemId) {
    for (const auto& [holds, use] : kindUses())
        if (holds(itemId)) return use;
    return nullptr;
}

// Adds attributes, or takes them away when values or times are negative, and gives the power they
// are worth. Plain keys are summed; keys above 1000 change a percentage, and just the percentages
// named here are worked out again.
void practiceGainAttributes(PracticePlayer& player, const std::vector<ItemAttr>& attrs, int times) {
    auto& [shares, power] = player.data<Shares>();
    std::map<int, std::int64_t> gains;
    std::set<int> anew;
    for (const ItemAttr& attr : attrs) {
        if (attr.key <= Percentages) gains[attr.key] += attr.value * times;
        else shares[attr.key - Percentages].hundredths += attr.value * times, anew.insert(attr.key - Percentages);
    }
    for (int key : anew) {
        auto& [hundredths, points] = shares[key];
        // The points that the percentage gave before are taken out first, or it would feed on
        // itself. At 2000 with 500 hundredths, 5%, it gives 100. If 1000 more come, 2100 + 1000 -
        // 100 = 3000 gives 150, so the gain is 1000 + 50.
        double plain = double(player.prop(key) + gains[key] - points);
        std::int64_t now = std::llround(plain * double(std::max<std::int64_t>(0, hundredths)) / 10000);
        gains[key] += now - std::exchange(points, now);
    }
    for (auto [key, points] : gains) {
        const AttrWeightConfig* cfg = require<AttrWeightConfig>().find(key);
        // An attribute without a weight counts one for one.
        power += double(points) * (cfg ? cfg->weight : 1);
        if (points) player.addProp(key, points);
    }
    // Rounds down for losses too: a rest of 0.4 and a gain of 1.75 give 2 and keep 0.15, while
    // -0.5 takes 1 and keeps 0.5.
    double gained = std::floor(power);
    power -= gained;
    if (gained != 0) player.addProp(RoleProp::power, std::int64_t(gained));
    // Nobody is healthier than whole.
    for (auto [left, most] : {std::pair{RoleProp::hp, RoleProp::maxHp}, {RoleProp::mp, RoleProp::maxMp}}) {
        // The remainder makes a percentage of the maximum count as well as the maximum itself.
        // Without either in the list the present value is left alone.
        bool isTouched =
            std::ranges::any_of(attrs, [=](const ItemAttr& attr) { return attr.key % Percentages == most; });
        if (isTouched && player.prop(left) > player.prop(most)) player.setProp(left, player.prop(most));
    }
}

void practiceCountShares(PracticePlayer& player, std::vector<ItemAttr> attrs) {
    // Adds 0 to each percentage he has: the value stays, but its key is now in the list, which
    // makes practiceGainAttributes work it out again.
    for (const auto& [key, share] : player.data<Shares>().all) attrs.push_back({.key = key + Percentages});
    practiceGainAttributes(player, attrs);
}

// Passes on just the difference: from 50 to 80 of one attribute it gives 30. Keys that come out
// even are dropped, so an unchanged percentage is not worked out again.
void practiceChangeAttributes(PracticePlayer& player, const std::vector<ItemAttr>& before,
                              const std::vector<ItemAttr>& after) {
    std::map<int, std::int64_t> gains;
    for (const ItemAttr& attr : after) gains[attr.key] += attr.value;
    for (const ItemAttr& attr : before) gains[attr.key] -= attr.value;
    std::vector<ItemAttr> attrs;
    for (auto [key, gain] : gains)
        if (gain) attrs.push_back({.key = key, .value = gain});
    practiceGainAttributes(player, attrs);
}

// His bag holds all that the story gives him: a book that a task asks for must not wait outside.
ZK_BEGINNER {
    constexpr int Places = 120;
    player.setProp(RoleProp::cellNum, Places);
    player.addItem(0x20010001, 10);
}

ZK_NEW_ROLE {
    struct Start {
        ItemId itemId;
        int count;
    };
    constexpr Start Things[] = {
        {0x10115460, 1},   {0x10414320, 1},  {0x102131E0, 1},  {0x10815460, 1},  {0x10914320, 1},  {0x200C0103, 25},
        {0x200C0204, 12},  {0x200C0305, 3},  {0x20010001, 99}, {0x20010002, 48}, {0x20020003, 6},  {0x20020002, 2},
        {0x20030001, 320}, {0x20030002, 57}, {0x20020011, 3},  {0x2004030D, 1},  {0x20600001, 14}, {0x20700001, 1},
        {0x20040203, 4},   {0x20040002, 1},  {0x10116500, 1},  {0x10A14320, 1},  {0x10515460, 1},  {0x10D04010, 1},
        {0x10C04011, 1},   {0x200C0401, 40}, {0x200C0108, 1},  {0x20600002, 8},  {0x20040001, 7},  {0x20040003, 2},
        {0x20050001, 64},  {0x20050002, 35}, {0x20050003, 20}, {0x20050004, 20}, {0x20820001, 5},  {0x20820003, 2},
        {0x20700002, 1},   {0x20A00001, 1},  {0x20C00001, 1},  {0x20E0F001, 10}, {0x20090101, 1},  {0x20820002, 5},
        {0x30000001, 3},
    };
    for (const Start& thing : Things) player.addItem(thing.itemId, thing.count);
}

// Gives one owed thing a second, the oldest first. It is copied and taken off the list before it
// is given, because practiceGivePiece puts it back at the end if there is no place after all.
ZK_ON_SECOND {
    if (player.owed.empty() || !freePlace(player, Bag)) return;
    ItemRecord owed = player.owed.front();
    player.owed.erase(player.owed.begin());
    if (owed.extraAttrList.empty()) player.giveItem(owed.itemId, owed.count, owed.bind);
    else practiceGivePiece(player, owed.itemId, owed.bind, owed.extraAttrList, 0);
}

void practiceGivePiece(PracticePlayer& player, ItemId itemId, int bind, const std::vector<ItemAttr>& best, int reason) {
    ItemRecord* piece = player.addItem(itemId, 1, bind, reason);
    if (!piece) {
        // The extra attributes wait with the piece, and by them the tick knows that it must come
        // back through here.
        player.owed.push_back({.itemId = itemId, .count = 1, .bind = bind, .extraAttrList = best});
        return player.error(BagFull);
    }
    piece->extraAttrList = best;
    // The count stays 1; the call is there because the attributes were set after the piece had
    // been added.
    player.changeItem(*piece, 1, reason);
}

ZK_ANSWER(CGUseItemReq) {
    ItemRecord* item = player.itemAt(Bag, request.pos);
    if (!item || request.count < 1 || request.count > item->count) return;
    // Gifts are tried first, then the Uses table, and last the uses that have been registered for
    // an item or a kind.
    if (practiceUseGift(player, *item, request.count)) return;
    auto use = std::ranges::find(Uses, item->itemId, &Use::itemId);
    if (use == std::end(Uses)) {
        ItemId itemId = item->itemId;
        auto act = PracticeItem::of(itemId);
        auto kindAct = PracticeItemKind::of(itemId);
        if (!act && !kindAct) return player.error(NotUsable);
        // An item's own use takes the whole count and acts after it is spent. A kind's use acts
        // first and says how many it has used up, perhaps none.
        int used = act ? request.count : kindAct(player, itemId, request.count);
        // Looked up again, since the use may have changed the bag and the old pointer with it.
        item = player.itemAt(Bag, request.pos);
        if (used) player.changeItem(*item, item->count - used, Reason::useItem);
        if (act) act(player, used);
        return;
    }
    if (use->gives[0] && !freePlace(player, Bag)) return player.error(BagFull);
    // One key for each piece. The keys go first, so if they are too few the item is still whole.
    if (use->key && !player.takeItem(use->key, request.count, Reason::useItem)) return player.error(TooFew);
    player.changeItem(*item, item->count - request.count, Reason::useItem);
    // With 10000 for the level and exp 20, one piece gives 10000 * 20 / 1000 + 1 = 201 and three
    // give 603. The 1 keeps a piece from giving nothing where the division comes to 0.
    if (use->exp)
        practiceGainExp(player, (player.prop(RoleProp::expMax) * use->exp / 1000 + 1) * request.count, Reason::useItem);
    // Each piece draws for itself, with equal chances; equal results are gathered so that each
    // thing is given once with its count.
    std::map<ItemId, int> things;
    for (int i = 0; i < request.count && use->gives[0]; ++i)
        ++things[use->gives[randomInt(0, int(std::size(use->gives)) - 1)]];
    for (auto [thing, count] : things) player.giveItem(thing, count, 1, Reason::openGift);
    if (use->runes) practiceGainRunes(player, use->runes * request.count);
}

ZK_ANSWER(CGSplitItemReq) {
    ItemRecord* item = player.itemAt(Bag, request.pos);
    // The whole pile cannot be split off, as that would leave an empty one behind.
    if (!item || request.count < 1 || request.count >= item->count) return;
    int pos = freePlace(player, Bag);
    if (!pos) return player.error(BagFull);
    item->count -= request.count;
    // Puts a copy of the whole record in the free place, so binding, end time and the rest carry
    // over; the count and a serial of its own are set afterwards.
    ItemRecord& part = put(player, Bag, pos, *item);
    part.count = request.count;
    part.sId = player.server.newSerial();
    player.send(GCSplitItemRsp{*item, part});
}

ZK_ANSWER(CGBagSortReq) { sort(player, Bag); }
ZK_ANSWER(CGDepotSortReq) { sort(player, Depot); }

ZK_ANSWER(CGDestroyItemReq) {
    ItemRecord* item = player.itemAt(Bag, request.pos);
    if (item && request.count > 0)
        player.changeItem(*item, std::max(0, item->count - request.count), Reason::destroyItem);
}

ZK_ANSWER(CGDestroyVanishReq) {
    double now = the<Clock>().now();
    // Walks over a copy, because a count of 0 takes the record out of the bag. An end time of 0
    // means that the item does not vanish.
    for (const auto& [pos, item] : std::map(player.items[Bag]))
        if (item.vanishTime > 0 && double(item.vanishTime) <= now)
            player.changeItem(*player.itemAt(Bag, pos), 0, Reason::destroyItem);
}

ZK_ANSWER(CGMoveItemDepotReq) {
    int from = request.operate == DepotMove::Store ? Bag : Depot, to = from == Bag ? Depot : Bag;
    GCMoveItemDepotRsp moved;
    GCItemChangeNotify arrived;
    for (int pos : request.posList) {
        // Sought again for each item, since the one before has filled a place. When none is left
        // the loop stops, but what has been moved stays moved and is reported.
        int place = freePlace(player, to);
        if (!place) player.error(to == Bag ? BagFull : DepotFull);
        if (!place) break;
        // Passes over empty positions, and so also over one that the list names twice.
        if (!player.itemAt(from, pos)) continue;
        arrived.changeItemList.push_back(put(player, to, place, take(player, from, pos)));
        moved.posList.push_back(pos);
    }
    player.send(moved);
    player.send(arrived);
}

ZK_ANSWER(CGAddCellReq) {
    int key = request.operate == 2 ? RoleProp::depotCellNum : RoleProp::cellNum;
    int most = request.operate == 2 ? 1200 : 400;
    // With 390 of 400 cells he can add 10 at most.
    if (request.addCellNum < 1 || request.addCellNum > most - player.prop(key)) return;
    int keys = std::min(player.itemCount(CellKey), request.addCellNum);
    // Keys go first, then bound gold, then gold: 10 cells with 4 keys leave 6 * 20 = 120; 50 bound
    // gold leaves 70 to pay. Everything is checked before anything is taken.
    std::int64_t missing = request.addCellNum - keys, price = missing * CellPrice;
    std::int64_t bound = std::min(price, player.prop(RoleProp::bindGold));
    if (player.prop(RoleProp::gold) < price - bound) return player.error(TooLittleGold);
    if (keys) player.takeItem(CellKey, keys);
    player.pay(RoleProp::bindGold, bound);
    player.pay(RoleProp::gold, price - bound);
    player.addProp(key, request.addCellNum);
}

ZK_ANSWER(CGDressEquipReq) {
    const ItemRecord* item = player.itemAt(Bag, request.pos);
    // Growth equipment has its own rules and places, so it leaves here before the checks for the
    // player's own pieces.
    if (item && ObjType::isGrowthEquip(item->itemId)) return dressGrowth(player, request.pos);
    if (!item || !ObjType::isEquip(item->itemId)) return;
    const ItemConfig* cfg = require<ItemConfig>().find(item->itemId);
    if (cfg && cfg->minLevel > player.role.level) return player.error(LevelTooLow);
    constexpr int Anybody = 9;
    int career = ObjType::careerOf(item->itemId);
    // Career 0 and 9 fit everybody. The fly step is asked for just where the piece has no minimum
    // level.
    if ((career && career != Anybody && career != player.role.career) ||
        (cfg && (cfg->transLevel > player.prop(RoleProp::transLevel) ||
                 (!cfg->minLevel && cfg->flyupLevel > player.prop(RoleProp::flyStep)))))
        return player.error(NotUsable);
    int worn = ObjType::isFlyEquip(item->itemId) ? GameDef::BAGTYPE_Fly_EQUIP : GameDef::BAGTYPE_EQUIP;
    int slot = ObjType::slotOf(item->itemId);
    // From here on item points to a record that has been moved away, which is why the slot and
    // kind were read before.
    ItemRecord piece = take(player, Bag, request.pos);
    GCDressEquipRsp answer{.equip = {}, .bag = {.bagType = Bag, .pos = request.pos}};
    // The worn piece takes the place just left, so no free one is needed. If none was worn, the
    // answer shows that place as empty.
    if (player.itemAt(worn, slot)) answer.bag = put(player, Bag, request.pos, take(player, worn, slot));
    answer.equip = put(player, worn, slot, std::move(piece));
    player.send(answer);
    // Comes after the exchange, so that suits are counted from what he wears now.
    practiceCountSuits(player);
    changeWorn(player, answer.equip, answer.bag);
}

void practiceWearBest(PracticePlayer& player) {
    // An empty place counts as 0, so any piece with some power is better than none.
    auto powerOf = [](const ItemRecord* piece) { return piece ? practicePower(practicePieceAttributes(*piece)) : 0; };
    auto wornInPlaceOf = [&player](ItemId item) -> const ItemRecord* {
        const GrowthEquipConfig* cfg = require<GrowthEquipConfig>().find(item);
        if (!cfg)
            return player.itemAt(ObjType::isFlyEquip(item) ? GameDef::BAGTYPE_Fly_EQUIP : GameDef::BAGTYPE_EQUIP,
                                 ObjType::slotOf(item));
        for (const GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList)
            if (auto worn = system.equipMap.find(cfg->dressPos);
                system.type == cfg->growthType && worn != system.equipMap.end())
                return &worn->second;
        return nullptr;
    };
    // Goes over a copy, since dressing changes the bag; each swap touches its own position alone,
    // so the others still match. The worn piece is looked up each time: with 150 worn and 100, 300
    // and 200 in the bag, just the 300 is put on. The answer may still refuse a piece.
    for (const auto& [pos, item] : std::map(player.items[Bag]))
        if ((ObjType::isEquip(item.itemId) || ObjType::isGrowthEquip(item.itemId)) &&
            powerOf(&item) > powerOf(wornInPlaceOf(item.itemId)))
            answerCGDressEquipReq(player, {pos});
}

ZK_ANSWER(CGUndressEquipReq) {
    // Pieces in the bag or the depot are not worn; undressing them would take away attributes that
    // they never gave.
    if (request.bagType == Bag || request.bagType == Depot || !player.itemAt(request.bagType, request.pos)) return;
    int pos = freePlace(player, Bag);
    if (!pos) return player.error(BagFull);
    const ItemRecord& piece = put(player, Bag, pos, take(player, request.bagType, request.pos));
    player.send(GCUndressEquipRsp{request.pos, piece});
    practiceCountSuits(player);
    // Nothing is put on, so the empty first piece leaves just the loss.
    changeWorn(player, {}, piece);
}

} // namespace zk
