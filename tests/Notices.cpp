/*
 * Checks when windows that come by themselves may open: not over a window in use, not while the
 * player is being led, and not once their reason is gone. The tests cause them by pushing server
 * messages, raising the role's level or queueing a module, then let time pass and look at which
 * windows are open. Since the rules are about time, the waits are chosen to fall just before or
 * after a limit.
 */
#include "core/Tables.h"
#include "engine/Scene.h"
#include "loaddata/Achievement.h"
#include "loaddata/Bag.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Love.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/manager/Busy.h"
#include "module/manager/ByItself.h"
#include "module/manager/NewFunctionManager.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Benefit.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Love.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "support/PlayerTest.h"
#include "tables/Guide.h"

namespace zk {
namespace {

// What comes by itself.
class Notices : public PlayerTest {
protected:
    void raise(std::string text) { the<ElevateTipsManager>().pushGrowUpType({.type = 1, .text = std::move(text)}); }
    bool isGuided(int guide) const { return the<GuideManager>().getGuideMap().contains(guide); }
    // A role at level 1 that only this guide waits for.
    void begin(int guide) {
        // The other guides lose their condition before the role is created, so none of them can
        // start and get in the way.
        for (auto& [id, row] : require<GuideConfig>())
            if (id.number != guide) row.begin.reset();
        createRole();
        ASSERT_TRUE(comes([&] { return isOpen("Main"); }, 20));
    }
    // Gives experience in portions of 20000 until the level is reached. A role that is already
    // there gets nothing, so repeated calls do no harm.
    void rise(int level) {
        while (server().player()->role.level < level) practiceGainExp(*server().player(), 20000, 0);
    }
};

TEST_F(Notices, TheirTimeRestsWhileSomethingCoversThem) {
    enterMainScreen();
    raise("坐骑可以进阶了");
    wait(2);
    ASSERT_TRUE(sees("坐骑可以进阶了"));
    open("Setting");
    // Longer than the notice's whole 12 seconds, so it would be gone if its time ran while
    // covered.
    wait(20);
    close("Setting");
    EXPECT_TRUE(sees("坐骑可以进阶了")) << "he hasn't had the time to read it";
    open(CopyContiPopTipsData{.titleStr = "符石塔"}); // in the same place
    wait(20);
    close(CopyContiPopTipsData::key);
    EXPECT_TRUE(sees("坐骑可以进阶了"));
    // With the 2 seconds before the first window this makes 11.4 of 12, so the notice is still
    // there; one more second takes it past the end.
    wait(9.4);
    EXPECT_TRUE(isOpen(TipsGrowUpData::key));
    wait(1);
    EXPECT_FALSE(isOpen(TipsGrowUpData::key)) << "12 seconds in all";
}

TEST_F(Notices, AGuideWaitsForTheWindowThatHeUsesButNotForEver) {
    constexpr int Boss = 136009;
    begin(Boss);
    rise(50);
    // Used as a repeated check: each call also closes the windows that came up by themselves,
    // since they would keep the player from being free.
    auto isFree = [&] {
        for (std::string_view talk : {"TaskTalk", "FirstReward", "OriginGet", "ItemRareTips", "LoginGift"}) close(talk);
        return !the<NewFunctionManager>().isShowing() && isPlayerFree();
    };
    ASSERT_TRUE(comes(isFree, 20));
    open("Setting");
    // Thirty seconds with a tap every two. The taps are what counts as use, so the guide has to
    // keep waiting.
    for (int i = 0; i < 15; ++i) {
        wait(2);
        tapAt(the<Scene>().centre());
        EXPECT_FALSE(isGuided(Boss)) << "he still uses it";
    }
    // Closes the talk before looking, because it could otherwise hold the guide up; the value
    // after the comma is the answer.
    auto isLedOn = [&] { return close("TaskTalk"), isGuided(Boss); };
    EXPECT_TRUE(comes(isLedOn, 25)) << "he has left it alone";
}

TEST_F(Notices, WhatIsOverBeforeItsTurnDoesNotCome) {
    enterMainScreen();
    constexpr int Achievement = 134006;
    // Holds back both the queued advertisement and the achievement until their reasons have been
    // removed below.
    open("Setting");
    the<UIManager>().pushWaitingOpenModule(AdTipsData::key, AdTipsData{.type = "showFirstGiftAd"});
    push(GCAchievementNotify{{{Achievement, AchievementState::kFinished, 1}}});
    wait(2);
    // A reference to the server's own data, so the recharge stays recorded there as well as being
    // pushed to the client.
    auto& recharged = server().player()->data<GCGetFirstAwardDataRsp>();
    recharged.firstAwardFlag[1].curRecharge = 600;
    push(recharged);
    push(GCGetAchievementPrizeRsp{Achievement});
    close("Setting");
    EXPECT_FALSE(comes([&] { return sees("首充豪礼") || isOpen(AchievementTipsData::key); }, 60));
}

// Who reaches the level of its news in the middle of a battle.
TEST_F(Notices, NobodyIsToldOfABattleThatHeIsIn) {
    constexpr int Battle = 5004, Siege = 5051, Town = 1001;
    enterMainScreen(5.5, Battle);
    ASSERT_EQ(the<RoleManager>().getCopyType(), CopyDef::BattleField);
    // News of the very battle the role is in. Leaving for the town must not bring it up afterwards
    // either.
    push(GCCopyActivityStateNotify{{{Battle, 900}}});
    server().player()->setProp(RoleProp::level, 95);
    wait(3);
    EXPECT_FALSE(isOpen(CopyActivityPopData::key));
    practiceEnterScene(*server().player(), Town, 0);
    EXPECT_FALSE(comes([&] { return isOpen(CopyActivityPopData::key); }, 10));
    // Shows that the silence before had to do with that battle: news of another one does open the
    // window at the same level.
    push(GCCopyActivityStateNotify{{{Siege, 900}}});
    EXPECT_TRUE(comes([&] { return isOpen(CopyActivityPopData::key); }, 10)) << "another one";
}

TEST_F(Notices, AProposalWaitsForTheEndOfAResult) {
    enterMainScreen();
    open(CopyOverData{.funcName = "createGoldBattleWin"});
    push(GCProposeMarriageNotify{"77", "花想容", 2, "一生一世"});
    wait(3);
    EXPECT_FALSE(isOpen(BeMarryData::key));
    close(CopyOverData::key);
    ASSERT_TRUE(comes([&] { return isOpen(BeMarryData::key); }, 3));
    // The proposal came from 77, so a marriage to 78 makes it void: the window closes and the
    // answer 0 is sent.
    server().player()->setProp(RoleProp::marryPlayerId, 78);
    wait(.2);
    EXPECT_FALSE(isOpen(BeMarryData::key)) << "he has married somebody else";
    EXPECT_EQ(last<CGProposeMarriageEchoReq>().echo, 0);
}

// The thickest minutes of a new role.
TEST_F(Notices, ComeOneAfterTheOtherWhileHeRises) {
    begin(136009);
    std::set<std::string> before, told;
    for (int second = 0; second < 150; ++second) {
        // The level aimed at rises by one every five seconds: 35 at the start, 45 after 50
        // seconds, and 60 from 125 seconds on.
        if (second % 5 == 0) rise(std::min(60, 35 + second / 5));
        // True for the last five seconds of every twenty, so there are both free stretches and
        // interrupted ones.
        bool uses = second % 20 > 14; // a window of his own
        if (uses) open("Setting");
        else close("Setting");
        for (std::string_view window : {"TaskTalk", "FirstReward", "OriginGet", "ItemRareTips", "LoginGift"})
            close(window);
        for (int quarter = 0; quarter < 4; ++quarter) {
            // Read before the windows are listed, to tell whether he was being led when a new one
            // turned up.
            bool wasLed = isPlayerLed();
            std::set<std::string> now;
            for (const std::string& key : the<ModuleManager>().openModules()) {
                ByItself kind = comesAs(key);
                // These two kinds are left out of the count, so they may stand beside a notice.
                if (kind == ByItself::No || kind == ByItself::Card) continue;
                now.insert(key);
                // A window is judged when it first appears; one that was already open a quarter of
                // a second ago isn't judged again.
                if (before.contains(key)) continue;
                told.insert(key);
                // The first quarter is let off, because his window was opened just before it.
                EXPECT_FALSE(uses && quarter) << key << " over his window";
                EXPECT_FALSE(wasLed) << key << " while he is led";
            }
            EXPECT_LE(now.size(), 1u) << testing::PrintToString(now);
            before = now;
            wait(.25);
        }
    }
    // Without this the checks above would also pass if nothing had come at all.
    EXPECT_GT(told.size(), 2u) << testing::PrintToString(told);
    EXPECT_TRUE(the<GuideManager>().isGuideDone(136009) || isGuided(136009));
}

} // namespace
} // namespace zk
