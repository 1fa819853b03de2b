/*
 * Runs a player's fight in a copy from entry to result. practiceBeginFight opens a new one filled
 * with figures that the server plays, or joins one that others are fighting or have left behind.
 * The scene with its monsters is shared by those in the copy, but each player holds a
 * PracticeFight of his own, so scores, wounds and deaths are written to all of them through
 * forAll. A hook every second moves waves, figures and the clock; kills, deaths, departures and
 * time lead to endFor, which closes a fight once.
 */
#include "practice/Fight.h"

#include "base/Clock.h"
#include "base/Geometry.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Copies.h"
#include "practice/Guild.h"
#include "practice/PeakBattle.h"
#include "practice/People.h"
#include "practice/SiegeRounds.h"
#include "practice/Territories.h"
#include "protocol/Chat.h"
#include "protocol/Combat.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Hangup.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>
#include <cmath>

// Fights in copies: waves, bosses that come back, other players, rankings and scores.
namespace zk {
namespace {

using namespace CopyDef;
using enum PracticeCompany;

constexpr int BossLine = 20; // bosses that stand on several lines

// A land so wide that its bosses are seen only from near.
PracticeFightRules openLand(int copyType, PracticeFightRules rules) {
    // These fields are set for every such land, whatever the caller passed; the caller chooses
    // helpers and the times after which monsters return.
    rules.copyType = copyType, rules.isEndless = true, rules.company = Open, rules.view = 640;
    return rules;
}

// Looked up by copyType. Helpers and foes say how many fighters a side gets from the server when
// no real players take their places, the first camp is the player's own unless he has been given
// another, and the values with Back are seconds until the fallen stand again. Zero lives mean no
// limit.
const std::vector<PracticeFightRules> Rules = {
    {.copyType = Hangup, .monsterBack = 8, .isEndless = true},
    {.copyType = Arena, .foes = 1, .lives = 1},
    {.copyType = HuntCopyType, .monsterBack = 6, .isEndless = true},
    {.copyType = ExpTeam, .countsAll = true, .helpers = 2},
    {.copyType = PVP, .foes = 1, .lives = 1},
    openLand(BossLine, {.helpers = 4, .bossBack = 40, .monsterBack = 15}),
    {.copyType = NewTeam, .countsAll = true, .helpers = 3},
    {.copyType = Ligeance,
     .helpers = 4,
     .foes = 4,
     .camps = {11, 12},
     .bossBack = 60,
     .monsterBack = 20,
     .foeBack = 8,
     .isEndless = true,
     .company = Battle,
     .isGuilds = true},
    {.copyType = Home, .isEndless = true, .company = Place},
    openLand(BOSS53, {.helpers = 4, .bossBack = 40, .monsterBack = 15}),
    openLand(BOSS54, {.helpers = 4, .bossBack = 40, .monsterBack = 15}),
    openLand(BOSS55, {.helpers = 4, .bossBack = 40, .monsterBack = 15}),
    {.copyType = LocalBattle,
     .helpers = 4,
     .foes = 4,
     .camps = {1, 2},
     .monsterBack = 20,
     .foeBack = 8,
     .isEndless = true,
     .company = Battle},
    {.copyType = BattleField,
     .helpers = 3,
     .foes = 5,
     .camps = {1001, 1002, 1003},
     .foeBack = 8,
     .isEndless = true,
     .company = Battle},
    openLand(CrossBoss, {.helpers = 5, .bossBack = 60, .monsterBack = 15}),
    openLand(CrossFairyland, {.helpers = 4, .bossBack = 60, .monsterBack = 8}),
    {.copyType = Escort,
     .foes = 2,
     .monsterBack = 10,
     .foeBack = 20,
     .isEndless = true,
     .company = Place,
     .isAllDay = true},
    openLand(Fairyland, {.helpers = 4, .bossBack = 60, .monsterBack = 8}),
    {.copyType = GangScene, .isEndless = true, .isCalled = true, .company = Place, .isGuilds = true},
    {.copyType = GoldBattle, .foes = 1, .foeBack = 3, .lives = 5, .isEndless = true},
    openLand(GoldVip, {.helpers = 4, .bossBack = 60, .monsterBack = 15}),
    {.copyType = GrabBoss,
     .helpers = 4,
     .foes = 4,
     .camps = {1, 2, 3},
     .bossBack = 45,
     .foeBack = 8,
     .isEndless = true,
     .company = Battle,
     .isGuilds = true},
    {.copyType = Multiple, .helpers = 3},
    {.copyType = PeakBattle,
     .helpers = 2,
     .foes = 3,
     .camps = {2, 4},
     .bossBack = 45,
     .monsterBack = 15,
     .foeBack = 6,
     .isEndless = true,
     .company = Battle},
    {.copyType = PVPAcross, .helpers = 1, .foes = 4, .foeBack = 6, .isEndless = true},
    {.copyType = PVPAcrossReady, .isEndless = true, .company = Place},
    {.copyType = PVPReady, .isEndless = true, .company = Place},
    {.copyType = PVPTower, .helpers = 2, .foes = 5, .foeBack = 6, .isEndless = true},
    {.copyType = Question, .isEndless = true, .company = Place},
    {.copyType = Siege,
     .helpers = 4,
     .foes = 4,
     .camps = {10002, 10001}, // he attacks
     .bossBack = 60,
     .monsterBack = 12,
     .foeBack = 8,
     .isEndless = true,
     .company = Battle,
     .isGuilds = true},
    {.copyType = Spring, .helpers = 5, .isEndless = true, .company = Place},
    openLand(SuperGoldVip, {.helpers = 4, .bossBack = 60, .monsterBack = 15}),
    {.copyType = WorldBoss, .helpers = 6, .company = Open},
    openLand(FamBoss, {.helpers = 4, .bossBack = 45, .monsterBack = 15}),
};

// Figures are taken from the front, helpers before foes, so no fight gets more of them than stand
// here.
constexpr struct {
    const char *id, *name;
    int career;
} Others[] = {{"4294968011", "独孤求败", 1}, {"4294968012", "听雨眠", 2},   {"4294968013", "剑问苍穹", 1},
              {"4294968014", "月下独酌", 2}, {"4294968015", "沧海一粟", 1}, {"4294968016", "青衫磊落", 2},
              {"4294968017", "云深不知", 1}, {"4294968018", "醉卧沙场", 2}, {"4294968019", "踏雪寻梅", 1}};

constexpr std::uint32_t FoeKind = 0x70010006;
constexpr int ComesBackWithin = 30; // seconds, who has lost his connection in a fight with another player
constexpr int KillScore = 10, BossScore = 50, HelperChance = 3; // one of three helpers strikes in a second
constexpr double HelperHurt = .004;                             // of a boss's life
constexpr int LeftToPlayers = 20;                               // a part of it; with nothing left it would look fallen

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }
PracticeScene& sceneOf(PracticePlayer& player) { return player.data<PracticeScene>(); }
const WorldConfig* cfgOf(PracticePlayer& player) { return require<WorldConfig>().find(sceneOf(player).sceneId); }

// For him and all who share his copy.
template <class Call> void forAll(PracticePlayer& player, Call call) {
    // The others are listed before the first call, so the loop doesn't depend on what that call
    // changes in the copy.
    auto others = practiceOthersIn(player);
    call(player);
    for (const auto& other : others) call(*other);
}
// 0 means that he has no side: he is alone, or the land is open and knows none.
int sideOf(PracticePlayer& player) {
    const auto& sides = sceneOf(player).sides;
    auto side = sides.find(player.role.playerId);
    return side == sides.end() ? 0 : side->second;
}

// Battles that all players have left before their end.
struct LeftBattle {
    PracticeScene scene{};
    PracticeFight fight{};
    // In seconds of the Clock. practiceBeginFight sets it to 0 once the battle has been taken up.
    double endsAt = 0;
};
struct LeftBattles {
    std::vector<LeftBattle> all{};
};

PracticeCompany companyIn(int copyType) { return PracticeFightRules::of(copyType).company; }

// Bosses for everybody stay away until their time is over, also where nobody waits for them. By scene and kind.
struct FallenBosses {
    std::map<std::pair<int, std::uint32_t>, double> backAt{};
};
void rememberFallen(PracticePlayer& player) {
    auto& backAt = player.server.common.data<FallenBosses>().backAt;
    // The seconds left become a point in time, which stays right after the scene is gone. Living
    // bosses have 0 and those that don't return -1, so neither is noted.
    for (const PracticeBoss& boss : practiceBosses(player))
        if (boss.backIn > 0) backAt[{sceneOf(player).sceneId, boss.monsterId}] = the<Clock>().now() + boss.backIn;
}

// As he stands in it since he has gone. Where battles are joined, the server may play him meanwhile.
const PracticeFighter* knownIn(const PracticeFight& fight, const PlayerId& id) {
    // Those who have gone are searched first and count in every kind of copy. A place among the
    // fighters counts only in a Battle, where a figure may be standing in for him.
    for (const auto* all : {&fight.gone, &fight.fighters})
        if (auto he = std::ranges::find(*all, id, &PracticeFighter::playerId);
            he != all->end() && (all == &fight.gone || companyIn(fight.copyType) == Battle))
            return &*he;
    return nullptr;
}

// The one that he has left, if nobody has gone on with it. Where time decides, he also finds one that is lost by now.
LeftBattle* leftBattle(PracticePlayer& player, int copyId) {
    constexpr double FoundFor = 3600; // seconds
    auto& all = player.server.common.data<LeftBattles>().all;
    // Endless fights are dropped at endsAt, timed ones an hour later. One that ends at 1000 is
    // found until 4600 if time decides it, so that whoever returns late still learns how it ended.
    std::erase_if(all, [now = the<Clock>().now()](const LeftBattle& one) {
        bool isLost = one.fight.secondsLeft > 0 && !PracticeFightRules::of(one.fight.copyType).isEndless;
        return one.endsAt + (isLost ? FoundFor : 0) <= now;
    });
    // keepBattle puts the newest in front, so that one is found first. The pointer leads into the
    // list and holds until the list changes.
    auto left = std::ranges::find_if(all, [&](const LeftBattle& one) {
        return one.fight.copyId == copyId && knownIn(one.fight, player.role.playerId);
    });
    return left == all.end() ? nullptr : &*left;
}

bool areRivals(PracticePlayer& one, PracticePlayer& other) { // in the war over the territories
    PracticeGuild *own = practiceGuild(one), *his = practiceGuild(other);
    return own && his && practiceWarRival(one.server, own->id) == his->id;
}
// Unlike knownIn, this asks only whether he has left, not whether a figure still fights in his
// name.
bool wasIn(const PracticeFight& fight, PracticePlayer& player) {
    return std::ranges::count(fight.gone, player.role.playerId, &PracticeFighter::playerId) > 0;
}

bool isAlive(const ObjRecord& obj) { return obj.status != ObjStatus::DEAD; }
// Foes that the server plays stand among the monsters as well, so a copy is empty only when they
// have fallen, too.
int left(const PracticeScene& scene, bool onlyBosses) {
    return int(std::ranges::count_if(scene.monsters, [&](const auto& entry) {
        return isAlive(entry.second) && (!onlyBosses || ObjType::isBoss(entry.second.objType));
    }));
}

bool isInView(PracticePlayer& player, const ObjRecord& monster) {
    MapPos at = practicePosition(player);
    float view = PracticeFightRules::of(fightOf(player).copyType).view;
    // A view of 0 means that the whole copy can be seen.
    return !view || distance({at.x, at.y}, {monster.pos.x, monster.pos.y}) < view;
}

void tellState(PracticePlayer& player) {
    const PracticeFight& fight = fightOf(player);
    const WorldConfig* scene = cfgOf(player);
    // In a Tower copy the client gets the floor as its wave. A fight that is over shows 0 seconds,
    // whatever secondsLeft still holds.
    player.send(GCGetCopyInfoRsp{.copyId = fight.copyId,
                                 .wave = fight.copyType == Tower && scene ? scene->floor : fight.wave,
                                 .monsterCount = left(sceneOf(player), false),
                                 .bossCount = left(sceneOf(player), true),
                                 .time = fight.isOver ? 0 : std::max(0, fight.secondsLeft)});
}

// ---- who is there

// Where those stand whom the server plays, so that each can be seen.
MapPos inLine(float x, std::size_t number) { return {x + 90 * float(number), 520 + 70 * float(number % 5)}; }

// Builds the list of fighters for a new fight. Real players take the places of figures: with rules
// for 4 helpers and 4 foes, one mate and one opponent leave 3 and 3 to the server.
void addFighters(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    const PracticeFightRules& rules = PracticeFightRules::of(fight.copyType);
    const RoleRecord& role = player.role;
    int own = sideOf(player), helpers = rules.helpers, foes = rules.foes;
    auto campOf = [&](std::size_t number) {
        return rules.camps.empty() ? 0 : rules.camps[number % rules.camps.size()];
    };
    // The player himself comes first in his own list. Much of this code relies on it when it reads
    // fighters.front() for his camp, deaths and score.
    fight.fighters = {{role.playerId, role.roleName, role.career, role.level, role.power, own ? own : campOf(0)}};
    for (const auto& [playerId, side] : sceneOf(player).sides) {
        if (playerId == role.playerId) continue;
        RoleRecord other = practiceRole(player.server, playerId);
        // May fall below zero when more real players are there than the rules provide for; the
        // call for the figures cuts it off.
        --(side == own ? helpers : foes);
        fight.fighters.push_back({playerId, other.roleName, other.career, other.level, other.power, side});
        // An empty objId marks a friend and a filled one a foe, here and wherever the list is
        // read. Real players carry their plain id, figures an "m" before it.
        if (side != own) fight.fighters.back().objId = playerId;
    }
    // How many hostile camps there are. With three camps it is 2, and the foes alternate between
    // the second and the third.
    std::size_t others = std::max<std::size_t>(2, rules.camps.size()) - 1, number = 0;
    // The chosen rival is taken out of the record, so he is met in this fight and not again in the
    // next.
    RoleRecord rival = std::exchange(player.data<PracticeRival>().role, {});
    for (PracticeFighter& figure : practiceFigures(role, std::max(0, helpers), std::max(0, foes))) {
        bool isFoe = !figure.objId.empty();
        if (isFoe && !rival.playerId.empty()) {
            figure = {rival.playerId, rival.roleName, rival.career, rival.level, rival.power};
            // Emptying the id after its use makes the rival replace the first foe only; the other
            // foes keep their own names.
            figure.objId = "m" + std::exchange(rival.playerId, {});
        }
        figure.camp = isFoe ? campOf(1 + number % others) : fight.fighters.front().camp;
        fight.fighters.push_back(figure);
        // The number also grows for helpers, who have no object in the scene. Number 6 stands at x
        // 1000 + 540 and y 520 + 70.
        MapPos at = inLine(1000, number++);
        if (!isFoe || sceneOf(player).monsters.contains(figure.objId)) continue; // or a companion has met him already
        practiceFoe(player, figure, at);
    }
    if (!own && !rules.camps.empty()) player.setProp(RoleProp::camp, rules.camps.front());
}

// He comes, and who has played him goes.
void takePlace(PracticePlayer& player, PracticeFighter himself) {
    // The id under which the server has played him. Its object must go, or he would stand there
    // twice.
    const ObjId figure = "m" + himself.playerId;
    PracticeScene& scene = sceneOf(player);
    // A figure that lies dead or waits to come back is forgotten as well, so that it can't rise
    // beside the real player.
    for (auto* all : {&scene.lying, &scene.away}) all->erase(figure);
    scene.angry.erase(figure);
    if (scene.monsters.erase(figure)) practiceTell(player, GCObjLeaveNotify{{figure}});
    forAll(player, [&](PracticePlayer& one) {
        PracticeFight& fight = fightOf(one);
        // Older entries are removed first, which keeps one entry for each player in every list.
        for (auto* all : {&fight.fighters, &fight.gone})
            std::erase_if(*all, [&](const PracticeFighter& other) { return other.playerId == himself.playerId; });
        // Whether he is a friend or a foe depends on who looks, so it is set anew for each player
        // in the copy.
        himself.objId = sideOf(one) == himself.camp ? "" : himself.playerId;
        // In front of his own list and at the end of the others', as front() has to stay the owner
        // of each list.
        fight.fighters.insert(&one == &player ? fight.fighters.begin() : fight.fighters.end(), himself);
    });
}

// A battle that others fight already: he finds it as it stands, and they find him in it. Whom the server plays on their
// side he has to meet first.
void join(PracticePlayer& player, const PracticeFight& going) {
    // The whole fight is copied first. What belongs to one player alone, such as the bosses seen
    // and the things picked up, is cleared afterwards.
    PracticeFight& fight = fightOf(player) = going;
    player.data<PracticeRival>() = {};
    fight.seen.clear(), fight.picked.clear();
    for (const PracticeBoss& boss : practiceBosses(player))
        if (!boss.backIn) fight.seen.insert(boss.objId); // as he came in
    const RoleRecord& role = player.role;
    int own = sideOf(player);
    std::size_t number = 0;
    for (PracticeFighter& other : fight.fighters) {
        if (!own) break; // it was his alone
        bool isPlayer = sceneOf(player).sides.contains(other.playerId);
        // The copied list shows friend and foe as its former owner saw them, and has to be turned
        // to this player's side.
        other.objId = other.camp == own ? "" : isPlayer ? other.playerId : "m" + other.playerId;
        // Figures that were helpers for the other side had no object so far; as foes they need one
        // to be struck.
        if (!other.objId.empty() && !isPlayer && !sceneOf(player).monsters.contains(other.objId))
            practiceFoe(player, other, inLine(600, number++));
    }
    PracticeFighter himself{role.playerId, role.roleName, role.career, role.level, role.power, own};
    // Read before takePlace() below, which removes the old entry together with its score.
    if (const PracticeFighter* before = knownIn(fight, role.playerId))
        himself.score = before->score, himself.kills = before->kills, himself.deaths = before->deaths;
    for (PracticeFighter& other : fight.gone) other.objId = other.camp == own ? "" : other.playerId;
    takePlace(player, himself);
    tellState(player);
}

// With the wounds that others have given to its bosses. His time there and what it brings him are his own.
PracticeFight openedTo(PracticePlayer& player, PracticeFight going) {
    // His own clock is kept, because join() copies everything from the fight that it is given.
    going.secondsLeft = fightOf(player).secondsLeft;
    going.fallen = 0, going.exp = going.tael = 0;
    for (const PracticeBoss& boss : practiceBosses(player))
        if (boss.backIn) going.hurts.erase(boss.monsterId); // he has come too late for it
    return going;
}

// The bosses stand in the first group and come with the last wave.
void placeWave(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    const WorldConfig* scene = cfgOf(player);
    if (!scene) return;
    // With maxwave 3, waves 1 and 2 bring lesser monsters and wave 3 brings them together with the
    // bosses. Where bosses are called, no wave counts as the last and none is placed here.
    bool isLast = fight.wave >= scene->maxwave && !PracticeFightRules::of(fight.copyType).isCalled;
    for (const auto& group : scene->monsterpos)
        for (const auto& [kind, places] : group)
            for (const MapPos& place : places)
                if (isLast || !ObjType::isBoss(kind)) {
                    ObjRecord& monster = practicePlace(player, "", kind, place);
                    // A boss that fell during an earlier visit is placed dead with the seconds
                    // that remain, so leaving and coming back doesn't wake it.
                    if (int backIn = practiceBossBackIn(player.server, sceneOf(player).sceneId, kind)) {
                        monster.hp = 0, monster.status = ObjStatus::DEAD;
                        sceneOf(player).away[monster.objId] = backIn;
                    } else if (practiceFightSees(player, monster)) {
                        practiceShow(player, monster);
                    }
                }
}

// He meets far bosses as he walks up to them, and leaves them behind him. Those of the field forget him then.
void updateView(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    if (!PracticeFightRules::of(fight.copyType).view) return;
    for (const auto& [id, monster] : sceneOf(player).monsters) {
        if (!ObjType::isBoss(monster.objType) || !isAlive(monster)) continue;
        bool isSeen = isInView(player, monster);
        // Messages go out only when he crosses the edge of the view, not in every second that he
        // spends on one side of it.
        if (isSeen == fight.seen.contains(id)) continue;
        if (isSeen) {
            fight.seen.insert(id), player.send(GCObjEnterNotify{{}, {monster}, {}});
            continue;
        }
        fight.seen.erase(id), player.send(GCObjLeaveNotify{{id}});
        // Each player holds a list of wounds of his own, so his share has to be removed from all
        // of them.
        if (fight.copyType == BOSS53 || fight.copyType == BOSS54 || fight.copyType == BOSS55)
            forAll(player, [&](auto& one) { fightOf(one).hurts[monster.objType].erase(player.role.playerId); });
    }
}

void nextWave(PracticePlayer& player) {
    int wave = ++fightOf(player).wave;
    // Every fight counts its own waves, and the shared scene keeps the highest one placed. Whoever
    // gets there second finds it raised and places nothing.
    if (sceneOf(player).wave < wave) sceneOf(player).wave = wave, placeWave(player); // once for all who are there
    tellState(player);
}

void onCleared(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    const WorldConfig* scene = cfgOf(player);
    const CopyConfig* copy = require<CopyConfig>().find(fight.copyId);
    // Three ways lead on from here: the next wave is scheduled, a floor of the tower is finished,
    // or the fight is won.
    forAll(player, practiceWaveDone);
    if (scene && fight.wave < scene->maxwave) {
        // Milliseconds become seconds. At least 1 is needed, since 500 / 1000 would give 0, which
        // means that no wave is due.
        forAll(player, [&](auto& one) { fightOf(one).untilWave = std::max(1, scene->brushtime / 1000); });
    } else if (fight.copyType == Tower && copy && copy->sceneList.back() != sceneOf(player).sceneId) {
        fight.isOver = true; // of this floor
        tellState(player);
        practiceFloorDone(player);
        player.send(GCSceneFinishNotify{});
    } else {
        practiceEndFight(player, true);
    }
}

void credit(PracticePlayer& player, const PlayerId& playerId, int score, int kills) {
    forAll(player, [&](auto& one) {
        for (PracticeFighter& fighter : fightOf(one).fighters)
            if (fighter.playerId == playerId) fighter.score += score, fighter.kills += kills;
    });
}
// Wounds are kept by kind of monster, so two bosses of the same kind share one list.
void countHurt(PracticePlayer& player, std::uint32_t bossType, const PlayerId& playerId, std::int64_t hurt) {
    forAll(player, [&](auto& one) { fightOf(one).hurts[bossType][playerId] += hurt; });
}
// The last killer is remembered with the victim, besides the count of deaths.
void countDeath(PracticePlayer& player, const PlayerId& playerId, const PlayerId& killer) {
    forAll(player, [&](auto& one) {
        for (PracticeFighter& fighter : fightOf(one).fighters)
            if (fighter.playerId == playerId) ++fighter.deaths, fighter.killer = killer;
    });
}

// Those whom the server plays hurt the bosses, which leaves the last blow to the players, and win and lose among
// themselves.
void playOthers(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    std::vector<ObjRecord*> bosses;
    for (auto& [id, monster] : sceneOf(player).monsters)
        if (isAlive(monster) && ObjType::isBoss(monster.objType) &&
            (!monster.camp || monster.camp != fight.fighters.front().camp)) // their own flag stands there, too
            bosses.push_back(&monster);
    // Starts at 1 to leave out the player himself, who stands at 0.
    for (std::size_t i = 1; i < fight.fighters.size(); ++i) {
        const PracticeFighter& other = fight.fighters[i];
        // Real players act for themselves, and a figure is idle in two of three seconds on
        // average.
        if (sceneOf(player).sides.contains(other.playerId) || randomInt(1, HelperChance) != 1) continue;
        if (other.objId.empty() && !bosses.empty()) {
            ObjRecord& boss = *bosses[i % bosses.size()];
            // Later figures strike harder: with 100000 life the third deals 1 + 1200. The other
            // bound stops them at 5001, a twentieth of the life and 1, so bosses don't fall to
            // figures.
            std::int64_t hurt = std::min(boss.hp - 1 - boss.maxHp / LeftToPlayers,
                                         1 + std::int64_t(double(boss.maxHp) * HelperHurt * double(i)));
            if (hurt <= 0) continue;
            boss.hp -= hurt;
            countHurt(player, boss.objType, other.playerId, hurt);
            practiceTell(player, GCPlayerAttrBroadcast{boss.objId, {{RoleProp::hp, boss.hp}}});
        }
        // Kills among figures happen only where camps keep scores, once in ten strikes. Small
        // points of 0 to 3 are given in every fight.
        bool kills = !fight.campScores().empty() && randomInt(1, 10) == 1;
        credit(player, other.playerId, randomInt(0, 3) + (kills ? KillScore : 0), kills);
    }
}

const PracticeFighter* findFoe(const PracticeFight& fight) {
    auto foe = std::ranges::find_if(fight.fighters, [](const PracticeFighter& one) { return !one.objId.empty(); });
    return foe == fight.fighters.end() ? nullptr : &*foe;
}

// Who has lost his connection in it and is still away comes back to the town.
void sendHome(PracticeServer& server, const PracticeFight& fight) {
    for (const PracticeFighter& one : fight.everybody()) {
        // Those who are still known to the fight but not online are meant; whoever is connected is
        // left where he stands.
        if (!knownIn(fight, one.playerId) || server.player(one.playerId)) continue;
        PracticeRole* away = server.roleOf(one.playerId);
        // He may have got elsewhere in the meantime, and then his place isn't touched.
        if (!away || away->role.baseAttr[RoleProp::copyId] != fight.copyId) continue;
        away->role.baseAttr[RoleProp::copyId] = 0;
        away->role.baseAttr[RoleProp::sceneId] = RoastID;
        away->battle[RoleProp::hp] = away->battle[RoleProp::maxHp];
    }
}

void endFor(PracticePlayer& player, bool isWon) {
    PracticeFight& fight = fightOf(player);
    // The exchange marks the fight as over and tells whether it already was, so a second call
    // gives no second result.
    if (!fight.copyId || std::exchange(fight.isOver, true)) return;
    sendHome(player.server, fight);
    sceneOf(player).angry.clear();
    tellState(player); // its clock has stopped
    practiceDid(player, Deed::fought(fight.copyType));
    // An end registered for this very copy goes before one for its kind. Without either, the
    // common result is shown.
    for (int key : {fight.copyId, fight.copyType})
        if (auto* end = PracticeFightEnd::of(key)) return end(player, fight, isWon);
    practiceCopyResult(player, fight, isWon);
}

std::map<int, PracticeFightEnd::End>& ends() {
    // Built at first use, because PracticeFightEnd objects may register before the static objects
    // of this file exist.
    static std::map<int, PracticeFightEnd::End> all;
    return all;
}

} // namespace

// A kind without a row in the table gets the default values, so callers needn't check for a
// missing one.
const PracticeFightRules& PracticeFightRules::of(int copyType) {
    static const PracticeFightRules usual;
    auto found = std::ranges::find(Rules, copyType, &PracticeFightRules::copyType);
    return found == Rules.end() ? usual : *found;
}

// Takes the number of a copy as well as of a kind, as both are looked up in the same map. A later
// registration for a number replaces the earlier one.
PracticeFightEnd::PracticeFightEnd(int copyType, End end) { ends()[copyType] = end; }
PracticeFightEnd::End PracticeFightEnd::of(int copyType) {
    auto found = ends().find(copyType);
    return found == ends().end() ? nullptr : found->second;
}

ObjRecord& practiceFoe(PracticePlayer& player, const PracticeFighter& foe, MapPos at) {
    ObjRecord& obj = practicePlace(player, foe.objId, FoeKind, at);
    obj.objName = foe.roleName, obj.level = foe.level, obj.camp = foe.camp;
    obj.career = foe.career, obj.looks = practiceRole(player.server, foe.playerId).looks;
    obj.power = foe.power;
    practiceGiveLife(player, obj);
    // Comes last, when name, camp and life are set, so that the client doesn't get a half-made
    // foe.
    practiceShow(player, obj);
    return obj;
}

// Levels lie around the player's own: at level 50 the first figure has 48, the third 50 and the
// ninth 56. If more are asked for than there are names, foes are the ones that fall away.
std::vector<PracticeFighter> practiceFigures(const RoleRecord& role, int helpers, int foes) {
    std::vector<PracticeFighter> all;
    int count = std::min(helpers + foes, int(std::size(Others)));
    for (int i = 0; i < count; ++i)
        all.push_back({.playerId = Others[i].id,
                       .roleName = Others[i].name,
                       .career = Others[i].career,
                       .level = role.level + i - 2,
                       .power = practiceUsualPower(role.level + i - 2),
                       .objId = i < helpers ? "" : std::string("m") + Others[i].id});
    return all;
}

// ---- what the panels show

std::vector<PracticeFighter> PracticeFight::everybody() const {
    std::vector<PracticeFighter> all = fighters;
    all.insert(all.end(), gone.begin(), gone.end());
    return all;
}

std::vector<PracticeFighter> PracticeFight::ranking() const {
    std::vector<PracticeFighter> sorted = fighters;
    // A stable sort keeps the order of the list for equal scores, so the owner comes first among
    // his equals.
    std::ranges::stable_sort(sorted, std::greater(), &PracticeFighter::score);
    return sorted;
}

std::map<int, int> PracticeFight::campScores() const {
    std::map<int, int> scores;
    // Those who have gone still count for their camp. Without camps the map stays empty, which
    // playOthers takes as a sign that there are no scores to fight for.
    for (const PracticeFighter& fighter : everybody())
        if (fighter.camp) scores[fighter.camp] += fighter.score;
    return scores;
}

std::vector<HurtRow> PracticeFight::hurtList(std::uint32_t monsterId) const {
    std::vector<HurtRow> rows;
    auto found = hurts.find(monsterId);
    if (found == hurts.end()) return rows;
    double all = 0;
    // The sum includes those who have left, but only present fighters get a row. With wounds of
    // 300 and 100 the shares are .75 and .25, and if the second has gone, the first still shows
    // .75.
    for (const auto& [id, hurt] : found->second) all += double(hurt);
    for (const PracticeFighter& fighter : fighters)
        if (auto own = found->second.find(fighter.playerId); own != found->second.end())
            rows.push_back({fighter.playerId, fighter.roleName, double(own->second) / std::max(1., all)});
    std::ranges::stable_sort(rows, std::greater(), &HurtRow::hurt);
    return rows;
}

std::vector<PracticeBoss> practiceBosses(PracticePlayer& player) {
    const PracticeScene& scene = sceneOf(player);
    std::vector<PracticeBoss> bosses;
    for (const auto& [id, monster] : scene.monsters) {
        if (!ObjType::isBoss(monster.objType)) continue;
        auto away = scene.away.find(id);
        // 0 means alive, -1 fallen for good, and more than 0 the seconds until it returns.
        int backIn = isAlive(monster) ? 0 : away == scene.away.end() ? -1 : away->second;
        bosses.push_back({monster.objType, id, monster.objName, double(monster.hp) / double(monster.maxHp), backIn});
    }
    return bosses;
}

int practiceBossBackIn(PracticeServer& server, int sceneId, std::uint32_t monsterId) {
    const auto& backAt = server.common.data<FallenBosses>().backAt;
    auto fallen = backAt.find({sceneId, monsterId});
    // Rounded up, so 2.3 seconds count as 3 and the boss isn't said to be back too early. Times in
    // the past give 0.
    return fallen == backAt.end() ? 0 : std::max(0, clampTo<int>(std::ceil(fallen->second - the<Clock>().now())));
}

PracticeBoss practiceBossInView(PracticePlayer& player) {
    const PracticeScene& scene = sceneOf(player);
    PracticeBoss near;
    for (const PracticeBoss& boss : practiceBosses(player)) {
        if (boss.backIn || !isInView(player, scene.monsters.at(boss.objId))) continue;
        // A boss that he has already struck goes before others in view. Failing that, the first
        // living one is taken, and without any the result has a monsterId of 0.
        if (fightOf(player).hurts[boss.monsterId].contains(player.role.playerId)) return boss;
        if (!near.monsterId) near = boss;
    }
    return near;
}

// ---- what happens

// Where he doesn't see them all, bosses are shown as he comes near.
bool practiceFightSees(PracticePlayer& player, const ObjRecord& monster) {
    return !PracticeFightRules::of(fightOf(player).copyType).view || !ObjType::isBoss(monster.objType);
}

// Called when the scene and its sides are set. It tries a fight that others have going, then one
// left behind, and only then starts anew with figures.
void practiceBeginFight(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player) = {.copyId = sceneOf(player).copyId};
    const CopyConfig* copy = require<CopyConfig>().find(fight.copyId);
    const WorldConfig* scene = cfgOf(player);
    if (!copy || !scene) return;
    fight.copyType = copy->copyType;
    // An activity's copy closes with it.
    int open = PracticeFightRules::of(fight.copyType).isAllDay
                   ? 0
                   : std::max(practiceActTime(fight.copyId), practiceSiegeTime(player.server, fight.copyId));
    // With 600 seconds left of the activity and a copyTime of 1800, the fight gets 600. An open of
    // 0 means that no activity limits it.
    fight.secondsLeft = open > 0 ? std::min(open, copy->copyTime) : copy->copyTime;
    if (auto others = practiceOthersIn(player); !others.empty()) {
        PracticeCompany company = companyIn(fight.copyType);
        // Any companion will do as the source, since shared scores and wounds are written to
        // everybody's fight.
        if (company == Open) return join(player, openedTo(player, fightOf(*others.front())));
        if (const PracticeFight& going = fightOf(*others.front());
            company == Battle || (company == Own && wasIn(going, player)))
            return join(player, going);
    }
    if (LeftBattle* left = leftBattle(player, fight.copyId)) {
        // At least 1, because the hook takes 0 as a fight without a clock and would leave it
        // running.
        int secondsLeft = std::max(1, clampTo<int>(left->endsAt - the<Clock>().now() + 1));
        // The shorter of the two counts, so a battle taken up again can't outlast the activity. A
        // copy without a time limit has 0 here and stays without one.
        left->fight.secondsLeft = std::min(fight.secondsLeft, secondsLeft);
        join(player, left->fight);
        // Set after join() has read the battle. It is marked as ended, since the player now
        // carries it on himself.
        left->endsAt = 0;
        return;
    }
    fight.untilWave = std::max(0, scene->delayTime / 1000);
    // Progress is taken up where it stopped: 2 waves done make the next one the third. With all 5
    // of 5 done the value is held at 4, so that the last wave is fought again.
    fight.wave = std::clamp(practiceWavesDone(player), 0, std::max(0, scene->maxwave - 1));
    addFighters(player);
    // With a delay the hook counts down to the first wave; without one it would wait for nothing,
    // so the wave is started here.
    if (fight.untilWave == 0) nextWave(player);
}

// What a boss is worth, where the scene tells it.
static int bossScore(PracticePlayer& player, std::uint32_t type) {
    if (const WorldConfig* scene = cfgOf(player))
        for (const auto& boss : scene->clientMonsterList)
            if (boss.objType == type && boss.score) return boss.score;
    // A score of 0 in the scene's list is passed over as well and ends up here.
    return BossScore;
}

// The last blow counts only for the life that was left: 500 damage on 120 life is 120. So this has
// to be called before the damage is taken from the monster.
void practiceFightHurt(PracticePlayer& player, const ObjRecord& monster, std::int64_t damage) {
    if (ObjType::isBoss(monster.objType) || PracticeFightRules::of(fightOf(player).copyType).countsAll)
        countHurt(player, monster.objType, player.role.playerId, std::min(damage, monster.hp));
}

// Tells in how many seconds it stands again.
int practiceFightKill(PracticePlayer& player, const ObjRecord& fallen) {
    PracticeFight& fight = fightOf(player);
    const PracticeFightRules& rules = PracticeFightRules::of(fight.copyType);
    if (fight.isOver) return 0;
    bool isBoss = ObjType::isBoss(fallen.objType), isFoe = ObjType::isImage(fallen.objId);
    // The boss leaves every player's list of seen ones, so updateView can show it anew when it
    // returns.
    forAll(player, [&](auto& one) { ++fightOf(one).fallen, fightOf(one).seen.erase(fallen.objId); });
    int score = isBoss ? bossScore(player, fallen.objType) : isFoe ? KillScore : 1;
    credit(player, player.role.playerId, score, isFoe);
    // The first letter of a figure's object id is cut off to get the player id under which it is
    // listed.
    if (isFoe) countDeath(player, fallen.objId.substr(1), player.role.playerId);
    forAll(player, tellState);
    // left() goes by the status, so the fallen one must be marked DEAD before this method is
    // called, or the last monster wouldn't clear the copy. Endless copies aren't cleared this way.
    if (!rules.isEndless && left(sceneOf(player), false) == 0) onCleared(player);
    return isFoe ? rules.foeBack : isBoss ? rules.bossBack : rules.monsterBack;
}

int practiceFightTime(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    const CopyConfig* copy = require<CopyConfig>().find(fight.copyId);
    if (!copy || copy->secondType != sec_matrix || fight.isOver) return 0;
    // Starts the clock again at the full copyTime and returns it in milliseconds, 180 seconds as
    // 180000. Other copies get 0 and keep their clock.
    return (fight.secondsLeft = copy->copyTime) * 1000;
}

void practiceFightPick(PracticePlayer& player, ItemId item) { fightOf(player).picked.push_back({item, 1, 0}); }

void practiceFightDeath(PracticePlayer& player, const ObjRecord& killer) {
    PracticeFight& fight = fightOf(player);
    if (!fight.copyId || fight.isOver || fight.fighters.empty()) return;
    // The killer may be a figure, a player or a monster. For a monster the id matches no fighter,
    // and the credit below changes nothing.
    PlayerId killerId = ObjType::isImage(killer.objId) ? killer.objId.substr(1) : killer.objId;
    countDeath(player, player.role.playerId, killerId);
    credit(player, killerId, KillScore, 1);
    int lives = PracticeFightRules::of(fight.copyType).lives;
    // Has to follow countDeath, which raises the number compared here. With one life the first
    // death loses the fight.
    if (lives && fight.fighters.front().deaths >= lives) practiceEndFight(player, false);
}

// Gives the other player only if he can be struck now: on another side, online, in the same scene
// and alive, with the fight still going.
PracticePlayer* practiceRival(PracticePlayer& player, const ObjId& id) {
    const auto& sides = sceneOf(player).sides;
    auto side = sides.find(id);
    if (side == sides.end() || side->second == sideOf(player) || fightOf(player).isOver) return nullptr;
    PracticePlayer* rival = player.server.player(id);
    return rival && rival->shares<PracticeScene>(player) && rival->prop(RoleProp::hp) > 0 ? rival : nullptr;
}

bool practiceMeets(PracticePlayer& player, PracticePlayer& other, int copyId) {
    const CopyConfig* copy = require<CopyConfig>().find(copyId);
    // A number that the table doesn't know is refused, except 0, which stands for no copy at all.
    if (!copy) return copyId == 0;
    const PracticeFightRules& rules = PracticeFightRules::of(copy->copyType);
    if (rules.company != Place && fightOf(other).isOver) return false;
    if (copy->copyType == PeakBattle) return practicePeakMeets(player, other);
    // Fights of one's own are closed to strangers. Only somebody who has left this one and is
    // still on record in the copy gets in again.
    if (rules.company == Own) return player.prop(RoleProp::copyId) == copyId && wasIn(fightOf(other), player);
    return !rules.isGuilds || isSameGuild(player, other) || (copy->copyType == Ligeance && areRivals(player, other));
}

// Who comes back fights on the side that he was on, and who comes second beside his guild, or in a siege between
// servers beside everybody from here.
void practiceTakeSide(PracticePlayer& player, PracticePlayer& there) {
    const PracticeFight& fight = fightOf(there);
    const PracticeFightRules& rules = PracticeFightRules::of(fight.copyType);
    // His old camp is restored, so practiceBeginFight finds him on the side where he fought.
    if (const PracticeFighter* he = knownIn(fight, player.role.playerId); he && rules.company == Own)
        sceneOf(there).sides[player.role.playerId] = he->camp;
    if (rules.company == Open)
        for (PracticePlayer* one : {&player, &there}) sceneOf(there).sides[one->role.playerId] = 0;
    // Camps can be shared out only once the fight there belongs to the present copy; before that
    // its first fighter says nothing about it.
    if (rules.company != Battle || fight.fighters.empty() || fight.copyId != sceneOf(there).copyId) return;
    int& his = sceneOf(there).sides[there.role.playerId];
    // Whoever is there first may have been without a side while he was alone. He gets the camp
    // that his fight already shows, so that the newcomer can be placed beside or against him.
    if (!his) his = fight.fighters.front().camp;
    bool isMate = fight.copyType == PeakBattle ? practicePeakMates(player, there)
                                               : isSameGuild(player, there) || practiceIsCrossCity(fight.copyId);
    // An opponent gets the other of the first two camps: with 2 and 4, he goes to 4 if the first
    // player has 2, and the other way round. Every Battle in the table therefore needs two camps
    // or more.
    int camp = isMate ? his : his == rules.camps[0] ? rules.camps[1] : rules.camps[0];
    sceneOf(there).sides[player.role.playerId] = camp;
}

// Stores copies of scene and fight when the last player goes. With comesBack he is listed as gone
// and can find the battle again; without it only those who left before him can.
static void keepBattle(PracticePlayer& player, bool comesBack) {
    constexpr int Waits = 120; // seconds, where the fight has no end
    int secondsLeft = fightOf(player).secondsLeft;
    LeftBattle left{sceneOf(player), fightOf(player), the<Clock>().now() + (secondsLeft > 0 ? secondsLeft : Waits)};
    std::erase_if(left.scene.sides, [&](const auto& one) { return !left.scene.people.contains(one.first); });
    left.scene.angry.clear();
    auto& fighters = left.fight.fighters;
    // Has to come before his entry is erased below, as it is copied from there.
    if (comesBack) left.fight.gone.push_back(fighters.front());
    left.fight.alone = std::min(left.fight.alone, 1); // whoever comes back first waits anew
    fighters.erase(fighters.begin());
    auto& all = player.server.common.data<LeftBattles>().all;
    all.insert(all.begin(), std::move(left)); // before those that he has left earlier
}

void practiceTakeUpBattle(PracticePlayer& player, int copyId) {
    const PlayerId& id = player.role.playerId;
    LeftBattle* left = leftBattle(player, copyId);
    if (!left) return;
    // Brings back the scene only; the fight follows when practiceBeginFight finds the same battle,
    // so this has to run before it. His side is set anew because it may have been removed when the
    // battle was stored.
    sceneOf(player) = left->scene;
    sceneOf(player).sides[id] = knownIn(left->fight, id)->camp;
}

// Whose last foe has gone has won, but waits for one whose connection is lost. Who comes back after that has left
// already.
void practiceFightLeave(PracticePlayer& player) {
    PracticeFight& fight = fightOf(player);
    // The times of fallen bosses are noted first, while the scene can still be read, and also when
    // the fight is over.
    if (companyIn(fight.copyType) == Open) rememberFallen(player);
    if (companyIn(fight.copyType) == Open && sceneOf(player).sides.erase(player.role.playerId))
        for (const auto& other : practiceOthersIn(player))
            std::erase_if(fightOf(*other).fighters,
                          [&player](const PracticeFighter& one) { return one.playerId == player.role.playerId; });
    if (!fight.copyId || fight.isOver || sceneOf(player).copyId != fight.copyId) return;
    auto others = practiceOthersIn(player);
    PracticeCompany company = companyIn(fight.copyType);
    bool isLost = !player.inGame && company != Place; // he hasn't left it himself
    // Nobody is left to carry it on, so it is stored if it is a Battle, if the connection was
    // lost, or if he was himself waiting for a lost rival.
    if ((company == Battle || isLost || fight.alone) && others.empty() && !fight.fighters.empty())
        return keepBattle(player, company == Battle || isLost);
    // Also ends the matter for open lands, where the side was erased above and the others have
    // been told to forget him.
    if (!sideOf(player)) return;
    sceneOf(player).sides.erase(player.role.playerId);
    if (company == Place) return; // others come and go
    for (const auto& other : others) {
        auto& fighters = fightOf(*other).fighters;
        auto he = std::ranges::find(fighters, player.role.playerId, &PracticeFighter::playerId);
        if (he == fighters.end()) continue;
        bool wasFoe = !he->objId.empty();
        fightOf(*other).gone.push_back(fight.fighters.front());
        // The entry comes from his own list, where he is no foe to himself. The other player's
        // view of him has to be put back, or awaitedRival wouldn't recognise him.
        fightOf(*other).gone.back().objId = he->objId;
        fighters.erase(he);
        // Nothing is decided when a mate goes or while another foe remains.
        if (!wasFoe || findFoe(fightOf(*other))) continue;
        // A lost connection starts the wait at its first second, while leaving on purpose gives up
        // the fight at once.
        if (isLost) fightOf(*other).alone = 1;
        else endFor(*other, true);
    }
}

void practiceEndFight(PracticePlayer& player, bool isWon) {
    int side = sideOf(player);
    // The result is given from this player's view and turned round for the other side: if he
    // loses, a foe gets false == false, which is a win.
    forAll(player, [&](auto& one) { endFor(one, (sideOf(one) == side) == isWon); });
}

// The rival whose connection is lost, while he may come back.
static const PracticeFighter* awaitedRival(PracticePlayer& player) {
    const PracticeFight& fight = fightOf(player);
    auto rival = std::ranges::find_if(fight.gone, [&](const PracticeFighter& one) {
        // He is waited for only while his saved role is still in this copy. Within the first 30
        // seconds that is enough; later he must be online again.
        PracticeRole* he = player.server.roleOf(one.playerId);
        return !one.objId.empty() && he && he->role.baseAttr[RoleProp::copyId] == fight.copyId &&
               (fight.alone <= ComesBackWithin || player.server.player(one.playerId)); // or he is on his way in
    });
    // In the last second nobody is waited for any more, so the one who stayed gets his win before
    // the clock decides.
    return fight.secondsLeft <= 1 || rival == fight.gone.end() ? nullptr : &*rival;
}

static void waitForRival(PracticePlayer& player) {
    constexpr int TellEvery = 8; // seconds
    PracticeFight& fight = fightOf(player);
    auto tell = [&](const PracticeFighter& rival, const std::string& what) {
        player.send(GCPHPMsgNotify{.message = "#7df130" + rival.roleName + "#f1c32a" + what});
    };
    if (const PracticeFighter* foe = findFoe(fight)) {
        // Ends the wait as soon as a foe is in the list again, so a later loss of connection
        // starts from the beginning.
        fight.alone = 0;
        return tell(*foe, "回来了，战斗继续");
    }
    const PracticeFighter* rival = awaitedRival(player);
    if (!rival) return practiceEndFight(player, true);
    int left = ComesBackWithin + 1 - fight.alone;
    // alone counts the seconds from 1, and the message goes out at 1, 9, 17 and 25, with 30, 22,
    // 14 and 6 seconds left.
    if (fight.alone++ % TellEvery == 1 && left > 0)
        tell(*rival, "断线了，" + std::to_string(left) + "秒内没有回来就判您获胜");
}

ZK_ON_SECOND {
    PracticeFight& fight = fightOf(player);
    if (!fight.copyId || fight.isOver) return;
    if (fight.alone) waitForRival(player);
    if (fight.isOver) return;
    if (fight.untilWave > 0 && --fight.untilWave == 0) nextWave(player);
    if (practiceLeads(player)) playOthers(player);
    updateView(player);
    if (fight.secondsLeft <= 0 || --fight.secondsLeft > 0) return;
    // A fight for scores is won by the camp that has most of them; other activities just end.
    std::map<int, int> scores = fight.campScores();
    auto best = std::ranges::max_element(scores, {}, [](const auto& entry) { return entry.second; });
    bool leads = best == scores.end() || best->first == fight.fighters.front().camp;
    endFor(player, PracticeFightRules::of(fight.copyType).isEndless && leads);
}

ZK_ANSWER(CGGetCopyInfoReq) {
    // Without a copyId no fight has begun, and the request stays without an answer.
    if (fightOf(player).copyId) tellState(player);
}

} // namespace zk
