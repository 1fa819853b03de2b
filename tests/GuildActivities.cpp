/*
 * Takes a guild through its activities: feeding, calling and fighting the boss, claiming the
 * chests of a territory, raising the banner, qualifying for the siege and counting down to a
 * start. A test calls start() itself, or enters the main screen instead when it has to travel and
 * fight. Guild values are mostly written straight into the server's record before a page is
 * opened, so that the page fetches them. Where a test pushes its own answer, server().silent keeps
 * the server's from replacing it.
 */
#include "base/Clock.h"
#include "engine/ProgressBar.h"
#include "events/Main.h"
#include "loaddata/Gang.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "protocol/Combat.h"
#include "protocol/FieldBoss.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "protocol/Siege.h"
#include "protocol/Territory.h"
#include "state/LoginManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Food = 0x20E10001;

// Leads a guild of the practice server, in the hours of its activity.
class GuildActivities : public PlayerTest {
protected:
    // Not a SetUp, because one test enters by the main screen. The wait at the end lets the
    // running activity become known to the client, which the boss buttons depend on.
    void start() {
        startsWith({"Guild", "GuildBoss"});
        enterGame();
        wait(1.2);
    }
    void openPage(int page) {
        open(GangMainData{page});
        wait(.4);
    }
    PracticePlayer& player() { return *server().player(); }
    PracticeGuild& guild() { return *practiceGuild(player()); }
};

TEST_F(GuildActivities, TheBossIsFedUntilItGrows) {
    start();
    // Set before the page opens, so the page shows stage 3 from the start.
    guild().info.gangBossLevel = 3;
    openPage(GangDef::GANG_PAGE_BOSS);
    shot("guild-boss");
    tap("喂 养");
    wait(.4);
    EXPECT_EQ(player().itemCount(Food), 14);
    EXPECT_TRUE(sees("10/900")) << "of stage 3";
    // One feeding gives 10, so 895 becomes 905. Stage 3 needs 900: the boss grows to stage 4 and
    // the remaining 5 are carried over, shown as 5/1600.
    guild().info.bossExp = 895;
    tap("喂 养");
    wait(.4);
    EXPECT_EQ(the<GangManager>().getBossLevel(), 4);
    EXPECT_TRUE(sees("5/1600"));
    EXPECT_TRUE(sees("四阶"));
    player().takeItem(Food, player().itemCount(Food));
    wait(.4);
    // The feedings above have been sent, so they are forgotten first. Without food the next tap
    // must send nothing.
    forgetSent();
    tap("喂 养");
    EXPECT_FALSE(sent<CGFeedGangBossReq>());
    player().addItem(Food, 77);
    wait(.1);
    EXPECT_TRUE(sees("77"));
    // Stage 10 is the last. Its bar shows as full, 10000/10000, though the message says 5.
    push(GCFeedGangBossRsp{10, 5});
    wait(.4);
    EXPECT_TRUE(sees("10000/10000"));
}

TEST_F(GuildActivities, TheSuperBossIsCalledForGoldOnce) {
    start();
    openPage(GangDef::GANG_PAGE_BOSS);
    // The call costs 50, as the 60 further down that leave 10 show. With 49 he is led to the shop
    // for gold, and no request goes out.
    player().setProp(RoleProp::gold, 49);
    wait(.1);
    tap(findNamed("superCall"));
    wait(.1);
    tap("购买");
    wait(.1);
    EXPECT_FALSE(sent<CGCallBossReq>());
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    close("Vip");
    player().setProp(RoleProp::gold, 60);
    wait(.1);
    tap(findNamed("superCall"));
    wait(.1);
    tap("购买");
    wait(.2);
    EXPECT_EQ(player().prop(RoleProp::gold), 10);
    EXPECT_TRUE(sees("超级BOSS已召唤"));
    EXPECT_TRUE(sees("最近召唤：" + player().role.roleName));
    shot("guild-boss-called");
}

// From the guild's screen to its city, and to the reward.
TEST_F(GuildActivities, TheBossIsCalledFoughtAndPays) {
    startsWith({"Guild", "GuildBoss"});
    enterMainScreen();
    openPage(GangDef::GANG_PAGE_BOSS);
    tap(findNamed("call"));
    // A second tap right after the first, which must not call the boss twice.
    tap(findNamed("call"));
    wait(.2);
    EXPECT_EQ(sent<CGCallBossReq>(), 1);
    EXPECT_TRUE(the<GangManager>().firstBossIsCalled());
    the<GangManager>().enterGangCity();
    wait(1);
    EXPECT_FALSE(isOpen("GangMain")) << "it would hide the city";
    wait(5);
    EXPECT_TRUE(sees("我的伤害"));
    shot("guild-city-fight");
    std::int64_t merit = player().prop(RoleProp::gangMoney);
    ObjId id;
    MapPos at = practicePosition(player());
    // Leaves every monster with 1 health at the player's own place, so that a single blow reaches
    // and kills it. The id kept at the end is the last one in the map, and it stays empty if there
    // was no monster, which the next check catches.
    for (auto& [key, monster] : player().data<PracticeScene>().monsters) id = key, monster.hp = 1, monster.pos = at;
    ASSERT_FALSE(id.empty());
    the<MsgManager>().request(CGUseSkillReq{.skillType = 1001, .destPos = at, .targetId = id});
    wait(2);
    EXPECT_TRUE(isOpen("GangBossReward"));
    shot("guild-boss-reward");
    EXPECT_GT(player().prop(RoleProp::gangMoney), merit);
    close("GangBossReward");
    wait(.2);
    // The first boss is dead, so the only call still offered is the one for gold.
    EXPECT_TRUE(sees("超级召唤")) << "only that is left";
    wait(3);
    EXPECT_FALSE(isOpen("GangBossReward")) << "it pays once";
}

// Nobody needs to stand in the city when an activity ends.
TEST_F(GuildActivities, TheBossCanBeCalledInEachActivity) {
    start();
    openPage(GangDef::GANG_PAGE_BOSS);
    for (int activity = 1; activity <= 2; ++activity) {
        // Forgotten in each round, so that the count of 1 is for this activity alone.
        forgetSent();
        tap(findNamed("call"));
        wait(.3);
        EXPECT_EQ(sent<CGCallBossReq>(), 1) << activity;
        EXPECT_TRUE(the<GangManager>().firstBossIsCalled());
        // Moves on 20 minutes in two steps, 19 and then 1, and lets the game run after each. It
        // thus also passes a moment between the two calls instead of leaping from one to the next.
        for (int minutes : {19, 1}) {
            the<Clock>().advance(60 * minutes);
            wait(1.2);
        }
        // Opened anew, so that the page shows the state of the next activity.
        close("GangMain");
        openPage(GangDef::GANG_PAGE_BOSS);
    }
}

TEST_F(GuildActivities, WhoComesBackHearsOfItAgain) {
    start();
    EXPECT_TRUE(the<GangManager>().isInActivityTime());
    // Leaves for the choice of servers and comes back while the clock stays where it is. The
    // activity began before he returned, so he has to be told of it again on entering.
    the<LoginManager>().backToSelectSever();
    wait(.5);
    enterGame();
    wait(1.2);
    EXPECT_TRUE(the<GangManager>().isInActivityTime());
}

TEST_F(GuildActivities, OnlyItsLeadersCallTheBoss) {
    start();
    PracticePlayer& own = player();
    // The post is kept twice, in the guild's record and among the player's properties, and both
    // have to agree.
    guild().member(own.role.playerId)->post = GangPost::Member;
    own.setProp(RoleProp::gangPost, int(GangPost::Member));
    openPage(GangDef::GANG_PAGE_BOSS);
    tap(findNamed("call"));
    wait(.3);
    EXPECT_FALSE(the<GangManager>().firstBossIsCalled());
    EXPECT_TRUE(sees("您的职位没有这项权限"));
}

TEST_F(GuildActivities, TheTerritorysChestsOpenWithTheMeritOfTheDay) {
    start();
    // 350 is enough for chest2 but not for chest3, whose tap shows what it holds instead of
    // claiming it. With 600, later on, chest3 opens too.
    player().setProp(RoleProp::dayGangMoney, 350);
    openPage(GangDef::GANG_PAGE_BOSS);
    tap("仙盟领地");
    wait(.3);
    shot("guild-territory");
    EXPECT_TRUE(sees("玉虚域第3城"));
    EXPECT_TRUE(sees("2024年5月1日0时14分")) << "the next war that is announced";
    tap(findNamed("chest3"));
    wait(.2);
    EXPECT_FALSE(sent<CGGetLigeanceAwardsReq>());
    EXPECT_TRUE(sees("当前奖励") && sees("最高奖励"));
    shot("guild-territory-tips");
    close("CopyTips");
    std::int64_t tael = player().prop(RoleProp::tael);
    EXPECT_TRUE(the<GangManager>().getRedStateInfo().at(GangDef::GANG_PAGE_CITY)) << "its tab is marked";
    tap(findNamed("chest2"));
    // Another quick tap, for which only one request may go out. Its reward covers two chests:
    // 44000 and 80000 make 124000 tael.
    tap(findNamed("chest2"));
    wait(.6);
    EXPECT_EQ(sent<CGGetLigeanceAwardsReq>(), 1);
    EXPECT_EQ(player().prop(RoleProp::tael), tael + 44000 + 80000) << "with the chest before it";
    tap(findNamed("chest0"));
    wait(.2);
    // chest0 is claimed with type 2, whatever the merit of the day is. Once it is taken, nothing
    // is left to claim and the mark on the tab goes out.
    EXPECT_EQ(last<CGGetLigeanceAwardsReq>().type, 2);
    EXPECT_FALSE(the<GangManager>().getRedStateInfo().at(GangDef::GANG_PAGE_CITY));
    player().setProp(RoleProp::dayGangMoney, 600);
    wait(.6);
    tap(findNamed("chest3"));
    wait(.2);
    EXPECT_EQ(last<CGGetLigeanceAwardsReq>().level, 3);
    shot("guild-territory-claimed");
}

TEST_F(GuildActivities, TheBarReachesTheChests) {
    start();
    openPage(GangDef::GANG_PAGE_CITY);
    // Pairs of merit and length on a bar of 770, which is why a percent counts as 7.7. Up to 300
    // both are equal. 999 stays at 570 and 1000 jumps to 660, 1200 fills the bar, and the 0 at the
    // end shows that it also goes back.
    constexpr std::pair<int, float> Cases[] = {{50, 50},   {100, 100},  {200, 200},  {300, 300},
                                               {999, 570}, {1000, 660}, {1200, 770}, {0, 0}};
    for (auto [merit, length] : Cases) {
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::dayGangMoney, merit}}});
        EXPECT_NEAR(dynamic_cast<ProgressBar&>(*findNamed("merit")).percent() * 7.7f, length, .1f) << merit;
    }
}

TEST_F(GuildActivities, AGuildWithoutATerritoryHasOneChest) {
    start();
    // Set before the page opens, or the server's answer could replace the list pushed below.
    server().silent = true;
    openPage(GangDef::GANG_PAGE_CITY);
    const GangId own = the<RoleManager>().getHumanData()->getGangId();
    // Slot 4 bears the player's own guild id, read from his role, so the page can recognise it as
    // his. Neither of the chests tapped below may be claimed.
    push(GCGetLiegeanceDataRsp{.ligeanceList = {{3, {"9", "鬼影"}}, {4, {own, "我"}}}});
    wait(.1);
    shot("guild-territory-none");
    EXPECT_TRUE(sees("玉虚域")) << "which the rival's slot stands for";
    EXPECT_FALSE(sees("鬼影")) << "that is no guild";
    EXPECT_TRUE(sees("未解锁"));
    tap(findNamed("chest0"));
    tap(findNamed("chest4"));
    EXPECT_FALSE(sent<CGGetLigeanceAwardsReq>());
}

TEST_F(GuildActivities, ShowsHowTheWarIsWon) {
    start();
    open("GangBattleStrategy");
    wait(.2);
    shot("guild-strategy");
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("GangBattleStrategy"));
    open("GangBattleStrategy");
    EXPECT_TRUE(sees("独家攻略"));
    // Opening the window again while it is open must remove the old one. The number of living
    // nodes would grow if the old one stayed.
    int nodes = Node::alive();
    the<ModuleManager>().open("GangBattleStrategy", {}, true); // anew while it is open
    wait(.1);
    EXPECT_EQ(Node::alive(), nodes);
}

TEST_F(GuildActivities, LeadersRaiseTheBannerForAll) {
    start();
    std::int64_t attack = player().prop(5);
    int level = guild().info.bannerLevel;
    openPage(GangDef::GANG_PAGE_FLAG);
    tap(findNamed("upgrade"));
    EXPECT_FALSE(sent<CGBannerUpgradeReq>());
    guild().info.bannerExp = 1000000;
    // The server's record was changed without a message, so the page is closed and opened again to
    // learn of it.
    close("GangMain");
    openPage(GangDef::GANG_PAGE_BOSS);
    tap("盟旗");
    wait(.2);
    shot("guild-banner");
    tap(findNamed("upgrade"));
    wait(1.2);
    EXPECT_EQ(the<GangManager>().getBannerLevel(), level + 1);
    // One level of the banner adds 40 to this property, and the members get it without doing
    // anything.
    EXPECT_EQ(player().prop(5), attack + 40);
    push(GCBannerUpgradeRsp{10, 0});
    wait(.1);
    EXPECT_TRUE(sees("已完成"));
    player().setProp(RoleProp::gangPost, int(GangPost::Elder));
    wait(.6);
    forgetSent();
    tap(findNamed("upgrade"));
    EXPECT_FALSE(sent<CGBannerUpgradeReq>());
}

TEST_F(GuildActivities, ShowsWhoHasQualifiedForTheSiege) {
    start();
    openPage(GangDef::GANG_PAGE_BOSS);
    server().silent = true;
    tap("攻城战");
    wait(.2);
    // Key 2 is shown with its two guilds and what has no guild says so. Key 9 fits no place on the
    // page and must be passed over.
    push(GCGetNewSiegeDataRsp{.newSiegeAttendMap = {{2, {{"甲盟", "乙盟"}}}, {9, {{"丙盟"}}}}});
    EXPECT_TRUE(sees("甲盟") && sees("乙盟") && sees("暂无"));
    EXPECT_FALSE(sees("丙盟"));
    server().silent = false;
    the<MsgManager>().request(CGGetNewSiegeDataReq{});
    wait(.2);
    shot("guild-siege");
    tap("参与攻城战");
    // Exactly one of the two windows may be open: either he goes to the battle and the guild
    // window closes, or he stays.
    EXPECT_EQ(isOpen("GangMain"), !isOpen("LocalBattle"));
}

TEST_F(GuildActivities, AnnouncesAnActivityAndCountsDown) {
    start();
    server().silent = true;
    // A negative number counts the seconds to the start: 125 are 2 minutes and 5 seconds. A
    // positive one counts the seconds that remain, so the 2 sent later is over after 2.1 seconds.
    push(GCGangActivityStartNotify{1, -125});
    open(GangActivityData{1});
    wait(.1);
    EXPECT_TRUE(sees("2分5秒后开始"));
    shot("guild-activity");
    wait(1);
    EXPECT_TRUE(sees("2分4秒后开始"));
    EXPECT_EQ(the<GangManager>().getActivityState(), 0) << "he has seen it";
    push(GCGangActivityStartNotify{1, 2});
    EXPECT_TRUE(sees("活动进行中"));
    wait(2.1);
    EXPECT_TRUE(sees("活动未开始"));
    // An activity that doesn't exist must do no harm, and the window has to work normally
    // afterwards.
    open(GangActivityData{99});
    close("GangActivity");
    open(GangActivityData{2});
    EXPECT_TRUE(sees("活动未开始"));
}

TEST_F(GuildActivities, HisLookAtAnActivityLeavesTheDotForWhoWantsToJoin) {
    start();
    // Without a waiting applicant there would be no other reason for the dot, and the test would
    // show nothing.
    ASSERT_GT(the<GangManager>().getHaveRequest(), 0);
    // Shared with the listener, which may outlive this test. A reference to a local string would
    // then be left dangling.
    auto told = std::make_shared<std::string>();
    the<EventManager>().addEventListener<IconStateEvent>(EventName::ICON_FULL_STATE_CHANGE_EVENT, &the<GangManager>(),
                                                         [told](const IconStateEvent& icon) {
                                                             if (icon.type == ENUM::ICON_ID::GANG) *told = icon.state;
                                                         });
    push(GCGangActivityStartNotify{1, -125});
    open(GangActivityData{1});
    EXPECT_EQ(*told, "add");
}

TEST_F(GuildActivities, TellsWhereTheTokensPiecesFall) {
    start();
    player().addItem(0x20020063, 4);
    wait(.1);
    open("GangToken");
    EXPECT_TRUE(sees("已刷新"));
    EXPECT_TRUE(sees("4个"));
    EXPECT_EQ(last<CGGetSceneNewBossInfoReq>().sceneList.size(), 3u);
    // Lets the server's own answer come first, so that the pushed one is the last and stays on the
    // screen.
    wait(.2);
    // The time is in milliseconds: 90000 are 90 seconds, shown as 00:01:30.
    push(GCGetSceneNewBossInfoRsp{{{0x70110004, 90000}}});
    wait(.1);
    EXPECT_TRUE(sees("00:01:30"));
    shot("guild-token");
    tap("前往", 1);
    EXPECT_FALSE(isOpen("GangToken"));
}

} // namespace
} // namespace zk
