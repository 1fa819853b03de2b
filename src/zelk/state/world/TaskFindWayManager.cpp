#include "state/world/TaskFindWayManager.h"

#include "events/Copy.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/CompanyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

#include <set>

namespace zk {

ZK_MANAGER(TaskFindWayManager)

namespace {

constexpr std::string_view StepTimer = "TaskFindWayManager_step";
constexpr double StepTime = .1;
constexpr float Close = 8;      // he has reached a place
constexpr float InFront = 110;  // he stands before somebody
constexpr double SceneTime = 8; // seconds after which an entry is given up
constexpr float FarAway = 900;  // a nearer place in the same scene isn't worth a flight
constexpr float Around = 400;   // whoever stands so near is at the place, too

// Whether his shoes carry him there, as the player has set them to, where he could also fly by himself.
bool fliesTo(const FindWayEvent& way) {
    auto& world = the<WorldManager>();
    const Hero* hero = world.getHero();
    const WorldConfig* scene = world.getQuarnel().getWorldCfg();
    if (!the<SettingManager>().isAutoFly() || !the<FuncManager>().getFuncState(ENUM::FUNC_ID::FLY) || !hero ||
        hero->isLock() || !scene || scene->flyCfg == 1)
        return false;
    return way.worldId != world.getQuarnel().getWorldId() ||
           distance(hero->getPosition(), {way.worldPt.x, way.worldPt.y}) > FarAway;
}

// Whom he fought before would call him back from where he has been sent to fight.
void forgetFarFoe() {
    auto& targets = the<TargetManager>();
    const Hero* hero = the<WorldManager>().getHero();
    const WorldObj* foe = the<WorldManager>().getObj(targets.getCurrSelectObjId());
    if (!foe || distance(hero->getPosition(), foe->getPosition()) <= Around) return;
    targets.setToAttackObjId(hero->getObjId());
    targets.setCurrSelectObjId(hero->getObjId());
}

} // namespace

int sceneBehind(const ObjId& gateway) {
    std::size_t last = gateway.rfind('_');
    return last == std::string::npos ? 0 : std::atoi(gateway.c_str() + last + 1);
}

const ObjLayout* nextGateway(int fromScene, int toScene) {
    std::set<int> seen{fromScene};
    std::vector<std::pair<int, const ObjLayout*>> reached{
        {fromScene, nullptr}}; // scenes with the first gateway on the way to them
    for (std::size_t i = 0; i < reached.size(); ++i) {
        auto [scene, first] = reached[i];
        if (scene == toScene) return first;
        const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(scene);
        if (!layout) continue;
        for (const ObjLayout& gate : layout->gateWayLayout)
            if (int next = sceneBehind(gate.ObjId); next && seen.insert(next).second)
                reached.push_back({next, first ? first : &gate});
    }
    return nullptr;
}

void walkHere(FindWayEvent way) {
    way.worldId = the<RoleManager>().getSceneId();
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
}

void fightAt(MapPos place) { walkHere({.worldPt = place, .selectData = {.autoAttack = true}}); }

void sendHero(std::string_view reason, FindWayEvent way) {
    the<HangupManager>().setHangup(false);
    if (Hero* hero = the<WorldManager>().getQuarnel().getHero()) hero->reset(reason);
    walkHere(std::move(way));
}

void TaskFindWayManager::registerAll(bool isRegister) {
    addEvent(EventName::MAP_FIND_WAY_TO_OBJ, &TaskFindWayManager::onFindWay, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &TaskFindWayManager::onEntered, isRegister);
    addEvent(EventName::WORLD_SET_POS, &TaskFindWayManager::onPlaced, isRegister);
}

void TaskFindWayManager::clear() {
    _way = {};
    _last = {};
    the<SchedulerCaller>().removeCaller(StepTimer);
}

void TaskFindWayManager::find(WayTarget target) {
    target.selectData.autoAttack = true;
    onFindWay({.worldId = target.sceneId, .worldPt = target.pos, .selectData = target.selectData});
}

void TaskFindWayManager::findWay(const std::optional<FindWayEvent>& way) {
    if (way) onFindWay(*way);
}

void TaskFindWayManager::flyway(std::optional<WayTarget> target, int line) {
    WayTarget to = target.value_or(_last);
    if (!to.sceneId) return;
    goOnIn(to.sceneId, to.pos, to.selectData);
    float beside = to.selectData.selectObjId.empty() ? 0 : InFront * .9f; // whom he comes for
    the<WorldManager>().enterWorld({.worldId = to.sceneId, .x = to.pos.x - beside, .y = to.pos.y, .line = line});
}

void TaskFindWayManager::goOnIn(int sceneId, MapPos to, FindWaySelect selectData) {
    the<WorldManager>().cancelOrders();
    _waitsUntil = the<Clock>().running() + SceneTime;
    start({.worldId = sceneId, .worldPt = to, .toObjId = selectData.selectObjId, .selectData = selectData});
}

// Who was taken elsewhere on his way, such as out of a copy that is over, doesn't go back for it.
void TaskFindWayManager::onEntered() {
    if (_waitsUntil <= 0 && the<WorldManager>().getQuarnel().getWorldId() != _way.worldId) stopFindWay();
    onPlaced();
}

void TaskFindWayManager::onFindWay(const FindWayEvent& way) {
    FindWayEvent full = way;
    if (!full.worldId) full.worldId = the<WorldManager>().getQuarnel().getWorldId();
    if (!full.worldId) return;
    _waitsUntil = 0;
    the<WorldManager>().cancelOrders();
    start(full);
    if (fliesTo(_way)) flyway();
    else step();
}

void TaskFindWayManager::start(const FindWayEvent& way) {
    _way = way;
    const WorldObj* there = the<WorldManager>().getQuarnel().getObj(way.toObjId);
    if (there) _way.worldPt = {there->getPosition().x, there->getPosition().y};
    _last = {_way.worldId, _way.worldPt, _way.selectData};
    the<SchedulerCaller>().addCaller(StepTimer, {this, &TaskFindWayManager::step}, 0, StepTime);
    the<EventManager>().dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, _last);
}

void TaskFindWayManager::stopFindWay(int) {
    the<SchedulerCaller>().removeCaller(StepTimer);
    if (!std::exchange(_way, {}).worldId) return;
    the<CompanyManager>().stopHero();
    the<EventManager>().dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, WayTarget{});
}

// Ten times a second, since somebody whom he walks to may walk himself, and locks may hold him for a while.
void TaskFindWayManager::step() {
    Hero* hero = the<WorldManager>().getHero();
    if (!hero || !isOnWay() || hero->isLock() || the<LockManager>().islock()) return;
    if (_waitsUntil > 0) {
        if (the<Clock>().running() > _waitsUntil) stopFindWay();
        return;
    }
    if (the<WorldManager>().getQuarnel().getWorldId() == _way.worldId) walkOn();
    else if (!goThroughGate()) {
        _waitsUntil = the<Clock>().running() + SceneTime;
        the<WorldManager>().enterWorld({.worldId = _way.worldId});
    }
}

void TaskFindWayManager::walkOn() {
    auto& world = the<WorldManager>();
    const WorldObj* there = world.getQuarnel().getObj(_way.toObjId);
    if (there) _way.worldPt = {there->getPosition().x, there->getPosition().y};
    Point to{_way.worldPt.x, _way.worldPt.y}, at = world.getHero()->getPosition();
    if (!there && _way.worldPt == MapPos{}) return arrive(); // it was about the scene
    // A point at the rim of the scene can't be reached whole.
    if (distance(at, world.within(to)) <= (there ? InFront : Close)) arrive();
    else if (!world.getHero()->isWalking() || there) world.walk(to);
}

bool TaskFindWayManager::goThroughGate() {
    auto& world = the<WorldManager>();
    int here = world.getQuarnel().getWorldId();
    const ObjLayout* gate = nextGateway(here, _way.worldId);
    if (!gate) return false;
    Point to{gate->X, gate->Y};
    if (distance(world.getHero()->getPosition(), world.within(to)) > Close) {
        if (!world.getHero()->isWalking()) world.walk(to);
        return true;
    }
    _waitsUntil = the<Clock>().running() + SceneTime;
    world.enterByGate(gate->ObjId);
    return true;
}

// Gateways lead to the next scene, or out of a copy. Those of the fairyland may cost keys, so that its panel decides.
void TaskFindWayManager::goThrough(const WorldObj& gate) {
    auto& events = the<EventManager>();
    ObjId id = gate.getObjId();
    if (!the<WorldCfgManager>().getWorldCfg(sceneBehind(id))) return events.dispatchEvent(EventName::HERO_AT_EXIT);
    if (!events.isHeard(EventName::FAIRYLAND_GATE_WAY)) return the<WorldManager>().enterByGate(id);
    events.dispatchEvent(EventName::FAIRYLAND_GATE_WAY,
                         GateWayEvent{.objId = id, .enterFunc = {this, [id] { the<WorldManager>().enterByGate(id); }}});
}

void TaskFindWayManager::arrive() {
    FindWayEvent way = std::exchange(_way, {});
    the<SchedulerCaller>().removeCaller(StepTimer);
    auto& world = the<WorldManager>();
    the<CompanyManager>().stopHero();
    ObjId select = way.selectData.selectObjId.empty() ? way.toObjId : way.selectData.selectObjId;
    const WorldObj* there = world.getQuarnel().getObj(select);
    if (there && there->getCategory() == ObjCategory::GATE) {
        the<EventManager>().dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, WayTarget{});
        return goThrough(*there);
    }
    if (there) {
        world.getHero()->face(there->getPosition());
        world.selectObj(select);
    }
    the<EventManager>().dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, WayTarget{});
    if (way.selectData.autoAttack) {
        forgetFarFoe();
        the<HangupManager>().setHangup(true);
    }
    the<EventManager>().dispatchEvent(EventName::HERO_ARRIVED, way);
}

} // namespace zk
