/*
 * Once a second, for a player who leads and whose fight isn't over, sends each figure in the
 * scene's people towards its nearest living foe and lets it strike there. Two kinds of figures
 * share that map. Those whom practiceBring adds are entered in sides and do real damage; helpers
 * come from the fight's list of fighters, appear and vanish with it, and only show their blows.
 * Places and hp are kept in the leader's scene, and each change is announced.
 */
#include "base/Geometry.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/TeamCopies.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>
#include <cmath>

// People of the practice game who fight beside players: they are seen there, walk up to the monsters and strike them.
namespace zk {
namespace {

constexpr float Reach = 110, Speed = 300;  // points, and points a second
constexpr int Blows = 6, BlowsOnBoss = 70; // that a monster takes from one of them

// The server plays some on the side of the players: in battles against others, and as guests of the hot spring.
bool hasHelpers(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    return fight.copyId && (PracticeFightRules::of(fight.copyType).foes > 1 || fight.copyType == CopyDef::Spring);
}
// number counts from 1, odd ones towards larger y and even ones towards smaller. In a battle 1
// stands at y + 90 and 2 at y - 140, both at x - 50; at the spring 1 stands at x + 190, y + 110
// and 2 at x + 380, y - 110.
MapPos placeBeside(PracticePlayer& player, std::size_t number) {
    MapPos at = practicePosition(player);
    float away = float(number), side = number % 2 ? 1 : -1;
    if (player.data<PracticeFight>().copyType == CopyDef::Spring) return {at.x + 190 * away, at.y + 110 * side};
    return {at.x - 50, at.y + side * (40 + 50 * away)};
}

// Gives null when there is nobody to fight. The result points into scene.monsters, so it must not
// be used after that monster is erased.
ObjRecord* nearestFoe(PracticeScene& scene, const ObjRecord& person) {
    ObjRecord* found = nullptr;
    float best = 0;
    for (auto& [id, monster] : scene.monsters) {
        float way = distance({person.pos.x, person.pos.y}, {monster.pos.x, monster.pos.y});
        if (monster.status == ObjStatus::DEAD || (found && way >= best)) continue;
        // A monster with camp 0 is a foe to everybody; others are foes only to a different camp.
        if (monster.camp && monster.camp == person.camp) continue;
        found = &monster, best = way;
    }
    return found;
}

void countHurt(PracticePlayer& player, std::uint32_t monsterType, const PlayerId& playerId, std::int64_t hurt) {
    player.data<PracticeFight>().hurts[monsterType][playerId] += hurt;
    for (const auto& other : practiceOthersIn(player))
        other->data<PracticeFight>().hurts[monsterType][playerId] += hurt;
}

// The last blow counts for the players. Who hasn't come with them only shows here that he fights: what he achieves is
// played with the battle.
void strike(PracticePlayer& player, const ObjRecord& person, ObjRecord& monster) {
    practiceTell(player, GCUseSkillNotify{person.objId, person.career * 1000 + 1});
    if (hasHelpers(player) && !player.data<PracticeScene>().sides.contains(person.objId)) return;
    // The added 1 makes up for rounding down, so that Blows is enough: a maxHp of 600 gives 101,
    // five blows leave 95 and the sixth is the last. It also keeps the damage above 0 when maxHp
    // is very small.
    std::int64_t damage = 1 + monster.maxHp / (ObjType::isBoss(monster.objType) ? BlowsOnBoss : Blows);
    // Only the hp that is left is passed on: a last blow of 101 against 95 hp counts as 95.
    if (damage >= monster.hp) return practiceHurt(player, monster.objId, monster.hp);
    countHurt(player, monster.objType, person.objId, damage);
    monster.hp -= damage;
    practiceTell(player, GCPlayerAttrBroadcast{monster.objId, {{RoleProp::hp, monster.hp}}});
}

// Each stands at a place of his own around it.
void act(PracticePlayer& player, ObjRecord& person, ObjRecord& monster, int number) {
    constexpr float Near = 15;
    // 2.4 radians are about 137 degrees, which spreads successive numbers around the monster
    // without any of the first few sharing a place.
    float turn = 2.4f * float(number);
    Point from{person.pos.x, person.pos.y},
        to = Point{monster.pos.x, monster.pos.y} + Point{std::cos(turn), std::sin(turn)} * Reach;
    float way = distance(from, to);
    if (way <= Near) return strike(player, person, monster);
    // One call stands for one second, so a step is at most Speed. From 450 points away he goes
    // 300, then 150, and strikes on the third call if the monster stays. way is greater than Near
    // here, so this can't divide by 0.
    Point step = from + (to - from) * (std::min(Speed, way) / way);
    practiceTell(player, GCObjMoveNotify{person.objId, person.pos, {step.x, step.y}, int(Speed), {}});
    person.pos = {step.x, step.y};
}

void showHelpers(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    PracticeScene& scene = player.data<PracticeScene>();
    auto isHelper = [&](const PracticeFighter& one) {
        return one.objId.empty() && one.playerId != player.role.playerId && !scene.sides.contains(one.playerId) &&
               !scene.monsters.contains("m" + one.playerId);
    };
    std::set<PlayerId> helpers;
    GCObjEnterNotify entered;
    for (const PracticeFighter& one : fight.fighters) {
        if (!isHelper(one)) continue;
        // This comes before the check for those already there, or they would be taken for gone
        // further down. It also makes size() 1 for the first helper.
        helpers.insert(one.playerId);
        if (scene.people.contains(one.playerId)) continue;
        RoleRecord role{.playerId = one.playerId,
                        .roleName = one.roleName,
                        .career = one.career,
                        .level = one.level,
                        .power = one.power};
        entered.playerList.push_back(scene.people[one.playerId] =
                                         practiceFigure(role, placeBeside(player, helpers.size()), one.camp));
    }
    GCObjLeaveNotify left;
    // The loop goes through a copy because it erases from scene.people itself.
    for (const auto& [id, person] : std::map(scene.people))
        if (!scene.sides.contains(id) && !helpers.contains(id)) left.objList.push_back(id), scene.people.erase(id);
    if (!left.objList.empty()) practiceTell(player, left);
    if (!entered.playerList.empty()) practiceTell(player, entered);
}

} // namespace

ObjRecord practiceFigure(const RoleRecord& role, MapPos pos, int camp) {
    return {.objId = role.playerId,
            .objName = role.roleName,
            .pos = pos,
            .speed = int(Speed),
            .camp = camp,
            .level = role.level,
            .hp = 9000,
            .maxHp = 9000,
            .career = role.career,
            .power = role.power,
            .looks = role.looks};
}

// players must not be empty. The people stand in the scene of the first player, while the fight of
// each player gets them as fighters.
void practiceBring(const std::vector<PracticePlayer*>& players, const std::vector<PlayerId>& people) {
    PracticePlayer& first = *players.front();
    PracticeScene& scene = first.data<PracticeScene>();
    std::vector<PracticeFighter> fighters;
    GCObjEnterNotify entered;
    for (const PlayerId& id : people) {
        RoleRecord role = practicePerson(practicePersonNumber(id));
        MapPos at = practicePosition(first);
        // Two people brought into a scene without others come to stand on either side of the
        // player.
        at.y += scene.people.empty() ? 90 : -90;
        // This has to be set before the lists of fighters are thinned out below, since only those
        // in sides stay. It also makes the blows of these people count in strike.
        scene.sides[id] = PracticeTeamSide;
        scene.people[id] = practiceFigure(role, at, PracticeTeamSide);
        entered.playerList.push_back(scene.people[id]);
        fighters.push_back({id, role.roleName, role.career, role.level, role.power, PracticeTeamSide});
    }
    practiceTell(first, entered);
    for (PracticePlayer* player : players) { // nobody else helps them
        auto& all = player->data<PracticeFight>().fighters;
        std::erase_if(all, [&](const PracticeFighter& one) { return !scene.sides.contains(one.playerId); });
        all.insert(all.end(), fighters.begin(), fighters.end());
    }
}

ZK_ON_SECOND {
    PracticeScene& scene = player.data<PracticeScene>();
    if (player.data<PracticeFight>().isOver || !practiceLeads(player)) return;
    if (hasHelpers(player)) showHelpers(player);
    int number = 0;
    for (auto& [id, person] : scene.people)
        if (ObjRecord* monster = nearestFoe(scene, person)) act(player, person, *monster, number++);
}

} // namespace zk
