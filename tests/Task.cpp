/*
 * Plays tasks from the offer to the reward with the game's own windows and a practice server
 * behind them. A test puts a task before the hero, either by practiceOfferTask on the server's
 * player or by pushing a server message, then run sends him on his way and answer taps what the
 * talk offers. The state that TaskManager holds afterwards is compared with what should have come
 * of it. Much of this takes game time, so the seconds passed to the helpers cover walking,
 * fighting and collecting.
 */
#include "events/Task.h"

#include "practice/World.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Task : public PlayerTest {
protected:
    // What the game starts with has to be chosen before it is entered.
    Task() {
        startsWith({"Task"});
        enterGame();
        wait(.5);
    }
    TaskManager& tasks() { return the<TaskManager>(); }
    // A missing task ends only this helper, not the test that called it. Zero seconds suit a
    // caller that goes on with waitFor or comes.
    void run(int taskId, double seconds) {
        ASSERT_TRUE(tasks().getTaskById(taskId)) << taskId;
        tasks().findWayOrTransfer(*tasks().getTaskById(taskId), "MainTask");
        wait(seconds);
    }
    void answer(std::string_view words, double seconds = .5) {
        tap(words);
        wait(seconds);
    }
};

TEST_F(Task, TheStoryLeadsOn) {
    ASSERT_TRUE(tasks().getTaskById(10001));
    EXPECT_EQ(tasks().getTaskById(10001)->getState(), TaskState::ACCEPTABLE);
    run(10001, 3);
    shot("task-talk");
    // Five seconds, since taking the task on also sends the hero to whom he has to see, where the
    // talk goes on with 继续.
    answer("接受任务", 5);
    EXPECT_EQ(tasks().getTaskById(10001)->getState(), TaskState::RECEIVED) << "and the hero goes about it";
    answer("继续");
    EXPECT_EQ(tasks().getTaskById(10001)->getState(), TaskState::COMPLETED);
    answer("领取奖励"); // from who has been visited, and asks for more
    // A rewarded task leaves the manager, while its row in the table can still be asked for.
    EXPECT_FALSE(tasks().getTaskById(10001));
    EXPECT_EQ(tasks().getTaskCfgById(10001)->type, ENUM::TASK_TYPE::MAIN);

    // The talk has moved on to task 10002 by itself. Half a minute covers the way to scene 1002,
    // the fight and the way back.
    answer("接受任务", 30);
    EXPECT_EQ(the<WorldManager>().getQuarnel().getWorldId(), 1002);
    EXPECT_EQ(tasks().getTaskById(10002)->getState(), TaskState::COMPLETED) << "three fell by themselves";
    EXPECT_FALSE(the<HangupManager>().getHangup()) << "he has fought for the task only";
    answer("领取奖励"); // who has fought is back by himself
    EXPECT_FALSE(tasks().getTaskById(10002));
    EXPECT_TRUE(tasks().getTaskById(10003));
}

TEST_F(Task, WhoHasMoreToSayWaitsForTheNextTask) {
    push(GCTaskConditionUpdateRsp{{{.id = 10001, .state = TaskState::COMPLETED}}});
    run(10001, 3);
    // From here on the pushed messages take the place of the server's answers, so the test decides
    // how far apart they come.
    server().silent = true;
    tap("领取奖励");
    push(GCTaskConditionUpdateRsp{{{.id = 10001, .state = TaskState::FINISHED}}});
    // The old task is finished and the next not yet known. The talk has to outlast this gap, or
    // 接受任务 would not show up.
    wait(.8);
    push(GCNewTaskRsp{{{.id = 10002}}});
    wait(.3);
    EXPECT_TRUE(sees("接受任务"));
}

TEST_F(Task, QuickTapsGoThroughATalk) {
    push(GCTaskConditionUpdateRsp{{{.id = 10001, .state = TaskState::COMPLETED}}});
    run(10001, 3);
    server().silent = true;
    Node* button = find("领取奖励");
    ASSERT_TRUE(button);
    // Worked out once, so that later taps hit the same spot whatever has become of the button.
    Point at = button->toScreen({button->width() / 2, button->height() / 2});
    // The frame between press and release lets the game see both.
    auto tapFast = [&] { press(at), frame(), release(at), wait(.1); };
    tapFast();
    push(GCTaskConditionUpdateRsp{{{.id = 10001, .state = TaskState::FINISHED}}});
    push(GCNewTaskRsp{{{.id = 10002}}});
    // Stops at ten taps, so a talk that hangs fails below instead of looping for ever.
    for (int taps = 0; taps < 10 && !sees("接受任务"); ++taps) tapFast();
    // The count of 1 is then about the next tap alone: the first tap on 接受任务 must be enough.
    forgetSent();
    tapFast();
    EXPECT_EQ(sent<CGTaskTalkDoneReq>(), 1);
}

TEST_F(Task, OneTapTakesItOnAndGoesAboutIt) {
    constexpr int Transfer = 113001; // which nobody has to be asked for
    practiceOfferTask(*server().player(), Transfer);
    wait(.2);
    // No answer is tapped here; run alone has to bring the task to RECEIVED.
    run(Transfer, 3);
    EXPECT_EQ(tasks().getTaskById(Transfer)->getState(), TaskState::RECEIVED);
    EXPECT_EQ(the<WorldManager>().getQuarnel().getWorldId(), 1002);

    const TaskCondition& asked = tasks().getTaskCfgById(Transfer)->condition[1];
    // The record counts conditions from 1, so 2 stands for condition[1], the things handed over
    // below.
    EXPECT_TRUE(comes([&] { return tasks().getTaskById(Transfer)->record.condition == 2; }, 60));
    EXPECT_FALSE(the<HangupManager>().getHangup()) << "nothing is left to fight for";
    server().player()->giveItem(asked.itemId, asked.count, 0, 1);
    wait(.2);
    run(Transfer, .5);
    EXPECT_EQ(tasks().getTaskById(Transfer)->getState(), TaskState::COMPLETED) << "things that nobody waits for";
}

TEST_F(Task, WhoBringsThingsIsThankedAtOnce) {
    constexpr int Medicine = 30005; // of the daily round
    practiceOfferTask(*server().player(), Medicine, true);
    const TaskCondition& asked = tasks().getTaskCfgById(Medicine)->condition[0];
    server().player()->giveItem(asked.itemId, asked.count, 0, 1);
    wait(.2);
    // Goes straight to the reward: this task was offered with true, and nothing has to be accepted
    // first.
    run(Medicine, 0);
    waitFor("领取奖励");
    answer("领取奖励");
    EXPECT_FALSE(tasks().getTaskById(Medicine));
}

TEST_F(Task, WhoHasForgedEnoughGoesOnWithoutTheForge) {
    constexpr int Forge = 10027, Smith = 60103;
    // The condition is met before the task is taken on, so there is no reason left to open the
    // forge.
    server().player()->eqstre[1].intensifyLevel = tasks().getTaskCfgById(Forge)->condition[0].count;
    practiceOfferTask(*server().player(), Forge);
    wait(.2);
    run(Forge, 0);
    waitFor("接受任务");
    tap("接受任务");
    // Watches for the whole four seconds, since a single look could come before the window opens.
    EXPECT_FALSE(comes([this] { return isOpen("Forge"); }, 4));
    waitFor("领取奖励");
    EXPECT_EQ(tasks().getTaskById(Forge)->npc(), Smith);
}

TEST_F(Task, WhoWalksAwayTakesNothingAlong) {
    constexpr int Herb = 10005;
    practiceOfferTask(*server().player(), Herb);
    wait(.2);
    run(Herb, 0);
    waitFor("接受任务");
    tap("接受任务");
    auto collects = [this] { return isOpen("Addon"); };
    ASSERT_TRUE(comes(collects, 10));
    // Accepting has sent requests of its own, which must not be counted.
    forgetSent();
    the<WorldManager>().walkHero({2000, 1400});
    // Longer than collecting takes, so a collection that had not been broken off would have been
    // sent by now.
    wait(4);
    EXPECT_EQ(sent<CGTaskTalkDoneReq>(), 0);
    run(Herb, 0);
    ASSERT_TRUE(comes(collects, 10));
    // Asked again in the middle of collecting, which must neither start it anew nor let a second
    // round follow.
    run(Herb, 1); // once is enough
    EXPECT_TRUE(comes([&] { return !collects(); }, 4));
    wait(1);
    EXPECT_FALSE(collects());
    EXPECT_EQ(sent<CGTaskTalkDoneReq>(), 1);
}

TEST_F(Task, WhoIsLedOutOfACopyFightsNoMore) {
    // The third argument is the copy; the 0 further down brings him to an ordinary scene.
    practiceEnterScene(*server().player(), 2501, 2501);
    wait(2);
    the<HangupManager>().setHangup(true);
    ASSERT_TRUE(the<HangupManager>().getHangup());
    practiceEnterScene(*server().player(), 1002, 0);
    wait(2);
    EXPECT_FALSE(the<HangupManager>().getHangup());
}

TEST_F(Task, TheScholarSpeaksAboutTheTaskBeforeHisQuiz) {
    constexpr int Scroll = 10022;
    practiceOfferTask(*server().player(), Scroll, true);
    wait(.2);
    run(Scroll, 6);
    EXPECT_TRUE(isOpen("TaskTalk"));
    EXPECT_FALSE(isOpen("QuestionEnter"));
}

TEST_F(Task, WhoIsTakenToSomebodyFarAwayIsSpokenToThere) {
    constexpr int Coast = 10023;
    practiceOfferTask(*server().player(), Coast);
    wait(.2);
    run(Coast, 6);
    answer("接受任务", 4);
    EXPECT_EQ(the<WorldManager>().getQuarnel().getWorldId(), 1004);
    EXPECT_TRUE(isOpen("TaskTalk"));
    // The talk at the new place has opened without another tap.
    EXPECT_TRUE(sees("继续"));
}

TEST_F(Task, WhoeverIsSentElsewhereLeavesTheTalk) {
    run(10001, 3);
    ASSERT_TRUE(isOpen("TaskTalk"));
    // Sent off in two ways, by walking to another scene and by entering a copy; the talk must
    // close both times.
    the<TaskFindWayManager>().find({.sceneId = 1002, .pos = {1060, 760}});
    wait(.5);
    EXPECT_FALSE(isOpen("TaskTalk"));
    run(10001, 3);
    ASSERT_TRUE(isOpen("TaskTalk"));
    practiceEnterScene(*server().player(), 2501, 2501);
    wait(.5);
    EXPECT_FALSE(isOpen("TaskTalk")) << "nobody follows him into a copy";
}

TEST_F(Task, StatesAndLists) {
    // Task 99999 is in no table and has to be dropped without harm to the other two.
    push(GCTaskListRsp{{{.id = 30001, .state = TaskState::RECEIVED, .process = 2},
                        {.id = 10002, .state = TaskState::RECEIVED},
                        {.id = 99999}}});
    std::vector<Ref<TaskData>> shown = tasks().getMain8TaskList();
    ASSERT_EQ(shown.size(), 2u) << "what the table lacks is not shown";
    // The main task comes first although the message names it second.
    EXPECT_EQ(shown[0]->getId(), 10002);
    // The colour is put in front as it was given, then 2 comes from the process in the message and
    // 4 from the count in the table.
    EXPECT_EQ(tasks().getTaskCdtDesc(*shown[1], "#f7fafa"), "#f7fafa击败赤焰狐（2/4）");
    auto [task, condition] = tasks().checkCdtTypeOnTask(
        TaskCondition::Kill, [](const TaskCondition& condition) { return condition.count == 4; });
    EXPECT_EQ(task, tasks().getTaskById(30001));
    // With no match the first of the pair is null.
    EXPECT_FALSE(tasks().checkCdtTypeOnTask(TaskCondition::Collect, [](const TaskCondition&) { return true; }).first);

    push(GCTaskConditionUpdateRsp{{{.id = 30001, .state = TaskState::COMPLETED}}});
    EXPECT_EQ(tasks().getTaskById(30001)->getOldState(), TaskState::RECEIVED);
    // The message is about 10002 only, yet 30001 moves on too: its old state goes from RECEIVED to
    // COMPLETED, the state it had before this message came.
    push(GCTaskConditionUpdateRsp{{{.id = 10002, .state = TaskState::FINISHED}}});
    EXPECT_EQ(tasks().getTaskById(30001)->getOldState(), TaskState::COMPLETED) << "the state before the latest message";
    EXPECT_FALSE(tasks().getTaskById(10002));
    // Empties the daily list, though 30001 was still waiting there for its reward.
    push(GCAllDailyTaskDoneRsp{ENUM::TASK_TYPE::DAILY});
    EXPECT_TRUE(tasks().getTaskListByType(ENUM::TASK_TYPE::DAILY).empty());
    EXPECT_EQ(tasks().getSumLoopNumByType(ENUM::TASK_TYPE::GANG), 20);
}

} // namespace
} // namespace zk
