/*
 * Tests the pages beside a fight on their own: rankings, lists of bosses, the guild's boss and the
 * fairyland. Most tests load a page with made-up data, update it in part and check what changes
 * and what stays. One lets the page live from server messages while the player walks about. Taps
 * on the pages end in a small receiver object that records them. The fixture owns the pages and
 * takes them down before the game itself.
 */
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "module/modules/CopyModule/CopyInfoModule.h"
#include "module/modules/MainModule/InfoPage/FairylandInfoPage.h"
#include "module/modules/MainModule/InfoPage/GangBossInfoPage.h"
#include "module/modules/MainModule/InfoPage/WorldBossInfoPage.h"
#include "practice/PracticeServer.h"
#include "state/copy/CopySceneManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Fairyland = 2090;
// Serves both as the monster id in requests and as the object type in the message that a monster
// has entered.
constexpr std::uint32_t Guardian = 0x70110006;

// The pages stand where a panel beside the fight holds them.
class BossPages : public PlayerTest {
protected:
    BossPages() {
        enterGame();
        _place = the<Scene>().root()->add<Node>()->pos(40, 640)->z(100);
    }
    // The pages and their place go first, while the game that they belong to is still there.
    void TearDown() override {
        closeAll();
        PlayerTest::TearDown();
    }
    // The returned pointer stays good until closeAll, because _made holds a reference. The page is
    // loaded before it is moved, and one frame lets it settle.
    template <class Page> Page* show(const Data& data = {}, Point at = {}) {
        auto* page = new Page(_place.get());
        _made.push_back(page);
        page->load(data);
        page->pos(at.x, at.y);
        frame();
        return page;
    }
    // The members are emptied before the work starts, so a second call finds nothing to do. Pages
    // are disposed of before the node that holds them.
    void closeAll() {
        for (auto& page : std::exchange(_made, {})) page->dispose();
        if (auto place = std::exchange(_place, {})) place->remove();
    }
    void enterFairyland() {
        enterMainScreen();
        the<CopySceneManager>().checkAndEnterScene({.worldId = Fairyland});
        wait(2);
    }
    static std::vector<HurtRank> ranks(int count) {
        std::vector<HurtRank> all;
        // Whole division gives falling values: 50.0, 25.0, 16.0, 12.0 and 10.0 for five ranks. The
        // number in each name lets a test tell which rows remain.
        for (int i = 1; i <= count; ++i) all.push_back({i, "侠客" + std::to_string(i), std::to_string(50 / i) + ".0"});
        return all;
    }
    // Receives the callbacks of the pages: the name of the last button tapped, and how often close
    // was called.
    struct Answers : Object {
        std::string found;
        int closed = 0;
        void find(Button* target) { found = target->name(); }
        void close() { ++closed; }
    };
    Ref<Answers> _answers = new Answers;
    Ref<Node> _place;
    std::vector<Ref<BasePage>> _made;
};

TEST_F(BossPages, ARankingShrinksAndTakesItsRedPacketsAlong) {
    TapFunc tap{_answers.get(), &Answers::find};
    // The health is given in percent here, while the lists of bosses take a fraction, where .4
    // reads as 40.00%.
    auto* page = show<WorldBossInfoPage>(WorldBossInfoData{.hpValue = 64.5,
                                                           .hurtValue = 12,
                                                           .rankList = ranks(4),
                                                           .pilaodu = 30,
                                                           .isShowAscription = true,
                                                           .showGangGiftFunc = tap,
                                                           .findBossFunc = tap});
    EXPECT_TRUE(sees("64.5%"));
    EXPECT_TRUE(sees("疲劳度：30"));
    EXPECT_TRUE(findNamed("owner"));
    show<WorldBossOtherListPage>(
        WorldBossListData{.bossList = {{{Guardian, .5, "赤焰魔君"}, {7, 0, "寒冰巨兽"}}}, .findFunc = tap}, {260, -70});
    show<WorldBossGangGiftPage>(WorldBossGangGiftData{"云中鹤", 15800, "云天盟", {_answers.get(), &Answers::close}},
                                {700, -100});
    show<WorldBossShieldGiftPage>(WorldBossShieldGiftData{0x20040002, {_answers.get(), &Answers::close}}, {760, -330});
    shot("boss-pages");

    // Health is left out of this update and keeps its value. The mark of the owner does not
    // outlast an update without isShowAscription.
    page->updatePage({.rankList = ranks(2)});
    frame();
    EXPECT_TRUE(sees("侠客2"));
    EXPECT_FALSE(sees("侠客3"));
    EXPECT_FALSE(findNamed("owner"));
    EXPECT_TRUE(sees("64.5%")) << "what isn't told stays";
    // A list that is given but empty differs from one that is left out: it clears the rows, and
    // the red packet goes with them.
    page->updatePage({.rankList = std::vector<HurtRank>{}});
    EXPECT_FALSE(findNamed("redPacket"));
    page->updatePage({.rankList = ranks(1), .noHongBao = true});
    EXPECT_FALSE(findNamed("redPacket"));
    // The flag of the update before is not remembered, so the red packet returns as soon as there
    // is a rank again.
    page->updatePage({.rankList = ranks(1)});
    EXPECT_TRUE(findNamed("redPacket"));
}

TEST_F(BossPages, AListOfBossesFollowsTheirOrderAndKeepsWhenAFallenOneIsBack) {
    TapFunc find{_answers.get(), &Answers::find};
    auto* page = show<WorldBossListPage>(
        WorldBossListData{.bossList = {{{7, 1, "甲"}, {8, .5, "乙"}}}, .pilaodu = 3, .findFunc = find});
    // The same two bosses come in reverse order, and the rows have to follow.
    page->updatePage({.bossList = {{{8, .4, "乙"}, {7, 0, "甲"}}}, .pilaodu = 4});
    frame();
    EXPECT_TRUE(sees("疲劳度：4"));
    EXPECT_TRUE(sees("40.00%"));
    EXPECT_TRUE(sees("0.00%")) << "of the fallen one, until its time is told";
    // Rows are named after the boss id, so the name handed to the callback tells which boss was
    // meant.
    tap(findNamed("8"));
    EXPECT_EQ(_answers->found, "8");
    // A greater y is higher on the screen, so boss 8, now first in the list, stands above 7.
    EXPECT_GT(findNamed("8")->toScreen({}).y, findNamed("7")->toScreen({}).y);
    // Boss 99 is not in the list and is passed over. The time for 7 must survive the next update,
    // in which its health is still 0, and give way once it has health again.
    page->updateItemTxt({{7, "05:00后刷新"}, {99, "?"}});
    page->updatePage({.bossList = {{{8, .3, "乙"}, {7, 0, "甲"}}}});
    frame();
    EXPECT_TRUE(sees("05:00后刷新"));
    shot("boss-list-page");
    page->updatePage({.bossList = {{{8, .3, "乙"}, {7, .9, "甲"}}}});
    frame();
    EXPECT_TRUE(sees("90.00%"));
}

TEST_F(BossPages, TheGuildsBossAndATeam) {
    TapFunc tapped{_answers.get(), &Answers::find};
    std::vector<HurtRank> own = ranks(5);
    // The first entry is the player's own, with a rank that does not fit its place in the list.
    own[0] = {12, "我的伤害", "1.5"};
    auto* boss = show<GangBossInfoPage>(GangBossInfoData{.progress = 80.5, .rankList = own, .findBossFunc = tapped});
    show<GangInfoPage>(GangInfoData{"仙盟BOSS未召唤", "盟主可召唤仙盟BOSS", tapped, "召唤", tapped}, {280, 0});
    auto* team = show<TeamHurtRankPage>(TeamHurtRankData{ranks(4)}, {560, 0});
    EXPECT_TRUE(sees("80.5%"));
    shot("guild-boss-pages");
    team->updatePage({});
    // The empty first entry stands for a player without a share. Both pages had a second rank
    // before, so its name vanishes only if both updates clear their old rows.
    boss->updatePage({.rankList = {{{}, {1, "侠客9", "40.0"}}}});
    frame();
    EXPECT_TRUE(sees("侠客9"));
    EXPECT_FALSE(sees("侠客2"));
    EXPECT_TRUE(sees("玩家")) << "only the heads stay";
}

TEST_F(BossPages, AFairylandsBossesLiveFromTheServer) {
    enterFairyland();
    // The wait has to cover the whole walk, as the page reacts to where he stands and not to the
    // order to go.
    auto walkTo = [this](float x) {
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.worldPt = {x, 650}});
        wait(4);
    };
    walkTo(1250);
    show<FairylandBossInfoPage>();
    wait(1);
    EXPECT_EQ(last<CGGetBossHurtListReq>().monsterId, Guardian);
    EXPECT_TRUE(sees("队长名称"));
    shot("fairyland-boss");

    // He leaves it behind, and comes back.
    push(GCObjLeaveNotify{{"somebody"}});
    forgetSent();
    walkTo(320);
    EXPECT_TRUE(sees("100.00%") || sees("前往"));
    shot("fairyland-bosses");
    wait(10.5);
    // One request at once and one each after five and ten seconds make three. The walk before adds
    // time, so more are allowed.
    EXPECT_GE(sent<CGGetSceneBossHPListReq>(), 3) << "every five seconds";
    push(GCGetSceneBossHPListRsp{.bossInfoMap = {{9, {.5, "丙"}}, {8, {.5, "乙"}}, {7, {.2, "甲"}}}});
    frame();
    tap("前往", 1);
    // The guardian comes into view, so the page turns from the list of bosses to the ranking of
    // its fight.
    push(GCObjEnterNotify{.monsterList = {{.objId = "boss", .objType = Guardian}}});
    wait(1);
    EXPECT_TRUE(sees("队长名称"));
    forgetSent();
    // Six seconds are longer than the interval of the list, so no request at all means that the
    // asking has stopped.
    wait(6);
    EXPECT_EQ(sent<CGGetSceneBossHPListReq>(), 0);
    tap("奖励预览");
    EXPECT_TRUE(sees("仙境钥匙"));
}

TEST_F(BossPages, AFairylandsTaskAndItsGateways) {
    auto& floors = the<Tables>().table<Boss7TaskConfig>();
    // The gateway named up leads on to floor 2, whose price of two keys is set below. The player
    // does not have them.
    floors.find(1)->next = "up";
    floors.find(1)->taskRewardList.resize(6, Reward{0x20040002, 1, 0});
    floors.add({2, ""}) = {.costKeyNum = 2};
    TapFunc use{_answers.get(), &Answers::find};
    auto* page = show<FairylandInfoPage>(FairylandInfoData{.floor = 1, .isHaveBoss = true, .useItemFunc = use});
    EXPECT_FALSE(findNamed("got"));
    EXPECT_FALSE(sees("前往上一层"));
    page->updateKillNum(5);
    EXPECT_FALSE(findNamed("got"));
    push(GCAddBuffNotify{{{.buffId = 3}}});
    EXPECT_FALSE(sees("已使用"));
    shot("fairyland-task");
    // Five kills were not enough; the sixth completes the task.
    page->updateKillNum(6);
    EXPECT_TRUE(findNamed("got"));
    // Buff 82 marks the item as used, whereas buff 3 before it changed nothing.
    push(GCAddBuffNotify{{{.buffId = 82}}});
    EXPECT_TRUE(sees("已使用"));

    // The counter of close serves as a count of entries here.
    Callback<void()> enter{_answers.get(), &Answers::close};
    page->onGateWayEvent({.objId = "down", .enterFunc = enter});
    EXPECT_EQ(_answers->closed, 1);
    // Bit 2 of the flag stands for floor 2, so 1 << 2 opens it without keys. The next call lacks
    // the bit: it asks first, then fails for want of keys, and the count stays at 2.
    page->onGateWayEvent({.objId = "up", .enterFunc = enter, .keyFlag = 1 << 2});
    EXPECT_EQ(_answers->closed, 2) << "free this time";
    page->onGateWayEvent({.objId = "up", .enterFunc = enter});
    wait(.3);
    tap("确定");
    wait(.3);
    EXPECT_EQ(_answers->closed, 2);
    EXPECT_TRUE(sees("仙境钥匙数量不足"));

    show<FairylandItemInfoPage>(FairylandItemInfoData{.itemId = 0x30000001, .useFunc = use, .closeFunc = enter},
                                {600, -260});
    shot("fairyland-item");
}

} // namespace
} // namespace zk
