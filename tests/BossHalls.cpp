/*
 * Drives the windows of boss halls, activities and field bosses against a practice server, and
 * checks what the player reads and where he ends up. A test first sets the stage through server
 * properties, pushed messages, table rows or the clock. It then opens a page, taps texts and
 * compares the screen, the requests sent and the scene of the player. Messages and properties need
 * a short wait or a frame before the screen is read. The fixture enters the game and opens the
 * functions first, because the pages depend on them.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "events/Copy.h"
#include "loaddata/Boss.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "practice/Fight.h"
#include "protocol/Boss.h"
#include "protocol/CopyDef.h"
#include "protocol/FieldBoss.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Battle.h"
#include "tables/Boss.h"
#include "tables/Copy.h"
#include "tables/CopyHall.h"
#include "tables/DailyActivity.h"

#include <ranges>
#include <set>

namespace zk {
namespace {

class BossHalls : public PlayerTest {
protected:
    // The order matters: the list of open functions is a server message, so it comes after the
    // game is entered, and the wait lets it take effect before a test opens a page.
    void SetUp() override {
        enterGame();
        // Each pair is a function id and its state, 1 for open. Tests close single functions again
        // by pushing the same id with 0.
        push(GCUpdataFuncRsp{
            {{378, 1}, {379, 1}, {384, 1}, {393, 1}, {410, 1}, {415, 1}, {429, 1}, {460, 1}, {461, 1}, {462, 1}}});
        wait(.1);
    }
    void openHall(int page) {
        // A failed ASSERT_TRUE leaves this helper and not the test that called it, so the checks
        // after openHall still run and report too.
        ASSERT_TRUE(open(CopyHall2Data{.openPage = page}));
        wait(.5);
    }
};

TEST_F(BossHalls, EveryPageShows) {
    openHall(1);
    EXPECT_TRUE(sees("每天12:30-13:00"));
    shot("hall-activities");
    // The hall is not closed between rounds, so this also covers opening it with another page
    // while it is already shown.
    for (int page = 2; page <= 7; ++page) {
        openHall(page);
        EXPECT_FALSE(sees("该功能尚未开放")) << page;
        shot("hall-page-" + std::to_string(page));
    }
}

// A link may lead to a page that he can't see yet.
TEST_F(BossHalls, AClosedPageLeavesTheHallOpen) {
    // Of the functions named here just 378 stays open, which leaves one page for the hall to fall
    // back on.
    push(GCUpdataFuncRsp{{{429, 0}, {384, 0}, {378, 1}, {379, 0}, {393, 0}, {415, 0}}});
    openHall(6); // without a tab
    EXPECT_TRUE(sees("前往击杀")) << "the first page that is open";
    close(CopyHall2Data::key);
    // This page is closed as well, but the hall stays on it and does not fall back, so the button
    // of the first page must not be seen.
    openHall(3); // with one
    EXPECT_TRUE(isOpen(CopyHall2Data::key));
    EXPECT_FALSE(sees("前往击杀"));
}

TEST_F(BossHalls, AWorldBossIsReached) {
    openHall(2);
    EXPECT_TRUE(sees("已刷新"));
    tap("前往击杀");
    wait(2);
    EXPECT_FALSE(isOpen(CopyHall2Data::key));
    EXPECT_EQ(the<RoleManager>().getSceneId(), 105133);
    // Nothing is tapped after the arrival, so an entry in hurts proves that the fight began
    // without the player's help. The long limit leaves him time to walk up to the boss.
    EXPECT_TRUE(comes([this] { return server().player()->data<PracticeFight>().hurts.size() == 1; }, 30))
        << "by himself";
}

TEST_F(BossHalls, ADeadBossTellsWhenItIsBack) {
    openHall(3);
    // Times are cut down to whole units, not rounded: 3599 seconds are 59 minutes and 59 seconds
    // and read as 59 minutes, 7199 are one second short of two hours and read as one. Below 60
    // there is no whole minute, so a text of its own stands in.
    const std::pair<int, const char*> cases[] = {{59, "不足1分钟"}, {60, "1分钟"}, {3599, "59分钟"}, {7199, "1小时"}};
    for (auto [seconds, text] : cases) {
        push(GCGetNewBossInfoRsp{{{0x70110002, seconds}}});
        wait(.1);
        EXPECT_TRUE(sees(text)) << seconds;
    }
    // The tap is refused, which shows in two ways: the hall remains open and the reason appears.
    tap("前往击杀");
    wait(.2);
    EXPECT_TRUE(isOpen(CopyHall2Data::key)) << "he has not ascended yet";
    EXPECT_TRUE(sees("飞升阶数不足"));
}

// The icon of the next activity leads here. The calendar of the week tells the same hours.
TEST_F(BossHalls, EachHourOfTheDaysActivitiesIsListed) {
    for (const auto& [id, act] : require<CopyActConfig>())
        for (const auto& begin : act.openTime) {
            bool isInCalendar = std::ranges::any_of(require<ActivityWeekConfig>(), [&](const auto& entry) {
                const ActivityWeekConfig& row = entry.second;
                // The calendar keeps the hour as one number with the minutes in the last two
                // digits, so 12:30 is compared as 12 * 100 + 30 = 1230.
                return std::stoi(row.openTime) == begin.hour * 100 + begin.minute &&
                       std::ranges::count(row.activity | std::views::values, act.name) > 0;
            });
            EXPECT_TRUE(isInCalendar) << act.name << " at " << begin.hour << ":" << begin.minute;
            // The length is in seconds and the end is counted in minutes of the day. A start at
            // 12:30 with 1800 seconds gives 750 + 30 = 780, which the row must hold as 13 and 0.
            int end = begin.hour * 60 + begin.minute + act.time / 60;
            bool isListed = std::ranges::any_of(require<CopyHallConfig>(), [&](const auto& entry) {
                const CopyHallConfig& row = entry.second;
                // The id, the link and the hours must agree in one and the same row; matches
                // spread over several rows do not count.
                return row.copyId == id.number && row.link == act.linkId &&
                       row.time == std::vector{begin.hour, begin.minute, end / 60, end % 60};
            });
            EXPECT_TRUE(isListed) << act.name << " at " << begin.hour << ":" << begin.minute;
        }
}

// The siege and the war over territories take turns.
TEST_F(BossHalls, EachActivityHasItsDaysAndHours) {
    auto& acts = the<Tables>().table<CopyHallConfig>();
    // Index 0 on the other rows and 1 on the tested one keep the page to a single activity, as the
    // checks below look for one text and one button.
    for (auto& [key, act] : acts) act.index = 0;
    // Both references point into the tables themselves, so what the loop below writes to them is
    // what the hall reads when it opens.
    auto& war = the<Tables>().table<LigeanceConfig>().add({1, ""});
    auto& act = *acts.find(1);
    act.index = 1, act.funcId = 0, act.timeTxt = "平时";
    Date today;
    // Adding 3 modulo 7 gives a day that is never today: 5 becomes 1, and 0 becomes 3.
    int weekday = today.getDayOfWeek(), other = (weekday + 3) % 7, day = GameUtil::getOpenServerDay();
    auto noon = Date::at(today.getYear(), today.getMonth(), today.getDay(), 12);
    const int Siege = CopyDef::COPY_ID_SIEGE, War = CopyDef::Copy_ID_LIGEAN;
    struct Case {
        int copyId;
        bool hasWar;
        // The days go into the activity's own row, warDays into the row of the war. The siege and
        // the war are tested with warDays alone.
        std::vector<int> days, warDays;
        // Each entry is a span of days since the server opened, with the text to show while it
        // lasts.
        std::vector<CopyHallConfig::Closed> closed;
        // Hour and minute of the begin, then hour and minute of the end.
        std::vector<int> hours;
        bool isOpen;
        std::string text;
    };
    // At noon a begin or an end of 12:00 still counts as open, a begin of 12:01 does not. Sunday
    // may be written as 0 or as 7. A closed span excludes its last day: {day, day + 1} closes
    // today, {1, day} ended yesterday. The siege runs on days without war, or daily while the war
    // is not open at all; the war needs both its function and its day.
    const Case cases[] = {
        {1, true, {weekday}, {}, {}, {12, 0, 12, 30}, true, "平时"},
        {1, true, {weekday ? weekday : 7}, {}, {}, {11, 30, 12, 0}, true, "平时"},
        {1, true, {weekday}, {}, {}, {12, 1, 12, 30}, false, "平时"},
        {1, true, {other}, {}, {}, {0, 0, 23, 59}, false, "平时"},
        {1, true, {weekday}, {}, {{{day, day + 1}, "关闭"}}, {0, 0, 23, 59}, false, "关闭"},
        {1, true, {weekday}, {}, {{{day + 1, 0}, "关闭"}, {{1, day}, "以前"}}, {0, 0, 23, 59}, true, "平时"},
        {Siege, false, {}, {weekday}, {}, {0, 0, 23, 59}, true, "每天开启"},
        {Siege, true, {}, {weekday}, {}, {0, 0, 23, 59}, false, "平时"},
        {Siege, true, {}, {other}, {}, {0, 0, 23, 59}, true, "平时"},
        {War, true, {}, {weekday}, {}, {0, 0, 23, 59}, true, "平时"},
        {War, true, {}, {other}, {}, {0, 0, 23, 59}, false, "平时"},
        {War, false, {}, {weekday}, {}, {0, 0, 23, 59}, false, "平时"},
    };
    for (const Case& one : cases) {
        // The distance between the pointers is the number of the case in a failure message. It
        // needs the loop variable to be a reference into the array, not a copy.
        SCOPED_TRACE(&one - cases);
        // The clock moves on with each wait, so it is put back to noon, or the narrow hours of the
        // first cases would drift.
        the<Clock>().set(double(noon));
        push(GCUpdataFuncRsp{{{93, one.hasWar}}});
        act.copyId = one.copyId, act.day = one.days, act.closeLimit = one.closed, act.time = one.hours;
        war.day = one.warDays;
        // The hall is opened and closed within each round, so that it is built from the rows as
        // they were just written.
        openHall(1);
        EXPECT_TRUE(sees(one.text));
        // The text sits inside the button, so it is the parent that turns grey.
        EXPECT_EQ(find("参加")->parent()->isGrey(), !one.isOpen);
        close(CopyHall2Data::key);
    }
}

TEST_F(BossHalls, TheGuideChoosesAnAscensionBossAndStartsIt) {
    openHall(4);
    EXPECT_TRUE(sees("飞升阶数不足"));
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_VIP_COPY, IndexEvent{9});
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_VIP_COPY, IndexEvent{1});
    // This event carries no index. The page has to remember the boss chosen by the events before
    // it, and the scene reached below shows which one it took.
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_VIP_START_BATTLE_EVENT);
    wait(2);
    EXPECT_EQ(the<RoleManager>().getSceneId(), 105108) << "whatever stands against it";
    EXPECT_FALSE(isOpen(CopyHall2Data::key));
}

TEST_F(BossHalls, MarksAnAscensionBossThatHeCanFight) {
    server().player()->setProp(RoleProp::flyStep, 9);
    wait(.1);
    openHall(2);
    // The dot hangs on the tab or on something around it, not on its label. The loop climbs until
    // a node has one; running past the root leaves null and fails the check.
    Node* tab = find("飞升BOSS");
    while (tab && !tab->child(UIUtil::RedDotName)) tab = tab->parent();
    EXPECT_TRUE(tab);
}

TEST_F(BossHalls, MembersBossesKeepTheirStatesInBothGroups) {
    openHall(6);
    // One request goes out for each of the two groups, although just one group is visible.
    EXPECT_EQ(sent<CGGetFourBossInfoReq>(), 2);
    // The answer is for the group that is not on show. It must not change the visible list, yet it
    // has to be there once the other tab is tapped.
    push(GCGetFourBossInfoRsp{VipBossType::Super, {{0x70110002, 7200}}});
    EXPECT_FALSE(sees("2小时后刷新"));
    tap("超级会员");
    wait(.1);
    EXPECT_TRUE(sees("2小时后刷新"));
    shot("hall-members");
    tap("进入挑战");
    wait(.3);
    EXPECT_TRUE(sees("成为超级会员后才可进入"));
    tap("取消");
    server().player()->setProp(RoleProp::goldMember, 3);
    wait(.1);
    tap("进入挑战");
    wait(.3);
    EXPECT_TRUE(sees("BOSS当前剩余血量100%"));
    tap("取消");
    // At .004 the boss has less than half a percent of its health left and is treated as fallen.
    // The prompt then uses the 7200 seconds from before; the waits have taken a little of them, so
    // 119 whole minutes remain.
    push(GCGetFourBossSceneRsp{{{0x70110002, .004}}});
    wait(.3);
    EXPECT_TRUE(sees("BOSS将在119分钟后刷新"));
    tap("取消");
    // This is the moment at which the cooldown ends, not its length. The list of sent messages is
    // cleared next, so the zero below proves that the refusal comes without asking the server.
    push(GCBossFatigueCdRsp{std::int64_t(the<Clock>().now()) + 90});
    forgetSent();
    tap("进入挑战");
    wait(.3);
    EXPECT_EQ(sent<CGGetFourBossSceneReq>(), 0);
    EXPECT_TRUE(sees("疲劳冷却结束后才可进入"));
}

// The practice server lets him rest.
TEST_F(BossHalls, WhoIsTiredOfBossesSeesHowLong) {
    enterMainScreen();
    // The value starts just under the 200 expected below, so the few monsters of this scene are
    // enough to reach it.
    server().player()->setProp(RoleProp::fatigueValue, 195);
    the<CopySceneManager>().checkAndEnterScene({.worldId = 111102});
    wait(3);
    PracticePlayer& player = *server().player();
    // The loop runs over a copy of the monsters, so it stays valid if a blow that takes the full
    // health changes the map on the server.
    for (const auto& [id, monster] : std::map(player.data<PracticeScene>().monsters))
        practiceHurt(player, id, monster.hp);
    wait(2.5);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getFatigueValue(), 200);
    EXPECT_GE(the<RoleManager>().getHumanData()->getBossScore(), 30) << "what the shop of bosses takes";
    int dropped = 0;
    // The scene's own list of rewards decides what is counted, so the items that fall are held
    // against what the page promises.
    for (const Reward& one : require<CopyConfig>().find(111102)->rewardDescList)
        dropped += player.itemCount(one.itemId);
    EXPECT_GE(dropped, 2) << "the page shows what they drop";
    the<WorldManager>().enterWorld({.worldId = 1001});
    wait(.5);
    openHall(5);
    tap("进入神殿");
    wait(.1);
    EXPECT_FALSE(sees("是否花费")) << "he is too tired for the temple";
    openHall(6);
    // Part of a text is enough: 9:5 fits the range from 9:50 to 9:59. A rest of ten minutes less
    // the few seconds waited since the fight falls into it.
    EXPECT_TRUE(sees("疲劳冷却：9:5"));
    // Ten more minutes pass the end of the rest, and a little over a second lets the value fall
    // back to 0.
    the<Clock>().set(the<Clock>().now() + 600);
    wait(1.1);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getFatigueValue(), 0);
}

TEST_F(BossHalls, TheTempleShowsTheFloorsAroundHisOwn) {
    auto& floors = the<Tables>().table<BossSceneConfig>();
    server().player()->setProp(RoleProp::flyStep, 4);
    wait(.1);
    openHall(5);
    // At step 4 the page asks about one scene, the same that the player enters below.
    EXPECT_EQ(last<CGGetThirdBossInfoReq>().sceneList, std::vector{111102});
    EXPECT_TRUE(sees("已刷新"));
    shot("hall-temple");
    // A value of -1 is no countdown but brings a fixed hour; the others are cut down to whole
    // units. In each case the boss also counts as killed.
    const std::pair<int, const char*> cases[] = {{-1, "11:00点刷新"}, {7200, "2小时后刷新"}, {59, "不足1分钟后刷新"}};
    for (auto [seconds, text] : cases) {
        push(GCGetThirdBossInfoRsp{{{0x70110005, seconds}}});
        frame();
        EXPECT_TRUE(sees(text) && sees("已击杀")) << seconds;
    }
    // With 0 seconds the boss is alive again, so the prompt gives its health and not a time.
    push(GCGetThirdBossInfoRsp{{{0x70110005, 0}}});
    tap("进入神殿");
    wait(.5);
    EXPECT_TRUE(sees("100%"));
    std::int64_t before = the<RoleManager>().getHumanData()->getBindGold();
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getSceneId(), 111102);
    // The price is read from the table, so the check holds when the cost of the floor changes.
    EXPECT_EQ(the<RoleManager>().getHumanData()->getBindGold(), before - floors.find(111102)->costMoney.amount);

    openHall(5);
    tap("进入神殿");
    wait(.3);
    EXPECT_FALSE(sees("是否花费")) << "he is there already";
}

TEST_F(BossHalls, TheSecretRealmCountsDownAndTakesGoldFromWhoIsNoVip) {
    server().player()->setProp(RoleProp::vipLevel, 1);
    wait(.1);
    openHall(7);
    EXPECT_TRUE(sees("疲劳度：0/3"));
    wait(2); // tests begin at midnight, after which the page asks anew
    push(GCGetOpenBossInfoRsp{{{0x70110001, 90}, {0x70110005, -1}}});
    wait(.1);
    // Two neighbouring seconds are accepted here and below, because a tick may or may not have
    // fallen into the wait.
    EXPECT_TRUE(sees("00:01:30后刷新") || sees("00:01:29后刷新"));
    shot("hall-realm");
    wait(5);
    EXPECT_TRUE(sees("00:01:25后刷新") || sees("00:01:24后刷新"));
    tap("进入秘境");
    wait(.3);
    EXPECT_TRUE(sees("BOSS将在00:01:24后刷新") || sees("BOSS将在00:01:25后刷新"));
    tap("取消");
    // The last second runs out during the wait, and the line must turn from a countdown into the
    // text of a boss that is back.
    push(GCGetOpenBossInfoRsp{{{0x70110001, 1}}});
    wait(2.1);
    EXPECT_TRUE(sees("已刷新"));
    tap("第二层");
    wait(.3);
    EXPECT_TRUE(sees("本层击杀BOSS不增加疲劳度"));
    // The gold is read before the entry is confirmed, so the difference afterwards is the price of
    // 100 and nothing from earlier steps.
    std::int64_t before = the<RoleManager>().getHumanData()->getBindGold();
    tap("VIP进入");
    wait(.3);
    EXPECT_TRUE(sees("是否花费100绑元进入"));
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getSceneId(), 1902);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getBindGold(), before - 100);
}

// A panel beside the fight asks for the layer in which he stands.
TEST_F(BossHalls, TheSecretRealmHearsOnlyOfTheLayerThatItShows) {
    openHall(7);
    tap("第二层");
    wait(.3);
    // The second layer is on show, and these states belong to another one. Taking them over would
    // bring up a boss that does not live here.
    push(GCGetOpenBossInfoRsp{{{0x70110001, 0}, {0x70110005, 90}}});
    frame();
    EXPECT_FALSE(sees("山魈王"));
}

TEST_F(BossHalls, OnTheEleventhDayTheRealmSaysGoodBye) {
    std::int64_t today = GameUtil::getZeroTime(std::int64_t(the<Clock>().now()));
    the<Clock>().set(double(today + 23 * 3600));
    // The server opened at 01:00 ten days ago. That day counts as the first, which makes today the
    // eleventh.
    server().player()->setProp(RoleProp::serverOpenTime, today - 10 * 86400 + 3600);
    wait(.1);
    ASSERT_EQ(GameUtil::getOpenServerDay(), 11);
    forgetSent();
    openHall(7);
    EXPECT_EQ(sent<CGGetOpenBossInfoReq>(), 0);
    wait(1.5);
    // The time runs to midnight. From 23:00, about two seconds have gone by, so some 59 minutes
    // and 57 seconds are left, and the text matches any second from 50 to 59.
    EXPECT_TRUE(sees("59分5"));
    shot("hall-realm-over");
}

TEST_F(BossHalls, AFieldBossIsFollowedAndReached) {
    ASSERT_TRUE(open("BossBattle"));
    wait(.3);
    EXPECT_TRUE(sees("山魈王"));
    shot("field-bosses");
    tap("关注");
    wait(.3);
    // Following is a request with state 1. The button changes after the answer.
    EXPECT_EQ(last<CGNewBossReliveCareReq>().state, 1);
    EXPECT_TRUE(sees("关注成功"));
    tap("确定");
    wait(.3);
    EXPECT_TRUE(sees("已关注"));
    tap("蛮荒禁地");
    wait(.3);
    EXPECT_TRUE(sees("山魈王") && !sees("已关注")) << "it is another one";
    tap("世界BOSS");
    wait(.3);
    tap("BOSS信息");
    EXPECT_TRUE(sees("20万"));
    shot("field-boss-values");
    // No tap asks for the records here: the message itself brings up the list, which is closed
    // before the challenge goes on.
    push(GCGetNewBossKillRecordRsp{{{1600000000, "云中子"}}});
    wait(.3);
    EXPECT_TRUE(sees("被云中子击杀"));
    close("RecordList");
    wait(.3);
    tap("挑战");
    wait(2);
    EXPECT_FALSE(isOpen("BossBattle"));
    EXPECT_EQ(the<RoleManager>().getSceneId(), 105053);
}

TEST_F(BossHalls, APassThatIsMissingIsPaidFor) {
    server().player()->setProp(RoleProp::gold, 5);
    // The first round has 5 gold against a price of 20 and must fail without entering. The second
    // has 50 and must succeed, which leaves the 30 checked at the end.
    for (bool canPay : {false, true}) {
        if (canPay) server().player()->setProp(RoleProp::gold, 50);
        ASSERT_TRUE(open("BossBattle"));
        wait(.3);
        tap("蛮荒禁地");
        tap("挑战");
        wait(.3);
        EXPECT_TRUE(sees("可花费20元宝进入"));
        tap("确定");
        wait(2);
        // Comparing with canPay tests both directions: the complaint and the arrival exclude each
        // other.
        EXPECT_EQ(sees("元宝不足"), !canPay);
        EXPECT_EQ(the<RoleManager>().getSceneId() == 105055, canPay);
        EXPECT_FALSE(isOpen(BossItemTipsData::key));
    }
    EXPECT_EQ(server().player()->prop(RoleProp::gold), 30);
}

TEST_F(BossHalls, WhoHasToLeaveFirstIsNotAskedToPay) {
    // He already stands in another boss scene, so the reason that he must leave comes before any
    // question of the missing pass.
    practiceEnterScene(*server().player(), 105053, 105053);
    wait(2);
    ASSERT_TRUE(open("BossBattle"));
    wait(.3);
    tap("蛮荒禁地");
    tap("挑战");
    wait(.3);
    EXPECT_TRUE(sees(L("copy_tips_already_in_copy")));
    EXPECT_FALSE(isOpen(BossItemTipsData::key));
}

TEST_F(BossHalls, AHigherVipLevelBringsEntriesAtOnce) {
    server().player()->setProp(RoleProp::vipLevel, 0);
    ASSERT_TRUE(open("BossBattle"));
    wait(.3);
    tap("蛮荒禁地");
    // The label is looked up anew at each call, so the second reading is what the page shows after
    // the change. The page is not opened again in between.
    auto entries = [this] { return find("剩余进入次数")->shownText(); };
    std::string before = entries();
    server().player()->setProp(RoleProp::vipLevel, 9); // he has recharged
    wait(.1);
    EXPECT_NE(entries(), before);
}

TEST_F(BossHalls, AClosedKindOfFieldBossesIsNotMarked) {
    push(GCUpdataFuncRsp{{{461, 0}}});
    ASSERT_TRUE(open("BossBattle"));
    wait(.3);
    // The box is the parent of its label. The cast to a reference throws if that parent is no
    // check box, so a changed layout cannot pass unnoticed.
    auto isMarked = [this](std::string_view kind) { return dynamic_cast<CheckBox&>(*find(kind)->parent()).selected(); };
    tap("BOSS之家");
    wait(.1);
    EXPECT_TRUE(sees("山魈王"));
    EXPECT_FALSE(isMarked("BOSS之家"));
}

TEST_F(BossHalls, TheTempleShowsWhatItsBossesDrop) {
    for (const auto& [scene, floor] : require<BossSceneConfig>()) {
        if (floor.InterService != 2) continue;
        // Sets ignore order and repeats, and comparing them for equality finds both a promised
        // item that no boss has and a boss's item that the page leaves out.
        std::set<ItemId> shown, dropped;
        for (const Reward& one : require<CopyConfig>().find(scene.number)->rewardDescList) shown.insert(one.itemId);
        for (const auto& [id, boss] : require<Boss3Config>())
            if (boss.sceneId == scene.number)
                for (const Reward& one : boss.showItemList) dropped.insert(one.itemId);
        EXPECT_EQ(shown, dropped) << scene.number;
    }
}

TEST_F(BossHalls, TellsWhatAFallenBossHasDropped) {
    ASSERT_TRUE(open(FlyBossBeKilledAlertData{.name = "山魈王", .itemList = {0x20040002, 0x20040003}}));
    wait(.5);
    EXPECT_TRUE(sees("山魈王"));
    shot("boss-killed");
    tap("确定");
    wait(.5);
    EXPECT_FALSE(isOpen(FlyBossBeKilledAlertData::key));
}

} // namespace
} // namespace zk
