#include "base/Geometry.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/TeamCopies.h"
#include "protocol/Combat.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// People of the practice game who have come into a copy with players: they are seen there, walk up to its monsters and
// strike them.
namespace zk {
namespace {

constexpr float Reach = 110, Speed = 300;  // points, and points a second
constexpr int Blows = 6, BlowsOnBoss = 70; // that a monster takes from one of them

ObjRecord* nearest(PracticeScene& scene, const MapPos& from) {
    ObjRecord* found = nullptr;
    float best = 0;
    for (auto& [id, monster] : scene.monsters) {
        float way = distance({from.x, from.y}, {monster.pos.x, monster.pos.y});
        if (monster.status == ObjStatus::DEAD || (found && way >= best)) continue;
        found = &monster, best = way;
    }
    return found;
}

void countHurt(PracticePlayer& player, std::uint32_t monsterType, const PlayerId& playerId, std::int64_t hurt) {
    player.data<PracticeFight>().hurts[monsterType][playerId] += hurt;
    for (const auto& other : practiceOthersIn(player))
        other->data<PracticeFight>().hurts[monsterType][playerId] += hurt;
}

// The last blow counts for the players.
void strike(PracticePlayer& player, const ObjRecord& person, ObjRecord& monster) {
    practiceTell(player, GCUseSkillNotify{person.objId, person.career * 1000 + 1});
    std::int64_t damage = 1 + monster.maxHp / (ObjType::isBoss(monster.objType) ? BlowsOnBoss : Blows);
    if (damage >= monster.hp) return practiceHurt(player, monster.objId, monster.hp);
    countHurt(player, monster.objType, person.objId, damage);
    monster.hp -= damage;
    practiceTell(player, GCPlayerAttrBroadcast{monster.objId, {{RoleProp::hp, monster.hp}}});
}

void act(PracticePlayer& player, ObjRecord& person, ObjRecord& monster) {
    Point from{person.pos.x, person.pos.y}, to{monster.pos.x, monster.pos.y};
    float way = distance(from, to);
    if (way <= Reach) return strike(player, person, monster);
    Point step = from + (to - from) * (std::min(Speed, way - Reach + 10) / way);
    practiceTell(player, GCObjMoveNotify{person.objId, person.pos, {step.x, step.y}, int(Speed), {}});
    person.pos = {step.x, step.y};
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

void practiceBring(const std::vector<PracticePlayer*>& players, const std::vector<PlayerId>& people) {
    PracticePlayer& first = *players.front();
    PracticeScene& scene = first.data<PracticeScene>();
    std::vector<PracticeFighter> fighters;
    GCObjEnterNotify entered;
    for (const PlayerId& id : people) {
        RoleRecord role = practicePerson(practicePersonNumber(id));
        MapPos at = practicePosition(first);
        at.y += scene.people.empty() ? 90 : -90;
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
    if (scene.people.empty() || player.data<PracticeFight>().isOver || !practiceLeads(player)) return;
    for (auto& [id, person] : scene.people)
        if (ObjRecord* monster = nearest(scene, person.pos)) act(player, person, *monster);
}

} // namespace zk
