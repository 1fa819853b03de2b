/*
 * Plays the world as a whole against the practice server: walking, locks, fights, death, buffs,
 * the camera and its pictures. The fixture enters the game in Town, and tests then act through the
 * managers, through dispatched events or through push(), which stands for a message from the
 * server. wait() lets the hero walk, the server answer and cooldowns pass, so the checks depend on
 * its lengths. What the client does is read from the hero, from the events caught by hear() and
 * from the requests counted by sent(), which forgetSent() sets back.
 */
#include "core/Tables.h"
#include "events/Combat.h"
#include "module/modules/WorldModule/Place.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "protocol/GameEnum.h"
#include "protocol/Move.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/CameraManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TargetManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"
#include "support/PlayerTest.h"
#include "tables/Copy.h"

namespace zk {
namespace {

constexpr int Town = 1001, Field = 1002;
constexpr int Monkey = 0x70010001;

class World : public PlayerTest {
protected:
    World() {
        // The wait after entering gives the scene time to come up before hero() is used, as that
        // follows the pointer unchecked.
        enterGame();
        wait(.5);
    }
    Hero& hero() { return *the<WorldManager>().getHero(); }
    GameWorld& world() { return the<WorldManager>().getQuarnel(); }
    void go(int scene) {
        // A failed assertion here leaves go() but not the test that called it.
        the<WorldManager>().enterWorld({.worldId = scene});
        wait(.3);
        ASSERT_EQ(world().getWorldId(), scene);
    }
    // Payload has to be named by the caller, as it can't be deduced from a lambda. Listeners are
    // registered under _ear, so one call in TearDown() drops them together.
    template <class Payload> void hear(std::string_view event, std::function<void(const Payload&)> heard) {
        the<EventManager>().addEventListener<Payload>(event, _ear.get(), heard);
    }
    void TearDown() override {
        // The handlers capture locals of the test, which are gone by now. They have to be removed
        // before the base class closes the game and may raise events.
        the<EventManager>().removeAll(_ear.get());
        PlayerTest::TearDown();
    }

private:
    struct Ear : Object {};
    Ref<Ear> _ear = new Ear;
};

TEST_F(World, FloorsOfOneCopyLookAlike) {
    // front() is reached only from inside the loop over the same list, so a copy without scenes
    // does no harm.
    for (const auto& [id, copy] : require<CopyConfig>())
        for (int scene : copy.sceneList)
            EXPECT_EQ(Place::of(scene).ground, Place::of(copy.sceneList.front()).ground) << scene << " is elsewhere";
}

TEST_F(World, HeroWalksThroughGatewaysToSomebody) {
    std::vector<int> targets;
    // Told twice for this walk: with Field when he sets out and with 0 when he has arrived.
    hear<WayTarget>(EventName::HERO_TASK_AUTO_MOVING, [&](const WayTarget& way) { targets.push_back(way.sceneId); });
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                      FindWayEvent{.worldId = Field, .toObjId = "60201"});
    wait(1);
    EXPECT_EQ(world().getWorldId(), Town) << "he walks to the gateway first";
    EXPECT_TRUE(hero().isWalking());
    wait(12);
    ASSERT_EQ(world().getWorldId(), Field);
    EXPECT_LT(distance(hero().getPosition(), world().getObj("60201")->getPosition()), 120);
    EXPECT_EQ(the<TargetManager>().getCurrSelectObjId(), "60201");
    EXPECT_EQ(targets, (std::vector{Field, 0}));
}

TEST_F(World, AWalkOfThePlayerEndsTheOrder) {
    the<TaskFindWayManager>().find({Field, {1000, 700}});
    wait(.5);
    the<WorldManager>().walkHero({2200, 1350});
    EXPECT_FALSE(the<TaskFindWayManager>().isOnWay());
    wait(5);
    EXPECT_EQ(world().getWorldId(), Town);
    EXPECT_EQ(hero().getPosition(), (Point{2200, 1350}));
    // A goal outside the scene is moved to the nearest place he may stand on, here (60, 3140), and
    // he still walks there.
    the<WorldManager>().walkHero({-500, 90000});
    wait(16);
    EXPECT_EQ(hero().getPosition(), (Point{60, 3140})) << "he stays within the scene";
}

TEST_F(World, LocksHoldHim) {
    // This lock holds back the order but keeps it: he sets out after unlock() without being asked
    // again.
    the<LockManager>().lock("talk");
    the<TaskFindWayManager>().find({Town, {2200, 1350}});
    wait(1);
    EXPECT_FALSE(hero().isWalking()) << "he starts nothing by himself";
    the<LockManager>().unlock("talk");
    wait(.2);
    EXPECT_TRUE(hero().isWalking());
    // A lock of the world stops him in the middle of his walk and refuses the player's own
    // walkHero() as well. It has to be released under the same name.
    the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{"plot", true});
    EXPECT_FALSE(hero().isWalking());
    the<WorldManager>().walkHero({100, 100});
    EXPECT_FALSE(hero().isWalking());
    go(Field);
    EXPECT_TRUE(hero().isLock()) << "also in the next scene";
    the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{"plot", false});
    EXPECT_FALSE(hero().isLock());
}

TEST_F(World, HeFliesAndFights) {
    std::int64_t exp = the<RoleManager>().getProp(RoleProp::exp);
    int dead = 0;
    hear<Ref<WorldObj>>(EventName::MAP_OBJ_DEAD,
                        [&](const Ref<WorldObj>& obj) { dead += obj->getObjType() == Monkey; });
    the<TaskFindWayManager>().flyway(WayTarget{Field, {1060, 760}, {.autoAttack = true}});
    wait(.5);
    EXPECT_EQ(world().getWorldId(), Field);
    EXPECT_TRUE(the<HangupManager>().getHangup());
    wait(25);
    EXPECT_GE(dead, 3);
    EXPECT_NE(the<RoleManager>().getProp(RoleProp::exp), exp);
    EXPECT_LT(hero().getHp(), hero().getMaxHp()) << "they strike back";
    the<HangupManager>().setHangup(false);
    // Comes after auto-fight is switched off, so that the requests of the fight aren't counted and
    // 0 means he has really stopped.
    forgetSent();
    wait(3);
    EXPECT_EQ(sent<CGUseSkillReq>(), 0);
}

TEST_F(World, HisShoesCarryHimWhereItIsFar) {
    push(GCUpdataFuncRsp{{{ENUM::FUNC_ID::FLY, 1}}});
    the<SettingManager>().setAutoFly(true);
    // The same event makes him walk through the gateway when he can't fly. With the function open
    // and the setting on, he is in Field within the second in which he would still be on his way.
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                      FindWayEvent{.worldId = Field, .worldPt = {1060, 760}});
    wait(1);
    EXPECT_EQ(world().getWorldId(), Field);
    Point there = hero().getPosition();
    EXPECT_LT(distance(there, {1060, 760}), 200);
    // No scene is given, so the goal is in the current one. It is 300 away, which he covers on
    // foot.
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                      FindWayEvent{.worldPt = {there.x + 300, there.y}});
    wait(.3);
    EXPECT_TRUE(hero().isWalking()) << "a few steps aren't worth a flight";
}

TEST_F(World, HeFightsOnlyWhatHeSeesWhereThatIsSet) {
    go(Field);
    the<SettingManager>().setChange(SettingManager::rangeType, true);
    the<HangupManager>().setHangup(true);
    auto& skills = the<WorldProcessManager>().getObjSkillProcessor();
    // He is placed directly, without a walk, and target() is asked at once, so it has to go by his
    // position at the time of the call.
    hero().setPosition({3100, 1900});
    EXPECT_FALSE(skills.target());
    hero().setPosition({1060, 760});
    EXPECT_TRUE(skills.target());
}

TEST_F(World, ASkillRunsToItsTargetAndCoolsDown) {
    go(Field);
    server().player()->setProp(RoleProp::attack, 1); // so that the monster lasts
    WorldObj* foe = world().nearestMonster(hero().getPosition(), Monkey);
    ASSERT_TRUE(foe);
    the<WorldManager>().selectObj(foe->getObjId());
    auto& skills = the<WorldProcessManager>().getObjSkillProcessor();
    std::vector<int> cast;
    hear<SkillIdEvent>(EventName::SKILL_PAGE_START_CD, [&](const SkillIdEvent& skill) { cast.push_back(skill.id); });
    std::int64_t hp = foe->getHp();
    // True means that the order was accepted, not that the skill was cast. The cast and its
    // cooldown event follow when he is within reach.
    EXPECT_TRUE(skills.attack(1002, 1));
    EXPECT_TRUE(cast.empty()) << "he has to get there first";
    wait(4);
    EXPECT_EQ(cast, std::vector{1002});
    EXPECT_EQ(last<CGUseSkillReq>().targetId, foe->getObjId());
    EXPECT_LT(foe->getHp(), hp);
    EXPECT_FALSE(skills.attack(1002, 1)) << "6 s of cooldown";
    // Cooldowns belong to single skills: 1002 still waits while 1001 can start.
    EXPECT_TRUE(skills.attack(1001, 1));
    the<EventManager>().dispatchEvent(EventName::SKILL_EFFECT_CLEAR_SKILLS_CD, std::vector{1002});
    wait(1);
    EXPECT_TRUE(skills.attack(1002, 1));
    EXPECT_FALSE(skills.attack(999999, 1));
}

TEST_F(World, DeathAndRevival) {
    go(Field);
    the<HangupManager>().setHangup(true);
    // What is to be resumed is kept apart from the state itself, so setHangup(false) below doesn't
    // lose it.
    the<HangupManager>().setHangupBeforeDead(true);
    push(GCPlayerDeadNotify{"1", "山魈王", 68});
    EXPECT_TRUE(hero().isDeath());
    the<HangupManager>().setHangup(false);
    forgetSent();
    the<WorldManager>().walkHero({100, 100});
    EXPECT_FALSE(hero().isWalking());
    EXPECT_FALSE(the<WorldProcessManager>().getObjSkillProcessor().attack(1001, 1));
    push(GCPlayerReliveRsp{});
    EXPECT_FALSE(hero().isDeath());
    the<HangupManager>().delayResumeHangup();
    // Auto-fight comes back after some 3 s: not yet at 2.8, but by 3.2.
    wait(2.8);
    EXPECT_FALSE(the<HangupManager>().getHangup());
    wait(.4);
    EXPECT_TRUE(the<HangupManager>().getHangup());
}

TEST_F(World, ObjectsOfTheClient) {
    int gone = 0;
    hear<ObjUnselectedEvent>(EventName::MAP_OBJ_UNSELECTED,
                             [&](const ObjUnselectedEvent& event) { gone += event.toObjId == "boss"; });
    Ref<ObjInfo> info =
        new ObjInfo(ObjRecord{.objId = "boss", .objType = Monkey, .pos = {2300, 1530}, .hp = 100, .maxHp = 100},
                    ObjCategory::MONSTER);
    // The client works out the blows on this object itself. So attack() kills it at once, with no
    // wait and no request to the server.
    info->setCalculateLocal(true);
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, std::vector{info});
    ASSERT_TRUE(world().getObj("boss"));
    EXPECT_NE(world().getObj("boss")->info(), info) << "the world keeps a description of its own";
    forgetSent();
    the<WorldManager>().selectObj("boss");
    EXPECT_TRUE(the<WorldProcessManager>().getObjSkillProcessor().attack(1001, 1));
    EXPECT_TRUE(world().getObj("boss")->isDeath());
    EXPECT_EQ(sent<CGUseSkillReq>(), 0) << "no server knows it";
    // An unknown id is skipped and the hero stays although he is named. Death and removal together
    // may report the lost selection just once.
    the<EventManager>().dispatchEvent(EventName::MAP_REMOVE_SCENE_OBJS,
                                      std::vector<ObjId>{"boss", "nobody", hero().getObjId()});
    EXPECT_FALSE(world().getObj("boss"));
    EXPECT_TRUE(world().getHero());
    EXPECT_EQ(gone, 1);

    // A header knows only some fields, and takes over only those that come.
    ObjInfo shown(ObjRecord{.objId = "1", .objName = "石灵", .level = 65, .hp = 50, .maxHp = 100});
    ObjInfo change;
    // set() records that the field has come, so a 0 counts as a value and replaces 50. objName was
    // not set and leaves the name alone.
    change.set(&ObjRecord::hp, 0);
    shown.attachObjInfo(change);
    EXPECT_EQ(shown.record.hp, 0);
    EXPECT_EQ(shown.record.objName, "石灵");
}

TEST_F(World, APlayerWhoAttacksIsToldAndStruckBack) {
    std::vector<int> careers;
    hear<int>(EventName::HOSTILITY_CHANGE_EVENT, [&](const int& career) { careers.push_back(career); });
    push(GCObjEnterNotify{{{.objId = "4294969999", .pos = {2250, 1530}, .career = 2}}, {}, {}});
    std::int64_t hp = hero().getHp();
    push(GCPlayerDataUpdata{{{RoleProp::hp, hp - 10}}});
    EXPECT_TRUE(careers.empty()) << "nobody has used a skill";
    // A loss of hp alone names nobody. It is put down to a player who has used a skill before it,
    // whose career 2 is then reported; the further loss doesn't report him again.
    push(GCUseSkillNotify{"4294969999", 2001});
    push(GCPlayerDataUpdata{{{RoleProp::hp, hp - 20}}});
    push(GCPlayerDataUpdata{{{RoleProp::hp, hp - 30}}});
    EXPECT_EQ(careers, std::vector{2});
    push(GCObjEnterNotify{{{.objId = "4294969998", .pos = {2250, 1530}, .career = 1}}, {}, {}});
    // No loss of hp follows this skill, so the hero still strikes back at the first player.
    push(GCUseSkillNotify{"4294969998", 1001}); // on a monster
    the<EventManager>().dispatchEvent(EventName::HOSTILITY_ATTACK_EVENT);
    EXPECT_EQ(the<TargetManager>().getToAttackObjId(), "4294969999");
    the<HangupManager>().setHangup(false);
    // After some 10 s without another blow the enemy is forgotten, which is told as career 0.
    wait(10.5);
    EXPECT_EQ(careers, (std::vector{2, 0}));

    push(GCUseSkillNotify{"4294969999", 2001});
    push(GCPlayerDataUpdata{{{RoleProp::hp, hp - 40}}});
    // When the enemy leaves the scene, the 0 comes at once and not after those 10 s.
    push(GCObjLeaveNotify{{"4294969999"}});
    EXPECT_EQ(careers, (std::vector{2, 0, 2, 0})) << "nobody is left to strike";
}

TEST_F(World, SkillsAndBuffs) {
    auto& skills = the<SkillManager>();
    // The last number is the place, counted from 1: 1002 with 2 lands in slots[1]. Nothing has
    // place 4, so slots[3] is null, and 1006 with 0 isn't in a slot but is the angery skill.
    push(GCGetSkillDataRsp{{{1001, 1, 0, 1}, {1002, 3, 1, 2}, {1003, 1, 0, 3}, {1006, 1, 0, 0}}});
    std::vector<PlayerSkill*> slots = skills.getBattleSkill();
    ASSERT_EQ(slots.size(), 7u);
    EXPECT_EQ(slots[1]->skillType, 1002);
    EXPECT_FALSE(slots[3]);
    EXPECT_EQ(skills.getAngerySkill()->skillType, 1006);
    EXPECT_FALSE(skills.getLingBaoSkill());
    EXPECT_EQ(skills.getSkillLevel(4711), 0);

    forgetSent();
    skills.setChangeUseList(1, 1003); // onto the second slot, whose skill changes places with it
    skills.setChangeAutoState(1003, 1);
    // An unknown skill is ignored and must not empty the slot.
    skills.setChangeUseList(1, 4711);
    EXPECT_EQ(sent<CGSwitchSkillReq>(), 0);
    // Changes are gathered until here and go out as one request. The second call finds nothing
    // left to send.
    skills.saveChangeToServer();
    skills.saveChangeToServer();
    EXPECT_EQ(sent<CGSwitchSkillReq>(), 1);
    wait(.1);
    EXPECT_EQ(skills.getBattleSkill()[1]->skillType, 1003);
    EXPECT_EQ(skills.getBattleSkill()[2]->skillType, 1002);
    EXPECT_EQ(skills.getSkill(1003)->isAuto, 1);

    PlayerId me = the<RoleManager>().getPlayerId();
    // A buff on the player goes into the list of SkillManager and one on somebody else to his
    // object in the world. One for an unknown target is dropped.
    push(GCAddBuffNotify{{{.buffId = 82, .targetId = me, .lastTime = 300},
                          {.buffId = 4, .targetId = practicePersonId(Feng)},
                          {.buffId = 4, .targetId = "nobody"}}});
    // No wait lies between the push and this check, so the time of arrival can be compared
    // exactly.
    EXPECT_EQ(skills.getBuffList().at(82).startTime, the<Clock>().milliseconds());
    EXPECT_TRUE(world().getObj(practicePersonId(Feng))->getBuffers().contains(4));
    push(GCRemoveBuffNotify{{{me, 82}}});
    EXPECT_FALSE(skills.getBuffList().contains(82));
}

TEST_F(World, ScenesCanForbidAutoFight) {
    the<HangupManager>().setHangup();
    EXPECT_TRUE(the<HangupManager>().getHangup());
    // Has to be set before he enters: arriving in the scene ends the auto-fight that is on, and
    // later calls are refused there.
    the<WorldManager>().getWorldCfg(Field)->autoAttack = false;
    go(Field);
    EXPECT_FALSE(the<HangupManager>().getHangup());
    the<HangupManager>().setHangup();
    EXPECT_FALSE(the<HangupManager>().getHangup());
}

TEST_F(World, TheCameraFollows) {
    auto& camera = the<CameraManager>();
    Point home = hero().getPosition();
    int done = 0;
    camera.lookToPoint(home.x + 200, home.y, 1, {&camera, [&] { ++done; }});
    wait(.5);
    // The camera moves evenly, so after half of the 1 s it has covered 100 of the 200.
    EXPECT_NEAR(camera.position().x, home.x + 100, 5);
    wait(.6);
    EXPECT_EQ(done, 1);
    camera.lookToObj("nobody", .2, {&camera, [&] { ++done; }});
    wait(.3);
    EXPECT_EQ(done, 2) << "also for somebody who is gone";
    go(Field);
    EXPECT_EQ(camera.position(), hero().getPosition());
}

TEST_F(World, Looks) {
    the<ModuleManager>().open("World");
    wait(.3);
    push(GCUseSkillNotify{practicePersonId(Luo), 2001});
    push(GCObjMoveNotify{.objId = practicePersonId(Ting), .from = {2320, 1390}, .to = {2380, 1520}, .speed = 300});
    wait(.3);
    shot("world-players"); // one rides, one casts before her wings, and one walks away behind hers
    // Takes the last child beside her name, so it depends on the wings being there.
    EXPECT_GT(find("听雨眠")->parent()->children().back()->z(), 0) << "her wings lie on her back";
    the<WorldManager>().walkHero({3200, 1640});
    wait(4);
    shot("world-gateway");
    // The camera follows the hero, so the gateway is found by its offset from the centre of the
    // screen and not by its place in the scene.
    tapAt(the<Scene>().centre() + Point{160, -60});
    wait(2);
    EXPECT_EQ(world().getWorldId(), Field) << "a tap on a gateway leads through it";
    the<TaskFindWayManager>().flyway(WayTarget{Field, {1060, 760}, {.autoAttack = true}});
    wait(5);
    shot("world-fight");
    the<HangupManager>().setHangup(false);
    wait(1);
    // The fight before may have used 1003, and attack() would refuse it during its cooldown.
    the<EventManager>().dispatchEvent(EventName::SKILL_EFFECT_CLEAR_SKILLS_CD, std::vector{1003});
    EXPECT_TRUE(the<WorldProcessManager>().getObjSkillProcessor().attack(1003, 1));
    // He may have to run to his target first, so this waits up to 60 * .05 = 3 s for the blow to
    // begin. The picture is then taken .25 s into it.
    for (int i = 0; i < 60 && hero().getAction() != ObjAction::ATTACK; ++i) wait(.05);
    EXPECT_EQ(hero().getAction(), ObjAction::ATTACK);
    wait(.25);
    shot("world-skill");
    the<ModuleManager>().close("World");
}

} // namespace
} // namespace zk
