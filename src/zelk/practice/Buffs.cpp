/*
 * Keeps a player's timed buffs, his layered ones and the targets he has slowed, and tells what
 * share they add to experience, speed and blows. Shares are summed afresh from these maps at every
 * call, so a map is changed before the client hears of a new speed. Potions and callers elsewhere
 * put seconds in; a step run once a second counts them down and removes what has run out.
 */
#include "practice/Buffs.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/Love.h"
#include "tables/Main.h"
#include "tables/Skill.h"

#include <algorithm>
#include <utility>

// What helps and hinders for a while: blessings, potions, the world's level, the wedding ring, slowed targets.
namespace zk {
namespace {

enum Buff : int {
    Experience = 1,
    Slow = 4,
    Strength = 82,
    WorldLevel = 1000,
    FirstPotion = 3201,
    LastPotion = 3204,
    Ring = 5101
};
// Taken by distance from FirstPotion, so the potions' numbers have to stay consecutive. Only the
// part above 100 is added: 150 gives 50 percent more.
constexpr int PotionShares[] = {150, 200, 300, 500}; // percent
constexpr int PotionTime = 3600, PillTime = 1800, LongestPotion = 8 * 3600, SlowTime = 8, StrengthTime = 300;
constexpr int ShareOfALevel = 5, HighestShare = 50, BlessedShare = 20, AngelsShare = 10;

struct Buffs {
    // Fresh data begins with half an hour of Experience, worth BlessedShare in practiceExpShare.
    std::map<int, int> left{{Experience, 1800}}; // seconds, by buff
    ZK_FIELDS(left)
};
struct Piled {
    std::map<int, int> layers{}; // by buff
};
struct Slowed {
    std::map<ObjId, int> left{};
};

int worldShare(const PracticePlayer& player) {
    // Four levels behind the world give 20; twelve would give 60 and are held at 50; at or above
    // the world's level it is 0.
    return std::clamp((PracticeWorldLevel - player.role.level) * ShareOfALevel, 0, HighestShare);
}

bool wearsRing(PracticePlayer& player) {
    const MarryConfig* rings = require<MarryConfig>().find(1);
    return rings && std::ranges::any_of(player.items[GameDef::BAGTYPE_EQUIP],
                                        [&](const auto& worn) { return worn.second.itemId == rings->marryRingItemId; });
}

BuffRecord record(const ObjId& id, int buff, int seconds, int layers = 1) {
    return {.buffId = buff, .targetId = id, .lastTime = seconds, .overlayCount = layers};
}

// His client walks as fast as it is told.
void tellSpeed(PracticePlayer& player, int buff) {
    constexpr int Speed = RoleProp::moveSpeed;
    if (rowOrNone<BuffConfig>(buff).effect.key != Speed) return;
    // Has to run after the map has changed, since the share is read from it: a speed of 400 with
    // 30 percent goes out as 400 * 130 / 100 = 520.
    std::int64_t speed = player.prop(Speed) * (100 + practiceBuffShare(player, Speed)) / 100;
    practiceTell(player, GCPlayerAttrBroadcast{player.role.playerId, {{Speed, speed}}});
}

void lose(PracticePlayer& player, int buff) {
    // Nothing is sent if he did not have the buff, so drink can call this for each weaker potion
    // without asking first.
    if (!player.data<Buffs>().left.erase(buff)) return;
    player.send(GCRemoveBuffNotify{{{player.role.playerId, buff}}});
    tellSpeed(player, buff);
}

// The guardian who is by his side for a time makes monsters worth more.
bool hasAngel(PracticePlayer& player) {
    constexpr ItemId Angel = 0x10C04011, Dragon = 0x10C07003;
    const ItemRecord* guardian = player.itemAt(GameDef::BAGTYPE_EQUIP, GameDef::SHOUHU);
    return guardian && (guardian->itemId == Angel || guardian->itemId == Dragon) &&
           double(guardian->vanishTime) > the<Clock>().now();
}

// A stronger potion takes the place of weaker ones, the same again adds its time.
template <int Number, int Time = PotionTime> void drink(PracticePlayer& player, int count) {
    auto& left = player.data<Buffs>().left;
    for (int buff = FirstPotion; buff < FirstPotion + Number; ++buff) lose(player, buff);
    int& time = left[FirstPotion + Number];
    // Counted in 64 bits and then capped, so a large count does not overflow: with 7200 seconds
    // left, 3 potions of 3600 make 18000, while 10 would make 43200 and stop at 28800.
    time = int(std::min<std::int64_t>(LongestPotion, time + std::int64_t(Time) * count));
    player.send(GCAddBuffNotify{{record(player.role.playerId, FirstPotion + Number, time)}});
}
const PracticeItem potions[] = {
    {0x20080001, drink<0>},
    {0x20080002, drink<1>},
    {0x20080003, drink<2>},
    {0x20080004, drink<3>},
    {0x20801001, drink<0, PillTime>},
    {0x20801002, drink<1, PillTime>},
    {0x20801003, drink<2, PillTime>},
    {0x20020002, drink<1>},
    {0x20040203, drink<2>},
    {0x30000001,
     [](PracticePlayer& player, int count) {
         // practiceGiveBuff sets the time and does not add to it, so the seconds still left are
         // added here; a buff he lacks counts as 0.
         practiceGiveBuff(player, Strength, player.data<Buffs>().left[Strength] + StrengthTime * count);
     }},
};

// While everybody gains double, whoever has come far enough to read of it does so.
bool gainsDouble(PracticePlayer& player) {
    constexpr int DoubleExperience = 79; // a kind of activity
    return std::ranges::any_of(require<ActivityConfig>(), [&player](const auto& row) {
        const ActivityConfig& activity = row.second;
        return activity.activityType == DoubleExperience && practiceRuns(player, activity) &&
               player.role.level >= rowOrNone<FuncConfig>(activity.classify).limit;
    });
}

} // namespace

int practiceExpShare(PracticePlayer& player) {
    int share = 100 + worldShare(player) + (hasAngel(player) ? AngelsShare : 0) + (gainsDouble(player) ? 100 : 0);
    // Shares add up and do not multiply: 20 for the world's level, 10 for the guardian, 100 for
    // double gain, 200 for potion 3203 and 20 for the blessing make 450 with the initial 100.
    for (const auto& [buff, left] : player.data<Buffs>().left)
        if (buff >= FirstPotion && buff <= LastPotion) share += PotionShares[buff - FirstPotion] - 100;
        else if (buff == Experience) share += BlessedShare;
    return share;
}

int practiceBuffShare(PracticePlayer& player, int attribute) {
    std::int64_t share = 0;
    auto add = [&](int buff, int layers) {
        const BuffConfig* cfg = require<BuffConfig>().find(buff);
        // The table's values are hundredths of a percent, cut to whole percents before the layers
        // count: 1550 with 2 layers adds 30.
        if (cfg && cfg->effect.key == attribute) share += cfg->effect.value / 100 * layers;
    };
    for (const auto& [buff, left] : player.data<Buffs>().left) add(buff, 1);
    for (const auto& [buff, layers] : player.data<Piled>().layers) add(buff, layers);
    return int(share);
}

double practiceFightShare(PracticePlayer& player, int attribute) {
    return double(player.prop(attribute)) / 10000 + practiceBuffShare(player, attribute) / 100.;
}

void practicePileBuff(PracticePlayer& player, int buff, int layers) {
    // The exchange stores the new number and yields the old, so an unchanged one sends nothing. At
    // 0 layers the entry stays in the map, and readers have to allow for it.
    if (layers == std::exchange(player.data<Piled>().layers[buff], layers)) return;
    if (layers) player.send(GCAddBuffNotify{{record(player.role.playerId, buff, -1, layers)}});
    else player.send(GCRemoveBuffNotify{{{player.role.playerId, buff}}});
}

void practiceSlow(PracticePlayer& player, const ObjId& id) {
    player.data<Slowed>().left[id] = SlowTime;
    practiceTell(player, GCAddBuffNotify{{record(id, Slow, SlowTime)}});
}

void practiceGiveBuff(PracticePlayer& player, int buff, int seconds) {
    player.data<Buffs>().left[buff] = seconds;
    player.send(GCAddBuffNotify{{record(player.role.playerId, buff, seconds)}});
    tellSpeed(player, buff);
}
bool practiceHasBuff(PracticePlayer& player, int buff) { return player.data<Buffs>().left.contains(buff); }
void practiceTakeBuff(PracticePlayer& player, int buff) { lose(player, buff); }

ZK_ANSWER(CGGetBuffListReq) {
    GCBuffListNotify all;
    auto add = [&](int buff, int seconds) { all.buffList.push_back(record(player.role.playerId, buff, seconds)); };
    for (const auto& [buff, left] : player.data<Buffs>().left) add(buff, left);
    for (const auto& [buff, layers] : player.data<Piled>().layers)
        if (layers) all.buffList.push_back(record(player.role.playerId, buff, -1, layers));
    // Neither of these two is in a map, so both are worked out now; -1 stands for having no end,
    // as with piled buffs.
    if (worldShare(player)) add(WorldLevel, -1);
    if (wearsRing(player)) add(Ring, -1);
    player.send(all);
}
ZK_ANSWER(CGRemoveBuffReq) {
    player.data<Buffs>().left.erase(request.buffId);
    player.send(GCRemoveBuffNotify{{{player.role.playerId, request.buffId}}});
}
ZK_ANSWER(CGWorldLevelExpBuffReq) { player.send(GCWorldLevelExpBuffRsp{PracticeWorldLevel, worldShare(player)}); }

// Both loops walk a copy, because entries are erased from the real map on the way. The copy's
// seconds go unused; the count goes down in the original.
ZK_ON_SECOND {
    for (auto [buff, left] : std::map(player.data<Buffs>().left))
        if (--player.data<Buffs>().left[buff] <= 0) lose(player, buff);
    auto& slowed = player.data<Slowed>().left;
    for (auto [id, left] : std::map(slowed)) {
        if (--slowed[id] > 0) continue;
        slowed.erase(id);
        practiceTell(player, GCRemoveBuffNotify{{{id, Slow}}});
    }
}

} // namespace zk
