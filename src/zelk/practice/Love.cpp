/*
 * Grows the tie, the flower and the wedding ring of a couple and turns them into attributes. Each
 * role keeps its own CoupleGrowth, which also holds a copy of how far the other half is; tellTie
 * and tellFlower renew that copy before they send it. A request to grow checks the marriage, takes
 * the price, raises the level, answers, and then has the spouse told, if he is here. Separately
 * countBonus works out on every tick what the present state is worth and exchanges it for what it
 * counted before.
 */
#include "protocol/Love.h"

#include "core/Tables.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/Item.h"
#include "tables/Love.h"

#include <algorithm>
#include <cmath>

// What a couple grows. Each hears how far the other is; after a divorce all of it rests.
namespace zk {
namespace {

enum Error : int { TooLittleMaterial = 5, NotUsable = 8 };
constexpr int RingSlot = GameDef::MARRY_RING;

// Tie and flower are kept in the very shape in which they are sent, so telling them is sending the
// stored value.
struct CoupleGrowth {
    GCGetConjugalTieDataRsp tie{}; // step 0 before the first wedding
    GCGetLoveFlowerDataRsp flower{};
    // What is left over towards the ring's next level, not a total. The level itself sits on the
    // worn item as equipLevel.
    std::int64_t ringExp = 0;
    ZK_FIELDS(tie, flower, ringExp)
};

// What the other half has grown; that of somebody who is no player follows from his number.
template <class Get> int ofSpouse(PracticePlayer& player, const Get& get) {
    // A person of the game gets 1 to 4 from his number: 7 gives 4, 8 gives 1. For a player the
    // value is read from his stored role, so he needn't be here. Where no role is found the result
    // is 0.
    PlayerId id = practiceSpouse(player);
    if (int number = practicePersonNumber(id)) return number % 4 + 1;
    PracticeRole* other = practiceSpouseRole(player);
    return other ? get(other->data<CoupleGrowth>()) : 0;
}
// The renewed copy is also what countBonus reckons with. Without this call after the other has
// grown, the bonus would go on using his old step.
void tellTie(PracticePlayer& player) {
    auto& tie = player.data<CoupleGrowth>().tie;
    tie.otherConjugalTieStep = ofSpouse(player, [](const CoupleGrowth& own) { return own.tie.conjugalTieStep; });
    player.send(tie);
}
void tellFlower(PracticePlayer& player) {
    auto& flower = player.data<CoupleGrowth>().flower;
    flower.otherLoveFlowerLevel = ofSpouse(player, [](const CoupleGrowth& own) { return own.flower.loveFlowerLevel; });
    player.send(flower);
}

// 0 when no ring is worn. The test with contains keeps the lookup from putting an empty item into
// the slot.
int ringLevelOf(PracticeRole& role) {
    auto& worn = role.items[GameDef::BAGTYPE_EQUIP];
    return worn.contains(RingSlot) ? worn[RingSlot].equipLevel : 0;
}

// He sees how far the other is.
template <class Tell> void tellSpouse(PracticePlayer& player, const Tell& tell) {
    // A spouse who isn't here misses nothing: entering tells him both tie and flower anew.
    if (PracticePlayer* spouse = practiceSpouseHere(player)) tell(*spouse);
}

} // namespace

// Step 0 marks who has never been married, and only he is set to 1 throughout. At a later wedding
// the step is already there, so what he had grown goes on from where it was. The growing requests
// rely on this start, since they refuse a level of 0.
void practiceBeginCouple(PracticePlayer& player) {
    CoupleGrowth& own = player.data<CoupleGrowth>();
    if (!own.tie.conjugalTieStep) own.tie.conjugalTieStep = own.tie.conjugalTieLevel = own.flower.loveFlowerLevel = 1;
    tellTie(player);
    tellFlower(player);
}

// The steps of growing give him what each adds. What the first ones give at once, the rate of a couple and the items
// for quality is counted here, as the screen tells it.
struct CoupleBonus {
    // The bonus as it was last counted in. It must stay exactly that, because the next count hands
    // it over as what is to be replaced.
    std::vector<ItemAttr> attrs{};
    ZK_FIELDS(attrs)
};

// Counts everything afresh instead of following single events, so that a divorce, a ring taken off
// or a spouse's new level needs no handling of its own.
static void countBonus(PracticePlayer& player) {
    const auto& [tie, flower, ringExp] = player.data<CoupleGrowth>();
    bool isMarried = !practiceSpouse(player).empty();
    std::vector<ItemAttr> bonus;
    // The first list counts in full, the second only with what the factor adds, as its plain
    // values were given when he grew. 100 at 1.15 adds 15. In binary that product ends a hair
    // below 115, and without the 1e-6 floor would make 14 of it. At a factor of 1 nothing is
    // added.
    auto add = [&bonus](const std::vector<ItemAttr>& first, const std::vector<ItemAttr>& all, double times) {
        bonus.insert(bonus.end(), first.begin(), first.end());
        for (const ItemAttr& attr : all)
            bonus.push_back(
                {.key = attr.key, .value = std::int64_t(std::floor(double(attr.value) * times + 1e-6)) - attr.value});
    };
    // Without a spouse the factor is 1. Otherwise the row of the less advanced half decides: steps
    // 5 and 3 give the rate of step 3.
    auto rate = [isMarried](const auto& lower) { return 1 + (isMarried ? lower.addRate : 0); };
    const auto& levels = rowOrNone<ConjugalTieConfig>(tie.conjugalTieStep).levels;
    // Levels count from 1 and the list from 0. Before the first wedding the level is 0 and the tie
    // adds nothing.
    if (tie.conjugalTieLevel >= 1 && tie.conjugalTieLevel <= int(levels.size()))
        add(rowOrNone<ConjugalTieConfig>(1).levels.front().allAttrList,
            levels[std::size_t(tie.conjugalTieLevel) - 1].allAttrList,
            rate(rowOrNone<ConjugalTieConfig>(std::min(tie.conjugalTieStep, tie.otherConjugalTieStep))));
    // The rate of the couple and that of quality multiply: an addRate of 0.1 with five items at
    // 0.02 each makes 1.1 * 1.1 = 1.21. The part for quality doesn't depend on being married.
    if (flower.loveFlowerLevel >= 1)
        add(rowOrNone<LoveFlowerConfig>(1).allAttrList, rowOrNone<LoveFlowerConfig>(flower.loveFlowerLevel).allAttrList,
            rate(rowOrNone<LoveFlowerConfig>(std::min(flower.loveFlowerLevel, flower.otherLoveFlowerLevel))) *
                (1 + rowOrNone<LoveItemConfig>().qualityRate * flower.loveFlowerQuality));
    // So does the buff of the wedding ring, as long as it is worn.
    auto& worn = player.items[GameDef::BAGTYPE_EQUIP];
    if (auto ring = worn.find(RingSlot);
        ring != worn.end() && ring->second.itemId == rowOrNone<MarryConfig>().marryRingItemId) {
        const auto& lent = rowOrNone<WeddingRingIntensifyConfig>(ring->second.equipLevel).buffAttrList;
        bonus.insert(bonus.end(), lent.begin(), lent.end());
    }
    auto& counted = player.data<CoupleBonus>().attrs;
    // The old list has to be handed over before it is overwritten; the other way round the former
    // bonus would be lost and could not be replaced.
    practiceChangeAttributes(player, counted, bonus);
    counted = std::move(bonus);
}
ZK_ON_SECOND { countBonus(player); }

// What a spouse has put by for the child.
static const PracticeItem welfare(0x20E1A005, [](PracticePlayer& player, int count) {
    // Three of them bring 150. The product is formed in 64 bits, so a large pile can't overflow
    // it.
    constexpr int Sweetness = 50;
    player.addProp(RoleProp::honeyValue, std::int64_t(Sweetness) * count);
});

// Starts a role with some of the honey value that raising the tie costs, and with a stock of
// items.
ZK_NEW_ROLE {
    player.addProp(RoleProp::honeyValue, 300);
    player.addItem(0x20E1A001, 20);
    player.addItem(0x20E1A002, 3);
    player.addItem(0x20E1A003, 3);
    player.addItem(0x20E1A004, 10);
}
// The other half may have grown while he was away, so the copies are renewed here.
ZK_ON_ENTER {
    player.send(GCGetWeddingRingDataNotify{player.data<CoupleGrowth>().ringExp});
    tellTie(player);
    tellFlower(player);
}

// Asks for the spouse's numbers directly and leaves the stored copies alone. A spouse without a
// role of his own, that is a person of the game, counts with ring level 1; without a spouse it is
// 0.
ZK_ANSWER(CGGetMarryGrowDataReq) {
    CoupleGrowth& own = player.data<CoupleGrowth>();
    PracticeRole* other = practiceSpouseRole(player);
    PlayerId spouse = practiceSpouse(player);
    player.send(GCGetMarryGrowDataRsp{
        .ringLevel = ringLevelOf(player),
        .conjugalTieStep = own.tie.conjugalTieStep,
        .loveFlowerLevel = own.flower.loveFlowerLevel,
        .relationValue = spouse.empty() ? 0 : practiceRelation(player, spouse),
        .otherRingLevel = other ? ringLevelOf(*other) : !spouse.empty(),
        .otherConjugalTieStep = ofSpouse(player, [](const CoupleGrowth& other) { return other.tie.conjugalTieStep; }),
        .otherLoveFlowerLevel =
            ofSpouse(player, [](const CoupleGrowth& other) { return other.flower.loveFlowerLevel; }),
        .otherCareer = practiceRole(player.server, spouse).career});
}

// ---- what grows

ZK_ANSWER(CGGetWeddingRingDataReq) { player.send(GCGetWeddingRingDataNotify{player.data<CoupleGrowth>().ringExp}); }
// Melts items from the bag into experience and raises the ring as far as that reaches. It asks for
// a worn ring, not for a marriage. Places that hold nothing suitable are passed over, and the
// answers go out even if nothing was spent.
ZK_ANSWER(CGWeddingRingIntinsifyReq) {
    ItemRecord* ring = player.itemAt(GameDef::BAGTYPE_EQUIP, RingSlot);
    if (!ring) return player.error(NotUsable);
    // A ring fresh from the bag may have level 0, while the steps count from 1.
    ring->equipLevel = std::max(1, ring->equipLevel);
    // Takes the number of rows for the highest level, so the table has to run from 1 without gaps.
    if (ring->equipLevel >= int(require<WeddingRingIntensifyConfig>().size())) return player.error(NotUsable);
    std::int64_t& exp = player.data<CoupleGrowth>().ringExp;
    const auto& stuff = rowOrNone<LoveItemConfig>().ringStuff;
    for (auto [pos, count] : request.costItemPosMap) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        // An empty place gets the same end iterator as an item that is no ring stuff, so one test
        // covers both.
        auto worth = item ? stuff.find(item->itemId) : stuff.end();
        if (worth == stuff.end() || count < 1) continue;
        // Asking for 10 where 4 lie spends 4 and credits only those.
        int spent = std::min(count, item->count);
        exp += std::int64_t(worth->second) * spent;
        player.changeItem(*item, item->count - spent);
    }
    // One request can bring several levels. With steps of 100 and 200, 350 points raise the ring
    // twice and leave 50. At the last row it stops, and the rest stays in exp.
    while (const auto* next = require<WeddingRingIntensifyConfig>().find(ring->equipLevel)) {
        if (next->expMax <= 0 || exp < next->expMax ||
            !require<WeddingRingIntensifyConfig>().find(ring->equipLevel + 1))
            break;
        exp -= next->expMax;
        ++ring->equipLevel;
        // Every level won gives the ring's own attributes once more.
        if (const ItemConfig* cfg = require<ItemConfig>().find(ring->itemId)) practiceGainAttributes(player, cfg->attr);
    }
    player.changeItem(*ring, 1);
    player.send(GCGetWeddingRingDataNotify{exp});
    player.send(GCWeddingRingIntinsifyRsp{});
}

ZK_ANSWER(CGGetConjugalTieDataReq) { tellTie(player); }
// Pays honey value for one level of the tie. All checks come before the payment, so a refusal
// costs nothing.
ZK_ANSWER(CGGrowConjugalTieLevelReq) {
    if (practiceSpouse(player).empty()) return player.error(NotMarried);
    auto& tie = player.data<CoupleGrowth>().tie;
    const ConjugalTieConfig* step = require<ConjugalTieConfig>().find(tie.conjugalTieStep);
    if (!step || tie.conjugalTieLevel < 1 || tie.conjugalTieLevel > int(step->levels.size()))
        return player.error(NotUsable);
    const auto& level = step->levels[std::size_t(tie.conjugalTieLevel) - 1];
    if (level.costValue <= 0) return player.error(NotUsable);
    if (!player.pay(RoleProp::honeyValue, level.costValue)) return player.error(TooLittleMaterial);
    practiceGainAttributes(player, level.attrList);
    // After the last level of a step follows level 1 of the next: with ten levels, 3/10 becomes
    // 4/1. If no such step exists, the next request ends at the check above.
    if (++tie.conjugalTieLevel > int(step->levels.size())) ++tie.conjugalTieStep, tie.conjugalTieLevel = 1;
    player.send(GCGrowConjugalTieLevelRsp{tie.conjugalTieStep, tie.conjugalTieLevel});
    tellSpouse(player, tellTie);
}

ZK_ANSWER(CGGetLoveFlowerDataReq) { tellFlower(player); }
// Feeds the flower with one item, or with operate 2 with as many as the level still needs.
ZK_ANSWER(CGGrowLoveFlowerReq) {
    if (practiceSpouse(player).empty()) return player.error(NotMarried);
    auto& flower = player.data<CoupleGrowth>().flower;
    ItemId item = rowOrNone<LoveItemConfig>().loveFlowerItemId;
    const LoveFlowerConfig* row = require<LoveFlowerConfig>().find(flower.loveFlowerLevel);
    if (!row || row->costValue <= 0) return player.error(NotUsable);
    // With a cost of 20, 12 already given and 5 in the bag, min(5, 8) takes 5. The count can't go
    // past the level's need, which is why setting the experience to 0 below loses nothing. An
    // empty bag gives 0 and is refused in the next line.
    int count = request.operate == 2 ? std::min(player.itemCount(item), row->costValue - flower.loveFlowerExp) : 1;
    if (count < 1 || !player.takeItem(item, count)) return player.error(TooLittleMaterial);
    flower.loveFlowerExp += count;
    if (flower.loveFlowerExp >= row->costValue) {
        ++flower.loveFlowerLevel, flower.loveFlowerExp = 0;
        // The row still belongs to the level just completed, and it is that one's attributes he
        // gets.
        practiceGainAttributes(player, row->attrList);
    }
    player.send(GCGrowLoveFlowerRsp{flower.loveFlowerLevel, flower.loveFlowerExp});
    tellSpouse(player, tellFlower);
}
// Growth and quality items share one course; only the counter, the limit and the item differ. The
// spouse isn't told, since his copy holds just the flower's level.
ZK_ANSWER(CGLoveFlowerManureReq) {
    if (practiceSpouse(player).empty()) return player.error(NotMarried);
    auto& flower = player.data<CoupleGrowth>().flower;
    const LoveItemConfig& items = rowOrNone<LoveItemConfig>();
    const LoveFlowerConfig& row = rowOrNone<LoveFlowerConfig>(flower.loveFlowerLevel);
    bool grows = request.operate == LoveFlowerItem::Growth;
    int& used = grows ? flower.loveFlowerGrowth : flower.loveFlowerQuality;
    // The limit belongs to the present flower level. With a maximum of 10 and 7 used, 3 are
    // accepted and 4 are refused as a whole, not cut down.
    if (request.num < 1 || request.num > (grows ? row.maxGrowth : row.maxQuality) - used)
        return player.error(NotUsable);
    if (!player.takeItem(grows ? items.growItemId : items.qualityItemId, request.num))
        return player.error(TooLittleMaterial);
    used += request.num;
    // Growth pays out at once for each item, whereas quality takes effect through countBonus.
    if (grows) practiceGainAttributes(player, items.growAttrList, request.num);
    player.send(GCLoveFlowerManureRsp{flower.loveFlowerGrowth, flower.loveFlowerQuality});
}

// Offers the whole bag to the ring. The answer passes over whatever isn't ring stuff, so the other
// items stay.
ZK_HAS_PLAYED {
    CGWeddingRingIntinsifyReq all;
    for (const auto& [pos, item] : player.items[GameDef::BAGTYPE_BAG]) all.costItemPosMap[pos] = item.count;
    answerCGWeddingRingIntinsifyReq(player, all);
}

} // namespace zk
