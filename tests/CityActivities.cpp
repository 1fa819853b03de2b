/*
 * Checks the panels of the timed activities and the hours that the practice server keeps for them.
 * Some tests make one panel by hand on a node of its own and feed it with pushed server messages.
 * Others stop the clock near an hour, enter the game and let the server open and close the
 * activity; there the clock is set before start, so that login already happens at the chosen time.
 * The fixture holds the panel and its node for tests of the first kind only.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "engine/RichText.h"
#include "events/Role.h"
#include "loaddata/Spring.h"
#include "module/modules/CopyModule/CopyInfoModule.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/DailyActivity.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "state/activity/DataManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/HuntManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Role.h"

namespace zk {
namespace {

constexpr int Spring = 5012;

// What goes on at its hour in the city and on the hunting ground: the panel at the left side of the screen.
class CityActivities : public PlayerTest {
protected:
    void start() {
        enterGame();
        enterMainScreen();
    }
    void show(std::string_view panel) {
        _panel = ClassRegistry::newInstance<CopyInfoUI>(".module.modules.CopyModule.ui." + std::string(panel));
        ASSERT_TRUE(_panel);
        _place = the<Scene>().root()->add<Node>()->pos(300, 560)->z(100);
        _panel->create(_place.get());
        _panel->load();
        frame();
    }
    // Each member is emptied before its object is disposed or removed, and either may be empty
    // already. The panel goes before the node it was created in, and both before the base class
    // tears down.
    void TearDown() override {
        if (auto panel = std::exchange(_panel, {})) panel->dispose();
        if (auto place = std::exchange(_place, {})) place->remove();
        PlayerTest::TearDown();
    }
    // A time above zero is what is left of a running activity in seconds, zero means it has ended,
    // and below zero it is still to open: -60 shows the countdown to the opening.
    void activity(int id, int time) { push(GCCopyActivityStateNotify{{{id, time}}}); }

    Ref<CopyInfoUI> _panel;
    Ref<Node> _place;
};

TEST_F(CityActivities, TheLastChestOfTheDayIsTold) {
    start();
    push(GCGetCityCollectCountRsp{3});
    show("CollectCopyUI");
    EXPECT_TRUE(sees("3/20"));
    shot("collect-panel");
    push(GCCityCollectCountNotify{19});
    EXPECT_TRUE(sees("19/20"));
    // The answer to a request only turns the counter to "full". The tip comes with the notice of a
    // chest just collected, so the same 20 is sent both ways.
    push(GCGetCityCollectCountRsp{20});
    EXPECT_TRUE(sees("已采满"));
    EXPECT_FALSE(sees("不能再采集了"));
    push(GCCityCollectCountNotify{20});
    wait(.3);
    EXPECT_TRUE(sees("不能再采集了"));
    tap("确定");
}

TEST_F(CityActivities, TheBonfireCountsDownAndGivesExperience) {
    start();
    close("MainMinBox"); // which would show the same
    activity(CopyDef::RoastID, 90);
    push(GCRoastDataNotify{5200});
    show("RoastCopyUI");
    EXPECT_TRUE(sees("5200"));
    push(GCRoastDataNotify{7800});
    wait(1.1);
    EXPECT_TRUE(sees("7800"));
    // The last digit is left out because it hangs on the frames: 90 less 1.1 leaves between 88 and
    // 89 seconds.
    EXPECT_TRUE(sees("00:01:2"));
    shot("roast-panel");
    the<Clock>().advance(30); // in another app
    wait(1.1);
    EXPECT_TRUE(sees("00:00:5"));
    wait(60);
    // 90 less 1.1, 30, 1.1 and 60 is below zero, yet the panel stays at one second.
    EXPECT_TRUE(sees("00:00:01"));
}

TEST_F(CityActivities, TheHuntTellsItsTimeAndWhatKillsBring) {
    start();
    activity(CopyDef::Hangup, 600);
    show("HangUpCopyInfoUI");
    _panel->onSecondUpdate(0, {});
    EXPECT_TRUE(sees("活动剩余："));
    // The percentage is shown from anybody's kill, the experience is added for his own only.
    push(GCMonsterDeadNotify{.playerId = "somebody", .exp = 70, .expPercentage = 150});
    EXPECT_TRUE(sees("150%"));
    EXPECT_EQ(the<HuntManager>().getHangUpTotalExp(), 0) << "that was another player's";
    push(GCMonsterDeadNotify{.playerId = the<RoleManager>().getPlayerId(), .exp = 4321, .expPercentage = 150});
    EXPECT_TRUE(sees("4321"));
    shot("hangup-panel");

    tap("续费");
    wait(.3);
    EXPECT_TRUE(isOpen("ShouhuTips"));
    close("ShouhuTips");
    tap("使用");
    wait(.3);
    ASSERT_TRUE(isOpen("UseItemList"));
    EXPECT_TRUE(sees("+100%"));
    EXPECT_FALSE(sees("+200%")) << "he has none";
    shot("hangup-potions");
    close("UseItemList");

    activity(CopyDef::Hangup, 0);
    EXPECT_TRUE(sees("已结束"));
    activity(CopyDef::Hangup, -60);
    _panel->onSecondUpdate(0, {});
    EXPECT_TRUE(sees("距离开启："));
}

TEST_F(CityActivities, AGuardianInTheBagIsPutOn) {
    start();
    ItemRecord guardian{.itemId = 281034769, .bagType = GameDef::BAGTYPE_BAG, .pos = 7, .count = 1};
    push(GCBagDataRsp{.itemList = {guardian}});
    show("HangUpCopyInfoUI");
    tap("装备");
    EXPECT_EQ(last<CGDressEquipReq>().pos, 7);
}

TEST_F(CityActivities, ADayOnTheHuntingMap) {
    start();
    push(GCGuaJiDataRsp{.toDayLeftTime = 3725, .exp = 1234});
    show("HuntCopyInfoUI");
    // Five updates in a row may not take a second each: 3725 becomes 3724, not 3720. That is one
    // hour, two minutes and some seconds, which the panel leaves out.
    for (int kill = 0; kill < 5; ++kill) _panel->updateUI({}, nullptr, nullptr);
    EXPECT_TRUE(sees("1小时2分钟"));
    EXPECT_EQ(the<HuntManager>().getToDayLeftTime(), 3724);
    EXPECT_TRUE(sees("1234"));
    shot("hunt-panel");
    tap("开启双倍收益");
    wait(.3);
    tap("确定");
    wait(.3);
    EXPECT_EQ(sent<CGBuyDoubleGuaJiReq>(), 1);
    EXPECT_FALSE(sees("开启双倍收益"));
    push(GCGuaJiDataRsp{.toDayLeftTime = 1});
    EXPECT_TRUE(sees("1秒"));
    wait(1.5);
    EXPECT_TRUE(sees("今日挂机时间已用完"));
    tap("取消");
    // Another kill after he has declined must not bring the question back.
    _panel->updateUI({}, nullptr, nullptr);
    wait(.3);
    EXPECT_FALSE(sees("今日挂机时间已用完")) << "he hunts on";
}

// The server counts by days; the client has to hear of a new one.
TEST_F(CityActivities, WhoIsThereAtMidnightBeginsAnew) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 23, 59, 50));
    start();
    // Everything is used up before midnight, so that what is read after it can only come from the
    // new day.
    push(GCGetCityCollectCountRsp{20});
    push(GCGuaJiDataRsp{.toDayLeftTime = 0, .exp = 1234});
    wait(6);
    EXPECT_EQ(the<DataManager>().getCurCollectCount(), 0);
    EXPECT_EQ(the<HuntManager>().exp(), 0);
    EXPECT_GT(the<HuntManager>().getToDayLeftTime(), 0);
}

// An opening is told when nothing was on before it.
TEST_F(CityActivities, HoursOfAnActivityDontRunIntoEachOther) {
    for (const auto& [id, act] : the<CopyManager>().getCopyActCfg()) {
        // Starting below zero lets an activity open at midnight itself. A later opening has to lie
        // strictly behind the latest end or wholly before it: after an end at 7200, one at 7200
        // for 600 seconds fails, while one at 7201 passes, as does one at 6000 for 1200.
        std::int64_t end = -1;
        for (auto [opens, time] : practiceHours(int(id.number))) {
            EXPECT_TRUE(opens > end || opens + time <= end) << act.name << " at " << opens / 60. / 60;
            end = std::max(end, opens + time);
        }
    }
}

// He stands in the city as its hour comes and goes.
TEST_F(CityActivities, TheBonfireComesAndGoesAroundHim) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 19, 59, 45));
    start();
    EXPECT_TRUE(sees("队伍"));
    EXPECT_FALSE(sees("累计获得经验"));
    // Fifteen seconds are left before eight, so the fire has burnt for a few when he looks, and 19
    // minutes and some seconds of its 20 remain.
    wait(20);
    EXPECT_TRUE(sees("累计获得经验"));
    EXPECT_TRUE(sees("00:19:")) << testing::PrintToString(texts());
    shot("roast-in-the-city");
    tap("切换");
    wait(.1);
    EXPECT_TRUE(sees("队伍"));
    EXPECT_FALSE(sees("累计获得经验"));
    the<WorldManager>().enterWorld({.worldId = 1002});
    wait(2);
    EXPECT_TRUE(sees("队伍")) << "he has chosen so";
    tap("切换");
    wait(.1);
    EXPECT_TRUE(sees("累计获得经验"));
    the<Clock>().advance(1200);
    wait(3);
    shot("roast-is-over");
    EXPECT_FALSE(sees("累计获得经验"));
    EXPECT_TRUE(sees("队伍"));
    EXPECT_FALSE(sees("切换"));
    // The waits and jumps since 19:59:45 add up to some 4287 seconds, which puts the clock a
    // little past 21:11.
    the<Clock>().advance(3060); // to the next one
    wait(2);
    EXPECT_TRUE(sees("累计获得经验"));
    EXPECT_LT(the<DataManager>().getRoastData()->exp, 10000) << "of this fire";
}

TEST_F(CityActivities, NobodyGrowsUpByTheFire) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 20, 0, 20));
    start();
    PracticePlayer& beginner = *server().player();
    beginner.setProp(RoleProp::level, 1);
    beginner.setProp(RoleProp::expMax, 100);
    beginner.setProp(RoleProp::exp, 0);
    // The fire is burning from the start here. It has to give him something, or the unchanged
    // level would prove nothing.
    wait(21);
    EXPECT_EQ(beginner.role.level, 1);
    EXPECT_GT(beginner.prop(RoleProp::exp), 0);
}

TEST_F(CityActivities, ChestsAreToldTenSecondsAhead) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 49, 40));
    start();
    // Apart from what start takes, the looks fall at 10:49:43, 10:49:53 and 10:50:07: before the
    // notice, during it, and after the chests have come at 10:50.
    wait(3);
    EXPECT_FALSE(isOpen("FightWait"));
    wait(10);
    EXPECT_TRUE(isOpen("FightWait"));
    shot("chests-come");
    wait(14);
    EXPECT_FALSE(isOpen("FightWait"));
    EXPECT_TRUE(sees("宝箱"));
}

TEST_F(CityActivities, TheHuntingHoursBeginWhileHeHunts) {
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 11, 59, 40));
    start();
    server().player()->setProp(RoleProp::level, 95);
    the<CopySceneManager>().checkAndEnterScene({.worldId = 2101});
    wait(5);
    EXPECT_FALSE(sees("经验加成"));
    wait(20);
    shot("hunting-hours");
    EXPECT_TRUE(sees("活动剩余："));
    the<HangupManager>().setHangup(true);
    // When the first kill falls is open, so this looks again and again with a limit instead of
    // waiting for a fixed time.
    EXPECT_TRUE(comes([this] { return sees("140%"); }, 20)) << "the hours double it, with his blessing";
    the<HangupManager>().setHangup(false);
    tap(findNamed("exchange"));
    wait(.2);
    EXPECT_TRUE(sees("前往万兽山挂机"));
    EXPECT_FALSE(sees("活动剩余："));
    tap(findNamed("exchange"));
    EXPECT_TRUE(sees("活动剩余："));
    // An hour and a half from just after noon is past the end, and the map's own panel returns
    // without a tap.
    the<Clock>().advance(5400);
    wait(3);
    shot("hunting-hours-over");
    EXPECT_FALSE(sees("活动剩余："));
    EXPECT_TRUE(sees("前往万兽山挂机"));
}

TEST_F(CityActivities, TheQuizPanelTellsTheBestAndWhatItBrings) {
    start();
    show("QuestionCopyUI");
    EXPECT_TRUE(isOpen("Question"));
    push(GCAskQuestionStateRsp{.ranks = {{"1", "甲", 9}, {the<RoleManager>().getPlayerId(), "乙", 5}}});
    EXPECT_TRUE(sees("甲"));
    EXPECT_TRUE(sees("暂无"));
    EXPECT_TRUE(sees("我的积分：5"));
    // Only what the quiz gave is added up: 100 and 250 make 350, and the 4900 from the spring
    // between them are left out.
    for (auto [from, to, reason] : {std::tuple{0, 100, PLAY_CHARGE_NOTIFY_REASON::questionExp},
                                    {100, 5000, PLAY_CHARGE_NOTIFY_REASON::springExpPrize},
                                    {5000, 5250, PLAY_CHARGE_NOTIFY_REASON::questionExp}})
        the<EventManager>().dispatchEvent(EventName::ROLE_EXP_CHANGE_EVENT, RoleValueEvent{from, to, int(reason)});
    EXPECT_TRUE(sees("350"));
    shot("quiz-panel");
}

// In its own scene, where the server keeps it going.
TEST_F(CityActivities, TheHotSpringGivesExperienceUntilItCloses) {
    start();
    the<CopySceneManager>().checkAndEnterScene({.worldId = Spring});
    wait(6.5);
    EXPECT_TRUE(sees("2400"));
    auto& role = the<RoleManager>();
    // The event is read as one that lifted him, since its new value is below the old one. The need
    // of the level he left is therefore looked up one below his present level: the missing 100 and
    // the 50 beyond make 150, and 2400 becomes 2550.
    std::int64_t most = role.getPlayerExpCfg(role.getLevel() - 1)->expMax;
    the<EventManager>().dispatchEvent(EventName::ROLE_EXP_CHANGE_EVENT,
                                      RoleValueEvent{most - 100, 50, PLAY_CHARGE_NOTIFY_REASON::springExpPrize});
    EXPECT_TRUE(sees("2550")) << "also what lifts him to another level";
    EXPECT_TRUE(sees("第1轮准备中"));
    EXPECT_GT(practiceOn(*server().player(), "spring", practiceMidnight()), 0) << "he may leave before the end";
    shot("spring-panel");
    tap(findNamed("guess"));
    wait(.3);
    tap("竞猜");
    wait(.2);
    shot("spring-game");
    EXPECT_TRUE(sees("已竞猜") && sees("剩余竞猜次数：4"));
    close(SpringGameData::key);
    tap(findNamed("together"));
    wait(.2);
    EXPECT_TRUE(sees("60秒内经验翻倍"));
    tap(findNamed("fold"));
    wait(.3);
    shot("spring-folded");
    EXPECT_FALSE(sees("第1轮准备中"));
    EXPECT_TRUE(findNamed("together")) << "its buttons stay";
    tap(findNamed("fold"));
    // The button keeps its distance from the middle of the screen: 320 more in width move it by
    // 160. The old size is set again for the steps that follow.
    Point middle = findNamed("together")->toScreen({0, 0});
    resize({1600, 720});
    EXPECT_EQ(findNamed("together")->toScreen({0, 0}).x, middle.x + 160);
    resize({1280, 720});
    wait(32);
    EXPECT_TRUE(sees("第一名：") && !sees("第一名：无"));
    // While time is left he stays in the scene; zero takes him out of it.
    activity(CopyDef::COPY_SPRING, 60);
    EXPECT_TRUE(the<RoleManager>().getCopyId());
    activity(CopyDef::COPY_SPRING, 0);
    wait(1);
    EXPECT_FALSE(the<RoleManager>().getCopyId());
}

} // namespace
} // namespace zk
