/*
 * Keeps the scene that the hero is in, and what stands in it, in step with messages from the
 * server and events of the game. enterWorld only asks for a scene; the answer builds a new
 * GameWorld around a new hero and then puts it in place of the old one. Messages about single
 * objects find them by id and pass over ids that aren't there. When the hero loses hp, the skill
 * last seen near him names his attacker, who counts as hostile until a timer, his death or his
 * leaving ends it. Orders to walk end in walk, which keeps the goal inside the scene.
 */
#include "state/world/WorldManager.h"

#include "core/Notices.h"
#include "core/Spending.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "protocol/Mount.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/CameraManager.h"
#include "state/world/CompanyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TargetManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldProcessManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGEnterSceneReq, GCEnterSceneRsp)

ZK_MANAGER(WorldManager)

namespace {

constexpr float Margin = 60; // the hero keeps from the edges of a scene
// Within this distance of the hero, somebody's use of a skill may count as an attack on him.
constexpr float NearHero = 700;
constexpr std::size_t MostObjs = 2000; // of a scene, far more than any holds
constexpr double AttackTime = .6, HurtTime = .3;
constexpr double PeaceTime = 10; // seconds without an attack after which a player is no longer an enemy
constexpr std::string_view PeaceTimer = "WorldManager_peace";

} // namespace

// ---- a scene

WorldConfig* GameWorld::getWorldCfg() const { return the<WorldCfgManager>().getWorldCfg(_worldId); }

WorldObj* GameWorld::getObj(const ObjId& id) const {
    auto found = _objs.find(id);
    return found == _objs.end() ? nullptr : found->second.get();
}

// Camp 0 is no side: two objects of camp 0 aren't allies, and without a hero nobody is.
bool GameWorld::isOwnSide(const WorldObj& obj) const {
    int camp = obj.info()->record.camp;
    return camp && _hero && camp == _hero->info()->record.camp;
}

// objType 0 takes monsters of every type. Of two equally near ones the first in the map's order
// stays, and null comes back when no living foe fits.
WorldObj* GameWorld::nearestMonster(Point from, std::uint32_t objType) const {
    WorldObj* nearest = nullptr;
    for (const auto& [id, obj] : _objs) {
        if (obj->getCategory() != ObjCategory::MONSTER || obj->isDeath() || isOwnSide(*obj) ||
            (objType && obj->getObjType() != objType))
            continue;
        if (!nearest || distance(obj->getPosition(), from) < distance(nearest->getPosition(), from))
            nearest = obj.get();
    }
    return nearest;
}

// Builds an info of its own from the given one, so a field added to ObjInfo has to be carried over
// here as well. An object that already has this id is replaced, and pointers to the old one no
// longer hold unless somebody keeps a Ref to it.
WorldObj* GameWorld::addObj(Ref<ObjInfo> info) {
    Ref<ObjInfo> own = new ObjInfo(info->record, info->category);
    own->leftTime = info->leftTime, own->alwaysRender = info->alwaysRender, own->calculateLocal = info->calculateLocal;
    own->picture = info->picture, own->scale = info->scale;
    Ref<WorldObj>& place = _objs[own->getObjId()];
    place = new WorldObj(std::move(own));
    if (place->info()->leftTime) place->updateFiled("GatherTime", place->info()->leftTime);
    return place.get();
}

// The hero is also held as _hero, so taking him out of the map alone would leave the two at odds.
void GameWorld::removeObj(const ObjId& id) {
    if (id != getHeroId()) _objs.erase(id);
}

// ---- all scenes

void WorldManager::registerAll(bool isRegister) {
    registerCmd(&WorldManager::onGCEnterSceneRsp, isRegister);
    registerCmd(&WorldManager::onGCObjEnterNotify, isRegister);
    registerCmd(&WorldManager::onGCObjLeaveNotify, isRegister);
    registerCmd(&WorldManager::onGCObjStatusNotify, isRegister);
    registerCmd(&WorldManager::onGCObjMountNotify, isRegister);
    registerCmd(&WorldManager::onGCObjFollowersNotify, isRegister);
    registerCmd(&WorldManager::onGCSetPosNotify, isRegister);
    registerCmd(&WorldManager::onGCPlayerAttrBroadcast, isRegister);
    registerCmd(&WorldManager::onGCPlayerDataUpdata, isRegister, MsgManager::MSG_STATE_LEVEL - 1); // the role knows it
    registerCmd(&WorldManager::onGCFullHpNotify, isRegister);
    registerCmd(&WorldManager::onGCUseSkillNotify, isRegister);
    registerCmd(&WorldManager::onGCPlayerDeadNotify, isRegister);
    registerCmd(&WorldManager::onGCPlayerReliveRsp, isRegister);
    registerCmd(&WorldManager::onGCPickItemRsp, isRegister);
    addEvent(EventName::MAP_ENTER_WORLD, &WorldManager::onEnterWorld, isRegister);
    addEvent(EventName::SCENE_LOCK_WORLD, &WorldManager::onLockWorld, isRegister);
    addEvent(EventName::MAP_ADD_SCENE_OBJS, &WorldManager::onAddObjs, isRegister);
    addEvent(EventName::MAP_MOVE_SCENE_OBJS, &WorldManager::onMoveObjs, isRegister);
    addEvent(EventName::MAP_REMOVE_SCENE_OBJS, &WorldManager::onRemoveObjs, isRegister);
    addEvent(EventName::MAP_OBJ_CHANGE_DIRECTION, &WorldManager::onTurnObj, isRegister);
    addEvent(EventName::HOSTILITY_ATTACK_EVENT, &WorldManager::onStrikeBack, isRegister);
}

void WorldManager::clear() {
    // An empty scene and not null, because the other methods use _world without a check.
    _world = new GameWorld;
    _locks.clear();
    _caster.clear(), _attacker.clear();
    the<SchedulerCaller>().removeCaller(PeaceTimer);
    the<TargetManager>().clear();
    changed();
}

WorldConfig* WorldManager::getWorldCfg(int sceneId) const { return the<WorldCfgManager>().getWorldCfg(sceneId); }
void WorldManager::changed() { the<EventManager>().dispatchEvent(EventName::WORLD_OBJS_CHANGE); }

// Halls, links and notices lead into copies from everywhere, also from within them.
void WorldManager::onEnterWorld(const EnterWorldEvent& where) {
    // Only copies have conditions to check. A refusal tells the player the reason and sends no
    // request.
    if (RoleManager::copyOf(where.worldId))
        if (auto [may, reason] = CopyUtil::checkToScene(where.worldId, where.line); !may) return tellPlayer(reason);
    enterWorld(where);
}

// Only sends the request. Until onGCEnterSceneRsp runs, _world is still the old scene, so callers
// can't count on the new one when this returns.
void WorldManager::enterWorld(const EnterWorldEvent& where) {
    request(CGEnterSceneReq{where.worldId, where.line, {where.x, where.y}, where.autoBuy});
}

// Puts the hero down at the gateway that leads back. From scene 3 through a gateway whose id ends
// in "_5", it looks in the layout of scene 5 for one ending in "_3" and asks to enter at its X and
// Y. Without such a gateway the position stays unset, and of several the last one counts.
void WorldManager::enterByGate(const ObjId& gate) {
    EnterWorldEvent where{.worldId = sceneBehind(gate)};
    if (const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(where.worldId))
        for (const ObjLayout& back : layout->gateWayLayout)
            if (sceneBehind(back.ObjId) == _world->getWorldId()) where.x = back.X, where.y = back.Y;
    enterWorld(where);
}

void WorldManager::onGCEnterSceneRsp(const GCEnterSceneRsp& scene) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human) return;
    // These steps need the old scene. leaveNpc must come before the selection goes to the hero
    // himself, as it finds the person to leave by the current selection.
    leaveNpc();
    endHostility();
    the<TargetManager>().setToAttackObjId(human->getPlayerId());
    the<TargetManager>().setCurrSelectObjId(human->getPlayerId());
    // Not cancelOrders, since that would also end a way that leads through several scenes.
    // TaskFindWayManager decides on WORLD_ENTER_END whether the way goes on.
    the<WorldProcessManager>().getObjSkillProcessor().cancel();
    Ref<GameWorld> world = new GameWorld;
    world->_worldId = scene.sceneId;
    // The hero's record comes from what the role manager knows; the message gives only the scene
    // and the position.
    ObjRecord own{.objId = human->getPlayerId(),
                  .objName = human->getRoleName(),
                  .pos = scene.pos,
                  .camp = int(human->getCamp()),
                  .level = human->getLevel(),
                  .career = human->getCareer(),
                  .power = human->getPower(),
                  .title = int(human->getCurTitle()),
                  .looks = human->looks()};
    if (const BattleRecord* battle = the<RoleManager>().getBattleData())
        own.hp = battle->getHp(), own.maxHp = battle->getMaxHp();
    if (own.maxHp > 0 && own.hp <= 0) own.status = ObjStatus::DEAD; // he has come back to the game as he left it
    world->_hero = new Hero(new ObjInfo(own, ObjCategory::HUMAN));
    // Locks belong to the manager and outlast a change of scene, so the new hero has to take them
    // over.
    world->_hero->locked = !_locks.empty();
    // The same object as _hero, not a copy: finding him by id and comparing the result with
    // getHero() rely on it.
    world->_objs[own.objId] = world->_hero;
    layOut(*world);
    // The scene is put in place only when it is complete, and before the events below, whose
    // listeners ask for the current scene. TaskFindWayManager, for one, compares its id with the
    // goal.
    _world = world;
    the<CameraManager>().followHero();
    changed();
    for (std::string_view event : {EventName::WORLD_ENTER_END, EventName::ENTRANCE_ENTER_END})
        the<EventManager>().dispatchEvent(event, world);
}

// What always stands there: gateways and people.
void WorldManager::layOut(GameWorld& world) {
    const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(world.getWorldId());
    if (!layout) return;
    for (const auto* things : {&layout->gateWayLayout, &layout->npcLayout})
        for (const ObjLayout& thing : *things) world.addObj(new ObjInfo(thing));
}

void WorldManager::onGCObjEnterNotify(const GCObjEnterNotify& notify) {
    // The hero is passed over because his record is built on entering. Once the scene holds 2000
    // objects, new ids are dropped, while known ones are still replaced by their newer record.
    auto add = [this](const std::vector<ObjRecord>& objs, int category) {
        for (const ObjRecord& record : objs)
            if (record.objId != _world->getHeroId() && (_world->getObjs().size() < MostObjs || getObj(record.objId)))
                _world->addObj(new ObjInfo(record, category));
    };
    add(notify.playerList, ObjCategory::HUMAN);
    add(notify.monsterList, ObjCategory::MONSTER);
    add(notify.otherList, ObjCategory::COLLECT);
    changed();
    // Drops are announced after all the lists are in, so that listeners find the whole scene. Each
    // is looked up again, since the limit above may have kept it out.
    for (const ObjRecord& thing : notify.otherList)
        if (ObjType::isProp(thing.objType) || ObjType::isEquip(thing.objType) || ObjType::isMoney(thing.objType))
            if (WorldObj* dropped = getObj(thing.objId))
                the<EventManager>().dispatchEvent(EventName::MAP_DROP_OBJ, Ref<WorldObj>(dropped));
}

void WorldManager::onGCObjLeaveNotify(const GCObjLeaveNotify& notify) { onRemoveObjs(notify.objList); }

void WorldManager::onGCObjStatusNotify(const GCObjStatusNotify& notify) {
    WorldObj* obj = getObj(notify.objId);
    if (!obj) return;
    // Death has more consequences than a new status, so it goes through die.
    if (notify.state == ObjStatus::DEAD) return die(*obj);
    obj->stop();
    obj->info()->record.status = notify.state;
    changed();
}

void WorldManager::die(WorldObj& obj) {
    // Death can be told by a status message and by the hero's own message; the second one ends
    // here, so that MAP_OBJ_DEAD is sent once for a death.
    if (obj.isDeath()) return;
    // Listeners may take the object out of the scene, and it is still used after the event.
    Ref<WorldObj> held = &obj;
    if (&obj == getHero()) cancelOrders();
    obj.stop();
    obj.info()->record.status = ObjStatus::DEAD;
    // Written past setHp, so that dying shows no hurt pose and names no attacker.
    obj.info()->record.hp = 0;
    changed();
    the<EventManager>().dispatchEvent(EventName::MAP_OBJ_DEAD, held);
    if (obj.getObjId() == _attacker) endHostility();
    bool isPerson = obj.getCategory() == ObjCategory::HUMAN || ObjType::isImage(obj.getObjId());
    // Counts as the hero's kill only if his skill processor has just struck this one. Images count
    // as people, too.
    if (isPerson && the<WorldProcessManager>().getObjSkillProcessor().hasJustStruck(obj.getObjId()))
        the<EventManager>().dispatchEvent(EventName::ACTIVE_SCENE_KILL_PEOPLE);
}

void WorldManager::onGCPlayerDeadNotify(const GCPlayerDeadNotify&) {
    if (Hero* hero = getHero()) die(*hero);
}

// Changes only the status. The hp isn't touched here; it comes with the attribute and full-hp
// messages.
void WorldManager::onGCPlayerReliveRsp(const GCPlayerReliveRsp&) {
    Hero* hero = getHero();
    if (!hero) return;
    hero->info()->record.status = ObjStatus::NORMAL;
    changed();
}

void WorldManager::onGCObjMountNotify(const GCObjMountNotify& notify) {
    WorldObj* obj = getObj(notify.objId);
    if (!obj) return;
    obj->updateFiled("mountId", notify.mountId);
    if (obj == getHero()) getHero()->mountId = int(notify.mountId);
    changed();
}

void WorldManager::onGCObjFollowersNotify(const GCObjFollowersNotify& notify) {
    WorldObj* obj = getObj(notify.objId);
    if (!obj) return;
    obj->updateFiled("petId", notify.petId);
    obj->updateFiled("magicWeaponId", notify.magicWeaponId);
    changed();
}

// The position has to be set before WORLD_SET_POS, which ends the wait of TaskFindWayManager: its
// next step measures from where the hero now stands.
void WorldManager::onGCSetPosNotify(const GCSetPosNotify& notify) {
    if (Hero* hero = getHero()) hero->setPosition({notify.pos.x, notify.pos.y});
    changed();
    the<EventManager>().dispatchEvent(EventName::WORLD_SET_POS);
}

// ---- attributes

void WorldManager::setHp(WorldObj& obj, std::int64_t hp) {
    // Keeps the object alive through the events below, whose listeners may remove it.
    Ref<WorldObj> held = &obj;
    ObjRecord& record = obj.info()->record;
    // The upper bound gives way to a higher hp, in case maxHp is out of date: with maxHp 100, an
    // hp of 120 stays 120, and -5 becomes 0. Reaching 0 doesn't kill here; die is called when a
    // message tells of the death.
    std::int64_t old =
        std::exchange(record.hp, std::clamp<std::int64_t>(hp, 0, std::max<std::int64_t>(record.maxHp, hp)));
    if (old == record.hp) return;
    if (record.hp < old) {
        // Only somebody standing flinches, so that being hurt doesn't break off a walk or an
        // attack.
        if (obj.getAction() == ObjAction::STAND) obj.act(ObjAction::HURT, HurtTime);
        if (&obj == getHero()) heroIsHurt();
    }
    changed();
    the<EventManager>().dispatchEvent(EventName::SCENE_OBJ_HP_CHANGE, ObjHpEvent{obj.getObjId(), record.hp});
}

void WorldManager::takeAttrs(WorldObj& obj, const PropMap& attrs) {
    ObjRecord& record = obj.info()->record;
    PlayerLooks before = record.looks;
    int side = record.camp, title = record.title;
    // Held back until the loop is over. The keys come in the map's order, and listeners to
    // SCENE_OBJ_HP_CHANGE should find the new maxHp and the rest already in the record.
    std::optional<std::int64_t> hp;
    for (auto [key, value] : attrs) {
        if (key == RoleProp::hp) hp = value;
        else if (key == RoleProp::maxHp) record.maxHp = value;
        else if (key == RoleProp::mp) record.mp = value;
        else if (key == RoleProp::maxMp) record.maxMp = value;
        else if (key == RoleProp::level) record.level = int(value);
        else if (key == RoleProp::camp) record.camp = int(value);
        else if (key == RoleProp::power) record.power = value;
        else if (key == RoleProp::moveSpeed && value > 0) record.speed = int(value);
        else if (key == RoleProp::curTitle) record.title = int(value);
        else if (key == RoleProp::avatarId) record.looks.avatarId = std::uint32_t(value);
        else if (key == RoleProp::weaponId) record.looks.weaponId = std::uint32_t(value);
        else if (key == RoleProp::wingId) record.looks.wingId = std::uint32_t(value);
    }
    if (hp) setHp(obj, *hp);
    // The hp has announced itself in setHp. Changes of mp, level, power or speed alone aren't
    // announced.
    if (record.looks != before || record.camp != side || record.title != title) changed();
}

void WorldManager::onGCPlayerAttrBroadcast(const GCPlayerAttrBroadcast& notify) {
    if (WorldObj* obj = getObj(notify.playerId)) takeAttrs(*obj, notify.baseAttr);
}

void WorldManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    if (!getHero()) return;
    PropMap attrs = update.baseAttrI64;
    // insert leaves keys that are already there, so the 64-bit value wins where both maps have
    // one: hp 5 there and 7 here gives 5.
    attrs.insert(update.baseAttr.begin(), update.baseAttr.end());
    takeAttrs(*getHero(), attrs);
    if (auto name = update.baseAttrString.find(RoleProp::roleName); name != update.baseAttrString.end()) {
        getHero()->info()->record.objName = name->second;
        changed();
    }
}

void WorldManager::onGCFullHpNotify(const GCFullHpNotify& notify) {
    if (WorldObj* obj = getObj(notify.objId)) setHp(*obj, obj->getMaxHp());
}

// ---- fights of others

void WorldManager::onGCUseSkillNotify(const GCUseSkillNotify& notify) {
    WorldObj* caster = getObj(notify.casterId);
    // The hero's own skills must not make him his own attacker.
    if (!caster || caster == getHero()) return;
    caster->stop();
    caster->act(ObjAction::ATTACK, AttackTime);
    if (!getHero() || caster->getCategory() != ObjCategory::HUMAN ||
        distance(caster->getPosition(), getHero()->getPosition()) > NearHero)
        return;
    // One caster is remembered, the latest. heroIsHurt reads him when the hero's hp falls.
    _caster = notify.casterId;
    _castAt = the<Clock>().running();
}

// The server doesn't say whom a skill was meant for: who has just used one near a hurt hero has attacked him, unless a
// monster has.
void WorldManager::heroIsHurt() {
    const WorldObj* attacker = getObj(_caster);
    // A skill counts for one second: cast at 20.0, it explains a hurt at 20.8 but not one at 21.2.
    if (!attacker || the<Clock>().running() - _castAt > 1 || the<CompanyManager>().isMonsterStriking()) return;
    // Asked for at each such hurt, before the check for a new attacker, so that the time of peace
    // counts from the latest one.
    the<SchedulerCaller>().addCaller(PeaceTimer, {this, &WorldManager::endHostility}, 1, PeaceTime);
    // Listeners hear of a new attacker, not of each blow.
    if (std::exchange(_attacker, _caster) != _caster)
        the<EventManager>().dispatchEvent(EventName::HOSTILITY_CHANGE_EVENT, attacker->info()->record.career);
}

// Does nothing when there is no attacker, so it can be called at any time. The attacker is cleared
// before the event, whose career 0 says that there is none.
void WorldManager::endHostility() {
    if (std::exchange(_attacker, {}).empty()) return;
    the<SchedulerCaller>().removeCaller(PeaceTimer);
    the<EventManager>().dispatchEvent(EventName::HOSTILITY_CHANGE_EVENT, 0);
}

void WorldManager::onStrikeBack() {
    // He may have left the scene since he struck.
    if (!getObj(_attacker)) return;
    selectObj(_attacker);
    the<TargetManager>().setToAttackObjId(_world->getHeroId(), _attacker);
    the<HangupManager>().setHangup(true);
}

// The content of the answer isn't read: the collectable object nearest to the hero is taken for
// the one he picked up. It is only announced here, and stays in the scene until it is removed by
// other means.
void WorldManager::onGCPickItemRsp(const GCPickItemRsp&) {
    Hero* hero = getHero();
    WorldObj* nearest = nullptr;
    for (const auto& [id, obj] : _world->getObjs())
        if (hero && obj->getCategory() == ObjCategory::COLLECT &&
            (!nearest ||
             distance(obj->getPosition(), hero->getPosition()) < distance(nearest->getPosition(), hero->getPosition())))
            nearest = obj.get();
    if (nearest) the<EventManager>().dispatchEvent(EventName::MAP_PICK_UP_OBJ, Ref<WorldObj>(nearest));
}

// ---- orders

void WorldManager::selectObj(const ObjId& id) { the<TargetManager>().setCurrSelectObjId(_world->getHeroId(), id); }

// Gives up the selection only if it is a person of the scene; a selected monster or player stays
// selected.
void WorldManager::leaveNpc() {
    const WorldObj* there = getObj(the<TargetManager>().getCurrSelectObjId());
    if (!there || there->getCategory() != ObjCategory::NPC) return;
    ObjUnselectedEvent left{there->getObjId()};
    selectObj("");
    the<EventManager>().dispatchEvent(EventName::MAP_OBJ_UNSELECTED, left);
}

// Has to come before a new way is stored, since stopFindWay wipes whatever way is there.
// TaskFindWayManager keeps to this order itself.
void WorldManager::cancelOrders() {
    the<TaskFindWayManager>().stopFindWay();
    the<WorldProcessManager>().getObjSkillProcessor().cancel();
}

// Keeps a point 60 away from each edge: in a scene 1000 wide, x runs from 60 to 940. In one 100
// wide the upper bound would be 40, below the lower one, which std::clamp doesn't allow; the inner
// max lifts it to 60. Without a config or a width the point stays as it is.
Point WorldManager::within(Point at) const {
    const WorldConfig* cfg = _world->getWorldCfg();
    if (!cfg || cfg->maxRect.width <= 0) return at;
    return {std::clamp(at.x, Margin, std::max(Margin, float(cfg->maxRect.width) - Margin)),
            std::clamp(at.y, Margin, std::max(Margin, float(cfg->maxRect.height) - Margin))};
}

// Takes one walk without ending other orders. TaskFindWayManager walks through this method, so a
// cancelOrders here would end its way at the first step.
void WorldManager::walk(Point to) {
    Hero* hero = getHero();
    if (!hero || hero->isLock()) return;
    // Told before walkTo, while the hero still stands at the start. Both get the same goal inside
    // the scene.
    the<CompanyManager>().tellWalk(hero->getPosition(), within(to));
    hero->walkTo(within(to));
    changed();
}

// A new order of its own: the way, the skill under way and the talk with a person end first.
void WorldManager::walkHero(Point to) {
    cancelOrders();
    leaveNpc();
    walk(to);
}

// Locks are kept by name, and the hero is free only when none is left: if "a" and "b" lock him and
// "a" lets go, he stays locked. They are noted even without a hero, for the one who enters next.
void WorldManager::onLockWorld(const LockWorldEvent& event) {
    if (event.state) _locks.insert(event.info);
    else _locks.erase(event.info);
    Hero* hero = getHero();
    if (!hero) return;
    hero->locked = !_locks.empty();
    if (hero->locked) the<CompanyManager>().stopHero();
    changed();
}

WorldObj* WorldManager::addObj(Ref<ObjInfo> info) {
    WorldObj* obj = _world->addObj(std::move(info));
    changed();
    return obj;
}

void WorldManager::onAddObjs(const std::vector<Ref<ObjInfo>>& objs) {
    for (const Ref<ObjInfo>& info : objs) _world->addObj(info);
    changed();
}

void WorldManager::onMoveObjs(const std::vector<ObjMove>& moves) {
    for (const ObjMove& move : moves) {
        WorldObj* obj = getObj(move.objId);
        if (!obj) continue;
        obj->walkTo({move.worldPt.x, move.worldPt.y});
        // The timer's name holds the object's id, so that objects moving at once each have their
        // own arrival.
        the<SchedulerCaller>().addCaller("WorldManager_move_" + move.objId,
                                         {this,
                                          [this, move] {
                                              // Looked up anew, as the object may have been
                                              // removed or replaced on its way. The callback is
                                              // called even then, and a dir of 0 keeps the
                                              // direction.
                                              if (WorldObj* arrived = getObj(move.objId); arrived && move.dir)
                                                  arrived->info()->record.direction = move.dir;
                                              changed();
                                              move.callback(move.objId);
                                          }},
                                         1, obj->arrivesIn());
    }
    changed();
}

void WorldManager::onRemoveObjs(const std::vector<ObjId>& ids) {
    auto& target = the<TargetManager>();
    for (const ObjId& id : ids) {
        // The hero never leaves his own scene this way.
        if (id == _world->getHeroId()) continue;
        // What refers to the object is let go before it is removed, so that listeners to these
        // events can still find it. Both targets fall back to the hero's own id, as on entering a
        // scene.
        if (id == _attacker) endHostility();
        if (target.getToAttackObjId() == id) target.setToAttackObjId(_world->getHeroId());
        if (target.getCurrSelectObjId() == id) {
            target.setCurrSelectObjId(_world->getHeroId());
            the<EventManager>().dispatchEvent(EventName::MAP_OBJ_UNSELECTED, ObjUnselectedEvent{id});
        }
        _world->removeObj(id);
    }
    changed();
}

void WorldManager::onTurnObj(const ObjDirectionEvent& event) {
    WorldObj* obj = getObj(event.objId);
    // Relies on the directions lying in one run from SOUTH to SOUTH_EAST; values outside it are
    // ignored.
    if (!obj || event.dir < ObjDirection::SOUTH || event.dir > ObjDirection::SOUTH_EAST) return;
    obj->info()->record.direction = event.dir;
    changed();
}

} // namespace zk
