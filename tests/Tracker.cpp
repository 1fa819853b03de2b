/*
 * Checks the side box that lists the player's tasks and his team, from single rows up to whole
 * rounds that are played against the practice server. Many tests push server messages by hand and
 * read the visible text. Others tap a row and read the last task from TaskManager, which tells
 * whether it was started. Task news reaches the rows in a delayed refresh of about half a second,
 * which is why waits of .6 follow most pushes; a whole new list shows after one frame.
 */
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "events/Main.h"
#include "events/Notice.h"
#include "events/Task.h"
#include "loaddata/ChangeCareer.h"
#include "loaddata/Origin.h"
#include "module/modules/CopyModule/SideBoxModule.h"
#include "practice/PracticeServer.h"
#include "protocol/GameEnum.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "protocol/Team.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Main = 10001, Daily = 30001;

// The side box of the main screen in the open world: the tasks, and the team.
class Tracker : public PlayerTest {
protected:
    Tracker() { startsWith({"Task", "Teams"}); }
    void start() {
        enterMainScreen();
        forgetSent();
    }
    // Opens just the world and the side box, after the level has been set, so the box is built for
    // that level from the start. start goes through the whole main screen instead and keeps the
    // player's own level.
    void startAtLevel(int level) {
        enterGame();
        setLevel(level);
        the<ModuleManager>().open("World");
        the<ModuleManager>().open("MainMinBox");
        wait(.1);
    }
    // The level comes as a server message, so the client learns of it in the usual way.
    void setLevel(int level) { push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, level}}}); }
    template <class Payload> void tell(std::string_view event, const Payload& payload) {
        the<EventManager>().dispatchEvent(event, payload);
    }
    // The message carries the whole list: a task that isn't in it disappears from the box.
    void list(std::vector<TaskRecord> tasks) {
        push(GCTaskListRsp{std::move(tasks)});
        frame();
    }
    // Gives 0 when no task was started, so tests can compare ids without asking for a missing
    // task.
    int lastRun() { return the<TaskManager>().getLastTask() ? the<TaskManager>().getLastTask()->getId() : 0; }
    CopyInfoUI* panel() { return module<SideBoxModule>("MainTask").panel(); }
};

TEST_F(Tracker, TheArrowFoldsAndUnfoldsItsList) {
    start();
    ASSERT_TRUE(sees("清扫赤焰狐"));
    Point arrow{280, 488};
    tapAt(arrow);
    wait(.5);
    EXPECT_FALSE(sees("清扫赤焰狐"));
    // The arrow moves to the left edge together with the folded list, so it is tapped at another x
    // but at the same height.
    tapAt({22, arrow.y});
    wait(.5);
    EXPECT_TRUE(sees("清扫赤焰狐"));
}

TEST_F(Tracker, FitsAllScreens) {
    struct Shape {
        const char* name;
        Size size;
    };
    for (const Shape& shape : {Shape{"16-9", {1280, 720}}, {"4-3", {1280, 960}}, {"20-9", {1600, 720}}}) {
        resize(shape.size);
        start();
        tap("清扫赤焰狐");
        wait(.3);
        shot(std::string("tracker-") + shape.name);
        tap("队伍");
        wait(.1);
        shot(std::string("tracker-team-") + shape.name);
        // Both screens are closed so that the next round builds them for its own size.
        close("Main");
        close("World");
        wait(.1);
    }
}

TEST_F(Tracker, ATapGoesOnWithATask) {
    startAtLevel(60);
    EXPECT_TRUE(sees("【主线】初到云梦\n拜访药师苏青禾\n与镇长白眉翁交谈"));
    tap("初到云梦");
    EXPECT_EQ(lastRun(), Main);
    wait(4);
    tap("接受任务");
    wait(6);
    EXPECT_EQ(the<TaskManager>().getTaskById(Main)->getState(), TaskState::RECEIVED);
    tap("继续");
    wait(.7);
    EXPECT_TRUE(sees("拜访药师苏青禾（已完成）"));
    EXPECT_TRUE(sees("可提交"));
    tap("领取奖励");
    wait(2);
    EXPECT_TRUE(sees("落霞除害")) << "the next one";
    EXPECT_FALSE(sees("初到云梦"));
}

TEST_F(Tracker, ADailyRoundGoesOnByItself) {
    start();
    tap("清扫赤焰狐");
    // Walking and fighting take a varying time, so this looks once a second for the next task and
    // gives up after 90.
    for (int i = 0; i < 90 && !sees("驱散幽冥蝠"); ++i) wait(1);
    wait(1);
    EXPECT_TRUE(sees("驱散幽冥蝠(1/20)"));
    EXPECT_EQ(lastRun(), 30002);
    shot("tracker-daily");
}

TEST_F(Tracker, WhoLeavesTheBeastsOfATaskFightsWhoeverComes) {
    start();
    tap("清扫赤焰狐");
    ASSERT_TRUE(comes([] { return the<TaskManager>().getFoughtMonster() != 0; }, 20));
    constexpr int Trial = 2201;
    // He enters another scene in the middle of the fight. The monster of the task must be
    // forgotten by then, or he would go on looking for it there.
    the<CopySceneManager>().checkAndEnterScene({.worldId = Trial, .autoBuy = 1});
    ASSERT_TRUE(comes([] { return the<RoleManager>().getSceneId() == Trial; }, 10));
    EXPECT_EQ(the<TaskManager>().getFoughtMonster(), 0u);
}

TEST_F(Tracker, SideTasksAskForThings) {
    start();
    list({{.id = 10003, .state = TaskState::RECEIVED},
          {.id = Daily, .state = TaskState::RECEIVED, .process = 2},
          {.id = 20003, .state = TaskState::RECEIVED}});
    tap("药师的账本");
    wait(.5);
    EXPECT_TRUE(isOpen("SourcePop")) << "he has none of the pills";
    EXPECT_TRUE(sees("前往挂机"));
    EXPECT_EQ(sent<CGTaskNextReq>(), 0);
    shot("tracker-side");
    close("SourcePop");
    // Two of the three pills are put in his bag, and the row has to count them without a tap or a
    // new task list.
    server().player()->addItem(0x20010001, 2);
    wait(1);
    EXPECT_TRUE(sees("药师的账本\n交付小还丹（2/3）"));
}

TEST_F(Tracker, RowsFollowTheTasks) {
    startAtLevel(49);
    EXPECT_TRUE(sees("初源·青木"));
    EXPECT_FALSE(sees("野外挂机"));
    // The hunting row appears at level 50 and was absent at 49. A taskDailyNum of 5 is shown one
    // lower, as 4/20, while the progress of 1 is shown as it is.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 50}, {RoleProp::taskDailyNum, 5}}});
    list({{.id = Daily, .state = TaskState::RECEIVED, .process = 1}});
    EXPECT_TRUE(sees("清扫赤焰狐(4/20)\n击败赤焰狐（1/4）"));
    EXPECT_TRUE(sees("前往万兽山挂机"));
    EXPECT_FALSE(sees("初到云梦"));
    // The flag belongs to the whole program, so it is set back at the end and can't reach other
    // tests. It takes effect when the next list builds the rows, and leaves the main task alone.
    GameLauncher::IS_AUDIT_VERSION = true;
    list({{.id = Daily}, {.id = Main}});
    EXPECT_TRUE(sees("初到云梦"));
    EXPECT_FALSE(sees("清扫赤焰狐") || sees("野外挂机") || sees("初源"));
    GameLauncher::IS_AUDIT_VERSION = false;
}

TEST_F(Tracker, ABurstOfMessagesIsOneRefresh) {
    startAtLevel(60);
    push(GCTaskConditionUpdateRsp{{{.id = Daily, .state = TaskState::ACCEPTABLE, .process = 1}}});
    push(GCTaskConditionUpdateRsp{{{.id = Daily, .state = TaskState::ACCEPTABLE, .process = 2}}});
    // After .4 seconds the row still shows the old 0/4, and after .6 it shows the second message
    // at once. The refresh falls in between and uses the latest state.
    wait(.4);
    EXPECT_TRUE(sees("（0/4）"));
    wait(.2);
    EXPECT_TRUE(sees("（2/4）"));
    push(GCTaskConditionUpdateRsp{{{.id = Daily, .state = TaskState::ACCEPTABLE, .process = 3}}});
    push(GCTaskConditionUpdateRsp{{{.id = Daily, .state = TaskState::COMPLETED}}});
    wait(.6);
    EXPECT_TRUE(sees("可提交")) << "a new state counts also behind progress";
}

TEST_F(Tracker, TheMarkStaysWithItsTask) {
    startAtLevel(60);
    tap("清扫赤焰狐");
    // Finds the mark and reads the text of the row that it sits in, so it tells which task is
    // marked wherever that row has moved.
    auto marked = [this] {
        Node* mark = findNamed("mark");
        return mark &&
               mark->parent()->child("task")->child("text")->shownText().find("清扫赤焰狐") != std::string::npos;
    };
    EXPECT_TRUE(marked());
    list({{.id = Daily}});
    EXPECT_TRUE(marked()) << "it has moved up";
    // A list without the daily task takes its mark away, and the task doesn't get it back on
    // returning.
    list({{.id = Main}});
    list({{.id = Daily}});
    EXPECT_FALSE(marked());
}

TEST_F(Tracker, ALongListKeepsItsPlace) {
    startAtLevel(60);
    list({{.id = 10001}, {.id = 10002}, {.id = 10003}, {.id = 10004}, {.id = 10005}, {.id = 30001}, {.id = 30002}});
    EXPECT_FALSE(sees("野外挂机"));
    // The drag starts on a task row, so if it were taken for a tap, the last task would no longer
    // be 0.
    Point middle = find("初到云梦")->toScreen({60, 10});
    drag(middle, middle + Point{0, 500});
    wait(1);
    EXPECT_TRUE(sees("野外挂机"));
    EXPECT_EQ(lastRun(), 0) << "a drag is no tap";
    shot("tracker-long");
    push(GCTaskConditionUpdateRsp{{{.id = 30002, .state = TaskState::COMPLETED}}});
    wait(.6);
    EXPECT_TRUE(sees("野外挂机")) << "news don't take the player back to the top";
    tap("驱散幽冥蝠");
    EXPECT_EQ(lastRun(), 30002);
    tell(EventName::GUIDE_SELECT_MAIN_TASK_EVENT, 1);
    EXPECT_EQ(lastRun(), Main) << "also out of sight";
}

TEST_F(Tracker, SomeTasksGoOnByThemselves) {
    // Each case starts a task and then lets new ones arrive. In the first, a daily task was
    // running and the news holds a main and a daily one: the daily one is started, although it
    // comes second. A ran of 0 means that nothing was started before.
    struct Case {
        const char* what;
        int ran;                        // before
        std::vector<TaskRecord> before; // what he has
        std::vector<TaskRecord> news;
        int runs;
    };
    // 30002 is a daily task, 10002 a main one that waits for a tap.
    const Case cases[] = {
        {"the next of the same kind",
         Daily,
         {{.id = Daily, .state = TaskState::RECEIVED}},
         {{.id = 10002}, {.id = 30002}},
         30002},
        {"another kind waits", Main, {{.id = Main}}, {{.id = 30002}}, Main},
        {"nothing was run", 0, {}, {{.id = 30002}}, 0},
    };
    startAtLevel(60);
    for (const Case& test : cases) {
        // The last task outlives a case, so it is forgotten first; otherwise the case in which
        // nothing was run would inherit one.
        tell(EventName::CLEAR_MAIN_TASK_SELECT, 0);
        list(test.before);
        if (test.ran) tell(EventName::SELECT_MAIN_TASK_TASK_ID, TaskIdEvent{test.ran});
        push(GCNewTaskRsp{test.news});
        wait(.6);
        EXPECT_EQ(lastRun(), test.runs) << test.what;
    }
    tell(EventName::CLEAR_MAIN_TASK_SELECT, 0);
    list({{.id = Daily}});
    tell(EventName::SELECT_MAIN_TASK_TASK_ID, TaskIdEvent{Daily});
    // An open career screen holds the new task back. It isn't lost: once the screen is closed, the
    // task has to start within 60 frames.
    open(ChangeCareerLevelUpData{1});
    push(GCNewTaskRsp{{{.id = 30002}}});
    wait(2);
    EXPECT_EQ(lastRun(), Daily) << "he reads";
    close(ChangeCareerLevelUpData::key);
    for (int i = 0; i < 60 && lastRun() != 30002; ++i) frame();
    EXPECT_EQ(lastRun(), 30002);
    // While something else is in the box, nobody is sent away.
    tell(EventName::CLEAR_MAIN_TASK_SELECT, 0);
    list({{.id = Daily}});
    tell(EventName::SELECT_MAIN_TASK_TASK_ID, TaskIdEvent{Daily});
    push(GCNewTaskRsp{{{.id = 30002}}});
    // The team page is opened before the delayed refresh comes, so the refresh finds the task list
    // gone and must start nothing.
    tap("队伍");
    wait(.6);
    EXPECT_EQ(lastRun(), Daily);
    tap("任务");
    wait(.1);
    EXPECT_TRUE(sees("驱散幽冥蝠")) << "the list is back, and up to date";
}

TEST_F(Tracker, HiddenTasksCountDown) {
    constexpr int Hidden = 60001;
    // The task is added to the table by the test itself, before the game is entered, since the box
    // takes name and type from there.
    TaskInfoConfig& cfg = require<TaskInfoConfig>().add({Hidden, ""});
    cfg.type = ENUM::TASK_TYPE::HIDE;
    cfg.name = "月下白狐";
    startAtLevel(60);
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    // For a hidden task star holds the server time at which it ends. Of 65 seconds about 63 are
    // left after the wait, and the last digit isn't compared, so a slightly longer wait does no
    // harm.
    list({{.id = Hidden, .state = TaskState::RECEIVED, .star = now + 65}});
    wait(2);
    EXPECT_TRUE(sees("立即前往"));
    EXPECT_TRUE(sees("00:01:0"));
    shot("tracker-hidden");
    tap("立即前往"); // it tells nothing about a screen
    // now was read before the wait of two seconds, so about one second is left. After four more
    // the clock must be gone from the row, and its timer with it.
    list({{.id = Hidden, .state = TaskState::COMPLETED, .star = now + 3}});
    EXPECT_TRUE(sees("领取奖励"));
    wait(4);
    EXPECT_FALSE(sees("00:0"));
    EXPECT_FALSE(the<SchedulerCaller>().hasCaller("MainTask_Show_Time"));
}

TEST_F(Tracker, MakesRoomInCopies) {
    startAtLevel(60);
    list({{.id = 10004, .state = TaskState::RECEIVED}, {.id = Daily, .state = TaskState::RECEIVED}});
    tap("古墓疑云"); // which is a copy
    wait(2);
    EXPECT_TRUE(the<RoleManager>().getCopyId());
    EXPECT_FALSE(sees("清扫赤焰狐"));
    // The news arrives while the rows are hidden in the copy, and the new task has to be in the
    // list when he is back outside.
    push(GCNewTaskRsp{{{.id = 10002}}});
    wait(.6);
    the<CopyManager>().leave();
    wait(2);
    EXPECT_FALSE(the<RoleManager>().getCopyId());
    EXPECT_TRUE(sees("清扫赤焰狐"));
    EXPECT_TRUE(sees("落霞除害"));
}

// The hunting map has a list of its own, beside the one that waits in the box.
TEST_F(Tracker, GoesOnAfterAHunt) {
    // Progress is sent as a total, not as one more kill. The wait covers the delayed refresh, so
    // each call can be followed by a check of the row.
    auto kills = [this](int count) {
        push(GCTaskConditionUpdateRsp{{{.id = Daily, .state = TaskState::RECEIVED, .process = count}}});
        wait(.6);
    };
    start();
    tap("前往万兽山挂机");
    wait(2);
    tap("任务");
    kills(1);
    EXPECT_TRUE(sees("（1/4）"));
    the<CopyManager>().leave();
    wait(2);
    ASSERT_FALSE(the<RoleManager>().getCopyId());
    // The list of the hunting map is gone by now, so this count shows that the one in the box
    // still listens.
    kills(2);
    EXPECT_TRUE(sees("（2/4）"));
}

TEST_F(Tracker, NewPlayersSeeOneTask) {
    startAtLevel(3);
    EXPECT_TRUE(sees("镇上近来怪事不断"));
    EXPECT_TRUE(sees("拜访药师苏青禾"));
    EXPECT_FALSE(sees("清扫赤焰狐"));
    shot("tracker-new");
    EXPECT_EQ(lastRun(), 0);
    // Pressing is enough to start the task, so it is checked before the finger is lifted.
    // Releasing afterwards leaves no touch behind for the next steps.
    press(find("镇上近来怪事不断")->toScreen({5, 5}));
    EXPECT_EQ(lastRun(), Main) << "anywhere on it, at once";
    release({});
    tell(EventName::CLEAR_MAIN_TASK_SELECT, 0);
    tap("继续任务");
    EXPECT_EQ(lastRun(), Main);
    EXPECT_FALSE(the<GuideManager>().canStopMainTaskGuide());
    // The level alone comes first, and a task update follows it. By the refresh after that, the
    // single task has given way to the list.
    setLevel(11);
    push(GCTaskConditionUpdateRsp{{{.id = Main}}});
    wait(.6);
    EXPECT_TRUE(sees("清扫赤焰狐")) << "the list from now on";
    tell(EventName::CLEAR_MAIN_TASK_SELECT, 0);
    tell(EventName::GUIDE_SELECT_MAIN_TASK_EVENT, 1);
    EXPECT_EQ(lastRun(), Main);
}

TEST_F(Tracker, NewPlayersSeeHowFarTheyAre) {
    constexpr int Hunt = 10002;
    startAtLevel(3);
    list({{.id = Hunt, .state = TaskState::RECEIVED}});
    EXPECT_TRUE(sees("击败山魈（0/3）"));
    push(GCTaskConditionUpdateRsp{{{.id = Hunt, .state = TaskState::RECEIVED, .process = 2}}});
    wait(.6);
    EXPECT_TRUE(sees("击败山魈（2/3）"));
}

TEST_F(Tracker, OriginsCountUp) {
    startAtLevel(60);
    push(GCAskBenSourceDataRsp{{{.id = 10001, .percent = 3}}});
    EXPECT_TRUE(sees("初源·青木"));
    // The percentage is counted up on the screen, so it is read after four seconds, when it has
    // reached its goal.
    wait(4);
    EXPECT_TRUE(sees("3%"));
    push(GCUpBenSourceDataNotify{{{.id = 10001, .percent = 100}}});
    EXPECT_TRUE(sees("初源·青木")) << "on to the next";
    wait(4);
    EXPECT_TRUE(sees("0%"));
}

TEST_F(Tracker, ATapOnTheOriginsOpensThem) {
    for (int level : {60, 3}) { // in the list, and above the task that new players see
        startAtLevel(level);
        OriginLoadData opened;
        // The listener is bound to the panel and writes into a local of this round. Closing the
        // box and clearing the managers come before that local goes.
        the<EventManager>().addEventListener<OpenScreenEvent>(
            EventName::OPEN_SCREEN, panel(),
            [&opened](const OpenScreenEvent& screen) { opened = screen.loadData.as<OriginLoadData>(); });
        tap("初源·青木");
        EXPECT_EQ(opened.openPage, 2);
        EXPECT_EQ(opened.id, 10001);
        EXPECT_EQ(lastRun(), 0);
        close(OriginLoadData::key);
        close("MainMinBox");
        clearManagers(); // as after a logout
    }
}

TEST_F(Tracker, TheTeam) {
    startAtLevel(60);
    tap("队伍");
    wait(.1);
    PlayerId me = the<RoleManager>().getPlayerId();
    int here = the<RoleManager>().getSceneId();
    // Both members are in the same scene, which the row tells as 附近. The player leads, so the
    // later change of leader is news to him.
    push(GCUpdateTeamDataNotify{TeamData{me, {{me, "云中客", 1, 60, 1, here}, {"8", "洛小溪", 2, 70, 1, here}}}});
    EXPECT_TRUE(sees("Lv.70") && sees("洛小溪") && sees("附近") && sees("+10%"));
    EXPECT_FALSE(sees("点击进入组队界面"));
    push(GCUpdateTeamDataNotify{});
    EXPECT_TRUE(sees("洛小溪")) << "without data everything stays";

    forgetSent();
    // Each of these three messages only says that something has changed, and each makes the client
    // ask once for the whole team.
    push(GCJoinTeamNotify{{.playerId = "9"}});
    push(GCLeaderChangeNotify{"8"});
    push(GCLeadingSettingRsp{});
    EXPECT_EQ(sent<CGGetTeamDataReq>(), 3);
    wait(.1);

    tap("离开组队");
    wait(.3);
    tap("取消");
    wait(.3);
    EXPECT_EQ(sent<CGQuitTeamReq>(), 0);
    tap("离开组队");
    wait(.3);
    shot("tracker-team-leave");
    tap("退出");
    wait(.5);
    EXPECT_EQ(sent<CGQuitTeamReq>(), 1);
    EXPECT_TRUE(sees("点击进入组队界面"));
    EXPECT_FALSE(sees("Lv.88"));
    shot("tracker-team-alone");
}

// Whoever follows his leader goes along without being asked.
TEST_F(Tracker, TheTeamIsLeftForAnotherOne) {
    startAtLevel(60);
    tap("队伍");
    wait(.1);
    tap("打开组队");
    wait(.3);
    EXPECT_TRUE(sees("江听雪") && sees("请离") && !sees("跟随队长进入副本"));
    shot("teams");
    tap("请离");
    wait(.3);
    tap("确定");
    wait(.3);
    tap("邀请队友");
    wait(.3);
    EXPECT_TRUE(sees("邀请成员"));
    close("TeamsAddMembers");
    EXPECT_FALSE(sees("江听雪"));
    shot("teams-free-seat");
    tap("离开队伍");
    wait(.3);
    tap("确定");
    wait(.3);
    shot("teams-alone");
    tap("快速加入");
    wait(.2);
    tap("跟随队长进入副本");
    wait(.2);
    shot("teams-following");
    tap("邀请队友");
    wait(.3);
    tap("邀请");
    close("TeamsAddMembers");
    wait(2);
    EXPECT_EQ(the<TeamsManager>().getMemberCount(), 3);
    EXPECT_TRUE(the<TeamsManager>().isFollowingLeader());
    // He follows his leader, so the call to a copy asks him nothing. The same message after the
    // second tap, which switches following off, has to bring up the question.
    push(GCTeamCopyNotify{CopyDef::COPY_ID_WEREWOLF_FIRST});
    EXPECT_FALSE(sees("是否同意"));
    close("FightWait");
    tap("跟随队长进入副本");
    wait(.2);
    push(GCTeamCopyNotify{CopyDef::COPY_ID_WEREWOLF_FIRST});
    EXPECT_TRUE(sees("是否同意"));
}

TEST_F(Tracker, FoldsWithTheBox) {
    startAtLevel(60);
    auto place = [this] { return find("清扫赤焰狐")->toScreen({0, 0}).x; };
    EXPECT_GT(place(), 0);
    // The box slides to the left, past -200, within .3 seconds. On its way back it must end at
    // exactly 0, or it would drift with each folding.
    tell(EventName::MAIN_MIN_MENU_EXPAND, false);
    wait(.3);
    EXPECT_LT(panel()->getContainer()->x(), -200);
    tell(EventName::MAIN_MIN_MENU_EXPAND, true);
    wait(.3);
    EXPECT_EQ(panel()->getContainer()->x(), 0);
}

} // namespace
} // namespace zk
