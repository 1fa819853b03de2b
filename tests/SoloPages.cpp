/*
 * Walks through the pages of the copy hall, from plot and advance copies to the two towers and the
 * VIP copies. The fixture opens the functions directly in FuncManager, and show() then opens the
 * hall on one page. Progress comes in as pushed notices or is written into CopyManager, before or
 * while the page is open, and the page must follow. Tests then check the order of cards, the texts
 * and the request or copy that a tap leads to.
 */
#include "core/Tables.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "protocol/Tower.h"
#include "protocol/World.h"
#include "state/activity/OpenActivityManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The values go to the hall as openPage. Number 4 is skipped, so Vip is 5 and Realm 6.
enum Page : int { Advance = 1, Experience, Plot, Vip = 5, Realm };

// The pages of the hall for one player.
class SoloPages : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        wait(.2);
        for (int funcId : {450, 76, 77, 78, 79, 80, 81}) the<FuncManager>().setFuncState(funcId, true);
    }
    void show(Page page) {
        // Forgetting comes before the opening, so requests made by the page itself count too.
        forgetSent();
        ASSERT_TRUE(open("Copy2", CopyData{.openPage = page}));
        wait(.4);
    }
    void pass(int copyId, CopyProgress progress = {}) {
        // The state is set here whatever the caller gave; the other fields, such as times, are
        // kept.
        progress.state = CopyDef::StatePassed;
        push(GCUpdateCopyDataNotify{{{copyId, progress}}});
    }
    // From left to right.
    std::vector<std::string> order(const std::vector<std::string>& titles) const {
        // The result keeps the order of texts() and not that of the titles asked for. A text must
        // equal a title in full to be counted.
        std::vector<std::string> found;
        for (const std::string& text : texts())
            if (std::ranges::count(titles, text)) found.push_back(text);
        return found;
    }
};

TEST_F(SoloPages, PlotCopies) {
    pass(2402, {.times = 1});
    show(Plot);
    EXPECT_EQ(order({"古墓疑云", "狐影迷踪", "雪岭孤村"}),
              (std::vector<std::string>{"狐影迷踪", "古墓疑云", "雪岭孤村"}))
        << "what is passed comes first";
    shot("copy-plot");
    tap("一键扫荡");
    EXPECT_TRUE(std::ranges::count(last<CGAccomplishCopyGroupReq>().copyList, 2402));
    push(GCAccomplishCopyGroupRsp{{{0x20030001, 3, 0}}});
    EXPECT_TRUE(isOpen(CopyOverData::key));
    close(CopyOverData::key);
    // With one run used the copy could still be swept; with two it is done for the day, and the
    // open page must say so.
    pass(2402, {.times = 2});
    EXPECT_TRUE(sees("今日已通关") && sees("当前没有可扫荡的副本"));
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_PLOT_START_BATTLE_EVENT, CopyStartEvent{.index = 2});
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 2401);
    EXPECT_FALSE(isOpen("Copy2"));
}

TEST_F(SoloPages, AdvanceCopies) {
    server().player()->setProp(RoleProp::goldMember, 3);
    frame();
    // The row is changed in place and the opening of the server set to now, so that the activity
    // doubles the rewards of single copies.
    the<OpenActivityManager>().getCfg(310001)->otherParam.copyTypes = {CopyDef::Single};
    push(GCPlayerDataUpdata{.baseAttrI64 = {{RoleProp::serverOpenTime, the<SchedulerCaller>().getServerTime()}}});
    pass(2202, {.times = 1});
    // Copy 2203 is open and unused, 2201 has used up its entries and can be reset, and 2202 was
    // passed once. That gives the order 2203, 2201, 2202.
    push(GCUpdateCopyDataNotify{
        {{2201, {.times = 4, .state = 1}}, {2203, {.state = 1}}, {2211, {.state = 0}}, {111105, {.state = 0}}}});
    show(Advance);
    EXPECT_EQ(order({"坐骑试炼·初", "坐骑试炼·中", "坐骑试炼·终"}),
              (std::vector<std::string>{"坐骑试炼·终", "坐骑试炼·初", "坐骑试炼·中"}))
        << "open ones, those to be bought, the rest";
    EXPECT_TRUE(sees("双倍") && sees("重置") && sees("剩余次数：3"));
    shot("copy-advance");
    EXPECT_FALSE(findNamed("back"));
    tap(findNamed("on"));
    wait(.5);
    shot("copy-advance-more");
    ASSERT_TRUE(findNamed("back"));
    // Back to the first cards, because the one with 重置 is there.
    tap(findNamed("back"));
    wait(.5);
    tap("重置");
    EXPECT_TRUE(sees("今日还可购买"));
    tap("购买");
    EXPECT_EQ(last<CGBuyCopyTimesReq>().copyId, 2201);
    wait(.3);

    // The window is replaced, so the data it would have got can be read and its button called by
    // hand.
    standIn({CopyClearData::key});
    tap("一键扫荡");
    const auto& all = openedWith<CopyClearData>();
    // Three free entries less the one used leave 2 for 2202. The copies that were not passed add
    // nothing.
    EXPECT_EQ(all.freeRemainTimes, 2) << "of the only one that was passed";
    EXPECT_EQ(all.itemList[1].front().count, 4 * 2 * 2) << "twice, for the activity";
    // Sweeps beyond the free ones cost 50 each.
    EXPECT_EQ(all.clearCost, 50 * (all.payRemainTimes - all.freeRemainTimes));
    all.rightCallback();
    EXPECT_EQ(last<CGAccomplishCopyGroupReq>().copyList, std::vector<int>{2202});
    EXPECT_EQ(last<CGAccomplishCopyGroupReq>().buyFlag, 1);
}

template <class Row> void expectPaid() {
    // Counts are summed by item, so order and splitting don't matter: 2 and 3 of one item equal a
    // single reward of 5.
    auto told = [](const std::vector<Reward>& rewards) {
        std::map<ItemId, std::int64_t> counts;
        for (const Reward& reward : rewards) counts[reward.itemId] += reward.count;
        return counts;
    };
    for (const Row* row : rowsOf<Row>())
        if (row->index) EXPECT_EQ(told(row->rewardItems), told(rowOrNone<CopyConfig>(row->copyId).item)) << row->copyId;
}
TEST_F(SoloPages, CopiesPayWhatTheirCardsShow) {
    expectPaid<CopySingleConfig>();
    expectPaid<CopyPlotConfig>();
    expectPaid<CopyVipConfig>();
}

TEST_F(SoloPages, ExperienceTower) {
    // One wave was done today, so the next is 2. The best ever is 8, so waves up to 8 can be
    // swept. First rewards are taken up to 3, which leaves those after it up to 8.
    push(GCGetExpTowerInfoRsp{.expCopyMaxWaveDaily = 1, .expCopyMaxWaveHistory = 8, .expCopyFirstRewardFlag = 3});
    show(Experience);
    EXPECT_TRUE(sees("挑战第2波") && sees("可扫荡"));
    shot("copy-exp");
    standIn({CopyTipsData::key});
    // Wave 12 lies beyond the best of 8, so the tap shows the reward and claims nothing.
    tap("第12波");
    EXPECT_FALSE(openedWith<CopyTipsData>().txtList.empty()) << "what it would bring";
    close(CopyTipsData::key);
    EXPECT_EQ(sent<CGGetExpTowerFirstRewardReq>(), 0);
    tap("第5波");
    EXPECT_EQ(last<CGGetExpTowerFirstRewardReq>().wave, 8) << "all at once";
    push(GCGetExpTowerFirstRewardRsp{8});
    forgetSent();
    // The answer has raised the mark to 8, so the same reward can't be asked for twice.
    tap("第8波");
    EXPECT_EQ(sent<CGGetExpTowerFirstRewardReq>(), 0);

    push(GCAccomplishTowerCopyRsp{CopyDef::MiJing, 5, {}});
    EXPECT_FALSE(isOpen(CopyOverData::key)) << "that was another tower";
    // The sweep brings today's waves level with the best ever: the next is 9, and nothing is left
    // to sweep.
    push(GCAccomplishTowerCopyRsp{CopyDef::ExpTower, 8, {{0xA0400001, 5000, 0}}});
    EXPECT_TRUE(isOpen(CopyOverData::key));
    close(CopyOverData::key);
    EXPECT_TRUE(sees("挑战第9波"));
    EXPECT_FALSE(sees("可扫荡"));
    tap("挑战第9波");
    EXPECT_EQ(last<CGEnterSceneReq>().line, 9);
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), CopyDef::COPY_ID_EXP_TOWER);
}

TEST_F(SoloPages, ExperienceTowerIsDone) {
    push(GCGetExpTowerInfoRsp{.expCopyMaxWaveDaily = 30, .expCopyMaxWaveHistory = 30, .expCopyFirstRewardFlag = 30});
    show(Experience);
    shot("copy-exp-done");
    tap("已全部通关");
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0) << "its last wave isn't fought again and again";
}

TEST_F(SoloPages, SecretRealm) {
    // The data must be in place before the page opens. One storey is done today and 12 waves of
    // the next, hence storey 2, wave 13; the best of 2 storeys is above today's 1, so a sweep is
    // offered.
    the<CopyManager>().getMiJingData() = {
        .nimbusCopyDailyNum = 1, .nimbusCopyHistoryNum = 2, .nimbusCopyDailyWave = 12};
    show(Realm);
    EXPECT_TRUE(sees("第2层第13关") && sees("可扫荡"));
    shot("copy-realm");
    auto placeOf = [this](const char* storey) { return find(storey)->toScreen(Point{}).x; };
    float place = placeOf("第2层");
    Point middle = Point{the<Scene>().size().width / 2 - 54, 400};
    // A drag of 300 springs back, while one of 500 turns the page. Storey 3 must then stand
    // exactly where storey 2 stood.
    drag(middle, middle + Point{-300, 0}, .5);
    wait(.5);
    EXPECT_NEAR(placeOf("第2层"), place, 1) << "less than half a page";
    drag(middle + Point{100, 0}, middle + Point{-400, 0}, .5);
    wait(.5);
    EXPECT_NEAR(placeOf("第3层"), place, 1);
    drag(middle + Point{-100, 0}, middle + Point{400, 0}, .5);
    wait(.05);
    // A touch during the glide must not leave the page between two storeys.
    tapAt(middle); // it is caught on its way
    wait(.5);
    EXPECT_NEAR(placeOf("第2层"), place, 1);
    tap("开始挑战");
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, 110051);
    EXPECT_EQ(last<CGEnterSceneReq>().line, 13);
}

TEST_F(SoloPages, SecretRealmIsSweptAndDone) {
    the<CopyManager>().getMiJingData() = {.nimbusCopyDailyNum = 0, .nimbusCopyHistoryNum = 5};
    show(Realm);
    // The sweep brings today's storeys from 0 to 5, the last one, so the button has nothing left
    // to start.
    push(GCAccomplishTowerCopyRsp{CopyDef::MiJing, 5, {{0x20030002, 30, 0}}});
    EXPECT_TRUE(isOpen(CopyOverData::key));
    close(CopyOverData::key);
    EXPECT_TRUE(sees("已通关全部层数"));
    forgetSent();
    tap("开始挑战");
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
}

TEST_F(SoloPages, VipCopies) {
    server().player()->setProp(RoleProp::vipLevel, 4);
    frame();
    show(Vip);
    shot("copy-vip");
    tap("昆仑宝库");
    EXPECT_TRUE(sees("VIP等级不足"));
    shot("copy-vip-closed");
    tap("进入挑战");
    wait(.3);
    // The refusal leaves the player outside any copy, with the hall still open.
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_TRUE(isOpen("Copy2"));
    wait(3); // until the words of the refusal have gone
    server().player()->setProp(RoleProp::vipLevel, 6);
    frame();
    EXPECT_FALSE(sees("VIP等级不足")) << "he has recharged";
    // The start event carries no index, so the copy has to be selected first.
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_VIP_COPY, IndexEvent{2});
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_VIP_START_BATTLE_EVENT);
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 2601);
}

} // namespace
} // namespace zk
