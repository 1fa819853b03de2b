/*
 * Keeps a store of life and mana for each player and the shields of bosses he has looked at. Pills
 * first heal what is missing and leave the rest in the store, from which the tick refills him in
 * small steps. A shield is entered when he first asks whom a boss is after, and wears off with the
 * same tick.
 */
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// What the portraits of a fight ask: whom a boss is after, its shield, and the stores that refill the player.
namespace zk {
namespace {

struct Pools {
    std::int64_t hp = 0, mp = 0;
    // Counts ticks for the refill and is not among the listed fields.
    int seconds = 0;
    ZK_FIELDS(hp, mp)
};

struct Shields {
    std::map<ObjId, std::int64_t> left{}; // of bosses that the player has looked at
};

constexpr int RefillEvery = 5; // seconds
// A boss with 1200000 life has a shield of 120000, which loses 10000 a second and is gone after
// 12.
constexpr std::int64_t ShieldShare = 10, Wear = 12;

void tellPools(PracticePlayer& player) {
    const Pools& pools = player.data<Pools>();
    player.send(GCGetHpAndMpPoolRsp{pools.hp, pools.mp});
}

std::int64_t fullShield(const ObjRecord& boss) { return boss.maxHp / ShieldShare; }

void refill(PracticePlayer& player, int value, int most, std::int64_t& pool) {
    std::int64_t missing = player.prop(most) - player.prop(value);
    // At most a fiftieth of his maximum at a time: 2000 of 100000, less if he lacks less or the
    // store holds less.
    std::int64_t taken = std::min({missing, pool, player.prop(most) / 50});
    if (taken <= 0) return;
    pool -= taken;
    player.addProp(value, taken);
    tellPools(player);
}

// What the player has no need of now goes into the store.
void drink(PracticePlayer& player, int value, int most, std::int64_t& pool, std::int64_t worth) {
    // To the dead nothing is missing, so a pill goes into the store whole instead of raising him.
    // Otherwise 5000 with 1200 missing heals 1200 and stores 3800.
    std::int64_t missing = player.prop(RoleProp::hp) > 0 ? player.prop(most) - player.prop(value) : 0;
    std::int64_t taken = std::clamp<std::int64_t>(missing, 0, worth);
    if (taken > 0) player.addProp(value, taken);
    pool += worth - taken;
    tellPools(player);
}

// The product is made in 64 bits, as many large pills at once could overflow an int.
template <int Worth> void drinkLife(PracticePlayer& player, int count) {
    drink(player, RoleProp::hp, RoleProp::maxHp, player.data<Pools>().hp, std::int64_t(Worth) * count);
}
template <int Worth> void drinkMana(PracticePlayer& player, int count) {
    drink(player, RoleProp::mp, RoleProp::maxMp, player.data<Pools>().mp, std::int64_t(Worth) * count);
}
const PracticeItem pills[] = {
    {0x20010001, drinkLife<5000>},  {0x30100001, drinkLife<5000>},  {0x30120001, drinkLife<20000>},
    {0x30120002, drinkLife<50000>}, {0x30120003, drinkLife<99999>}, {0x20010002, drinkMana<3000>},
    {0x30220001, drinkMana<10000>}, {0x30220002, drinkMana<25000>}, {0x30220003, drinkMana<50000>},
};

} // namespace

ZK_BEGINNER { player.data<Pools>() = {.hp = 2000, .mp = 1000}; }
ZK_NEW_ROLE { player.data<Pools>() = {.hp = 250000, .mp = 80000}; }

ZK_ANSWER(CGGetHpAndMpPoolReq) { tellPools(player); }

ZK_ON_SECOND {
    Pools& pools = player.data<Pools>();
    if (++pools.seconds % RefillEvery == 0 && player.prop(RoleProp::hp) > 0) {
        refill(player, RoleProp::hp, RoleProp::maxHp, pools.hp);
        refill(player, RoleProp::mp, RoleProp::maxMp, pools.mp);
    }
    auto& shields = player.data<Shields>().left;
    const auto& monsters = player.data<PracticeScene>().monsters;
    for (auto& [boss, left] : shields) {
        auto found = monsters.find(boss);
        // A boss that is not in his scene keeps its entry, and its shield stands still meanwhile.
        if (left <= 0 || found == monsters.end()) continue;
        // It stops at 0, which is told once; after that the line above skips it.
        left = std::max<std::int64_t>(0, left - fullShield(found->second) / Wear);
        player.send(GCPlayerAttrBroadcast{boss, {{RoleProp::shield, left}}});
    }
}

ZK_ANSWER(CGGetHatredReq) {
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto boss = monsters.find(request.objId);
    if (boss == monsters.end() || !ObjType::isBoss(boss->second.objType)) return;
    // The one who asks is always named as the target.
    player.send(GCUpdateHatredNotify{request.objId, player.role.playerId});
    // Asking again does not renew a shield, since an entry that exists is left alone.
    player.data<Shields>().left.try_emplace(request.objId, fullShield(boss->second));
}

ZK_ANSWER(CGBossGetMaxShieldNumReq) {
    // The first monster of that kind answers for all of them; without one there is no answer.
    for (const auto& [id, boss] : player.data<PracticeScene>().monsters)
        if (boss.objType == request.monsterId) return player.send(GCBossGetMaxShieldNumRsp{fullShield(boss)});
}

} // namespace zk
