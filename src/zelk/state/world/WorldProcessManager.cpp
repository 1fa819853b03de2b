/*
 * Turns the wish to use a skill into a cast, and performs the hero's leap. A skill passes canCast,
 * gets a target and becomes the one pending order; approach then runs at once and, if need be, on
 * a timer until the hero is in reach and the last cast is over. The cast itself goes to the
 * server, or is reckoned here for foes that are marked calculateLocal. Cooldowns and the end of a
 * cast are times on the running Clock, so they lapse without being reset.
 */
#include "state/world/WorldProcessManager.h"

#include "core/Date.h"
#include "core/Notices.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/task/TaskManager.h"
#include "state/world/CompanyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TargetManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(WorldProcessManager)

namespace {

constexpr float SwordReach = 150, MagicReach = 420, InSight = 640;
constexpr double CastTime = .8;
constexpr double StepTime = .1;
constexpr std::string_view ApproachTimer = "ObjSkillProcessor_approach", LandTimer = "ExtremeMoveProcessor_land";
constexpr float JumpLength = 280;
constexpr int JumpSpeed = 1000;
constexpr double JumpCooldown = 5;

double now() { return the<Clock>().running(); }
Hero* hero() { return the<WorldManager>().getHero(); }

// Takes null, and lets players of the hero's own side through: whether they may be hit is for the
// caller to decide.
bool isFoe(const WorldObj* obj) {
    return obj && obj != hero() && !obj->isDeath() &&
           (obj->getCategory() == ObjCategory::MONSTER || obj->getCategory() == ObjCategory::HUMAN);
}
// A player of another side, where battles have sides.
bool isRival(const WorldObj* obj) {
    // Needs an object and a hero, as both camps are read before isFoe tests anything. A camp of 0
    // on either side means no rivalry.
    int own = hero()->info()->record.camp, other = obj->info()->record.camp;
    return isFoe(obj) && obj->getCategory() == ObjCategory::HUMAN && own && other && other != own;
}
WorldObj* nearestFoe() {
    Point at = hero()->getPosition();
    // Who fights by himself for a task leaves the others alone, and waits until one of them stands again.
    std::uint32_t kind = the<HangupManager>().getHangup() ? the<TaskManager>().getFoughtMonster() : 0;
    // A kind of 0 admits monsters of any kind. Rivals are compared afterwards whatever the kind,
    // and replace the monster only when they are strictly nearer.
    WorldObj* nearest = the<WorldManager>().getQuarnel().nearestMonster(at, kind);
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs())
        if (isRival(obj.get()) && (!nearest || distance(obj->getPosition(), at) < distance(nearest->getPosition(), at)))
            nearest = obj.get();
    // The player may have set that he only takes on whom he sees.
    bool isFar = nearest && distance(nearest->getPosition(), at) > InSight;
    bool stays = the<HangupManager>().getHangup() && the<SettingManager>().getState(SettingManager::rangeType);
    return isFar && stays ? nullptr : nearest;
}
// Career 2 strikes from 420 points, the others from 150. The test for casting and the place to
// walk to both rest on this, so they must not drift apart.
float reach() { return hero()->info()->record.career == 2 ? MagicReach : SwordReach; }

// As near to a foe as he must be, and beside a player who fights there too: the later one of both steps aside.
Point placeToStrike(Point foe) {
    constexpr float Room = 90;
    // Divides by the distance, so hero and foe may not stand on the same point; approach calls
    // this only beyond reach. With a reach of 150, a hero at (0, 0) and a foe at (400, 0), the
    // place is (265, 0), 135 points from the foe.
    Point at = hero()->getPosition(), way = (foe - at) * (1 / distance(foe, at));
    Point place = foe - way * (reach() * .9f);
    // Comparing ids makes only one of two neighbours step aside, and leaves out the hero himself.
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs())
        if (obj->getCategory() == ObjCategory::HUMAN && id < hero()->getObjId() && !obj->isDeath() &&
            distance(obj->getPosition(), at) < Room)
            return place + Point{-way.y, way.x} * Room;
    return place;
}

} // namespace

void WorldProcessManager::registerAll(bool isRegister) {
    addEvent(EventName::SKILL_EFFECT_CLEAR_SKILLS_CD, &WorldProcessManager::clearCooldown, isRegister);
}

// ---- skills

void ObjSkillProcessor::clearCooldown(const std::vector<int>& skills) {
    for (int skill : skills) _readyAt.erase(skill);
}

// A skill without an entry is ready, which is why clearCooldown can simply erase it.
bool ObjSkillProcessor::isReady(int skillType) const {
    auto found = _readyAt.find(skillType);
    return found == _readyAt.end() || now() >= found->second;
}

bool ObjSkillProcessor::hasJustStruck(const ObjId& id) const {
    constexpr double Answer = 2; // seconds that the server's word may take
    // Counted from the end of the cast: one begun at 10 ends at 10.8 and counts until 12.8.
    return id == _struck && now() < _castEnd + Answer;
}

// The order is already cleared when the cast begins, so _castEnd has to cover the cast itself.
bool ObjSkillProcessor::isBusy() const { return _order.skillType != 0 || now() < _castEnd; }

// Neither stops the figure nor shortens a running cast or cooldown; cast and Hero::reset do the
// stopping.
void ObjSkillProcessor::cancel() {
    _order = {};
    the<SchedulerCaller>().removeCaller(ApproachTimer);
}

// A player of his own side only when the hero is told to attack him, since a tap also selects those who are to be
// looked at.
WorldObj* ObjSkillProcessor::target() const {
    auto& world = the<WorldManager>();
    auto& targets = the<TargetManager>();
    // isRival and nearestFoe use the hero without a test of their own.
    if (!world.getHero()) return nullptr;
    if (WorldObj* chosen = world.getObj(targets.getToAttackObjId()); isFoe(chosen)) return chosen;
    if (WorldObj* selected = world.getObj(targets.getCurrSelectObjId());
        isFoe(selected) && (selected->getCategory() == ObjCategory::MONSTER || isRival(selected)))
        return selected;
    return nearestFoe();
}

// Needs a hero in the world. In a cage he is left with the skills whose skillPos is 1.
bool ObjSkillProcessor::canCast(int skillType) const {
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skillType);
    if (!cfg || the<SkillManager>().isSkillDisabled() || !isReady(skillType)) return false;
    return !hero()->isInCage() || cfg->skillPos == 1;
}

bool ObjSkillProcessor::attack(int skillType, int level) {
    return canCast(skillType) && begin(skillType, level, target());
}

bool ObjSkillProcessor::attackCustom(int skillType, int level, std::string_view noTargetText) {
    if (!canCast(skillType)) return false;
    WorldObj* foe = target();
    // With an empty text it goes on without a foe, as attack does.
    if (!foe && !noTargetText.empty()) {
        tellPlayer(std::string(noTargetText));
        return false;
    }
    return begin(skillType, level, foe);
}

// Replaces a pending order. True means that the order was taken, not that the skill was cast:
// approach may still drop it, for instance while the hero is locked.
bool ObjSkillProcessor::begin(int skillType, int level, WorldObj* target) {
    the<TaskFindWayManager>().stopFindWay();
    cancel();
    _order = {skillType, level, target ? target->getObjId() : ObjId()};
    if (target) the<WorldManager>().selectObj(target->getObjId());
    // The timer is added before approach is called, because approach may end the order at once and
    // must then find the timer to remove it.
    if (now() < _castEnd || (target && distance(target->getPosition(), hero()->getPosition()) > reach()))
        the<SchedulerCaller>().addCaller(ApproachTimer, {this, &ObjSkillProcessor::approach}, 0, StepTime);
    approach();
    return true;
}

void ObjSkillProcessor::approach() {
    auto& world = the<WorldManager>();
    WorldObj* target = world.getObj(_order.target);
    // An order without a target goes on, but one whose target has left or died is dropped.
    if (!hero() || hero()->isLock() || (!_order.target.empty() && !isFoe(target))) return cancel();
    if (now() < _castEnd) return; // it follows on the present one
    // Repeated at each tick, so the goal follows a foe who moves.
    if (target && distance(target->getPosition(), hero()->getPosition()) > reach())
        return world.walk(placeToStrike(target->getPosition()));
    // Copied because cancel empties _order, and cast still needs the skill and the target.
    Order order = _order;
    cancel();
    cast(order, target);
}

void ObjSkillProcessor::cast(const Order& order, WorldObj* target) {
    Hero& caster = *hero();
    caster.stop();
    if (target) caster.face(target->getPosition());
    caster.act(ObjAction::ATTACK, CastTime * .7);
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(order.skillType);
    _castEnd = now() + CastTime;
    _struck = order.target;
    // The table has milliseconds: 1500 makes the skill ready 1.5 seconds after the start of the
    // cast, not after its end.
    _readyAt[order.skillType] = now() + (cfg ? cfg->cooldownTime / 1000. : 0);
    Point at = caster.getPosition(), to = target ? target->getPosition() : at;
    // Foes reckoned here cause no request to the server.
    if (target && target->info()->calculateLocal) hurtLocal(*target);
    else {
        CGUseSkillReq request{.casterId = caster.getObjId(),
                              .skillType = order.skillType,
                              .skillLevel = order.level,
                              .targetPos = {to.x, to.y},
                              .destPos = {at.x, at.y},
                              .targetId = "0"};
        if (target) request.targetId = target->getObjId(), request.targetType = target->getCategory();
        the<MsgManager>().request(request);
    }
    the<WorldManager>().changed();
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{order.skillType});
}

// Foes whom only this client knows, such as those of the tutorial.
void ObjSkillProcessor::hurtLocal(WorldObj& target) {
    // At least a fifth of the target's maximum: with 1000 hit points and an attack of 150 it is
    // 200, so a blow takes about 180 to 220 and six are enough.
    std::int64_t attack = std::max<std::int64_t>(target.getMaxHp() / 5, the<RoleManager>().getProp(RoleProp::attack));
    // Keeps the target alive through setHp and die, even if the world lets go of it meanwhile.
    Ref<WorldObj> held = &target;
    the<WorldManager>().setHp(target, target.getHp() - attack * randomInt(90, 110) / 100);
    if (target.getHp() <= 0) the<WorldManager>().die(target);
}

// ---- the leap

bool ExtremeMoveProcessor::jumpForward() {
    Hero* jumper = hero();
    if (!jumper || jumper->isLock() || jumper->isInCage() || now() < _readyAt) return false;
    the<WorldManager>().cancelOrders();
    _readyAt = now() + JumpCooldown;
    // Reverses ObjDirection::towards: direction 1 gives 270 degrees, straight down, and 7 gives 0,
    // straight right.
    double angle = 270 - 45 * (jumper->direction() - 1); // directions count clockwise from south
    Point goal =
        the<WorldManager>().within(ObjDirection::calculatePointtWithAngle(jumper->getPosition(), angle, JumpLength));
    the<CompanyManager>().tellWalk(jumper->getPosition(), goal, JumpSpeed);
    jumper->walkTo(goal, JumpSpeed);
    the<WorldManager>().changed();
    the<EventManager>().dispatchEvent(EventName::DISABLED_JUMP_EVENT, JumpCooldown);
    // Set after walkTo, since arrivesIn tells the time of this leap: 280 points at 1000 a second
    // take 0.28 seconds, less where the scene's edge cuts it short.
    the<SchedulerCaller>().addCaller(LandTimer,
                                     {this, [] { the<EventManager>().dispatchEvent(EventName::JUMP_END_EVENT); }}, 1,
                                     jumper->arrivesIn());
    return true;
}

} // namespace zk
