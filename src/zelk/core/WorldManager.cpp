/*
 * Keeps the current scene in step with the server's messages and carries out orders that come as
 * events. Entering a scene builds a new GameWorld with the hero in it and puts it in place of the
 * old one; later messages add, change and remove objects there and then announce
 * WORLD_OBJS_CHANGE. Walks are timed: an object is given its goal, and a scheduler entry set to
 * its time of arrival does what has to follow. These entries look objects up again by id, since
 * the scene may have changed meanwhile.
 */
#include "core/WorldManager.h"
#include "core/RoleManager.h"
#include "core/Tables.h"
#include "core/TargetManager.h"
#include "events/Combat.h"

namespace zk {

ZK_MANAGER(WorldManager)

namespace {

constexpr float Margin = 60; // the hero keeps from the edges of a scene
constexpr std::string_view ArrivalTimer = "WorldManager_arrival";

} // namespace

// ---- the selection

void TargetManager::setCurrSelectObjId(const ObjId&, const ObjId& target) {
    // Selecting the same target again sends no event.
    if (_selected == target) return;
    _selected = target;
    // A target that isn't in the scene is still selected, but the event then carries no info.
    WorldObj* obj = the<WorldManager>().getQuarnel().getObj(target);
    the<EventManager>().dispatchEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, TargetEvent{obj ? obj->info() : nullptr});
}

// ---- a scene

WorldObj* GameWorld::getObj(const ObjId& id) const {
    auto found = _objs.find(id);
    return found == _objs.end() ? nullptr : found->second.get();
}

WorldObj* GameWorld::addObj(Ref<ObjInfo> info) {
    // An id that is already there gets a new object in place of the old one. The map owns it, so
    // the returned pointer holds only until it is replaced or removed.
    Ref<WorldObj>& place = _objs[info->getObjId()];
    place = new WorldObj(std::move(info));
    return place.get();
}

void GameWorld::removeObj(const ObjId& id) {
    // The hero is held by _hero as well, and the two have to stay the same object.
    if (id != getHeroId()) _objs.erase(id);
}

// ---- all scenes

void WorldManager::registerAll(bool isRegister) {
    registerCmd(&WorldManager::onGCEnterSceneRsp, isRegister);
    registerCmd(&WorldManager::onGCObjEnterNotify, isRegister);
    registerCmd(&WorldManager::onGCObjLeaveNotify, isRegister);
    registerCmd(&WorldManager::onGCObjStatusNotify, isRegister);
    registerCmd(&WorldManager::onGCSetPosNotify, isRegister);
    addEvent(EventName::MAP_ENTER_WORLD, &WorldManager::enterWorld, isRegister);
    addEvent(EventName::MAP_FIND_WAY_TO_OBJ, &WorldManager::onFindWay, isRegister);
    addEvent(EventName::MAP_ADD_SCENE_OBJS, &WorldManager::onAddObjs, isRegister);
    addEvent(EventName::MAP_MOVE_SCENE_OBJS, &WorldManager::onMoveObjs, isRegister);
    addEvent(EventName::MAP_REMOVE_SCENE_OBJS, &WorldManager::onRemoveObjs, isRegister);
}

void WorldManager::clear() {
    _world = new GameWorld;
    _wayAfterEntry = {};
    the<SchedulerCaller>().removeCaller(ArrivalTimer);
    changed();
}

WorldConfig* WorldManager::getWorldCfg(int sceneId) const { return require<WorldConfig>().find(sceneId); }
void WorldManager::changed() { the<EventManager>().dispatchEvent(EventName::WORLD_OBJS_CHANGE); }

void WorldManager::enterWorld(const EnterWorldEvent& where) { request(CGEnterSceneReq{where.worldId, where.line, {where.x, where.y}, where.autoBuy}); }

void WorldManager::onGCEnterSceneRsp(const GCEnterSceneRsp& scene) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // The hero is built from the player's own data, so without it the old scene stays.
    if (!human) return;
    the<TargetManager>().setCurrSelectObjId(human->getPlayerId());
    // An arrival still pending belongs to a walk in the scene that is being left.
    the<SchedulerCaller>().removeCaller(ArrivalTimer);
    Ref<GameWorld> world = new GameWorld;
    world->_worldId = scene.sceneId;
    ObjRecord own{.objId = human->getPlayerId(), .objName = human->getRoleName(), .pos = scene.pos, .level = human->getLevel(), .career = human->getCareer(), .looks = human->looks()};
    // If no battle data is there and maxHp stays zero, ObjInfo fills in both values.
    if (const BattleRecord* battle = the<RoleManager>().getBattleData()) own.hp = battle->getHp(), own.maxHp = battle->getMaxHp();
    world->_hero = new Hero(new ObjInfo(own, ObjCategory::HUMAN));
    world->_objs[own.objId] = world->_hero;
    // The scene is put in place only with the hero in it, so listeners to the events below find
    // both.
    _world = world;
    changed();
    for (std::string_view event : {EventName::WORLD_ENTER_END, EventName::ENTRANCE_ENTER_END}) the<EventManager>().dispatchEvent(event, world);
    // The stored way is emptied before it is followed, so it runs once. If another scene was
    // entered, it keeps waiting for its own.
    if (_wayAfterEntry.worldId == scene.sceneId) onFindWay(std::exchange(_wayAfterEntry, {}));
}

void WorldManager::onGCObjEnterNotify(const GCObjEnterNotify& notify) {
    auto add = [this](const std::vector<ObjRecord>& objs, int category) {
        for (const ObjRecord& record : objs)
            if (record.objId != _world->getHeroId()) _world->addObj(new ObjInfo(record, category));
    };
    add(notify.playerList, ObjCategory::HUMAN);
    add(notify.monsterList, ObjCategory::MONSTER);
    add(notify.otherList, ObjCategory::COLLECT);
    changed();
}

void WorldManager::onGCObjLeaveNotify(const GCObjLeaveNotify& notify) { onRemoveObjs(notify.objList); }

void WorldManager::onGCObjStatusNotify(const GCObjStatusNotify& notify) {
    WorldObj* obj = _world->getObj(notify.objId);
    if (!obj) return;
    // Ends the walk at the point reached by now, so a dead monster doesn't glide on to its goal.
    obj->stop();
    obj->info()->record.status = notify.state;
    changed();
    // The Ref keeps the object alive for the listeners, even if one of them removes it from the
    // scene.
    if (notify.state == ObjStatus::DEAD) the<EventManager>().dispatchEvent(EventName::MAP_OBJ_DEAD, Ref<WorldObj>(obj));
}

void WorldManager::onGCSetPosNotify(const GCSetPosNotify& notify) {
    if (Hero* hero = getHero()) hero->setPosition({notify.pos.x, notify.pos.y});
    changed();
}

// ---- orders

void WorldManager::selectObj(const ObjId& id) { the<TargetManager>().setCurrSelectObjId(_world->getHeroId(), id); }

void WorldManager::walkHero(Point to) {
    Hero* hero = getHero();
    if (!hero || hero->isLock()) return;
    // In a scene 1000 wide, x = 990 becomes 940. In one 100 wide the upper bound would be 40,
    // below the lower one, which std::clamp doesn't allow; the max makes both 60. A scene without
    // a known width sets no bounds.
    if (const WorldConfig* cfg = getWorldCfg(_world->getWorldId()); cfg && cfg->maxRect.width > 0)
        to = {std::clamp(to.x, Margin, std::max(Margin, float(cfg->maxRect.width) - Margin)), std::clamp(to.y, Margin, std::max(Margin, float(cfg->maxRect.height) - Margin))};
    hero->walkTo(to);
    changed();
}

void WorldManager::onFindWay(const FindWayEvent& way) {
    auto& events = the<EventManager>();
    // A worldId of zero means the current scene. For another one the way is stored, and
    // onGCEnterSceneRsp() takes it up again after the entry.
    if (way.worldId && way.worldId != _world->getWorldId()) {
        _wayAfterEntry = way;
        return enterWorld({.worldId = way.worldId});
    }
    Hero* hero = getHero();
    if (!hero) return;
    // The object's position is read once, so the hero doesn't follow one that walks on.
    const WorldObj* there = _world->getObj(way.toObjId);
    Point to = there ? there->getPosition() : Point{way.worldPt.x, way.worldPt.y};
    walkHero(to);
    events.dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, WayTarget{_world->getWorldId(), {to.x, to.y}, way.selectData});
    ObjId select = way.selectData.selectObjId;
    // Has to come after walkHero(), which sets the time of arrival. The empty WayTarget reports
    // that the walk is over.
    the<SchedulerCaller>().addCaller(ArrivalTimer, {this, [this, select] {
        if (!select.empty()) selectObj(select);
        the<EventManager>().dispatchEvent(EventName::HERO_TASK_AUTO_MOVING, WayTarget{});
    }}, 1, hero->arrivesIn());
}

void WorldManager::onAddObjs(const std::vector<Ref<ObjInfo>>& objs) {
    for (const Ref<ObjInfo>& info : objs) _world->addObj(info);
    changed();
}

void WorldManager::onMoveObjs(const std::vector<ObjMove>& moves) {
    for (const ObjMove& move : moves) {
        WorldObj* obj = _world->getObj(move.objId);
        if (!obj) continue;
        obj->walkTo({move.worldPt.x, move.worldPt.y});
        // The id in the key gives each object its own timer. The move is copied, as the list may
        // be gone by then, and its callback runs even if the object has left the scene.
        the<SchedulerCaller>().addCaller("WorldManager_move_" + move.objId, {this, [this, move] {
            if (WorldObj* arrived = _world->getObj(move.objId); arrived && move.dir) arrived->info()->record.direction = move.dir;
            changed();
            move.callback(move.objId);
        }}, 1, obj->arrivesIn());
    }
    changed();
}

void WorldManager::onRemoveObjs(const std::vector<ObjId>& ids) {
    auto& target = the<TargetManager>();
    for (const ObjId& id : ids) {
        if (target.getCurrSelectObjId() == id) {
            // The selection goes before the object does, so that listeners to both events can
            // still find it in the scene.
            target.setCurrSelectObjId(_world->getHeroId());
            the<EventManager>().dispatchEvent(EventName::MAP_OBJ_UNSELECTED, ObjUnselectedEvent{id});
        }
        _world->removeObj(id);
    }
    changed();
}

} // namespace zk
