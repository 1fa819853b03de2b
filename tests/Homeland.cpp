/*
 * Plays two people in the homes of one practice server: the hero, who acts through the client's
 * screens, and another player, who sends his requests without any. SetUp fetches the list of
 * homes, which go needs to know whose home it is heading for; after that a test opens windows,
 * walks about or lets the other player visit. Results are read on both sides, from HomelandManager
 * for what the client knows and from the server's players for coins, items and whereabouts. Much
 * of it takes time, so comes and waitFor wait for a state up to a limit instead of a fixed while.
 */
#include "loaddata/Homeland.h"

#include "base/Clock.h"
#include "events/Guide.h"
#include "module/LayerManager.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/item/BagManager.h"
#include "state/people/HomelandManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

constexpr int Scene = 105049;
constexpr ItemId CloseCard = 0x20E1C002;

class Homeland : public TwoPlayersTest {
protected:
    HomelandManager& homes = the<HomelandManager>();

    void SetUp() override {
        open("NetState");
        startsWith({"Homeland", "Friend", "Mail"});
        enterMainScreen(2);
        // Has to be answered before a test calls go, which looks up the owner in this list.
        homes.onRequestListData();
        wait(.2);
    }
    // Leads the hero to the home on that line, or to his own for 0. The owner is noted before
    // leaving, and both scene and owner must fit on arrival, as the data of the home he was in
    // before would satisfy the first alone. A failed ASSERT leaves this helper but not the test
    // that called it.
    void go(int line = 0) {
        PlayerId owner;
        for (const HomeRow& home : homes.getHomeList())
            if (home.line == (line ? line : homes.getMyHomeSceneLine())) owner = home.playerId;
        homes.gotoHomeScene(line);
        ASSERT_TRUE(comes([&] { return homes.isInHomeScene() && homes.getHomeData().playerId == owner; }, 20));
        wait(1);
    }
    // Returns when he stands still and a little later, so that panels which depend on his place
    // have had time to come.
    void walk(const MapPos& to) {
        the<WorldManager>().walkHero({to.x, to.y});
        ASSERT_TRUE(comes([&] { return !the<WorldManager>().getHero()->isWalking(); }, 20));
        wait(1.2);
    }
    // The other player stands in that home.
    void visit(int line, const MapPos& at) {
        // Entering may be refused, as with a closed home, so callers check afterwards where the
        // other player is.
        ask(CGEnterSceneReq{Scene, line, at});
        ask(CGGetHomeDataReq{});
    }
    int lineOf(PracticePlayer& player) { return player.data<PracticeScene>().line; }
    int sceneOf(PracticePlayer& player) { return player.data<PracticeScene>().sceneId; }
    // Read from the server's player, so it tells what was really paid or earned and not what a
    // window shows.
    std::int64_t coins() { return hero().prop(RoleProp::homeBi); }
    const HomeData& home() { return homes.getHomeData(); }
};

TEST_F(Homeland, IsReachedFromTheMainScreen) {
    tapAt({45, 65}); // the menu, and with it all icons
    wait(1);
    tap("家园");
    wait(.5);
    shot("home-way");
    tap("拜访他人");
    wait(.3);
    EXPECT_TRUE(isOpen("HomeVisit"));
    close("HomeVisit");
    homes.clear(); // as he has just logged in, and the server is slow
    // With a delay of a second the answer is still on its way 0.2 seconds after the tap. He
    // mustn't be told meanwhile that he has no home.
    server().delay = 1;
    open("Home");
    tap("进入家园");
    wait(.2);
    EXPECT_FALSE(sees("您的家园尚未创建"));
    wait(1);
    server().delay = 0;
    tap("进入家园");
    EXPECT_TRUE(comes([&] { return homes.isInMyHomeScene(); }, 20));
    EXPECT_FALSE(isOpen("Home"));
}

TEST_F(Homeland, RisesPartByPart) {
    go();
    shot("home");
    EXPECT_TRUE(sees("云水居"));
    open(HomeUpgradeData{});
    wait(.3);
    shot("home-upgrade");
    std::int64_t before = coins();
    // One step back and one forward, so level 5 has to be in view again.
    for (std::string_view name : {"before", "next"}) tap(findNamed(name));
    EXPECT_TRUE(sees("5级府邸"));
    tap("7级仙居");
    waitFor("该宅邸形象升至7级可自动获得");
    tap("提升等级");
    wait(.2);
    EXPECT_TRUE(sees("是否花费1800家园币升级宅邸"));
    tap("确定");
    ASSERT_TRUE(comes([&] { return homes.getHomeLevel() == 6; }, 3));
    EXPECT_EQ(coins(), before - 1800);
    // House level 7 isn't to be had by coins alone: the walls have to follow first.
    tap("提升等级");
    waitFor("围墙等级不足");
    close("HomeUpgrade");
    // The upgrade of the house has sent a request of the same kind, which mustn't be counted with
    // the one for the spring.
    forgetSent();
    open(HomeUpgradeData{HomeUpgradeType::Spa});
    wait(.2);
    EXPECT_TRUE(sees("升级温泉"));
    // Without a coin the request for the spring still goes out and the level stays at 3. For the
    // wall, further down, the lack is told on the spot and the way to the spring is offered.
    hero().setProp(RoleProp::homeBi, 0);
    tap("提升等级");
    wait(.2);
    tap("确定");
    wait(.2);
    EXPECT_EQ(sent<CGHomeUpgradeReq>(), 1) << "the server decides about springs";
    EXPECT_EQ(homes.getHomeWenLevel(), 3);
    close("HomeUpgrade");
    open(HomeUpgradeData{HomeUpgradeType::Wall});
    wait(.2);
    tap("提升等级");
    wait(.2);
    tap("确定");
    waitFor("家园币不足");
    tap("前往温泉");
    wait(.2);
    EXPECT_FALSE(isOpen("HomeUpgrade")) << "it would hide the spring";
    EXPECT_TRUE(the<WorldManager>().getHero()->isWalking());
}

TEST_F(Homeland, HasRisenAlsoWhenTheAnswerIsLost) {
    go();
    open(HomeUpgradeData{});
    tap("提升等级");
    wait(.2);
    // The answer would take two seconds, but the line is cut after half a second. Level 6 can
    // therefore come to the screen just by what is learnt after the connection is back.
    server().delay = 2;
    tap("确定");
    wait(.5);
    cut();
    server().delay = 0;
    waitFor("Lv.6");
}

TEST_F(Homeland, IsNamedAndAdorned) {
    go();
    open("HomeSet");
    wait(.3);
    shot("home-set");
    tap("改名");
    wait(.2);
    tap("确认");
    waitFor("请输入合法名");
    // The angle bracket is dropped and the end is cut off: five characters remain.
    type("云水<居士之家园");
    shot("home-rename");
    tap("确认");
    wait(.3);
    EXPECT_EQ(home().homeName, "云水居士之");
    EXPECT_FALSE(isOpen("BuilderChangeName"));

    tap("保存形象");
    waitFor("没有更改，不需要保存");
    // One part is changed, so the request holds one entry and not the whole set of skins.
    tap("茅屋");
    tap("保存形象");
    wait(.2);
    ASSERT_EQ(last<CGHomeChangeSkinReq>().setMap.size(), 1u);
    EXPECT_EQ(last<CGHomeChangeSkinReq>().setMap[0].type, 1);
    EXPECT_EQ(home().houseImage, 101);
    EXPECT_EQ(homes.getSkinWorn(HomelandManager::HouseSkin), 101);
    // Sent past the windows. The answer about the spring mustn't put the house back to another
    // look.
    the<MsgManager>().request(CGHomeUpgradeReq{HomeUpgradeType::Spa});
    wait(.2);
    EXPECT_EQ(homes.getHomeWenLevel(), 4);
    EXPECT_EQ(homes.getSkinWorn(HomelandManager::HouseSkin), 101) << "it stays, whatever else he builds";

    // A beast that he doesn't have yet is bought, and then put on.
    constexpr int Lion = 302;
    EXPECT_FALSE(homes.isActiveSkinBySkinId(Lion));
    // Also sent directly, so that it is the server which has to refuse: the beast with key 301
    // stays at the door.
    the<MsgManager>().request(CGHomeChangeSkinReq{{{4, Lion}}});
    wait(.2);
    EXPECT_EQ(home().seeDoorDogKey, 301) << "nobody wears what he hasn't bought";
    hero().addItem(homes.getSkinCfg(Lion)->itemId, 1);
    wait(.2);
    EXPECT_TRUE(homes.isActiveSkinBySkinId(Lion));
    the<MsgManager>().request(CGHomeChangeSkinReq{{{4, Lion}}});
    wait(.2);
    EXPECT_EQ(homes.getHomeSeeDoorDogName(), "白狮");
    // Putting the skin on uses up the item, while owning the item was enough to make it count as
    // active.
    EXPECT_EQ(hero().itemCount(homes.getSkinCfg(Lion)->itemId), 0);
    tap("关闭防御");
    wait(.2);
    EXPECT_EQ(home().seeDoorDogState, 1);
    EXPECT_TRUE(sees("开启防御"));
}

TEST_F(Homeland, ClosedOnesAreEnteredByTheirOwnersAlone) {
    go();
    join();
    visit(homes.getMyHomeSceneLine(), {900, 600});
    EXPECT_EQ(sceneOf(*other), Scene);
    wait(.2);
    EXPECT_TRUE(the<WorldManager>().getObj(other->role.playerId)) << "both see each other there";
    open("HomeSet");
    wait(.2);
    // The home is open already, so there is nothing to reopen and a tip says so.
    tap("暂停潜修");
    waitFor("家园已是开放状态");
    tap("闭关潜修");
    ASSERT_TRUE(comes([&] { return home().state == HomeState::Close; }, 3));
    EXPECT_NE(sceneOf(*other), Scene) << "visitors have to leave";
    visit(homes.getMyHomeSceneLine(), {900, 600});
    EXPECT_NE(sceneOf(*other), Scene);
    wait(2);
    // After two seconds less than an hour is left, so the time is counted down and not just shown.
    EXPECT_LT(homes.getCloseHomeRetainTime(), 3600);
    tap("暂停潜修");
    ASSERT_TRUE(comes([&] { return home().state == HomeState::Open; }, 3));
    visit(homes.getMyHomeSceneLine(), {900, 600});
    EXPECT_EQ(sceneOf(*other), Scene);
    ask(CGLoginReq{other->role.playerId, false});
    visit(0, {});
    EXPECT_EQ(lineOf(*other), homes.getMyHomeSceneLine()) << "who has lost his connection finds himself there again";
}

TEST_F(Homeland, WhoWasThereIsReadOfAndVisitedInTurn) {
    join();
    int card = other->addItem(CloseCard, 1)->pos; // for the home that he is going to build
    ask(CGUseItemReq{card, 1});
    ask(CGBuildHomeReq{"青衫小筑"});
    // The visit comes before the hero goes home, so that the record of it is there to be read.
    visit(homes.getMyHomeSceneLine(), {900, 600});
    go();
    tap("拜访记录");
    wait(.3);
    shot("home-records");
    EXPECT_TRUE(sees("青衫客拜访了您的家园"));
    Node* line = find("青衫客拜访了您的家园");
    // The link stands at the end of the line, so the tap goes 30 units from its right edge.
    tapAt(line->toScreen(Point{line->width() - 30, line->height() / 2}));
    ASSERT_TRUE(comes([&] { return home().playerId == other->role.playerId; }, 20));
    wait(2);
    shot("home-low");
    EXPECT_FALSE(homes.isInMyHomeScene());
    EXPECT_TRUE(sees("青衫客的家园:"));
    EXPECT_TRUE(sees("青衫小筑"));
    // Five hours, or 18000 seconds, are seen by a visitor too.
    EXPECT_EQ(home().closeTime, 5 * 3600);

    tap("拜访他人");
    wait(.3);
    tap("附近");
    shot("home-visit");
    RoleRecord rich = practicePerson(81);
    tap("搜索");
    waitFor("请输入合法名");
    type(rich.roleName);
    tap("搜索");
    wait(.1);
    // The search has narrowed the list: a person who doesn't match is gone from it.
    EXPECT_FALSE(sees(practicePerson(3).roleName));
    tap("拜访");
    ASSERT_TRUE(comes([&] { return home().playerId == rich.playerId; }, 20));
    wait(2);
    shot("home-high");
    EXPECT_GT(homes.getHomeLevel(), 8);
    the<MsgManager>().request(CGUseItemReq{hero().addItem(CloseCard, 1)->pos, 1});
    wait(.2);
    EXPECT_EQ(home().playerId, rich.playerId) << "what he does for his own home changes nothing here";
    // Takes the last closed home of the list. With none closed the id would stay empty.
    PlayerId closed;
    for (const HomeRow& one : homes.getHomeList())
        if (one.state == HomeState::Close) closed = one.playerId;
    homes.gotoHomeScene(homes.getSceneLineByPlayerId(closed));
    wait(1);
    EXPECT_EQ(home().playerId, rich.playerId) << "nobody gets into a closed home";
}

TEST_F(Homeland, ABeastIsFedCalledAndFoughtTogether) {
    go();
    open(BossUpgradeData{});
    wait(.4);
    shot("home-beast");
    int exp = home().bossExp;
    // The plain food gives 10. The other asks first and gives 50 more, so 60 in all since the
    // start.
    tap("普通喂养");
    wait(.2);
    EXPECT_EQ(home().bossExp, exp + 10);
    tap("元宝喂养");
    wait(.2);
    tap("确定");
    wait(.2);
    EXPECT_EQ(home().bossExp, exp + 60);
    tap("召唤");
    wait(.5);
    EXPECT_EQ(hero().prop(RoleProp::homeCallBoss), 1);
    tap("召唤");
    waitFor("灵兽当前无法召唤，请稍后再试");
    close("BossUpgrade");
    go(); // as if he had lost his connection
    // Asks anew at each try, and no monster counts as not yet come.
    auto called = [] { return the<WorldManager>().getQuarnel().nearestMonster({0, 0}); };
    ASSERT_TRUE(comes(called, 5)) << "it waits for him";
    const WorldObj* beast = called();
    ObjId id = beast->getObjId();

    join();
    visit(homes.getMyHomeSceneLine(), {1400, 660});
    walk({1440, 600});
    // A quarter of its life brings the other player into the ranking and leaves the beast alive
    // for the hero to strike.
    practiceHurt(*other, id, hero().data<PracticeScene>().monsters.at(id).maxHp / 4);
    tap("前往");
    // Waits until the hero is in the ranking with a share above zero. The level is awaited too, as
    // the data of the home may come later than the fight.
    ASSERT_TRUE(
        comes([&] { return sees("云中客") && home().bossLevel && !sees("我的伤害：0.0%") && !sees("0.0%"); }, 15))
        << "he goes there and strikes";
    shot("home-fight");
    EXPECT_TRUE(sees("青衫客")) << "in the ranking";
    std::int64_t before = coins(), others = other->prop(RoleProp::homeBi);
    // As much as its whole life, so it falls whatever has been left by the blows before. The
    // reward is at least 500 for each of the two.
    practiceHurt(*other, id, beast->getMaxHp());
    wait(2);
    EXPECT_GE(coins(), before + 500);
    EXPECT_GE(other->prop(RoleProp::homeBi), others + 500) << "all who have fought it";
}

TEST_F(Homeland, ItsFieldIsSownWateredAndHarvested) {
    go();
    const HomeSteadConfig& stead = homes.getHomeSteadCfg();
    constexpr ItemId Seed = 0x20E1C011;
    walk(stead.grass);
    shot("home-field");
    int seeds = hero().itemCount(Seed);
    tap("种植");
    wait(.3);
    shot("home-seeds");
    tap("种植");
    wait(.2);
    ASSERT_TRUE(isOpen("GrassSeedSet"));
    shot("home-seed-carried");
    // Beds are given in places on the map, and this layer turns them into places on the screen,
    // wherever the view has moved to.
    Node* map = the<LayerManager>().getLayer(LAYER::OBJECT_LAYER);
    drag({640, 360}, map->toScreen(Point{stead.beds[2].x, stead.beds[2].y + 20}));
    wait(.3);
    EXPECT_FALSE(isOpen("GrassSeedSet"));
    // The seed falls into the bed under the finger, the third, and exactly one is taken from him.
    EXPECT_EQ(home().beds[2].seed, Seed);
    EXPECT_EQ(hero().itemCount(Seed), seeds - 1);
    // Watering shows in this time moving nearer, so it is kept for comparison.
    std::int64_t ripe = home().beds[2].ripeTime;
    tap("浇水");
    wait(.2);
    EXPECT_LT(home().beds[2].ripeTime, ripe);
    std::int64_t before = coins(), gold = hero().prop(RoleProp::gold);
    tap("全体催熟");
    wait(.2);
    // He leaves the field while the question is still open; confirming it has to work from the
    // entrance as well.
    walk(stead.entrance);
    tap("确定");
    wait(.2);
    // Two beds were growing at 5 gold each, which makes 10. The harvest below gives 3 * 40 = 120
    // coins, so a third bed was ripe before.
    EXPECT_EQ(hero().prop(RoleProp::gold), gold - 2 * 5) << "for each that grew, though he has walked on";
    walk(stead.grass);
    EXPECT_TRUE(homes.isRipe(home().beds[2]));
    tap("一键收获");
    wait(.3);
    EXPECT_EQ(home().beds[2].seed, 0u);
    EXPECT_EQ(coins(), before + 3 * 40) << "of three beds";
    tap("一键收获");
    waitFor("灵田中没有成熟的作物");
    tap("全体催熟");
    waitFor("灵田中没有生长中的作物");
    // Takes all three kinds, since one seed left would keep the list from being empty.
    for (ItemId seed : {Seed, Seed + 1, Seed + 2}) hero().takeItem(seed, hero().itemCount(seed));
    tap("种植");
    wait(.2);
    EXPECT_TRUE(sees("背包里没有种子"));
    tap("家园商城");
    wait(.5);
    shot("home-shop");
    EXPECT_TRUE(sees("仙桃种子"));
    // Bought past the shop's window while the list of seeds lies open below it, which has to
    // notice the new seeds by itself.
    the<ShopManager>().buyNorMalShop(128011, 1);
    wait(.2);
    close("Shop");
    EXPECT_FALSE(sees("背包里没有种子")) << "he sees what he has bought";
}

TEST_F(Homeland, ItsSpringAndItsTreeGiveIncome) {
    go();
    walk(homes.getHomeSteadCfg().spa);
    EXPECT_TRUE(sees("今日温泉剩余时间:")) << "its panel comes as he does";
    tap("离开温泉");
    waitFor("您当前未在水中");
    tap("泡温泉");
    ASSERT_TRUE(comes([&] { return homes.isInHomeSpaWaterArea(); }, 10));
    std::int64_t before = coins();
    // One minute in the water gives 30 coins, and the three seconds more make sure that it is
    // full.
    wait(63);
    shot("home-spring");
    EXPECT_EQ(coins(), before + 30);
    EXPECT_EQ(homes.getGainHomeBi(), 30);
    EXPECT_LT(home().spaTime, homes.getHomeSteadCfg().spaTime - 50);
    tap("离开温泉");
    ASSERT_TRUE(comes([&] { return !homes.isInHomeSpaWaterArea(); }, 10));

    std::int64_t tael = hero().prop(RoleProp::tael), held = hero().prop(RoleProp::homeTreeTeal);
    EXPECT_GT(held, 0);
    open("TreeActivity");
    wait(.5);
    shot("home-tree");
    // Two taps in the same moment: the first takes everything, and the second mustn't complain
    // that there is nothing to take.
    for (int taps = 0; taps < 2; ++taps) the<EventManager>().dispatchEvent(EventName::GUIDE_CLICK_GAIN_INCOME);
    wait(.3);
    EXPECT_FALSE(sees("神树还没有攒下收益"));
    EXPECT_GE(hero().prop(RoleProp::tael), tael + held);
    EXPECT_EQ(hero().prop(RoleProp::homeTreeTeal), 0);
    // A day later the time for bathing is whole again, without his leaving and coming back.
    the<Clock>().advance(86400);
    wait(3);
    EXPECT_EQ(home().spaTime, homes.getHomeSteadCfg().spaTime) << "he sees that he may bathe again";
}

TEST_F(Homeland, ItsStewardOffersWhatThereIsToDo) {
    go();
    tap("建造家园");
    wait(.3);
    shot("home-talk");
    // Each of these choices closes the talk and opens its window, so the talk is opened anew for
    // every pair.
    for (auto [label, screen] : {std::pair{"设置装饰", "HomeSet"},
                                 {"升级围墙", "HomeUpgrade"},
                                 {"召开宴会", "HomeBoozeMain"},
                                 {"饲育灵兽", "BossUpgrade"},
                                 {"种植灵田", "GrassSeedChose"},
                                 {"拜访他人", "HomeVisit"}}) {
        open(HomeNpcTalkData{1});
        wait(.1);
        tap(label);
        wait(.1);
        EXPECT_TRUE(isOpen(screen)) << label;
        EXPECT_FALSE(isOpen("HomeNpcTalk"));
        close(screen);
    }
    EXPECT_TRUE(comes([&] { return sees("一键收获"); }, 10)) << "seeds are sown where the field is in sight";
    walk(homes.getHomeSteadCfg().entrance);
    Node* steward = find("家园管家"); // below his name
    // Aims 60 units under the name, where the figure stands.
    tapAt(steward->toScreen(Point{steward->width() / 2, -60}));
    ASSERT_TRUE(comes([&] { return isOpen("HomeNpcTalk"); }, 10)) << "he walks up to him";
    wait(.2);
    tap("拜访记录");
    wait(.1);
    EXPECT_TRUE(isOpen("HomeVisitRecord"));
    EXPECT_TRUE(isOpen("HomeNpcTalk")) << "who stands before the house waits";
}

TEST_F(Homeland, BanquetsAreOrderedAndHaveGuests) {
    go();
    open("HomeBoozeMain");
    wait(.3);
    shot("home-banquets");
    tap("预约详情", 3); // the second of four
    wait(.3);
    shot("home-banquet");
    tap("修改");
    type("春江花月夜");
    tap("约", 4);
    wait(.3);
    shot("home-banquet-question");
    EXPECT_TRUE(sees("1分钟后的酒宴"));
    EXPECT_TRUE(sees("388绑元"));
    tap("确定");
    wait(.3);
    // Copied, so that the checks speak of this order whatever is sent afterwards.
    CGOrderHomeBoozeReq order = last<CGOrderHomeBoozeReq>();
    EXPECT_EQ(order.boozeType, 2);
    EXPECT_EQ(order.boozeString, "春江花月夜");
    // Both invitations are on without his having touched them.
    EXPECT_EQ(order.inviteGangFlag + order.inviteFriendFlag, 2);
    ASSERT_TRUE(homes.isReservationBooze());
    tap("约");
    waitFor("当前已预约");
    for (const char* key : {"HomeBoozeDetail", "HomeBoozeMain"}) close(key);

    join();
    const MapPos tables = homes.getHomeSteadCfg().booze;
    visit(homes.getMyHomeSceneLine(), tables);
    std::int64_t before = other->prop(RoleProp::homeBi);
    // The feast was ordered for a minute ahead, so 70 seconds are enough for it to begin.
    ASSERT_TRUE(comes([&] { return home().boozeType == 2; }, 70));
    walk({tables.x, tables.y - 60});
    wait(2);
    shot("home-feast");
    EXPECT_EQ(other->prop(RoleProp::homeBi), before + 60) << "a guest gets a present";
    std::int64_t exp = hero().prop(RoleProp::exp);
    // Being at the tables is enough for his experience to change; he does nothing else.
    wait(11);
    EXPECT_NE(hero().prop(RoleProp::exp), exp);
    // Ten minutes later the feast is over, and with it the reservation that had kept him from
    // ordering another.
    wait(600);
    EXPECT_FALSE(homes.isReservationBooze());
    EXPECT_EQ(home().boozeType, 0);
}

} // namespace
} // namespace zk
