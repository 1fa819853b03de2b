/*
 * Opens the screens over a copy with made-up data, then taps and waits to check what they show,
 * when they close and which callbacks they run. The callbacks from call() write their names into
 * one list; told() compares that list and empties it, so it speaks of what happened since the last
 * told(), and told({}) means that nothing did. Waits mostly end a little before or after a
 * countdown changes, so that both sides of the change are seen. Where a screen waits for the
 * server, the test pushes the answer.
 */
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "module/common/UIUtilWidgets.h"
#include "module/util/GameUtil.h"
#include "practice/People.h"
#include "state/copy/CopyManager.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The screens over a copy: death, countdowns and the result.
class CopyScreens : public PlayerTest {
protected:
    CopyScreens() {
        enterGame();
        wait(.5);
    }
    // Death by a player's hand with two ways back. The order of reliveList matters: the second
    // choice is the one taken when the time is over.
    ReliveData choices() {
        return {.leftTime = 20,
                .timeTxt = "20秒后自动复活",
                .killTxt = "击杀者：#0cd411玩家.#f4390d风清扬",
                .hatredInfo = {.playerId = practicePersonId(7), .name = "风清扬"},
                .reliveList = {{.btnTxt = "原地复活",
                                .reliveFunc = call("here"),
                                .txtMap = {{.text = "20 ", .color = "4e6070"},
                                           {.file = GameUtil::getPropIcon(107)},
                                           {.text = " 优先消耗绑元", .color = "0d773f"}}},
                               {.btnTxt = "入口复活", .reliveFunc = call("entrance")}}};
    }
    Callback<void()> call(std::string name) {
        return {&calls, [this, name] { calls.list.push_back(name); }};
    }
    void told(std::vector<std::string> expected) {
        EXPECT_EQ(calls.list, expected);
        calls.list.clear();
    }
    bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }
    struct Calls : Object {
        std::vector<std::string> list;
    };
    // Members are initialised in the order they are written, so calls has to stay above held. The
    // reference alone keeps nothing alive; held does, for as long as the fixture lives.
    Calls& calls = *new Calls;
    Ref<Calls> held{&calls};
};

TEST_F(CopyScreens, ReviveByChoice) {
    open(choices());
    shot("relive");
    tap("加为仇人");
    shot("relive-blacklist");
    tap("确定");
    wait(.2);
    EXPECT_TRUE(the<FriendManager>().isBlackFriendList(practicePersonId(7)));
    tap("原地复活");
    told({"here"});
    EXPECT_TRUE(isOpen("Relive")) << "until the server answers";
    push(GCPlayerReliveRsp{});
    EXPECT_FALSE(isOpen("Relive"));
    // 30 seconds outlast the leftTime of 20, so a countdown that still ran after the revival would
    // add a call here.
    wait(30);
    told({});

    ReliveData data = choices();
    data.hatredInfo.playerId = practicePersonId(8);
    open(data);
    tap("加为仇人");
    // The question is still open when the relive panel goes away, and its answer must not depend
    // on that panel.
    push(GCPlayerReliveRsp{});
    tap("确定");
    wait(.2);
    EXPECT_TRUE(the<FriendManager>().isBlackFriendList(practicePersonId(8))) << "also once he lives again";
}

TEST_F(CopyScreens, ReviveWhenTheTimeIsOver) {
    ReliveData data = choices();
    data.hatredInfo = {};
    data.leftTime = 6;
    data.reliveList[1].btnGray = true;
    data.reliveList[1].greyTime = 5;
    data.reliveList[1].txtMap = {{.text = "复活疲劳中"}};
    open(data);
    EXPECT_FALSE(sees("加为仇人")) << "only for players";
    // 6 - 4.5 = 1.5 seconds are left and shown as 2, and the greyTime of 5 still holds the button.
    // At 5.5 the button is free and its text gone; at 6.5 the entrance has been taken unasked.
    wait(4.5);
    EXPECT_TRUE(sees("2秒后自动复活"));
    EXPECT_TRUE(find("入口复活")->parent()->isGrey());
    wait(1);
    EXPECT_FALSE(find("入口复活")->parent()->isGrey());
    EXPECT_FALSE(sees("复活疲劳中"));
    told({});
    wait(1);
    told({"entrance"});
    EXPECT_FALSE(isOpen("Relive"));

    // With uiType 1 the panel calls its own reliveFunc and needs no list of choices. At 2.5 of 3
    // seconds it shows the last half as 1; at 3.5 it has called and closed.
    open(ReliveData{.leftTime = 3, .uiType = 1, .reliveFunc = call("forced")});
    EXPECT_TRUE(sees("退出地图倒计时"));
    shot("relive-forced");
    wait(2.5);
    EXPECT_TRUE(sees("1"));
    told({});
    wait(1);
    told({"forced"});
    EXPECT_FALSE(isOpen("Relive"));

    open(ReliveData{.leftTime = 1, .uiType = 1}); // nothing to call
    wait(1.5);
    EXPECT_FALSE(isOpen("Relive"));
}

TEST_F(CopyScreens, FightCountdowns) {
    // A time of 0 leaves the length to the mode: 3 seconds for waitStart, 9 for leftTime. calls
    // holds the seconds left that the callback was given; waitStart2 reports 2, 1 and 0, the
    // others just the 0.
    struct Case {
        const char* mode;
        int time;
        double lasts;
        std::vector<std::string> calls;
    } cases[] = {{"waitStart", 12, 12, {"0"}}, {"waitStart", 0, 3, {"0"}}, {"waitStart2", 0, 3, {"2", "1", "0"}},
                 {"waitStart3", 0, 3, {"0"}},  {"leftTime", 0, 9, {"0"}},  {"startCollect", 10, 10, {"0"}},
                 {"leftTime2", 10, 10, {"0"}}, {"waitRelive", 0, 3, {"0"}}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.mode);
        open(FightWaitData{.funcName = c.mode,
                           .time = c.time,
                           .callback = {&calls, [this](int left) { calls.list.push_back(std::to_string(left)); }},
                           .selfLife = 3,
                           .otherLife = 5});
        wait(.5);
        shot(std::string("fight-") + c.mode);
        // With the half second above this ends 0.5 before the countdown does, and the next wait
        // 0.5 after it: for 12 seconds at 11.5 and 12.5.
        wait(c.lasts - 1);
        EXPECT_TRUE(isOpen("FightWait"));
        wait(1);
        EXPECT_FALSE(isOpen("FightWait"));
        told(c.calls);
    }
    open(FightWaitData{.funcName = "startCollect"}); // until somebody closes it
    wait(60);
    EXPECT_TRUE(isOpen("FightWait"));
}

TEST_F(CopyScreens, WhoIsCalledMayCountAnew) {
    // The callback closes its own panel and opens another under the same key. The end of the first
    // countdown must not take the new panel with it: at 3 seconds that one has run 1 of its 5.
    open(FightWaitData{.funcName = "waitStart", .time = 2, .callback = {&calls, [this] {
                                                                            close("FightWait");
                                                                            open(FightWaitData{.funcName = "leftTime",
                                                                                               .time = 5});
                                                                        }}});
    wait(3);
    EXPECT_TRUE(isOpen("FightWait"));
    EXPECT_TRUE(sees("剩余时间"));
}

TEST_F(CopyScreens, ResultRunsWhatItsOpenerGave) {
    CopyOverData data{.funcName = "createPanel2",
                      .leftClick = CopyOverData::Click{.txt = "挑战下一关", .func = call("next"), .noCloseFunc = true},
                      .rightClick = CopyOverData::Click{.txt = "退出副本", .func = call("out")},
                      .timeFunc = {.func = call("time")},
                      .leftTime = 5,
                      .closeFunc = call("closed")};
    open(data);
    // Taps right after the opening are swallowed, at this spot as on a button; 0.7 seconds later a
    // tap on the same spot closes the panel.
    tapAt({640, 30});
    tap("退出副本");
    EXPECT_TRUE(isOpen("CopyOver")) << "not at once";
    told({});
    wait(.7);
    tapAt({640, 30});
    told({"closed"});
    EXPECT_FALSE(isOpen("CopyOver"));

    auto again = [&] { open(data), wait(.7); };
    again();
    tap("挑战下一关");
    // noCloseFunc keeps closeFunc from running after "next". The right button lacks it and gives
    // "out", then "closed".
    told({"next"});
    again();
    tap("退出副本");
    told({"out", "closed"});
    again();
    the<EventManager>().dispatchEvent(EventName::GUIDE_CLOSE_COPY_OVER_MODULE);
    told({"closed"});
    again();
    // 0.7 + 4 = 4.7 of 5 seconds leave 0.3, shown as 1. At 5.2 timeFunc has run, then closeFunc,
    // and ten seconds more bring no second call.
    wait(4);
    EXPECT_TRUE(sees("1秒后自动关闭"));
    wait(.5);
    told({"time", "closed"});
    EXPECT_FALSE(isOpen("CopyOver"));
    wait(10);
    told({});
}

TEST_F(CopyScreens, ATapOnWhatWasWonTellsWhatItIs) {
    constexpr ItemId Potion = 0x20010001, Rune = 0x20500101;
    open(CopyOverData{.funcName = "createPanel2",
                      .closeFunc = call("closed"),
                      .itemList = {{Potion, 5, 1}, {Potion, 5, 1}, {Rune, 1, 0}}});
    wait(1.2);
    // 530 hits a potion and 750 the rune, which open different tips. Neither tap may count as one
    // beside the items, or the panel would close and run closeFunc.
    for (auto [x, tips] : {std::pair{530.f, "PropTips"}, {750.f, "RubbleTipsPop"}}) {
        tapAt({x, 338});
        EXPECT_TRUE(isOpen(tips) && isOpen("CopyOver")) << tips;
        close(tips);
    }
    tapAt({640, 30});
    told({"closed"});
}

TEST_F(CopyScreens, Layouts) {
    constexpr ItemId Rune = 0x20500101;
    std::vector<Reward> some{{0x20010001, 5, 1}, {0x20030001, 2, 0}, {0x20010002, 30, 1}};
    CopyOverData::Fighter fighter{UIUtil::getPlayerCareerIcon(1), "风清扬", "#15e83d杀3 #e61616死1 #f5a408助5"};
    // One record serves the whole set of layouts, and each shows its own part of it. Designated
    // initialisers must follow the order in which the fields are declared. The empty second rival
    // is a vacant place that a list of fighters has to bear.
    CopyOverData data{.leftClick = CopyOverData::Click{.txt = "确定"},
                      .rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                      .leftTime = 10,
                      .firstItems = {some[0]},
                      .teamItems = {some[1]},
                      .itemList = {some[0], some[1], some[2], {Rune, 1, 0}},
                      .textMap = {{.text = "获得经验：1.20万"}},
                      .textMap2 = {{.text = "将自动拾取掉落的物品", .size = 20, .color = "dd1c1c"}},
                      .text = "第三回合",
                      .tipsTxt = "#f5a408再胜一场即可晋级",
                      .reasonTxt = "对手剩余生命较多",
                      .passTxt = "第12层",
                      .file = "word/fubendating_tiaozhnashibai.png",
                      .files = {{1, "word/kuafu_zi_huosheng.png"}, {2, "word/kuafu_zi_zhanbai.png"}},
                      .star = 2,
                      .rank = 3,
                      .score = 1200,
                      .point = 80,
                      .floor = 9,
                      .integral = 50,
                      .bossHpRate = 12.5,
                      .gangName = "天下盟",
                      .playerName = "风清扬",
                      .roomName = "长安",
                      .wave = 3,
                      .life = 3,
                      .skillName = "剑圣",
                      .nextText = "下个称号：",
                      .count = 5,
                      .team2 = {{.roleName = "风清扬", .level = 90}, {.roleName = "令狐", .level = 88}},
                      .team4 = {{.roleName = "莫大", .level = 70}, {.roleName = "定逸", .level = 71}},
                      .isWin = true,
                      .teamerList = {fighter, fighter, fighter},
                      .rivalList = {fighter, {}, fighter}};
    // hidden may be left out of a case, thanks to its {}. Texts are matched by parts: the reason
    // 对手剩余生命较多 itself contains 剩余生命, so createGoldBattleLose forbids that label together with its
    // colon.
    struct Case {
        const char* layout;
        std::vector<const char*> shown, hidden{};
    } cases[] = {
        {"createWinPanel14", {"获得经验", "自动拾取", "首通", "队伍"}, {"获得奖励"}},
        {"createWinPanel11", {"获得经验", "自动拾取"}, {"首通"}},
        {"createLosePanel14", {"获得经验", "强化装备"}, {"首通"}},
        {"createLosePanel15", {"获得经验", "强化装备"}, {"首通"}},
        {"createPanel2", {"获得奖励", "首通"}, {"获得经验"}},
        {"createPanel3", {"剑圣", "获得奖励"}},
        {"createPanel4", {"本次通关：第12层", "获得奖励"}},
        {"createPanel5", {"获得奖励"}},
        {"createPanel6", {"到达第9层", "个人积分:1200"}},
        {"createPanel7", {"天下盟", "盟主：风清扬", "排名：3"}},
        {"createPanel8", {"长安", "1200"}},
        {"createPanel9", {"下个称号", "剑圣"}},
        {"createPanel10", {"获胜", "战败", "第三回合"}},
        {"createFailPanel", {"挑战失败"}, {"首通"}},
        {"createFailPanel2", {"强化装备", "获得积分：50", "12.5%"}},
        {"createPaneQuesttion", {"我的积分：80", "我的排名：3"}},
        {"createPanelDigTreasuer", {"获得奖励"}},
        {"create2v4AllOverReward", {"5场", "1200"}},
        {"create2v4OverReward", {"1200", "令狐", "定逸", "获胜"}},
        {"createGoldBattleWin", {"第三回合", "再胜一场", "剩余生命"}, {"对手剩余"}},
        {"createGoldBattleLose", {"第三回合", "对手剩余"}, {"剩余生命："}},
        {"createServerBattle", {"第三回合", "首通"}},
        {"createPeakBattle", {"己方", "敌方", "风清扬", "首通"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.layout);
        data.funcName = c.layout;
        open(data);
        wait(1.2);
        for (const char* text : c.shown) EXPECT_TRUE(sees(text)) << text;
        for (const char* text : c.hidden) EXPECT_FALSE(sees(text)) << text;
        shot(std::string("over-") + c.layout);
        close("CopyOver");
    }
    // With no rewards and no texts the title must be the last text on the screen, with no headings
    // of empty rows after it.
    open(CopyOverData{.funcName = "createWinPanel14"}); // nothing to show
    wait(1);
    EXPECT_EQ(texts().back(), "挑战成功");
}

TEST_F(CopyScreens, WhoGoesToBecomeStrongerIsNotCalledAway) {
    standIn({"Forge"});
    open(CopyOverData{.funcName = "createFailPanel2", .leftTime = 10, .closeFunc = call("leave")});
    wait(1);
    // Choosing the forge closes the result and runs closeFunc at once, 1 second into the 10, not
    // when the countdown ends.
    tap("强化装备");
    EXPECT_TRUE(isOpen("Forge"));
    EXPECT_FALSE(isOpen("CopyOver"));
    told({"leave"});
}

} // namespace
} // namespace zk
