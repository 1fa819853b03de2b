/*
 * Plays the fight for many bosses on the real windows against the practice server: the door with
 * its countdown, the ranking, the list of bosses, the result and the way out. A test either pushes
 * a server message itself or changes the practice server's state, waits until the windows have
 * followed, and then reads the texts on the screen. The waits belong to the tests, since a window
 * opened or a scene entered is there only some moments later.
 */
#include "tables/GrabBoss.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "practice/Fight.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Duel.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Module.h"
#include "tables/Role.h"

namespace zk {
namespace {

// Object types of three bosses, used both in pushed messages and to find the monster in the
// practice scene.
constexpr std::uint32_t Special = 0x70110001, Second = 0x70110003, Third = 0x70110004;

// Keeps the last way-finding event it has heard, so that a test can look at where the player was
// sent.
struct Walk : Object {
    FindWayEvent to;
    void hear(const FindWayEvent& event) { to = event; }
};

// The guilds' fight for many bosses, as a member of a guild meets it.
class GrabBoss : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Guild"});
        enterGame();
        wait(.1);
    }
    // Below zero the seconds count until the beginning, above zero until the end: -3700 shows
    // 01:01:40 to wait, 900 shows a time until it closes.
    void runs(int seconds) { push(GCCopyActivityStateNotify{{{CopyDef::COPY_ID_GRAB_BOSS, seconds}}}); }
    // Goes in without the entrance window. The two seconds let the change of scene finish before a
    // test looks at it.
    void goThere() {
        enterMainScreen();
        the<CopySceneManager>().checkAndEnterScene({.worldId = CopyDef::COPY_ID_GRAB_BOSS});
        wait(2);
    }
    static bool isThere() { return the<RoleManager>().getSceneId() == CopyDef::COPY_ID_GRAB_BOSS; }
};

TEST_F(GrabBoss, IsEnteredWhileItRuns) {
    // Nothing has told about the activity yet, so the button must leave the player where he is,
    // with the window still open.
    open(GrabBossEnterData{});
    wait(.3);
    EXPECT_TRUE(sees("活动未开启"));
    tap("进入活动");
    wait(.3);
    EXPECT_TRUE(isOpen(GrabBossEnterData::key));
    close(GrabBossEnterData::key);

    runs(-3700);
    open(GrabBossEnterData{});
    wait(.3);
    EXPECT_TRUE(sees("01:01:40后开启"));
    wait(1.1);
    EXPECT_TRUE(sees("01:01:39后开启"));
    EXPECT_TRUE(sees("30分钟"));
    shot("grab-boss-enter");
    tap("奖励");
    wait(1);
    EXPECT_TRUE(sees("第三名仙盟"));
    shot("grab-boss-rewards");
    close("GrabBossRewardShow");
    // Pushed while the window is open: it has to turn from waiting to running by itself. The same
    // button then leads in and closes the window.
    runs(900);
    wait(1);
    EXPECT_TRUE(sees("后结束"));
    tap("进入活动");
    wait(2);
    EXPECT_TRUE(isThere());
    EXPECT_FALSE(isOpen(GrabBossEnterData::key));
}

TEST_F(GrabBoss, NobodyIsThereBeforeItBegins) {
    // No runs() here: whether it is open follows from the clock alone. 18:45 is before the
    // beginning, and twenty minutes later, at 19:05, it runs.
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 18, 45, 0));
    enterMainScreen();
    // Within this loop the name isOpen is the flag and hides the fixture's isOpen(), so windows
    // can't be asked for by that name here.
    for (bool isOpen : {false, true}) {
        if (isOpen) the<Clock>().advance(20 * 60);
        wait(1.5);
        open(GrabBossEnterData{});
        wait(.5);
        EXPECT_TRUE(sees(isOpen ? "后结束" : "后开启"));
        tap("进入活动");
        wait(1.5);
        EXPECT_EQ(isThere(), isOpen);
    }
}

TEST_F(GrabBoss, RanksWhoHasAScore) {
    require<ModuleCfg>().find("GrabBossEnter")->classPath = ".module.modules.CopyModule.grabboss.GrabBossEnter";
    open(GrabBossEnterData{});
    wait(.3);
    // What was sent on the way in is forgotten, so that the one request counted below comes from
    // the tap.
    forgetSent();
    tap("积分");
    wait(.3);
    EXPECT_EQ(sent<CGGetPVPRankReq>(), 1);
    EXPECT_TRUE(sees("天下第一")) << "a guild";
    shot("grab-boss-ranking");
    const PlayerRecord& own = *the<RoleManager>().getHumanData();
    DuelRankRow me{1, the<RoleManager>().getPlayerId(), own.getRoleName(), 1, own.getGangName(), 1000, 0};
    // One row whose score is not yet raised leaves the ranking empty. With the score at 5 and a
    // second row, the notice has to go.
    push(GCGetPVPRankRsp{{me}});
    frame();
    EXPECT_TRUE(sees("暂时无人上榜"));
    me.score = 5;
    push(GCGetPVPRankRsp{{me, {2, "7", "洛小溪", 2, "破军堂", 900, 0}}});
    frame();
    EXPECT_FALSE(sees("暂时无人上榜"));
    standIn({"Role", "CheckRole"});
    tap("洛小溪");
    EXPECT_TRUE(isOpen("CheckRole"));
    tap(own.getRoleName());
    EXPECT_TRUE(isOpen("Role"));
}

TEST_F(GrabBoss, ItsBossesAreListedAndReached) {
    goThere();
    open("GrabBossList");
    wait(.5);
    EXPECT_TRUE(sees("积分：50"));
    EXPECT_TRUE(sees("(68)")) << "as the monster itself tells";
    shot("grab-boss-list");
    // The numbers are seconds until a boss is back: 125 shows 2分5秒, while 0 and less mean that it
    // is there. Third therefore comes before Second in the list, against the order of the message.
    push(GCGetAllGrabBossInfoRsp{{{Special, 0}, {Second, 125}, {Third, -3}}, 90});
    wait(.5);
    EXPECT_TRUE(sees("2分5秒后刷新"));
    auto all = texts();
    // Gives the place of the first text that contains the words, or -1. It searches the copy taken
    // above, so all places belong to the same moment.
    auto at = [&](std::string_view text) {
        for (std::size_t i = 0; i < all.size(); ++i)
            if (all[i].find(text) != std::string::npos) return int(i);
        return -1;
    };
    EXPECT_LT(at("(68)"), at("(75)"));
    EXPECT_LT(at("(75)"), at("(80)")) << "the special one, who is there, who is still away";

    // 61 seconds now belong to the special one, and Second has come back.
    push(GCGetAllGrabBossInfoRsp{{{Special, 61}, {Second, 0}}, 90});
    wait(.5);
    EXPECT_TRUE(sees("1分1秒后刷新"));

    // Without the special one: it comes every hour from ten to ten.
    const std::pair<int, const char*> hours[] = {
        {3, "10点刷新"}, {9, "10点刷新"}, {10, "11点刷新"}, {21, "22点刷新"}, {22, "10点刷新"}};
    std::int64_t zone = the<RoleManager>().getGlobalconfig().serverTimeZone * 3600;
    for (auto [hour, text] : hours) {
        // The division cuts to midnight in UTC, and taking off the zone makes the hour one of the
        // server's own day. The 1799 seconds put it at 29:59 past the hour, away from the turn.
        // From 22 on, the next time is ten in the morning.
        the<SchedulerCaller>().setServerTime(1800000000 / 86400 * 86400 + hour * 3600 + 1799 - zone);
        push(GCGetAllGrabBossInfoRsp{{{Third, 0}}});
        wait(.1);
        EXPECT_TRUE(sees(text)) << hour;
    }
    Ref<Walk> walk = new Walk;
    the<EventManager>().addEventListener(EventName::MAP_FIND_WAY_TO_OBJ, walk.get(), &Walk::hear);
    tap("前往", 1);
    wait(.2);
    EXPECT_FALSE(isOpen("GrabBossList"));
    EXPECT_EQ(walk->to.worldPt.y, 1050);
    EXPECT_TRUE(walk->to.selectData.autoAttack);
    // The listener was registered by a plain pointer, so it is taken off while walk still holds
    // the object.
    the<EventManager>().removeEventListener(EventName::MAP_FIND_WAY_TO_OBJ, walk.get());
}

TEST_F(GrabBoss, TheListTellsWhenAFallenBossIsBack) {
    goThere();
    PracticePlayer& player = *server().player();
    // Loops over a copy, because a monster that falls may leave the scene's own map. Damage equal
    // to its hp fells it at once.
    for (const auto& [id, monster] : std::map(player.data<PracticeScene>().monsters))
        if (monster.objType == Special) practiceHurt(player, id, monster.hp);
    open("GrabBossList");
    wait(.5);
    // Matches only the beginning of the seconds, so a moment more or less doesn't matter. The 50
    // seconds below outlast the countdown.
    EXPECT_TRUE(sees("0分4"));
    close("GrabBossList");
    wait(50);
    open("GrabBossList");
    wait(.5);
    EXPECT_FALSE(sees("后刷新"));
}

TEST_F(GrabBoss, FromItsDoorToItsReward) {
    enterMainScreen();
    runs(900);
    open(GrabBossEnterData{});
    wait(.3);
    tap("进入活动");
    wait(2);
    ASSERT_TRUE(isThere());
    std::int64_t merit = the<RoleManager>().getProp(RoleProp::gangMoney);
    // Shortens the fight on the server instead of waiting for 900 seconds. The merit is read
    // before, because the window must tell just what has been added.
    server().player()->data<PracticeFight>().secondsLeft = 2;
    wait(4);
    EXPECT_TRUE(isOpen(GrabBossResultData::key));
    shot("grab-boss-over");
    EXPECT_TRUE(sees(std::to_string(the<RoleManager>().getProp(RoleProp::gangMoney) - merit)))
        << "he has what it tells";
    tap("确定");
    wait(2);
    EXPECT_FALSE(isThere());
    EXPECT_FALSE(isOpen(GrabBossResultData::key));
}

TEST_F(GrabBoss, ItsEndTellsWhoWonAndLeadsOut) {
    goThere();
    ASSERT_TRUE(isThere());
    GrabBossResultData result;
    // The guilds stand in the order of their rank, so the second name is the second place.
    result.gangInfoList = {"云天盟", "破军堂"};
    result.gangRankIndex = 1, result.extraPrizeIndex = 1, result.personalRankIndex = 1;
    open(result);
    wait(.3);
    EXPECT_TRUE(sees("第二名：破军堂"));
    EXPECT_TRUE(sees("540")) << "merit of the guild and his own in one cell, at the guild's rate";
    shot("grab-boss-result");
    close(GrabBossResultData::key);
    result.gangRankIndex = 4, result.personalRankIndex = 0;
    open(result);
    wait(.3);
    EXPECT_TRUE(sees("120"));
    EXPECT_FALSE(sees("540"));
    // The table still has its 300 after two results were added up and shown, so the sums must not
    // be written into the table's own rewards.
    EXPECT_EQ(require<GrabBossConfig>().find(1)->gangRankPrize[0][0].count, 300);
    tap("确定");
    wait(2);
    EXPECT_FALSE(isThere());
}

} // namespace
} // namespace zk
