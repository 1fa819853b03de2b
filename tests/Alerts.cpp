/*
 * Checks the questions that interrupt the player and the words that rise over the screen. For
 * questions, options are built whose handler usually writes the answer down as a number; they are
 * shown through the AlertManager, and then taps follow after set waits, because a question that
 * has just come doesn't take every tap yet. Words go through a queue that shows them one after
 * another, so those tests look at what is in sight after a given time. Global switches such as
 * DEBUG are put back at the end of a test.
 */
#include "base/Log.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/DeviceStore.h"
#include "module/LayerManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/ModuleOpenCheckManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/UIUtil.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Module.h"
#include "tables/Text.h"

using namespace zk;

namespace {

class Alerts : public PlayerTest {
protected:
    AlertOptions question(std::string_view type = "test") {
        // The handler belongs to the AlertManager and not to a screen, so closing a screen doesn't
        // take the question away.
        return {.alertType = type,
                .content = "是否花费#e06a0050元宝#44403d购买？",
                .finishHandler = {&the<AlertManager>(), [this](AlertMode mode) { answers.push_back(int(mode)); }}};
    }
    std::vector<int> answers;
};
class Tips : public PlayerTest {};

} // namespace

TEST_F(Alerts, AnswersByTheButtonThatWasTapped) {
    // The answer depends on the mode as well as the text: 确定 gives 1 beside a 取消 and 4 when it
    // stands alone.
    struct {
        AlertMode mode;
        const char* tapped;
        int answer;
    } cases[] = {{AlertMode::YES_NO, "确定", 1},
                 {AlertMode::YES_NO, "取消", 2},
                 {AlertMode::OK, "确定", 4},
                 {AlertMode::YES, "确定", 4}};
    for (auto& [mode, tapped, answer] : cases) {
        AlertOptions options = question();
        options.mode = mode;
        ASSERT_TRUE(the<AlertManager>().showAlert(options));
        EXPECT_TRUE(sees("50元宝"));
        frame();
        tap(tapped);
        EXPECT_EQ(answers.back(), answer);
        EXPECT_FALSE(sees("50元宝"));
    }
    answers.clear();
    the<AlertManager>().showAlert(question());
    shot("alert");
    tapAt({20, 20});
    EXPECT_TRUE(answers.empty()) << "it has just come by itself: the tap was meant for what was there before";
    wait(.5);
    tapAt({20, 20});
    EXPECT_EQ(answers, std::vector{8}) << "a tap beside it";
}

TEST_F(Alerts, ADoubleTapPressesOnlyWhatWasThereBefore) {
    the<AlertManager>().showAlert(question());
    wait(.6);
    Node* yes = find("确定");
    Point at = yes->toScreen({yes->width() / 2, yes->height() / 2});
    int pressed = 0;
    // Lies in a lower layer just where 确定 stands, so a second tap that fell through the answered
    // question would press it.
    auto* below = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Button>(UIUtil::BLUE, "去别处");
    below->pos(at)->onTap({below, [&](Button*) {
                               ++pressed;
                               the<AlertManager>().showAlert(question());
                           }});
    auto tapFast = [&] {
        press(at);
        frame();
        release(at);
        wait(.1);
    };
    tapFast();
    EXPECT_EQ(answers, std::vector{1});
    tapFast();
    EXPECT_EQ(pressed, 0) << "what lay below the question";
    wait(.3);
    answers.clear();
    tapFast();
    EXPECT_EQ(pressed, 1) << "and this he means";
    tapFast();
    EXPECT_EQ(answers, std::vector<int>()) << "he hasn't read the new question yet";
    wait(.3);
    tapFast();
    EXPECT_EQ(answers, std::vector{1});
}

TEST_F(Alerts, ADeveloperSeesErrors) {
    DEBUG_FPS = true;
    the<AlertManager>();
    WRITE_ERROR("nothing is known of item 7", "item");
    // The error was written while the switch was on, but the switch at the time of the frame
    // decides. The error is kept until a frame finds it on again.
    DEBUG_FPS = false;
    frame();
    EXPECT_FALSE(sees("nothing is known of item 7")) << "players don't";
    DEBUG_FPS = true;
    frame();
    EXPECT_TRUE(sees("程序出错：nothing is known of item 7"));
    shot("alert_error");
    DEBUG_FPS = false;
}

TEST_F(Alerts, StaysWhenTheButtonBesideItIsTappedTwice) {
    Ref<Node> button = the<Scene>().root()->add<Node>()->size(60, 60)->pos(40, 40);
    button->onTap({button.get(), [this](Node*) { the<AlertManager>().showAlert(question()); }});
    // The second quick tap falls beside the new question and must not close it. After .4 seconds
    // more a tap at the same button counts and gives 8.
    for (int times = 0; times < 2; ++times) press({60, 60}), frame(), release({60, 60}), wait(.1);
    EXPECT_TRUE(sees("50元宝"));
    wait(.4);
    tap(button.get());
    EXPECT_EQ(answers, std::vector{8});
    button->remove();
}

TEST_F(Alerts, ShowsOneOfAType) {
    the<AlertManager>().showAlert(question());
    EXPECT_FALSE(the<AlertManager>().showAlert(question()));
    EXPECT_TRUE(the<AlertManager>().showAlert(question("other")));
    EXPECT_TRUE(the<AlertManager>().showAlert(question(""))) << "one without a type is shown too";
    // Closes all of them without calling a handler, unlike a tap beside a question, which gives 8.
    the<AlertManager>().clearAlertAll();
    EXPECT_TRUE(answers.empty());
    EXPECT_FALSE(sees("50元宝"));
}

TEST_F(Alerts, AQuestionGoesWithItsScreen) {
    open("Rule");
    AlertOptions buy = question("buy");
    buy.finishHandler = {the<ModuleManager>().getModule("Rule"), [](AlertMode) {}};
    the<AlertManager>().showAlert(buy);
    the<AlertManager>().showAlert(question("leave"));
    close("Rule");
    EXPECT_FALSE(the<AlertManager>().getAlert("buy")) << "nobody is left to take the answer";
    EXPECT_TRUE(the<AlertManager>().getAlert("leave"));
}

TEST_F(Alerts, RemembersTheAnswerForItsTime) {
    struct {
        std::string_view tip;
        double later;
        bool asksAgain;
    } cases[] = {{AlertNoShowTips::NO_TIP_THIS_LOGIN, 0, false},
                 {AlertNoShowTips::NO_TIP_TODAY, 0, false},
                 {AlertNoShowTips::NO_TIP_TODAY, 86400, true},
                 {AlertNoShowTips::NO_TIP_EVER, 86400, false}};
    int number = 0;
    for (auto& [tip, later, asksAgain] : cases) {
        // Each case has a type of its own, so that what is remembered for one doesn't reach into
        // the next.
        std::string type = "remember" + std::to_string(++number);
        AlertOptions options = question(type);
        options.noShowTip = tip;
        the<AlertManager>().showAlert(options);
        if (number == 1) shot("alert_remember");
        tap(L(tip));
        tap("确定");
        the<Clock>().advance(later);
        EXPECT_EQ(the<AlertManager>().showAlert(options) != nullptr, asksAgain) << type;
        // A remembered choice shows nothing and gives the old answer at once, so there are two
        // answers of 1. When it asks again, the handler has run just once.
        EXPECT_EQ(answers, asksAgain ? std::vector{1} : (std::vector{1, 1})) << type;
        answers.clear();
        the<AlertManager>().clearAlertAll();
    }
}

TEST_F(Alerts, NoIsNotRememberedUnlessAsked) {
    AlertOptions options = question();
    options.noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN;
    options.noShowTipSelect = true;
    the<AlertManager>().showAlert(options);
    // The choice not to be asked is set from the start, yet 取消 isn't remembered. 确定 is, until
    // clearManagers stands for a new login.
    tap("取消");
    EXPECT_TRUE(the<AlertManager>().showAlert(options));
    tap("确定");
    EXPECT_FALSE(the<AlertManager>().showAlert(options));
    clearManagers();
    EXPECT_TRUE(the<AlertManager>().showAlert(options)) << "another login";
}

TEST_F(Alerts, LongTextsStayInTheirPlaces) {
    AlertOptions options = question();
    options.content = "你的藏宝图不足，是否花费50元宝购买并立即使用？购买后获得的道具将自动放入背包，"
                      "背包已满时将通过邮件发送，请及时整理背包并领取。";
    options.noShowTip = AlertNoShowTips::NO_TIP_TODAY_AND_BUYUSE;
    Node* box = the<AlertManager>().showAlert(options);
    shot("alert_long");
    Node *label = find(L(options.noShowTip)), *content = find("藏宝图");
    Rect of = label->box();
    // The label's right end is turned into the box's own coordinates before it is compared with
    // half the width. The label has to end left of the middle, and the text has to keep clear of
    // the label's top.
    EXPECT_LT(label->parent()->toNode({of.right(), 0}, *box).x, options.size.width / 2);
    EXPECT_GT(content->box().y, label->parent()->toNode({0, of.top()}, *box).y);
}

TEST_F(Alerts, AnAnswerMayLeadToTheNextQuestionOfItsType) {
    AlertOptions options = question();
    options.finishHandler = {&the<AlertManager>(), [this] {
                                 // Takes the answered question away and puts a new one of the same
                                 // type in its place from within the handler. Whatever ends the
                                 // old one afterwards must leave the new one alone.
                                 the<AlertManager>().clearAlert("test");
                                 the<AlertManager>().showAlert(question());
                             }};
    the<AlertManager>().showAlert(options);
    tap("确定");
    EXPECT_TRUE(the<AlertManager>().getAlert("test"));
}

TEST_F(Tips, RiseOneAfterAnotherAndTheLastAreDropped) {
    for (int i = 1; i <= 13; ++i) the<TipsWordManager>().showWord("提示" + std::to_string(i) + "号");
    frame();
    EXPECT_TRUE(sees("提示1号"));
    EXPECT_FALSE(sees("提示2号"));
    wait(.84);
    EXPECT_TRUE(sees("提示2号"));
    shot("tips");
    bool seen12 = false, seen13 = false;
    // Watches long enough for the whole queue to pass. Of 13 words the twelfth still comes, the
    // thirteenth doesn't, and at the end no text may be left.
    for (int i = 0; i < 60 * 12; ++i) {
        frame();
        seen12 = seen12 || sees("提示12号");
        seen13 = seen13 || sees("提示13号");
    }
    EXPECT_TRUE(seen12);
    EXPECT_FALSE(seen13);
    EXPECT_TRUE(texts().empty());
}

TEST_F(Tips, ARefusalIsToldBeforeGains) {
    // As many gains as overfill the queue. The refusal comes after them, yet it must neither be
    // dropped nor wait behind the second gain.
    for (int i = 1; i <= 13; ++i) the<TipsWordManager>().showGain("获得小还丹*" + std::to_string(i));
    the<TipsWordManager>().showWord("等级不足");
    wait(.84);
    EXPECT_TRUE(sees("获得小还丹*1"));
    EXPECT_TRUE(sees("等级不足"));
    wait(.84);
    EXPECT_TRUE(sees("获得小还丹*2"));
}

TEST_F(Tips, WaitWhileAResultIsShownUnlessItsTapIsRefused) {
    standIn({"CopyOver"});
    open("CopyOver");
    auto* way = the<LayerManager>().getLayer(LAYER::ALERT_LAYER)->add<Button>(UIUtil::BLUE, "变强");
    way->pos(300, 100)->onTap({way, [] { the<TipsWordManager>().showWord("70级开启"); }});
    the<TipsWordManager>().showWord("魔王已离开");
    wait(.9);
    EXPECT_FALSE(sees("魔王已离开"));
    tap("变强");
    wait(.9);
    EXPECT_TRUE(sees("70级开启"));
    close("CopyOver");
    wait(.9);
    EXPECT_TRUE(sees("魔王已离开"));
}

TEST_F(Tips, AreNotOfAGameThatThePlayerHasLeft) {
    enterGame();
    for (const char* gain : {"获得小还丹", "获得大还丹"}) the<TipsWordManager>().showGain(gain);
    // The second gain would be due within .9 seconds, so leaving the game has to drop what still
    // waits.
    the<LoginManager>().backToSelectSever();
    wait(.9);
    EXPECT_FALSE(sees("获得大还丹"));
}

TEST_F(Tips, TellErrorsOfTheServer) {
    require<ErrorCodeConfig>().add({7, ""}).text = "等级不足";
    push(GCError{7});
    // Without a row the player is told nothing; with DEBUG at 1 the number is shown. Error 1521
    // carries an item, whose name goes into the text.
    push(GCError{9999}); // nothing is known of it
    wait(3);
    EXPECT_FALSE(sees("errorCode"));
    push(GCError{1521, 0x20010001});
    frame();
    EXPECT_TRUE(sees("小还丹数量不足"));
    wait(3);
    DEBUG = 1;
    push(GCError{9999});
    frame();
    EXPECT_TRUE(sees("errorCode:9999"));
    DEBUG = 0;
}

TEST_F(Tips, LevelGateTellsWhatIsMissing) {
    RoleRecord role;
    role.level = 60;
    auto& gate = the<ModuleOpenCheckManager>();
    // 10050 stands for level 50 after one turn: 1 * 10000 + 50. Level 60 without a turn counts as
    // 60 and is too low; with transLevel 1 it is 10060 and passes.
    ModuleCfg cfg{.moduleShowName = "熔炼", .openLevel = 10050};
    EXPECT_TRUE(gate.checkOpenByCfg(cfg)) << "nobody is in the game yet";
    the<RoleManager>().setBattleData({});
    the<RoleManager>().setHumanData(role);
    EXPECT_FALSE(gate.checkOpenByCfg(cfg, false));
    frame();
    EXPECT_FALSE(sees("熔炼"));
    // With NeedDay at 20000 the refusal is a rising word. With it at 10000, further down, an alert
    // comes.
    require<ModuleCfg>().add({0, "NeedDay"}).openLevel = 20000;
    EXPECT_FALSE(gate.checkOpenByCfg(cfg));
    frame();
    EXPECT_TRUE(sees("熔炼1转50级"));
    EXPECT_FALSE(the<AlertManager>().getAlert(AlertType::COMMON_LEVEL_NOT_ENOUGH));
    the<RoleManager>().getHumanData()->setProp(RoleProp::transLevel, 1);
    EXPECT_TRUE(gate.checkOpenByCfg(cfg));
    cfg.openLevel = 30000;
    require<ModuleCfg>().find("NeedDay")->openLevel = 10000;
    gate.checkOpenByCfg(cfg);
    EXPECT_TRUE(the<AlertManager>().getAlert(AlertType::COMMON_LEVEL_NOT_ENOUGH));
}
