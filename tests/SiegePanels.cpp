/*
 * Enters the scenes of the guild and server battles on a practice server and checks their panels,
 * windows and rewards. State reaches the panels in two ways: the practice fight runs by itself and
 * a test changes its data, or a test pushes a server message by hand and reads the screen. Most
 * fights finish through a shortened clock, which opens the result window. The tests share the
 * scene numbers and the steps for entering a scene and ending a fight.
 */
#include "engine/Movie.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/Copy.h"
#include "practice/Buffs.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "protocol/Battlefield.h"
#include "protocol/Combat.h"
#include "protocol/Copy.h"
#include "protocol/GuildContest.h"
#include "protocol/PeakBattle.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/Siege.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

// The panels beside the fights of guilds and servers for a general, a castle, a tower, and cities.
class SiegePanels : public PlayerTest {
protected:
    // Without a copy id the scene's own number is used for both. Scenes that differ from their
    // copy, such as the upper tower floors, must name it.
    void go(int sceneId, int copyId = -1) {
        enterMainScreen();
        // The contest is the one scene that gets its copy state told before it is entered.
        if (sceneId == Contest) push(GCCopyActivityStateNotify{.copyList = {{Contest, 1000}}});
        practiceEnterScene(*server().player(), sceneId, copyId < 0 ? sceneId : copyId);
        wait(1);
        EXPECT_EQ(the<RoleManager>().getSceneId(), sceneId);
    }
    // This is the server's live data, so writing to it changes the running fight.
    PracticeFight& fight() { return server().player()->data<PracticeFight>(); }
    void endFight() {
        // One second is left on the fight's clock, and the wait is a little longer, so the fight
        // is over on return.
        fight().secondsLeft = 1;
        wait(1.5);
    }
    // Each royal city's number is that of its city plus 3, which the tests of the way to the royal
    // city build on.
    static constexpr int Contest = 5001, Castle = 10001, Tower = 5014, TowerTop = 120009, Peak = 5062, City = 127001,
                         Royal = 127004, CrossCity = 127011, CrossRoyal = 127014;
};

// ---- a divine general

TEST_F(SiegePanels, TheContestIsFoughtToItsResultAndLeadsBack) {
    go(Contest);
    EXPECT_TRUE(sees("归属仙盟"));
    shot("contest-panel");
    the<HangupManager>().setHangup(true);
    // He fights by himself until the score reaches 20, for at most 60 rounds of one second.
    for (int i = 0; i < 60 && fight().fighters[0].score < 20; ++i) wait(1);
    wait(3);
    the<HangupManager>().setHangup(false);
    // The panel learns the score from messages and can lag behind the server's number, so the
    // check is repeated for up to 10 seconds.
    EXPECT_TRUE(comes([&] { return sees(std::to_string(fight().fighters[0].score)); }, 10)) << "once it is told";
    EXPECT_GE(practiceBuffShare(*server().player(), RoleProp::attack), 5);
    endFight();
    ASSERT_TRUE(isOpen(CopyOverData::key));
    wait(1);
    shot("contest-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    // The attack bonus gained in the contest must not outlast it.
    EXPECT_EQ(practiceBuffShare(*server().player(), RoleProp::attack), 0);
}

// The boss that he has fought doesn't call him back.
TEST_F(SiegePanels, WhoIsSentForResourcesFightsThere) {
    constexpr std::uint32_t Boss = 0x70110003;
    go(Contest);
    // The boss is selected first, so that the hero has a target which could draw him away from the
    // resources.
    for (const auto& [id, monster] : server().player()->data<PracticeScene>().monsters)
        if (monster.objType == Boss) the<WorldManager>().selectObj(id);
    tap("进攻资源");
    // Monsters may have fallen already, so only the increase counts.
    int before = fight().fallen;
    EXPECT_TRUE(comes([&] { return fight().fallen > before; }, 10));
    EXPECT_LT(the<WorldManager>().getHero()->getPosition().x, 1000);
}

TEST_F(SiegePanels, TheContestsWindowsTellWhatIsAskedFor) {
    go(Contest);
    tap("伤害排名");
    wait(.5);
    EXPECT_TRUE(sees("仙盟伤害："));
    shot("contest-hurts");
    tap("伤害排名奖励");
    wait(.5);
    EXPECT_TRUE(sees("按仙盟对BOSS造成的伤害排名发放奖励"));
    shot("contest-rules");
    push(GCAskPlayerPointListRsp{.playerPointList = {{"1", "甲", 9}}, .myPointRank = 3, .myPoint = 4});
    wait(.5);
    EXPECT_TRUE(sees("当前排名：3"));
    EXPECT_FALSE(sees("仙盟伤害："));
    // Only the rank differs from the first answer, so a 7 on the screen would show that the open
    // window had been filled again.
    push(GCAskPlayerPointListRsp{.playerPointList = {{"1", "甲", 9}}, .myPointRank = 7, .myPoint = 4});
    EXPECT_FALSE(sees("当前排名：7")) << "a second answer changes nothing";
    // A buff that isn't the contest's must leave the open window as it is.
    push(GCSiegeBuffInfoRsp{.buffId = 77, .count = 3});
    EXPECT_TRUE(sees("当前排名：3"));
    // Three layers at 5% each make the 15%.
    push(GCSiegeBuffInfoRsp{.buffId = 120002, .count = 3, .res = 40});
    wait(.5);
    EXPECT_TRUE(sees("防御提升15%（每层5%）"));
    shot("contest-buff");
    // The tap closes the buff window and sets the hero on his way.
    tap("点击");
    EXPECT_FALSE(sees("每层5%"));
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
}

TEST_F(SiegePanels, TheContestsScoreLeadsToTheNextPrize) {
    standIn({CopyOverData::key});
    go(Contest);
    push(GCSiegeDataBrodcast{50});
    EXPECT_TRUE(sees("达到150积分"));
    // Past the last step the panel keeps naming that step, 600, instead of running out of the
    // table.
    push(GCSiegeDataBrodcast{9999});
    EXPECT_TRUE(sees("达到600积分"));
    // The rate is a fraction of 1 and is shown with one decimal.
    push(GCSiegeBossHpRateRsp{.hpRate = .4567});
    EXPECT_TRUE(sees("45.7%"));
    EXPECT_TRUE(sees("无"));
    auto side = [this](int camp, std::string_view word) {
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::camp, camp}}});
        EXPECT_TRUE(sees(word)) << camp;
    };
    // Only 10001 is the defending camp here; 10002 and the unrelated 7 both count as attackers.
    side(10001, "守"), side(10002, "攻"), side(7, "攻");
    // A score of exactly 50 doesn't earn the step at 50, so only the award in the message is
    // listed.
    push(GCSiegeResultNotify{.winGangName = "云天盟", .myPoint = 50, .awards = {{0x20030001, 1, 1}}});
    EXPECT_EQ(openedWith<CopyOverData>().itemList.size(), 1u) << "only steps below the score";
    close(CopyOverData::key);
    // One point more passes the step: the list now has two entries, with 3 of the first.
    push(GCSiegeResultNotify{.myPoint = 51, .awards = {{0x20030001, 1, 1}}});
    ASSERT_EQ(openedWith<CopyOverData>().itemList.size(), 2u);
    EXPECT_EQ(openedWith<CopyOverData>().itemList[0].count, 3);
}

// ---- a castle

TEST_F(SiegePanels, TheCastlesGateFallsAndStandsAgain) {
    go(Castle);
    EXPECT_FALSE(the<WorldManager>().getObj("10001_GateWay_1"));
    push(GCGetSiegeInfoRsp{.gateFlag = false});
    wait(.2);
    EXPECT_TRUE(the<WorldManager>().getObj("10001_Gate_1"));
    the<WorldManager>().getHero()->setPosition({1040, 660});
    wait(1);
    shot("castle-panel");
    push(GCGetSiegeInfoRsp{.gateFlag = true});
    // The same state is told twice, and after that neither gate object may be left.
    push(GCGetSiegeInfoRsp{.gateFlag = true});
    EXPECT_FALSE(the<WorldManager>().getObj("10001_Gate_1"));
    EXPECT_FALSE(the<WorldManager>().getObj("10001_Gate_2"));
}

TEST_F(SiegePanels, TheCastlesPanelTellsScoresAndGuilds) {
    go(Castle);
    // A score of 150 has already reached the step at 150, so the panel names the next one, 300.
    push(GCGetSiegeInfoRsp{.selfPoint = 150});
    EXPECT_TRUE(sees("300")) << "of the next prize";
    // Here the rate is in hundredths of a percent, so 250 reads 2.5%. Of the four guilds the three
    // with 9, 8 and 7 points are listed, and the one with 5 drops out.
    push(GCGetSiegeInfoRsp{.hpRate = 250, .gangPointMap = {{"甲", 5}, {"乙", 9}, {"丙", 7}, {"丁", 8}}});
    EXPECT_TRUE(sees("150")) << "an answer without a score keeps it";
    tap("仙盟排名");
    EXPECT_TRUE(sees("2.5%"));
    EXPECT_TRUE(sees("乙"));
    EXPECT_TRUE(sees("丙"));
    EXPECT_FALSE(sees("甲"));
    shot("castle-guilds");
    // Unlike a missing score, a missing guild table isn't kept: the list is emptied.
    push(GCGetSiegeInfoRsp{});
    EXPECT_FALSE(sees("乙"));
}

TEST_F(SiegePanels, TheCastlePaysWhatTheScoreHasReached) {
    startsWith({"Guild"});
    go(Castle);
    PracticePlayer& player = *server().player();
    GangMember& own = *practiceGuild(player)->member(player.role.playerId);
    // His contribution is read beforehand, since only the 130 that the castle adds are checked.
    std::int64_t before = own.gangContribute;
    // A score of 150 reaches the steps at 50 and at 150, and both are paid.
    fight().fighters[0].score = 150;
    endFight();
    EXPECT_TRUE(isOpen(CopyOverData::key));
    EXPECT_EQ(player.itemCount(0x20030001), 2) << "for 50";
    EXPECT_EQ(player.itemCount(0x20040001), 2) << "for 150";
    EXPECT_EQ(own.gangContribute, before + 130) << "which his guild counts";
}

// ---- the tower

TEST_F(SiegePanels, TheTowerIsClimbedByKills) {
    go(Tower);
    EXPECT_TRUE(sees("升层所需击杀：0/2"));
    EXPECT_TRUE(isOpen(PVPTowerTipsData::key)) << "the floor that he has reached";
    shot("tower-floor1");
    // The floor's tip closes by itself, without a tap.
    wait(3);
    EXPECT_FALSE(isOpen(PVPTowerTipsData::key));
    the<HangupManager>().setHangup(true);
    // He fights until the scene changes, at most 90 rounds, because the number of seconds he needs
    // for two kills isn't fixed.
    for (int i = 0; i < 90 && the<RoleManager>().getSceneId() == Tower; ++i) wait(1);
    wait(1);
    the<HangupManager>().setHangup(false);
    EXPECT_GT(the<RoleManager>().getSceneId(), 120001);
    // Upper floors have scene numbers of their own, while the copy stays the tower's.
    EXPECT_EQ(the<RoleManager>().getCopyId(), Tower);
    EXPECT_TRUE(findNamed("exit")) << "each floor has a way out";
    // The count starts again from 0 on the new floor.
    EXPECT_TRUE(sees("升层所需击杀：0/2"));
    auto bonus = [this] { return practiceBuffShare(*server().player(), RoleProp::attack); };
    EXPECT_GE(bonus(), 5) << "for what his guild has struck down";
    endFight();
    ASSERT_TRUE(isOpen(CopyOverData::key));
    wait(1);
    shot("tower-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_EQ(bonus(), 0);
}

TEST_F(SiegePanels, TheTowersSkillGlowsWhenItIsReady) {
    go(Tower);
    close(PVPTowerTipsData::key);
    // The glow is a movie two levels below the skill button, so it is looked for among the
    // children of its parts.
    auto glows = [this] {
        return std::ranges::any_of(findNamed("skill")->children(), [](const Ref<Node>& part) {
            return std::ranges::any_of(
                part->children(), [](const Ref<Node>& inner) { return dynamic_cast<Movie*>(inner.get()) != nullptr; });
        });
    };
    EXPECT_TRUE(glows());
    tap(findNamed("skill"));
    wait(3);
    EXPECT_FALSE(glows());
    shot("tower-skill");
    // The first use is forgotten, so that only a second request would be counted.
    forgetSent();
    tap(findNamed("skill"));
    wait(1);
    EXPECT_EQ(sent<CGUseSkillReq>(), 0) << "it cools down";
}

TEST_F(SiegePanels, TheTowersTopHasATreasureAndNoWayUp) {
    // The top floor is a scene inside the tower's copy, so both numbers are given.
    go(TowerTop, Tower);
    close(PVPTowerTipsData::key);
    EXPECT_FALSE(sees("升层所需击杀"));
    EXPECT_TRUE(sees("秘宝奖励"));
    shot("tower-top");
    for (std::string_view question : {"首位登顶", "秘宝记录", "积分排行"}) {
        tap(question);
        wait(.5);
        EXPECT_TRUE(isOpen(PVPTowerTipsData::key)) << question;
        close(PVPTowerTipsData::key);
    }
    push(GCBrushChestNotify{});
    wait(.2);
    EXPECT_TRUE(isOpen(FightWaitData::key));
    // The score is raised on top of what he has, and the short wait lets the fight run on before
    // it is ended.
    fight().fighters[0].score += 280;
    wait(1.2);
    endFight();
    EXPECT_EQ(server().player()->itemCount(0x20040003), 3) << "for the ninth floor, as the first there, and his score";
    wait(12);
    open("PVPTower");
    tap("日志");
    wait(.3);
    EXPECT_TRUE(sees(server().player()->role.roleName)) << "among those of the last climb";
}

TEST_F(SiegePanels, TheTowersRewardsFollowItsTable) {
    standIn({CopyOverData::key, PVPTowerTipsData::key});
    go(Tower);
    auto count = [this](const GCHuaShanResultNotify& result, ItemId item) {
        // The last result is closed first, so that each message opens a window of its own.
        close(CopyOverData::key);
        push(result);
        // An item may stand in the list more than once, so its amounts are added up.
        std::int64_t all = 0;
        for (const Reward& reward : openedWith<CopyOverData>().itemList)
            if (reward.itemId == item) all += reward.count;
        return all;
    };
    constexpr ItemId Merit = 0xA1400001, First = 0x20040003;
    EXPECT_EQ(count({.maxFloor = 1, .score = 0, .rank = 1}, Merit), 60) << "no score, no place";
    // Floor 1 gives 60, and first place with a score above 0 adds 240. Seventh place adds nothing.
    EXPECT_EQ(count({.maxFloor = 1, .score = 1, .rank = 1}, Merit), 300);
    EXPECT_EQ(count({.maxFloor = 1, .score = 1, .rank = 7}, Merit), 60);
    // The third floor adds 20 and 30 to the first floor's 60. A score of 30 doesn't yet pay the
    // step at 30, but 31 does and brings another 30.
    EXPECT_EQ(count({.maxFloor = 3, .score = 30, .rank = 7}, Merit), 60 + 20 + 30) << "a step that is only reached";
    EXPECT_EQ(count({.maxFloor = 3, .score = 31, .rank = 7}, Merit), 60 + 20 + 30 + 30);
    // He is told to be the top player himself, which gives one piece, and the treasure gives the
    // second.
    push(GCTopPlayerDataRsp{the<RoleManager>().getPlayerId(), the<RoleManager>().getHumanData()->getRoleName()});
    EXPECT_EQ(count({.maxFloor = 1, .score = 1, .chest = 1, .rank = 7}, First), 2)
        << "first at the top, and the treasure";
}

TEST_F(SiegePanels, LeavingTheTowerIsAskedAndRemembered) {
    go(Tower);
    close(PVPTowerTipsData::key);
    tap(findNamed("exit"));
    wait(.5);
    tap("确认离开");
    // The time of leaving is recorded, and any value above 0 shows that it was set.
    EXPECT_GT(the<CopyManager>().getLeavePVPTowerSceneTime(), 0);
    wait(3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
}

// ---- the cities

TEST_F(SiegePanels, ABrokenConnectionLeavesTheCityAsItIs) {
    open("NetState");
    go(City);
    cut();
    wait(5);
    EXPECT_TRUE(sees("占领仙盟") && sees("暂无")) << "nobody has taken it";
}

TEST_F(SiegePanels, ATakenCityOpensTheWayToTheRoyalOne) {
    // The local and the cross-server city follow the same course, so one loop covers both pairs.
    for (int city : {City, CrossCity}) {
        SCOPED_TRACE(city);
        go(city);
        ObjId gate = std::to_string(city) + "_GateWay_" + std::to_string(city + 3);
        wait(3);
        EXPECT_FALSE(the<WorldManager>().getObj(gate)) << "nobody holds it";
        EXPECT_TRUE(sees("暂无"));
        shot(city == City ? "city-local" : "city-cross");
        for (auto& [id, monster] : server().player()->data<PracticeScene>().monsters)
            if (monster.objType == 0x70113411) practiceHurt(*server().player(), id, monster.hp);
        wait(2);
        EXPECT_TRUE(the<WorldManager>().getObj(gate));
        tap("前往王城");
        for (int i = 0; i < 40 && the<RoleManager>().getSceneId() == city; ++i) wait(1);
        EXPECT_EQ(the<RoleManager>().getSceneId(), city + 3);
        // The next round enters the main screen anew, so the screens of this one are closed first.
        close("Main"), close("World");
    }
}

TEST_F(SiegePanels, TheBeastIsTamedRiddenAndLost) {
    go(Royal);
    server().player()->setProp(RoleProp::gangId, 5);
    wait(1);
    EXPECT_TRUE(sees("剩余图腾：3"));
    the<WorldManager>().getHero()->setPosition({1300, 640});
    wait(1);
    shot("royal-totems");
    auto& monsters = server().player()->data<PracticeScene>().monsters;
    // All totems fall in one go, which takes the panel from three left to all destroyed.
    for (auto& [id, monster] : monsters)
        if (monster.objType == 0x70113411) practiceHurt(*server().player(), id, monster.hp);
    wait(3);
    EXPECT_TRUE(sees("图腾已全部摧毁"));
    tap("驯服神兽");
    auto& fight = the<HangupManager>();
    // Automatic fighting is switched on again in every round, for up to 30 seconds, until the
    // beast is tamed.
    for (int i = 0; i < 30 && !sees("神兽已被驯服"); ++i) fight.setHangup(true), wait(1);
    wait(.5);
    // Riding the beast switches automatic fighting off; it comes back once the beast is lost.
    EXPECT_FALSE(fight.getHangup());
    EXPECT_TRUE(sees("保护驯兽玩家"));
    EXPECT_TRUE(sees("神兽冲撞")) << "its skills";
    shot("royal-beast");
    forgetSent();
    tap("前往守护");
    // Guarding needs no position from the server when he himself is the rider.
    EXPECT_EQ(sent<CGCrossSiegeAniPlayerPosReq>(), 0) << "he is the one";
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::shield, 42}}});
    EXPECT_TRUE(sees("42/100"));
    // His death on the server ends the ride and takes the beast's skills away.
    server().player()->setProp(RoleProp::hp, 0);
    wait(2.5);
    EXPECT_FALSE(sees("神兽冲撞"));
    EXPECT_FALSE(the<WorldManager>().getHero()->isShenQi());
    EXPECT_TRUE(fight.getHangup()) << "as before he rode it";
}

TEST_F(SiegePanels, ASiegesPointsAreRanked) {
    struct Siege {
        int city;
        const char *button, *own, *picture;
    };
    for (const Siege& siege : {Siege{City, "仙盟排行", "本盟排名：", "siege-scores-guilds"},
                               {CrossCity, "区服排行", "本服排名：", "siege-scores-servers"}}) {
        go(siege.city);
        // He is given a guild before the ranking opens, since the line checked below is about his
        // own side.
        server().player()->setProp(RoleProp::gangId, 900001);
        wait(.1);
        tap(siege.button);
        wait(.5);
        // First and second place both pass, so the check doesn't hang on who is leading.
        EXPECT_TRUE(sees(siege.own + std::string("1")) || sees(siege.own + std::string("2"))) << siege.picture;
        shot(siege.picture);
        // Each city opens a different ranking, and closing both names covers either round.
        close("LocalBattleScoreRank");
        close("ServerBattleScoreRank");
    }
}

TEST_F(SiegePanels, WhoEndsAStreakIsRewarded) {
    go(City);
    push(GCGetNewSiegeDataRsp{.winStreakCount = 1});
    tap("仙盟加成");
    wait(.5);
    EXPECT_TRUE(sees("士气鼓舞·二重")) << "one counts as two";
    // 40 is far beyond the table, so its last entry, the fifth, is shown.
    push(GCGetNewSiegeDataRsp{.winStreakCount = 40});
    EXPECT_TRUE(sees("士气鼓舞·五重")) << "more than the table tells are worth its last";
    shot("siege-streak");
}

TEST_F(SiegePanels, TheRoyalCityTellsWhomToHunt) {
    go(CrossRoyal);
    push(GCAskZhuInfoRsp{.aniMasterPlayerId = "77", .aniMasterServerId = 9, .aniMasterName = "甲", .maxShieldNum = 5});
    EXPECT_TRUE(sees("击杀驯兽玩家"));
    EXPECT_TRUE(sees("S9甲"));
    // The shield of player 78 is none of the rider's, so the panel stays at 5/5 until a message
    // about 77 arrives.
    push(GCPlayerAttrBroadcast{"78", {{RoleProp::shield, 2}}});
    EXPECT_TRUE(sees("5/5"));
    push(GCPlayerAttrBroadcast{"77", {{RoleProp::shield, 2}}});
    EXPECT_TRUE(sees("2/5"));
    forgetSent();
    tap("前往追杀");
    EXPECT_EQ(sent<CGCrossSiegeAniPlayerPosReq>(), 1);
    // The hero sets off only when the server has answered with a position.
    push(GCCrossSiegeAniPlayerPosRsp{{900, 600}});
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
}

TEST_F(SiegePanels, WhoRevivesInTheRoyalCityWithoutACityIsSentOut) {
    go(CrossRoyal);
    // The message tells of four cities. His server holds the first, so reviving keeps him in the
    // royal city.
    push(GCCrossSiegeCityBrushNotify{{{.serverId = the<RoleManager>().getHumanData()->getCurServerId()}, {}, {}, {}}});
    push(GCPlayerReliveRsp{});
    wait(2);
    EXPECT_EQ(the<RoleManager>().getSceneId(), CrossRoyal);
    // Now nobody holds a city, and the same revival leads him out.
    push(GCCrossSiegeCityBrushNotify{{{}, {}, {}, {}}});
    push(GCPlayerReliveRsp{});
    wait(3);
    EXPECT_NE(the<RoleManager>().getSceneId(), CrossRoyal);
}

TEST_F(SiegePanels, FiveMinutesOfACityRunDown) {
    go(CrossCity);
    auto tell = [](std::int64_t ago) {
        // The start is reckoned back from the server's time, so the countdown depends only on the
        // seconds given.
        return GCAskWeiInfoRsp{.startTime = the<SchedulerCaller>().getServerTime() - ago};
    };
    // Of 300 seconds 240 have passed, which leaves one minute. At 300 the countdown is gone, and
    // at 298 two seconds are left.
    push(tell(240));
    EXPECT_TRUE(sees("1:00"));
    push(tell(300));
    EXPECT_FALSE(sees("时间倒计时"));
    push(tell(298));
    EXPECT_TRUE(sees("0:02"));
}

TEST_F(SiegePanels, GatesOfTheTrainingGroundLeadToBattles) {
    constexpr int Ground = 105001;
    // The training ground is a plain scene, so copy 0 is given explicitly; otherwise its scene
    // number would be used as the copy.
    go(Ground, 0);
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.worldId = City});
    for (int i = 0; i < 40 && the<RoleManager>().getSceneId() != City; ++i) wait(1);
    // The way ends inside the city's battle, so the copy has changed along with the scene.
    EXPECT_EQ(the<RoleManager>().getCopyId(), City);
}

// ---- three against three

TEST_F(SiegePanels, ThePeakBattleIsFoughtToItsResult) {
    go(Peak);
    wait(2);
    EXPECT_TRUE(sees("己方"));
    shot("peak-report");
    tap("BOSS信息");
    wait(2);
    EXPECT_TRUE(sees("九尾天狐已刷新"));
    // The boss page takes the place of the report.
    EXPECT_FALSE(sees("己方"));
    shot("peak-boss");
    tap("前往");
    EXPECT_TRUE(the<TaskFindWayManager>().isOnWay());
    tap("查看战绩");
    wait(.2);
    EXPECT_TRUE(sees(the<RoleManager>().getHumanData()->getRoleName()));
    endFight();
    ASSERT_TRUE(isOpen(CopyOverData::key));
    wait(1);
    shot("peak-result");
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_FALSE(sees("己方"));
}

TEST_F(SiegePanels, ThePeakBattlesBossIsCountedDown) {
    go(Peak);
    fight().copyType = 0; // the server says no more
    tap("BOSS信息");
    // The boss's life is a fraction rounded up to whole percents, so .421 reads 43%.
    push(GCCross3v3BossDataRsp{.refreshTime = 3, .bossHp = .421});
    EXPECT_TRUE(sees("43%"));
    // After 1.1 of the 3 seconds the countdown still runs; the next wait brings it to 3.2, past
    // its end.
    wait(1.1);
    EXPECT_TRUE(sees("刷新"));
    EXPECT_FALSE(sees("已刷新"));
    wait(2.1);
    EXPECT_TRUE(sees("已刷新"));
    push(GCCross3v3BossDataRsp{});
    EXPECT_TRUE(sees("0%"));
}

TEST_F(SiegePanels, ThePeakBattlesPlayersKeepWhatIsNotTold) {
    go(Peak);
    // The practice fight is silenced here too, so that its own figures can't replace the pushed
    // ones.
    fight().copyType = 0;
    PlayerId foe = fight().fighters.back().playerId;
    // Player 9 isn't in this fight, so his name must not show up.
    push(GCCross3v3KillInfoRsp{.nameMap = {{foe, "新名"}, {"9", "谁"}}, .killMap = {{foe, 4}}});
    // Only deaths are told this time, and the name and the 4 kills from the first message have to
    // stay.
    push(GCCross3v3KillInfoRsp{.deadMap = {{foe, 2}}});
    EXPECT_TRUE(sees("新名"));
    EXPECT_TRUE(sees("击杀4 死亡2"));
    EXPECT_FALSE(sees("谁"));
}

} // namespace
} // namespace zk
