/*
 * Drives the growth systems, titles, fashions and affinity through a practice server and checks
 * what the client shows and what is spent or gained. A test prepares state either in the server's
 * record, followed by a request that fetches it, or by pushing a message that only the client
 * hears. It then taps or sends requests, waits for the answers and compares the managers' figures
 * with those noted before. The order matters: figures for comparison have to be read before the
 * action that changes them.
 */
#include "protocol/Growth.h"

#include "base/Clock.h"
#include "engine/Scene.h"
#include "loaddata/Partner.h"
#include "practice/PracticeServer.h"
#include "protocol/Fashion.h"
#include "protocol/RoleProp.h"
#include "state/growth/FlyUpManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

using namespace zk;

class Growth : public PlayerTest {
protected:
    GrowthSystemManager& growth = the<GrowthSystemManager>();
    // The choice of startsWith has to be made before entering. Level 80 is pushed to the client
    // alone and leaves the server's own record as it was.
    void enter() {
        startsWith({"Bag", "Growth", "Fashion"});
        enterGame();
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 80}}});
        wait(.1);
    }
};

TEST_F(Growth, AdvancesByItselfToTheNextStep) {
    enter();
    constexpr int Mount = GrowthSystemType::E_MOUNT, LastOfItsStep = 20;
    // Steps are ten levels long, so 20 ends the second one and the next success must reach 21. The
    // mount is expected to be the first entry in the list.
    server().player()->data<GCGrowthSystemRsp>().growthDataList.front().level = LastOfItsStep;
    // The record was changed behind the client's back; this request fetches it.
    the<MsgManager>().request(CGGrowthSystemReq{});
    wait(.1);
    open(PetData{1});
    wait(.1);
    shot("growth-mount");
    auto stones = [] { return the<BagManager>().getItemCount(0x20050001); };
    ASSERT_GT(stones(), 30);
    tap("一键进阶");
    // Follows without a wait, so it counts as part of the first tap and the advancing has to go
    // on.
    tap("停止进阶"); // a double tap isn't meant so
    ASSERT_TRUE(comes([&] { return isOpen("UpgradeEffect"); }, 60));
    EXPECT_EQ(growth.getSystemLevel(Mount), LastOfItsStep + 1);
    // Counted while the celebration is open; an attempt made behind it would lower the number
    // within the three seconds.
    int held = stones();
    wait(3);
    EXPECT_EQ(stones(), held) << "nothing is spent behind the celebration";
    close("UpgradeEffect");
    tap("一键进阶");
    EXPECT_TRUE(comes([&] { return stones() < held; }, 5));
    shot("growth-mount-grown");
    open("Setting");
    held = stones();
    wait(3);
    EXPECT_EQ(stones(), held) << "nor behind a window";
}

TEST_F(Growth, TheLastLevelsPromiseNoMorePrizes) {
    enter();
    constexpr int Top = 100;
    // At 99 the blessing still shows as "0/" and the top isn't announced; at 100 it is the other
    // way round.
    for (int level : {Top - 1, Top}) {
        server().player()->data<GCGrowthSystemRsp>().growthDataList.front().level = level;
        the<MsgManager>().request(CGGrowthSystemReq{});
        wait(.1);
        open(PetData{1});
        wait(.1);
        EXPECT_FALSE(sees("星奖励"));
        EXPECT_EQ(sees("0/"), level < Top) << "no blessing leads any further";
        EXPECT_EQ(sees("已满阶"), level == Top);
    }
}

TEST_F(Growth, WhatIsPutOnIsSeenAgain) {
    enter();
    constexpr int Wings = 2, Butterfly = 202;
    auto look = [] { return the<RoleManager>().getProp(RoleProp::wingId); };
    open(PartnerData{Wings});
    wait(.1);
    std::int64_t own = look();
    tap("隐藏形象");
    wait(.1);
    EXPECT_EQ(look(), 0);
    // The new look is requested past the window while the wings are hidden, so the window has to
    // notice by itself that they are visible again.
    the<MsgManager>().request(CGUseGrowthVaryReq{Wings, Butterfly});
    wait(.1);
    EXPECT_NE(look(), 0);
    EXPECT_NE(look(), own);
    // The same tap must hide them a second time. A box that still believed them hidden would show
    // them instead.
    tap("隐藏形象");
    wait(.1);
    EXPECT_EQ(look(), 0) << "the box knows that they were seen";
    tap("出战");
    wait(.1);
    EXPECT_EQ(look(), own);
}

TEST_F(Growth, LevelsTakeTheItemThatThePlayerChooses) {
    enter();
    open(PartnerData{2});
    wait(.1);
    shot("growth-wings");
    EXPECT_TRUE(sees("消耗：仙羽碎羽"));
    ItemId better = 0x20E15203;
    int held = the<BagManager>().getItemCount(better), level = growth.getSystemLevel(2);
    tapAt(the<Scene>().centre() + Point{-54 - 328, -24 - 216}); // the third cell
    EXPECT_TRUE(sees("消耗：仙羽神羽"));
    // One piece goes with each attempt, so as many taps as he holds use them up exactly, and the
    // display falls back to the lesser item.
    for (int i = 0; i < held; ++i) tap("升级"), wait(.2);
    EXPECT_EQ(the<BagManager>().getItemCount(better), 0);
    EXPECT_TRUE(sees("消耗：仙羽碎羽")) << "the next attempt takes what he still has";
    EXPECT_GT(growth.getSystemLevel(2), level);
    // Type 2 is on display; 50 and 777 would give away an answer for type 3 that was drawn into
    // the wrong page.
    push(GCUpgradeGrowthRsp{.growthType = 3, .level = 50, .addBlessing = 777}); // of a system that isn't shown
    EXPECT_FALSE(sees("Lv.50"));
    EXPECT_FALSE(sees("777"));
    open(PartnerData{3});
    close("Partner");
    open(PartnerData{8});
    wait(.1);
    shot("growth-weapon");
}

TEST_F(Growth, ATitleIsWonByItsItemAndWorn) {
    enter();
    auto& titles = the<TitleManager>();
    constexpr ItemId Scroll = 0x20C00002;
    constexpr int Renown = 6;
    server().player()->addItem(Scroll, 2);
    wait(.1);
    // Asks to use both scrolls at once, though one is enough to win the title.
    the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(Scroll), 2);
    wait(.1);
    EXPECT_TRUE(titles.getSeverData(Renown));
    EXPECT_TRUE(titles.checkIsNew(Renown));
    EXPECT_EQ(the<BagManager>().getItemCount(Scroll), 1) << "the second one would bring nothing";
    titles.requestOnorOff(true, Renown);
    wait(.1);
    EXPECT_EQ(titles.getcurAdornType(), Renown);
}

TEST_F(Growth, AffinityIsSmeltedAndConverted) {
    enter();
    auto& affinity = the<FlyUpManager>();
    auto prop = [](int key) { return the<RoleManager>().getProp(key); };
    std::vector<int> places;
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        if (the<BagManager>().getCfg(item->getItemId())->xianYuanExp > 0) places.push_back(pos);
    ASSERT_FALSE(places.empty());
    std::int64_t exp = prop(RoleProp::xianYuanExp), level = prop(RoleProp::xianYuanLevel);
    the<MsgManager>().request(CGItemDevourReq{places});
    wait(.1);
    // Level and experience are joined into one number, because experience may drop when a level is
    // gained: level 10 with 900 makes 1000900, level 11 with 0 makes 1100000.
    EXPECT_GT(prop(RoleProp::xianYuanLevel) * 100000 + prop(RoleProp::xianYuanExp), level * 100000 + exp);
    EXPECT_GT(prop(RoleProp::dailyDevourExp), 0);
    std::int64_t gold = prop(RoleProp::gold);
    // Worked out before converting, since the conversion changes the level and experience it
    // starts from.
    int after = affinity.getExChangeXianYuanLevel(int(prop(RoleProp::xianYuanLevel)), prop(RoleProp::xianYuanExp));
    the<MsgManager>().request(CGXianYuanTranslateReq{FlyUpManager::GOLDID});
    wait(.1);
    EXPECT_EQ(prop(RoleProp::gold), gold + affinity.makeGrowSysData(FlyUpManager::GOLDID).upExp);
    EXPECT_EQ(prop(RoleProp::xianYuanLevel), after);
}

TEST_F(Growth, AffinityCanBeConvertedAfterALostConnectionAndOnANewDay) {
    startsWith({"Growth"});
    open("NetState");
    enterMainScreen();
    open("XianYuan");
    wait(.3);
    cut();
    // Leaves time for the connection to come back before the window, still open, is used again.
    wait(6);
    tap("转换", 2);
    tap("确定");
    wait(.3);
    EXPECT_TRUE(sees("今日剩余次数:  2"));
    // 86400 seconds are one day, after which the conversion just used up is available again.
    the<Clock>().advance(86400);
    wait(2);
    EXPECT_TRUE(sees("今日剩余次数:  3"));
}

TEST_F(Growth, AStepThatWasReachedCanBeTakenAlong) {
    enter();
    // Level 25 lies in the step from 21 to 30, while the form worn is that of the first step.
    push(GCGrowthSystemRsp{{{.type = GrowthSystemType::E_PET, .level = 25, .wearLevel = 1}}});
    open(PetData{GrowthSystemType::E_PET});
    wait(.1);
    Point right = the<Scene>().centre() + Point{5, 36};
    EXPECT_TRUE(sees("已出战"));
    // Two turns lead from the step of level 1 past 11 to 21. Each waits until the page has
    // settled.
    for (int turn = 0; turn < 2; ++turn) tapAt(right), wait(.8);
    shot("growth-pet");
    tap("出战");
    EXPECT_EQ(last<CGSwitchWearLevelReq>().wearLevel, 21);
    push(GCSwitchWearLevelRsp{GrowthSystemType::E_PET, 21});
    EXPECT_TRUE(sees("已出战"));
    // The next page stands for level 31, which a pet of level 25 hasn't reached.
    tapAt(right);
    wait(.8);
    EXPECT_FALSE(sees("出战")) << "the next step can't be taken along yet";
}
