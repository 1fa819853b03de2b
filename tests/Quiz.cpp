/*
 * Takes the quiz from its entry window through questions and pauses to the reward, once played
 * against the practice server and once with each state pushed by hand. The server's state message
 * sets the phase, the time left, the question and the order of its options; `QuestionManager`
 * holds it, and the windows show it. Where the hero stands is his answer, so taps move him and the
 * end of a jump reports it. Tests that play need their rules, the role's level and the clock set
 * before the game is entered. `QuizOfTwo` adds a second player to check that both share one quiz.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Question.h"
#include "practice/Fight.h"
#include "practice/PracticeServer.h"
#include "protocol/Chat.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/Question.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/activity/QuestionManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"
#include "tables/Question.h"
#include "tables/Role.h"

#include <algorithm>

namespace zk {
namespace {

// In this file the name means the quiz's world id and hides the type that other tests reach as
// `the<Scene>()`.
constexpr int Scene = CopyDef::COPY_QUESTION;

class Quiz : public PlayerTest {
protected:
    Quiz() {
        // Applies to roles created later, so it stands in the constructor, before a test enters
        // the game. A test may still replace it, as the one with level 92 does.
        server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 90); };
    }
    static PlayerId own() { return the<RoleManager>().getPlayerId(); }
    static int sceneId() { return the<WorldManager>().getQuarnel().getWorldId(); }
    // The sign tells the phase: -65 opens in 65 seconds, 60 ends in 60 seconds, and 0 means there
    // is no activity now.
    void activity(int time) { push(GCCopyActivityStateNotify{{{Scene, time}}}); }
    // A quiz that takes no test's time.
    static void makeShort(int questions) {
        QuestionActConfig& rules = *require<QuestionActConfig>().find(1);
        // The quiz is over once no question is left, so one more is counted than is asked: for 2
        // questions the number is 3, with 2 and then 1 left while they are asked, and 0 at the
        // end. A round takes 4 + 8 = 12 seconds.
        rules.readyTime = 4, rules.answerTime = 8, rules.questionNum = questions + 1;
    }
    void enter() {
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = Scene, .line = 1});
        wait(1);
        // In a helper this ends the helper, not the test that called it.
        ASSERT_EQ(sceneId(), Scene);
    }
    // Gives 1 for A and 2 for B, by the order in which the current question shows its options. It
    // needs a question that has already arrived.
    static int rightSlot() {
        const auto& quiz = the<QuestionManager>().getQuestionData();
        return quizOption(require<QuestionBankConfig>().find(quiz->questionIndex)->answer, quiz->Ashow);
    }
};

// From the city to the result and back, by taps alone.
TEST_F(Quiz, IsEnteredAnsweredAndRewarded) {
    makeShort(2);
    // A fixed moment makes the activity's hours independent of the day the test is run.
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 16, 35, 50));
    enterMainScreen();
    close("OfflineAccounts");
    Node* host = find("学士 顾清言");
    tapAt(host->toScreen({host->width() / 2, -60})); // below his name
    ASSERT_TRUE(comes([&] { return isOpen("QuestionEnter"); }, 3));
    wait(.5);
    shot("quiz-entry");
    tap("进入");
    wait(1.5);
    ASSERT_EQ(sceneId(), Scene);
    EXPECT_FALSE(isOpen("QuestionEnter"));
    EXPECT_TRUE(sees("准备下一题..."));
    // The hero begins between the flags, A to the left and B to the right.
    float at = the<WorldManager>().getHero()->getPosition().x;
    EXPECT_LT(the<QuestionManager>().getFlag(1)->getPosition().x, at) << "where the arrows point";
    EXPECT_GT(the<QuestionManager>().getFlag(2)->getPosition().x, at);
    shot("quiz-begins");

    waitFor("问题：", 6);
    shot("quiz-question");
    EXPECT_FALSE(sees("立即前往")) << "to another activity, which has a notice beside the answers";
    // Matches are counted from the last one drawn, so 1 is B and 2 is A. If B is right, 3 - 2 = 1
    // picks B; if A is right, 3 - 1 = 2 picks A.
    tap("点击前往此答案区域", 3 - rightSlot()); // the last one drawn is B
    wait(5);
    shot("quiz-answer");
    waitFor("上一题的答案是：", 6);
    EXPECT_TRUE(sees("答对题目：1"));
    std::int64_t level = server().player()->prop(RoleProp::expMax); // by which an answer is paid
    EXPECT_TRUE(sees(std::to_string(level / 20)));
    EXPECT_TRUE(sees("我的积分：10"));
    shot("quiz-right");

    waitFor("问题：", 6);
    // Without the subtraction the same call picks the wrong side, so the count of right answers
    // stays at 1.
    tap("点击前往此答案区域", rightSlot());
    waitFor("上一题的答案是：", 10);
    EXPECT_TRUE(sees("答对题目：1"));
    // Each share is rounded down before they are added: an `expMax` of 1000 would give 50 + 16 =
    // 66, as the server pays them one by one.
    EXPECT_TRUE(sees(std::to_string(level / 20 + level / 60))) << "taking part brings something too";

    // Counted before leaving, because the reward comes with the result.
    int pills = server().player()->itemCount(0x20020003);
    tap(findNamed("exit"));
    ASSERT_TRUE(comes([&] { return isOpen("CopyOver"); }, 5));
    wait(1.5);
    EXPECT_FALSE(sees("答题还在进行")) << "it would lie over the result";
    EXPECT_TRUE(sees("我的积分：10")) << testing::PrintToString(texts());
    EXPECT_GT(server().player()->itemCount(0x20020003), pills);
    wait(2);
    shot("quiz-result");
    wait(5);
    // Nothing was tapped in the result window; the hero is taken back by himself.
    EXPECT_EQ(sceneId(), CopyDef::RoastID);
    EXPECT_FALSE(isOpen("Question"));
    EXPECT_FALSE(isOpen("QuestionInfo"));
    shot("quiz-over");

    pills = server().player()->itemCount(0x20020003);
    enter();
    // Ends the second visit on the server as won. The reward was already given in this activity,
    // so the number of pills may not change.
    practiceEndFight(*server().player(), true);
    wait(.5);
    EXPECT_EQ(server().player()->itemCount(0x20020003), pills) << "another quiz of the same activity";
}

// Whoever has reached level 90 sees that it has begun.
TEST_F(Quiz, AnIconLeadsToIt) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 16, 34, 50));
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 92); };
    enterMainScreen();
    // The clock stands ten seconds before 16:35, so the icon is expected to appear during the wait
    // and not at once.
    waitFor("答题", 20);
    wait(1); // the other icons make room
    shot("quiz-notice");
    tap("答题");
    wait(.5);
    EXPECT_TRUE(isOpen("QuestionEnter"));
    EXPECT_TRUE(sees("距离结束："));
}

TEST_F(Quiz, AsksBeforeItIsLeft) {
    enterMainScreen();
    enter();
    shot("quiz-exit");
    tap(findNamed("exit"));
    wait(.3);
    ASSERT_TRUE(sees("答题还在进行"));
    tap("取消");
    wait(.5);
    // Declining has to leave him where he is; the way out is only taken after the second question
    // is confirmed.
    EXPECT_EQ(sceneId(), Scene);
    tap(findNamed("exit"));
    wait(.3);
    tap("确定");
    wait(2);
    EXPECT_EQ(sceneId(), CopyDef::RoastID);
    EXPECT_FALSE(isOpen("Question"));
}

// Whoever shouts just then.
TEST_F(Quiz, KeepsItsQuestionReadable) {
    enterMainScreen();
    push(GCTrumpetNotify{{.playerId = "1", .name = "青萝", .career = 2}, "有人组队去打赤焰龙皇吗"});
    enter();
    wait(3);
    shot("quiz-trumpet");
    // A smaller y is lower on the screen: the shout must stand at least 20 below the line with the
    // questions left.
    EXPECT_LT(find("有人组队")->toScreen({0, 0}).y, find("剩余题目")->toScreen({0, 0}).y - 20);
}

TEST_F(Quiz, OpensAtItsHours) {
    enterGame();
    // With 0 the window shows the daily hours instead of a countdown.
    activity(0);
    open(QuestionEnterData{});
    EXPECT_TRUE(sees("每天17: 30-17: 45"));
    EXPECT_TRUE(sees("90级"));
    tap("进入");
    wait(.3);
    EXPECT_TRUE(sees("当前不在活动时间"));
    activity(-65);
    EXPECT_TRUE(sees("距离开启：00:01:05"));
    wait(2);
    EXPECT_TRUE(sees("距离开启：00:01:03"));
    tap("进入");
    wait(.3);
    EXPECT_TRUE(sees("活动还未开启"));
    tap(findNamed("rule"));
    wait(.3);
    EXPECT_TRUE(sees("答题规则"));
    shot("quiz-rules");
    close("CopyRule");
    // Both attempts so far were refused by the window itself, without asking the server.
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    activity(60);
    EXPECT_TRUE(sees("距离结束："));
    tap("进入");
    // The request goes out as soon as the activity is running, and the window closes without
    // waiting for the answer.
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, Scene);
    EXPECT_FALSE(isOpen("QuestionEnter"));
}

// What the server says, and what then stands there.
TEST_F(Quiz, ShowsEachPhase) {
    enterGame();
    open("Question");
    EXPECT_TRUE(sees("答题未开始..."));
    EXPECT_TRUE(sees("剩余题目：20"));
    EXPECT_FALSE(sees("点击前往"));
    *require<QuestionBankConfig>().find(7) = {"问", {"甲", "乙"}, 1};
    // State 1 is a pause and 2 a question. The last number is the order of the options, and the
    // row for the own id brings the 3 right answers shown below.
    auto tell = [&](int state, int leftTime, int index, int left, int order) {
        push(GCAskQuestionStateRsp{state, leftTime, index, left, order, {{own(), 3}}, {}});
    };
    tell(1, 10, 1, 19, 1);
    EXPECT_TRUE(sees("准备下一题...")) << "there is no last question yet";

    // Order 2 swaps the options, so the right one, written first in the table, stands at B. With
    // 18 of 20 left it is question 20 - 18 = 2.
    tell(2, 15, 7, 18, 2);
    EXPECT_TRUE(sees("问题：问"));
    EXPECT_TRUE(sees("A.乙"));
    EXPECT_TRUE(sees("B.甲"));
    EXPECT_TRUE(sees("第2题"));
    EXPECT_TRUE(sees("答对题目：3"));
    EXPECT_FALSE(findNamed("wrong")) << "that is told later";
    // The hero's place is reported once as the question begins, marked as the first, and again
    // after each jump.
    EXPECT_EQ(sent<CGAnswerQuestionReq>(), 1);
    EXPECT_TRUE(last<CGAnswerQuestionReq>().isFirst);
    the<EventManager>().dispatchEvent(EventName::JUMP_END_EVENT);
    EXPECT_EQ(sent<CGAnswerQuestionReq>(), 2);
    // Of 15 seconds 12.9 are left, and the display rounds up to 13.
    wait(2.1);
    EXPECT_TRUE(sees("13"));

    tell(1, 8, 7, 18, 1); // the order of the question to come doesn't matter yet
    EXPECT_TRUE(sees("上一题的答案是：B.甲"));
    ASSERT_TRUE(findNamed("right") && findNamed("wrong"));
    EXPECT_GT(findNamed("right")->toScreen({}).x, findNamed("wrong")->toScreen({}).x);
    // In a pause a jump reports nothing, so the count stays at 2.
    the<EventManager>().dispatchEvent(EventName::JUMP_END_EVENT);
    EXPECT_EQ(sent<CGAnswerQuestionReq>(), 2);
    // The last answer still stands after 2.5 seconds and has given way to the next announcement
    // after 3.5.
    wait(2.5);
    EXPECT_TRUE(sees("上一题的答案是："));
    wait(1);
    EXPECT_TRUE(sees("准备下一题..."));
    EXPECT_FALSE(sees("点击前往"));

    tell(2, 15, 9999, 17, 1);
    EXPECT_TRUE(sees("问题："));
    tell(2, 12, 7, 16, 1); // the pause before it was lost
    EXPECT_TRUE(sees("问题：问") && sees("A.甲"));
    wait(2.1);
    EXPECT_TRUE(sees("10")) << "its time goes on";
    // None left means the end, even though the state still says that a question is running.
    tell(2, 9, 9999, 0, 1);
    EXPECT_TRUE(sees("本次答题活动已结束"));
    EXPECT_FALSE(sees("点击前往"));
}

TEST_F(Quiz, CountsItsExperienceBeyondALevel) {
    enterMainScreen();
    enter();
    PracticePlayer& player = *server().player();
    // With 100 missing to the next level, the first gain crosses it and the role's experience
    // starts anew. The sum therefore can't be read from the difference: 7200 + 2400 must give
    // 9600.
    player.setProp(RoleProp::exp, require<PlayerExpConfig>().find(player.role.level)->expMax - 100);
    practiceGainExp(player, 7200, PLAY_CHARGE_NOTIFY_REASON::questionExp);
    wait(.3);
    practiceGainExp(player, 2400, PLAY_CHARGE_NOTIFY_REASON::questionExp);
    wait(.3);
    EXPECT_TRUE(sees("9600")) << testing::PrintToString(texts());
    the<WorldManager>().enterWorld({.worldId = Scene, .line = 1}); // as after a lost connection
    wait(1);
    EXPECT_TRUE(sees("9600"));
}

// All who are there hear the same questions and stand in one ranking.
class QuizOfTwo : public TwoPlayersTest {
protected:
    void SetUp() override {
        // Has to come before the base's `SetUp`, so that a role created there gets the level as
        // well.
        server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 90); };
        TwoPlayersTest::SetUp();
    }
};

TEST_F(QuizOfTwo, IsOne) {
    enterMainScreen();
    the<WorldManager>().enterWorld({.worldId = Scene});
    wait(1.5);
    meet(Scene);
    ask(CGAskQuestionStateReq{});
    EXPECT_EQ(heard<GCAskQuestionStateRsp>(), 1);
    wait(11);
    // The second player is told of the question without having asked for it again.
    EXPECT_EQ(heard<GCAskQuestionStateRsp>(), 1) << "the first question";
    const auto& quiz = the<QuestionManager>().getQuestionData();
    EXPECT_EQ(quiz->state, 2);
    EXPECT_TRUE(std::ranges::count(quiz->ranks, "青衫客", &QuizRankRow::name));
    EXPECT_TRUE(the<WorldManager>().getObj(other->role.playerId));
    for (Size window : {Size{1600, 720}, Size{1280, 960}}) {
        resize(window);
        wait(.5);
        shot("quiz-" + std::to_string(int(window.width)));
    }
    // The taps below are fixed points that fit this window size. Folding moves the handle to the
    // left edge, so the second tap aims at 22 instead of 280.
    resize({1280, 720});
    tapAt({280, 488}); // folds the ranking away
    wait(.5);
    EXPECT_FALSE(sees("我的积分"));
    tapAt({22, 488});
    wait(.5);
    EXPECT_TRUE(sees("我的积分"));
}

TEST_F(Quiz, SomebodyIsFollowedWithinItsScene) {
    enterMainScreen();
    enter();
    Point before = the<WorldManager>().getHero()->getPosition();
    // A place in another world is answered with a notice, and the hero must not move towards its
    // coordinates.
    push(GCGetPlayerPosRsp{"somebody", CopyDef::RoastID, {900, 600}});
    wait(.3);
    EXPECT_TRUE(sees("该玩家已离开答题"));
    EXPECT_EQ(the<WorldManager>().getHero()->getPosition(), before);
    push(GCGetPlayerPosRsp{"somebody", Scene, {500, 600}});
    auto isThere = [] { return the<WorldManager>().getHero()->getPosition() == Point(500, 600); };
    // He needs time to get there, so his position is asked for until it matches, for 5 seconds at
    // most.
    EXPECT_TRUE(comes(isThere, 5));
}

} // namespace
} // namespace zk
