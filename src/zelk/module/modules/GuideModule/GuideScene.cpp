/*
 * Carries out the guide steps that act in the game world. begin() hands a table of names and
 * functions to runFunction(). Some of these functions do their work at once and end the step
 * through delayEndItem(); others register an event, a timer or a callback whose handler calls
 * endItem() once its condition is met. Handlers keep their progress in _left and _walking, clear()
 * takes back the marks, and the lock on the camera is lifted by onLooked() or at the latest by
 * dispose().
 */
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "events/Copy.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "events/World.h"
#include "module/common/UIUtilWidgets.h"
#include "module/modules/GuideModule/GroundMarker.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "protocol/World.h"
#include "state/player/RoleManager.h"
#include "state/world/CameraManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"

namespace zk {

// Acts in the world: people and monsters of its own, ways, the camera, and what the player does there.
class GuideScene : public GuideBase {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override {
        // This is how a step with guideEntrance(), which does nothing itself, comes to its end.
        addEvent(EventName::ENTRANCEANI_GUIDEEND_EVENT, &GuideScene::endItem, isRegister);
    }
    void begin() override;
    void clear() override;

private:
    void guideAddSceneObj();
    void guideRemoveSceneObj();
    void guideCreateMonster();
    void guideRemoveMonster();
    void guideKillMonster();
    void onDead(const Ref<WorldObj>& obj);
    void guideMoveToPoint();
    void watchHero();
    void guideEnterScene();
    void onEntered();
    void guideLeaveScene();
    void guideAllObjByType();
    void guideChangeCamera();
    void onLooked();
    void guideChangeScene();
    void guideObjectMove();
    void guideHeroAutoMove();
    void moveAll(std::vector<ObjMove> moves);
    void onArrived(const ObjId& id);
    void guideCollectItem();
    void onDrop(const Ref<WorldObj>& obj);
    void onPickUp(const Ref<WorldObj>& obj);
    void guideEntrance() {}
    void guideMainLayerShow() { the<EventManager>().dispatchEvent(EventName::MAINLAYER_SHOWORHIDE, true); }
    void guidePlayMonsterVoice() { registerCmd(&GuideScene::onObjEnter, true); }
    void onObjEnter(const GCObjEnterNotify& notify);
    void guideShowHeroMount();
    void guideFindWayPoint();

    // Locking and unlocking must use the same name, so it is built in one place.
    std::string cameraLock() const { return tagged("Guide_Move_Camera"); }

    std::map<std::uint32_t, int> _left; // kinds with how many have still to die
    std::map<ObjId, int> _walking;      // with the direction that each is to face
    Ref<Node> _mark;                    // over what is to be collected
    bool _isMarked = false;             // the ground
};
ZK_CLASS(GuideScene)

namespace {

constexpr float UsualArea = 150, Beside = 30;
constexpr int AfterOthers = -100;
constexpr double FindWayDelay = .01;

} // namespace

void GuideScene::begin() {
    using S = GuideScene;
    static constexpr Function<S> Functions[] = {{"AddSceneObj", &S::guideAddSceneObj},
                                                {"RemoveSceneObj", &S::guideRemoveSceneObj},
                                                {"CreateMonster", &S::guideCreateMonster},
                                                {"RemoveMonster", &S::guideRemoveMonster},
                                                {"KillMonster", &S::guideKillMonster},
                                                {"MoveToPoint", &S::guideMoveToPoint},
                                                {"EnterScene", &S::guideEnterScene},
                                                {"LeaveScene", &S::guideLeaveScene},
                                                {"AllObjByType", &S::guideAllObjByType},
                                                {"ChangeCamera", &S::guideChangeCamera},
                                                {"ChangeScene", &S::guideChangeScene},
                                                {"ObjectMove", &S::guideObjectMove},
                                                {"HeroAutoMove", &S::guideHeroAutoMove},
                                                {"CollectItem", &S::guideCollectItem},
                                                {"Entrance", &S::guideEntrance},
                                                {"MainLayerShow", &S::guideMainLayerShow},
                                                {"PlayMonsterVoice", &S::guidePlayMonsterVoice},
                                                {"ShowHeroMount", &S::guideShowHeroMount},
                                                {"FindWayPoint", &S::guideFindWayPoint}};
    runFunction(Functions);
}

void GuideScene::clear() {
    // The exchange empties the field before remove() runs, so a further clear() finds nothing left
    // to do.
    if (_mark) std::exchange(_mark, nullptr)->remove();
    // The ground marker is reached through static calls and not owned here, so a step hides it
    // only if it has shown it.
    if (std::exchange(_isMarked, false)) GroundMarker::hide();
}

void GuideScene::dispose() {
    if (isDisposed()) return;
    // The step may be disposed of while the camera is still on its way. Without this the lock
    // would depend on a callback to onLooked() that may no longer come.
    the<LockManager>().unlock(cameraLock());
    GuideBase::dispose();
}

// ---- people and monsters

void GuideScene::guideAddSceneObj() {
    // The world gets a copy, so what it does to its object does not change the data of the step.
    if (object().objInfo) the<WorldManager>().addObj(new ObjInfo(*object().objInfo));
    delayEndItem(tagged("Guide_Add_Scene_Obj_Dealy"));
}

void GuideScene::guideRemoveSceneObj() {
    if (!object().objId.empty()) the<WorldManager>().removeObj(object().objId);
    delayEndItem(tagged("Guide_Remove_Scene_Obj_Dealy"));
}

void GuideScene::guideCreateMonster() {
    std::vector<Ref<ObjInfo>> monsters;
    for (const GuideMonster& each : object().monster) {
        // The table gives one hp value, which fills both hp and maxHp, so the monster starts at
        // full health.
        ObjRecord record{.objId = each.objId,
                         .objType = each.objType,
                         .objName = each.name,
                         .pos = {each.x, each.y},
                         .direction = each.dir,
                         .level = 1,
                         .hp = each.hp,
                         .maxHp = each.hp};
        monsters.push_back(new ObjInfo(std::move(record), ObjCategory::MONSTER));
        monsters.back()->setCalculateLocal(true);
    }
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, monsters);
    delayEndItem(tagged("Guide_Create_Monster_Dealy"));
}

void GuideScene::guideRemoveMonster() {
    std::vector<ObjId> ids;
    // The ids come from this step's own monster list, not from the step that created them, so the
    // table has to repeat them here.
    for (const GuideMonster& each : object().monster) ids.push_back(each.objId);
    the<EventManager>().dispatchEvent(EventName::MAP_REMOVE_SCENE_OBJS, ids);
    delayEndItem(tagged("Guide_Create_Monster_Dealy"));
}

void GuideScene::guideKillMonster() {
    // A copy to count down, by kind. With {7: 2, 9: 1} the step ends after two deaths of kind 7
    // and one of kind 9, in whatever order; a third death of kind 7 no longer counts, because its
    // entry is gone.
    _left = object().monsterList;
    addEvent(EventName::MAP_OBJ_DEAD, &GuideScene::onDead, true);
}

void GuideScene::onDead(const Ref<WorldObj>& obj) {
    // A null object is treated like a kind that is not on the list.
    auto kind = obj ? _left.find(obj->getObjType()) : _left.end();
    if (kind == _left.end()) return;
    if (--kind->second <= 0) _left.erase(kind);
    if (_left.empty()) endItem();
}

void GuideScene::onObjEnter(const GCObjEnterNotify& notify) {
    for (const ObjRecord& monster : notify.monsterList) {
        if (monster.objType != object().monsterId) continue;
        the<AudioManager>().playAudio(object().audioId);
        // Returning after the first match means that a notice with three such monsters plays the
        // sound once and ends the step once.
        return endItem();
    }
}

// ---- the hero's ways

void GuideScene::guideMoveToPoint() {
    // The hero's position is polled: a count of 0 lets the timer repeat, and watchHero() ends the
    // step when he is there.
    addTimer(tagged("Guide_RolePosition_Schedule"), {this, &GuideScene::watchHero}, 0, 0);
}

void GuideScene::watchHero() {
    const GameWorld& world = the<WorldManager>().getQuarnel();
    // While the hero is missing or in another world nothing happens and the next call tries again.
    // The marker is therefore put down by the first call that gets past this line.
    if (world.getWorldId() != object().sceneId || !world.getHero() || !object().pos) return;
    if (!std::exchange(_isMarked, true)) GroundMarker::show(place());
    const GuidePoint& area = *object().pos;
    Point away = world.getHero()->getPosition() - place();
    // Width and height are those of the full area around place(), so half of them counts to each
    // side. Without a width, 150 / 2 = 75 applies: a hero 74 to the side is inside, one at 75 is
    // not. Both axes must fit.
    bool isThere = std::abs(away.x) < (area.width > 0 ? area.width : UsualArea) / 2 &&
                   std::abs(away.y) < (area.height > 0 ? area.height : UsualArea) / 2;
    if (isThere) endItem();
}

void GuideScene::guideEnterScene() {
    // A hero who is already there need not enter again, so waiting for the event could hold the
    // step up.
    if (the<WorldManager>().getQuarnel().getWorldId() == object().sceneId)
        return delayEndItem(tagged("enter_scene_delay"));
    addEvent(EventName::ENTRANCE_ENTER_END, &GuideScene::onEntered, true, AfterOthers);
}

void GuideScene::onEntered() {
    // Entering some other world first does no harm, as the listener stays until the right one is
    // reached.
    if (the<WorldManager>().getQuarnel().getWorldId() == object().sceneId) endItem();
}

void GuideScene::guideLeaveScene() {
    if (object().type != "plot") return;
    the<EventManager>().dispatchEvent(EventName::COPY_PLOT_COPY_FINISH);
    delayEndItem(tagged("Guide_LeaveScene_Delay"));
}

void GuideScene::guideChangeScene() {
    // Where the player is already in that scene, nothing is entered and the step just runs out.
    if (object().sceneId != the<RoleManager>().getSceneId())
        the<WorldManager>().enterWorld({.worldId = object().sceneId, .teleportEffect = object().way});
    delayEndItem(tagged("Guide_ChangeScene_Delay"));
}

void GuideScene::guideFindWayPoint() {
    the<EventManager>().dispatchEvent(
        EventName::MAP_FIND_WAY_TO_OBJ,
        FindWayEvent{.worldId = std::atoi(field("sceneId").c_str()), .toObjId = field("toObjId")});
    delayEndItem(tagged("GuideScene_guideFindWayPoint"), FindWayDelay);
}

// ---- what is seen

void GuideScene::guideAllObjByType() {
    int category = std::atoi(object().type.c_str());
    // Another state leaves the view as it is, but the step still ends below.
    if (object().state == "hide" || object().state == "show") {
        the<ViewManager>().hideCategory(category, object().state == "hide");
        the<WorldManager>().changed();
    }
    delayEndItem(tagged("Guide_AllMonster_Schedule"));
}

void GuideScene::guideChangeCamera() {
    // Locked before the camera is sent off, because with a time of 0 the callback may come at once
    // and has to find the lock already there.
    the<LockManager>().lock(cameraLock());
    auto& camera = the<CameraManager>();
    double time = object().time.value_or(0);
    Callback<void()> done{this, &GuideScene::onLooked};
    // The id "0" stands for the player himself. Another id names an object of the world, and the
    // point counts only when the id is empty.
    if (object().objId == "0") camera.lookToObj(the<RoleManager>().getPlayerId(), time, done);
    else if (!object().objId.empty()) camera.lookToObj(object().objId, time, done);
    else if (object().pos) camera.lookToPoint(place().x, place().y, time, done);
}

void GuideScene::onLooked() {
    // The lock goes first, so that whatever endItem() sets off finds the camera free.
    the<LockManager>().unlock(cameraLock());
    endItem();
}

// His own mount, or another one, which he then keeps.
void GuideScene::guideShowHeroMount() {
    Hero* hero = the<WorldManager>().getHero();
    std::string mount = field("avatarId1");
    if (hero && !mount.empty()) {
        // Base 0 lets the table write the id in decimal or in hexadecimal: "16" and "0x10" both
        // give 16. A leading zero means octal, so "010" gives 8.
        hero->updateFiled("mountId", std::strtoll(mount.c_str(), nullptr, 0));
        the<WorldManager>().changed();
    }
    delayEndItem(tagged("GuideScene.guideShowHeroMount"), object().endTime);
}

// ---- walks

void GuideScene::guideObjectMove() {
    std::vector<ObjMove> moves;
    // The last field is the callback, left empty here because moveAll() fills it in.
    for (const GuideMove& each : object().objs) moves.push_back({each.objId, each.worldPt, each.dir, {}});
    // With a time given, the step ends after it even if somebody has not arrived; otherwise the
    // last arrival ends it. The delay is set before the walk begins, since arrivals may come
    // during moveAll() and end the step there.
    if (object().time) delayEndItem(tagged("guide_object_move_delay"), *object().time);
    moveAll(std::move(moves));
}

void GuideScene::guideHeroAutoMove() {
    const Hero* hero = the<WorldManager>().getHero();
    if (!hero) return endSoon();
    Point away = hero->getPosition() - Point{object().worldPt.x, object().worldPt.y};
    // A hero less than 30 away on both axes is near enough and is only turned: 29 and 29 counts as
    // there, 30 on one axis makes him walk.
    if (std::abs(away.x) < Beside && std::abs(away.y) < Beside) {
        the<EventManager>().dispatchEvent(EventName::MAP_OBJ_CHANGE_DIRECTION,
                                          ObjDirectionEvent{hero->getObjId(), object().dir});
        return delayEndItem("guide_delay_end_item_hero_move");
    }
    if (object().time) delayEndItem(tagged("guide_hero_auto_move_delay"), *object().time);
    moveAll({{hero->getObjId(), object().worldPt, object().dir, {}}});
}

void GuideScene::moveAll(std::vector<ObjMove> moves) {
    for (ObjMove& move : moves) {
        // Noted before the event goes out, as somebody who already stands at his goal may report
        // back during the dispatch. An object listed twice has one entry, with the later
        // direction, so its first arrival settles it.
        _walking[move.objId] = move.dir;
        move.callback = {this, &GuideScene::onArrived};
    }
    the<EventManager>().dispatchEvent(EventName::MAP_MOVE_SCENE_OBJS, moves);
}

void GuideScene::onArrived(const ObjId& id) {
    auto walked = _walking.find(id);
    // Covers a second report from somebody whose arrival has been dealt with.
    if (walked == _walking.end()) return;
    // Copied out because erase() destroys the entry. Erasing before the dispatch keeps a handler
    // that reports the same arrival again from being counted twice.
    int direction = walked->second;
    _walking.erase(walked);
    the<EventManager>().dispatchEvent(EventName::MAP_OBJ_CHANGE_DIRECTION, ObjDirectionEvent{id, direction});
    if (_walking.empty()) endItem();
}

// ---- what is to be picked up

void GuideScene::guideCollectItem() { addEvent(EventName::MAP_DROP_OBJ, &GuideScene::onDrop, true); }

void GuideScene::onDrop(const Ref<WorldObj>& obj) {
    if (!obj || obj->getObjType() != object().objType) return;
    // The first fitting drop is enough. With this listener gone, a second drop cannot put up
    // another mark or register the pick-up again.
    addEvent(EventName::MAP_DROP_OBJ, &GuideScene::onDrop, false);
    addEvent(EventName::MAP_PICK_UP_OBJ, &GuideScene::onPickUp, true);
    if (_mark) _mark->remove();
    // Kept in _mark as well as handed to the map, so that clear() can take it away when the step
    // is over.
    _mark = new Node;
    _mark->pos(place());
    UIUtil::addNavigator(_mark.get(), {},
                         {.file = "#common2plist/xinshouyindao_yindaojiantou.png",
                          .dir = 4,
                          .text = object().text,
                          .motion = sequence({moveBy(.5f, {0, 15}), moveBy(.5f, {0, -15})})});
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_OBJ_DISPLAY, ObjDisplayEvent{object().objId, _mark});
}

void GuideScene::onPickUp(const Ref<WorldObj>& obj) {
    // The type is compared and not the id, so picking up another object of the same type ends the
    // step too.
    if (obj && obj->getObjType() == object().objType) endItem();
}

} // namespace zk
