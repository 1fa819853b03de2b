/*
 * Tests the window that stands at the side during a copy: its tabs, the panels behind them,
 * folding, leaving, and the clocks. Two small test panels are registered as classes and named in
 * the tab list of the solo copies, so the window makes them as it would its own. Answers about the
 * copy then flow from the host into the panels, which turn them into text that the tests look for.
 */
#include "base/Format.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/CopyInfoModule.h"
#include "practice/PracticeServer.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Trial = 2201;

// A panel with two lines, and what the host has told it.
struct Panel : CopyInfoUI {
    // Makes both texts before updateUI and onSecondUpdate write to them; until then the pointers
    // are null.
    void initUI() override { addGround(96), addHeading(20, "试炼目标"), line = addLine(48), time = addLine(74); }
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) override {
        line->set(format("%s 第%d波", copy->name, state.wave));
    }
    // Without a time left the line says that it is over; with 95 it would show 95 seconds.
    void onSecondUpdate(std::int64_t, std::optional<int> left) override {
        time->set(left ? format("剩余 #7df130%d秒", *left) : "已结束");
    }
    RichText *line = nullptr, *time = nullptr;
};
// The end of the path, FirstTestUI, is the name that the tab list gives as uiName. The two have to
// agree for the tab to get its panel.
const ClassEntry First("zelk/module/modules/CopyModule/ui/FirstTestUI.cpp", []() -> Object* { return new Panel; });
const ClassEntry Second("zelk/module/modules/CopyModule/ui/SecondTestUI.cpp", []() -> Object* { return new Panel; });

class CopyInfo : public PlayerTest {
protected:
    CopyInfo() {
        enterGame();
        // This changes the shared config of solo copies, so it has to come after the game is
        // entered and before a copy is, when the tabs are built from it.
        CopyTypeConfig* type = the<CopyManager>().getCopyTypeCfg(CopyDef::Single);
        type->exitState = 1;
        type->titleMap = {
            {.uiName = "FirstTestUI", .fontImg = word("renwubai"), .fontImgS = word("renwuhei"), .isSelect = true},
            {.uiName = "SecondTestUI", .fontImg = word("duiwubai"), .fontImgS = word("duiwuhei")}};
        enterMainScreen();
    }
    static std::string word(std::string name) { return "#main2plist/zhujiemian_zi_" + name + ".png"; }
    void go(int scene) {
        the<CopySceneManager>().checkAndEnterScene({.worldId = scene});
        wait(.5);
    }
    CopyInfoModule& host() { return module<CopyInfoModule>("CopyInfo"); }
};

TEST_F(CopyInfo, TabsPanelsAndTheWayOut) {
    go(Trial);
    ASSERT_TRUE(isOpen("CopyInfo"));
    wait(1.2);
    EXPECT_TRUE(sees("坐骑试炼·初 第1波"));
    EXPECT_FALSE(host().panel("SecondTestUI")) << "made when it is first wanted";
    shot("copy-info");
    tap("队伍");
    ASSERT_TRUE(host().panel("SecondTestUI"));
    EXPECT_TRUE(host().panel("FirstTestUI")->isHide());
    EXPECT_TRUE(sees("坐骑试炼·初 第1波")) << "it knows what the others have been told";
    tap("任务");
    EXPECT_FALSE(host().panel("FirstTestUI")->isHide());

    tap(findNamed("fold"));
    wait(.5);
    // The panel that is hidden folds along with the one in front, so changing tabs later cannot
    // bring one out unfolded.
    EXPECT_EQ(host().panel("FirstTestUI")->getContainer()->x(), -260);
    EXPECT_EQ(host().panel("SecondTestUI")->getContainer()->x(), -260);
    shot("copy-info-folded");
    tap(findNamed("exit"));
    wait(.3);
    tap("确定");
    wait(1);
    EXPECT_FALSE(the<RoleManager>().getCopyId());
    EXPECT_FALSE(isOpen("CopyInfo"));
}

// At its hours the hunt takes the place of the tasks, until the player wants them back.
TEST_F(CopyInfo, ActivitiesTakeTheFirstTab) {
    server().player()->setProp(RoleProp::level, 95);
    go(2101);
    close("MainMinBox"); // which would show the tasks as well
    open("CopyInfo");
    EXPECT_TRUE(host().panel("TaskCopyUI"));
    EXPECT_FALSE(findNamed("exchange"));
    // No second notify ends the hunt. By 5.1 seconds after this one it has run out by itself, the
    // exchange button is gone and the tasks are back in front.
    push(GCCopyActivityStateNotify{{{CopyDef::Hangup, 4}}});
    wait(1.1);
    ASSERT_TRUE(findNamed("exchange"));
    EXPECT_FALSE(host().panel("TaskCopyUI"));
    tap(findNamed("exchange"));
    ASSERT_TRUE(host().panel("TaskCopyUI"));
    EXPECT_FALSE(host().panel("TaskCopyUI")->isHide());
    shot("copy-info-exchange");
    tap(findNamed("exchange"));
    EXPECT_TRUE(host().panel("TaskCopyUI")->isHide());
    wait(4);
    EXPECT_FALSE(findNamed("exchange")) << "it is over";
    EXPECT_FALSE(host().panel("TaskCopyUI")->isHide());
}

TEST_F(CopyInfo, CountdownsAndAutoFight) {
    the<CopyManager>().getCopyTypeCfg(CopyDef::Single)->hangup = 1;
    // Only what the test pushes reaches the client, so the times below depend on these values
    // alone.
    server().silent = true;
    push(GCEnterSceneRsp{.sceneId = Trial});
    wait(.1);
    push(GCGetCopyInfoRsp{.copyId = Trial, .time = 95});
    the<EventManager>().dispatchEvent(EventName::COPY_INFO_SET_LEFT_TIME, CopyTimesEvent{.startLeftTime = 3});
    // Put out first, so that auto-fight found on later can only come from the end of the
    // countdown.
    the<HangupManager>().setHangup(false);
    wait(2);
    EXPECT_TRUE(sees("秒后开始"));
    // The copy's clock runs on unseen behind the countdown: 95 - 2 = 93 seconds would be 01:33.
    // One second later the countdown of 3 is over and 01:32 appears.
    EXPECT_FALSE(sees("01:33"));
    EXPECT_FALSE(the<HangupManager>().getHangup());
    wait(1);
    EXPECT_FALSE(sees("秒后开始"));
    EXPECT_TRUE(sees("01:32"));
    EXPECT_TRUE(the<HangupManager>().getHangup());
    shot("copy-info-countdown");

    push(GCGetCopyInfoRsp{.copyId = 424242, .time = 1000});
    wait(1);
    EXPECT_TRUE(sees("01:31")) << "that was about another copy";

    push(GCCopyResultNotify{.copyId = Trial, .result = 1});
    wait(1);
    // The start of the text matches the whole range from 01:30 to 01:39, so a clock that ran on to
    // 01:30 would be caught.
    EXPECT_FALSE(sees("01:3")) << "the clock stops with the fight";
}

TEST_F(CopyInfo, TheTimeOfACopyGoesOnInAnotherApp) {
    server().silent = true;
    push(GCEnterSceneRsp{.sceneId = Trial});
    wait(.1);
    push(GCGetCopyInfoRsp{.copyId = Trial, .time = 305});
    wait(2);
    // After two seconds 303 are left, 05:03; leaving out the last digit allows for a second more
    // or less.
    EXPECT_TRUE(sees("05:0"));
    // The clock jumps without frames in between, as when the app is in the background. About 303 -
    // 120 - 1 = 182 seconds remain, 03:02, which a count of frames would miss.
    the<Clock>().advance(120);
    wait(1.1);
    EXPECT_TRUE(sees("03:0"));
}

} // namespace
} // namespace zk
