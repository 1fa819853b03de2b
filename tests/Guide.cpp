/*
 * Plays guides, which are rows of steps made of operations, and checks what ends them, what they
 * show and what they leave behind. One fixture writes small guides into the config tables, starts
 * them by event and keeps a text record of the step and done events they tell. Reading that record
 * empties it, so the order of checks matters. The other fixture creates a new role and lets the
 * guides of the tables start by themselves while the practice server answers. Time passes in
 * wait() and comes(), so an operation that ends a little after its start needs one of them before
 * its end can be seen.
 */
#include "events/Guide.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "events/Bag.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/Achievement.h"
#include "loaddata/Guide.h"
#include "module/LayerManager.h"
#include "module/modules/GuideModule/GuidePlaces.h"
#include "module/modules/MainModule/MainTopIconModule.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/CopyRoom.h"
#include "protocol/Guide.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "state/world/CameraManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// ended() looks for the literal text "done 5", so Own can't change without it.
constexpr int Own = 5, Other = 6;

// Opens the Guide module in a running game and listens to it, so a test builds a guide, starts it,
// sends events and compares what was told.
class Guides : public PlayerTest {
protected:
    // Writes both kinds of event into one list, so that their order can be checked as well as
    // their number.
    class Ear : public Object {
    public:
        std::vector<std::string> heard;
        void onStep(const GuideStep& step) {
            heard.push_back("step " + std::to_string(step.id) + "/" + std::to_string(step.step));
        }
        void onDone(int guide) { heard.push_back("done " + std::to_string(guide)); }
    };

    void SetUp() override {
        enterGame();
        module("Guide");
        auto& events = the<EventManager>();
        events.addEventListener(EventName::GUIDE_STEP_CHANGE, _ear.get(), &Ear::onStep, 10);
        events.addEventListener(EventName::GUIDE_DONE_EVENT, _ear.get(), &Ear::onDone, 10);
    }
    // The listeners were registered with the bare pointer of _ear, so they go before the base
    // class takes the game down.
    void TearDown() override {
        the<EventManager>().removeAll(_ear.get());
        PlayerTest::TearDown();
    }
    // A failed assertion leaves just this helper; the test that called it goes on and is marked as
    // failed.
    void module(std::string_view key) { ASSERT_TRUE(open(key)); }

    // A guide of steps, each with its operations.
    using Object = OperateConfig::Object;
    // Operation ids run on through the steps from guide * 100 + 1. Guide 5 with steps of one, two
    // and one operations gets 501, then 502 and 503, then 504. Making the same guide again
    // overwrites these rows, and a hundredth operation would take the id 600 that lies before
    // those of guide 6.
    void make(int guide, const std::vector<std::vector<Object>>& steps, int canSkip = 0) {
        GuideConfig cfg;
        int id = guide * 100;
        for (const auto& step : steps) {
            cfg.operate.emplace_back();
            for (const Object& object : step) {
                OperateConfig operation;
                operation.canSkip = canSkip;
                operation.object = object;
                require<OperateConfig>().add({++id, ""}) = operation;
                cfg.operate.back().push_back(id);
            }
        }
        require<GuideConfig>().add({guide, ""}) = cfg;
    }
    // The pair is the class that carries the operation out and the function within it; the tables
    // use the same two parts.
    static Object call(std::string kind, std::string function) {
        Object object;
        object.func = {std::move(kind), std::move(function)};
        return object;
    }
    // The event's name comes first, then the argument it must carry, written as text: {"a", "1"}
    // is met by the number 1 and not by 2. In this fixture the name hides the waitFor that
    // Beginner uses for captions.
    static Object waitFor(std::vector<std::string> event) {
        Object object = call("GuideFunc", "ListenEvent");
        object.listenEvent = std::move(event);
        return object;
    }
    void begin(int guide, int step = 1) { tell(EventName::GUIDE_START_EVENT, GuideStep{guide, step}); }
    // Starting a guide that still runs does nothing, so the one played before must have ended or
    // been killed.
    void play(const Object& object) { // alone in its guide
        make(Own, {{object}});
        begin(Own);
    }
    // Listeners have run by the time this returns, which is why tests can read the record on the
    // next line.
    void tell(std::string_view event, const Payload& payload = {}) {
        the<EventManager>().dispatchEvent(event, payload);
    }
    std::vector<std::string> heard() { return std::exchange(_ear->heard, {}); }
    // Takes the whole record with it. Once it has said true, the next call says false unless the
    // guide has ended again.
    bool ended() { // the guide that play() has begun
        auto all = heard();
        return std::ranges::count(all, "done 5") > 0;
    }

    // The answer is kept in isOver because ended() empties the record: without it, a second
    // question after the end would be answered with false.
    bool endsIn(int seconds) {
        bool isOver = false;
        return comes([&] { return isOver = isOver || ended(); }, seconds);
    }

    Ref<Ear> _ear = new Ear;
};

using Texts = std::vector<std::string>;

// ---- the course of a guide

TEST_F(Guides, EachStepEndsWithItsFirstOperation) {
    // The second step holds the operations 502 and 503. Whichever is done first ends it; here that
    // is 503, when c comes, and 502 is never met.
    make(Own, {{waitFor({"a", "1"})}, {waitFor({"b", "x"}), waitFor({"c", "1"})}, {waitFor({"a", "1"})}});
    begin(Own);
    tell("b", std::string("x"));
    tell("a", 2);
    EXPECT_EQ(heard(), Texts()) << "only what the present step waits for";
    tell("a", 1);
    EXPECT_EQ(heard(), Texts{"step 5/1"});
    tell("c", 1);
    EXPECT_EQ(heard(), Texts{"step 5/2"});
    tell(EventName::guideItemDone(Own), 502); // of a step that is over
    tell("b", std::string("x"));
    EXPECT_EQ(heard(), Texts());
    begin(Own);
    EXPECT_EQ(heard(), Texts()) << "it runs already";
    tell("a", 1);
    // The last step is told like the others, then the end of the guide, then step 0 to say that no
    // step is running.
    EXPECT_EQ(heard(), (Texts{"step 5/3", "done 5", "step 5/0"}));
    tell("a", 1);
    EXPECT_EQ(heard(), Texts());
}

TEST_F(Guides, CanBeLedElsewhereAndEnded) {
    make(Own, {{waitFor({"a", "1"})}, {waitFor({"b", "1"})}});
    // Starting at step 2 and jumping back to 1 makes b worthless again: the guide listens for a
    // until step 1 is over.
    begin(Own, 2);
    tell(EventName::GUIDE_JUMP_GUIDE_EVENT, GuideJumpEvent{Own, 1});
    tell("b", 1);
    EXPECT_EQ(heard(), Texts()) << "a jump tells no step";
    tell("a", 1);
    EXPECT_EQ(heard(), Texts{"step 5/1"});
    // Killing tells the end and step 0, but not the step that was cut short. A second kill finds
    // nothing running and tells nothing.
    tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
    EXPECT_EQ(heard(), (Texts{"done 5", "step 5/0"}));
    tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
    EXPECT_EQ(heard(), Texts());
    // The guide has two steps, so step 3 leaves nothing to play and it ends at once.
    begin(Own, 3); // past its end
    EXPECT_EQ(heard(), (Texts{"done 5", "step 5/0"}));
    begin(Own);
    close("Guide");
    EXPECT_EQ(heard(), Texts{"done 5"}) << "it is not over, so no step 0";
}

TEST_F(Guides, OneStandsByUntilLevel40) {
    // This guide is never started by the test; the module takes it up by itself when it opens.
    constexpr int Standing = 9999991;
    make(Standing, {{waitFor({"a", "1"})}, {waitFor({"b", "1"})}});
    for (int level : {40, 41}) {
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, level}}});
        close("Guide");
        open("Guide");
        // Drops whatever closing the module has told, so that the count below starts from nothing.
        heard();
        // At level 40 the first a tells step 1, and b tells step 2, the end and step 0. The guide
        // then stands by anew, so the last a tells step 1 again: 1 + 3 + 1 = 5. At 41 it doesn't
        // run.
        for (std::string_view event : {"a", "b", "a"}) tell(event, 1);
        EXPECT_EQ(heard().size(), level == 40 ? 5u : 0u) << level;
    }
}

// ---- what operations do

TEST_F(Guides, ChecksLetThroughWhoeverPasses) {
    // Level 40 is the edge for four cases below: Repeat passes with 39 but not with 40, DelayLevel
    // with 40 but not with 41.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 40}}});
    // Takes the operation by value, lets the change work on that copy and returns it, so a case
    // fits on one line of the table.
    auto with = [](Object object, auto change) { return change(object), object; };
    auto func = [](std::string name) { return call("GuideFunc", std::move(name)); };
    // The flag says whether the guide ends by itself. An unknown function name must pass, or a
    // guide would stand still for good, while an empty GuideObject doesn't.
    const std::pair<Object, bool> cases[] = {
        {with(func("CheckFuncState"), [](Object& o) { o.id = "6", o.state = "1"; }), true},
        {with(func("CheckFuncState"), [](Object& o) { o.id = "999999", o.state = "1"; }), false},
        {with(func("CheckVipExp"), [](Object& o) { o.mode = -1, o.vipExp = 1; }), false},
        {with(func("CheckVipExp"), [](Object& o) { o.mode = 1, o.vipExp = 1; }), true},
        {func("JoinGang"), false},
        {with(func("CheckExistTaskType"), [](Object& o) { o.taskType = 1; }), false},
        {with(func("Repeat"), [](Object& o) { o.level = 39; }), true},
        {with(func("Repeat"), [](Object& o) { o.level = 40; }), false},
        {with(call("GuideDelay", "DelayLevel"), [](Object& o) { o.level = 40; }), true},
        {with(call("GuideDelay", "DelayLevel"), [](Object& o) { o.level = 41; }), false},
        {with(call("GuideTalk", "PlotTalk"), [](Object& o) { o.talk = 3; }), true}, // there is no such dialog
        {call("GuideObject", ""), false},
        {call("GuideAction", ""), true},
        {func("NoSuchFunction"), true},
        {func("ExitTeam"), true},
        {func("HangUp"), true},
        {with(call("GuideScene", "LeaveScene"), [](Object& o) { o.type = "other"; }), false},
    };
    for (const auto& [object, passes] : cases) {
        // Nothing may be told inside the start itself; a passing check ends a moment later. The
        // kill afterwards clears the guides that still wait, since the next case uses the same
        // guide number.
        play(object);
        EXPECT_EQ(heard(), Texts()) << object.func[1] << " ends while it begins";
        wait(.05);
        EXPECT_EQ(ended(), passes) << object.func[0] << " " << object.func[1];
        tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
        heard();
    }
    EXPECT_EQ(sent<CGCopyRoomExitReq>(), 0);
}

TEST_F(Guides, WaitForWhatThePlayerDoes) {
    // No argument is named, yet the event alone isn't enough: with the first item id the guide
    // goes on waiting, with the second it ends.
    Object better = waitFor({"goodThingEvent"});
    play(better);
    tell(EventName::GOOD_THING_EVENT, ItemIdEvent{0x106141E0});
    EXPECT_FALSE(ended());
    tell(EventName::GOOD_THING_EVENT, ItemIdEvent{0x101120A0});
    EXPECT_TRUE(ended());

    Object level = call("GuideDelay", "DelayLevel");
    // Two levels up leaves room for a step that falls short. A hero of level 10 would wait for 12,
    // so 11 changes nothing and 12 ends it.
    level.level = the<RoleManager>().getLevel() + 2;
    play(level);
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, level.level - 1}}});
    EXPECT_FALSE(ended());
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, level.level}}});
    EXPECT_TRUE(ended());

    // The task is known as received before the operation starts, so what ends it is the change to
    // completed and not the first news of the task.
    push(GCTaskListRsp{{{.id = 10002, .state = TaskState::RECEIVED}}});
    Object task = call("GuideTask", "TaskState");
    task.taskId = 10002, task.state = "6";
    play(task);
    wait(.05);
    EXPECT_FALSE(ended());
    push(GCTaskConditionUpdateRsp{{{.id = 10002, .state = TaskState::COMPLETED}}});
    EXPECT_TRUE(ended());

    Object item = call("GuideFunc", "OnRecvItem");
    // The same item stands here twice with 3 each, but 6 aren't needed. The notices carry 2 and
    // then 3, at most 5 together, and the second one satisfies both entries.
    item.items = {{0x20010001, 3}, {0x20010001, 3}};
    play(item);
    push(GCItemChangeNotify{{{.itemId = 0x20010001, .count = 2}}});
    EXPECT_FALSE(ended());
    push(GCItemChangeNotify{{{.itemId = 0x20010001, .count = 3}}});
    EXPECT_TRUE(ended());

    make(Other, {{waitFor({"b", "1"})}});
    Object guide = call("GuideFunc", "DoGuide");
    // With waitting set, the outer guide stays open until the inner one is done. Both ends land in
    // the record, and ended() picks out the outer one.
    guide.guideId = Other, guide.waitting = true;
    play(guide);
    EXPECT_FALSE(ended());
    tell("b", 1);
    EXPECT_TRUE(ended()) << "with the other guide";
}

TEST_F(Guides, HoldInputAndIconsUntilTheyLetGo) {
    Object lock = call("GuideFunc", "LockAllInput");
    // The lock is a named node that outlives the guide which made it. A later operation with the
    // same name and the state "stop" removes it, and does so at once, before its own guide has
    // ended.
    lock.name = "story", lock.state = "start";
    play(lock);
    wait(.05);
    EXPECT_TRUE(ended());
    EXPECT_TRUE(findNamed("story")) << "it stays until another step takes it away";
    lock.state = "stop";
    play(lock);
    EXPECT_FALSE(findNamed("story"));
    wait(.05);
    EXPECT_TRUE(ended());

    Object icon = call("GuideFunc", "OpenIcon");
    icon.id = "987654";
    play(icon);
    EXPECT_TRUE(the<LockManager>().islock());
    // 1 isn't the icon this guide opens, so its wait goes on. Killing the guide must then release
    // the lock, as the operation never gets to its own end.
    tell(EventName::OPEN_MAIN_ICON_DONE, 1);
    EXPECT_FALSE(ended());
    tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
    EXPECT_FALSE(the<LockManager>().islock());
}

TEST_F(Guides, CanBeSkippedAfterAWhile) {
    // The last argument allows skipping. The button is still absent after 9.8 seconds and there
    // after 10.1.
    make(Own, {{waitFor({"a", "1"})}, {waitFor({"b", "1"})}}, 1);
    begin(Own);
    wait(9.8);
    EXPECT_FALSE(sees("跳过引导"));
    wait(.3);
    tap("跳过引导");
    EXPECT_EQ(heard(), Texts{"step 5/1"}) << "the step ends, not the guide";
    EXPECT_FALSE(sees("跳过引导"));
}

// ---- in the world

TEST_F(Guides, ActInTheWorld) {
    module("World");
    wait(1);
    auto& world = the<WorldManager>();
    Object kill = call("GuideScene", "KillMonster");
    // Pairs of kind and number: two of 7 and one of 8. The deaths 7, 9, 7 fulfil the first pair,
    // the 9 counts for nothing, and the 8 completes the list.
    kill.monsterList = {{7, 2}, {8, 1}};
    play(kill);
    auto dies = [&](std::uint32_t kind) {
        tell(EventName::MAP_OBJ_DEAD, Ref<WorldObj>(new WorldObj(new ObjInfo(ObjRecord{.objType = kind}))));
    };
    for (std::uint32_t kind : {7, 9, 7}) dies(kind);
    EXPECT_FALSE(ended());
    dies(8);
    EXPECT_TRUE(ended());

    Object monsters = call("GuideScene", "CreateMonster");
    monsters.monster = {{.objId = "made", .name = "石灵", .x = 900, .y = 800, .objType = 0x70010002, .hp = 50}};
    play(monsters);
    ASSERT_TRUE(world.getObj("made"));
    EXPECT_TRUE(world.getObj("made")->info()->calculateLocal);
    monsters.func[1] = "RemoveMonster";
    tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
    play(monsters);
    EXPECT_FALSE(world.getObj("made"));
    wait(.05);
    EXPECT_TRUE(ended());

    Point at = world.getHero()->getPosition();
    Object point = call("GuideScene", "MoveToPoint");
    // The target lies 200 to the right in the world he is already in, so walking there is enough.
    // The marker stands until he arrives and goes with the guide.
    point.sceneId = world.getQuarnel().getWorldId(), point.pos = GuidePoint{at.x + 200, at.y};
    play(point);
    wait(.05);
    EXPECT_TRUE(world.getObj("2500853761")) << "the marker on the ground";
    shot("guide-marker");
    world.walkHero({at.x + 200, at.y});
    EXPECT_TRUE(endsIn(10));
    EXPECT_FALSE(world.getObj("2500853761"));

    Object look = call("GuideScene", "ChangeCamera");
    // The lock is held while the camera is under way, 0.2 seconds, and must be free again once the
    // guide has ended.
    look.objId = "0", look.time = .2;
    play(look);
    EXPECT_TRUE(the<LockManager>().islock());
    wait(.3);
    EXPECT_TRUE(ended());
    EXPECT_FALSE(the<LockManager>().islock());

    Object walk = call("GuideScene", "HeroAutoMove");
    // He has walked since the position was last read, so it is read anew.
    at = world.getHero()->getPosition();
    // 29 off on both axes is about 41 in a straight line and still counts as being there. The 100
    // of the second try is really walked, and the direction asked for is taken up at the end of
    // the way.
    walk.worldPt = {at.x + 29, at.y - 29}, walk.dir = ObjDirection::WEST;
    play(walk);
    EXPECT_EQ(world.getHero()->direction(), ObjDirection::WEST) << "he is near enough and only turns";
    tell(EventName::GUIDE_KILL_GUIDE_EVENT, Own);
    heard();
    walk.worldPt = {at.x - 100, at.y}, walk.dir = ObjDirection::NORTH;
    play(walk);
    EXPECT_TRUE(endsIn(5));
    EXPECT_EQ(world.getHero()->direction(), ObjDirection::NORTH);

    Object entrance = call("GuideScene", "Entrance");
    play(entrance);
    EXPECT_FALSE(ended());
    tell(EventName::ENTRANCEANI_GUIDEEND_EVENT);
    EXPECT_TRUE(ended());
}

TEST_F(Guides, TheServerTakesTheHeroFarAway) {
    module("World");
    wait(1);
    auto& world = the<WorldManager>();
    Object jump = call("GuideByServer", "JumpToPoint");
    jump.sceneId = world.getQuarnel().getWorldId();
    Point at = world.getHero()->getPosition();
    // 3001 away is too far to walk, so the server is asked; the 50 at the end of this test sends
    // no request.
    jump.pos = GuidePoint{at.x + 3001, at.y};
    // The end needs both the new position and the server's answer. They may arrive in either
    // order, and the first of them alone must not end the guide.
    for (bool placedFirst : {true, false}) {
        forgetSent();
        play(jump);
        EXPECT_EQ(sent<CGDoGuideStepReq>(), 1);
        auto place = [&] { push(GCSetPosNotify{{at.x + 3001, at.y}}); };
        auto answer = [&] { push(GCDoGuideStepRsp{{Own, 1}}); };
        // An answer for step 2, while step 1 is running, must be passed over.
        push(GCDoGuideStepRsp{{Own, 2}});
        placedFirst ? place() : answer();
        EXPECT_FALSE(ended());
        placedFirst ? answer() : place();
        wait(.05);
        EXPECT_TRUE(ended());
        // Puts him back, so that the next round starts as far from the target as this one.
        push(GCSetPosNotify{{at.x, at.y}});
    }
    forgetSent();
    jump.pos = GuidePoint{at.x + 50, at.y};
    play(jump);
    EXPECT_EQ(sent<CGDoGuideStepReq>(), 0) << "he walks there";
    wait(.05);
    EXPECT_TRUE(ended());
}

// ---- what is shown

TEST_F(Guides, ShowsEndByThemselvesOrWithATouch) {
    Size screen = the<Scene>().size();
    Object swipe = call("GuideShow", "ShowSlideAction");
    // Left without a time, the show still counts 8 seconds after 2.1 have passed. A drag of 10 is
    // too short to end it and one of 40 is enough; with time set to 1 it ends untouched.
    play(swipe);
    wait(2.1);
    EXPECT_TRUE(sees("8秒"));
    shot("guide-swipe");
    Point from{screen.width / 2, 200};
    drag(from, from + Point{0, 10});
    EXPECT_FALSE(ended());
    drag(from, from + Point{0, 40});
    EXPECT_TRUE(ended());
    swipe.time = 1;
    play(swipe);
    wait(1.05);
    EXPECT_TRUE(ended());

    Object fly = call("GuideShow", "ShowFlyShopUI");
    fly.text = "%d秒后前往云梦镇", fly.showTime = 3, fly.sceneId = 1001;
    play(fly);
    EXPECT_TRUE(sees("确定(3)"));
    wait(1.1);
    // The caption carries the seconds left, 2 after 1.1 of 3, so the tap has to name the caption
    // as it reads at that moment.
    EXPECT_TRUE(sees("确定(2秒)"));
    shot("guide-flight");
    tap("确定(2秒)");
    EXPECT_TRUE(ended());

    Object alert = call("GuideShow", "ShowAlert");
    alert.data = {{"text", "山魈王来袭！"}};
    play(alert);
    frame();
    shot("guide-alert");
    tap("立刻反击");
    EXPECT_TRUE(ended());

    Object window = call("GuideShow", "CommonWindow");
    window.starPos = GuidePoint{0, 50};
    window.uiControlList = {{.controlName = "image", .image = "image/xinshouyindao_chongwu.png"},
                            {.controlName = "button",
                             .image = "#common2plist/cm_but_huangseda_normal.png",
                             .buttonText = "知道了",
                             .pos = {0, -160},
                             .closeSelf = true}};
    play(window);
    tap("知道了");
    EXPECT_TRUE(ended());

    Object egg = call("GuideShow", "ShowWord");
    // endTime isn't the length of the whole show: after 0.9 + 2.5 = 3.4 seconds it still runs, and
    // by 9.4 it is over.
    egg.starPos = egg.endPos = GuidePoint{640, 420}, egg.endTime = 1;
    play(egg);
    wait(.9);
    shot("guide-egg");
    wait(2.5);
    EXPECT_FALSE(ended());
    wait(6);
    EXPECT_TRUE(ended());
}

TEST_F(Guides, PointAtAPlaceOfTheScreen) {
    module("World");
    standIn({"Role"});
    wait(1);
    Object click = call("GuideClick", "Click2");
    click.percentPos = {.5f, .5f};
    // The edge of the hole lies between 34 and 36 from the middle. A touch inside goes through to
    // the world and leaves the guide running; one outside lands on the mask, ends the guide and
    // opens Role.
    click.mask = GuideMask{.width = 100, .height = 100};
    click.module = GuideDeed{.name = "Role"};
    play(click);
    Point centre = the<Scene>().centre();
    EXPECT_TRUE(the<LockManager>().islock()) << "the hero begins nothing by himself meanwhile";
    tapAt(centre + Point{34, 0});
    EXPECT_FALSE(ended()) << "the world has taken that touch";
    tapAt(centre + Point{36, 0});
    EXPECT_TRUE(ended());
    EXPECT_TRUE(isOpen("Role"));
    EXPECT_FALSE(the<LockManager>().islock());

    close("Role");
    play(click);
    // The middle moves from 640 to 780, so the touch goes to 814. A hole left in its old place
    // would not reach that far, and the guide would end.
    resize({1560, 720});
    tapAt(the<Scene>().centre() + Point{34, 0});
    EXPECT_FALSE(ended()) << "the hole is in the middle of the new screen";
    tapAt({1550, 300});
    EXPECT_TRUE(ended());
    resize({1280, 720});

    Object shield = call("GuideClick", "DoModule");
    // The last click has opened Role again, which gives this one something to close: it is still
    // open after 2.9 seconds and gone after 3.1.
    shield.clickShield = GuideDeed{.closeModule = "Role", .time = 3};
    play(shield);
    wait(2.9);
    EXPECT_TRUE(isOpen("Role"));
    wait(.2);
    EXPECT_FALSE(isOpen("Role")) << "it acts by itself after its time";
    EXPECT_TRUE(ended());

    Object slide = call("GuideClick", "Slide");
    slide.text = "走到那边去";
    play(slide);
    Point at = the<WorldManager>().getHero()->getPosition();
    // Both walks are measured from where he stood at the start: 4 is too little to count as
    // moving, 6 is enough.
    the<WorldManager>().walkHero({at.x + 4, at.y});
    wait(.5);
    EXPECT_FALSE(ended());
    the<WorldManager>().walkHero({at.x + 6, at.y});
    wait(.5);
    EXPECT_TRUE(ended());

    Object talk = call("GuideClick", "ShowTalkOnScene");
    talk.text = "当心身后！", talk.id = the<WorldManager>().getQuarnel().getHeroId();
    play(talk);
    wait(.1);
    EXPECT_TRUE(sees("当心身后！"));
    tapAt({200, 200});
    wait(.05);
    EXPECT_TRUE(ended());
    EXPECT_FALSE(sees("当心身后！"));
}

TEST_F(Guides, FollowTheirControlAndEndWithIt) {
    open("Setting");
    wait(.5);
    Object click = call("GuideClick", "Click2");
    // No such control exists, and the guide gives up on it between 4.8 and 5.2 seconds.
    click.dynamicPos = GuideWhere{.where = "Setting:NoSuchButton"};
    play(click);
    wait(4.8);
    EXPECT_FALSE(ended());
    wait(.4);
    EXPECT_TRUE(ended()) << "nobody is held up by what isn't there";

    Node* button = the<LayerManager>().getLayer(12)->add<Node>()->size(90, 40)->pos(300, 300)->name("target")->z(9);
    int taps = 0;
    // An owner for the tap handlers. Plain Object means the operation type inside this fixture,
    // hence the zk:: in front.
    class Counter : public zk::Object {
    } counter;
    button->onTap({&counter, [&taps] { ++taps; }});
    click.dynamicPos->where = "target";
    click.mask2 = GuideMask();
    click.text = "点这里";
    // The same touch has to reach the control's own handler and, through this event, end the
    // guide.
    click.event = {"Button_Click_Event", "target"};
    play(click);
    wait(.5);
    button->pos(700, 200);
    wait(.5);
    // 345, 320 was the middle of the 90 by 40 button at 300, 300. After the move to 700, 200 the
    // middle is 745, 220, and the hole must have followed it.
    tapAt({345, 320});
    EXPECT_EQ(taps, 0);
    EXPECT_FALSE(ended()) << "it is elsewhere now";
    tapAt({745, 220});
    frame();
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(ended());
    play(click);
    wait(.5);
    // Moves the control off the screen. The guide neither ends at once nor blocks other touches,
    // but it gives up after about the same time as for a control that was never there.
    button->pos(-300, 0);
    wait(.5);
    EXPECT_FALSE(ended());
    Node* next = button->parent()->add<Node>()->size(90, 40)->pos(300, 300)->z(9);
    next->onTap({&counter, [&taps] { ++taps; }});
    tapAt({345, 320});
    EXPECT_EQ(taps, 2) << "nothing is covered while the control is away";
    wait(5);
    EXPECT_TRUE(ended());
    // The handlers refer to locals of this test, so the nodes must not outlive it.
    button->remove();
    next->remove();
}

// ---- the guides that there are

// The hero fights on by himself, so the skill mostly cools down when a new player comes to touch it.
TEST_F(Guides, TheFirstSkillNeedNotBeReady) {
    enterMainScreen();
    tell(EventName::SKILL_PAGE_START_CD, SkillIdEvent{1002});
    // Starts right at the step that asks for the skill, with the cooldown already set off. The
    // touch must end the guide even so.
    begin(136004, 2);
    wait(1);
    auto skill = GuidePlaces::find("Main:Skill2");
    ASSERT_TRUE(skill);
    tapAt(skill->middle());
    frame();
    EXPECT_EQ(std::ranges::count(heard(), "done 136004"), 1);
}

TEST_F(Guides, EachStepOfTheTablesIsKnown) {
    // Static, so that the sink, a lambda without captures, can reach it; it keeps its content
    // between runs and is therefore cleared first.
    static std::string faults;
    faults.clear();
    LogSink former = setLogSink([](std::string_view line) { faults += line; });
    require<GuideConfig>(), require<OperateConfig>();
    // The former sink returns before the checks, so their own output isn't collected as a fault of
    // the tables.
    setLogSink(former);
    EXPECT_EQ(faults, "");
    for (auto& [id, guide] : require<GuideConfig>())
        for (const auto& step : guide.operate)
            for (int operation : step) {
                const OperateConfig* cfg = require<OperateConfig>().find(operation);
                // Stops the test on a missing row, because the lines after it read through the
                // pointer.
                ASSERT_TRUE(cfg) << id.number << " " << operation;
                ASSERT_EQ(cfg->object.func.size(), 2u) << operation;
                EXPECT_TRUE(ClassRegistry::has(".module.modules.GuideModule." + cfg->object.func[0])) << operation;
            }
}

TEST_F(Guides, WhoeverIsNoBeginnerSeesNone) {
    startsWith({"Task"});
    enterMainScreen();
    EXPECT_TRUE(the<GuideManager>().getGuideMap().empty());
    EXPECT_TRUE(the<GuideManager>().createGuideFormList().empty());
}

// Starts as a newly created role with the guides of the tables, for tests of what a new player
// meets.
class Beginner : public PlayerTest {
protected:
    void begin() {
        createRole();
        EXPECT_TRUE(comes([&] { return isGuided(136001, 1); }, 20));
    }
    // The map holds the present step under the guide's number. A guide that isn't running has no
    // entry, so that is checked before the step is compared.
    bool isGuided(int guide, int step) const {
        auto running = the<GuideManager>().getGuideMap().find(guide);
        return running != the<GuideManager>().getGuideMap().end() && running->second == step;
    }
    // Accepts a bare caption or one with its module in front, as in "TaskTalk:接受任务". The place is
    // looked up before the half second of waiting, so the control must stand still meanwhile.
    void touch(std::string_view where) {
        std::optional<Rect> place;
        ASSERT_TRUE(comes([&] { return (place = GuidePlaces::find(where)).has_value(); }, 20)) << where;
        wait(.5); // the hole has closed in on it
        tapAt({place->x + place->width / 2, place->y + place->height / 2});
        frame();
    }
};

TEST_F(Beginner, IsLedFromTheFirstMinute) {
    begin();
    wait(1);
    shot("guide-walk");
    tapAt({100, 400});
    EXPECT_TRUE(isGuided(136001, 1)) << "only the place that is meant can be touched";
    tapAt(the<Scene>().centre() + Point{80, -205});
    EXPECT_TRUE(comes([&] { return isGuided(136001, 2); }, 3));
    wait(1);
    shot("guide-task");
    touch("继续任务");
    EXPECT_TRUE(comes([&] { return isOpen("TaskTalk"); }, 10));
    wait(1);
    shot("guide-talk");
    touch("TaskTalk:接受任务");
    EXPECT_TRUE(comes([&] { return the<GuideManager>().isGuideDone(136001); }, 3));
    EXPECT_FALSE(the<LockManager>().islock());

    // It comes no more, also after he has been away.
    PlayerId id = the<RoleManager>().getPlayerId();
    // Back to the choice of server and in again. The equal player id shows it is the same role,
    // and once the Guide module is open, two more seconds give a finished guide the chance to come
    // back wrongly.
    the<LoginManager>().backToSelectSever();
    wait(1);
    tap("登录");
    wait(1);
    ASSERT_TRUE(comes([&] { return isOpen("Guide"); }, 30));
    wait(2);
    EXPECT_EQ(the<RoleManager>().getPlayerId(), id);
    EXPECT_TRUE(the<GuideManager>().isGuideDone(136001));
    EXPECT_TRUE(the<GuideManager>().getGuideMap().empty());
}

TEST_F(Beginner, CanComeBackToAGuide) {
    open("NetState");
    begin();
    // Refusing comes before the cut, so that no new connection can succeed until the test allows
    // it. The first time the guide is kept at its step; the second time, on leaving for the login,
    // its skip button and its lock must be gone.
    server().refuses = true;
    cut();
    waitFor("重新连接");
    server().refuses = false;
    tap("重新连接");
    EXPECT_TRUE(comes([&] { return !isOpen("NetError"); }, 10));
    EXPECT_TRUE(isGuided(136001, 1));
    server().refuses = true;
    cut();
    waitFor("返回登录");
    tap("返回登录");
    wait(2);
    EXPECT_FALSE(sees("跳过引导"));
    EXPECT_FALSE(the<LockManager>().islock());
    shot("guide-left");
}

TEST_F(Beginner, IsShownAFunctionBeforeHeIsLedToIt) {
    constexpr int Guild = 136007;
    // Takes the starting condition from the other guides before the role exists, so that none of
    // them gets in between.
    for (auto& [id, guide] : require<GuideConfig>())
        if (id.number != Guild) guide.begin.reset();
    createRole();
    ASSERT_TRUE(comes([&] { return isOpen("Main"); }, 20));
    PracticePlayer& player = *server().player();
    while (player.role.level < 19) practiceGainExp(player, 2000, 0);
    bool isShown = false;
    Ref<Object> ear = new Object;
    the<EventManager>().addEventListener<int>(EventName::OPEN_MAIN_ICON_START, ear.get(), [&](int) { isShown = true; });
    // Closes the task dialog each time it is asked, then answers whether an icon has begun to
    // open.
    auto isFree = [&] { return close("TaskTalk"), isShown; };
    EXPECT_TRUE(comes(isFree, 30)) << "what has opened until then";
    wait(5);
    // Icons opened on the way to level 19 have set the flag already. Cleared here, it can be set
    // again just by what level 20 brings.
    isShown = false;
    while (player.role.level < 20) practiceGainExp(player, 2000, 0);
    open(AchievementTipsData{.achievementId = 134006}); // which leaves the icons free
    // The result of isFree() is dropped on purpose; it is called to keep the dialog shut while the
    // guide is awaited.
    EXPECT_TRUE(comes([&] { return isFree(), isGuided(Guild, 1); }, 30));
    EXPECT_TRUE(isShown);
    // The listener writes to a local of this test, so it is removed before that local is gone.
    the<EventManager>().removeEventListener(EventName::OPEN_MAIN_ICON_START, ear.get());
    auto isUnfolded = [&] { return module<MainTopIconModule>("MainTopIcon").isExpanded(); };
    ASSERT_TRUE(comes([&] { return isGuided(Guild, 2) && isUnfolded(); }, 10));
    open("GangMain");
    wait(1);
    close("GangMain"); // he doesn't want to join one
    EXPECT_TRUE(comes([&] { return !isUnfolded(); }, 15)) << "his skills lie below the icons";
}

TEST_F(Beginner, MeetsHisFirstBossesInTrials) {
    struct Case {
        int guide, copyId, level;
    };
    require<GuideConfig>().find(136001)->begin.reset(); // he has found his way already
    createRole();
    ASSERT_TRUE(comes([&] { return isOpen("Main"); }, 20));
    PracticePlayer& player = *server().player();
    // The same hero goes through both: level 50 leads into copy 111103 under guide 136009, then
    // six more levels lead into 105107 under 136010.
    for (const Case& one : {Case{136009, 111103, 50}, {136010, 105107, 56}}) {
        SCOPED_TRACE(one.copyId);
        while (player.role.level < one.level) practiceGainExp(player, 20000, 0);
        player.setProp(RoleProp::power, practiceUsualPower(one.level)); // he has put on what he has got
        // Closes on each question the windows that come up on the way, then compares the copy he
        // is in; outside of one the id is 0.
        auto isIn = [&] {
            for (std::string_view window : {"TaskTalk", "ItemRareTips", "LoginGift"}) close(window);
            return the<RoleManager>().getCopyId() == one.copyId;
        };
        ASSERT_TRUE(comes(isIn, 40));
        EXPECT_TRUE(comes([&] { return sees("挑战成功"); }, 90));
        shot("guide-boss-" + std::to_string(one.copyId));
        EXPECT_TRUE(comes([&] { return the<GuideManager>().isGuideDone(one.guide); }, 10));
        EXPECT_TRUE(comes([] { return the<RoleManager>().getCopyId() == 0; }, 40));
        // Unlike isIn, this leaves TaskTalk open, since that window is the sign that the story
        // continues.
        auto goesOn = [&] {
            close("ItemRareTips"), close("LoginGift");
            return isOpen("TaskTalk");
        };
        EXPECT_TRUE(comes(goesOn, 60)) << "with the story";
    }
}

// ---- functions to come

TEST_F(Guides, TellsOfFunctionsToCome) {
    open(SystemNoticeData{.openPage = 8});
    wait(.5);
    EXPECT_TRUE(sees("上古神器"));
    shot("system-notice");
    tap("45");
    close("SystemNotice");
    // The notice is closed first and opened afresh with another page; 99 must bring up an entry
    // too.
    open(SystemNoticeData{.openPage = 99});
    EXPECT_TRUE(sees("灵魂"));
}

} // namespace
} // namespace zk
