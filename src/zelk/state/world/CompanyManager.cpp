/*
 * Keeps walks in step between this client and the server. The hero's own go out through
 * tellWalk(), which remembers the last goal and when it was told, while notices about others are
 * turned into walking, stopping or a jump of their figures. Skill notices only leave the time of
 * the last monster's cast.
 */
#include "state/world/CompanyManager.h"

#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(CompanyManager)

namespace {

constexpr float FarOff = 150, Near = 40; // between where somebody is and is seen
constexpr float LongestWay = 1e6f;
constexpr double TellAgain = 1; // second

} // namespace

void CompanyManager::registerAll(bool isRegister) {
    registerCmd(&CompanyManager::onGCObjMoveNotify, isRegister);
    registerCmd(&CompanyManager::onGCUseSkillNotify, isRegister);
}

void CompanyManager::tellWalk(Point from, Point to, int speed) {
    double now = the<Clock>().running();
    const Hero* hero = the<WorldManager>().getHero();
    // A new goal less than 40 from the last one is held back for a second, but only while he
    // walks.
    if (hero && hero->isWalking() && distance(_goal, to) < Near && now < _told + TellAgain) return;
    _goal = to, _told = now;
    request(CGMoveReq{{from.x, from.y}, {to.x, to.y}, speed});
}

void CompanyManager::stopHero() {
    Hero* hero = the<WorldManager>().getHero();
    if (!hero || !hero->isWalking()) return;
    // Stops him first, or tellWalk() could take this for the walk it has just told. Equal ends
    // mean standing still, as they do in onGCObjMoveNotify().
    hero->stop();
    tellWalk(hero->getPosition(), hero->getPosition());
}

// He walks on from where he is seen, unless that is far off.
void CompanyManager::onGCObjMoveNotify(const GCObjMoveNotify& notify) {
    auto& world = the<WorldManager>();
    WorldObj* obj = world.getObj(notify.objId);
    Point from{notify.from.x, notify.from.y}, to{notify.to.x, notify.to.y};
    // Written as a negation so that a distance that is not a number is refused too.
    if (!obj || obj == world.getHero() || obj->isDeath() || !(distance(from, to) < LongestWay)) return;
    if (distance(obj->getPosition(), from) > FarOff) obj->setPosition(from);
    // Somebody seen 100 away from where he halted walks there instead of stopping short.
    if (from == to && distance(obj->getPosition(), to) < Near) obj->stop();
    else obj->walkTo(to, notify.speed);
    if (notify.facing != MapPos{}) obj->face({notify.facing.x, notify.facing.y});
    world.changed();
}

void CompanyManager::onGCUseSkillNotify(const GCUseSkillNotify& notify) {
    const WorldObj* caster = the<WorldManager>().getObj(notify.casterId);
    if (caster && caster->getCategory() == ObjCategory::MONSTER) _struckAt = the<Clock>().running();
}

bool CompanyManager::isMonsterStriking() const { return the<Clock>().running() < _struckAt + 1; }

} // namespace zk
