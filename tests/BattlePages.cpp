#include "engine/Button.h"
#include "engine/ProgressBar.h"
#include "engine/Scene.h"
#include "module/modules/MainModule/InfoPage/BattleInfoPage.h"
#include "module/modules/MainModule/InfoPage/GoldBattleInfoPage.h"
#include "module/modules/MainModule/InfoPage/ServerBattleInfoPage.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class BattlePages : public PlayerTest {
protected:
    BattlePages() {
        enterGame();
        _place = the<Scene>().root()->add<Node>()->pos(40, 640);
    }
    template <class Page> Page* show(const Data& data = {}, Point at = {}) {
        auto* page = new Page(_place.get());
        _made.push_back(page);
        page->load(data);
        page->pos(at.x, at.y);
        return page;
    }
    void TearDown() override {
        for (auto& page : std::exchange(_made, {})) page->dispose();
        std::exchange(_place, {})->remove();
        PlayerTest::TearDown();
    }
    struct Answers : Object {
        std::string chased;
        int used = 0, shown = 0, tapped = 0;
    };
    Ref<Answers> _answers = new Answers;
    TapFunc _tap{_answers.get(), [answers = _answers.get()] { ++answers->tapped; }};
    Ref<Node> _place;
    std::vector<Ref<BasePage>> _made;
    const OwnScore Own{120, 300, {{0x20040002, 1, 0}, {0x20040003, 2, 0}}};
};

TEST_F(BattlePages, TheBattlefieldsTabsLeadFromViewToView) {
    auto* page = show<BattleInfoPage>();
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
    data.zhenying.reset();
    page->updatePage(data);
    EXPECT_FALSE(sees("30分"));
}

TEST_F(BattlePages, TheSiegeShowsTheBestGuildsAndHisOwn) {
    auto* page = show<SiegeInfoPage>();
    tap("仙盟排名");
    using Row = SiegeInfoData::Row;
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
                            .rivalInfo = {3, "二区·铁如山", 1, 1},
                            .buff1 = {83, 30, "icon/item/icon_miyao.png", "使用秘药"},
                            .buff2 = {82, 20, "icon/item/icon_daliwan.png", "使用药丸"},
                            .useFunc = {answers, [answers](int id) { answers->used = id; }},
                            .showBuffFunc = {answers, [answers](int id) { answers->shown = id; }}};
    auto* page = show<GoldBattleInfoPage>(data);
    frame();
    tap("使用药丸");
    EXPECT_EQ(_answers->used, 82);
    EXPECT_EQ(_answers->shown, 0);
    tap(findNamed("buff83"));
    EXPECT_EQ(_answers->shown, 83);
    page->updateBuffBtn(82, true, "29秒");
    page->updateBuffBtn(1, true, "?");
    data.selfInfo.lifeCount = 2;
    page->updatePage(data);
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
    city.gangName = "云天盟";
    auto* guilds = show<LocalBattleInfoPage>(city, {300, 0});
    guilds->showNormalPage();
    outer->updateNormalPage(
        {.hpRate = .4567,
         .serverName = "一区",
         .serverId = 1,
         .rankList = {{{"1", "一区", "60.0%", true}, {"2", "二区", "30.0%"}, {"3", "三区", "10.0%"}}}});
    frame();
    EXPECT_TRUE(sees("45.7%"));
    EXPECT_TRUE(findNamed("own"));

    city.txtMap = {{TextRun{.text = "图腾已摧毁"}}};
    city.txt = "驯服神兽，获得它的力量";
    city.name = "云中鹤";
    city.curShieldNum = 7;
    auto* royal = show<ServerBattleInfoPage>(city, {600, 0});
    royal->showKingPage();
    show<LocalBattleInfoPage>(city, {900, 0})->showKingPage();
    EXPECT_TRUE(sees("7/10"));
    show<ServerBattleSkillPage>({}, {600, -420});
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{202});
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{7});
    wait(1.2);
    shot("city-battle");
    royal->updateKingPage({.curShieldNum = 0});
}

} // namespace
} // namespace zk
