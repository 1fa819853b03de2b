/*
 * Plays copies from the entrance to the way out and checks that fights, deaths, rewards, lost
 * connections and late messages all leave the player in a sound place. The client and the practice
 * server run in the same test, so a test can act through the screen or reach into the server's
 * player to shorten a clock, raise an attack or kill a monster. The usual path is to enter, wait a
 * moment for the scene to load, change the fight, then poll once a second until the expected
 * window or scene appears. Several tests walk through one copy of each type in the tables, so a
 * new type is covered without a new test. Settings such as automatic fighting are shared by the
 * whole client, which is why tests set them anew after entering.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/modules/CopyModule/CopyInfoModule.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "protocol/Battlefield.h"
#include "protocol/FieldBoss.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/HuntManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/PromoteManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <unistd.h>

namespace zk {
namespace {

// Whatever the type of a copy: the player gets in, sees its panel or its title, and gets out again.
class CopyFights : public PlayerTest {
protected:
    // The championship and the peak battle, entered only by who has got a rival.
    static constexpr int Duels[] = {5006, 5062};
    static bool isDuel(const CopyConfig& copy) { return std::ranges::find(Duels, copy.copyId) != std::end(Duels); }

    void enterAsOneWhoMayGoAnywhere() {
        startsWith({"Guild"}); // whose city is one of the places
        // The hook has to be in place before the main screen is entered, because the role is
        // created on the way there. The VIP level can be set later, when the player exists.
        server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 90); };
        enterMainScreen();
        server().player()->setProp(RoleProp::vipLevel, 6);
    }
    void go(int copyId) {
        // With autoBuy a missing ticket raises no question that would stop the test. The result is
        // ignored, so callers check copyId() to learn whether he got in.
        the<CopySceneManager>().checkAndEnterScene({.worldId = copyId, .autoBuy = 1});
        wait(.5);
    }
    static std::map<int, int> oneOfEachType() {
        std::map<int, int> copies;
        // emplace keeps the first copy met for a type and ignores later ones of the same type.
        for (auto& [id, copy] : require<CopyConfig>())
            if (!isDuel(copy)) copies.emplace(copy.copyType, copy.copyId);
        return copies;
    }
    // Death needs three steps: the life on the server, the rules of the running fight, and the
    // message that makes the client show it. The last two name the same killer.
    void die() {
        server().player()->setProp(RoleProp::hp, 0);
        practiceFightDeath(*server().player(), {.objId = "m4294968011", .objName = "独孤求败"});
        push(GCPlayerDeadNotify{"m4294968011", "独孤求败", 80});
        wait(.2);
    }
    void leave() {
        tap(findNamed("exit"));
        wait(.5);
        if (sees("确认离开")) tap("确认离开");
        else if (sees("确定")) tap("确定"); // elsewhere he walks out
        // Some copies let him out at once, in others he has to walk to the gate, so up to 8
        // seconds are allowed.
        for (int i = 0; i < 8 && copyId(); ++i) wait(1);
    }
    void expectPanel() {
        const std::vector<CopyTitle>& titles = BaseProcessor::current().getTitleInfoList();
        ASSERT_FALSE(titles.empty());
        // With several titles the first one is shown only if it is selected, otherwise the second.
        std::size_t shown = titles.size() > 1 && !titles[0].isSelect ? 1 : 0;
        const CopyInfoUI* panel = module<CopyInfoModule>("CopyInfo").panel(titles[shown].uiName);
        bool isBuilt = ClassRegistry::has(".module.modules.CopyModule.ui." + titles[shown].uiName);
        // Holds in both directions: a panel whose class is registered must be visible, and one
        // without a class must not be.
        EXPECT_EQ(panel && !panel->isHide(), isBuilt) << titles[shown].uiName;
    }
    // Returns the live record of the server, so changing secondsLeft through it really shortens
    // the fight.
    PracticeFight& fight() { return server().player()->data<PracticeFight>(); }
    int copyId() { return the<RoleManager>().getCopyId(); }
};

TEST_F(CopyFights, EveryTypeIsEnteredAndLeft) {
    enterAsOneWhoMayGoAnywhere();
    std::map<int, int> copies = oneOfEachType();
    std::set<int> known;
    for (int duel : Duels) known.insert(require<CopyConfig>().find(duel)->copyType);
    for (auto [type, copy] : copies) known.insert(type);
    // A type in the table without any copy fails here, as the loop below would simply never reach
    // it.
    for (auto& [id, type] : require<CopyTypeConfig>()) EXPECT_TRUE(known.contains(int(id.number))) << id.number;
    for (auto [type, copy] : copies) {
        SCOPED_TRACE(std::to_string(copy) + " of type " + std::to_string(type));
        the<HangupManager>().setHangup(false);
        go(copy);
        // The manager may map the wanted id to another one, so the comparison uses the mapped id.
        // On failure the last text on the screen tells why he was refused.
        ASSERT_EQ(copyId(), the<CopyManager>().getCopyId(copy)) << (texts().empty() ? "" : texts().back());
        wait(1); // the bars make room
        shot("copy-type-" + std::to_string(type));
        if (isOpen("CopyInfo")) expectPanel();
        ASSERT_TRUE(findNamed("exit"));
        the<ModuleManager>().close("GangBattleStrategy"); // lies over the territory war when it begins
        leave();
        if (copyId()) leave(); // a duel held him until its countdown was over
        ASSERT_EQ(copyId(), 0) << testing::PrintToString(texts());
    }
}

// Whether a hall leads there, a link, a task or the server's own word.
TEST_F(CopyFights, NobodyPaysTwiceForTheCopyInWhichHeIs) {
    constexpr int Trial = 2201, Realm = 2701, Quiz = 5011;
    enterAsOneWhoMayGoAnywhere();
    PracticePlayer& player = *server().player();
    auto follow = [](int to) {
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = to});
    };
    for (int copy : {Trial, Realm}) {
        go(copy);
        ASSERT_EQ(copyId(), copy);
        // Read after he went in, so the first and only payment is already counted.
        int entries = practiceCopy(player, copy).times;
        forgetSent();
        EXPECT_FALSE(the<CopySceneManager>().checkAndEnterScene({.worldId = copy}));
        follow(copy);
        waitFor("您已在该场景中", 5);
        follow(Quiz);
        waitFor("请先离开当前副本", 5); // it would be lost
        EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
        // Goes past the checks of the client. The server has to refuse a second charge on its own
        // account.
        the<MsgManager>().request(CGEnterSceneReq{copy});
        wait(.5);
        EXPECT_EQ(practiceCopy(player, copy).times, entries);
        leave();
    }
}

TEST_F(CopyFights, TargetsLieBelowTheClockOnAllScreens) {
    constexpr int BossFight = 105107;
    enterMainScreen();
    go(BossFight);
    wait(2);
    // A common wide screen, a squarer one and a very long one, since the bars are placed
    // differently on each.
    for (Size shape : {Size{1280, 720}, {1280, 960}, {1600, 720}}) {
        resize(shape);
        wait(.3);
        shot("copy-boss-" + std::to_string(int(shape.width)) + "-" + std::to_string(int(shape.height)));
        Node *clock = findNamed("number"), *boss = find("  Lv.");
        ASSERT_TRUE(clock && boss);
        // The height grows upwards here: the origin of the clock has to lie above the top edge of
        // the boss's bar.
        EXPECT_GT(clock->toScreen({}).y, boss->toScreen({0, boss->height()}).y) << shape.height;
    }
}

// Where his day's time runs: what he kills there is counted, and for gold counts twice.
TEST_F(CopyFights, ADayOfHunting) {
    constexpr int HuntingMap = 105012;
    enterMainScreen();
    tap("前往万兽山挂机");
    wait(1.5);
    ASSERT_EQ(copyId(), HuntingMap);
    auto& hunt = the<HuntManager>();
    int time = hunt.getToDayLeftTime();
    // The clock is already running, so a moment after entering four hours show as 3:59.
    EXPECT_TRUE(sees("剩余挂机时间：3小时59分钟"));
    for (int i = 0; i < 40 && !hunt.exp(); ++i) wait(1);
    EXPECT_LT(hunt.getToDayLeftTime(), time);
    EXPECT_GT(hunt.bindTael(), 0);
    EXPECT_TRUE(sees(std::to_string(hunt.exp())));
    tap("开启双倍收益");
    wait(.3);
    tap("确定");
    wait(.3);
    EXPECT_EQ(hunt.getUseDouble(), true);
    shot("hunting-map");
    tap("任务");
    wait(.2);
    // The hunting panel shares its place with the task list, so its text vanishes when the tab
    // changes and returns with the other tab below.
    EXPECT_FALSE(sees("剩余挂机时间"));
    forgetSent();
    tap("前往万兽山挂机");
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0) << "he is there";
    tap("狩猎");
    EXPECT_TRUE(sees("剩余挂机时间"));
    go(2201);
    EXPECT_EQ(copyId(), 2201) << "nothing holds him there";
}

// He walks there: from the city through a gateway to the training ground, and through another into a fight.
TEST_F(CopyFights, GatewaysLeadToTheTrainingFights) {
    constexpr int Ground = 105001, Bosses = 105020;
    enterMainScreen();
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.worldId = Ground});
    // The training ground is a scene and not a copy, so it is recognised by the scene id. The next
    // stop is a copy and is recognised by copyId().
    for (int i = 0; i < 20 && the<RoleManager>().getSceneId() != Ground; ++i) wait(1);
    ASSERT_EQ(the<RoleManager>().getSceneId(), Ground);
    wait(1);
    shot("training-ground");
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.worldId = Bosses});
    for (int i = 0; i < 30 && copyId() != Bosses; ++i) wait(1);
    ASSERT_EQ(copyId(), Bosses);
    wait(1);
    tap("切换BOSS");
    wait(.5);
    EXPECT_TRUE(isOpen("WorldBoss"));
    shot("boss-lines");
}

// A solo copy is won, the hero walks out through the gate, and then learns what it has brought.
TEST_F(CopyFights, SoloCopyIsWon) {
    constexpr int Mine = 2211; // stones to forge with
    enterMainScreen();
    go(Mine);
    EXPECT_TRUE(the<HangupManager>().getHangup()) << "the fight begins by itself";
    for (int i = 0; i < 90 && !isOpen("CopyWin"); ++i) wait(1);
    ASSERT_TRUE(sees("挑战成功"));
    wait(.6);
    shot("copy-win");
    // Winning doesn't put him outside. He is still in the copy and walks, and the result window
    // follows only after he has left.
    for (int i = 0; i < 9 && copyId(); ++i) wait(1);
    EXPECT_EQ(copyId(), 0) << "through the gate";
    wait(1.5);
    ASSERT_TRUE(isOpen("CopyResult"));
    EXPECT_TRUE(sees("立即强化"));
    shot("copy-result");
    standIn({SingleCopyEnterData::key});
    tap("再次挑战");
    EXPECT_EQ(openedWith<SingleCopyEnterData>().secondType, CopyDef::sec_stone);
    EXPECT_FALSE(isOpen("CopyResult"));
    // Changing the scene once more must not bring the result window back.
    go(1002);
    EXPECT_FALSE(isOpen("CopyResult")) << "it is told once";
}

// The same copy with half, all and twice the power that it tells.
class GrowthIsFelt : public CopyFights, public testing::WithParamInterface<int> {
protected:
    // Gives the player a share of the power that the copy asks for and measures the fight. For a
    // copy that names 1000, a share of .5 sets 500.
    int secondsToWin(double share) { // 0 when he falls
        const CopyConfig& copy = *require<CopyConfig>().find(GetParam());
        PracticePlayer& player = *server().player();
        player.setProp(RoleProp::power, std::int64_t(double(copy.power) * share));
        // Enters through the server directly, so entries, tickets and level don't matter and the
        // same copy can be run three times in a row.
        practiceEnterScene(player, copy.sceneList.front(), copy.copyId);
        wait(1);
        the<HangupManager>().setHangup(true);
        int seconds = 0;
        for (; !fight().isOver && player.prop(RoleProp::hp) > 0 && seconds < copy.copyTime; ++seconds) wait(1);
        // A fight is also over when its time has run out, so being over isn't enough and some time
        // must be left.
        bool isWon = fight().isOver && fight().secondsLeft > 0;
        the<CopyManager>().leave();
        // He has to be outside before the next measurement begins.
        wait(2);
        return isWon ? seconds : 0;
    }
};
TEST_P(GrowthIsFelt, InTheFight) {
    startsWith({"Header"}); // with a store of life
    enterMainScreen();
    int half = secondsToWin(.5), whole = secondsToWin(1), twice = secondsToWin(2);
    EXPECT_EQ(half, 0);
    EXPECT_NEAR(whole, 60, 20);
    // Twice the power should need about half the time: if the whole takes 60 seconds, anything
    // from 18 to 42 passes.
    EXPECT_NEAR(twice, whole / 2, 12);
}
constexpr int Mine = 2211, FloorOfABoss = 3301, OfATeam = 2711;
INSTANTIATE_TEST_SUITE_P(Copies, GrowthIsFelt, testing::Values(Mine, FloorOfABoss, OfATeam));

TEST_F(CopyFights, PeopleAreAsStrongAsTheirPowerTells) {
    constexpr int Arena = 9001;
    enterMainScreen();
    PracticePlayer& player = *server().player();
    // The duel is always in the same arena. Only the power of the rival changes, so the times can
    // be compared.
    auto secondsAgainst = [&](double share) { // of his own power; 0 when he falls
        RoleRecord rival = practicePerson(7);
        rival.power = std::int64_t(double(player.role.power) * share);
        // Has to be stored before entering, since the arena takes its rival from there.
        player.data<PracticeRival>().role = rival;
        practiceEnterScene(player, Arena, Arena);
        wait(1);
        the<HangupManager>().setHangup(true);
        int seconds = 0;
        for (; !fight().isOver; ++seconds) wait(1);
        // A duel has no other way to be lost here: whoever has life left when it is over has won.
        bool isWon = player.prop(RoleProp::hp) > 0;
        the<CopyManager>().leave();
        wait(3);
        return isWon ? seconds : 0;
    };
    int equal = secondsAgainst(1);
    EXPECT_NEAR(equal, 30, 10);
    // If equal strength takes 30 seconds, a rival half as strong must fall in under 22.
    EXPECT_LT(secondsAgainst(.5), equal * 3 / 4);
    EXPECT_EQ(secondsAgainst(1.7), 0);
}

TEST_F(CopyFights, ABossOfHisLevelTakesItsTime) {
    constexpr int Alone = 105128;
    startsWith({"Header"});
    enterMainScreen();
    go(Alone);
    int seconds = 0;
    // Gives up after 90 seconds, which lies outside the accepted 40 to 80, so a boss that can't be
    // beaten fails the next check.
    for (; !fight().isOver && seconds < 90; ++seconds) wait(1);
    EXPECT_NEAR(seconds, 60, 20);
    EXPECT_GT(server().player()->prop(RoleProp::hp), 0);
}

TEST_F(CopyFights, SoloCopyIsLost) {
    enterMainScreen();
    go(2211);
    // Without this the hero fights by himself and could win before the shortened clock runs out.
    the<HangupManager>().setHangup(false);
    fight().secondsLeft = 2;
    wait(2.5);
    ASSERT_TRUE(sees("很遗憾，挑战失败了"));
    EXPECT_TRUE(sees("退出副本(5)"));
    shot("copy-lost");
    wait(6);
    EXPECT_EQ(copyId(), 0);
    wait(1);
    EXPECT_TRUE(sees("没有获得奖励"));
    // Set before the result window closes, because closing it is what brings up the advice.
    the<ElevateTipsManager>().setTips("intensify", true);
    tap("点击任意位置关闭");
    wait(.5);
    EXPECT_TRUE(sees("有装备可以强化")) << "what would help him";
    shot("copy-lost-help");
    close("ElevateTips");
    // With the list of tips emptied, the general overview opens in place of a single tip.
    the<ElevateTipsManager>().delectElevateTipsAll();
    the<PromoteManager>().openPromoteTips();
    EXPECT_TRUE(isOpen("Promote")) << "where he lags behind, when nothing can be raised at once";
    close("Promote");

    go(CopyDef::COPY_ID_TOWER);
    the<HangupManager>().setHangup(false);
    fight().secondsLeft = 2;
    wait(2.5);
    // The tower tells the end of its time in other words than a solo copy.
    EXPECT_TRUE(sees("挑战时间已用完"));
}

TEST_F(CopyFights, WhoComesBackTooLateHasLost) {
    open("NetState");
    enterMainScreen();
    go(2211);
    the<HangupManager>().setHangup(false);
    fight().secondsLeft = 3;
    // Keeps the client from coming back while the 3 seconds of the fight run out. It is let in
    // again only after 5, and must then still learn of the defeat.
    server().refuses = true;
    cut();
    wait(5);
    server().refuses = false;
    EXPECT_TRUE(comes([&] { return sees("很遗憾，挑战失败了"); }, 6));
}

TEST_F(CopyFights, WhatLiesThereAtTheEndComesAlong) {
    constexpr int OtherThings = 8;
    enterMainScreen();
    go(2401);
    PracticePlayer& player = *server().player();
    // Switched off so that the chest stays on the ground until the end, when it has to be handed
    // over all the same.
    player.data<GCHangupSettingRsp>().states[OtherThings] = false; // he picks up nothing by himself
    player.battle[RoleProp::attack] = 1000000;
    ASSERT_TRUE(comes([&] { return sees("将自动拾取掉落的物品"); }, 60));
    constexpr ItemId Chest = 0x20020003;
    // Laid directly into the scene on the server and marked as his, so the test doesn't depend on
    // what the monsters drop.
    player.data<PracticeScene>().drops["1"] = {Chest, player.role.playerId};
    int before = player.itemCount(Chest);
    wait(2); // the window takes no taps at first
    tap("确定");
    EXPECT_TRUE(comes([&] { return copyId() == 0; }, 10));
    EXPECT_GT(player.itemCount(Chest), before);
}

TEST_F(CopyFights, WhoComesBackAfterTheEndStandsInTheTown) {
    open("NetState");
    enterMainScreen();
    go(2401);
    PracticePlayer& player = *server().player();
    player.battle[RoleProp::attack] = 1000000;
    ASSERT_TRUE(comes([&] { return isOpen("CopyOver"); }, 60));
    // The connection is lost after the win but before he has left. Coming back must not return him
    // to a fight that is finished.
    cut();
    EXPECT_TRUE(comes([&] { return the<RoleManager>().getSceneId() == CopyDef::RoastID; }, 20));
    wait(1);
    EXPECT_EQ(copyId(), 0);
    EXPECT_EQ(fight().copyId, 0) << "he can't win it again";
}

TEST_F(CopyFights, WhatIsWonIsOverAlsoWhereTheServerWasKilled) {
    // The process id keeps test runs that go on at the same time out of each other's folder.
    auto folder = std::filesystem::temp_directory_path() / ("zelk-killed-" + std::to_string(getpid()));
    {
        PracticeServer killed, again;
        killed.keepIn(folder / "accounts");
        OtherPlayer hero(killed);
        practiceEnterScene(*hero, 2211, 2211);
        practiceEndFight(*hero, true);
        for (int i = 0; i < 10; ++i) killed.update(1); // it is saved by then
        // Copied while the first server still runs, so the second one starts from what was saved
        // along the way and not from anything written at an orderly end.
        std::filesystem::copy_file(folder / "accounts", folder / "found");
        again.keepIn(folder / "found");
        EXPECT_EQ(OtherPlayer(again)->prop(RoleProp::copyId), 0);
    }
    // Both servers are gone by now, because the inner block has ended, and nothing writes into the
    // folder any more.
    std::filesystem::remove_all(folder);
}

TEST_F(CopyFights, WhoComesBackToAnActivityThatHasClosedStandsInTheTown) {
    constexpr std::pair<int, int> InAtMinute[] = {{29, CopyDef::COPY_SPRING}, {31, 0}}; // it closes at half past nine
    for (auto [minute, copyId] : InAtMinute) {
        // The clock is set before the guest logs in, so his return is already judged by the new
        // time.
        the<Clock>().stopByHand(Date::at(2026, 12, 22, 21, minute));
        OtherPlayer guest(server()); // leaves the game as he goes out of scope
        guest.ask(CGEnterSceneReq{.worldId = CopyDef::COPY_SPRING});
        EXPECT_EQ(guest->prop(RoleProp::copyId), copyId);
    }
}

// From floor to floor through the gates, and out after the last one.
TEST_F(CopyFights, TowerIsClimbed) {
    enterMainScreen();
    go(CopyDef::COPY_ID_TOWER);
    // Makes each fight so short that all floors fit into the 150 seconds of the loop.
    server().player()->battle[RoleProp::attack] = 1000000;
    std::set<int> floors;
    wait(1);
    EXPECT_TRUE(sees("当前层数：1/7"));
    shot("tower-floor");
    for (int i = 0; i < 150 && copyId(); ++i) {
        // The set ignores repeats, so looking once a second is enough as long as he spends at
        // least that long on a floor. Its seven members match the 1/7 on the screen.
        floors.insert(the<RoleManager>().getSceneId());
        wait(1);
    }
    shot("tower-left");
    EXPECT_EQ(floors, (std::set<int>{3001, 3002, 3003, 110041, 110042, 110043, 110044}));
    EXPECT_EQ(copyId(), 0);
}

TEST_F(CopyFights, WhoLosesHisConnectionBetweenTwoFloorsGoesOnToTheNext) {
    open("NetState");
    enterMainScreen();
    go(CopyDef::COPY_ID_TOWER);
    wait(2);
    PracticePlayer& player = *server().player();
    // Walks over a copy of the map, since hurting a monster to death may remove it from the one in
    // the scene. Each gets exactly the life it has left.
    for (const auto& [id, monster] : std::map(player.data<PracticeScene>().monsters))
        practiceHurt(player, id, monster.hp);
    ASSERT_TRUE(fight().isOver);
    cut();
    EXPECT_TRUE(comes([] { return the<RoleManager>().getSceneId() == 3002; }, 20));
    wait(1);
    // The next floor must come with a new fight. The finished one would let him pass without
    // fighting.
    EXPECT_FALSE(fight().isOver);
}

TEST_F(CopyFights, WhoFightsByHandDoesSoOnTheNextFloor) {
    enterMainScreen();
    go(CopyDef::COPY_ID_TOWER);
    wait(2);
    EXPECT_TRUE(the<HangupManager>().getHangup());
    // Entering has switched automatic fighting on, and this is the player's own choice that the
    // change of floor must respect.
    the<HangupManager>().setHangup(false);
    PracticePlayer& player = *server().player();
    for (const auto& [id, monster] : std::map(player.data<PracticeScene>().monsters))
        practiceHurt(player, id, monster.hp);
    EXPECT_TRUE(comes([] { return the<RoleManager>().getSceneId() == 3002; }, 10));
    // Leaves time for the new floor to switch it on again, if it were to do so.
    wait(3);
    EXPECT_FALSE(the<HangupManager>().getHangup());
}

TEST_F(CopyFights, ClimbingWinsTitles) {
    constexpr int SecondFloor = 3302, Title = 10001;
    enterMainScreen();
    go(SecondFloor);
    ASSERT_EQ(copyId(), SecondFloor);
    EXPECT_FALSE(the<TitleManager>().isUnLockPlotBoss(Title));
    // Ends the fight as won without fighting it, as only the reward matters here.
    practiceEndFight(*server().player(), true);
    wait(.2);
    EXPECT_TRUE(the<TitleManager>().isUnLockPlotBoss(Title));
    EXPECT_EQ(server().player()->itemCount(0x20C00A01), 0) << "its item is used";
    for (int i = 0; i < 12 && !isOpen("CopyResult"); ++i) wait(1);
    EXPECT_TRUE(sees("踏雪寻仙"));
    shot("climb-title-won");
}

TEST_F(CopyFights, RuneTowerIsClimbed) {
    constexpr int First = 3401;
    enterMainScreen();
    go(First);
    server().player()->battle[RoleProp::attack] = 1000000;
    for (int i = 0; i < 60 && !isOpen("CopyOver"); ++i) wait(1);
    wait(1);
    shot("rune-tower-won");
    // The window for a new rune appears only on some floors and would lie over the buttons, so it
    // is confirmed only if it is there.
    if (isOpen(CopyUnLockRuneData::key)) tap("确认");
    tap("挑战下一关");
    wait(1);
    // The next floor is entered straight from the result window, without going back to the town.
    EXPECT_EQ(copyId(), First + 1);
    for (int i = 0; i < 60 && !isOpen("CopyOver"); ++i) wait(1);
    wait(1);
    if (isOpen(CopyUnLockRuneData::key)) tap("确认");
    tap("退出副本");
    wait(1);
    EXPECT_EQ(copyId(), 0);
}

TEST_F(CopyFights, HeroesFightOnInTheRuneTower) {
    enterMainScreen();
    go(3401);
    auto& player = *server().player();
    // Too weak to win, so the fight lasts until he has fallen twice.
    player.battle[RoleProp::attack] = 1;
    auto fall = [&] {
        // Life is set to 1 and not to 0, so that the blow comes from a monster and the death takes
        // its regular way. It is set again each second in case he recovers.
        for (int i = 0; i < 60 && player.prop(RoleProp::hp); ++i) player.setProp(RoleProp::hp, 1), wait(1);
        wait(.5);
        EXPECT_TRUE(sees("秒变身长剑仙复活"));
    };
    fall();
    EXPECT_FALSE(sees("阵亡"));
    wait(6);
    EXPECT_FALSE(sees("秒变身长剑仙复活"));
    EXPECT_EQ(player.prop(RoleProp::awakeId), 1001);
    EXPECT_GT(player.prop(RoleProp::hp), 0);
    // The second death uses up the first hero: 1001 is shown as fallen and 1002 takes his place.
    // Leaving sets the id back to 0.
    fall();
    EXPECT_TRUE(sees("阵亡")) << "the first of them";
    shot("rune-tower-heroes");
    wait(6);
    EXPECT_EQ(player.prop(RoleProp::awakeId), 1002);
    the<CopyManager>().leave();
    wait(3);
    EXPECT_EQ(player.prop(RoleProp::awakeId), 0);
}

TEST_F(CopyFights, WavesBossesAndRankings) {
    enterMainScreen();
    go(105002);
    EXPECT_TRUE(sees("秒后开始"));
    // The countdown is still running, so no wave has begun. The first one comes within the next 3
    // seconds.
    EXPECT_EQ(fight().wave, 0);
    wait(3);
    EXPECT_TRUE(sees("当前波数：1/2"));
    for (int i = 0; i < 60 && fight().wave < 2; ++i) wait(1);
    EXPECT_TRUE(sees("当前波数：2/2"));
    for (int i = 0; i < 60 && !isOpen("CopyOver"); ++i) wait(1);
    EXPECT_TRUE(sees("挑战成功"));
    wait(1);
    tap("确定");
    wait(1);
    EXPECT_EQ(copyId(), 0) << "nothing is left to do there";

    // Bosses that many fight come back; who has hurt them most stands first.
    server().player()->battle[RoleProp::attack] = 1000000;
    go(105053);
    auto bosses = practiceBosses(*server().player());
    ASSERT_EQ(bosses.size(), 3u);
    for (int i = 0; i < 60 && fight().hurtList(bosses[0].monsterId).empty(); ++i) wait(1);
    EXPECT_FALSE(fight().hurtList(bosses[0].monsterId).empty()) << "others fight too";
    bosses = practiceBosses(*server().player());
    EXPECT_LT(bosses[0].hpRate, 1);
    the<HangupManager>().setHangup(true);
    // Each call fetches the list anew, so afterwards bosses holds the state that was just judged.
    // It must not be called again while beaten is in use, as that would leave the iterator
    // dangling.
    auto isBeaten = [&] {
        bosses = practiceBosses(*server().player());
        return std::ranges::any_of(bosses, [](const PracticeBoss& boss) { return boss.backIn > 0; });
    };
    for (int i = 0; i < 60 && !isBeaten(); ++i) wait(1);
    EXPECT_TRUE(isBeaten());
    auto beaten = std::ranges::find_if(bosses, [](const PracticeBoss& boss) { return boss.backIn > 0; });
    EXPECT_EQ(fight().hurtList(beaten->monsterId)[0].playerId, the<RoleManager>().getPlayerId());
    the<HangupManager>().setHangup(false);
    wait(beaten->backIn + 1);
    // The position in the list identifies the boss, because beaten points into the older copy.
    EXPECT_EQ(practiceBosses(*server().player())[std::size_t(beaten - bosses.begin())].backIn, 0);
    EXPECT_FALSE(fight().isOver);
}

// What the panels of bosses and battles ask is told out of the running fight.
TEST_F(CopyFights, PanelsAreAnswered) {
    enterMainScreen();
    // Catches the answers at the message level, so they are checked without opening a panel. Each
    // new answer overwrites the last one of its kind.
    struct Answers : Processable {
        void registerAll(bool isRegister) override {
            registerCmd(&Answers::onHurts, isRegister);
            registerCmd(&Answers::onBattle, isRegister);
            registerCmd(&Answers::onBack, isRegister);
        }
        void onHurts(const GCGetNewBossHurtListRsp& answer) { hurts = answer; }
        void onBattle(const GCGetBattleRsp& answer) { battle = answer; }
        void onBack(const GCNewBossRelivePreNotify& notify) { back = notify; }
        GCGetNewBossHurtListRsp hurts;
        GCGetBattleRsp battle;
        GCNewBossRelivePreNotify back;
    };
    Ref<Answers> answers = new Answers;
    answers->load();
    // This name hides the fixture's server(), hence the this-> further down.
    auto& server = the<MsgManager>();

    go(105053);
    the<HangupManager>().setHangup(true);
    this->server().player()->battle[RoleProp::attack] = 1000000;
    std::uint32_t boss = 0;
    auto isBeaten = [&] {
        for (const PracticeBoss& each : practiceBosses(*this->server().player()))
            if (each.backIn > 0) boss = each.monsterId;
        return boss != 0;
    };
    for (int i = 0; i < 60 && !isBeaten(); ++i) wait(1);
    server.request(CGGetNewBossHurtListReq{boss});
    server.request(CGNewBossReliveCareReq{boss, 1});
    // Asked last, so its empty answer is the one that remains. The list found after the next
    // request can then only come from that request.
    server.request(CGGetNewBossHurtListReq{424242}); // nobody
    wait(.3);
    EXPECT_EQ(answers->hurts.monsterId, 424242u);
    EXPECT_TRUE(answers->hurts.hurtList.empty());
    server.request(CGGetNewBossHurtListReq{boss});
    wait(.3);
    ASSERT_FALSE(answers->hurts.hurtList.empty());
    EXPECT_EQ(answers->hurts.hurtList[0].playerId, the<RoleManager>().getPlayerId());
    // Most of the harm has to be his, as his attack was raised before the fight.
    EXPECT_GT(answers->hurts.hurt, .5);
    the<CopyManager>().leave();
    // He asked to be told when the boss returns, and that has to reach him after he has left the
    // copy.
    for (int i = 0; i < 50 && !answers->back.monsterId; ++i) wait(1);
    EXPECT_EQ(answers->back.monsterId, boss) << "also while he is elsewhere";

    go(5004);
    wait(5);
    server.request(CGGetBattleReq{});
    wait(.3);
    EXPECT_EQ(answers->battle.campScore.size(), 3u);
    EXPECT_EQ(answers->battle.topList.size(), 3u);
    EXPECT_EQ(the<RoleManager>().getCamp(), 1001);
    answers->dispose();
}

// Each type brings the dead back in its own way.
TEST_F(CopyFights, DeathAndTheWayBack) {
    // The button that must be offered, the one to tap if any, the seconds to wait, and whether he
    // is still in the copy afterwards. Where nothing is tapped, waiting alone has to bring him
    // back.
    struct Case {
        int copyId;
        const char *offers, *tap;
        double wait;
        bool stays;
    } cases[] = {{105002, "原地复活", "入口复活", 1, true},
                 {105010, "复活倒计时", nullptr, 6, true},
                 {105042, "入口复活", nullptr, 21, true},
                 {105054, "退出", nullptr, 6, false},
                 {9001, "挑战失败", "确定", 13, false}};
    enterMainScreen();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.copyId);
        go(c.copyId);
        ASSERT_EQ(copyId(), c.copyId);
        the<HangupManager>().setHangup(false);
        PracticePlayer& player = *server().player();
        die();
        EXPECT_TRUE(sees(c.offers));
        if (c.copyId == 105042) shot("copy-relive-wait");
        EXPECT_EQ(isOpen("Relive"), c.copyId != 9001) << "a duel is lost with the only life";
        if (c.tap) tap(c.tap);
        wait(c.wait);
        EXPECT_GT(player.prop(RoleProp::hp), 0);
        EXPECT_EQ(copyId() == c.copyId, c.stays);
        // Only needed where he came back to life inside. In the other cases he is already out.
        if (c.stays) the<CopyManager>().leave();
        wait(.6);
    }
}

// Who only waits stands again after a while, or finds himself outside.
TEST_F(CopyFights, NoTypeKeepsTheDead) {
    enterAsOneWhoMayGoAnywhere();
    for (auto [type, copy] : oneOfEachType()) {
        SCOPED_TRACE(std::to_string(copy) + " of type " + std::to_string(type));
        go(copy);
        ASSERT_EQ(copyId(), the<CopyManager>().getCopyId(copy));
        the<HangupManager>().setHangup(false);
        die();
        int seconds = 0;
        while (server().player()->prop(RoleProp::hp) <= 0 && ++seconds < 70) wait(1);
        EXPECT_LT(seconds, 70) << testing::PrintToString(texts());
        wait(1);
        // The client has to agree with the server that he lives.
        EXPECT_FALSE(the<WorldManager>().getHero()->isDeath());
        // Copy 0 means none: he is set down in a plain scene at once, whatever the type demands
        // for leaving.
        if (copyId()) practiceEnterScene(*server().player(), 1001, 0);
        wait(1);
    }
}

// When its time is over, or he has won, he learns how it went and is out again, also if he taps nothing.
TEST_F(CopyFights, EveryTypeEnds) {
    constexpr int Windows = 12;
    enterAsOneWhoMayGoAnywhere();
    for (auto [type, copy] : oneOfEachType()) {
        SCOPED_TRACE(std::to_string(copy) + " of type " + std::to_string(type));
        go(copy);
        ASSERT_EQ(copyId(), the<CopyManager>().getCopyId(copy));
        the<HangupManager>().setHangup(false);
        wait(1);
        bool isTimed = fight().secondsLeft > 0;
        // Changes only a clock that runs. Types without one have no end to wait for, and the check
        // below expects him to be still inside.
        if (isTimed) fight().secondsLeft = 2;
        for (int i = 0; i < 60 && isTimed && copyId(); ++i) {
            wait(1);
            if (i == 4) shot("copy-end-" + std::to_string(type));
        }
        EXPECT_EQ(copyId() != 0, !isTimed) << testing::PrintToString(texts());
        if (copyId()) practiceEnterScene(*server().player(), 1001, 0);
        wait(1);
        the<ModuleManager>().closeAllModuleOnLayers({Windows}); // or they would cover the next end
    }
}

// What comes too late, or names what isn't there, changes nothing.
TEST_F(CopyFights, StrayMessages) {
    enterMainScreen();
    auto stray = [&] {
        // He isn't in this copy on either call, so a win reported for it must open no window. The
        // next line adds an id that can't exist and an absurd number of stars.
        push(GCCopyResultNotify{.copyId = 2211, .result = 1});
        push(GCCopyResultNotify{.copyId = -7, .result = 1, .star = 2000000000});
        push(GCGetCopyInfoRsp{.copyId = 2211, .wave = -5, .monsterCount = -1, .time = -1});
        // The times lie at the edges of int, where counting down or changing the sign would be the
        // first thing to overflow.
        push(GCCopyActivityStateNotify{{{-1, 5}, {2000000000, -2147483647}, {5012, 2147483647}}});
        push(GCMonsterDeadNotify{.monsterId = "nobody", .playerId = "nobody", .exp = 5});
        push(GCCopyPickItemInfoRsp{{{0, 9223372036854775807, 0}}, -1});
        wait(2.5);
        EXPECT_FALSE(isOpen("CopyWin") || isOpen("CopyOver") || isOpen("CopyResult"));
    };
    // Once with no copy around him and once in the middle of one, where the panel with its two
    // waves and the copy itself must stay as they are.
    stray();
    go(105002);
    stray();
    EXPECT_TRUE(sees("/2"));
    EXPECT_EQ(copyId(), 105002);
}

} // namespace
} // namespace zk
