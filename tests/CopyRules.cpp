/*
 * Checks the rules of copies from death to departure: the ways to revive, what a result says, when
 * it shows and who may enter. The tests push server messages or change the practice server's
 * player, then read the screen, the requests sent and the current processor. Several enter a scene
 * first, since rules() asks for the processor that is current at the call. global() hands back the
 * shared Processor0, into which two tests put made-up settings.
 */
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "module/modules/CopyModule/processor/Processor0.h"
#include "practice/PracticeServer.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/ChatManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Field = 1002, Trial = 2201, Story = 2401;

class CopyRules : public PlayerTest {
protected:
    CopyRules() {
        enterGame();
        wait(.5);
    }
    void go(int scene) {
        the<CopySceneManager>().checkAndEnterScene({.worldId = scene});
        wait(.5);
    }
    // The server's player loses his life before the notice is pushed, so that both sides take him
    // for dead; the notice carries the killer's name for the panel and the chat.
    void killHero() {
        the<HangupManager>().setHangup(false);
        server().player()->setProp(1, 0);
        push(GCPlayerDeadNotify{"1001", "山魈王", 68});
    }
    bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }
    // The cast to a reference throws std::bad_cast on a processor of another kind, so a wrong
    // set-up ends the test here.
    BaseProcessor& rules() { return dynamic_cast<BaseProcessor&>(*the<CopyManager>().getCurProcessor()); }
    Processor0& global() { return dynamic_cast<Processor0&>(*the<CopyManager>().getProcessor0()); }
    Hero& hero() { return *the<WorldManager>().getHero(); }
};

// So nobody is called to a place that refuses him.
TEST_F(CopyRules, FunctionsOpenWithTheCopiesBehindThem) {
    // Pairs of function id and copy id. The level limit of the function must equal the level of
    // its copy, so a change to one table needs the other.
    const std::pair<int, int> Places[] = {{76, 2501},    {77, 2511},     {78, 3301},     {79, 2401},      {80, 2711},
                                          {81, 3501},    {137102, 3101}, {137103, 2101}, {137402, Trial}, {379, 2019},
                                          {384, 105108}, {393, 118101},  {450, 3401},    {460, 105053},   {461, 105054},
                                          {482, 2701},   {515, 3001},    {536, 5005},    {568, 105049}};
    for (auto [function, copyId] : Places) {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(copyId);
        ASSERT_TRUE(copy) << copyId;
        EXPECT_EQ(the<FuncManager>().getFuncCfg(function)->limit, copy->level) << copy->name;
    }
}

TEST_F(CopyRules, DeadAndBack) {
    go(Field);
    open("Main");
    killHero();
    EXPECT_TRUE(hero().isDeath());
    EXPECT_TRUE(sees("击杀者：怪物.山魈王"));
    EXPECT_NE(the<ChatManager>().getSysLines().back().find("山魈王"), std::string::npos);
    wait(.5);
    shot("relive-in-field");
    tap("入口复活");
    wait(.5);
    EXPECT_EQ(last<CGPlayerReliveReq>().flag, ReliveWay::Entrance);
    EXPECT_FALSE(isOpen("Relive"));
    EXPECT_FALSE(hero().isDeath());
    EXPECT_GT(hero().getHp(), 0);

    killHero();
    forgetSent();
    // The Ref keeps the button alive should the first tap remove it, so that both taps go to the
    // same node.
    Ref<Node> here = find("原地复活");
    tap(here.get());
    tap(here.get());
    wait(.5);
    EXPECT_EQ(sent<CGPlayerReliveReq>(), 1) << "he pays once";
}

TEST_F(CopyRules, RevivalByItself) {
    go(Field);
    the<SettingManager>().setChange(SettingManager::autoRelive, true);
    killHero();
    EXPECT_TRUE(sees("复活倒计时"));
    wait(5.5);
    EXPECT_EQ(last<CGPlayerReliveReq>().flag, ReliveWay::Here);
    EXPECT_FALSE(hero().isDeath());

    // Without the means to pay he is asked, and led to the recharge.
    push(GCPlayerDataUpdata{{}, {{RoleProp::gold, 20}, {RoleProp::bindGold, 0}, {RoleProp::reviveCount, 0}}});
    // 20 gold, no bound gold and no free revival are too little. Further down a reviveCount of 1
    // is enough with the same 20 gold.
    EXPECT_EQ(rules().canAutoRelive(), 0);
    forgetSent();
    killHero();
    tap("原地复活");
    wait(.2);
    EXPECT_TRUE(sees("元宝不足，请先充值"));
    EXPECT_EQ(sent<CGPlayerReliveReq>(), 0);
    wait(20.5);
    EXPECT_EQ(last<CGPlayerReliveReq>().flag, ReliveWay::Entrance) << "when the time is over";
    push(GCPlayerDataUpdata{{}, {{RoleProp::reviveCount, 1}}});
    EXPECT_EQ(rules().canAutoRelive(), 1);
}

// The connection broke while he lay there, and the request to come back was lost.
TEST_F(CopyRules, DeadPlayersFindAWayBack) {
    server().player()->setProp(1, 0);
    wait(.2);
    // No death notice is pushed here, so the client has to find out on entering the scene that he
    // is dead.
    push(GCEnterSceneRsp{.sceneId = Field});
    EXPECT_TRUE(hero().isDeath());
    tap("入口复活");
    wait(.2);
    EXPECT_FALSE(hero().isDeath());
    EXPECT_FALSE(isOpen("Relive"));
}

TEST_F(CopyRules, KillersAreNamed) {
    const PlayerId player = "4294968001";
    // The player's id 4294968001 lies above 2^32 (4294967296), the monster's 1001 far below. The
    // first is handed on in hatredInfo, the second leaves it without an id.
    EXPECT_EQ(rules().getReliveData({player, "风轻扬"}).hatredInfo.playerId, player);
    EXPECT_EQ(rules().getReliveData({player, "风轻扬"}).killTxt, "击杀者：#0cd411玩家.#f4390d风轻扬");
    EXPECT_EQ(rules().getReliveData({}).killTxt, "击杀者：#0cd411怪物");
    EXPECT_EQ(rules().getReliveData({"1001", "山魈王"}).hatredInfo.playerId, "");
}

TEST_F(CopyRules, CopyIsPassedAndLeft) {
    ASSERT_TRUE(the<CopySceneManager>().checkAndEnterScene({.worldId = Story, .selectData = {.autoAttack = true}}));
    // Looks once a second for up to 120 seconds; if no result has come by then, the assertion
    // below fails.
    for (int i = 0; i < 120 && !isOpen("CopyOver"); ++i) wait(1);
    ASSERT_TRUE(sees("挑战成功"));
    wait(1);
    shot("over-story");
    tap("确定");
    EXPECT_FALSE(isOpen("CopyOver"));
}

TEST_F(CopyRules, WhatAResultTells) {
    constexpr ItemId Exp = 0xA0400001, Tael = 0xA0300001, Potion = 0x20010001;
    GCCopyResultNotify passed{.result = 1, .star = 2, .exp = 9000, .rewardAttrs = {{RoleProp::tael, 5}}};
    passed.rewardItems = {{Exp, 1000, 1}, {Potion, 2, 1}, {Potion, 3, 1}, {Tael, 7, 1}};
    passed.firstRewardItems = {{Potion, 9, 1}};
    // Must come before getResultData, which adds these finds to the reward and uses them up. The
    // potions become 1 + 2 + 3 = 6 in one entry, the experience 9000 + 1000 + 2345 = 12345, shown
    // as 1.23万, and the tael 5 + 7 = 12. Experience and tael turn into text, which leaves one item
    // in the list.
    rules().setPickItems(GCCopyPickItemInfoRsp{{{Potion, 1, 1}}, 2345});
    CopyOverData over = rules().getResultData(passed);
    EXPECT_EQ(over.funcName, "createWinPanel14");
    ASSERT_EQ(over.itemList.size(), 1u);
    EXPECT_EQ(over.itemList[0].count, 6);
    ASSERT_EQ(over.firstItems.size(), 1u) << "marked as won for the first time";
    ASSERT_EQ(over.textMap.size(), 6u);
    EXPECT_EQ(over.textMap[2].text, "1.23万");
    EXPECT_EQ(over.textMap[5].text, "12");
    EXPECT_FALSE(rules().getPickData());

    over = rules().getResultData({.result = 2, .rewardItems = {{Potion, 2, 1}}});
    EXPECT_EQ(over.funcName, "createLosePanel14");
    EXPECT_TRUE(over.itemList.empty() && over.textMap.empty());
    EXPECT_EQ(BaseProcessor::getShowNum(9999), "9999");
    EXPECT_EQ(BaseProcessor::getShowNum(123456789), "1.23亿");
}

// When the result shows and when the player is out, by type of copy.
TEST_F(CopyRules, EndOfACopy) {
    // By openResult: 1 shows the result at once; 2 leaves after the stay of 3 seconds and one
    // more, or after 1 when result is 0 and param 1; 3 does nothing by itself; 4 leaves after 1
    // and shows the panel for result 2 but not for 1; 0 leaves after 3 + 1 = 4 and keeps the
    // result for the next scene.
    struct Case {
        int openResult, result, param, stay;
        bool atOnce, later;
        int outAfter; // seconds, 0 never
    } cases[] = {
        {1, 1, 0, 0, true, false, 0},  {2, 1, 0, 3, false, false, 4}, {2, 0, 1, 3, false, false, 1},
        {3, 1, 0, 3, false, false, 0}, {4, 1, 0, 3, false, false, 1}, {4, 2, 0, 3, true, false, 1},
        {0, 1, 0, 3, false, true, 4},
    };
    server().silent = true;
    for (const Case& c : cases) {
        SCOPED_TRACE(format("openResult %d, result %d", c.openResult, c.result));
        push(GCEnterSceneRsp{.sceneId = Trial});
        ASSERT_EQ(rules().getCurCopyId(), Trial);
        CopyTypeConfig type{.openResult = c.openResult};
        // A copy, so that the changed leaving time does not touch the scene table. delayLeaveTime
        // counts milliseconds: 3 becomes 3000.
        WorldConfig scene = *rules().getCurSceneCfg();
        scene.delayLeaveTime = c.stay * 1000;
        global().setCurTypeCfg(&type);
        global().setCurCopyType(CopyDef::BattleField);
        global().setCurSceneCfg(&scene);
        forgetSent();
        push(GCCopyResultNotify{.copyId = Trial, .result = c.result, .param = c.param});
        EXPECT_EQ(isOpen("CopyOver"), c.atOnce);
        close("CopyOver");
        for (int second = 1; second <= 6; ++second) {
            wait(1);
            EXPECT_EQ(sent<CGExitCopyReq>() > 0, c.outAfter && second >= c.outAfter) << second;
        }
        push(GCEnterSceneRsp{.sceneId = CopyDef::RoastID});
        EXPECT_EQ(isOpen("CopyOver"), c.later);
        close("CopyOver");
    }
}

TEST_F(CopyRules, LeavingAsksFirst) {
    go(Trial);
    forgetSent();
    rules().doExitCopy();
    tap("取消");
    EXPECT_EQ(sent<CGExitCopyReq>(), 0);
    rules().doExitCopy();
    tap("确定");
    EXPECT_EQ(last<CGExitCopyReq>().copyId, Trial);
}

TEST_F(CopyRules, EntriesThatAreUsedUp) {
    CopyConfig copy{.copyId = Trial, .times = 3, .ticket = {{0x20010001, 9999}}};
    push(GCPlayerDataUpdata{{}, {{RoleProp::vipLevel, 0}}});
    for (auto [used, may] : {std::pair{3, true}, {4, false}}) {
        // With VIP at 0 he may enter 3 + 1 bought = 4 times, so 3 used leave one and 4 leave none.
        // Further down times = 0 lifts the limit although 4 are used.
        push(GCUpdateCopyDataNotify{{{Trial, {.times = used, .buyTimes = 1}}}});
        EXPECT_EQ(rules().checkEnterCount(copy, false), may) << used;
    }
    EXPECT_FALSE(rules().checkEnterTicket(copy, true));
    EXPECT_TRUE(sees("入场券不足"));
    copy.times = 0;
    EXPECT_TRUE(rules().checkEnterCount(copy, false));
    copy.level = 30000;
    EXPECT_FALSE(rules().checkEnterLevel(copy, false));
}

TEST_F(CopyRules, AutoFightComesBack) {
    go(Field);
    CopyTypeConfig type{.hangupValue = 1};
    global().setCurTypeCfg(&type);
    the<HangupManager>().setHangup(true);
    the<HangupManager>().setHangup(false);
    // A hangupValue of 1 brings the fighting back about a minute after it was switched off: still
    // off at 55 seconds, on again at 61.
    wait(55);
    EXPECT_FALSE(the<HangupManager>().getHangup());
    wait(6);
    EXPECT_TRUE(the<HangupManager>().getHangup());
    // type lives on this stack frame, so its address is taken back before the test returns.
    global().setCurTypeCfg(nullptr);
}

} // namespace
} // namespace zk
