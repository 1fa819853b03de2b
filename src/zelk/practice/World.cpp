/*
 * Runs the scenes that players walk and fight in. A PracticeScene holds the monsters, bodies,
 * drops and sides and can be shared by several players, while walk, rest, cooldowns and last rival
 * belong to each one. To enter, a player drops his old scene, shares that of somebody already
 * there or begins one, and is then told what stands around. A skill request passes its checks and
 * then hurts monsters or strikes rivals, which may end in a fall or a death. Once a second the
 * handler picks up drops, lets monsters strike back and heals who has rested; the timers the scene
 * shares are run by one leading player.
 */
#include "practice/World.h"

#include "base/Clock.h"
#include "base/Geometry.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Activities.h"
#include "practice/Buffs.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/Forms.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/SiegeRounds.h"
#include "protocol/Coins.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Mount.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "tables/ChangeCareer.h"
#include "tables/Copy.h"
#include "tables/FlyUp.h"
#include "tables/Item.h"
#include "tables/Monster.h"
#include "tables/Role.h"
#include "tables/Skill.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

// Scenes with their monsters, which fight back, fall, leave things and stand again.
namespace zk {
namespace {

constexpr int Town = 1001;
constexpr MapPos TownSquare{2200, 1530};
constexpr float FromEdge = 320; // of a copy; its two sides begin face to face
enum : int {
    Hp = 1,
    MaxHp = 2,
    Attack = 5,
    Defense = 6,
    Level = 101,
    Exp = 102,
    ExpMax = 103,
    Power = 104,
    Tael = 105,
    BindTael = 106,
    Gold = 107,
    BindGold = 108,
    SceneId = 179,
    Line = 180,
    CopyId = 183,
    Rage = 154
};
enum : int { KillReason = 10 };
// A body is taken away after 2 ticks of the second handler. In the open world the monster stands
// again after 12 + 2 = 14, because fall adds LiesFor to its time of return, so it can't be back
// before its body has gone.
constexpr int LiesFor = 2, StandsAgainAfter = 12, CalmAfter = 6; // seconds
constexpr float SkillRange = 220, RageRange = 450;
constexpr float SwordReach = 150, MagicReach = 420;
constexpr float Leeway = 200;          // points, and
constexpr double LateBy = 3.0;         // seconds: over a slow connection things are told late, and several at once
constexpr int Hits = 2, BossHits = 20; // that a monster stands at least, and a boss
// Turns hits into seconds and back: 2 hits are 1.2 seconds, 20 hits are 12. practiceGiveLife
// divides by it, so it must not be zero.
constexpr double SecondsAHit = .6;
constexpr float LetsGoFrom = 900; // who has got so far from a monster of the open world
constexpr int ReliveGold = 20;
constexpr int UsualSpeed = 300; // points a second
constexpr int FastestWalk = 1500;
constexpr float LongestWay = 100000;
// Rage is capped at 100. With 6 for a hit it is full after 17 of them, as 16 bring only 96.
constexpr int RagePosition = 12, AllRage = 100, RageOfAHit = 6;
// Given for each level gained and taken back for each level lost. Both ways read this one table,
// so that rising and falling again leaves nothing over.
constexpr std::pair<int, int> LevelGains[] = {{MaxHp, 120}, {Attack, 12}, {Defense, 8}};

PracticeScene& sceneOf(PracticePlayer& player) { return player.data<PracticeScene>(); }

// Whole numbers are cut off, so up to level 19 the limit is his own level (19 * 21 / 20 = 19).
// Level 20 allows 21, and level 40 allows 42.
int highestFor(PracticePlayer& player) { return std::max(1, player.role.level * 21 / 20); } // nobody meets higher ones

// Where a player walks, and since when.
struct Walk {
    MapPos from{}, to{};
    double start = 0, time = 0;
    int speed = 0;
    // Nothing moves a walk on; its place is worked out whenever somebody asks. left is the part
    // still before him: from x 0 to 3000 in 10 seconds, after 4 of them, it is .6 and x is 3000 -
    // 3000 * .6 = 1200. A time of 0 means that he stands at the goal, and ahead looks that many
    // seconds further.
    MapPos at(double ahead = 0) const {
        double left = time <= 0 ? 0 : std::clamp(1 - (the<Clock>().running() + ahead - start) / time, 0., 1.);
        return {float(to.x + (from.x - to.x) * left), float(to.y + (from.y - to.y) * left)};
    }
};
// His own strike, a rival's blow and a monster's blow set this to 0. The second handler counts it
// up and heals from CalmAfter on.
struct Rest {
    int calm = 0; // seconds without a fight
};
// strikeRival writes it and lastRival empties it, so that one blow can't account for two deaths.
struct Struck { // by another player, last
    PlayerId by{};
    double at = 0;
};
// Times are those of Clock::running(). A skill he hasn't used yet gets a fresh entry of 0 and is
// therefore ready.
struct Cooldowns {
    std::map<int, double> readyAt{}; // by skill
};

ObjRecord neighbour(int number, MapPos pos) {
    ObjRecord figure = practiceFigure(practicePerson(number), pos);
    figure.direction = ObjDirection::SOUTH;
    return figure;
}

// How he does against a monster, or against somebody whom the server plays. Who has as much power wins, and loses much
// of his life by that. The monsters of a copy that asks for a power are a match for it together: they take a tenth of
// its time, or longer where too many wait for that.
struct Match {
    double hardness = 1; // the other's power against his own
    double stands = 0;   // seconds that the other one does, against who has as much power
    double lasts = 0;    // and that such a fight takes, with all who wait there
};

double secondsOf(const CopyConfig& copy) {
    // Begins at 1 because matchOf divides by the result. Ten plain monsters in 3 waves and one
    // boss make 1 + 10 * 2 * 3 + 20 = 81 hits, or 48.6 seconds. Waves don't multiply a boss.
    int hits = 1;
    for (int sceneId : copy.sceneList)
        if (const WorldConfig* scene = require<WorldConfig>().find(sceneId))
            for (const auto& group : scene->monsterpos)
                for (const auto& [type, places] : group)
                    hits +=
                        int(places.size()) * (ObjType::isBoss(type) ? BossHits : Hits * std::max(1, scene->maxwave));
    return hits * SecondsAHit;
}

// Towers ask for more from floor to floor, and from wave to wave.
std::int64_t powerAskedIn(PracticePlayer& player, const CopyConfig& copy) {
    // The first floor or wave asks for the plain power of the copy, since the exponent is 0 there.
    // The third floor of a Tower asks for 1.25 * 1.25 = 1.5625 times as much.
    double more = copy.copyType == CopyDef::Tower
                      ? std::pow(1.25, rowOrNone<WorldConfig>(sceneOf(player).sceneId).floor - 1)
                  : copy.copyType == CopyDef::ExpTower ? std::pow(1.05, player.data<PracticeFight>().wave - 1)
                                                       : 1;
    return std::int64_t(double(copy.power) * more);
}

// The first case that fits decides: a foe with a power of his own, then a copy that asks for
// power, then what is usual at the level. Life and blows both come from here, so a change of one
// of these numbers shifts both sides of a fight.
Match matchOf(PracticePlayer& player, const ObjRecord& foe) {
    constexpr double Easiest = .25; // no fight is over in an instant
    constexpr double RivalTime = 30, BattleTime = 90, BossTime = 60, FieldTime = 120;
    const CopyConfig* copy = require<CopyConfig>().find(sceneOf(player).copyId);
    bool isBoss = ObjType::isBoss(foe.objType);
    double usual = (isBoss || foe.power ? BossHits : Hits) * SecondsAHit;
    auto match = [&](std::int64_t power, double stands, double lasts) {
        // A power of 0 counts as 1, so that the division holds. Someone far too strong still meets
        // a hardness of .25.
        double own = double(std::max<std::int64_t>(1, player.role.power));
        return Match{std::max(Easiest, double(power) / own), stands, lasts};
    };
    if (foe.power) { // who comes back falls sooner, and others are with him
        bool isBattle = copy && PracticeFightRules::of(copy->copyType).foeBack;
        return isBattle ? match(foe.power, usual, BattleTime) : match(foe.power, RivalTime, RivalTime);
    }
    if (copy && copy->power > 0) {
        // With 48.6 seconds of hits and a copyTime of 900 the fight is stretched to 90. A plain
        // monster then stands 1.2 * 1.6 * 90 / 48.6, about 3.6 seconds, in place of 1.2. Where the
        // hits alone need longer than the tenth, nothing is stretched.
        double all = secondsOf(*copy), time = std::max(all, copy->copyTime / 10.);
        double atOnce = isBoss ? 1 : 1.6; // of a crowd he strikes several
        return match(powerAskedIn(player, *copy), usual * atOnce * time / all, time);
    }
    // A monster above his level is measured at his own, so the small lead that highestFor allows
    // makes it no harder.
    std::int64_t power = practiceUsualPower(std::min(foe.level, player.role.level));
    // Bosses of the open land strike less than others: the story leads to them.
    return match(power, isBoss ? BossTime : usual, isBoss && copy ? BossTime : FieldTime);
}

// A type without a row still gives a monster, nameless and of level 1. Life comes last, because it
// is worked out from the type and the level set before.
ObjRecord monster(PracticePlayer& player, const ObjId& id, std::uint32_t type, MapPos pos) {
    const MonsterConfig* cfg = require<MonsterConfig>().find(type);
    ObjRecord made{.objId = id,
                   .objType = type,
                   .objName = cfg ? cfg->name : "",
                   .pos = pos,
                   .direction = ObjDirection::SOUTH,
                   .speed = 160,
                   .level = std::min(cfg ? cfg->level : 1, highestFor(player)),
                   .hpCount = cfg ? std::max(1, cfg->HpMount) : 1};
    practiceGiveLife(player, made);
    return made;
}

// As the others see him.
ObjRecord recordOf(PracticePlayer& player) {
    const RoleRecord& role = player.role;
    return {.objId = role.playerId,
            .objName = role.roleName,
            .pos = player.data<Walk>().at(),
            .direction = ObjDirection::SOUTH,
            .status = player.prop(Hp) > 0 ? 0 : int(ObjStatus::DEAD),
            .camp = int(player.prop(RoleProp::camp)),
            .level = role.level,
            .hp = player.prop(Hp),
            .maxHp = player.prop(MaxHp),
            .career = role.career,
            .power = role.power,
            .title = int(player.prop(RoleProp::curTitle)),
            .looks = practiceLooks(player)};
}

void tellWalk(PracticePlayer& to, PracticePlayer& who) {
    const Walk& walk = who.data<Walk>();
    // The way is told from where he is now, so that one who learns of it late doesn't see him
    // begin again at the start.
    to.send(GCObjMoveNotify{who.role.playerId, walk.at(), walk.to, walk.speed, {}});
}

// Nobody arrives where another player stands.
MapPos freePlace(PracticePlayer& player, MapPos wanted) {
    constexpr float Room = 100;
    constexpr int Rings = 3, Places = 6;
    auto others = practiceOthersIn(player);
    auto isFree = [&others](Point at) {
        return std::ranges::none_of(others, [at](const auto& other) {
            MapPos his = practicePosition(*other);
            // One point less than Room, so that rounding doesn't make a place exactly 100 points
            // away count as taken.
            return distance(at, {his.x, his.y}) < Room - 1;
        });
    };
    Point middle{wanted.x, wanted.y};
    if (isFree(middle)) return wanted;
    for (int place = 0; place < Rings * Places; ++place) {
        float away = Room * float(1 + place / Places), turn = 2 * std::numbers::pi_v<float> * float(place) / Places;
        if (Point at = middle + Point{away * std::cos(turn), away * std::sin(turn)}; isFree(at)) return {at.x, at.y};
    }
    return wanted;
}

// The fight and the others are told while he still shares the scene; renew then gives him an empty
// one of his own and leaves theirs as it is. His entries in angry must go, because a monster keeps
// the first who struck it and would otherwise strike nobody.
void leaveScene(PracticePlayer& player) {
    practiceFightLeave(player);
    practiceTell(player, GCObjLeaveNotify{{player.role.playerId}}, false);
    std::erase_if(sceneOf(player).angry, [&](const auto& one) { return one.second == player.role.playerId; });
    player.renew<PracticeScene>();
}

// Whoever is in such a scene already shares it with him, but for copies of his own.
PracticeScene& findScene(PracticePlayer& player, int sceneId, int copyId, int line) {
    for (const auto& other : player.server.players())
        if (auto one = other.lock(); one && one->inGame && one.get() != &player && practiceMeets(player, *one, copyId))
            if (const PracticeScene& scene = sceneOf(*one);
                scene.sceneId == sceneId && scene.copyId == copyId && scene.line == line) {
                player.share<PracticeScene>(*one);
                practiceTakeSide(player, *one);
                return sceneOf(player);
            }
    practiceTakeUpBattle(player, copyId);
    return sceneOf(player);
}

void setLife(PracticePlayer& player, std::int64_t hp) {
    player.setProp(Hp, hp);
    practiceTell(player, GCPlayerAttrBroadcast{player.role.playerId, {{Hp, hp}}});
}

void tellHp(PracticePlayer& player, const ObjRecord& monster) {
    practiceTell(player, GCPlayerAttrBroadcast{monster.objId, {{Hp, monster.hp}}});
}

// Numbers the drops of all scenes, so that no two ids are alike, and also picks the next thing in
// drop.
int lastDrop = 0;

void drop(PracticePlayer& player, const ObjRecord& fallen) {
    constexpr int StonesBelow = 30; // level: who has just begun finds nothing that asks to be opened
    std::vector<ItemId> things;
    for (const Reward& one : practiceCopyDrops(sceneOf(player).copyId)) things.push_back(one.itemId);
    // Steps in where practiceCopyDrops names nothing, and so keeps the modulo below from dividing
    // by zero.
    if (things.empty()) things = {0x20010001, 0x20030001, 0x20010002, 0x20040022, 0x20040001};
    practiceDrop(player,
                 player.isBeginner && player.role.level < StonesBelow
                     ? 0x20030001
                     : things[std::size_t(lastDrop + 1) % things.size()],
                 fallen.pos);
}

void gainFrom(PracticePlayer& player, const ObjRecord& monster, const PlayerId& killer, int left) {
    // A monster of level 10 is worth 600 experience, a boss of that level 12000. This plain value
    // is also what the percentage in the notice is measured against: 900 gained for 600 is told as
    // 50.
    std::int64_t plain = monster.level * 60 * (ObjType::isBoss(monster.objType) ? 20 : 1);
    std::int64_t exp = practiceTeamExp(player, plain * practiceExpShare(player) / 100);
    std::int64_t tael = monster.level * 3;
    int reason = practiceHuntKill(player, exp, tael);
    player.send(GCMonsterDeadNotify{.monsterId = monster.objId,
                                    .playerId = killer,
                                    .exp = exp,
                                    .expPercentage = int(exp * 100 / std::max<std::int64_t>(1, plain)) - 100,
                                    .monsterCount = left,
                                    .time = sceneOf(player).copyId ? practiceFightTime(player) : 0});
    practiceGainExp(player, exp, reason);
    // The reason that practiceHuntKill gave decides the purse: for a usual kill the money is free,
    // otherwise it is bound.
    player.addProp(reason == KillReason ? Tael : BindTael, tael, reason);
    player.data<PracticeFight>().exp += exp, player.data<PracticeFight>().tael += tael;
    practiceDid(player, Deed::Slain);
    practiceTaskKill(player, monster.objType);
    practiceOriginKill(player, monster.objType);
    if (!ObjType::isBoss(monster.objType)) return;
    practiceLimitedDrop(player);
    practicePeakBoss(player, monster.pos);
}

// Those who have come together on one side share what it brings.
void fall(PracticePlayer& player, ObjRecord& monster) {
    PracticeScene& scene = sceneOf(player);
    // Must come before the count below, or the fallen one would still be among those left.
    monster.status = ObjStatus::DEAD;
    // Once it stands again it lets him be until somebody strikes it anew.
    scene.angry.erase(monster.objId);
    scene.lying[monster.objId] = LiesFor;
    int left = int(std::count_if(scene.monsters.begin(), scene.monsters.end(),
                                 [](const auto& entry) { return entry.second.status != ObjStatus::DEAD; }));
    practiceTell(player, GCObjStatusNotify{monster.objId, ObjStatus::DEAD});
    gainFrom(player, monster, player.role.playerId, left);
    auto side = scene.sides.find(player.role.playerId);
    // Without sides, as in a scene nobody entered by them, the find fails for everyone and only
    // the killer gains.
    for (const auto& other : practiceOthersIn(player))
        if (auto own = scene.sides.find(other->role.playerId);
            own != scene.sides.end() && side != scene.sides.end() && own->second == side->second)
            gainFrom(*other, monster, player.role.playerId, left);
    int luck = practiceOriginBonus(player, OriginConfig::Bonus::LuckyDrop);
    // One kill in three leaves something. A luck of 10 gives the other two thirds another tenth,
    // which makes 40 in a hundred.
    if (randomInt(1, 3) == 1 || (luck && randomInt(1, 100) <= luck)) drop(player, monster);
    int back = scene.copyId ? practiceFightKill(player, monster) : StandsAgainAfter;
    if (!scene.copyId && ObjType::isImage(monster.objId)) {
        // The image of a player carries his id behind one leading character, which is cut off
        // here. With back at 0 it isn't put into away and so doesn't return.
        practiceKilled(player, monster.objId.substr(1));
        back = 0;
    }
    if (back > 0) scene.away[monster.objId] = back + LiesFor;
}

// Whom a monster finishes counts for the player who has just fought him.
PracticePlayer* lastRival(PracticePlayer& player) {
    constexpr double Counts = 10; // seconds
    // The exchange empties the entry whether or not it still counts.
    Struck last = std::exchange(player.data<Struck>(), {});
    return !last.by.empty() && the<Clock>().running() - last.at <= Counts ? practiceRival(player, last.by) : nullptr;
}

void die(PracticePlayer& player, const ObjRecord& killer) {
    // Monsters stop striking him at once and, after he has been revived, don't go on by
    // themselves.
    std::erase_if(sceneOf(player).angry, [&](const auto& one) { return one.second == player.role.playerId; });
    practiceTell(player, GCObjStatusNotify{player.role.playerId, ObjStatus::DEAD});
    // If practiceHeroFollows answers true the death ends here: he gets no notice of it, and
    // neither killer nor rival is counted.
    if (practiceHeroFollows(player)) return;
    player.send(GCPlayerDeadNotify{killer.objId, killer.objName, killer.level});
    practiceKilledBy(player, ObjType::isImage(killer.objId) ? killer.objId.substr(1) : killer.objId);
    PracticePlayer* rival = lastRival(player);
    // The notice above names whoever struck last, but the fight counts the rival of the last ten
    // seconds, if there is one. After strikeRival both are the same player, as it notes him before
    // the blow.
    practiceFightDeath(player, rival ? recordOf(*rival) : killer);
}

} // namespace

// More than half of it comes with the levels themselves.
std::int64_t practiceUsualPower(int level) { return std::int64_t(170) * level * (level + 1); }
// This is the sum up to a level, not the gain of one, so callers take differences: from level 10
// to 12 it is 95 * 156 - 95 * 110 = 4370. At level 10 it makes 10450 of the usual 18700.
std::int64_t practiceLevelPower(int level) { return std::int64_t(95) * level * (level + 1); }

// However he has grown, none falls at once.
void practiceGiveLife(PracticePlayer& player, ObjRecord& foe) {
    std::int64_t least = foe.power ? 0 : foe.level * (ObjType::isBoss(foe.objType) ? 250 : 80) + 60;
    // Life follows the attack of the player it is made for: with an attack of 1000 and 1.2 seconds
    // to stand, it is 2 hits or 2000. Hardness isn't part of it, as that divides the damage later.
    // The least for a plain monster of level 10 is 860; a foe with a power of his own has none.
    double hits = matchOf(player, foe).stands / SecondsAHit;
    foe.hp = foe.maxHp = std::max(least, std::int64_t(double(player.prop(Attack)) * hits));
}

void practiceDrop(PracticePlayer& player, ItemId item, MapPos at) {
    ObjId id = "drop_" + std::to_string(++lastDrop);
    // The owner is kept with the thing, since each player's second handler passes over what isn't
    // his.
    sceneOf(player).drops[id] = {item, player.role.playerId};
    practiceTell(player, GCObjEnterNotify{{}, {}, {{.objId = id, .objType = item, .pos = at}}});
}

// ---- what a player gains

// Some levels are only for those who have changed their career so often. Until then he keeps what he gains.
static bool isHeldBack(PracticePlayer& player) {
    return std::ranges::any_of(require<TransCareerConfig>(), [&player](const auto& transfer) {
        int limit = transfer.second.levelLimit;
        // If the first transfer has a limit of 80, someone of level 80 who has made none stays
        // there. A limit of 0 holds nobody.
        return limit && player.role.level >= limit && player.prop(RoleProp::transLevel) < transfer.first.number;
    });
}

void practiceGainExp(PracticePlayer& player, std::int64_t exp, int reason) {
    std::int64_t held = player.prop(Exp) + exp;
    int before = player.role.level;
    // Each round pays for one level and then reads role.level again, so the loop counts on
    // setProp(Level) having raised it. Where 100 and then 200 are asked, 350 bring two levels and
    // leave 50. On the highest level, or when held back, experience just piles up.
    while (const PlayerExpConfig* level = require<PlayerExpConfig>().find(player.role.level)) {
        if (held < level->expMax || !require<PlayerExpConfig>().find(player.role.level + 1)) break;
        if (isHeldBack(player)) break;
        held -= level->expMax;
        player.setProp(Level, player.role.level + 1, reason);
        player.setProp(ExpMax, require<PlayerExpConfig>().find(player.role.level)->expMax, reason);
    }
    if (int risen = player.role.level - before) { // he reads what they bring at once, however many they are
        for (const auto& [key, gain] : LevelGains) player.addProp(key, gain * risen, reason);
        player.addProp(Power, practiceLevelPower(player.role.level) - practiceLevelPower(before), reason);
        // A dead player may rise a level too, as when others of his side kill something. He gets
        // the gains but isn't brought to life by them.
        if (player.prop(Hp) > 0) setLife(player, player.prop(MaxHp));
    }
    player.setProp(Exp, held, reason);
    practiceOpenFunctions(player); // the next task may lead to one of them
}

bool practiceLoseExp(PracticePlayer& player, std::int64_t exp) {
    std::int64_t held = player.prop(Exp) - exp;
    int level = player.role.level;
    for (; held < 0 && level > 1; --level)
        if (const PlayerExpConfig* row = require<PlayerExpConfig>().find(level)) held += row->expMax;
    // Nothing has been written up to here, so one who can't bear the loss keeps level and
    // experience as they were.
    if (held < 0) return false;
    const PlayerExpConfig* row = require<PlayerExpConfig>().find(level);
    if (int lost = player.role.level - level) {
        for (const auto& [key, gain] : LevelGains) player.addProp(key, -gain * lost);
        player.addProp(Power, practiceLevelPower(level) - practiceLevelPower(player.role.level));
        player.setProp(Level, level);
    }
    if (row) player.setProp(ExpMax, row->expMax);
    player.setProp(Exp, row ? std::min(held, row->expMax - 1) : held);
    return true;
}

// Adds up by item: 4 already there and a reward of 3 taken twice make one entry of 10. The bind of
// the first entry holds for the whole, and no times at all add nothing.
void practiceAddRewards(std::vector<Reward>& all, const std::vector<Reward>& rewards, int times) {
    if (times <= 0) return;
    for (const Reward& reward : rewards) {
        auto same = std::ranges::find(all, reward.itemId, &Reward::itemId);
        // A new entry begins with 0, so that the line below serves both cases. insert hands back
        // the new place, because the old iterator no longer holds once the vector has grown.
        if (same == all.end()) same = all.insert(all.end(), {reward.itemId, 0, reward.bind});
        same->count += reward.count * times;
    }
}

// Of equipment a reward names the pieces of all careers.
static bool isForCareer(ItemId itemId, int career) {
    const ItemConfig* cfg = require<ItemConfig>().find(itemId);
    // An item without a row passes, as does a career of 0 or 9, which fits everybody. What isn't
    // equipment isn't asked for a career.
    return !cfg || !ObjType::isEquip(itemId) || cfg->career == 0 || cfg->career == 9 || cfg->career == career;
}

void practiceGive(PracticePlayer& player, const std::vector<Reward>& rewards, int reason) {
    for (const Reward& reward : rewards) {
        int currency = currencyOf(reward.itemId);
        // Experience can't just be added like other currencies, because it may bring levels.
        // Equipment for another career is passed over without a word, which is how a list for all
        // careers comes down to his own.
        if (currency == RoleProp::exp) practiceGainExp(player, reward.count, reason);
        else if (currency) player.addProp(currency, reward.count, reason);
        else if (isForCareer(reward.itemId, player.role.career))
            player.giveItem(reward.itemId, int(reward.count), reward.bind, reason);
        if (currency == RoleProp::gangContribute) practiceContribute(player, reward.count);
    }
}

void practiceShowLook(PracticePlayer& player, int key, std::int64_t value) {
    player.setProp(key, value);
    practiceTell(player, GCPlayerAttrBroadcast{player.role.playerId, {{key, value}}}, false);
}

// ---- scenes

std::vector<std::shared_ptr<PracticePlayer>> practiceOthersIn(PracticePlayer& player) {
    // The server's list doesn't keep players alive; the shared pointers found here do, for as long
    // as the caller holds them.
    std::vector<std::shared_ptr<PracticePlayer>> found;
    for (const auto& other : player.server.players())
        if (auto one = other.lock(); one && one->inGame && one.get() != &player && one->shares<PracticeScene>(player))
            found.push_back(one);
    return found;
}

// The first in the server's list who shares the scene leads. All who are there go through the same
// list and agree on one, so timers are counted once a second and not once for each player. If he
// leaves, the next one takes over unasked.
bool practiceLeads(PracticePlayer& player) {
    for (const auto& other : player.server.players())
        if (auto one = other.lock(); one && one->inGame && one->shares<PracticeScene>(player))
            return one.get() == &player;
    return true;
}

static void enterScene(PracticePlayer& player, int sceneId, int copyId, int line, MapPos pos) {
    line = std::max(1, line);
    PracticeScene& scene = findScene(player, sceneId, copyId, line);
    // Must be read before the scene gets its number below, as it is what tells the first one to
    // come that monsters have to be placed.
    bool isNew = scene.sceneId == 0;
    scene.sceneId = sceneId;
    scene.copyId = copyId;
    scene.line = line;
    const WorldConfig* cfg = require<WorldConfig>().find(sceneId);
    if (player.prop(CopyId) != copyId) player.setProp(CopyId, copyId);
    auto side = scene.sides.find(player.role.playerId);
    int camp = side == scene.sides.end() ? 0 : side->second;
    // He begins on the far side if some side has a lower number than his. With sides 1 and 2 on a
    // map 2000 wide, side 1 starts at 320 and side 2 at 1680. Without sides nobody is far.
    bool isFar = std::ranges::any_of(scene.sides, [camp](const auto& one) { return one.second < camp; });
    if (pos == MapPos{})
        pos = sceneId == Town || !cfg
                  ? TownSquare
                  : MapPos{isFar ? float(cfg->maxRect.width) - FromEdge : FromEdge, float(cfg->maxRect.height) / 2};
    if (player.prop(RoleProp::camp) != camp) player.setProp(RoleProp::camp, camp);
    player.role.baseAttr[SceneId] = sceneId;
    player.role.baseAttr[Line] = line;
    pos = freePlace(player, pos);
    // He stands still from here on. This comes before the others hear of him, because recordOf
    // takes his place from the walk.
    player.data<Walk>() = {pos, pos};
    player.send(GCEnterSceneRsp{sceneId, line, pos});

    GCObjEnterNotify others;
    if (sceneId == Town)
        others.playerList = {neighbour(Feng, {2040, 1390}), neighbour(Luo, {2460, 1680}),
                             neighbour(Ting, {2440, 1320})};
    for (const auto& other : practiceOthersIn(player)) others.playerList.push_back(recordOf(*other));
    for (const auto& [id, person] : scene.people) others.playerList.push_back(person);
    for (const auto& [id, monster] : scene.monsters)
        if (monster.status != ObjStatus::DEAD) others.monsterList.push_back(monster);
    // Only a new scene of the open world is filled from its table. This follows the loop over
    // those already there, so that a monster just placed isn't listed twice.
    if (cfg && !copyId && isNew)
        for (const auto& group : cfg->monsterpos)
            for (const auto& [type, places] : group)
                for (const MapPos& place : places) others.monsterList.push_back(practicePlace(player, "", type, place));
    player.send(others);
    if (sceneId == Town) player.send(GCObjMountNotify{practicePersonId(Feng), 0x50000004});
    practiceTell(player, GCObjEnterNotify{{recordOf(player)}, {}, {}}, false);
    practiceMeetMounts(player);
    // The records above say only where the others are now, so each walk is sent after them.
    for (const auto& other : practiceOthersIn(player)) tellWalk(player, *other);
    practiceBeginFight(player);
}

void practiceEnterScene(PracticePlayer& player, int sceneId, int copyId, int line, MapPos pos) {
    leaveScene(player);
    enterScene(player, sceneId, copyId, line, pos);
}

// All are put into the scene of the first in the list. An unknown scene or an empty list does
// nothing, and nobody has left his place by then.
void practiceEnterTogether(const std::vector<PracticeEntrant>& all, int sceneId, int copyId) {
    const WorldConfig* cfg = require<WorldConfig>().find(sceneId);
    if (!cfg || all.empty()) return;
    std::map<PlayerId, int> sides;
    for (const PracticeEntrant& each : all) sides[each.player->role.playerId] = each.side;
    for (const PracticeEntrant& each : all) {
        leaveScene(*each.player);
        // The first one comes first in the loop, and his empty scene gets the sides before anybody
        // enters. Both matter: the others share that very scene, and enterScene reads each one's
        // camp from it.
        if (each.player != all.front().player) each.player->share<PracticeScene>(*all.front().player);
        else sceneOf(*each.player).sides = sides;
        float x = each.side == all.front().side ? FromEdge : float(cfg->maxRect.width) - FromEdge;
        enterScene(*each.player, sceneId, copyId, 1, {x, float(cfg->maxRect.height) / 2});
    }
}

ObjRecord& practicePlace(PracticePlayer& player, ObjId id, std::uint32_t monsterId, MapPos pos) {
    PracticeScene& scene = sceneOf(player);
    // Without an id it is numbered within its scene: the first in scene 1002 becomes 1002001. An
    // id given twice replaces the monster that had it.
    if (id.empty()) id = std::to_string(std::int64_t(scene.sceneId) * 1000 + ++scene.lastObj);
    return scene.monsters[id] = monster(player, id, monsterId, pos);
}

MapPos practicePosition(PracticePlayer& player) { return player.data<Walk>().at(); }

void practiceShow(PracticePlayer& player, const ObjRecord& monster) {
    practiceTell(player, GCObjEnterNotify{{}, {monster}, {}});
}

// Nobody leaves the map, whatever his client tells.
static MapPos onMap(PracticePlayer& player, const MapPos& pos) {
    const WorldConfig* cfg = require<WorldConfig>().find(sceneOf(player).sceneId);
    // Where the scene has no row, LongestWay is the bound. The order of max and min matters as
    // well: a coordinate that isn't a number passes through min and comes out of max as 0.
    float width = cfg ? float(cfg->maxRect.width) : LongestWay, height = cfg ? float(cfg->maxRect.height) : LongestWay;
    return {std::max(0.f, std::min(pos.x, width)), std::max(0.f, std::min(pos.y, height))};
}

// Anywhere on his way, as he may have stopped there.
static bool canBeAt(PracticePlayer& player, const MapPos& told) {
    const Walk& walk = player.data<Walk>();
    MapPos last = walk.at(LateBy);
    Point from{walk.from.x, walk.from.y}, to{last.x, last.y}, at{told.x, told.y};
    // The detour over the told place may be at most 200 points longer than the way itself, which
    // is an ellipse around it. For one who stands still both ends are the same point, so he may be
    // 100 points off. The far end lies LateBy seconds ahead, as his client may be further than the
    // server knows.
    return distance(from, at) + distance(at, to) <= distance(from, to) + Leeway;
}

void practiceSetPosition(PracticePlayer& player, MapPos to) {
    player.data<Walk>() = {to, to};
    player.send(GCSetPosNotify{to});
}

ZK_ANSWER(CGMoveReq) {
    if (player.prop(Hp) <= 0 || !sceneOf(player).sceneId) return;
    MapPos from = onMap(player, request.from), to = onMap(player, request.to);
    if (!canBeAt(player, from)) {
        MapPos at = practicePosition(player);
        // The told start doesn't fit his walk, so he is stopped where the server has him and his
        // client is set back there.
        player.data<Walk>() = {at, at};
        return player.send(GCSetPosNotify{at});
    }
    float way = distance({from.x, from.y}, {to.x, to.y});
    // Where onMap knows no size, a diagonal could still be some 141000 points long; such a way is
    // ignored. Written with a negation, it refuses a length that isn't a number too.
    if (!(way < LongestWay)) return;
    int speed = request.speed > 0 ? std::min(request.speed, FastestWalk) : UsualSpeed;
    // The speed is at least 1 here, so the division holds. 900 points at 300 take 3 seconds.
    player.data<Walk>() = {from, to, the<Clock>().running(), way / double(speed), speed};
    for (const auto& other : practiceOthersIn(player)) tellWalk(*other, player);
}

// ---- fights

static std::int64_t buffed(PracticePlayer& player, int attribute) {
    // The share is in percent: an attack of 1000 with 20 counts as 1200.
    return player.prop(attribute) * (100 + practiceBuffShare(player, attribute)) / 100;
}

// Chances count as what they bring on the average. Another player may have something to set against them.
static double chance(PracticePlayer& player, int key, PracticePlayer* other, int against) {
    double less = other ? practiceFightShare(*other, against) : 0;
    // A chance of .3 against .1 leaves .2. What is set against it can bring it down to nothing,
    // but not below.
    return std::max(0., practiceFightShare(player, key) - less);
}

static double striking(PracticePlayer& player, PracticePlayer* rival) {
    return 1 + practiceFightShare(player, RoleProp::extraDamage) +
           chance(player, RoleProp::crit, rival, RoleProp::tenacit);
}

// As long as it lives, his soul takes a part of what hits him.
static std::int64_t soulTakes(PracticePlayer& player, std::int64_t damage) {
    std::int64_t most = rowOrNone<SoulLevelConfig>(player.prop(RoleProp::soulLevel)).absort;
    // The smallest of three counts: a third of the blow, what the soul's level allows, and what
    // the soul has left. Of 900, with a limit of 250 and enough soul, it takes 250.
    std::int64_t taken = std::min({damage / 3, most, player.prop(RoleProp::mp)});
    if (taken > 0) player.addProp(RoleProp::mp, -taken);
    return std::max<std::int64_t>(0, taken);
}

static void takeBlow(PracticePlayer& player, std::int64_t damage, PracticePlayer* rival = nullptr) {
    constexpr double Least = .1;
    double spared =
        practiceFightShare(player, RoleProp::extraImmune) + chance(player, RoleProp::dodge, rival, RoleProp::hitRatio);
    // What is spared is added up first, and a tenth always gets through: 1000 with .95 spared
    // leaves 100. The soul takes its part only of that. This may bring his life to 0 but doesn't
    // let him die; the callers look for that.
    damage = std::int64_t(double(damage) * std::max(Least, 1 - spared));
    damage -= soulTakes(player, damage);
    setLife(player, std::max<std::int64_t>(0, player.prop(Hp) - damage));
}

// Percent more damage that an immortal title does to players of a lower one.
static int titleShare(PracticePlayer& player) {
    return rowOrNone<XianYuanConfig>(player.prop(RoleProp::xianYuanLevel)).effect;
}

static void strikeRival(PracticePlayer& player, PracticePlayer& rival, std::int64_t damage) {
    if (int share = titleShare(player); share > titleShare(rival)) damage = damage * (100 + share) / 100;
    // Defence is taken off as it is, down to a tenth: 1000 against 950 does 100, not 50.
    damage = std::max(damage / 10, damage - buffed(rival, Defense));
    rival.data<Rest>().calm = 0;
    // Noted before the blow, so that die finds this player as the rival if the blow is the last
    // one.
    rival.data<Struck>() = {player.role.playerId, the<Clock>().running()};
    takeBlow(rival, damage, &player);
    if (rival.prop(Hp) == 0) die(rival, recordOf(player));
}

// The others see him stand there, turn to his target and strike.
static void showSkill(PracticePlayer& player, const CGUseSkillReq& skill) {
    // Striking ends his walk. The place he tells is taken if his walk allows it, otherwise the one
    // the server has. As the walk is replaced here, whatever has to be checked against it must
    // come earlier.
    MapPos at = canBeAt(player, skill.destPos) ? onMap(player, skill.destPos) : practicePosition(player);
    player.data<Walk>() = {at, at};
    practiceTell(player, GCObjMoveNotify{player.role.playerId, at, at, 0, skill.targetPos}, false);
    constexpr int TowerSkill = 200; // which he waits for himself
    practiceTell(player, GCUseSkillNotify{player.role.playerId, skill.skillType}, skill.skillType == TowerSkill);
}

static bool reaches(PracticePlayer& player, const MapPos& from, const MapPos& target) {
    // With Leeway that is 620 points for career 2 and 350 for the others.
    float reach = player.role.career == 2 ? MagicReach : SwordReach;
    return canBeAt(player, from) && distance({from.x, from.y}, {target.x, target.y}) <= reach + Leeway;
}

// Asks and books in one step: false means that the skill counts as used from now on. So it is
// called after the other checks, or a refused strike would cost him the wait.
static bool coolsDown(PracticePlayer& player, const SkillConfig* skill) {
    if (!skill || skill->cooldownTime <= 0) return false;
    double& readyAt = player.data<Cooldowns>().readyAt[skill->skillId];
    double now = the<Clock>().running();
    if (now < readyAt - LateBy) return true;
    // Coming early is allowed by up to LateBy, but is added on. With 10 seconds to wait and a use
    // at 0, one at 7.5 passes and the next is due at 20, not at 17.5, so being early gains nothing
    // in the long run.
    readyAt = std::max(readyAt, now) + skill->cooldownTime / 1000.;
    return false;
}

static void helpHimself(PracticePlayer& player, const SkillConfig& skill) {
    constexpr int BeastsShelter = 204;
    std::int64_t most = player.prop(MaxHp);
    // heals is a percentage of his full life, and what goes beyond that is lost.
    if (skill.heals) setLife(player, std::min(most, player.prop(Hp) + most * skill.heals / 100));
    if (skill.skillId == BeastsShelter) practiceFillShield(player);
    if (skill.gives) practiceGiveBuff(player, skill.gives, rowOrNone<BuffConfig>(skill.gives).effectTime);
}

ZK_ANSWER(CGUseSkillReq) {
    PracticeScene& scene = sceneOf(player);
    if (player.prop(Hp) <= 0) return;
    auto chosen = scene.monsters.find(request.targetId);
    PracticePlayer* rival = practiceRival(player, request.targetId);
    bool hasTarget = rival || chosen != scene.monsters.end();
    // One target out of reach ends the request before anything has changed. Without a target there
    // is no such check, since he may only be helping himself.
    if (hasTarget && !reaches(player, request.destPos, rival ? practicePosition(*rival) : chosen->second.pos)) return;
    const SkillConfig* skill = require<SkillConfig>().find(request.skillType);
    bool isPlain = request.skillType % 1000 <= 1;           // the others hit everybody around
    bool isRage = skill && skill->position == RagePosition; // without a target all who stand around him
    if (isRage && player.prop(Rage) < AllRage) return;
    if (coolsDown(player, skill)) return;
    showSkill(player, request);
    if (skill) helpHimself(player, *skill);
    // Up to here the skill has been shown and has helped him. Without a target it neither fills
    // his rage nor counts as fighting.
    if (!hasTarget && !isRage) return;
    player.setProp(Rage, isRage ? 0 : std::min<std::int64_t>(AllRage, player.prop(Rage) + RageOfAHit));
    // What the table says goes first, even for a rage skill; the other numbers are for skills that
    // say nothing.
    int strength = skill && skill->strikes ? skill->strikes : isPlain ? 100 : isRage ? 500 : 180;
    strength += strength * int(player.prop(RoleProp::transLevel)) / 10; // each career transfer makes them stronger
    player.data<Rest>().calm = 0;
    // With an attack of 1000, a share of 100 and a strength of 180 this is 1800. Each one struck
    // later draws his own 90 to 115 percent of it.
    std::int64_t damage = buffed(player, Attack) * practiceDamageShare(player) / 100 * strength / 100;
    damage = std::int64_t(double(damage) * striking(player, rival));
    double more = 1 + practiceFightShare(player, RoleProp::extraDamageBoss); // against bosses
    // A chosen rival is struck alone, and monsters near him are left out, whatever the skill.
    if (rival) return strikeRival(player, *rival, damage * randomInt(90, 115) / 100);
    MapPos middle = hasTarget ? chosen->second.pos : practicePosition(player);
    // Around a target the circle is 220 points wide to each side, around himself 450. A plain
    // strike hits only the chosen one, however close the others are.
    float range = hasTarget ? SkillRange : RageRange;
    for (auto& [id, monster] : scene.monsters) {
        if (monster.status == ObjStatus::DEAD ||
            (id != request.targetId &&
             (isPlain || distance({monster.pos.x, monster.pos.y}, {middle.x, middle.y}) > range)))
            continue;
        if (isRage) practiceSlow(player, id);
        // Against a foe of twice his power each blow does half, and at the least hardness of .25
        // four times as much.
        double blow = double(damage * randomInt(90, 115) / 100) / matchOf(player, monster).hardness;
        practiceHurt(player, id, std::int64_t(ObjType::isBoss(monster.objType) ? blow * more : blow));
    }
    if (hasTarget) return;
    // Only a rage skill without a target gets here. It strikes the rivals around him as well as
    // the monsters.
    for (const auto& other : practiceOthersIn(player))
        if (MapPos his = practicePosition(*other);
            practiceRival(player, other->role.playerId) && distance({his.x, his.y}, {middle.x, middle.y}) <= range)
            strikeRival(player, *other, damage * randomInt(90, 115) / 100);
}

// Does nothing to a monster that is unknown, has already fallen or is of his own camp; a camp of 0
// belongs to nobody. Other kinds of damage can come through here too, as it looks neither at reach
// nor at rage.
void practiceHurt(PracticePlayer& player, const ObjId& id, std::int64_t damage) {
    PracticeScene& scene = sceneOf(player);
    auto found = scene.monsters.find(id);
    if (found == scene.monsters.end() || found->second.status == ObjStatus::DEAD) return;
    ObjRecord& monster = found->second;
    if (monster.camp && monster.camp == player.prop(RoleProp::camp)) return; // his own side's
    practiceFightHurt(player, monster, damage);
    monster.hp = std::max<std::int64_t>(0, monster.hp - damage);
    // The first who strikes it stays its victim. Later ones change nothing until the entry goes,
    // by its fall, his death, his leaving or the distance.
    scene.angry.try_emplace(id, player.role.playerId);
    tellHp(player, monster);
    if (monster.hp == 0) fall(player, monster);
}

// He may have set that he leaves what is neither equipment nor money.
static bool picksThings(PracticePlayer& player) {
    constexpr int OtherThings = 8; // in what he lets his character do by itself
    const auto& states = player.data<GCHangupSettingRsp>().states;
    auto set = states.find(OtherThings);
    // If he has never set it, he picks up everything.
    return set == states.end() || set->second;
}

// Takes a second off, and out those whose time is over.
static std::vector<ObjId> expired(std::map<ObjId, int>& times) {
    std::vector<ObjId> over;
    for (auto& [id, left] : times)
        if (--left <= 0) over.push_back(id);
    for (const ObjId& id : over) times.erase(id);
    return over;
}

// The floor to which he has cleared the way, 0 for none.
static int nextFloor(PracticePlayer& player) {
    const PracticeScene& scene = sceneOf(player);
    const CopyConfig& copy = rowOrNone<CopyConfig>(scene.copyId);
    auto here = std::ranges::find(copy.sceneList, scene.sceneId);
    // A floor without monsters counts as cleared. The last floor gives 0, and so does a scene that
    // isn't in the copy's list.
    bool isCleared = copy.copyType == CopyDef::Tower && std::ranges::all_of(scene.monsters, [](const auto& entry) {
                         return entry.second.status == ObjStatus::DEAD;
                     });
    return isCleared && here != copy.sceneList.end() && here + 1 != copy.sceneList.end() ? *(here + 1) : 0;
}

// What is fought out isn't there to be won again by who comes back. Between two floors he goes on to the next one.
void practiceKeepPlace(PracticePlayer& player, RoleRecord& role) {
    if (!player.data<PracticeFight>().isOver || !sceneOf(player).copyId) return;
    int next = nextFloor(player);
    // Only a floor still to come keeps the copy in his record; otherwise he will find himself in
    // Town and in no copy. A fight that isn't over leaves the record alone.
    if (!next) role.baseAttr[CopyId] = 0;
    role.baseAttr[SceneId] = next ? next : Town;
}

ZK_ON_LEAVE {
    practiceKeepPlace(player, player.role);
    leaveScene(player);
    player.renew<Cooldowns>(); // his client knows them no more
}

// What a monster does to him in a second. Those who are after him share it.
static std::int64_t blowOf(PracticePlayer& player, const ObjRecord& monster) {
    constexpr double ToMonsters = .8, ToRivals = 1.2; // of his life to an equal; soul and stores spare him some of it
    Match match = matchOf(player, monster);
    // The monster asked about is itself among those after him, so this is at least 1 and can be
    // divided by.
    auto after = std::ranges::count(sceneOf(player).angry | std::views::values, player.role.playerId);
    double strength = match.hardness;
    // With 10000 life, an equal of the open world does 10000 * .8 / 120, and so 67 with the 1
    // added. At twice his power it is four times that, or 267. Three of them at once would each do
    // a third.
    if (match.hardness > 1) strength *= match.hardness; // who lacks power has less life, too
    double armour = 1 + practiceBuffShare(player, Defense) / 100.;
    double share = (monster.power ? ToRivals : ToMonsters) * strength / armour / match.lasts / double(after);
    return 1 + std::int64_t(double(player.prop(MaxHp)) * std::min(1., share));
}

// The order matters: things are picked up and shared timers run even for the dead, and only the
// living are struck and healed. From the sixth quiet second on he gets back a tenth of his life
// each time, and of his soul a tenth and one more.
ZK_ON_SECOND {
    PracticeScene& scene = sceneOf(player);
    for (const auto& [id, drop] : std::map(scene.drops)) {
        // The loop goes over a copy of the drops, since what he takes is erased from the scene
        // itself.
        if (drop.owner != player.role.playerId || !picksThings(player)) continue;
        if (!player.addItem(drop.itemId, 1, 0, KillReason)) continue; // it lies there until he has room for it
        scene.drops.erase(id);
        practiceFightPick(player, drop.itemId);
        practiceFieldPick(player, drop.itemId);
        player.send(GCPickItemRsp{});
        practiceTell(player, GCObjLeaveNotify{{id}});
    }
    if (practiceLeads(player)) {
        for (const ObjId& id : expired(scene.lying)) practiceTell(player, GCObjLeaveNotify{{id}});
        for (const ObjId& id : expired(scene.away)) {
            ObjRecord& fallen = scene.monsters[id];
            // In the open world it is made anew at its old place, so that level and life fit the
            // player who leads now. In a copy it keeps what it had, and may stand without being
            // shown if practiceFightSees says no.
            if (!scene.copyId) fallen = monster(player, id, fallen.objType, fallen.pos);
            fallen.hp = fallen.maxHp, fallen.status = 0;
            if (scene.copyId && !practiceFightSees(player, fallen)) continue;
            practiceShow(player, fallen);
            practiceTell(player, GCObjStatusNotify{id, ObjStatus::NORMAL});
            tellHp(player, fallen);
        }
    }
    if (player.prop(Hp) <= 0) return;
    for (const auto& [id, victim] : std::map(scene.angry)) {
        if (victim != player.role.playerId) continue;
        const ObjRecord monster = scene.monsters[id];
        MapPos at = practicePosition(player);
        // Only in the open world can he run from a monster, by more than 900 points. In a copy it
        // stays after him wherever he goes.
        if (!scene.copyId && distance({at.x, at.y}, {monster.pos.x, monster.pos.y}) > LetsGoFrom) {
            scene.angry.erase(id);
            continue;
        }
        std::int64_t damage = blowOf(player, monster);
        player.data<Rest>().calm = 0;
        practiceTell(player, GCUseSkillNotify{id, 1});
        takeBlow(player, damage);
        // Those still waiting in the loop strike no more, and he isn't healed in the second of his
        // death.
        if (player.prop(Hp) == 0) return die(player, monster);
    }
    if (++player.data<Rest>().calm < CalmAfter) return;
    if (player.prop(Hp) < player.prop(MaxHp))
        setLife(player, std::min(player.prop(MaxHp), player.prop(Hp) + player.prop(MaxHp) / 10));
    std::int64_t soul = player.prop(RoleProp::maxMp), missing = soul - player.prop(RoleProp::mp);
    if (missing > 0) player.addProp(RoleProp::mp, std::min(missing, soul / 10 + 1));
}

// Whoever enters anew has neither mount nor companions until they are told.
void practiceShowAnew(PracticePlayer& player) {
    practiceTell(player, GCObjEnterNotify{{recordOf(player)}, {}, {}}, false);
    practiceMeetMounts(player);
    for (const auto& other : practiceOthersIn(player)) tellWalk(*other, player);
}

// Only the life and the status change here. The callers show him to the others afterwards, once
// his place is settled.
static void revive(PracticePlayer& player) {
    practiceTell(player, GCObjStatusNotify{player.role.playerId, ObjStatus::NORMAL});
    setLife(player, player.prop(MaxHp));
    player.send(GCPlayerReliveRsp{});
}

void practiceStandUp(PracticePlayer& player) {
    revive(player);
    practiceShowAnew(player);
}

ZK_ANSWER(CGPlayerReliveReq) {
    if (player.prop(Hp) > 0) return;
    // Only rising where he fell costs anything. If he can't pay he gets an error and stays dead.
    if (request.flag == ReliveWay::Here && !player.pay(BindGold, ReliveGold)) return player.error(3);
    // Comes before any change of place, because recordOf would still show him as dead while his
    // life is 0.
    revive(player);
    // Entering a scene shows him to everybody there already, so this way goes past
    // practiceShowAnew.
    if (request.flag == ReliveWay::Back) return practiceEnterScene(player, Town, 0);
    if (request.flag == ReliveWay::Entrance) {
        practiceSetPosition(player, {320, 700});
    }
    practiceShowAnew(player);
}

ZK_ANSWER(CGHeaderInfoReq) {
    // The id may be a monster's of his scene or a player's; a player goes first if both are found.
    // For neither there is no answer at all.
    const auto& monsters = sceneOf(player).monsters;
    auto found = monsters.find(request.objId);
    PracticePlayer* other = request.objId.empty() ? nullptr : player.server.player(request.objId);
    if (found == monsters.end() && !other) return;
    ObjRecord who = other ? recordOf(*other) : found->second;
    player.send(GCHeaderInfoRsp{.objId = who.objId,
                                .objName = who.objName,
                                .level = who.level,
                                .hp = who.hp,
                                .maxHp = who.maxHp,
                                .hpCount = who.hpCount,
                                .career = who.career,
                                .power = who.power});
}

// The client has told its player already.
ZK_ANSWER(CGSwitchPKModeReq) {
    // Any other number is ignored and his mode stays as it was.
    if (request.newPKMode >= 1 && request.newPKMode <= 4) player.setProp(RoleProp::pkMode, request.newPKMode);
}

} // namespace zk
