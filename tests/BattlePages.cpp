/*
 * Builds the info pages that stand beside battles straight from data, without entering any battle.
 * The fixture hangs them under one node, loads and places them, and disposes of them afterwards.
 * Tests then hand a page new data, switch its tabs and read the texts on the screen. Callbacks
 * given to the pages write into one shared object, whose counters show which button was tapped and
 * with what argument. Many checks concern order: data that comes after a tab was chosen, and
 * updates that fill in just some of the fields.
 */
#include "engine/Button.h"
#include "engine/ProgressBar.h"
#include "engine/Scene.h"
#include "module/modules/MainModule/InfoPage/BattleInfoPage.h"
#include "module/modules/MainModule/InfoPage/DuelInfoPages.h"
#include "module/modules/MainModule/InfoPage/GoldBattleInfoPage.h"
#include "module/modules/MainModule/InfoPage/PVPBossInfoPage.h"
#include "module/modules/MainModule/InfoPage/PVPTowerInfoPage.h"
#include "module/modules/MainModule/InfoPage/ServerBattleInfoPage.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class BattlePages : public PlayerTest {
protected:
    BattlePages() {
        enterGame();
        // Page positions are relative to this node: a page shown at 600, -280 ends up at 640, 360.
        _place = the<Scene>().root()->add<Node>()->pos(40, 640);
    }
    // The page is recorded before it loads, so TearDown disposes of it whatever the test does
    // later. The plain pointer handed back stays good until then, because the list holds a
    // reference.
    template <class Page> Page* show(const Data& data = {}, Point at = {}) {
        auto* page = new Page(_place.get());
        _made.push_back(page);
        page->load(data);
        page->pos(at.x, at.y);
        return page;
    }
    // Pages go before the node they hang on, and the base class comes last. Exchanging the members
    // with empty ones means nothing is left to be released a second time when the fixture is
    // destroyed.
    void TearDown() override {
        for (auto& page : std::exchange(_made, {})) page->dispose();
        std::exchange(_place, {})->remove();
        PlayerTest::TearDown();
    }
    // Where the callbacks leave their traces. The lambdas hold a bare pointer to it, and the
    // fixture's reference keeps it alive as long as the pages need it.
    struct Answers : Object {
        std::string chased;
        int used = 0, shown = 0, tapped = 0;
    };
    Ref<Answers> _answers = new Answers;
    // Stands behind several buttons at once, so tapped is a running total and not a count for one
    // button. It has to be declared after _answers, since members are initialised in the order of
    // declaration.
    TapFunc _tap{_answers.get(), [answers = _answers.get()] { ++answers->tapped; }};
    Ref<Node> _place;
    std::vector<Ref<BasePage>> _made;
    const OwnScore Own{120, 300, {{0x20040002, 1, 0}, {0x20040003, 2, 0}}};
};

TEST_F(BattlePages, TheBattlefieldsTabsLeadFromViewToView) {
    auto* page = show<BattleInfoPage>();
    // No data yet: the tab can be chosen, but it has nobody to offer for chasing.
    tap("三界名将");
    EXPECT_FALSE(sees("追杀"));
    BattleInfoData data{
        .geren = Own,
        .zhenying = {{10, 20, 30}},
        .mingjiang = {{BattleInfoData::Leader{"云中鹤", "9"}, std::nullopt, std::nullopt}},
        .chaseFunc = {_answers.get(), [answers = _answers.get()](const PlayerId& id) { answers->chased = id; }}};
    page->updatePage(data);
    frame();
    EXPECT_TRUE(sees("120"));
    shot("battle-own");
    tap("三界名将");
    EXPECT_TRUE(sees("云中鹤"));
    // The node carries the leader's player id as its name, and that id is what the callback gets.
    tap(findNamed("9"));
    EXPECT_EQ(_answers->chased, "9");
    shot("battle-leaders");
    data.mingjiang = {{}};
    page->updatePage(data);
    EXPECT_TRUE(sees("云中鹤")) << "until the view is built anew";
    tap("个人积分");
    tap("阵营积分");
    EXPECT_TRUE(sees("30分"));
    shot("battle-camps");
    // Here an update does reach the open view: taking the camps' scores away clears them at once,
    // while the leaders above stayed.
    data.zhenying.reset();
    page->updatePage(data);
    EXPECT_FALSE(sees("30分"));
}

TEST_F(BattlePages, TheSiegeShowsTheBestGuildsAndHisOwn) {
    auto* page = show<SiegeInfoPage>();
    tap("仙盟排名");
    using Row = SiegeInfoData::Row;
    // The first three places are the best guilds, the third of them empty, and the fourth is his
    // own. His guild is also second best, so its name has to appear twice.
    page->updatePage(
        {Own, SiegeInfoData::Gangs{
                  62.5, {{Row{1, "破军堂", 900}, Row{2, "云天盟", 700}, std::nullopt, Row{2, "云天盟", 700}}}}});
    EXPECT_TRUE(sees("62.5%"));
    EXPECT_TRUE(find("云天盟", 2));
    shot("siege-guilds");
    tap("个人积分");
    EXPECT_TRUE(sees("300"));
    EXPECT_FALSE(sees("云天盟"));
}

TEST_F(BattlePages, ADuelsLivesAndBuffs) {
    auto* answers = _answers.get();
    GoldBattleInfoData data{.selfInfo = {5, "一区·云中鹤", 800, 1000},
                            .rivalInfo = {3, "", 1, 1},
                            .buff1 = {83, 30, "icon/item/icon_miyao.png", "使用秘药"},
                            .buff2 = {82, 20, "icon/item/icon_daliwan.png", "使用药丸"},
                            .useFunc = {answers, [answers](int id) { answers->used = id; }},
                            .showBuffFunc = {answers, [answers](int id) { answers->shown = id; }}};
    auto* page = show<GoldBattleInfoPage>(data);
    frame();
    // The button uses the buff and the icon explains it. Each has its own callback, so one tap
    // must leave the other's value alone.
    tap("使用药丸");
    EXPECT_EQ(_answers->used, 82);
    EXPECT_EQ(_answers->shown, 0);
    tap(findNamed("buff83"));
    EXPECT_EQ(_answers->shown, 83);
    page->updateBuffBtn(82, true, "29秒");
    // Neither buff has the id 1, so this must pass without touching a button.
    page->updateBuffBtn(1, true, "?");
    data.selfInfo.lifeCount = 2;
    data.rivalInfo.name = "二区·铁如山";
    page->updatePage(data);
    EXPECT_TRUE(sees("铁如山")) << "who he is may be told later";
    shot("gold-battle");
    show<GoldBattleBuffPage>(GoldBattleBuffData{.buffId = 83,
                                                .name = "秘药",
                                                .desc = "受到的伤害降低20%。",
                                                .icon = "icon/item/icon_miyao.png",
                                                .useFunc = data.useFunc},
                             {600, -280});
    shot("gold-battle-buff");
    tap("使用", 1);
}

TEST_F(BattlePages, CitiesAndTheirDivineBeast) {
    CityBattleData city{.hpRate = 1,
                        .serverName = "暂无",
                        .rankList = {{{}, {}, {}}},
                        .btnText = "驯服神兽",
                        .findFunc = _tap,
                        .showRankFunc = _tap};
    auto* outer = show<ServerBattleInfoPage>(city);
    outer->showNormalPage();
    EXPECT_TRUE(sees("100.0%"));
    // The outer city names a server and the local one a guild, though both pages take the same
    // data.
    city.gangName = "云天盟";
    auto* guilds = show<LocalBattleInfoPage>(city, {300, 0});
    guilds->showNormalPage();
    // The rate is a share of 1 and is rounded to one decimal: .4567 becomes 45.7%. The first row
    // is flagged as his, and that is where the node named own comes from.
    outer->updateNormalPage(
        {.hpRate = .4567,
         .serverName = "一区",
         .serverId = 1,
         .rankList = {{{"1", "一区", "60.0%", true}, {"2", "二区", "30.0%"}, {"3", "三区", "10.0%"}}}});
    frame();
    EXPECT_TRUE(sees("45.7%"));
    EXPECT_TRUE(findNamed("own"));

    // From here on the same data serves the other face of both pages, with the state of the
    // totems, the text and the shields filled in.
    city.txtMap = {{TextRun{.text = "图腾已摧毁"}}};
    city.txt = "驯服神兽，获得它的力量";
    city.name = "云中鹤";
    city.curShieldNum = 7;
    auto* royal = show<ServerBattleInfoPage>(city, {600, 0});
    royal->showKingPage();
    show<LocalBattleInfoPage>(city, {900, 0})->showKingPage();
    EXPECT_TRUE(sees("7/10"));
    // The page has to be there before the events go out, or nobody would hear the cooldowns start.
    show<ServerBattleSkillPage>({}, {600, -420});
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{202});
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{7});
    wait(1.2);
    shot("city-battle");
    // No shield and everything else at its default: the update has to get through with this
    // little.
    royal->updateKingPage({.curShieldNum = 0});
}

TEST_F(BattlePages, ADuelsRankingMarksHisOwnPlace) {
    auto* page = show<PVPInfoPage>();
    // Chosen while there is nothing to rank. The page must remember the tab and build the ranking
    // when the data arrives.
    tap("排名");
    EXPECT_FALSE(sees("名次"));
    std::string own = the<RoleManager>().getHumanData()->getRoleName();
    // His row is given by rank and name alone, so the name is what can tell the page that it is
    // his.
    std::vector<DuelRankRow> ranking{{.rank = 1, .roleName = "云中鹤", .score = 900}, {.rank = 2, .roleName = own}};
    // Ranks 3 to 29 with scores from 27 down to 1, more rows than the two that matter, to fill the
    // list.
    for (int rank = 3; rank < 30; ++rank) ranking.push_back({.rank = rank, .roleName = "侠客", .score = 30 - rank});
    page->updatePage({Own, ranking});
    EXPECT_TRUE(sees("云中鹤")) << "what he chose before the data had come";
    EXPECT_TRUE(sees(own));
    shot("duel-ranking");
    tap("积分", 2);
    EXPECT_TRUE(sees("300"));
    EXPECT_FALSE(sees("云中鹤"));
    shot("duel-own");
    // An empty ranking is not the same as none: the heading is shown now, while without data it
    // was missing above.
    page->updatePage({Own, std::vector<DuelRankRow>()});
    tap("排名");
    EXPECT_TRUE(sees("名次"));
}

TEST_F(BattlePages, TheWaitingRoomForTwoAgainstFour) {
    standIn({"PVPAcrossScordRank"});
    auto* page = show<PVPAcrossInfoPage>();
    // 9 is one short of the item prize; with 10 the hint at the prize gives way to the note that
    // it was received.
    GCGet2v4InfoRsp info{.score = 70, .count = 9, .player = {.roleName = "铁如山", .serverName = "二区", .score = 99}};
    page->updatePage(info);
    EXPECT_TRUE(sees("(道具奖励)"));
    EXPECT_FALSE(sees("已领取"));
    info.count = 10;
    page->updatePage(info);
    EXPECT_FALSE(sees("(道具奖励)"));
    EXPECT_TRUE(sees("已领取"));
    shot("duel-across-own");
    tap(findNamed("btn2"));
    EXPECT_TRUE(sees("二区.铁如山"));
    // Ranks on both sides of the steps: 3 still gives 30 and 4 gives 20, 10 still gives 20 and 11
    // gives 10. Far down, 101 gives 5.
    const std::pair<int, const char*> prizes[] = {{1, "50"}, {3, "30"}, {4, "20"}, {10, "20"}, {11, "10"}, {101, "5"}};
    for (auto [rank, count] : prizes) {
        info.rank = rank;
        page->updatePage(info);
        // For rank 1 the number must be on the page twice, for the others once is enough.
        EXPECT_TRUE(find(count, rank == 1 ? 2 : 1)) << rank;
    }
    shot("duel-across-ranking");
    tap("积分排名");
    EXPECT_TRUE(isOpen("PVPAcrossScordRank"));
}

TEST_F(BattlePages, GuildsFightOverABoss) {
    auto* answers = _answers.get();
    // Separate fields for explaining a buff and for seeking a resource, so a mix-up of the two
    // callbacks would be noticed.
    Callback<void(int)> shown{answers, [answers](int side) { answers->shown = side; }};
    Callback<void(int)> used{answers, [answers](int side) { answers->used = side; }};
    auto* page = show<PVPBossInfoPage>(PVPBossInfoData{.groupImg = "word/xianmengzhengba_zi_shou.png",
                                                       .progress = 100,
                                                       .gangName = "云天盟",
                                                       .score = 120,
                                                       .nextScore = "达到300积分可获得奖励：",
                                                       .nextItems = Own.itemList,
                                                       .bufficon1 = "icon/item/icon_miyao.png",
                                                       .bufficon2 = "icon/item/icon_daliwan.png",
                                                       .findBossFunc = _tap,
                                                       .showSkillInfoFunc = shown,
                                                       .findResPosFunc = used,
                                                       .showHurtRankPageFunc = _tap,
                                                       .showGangRankPageFunc = _tap,
                                                       .showPlayerRankPageFunc = _tap});
    frame();
    tap("前往");
    tap("伤害排名");
    // Two different buttons were tapped, and both report to the same counter.
    EXPECT_EQ(_answers->tapped, 2);
    tap(findNamed("buff2"));
    EXPECT_EQ(_answers->shown, 2);
    tap("进攻资源");
    EXPECT_EQ(_answers->used, 1);
    // A field left empty here keeps what the page had: the guild's name is still shown, while the
    // progress moves on. It is given in percent, so 41.26 becomes 41.3%, unlike the cities' share
    // of 1.
    page->updatePage({.progress = 41.26, .score = 130});
    EXPECT_TRUE(sees("41.3%"));
    EXPECT_TRUE(sees("云天盟"));

    // The third name is far too long for its column; the picture shows how the page copes.
    const std::vector<FightRank> ranks{
        {1, "破军堂", "900"}, {2, "云天盟", "700"}, {3, "一个名字特别特别长的仙盟", "5"}};
    // show() has put it at the page node's origin, and this moves it aside, so that the live
    // ranking fits next to it.
    show<PVPBossRankPage>(PVPBossRankData{ranks, 2, 700})->pos(420, -250);
    auto* live = show<PVPBossRankPage2>(PVPBossRankData2{.title = "伤害排名",
                                                         .title3 = "伤害",
                                                         .rankInfo = ranks,
                                                         .txt1 = "仙盟排名：2",
                                                         .txt2 = "仙盟伤害：12.5%",
                                                         .txt3 = "仙盟伤害为全体成员对BOSS造成的伤害之和",
                                                         .btnTxt = "伤害排名奖励",
                                                         .showRewardFunc = _tap},
                                        {760, -270});
    shot("guild-boss-fight");
    tap("伤害排名奖励");
    EXPECT_EQ(_answers->tapped, 3);
    // The buff page comes to the very same place, so the ranking has to make room first.
    live->hidePage();
    show<SkillInfoPage>(SideBuffData{.name = "#0b8109守护之力",
                                     .curTxt = "攻击提升30%（每层10%）",
                                     .floor = 3,
                                     .res = 40,
                                     .group = "守方",
                                     .findResource = {answers, [answers] { ++answers->tapped; }}},
                        {760, -270});
    shot("guild-boss-buff");
    tap("点击前往击杀资源怪");
    // Still the same total: two taps on the main page, one for the rewards, one here.
    EXPECT_EQ(_answers->tapped, 4);
}

TEST_F(BattlePages, TheTowersEntryAndLog) {
    auto* entry = show<PVPTowerEnterPage>(
        PVPTowerEnterData{.level = 80,
                          .openTime = "详见活动大厅",
                          .rewardItems = {{0x20040002, 1, 0}, {0x20040003, 2, 0}, {0x20030003, 50, 0}},
                          .enterFunc = _tap,
                          .showRuleFunc = _tap,
                          .showLogFunc = _tap,
                          .showHonerShopFunc = _tap},
        {600, -280});
    frame();
    shot("tower-entry");
    for (const char* button : {"进入", "日志", "荣誉商城"}) tap(button);
    tap(findNamed("rule"));
    // Three buttons and the rules make four, so each of them has called back.
    EXPECT_EQ(_answers->tapped, 4);
    // The page follows the player's own attribute; nobody calls updatePage for it.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::arenaMoney, 777}}});
    EXPECT_TRUE(sees("777")) << "what the shop has left him";
    entry->hidePage();
    PVPTowerLogData log;
    // 39 rows, and the last number falls with the rank: the first has 3999.
    for (int rank = 1; rank < 40; ++rank) log.logInfo.push_back({rank, "一区·云中鹤", 9, 30, 12, 4000 - rank});
    auto* page = show<PVPTowerLogPage>(log, {600, -280});
    EXPECT_TRUE(sees("3999"));
    shot("tower-log");
    // An update without rows must clear the old ones away.
    page->updatePage({});
    EXPECT_FALSE(sees("云中鹤"));
}

TEST_F(BattlePages, AFloorOfTheTower) {
    PVPTowerInfoData data{.floor = 5,
                          .tips = "本层死亡有几率降层",
                          .color = Color::rgb(0xff5a46),
                          .limitStr = "升层所需击杀：1/4",
                          .items = Own.itemList,
                          .rewardStr = "下一层奖励:",
                          .score = 20,
                          .nextScore = "达到50积分可获得奖励：",
                          .nextItems = Own.itemList,
                          .showTop = true,
                          .showAddon = true,
                          .showTopRewardFunc = _tap};
    auto* page = show<PVPTowerInfoPage>(data);
    EXPECT_TRUE(sees("升层所需击杀：1/4"));
    EXPECT_FALSE(sees("首位登顶"));
    tap("顶层奖励");
    EXPECT_EQ(_answers->tapped, 1);
    // Starts as a copy of the fifth floor and is then updated to the ninth, so whatever the fifth
    // had and the ninth lacks must vanish again.
    auto* top = show<PVPTowerInfoPage>(data, {300, 0});
    top->updatePage({.floor = 9, .score = 60, .nextItems = Own.itemList, .allRewardDone = true, .showBack = true});
    frame();
    shot("tower-floors");
    // The fifth floor still shows the kills needed. It has to go, or the checks for missing texts
    // below would find them there.
    page->hidePage();
    EXPECT_TRUE(sees("首位登顶"));
    EXPECT_TRUE(sees("第九层"));
    EXPECT_TRUE(sees("返回"));
    EXPECT_FALSE(sees("升层所需击杀"));
    EXPECT_FALSE(sees("仙盟加成"));
}

} // namespace
} // namespace zk
