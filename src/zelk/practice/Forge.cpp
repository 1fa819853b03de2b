/*
 * Answers the requests that strengthen equipment slots, set and remove gems, forge suits and
 * advance worn pieces. Strengthening, gems and suits belong to the slot, in eqstre, and so outlast
 * a change of the piece, while stars lie in the piece itself. Attributes reach the player in two
 * ways: those of a piece or a strengthened level are given at once by the request, but all that
 * depends on several things together is counted anew by practiceCountSuits and compared with the
 * last count. It has to follow every change to slots or worn pieces, and also runs on entering and
 * once a second.
 */
#include "protocol/Forge.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/Forge.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Equip.h"
#include "tables/Forge.h"
#include "tables/Item.h"
#include "tables/Role.h"

#include <algorithm>
#include <utility>

// What is made of a player's equipment.
namespace zk {
namespace {

constexpr int Worn = GameDef::BAGTYPE_EQUIP, Bag = GameDef::BAGTYPE_BAG;
enum Error : int { BagFull = 4, NotUsable = 8, TooLittleTael = 129001 };
constexpr int CritEvery = 4; // blows
// Quality bounds the strengthening of a slot: with a piece of quality 3 it can reach 60.
constexpr int LevelsForQuality = 20;

template <class Row, class Key> const Row* row(Key key) { return require<Row>().find(key); }
// Tables count piece levels in tens: level 35 is step 3.
int stepOf(ItemId piece) { return ObjType::levelOf(piece) / 10; }
// A hole asks either for a VIP level or for a step of the piece, never both. A limit of 5 of the
// second kind opens from piece level 50.
bool isOpen(const PracticePlayer& player, const ItemRecord& worn, const GemHoleConfig::Condition& hole) {
    return (hole.kind == GemHoleConfig::Vip ? player.prop(RoleProp::vipLevel) : stepOf(worn.itemId)) >= hole.limit;
}

// The slots tell only which gems are set, not which of them are bound.
struct BoundGems {
    // Slot and hole in one number, as holeOf makes it: hole 2 of slot 9 is 902. They stay distinct
    // as long as holes are numbered below 100.
    std::vector<int> holes{};
    ZK_FIELDS(holes)
};
int holeOf(int slot, int pos) { return slot * 100 + pos; }

// The piece gets as many of its best attributes as its quality is above 3, so quality 5 gets two
// and quality 3 or less none. The player's own attributes are not touched here.
void wear(PracticePlayer& player, int slot, ItemId piece) {
    player.items[Worn][slot] = {.itemId = piece,
                                .sId = player.server.newSerial(),
                                .bagType = Worn,
                                .pos = slot,
                                .count = 1,
                                .extraAttrList = practiceBestAttributes(piece, ObjType::qualityOf(piece) - 3)};
}

// What the levels, the stars and the gems of all that he wears have reached together.
void addTotals(PracticePlayer& player, std::vector<ItemAttr>& attrs) {
    enum Kind : int { Levels = 1, Stars, Gems };
    std::map<int, int> sums;
    for (const auto& [slot, worn] : player.items[Worn]) {
        // Slots after this one don't count for the totals.
        if (slot > GameDef::TREASURE) continue;
        const EqstreData& forged = player.eqstre[slot];
        sums[Levels] += forged.intensifyLevel;
        sums[Stars] += practiceStars(worn);
        // The lowest byte of a gem's number is its level: 0x200C0103 adds 3. Here it counts
        // whether its hole is open or not.
        for (auto [hole, gem] : forged.gemMap) sums[Gems] += int(gem & 0xFF);
    }
    // Tiers of a kind don't add up: a later one that is reached takes the place of the one before,
    // so the table has to run upwards.
    std::map<int, const EquipTotalConfig*> reached; // of each kind the last one
    for (const auto& [key, tier] : require<EquipTotalConfig>())
        if (tier.total <= sums[tier.kind]) reached[tier.kind] = &tier;
    for (auto [kind, tier] : reached) attrs.insert(attrs.end(), tier->prop.begin(), tier->prop.end());
}

// Once every slot of a group is forged, its suit works, as far as the lowest of the pieces lets it.
void addSuits(PracticePlayer& player, std::vector<ItemAttr>& attrs) {
    struct Suit {
        // Both start at the top and are only lowered by the slots of the group.
        int type = 2, step = 100;
    };
    std::map<int, Suit> suits; // by group
    for (const auto& [slot, cfg] : require<SuitSlotConfig>()) {
        const ItemRecord* worn = player.itemAt(Worn, int(slot.number));
        Suit& suit = suits[cfg.group];
        // One slot that isn't forged brings the whole group to 0, and then the loop below gives
        // nothing.
        suit.type = std::min(suit.type, player.eqstre[int(slot.number)].suitType);
        // An empty slot counts as step 0. Slots with types 2, 1, 2 and pieces of steps 5, 7, 6
        // make type 1 at step 5.
        suit.step = std::min(suit.step, worn ? stepOf(worn->itemId) : 0);
    }
    for (const auto& [group, suit] : suits) {
        const EquipSuitConfig* cfg = row<EquipSuitConfig>(suit.step);
        // The second type includes the first: a suit of type 2 gives both xProp and sProp.
        for (int type = 1; cfg && type <= suit.type; ++type) {
            const auto& gains = type == 1 ? cfg->xProp : cfg->sProp;
            // Groups count from 1, and the table may hold fewer of them than there are.
            if (group < 1 || group > int(gains.size())) continue;
            const auto& own = gains[std::size_t(group) - 1];
            attrs.insert(attrs.end(), own.begin(), own.end());
        }
    }
}

// A gem stays in its hole when a lower piece closes that, and works again in a higher one.
void addGems(PracticePlayer& player, std::vector<ItemAttr>& attrs) {
    for (const auto& [slot, forged] : player.eqstre) {
        const ItemRecord* worn = player.itemAt(Worn, slot);
        const GemHoleConfig* holes = row<GemHoleConfig>(slot);
        // The number of the hole is checked before it is used as an index. A gem that fails any
        // test is left out of the count but stays in gemMap, so it can work again later without
        // being set anew.
        for (auto [hole, gem] : forged.gemMap) {
            const GemConfig* cfg = row<GemConfig>(gem);
            if (!worn || !holes || !cfg || hole < 1 || hole > std::ssize(holes->openCondition) ||
                !isOpen(player, *worn, holes->openCondition[std::size_t(hole) - 1]))
                continue;
            attrs.insert(attrs.end(), cfg->prop.begin(), cfg->prop.end());
        }
    }
}

// A guardian whose time is over gives nothing any more.
void dismissGuardian(PracticePlayer& player, std::vector<ItemAttr>& attrs) {
    const ItemRecord* guardian = player.itemAt(Worn, GameDef::SHOUHU);
    // A vanishTime of 0 means that it has no end.
    if (!guardian || !guardian->vanishTime || double(guardian->vanishTime) > the<Clock>().now()) return;
    // The piece stays in its slot and its attributes were given when it came there, so they are
    // cancelled by negative ones. As part of the count they are taken off once, not every second.
    for (const ItemAttr& attr : practicePieceAttributes(*guardian))
        attrs.push_back({.key = attr.key, .value = -attr.value});
}

// What he has of it already. A grown role has it from the start.
struct SuitsCounted {
    // False until the first count, which only notes what there is. Taking it as a gain would give
    // a grown role the same attributes a second time.
    bool isKnown = false;
    std::vector<ItemAttr> attrs{};
    ZK_FIELDS(isKnown, attrs)
};

} // namespace

// Puts together the whole list as it should be now and passes it on with the last one, so it may
// be called as often as one likes: without a change both lists are the same.
void practiceCountSuits(PracticePlayer& player) {
    std::vector<ItemAttr> now;
    for (auto* add : {&addSuits, &addTotals, &addGems, &dismissGuardian}) add(player, now);
    SuitsCounted& own = player.data<SuitsCounted>();
    // The flag is set in any case, but attributes change only if an earlier count exists to
    // compare with.
    if (std::exchange(own.isKnown, true)) practiceChangeAttributes(player, own.attrs, now);
    own.attrs = std::move(now);
}

ZK_ON_ENTER { practiceCountSuits(player); }
ZK_ON_SECOND { practiceCountSuits(player); } // the guardian's time ends, or a VIP level opens a hole

// A wooden sword and plain clothes.
ZK_BEGINNER {
    for (int slot : {GameDef::WEAPON, GameDef::CLOTHES, GameDef::SHOE}) {
        ItemId piece = ObjType::equip(slot, player.role.career, 1, 1);
        // Wearing alone gives no attributes, so those of the item are gained after it. At quality
        // 1 there are no best attributes to add.
        wear(player, slot, piece);
        if (const ItemConfig* cfg = row<ItemConfig>(piece)) practiceGainAttributes(player, cfg->attr);
    }
}

// He wears a piece at each place, some old ones and some fine ones.
ZK_NEW_ROLE {
    using namespace GameDef;
    constexpr std::pair<int, int> Kinds[] = {{2, 10}, {3, 30}, {4, 50}, {5, 70}, {6, 80}}; // quality and level
    constexpr std::pair<int, int> Pieces[] = {{WEAPON, 3}, {HELMET, 1},   {NECKLACE, 2}, {CLOTHES, 2}, {AMULET, 1},
                                              {HAND, 0},   {SHOUZHUO, 3}, {BELT, 1},     {RING, 4},    {SHOE, 2}};
    for (auto [slot, kind] : Pieces)
        wear(player, slot, ObjType::equip(slot, player.role.career, Kinds[kind].first, Kinds[kind].second));
    wear(player, TREASURE, 0x10B053C0);
    wear(player, SHOUHU, 0x10C04011);
    player.items[Worn][SHOUHU].vanishTime = std::int64_t(the<Clock>().now()) + 2 * 86400;
    for (int slot : {CLOTHES, RING}) player.eqstre[slot] = {.intensifyLevel = 12, .intensifyExp = 30};
    player.eqstre[RING].suitType = 1;
    player.eqstre[RING].gemMap = {{1, 0x200C0103}, {2, 0x200C0102}};
    practiceCountSuits(player);
    for (ItemId material : {0x20E0C001, 0x20E0C002, 0x20E0C003}) player.addItem(material, 40);
    const ItemRecord& bracelet = player.items[Worn][SHOUZHUO];
    for (int i = 0; i < 2; ++i) // to raise the one that he wears
        if (ItemRecord* piece = player.addItem(bracelet.itemId, 1)) piece->extraAttrList = bracelet.extraAttrList;
}

ZK_ANSWER(CGIntensifyEquipReq) {
    // The slot is strengthened, but only while something is worn in it, since the quality of that
    // piece sets the limit.
    const ItemRecord* worn = player.itemAt(Worn, request.pos);
    if (!worn) return player.error(NotUsable);
    EqstreData& slot = player.eqstre[request.pos];
    // The row of the present level tells what a blow costs and brings, and how much the level
    // needs. No row means that it can't go higher.
    const IntensifyConfig* way = row<IntensifyConfig>(slot.intensifyLevel);
    if (!way || slot.intensifyLevel >= ObjType::qualityOf(worn->itemId) * LevelsForQuality)
        return player.error(NotUsable);
    if (!player.pay(RoleProp::tael, way->tael)) return player.error(TooLittleTael);
    // Chance plays no part: the number of blows is read from the experience. At 10 a blow, 30 is
    // three blows, so the next one counts double and leads to 50; the double one after that comes
    // at 70.
    int crit = (slot.intensifyExp / way->addExp) % CritEvery == CritEvery - 1 ? 2 : 1;
    slot.intensifyExp += way->addExp * crit;
    // What is over goes into the next level: 110 of 100 leaves 10. A blow raises one level at
    // most.
    if (slot.intensifyExp >= way->fullExp) {
        slot.intensifyExp -= way->fullExp;
        ++slot.intensifyLevel;
        // Each level gives the same attributes of the slot once more. They are given here, as the
        // count of suits knows only the sum of all levels.
        if (auto* gains = row<IntensifyAttrConfig>(request.pos)) practiceGainAttributes(player, gains->attr);
        practiceCountSuits(player);
    }
    player.send(GCIntensifyEquipRsp{*worn, slot.intensifyLevel, slot.intensifyExp, crit});
}

// A gem that was in the hole goes back into the bag.
ZK_ANSWER(CGAddEquipGemReq) {
    const ItemRecord* worn = player.itemAt(Worn, request.equipPos);
    ItemRecord* gem = player.itemAt(Bag, request.gemPos);
    const GemConfig* cfg = gem ? row<GemConfig>(gem->itemId) : nullptr;
    const GemHoleConfig* holes = row<GemHoleConfig>(request.equipPos);
    // The gem must be of the type that the slot takes, and the hole must exist before its
    // condition is looked up.
    if (!worn || !cfg || !holes || cfg->gemType != holes->gemType || request.pos < 1 ||
        request.pos > int(holes->openCondition.size()) ||
        !isOpen(player, *worn, holes->openCondition[std::size_t(request.pos) - 1]))
        return player.error(NotUsable);
    // Both are read before the count is lowered, because the last gem of a stack may take its
    // record with it.
    ItemId set = gem->itemId;
    bool isBound = !gem->bind;
    player.changeItem(*gem, gem->count - 1);
    // In a hole that was empty the map makes a new entry, so what comes back is 0 and nothing is
    // returned to the bag.
    ItemId taken = std::exchange(player.eqstre[request.equipPos].gemMap[request.pos], set);
    auto& bound = player.data<BoundGems>().holes;
    // The mark of the old gem has to go before the new one gets its own, or the old gem's binding
    // would pass to the new one.
    bool wasBound = std::erase(bound, holeOf(request.equipPos, request.pos)) > 0;
    if (isBound) bound.push_back(holeOf(request.equipPos, request.pos));
    if (taken) player.giveItem(taken, 1, !wasBound);
    practiceCountSuits(player);
    player.send(GCAddEquipGemRsp{request.equipPos, request.pos, set});
}

ZK_ANSWER(CGDecEquipGemReq) {
    // Looked up without creating anything, so asking for a slot that was never used leaves no
    // entry behind.
    auto slot = player.eqstre.find(request.equipPos);
    if (slot == player.eqstre.end()) return player.error(NotUsable);
    auto& gems = slot->second.gemMap;
    auto gem = gems.find(request.pos);
    if (gem == gems.end() || !gem->second) return player.error(NotUsable);
    auto& bound = player.data<BoundGems>().holes;
    int hole = holeOf(request.equipPos, request.pos);
    // The bag comes first: if it has no room, the gem is still in its hole and its mark is
    // untouched. The last argument is the bind, 0 for a gem that was marked as bound.
    if (!player.addItem(gem->second, 1, !std::ranges::count(bound, hole))) return player.error(BagFull);
    std::erase(bound, hole);
    gems.erase(gem);
    practiceCountSuits(player);
    player.send(GCDecEquipGemRsp{request.equipPos, request.pos});
}

ZK_ANSWER(CGEquipSuiltReq) {
    const ItemRecord* worn = player.itemAt(Worn, request.pos);
    const EquipSuitConfig* suit = worn ? row<EquipSuitConfig>(stepOf(worn->itemId)) : nullptr;
    if (!suit || !row<SuitSlotConfig>(request.pos)) return player.error(NotUsable);
    int& forged = player.eqstre[request.pos].suitType;
    // Types are forged one after the other, 0 to 1 and then 1 to 2, and the piece needs at least
    // as many stars as the type's number.
    if (request.type != forged + 1 || request.type > 2 || practiceStars(*worn) < request.type)
        return player.error(NotUsable);
    std::vector<ItemCount> cost = suit->cost.at(request.pos).at(player.role.career).at(request.type);
    // All materials are checked before the first is taken, so he doesn't lose some of them to a
    // forging that fails.
    for (const ItemCount& each : cost)
        if (player.itemCount(each.itemId) < each.count) return player.error(NotUsable);
    for (const ItemCount& each : cost) player.takeItem(each.itemId, int(each.count));
    forged = request.type;
    practiceCountSuits(player);
    player.send(GCEquipSuiltRsp{request.pos, request.type});
}

// The piece becomes one of the next step, with as many stars as the least of all that went into it.
ZK_ANSWER(CGEquipAdvanceReq) {
    // This message serves two features, told apart by the bag: whatever isn't in the worn bag is
    // left to the enchanting of flying pieces.
    if (request.bagType != Worn) return practiceEnchant(player, request);
    ItemRecord* worn = player.itemAt(Worn, request.pos);
    const EquipAdvanceConfig* way = worn ? row<EquipAdvanceConfig>(worn->itemId) : nullptr;
    // A place that is named twice counts once, so the required number really means different
    // places in the bag.
    std::set<int> places(request.costPosList.begin(), request.costPosList.end());
    auto isSame = [&](int pos) {
        const ItemRecord* piece = player.itemAt(Bag, pos);
        return piece && piece->itemId == worn->itemId;
    };
    if (!way || int(places.size()) != way->bagCount || !std::ranges::all_of(places, isSame))
        return player.error(NotUsable);
    int stars = practiceStars(*worn);
    // If the worn piece has 3 stars and those spent have 2 and 3, the new one gets 2 attributes.
    // The stars are read before the piece is used up.
    for (int pos : places) {
        ItemRecord* piece = player.itemAt(Bag, pos);
        stars = std::min(stars, practiceStars(*piece));
        player.changeItem(*piece, 0);
    }
    // Taken while the piece is still the old one; everything after this changes the record in
    // place.
    std::vector<ItemAttr> before = practicePieceAttributes(*worn);
    worn->itemId = way->tarEquip;
    worn->baseAttrList.clear();
    // The extra attributes are made anew, since their values grow with the step of the piece.
    worn->extraAttrList = practiceBestAttributes(worn->itemId, stars);
    practiceChangeAttributes(player, before, practicePieceAttributes(*worn));
    // A higher step can open holes and raise the suit, and another number of stars can change the
    // totals.
    practiceCountSuits(player);
    player.send(GCEquipAdvanceRsp{*worn});
}

// Stars aren't stored: they are the extra attributes with a quality above 1.
int practiceStars(const ItemRecord& piece) {
    return int(std::ranges::count_if(piece.extraAttrList, [](const ItemAttr& attr) { return attr.quality > 1; }));
}

// The sum of all values, each times the weight of its attribute; negative values lower it.
double practicePower(const std::vector<ItemAttr>& attributes) {
    double power = 0;
    for (const ItemAttr& attr : attributes) power += double(attr.value) * rowOrNone<AttrWeightConfig>(attr.key).weight;
    return power;
}

// So many of the best attributes that a piece can have.
std::vector<ItemAttr> practiceBestAttributes(ItemId piece, int stars) {
    // Takes them from the front of the slot's list, no more than it holds, and none for a slot
    // without a row or a number of 0 or less. Values are multiplied by the step: a piece of level
    // 80 gets eight times what the table says, one below level 10 gets zeros.
    const EquipBestConfig* best = row<EquipBestConfig>(ObjType::slotOf(piece));
    std::vector<ItemAttr> attrs;
    for (int i = 0; best && i < std::min(stars, int(best->attr.size())); ++i) {
        attrs.push_back(best->attr[std::size_t(i)]);
        attrs.back().value *= stepOf(piece);
    }
    return attrs;
}

// All his pieces are strong and full of gems. One has fallen behind.
ZK_HAS_PLAYED {
    constexpr int Strong = 50, Behind = 42, GemLevel = 5;
    constexpr ItemId Gems = 0x200C0000;
    for (const auto& [slot, worn] : player.items[Worn]) practiceGainAttributes(player, practicePieceAttributes(worn));
    practiceWearBest(player);
    for (auto& [pos, worn] : player.items[Worn]) {
        // Slots that can't be strengthened get no gems here either.
        if (!row<IntensifyAttrConfig>(pos)) continue;
        EqstreData& slot = player.eqstre[pos];
        // The limit by quality holds here too: a piece of quality 2 stops at 40, one of quality 3
        // could reach 60 and gets 50.
        slot.intensifyLevel =
            std::min(pos == GameDef::SHOE ? Behind : Strong, ObjType::qualityOf(worn.itemId) * LevelsForQuality);
        // Every open hole gets a gem of the slot's type, whose number is put together from type
        // and level: type 1 at level 5 is 0x200C0105.
        const GemHoleConfig* holes = row<GemHoleConfig>(pos);
        for (int hole = 1; holes && hole <= int(holes->openCondition.size()); ++hole)
            if (isOpen(player, worn, holes->openCondition[std::size_t(hole) - 1]))
                slot.gemMap[hole] = Gems | ItemId(holes->gemType) << 8 | GemLevel;
    }
    for (const auto& [pos, item] : std::map(player.items[Bag]))
        if (auto* gem = row<GemConfig>(item.itemId); gem && gem->quality > GemLevel) // the only one that is finer still
            answerCGAddEquipGemReq(player, {.equipPos = GameDef::WEAPON, .gemPos = pos, .pos = 1});
    for (int type : {1, 2})
        for (const auto& [slot, none] : require<SuitSlotConfig>())
            answerCGEquipSuiltReq(player, {.pos = int(slot.number), .type = type});
    practiceCountSuits(player);
}

} // namespace zk
