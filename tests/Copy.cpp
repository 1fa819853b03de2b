/*
 * Checks the client's rules for copies, rooms and teams against a practice server: what lets a
 * player in, what he is told when refused, and how pushed messages change the state held by the
 * managers. Most tests push a server message and read the manager or the screen, while a few
 * really enter a copy and wait for it to run. Two others open no copy and compare the
 * configuration tables with each other. The fixture enters the game before each test, so the
 * managers already hold a role when a test begins.
 */
#include "events/Copy.h"

#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/copy/CopyUtil.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Vip.h"

namespace zk {
namespace {

constexpr int Trial = 2201, Story = 2401;

class Copy : public PlayerTest {
protected:
    // As a constructor this runs before SetUp and the test body. The id is read only after the
    // wait, when the role is there.
    Copy() {
        enterGame();
        wait(.5);
        me = the<RoleManager>().getPlayerId();
    }
    CopyManager& copies() { return the<CopyManager>(); }
    int scene() { return the<WorldManager>().getQuarnel().getWorldId(); }
    PlayerId me;
};

TEST_F(Copy, FoughtThroughAndLeft) {
    // Read before going in, because entering uses up one.
    int entries = CopyUtil::getCopyTimes(Story);
    ASSERT_TRUE(the<CopySceneManager>().checkAndEnterScene({.worldId = Story, .selectData = {.autoAttack = true}}));
    wait(.5);
    EXPECT_EQ(scene(), Story);
    EXPECT_EQ(the<RoleManager>().getCopyId(), Story);
    EXPECT_EQ(copies().getCurProcessor()->getCurCopyId(), Story);
    EXPECT_EQ(copies().getCurProcessor()->getCurCopyType(), CopyDef::Plot);
    EXPECT_EQ(CopyUtil::getCopyTimes(Story), entries - 1);
    EXPECT_FALSE(the<CopySceneManager>().checkAndEnterScene({.worldId = Trial})) << "not from one copy into another";
    EXPECT_TRUE(sees("请先离开当前副本"));
    // The copy fights itself, since autoAttack was passed. The loop stops as soon as it is passed
    // and gives up after 120 seconds.
    for (int i = 0; i < 120 && copies().getCopyItem(Story)->state != CopyDef::StatePassed; ++i) wait(1);
    EXPECT_EQ(copies().getCopyItem(Story)->state, CopyDef::StatePassed);
    wait(13);
    EXPECT_EQ(scene(), CopyDef::RoastID) << "the copy lets him go after a while";
}

TEST_F(Copy, RefusalsTellWhy) {
    struct Case {
        int copyId;
        PropMap props;
        const char* told;
    } cases[] = {
        {2203, {{RoleProp::level, 70}}, "80"},
        {2601, {{RoleProp::vipLevel, 1}}, "VIP等级不足"},
        {424242, {}, "该地点暂未开放"},
    };
    for (const Case& c : cases) {
        push(GCPlayerDataUpdata{{}, c.props});
        forgetSent();
        EXPECT_FALSE(the<CopySceneManager>().checkAndEnterScene({.worldId = c.copyId}));
        wait(1);
        EXPECT_TRUE(sees(c.told)) << c.told;
        // The refusal is decided on the client, so the server must not hear of the attempt.
        EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    }
    push(GCUpdateCopyDataNotify{{{Trial, {.times = 9, .state = CopyDef::StateOpen}}}});
    EXPECT_FALSE(CopyUtil::checkEnterCondition(Trial));
    EXPECT_EQ(copies().getSingleCopyState(Trial), .5);
}

TEST_F(Copy, AMissingTicketIsBoughtAfterAQuestion) {
    // Changes the loaded configuration itself, so client and server both see the price. 99 tickets
    // for 1980 gold makes 20 each.
    copies().getCopyCfg(Trial)->ticket = {{0x20040002, 99}};
    forgetSent();
    EXPECT_FALSE(the<CopySceneManager>().checkAndEnterScene({.worldId = Trial}));
    wait(.3);
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    std::int64_t gold = server().player()->prop(RoleProp::gold);
    EXPECT_TRUE(sees("花费1980元宝"));
    tap("确定");
    // Confirming sends the entry request with autoBuy set, and the gold is taken by the server
    // when it handles that request.
    EXPECT_EQ(last<CGEnterSceneReq>().autoBuy, 1);
    wait(.3);
    EXPECT_EQ(server().player()->prop(RoleProp::gold), gold - 1980);
    EXPECT_EQ(scene(), Trial);
}

TEST_F(Copy, TimesOfActivities) {
    // A positive time is what is left, a negative one is the wait until opening. After 30 seconds
    // 100 has become 70, while -10 has opened after 10 and run for 20, so 880 remains of 900.
    push(GCCopyActivityStateNotify{{{CopyDef::Hangup, 100}, {5003, -10}, {5012, 0}}});
    EXPECT_EQ(copies().getCopyActivityTime(CopyDef::Hangup), 100);
    EXPECT_EQ(copies().getCopyActivityTime(5003), -10);
    EXPECT_EQ(copies().getCopyActivityTime(5012), 0);
    wait(30);
    EXPECT_NEAR(copies().getCopyActivityTime(CopyDef::Hangup), 70, 1);
    EXPECT_NEAR(copies().getCopyActivityTime(5003), 880, 1) << "it has opened by itself";
    wait(75);
    // 105 seconds have passed for an activity that had 100. The time stops at 0 and doesn't turn
    // negative, which would mean that it is about to open.
    EXPECT_EQ(copies().getCopyActivityTime(CopyDef::Hangup), 0);
}

TEST_F(Copy, ResultsAndRecords) {
    int done = 0;
    the<EventManager>().addEventListener<int>(EventName::GUIDE_LISTEN_COPY_DONE_EVENT, &copies(),
                                              [&](int copyId) { done = copyId; });
    push(GCCopyResultNotify{.copyId = Trial, .result = 2, .param = 1});
    // Only result 1 counts as done. Any guide waiting for the copy would otherwise go on after a
    // lost fight.
    EXPECT_EQ(done, 0);
    push(GCCopyResultNotify{.copyId = Trial, .result = 1, .param = 1});
    EXPECT_EQ(done, Trial);
    // The listener writes to a local variable, so it must be gone before the test returns.
    the<EventManager>().removeEventListener(EventName::GUIDE_LISTEN_COPY_DONE_EVENT, &copies());
    // The second type isn't in the message but is derived from the copy id. Calling it without
    // arguments clears the result.
    copies().setCopyResultData(GCCopyResultNotify{.copyId = Trial}, CopyDef::Single);
    EXPECT_EQ(copies().getCopyResultData()->secondType, CopyDef::sec_mount);
    copies().setCopyResultData();
    EXPECT_FALSE(copies().getCopyResultData());
    EXPECT_EQ(CopyUtil::getCopyStarFromWave(65, Trial), 2);
    EXPECT_EQ(copies().getSingleCopyList(CopyDef::sec_mount), (std::vector{2201, 2202, 2203, 110002, 110003}));
    // Equal ids are added up, 5 + 7 = 12, before sorting.
    std::vector<Reward> merged = CopyUtil::mergeSortItem({{0xA0300001, 5, 0}, {0xA0100001, 1, 0}, {0xA0300001, 7, 0}});
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0].itemId, 0xA0100001) << "the best first";
    EXPECT_EQ(merged[1].count, 12);
    EXPECT_EQ(copies().getExpCopyNextFirstRewardWave(2), 3);
    // 0 says that no such wave is left.
    EXPECT_EQ(copies().getExpCopyNextFirstRewardWave(31), 0);
}

TEST_F(Copy, AHigherVipLevelNeverHasFewerEntries) {
    for (const auto& [id, copy] : require<CopyConfig>())
        for (const auto* counts : {&copy.vipMemberCount, &copy.vipBuyCount})
            for (auto [level, count] : *counts) {
                // The highest level has no successor to compare with. For the others a missing
                // entry for the next level counts as a failure, not as zero.
                if (level == int(require<VipConfig>().size())) continue;
                auto next = counts->find(level + 1);
                EXPECT_TRUE(next != counts->end() && next->second >= count) << copy.name << " above VIP " << level;
            }
}

// The list of VIP rights promises them.
TEST_F(Copy, AVipLevelBringsTheEntriesThatItIsToldToBring) {
    constexpr int Illusion = 2701, ForbiddenLand = 105055;
    // A level missing in one table counts as 0, so it matches a right that the other table doesn't
    // list.
    auto at = [](const std::map<int, int>& counts, int key) { return counts.contains(key) ? counts.at(key) : 0; };
    for (const auto& [level, vip] : require<VipConfig>())
        for (auto [copy, right] : {std::pair{Illusion, VipPrerogationType::ExpCopyExtraTimes},
                                   {ForbiddenLand, VipPrerogationType::BossExtraTimes}})
            EXPECT_EQ(at(copies().getCopyCfg(copy)->vipMemberCount, int(level.number)), at(vip.prerogation, int(right)))
                << copy << " at VIP " << level.number;
}

TEST_F(Copy, ARoomStartsOnceEverybodyIsReady) {
    auto& room = the<CopyTeamManager>();
    // The last number of each member tells whether he is ready. Only the second of the three holds
    // up the start, since the leader's own 0 isn't waited for.
    push(GCCopyRoomInfoNotify{
        {1, 2701, me, 0, {{me, "云中客", 1, 1, 0}, {"8", "洛小溪", 2, 1, 0}, {"9", "听雨眠", 1, 1, 1}}}});
    forgetSent();
    room.startCopyTeamConfirm();
    EXPECT_EQ(sent<CGCopyRoomStartReq>(), 0);
    std::string text;
    room.setUpdateDelayTimeToPage({&room, [&](std::string told) { text = told; }});
    room.setAutoStartState(true);
    push(GCCopyRoomReadyNotify{2701, "8", 1});
    EXPECT_EQ(text, "5秒后自动开始");
    push(GCCopyRoomReadyNotify{2701, "8", 0});
    EXPECT_EQ(text, "") << "somebody is no longer ready";
    push(GCCopyRoomReadyNotify{2701, "8", 1});
    // The countdown starts again from 5 when the member is ready once more, and sends exactly one
    // request.
    wait(5.1);
    EXPECT_EQ(sent<CGCopyRoomStartReq>(), 1);
    push(GCCopyRoomStartNotify{});
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, 2701);
    EXPECT_EQ(room.getTempMemberList().size(), 3u);
    push(GCCopyRoomKickNotify{2701, me});
    EXPECT_FALSE(room.getRoomData());
    // Takes back the callback, which refers to the local text.
    room.setUpdateDelayTimeToPage();
}

TEST_F(Copy, TeamsOfTheOpenWorld) {
    auto& team = the<TeamsManager>();
    push(GCCreateTeamRsp{{me, {{.playerId = me, .name = "云中客"}}}});
    push(GCJoinTeamNotify{{.playerId = "8", .name = "洛小溪"}});
    EXPECT_TRUE(team.isLeader());
    EXPECT_EQ(team.getMemberCount(), 2);
    push(GCLeaderChangeNotify{"8"});
    EXPECT_EQ(team.getTeamLeaderInfo()->name, "洛小溪");
    push(GCUpdateTeamDataNotify{});
    EXPECT_TRUE(team.hasTeam()) << "without data everything stays";
    // The message names the player himself, so he loses the whole team and not just a member.
    push(GCQuitTeamNotify{me});
    EXPECT_FALSE(team.hasTeam());
}

} // namespace
} // namespace zk
