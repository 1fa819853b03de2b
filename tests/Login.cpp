/*
 * Plays the way from the server choice into the game, and back, by tapping what is on the screen
 * while a practice server answers. Its switches delay, refuses and silent, together with cut(),
 * produce slow, unreachable, mute and broken connections. LoginManager holds account, server and
 * role, and the modules that are open show how far the login has come. Time passes through wait(),
 * so the seconds in a test have to fit the delays, heartbeats and retries that it provokes. Tests
 * that expect a lost connection to come back have NetState open before it breaks.
 */
#include "protocol/Login.h"

#include "core/Tables.h"
#include "device/SysUtils.h"
#include "engine/EditBox.h"
#include "events/Net.h"
#include "module/Game.h"
#include "module/manager/WaitingLayerManager.h"
#include "module/modules/LoginModule/LoadingWordUI.h"
#include "module/modules/LoginModule/RoleListModule.h"
#include "module/modules/OfflineHangupModule/OffLineAccountsModule.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/LoginManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Login.h"
#include "tables/Role.h"

namespace zk {
namespace {

class Login : public PlayerTest {
protected:
    // Stops at the server choice without logging in. NetState is opened first, so it is there
    // before any connection is made.
    void start() {
        the<ModuleManager>().open("NetState");
        the<ModuleManager>().open("ServerSelect");
        wait(1);
    }
    bool isOpen(std::string_view module) { return the<ModuleManager>().isOpen(module); }
    // The account goes directly to the manager; only the login button is really tapped. The wait
    // covers the answer of a server without delay, while with a delay set the caller has to wait
    // longer.
    void typeAccount(std::string_view account) {
        the<LoginManager>().setAccount(account);
        tap("登录");
        wait(.3);
    }
};

TEST_F(Login, NewPlayerGoesTheWholeWay) {
    start();
    shot("login-server-select");
    tap("点击换服");
    wait(.2);
    shot("login-server-list");
    // The server shown at the start is a proposal. It enters the player's own list only when he
    // picks one, which is why S2 shows up twice further down.
    EXPECT_TRUE(the<LoginManager>().getSelfSeverList().empty()) << "one is only proposed";
    tap("S1-S10");
    wait(.1);
    tap("S3 听雨阁");
    wait(.1);
    EXPECT_TRUE(sees("预计今日18:00开放")) << "a server under repair says so";
    tap("确定");
    tap("S4 观星崖");
    EXPECT_TRUE(isOpen("ServerList")) << "one that is not open yet can't be chosen";
    tap("S2 落霞峰");
    wait(.2);
    EXPECT_FALSE(isOpen("ServerList"));
    EXPECT_TRUE(sees("S2 落霞峰"));
    tap("点击换服");
    wait(.2);
    // Asks for a second match of the same text. One alone would mean that the chosen server is
    // missing from one of the two places.
    EXPECT_TRUE(find("S2 落霞峰", 2)) << "at the top, and among his own";
    tap("S2 落霞峰");
    wait(.2);

    typeAccount("somebody new");
    ASSERT_TRUE(isOpen("RoleList"));
    wait(.6);
    shot("login-role-list");
    tap("剑灵");
    wait(.1);
    // Choosing a career asks the server for a name to propose, and the request carries that
    // career.
    EXPECT_EQ(last<CGGetRandomNameReq>().career, 1);
    type("青衫客");
    tap("创建");
    wait(.3);
    EXPECT_EQ(last<CGCreateRoleReq>().career, 1);
    ASSERT_TRUE(isOpen("Loading"));
    wait(.2);
    shot("login-loading");
    wait(8);
    EXPECT_FALSE(isOpen("Loading"));
    EXPECT_FALSE(the<LoginManager>().isLocked());
    EXPECT_EQ(sent<CGEndLoadReq>(), 1);
    ASSERT_TRUE(the<WorldManager>().getHero());
    EXPECT_TRUE(sees(the<RoleManager>().getHumanData()->getRoleName()));
    // Both windows come up after loading. They have to go before the tap on the ground below,
    // which they could catch.
    for (const char* popup : {"OfflineAccounts", "OfflineOnlineTips"}) {
        close(popup);
        wait(.1);
    }
    shot("world");
    Point before = the<WorldManager>().getHero()->getPosition();
    // The tap lies 250 away from the centre (200 across, 150 up or down). More than 150 within
    // three seconds proves that the hero walks, without tying the test to his exact speed.
    tapAt(the<Scene>().centre() + Point{200, -150});
    wait(3);
    EXPECT_GT(distance(the<WorldManager>().getHero()->getPosition(), before), 150);
}

TEST_F(Login, ServersComeInPagesOfTen) {
    // The rows are added before start(), so the list finds them when it is built. 75 servers make
    // eight pages, the newest of them, S71-S80, only half full.
    for (int id = 5; id <= 75; ++id) require<ServerConfig>().add({id, ""}).name = "S" + std::to_string(id) + " 新区";
    start();
    tap("点击换服");
    wait(.1);
    EXPECT_TRUE(sees("S71-S80")) << "the newest come first";
    EXPECT_FALSE(sees("S1-S10"));
    tap("S71-S80");
    wait(.1);
    EXPECT_TRUE(sees("S75 新区"));
    EXPECT_FALSE(sees("S70 新区"));
    // The oldest page lies outside the visible part of the page list. Pulling the thumb of the
    // scroll bar down brings it into view; the offset has to follow the layout of the list.
    Point thumb = the<Scene>().centre() + Point{-440, 165};
    drag(thumb, thumb - Point{0, 400});
    wait(.1);
    EXPECT_TRUE(sees("S1-S10"));
    tap("S1-S10");
    wait(.1);
    tap("S10 新区");
    wait(.2);
    EXPECT_EQ(the<LoginManager>().getInServerId(), 10);
    tap("点击换服");
    wait(.2);
    EXPECT_TRUE(sees("S10 新区")) << "it starts with the player's own servers again";
    EXPECT_FALSE(sees("S9 新区"));
}

TEST_F(Login, NothingOfTheLoginStaysOpenInTheGame) {
    start();
    forgetSent();
    tap("登录");
    EXPECT_EQ(sent<CGInitReq>(), 0) << "nobody logs in without an account";
    EXPECT_TRUE(sees("请输入账号"));
    // Spaces at the ends are cut and those between words stay. An account of nothing but spaces
    // becomes empty and is thus treated like none at all.
    for (auto [typed, account] : {std::pair{" two words ", "two words"}, {"  ", ""}, {"", ""}}) {
        the<LoginManager>().setAccount(typed);
        EXPECT_EQ(the<LoginManager>().getAccount(), account);
    }
    the<LoginManager>().setAccount("hasty");
    // The answer has to be slow enough for four taps and for opening the server list in between.
    // With no delay the role list would be there before the situation arises.
    server().delay = .6;
    for (int i = 0; i < 4; ++i) tap("登录");
    EXPECT_EQ(server().players().size(), 1u) << "four taps make one connection";
    wait(.05);
    // The list is opened while the login is under way. When the answer comes it must close by
    // itself, or it would lie over the role list.
    tap("点击换服");
    wait(.1);
    ASSERT_TRUE(isOpen("ServerList"));
    wait(1);
    ASSERT_TRUE(isOpen("RoleList"));
    EXPECT_FALSE(isOpen("ServerList"));
    server().delay = .2;
    // The same race one step later: the role is requested first, then the career window opens, and
    // the entry into the game has to sweep it away.
    tap("创建");
    tap("花神");
    wait(.1);
    ASSERT_TRUE(isOpen("RoleListCareerPop"));
    wait(1);
    ASSERT_TRUE(isOpen("Loading"));
    EXPECT_FALSE(isOpen("RoleListCareerPop"));
}

// A name may be ten wide. A letter counts one and a Chinese character two, as does é: four
// characters and éé would be twelve, so one é is dropped. The third case is cut to nine, because
// the next character would reach eleven.
TEST_F(Login, NamesAreCutBetweenCharacters) {
    struct Case {
        const char* typed;
        const char* fits;
    } cases[] = {
        {"一二三四五六", "一二三四五"},
        {"abcdefghijkl", "abcdefghij"},
        {"a一二三四五", "a一二三四"},
        {"一二abcdef", "一二abcdef"},
        {"", ""},
        {"é中", "é中"},
        {"一二三四é", "一二三四é"},
        {"一二三四éé", "一二三四é"},
    };
    for (const Case& c : cases) EXPECT_EQ(RoleListModule::fitName(c.typed), c.fits) << c.typed;
}

TEST_F(Login, TakenAndBannedNamesAreRefused) {
    start();
    // This account goes in first and is left again, so the server has its role, and with it a name
    // that is taken, before another account tries.
    typeAccount("practice");
    wait(9);
    the<LoginManager>().backToSelectSever();
    wait(1);
    ASSERT_TRUE(isOpen("ServerSelect"));
    EXPECT_FALSE(isOpen("World"));
    typeAccount("another");
    ASSERT_TRUE(isOpen("RoleList"));
    wait(.6);
    for (const char* name : {"云中客", "管理员"}) {
        EditBox* box = dynamic_cast<EditBox*>(findNamed("name"));
        ASSERT_TRUE(box);
        box->focus();
        // The box still holds the text of the round before, or a proposed name, and typing alone
        // might not replace it.
        box->clear();
        type(name);
        box->confirm();
        tap("创建");
        wait(1.1);
        EXPECT_TRUE(isOpen("RoleList")) << name;
    }
    // The first name reaches the server, which refuses it; the second is stopped on this side. Two
    // requests would mean that the check before sending has been lost.
    EXPECT_EQ(sent<CGCreateRoleReq>(), 1) << "the banned one isn't sent";
    EXPECT_TRUE(sees("名字"));
}

TEST_F(Login, ANameThatIsTypedStays) {
    start();
    typeAccount("typist");
    ASSERT_TRUE(isOpen("RoleList"));
    wait(.6);
    // The proposed name arrives half a second later, when the player has already typed his own.
    // The late answer must not overwrite it.
    server().delay = .5;
    tap("剑灵"); // asks for a random name
    type("青衫客");
    wait(1);
    EXPECT_TRUE(sees("青衫客"));
    type("青 衫");
    tap("创建");
    EXPECT_TRUE(sees("名字不能有空格"));
    EXPECT_EQ(sent<CGCreateRoleReq>(), 0);
}

TEST_F(Login, NobodyIsNamedByHalfOfWhatHeTyped) {
    start();
    typeAccount("typist");
    wait(.6);
    type("wanderingstar");
    // The first tap only cuts the thirteen letters to ten and says so. The player sees what is
    // left and has to tap again before it is sent.
    tap("创建");
    EXPECT_TRUE(sees("最多5个汉字或10个字母"));
    wait(1.1);
    EXPECT_EQ(sent<CGCreateRoleReq>(), 0);
    EXPECT_TRUE(sees("wanderings"));
    tap("创建");
    wait(.2);
    EXPECT_EQ(last<CGCreateRoleReq>().roleName, "wanderings");
}

TEST_F(Login, LostOnTheWayIn) {
    start();
    server().refuses = true;
    typeAccount("unlucky");
    EXPECT_TRUE(sees("连接服务器失败")) << "a login that doesn't get through says so";
    EXPECT_FALSE(isOpen("NetError"));

    server().refuses = false;
    typeAccount("unlucky");
    ASSERT_TRUE(isOpen("RoleList"));
    // At the role list the connection is restored quietly: no error window, and no CGLoginReq, as
    // that needs a chosen role.
    cut();
    wait(1);
    EXPECT_FALSE(isOpen("NetError"));
    EXPECT_EQ(sent<CGLoginReq>(), 0) << "there is no role to come back with";
    type("青衫客");
    // The delay keeps the answer back past the cut at .2 seconds. The server has then created the
    // role, but the client does not know it and has to find out after reconnecting.
    server().delay = 1;
    tap("创建");
    wait(.2);
    cut();
    server().delay = 0;
    wait(.5);
    ASSERT_TRUE(isOpen("Loading")) << "the role was made although the answer was lost";
    // This is a first entry and not a return, since the player was never in the game. Only the
    // login after the next cut may set the flag.
    EXPECT_FALSE(last<CGLoginReq>().again);

    // Now the loss falls into the loading itself. The cut follows when the server answers again,
    // so the new login goes through and the open requests can be repeated.
    server().silent = true; // the answers to the start-up requests are lost
    wait(.5);
    server().silent = false;
    cut();
    wait(9);
    EXPECT_TRUE(last<CGLoginReq>().again);
    EXPECT_FALSE(isOpen("Loading")) << "what was lost is asked for again";
    EXPECT_TRUE(isOpen("Main"));
}

TEST_F(Login, ASlowServerIsWaitedForInSight) {
    start();
    server().delay = 4;
    typeAccount("practice");
    for (int answer = 0; answer < 2; ++answer) { // his roles, and the one that enters
        // With the .3 of typeAccount the checks fall at about 1.5 and 5.7 seconds, in the middle
        // of the two answers that take four each. The three seconds after a check lead past the
        // arrival.
        wait(1.2);
        EXPECT_TRUE(the<WaitingLayerManager>().isWaiting());
        if (!answer) shot("login-waiting");
        wait(3);
    }
    server().delay = 0;
    wait(1);
    EXPECT_TRUE(isOpen("Loading"));
    EXPECT_FALSE(the<WaitingLayerManager>().isWaiting());
}

TEST_F(Login, WhoIsRefusedMayTryAgainAtOnce) {
    start();
    server().silent = true;
    typeAccount("practice");
    wait(1);
    EXPECT_TRUE(the<WaitingLayerManager>().isWaiting());
    // The server is made to speak again before the error is pushed. The first request stays lost,
    // so only the second tap can lead into the game, and only if the error has released the login.
    server().silent = false;
    push(GCError{1});
    EXPECT_FALSE(the<WaitingLayerManager>().isWaiting());
    tap("登录");
    wait(.3);
    EXPECT_TRUE(isOpen("Loading"));
}

TEST_F(Login, ASlowServerMakesOneRole) {
    start();
    typeAccount("hasty");
    ASSERT_TRUE(isOpen("RoleList"));
    wait(.6);
    server().delay = 2;
    tap("创建");
    // The second tap comes while the first request is still unanswered, 1.2 of 2 seconds in. It
    // must be ignored, or the account would get two roles.
    wait(1.2);
    tap("创建");
    wait(7);
    EXPECT_EQ(sent<CGCreateRoleReq>(), 1);
    EXPECT_EQ(server().rolesOf("hasty").size(), 1u);
    EXPECT_TRUE(isOpen("Loading"));
}

TEST_F(Login, NothingComesBackFromTheServerChoice) {
    start();
    typeAccount("practice");
    wait(9);
    the<LoginManager>().backToSelectSever();
    wait(1);
    forgetSent();
    // Longer than two heartbeats take, so one that went on running would be caught.
    wait(11);
    EXPECT_EQ(sent<CGHeartBeatReq>(), 0);
    // A change of network would normally set off a reconnect. At the server choice there is
    // nothing to reconnect to, and nothing may be sent.
    the<SysUtils>().setNetState("mobile");
    wait(1);
    EXPECT_FALSE(isOpen("NetError"));
    EXPECT_EQ(sent<CGInitReq>(), 0);
    EXPECT_TRUE(isOpen("ServerSelect"));
}

TEST_F(Login, BackToTheRolesOfTheAccount) {
    start();
    typeAccount("practice");
    wait(9);
    std::string name = the<RoleManager>().getHumanData()->getRoleName();
    the<LoginManager>().backToSelectRole();
    // Checked without a wait: the role's data goes at once, before the role list is there.
    EXPECT_FALSE(the<RoleManager>().getHumanData());
    wait(1);
    // The full list is compared, so a module of the game that stays open by mistake is noticed as
    // well.
    EXPECT_EQ(the<ModuleManager>().openModules(), (std::vector<std::string>{"NetState", "RoleList"}));
    shot("login-own-roles");
    cut();
    wait(1);
    ASSERT_TRUE(isOpen("RoleList")) << "coming back chooses none of them";
    tap(name);
    wait(9);
    ASSERT_TRUE(isOpen("Main"));
    EXPECT_EQ(the<RoleManager>().getHumanData()->getRoleName(), name);
    the<LoginManager>().backToSelectSever();
    wait(1);
    tap("登录");
    wait(1);
    EXPECT_FALSE(isOpen("RoleList")) << "from the server choice he enters at once again";

    // The way back to the roles is also the way to a second one. With two roles on the account the
    // later login still skips the list and takes the one played last.
    the<LoginManager>().backToSelectRole();
    wait(1);
    type("青衫客");
    tap("创建");
    wait(2);
    the<LoginManager>().backToSelectSever();
    wait(1);
    tap("登录");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getRoleName(), "青衫客") << "with the role that he has played last";
}

TEST_F(Login, WordsAreWrittenOnce) {
    Ref<LoadingWordUI> words = new LoadingWordUI;
    int ended = 0;
    auto* place = the<Scene>().root()->add<Node>()->pos(the<Scene>().centre());
    // The callback fires once, when the last word is written. It is not due after 10 seconds and
    // must have come by 35, and a repeated run would show as 2.
    words->startEffect(place, {&the<Scene>(), [&ended] { ++ended; }});
    wait(10);
    shot("login-words");
    EXPECT_EQ(ended, 0);
    wait(25);
    EXPECT_EQ(ended, 1);
    words->dispose();
}

TEST_F(Login, ServerSaysGoodbye) {
    struct Case {
        ServerCloseReason reason;
        const char* text;
        const char* button;
        bool toLogin;
    } cases[] = {
        {ServerCloseReason::ElsewhereLogin, "其他设备登录", "确定", true},
        {ServerCloseReason::BlockadeAccount, "封停", "确定", true},
    };
    // Each round enters the game anew. A farewell leads to the server choice and must not be
    // mistaken for a lost connection, which would start the retries. The choice is closed at the
    // end, so the next round starts without it.
    for (const Case& c : cases) {
        the<ModuleManager>().open("NetState");
        the<LoginManager>().enterAtOnce();
        wait(.5);
        push(GCCloseNotify{c.reason, 1766000000, ""});
        wait(.1);
        EXPECT_TRUE(sees(c.text)) << int(c.reason);
        tap(c.button);
        wait(1);
        EXPECT_EQ(isOpen("ServerSelect"), c.toLogin);
        EXPECT_FALSE(isOpen("NetError"));
        the<ModuleManager>().close("ServerSelect");
    }
}

TEST_F(Login, LostConnectionComesBack) {
    the<ModuleManager>().open("NetState");
    the<LoginManager>().enterAtOnce();
    wait(.5);
    forgetSent();
    // Heartbeats go out about every five seconds, so two fall into this time.
    wait(10.1);
    EXPECT_EQ(sent<CGHeartBeatReq>(), 2);
    int level = the<RoleManager>().getLevel();
    Point stood{700, 800};
    // The hero is moved on this side, to a place that he would not have after a fresh start.
    // Finding him there later proves that the return keeps the running game.
    the<WorldManager>().getHero()->setPosition(stood);

    // Refusing has to be set before the cut, or the first try would succeed and the error window
    // might never appear.
    server().refuses = true;
    cut();
    wait(1);
    EXPECT_TRUE(isOpen("NetError"));
    wait(4);
    server().refuses = false;
    wait(3);
    EXPECT_FALSE(isOpen("NetError")) << "it comes back by itself";
    EXPECT_TRUE(last<CGLoginReq>().again);
    EXPECT_EQ(the<RoleManager>().getLevel(), level);
    EXPECT_EQ(the<WorldManager>().getHero()->getPosition(), stood);
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, 1001) << "the server has the hero in its scene again";

    server().refuses = true;
    cut();
    wait(13);
    EXPECT_TRUE(sees("重新连接")) << "after six tries the player decides";
    shot("net-error");
    server().refuses = false;
    tap("重新连接");
    wait(1);
    EXPECT_FALSE(isOpen("NetError"));

    // The role kept by the client no longer matches any on the server. The connection comes back,
    // but the login has nobody to enter with and ends at the server choice.
    server().rolesOf("practice").front().role.playerId = "1";
    cut();
    wait(1);
    EXPECT_TRUE(isOpen("ServerSelect")) << "the role is gone";
}

TEST_F(Login, LoadingAsksAgainForWhatIsLost) {
    // The silence starts right at the beginning in one round and .4 seconds later in the other, so
    // it hits different requests. Loading must stay open meanwhile and finish once answers come,
    // without a new login by the player.
    for (double until : {0., .4}) { // the start-up data, and the scene
        start();
        typeAccount("practice");
        ASSERT_TRUE(isOpen("Loading"));
        wait(until);
        server().silent = true;
        wait(3);
        EXPECT_TRUE(isOpen("Loading"));
        server().silent = false;
        wait(8);
        EXPECT_FALSE(isOpen("Loading"));
        EXPECT_TRUE(isOpen("Main"));
        the<LoginManager>().backToSelectSever();
        wait(1);
    }
    start();
    typeAccount("practice");
    // This time the server never speaks again. Loading may not hang for ever; after a while the
    // player is offered a way out.
    server().silent = true;
    wait(60);
    EXPECT_TRUE(sees("重新连接"));
    tap("返回登录");
    wait(1);
    EXPECT_TRUE(isOpen("ServerSelect"));
}

// Connecting succeeds every time, but the connection is gone at the next look. If mere success set
// the count of tries back, this would go on without end.
TEST_F(Login, AServerThatHangsUpIsTriedSixTimes) {
    struct HangingUp : Transport {
        explicit HangingUp(int& tries) : tries(tries) {}
        int& tries;
        NetStatus now = NetStatus::Closed;
        void connect(const std::string&, int) override { ++tries, now = NetStatus::Success; }
        void close() override {}
        void send(ByteView) override {}
        // Hands out Success once after each connect() and Failed from then on, because exchange
        // returns the old value while storing the new one.
        NetStatus status() override { return std::exchange(now, NetStatus::Failed); }
        bool receive(Bytes&) override { return false; }
    };
    int tries = 0;
    the<MsgManager>().setTransport(std::make_unique<HangingUp>(tries));
    start();
    typeAccount("unlucky");
    wait(13);
    EXPECT_EQ(tries, 7) << "the first one and those of a cycle";
    EXPECT_TRUE(sees("重新连接"));
}

TEST_F(Login, AServerThatFallsSilentIsNoticed) {
    the<ModuleManager>().open("NetState");
    the<LoginManager>().enterAtOnce();
    // A minute without any input is no reason for an error as long as the server answers. Only the
    // silence that follows may bring the window.
    wait(60);
    EXPECT_FALSE(isOpen("NetError"));
    server().silent = true;
    wait(28);
    EXPECT_TRUE(isOpen("NetError"));
    server().silent = false;
    wait(12);
    EXPECT_FALSE(isOpen("NetError")) << "it is back with the next try";
    EXPECT_TRUE(last<CGLoginReq>().again);
}

TEST_F(Login, ReturnFromAnotherApp) {
    the<ModuleManager>().open("NetState");
    the<LoginManager>().enterAtOnce();
    wait(.5);
    // The clock jumps instead of running through wait(), as for an app that is suspended: only the
    // two events and the time between them tell what happened.
    auto leaveFor = [](double seconds) {
        the<EventManager>().dispatchEvent(EventName::EVENT_APP_EVENT, std::string("APP_ENTER_BACKGROUND_EVENT"));
        the<Clock>().advance(seconds);
        the<EventManager>().dispatchEvent(EventName::EVENT_APP_EVENT, std::string("APP_ENTER_FOREGROUND_EVENT"));
    };
    // 29 and 31 lie on both sides of half a minute. A shorter absence is passed over; a longer one
    // starts a check of the connection, which the scheduled caller gives away.
    leaveFor(29);
    EXPECT_FALSE(the<SchedulerCaller>().hasCaller("delay_show_net_error"));
    leaveFor(31);
    EXPECT_TRUE(the<SchedulerCaller>().hasCaller("delay_show_net_error"));
    forgetSent();
    wait(3.1);
    EXPECT_GE(sent<CGHeartBeatReq>(), 1);
    wait(9);
    EXPECT_EQ(sent<CGInitReq>(), 0) << "the server is still there";
    // The same absence with a mute server: the check gets no answer and the error window opens,
    // where before it ended without a new login.
    server().silent = true;
    leaveFor(31);
    wait(10.1);
    EXPECT_TRUE(isOpen("NetError")) << "it isn't any more";
    server().silent = false;
    wait(12);
    // One second more than two hours. After so long the player is told at once that the connection
    // is gone.
    leaveFor(7201);
    wait(.1);
    EXPECT_TRUE(sees("网络连接已断开"));
}

TEST_F(Login, OfflineScreens) {
    // Has to come before enterGame(), as it decides what the player starts with.
    startsWith({"Offline"});
    enterGame();
    the<Clock>().advance(1800); // which he has played before it opens
    open("OfflineAccounts");
    wait(1.2);
    EXPECT_TRUE(sees("夜行人"));
    EXPECT_TRUE(sees("43.5万"));
    EXPECT_TRUE(sees("绿色装备：3件") && sees("蓝色装备：1件"));
    // The three green pieces and the blue one that the window lists, counted in the bag.
    EXPECT_EQ(the<BagManager>().getBagItems().size(), 4u) << "he has them";
    shot("offline-accounts");
    tap("知道啦");
    open("OfflineAccounts");
    // The account has been shown once, so the window closes by itself when it is opened again.
    wait(.2);
    EXPECT_FALSE(isOpen("OfflineAccounts")) << "nothing new to tell";
    open("OfflineOnlineTips");
    wait(.6);
    shot("offline-tips");
    tap("查看");
    wait(.2);
    ASSERT_TRUE(isOpen("offLineShow"));
    shot("offline-time");
    tap("购买");
    tap("确定");
    wait(.2);
    EXPECT_EQ(last<CGMallBuyReq>().id, 20008);
    EXPECT_TRUE(sees("拥有数量"));
    EXPECT_EQ(the<BagManager>().getItemCount(544276484), 1);
    close("offLineShow");
    // Below ten thousand the number stays as it is; from there on it gets one decimal and a unit,
    // so 12345 reads 1.2万. A hundred million changes to the next unit.
    for (auto [number, text] :
         {std::pair<std::int64_t, const char*>{9999, "9999"}, {10000, "1.0万"}, {12345, "1.2万"}, {100000000, "1.0亿"}})
        EXPECT_EQ(OfflineAccountsModule::getShowNum(number), text);
}

TEST_F(Login, VipLevelsAddHoursToEachAbsence) {
    startsWith({"Offline"}); // he has been away for two hours, and had seven
    // Set before enterGame(), since the role is made on the way in.
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::vipLevel, 15); };
    enterGame();
    open("OfflineAccounts");
    wait(1.2);
    // Seven hours that he had and seven that the VIP level adds: 14 * 3600 = 50400 seconds.
    EXPECT_EQ(the<SettingManager>().getOfflineTime(), (7 + 7) * 3600);
}

TEST_F(Login, TheWayToALevelIsAsLongAsItIsTold) {
    for (const auto& [level, told] : require<OfflineLevelConfig>()) {
        // The way to a level is the experience asked for by the level before it, hence the - 1.
        // Every row here needs that predecessor in the experience table, because the result of
        // find() is used directly.
        double exp = double(require<PlayerExpConfig>().find(int(level.number) - 1)->expMax);
        EXPECT_NEAR(told.levelupTime, exp * 60 / PracticeOfflineExp, 1) << level.number;
    }
}

TEST_F(Login, OfflineAccountsComeAfterALostConnection) {
    startsWith({"Offline"});
    the<ModuleManager>().open("NetState");
    enterGame();
    // The question that the window asks on opening is lost. It must be asked again after the
    // reconnect, without the player closing and reopening the window.
    server().silent = true;
    open("OfflineAccounts");
    wait(.2);
    EXPECT_FALSE(sees("夜行人"));
    cut();
    server().silent = false;
    wait(2);
    EXPECT_TRUE(sees("夜行人"));
}

} // namespace
} // namespace zk
