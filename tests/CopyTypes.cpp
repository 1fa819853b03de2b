/*
 * Asks the processors of single copy types directly, by type and without entering a copy: which
 * tabs they show, when activities open, who may go to a boss and how a result becomes data for the
 * screen. Pushed messages, table rows and the server's player supply the state they judge by. The
 * tests change that state in steps, so the order of the blocks within a test matters. The last
 * four tests open small screens and check how they respond to taps and time.
 */
#include "engine/DeviceStore.h"
#include "events/Copy.h"
#include "loaddata/Arena.h"
#include "loaddata/Boss.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "module/modules/CopyModule/processor/Processor0.h"
#include "module/modules/CopyModule/processor/Processor11.h"
#include "practice/PracticeServer.h"
#include "protocol/Arena.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "support/PlayerTest.h"
#include "tables/Boss.h"

namespace zk {
namespace {

// What the types of copies have of their own.
class CopyTypes : public PlayerTest {
protected:
    CopyTypes() {
        enterGame();
        wait(.5);
    }
    template <class Rules = BaseProcessor> Rules& rules(int copyType) {
        return dynamic_cast<Rules&>(*the<CopyManager>().getProcessorByType(copyType));
    }
    Processor0& global() { return dynamic_cast<Processor0&>(*the<CopyManager>().getProcessor0()); }
    void setLevel(int level) { push(GCPlayerDataUpdata{{}, {{RoleProp::level, level}}}); }
    static std::vector<std::string> panels(BaseProcessor& type) {
        std::vector<std::string> names;
        for (const CopyTitle& title : type.getTitleInfoList()) names.push_back(title.uiName);
        return names;
    }
    using Names = std::vector<std::string>;
};

TEST_F(CopyTypes, TabsFollowLevelAndActivities) {
    Names both{"TaskCopyUI", "TeamsCopyUI"}, one{"TaskCopyUI"};
    setLevel(50);
    EXPECT_EQ(panels(rules(CopyDef::MainScene)), one);
    EXPECT_EQ(panels(rules(CopyDef::Hangup)), both);
    setLevel(90);
    EXPECT_EQ(panels(rules(CopyDef::MainScene)), both);
    int resets = 0;
    // The listener writes to a local variable, so it has to be removed before the test returns.
    // The first reset comes when the two activities become known, the second when Collect ends
    // after 3 seconds and Roast, with 60, takes its place.
    the<EventManager>().addEventListener(EventName::COPY_INFO_RESET_TITLE_INFO, &global(), [&resets] { ++resets; });
    push(GCCopyActivityStateNotify{{{CopyDef::RoastID, 60}, {CopyDef::CollectId, 3}}});
    wait(1.1);
    EXPECT_EQ(rules(CopyDef::MainScene).getExchangeInfo()->uiName, "CollectCopyUI");
    EXPECT_EQ(resets, 1) << "the open world hears of its activities";
    wait(3);
    EXPECT_EQ(rules(CopyDef::MainScene).getExchangeInfo()->uiName, "RoastCopyUI");
    EXPECT_EQ(resets, 2);
    the<EventManager>().removeEventListener(EventName::COPY_INFO_RESET_TITLE_INFO, &global());
}

// A time that is set stays, and goes down by the second; what is announced opens by itself.
TEST_F(CopyTypes, ActivitiesAreCountedDown) {
    setLevel(90);
    // A negative time announces: -3 opens in 3 seconds. After 2 it still reads 0; after 5 it has
    // been open for 2 and reads about 898, which makes 900 in all. The pushed 100 for Roast gives
    // way to the 40 set below: 38 after 2 seconds, 35 after 5.
    push(GCCopyActivityStateNotify{{{CopyDef::CollectId, -3}, {CopyDef::RoastID, 100}}});
    global().setActTime(CopyDef::RoastID, 40);
    wait(2);
    EXPECT_EQ(global().getActTime(CopyDef::RoastID), 38);
    EXPECT_EQ(global().getActTime(CopyDef::CollectId), 0);
    wait(3);
    EXPECT_EQ(global().getActTime(CopyDef::RoastID), 35);
    EXPECT_NEAR(global().getActTime(CopyDef::CollectId), 898, 1);
    // One level below the 90 set above, the activity reads 0 although it had 35 seconds left.
    setLevel(89);
    EXPECT_EQ(global().getActTime(CopyDef::RoastID), 0);
}

TEST_F(CopyTypes, ArenaReportsStayOnTheDevice) {
    std::string key = the<RoleManager>().getPlayerId() + "arenaReport";
    push(GCArenaReportNotify{
        .relation = 1, .playerId = "77", .playerName = "风轻扬", .result = 1, .rank = 5, .changeRank = 2});
    EXPECT_EQ(the<DeviceStore>().getStringForKey(key), "您挑战了风轻扬，挑战成功，排名上升至第5名http77url");
    // With the one above these make 13 reports. The newest stands first and ten stay, 12 down to
    // 3; 77, 1 and 2 drop off, and the url that closed the single report is missing after the
    // last.
    for (int i = 1; i <= 12; ++i) push(GCArenaReportNotify{.playerId = std::to_string(i), .playerName = "洛小溪"});
    std::string all = the<DeviceStore>().getStringForKey(key);
    EXPECT_TRUE(all.starts_with("洛小溪挑战了您，您不幸落败，排名不变http12url"));
    EXPECT_TRUE(all.ends_with("http3")) << all;
}

TEST_F(CopyTypes, DoorsToTheBosses) {
    standIn({ConsumerGuideData::key});
    int entered = 0;
    // Counts the entries. checkEnterCdt may call it at once and return true, or return false and
    // call it after the player has confirmed, as happens at the fatigue limit below. entered adds
    // up over the blocks.
    auto enter = [&entered](const CopyEntry&) { return ++entered, true; };
    BossNewOtherConfig& settings = require<BossNewOtherConfig>().add({1, ""});
    settings = {.fatigue2MaxValue = 100, .playerDieBuffId = 31, .price = 20};
    auto& tiring = rules<BossSceneProcessor>(CopyDef::BOSS53);
    EXPECT_TRUE(tiring.checkEnterCdt({.worldId = 105053}, enter));
    push(GCPlayerDataUpdata{{}, {{RoleProp::fatigueSecondValue, 100}}});
    EXPECT_FALSE(tiring.checkEnterCdt({.worldId = 105053, .leftScore = 0}, enter));
    tap("确定");
    EXPECT_TRUE(sees("BOSS积分已达上限"));
    tap("确定");
    EXPECT_EQ(entered, 2);
    the<SkillManager>().getBuffList()[31] = {.buffId = 31, .overlayCount = 5};
    EXPECT_EQ(tiring.getReliveData({}).reliveList[1].greyTime, 30);

    require<BossNewSceneConfig>().add({105054, ""}) = {
        .freeVipLevel = 6, .minVipLevel = 3, .costMoney = {RoleProp::gold, 50}};
    auto& home = rules<BossSceneProcessor>(CopyDef::BOSS54);
    push(GCPlayerDataUpdata{{}, {{RoleProp::vipLevel, 6}}});
    EXPECT_TRUE(home.checkEnterCdt({.worldId = 105054}, enter));
    // VIP 6 equals freeVipLevel and went straight in; 2 is below minVipLevel 3, so the guide opens
    // instead and entered stays at 3.
    push(GCPlayerDataUpdata{{}, {{RoleProp::vipLevel, 2}}});
    EXPECT_FALSE(home.checkEnterCdt({.worldId = 105054}, enter));
    EXPECT_EQ(openedWith<ConsumerGuideData>().openType, 3);
    EXPECT_EQ(entered, 3);

    // 3 tickets at the price of 20 set above make the 60元宝 he is asked for. Once the 3 lie in his
    // bag, he enters directly.
    require<CopyConfig>().find(105055)->ticket = {{0x20010002, 3}};
    auto& forbidden = rules<BossSceneProcessor>(CopyDef::BOSS55);
    EXPECT_FALSE(forbidden.checkEnterCdt({.worldId = 105055}, enter));
    EXPECT_TRUE(sees("花费60元宝"));
    close(BossItemTipsData::key);
    server().player()->addItem(0x20010002, 3);
    wait(.1);
    EXPECT_TRUE(forbidden.checkEnterCdt({.worldId = 105055}, enter));

    EXPECT_FALSE(home.getBossAttention(7));
    home.setBossAttention(7, 1);
    EXPECT_EQ(home.getBossAttention(7), 1);
    EXPECT_EQ(last<CGNewBossReliveCareReq>().monsterId, 7u);
}

TEST_F(CopyTypes, RuneTowerGoesOn) {
    auto& tower = rules(CopyDef::RuneTower);
    the<CopyRuneTowerManager>().setCurFloor(1);
    GCCopyResultNotify passed{
        .result = 1, .rewardItems = {{0x20500101, 1, 0}}, .firstRewardItems = {{0x20C00001, 1, 0}, {0x20010001, 1, 0}}};
    CopyOverData over = tower.getResultData(passed);
    EXPECT_EQ(over.funcName, "createPanel2");
    EXPECT_FALSE(over.leftClick->btnGray);
    ASSERT_EQ(over.firstItems.size(), 1u) << "titles are not shown";
    close(CopyUnLockRuneData::key);
    // The number of floors in the table is the top floor, which has no next one, so the left
    // button turns grey.
    the<CopyRuneTowerManager>().setCurFloor(int(the<CopyRuneTowerManager>().getMainCfg().size()));
    EXPECT_TRUE(tower.getResultData(passed).leftClick->btnGray);
    EXPECT_EQ(tower.getResultData({.result = 2}).funcName, "createFailPanel2");
}

TEST_F(CopyTypes, TeamsGainExperience) {
    auto& team = rules<Processor11>(CopyDef::ExpTeam);
    // The 12345 kills are shown as 1.23万. The experience, 7 + 3 = 10, goes into the text, and the
    // 9 potions are not listed here.
    push(GCCopyRoomExpDataNotify{.killMonsterNum = 12345});
    CopyOverData over =
        team.getResultData({.result = 1, .exp = 7, .rewardItems = {{0xA0400001, 3, 0}, {0x20010001, 9, 0}}});
    EXPECT_EQ(over.textMap[2].text, "10");
    EXPECT_EQ(over.textMap2[1].text, "1.23万");
    EXPECT_TRUE(over.itemList.empty());
    EXPECT_FALSE(team.checkJoinTeamCdt(424242));
}

// ---- the small screens inside a copy

TEST_F(CopyTypes, InspireAsksHowToPay) {
    int button = 0, chosen = -1;
    // The callback gets the button, 2 for 确定 and 1 for 取消, and the way to pay, 1 for copper and 2
    // for gold. The panel stays open after either button. With taelNum at 4 copper can still be
    // chosen; at 5 the choice moves to gold, so 确定 gives 2 although copper was tapped last.
    open(InspireTipsData{
        "每次2000", "每次5", 1, {&global(), [&](int tag, int index) { button = tag, chosen = index; }}});
    wait(.3);
    shot("copy-inspire");
    tap("元宝鼓舞");
    tap("元宝鼓舞");
    tap("确定");
    EXPECT_EQ(std::pair(button, chosen), std::pair(2, 2));
    tap("铜钱鼓舞");
    push(GCGetCopyRoomInspireRsp{.taelNum = 4});
    tap("取消");
    EXPECT_EQ(std::pair(button, chosen), std::pair(1, 1));
    push(GCGetCopyRoomInspireRsp{.taelNum = 5});
    tap("确定");
    EXPECT_EQ(chosen, 2);
}

TEST_F(CopyTypes, ItemsToUse) {
    UseItemListData list{.title = "提升效率", .desc = "使用经验药水可提升杀怪获得的经验"};
    int used = 0;
    list.itemList = {{0x20010001, "3", {{.text = "经验加倍一小时"}}}, {0x20010002, "0", {{.text = "经验三倍一小时"}}}};
    // The index counts from 1: the tap reaches the second item, whose count is "0". A wrong id
    // would leave -1.
    list.callFunc = {&global(), [&used](int index, ItemId itemId) { used = itemId == 0x20010002 ? index : -1; }};
    open(std::move(list));
    wait(.3);
    shot("copy-use-items");
    tap("使用");
    EXPECT_EQ(used, 2);
}

TEST_F(CopyTypes, UnlockedRunes) {
    int closed = 0;
    open(CopyUnLockRuneData{{0x20500101}, 3, {&global(), [&closed] { ++closed; }}});
    wait(.3);
    shot("copy-unlock-rune");
    // Nobody taps: after 3.3 seconds the panel has closed by itself and run its callback once.
    wait(3);
    EXPECT_FALSE(isOpen(CopyUnLockRuneData::key));
    EXPECT_EQ(closed, 1);
}

TEST_F(CopyTypes, GuildBossPays) {
    GangBossRewardData won;
    for (ItemId item : {0xA0500001u, 0x20010001u, 0x20010002u, 0x20030001u, 0x20030002u, 0x200C0103u, 0xA0300001u,
                        0xA0400001u, 0x20040001u})
        won.awardList.push_back({item, 3, 0});
    open(won);
    wait(1.5);
    shot("copy-guild-boss");
    EXPECT_TRUE(sees("挑战成功"));
    tap("确定");
    EXPECT_FALSE(isOpen(GangBossRewardData::key));
}

} // namespace
} // namespace zk
