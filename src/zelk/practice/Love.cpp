#include "protocol/Love.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Friend.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/Love.h"

#include <algorithm>
#include <charconv>

// Marriages: the people of the practice game say yes, a player is asked. What a couple grows is told to both.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, TooLittleMaterial = 5, LevelTooLow = 6, NotUsable = 8, NotOnline = 2604 };
constexpr int RingSlot = 13;

struct Marriage {
    GCGetConjugalTieDataRsp tie{1, 1, 1};
    GCGetLoveFlowerDataRsp flower{1, 0, 0, 0, 1};
    std::int64_t ringExp = 0;
    PlayerId proposer{}; // whose proposal waits for an answer
    int proposed = 0;    // and its package
    ZK_FIELDS(tie, flower, ringExp, proposer, proposed)
};

const MarryConfig& config() { return rowOrNone<MarryConfig>(); }

PlayerId spouseOf(const PracticePlayer& player) {
    std::int64_t id = player.prop(RoleProp::marryPlayerId);
    return id ? std::to_string(id) : PlayerId();
}

void setSpouse(PracticePlayer& player, const PlayerId& id, const std::string& name) {
    std::int64_t number = 0;
    std::from_chars(id.data(), id.data() + id.size(), number);
    player.setProp(RoleProp::marryPlayerId, number);
    player.role.baseAttrString[RoleProp::marryRoleName] = name;
    player.send(GCPlayerDataUpdata{.baseAttrString = {{RoleProp::marryRoleName, name}}});
}

// The ring on his finger becomes another one and keeps its level.
void changeRing(PracticePlayer& player, ItemId ring) {
    ItemRecord* worn = player.itemAt(GameDef::BAGTYPE_EQUIP, RingSlot);
    if (!worn || !ring) return;
    worn->itemId = ring;
    worn->equipLevel = std::max(1, worn->equipLevel);
    player.changeItem(*worn, 1);
}

void marry(PracticePlayer& player, const PlayerId& id, int type) {
    setSpouse(player, id, practiceRole(player.server, id).roleName);
    changeRing(player, config().marryRingItemId);
    const MarryTypeConfig& package = rowOrNone<MarryTypeConfig>(type);
    practiceGive(player, package.fashionRewardList);
    practiceGive(player, package.titleRewardList);
}

// What the other half has grown; that of somebody who is no player follows from his number.
template <class Get> int ofSpouse(PracticePlayer& player, const Get& get) {
    PlayerId id = spouseOf(player);
    if (int number = practicePersonNumber(id)) return number % 4 + 1;
    PracticeRole* other = id.empty() ? nullptr : player.server.roleOf(id);
    return other ? get(other->data<Marriage>()) : 0;
}
void tellTie(PracticePlayer& player) {
    auto& tie = player.data<Marriage>().tie;
    tie.otherConjugalTieStep = ofSpouse(player, [](const Marriage& own) { return own.tie.conjugalTieStep; });
    player.send(tie);
}
void tellFlower(PracticePlayer& player) {
    auto& flower = player.data<Marriage>().flower;
    flower.otherLoveFlowerLevel = ofSpouse(player, [](const Marriage& own) { return own.flower.loveFlowerLevel; });
    player.send(flower);
}

} // namespace

ZK_NEW_ROLE {
    player.addProp(RoleProp::honeyValue, 300);
    player.addItem(0x20E1A001, 20);
    player.addItem(0x20E1A002, 3);
    player.addItem(0x20E1A003, 3);
    player.addItem(0x20E1A004, 10);
}
ZK_ON_ENTER {
    player.send(GCGetWeddingRingDataNotify{player.data<Marriage>().ringExp});
    tellTie(player);
    tellFlower(player);
}

ZK_ANSWER(CGGetMarryGrowDataReq) {
    Marriage& own = player.data<Marriage>();
    const ItemRecord* ring = player.itemAt(GameDef::BAGTYPE_EQUIP, RingSlot);
    PlayerId spouse = spouseOf(player);
    player.send(GCGetMarryGrowDataRsp{
        .ringLevel = ring ? ring->equipLevel : 0,
        .conjugalTieStep = own.tie.conjugalTieStep,
        .loveFlowerLevel = own.flower.loveFlowerLevel,
        .relationValue = spouse.empty() ? 0 : practiceRelation(player, spouse),
        .otherRingLevel = spouse.empty() ? 0 : 1,
        .otherConjugalTieStep = ofSpouse(player, [](const Marriage& other) { return other.tie.conjugalTieStep; }),
        .otherLoveFlowerLevel = ofSpouse(player, [](const Marriage& other) { return other.flower.loveFlowerLevel; }),
        .otherCareer = practiceRole(player.server, spouse).career});
}

// ---- proposing and parting

ZK_ANSWER(CGGetMarryFriendReq) {
    GCGetMarryFriendRsp answer;
    for (const PlayerId& id : practiceFriends(player)) {
        RoleRecord other = practiceRole(player.server, id);
        if (other.career % 2 == player.role.career % 2 || other.level < config().limitLevel) continue;
        answer.marryFriendList.push_back({id, other.roleName, practiceRelation(player, id)});
    }
    player.send(answer);
}

ZK_ANSWER(CGGetOtherWeddingRingDataReq) {
    GCGetOtherWeddingRingDataRsp answer{.career = practiceRole(player.server, request.playerId).career};
    PracticeRole* other = player.server.roleOf(request.playerId);
    if (practicePersonNumber(request.playerId))
        answer.weddingRingData = {.itemId = config().loveRingItemId, .count = 1, .equipLevel = 1};
    else if (other && other->items[GameDef::BAGTYPE_EQUIP].contains(RingSlot))
        answer.weddingRingData = other->items[GameDef::BAGTYPE_EQUIP][RingSlot];
    player.send(answer);
}

ZK_ANSWER(CGProposeMarriageReq) {
    const MarryTypeConfig* package = require<MarryTypeConfig>().find(request.marryType);
    if (!package || !spouseOf(player).empty()) return player.error(NotUsable);
    if (player.role.level < config().limitLevel) return player.error(LevelTooLow);
    if (practiceRelation(player, request.playerId) < config().honeyValue) return player.error(NotUsable);
    PracticePlayer* other = player.server.player(request.playerId);
    if (!other && !practicePersonNumber(request.playerId)) return player.error(NotOnline);
    if (other) {
        if (other == &player || !spouseOf(*other).empty()) return player.error(NotUsable);
        other->data<Marriage>().proposer = player.role.playerId;
        other->data<Marriage>().proposed = request.marryType;
        return other->send(
            GCProposeMarriageNotify{player.role.playerId, player.role.roleName, request.marryType, request.oath});
    }
    if (!player.pay(package->costMoney.currency, package->costMoney.amount)) return player.error(TooLittleGold);
    marry(player, request.playerId, request.marryType);
}

ZK_ANSWER(CGProposeMarriageEchoReq) {
    Marriage& own = player.data<Marriage>();
    PlayerId from = std::exchange(own.proposer, {});
    PracticePlayer* other = from == request.playerId ? player.server.player(from) : nullptr;
    if (request.echo != 1 || !other || !spouseOf(player).empty() || !spouseOf(*other).empty()) return;
    const Price& cost = rowOrNone<MarryTypeConfig>(own.proposed).costMoney;
    if (!other->pay(cost.currency, cost.amount)) return other->error(TooLittleGold);
    marry(player, from, own.proposed);
    marry(*other, player.role.playerId, own.proposed);
}

ZK_ANSWER(CGGetMarryPlayerLastTimeReq) {
    player.send(GCGetMarryPlayerLastTimeRsp{std::int64_t(Date::now().toSeconds())});
}

ZK_ANSWER(CGDivorceMarryReq) {
    constexpr int Price = 300;
    PlayerId spouse = spouseOf(player);
    if (spouse.empty()) return;
    if (request.operate == DivorceKind::OneSided && !player.pay(RoleProp::bindGold, Price))
        return player.error(TooLittleGold);
    for (PracticePlayer* one : {&player, player.server.player(spouse)}) {
        if (!one) continue;
        setSpouse(*one, "0", "");
        changeRing(*one, config().divorceRingItemId);
    }
}

// ---- what grows

ZK_ANSWER(CGGetWeddingRingDataReq) { player.send(GCGetWeddingRingDataNotify{player.data<Marriage>().ringExp}); }
ZK_ANSWER(CGWeddingRingIntinsifyReq) {
    ItemRecord* ring = player.itemAt(GameDef::BAGTYPE_EQUIP, RingSlot);
    if (!ring || ring->itemId != config().marryRingItemId) return player.error(NotUsable);
    std::int64_t& exp = player.data<Marriage>().ringExp;
    const auto& stuff = rowOrNone<LoveItemConfig>().ringStuff;
    for (auto [pos, count] : request.costItemPosMap) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        auto worth = item ? stuff.find(item->itemId) : stuff.end();
        if (worth == stuff.end() || count < 1) continue;
        int spent = std::min(count, item->count);
        exp += std::int64_t(worth->second) * spent;
        player.changeItem(*item, item->count - spent);
    }
    while (const auto* next = require<WeddingRingIntensifyConfig>().find(ring->equipLevel)) {
        if (next->expMax <= 0 || exp < next->expMax ||
            !require<WeddingRingIntensifyConfig>().find(ring->equipLevel + 1))
            break;
        exp -= next->expMax;
        ++ring->equipLevel;
    }
    player.changeItem(*ring, 1);
    player.send(GCGetWeddingRingDataNotify{exp});
    player.send(GCWeddingRingIntinsifyRsp{});
}

ZK_ANSWER(CGGetConjugalTieDataReq) { tellTie(player); }
ZK_ANSWER(CGGrowConjugalTieLevelReq) {
    auto& tie = player.data<Marriage>().tie;
    const ConjugalTieConfig* step = require<ConjugalTieConfig>().find(tie.conjugalTieStep);
    if (!step || tie.conjugalTieLevel > int(step->levels.size())) return player.error(NotUsable);
    const auto& level = step->levels[std::size_t(tie.conjugalTieLevel) - 1];
    if (level.costValue <= 0) return player.error(NotUsable);
    if (!player.pay(RoleProp::honeyValue, level.costValue)) return player.error(TooLittleMaterial);
    practiceGainAttributes(player, level.attrList);
    if (++tie.conjugalTieLevel > int(step->levels.size())) ++tie.conjugalTieStep, tie.conjugalTieLevel = 1;
    player.send(GCGrowConjugalTieLevelRsp{tie.conjugalTieStep, tie.conjugalTieLevel});
}

ZK_ANSWER(CGGetLoveFlowerDataReq) { tellFlower(player); }
ZK_ANSWER(CGGrowLoveFlowerReq) {
    auto& flower = player.data<Marriage>().flower;
    ItemId item = rowOrNone<LoveItemConfig>().loveFlowerItemId;
    const LoveFlowerConfig* row = require<LoveFlowerConfig>().find(flower.loveFlowerLevel);
    if (!row || row->costValue <= 0) return player.error(NotUsable);
    int count = request.operate == 2 ? std::min(player.itemCount(item), row->costValue - flower.loveFlowerExp) : 1;
    if (count < 1 || !player.takeItem(item, count)) return player.error(TooLittleMaterial);
    flower.loveFlowerExp += count;
    if (flower.loveFlowerExp >= row->costValue) {
        ++flower.loveFlowerLevel, flower.loveFlowerExp = 0;
        practiceGainAttributes(player, row->attrList);
    }
    player.send(GCGrowLoveFlowerRsp{flower.loveFlowerLevel, flower.loveFlowerExp});
}
ZK_ANSWER(CGLoveFlowerManureReq) {
    auto& flower = player.data<Marriage>().flower;
    const LoveItemConfig& items = rowOrNone<LoveItemConfig>();
    const LoveFlowerConfig& row = rowOrNone<LoveFlowerConfig>(flower.loveFlowerLevel);
    bool grows = request.operate == LoveFlowerItem::Growth;
    int& used = grows ? flower.loveFlowerGrowth : flower.loveFlowerQuality;
    if (request.num < 1 || request.num > (grows ? row.maxGrowth : row.maxQuality) - used)
        return player.error(NotUsable);
    if (!player.takeItem(grows ? items.growItemId : items.qualityItemId, request.num))
        return player.error(TooLittleMaterial);
    used += request.num;
    if (grows) practiceGainAttributes(player, items.growAttrList, request.num);
    player.send(GCLoveFlowerManureRsp{flower.loveFlowerGrowth, flower.loveFlowerQuality});
}

} // namespace zk
