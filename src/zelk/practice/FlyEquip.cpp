/*
 * Answers the requests that raise the level of a piece, refine it, hand its improvements to
 * another one, enchant it or wash it. Each change of a piece that stays runs through remake, which
 * takes its attributes before and after and passes both on together with those of the suits. The
 * suits that count for a player are kept in his FlyingSuits and counted again once a second too,
 * so that pieces put on or taken off elsewhere are noticed. What washing brings is stored in a
 * flying piece as numbers of WashKeyConfig rows, and has to be looked up there to become
 * attributes or stars.
 */
#include "tables/FlyEquip.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Forge.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Equip.h"
#include "tables/Forge.h"
#include "tables/Item.h"
#include "tables/Main.h"
#include "tables/Shop.h"

#include <algorithm>
#include <set>
#include <utility>

// Equipment levels, refining, and what is made of flying equipment.
namespace zk {
namespace {

enum Error : int { TooLittleMoney = 3, NotUsable = 8, TooLittleTael = 129001 };
constexpr int Bag = GameDef::BAGTYPE_BAG, Flying = GameDef::BAGTYPE_Fly_EQUIP;
constexpr int FlyUp = 380, Rows = 3;
constexpr ItemId WashStone = 0x20030002, FineStone = 0x20E26002, LockCharm = 0x20E26003;
constexpr ItemId Sword = 0x141053C0, Crown = 0x142053C0, Robe = 0x144053C0, Ring = 0x149053C0, FineSword = 0x141065A0;

// Appends without merging: a key may stand in the list several times, and each entry counts for
// itself.
void add(std::vector<ItemAttr>& to, const std::vector<ItemAttr>& attrs, std::int64_t times = 1) {
    for (const ItemAttr& attr : attrs) to.push_back({.key = attr.key, .value = attr.value * times});
}

// Null unless the place is in one of the two flying bags and holds a flying piece, so the requests
// that start with this need no other check of the place.
ItemRecord* flyingPiece(PracticePlayer& player, int bagType, int pos) {
    ItemRecord* piece =
        bagType == Flying || bagType == GameDef::BAGTYPE_Fly_EQUIP_KID ? player.itemAt(bagType, pos) : nullptr;
    return piece && ObjType::isFlyEquip(piece->itemId) ? piece : nullptr;
}

// The limit depends on quality and on the level in steps of ten: level 35 is step 3 and reads
// limits[2], while levels below 10 use the first entry. A step beyond the list gives 0, so that
// such a piece can't be refined at all.
int mostRefined(const ItemRecord& piece) {
    const std::vector<int>& limits = rowOrNone<EquipRefineConfig>(ObjType::qualityOf(piece.itemId)).maxLevel;
    std::size_t step = std::size_t(std::max(1, ObjType::levelOf(piece.itemId) / 10));
    return step <= limits.size() ? limits[step - 1] : 0;
}

// Puts a new piece into its slot, over whatever was there, but gives no attributes. The caller has
// to gain them, or a later change would take away something that he never got.
void wear(PracticePlayer& player, ItemId itemId) {
    int slot = ObjType::slotOf(itemId);
    player.items[Flying][slot] = {
        .itemId = itemId, .sId = player.server.newSerial(), .bagType = Flying, .pos = slot, .count = 1, .bind = 1};
}

// ---- washing

int starOf(std::int64_t washKey) { return rowOrNone<WashKeyConfig>(washKey).star; }

// One line for a piece: each row whose stars lie from least to most, both included, and whose
// attribute is allowed in this slot has the same chance. The result carries the row's number as
// its value, with key 1. When no row fits it is an empty attribute.
ItemAttr roll(int slot, int least, int most) {
    const std::vector<int>& keys = rowOrNone<WashPosConfig>(slot).keys;
    std::vector<std::int64_t> all;
    for (const auto& [id, cfg] : require<WashKeyConfig>())
        if (cfg.star >= least && cfg.star <= most && std::ranges::count(keys, cfg.key)) all.push_back(id.number);
    if (all.empty()) return {};
    return {.key = 1, .value = all[std::size_t(randomInt(0, int(all.size()) - 1))]};
}

// What is missing is bought with gold, if he wants that. False, and nothing taken, when he can't pay.
bool payFor(PracticePlayer& player, const std::vector<ItemCount>& costs, bool buys) {
    // The whole price is known before anything is taken, so a refusal leaves him with all he had.
    // If he needs 5 and has 3 at a price of 10 each, he pays 20 and his 3 are used up.
    std::int64_t price = 0;
    for (const ItemCount& cost : costs) {
        std::int64_t missing = cost.count - player.itemCount(cost.itemId), each = 0;
        if (missing <= 0) continue;
        // A price in bound gold replaces one in gold, whichever comes first in the table; a gold
        // price counts only while nothing else has been found. Either way it is paid as bindGold
        // below.
        for (const auto& [key, goods] : require<ShopConfig>())
            if (goods.itemId == cost.itemId &&
                (goods.buyPriceType == RoleProp::bindGold || (!each && goods.buyPriceType == RoleProp::gold)))
                each = goods.buyPriceValue;
        if (!buys || !each) return false;
        price += missing * each;
    }
    // Gold goes first, because this is the last step that can fail. Then only as many items are
    // taken as he really has, the rest being what he has just bought.
    if (price && !player.pay(RoleProp::bindGold, price)) return false;
    for (const ItemCount& cost : costs)
        player.takeItem(cost.itemId, std::min(int(cost.count), player.itemCount(cost.itemId)));
    return true;
}

void gainWashExp(PracticePlayer& player, std::int64_t exp) {
    // Works off as many levels as the experience is enough for and keeps the remainder. If a level
    // needs 10 and he comes to 13, he rises by one and keeps 3. At the last level, which has no
    // row after it, experience just adds up.
    std::int64_t level = player.prop(RoleProp::immRefineLv);
    exp += player.prop(RoleProp::immRefineExp);
    for (; require<WashLevelConfig>().find(level + 1) && exp >= rowOrNone<WashLevelConfig>(level).exp; ++level)
        exp -= rowOrNone<WashLevelConfig>(level).exp;
    player.setProp(RoleProp::immRefineLv, level);
    player.setProp(RoleProp::immRefineExp, exp);
}

// ---- suits

struct FlyingSuits {
    int enchanted = 0, washed = 0; // that count for him now
    ZK_FIELDS(enchanted, washed)
};

FlyingSuits suitsOf(PracticePlayer& player) {
    FlyingSuits suits;
    std::map<int, int> levels; // of enchanting, by slot
    int stars = 0, lowest = 1000;
    // Each slot that can be enchanted starts at 0, so one that is empty or not enchanted holds the
    // lowest level, and with it the suit, at 0.
    for (const auto& [itemId, cfg] : require<EnchantConfig>()) levels[ObjType::slotOf(ItemId(itemId.number))] = 0;
    for (int bagType : {Flying, int(GameDef::BAGTYPE_Fly_EQUIP_KID)})
        for (const auto& [slot, piece] : player.items[bagType]) {
            // Pieces of both bags stand for the same slots, and the better one counts. Stars are
            // added up from the flying bag alone.
            if (!piece.specialAttrList.empty())
                levels[slot] = std::max(levels[slot], rowOrNone<EnchantConfig>(piece.itemId).level);
            if (bagType == Flying)
                for (const ItemAttr& attr : piece.levelAttrList) stars += starOf(attr.value);
        }
    for (auto [slot, level] : levels) lowest = std::min(lowest, level);
    // The suit follows the weakest slot: levels 3, 2 and 5 reach only the rows up to 2. The last
    // row that fits is kept, so this relies on the table running upwards, as the one for stars
    // below does.
    for (const auto& [level, cfg] : require<EnchantSuitConfig>())
        if (level.number <= lowest) suits.enchanted = int(level.number);
    for (const auto& [level, cfg] : require<WashSuitConfig>())
        if (cfg.star <= stars) suits.washed = int(level.number);
    return suits;
}

} // namespace

std::vector<ItemAttr> practicePieceAttributes(const ItemRecord& piece) {
    // A ring's own attributes are multiplied by its level, and level 0 still counts once. For
    // other pieces they count once, and levels bring only what the slot's row adds further down.
    bool isRing = ObjType::slotOf(piece.itemId) == GameDef::MARRY_RING; // each of its levels gives the same again
    std::vector<ItemAttr> attrs;
    add(attrs, rowOrNone<ItemConfig>(piece.itemId).attr, isRing ? std::max(1, piece.equipLevel) : 1);
    add(attrs, piece.extraAttrList);
    add(attrs, piece.specialAttrList);
    // levelAttrList has two meanings: in a growth piece it holds the attributes themselves, in a
    // flying piece the numbers of wash rows, which are looked up at the end.
    if (ObjType::isGrowthEquip(piece.itemId)) add(attrs, piece.levelAttrList);
    add(attrs, rowOrNone<EquipLevelAttrConfig>(ObjType::slotOf(piece.itemId)).attr, piece.equipLevel);
    // Kinds of refining count from 1 in this order. Kind 2 at level 4 gives four times the second
    // gain as defense. A kind without a gain in the table, or beyond these three, is passed over.
    constexpr int Refined[] = {RoleProp::attack, RoleProp::defense, RoleProp::maxHp};
    const auto& gains = requireRecord<EquipAttrOtherConfig>().burnishAttr;
    for (auto [kind, level] : piece.burnishMap)
        if (kind >= 1 && kind <= int(std::min(std::size(Refined), gains.size())))
            attrs.push_back({.key = Refined[kind - 1], .value = gains[std::size_t(kind) - 1] * level});
    if (ObjType::isFlyEquip(piece.itemId))
        for (const ItemAttr& attr : piece.levelAttrList)
            if (const WashKeyConfig* cfg = require<WashKeyConfig>().find(attr.value))
                attrs.push_back({.key = cfg->key, .value = cfg->value});
    return attrs;
}

static std::vector<ItemAttr> attributesOf(const FlyingSuits& suits) {
    std::vector<ItemAttr> attrs = rowOrNone<EnchantSuitConfig>(suits.enchanted).attr;
    add(attrs, rowOrNone<WashSuitConfig>(suits.washed).attr);
    return attrs;
}

// What a piece gives changes together with the suits that it belongs to.
static void countSuits(PracticePlayer& player, std::vector<ItemAttr> before = {}, std::vector<ItemAttr> after = {}) {
    // What is stored is replaced at once, so the next count starts from here and nothing is given
    // twice. Old and new suits join the lists of the piece, and the player gets one change for
    // both.
    FlyingSuits now = suitsOf(player), had = std::exchange(player.data<FlyingSuits>(), now);
    add(before, attributesOf(had));
    add(after, attributesOf(now));
    practiceChangeAttributes(player, before, after);
}

// The piece becomes another one, and its wearer with it.
template <class Change> static void remake(PracticePlayer& player, ItemRecord& piece, Change change) {
    // Has to be read before the change runs, since the record is altered in place and the old
    // values are gone afterwards.
    std::vector<ItemAttr> before = practicePieceAttributes(piece);
    change();
    // A piece in the bag gives its owner nothing, so its attributes must not be counted.
    if (piece.bagType != Bag) countSuits(player, std::move(before), practicePieceAttributes(piece));
    // Its own count is passed, so the piece stays; a count of 0 is how pieces are used up
    // elsewhere here.
    player.changeItem(piece, piece.count);
}

// He has ascended, and wears some pieces; others lie in the bag to be spent on them.
ZK_NEW_ROLE {
    player.setProp(RoleProp::flyStep, 3);
    for (ItemId piece : {FineSword, Crown, Robe, Ring}) wear(player, piece);
    player.items[Flying][ObjType::slotOf(Robe)].levelAttrList = {
        {.key = 1, .value = 205}, {.key = 1, .value = 604}, {.key = 1, .value = 212}};
    for (const auto& [slot, piece] : player.items[Flying])
        practiceGainAttributes(player, practicePieceAttributes(piece));
    for (ItemId piece : {Crown, Crown, FineSword, FineSword, FineSword, Robe}) player.addItem(piece, 1);
    player.addItem(WashStone, 30);
    player.addItem(FineStone, 2);
    player.addItem(LockCharm, 12);
    for (ItemId stone : requireRecord<EquipAttrOtherConfig>().burnishId) player.addItem(stone, 15);
    countSuits(player);
}

// Whoever rises far enough ascends, a step every ten levels. With the first one he gets his first flying pieces.
ZK_ON_SECOND {
    constexpr int LevelsOfAStep = 10;
    int beyond = player.role.level - std::max(1, rowOrNone<FuncConfig>(FlyUp).limit);
    std::int64_t before = player.prop(RoleProp::flyStep), step = beyond < 0 ? 0 : beyond / LevelsOfAStep + 1;
    if (step > before && (before || player.isBeginner)) player.setProp(RoleProp::flyStep, step);
    if (step > 0 && !before && player.isBeginner) {
        // These come once: the step that was just set makes the value read at the next second more
        // than 0. With a limit of 300 he would get them at level 300 as step 1, and reach step 2
        // at 310.
        for (ItemId piece : {Sword, Sword, Sword, Crown, Robe, Ring}) player.giveItem(piece, 1);
        player.giveItem(WashStone, 10);
    }
    countSuits(player);
}

ZK_ANSWER(CGGrowLevelEquipReq) {
    // Pieces in the bag or the depot can't be raised.
    bool isWorn = request.bagType != Bag && request.bagType != GameDef::BAGTYPE_DEPOT;
    ItemRecord* piece = isWorn ? player.itemAt(request.bagType, request.pos) : nullptr;
    // The cost stands in the row of the level to come: from 5 to 6 he pays what row 6 says. No
    // such row means that the piece is at its end.
    const EquipLevelCostConfig* way = piece ? require<EquipLevelCostConfig>().find(piece->equipLevel + 1) : nullptr;
    // A missing piece has no way either, so the first test protects the uses of the piece after
    // it. Its level stays within the player's, with room for 10000 more for each transLevel.
    if (!way || piece->equipLevel >= player.role.level + 10000 * player.prop(RoleProp::transLevel) ||
        !require<EquipLevelAttrConfig>().find(ObjType::slotOf(piece->itemId)))
        return player.error(NotUsable);
    // Paying is the last thing that can fail; only then does the level rise.
    if (!player.pay(RoleProp::bindTael, way->costTael)) return player.error(TooLittleTael);
    remake(player, *piece, [&] { ++piece->equipLevel; });
    player.send(GCGrowLevelEquipRsp{});
}

ZK_ANSWER(CGEquipBurnishReq) {
    ItemRecord* piece = player.itemAt(GameDef::BAGTYPE_EQUIP, request.equipPos);
    if (!piece) return player.error(NotUsable);
    int most = mostRefined(*piece);
    const std::vector<ItemId>& materials = requireRecord<EquipAttrOtherConfig>().burnishId;
    // One request raises one kind by one level. When any will do, the kinds are tried in order and
    // the first that is below its limit and has its stone is taken. The stone is asked for last in
    // the condition, so none is lost on a kind that can't rise.
    for (int kind = 1; kind <= int(materials.size()); ++kind) {
        bool isAsked = request.burnishType == BurnishType::Any || int(request.burnishType) == kind;
        if (!isAsked || piece->burnishMap[kind] >= most || !player.takeItem(materials[std::size_t(kind) - 1], 1))
            continue;
        remake(player, *piece, [&] { ++piece->burnishMap[kind]; });
        return player.send(GCEquipBurnishRsp{});
    }
    player.error(NotUsable);
}

// The piece that gives is as new afterwards.
ZK_ANSWER(CGTransEquipIntensifyReq) {
    ItemRecord* gives = player.itemAt(request.bagType, request.pos);
    ItemRecord* receives = player.itemAt(request.dstBagType, request.dstPos);
    auto isHeld = [](const ItemRecord* piece) {
        constexpr int Places[] = {Bag, GameDef::BAGTYPE_EQUIP, Flying, GameDef::BAGTYPE_Fly_EQUIP_KID};
        return piece && ObjType::isEquip(piece->itemId) && std::ranges::count(Places, piece->bagType);
    };
    // Both pieces must be held, be two different ones and agree in their third type. Gems may sit
    // in one of them but not in both, as they are moved without any choice between two in the same
    // hole.
    if (!isHeld(gives) || !isHeld(receives) || gives == receives ||
        ObjType::getThirdType(gives->itemId) != ObjType::getThirdType(receives->itemId) ||
        (!gives->gemIdMap.empty() && !receives->gemIdMap.empty()))
        return player.error(NotUsable);
    bool isFlying = ObjType::isFlyEquip(receives->itemId);
    // A copy, because the giver is emptied first and the receiver is filled from what it had.
    ItemRecord made = *gives;
    remake(player, *gives, [&] {
        gives->level = gives->equipLevel = 0;
        gives->burnishMap.clear();
        gives->gemIdMap.clear();
        gives->levelAttrList.clear();
        // A bind of 0 means bound. Unless the receiver flies, both pieces end up bound.
        if (!isFlying) gives->bind = 0;
    });
    remake(player, *receives, [&] {
        // The better value of the two stays, nothing is added: levels 30 and 45 make 45.
        receives->level = std::max(receives->level, made.level);
        receives->equipLevel = std::max(receives->equipLevel, made.equipLevel);
        // What comes over is cut to what the receiver can bear: 5 from the giver, 2 of its own and
        // a limit of 4 make 4. Its own level never drops.
        for (auto [kind, level] : made.burnishMap)
            receives->burnishMap[kind] = std::max(receives->burnishMap[kind], std::min(level, mostRefined(*receives)));
        // One of the two maps is empty here, so all gems find their hole free.
        receives->gemIdMap.merge(made.gemIdMap);
        // Washed lines go over as a whole and replace the receiver's, but a giver without any
        // leaves them alone.
        if (!made.levelAttrList.empty()) receives->levelAttrList = made.levelAttrList;
        if (!isFlying) receives->bind = 0;
    });
    player.send(GCTransEquipIntensifyRsp{*gives, *receives});
}

// Spends equal pieces from the bag to give a flying piece its special attributes. It can be done
// once for a piece, and those that are spent must not be enchanted themselves.
void practiceEnchant(PracticePlayer& player, const CGEquipAdvanceReq& request) {
    ItemRecord* piece = flyingPiece(player, request.bagType, request.pos);
    const EnchantConfig* way = piece ? require<EnchantConfig>().find(piece->itemId) : nullptr;
    // A set, so that a place named twice counts once and the number of pieces can't be reached
    // with fewer of them.
    std::set<int> places(request.costPosList.begin(), request.costPosList.end());
    auto fits = [&](int pos) {
        const ItemRecord* spent = player.itemAt(Bag, pos);
        return spent && spent->itemId == piece->itemId && spent->specialAttrList.empty();
    };
    // The order matters: without a piece there is no way, and the test stops before fits looks at
    // the piece.
    if (!way || !piece->specialAttrList.empty() || int(places.size()) != way->costNum ||
        !std::ranges::all_of(places, fits))
        return player.error(NotUsable);
    // The lowest bind wins, so a single bound piece among those spent, with 0, makes the result
    // bound.
    int bind = piece->bind;
    for (int pos : places) {
        ItemRecord* spent = player.itemAt(Bag, pos);
        bind = std::min(bind, spent->bind);
        player.changeItem(*spent, 0);
    }
    remake(player, *piece, [&] {
        piece->bind = bind;
        piece->specialAttrList = way->attrList;
    });
    player.send(GCEquipAdvanceRsp{*piece});
}

// The first time it has nothing to lose, so what comes out is kept at once.
ZK_ANSWER(CGImmortallRefineReq) {
    ItemRecord* piece = flyingPiece(player, request.bagType, request.pos);
    // Locked rows count from 1 and are sorted by the set, so looking at the first and the last is
    // enough to check them all.
    std::set<int> locks(request.locks.begin(), request.locks.end());
    const WashCostConfig& costs = requireRecord<WashCostConfig>();
    bool isHigh = request.refineType == 2;
    // A result that still waits for his decision blocks the next washing; it would be overwritten
    // otherwise.
    if (!piece || !piece->tmAttrList.empty() || locks.size() > costs.lockCost.size() ||
        (!locks.empty() && (*locks.begin() < 1 || *locks.rbegin() > int(piece->levelAttrList.size()))))
        return player.error(NotUsable);
    std::vector<ItemCount> cost{isHigh ? costs.higCost : costs.ordCost};
    // The price goes by the number of locks, the first entry being for one.
    if (!locks.empty()) cost.push_back(costs.lockCost[locks.size() - 1]);
    if (!payFor(player, cost, request.buy == 1)) return player.error(TooLittleMoney);
    // With a minStar of 2 an ordinary washing rolls 2 to 7 stars and a high one 5 to 12.
    int least = rowOrNone<WashLevelConfig>(player.prop(RoleProp::immRefineLv)).minStar + (isHigh ? 3 : 0);
    std::vector<ItemAttr> rolled = piece->levelAttrList;
    // A piece gets at least three rows; one that has more keeps them all. Locked rows are left as
    // copied, the others are rolled anew.
    rolled.resize(std::max(rolled.size(), std::size_t(Rows)));
    for (int row = 1; row <= int(rolled.size()); ++row)
        if (!locks.contains(row)) rolled[std::size_t(row) - 1] = roll(piece->pos, least, isHigh ? 12 : least + 5);
    // Lines that he already has stay in force while the new ones wait in tmAttrList, which gives
    // no attributes, until he answers.
    remake(player, *piece, [&] { (piece->levelAttrList.empty() ? piece->levelAttrList : piece->tmAttrList) = rolled; });
    gainWashExp(player, isHigh ? 3 : 1);
    player.send(GCImmortallRefineRsp{1});
}

ZK_ANSWER(CGImmRefineAffirmReq) {
    ItemRecord* piece = flyingPiece(player, request.bagType, request.pos);
    if (!piece || piece->tmAttrList.empty()) return player.error(NotUsable);
    remake(player, *piece, [&] {
        // With any other flag the old lines stay. The waiting result is cleared either way, which
        // opens the piece for the next washing.
        if (request.flag == 1) piece->levelAttrList = piece->tmAttrList;
        piece->tmAttrList.clear();
    });
    player.send(GCImmRefineAffirmRsp{});
}

ZK_ANSWER(CGBuyRefineExpReq) {
    std::int64_t level = player.prop(RoleProp::immRefineLv);
    const WashLevelConfig::Purchase& price = rowOrNone<WashLevelConfig>(level).costGetExp;
    // At the last level experience would be of no use, so he is refused before he pays.
    if (!require<WashLevelConfig>().find(level + 1)) return player.error(NotUsable);
    if (!player.pay(price.goldType, price.count)) return player.error(TooLittleMoney);
    gainWashExp(player, price.exp);
    player.send(GCBuyRefineExpRsp{int(player.prop(RoleProp::immRefineLv)), int(player.prop(RoleProp::immRefineExp))});
}

} // namespace zk
