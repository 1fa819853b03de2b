/*
 * Goes through the copies a player enters alone: choosing a difficulty, sweeping, buying entries,
 * rankings and the tower. Progress and sweeps are mostly set by pushing the server's notices by
 * hand, so a test decides the moment at which a sweep starts or ends. The window's answers are
 * read from the texts on screen and from the last request sent. The fixture forgets what was sent
 * on entering, so that counts begin at zero.
 */
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Mounts = CopyDef::sec_mount, First = 2201, Second = 2202, Third = 2203;

class SoloCopies : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        wait(.2);
        forgetSent();
    }
    // The default of 90 counts as mastered and can be swept; 60 is a pass that falls short of it,
    // as the first test shows.
    void pass(int copyId, int star = 90) {
        push(GCUpdateCopyDataNotify{{{copyId, {.state = CopyDef::StatePassed, .star = star}}}});
    }
    std::int64_t now() { return the<SchedulerCaller>().getServerTime(); }
};

TEST_F(SoloCopies, OpensOnTheHardestThatWasMastered) {
    pass(First);
    pass(Second, 60);
    // First has 90 and Second 60, so the window opens on First although Second is harder and
    // passed too. Once Third has 90 it opens there.
    open(SingleCopyEnterData{Mounts});
    EXPECT_TRUE(sees("坐骑试炼·初"));
    EXPECT_TRUE(sees("扫荡"));
    close(SingleCopyEnterData::key);
    pass(Third);
    open(SingleCopyEnterData{Mounts});
    wait(.4);
    EXPECT_TRUE(sees("坐骑试炼·终"));
    shot("solo-copy");
    tap("困难");
    EXPECT_TRUE(sees("坐骑试炼·中"));
    the<EventManager>().dispatchEvent(EventName::SINGLE_COPY_ENTER_MODULE_TO_SELECT_NEXT);
    EXPECT_TRUE(sees("坐骑试炼·中"));
    tap("深渊");
    EXPECT_TRUE(sees("通关后可扫荡"));
    tap("挑战");
    EXPECT_TRUE(sees("请先通关上一难度"));
    shot("solo-copy-locked");
    close(SingleCopyEnterData::key);
    wait(1);
    EXPECT_FALSE(open(SingleCopyEnterData{CopyDef::sec_comder}));
    wait(1);
    EXPECT_TRUE(sees("副本尚未开启"));
}

TEST_F(SoloCopies, ASweepFromItsStartToItsReward) {
    pass(First);
    open(SingleCopyEnterData{Mounts});
    tap("扫荡");
    EXPECT_TRUE(sees("01:00")) << "20 seconds for each star";
    tap("确定");
    EXPECT_EQ(last<CGAccomplishCopyReq>().copyId, First);
    // The notice carries the moment of the end in server time, not a duration, which is why now()
    // is added.
    push(GCUpdateAccomplishCopyNotify{First, now() + 61});
    EXPECT_TRUE(sees("立即完成"));
    shot("solo-copy-sweep");
    // The sweep belongs to First, but it blocks the challenge at the other difficulties as well,
    // and the refusal names First.
    tap("噩梦"); // whichever is selected
    tap("挑战");
    EXPECT_TRUE(sees("坐骑试炼·初正在扫荡中"));
    tap("坐骑试炼·终");
    tap("普通");
    tap("立即完成");
    EXPECT_TRUE(sees("是否花费2元宝"));
    tap("立即完成");
    EXPECT_EQ(last<CGDecAccomplishTimeReq>().copyId, First);
    // This plays the server's answer to the speeding up: one second is left, and the wait of 1.5
    // lets it run out without a further notice.
    push(GCUpdateAccomplishCopyNotify{First, now() + 1});
    wait(1.5);
    EXPECT_TRUE(sees("00:00") && sees("领取奖励")) << "it has run down meanwhile";
    tap("领取奖励");
    EXPECT_EQ(last<CGGetAccomplishRewardReq>().copyId, First);
    push(GCGetAccomplishRewardRsp{First, {{0x20030003, 5, 0}}});
    wait(.5);
    EXPECT_TRUE(sees("扫荡完成"));
    EXPECT_FALSE(sees("扫荡消耗")) << "it took no scrolls";
}

TEST_F(SoloCopies, ASweepForScrollsTellsWhatItTakes) {
    constexpr int Pets = 2501;
    pass(Pets);
    open(SingleCopyEnterData{CopyDef::sec_pet});
    tap("扫荡");
    // A sweep that costs something asks first, so nothing has been sent before 确定.
    EXPECT_EQ(sent<CGAccomplishCopyReq>(), 0);
    EXPECT_TRUE(sees("需消耗3张扫荡券") && sees("花费30元宝"));
    shot("solo-copy-scrolls");
    tap("确定");
    EXPECT_EQ(last<CGAccomplishCopyReq>().copyId, Pets);
}

TEST_F(SoloCopies, ASweepElsewhereComesFirst) {
    pass(First);
    push(GCUpdateAccomplishCopyNotify{2211, now() + 30});
    open(SingleCopyEnterData{Mounts});
    tap("扫荡");
    EXPECT_TRUE(sees("灵石矿洞正在扫荡中"));
    // An end that equals the present means the sweep is done. The window then offers its reward
    // instead of a refusal, and the claim goes out for 2211, not for the mount copy on screen.
    push(GCUpdateAccomplishCopyNotify{2211, now()});
    tap("扫荡");
    EXPECT_TRUE(sees("灵石矿洞已扫荡完成"));
    tap("确定");
    EXPECT_EQ(last<CGGetAccomplishRewardReq>().copyId, 2211);
}

// Two taps buy one entry, and there is a limit to them.
TEST_F(SoloCopies, EntriesAreBoughtOneByOne) {
    open(SingleCopyEnterData{Mounts});
    wait(.4);
    std::int64_t gold = server().player()->prop(RoleProp::gold) + server().player()->prop(RoleProp::bindGold);
    tap(findNamed("buy"));
    EXPECT_TRUE(sees("是否花费50"));
    // The answer has to be late, so that the second tap on "buy" falls while the first purchase is
    // still open. It must be ignored: one request, and 4/4 afterwards.
    server().delay = .1;
    // With this ticked the later taps buy without asking, which the loop below relies on.
    tap("本次登录不再提示");
    tap("购买");
    tap(findNamed("buy"));
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 1);
    wait(.3);
    EXPECT_TRUE(sees("4/4"));
    // Five more taps run past the daily limit. Purchases counted by the client must equal the
    // requests sent, so a tap beyond the limit sends nothing.
    for (int i = 0; i < 5; ++i) {
        tap(findNamed("buy"));
        wait(.3);
    }
    EXPECT_TRUE(sees("今日购买次数已用完"));
    const CopyProgress* progress = the<CopyManager>().getCopyItem(First);
    EXPECT_EQ(progress->buyTimes, sent<CGBuyCopyTimesReq>());
    // Both kinds of gold are added up because the price may come from either. Three purchases, for
    // example, would lower the sum by 150.
    EXPECT_EQ(server().player()->prop(RoleProp::gold) + server().player()->prop(RoleProp::bindGold),
              gold - 50 * progress->buyTimes);
}

TEST_F(SoloCopies, EntersAndComesBack) {
    open(SingleCopyEnterData{Mounts});
    the<EventManager>().dispatchEvent(EventName::GUIDE_SINGLE_COPY_CHALLENGE_EVENT);
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), First);
    EXPECT_FALSE(isOpen(SingleCopyEnterData::key));
}

TEST_F(SoloCopies, Rankings) {
    open(SingleCopyEnterData{Mounts});
    wait(.3);
    tap("独孤求败");
    wait(.4);
    EXPECT_TRUE(sees("独孤求败") && sees("01:02") && sees("未上榜"));
    shot("copy-rank");
    close(CopyRankData::key);

    CopyRankData floors;
    floors.copyId = CopyDef::COPY_ID_TOWER;
    // The own rank comes from the place in the list: the player's id is in the second entry, hence
    // 我的排名：2.
    floors.rankList = {{"x", "甲", 37, 2059800}, {the<RoleManager>().getPlayerId(), "我", 36, 4}};
    open(floors);
    EXPECT_TRUE(sees("通关层数") && sees("37") && sees("2059800") && sees("我的排名：2"));
    close(CopyRankData::key);

    CopyRankData boss;
    boss.copyId = 105128;
    boss.rankList = {{"x", "甲", 8123, 5}};
    open(boss);
    EXPECT_TRUE(sees("BOSS等级") && sees("02:03"));
}

TEST_F(SoloCopies, TheTowerStartsWhereItMay) {
    struct {
        int best, from;
        std::vector<std::string> floors;
    } cases[] = {{0, 1, {"当前第1层", "第2层", "第3层", "第4层"}},
                 {5, 4, {"第3层", "当前第4层", "第5层", "第6层"}},
                 {7, 7, {"第4层", "第5层", "第6层", "当前第7层"}}};
    for (const auto& each : cases) {
        the<CopyManager>().setTowerFloor(each.best);
        open("TowerEnter");
        wait(.3);
        for (const std::string& floor : each.floors) EXPECT_TRUE(sees(floor)) << each.best << floor;
        EXPECT_TRUE(sees("最高通关：第" + std::to_string(each.best) + "层"));
        if (each.best == 5) shot("tower-enter");
        // The last window stays open, because the taps after the loop need it, and its floor 7 is
        // the line that the request must carry.
        if (each.best < 7) close("TowerEnter");
    }
    tap("查看");
    wait(.3);
    EXPECT_TRUE(isOpen(CopyRankData::key));
    close(CopyRankData::key);
    tap("查看");
    EXPECT_TRUE(isOpen(CopyRankData::key));
    // The second look uses the ranking already received.
    EXPECT_EQ(sent<CGCopyRankReq>(), 1);
    close(CopyRankData::key);
    tap("立即挑战");
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, 110044);
    EXPECT_EQ(last<CGEnterSceneReq>().line, 7);
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::COPY_ID_TOWER);
}

} // namespace
} // namespace zk
