/*
 * Plays the copies that a player fights alone and checks what the panel beside the fight tells
 * him. A test brings him into a copy, then mostly pushes the server's messages by hand, so that it
 * sets the wave, the monsters left and the clock itself, and reads the texts on the screen and the
 * data that the managers keep. A few tests let the practice server run the fight instead and steer
 * it through the player's attack or his fight data. The waits between the steps matter, as scenes,
 * panels and countdowns need time to follow.
 */
#include "core/Tables.h"
#include "practice/Fight.h"
#include "practice/PracticeServer.h"
#include "protocol/Copy.h"
#include "protocol/RoleProp.h"
#include "protocol/Tower.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/growth/OriginManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "support/PlayerTest.h"
#include "tables/Role.h"
#include "tables/World.h"

namespace zk {
namespace {

// Copies that the player fights alone, and the panel beside the fight.
class SoloPanels : public PlayerTest {
protected:
    // Starts from the main screen at each call, so a test can go on to another copy by calling it
    // again. The wait lets the scene and its panel come up, and tests that read the panel straight
    // after go() depend on it.
    void go(int copyId) {
        enterMainScreen();
        server().player()->setProp(RoleProp::vipLevel, 6);
        the<CopySceneManager>().checkAndEnterScene({.worldId = copyId, .autoBuy = 1});
        wait(2);
    }
    // Names the copy he is in at the moment of the call, so it must be built after he has entered.
    // Outside of any copy the id would be 0.
    GCGetCopyInfoRsp state(int wave, int monsters, int time = 300) {
        return {.copyId = the<RoleManager>().getCopyId(), .wave = wave, .monsterCount = monsters, .time = time};
    }
};

TEST_F(SoloPanels, EachIsSeenInItsFight) {
    for (int copy : {2601, 105108, 2201, 5013, 3301, 105128, 3501, 3101, 3401, 2511, 2501, 111105, 2401, 111104}) {
        SCOPED_TRACE(copy);
        // This way skips go(), so 5013 lives on the main screen and the VIP level that the copies
        // before it in the list have set up. It can't be the first one.
        if (copy != 5013) go(copy);
        else practiceEnterScene(*server().player(), copy, 0), wait(2); // otherwise for couples only
        EXPECT_EQ(the<RoleManager>().getCopyId(), copy);
        wait(2.5);
        // Checks the title for 3301 only; for the other copies the condition is true without
        // looking.
        EXPECT_TRUE(copy != 3301 || sees("踏雪寻仙")) << "the title that comes next";
        shot("solo-" + std::to_string(copy));
        // Back to the world first, so that the next copy is entered from outside and not from
        // within this one.
        the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
        wait(1.5);
    }
}

// Each chapter of the climb counts its floors from 1.
TEST_F(SoloPanels, TheClimbNamesTheTitleThatComesNext) {
    enterMainScreen();
    for (auto [copy, hint] : {std::pair{3302, "通过第2关可获得称号"}, {3303, "通过第10关"}, {3321, "通过第10关"}}) {
        SCOPED_TRACE(copy);
        practiceEnterScene(*server().player(), copy, 0);
        wait(2);
        push(state(1, 1));
        wait(.1);
        EXPECT_TRUE(sees(hint));
    }
}

// What the waves and his picking up have brought is kept for the end of the copy.
TEST_F(SoloPanels, AVipCopyNamesItsBossAndKeepsWhatItHasBrought) {
    constexpr int Vip = 2601;
    constexpr ItemId Stone = 0x20030001;
    CopyConfig& copy = *require<CopyConfig>().find(Vip);
    copy.condition = 0x70110001;
    // Wave 3 is worth 100 so that it would stand out in the sum if it were counted before it is
    // cleared.
    copy.waveReward = {{1, {{Stone, 2, 0}}}, {2, {{Stone, 3, 0}, {0x20030002, 1, 0}}}, {3, {{Stone, 100, 0}}}};
    require<WorldConfig>().find(Vip)->maxwave = 3;
    go(Vip);
    the<HangupManager>().setHangup(false);
    push(state(2, 4));
    EXPECT_FALSE(sees("（0/1）")) << "the boss comes last";
    // Wave 3 under way means that waves 1 and 2 are done, which brings 2 + 3 stones. It is also
    // the last one by maxwave, so now the boss is named.
    push(state(3, 1));
    wait(.1);
    EXPECT_TRUE(sees("击杀山魈王（0/1）"));
    push(GCCopyPickItemInfoRsp{.baseItemList = {{Stone, 5, 0}, {0x20040001, 1, 0}}});
    // This list replaces the count of the stone, 6 instead of 5, and isn't added to it: 2 + 3 + 6
    // = 11. The item that only the first list names stays, which makes three kinds with the one
    // from wave 2.
    push(GCCopyPickItemInfoRsp{.baseItemList = {{Stone, 6, 0}}});
    const SomeCopyInfo* kept = the<CopyManager>().getSomeCopyInfo(CopyDef::NewVip);
    ASSERT_TRUE(kept);
    ASSERT_EQ(kept->rewardItems.size(), 3u);
    EXPECT_EQ(kept->rewardItems[0].count, 2 + 3 + 6);
    // No monster left in the last wave is what counts the boss as beaten.
    push(state(3, 0));
    wait(.1);
    EXPECT_TRUE(sees("击杀山魈王（1/1）"));
    // Things picked up together are asked about once.
    forgetSent();
    push(GCPickItemRsp{});
    push(GCPickItemRsp{});
    wait(.5);
    EXPECT_EQ(sent<CGCopyPickItemInfoReq>(), 1);
}

TEST_F(SoloPanels, TheSecretRealmTellsItsNextSpecialWave) {
    MiJingConfig& storey = *require<MiJingConfig>().find(1);
    storey.waveReward.assign(9, {{0x20030001, 1, 0}});
    // Special waves are 3 and 6 of 9. The panel shows the wave he is in against the next special
    // one, so wave 1 gives 1/3 and wave 4 gives 4/6.
    storey.specialWaveReward = {{3, {{0x20040002, 1, 0}}}, {6, {{0x20040003, 1, 0}}}};
    go(3501);
    push(state(1, 5));
    wait(.1);
    EXPECT_TRUE(sees("(1/3)"));
    push(state(4, 5));
    wait(.1);
    EXPECT_TRUE(sees("(4/6)"));
    // He is in wave 4, so three are done.
    EXPECT_EQ(the<CopyManager>().getMiJingData().nimbusCopyDailyWave, 3);
    shot("secret-realm-panel");
    // Wave 9 lies behind the last special wave and 400 behind the whole reward list. Neither has a
    // next goal, so the text stays as it was at wave 4.
    push(state(9, 5));
    push(state(400, 5));
    wait(.1);
    EXPECT_TRUE(sees("(4/6)")) << "nothing special is ahead";
}

TEST_F(SoloPanels, RewardsForTheFirstTimeWaitInTheExperienceTower) {
    go(3101);
    the<HangupManager>().setHangup(false);
    ExpTempData& tower = the<CopyManager>().getExpTempData();
    // No first reward is marked as taken, whatever the server has sent on entering.
    tower.expCopyFirstRewardFlag = 0;
    push(state(1, 5));
    wait(2);
    forgetSent();
    tap("领取奖励");
    EXPECT_EQ(sent<CGGetExpTowerFirstRewardReq>(), 0) << "not yet won";
    // Reaching wave 2 wins the reward of wave 1, so the request names 1. The tap after it must
    // send nothing more, and the count of 1 at the end covers both taps.
    push(state(2, 5));
    wait(2);
    shot("experience-tower-panel");
    tap("领取奖励");
    EXPECT_EQ(last<CGGetExpTowerFirstRewardReq>().wave, 1);
    tap("领取奖励");
    EXPECT_EQ(sent<CGGetExpTowerFirstRewardReq>(), 1);
}

// What the panels tell of a wave he gets at once, and who leaves goes on there later.
TEST_F(SoloPanels, ClearedWavesBringWhatIsShown) {
    constexpr ItemId Realm = 0x20030002, First = 0x20020003;
    open("NetState");
    enterMainScreen();
    PracticePlayer& player = *server().player();
    player.setProp(RoleProp::attack, 9'000'000);
    // Wave 3 means that two waves are cleared, and the amounts checked below rest on exactly that.
    // Hanging up is switched off at once, before the third wave can add to them.
    auto clear = [&](int copyId) {
        the<CopySceneManager>().checkAndEnterScene({.worldId = copyId});
        EXPECT_TRUE(comes([&] { return player.data<PracticeFight>().wave == 3; }, 90));
        the<HangupManager>().setHangup(false);
        wait(2);
    };
    clear(3501);
    EXPECT_EQ(player.itemCount(Realm), 2);
    the<CopyManager>().leave();
    wait(2);
    clear(3101);
    EXPECT_EQ(the<CopyManager>().getSomeCopyInfo(CopyDef::ExpTower)->rewardItems[0].count, 13'000);
    shot("experience-tower-live");
    // So weak he won't clear another wave while the connection is cut and comes back, and the
    // amount can be compared with the one before.
    player.setProp(RoleProp::attack, 1);
    cut();
    wait(8);
    EXPECT_EQ(the<CopyManager>().getSomeCopyInfo(CopyDef::ExpTower)->rewardItems[0].count, 13'000) << "it goes on";
    tap("领取奖励");
    wait(.5);
    // Asks the server for its player again, since the reference above was taken before the cut.
    EXPECT_EQ(server().player()->itemCount(First), 1);
}

// A badge counts down until he loses the next star.
TEST_F(SoloPanels, StarsAreLostAgainstTheClock) {
    constexpr int Money = 2511;
    CopyConfig& copy = *require<CopyConfig>().find(Money);
    // In milliseconds, while the pushed state counts seconds. With 402 of 600 left, 198 are spent,
    // and the step at 200 takes a star 2 seconds later. With 199 left, 401 are spent, which is
    // past the step at 400, and only the failure is ahead.
    copy.score = {600'000, 400'000, 200'000};
    copy.scoreAward = {"没有星", "一星奖励", "两星奖励"};
    copy.copyDesc = {"击败龙龟"};
    go(Money);
    the<HangupManager>().setHangup(false);
    push(state(1, 1, 402)); // within 198 seconds, 2 to go
    wait(1);
    EXPECT_TRUE(sees("击败龙龟"));
    shot("money-panel");
    // The star goes when the clock says so, so this looks every quarter of a second for at most 5
    // seconds.
    for (int i = 0; i < 20 && !sees("一星奖励"); ++i) wait(.25);
    EXPECT_TRUE(sees("一星奖励"));
    wait(3);
    EXPECT_TRUE(sees("降为0星"));
    shot("money-badge");
    push(state(1, 0, 199)); // which comes with every kill
    wait(4);
    EXPECT_TRUE(sees("后挑战失败"));
    push(GCCopyResultNotify{.copyId = Money, .result = 1});
    wait(.2);
    EXPECT_FALSE(sees("后挑战失败")) << "it is won";
}

TEST_F(SoloPanels, EveryKillBringsTimeInTheMatrix) {
    go(111105);
    the<HangupManager>().setHangup(false);
    // Keeps the server's own fight from running out while the pushed clock of 20 seconds does.
    server().player()->data<PracticeFight>().secondsLeft = 1000;
    push(state(2, 3, 20));
    wait(12);
    EXPECT_TRUE(sees("8秒") || sees("9秒"));
    shot("matrix-low");
    // The time is what is left now, in milliseconds, and not what is added: about 8 seconds become
    // 15, not 23.
    push(GCMonsterDeadNotify{.monsterId = "gone", .time = 15000});
    wait(.1);
    EXPECT_TRUE(findNamed("light")) << "is on its way to the bar";
    shot("matrix-kill");
    wait(.4);
    EXPECT_TRUE(sees("15秒"));
    wait(20);
    EXPECT_FALSE(findNamed("light"));
    EXPECT_TRUE(sees("剩余时间：00:00"));
    auto hasBrought = [] { return !the<CopyManager>().getCopyCurrRewards().empty(); };
    the<CopySceneManager>().checkAndEnterScene({.worldId = 1002});
    wait(1.5);
    // Leaving keeps the rewards, and only entering the next copy empties them.
    EXPECT_TRUE(hasBrought()) << "its result is told outside";
    go(2401);
    EXPECT_FALSE(hasBrought()) << "that one is another copy";
}

TEST_F(SoloPanels, ASingleBossIsLeftOnceItIsBeaten) {
    go(105128);
    server().silent = true; // how the fight goes on doesn't matter
    push(state(3, 0, 3));
    wait(1.1);
    EXPECT_TRUE(sees("剩余时间：00:01") || sees("剩余时间：00:02"));
    push(GCCopyResultNotify{.copyId = 105128, .result = 1});
    wait(3.8);
    EXPECT_FALSE(the<HangupManager>().getHangup());
}

TEST_F(SoloPanels, APostIsWonFromItsBoss) {
    go(111104);
    EXPECT_TRUE(sees("击败幽风妖王（0/1）"));
    EXPECT_TRUE(sees("镇世仙尊"));
    // Only result 1 is a victory; any panel that took every result for one would show 1/1 here.
    push(GCCopyResultNotify{.result = 2});
    EXPECT_TRUE(sees("（0/1）"));
    push(GCCopyResultNotify{.result = 1});
    wait(.1);
    EXPECT_TRUE(sees("击败幽风妖王（1/1）"));
    shot("post-panel");
}

// From floor to floor for keys, with a buff on sale.
TEST_F(SoloPanels, TheFairylandHasFloorsAndKeys) {
    startsWith({"Fairyland"});
    go(2090);
    the<HangupManager>().setHangup(false);
    // He has 5 keys and the next floor costs 3. After he has gone up 2 are left, and on his return
    // the price is 0, which gives the 2/0 at the end.
    EXPECT_TRUE(sees("下一层所需钥匙：5/3"));
    shot("fairyland-panel");
    tap(findNamed("Boss"));
    wait(.5);
    shot("fairyland-panel-boss");
    tap(findNamed("Info"));
    tap("使用");
    wait(.3);
    tap("确定");
    wait(.3);
    EXPECT_TRUE(sees("已使用"));
    tap("已使用");
    wait(.3);
    EXPECT_FALSE(sees("确定")) << "he has paid for it";
    tap("前往下一层");
    // The question may take a while to come, so this looks once a second, ten times at most.
    for (int i = 0; i < 10 && !sees("确定"); ++i) wait(1);
    shot("fairyland-keys");
    tap("确定");
    wait(3);
    EXPECT_EQ(the<RoleManager>().getSceneId(), 111106);
    EXPECT_TRUE(sees("已到达最高层"));
    EXPECT_TRUE(sees("已使用")) << "it lasts";
    EXPECT_FALSE(findNamed("Boss"));
    shot("fairyland-second-floor");
    tap(findNamed("exit"));
    wait(.3);
    tap("确定");
    wait(1);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    go(2090);
    EXPECT_TRUE(sees("下一层所需钥匙：2/0")) << "he has paid for it";
}

// Whoever goes out and comes back has his floor's prize already.
TEST_F(SoloPanels, AFloorOfTheFairylandPaysOnce) {
    constexpr ItemId Chest = 0x20040002;
    // The first visit earns the chest, and the second finds it claimed. Both set the same number
    // of fallen, so the count would be 2 if the server paid by visit.
    for (int visit = 0; visit < 2; ++visit) {
        go(2090);
        the<HangupManager>().setHangup(false);
        EXPECT_EQ(sees("已领取"), visit == 1);
        server().player()->data<PracticeFight>().fallen = 6;
        wait(1.1);
        EXPECT_TRUE(sees("已领取"));
        EXPECT_EQ(server().player()->itemCount(Chest), 1);
        the<CopyManager>().leave();
        wait(2);
    }
}

TEST_F(SoloPanels, TheFairylandAnnouncesItsMonstersUntilTheLastHalfHour) {
    enterMainScreen();
    // 1806 seconds are half an hour and 6 seconds. After the first wait the notice is still due; 6
    // seconds later less than 1800 are left and it must be gone.
    push(GCCopyActivityStateNotify{.copyList = {{2090, 1806}}});
    the<CopySceneManager>().checkAndEnterScene({.worldId = 2090});
    wait(1);
    EXPECT_TRUE(sees("仙境妖兽正在不断刷新"));
    shot("fairyland-notice");
    wait(6);
    EXPECT_FALSE(sees("仙境妖兽正在不断刷新"));
}

// Copies in which he changes his form: one has fallen, and another takes over.
TEST_F(SoloPanels, AnOriginIsWonWithSeveralForms) {
    the<OriginManager>().setCurSelectedOriginId(10005);
    go(113001);
    EXPECT_TRUE(sees("夺回战源·破军")) << "also when he has chosen another one on its screen";
    wait(1.5);
    auto& forms = require<AwakeConfig>();
    for (int id : {501, 502, 503})
        forms.add({id, ""}) = {.name = "形态" + std::to_string(id),
                               .heroHeadImg = "#main2plist/zhujiemian_bosstouxiang.png"};
    push(GCGetRubbleTowerReliveTimeRsp{5, {{501, 1}, {502, 0}, {503, 0}, {999, 0}}});
    // Comes while the first countdown runs and must not take its place, so 5 is still shown and
    // not 9.
    push(GCGetRubbleTowerReliveTimeRsp{9, {}});
    wait(.2);
    EXPECT_TRUE(sees("5秒变身长剑仙复活")) << "one at a time";
    EXPECT_TRUE(sees("阵亡"));
    EXPECT_TRUE(sees("形态503"));
    shot("origin-panel");
}

} // namespace
} // namespace zk
