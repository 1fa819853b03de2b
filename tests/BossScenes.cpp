/*
 * Plays a client against a practice server that runs in the same process, and checks boss scenes
 * from three sides: what the panels show, which requests go out and what the player is paid. A
 * scene is usually entered through go(), after which hanging up is off and the hero waits. From
 * there the list is tapped, the server's live records are changed in place, or made-up answers are
 * pushed to the client. Time passes through wait(), so an expectation speaks of the state after
 * the waits before it. Kills come either from hanging up on a boss with 1 hp left or from
 * practiceHurt, which skips the client.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "events/Guide.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Gang.h"
#include "module/LayerManager.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Boss.h"
#include "protocol/Chat.h"
#include "protocol/CopyDef.h"
#include "protocol/FieldBoss.h"
#include "protocol/Guild.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"
#include "tables/Monster.h"

#include <algorithm>

namespace zk {
namespace {

// One number serves as the monster's objType on the server, as the name of its entry in the list,
// as monsterId in the messages and as the tail of its tomb's object name. That lets a test go from
// the server's record to the screen and back without a lookup.
constexpr std::uint32_t Ape = 0x70110001, Eagle = 0x70110004, Turtle = 0x70110005;

// Scenes with several bosses, and the panel beside the fight.
class BossScenes : public PlayerTest {
protected:
    // What has to hold on entry must be set before this call, and what belongs to the scene can be
    // changed after it. Calling it again within one test is fine, as OtherScenesDifferInTheirWords
    // does.
    void go(int copyId) {
        enterMainScreen();
        server().player()->setProp(RoleProp::vipLevel, 6);
        the<CopySceneManager>().checkAndEnterScene({.worldId = copyId, .autoBuy = 1});
        wait(2);
        // Hanging up is switched off after the two seconds of entering. Otherwise the hero would
        // fight on his own and disturb the counts, rankings and scores that follow.
        the<HangupManager>().setHangup(false);
    }
    PracticeFight& fight() { return server().player()->data<PracticeFight>(); }
    // Finds the first monster of this kind in the scene where the player is now, so the scene must
    // have been entered. The result refers to the server's own record: writing hp or maxHp through
    // it changes the running fight.
    ObjRecord& boss(std::uint32_t kind) {
        for (auto& [id, monster] : server().player()->data<PracticeScene>().monsters)
            if (monster.objType == kind) return monster;
        // ADD_FAILURE records the failure but doesn't end the test, so a reference must still be
        // returned. Being static, the empty record outlives the call.
        static ObjRecord none;
        ADD_FAILURE() << "no such boss";
        return none;
    }
};

TEST_F(BossScenes, WorldBossesAreListedVisitedAndBuried) {
    go(105053);
    EXPECT_TRUE(sees("山魈王"));
    EXPECT_TRUE(sees("0/3")) << "fatigue";
    shot("boss53-list");
    forgetSent();
    // Eleven seconds hold two rounds of five, with one second to spare on either side of the
    // count.
    wait(11);
    EXPECT_EQ(sent<CGGetSceneNewBossHPListReq>(), 2) << "every 5 seconds";

    tap(findNamed(std::to_string(Eagle)));
    // Both texts are needed, because the heading alone may already belong to a boss that he
    // passes. It gives him up to 20 seconds for the way.
    for (int i = 0; i < 20 && !(sees("当前伤害第一") && sees("金翅雕王")); ++i) wait(1);
    EXPECT_TRUE(sees("当前伤害第一")) << "he passes another one on the way";
    wait(4);
    shot("boss53-boss");
    forgetSent();
    // Six seconds are longer than one round of five, so a list that still asked would be caught
    // here.
    wait(6);
    EXPECT_EQ(sent<CGGetSceneNewBossHPListReq>(), 0) << "the list rests meanwhile";
    doubleTap("其他BOSS"); // opens them as well as a single one
    EXPECT_TRUE(sees("贪财龙龟"));
    EXPECT_FALSE(findNamed(std::to_string(Eagle)) == nullptr);
    shot("boss53-others");
    tap("其他BOSS");
    EXPECT_FALSE(sees("贪财龙龟"));

    // It falls; the list tells when it is back, and its tomb stands there.
    boss(Eagle).hp = 1;
    // With 1 hp left the first blow of the hero kills it, and the fall takes the same path as in a
    // real fight.
    the<HangupManager>().setHangup(true);
    waitFor("后刷新");
    the<HangupManager>().setHangup(false);
    wait(1);
    EXPECT_TRUE(the<WorldManager>().getObj("monster_tombstore_" + std::to_string(Eagle)));
    EXPECT_TRUE(sees("1/3")) << "it has tired him";
    // Walks to a point of the map rather than to an object, as the boss that could be named is
    // gone.
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.worldPt = {2450, 300}});
    wait(10);
    shot("boss53-tomb");
    // Together with the 1 and 10 seconds above, at least 46 have passed since the fall. By then
    // the boss is due and its tomb must have been removed.
    wait(35);
    EXPECT_FALSE(the<WorldManager>().getObj("monster_tombstore_" + std::to_string(Eagle)));
    close("CopyInfo");
    forgetSent();
    // The same eleven seconds brought two requests while the panel was open.
    wait(11);
    EXPECT_EQ(sent<CGGetSceneNewBossHPListReq>(), 0) << "nobody asks once the panel has gone";
}

// Kills the same boss four times and compares the score after each kill. First the kill pays, then
// fatigue and a level too high by one stop the pay in turn, and at last the highest level that
// still pays is tried.
TEST_F(BossScenes, WhoIsTiredOfBossesOrFarAboveThemGetsNothing) {
    go(105053);
    PracticePlayer& player = *server().player();
    auto bury = [&] {
        tap(findNamed(std::to_string(Eagle)));
        for (int i = 0; i < 20 && !(sees("当前伤害第一") && sees("金翅雕王")); ++i) wait(1);
        boss(Eagle).hp = 1;
        the<HangupManager>().setHangup(true);
        waitFor("后刷新");
        // Stops the hero before the score is read, since he could otherwise go on to another boss
        // and earn more.
        the<HangupManager>().setHangup(false);
        return player.prop(RoleProp::bossScore);
    };
    // The declarators are evaluated from left to right, so the old score is read before the boss
    // is buried. Swapping them would compare the new score with itself.
    std::int64_t before = player.prop(RoleProp::bossScore), gained = bury();
    EXPECT_GT(gained, before);
    // 3 is the upper number of the "0/3" that the list shows, so he is now as tired as he can be.
    player.setProp(RoleProp::fatigueSecondValue, 3);
    // The boss needs this time to come back. Without it the next bury() would find nothing to
    // kill.
    wait(45);
    EXPECT_EQ(bury(), gained);
    // Takes the fatigue away again, so that the level alone decides the next case.
    player.setProp(RoleProp::fatigueSecondValue, 0);
    int level = require<MonsterConfig>().find(Eagle)->level;
    // The limit lies between two neighbouring values: 101 levels above the boss bring nothing,
    // while 100 above it, tried below, still pay. The level is read from the table, so the case
    // follows changes there.
    player.setProp(RoleProp::level, level + 101);
    wait(45);
    EXPECT_EQ(bury(), gained);
    player.setProp(RoleProp::level, level + 100); // of which he isn't warned
    wait(45);
    EXPECT_GT(bury(), gained);
}

// The lock is there one second after the answer to the revival and gone after six. The second half
// leaves the scene while a fresh lock is still due.
TEST_F(BossScenes, WhoIsBackFromTheDeadRestsFirst) {
    go(105053);
    push(GCPlayerReliveRsp{});
    wait(1);
    EXPECT_TRUE(the<LockManager>().islock());
    shot("boss53-rest");
    wait(5);
    EXPECT_FALSE(the<LockManager>().islock());
    push(GCPlayerReliveRsp{});
    // No wait stands between the answer and the departure, so the lock has to be given up by
    // leaving and not by running out.
    the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
    wait(1);
    EXPECT_FALSE(the<LockManager>().islock()) << "nor does he rest elsewhere";
}

TEST_F(BossScenes, ABossMayFallBeforeHeIsThere) {
    go(105053);
    tap(findNamed(std::to_string(Turtle)));
    wait(1);
    // The first number of an entry has two readings. The ape's .5 is a share and shows as 50.0%,
    // while the turtle's 30000 marks it as fallen and puts the time of its return on show. No
    // monster of the tables is meant by 4242, and its entry must do no harm.
    push(GCGetSceneNewBossHPListRsp{.bossInfoMap = {{Turtle, {30000}}, {Ape, {.5}}, {4242, {1}}}});
    wait(.2);
    EXPECT_TRUE(sees("贪财龙龟Lv.70已被击杀"));
    EXPECT_TRUE(sees("后刷新"));
    EXPECT_TRUE(sees("50.0%"));
    // Of bosses that nobody knows, and after he has left, nothing shows.
    push(GCGetNewBossHurtListRsp{.monsterId = 4242, .hpRate = .5});
    push(GCGetNearNewBossInfoRsp{4242, "x"});
    // Answers may still be under way when he leaves. Those pushed after this must not bring the
    // panel of the old scene back.
    the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
    wait(2);
    push(GCGetNewBossHurtListRsp{.monsterId = Ape, .hpRate = .5});
    push(GCGetSceneNewBossHPListRsp{.bossInfoMap = {{Ape, {1}}}});
    wait(.2);
    EXPECT_FALSE(sees("当前伤害第一"));
}

TEST_F(BossScenes, ABossAtHomeHasARanking) {
    go(105054);
    EXPECT_TRUE(sees("脱离视野后伤害将清零"));
    shot("boss54-list");
    tap(findNamed(std::to_string(0x70110003)));
    waitFor("我的伤害：");
    // The first share is what the boss has left, shown as 64.0%, and the second is his own damage,
    // shown as 12.5%. Five names are sent for four rows, so the fifth has to drop out.
    push(GCGetNewBossHurtListRsp{
        0x70110003, .64, .125, {{"1", "甲", .3}, {"2", "乙", .2}, {"3", "丙", .1}, {"4", "丁", .1}, {"5", "戊", .05}}});
    wait(.1);
    EXPECT_TRUE(sees("64.0%"));
    EXPECT_TRUE(sees("12.5%"));
    EXPECT_TRUE(sees("丁"));
    EXPECT_FALSE(sees("戊")) << "four have room";
    shot("boss54-boss");
    tap(findNamed("rules"));
    wait(.5);
    EXPECT_TRUE(sees("BOSS之家说明"));
}

TEST_F(BossScenes, AngerDrivesHimOutOfTheForbiddenLand) {
    enterMainScreen();
    // Set before entering, because the last line expects this 40 again. The value he has inside is
    // kept apart from it, though both are read through the same property.
    server().player()->setProp(RoleProp::fatigueValue, 40);
    go(105055);
    EXPECT_TRUE(sees("查看精英怪"));
    EXPECT_TRUE(sees("山魈王") && !sees("金翅雕王"));
    shot("boss55-list");
    // Two quick taps must count as one. If both switched the list, the ordinary bosses would be
    // back and the next two checks would fail.
    doubleTap(findNamed("exchange"));
    EXPECT_EQ(last<CGGetSceneNewBossHPListReq>().way, 17);
    EXPECT_TRUE(sees("金翅雕王") && !sees("山魈王"));
    shot("boss55-elite");
    // Long enough for the hint to vanish and for the regular requests to go on. They must keep the
    // way 17 of the elite list and not fall back to the first one.
    wait(10);
    EXPECT_FALSE(sees("查看精英怪")) << "the hint has been read";
    EXPECT_EQ(last<CGGetSceneNewBossHPListReq>().way, 17) << "the elite stays on show";
    // The warning belongs to 80 and above: 79 still shows nothing, and the step to 80 brings it.
    server().player()->setProp(RoleProp::fatigueValue, 79);
    wait(.2);
    EXPECT_FALSE(sees("煞气值已达80"));
    server().player()->setProp(RoleProp::fatigueValue, 80);
    wait(.2);
    EXPECT_TRUE(sees("煞气值已达80"));
    server().player()->setProp(RoleProp::fatigueValue, 99);
    waitFor("煞气值已满", 5);
    shot("boss55-angry");
    // He isn't put out at once when the notice comes, but is outside 32 seconds later, which a
    // copy id of 0 tells.
    wait(32);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    wait(1);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::fatigueValue), 40) << "elsewhere he is as tired as before";
}

// One that he follows is back while he is still there.
TEST_F(BossScenes, WhoIsInTheForbiddenLandWalksToItsBossesWithoutAnotherPass) {
    constexpr int Land = 105055;
    constexpr std::uint32_t Elite = 0x70110024;
    go(Land);
    // Counted after go(), so the entry just made is included. Going to the boss from inside must
    // leave the number as it is.
    int entries = practiceCopy(*server().player(), Land).times;
    // Copied rather than referred to, so that the goal stays where it was even if the boss moves
    // or is replaced.
    MapPos lair = boss(Elite).pos;
    open(BossReliveData{{.monsterId = Elite, .sceneId = Land}});
    tap("立即前往");
    EXPECT_FALSE(isOpen(BossItemTipsData::key));
    // Being near is enough, as he stops within reach of the boss and not on its very spot.
    auto isThere = [&] { return distance(the<WorldManager>().getHero()->getPosition(), {lair.x, lair.y}) < 300; };
    EXPECT_TRUE(comes(isThere, 20));
    EXPECT_EQ(practiceCopy(*server().player(), Land).times, entries);
}

TEST_F(BossScenes, TheTutorialsBossGrowsWeakerByItself) {
    go(111103);
    EXPECT_TRUE(sees("100.0%"));
    // The guide's events are dispatched by hand here, so the tutorial itself needn't run. No
    // server takes part in this fight's numbers.
    auto tell = [](std::string_view name, Data data = {}) { the<EventManager>().dispatchEvent(name, data); };
    tell(EventName::GUIDE_ADD_MACHINE_EVENT, GuideFightersEvent{.tempFirst = "独孤求败"});
    wait(.1);
    EXPECT_TRUE(sees("独孤求败"));
    shot("boss-guide");
    tell(EventName::GUIDE_REMOVE_MACHINE_EVENT, GuideFightersGoneEvent{});
    // The boss loses a share of .3 each second. Three steps fit into the 3.1 seconds below: 100 -
    // 3 * 30 leaves the expected 10.0%.
    tell(EventName::GUIDE_START_REDUCE_BOSS_EVENT, GuideBossFallsEvent{.3, 1});
    wait(3.1);
    EXPECT_FALSE(sees("独孤求败"));
    EXPECT_TRUE(sees("10.0%"));
    wait(3);
    EXPECT_TRUE(sees("0.0%"));
}

// Scenes of bosses that many come for: rankings of players and guilds, and what the boss gives.
TEST_F(BossScenes, ACrossServerBossIsFoughtForItsGifts) {
    constexpr std::uint32_t Wolf = 0x70110002;
    // The guild has to be there before the game is entered, since the ranking of guilds must show
    // his own.
    startsWith({"Guild"});
    go(2019);
    EXPECT_TRUE(sees("疲劳度：0"));
    shot("cross-boss-list");
    forgetSent();
    wait(11);
    EXPECT_EQ(sent<CGGetSceneBossHPListReq>(), 2) << "every 5 seconds";
    tap(findNamed(std::to_string(Wolf)));
    waitFor("我的伤害：");
    forgetSent();
    // 40 percent is less than the half below which the gift for the shield comes. The large
    // numbers keep the boss alive while the rolls go on.
    boss(Wolf).maxHp = 100'000'000, boss(Wolf).hp = 40'000'000;
    for (int i = 0; i < 20 && !isOpen("BossShieldGift"); ++i) wait(1);
    shot("boss-shield-gift");
    EXPECT_EQ(sent<CGGetSceneBossHPListReq>(), 0) << "the list rests at a boss";
    tap(findNamed("roll"));
    wait(.5);
    EXPECT_EQ(last<CGBossRandomShieldGiftEchoReq>().monsterId, Wolf);
    // The window stays open after a roll, so the button can be hit again. The second tap must not
    // send another request.
    tap(findNamed("roll"));
    wait(.5);
    EXPECT_EQ(sent<CGBossRandomShieldGiftEchoReq>(), 1) << "once is enough";
    wait(10);
    EXPECT_FALSE(isOpen("BossShieldGift")) << "ten seconds to decide";

    tap(findNamed("Gang"));
    EXPECT_FALSE(findNamed("redPacket"));
    // A new ranking rebuilds the rows, and in doing so must not bring the red packet onto the
    // guilds' page.
    wait(2.5);
    EXPECT_FALSE(findNamed("redPacket")) << "also after the next ranking";
    shot("cross-boss-guilds");
    EXPECT_TRUE(sees("凌霄阁")) << "his own";
    tap(findNamed("Single"));
    tap(findNamed("redPacket"));
    wait(.5);
    EXPECT_TRUE(sees("所属仙盟"));
    shot("cross-boss-players");
    // A late answer for the list must not replace the ranking. That the tab "Gang" is still there
    // shows which panel is up.
    push(GCGetSceneBossHPListRsp{}); // that he has asked for before
    wait(2.5);
    EXPECT_TRUE(findNamed("Gang"));

    boss(Wolf).hp = 1;
    the<HangupManager>().setHangup(true);
    for (int i = 0; i < 20 && !isOpen("BossGangGift"); ++i) wait(1);
    the<HangupManager>().setHangup(false);
    wait(.5);
    shot("boss-gang-gift");
    // Read after the gift has opened and before it is taken, so that what the kill itself pays
    // doesn't count.
    std::int64_t gold = server().player()->prop(RoleProp::bindGold);
    tap(findNamed("grab"));
    wait(.5);
    EXPECT_GT(server().player()->prop(RoleProp::bindGold), gold);
    EXPECT_FALSE(isOpen("BossGangGift"));
    waitFor("后刷新");
    shot("cross-boss-fallen");

    tap(findNamed("exit"));
    wait(12);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0) << "he walks out through the gate";
    forgetSent();
    wait(6);
    EXPECT_EQ(sent<CGGetSceneBossHPListReq>(), 0);
}

// Each scene has its own bosses, titles and words.
TEST_F(BossScenes, OtherScenesDifferInTheirWords) {
    struct Case {
        int copyId;
        const char* title;
    };
    for (auto [copyId, title] :
         {Case{111102, "飞升"}, {105111, "黄金会员"}, {105130, "超级会员"}, {1901, "秘境BOSS"}}) {
        SCOPED_TRACE(copyId);
        go(copyId);
        waitFor(title, 3);
        shot("boss-scene-" + std::to_string(copyId));
        // Compares two truths, so it fails both when the word is missing in these two scenes and
        // when it appears in one of the others.
        EXPECT_EQ(sees("疲劳度"), copyId == 1901 || copyId == 111102);
        // Leaves for an ordinary scene, so that the next round enters from outside and the old
        // panel is gone.
        the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
        wait(2);
    }
}

TEST_F(BossScenes, ABossThatOthersFightDoesntLookFallen) {
    go(1901);
    ObjRecord& turtle = boss(Turtle);
    // An eighteenth is about 5.56 percent, a little above the 5.00 expected later. The hero stands
    // still, so the loss comes from the others, and they must stop before the boss falls.
    turtle.hp = turtle.maxHp / 18;
    wait(30);
    EXPECT_LT(turtle.hp, turtle.maxHp / 18);
    EXPECT_TRUE(sees("5.00%"));
}

TEST_F(BossScenes, ABossOfTheSecretRealmBelongsToWhoHurtItMost) {
    go(1901);
    tap(findNamed(std::to_string(Ape)));
    waitFor("我的伤害：");
    wait(5);
    EXPECT_TRUE(findNamed("owner"));
    EXPECT_FALSE(findNamed("redPacket"));
    shot("fam-boss");
    tap(findNamed("help"));
    wait(.5);
    EXPECT_TRUE(sees("秘境规则"));
    // The rules would otherwise lie over the dialog that is tapped next.
    close(CopyRuleData::key);
    server().player()->setProp(RoleProp::fatigueSecondValue, 3);
    wait(.3);
    EXPECT_TRUE(sees("疲劳度已满"));
    tap("确定");
    // The value rises once more past the limit. The notice belongs to reaching it and must not
    // return with each further point.
    server().player()->setProp(RoleProp::fatigueSecondValue, 4);
    wait(.3);
    EXPECT_FALSE(sees("确定")) << "told once";
}

TEST_F(BossScenes, TheWorldBossIsAlone) {
    go(105133);
    // There is no list to choose from here: his damage appears without a tap on a boss.
    waitFor("我的伤害：", 4);
    shot("world-boss");
    tap("护盾奖励");
    wait(.3);
    shot("world-boss-shield");
    tap(findNamed("fold"));
    wait(.5);
    EXPECT_FALSE(sees("击破BOSS护盾")) << "it goes with the panel";
    tap(findNamed("fold"));
    wait(.5);
    tap(findNamed("help"));
    wait(.3);
    EXPECT_TRUE(sees("掷点"));
    push(GCBossFatigueCdNotify{});
    wait(.3);
    EXPECT_TRUE(sees("疲劳度已满"));
    tap("确定");

    // Its rules cover everything, also the arrow that folds the panel.
    tap(findNamed("help"));
    wait(.5);
    EXPECT_TRUE(sees("1.BOSS被击杀后"));
    shot("world-boss-rules");
    // The rules lie over the arrow, so this tap has to close them and must not reach what is
    // below. The ranking still being open proves it.
    tap(findNamed("fold"));
    wait(.5);
    EXPECT_FALSE(sees("1.BOSS被击杀后"));
    EXPECT_TRUE(sees("我的伤害"));
}

TEST_F(BossScenes, AFallenWorldBossLeavesARedPacket) {
    go(105133);
    waitFor("我的伤害：", 4);
    boss(Ape).hp = 1;
    the<HangupManager>().setHangup(true);
    EXPECT_TRUE(comes([this] { return isOpen("BossGangGift"); }, 20));
    wait(1);
    shot("world-boss-fallen");
    EXPECT_TRUE(sees("挑战成功"));
    EXPECT_TRUE(comes([] { return !the<RoleManager>().getCopyId(); }, 20)) << "and takes him out";
    wait(1);
    std::int64_t gold = server().player()->prop(RoleProp::bindGold);
    // The red packet outlives the scene. He is already outside when he takes it, and it must still
    // pay.
    tap(findNamed("grab"));
    wait(.5);
    EXPECT_GT(server().player()->prop(RoleProp::bindGold), gold);
}

// The victory covers what they roll for, and takes them out before its time is over.
TEST_F(BossScenes, AWorldBossThatFallsDuringTheRollsStillGivesItsGift) {
    constexpr ItemId Gift = 0x20040002;
    go(105133);
    PracticePlayer& player = *server().player();
    // One point below half, but writing the field alone sets nothing off. The single point of
    // damage below makes the server look at the hp and hand out the gift.
    boss(Ape).hp = boss(Ape).maxHp / 2 - 1;
    fight().fighters.resize(1);                  // nobody rolls against him
    player.setProp(RoleProp::fatigueValue, 200); // and the boss itself brings him nothing
    std::int64_t taels = player.prop(RoleProp::tael);
    practiceHurt(player, boss(Ape).objId, 1);
    ASSERT_TRUE(comes([this] { return isOpen("BossShieldGift"); }, 4));
    int before = player.itemCount(Gift);
    // Takes exactly what is left while the rolls are still open. The gift must reach his bag
    // although he hasn't rolled and the victory covers the window.
    practiceHurt(player, boss(Ape).objId, boss(Ape).hp);
    wait(2.5);
    EXPECT_TRUE(sees("挑战成功"));
    EXPECT_EQ(player.itemCount(Gift), before + 1);
    EXPECT_LT(player.prop(RoleProp::tael), taels + 15000) << "nor does the victory";
}

// Who goes out and comes back finds them as he has left them.
TEST_F(BossScenes, FallenBossesStayAwayUntilTheirTime) {
    enterMainScreen();
    PracticePlayer& player = *server().player();
    auto stands = [](const PracticeBoss& boss) { return boss.backIn == 0; };
    for (int copyId : {1902, 2019, 2090, 105053, 105054, 105055, 105111, 105130, 118101}) {
        // Any scene without these bosses would do. Leaving and entering go straight to the server,
        // so no client has to load nine scenes.
        auto leave = [&] { practiceEnterScene(player, CopyDef::RoastID, 0); };
        auto come = [&] {
            practiceEnterScene(player, copyId, copyId);
            return practiceBosses(player);
        };
        // 2 to the power of 40, about 1.1 million million, is meant to exceed the hp of whatever
        // stands there, so one blow fells it.
        for (const PracticeBoss& boss : come()) practiceHurt(player, boss.objId, std::int64_t{1} << 40);
        leave();
        EXPECT_TRUE(std::ranges::none_of(come(), stands)) << copyId;
        leave();
        // Moves the clock while he is outside, so the return of the bosses has to follow from the
        // time and not from a scene that keeps running.
        the<Clock>().advance(100);
        EXPECT_TRUE(std::ranges::all_of(come(), stands)) << copyId;
        leave();
    }
}

// The fight is made up; others and the player change places in the ranking.
TEST_F(BossScenes, TheTutorialsSecretRealm) {
    go(105107);
    auto tell = [](std::string_view name, Data data = {}) { the<EventManager>().dispatchEvent(name, data); };
    EXPECT_TRUE(sees("85.0%"));
    tell(EventName::GUIDE_ADD_MACHINE_EVENT, GuideFightersEvent{.machineList = {{"甲", 30}, {"乙", 10}}});
    wait(.1);
    shot("guide-fam-boss");
    tell(EventName::GUIDE_REMOVE_MACHINE_EVENT, GuideFightersGoneEvent{{"乙"}});
    // The boss goes from 85 to 65 percent, and these 20 points are his own share. In the end it
    // has lost all 85, which is the share expected after the kill.
    wait(10.5);
    EXPECT_TRUE(sees("65.0%"));
    EXPECT_TRUE(sees("20.0%"));
    EXPECT_FALSE(sees("乙"));
    tap(findNamed("Gang"));
    EXPECT_FALSE(sees("甲"));
    // At the pace so far it would have passed zero by now. It has to stop at 1.0% until the
    // guide's event kills it.
    wait(40);
    EXPECT_TRUE(sees("1.0%")) << "it still stands";
    tell(EventName::GUIDE_FALSEFAMCOPY_KILL_BOSS);
    wait(3);
    EXPECT_TRUE(sees("0.0%"));
    EXPECT_TRUE(sees("85.0%")) << "his own share";
    tell(EventName::GUIDE_EXIT_FAM_BOSS);
    wait(8);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

// Until the guild's boss is there the panel tells who can call it.
TEST_F(BossScenes, TheGuildCallsItsBoss) {
    constexpr int City = 105109;
    startsWith({"Guild"});
    enterMainScreen();
    server().player()->setProp(RoleProp::gangPost, 4);
    practiceEnterScene(*server().player(), City, City);
    wait(1.5);
    the<HangupManager>().setHangup(false);
    // Lets the guild's window be recorded instead of shown, so that openedWith() can tell with
    // which page it was called.
    standIn({GangMainData::key});
    // These two answers bring the panel into a known state: the activity isn't running and no boss
    // is there.
    push(GCGangActivityStopNotify{});
    push(GCGangActBossInfoRsp{});
    wait(.1);
    shot("guild-city-waits");
    forgetSent();
    tap("提醒");
    EXPECT_EQ(sent<CGChatWordReq>(), 0) << "it isn't the time for it";
    // The client must ask for the boss as soon as it hears of the start, so the count is checked
    // without a wait.
    push(GCGangActivityStartNotify{.time = 600});
    EXPECT_EQ(sent<CGGangActBossInfoReq>(), 1);
    push(GCGangActBossInfoRsp{});
    wait(.1);
    tap("提醒");
    tap("提醒");
    wait(.3);
    EXPECT_LE(sent<CGChatWordReq>(), 1) << "not again at once";
    push(GCGangActBossInfoRsp{.deadCount = 1});
    wait(.1);
    tap("超级召唤");
    EXPECT_EQ(openedWith<GangMainData>().openPage, 4);

    std::string own = the<RoleManager>().getHumanData()->getRoleName();
    // .4567 is rounded to one decimal, 45.7%. Of six entries the best four are shown and his own
    // is added although it comes last, so the fifth is left out.
    push(GCGangActBossInfoRsp{.4567, 0, {{"甲", .3}, {"乙", .2}, {"丙", .1}, {"丁", .1}, {"戊", .05}, {own, .01}}});
    wait(.1);
    EXPECT_TRUE(sees("45.7%"));
    EXPECT_TRUE(sees("我的伤害"));
    EXPECT_TRUE(sees("丁"));
    EXPECT_FALSE(sees("戊")) << "his own place and the best four";
    shot("guild-city-boss");
    push(GCBossShieldGiftNotify{0x70110003});
    EXPECT_TRUE(isOpen("BossShieldGift"));
    close("BossShieldGift");
    // Refers to the layer's live list, so its size can be watched: it must grow with the end of
    // the activity and shrink back within five seconds.
    const auto& above = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->children();
    std::size_t before = above.size();
    push(GCGangActivityStopNotify{});
    EXPECT_GT(above.size(), before);
    EXPECT_TRUE(comes([&] { return above.size() <= before; }, 5)) << "the light over the end goes";
}

// Bosses that are open to all are the same for all who go there.
class BossOfTwo : public TwoPlayersTest {};

TEST_F(BossOfTwo, IsFoughtByBothAndPaysBoth) {
    constexpr int Mountain = 105053;
    enterMainScreen();
    hero().setProp(RoleProp::vipLevel, 6);
    the<CopySceneManager>().checkAndEnterScene({.worldId = Mountain, .autoBuy = 1});
    wait(2);
    the<HangupManager>().setHangup(false);
    meet(Mountain);
    auto& monsters = hero().data<PracticeScene>().monsters;
    auto ape = std::ranges::find(monsters, Ape, [](const auto& one) { return one.second.objType; });
    ASSERT_NE(ape, monsters.end());
    // Enough hp that neither the strike nor the tenth taken below can end the fight early. The
    // iterator points into the server's map, so this is the boss that both of them hurt.
    ape->second.hp = ape->second.maxHp = 100000000;
    strike(ape->first);
    EXPECT_LT(ape->second.hp, ape->second.maxHp);
    practiceSetPosition(hero(), ape->second.pos);
    practiceHurt(hero(), ape->first, ape->second.maxHp / 10);
    wait(4.5);
    EXPECT_TRUE(sees("青衫客")) << "among those who have hurt it";
    shot("boss53-two");

    std::int64_t his = other->prop(RoleProp::bossScore), own = hero().prop(RoleProp::bossScore);
    // Takes all the remaining hp at once. Both scores were read just before, so a rise in each
    // comes from this kill.
    practiceHurt(hero(), ape->first, ape->second.hp);
    wait(1.5);
    EXPECT_GT(other->prop(RoleProp::bossScore), his);
    EXPECT_GT(hero().prop(RoleProp::bossScore), own);
    practiceEnterScene(*other, 1001, 0);
    // Who leaves must also leave the list of fighters, or he would still be counted in a fight he
    // isn't in.
    EXPECT_EQ(
        std::ranges::count(hero().data<PracticeFight>().fighters, other->role.playerId, &PracticeFighter::playerId), 0);
}

} // namespace
} // namespace zk
