/*
 * Drives the cheat console the way a player does, by typing, tapping and dispatching command
 * lines, and checks both ends: the request that goes to the practice server and the state, window
 * or log text that comes back. The fixture allows cheats, collects log lines in a string and
 * enters the game, so each test only has to feed commands in. Some commands are sent to the
 * server, others act on the client alone, and the tests tell them apart by counting sent requests.
 * Much of what commands change is held in globals, which is why the teardown puts it back.
 */
#include "base/Log.h"
#include "engine/Button.h"
#include "engine/DeviceStore.h"
#include "events/Guide.h"
#include "events/Module.h"
#include "module/LayerManager.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CheatModule/CheatModule.h"
#include "module/modules/CheatModule/cheatlist.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"
#include "state/LoginManager.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "support/PlayerTest.h"

#include <cstdio>

namespace zk {
namespace {

class Console : public PlayerTest {
protected:
    void SetUp() override {
        CheatModule::isAllowed = true;
        // The sink captures this fixture, so TearDown has to replace it before log is destroyed.
        setLogSink([this](std::string_view line) { log.append(line).append("\n"); });
    }
    void TearDown() override {
        // The window is closed while its flag is still on. What follows are globals that commands
        // can change and that would leak into the next test.
        close("Cheat");
        CheatModule::isAllowed = false;
        GuideManager::LOCK_GUIDE = false;
        LOG_LEVEL = LOG_MSG = 0;
        LOG_TYPE.clear();
        the<Scene>().timeScale = 1;
        setLogSink({});
        PlayerTest::TearDown();
    }
    void start() {
        enterGame();
        ASSERT_TRUE(open("Cheat"));
    }
    // Goes past the input field straight to the event, so it also works while the window is shut.
    // The first test needs that to prove that the command itself is refused, not just the window.
    void run(const std::string& line) { the<EventManager>().dispatchEvent(EventName::CHEAT_STRING_EVENT, line); }
    std::string told() { return last<CGCheatReq>().gmMsg; }
    std::string log;
};

TEST_F(Console, NothingLeadsToItUnlessTheClientWasStartedWithIt) {
    CheatModule::isAllowed = false;
    enterGame();
    EXPECT_FALSE(open("Cheat"));
    EXPECT_FALSE(open("CL"));
    run("addexp 5");
    EXPECT_EQ(sent<CGCheatReq>(), 0);
}

TEST_F(Console, WhatIsTypedGoesToTheServerAndIsRemembered) {
    start();
    shot("console");
    tapAt({330 + 120, 700});
    type("Sp gold 4321");
    // The short word is expanded before sending, and its capital letter doesn't matter, just as
    // with REPEAT below.
    EXPECT_EQ(told(), "setproperty gold 4321");
    wait(.2);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gold), 4321);
    close("Cheat");
    open("Cheat");
    EXPECT_TRUE(sees("Sp gold 4321")) << "also after a restart";
    tap("H");
    shot("console-history");
    tap("Sp gold 4321");
    EXPECT_EQ(sent<CGCheatReq>(), 2);

    // Two requests went out before this. The command is the third, REPEAT sends it again at once
    // as the fourth, and within 4.2 seconds two more follow, which fits one every 2 seconds.
    run("addexp 100");
    run("REPEAT 2");
    EXPECT_EQ(sent<CGCheatReq>(), 4);
    wait(4.2);
    EXPECT_EQ(sent<CGCheatReq>(), 6);
    close("Cheat");
    wait(3);
    EXPECT_EQ(sent<CGCheatReq>(), 6) << "it ends with the console";
}

TEST_F(Console, OnlyAServerThatSaysSoGetsCommands) {
    start();
    // Logs in afresh with nothing but the role filled in, so the reply lacks whatever permits
    // commands. The old role data is reused to keep the player himself unchanged.
    GCLoginRsp other{.humanData = the<RoleManager>().getHumanData()->role};
    the<LoginManager>().takeOver(other);
    forgetSent();
    for (const char* line : {"addexp 5", "i 536936449", "cleanbag", "sps hp 5 mp 5", "send CGBagSortReq", "scene 1001"})
        run(line);
    wait(.1);
    EXPECT_FALSE(sentAny());
    EXPECT_TRUE(sees("服务器不接受该账号的控制台指令"));
}

TEST_F(Console, TheServerGivesItemsLevelsAndMoney) {
    start();
    // An item may be given by name. The client looks up its number before sending: 536936449 is
    // 0x20010001, the id counted in the bag below.
    run("i 小还丹* 7");
    EXPECT_EQ(told(), "additem 536936449 7");
    wait(.2);
    EXPECT_EQ(the<BagManager>().getItemCount(0x20010001), 7);
    // The button runs the last command again, so 7 becomes 14.
    tap("do");
    wait(.2);
    EXPECT_EQ(the<BagManager>().getItemCount(0x20010001), 14);
    // A name that isn't found is dropped on the client, so the count stays at the two requests
    // sent so far.
    run("i 没有这个东西");
    EXPECT_EQ(sent<CGCheatReq>(), 2);
    run("setproperty level 90");
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getLevel(), 90);
    // Takes pairs of property and value. The last word has no value, and the pairs before it must
    // still be applied.
    run("sps tael 77 bindGold 88 hp");
    wait(.2);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::tael), 77);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::bindGold), 88);
    run("cleanbag");
    wait(.3);
    EXPECT_TRUE(the<BagManager>().getBagItems().empty());
    run("what is this");
    wait(.2);
    EXPECT_TRUE(sees("")) << "the server only refuses it";
}

TEST_F(Console, MessagesAndScreensAreToldInText) {
    standIn({"Forge"});
    start();
    // The bracket is never closed. The command must report that in the log instead of handing on a
    // half-read message.
    run("receive GCError [");
    EXPECT_NE(log.find("can't be read"), log.npos);
    run("receive GCUpdataFuncRsp [{380,1}]");
    EXPECT_TRUE(the<FuncManager>().getFuncState(380));
    run("send CGDestroyItemReq 3,1");
    wait(.1);
    EXPECT_NE(std::ranges::count(server().received, "CGDestroyItemReq"), 0);
    run("open Setting");
    EXPECT_TRUE(isOpen("Setting"));
    run("close Setting x");
    EXPECT_FALSE(isOpen("Setting"));
    // Runs the parts between semicolons in order. Were the order reversed, the window would be
    // left open.
    run("t open Setting;close Setting");
    EXPECT_FALSE(isOpen("Setting"));
    run("allopen");
    EXPECT_TRUE(the<FuncManager>().getFuncState(110));
    run("checkcfg");
    EXPECT_NE(log.find("检查配置次数："), log.npos);
}

TEST_F(Console, TheTutorialCanBeEndedOnThisDevice) {
    start();
    // Setting the flag needs a confirmation, doing it twice only tells that it is set, and the
    // argument 0 clears it without a question.
    run("closeguide");
    tap("确定");
    EXPECT_TRUE(the<DeviceStore>().getBoolForKey("client_over_guide"));
    run("closeguide");
    EXPECT_TRUE(sees("本机已设置屏蔽任务引导"));
    run("closeguide 0");
    EXPECT_FALSE(the<DeviceStore>().getBoolForKey("client_over_guide"));

    // The first call turns the guide log on and the second turns it off, which also takes away
    // what was shown.
    run("guidecfg p");
    the<EventManager>().dispatchEvent(EventName::GUIDE_BEGIN_OPERATE_EVENT,
                                      GuideOperateEvent{.name = "走路", .guideId = 5, .operateId = 6});
    EXPECT_TRUE(sees("开始执行引导操作：走路"));
    tapAt({640, 12});
    EXPECT_TRUE(find("开始执行引导操作：走路", 2)) << "in the bar and in the list";
    shot("console-guide-log");
    run("guidecfg p");
    EXPECT_FALSE(sees("开始执行引导操作"));
}

TEST_F(Console, NoCommandFailsWhateverStandsBehindIt) {
    enterMainScreen();
    open("Cheat");
    // Every known word is tried with each ending. The last one holds a number too large for 64
    // bits, so parsing has to cope with overflow as well as with missing, negative and malformed
    // arguments.
    for (std::string_view word : CheatCommands::words())
        for (const char* rest : {"", " ", " x", " x y", " 1 2 3", " -1", " a=,b=1 {", " 99999999999999999999 1"}) {
            SCOPED_TRACE(std::string(word) + rest);
            run(std::string(word) + rest);
            // The command before may have closed the console or changed the speed of the scene,
            // and the next one needs both as they were.
            open("Cheat");
            the<Scene>().timeScale = 1;
            wait(.02);
        }
    the<AlertManager>().clearAlertAll();
}

TEST_F(Console, ItsPanelRunsReadyCommandsAndShowsWidgets) {
    start();
    run("panel");
    wait(.2);
    shot("console-panel");
    tap("createWindow");
    EXPECT_TRUE(sees("窗口"));
    tap("show lock info");
    EXPECT_NE(log.find("lock info "), log.npos);
    run("panel");
    EXPECT_FALSE(sees("createWindow"));
    run("screens");
    wait(.2);
    shot("console-screens");
}

TEST_F(Console, TheLayoutToolMeasures) {
    start();
    run("cl");
    Point handle{100, 620};
    drag(handle, {300, 500});
    tapAt({300, 500});
    tap("网格");
    EXPECT_TRUE(sees("-1152"));
    tap("坐标");
    // The size is the difference rounded down, not cut towards zero: 90.1 - 100.7 = -10.6 gives
    // -11, while 60.9 - 50.2 = 10.7 gives 10.
    drag({100.7f, 50.2f}, {90.1f, 60.9f});
    shot("console-layout");
    EXPECT_TRUE(sees("point1: 100, 50"));
    EXPECT_TRUE(sees("width: -11, 10"));
    tap("关闭");
    EXPECT_FALSE(isOpen("CL"));
}

// A quick look at the whole game.
TEST_F(Console, EachReadyCommandDoesWhatItSays) {
    startsWith({"Bag", "Task", "Copy", "Forge", "Friend", "Main"});
    enterMainScreen();
    open("Cheat");
    std::vector<CheatPreset> all = cheatlist();
    // Has to be raised or lowered along with the list, so that no preset disappears unnoticed.
    EXPECT_EQ(all.size(), 72u);
    int number = 0;
    for (const CheatPreset& preset : all) {
        SCOPED_TRACE(std::to_string(++number) + " " + preset.label);
        preset.action();
        // These two show nothing to a role of this level, and to one who talks to nobody.
        bool mayRefuse = preset.screen == "CopyTeamCreate" || preset.screen == "TaskTalk";
        // A preset may name no screen, or one that isn't registered. Its action still runs, but
        // there is no window to check.
        if (!preset.screen.empty() && the<ModuleManager>().exists(preset.screen)) {
            EXPECT_TRUE(isOpen(preset.screen) || mayRefuse);
            wait(1);
            shot("preset-" + std::to_string(number) + "-" + std::string(preset.screen));
            close(preset.screen);
        }
        wait(.2);
        the<AlertManager>().clearAlertAll();
        // These are put straight on a layer and not opened as modules, so closing the screen
        // doesn't remove them.
        for (const char* left : {"screenList", "infoPage"})
            the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->removeChild(left);
    }
    std::remove("maintask");
    wait(31); // until the chat is quiet again
}

} // namespace
} // namespace zk
