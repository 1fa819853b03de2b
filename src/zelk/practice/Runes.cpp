/*
 * Keeps a player's runes, in the bag and in the worn set, inside the very message that is sent to
 * him when he enters, so what is stored and what he sees are the same data. Handlers look a rune
 * up by its position, check and take the price, change the lists and then send a short answer
 * about the change. Whatever alters the worn set goes through changeSet, which compares the
 * attributes before and after. New runes come from boxes, from exchange, or from other parts of
 * the game through the two public functions.
 */
#include "tables/Runes.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Rubbles.h"
#include "tables/Equip.h"

#include <algorithm>
#include <iterator>

// The player's runes: worn in sets, raised with essence, taken apart for it, and won out of boxes.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, BagFull = 4, TooLittleMaterial = 5, NotUsable = 8, OneOfAType = 124101 };
constexpr ItemId Fire = 0x20500101, Water = 0x20500202, Earth = 0x20500303, Wind = 0x20500404, Sand = 0x20500B17,
                 Marrow = 0x20500C17, Box = 0x20040022;
// Boxes is the number of the last box as well as how many there are; its openings are the ones
// counted for a red rune.
constexpr int OwnSet = 1001, Boxes = 5, Red = 7, BagMax = 300, EssenceInAPack = 20000;

struct RuneBoxes {
    int open = 1; // the one whose turn it is
    // Openings of the last box so far. It is not set back after a red rune: the remainder by
    // redEvery decides.
    int fifth = 0;
    ZK_FIELDS(open, fifth)
};

using Runes = std::vector<ItemRecord>;
Runes& bagOf(PracticePlayer& player) { return player.data<GCRubbleDataRsp>().rubbleList; }
// Handlers compare the id with OwnSet before they come here, because looking up an unknown id
// would add an empty set to the player's data.
Runes& setOf(PracticePlayer& player, int id) { return player.data<GCRubbleDataRsp>().awakeMap[id]; }
// The pointer leads into the vector, so it must not be used after a rune has been added or erased.
ItemRecord* at(Runes& runes, int pos) {
    auto found = std::ranges::find(runes, pos, &ItemRecord::pos);
    return found == runes.end() ? nullptr : &*found;
}
// The lowest free position, counted from 1, so gaps are filled first: with 1, 2 and 4 taken it
// gives 3.
int freePlace(Runes& bag) {
    int pos = 1;
    while (at(bag, pos)) ++pos;
    return pos;
}

// Each rune is put into the bag before the next place is sought, otherwise two would get the same
// position. BagMax is not looked at here; the box and exchange handlers do that before they take
// payment.
Runes add(PracticePlayer& player, const std::vector<ItemId>& items) {
    Runes &bag = bagOf(player), added;
    for (ItemId item : items) {
        ItemRecord rune{
            .itemId = item, .sId = player.server.newSerial(), .pos = freePlace(bag), .count = 1, .level = 1};
        bag.push_back(rune);
        added.push_back(rune);
    }
    return added;
}
void gain(PracticePlayer& player, const std::vector<ItemId>& items) {
    player.send(GCRubbleObtainNotify{add(player, items)});
}

// What lies at the end of the way takes the place of what goes there.
void swap(Runes& from, int pos, Runes& to, int place) {
    ItemRecord *moved = at(from, pos), *back = at(to, place);
    // Copies, because erasing and adding below make both pointers invalid. A record without an
    // itemId stands for an empty place and is not put back. Moving bag position 4 to place 1,
    // where a rune is worn, leaves the worn one at bag position 4.
    ItemRecord one = moved ? *moved : ItemRecord{}, other = back ? *back : ItemRecord{};
    std::erase_if(from, [pos](const ItemRecord& rune) { return rune.pos == pos; });
    std::erase_if(to, [place](const ItemRecord& rune) { return rune.pos == place; });
    one.pos = place, other.pos = pos;
    if (one.itemId) to.push_back(one);
    if (other.itemId) from.push_back(other);
}

// The price of reaching this level from the one below, by the quality of the rune. An unknown
// rune, level or quality gives 0.
std::int64_t essenceFor(const ItemRecord& rune, int level) {
    const RuneConfig* cfg = require<RuneConfig>().find(rune.itemId);
    const auto& cost = rowOrNone<RuneUpgradeConfig>(level).essence;
    auto found = cfg ? cost.find(cfg->quality) : cost.end();
    return found == cost.end() ? 0 : found->second;
}

std::map<int, int> statesOf(const RuneBoxes& boxes) { return {{boxes.open, 1}}; }

// Runes of a set give their attributes while they lie in it.
template <class Change> void changeSet(PracticePlayer& player, int id, Change change) {
    auto worth = [&] {
        std::vector<ItemAttr> all;
        for (const ItemRecord& rune : setOf(player, id)) {
            const RuneConfig* cfg = require<RuneConfig>().find(rune.itemId);
            // Level 1 is the first row of attr, and a level without a row adds nothing.
            if (!cfg || rune.level < 1 || rune.level > int(cfg->attr.size())) continue;
            const std::vector<ItemAttr>& attrs = cfg->attr[std::size_t(rune.level) - 1];
            all.insert(all.end(), attrs.begin(), attrs.end());
        }
        return all;
    };
    // The change must happen between the two counts. A set altered outside of this call would
    // leave the player with attributes of runes he no longer wears.
    auto before = worth();
    change();
    practiceChangeAttributes(player, before, worth());
}

// What may lie in a box, of runes that his tower has unlocked: lesser ones where it has unlocked none of the box's own.
// A red one comes for certain, unlocked or not.
std::vector<ItemId> inside(PracticePlayer& player, const RuneBoxConfig& box, bool isRed) {
    std::vector<ItemId> runes;
    // Each round looks one quality lower and the search ends with the first that finds something:
    // for a box of quality 4, first 4, then 3. The result can still be empty, which the caller has
    // to expect.
    for (int lesser = 0; runes.empty() && lesser < Red; ++lesser)
        for (const auto& [key, rune] : require<RuneConfig>())
            if (isRed ? rune.quality == Red
                      : rune.floor <= practiceRuneFloor(player) &&
                            std::ranges::count(box.qualities, rune.quality + lesser) > 0)
                runes.push_back(ItemId(key.number));
    return runes;
}

// Widened before multiplying, so that a large count does not overflow an int; 3 packs give 60000.
const PracticeItem essencePack(0x2004030C, [](PracticePlayer& player, int count) {
    player.addProp(RoleProp::rubbleEssence, std::int64_t(EssenceInAPack) * count);
});

} // namespace

// The kinds take turns, beginning by the size of the bag: with 6 runes in it the first is (6 + 0 +
// 1) % 3 = 1, Water, then Earth, then Fire. The bag grows only after the loop, so its size stays
// fixed meanwhile.
void practiceGainRunes(PracticePlayer& player, int count) {
    constexpr ItemId Kinds[] = {Fire, Water, Earth};
    std::vector<ItemId> items;
    for (int i = 0; i < count; ++i)
        items.push_back(Kinds[(bagOf(player).size() + std::size_t(i) + 1) % std::size(Kinds)]);
    gain(player, items);
}

void practiceGainRune(PracticePlayer& player, ItemId rune, int count) {
    // A negative count would become a huge size without the clamp.
    add(player, std::vector<ItemId>(std::size_t(std::clamp(count, 0, BagMax)), rune));
    player.send(player.data<GCRubbleDataRsp>()); // no news: he sees it where he has won it
}

ZK_NEW_ROLE {
    player.data<GCRubbleDataRsp>() = {{{.itemId = Water, .sId = 2, .pos = 1, .count = 1, .level = 1},
                                       {.itemId = Earth, .sId = 3, .pos = 2, .count = 1, .level = 2},
                                       {.itemId = Wind, .sId = 4, .pos = 3, .count = 1, .level = 1},
                                       {.itemId = Earth, .sId = 5, .pos = 4, .count = 1, .level = 1},
                                       {.itemId = Sand, .sId = 6, .pos = 5, .count = 1, .level = 1},
                                       {.itemId = Marrow, .sId = 7, .pos = 6, .count = 1, .level = 1}},
                                      {{OwnSet, {{.itemId = Fire, .sId = 1, .pos = 1, .count = 1, .level = 2}}}}};
    player.addProp(RoleProp::rubbleEssence, 500);
    player.addProp(RoleProp::rubbleFragment, 60);
    player.addItem(Box, 5);
}
ZK_ON_ENTER { player.send(player.data<GCRubbleDataRsp>()); }

ZK_ANSWER(CGWearRubbleReq) {
    if (request.awakeId != OwnSet) return player.error(NotUsable);
    const ItemRecord* rune = at(bagOf(player), request.srcPos);
    const RuneConfig* cfg = rune ? require<RuneConfig>().find(rune->itemId) : nullptr;
    Runes& set = setOf(player, request.awakeId);
    // The rune at the target place is left out, since it comes off: a rune may replace one of its
    // own type.
    bool isDouble = std::ranges::any_of(set, [&](const ItemRecord& worn) {
        const RuneConfig* other = require<RuneConfig>().find(worn.itemId);
        return worn.pos != request.dstPos && cfg && other && other->stoneType == cfg->stoneType;
    });
    bool isOpen =
        request.dstPos >= 1 && request.dstPos <= requireRecord<RuneSetConfig>().slotsAt(practiceRuneFloor(player));
    // An empty source position has no cfg and ends here too, as do runes without attributes.
    if (!cfg || cfg->attr.empty() || !isOpen) return player.error(NotUsable);
    if (isDouble) return player.error(OneOfAType);
    changeSet(player, request.awakeId, [&] { swap(bagOf(player), request.srcPos, set, request.dstPos); });
    player.send(GCWearRubbleRsp{request.awakeId, request.srcPos, request.dstPos});
}

ZK_ANSWER(CGUnloadRubbleReq) {
    if (request.awakeId != OwnSet) return player.error(NotUsable);
    Runes& set = setOf(player, request.awakeId);
    if (!at(set, request.dstPos)) return;
    // The place is free, so the swap brings nothing back into the set.
    int pos = freePlace(bagOf(player));
    changeSet(player, request.awakeId, [&] { swap(set, request.dstPos, bagOf(player), pos); });
    player.send(GCUnloadRubbleRsp{request.awakeId, pos, request.dstPos});
}

ZK_ANSWER(CGUpgradeRubbleReq) {
    if (request.awakeId != OwnSet) return player.error(NotUsable);
    ItemRecord* rune = at(setOf(player, request.awakeId), request.dstPos);
    const RuneConfig* cfg = rune ? require<RuneConfig>().find(rune->itemId) : nullptr;
    // A cfg is found only for an existing rune, so rune may be used from here on.
    if (!cfg || rune->level >= cfg->maxLevel) return player.error(NotUsable);
    if (!player.pay(RoleProp::rubbleEssence, essenceFor(*rune, rune->level + 1)))
        return player.error(TooLittleMaterial);
    changeSet(player, request.awakeId, [&] { ++rune->level; });
    player.send(GCUpgradeRubbleRsp{request.awakeId, request.dstPos, rune->level});
}

ZK_ANSWER(CGRubbleResolveReq) {
    GCRubbleLoseNotify lost;
    std::int64_t essence = 0;
    for (int pos : request.posList) {
        // A position named twice counts once: its rune is gone by the second time, and the lookup
        // finds nothing.
        const ItemRecord* rune = at(bagOf(player), pos);
        const RuneConfig* cfg = rune ? require<RuneConfig>().find(rune->itemId) : nullptr;
        if (!cfg) continue;
        const auto& base = requireRecord<RuneSetConfig>().getEssence;
        if (auto start = base.find(cfg->quality); start != base.end()) essence += start->second;
        // Upgrading to level n cost the row of n, so all essence put in comes back, with the row
        // of level 1 and the base amount on top.
        for (int level = 1; level <= rune->level; ++level) essence += essenceFor(*rune, level);
        // Erased last, as rune points into the bag.
        std::erase_if(bagOf(player), [pos](const ItemRecord& one) { return one.pos == pos; });
        lost.posList.push_back(pos);
    }
    if (lost.posList.empty()) return player.error(NotUsable);
    if (essence) player.addProp(RoleProp::rubbleEssence, essence);
    player.send(lost);
}

ZK_ANSWER(CGExchangeRubbleReq) {
    const RuneExchangeConfig* offer = require<RuneExchangeConfig>().find(request.itemId);
    const RuneConfig* rune = require<RuneConfig>().find(request.itemId);
    if (!offer || !rune || rune->floor > practiceRuneFloor(player)) return player.error(NotUsable);
    if (bagOf(player).size() >= BagMax) return player.error(BagFull);
    if (!player.pay(RoleProp::rubbleFragment, offer->costCount)) return player.error(TooLittleMaterial);
    gain(player, {request.itemId});
}

ZK_ANSWER(CGRubbleBoxDataReq) {
    const RuneBoxes& boxes = player.data<RuneBoxes>();
    player.send(GCRubbleBoxDataRsp{1, statesOf(boxes), boxes.fifth});
}

ZK_ANSWER(CGOpenRubbleBoxReq) {
    RuneBoxes& boxes = player.data<RuneBoxes>();
    const RuneBoxConfig* box = require<RuneBoxConfig>().find(request.boxId);
    bool isDirect = request.openType == RubbleBoxOpen::Direct;
    // A direct opening needs a gold price but no turn; otherwise it must be the box whose turn it
    // is.
    if (!box || (isDirect ? box->costMoneyExtra <= 0 : boxes.open != request.boxId)) return player.error(NotUsable);
    if (bagOf(player).size() >= BagMax) return player.error(BagFull);
    if (isDirect) {
        if (!player.pay(RoleProp::gold, box->costMoneyExtra)) return player.error(TooLittleGold);
    } else if (!box->costItem.count || !player.takeItem(box->costItem.itemId, int(box->costItem.count))) {
        if (!player.pay(RoleProp::tael, box->costMoney)) return player.error(TooLittleMaterial);
    }
    // Counted before the test below: with redEvery 10, the tenth opening is the red one. A
    // redEvery of 0 means never and must not reach the division.
    if (request.boxId == Boxes) ++boxes.fifth;
    bool isRed = box->redEvery && boxes.fifth % box->redEvery == 0;
    std::vector<ItemId> runes = inside(player, *box, isRed);
    if (!runes.empty()) gain(player, {runes[std::size_t(randomInt(0, int(runes.size()) - 1))]});
    // The number of the box is also the number of fragments, so box 3 gives 3.
    player.addProp(RoleProp::rubbleFragment, request.boxId);
    bool isNext = request.boxId < Boxes && randomInt(1, 100) <= box->nextChance;
    // Luck moves the turn on to the box after this one. Without it a direct opening leaves the
    // turn alone, and an ordinary one sends it back to box 1.
    boxes.open = isNext ? request.boxId + 1 : isDirect ? boxes.open : 1;
    player.send(GCOpenRubbleBoxRsp{request.boxId, statesOf(boxes), boxes.fifth});
}

// He wears as many as he can, and has put his essence into them.
ZK_HAS_PLAYED {
    int slots = requireRecord<RuneSetConfig>().slotsAt(practiceRuneFloor(player));
    for (int slot = 1; slot <= slots; ++slot)
        for (int pos = 1; pos <= BagMax && !at(setOf(player, OwnSet), slot); ++pos)
            if (at(bagOf(player), pos)) answerCGWearRubbleReq(player, {OwnSet, pos, slot});
    constexpr int Tries = 20;
    for (int i = 0; i < Tries * slots; ++i) answerCGUpgradeRubbleReq(player, {OwnSet, i % slots + 1});
}

} // namespace zk
