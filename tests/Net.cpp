/*
 * Checks how the client behaves when its connection fails, drops, falls silent or is closed from
 * within a handler. Some tests use the practice server directly, others reach it over TCP on this
 * machine, where the test itself has to serve the port between frames because both ends run in its
 * loop. A listener gathers the status changes, and the recorded requests show what was really
 * sent. Time passes through wait and frame, so the order of cuts, waits and requests is what is
 * tested.
 */
#include "base/Log.h"
#include "core/TcpTransport.h"
#include "engine/Button.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/PracticePort.h"
#include "practice/PracticeTransport.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Guild.h"
#include "protocol/Homeland.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "support/Listener.h"
#include "support/PlayerTest.h"

#include <algorithm>
#include <filesystem>
#include <unistd.h>

namespace zk {
namespace {

struct Net : PlayerTest {
    // Hears what becomes of the connection.
    struct Ear : Object {
        std::vector<NetStatus> heard;
        void hear(const NetStatusEvent& event) { heard.push_back(event.status); }
    };
    // The ear already exists here, though it is declared below: member initialisers run before the
    // constructor's body.
    Net() { the<EventManager>().addEventListener(EventName::NET_STATUS_CHANGE, ear.get(), &Ear::hear); }
    void TearDown() override {
        the<EventManager>().removeAll(ear.get());
        PlayerTest::TearDown();
    }
    Ref<Ear> ear = new Ear;
};

TEST_F(Net, WhatGoesWrongIsToldOnce) {
    PracticeServer elsewhere;
    // Port 0 lets the system choose a free one. The number is kept apart, since it is needed after
    // the port has been closed.
    auto port = std::make_unique<PracticePort>(elsewhere, 0);
    int number = port->port();
    the<MsgManager>().setTransport(std::make_unique<TcpTransport>());
    auto tryIt = [&](const std::string& host) {
        ear->heard.clear();
        the<MsgManager>().connect(host, number);
        EXPECT_TRUE(comesTrue([&] {
            // The port is gone in the later tries, where nobody is to answer.
            if (port) port->serve(0);
            frame();
            return !ear->heard.empty() && ear->heard.back() != NetStatus::Success;
        }));
        // The extra second gives a second report of the same failure time to show up.
        wait(1);
        return ear->heard;
    };
    elsewhere.cutsFrame = true;
    the<LoginManager>().enterAtOnce();
    EXPECT_TRUE(comesTrue([&] {
        port->serve(0);
        frame();
        return the<MsgManager>().status() == NetStatus::Failed;
    })) << "the answer breaks off in its middle";
    wait(1);
    EXPECT_EQ(std::ranges::count(ear->heard, NetStatus::Failed), 1);
    // With the listener closed the same number is refused.
    port.reset();
    EXPECT_EQ(tryIt("127.0.0.1"), std::vector{NetStatus::Failed}) << "refused";
    EXPECT_EQ(tryIt("no host of this name"), std::vector{NetStatus::Failed});
}

// An answer may end the very connection that it came by.
TEST_F(Net, AHandlerMayLeaveOrConnectAnew) {
    struct Leaver : Object {
        bool comesBack = false;
        int heard = 0;
        void leave(const GCCloseNotify&) {
            ++heard;
            // Leaves while the message is still being handled, and in the second round connects
            // again at once, before the other two messages have been looked at.
            the<MsgManager>().disconnect();
            if (comesBack) the<MsgManager>().connect("", 0);
        }
    };
    Ref<Leaver> leaver = new Leaver;
    the<MsgManager>().registerMsg(leaver.get(), &Leaver::leave);
    for (bool comesBack : {false, true}) {
        leaver->comesBack = comesBack;
        leaver->heard = 0;
        the<MsgManager>().connect("", 0);
        frame();
        // Forgets the success of the first connection, so that what is heard later belongs to the
        // new one.
        ear->heard.clear();
        // Holds the server's player, so that he can still send whatever becomes of the connection.
        auto player = server().players().back().lock();
        for (int i = 0; i < 3; ++i) player->send(GCCloseNotify{});
        frame();
        EXPECT_EQ(leaver->heard, 1) << "the rest came by a connection that is over";
        // Even a connection made inside the handler isn't reported in the same frame, but in the
        // next.
        EXPECT_TRUE(ear->heard.empty());
        frame();
        EXPECT_EQ(ear->heard, comesBack ? std::vector{NetStatus::Success} : std::vector<NetStatus>{});
    }
    the<MsgManager>().removeAll(leaver.get());
}

TEST_F(Net, APlayerFindsWhatHeHasLeft) {
    // The process number keeps test runs at the same time out of each other's folder.
    auto folder = std::filesystem::temp_directory_path() / ("zelk-accounts-" + std::to_string(getpid()));
    std::string file = (folder / "kept" / "accounts").string(); // as on a new device, neither folder is there yet
    auto play = [&](auto act) {
        // A new server for each visit, so what the second one finds can come from the file alone.
        auto kept = std::make_shared<PracticeServer>();
        kept->keepIn(file);
        the<MsgManager>().setTransport(std::make_unique<PracticeTransport>(kept));
        the<LoginManager>().enterAtOnce();
        wait(.2);
        ASSERT_TRUE(kept->player());
        act(*kept->player());
        the<MsgManager>().setTransport(nullptr);
    };
    ItemSId sId = 0;
    play([&](PracticePlayer& player) {
        player.setProp(RoleProp::gold, 77);
        sId = player.addItem(0x200C010A, 3)->sId;
        // The same role by another connection: the first one has to go.
        auto second = player.server.connect();
        second->account = player.account;
        Bytes login;
        // A message is the hash of its name followed by its encoded fields.
        writeNumber(login, nameHash("CGLoginReq"));
        encode(CGLoginReq{player.role.playerId, true}, login);
        player.server.receive(*second, login);
        EXPECT_FALSE(player.inGame);
        EXPECT_EQ(second->itemCount(0x200C010A), 3);
        // Makes 4 of the 3 items, which the next visit has to find.
        second->addItem(0x200C010A, 1);
        practiceEnterScene(*second, CopyDef::COPY_ID_EXP_TOWER, CopyDef::COPY_ID_EXP_TOWER);
        second->data<PracticeFight>().wave = 5;
        practiceWaveDone(*second);
    });
    play([&](PracticePlayer& player) {
        EXPECT_EQ(player.prop(RoleProp::gold), 77);
        EXPECT_EQ(player.itemCount(0x200C010A), 4);
        EXPECT_GE(player.data<PracticeFight>().wave, 5) << "what the waves before that bring is his already";
        // The count of item numbers has to go on from the file, as a fresh start could give out a
        // number that is in use.
        EXPECT_GT(player.addItem(0x10116500, 1)->sId, sId) << "no two items share a number";
    });
    std::filesystem::remove_all(folder);
}

TEST_F(Net, WhatIsSaidJustBeforeLeavingArrives) {
    PracticeServer elsewhere;
    PracticePort port(elsewhere, 0);
    auto& settings = the<SettingManager>();
    auto comes = [&](auto condition) {
        return comesTrue([&] {
            port.serve(0);
            frame();
            return condition();
        });
    };
    the<MsgManager>().setTransport(std::make_unique<TcpTransport>("127.0.0.1:" + std::to_string(port.port())));
    the<LoginManager>().enterAtOnce();
    ASSERT_TRUE(comes([] { return the<RoleManager>().getHumanData() != nullptr; }));
    settings.setChange(SettingManager::equipWhite, true);
    // Nothing is served between this request and leaving, so the message is still on its way when
    // the player goes.
    settings.requestSettingSaveData();
    the<LoginManager>().backToSelectSever();
    // The local value is back to false, so the true found after the next login must have come from
    // the server.
    EXPECT_FALSE(settings.getState(SettingManager::equipWhite)) << "nobody is in the game";
    the<LoginManager>().enterAtOnce();
    EXPECT_TRUE(comes([&] { return settings.getState(SettingManager::equipWhite); }));
}

TEST_F(Net, AServerThatKeepsDroppingThePlayerLetsHimGo) {
    open("NetState");
    enterMainScreen(12);
    for (int i = 0; i < 5; ++i) {
        // Looks before each cut, after 0 to 4 of them, so the way back may appear with the fifth
        // and not earlier.
        EXPECT_FALSE(sees("返回登录"));
        cut();
        wait(1);
    }
    tap("返回登录");
    wait(1);
    EXPECT_EQ(the<MsgManager>().status(), NetStatus::Closed);
}

// The network is gone, which the phone doesn't know yet.
TEST_F(Net, WhatIsBoughtWhileNobodyAnswersIsNotSent) {
    open("NetState");
    enterMainScreen();
    auto* buy = the<Scene>().root()->add<Button>("#common2plist/cm_but_huangse_normal.png", "再买一次", 20.f);
    buy->pos(the<Scene>().centre())->z(1000)->onTap({buy, [&] {
                                                         the<MsgManager>().request(CGBuyCopyTimesReq{2401});
                                                         the<MsgManager>().request(CGBuyCopyTimesReq{2402});
                                                     }});
    server().silent = true;
    // Long enough for the client to notice that no answers come.
    wait(10);
    tap("再买一次");
    wait(.5);
    EXPECT_TRUE(sees("没有发出"));
    wait(1);
    EXPECT_FALSE(find("没有发出", 2)) << "one tip for both";
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 0);
    // Made outside a tap, so it goes out in spite of the silence.
    the<MsgManager>().request(CGBuyCopyTimesReq{2403});
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 1) << "nobody has tapped that";
    forgetSent();
    server().silent = false;
    // Time for the answers to be heard again, after which both requests of a tap are sent.
    wait(5);
    tap("再买一次");
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 2);
    buy->remove();
}

TEST_F(Net, WhatWasAskedInVainIsAskedAgain) {
    open("NetState");
    enterMainScreen();
    auto& messages = the<MsgManager>();
    messages.request(CGGangListReq{});
    wait(.5);
    server().silent = true;
    // Asked twice but repeated once, as one answer serves both.
    for (int i = 0; i < 2; ++i) messages.request(CGGetHomeListReq{});
    messages.request(CGQuitTeamReq{});
    wait(1);
    // Refusing keeps the client from connecting again at once, so the next request is made while
    // there is no connection.
    server().refuses = true;
    cut();
    wait(1);
    messages.request(CGHomeGetLogReq{});
    // From here on just what is sent after the return is counted.
    forgetSent();
    server().silent = server().refuses = false;
    wait(5);
    EXPECT_EQ(sent<CGGetHomeListReq>(), 1);
    EXPECT_EQ(sent<CGHomeGetLogReq>(), 1);
    EXPECT_EQ(sent<CGGangListReq>(), 0) << "which was answered";
    EXPECT_EQ(sent<CGQuitTeamReq>(), 0) << "he may be in another one by now";
    cut();
    wait(5);
    // Still 1 from before: the repeated request has been answered and isn't sent again after this
    // cut.
    EXPECT_EQ(sent<CGGetHomeListReq>(), 1);
}

TEST_F(Net, AnswersMayTakeTheirTime) {
    // Each of the two answers takes 2 seconds, so the player's data comes after about 4: not yet
    // at 3.5, but by 4.5.
    server().delay = 2;
    the<LoginManager>().enterAtOnce();
    wait(3.5);
    EXPECT_FALSE(the<RoleManager>().getHumanData()) << "two answers are needed";
    wait(1);
    EXPECT_TRUE(the<RoleManager>().getHumanData());
}

} // namespace
} // namespace zk
